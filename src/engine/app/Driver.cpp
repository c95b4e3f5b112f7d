/*
 * Plays a script against an Application: Load cuts text into lines, Step runs them before each
 * frame, and Run picks the method for a line by its first word. A method that answers false is
 * called again in the next frame, with `since`, `phase` and `over` telling how far it has come;
 * they are reset before the next line. Fail ends the script by setting `error`, unless a file is
 * listened to, where Listen prints it and skips the line. Time is the application's own, so
 * waiting ends only if Frame runs between the steps.
 */
#include "engine/app/Driver.h"

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <fstream>
#include <map>
#include <utility>

#include "engine/app/Application.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"

namespace engine {
namespace {

const UICamera* CameraOf(World& world, const GameObject& object) { return world.Service<UISystem>().CameraOf(object.Layer()); }

/// Where a widget's middle lies in the window, if any of it can be seen.
bool PlaceOf(World& world, const UIWidget& widget, Vec2& place) {
    const UICamera* camera = CameraOf(world, widget.Object());
    if (!camera || !widget.IsActive() || widget.IsDying() || widget.FinalAlpha() < 0.05f) return false;
    Vec3 c[4];
    widget.WorldCorners(c);
    // Corners 0 and 2 lie opposite each other, so halfway between them is the middle. Only this
    // point is tested: a widget whose middle is outside the window counts as unseen even if an
    // edge shows.
    place = camera->InWindow(Lerp(c[0], c[2], 0.5f));
    return place.x >= 0 && place.y >= 0 && place.x <= 1 && place.y <= 1;
}

template <class F>
void ForEachWidget(World& world, F&& call) {
    // All widgets are gathered before the first call, scenes first and kept roots after them.
    // `call` ends the round by answering true.
    std::vector<UIWidget*> widgets;
    for (const auto& scene : world.Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(widgets);
    for (const auto& root : world.KeptRoots()) root->GetAllInChildren(widgets);
    for (UIWidget* widget : widgets)
        if (call(*widget)) return;
}

std::map<std::string, DriverStep::Function>& MoreSteps() {
    // Being local to the function, the map is made on first use, so static DriverStep objects in
    // other files can register in whatever order they are constructed.
    static std::map<std::string, DriverStep::Function> steps;
    return steps;
}

double Number(const std::vector<std::string>& words, size_t index, double otherwise) {
    return index < words.size() ? std::strtod(words[index].c_str(), nullptr) : otherwise;
}

/// Of two numbers in units: in shares of the window.
Vec2 PlaceIn(const std::vector<std::string>& words, size_t index) {
    // 640 360 becomes 0.5, 0.5, the middle of the window.
    return {float(Number(words, index, 0)) / 1280, float(Number(words, index + 1, 0)) / 720};
}

}  // namespace

DriverStep::DriverStep(const char* name, Function run) { MoreSteps()[name] = run; }

void Driver::Load(std::string_view script) {
    int number = 0;
    while (!script.empty()) {
        const size_t end = script.find('\n');
        std::string text(script.substr(0, end));
        script = end == std::string_view::npos ? std::string_view() : script.substr(end + 1);
        ++number;
        // The note is cut off before quotes are looked at, so a quoted text can't hold a space
        // followed by # either. Lines that begin with # are dropped further down.
        if (const size_t note = text.find(" #"); note != std::string::npos) text.resize(note);
        Line line{number, {}, {}, false};
        for (size_t at = 0; at < text.size();) {
            if (text[at] == ' ' || text[at] == '\t' || text[at] == '\r') {
                ++at;
                continue;
            }
            // `rest` is taken once, where the second word begins, and keeps spaces and quotes as
            // written: "type Some words" gives "Some words".
            if (line.words.size() == 1 && line.rest.empty()) line.rest = text.substr(at);
            const bool quoted = text[at] == '"';
            const size_t stop = quoted ? text.find('"', at + 1) : text.find(' ', at);
            // In `tap "Start"` the quotes stand at 4 and 10, so 10 - 4 - 1 = 5 letters are taken
            // from 5 on. Without a closing quote the word runs to the end of the line.
            line.words.push_back(text.substr(quoted ? at + 1 : at, stop == std::string::npos ? stop : stop - at - (quoted ? 1 : 0)));
            if (line.words.size() == 2) line.quoted = quoted;
            at = stop == std::string::npos ? text.size() : stop + 1;
        }
        if (!line.words.empty() && line.words[0][0] != '#') lines.push_back(std::move(line));
    }
}

void Driver::Listen() {
    if (listens.empty()) return;
    // While listening, a failure costs only its own line: it is printed, and the step's state is
    // reset just as Step does after a success.
    if (!error.empty()) {
        std::printf("%s\n", std::exchange(error, {}).c_str());
        ++next;
        since = -1;
        phase = 0;
        over.clear();
    }
    std::ifstream file(listens);
    file.seekg(heard);
    // A line still without its line break makes getline reach the end of the file, so it isn't
    // loaded and `heard` stays before it. The next call reads it again, by then perhaps whole.
    for (std::string line; std::getline(file, line) && !file.eof(); heard = file.tellg()) Load(line);
    std::fflush(stdout);
}

bool Driver::Step() {
    Listen();
    // Lines that finish at once are done one after the other in the same frame; the first that
    // needs more time leaves the loop.
    while (next < lines.size() && error.empty()) {
        if (since < 0) since = app.Seconds();
        if (!Run(lines[next])) return error.empty() || !listens.empty();
        ++next;
        since = -1;
        phase = 0;
        over.clear();
        if (app.WantsToQuit()) return false;
    }
    return !listens.empty();
}

bool Driver::Fail(const Line& line, const std::string& what) {
    error = "line " + std::to_string(line.number) + " (" + line.words[0] + " " + line.rest + "): " + what;
    for (const std::string& text : VisibleTexts(app.GetWorld())) error += "\n  seen: " + text;
    return false;
}

void Driver::Touch(InputEvent::Kind kind, Vec2 place, int finger) {
    InputEvent event;
    event.kind = kind;
    event.finger = finger;
    event.position = place;
    app.Handle(event);
}

// Looks for the line's second word: a quoted one among label texts, one with a slash as parent and
// name, another as an object's name. `place` may be overwritten by candidates even when the answer
// is false, so it counts only on true.
bool Driver::Find(const Line& line, Vec2& place, bool touchable) {
    if (line.words.size() < 2) return false;
    const std::string& wanted = line.words[1];
    bool found = false;
    const auto look = [&](bool isWhole) {
        const GameObject* last = nullptr;
        int left = line.words[0] == "tap" ? int(Number(line.words, 2, 1)) : 1;
        ForEachWidget(app.GetWorld(), [&](UIWidget& widget) {
            const auto* label = dynamic_cast<const UILabel*>(&widget);
            const GameObject& object = widget.Object();
            const auto says = [&](const std::string& text) { return isWhole ? text == wanted : text.find(wanted) != std::string::npos; };
            const bool fits = line.quoted ? label && says(StripMarkup(label->Text().View()))
                              : wanted.find('/') != std::string::npos
                                  ? object.Parent() && wanted == object.Parent()->Name() + "/" + object.Name()
                                  : object.Name() == wanted;
            if (!fits || !PlaceOf(app.GetWorld(), widget, place)) return false;
            if (touchable) {  // what lies above it would get the touch
                const UICollider* hit = app.Ui().Pick(place);
                // Either may lie below the other, so a label is reached through its button's
                // collider, and a parent through a collider on its child.
                if (!hit || !(hit->Object().IsBelow(object) || object.IsBelow(hit->Object()))) {
                    over = hit ? "\"" + std::string(hit->Object().Name().View()) + "\" lies over it" : "nothing there to touch";
                    return false;
                }
            }
            // Several widgets of one object in a row count once. For "tap Row 3" `left` goes from
            // 3 to 0 over three different objects, and the third one's place is kept.
            if (std::exchange(last, &object) != &object) --left;
            return found = left <= 0;
        });
    };
    if (line.quoted) look(true);  // "Take" is meant before "Taken"
    if (!found) look(false);
    if (!found && !line.quoted && !touchable) {  // an object without a widget is seen when it is there
        const GameObject* object = app.GetWorld().FindObject(wanted);
        found = object && object->IsActive();
    }
    return found;
}

// ---- steps ----

bool Driver::Run(const Line& line) {
    using Step = bool (Driver::*)(const Line&);
    static const std::map<std::string_view, Step> steps{
        {"wait", &Driver::WaitFor},     {"gone", &Driver::WaitFor},     {"tap", &Driver::Press},         {"hold", &Driver::Press},
        {"drag", &Driver::Drag},        {"type", &Driver::Type},        {"finger", &Driver::MoveFinger}, {"key", &Driver::PressKey},
        {"photo", &Driver::Photograph}, {"texts", &Driver::PrintTexts}, {"sleep", &Driver::Sleep},       {"listen", &Driver::ListenTo},
        {"still", &Driver::StandStill}, {"quit", &Driver::Quit}};
    const std::string& word = line.words[0];
    // Built-in steps are looked up first, so a DriverStep of the same name is never reached.
    if (const auto step = steps.find(word); step != steps.end()) return (this->*step->second)(line);
    const auto more = MoreSteps().find(word);
    if (more == MoreSteps().end()) return Fail(line, "no such step");
    try {
        return more->second(line.words);
    } catch (const std::exception& wrong) {
        return Fail(line, wrong.what());
    }
}

bool Driver::WaitFor(const Line& line) {
    const bool isWanted = line.words[0] == "wait";
    Vec2 place;
    if (Find(line, place, false) == isWanted) return true;
    // "wait Login 5" fails after more than 5 seconds, or after 10 with a patience of 2.
    return Waited() > patience * Number(line.words, 2, 30) ? Fail(line, isWanted ? "never seen" : "still there") : false;
}

bool Driver::Press(const Line& line) {
    const bool isLong = line.words[0] == "hold";
    const size_t placed = isLong ? 4 : 3;  // "tap 640 360", "hold 640 360 1.5"
    // "tap 640 360" and "tap Row 3" both have three words; the leading digit tells the place from
    // the name with its count.
    const bool isPlace = !line.quoted && line.words.size() == placed && std::isdigit(static_cast<unsigned char>(line.words[1][0]));
    if (phase == 0) {
        if (isPlace) held = PlaceIn(line.words, 1);
        else if (!Find(line, held, true)) return Waited() > patience * 10 ? Fail(line, over.empty() ? "not there" : over) : false;
        Touch(InputEvent::Kind::PointerDown, held);
        phase = 1;
        // The clock starts anew at the touch, so time spent looking for the object doesn't shorten
        // the press.
        since = app.Seconds();
        return false;
    }
    if (Waited() < (isLong ? Number(line.words, isPlace ? 3 : 2, 1) : 0.05)) return false;
    Touch(InputEvent::Kind::PointerUp, held);
    return true;
}

bool Driver::Drag(const Line& line) {
    const Vec2 from = PlaceIn(line.words, 1), to = PlaceIn(line.words, 3);
    if (phase == 0) Touch(InputEvent::Kind::PointerDown, from);
    phase = 1;
    // Halfway through the time, "drag 200 300 600 300" is at 400 300. The share is capped at 1, so
    // the last move lands exactly on the goal before the finger is lifted there.
    const float share = Clamp01(float(Waited() / Number(line.words, 5, 0.25)));
    Touch(InputEvent::Kind::PointerMove, Lerp(from, to, share));
    if (share < 1) return false;
    Touch(InputEvent::Kind::PointerUp, to);
    return true;
}

bool Driver::MoveFinger(const Line& line) {
    // The first call does the work and answers false; the one in the next frame finds `phase` at 1
    // and ends the step.
    if (std::exchange(phase, 1) != 0) return true;  // a frame is the least that a hand takes
    // Script fingers are shifted by one, so "finger 1" is sent as 2 and stays apart from finger 1
    // of the other steps.
    const int finger = 1 + int(Number(line.words, 1, 1));
    const auto known = fingers.find(finger);
    // Too few words for a place means lifting, whatever the third word is. The finger goes up
    // where it was last put.
    if (line.words.size() < 4) {
        if (known == fingers.end()) return Fail(line, "that finger isn't down");
        Touch(InputEvent::Kind::PointerUp, known->second, finger);
        fingers.erase(known);
        return false;
    }
    const Vec2 place = PlaceIn(line.words, 2);
    Touch(known == fingers.end() ? InputEvent::Kind::PointerDown : InputEvent::Kind::PointerMove, place, finger);
    fingers[finger] = place;
    return false;
}

bool Driver::Type(const Line& line) {
    InputEvent event;
    event.kind = InputEvent::Kind::Text;
    event.text = line.rest;
    app.Handle(event);
    return true;
}

bool Driver::PressKey(const Line& line) {
    static const std::map<std::string_view, Key> keys{
        {"escape", Key::Escape}, {"enter", Key::Enter}, {"back", Key::Back},     {"backspace", Key::Backspace},
        {"tab", Key::Tab},       {"space", Key::Space}, {"up", Key::Up},         {"down", Key::Down},
        {"left", Key::Left},     {"right", Key::Right}, {"pageup", Key::PageUp}, {"pagedown", Key::PageDown},
        {"home", Key::Home},     {"end", Key::End}};
    const std::string& name = line.words.size() > 1 ? line.words[1] : line.words[0];
    const char letter = name.size() == 1 ? name[0] : '\0';
    const auto known = keys.find(name);
    InputEvent event;
    // "c" becomes Key::A + 2, which needs the letters and the digits to follow each other without
    // gaps in Key. Names that aren't known are sent as Key::Other.
    event.key = letter >= 'a' && letter <= 'z'   ? Key(int(Key::A) + letter - 'a')
                : letter >= '0' && letter <= '9' ? Key(int(Key::Num0) + letter - '0')
                : known != keys.end()            ? known->second
                                                 : Key::Other;
    event.kind = InputEvent::Kind::KeyDown;
    // The key goes down once, however often the step is called. With no seconds given, it comes up
    // again in the same call.
    if (std::exchange(phase, 1) == 0) app.Handle(event);
    if (Waited() < Number(line.words, 2, 0)) return false;
    event.kind = InputEvent::Kind::KeyUp;
    app.Handle(event);
    return true;
}

bool Driver::Photograph(const Line& line) {
    const std::string path = (where.empty() ? "" : where + "/") + line.rest;
    for (int i = 0; i < 2; ++i) app.DrawFrame();  // letters wait for that before they are drawn in a new size
    return WritePng(app.Draw().Capture({}), path) || Fail(line, "can't be written");
}

bool Driver::PrintTexts(const Line&) {
    for (const std::string& text : VisibleTexts(app.GetWorld())) std::printf("%s\n", text.c_str());
    std::fflush(stdout);
    return true;
}

bool Driver::Sleep(const Line& line) { return Waited() >= Number(line.words, 1, 1); }

bool Driver::ListenTo(const Line& line) {
    // Only remembers the name; Listen reads the file from the next Step on, and its lines queue
    // behind what the script still holds.
    listens = line.rest;
    return true;
}

bool Driver::StandStill(const Line& line) {
    stands = line.rest != "off";
    return true;
}

bool Driver::Quit(const Line&) {
    // Step sees the wish right after this line and answers false, even while a file is listened
    // to.
    app.Quit();
    return true;
}

// ---- what is seen ----

std::vector<std::pair<std::string, Vec2>> Driver::Touchables(Application& app) {
    std::vector<std::pair<std::string, Vec2>> found;
    ForEachWidget(app.GetWorld(), [&](const UIWidget& widget) {
        const UICollider* collider = widget.Object().Get<UICollider>();
        // The widget's own collider must win the touch at its middle, so covered ones are left
        // out. The place is turned back into units, the form that "tap" takes.
        if (Vec2 place; collider && PlaceOf(app.GetWorld(), widget, place) && app.Ui().Pick(place) == collider)
            found.emplace_back(widget.Object().Name().View(), Vec2{place.x * 1280, place.y * 720});
        return false;
    });
    return found;
}

std::vector<std::string> Driver::VisibleTexts(World& world) {
    std::vector<std::string> texts;
    ForEachWidget(world, [&](UIWidget& widget) {
        Vec2 place;
        if (const auto* label = dynamic_cast<const UILabel*>(&widget); label && !label->Text().empty() && PlaceOf(world, widget, place))
            texts.push_back(StripMarkup(label->Text().View()));
        return false;
    });
    return texts;
}

}  // namespace engine
