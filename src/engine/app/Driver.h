#pragma once

#include <ios>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/app/Application.h"

namespace engine {

/// Does what a hand would, line by line, so that anybody can try a road without a window:
///
///     wait Login                until an object of that name, or a text "in quotes", is seen (30 seconds, or as given after it)
///     gone Login                until it is seen no more
///     tap "Start"               a text, an object's name or path, or a place: tap 640 360. A whole text is meant before a part of one
///     tap Row 3                 the third of that name
///     hold Name 1.5             a long press; of a place: hold 640 360 1.5
///     drag 200 300 600 300      units from the upper left corner; by one finger in a quarter of a second, or as given
///     finger 2 200 300          one more finger goes down there, or on to there; `finger 2 up` lifts it. Any number at once
///     type Some words           into the chosen field
///     key escape                or enter, tab, space, pagedown and others, a letter or digit; held for the seconds that stand after it
///     photo camp.png            what the window shows
///     texts                     prints every visible text
///     sleep 2                   seconds of the game's time
///     listen steps.txt          does lines as they are appended to that file; what can't be done is told, and the next one follows
///     still                     from then on the game stands while that file has no more lines: for whoever needs time to think.
///                               `still off` lets it go on
///     quit
///
/// Everything after # is a note. Programs add steps of their own by DriverStep.
class Driver {
public:
    explicit Driver(Application& app) : app(app) {}
    void Load(std::string_view script);
    /// Called before each frame. False when the script has ended.
    bool Step();
    const std::string& Error() const { return error; }                        // what stopped it; empty: nothing
    bool IsIdle() const { return !listens.empty() && next >= lines.size(); }  // until its file has more lines
    bool StandsStill() const { return stands && IsIdle(); }
    std::string where;    // folder for photographs
    double patience = 1;  // times what the lines say, where frames go faster than the clock

    static std::vector<std::string> VisibleTexts(World& world);
    /// What a finger can reach now: names, and the place of each in units.
    static std::vector<std::pair<std::string, Vec2>> Touchables(Application& app);

private:
    struct Line {
        int number;
        std::vector<std::string> words;
        std::string rest;
        bool quoted;
    };
    bool Run(const Line& line);  // false: not yet. So for each step:
    bool WaitFor(const Line& line);
    bool Press(const Line& line);
    bool Drag(const Line& line);
    bool MoveFinger(const Line& line);
    bool Type(const Line& line);
    bool PressKey(const Line& line);
    bool Photograph(const Line& line);
    bool PrintTexts(const Line& line);
    bool Sleep(const Line& line);
    bool ListenTo(const Line& line);
    bool StandStill(const Line& line);
    bool Quit(const Line& line);

    bool Find(const Line& line, Vec2& place, bool touchable);
    void Touch(InputEvent::Kind kind, Vec2 place, int finger = 1);
    bool Fail(const Line& line, const std::string& what);  // returns false
    void Listen();
    double Waited() const { return app.Seconds() - since; }  // in this step

    Application& app;
    std::vector<Line> lines;
    size_t next = 0;
    double since = -1;
    int phase = 0;
    Vec2 held;
    std::map<int, Vec2> fingers;  // that are down, besides the one of the other steps
    std::string error;
    std::string listens;  // the file that is still being written; empty: there is none
    std::streamoff heard = 0;
    bool stands = false;  // while nothing is to be done
    std::string over;     // what would get the next touch in place of what is meant
};

/// One more step, by its first word. Made as a static object.
struct DriverStep {
    /// Called in every frame until it answers true. What it throws ends the script.
    using Function = bool (*)(const std::vector<std::string>& words);
    DriverStep(const char* name, Function run);
};

}  // namespace engine
