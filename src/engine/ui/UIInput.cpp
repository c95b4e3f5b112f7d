/*
 * Edits a text from keys, typed or pasted letters and an input method's open syllable, and draws
 * the part that fits. `letters` holds what is finished and `composing` what is open; Edited joins
 * both into `text`, redraws and tells OnChange. Focus connects Type and the touch handlers to the
 * UISystem, and Unfocus takes them away. Type sends text to Insert and keys to Press. Show lays
 * out the whole text and picks the visible range, and touches, line keys, shades and the caret
 * read their places from that layout, so it has to follow a change of letters or caret.
 */
#include "engine/ui/UIInput.h"

#include <algorithm>

#include <hb.h>

#include "engine/input/DoubleClick.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UIInput, label, frame, text, placeholder, placeholderColor, limit, wholeNumbers, manyLines, secret, wrong, OnChange, OnSubmit,
        FocusChanged)
METHODS(UIInput, Focus, Unfocus, SetText)

namespace {

constexpr float FullSign = 1;  // seconds for which the frame says so
constexpr float MarkedAlpha = 0.3f;

std::u32string Letters(std::string_view text) {
    std::u32string out;
    for (size_t at = 0; at < text.size();) out += char32_t(NextCharacter(text, at));
    return out;
}

String Utf8(std::u32string_view letters) {
    std::string out;
    for (const char32_t c : letters) AppendCharacter(out, c);
    return out;
}

/// What is copied elsewhere brings some along, and keyboards set them behind a heart: nobody could see why a name or a code is refused.
bool IsUnseen(char32_t c) {
    constexpr std::u32string_view Fillers = U"\u00AD\u061C\u115F\u1160\u180E\u3164\uFEFF\uFFA0\uFFFC";
    return (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           (c >= 0xE0000 && c <= 0xE0FFF) || Fillers.find(c) != Fillers.npos;
}

/// The letters that a keyboard would have written. What is copied elsewhere may be in pieces, "ㅎㅏㄴ" for "한" or an accent behind its
/// letter, or as wide as Korean ones: it looks the same, but would be too long, refused as a name, and found by no search.
std::u32string AsKeyed(std::u32string_view pasted) {
    constexpr char32_t Wide = U'！', LastWide = U'～';
    std::u32string out;
    for (char32_t c : pasted) {
        // The wide forms stand in the order of ASCII, a fixed distance away: U+FF21 becomes
        // U+0041, "A".
        if (c >= Wide && c <= LastWide) c -= Wide - U'!';
        if (c == U'∼' || c == U'〜') c = U'~';  // of some Korean and Japanese keyboards
        hb_codepoint_t whole = 0;
        // Pieces join in pairs with the last letter written: U+1112 and U+1161 give U+D558, which
        // then takes U+11AB and becomes U+D55C.
        if (!out.empty() && hb_unicode_compose(hb_unicode_funcs_get_default(), out.back(), c, &whole)) out.back() = whole;
        else out += c == 0x85 || c == 0x2028 || c == 0x2029 ? U'\n' : c == '\t' ? U' ' : c;
    }
    return out;
}

// Counts as UTF-16 does: a character from U+10000 on takes two units, so "a" and one emoji make 3.
int Units(std::u32string_view letters) {
    return int(letters.size()) + int(std::count_if(letters.begin(), letters.end(), [](char32_t c) { return c >= 0x10000; }));
}

}  // namespace

// ---- text ----

void UIInput::SetText(const String& value) {
    if (text == value) return;
    // With "12345" and the caret before the 5, one letter is behind; rewritten as "12,345" the
    // caret lands at 5, again before the 5.
    const int behind = int(letters.size()) - caret;  // a handler that rewrites keeps the caret before the same letters
    letters = Letters(value.View());
    caret = std::max(int(letters.size()) - behind, 0);
    // `text` contains the open syllable, so a rewriting handler hands it back within the value. If
    // it still stands before the caret it is cut out of `letters` and stays open; otherwise it
    // counts as finished. Without this, Edited would insert it a second time.
    const int open = caret - int(composing.size());
    if (open >= 0 && letters.compare(size_t(open), composing.size(), composing) == 0) letters.erase(size_t(caret = open), composing.size());
    else composing.clear();
    Edited();
}

void UIInput::SetPlaceholder(const String& value) {
    placeholder = value;
    Show();
}

void UIInput::Edited() {
    std::u32string all = letters;
    all.insert(size_t(caret), composing);
    text = Utf8(all);
    // The marked place counts in the old letters and may lie beyond the new ones.
    marked = -1;
    sinceEdit = 0;
    Show();
    // A handler of OnChange that calls SetText comes back here; its text is taken and shown, but
    // not told again, which would have no end.
    if (telling) return;
    telling = true;
    OnChange();
    telling = false;
}

std::pair<int, int> UIInput::Marked() const {
    const int end = marked < 0 ? caret : marked;
    return {std::min(caret, end), std::max(caret, end)};
}
// Works without a marked part, too: Marked then gives the caret twice and nothing is erased. It
// doesn't call Edited, so the caller has to.
void UIInput::TakeMarked() {
    const auto [first, last] = Marked();
    letters.erase(size_t(first), size_t(last - first));
    caret = first;
    marked = -1;
}
void UIInput::CopyMarked() const {
    const auto [first, last] = Marked();
    if (copy) copy(Utf8(std::u32string_view(letters).substr(size_t(first), size_t(last - first))));
}

// To be called before a change. The oldest state goes when 200 are kept, and a state equal to the
// last one isn't stored twice.
void UIInput::Remember() {
    constexpr size_t Most = 200;
    if (earlier.size() == Most) earlier.erase(earlier.begin());
    if (earlier.empty() || earlier.back() != letters) earlier.push_back(letters);
}
// States equal to what stands there are skipped first, such as those of an Insert that let nothing
// in, so that one step back is one that can be seen.
void UIInput::TakeBack() {
    while (!earlier.empty() && earlier.back() == letters) earlier.pop_back();
    if (earlier.empty()) return;
    letters = std::move(earlier.back());
    earlier.pop_back();
    caret = int(letters.size());
    Edited();
}

bool UIInput::Insert(std::string_view typed) {
    // While a syllable is composed, Type has already stored what was there before it. Another
    // state here would split one syllable into two steps back.
    if (!std::exchange(isRemembered, false)) Remember();
    bool hasNew = false;
    const std::u32string all = Letters(typed);
    for (char32_t c : secret ? all : AsKeyed(all)) {  // a password stays what it was when it was chosen
        // Without '\r', a line end of "\r\n" comes in as a single '\n'.
        if (c == '\r' || c == 0x7F || IsUnseen(c)) continue;
        if (c == '\n' && !manyLines) c = ' ';
        if (c < ' ' && c != '\n') continue;
        const auto [first, last] = Marked();
        // A minus may only come first, and not before another one: with "-5" and the caret at 0 it
        // is refused, with all of "-5" marked it is taken.
        const bool isFirst = first == 0 && (last == int(letters.size()) || letters[size_t(last)] != '-');
        if (wholeNumbers && !(c >= '0' && c <= '9') && !(c == '-' && isFirst)) continue;
        TakeMarked();  // only what comes in takes its place
        // Checked after the marked part has gone, so its room counts. At limit 10 with 9 units
        // used, an emoji would make 11: it stays out, and so does everything behind it. Setting
        // `sinceFull` to 0 turns the frame to "input-wrong" for a while.
        if (limit > 0 && Units(letters) + (c >= 0x10000 ? 2 : 1) > limit) {
            sinceFull = 0;
            Show();
            break;
        }
        letters.insert(letters.begin() + caret++, c);
        hasNew = true;
    }
    if (!hasNew) return false;
    Edited();
    return true;
}

void UIInput::Type(const InputEvent& event) {
    const bool isEnter = event.key == Key::Enter && (!manyLines || event.control);
    // Any other key, or text that isn't empty, lets the field be submitted again; Enter alone
    // doesn't.
    if (event.kind == InputEvent::Kind::KeyDown ? !isEnter : !event.text.empty()) submittedAt = -1;
    switch (event.kind) {
        case InputEvent::Kind::Text: {
            // The finished text replaces the open syllable. If Insert refuses all of it, Edited
            // must still run, or `text` would keep the syllable.
            const bool wasOpen = !std::exchange(composing, {}).empty();
            if (!Insert(event.text.View()) && wasOpen) Edited();
            break;
        }
        case InputEvent::Kind::Composing: {
            std::u32string open = Letters(event.text.View());
            if (wholeNumbers) open.clear();
            // Once for each syllable, at its first piece, and before the marked part is taken, so
            // that one step back brings that part back.
            if (!open.empty() && !std::exchange(isRemembered, true)) Remember();
            if (!open.empty()) TakeMarked();
            while (limit > 0 && !open.empty() && Units(letters) + Units(open) > limit) {
                open.pop_back();  // it would be gone when it is whole
                sinceFull = 0;
            }
            if (std::exchange(composing, open) != open) Edited();
            // Here the field has refused all that was open. Show leads to PlaceCaret, which hands
            // out the caret again, so with a label and a camera the keyboard is gone only for a
            // moment.
            if (open.empty() && !event.text.empty() && showKeyboard) {  // what nobody sees isn't worked on: Backspace would go there
                showKeyboard(nullptr);
                Show();
            }
            break;
        }
        case InputEvent::Kind::KeyDown:
            if (composing.empty()) Press(event);  // else it is the input method's
            break;
        default:
            break;
    }
}

void UIInput::Press(const InputEvent& event) {
    // A key ends the syllable's step, so the next Insert stores a state of its own.
    isRemembered = false;
    const bool cuts = event.key == Key::X && event.control && IsMarked() && !secret;
    if (cuts) CopyMarked();
    if (cuts || (IsMarked() && (event.key == Key::Backspace || event.key == Key::Delete))) {
        Remember();
        TakeMarked();
        return Edited();
    }
    const int end = int(letters.size());
    // With Shift, the first move fixes the other end at the old caret, hence before the caret
    // changes. The place is clamped, so callers may pass caret - 1 at 0.
    const auto moveTo = [&](int place) {
        if (!event.shift) marked = -1;
        else if (marked < 0) marked = caret;
        caret = std::clamp(place, 0, end);
        sinceEdit = 0;
        Show();
    };
    // Aims at the middle of the wanted line: one line down is 1.5 line heights below the top of
    // the caret's line.
    const auto moveLine = [&](float lines) {
        const Vec2 at = layout.PlaceOf(caret);
        moveTo(layout.CharacterAt({at.x, at.y + (lines + 0.5f) * layout.LineHeight()}));
    };
    // The caret's line is the one before the first that begins later. In "hello\nworld" the lines
    // begin at 0 and 6: place 3 gives 0 and 5, place 8 gives 6 and 11. The last place is in front
    // of the character that ended the line.
    const auto lineOf = [&](int place) {  // its first place, and its last
        const auto isLater = [place](const TextLayout::Line& line) { return int(line.firstCharacter) > place; };
        const auto& lines = layout.Lines();
        const auto next = std::ranges::find_if(lines, isLater);
        const int first = next == lines.begin() ? 0 : int(std::prev(next)->firstCharacter);
        return std::pair(first, next == lines.end() ? end : int(next->firstCharacter) - 1);
    };
    switch (event.key) {
        case Key::Left:
            // Without Shift the arrows leave a marked part at its edges: marked from 2 to 5, Left
            // goes to 2 and Right to 5.
            moveTo(IsMarked() && !event.shift ? Marked().first : caret - 1);
            break;
        case Key::Right:
            moveTo(IsMarked() && !event.shift ? Marked().second : caret + 1);
            break;
        case Key::Home:
            moveTo(manyLines && !event.control ? lineOf(caret).first : 0);
            break;
        case Key::End:
            moveTo(manyLines && !event.control ? lineOf(caret).second : end);
            break;
        case Key::Up:
            if (manyLines && label) moveLine(-1);
            break;
        case Key::Down:
            if (manyLines && label) moveLine(1);
            break;
        case Key::PageUp:
        case Key::PageDown:
            TurnList(event.key, GetWorld().Service<UISystem>(), GetWorld());  // who writes also reads what others have written
            break;
        case Key::Backspace:
            if (caret == 0) break;
            Remember();
            letters.erase(size_t(--caret), 1);
            Edited();
            break;
        case Key::Delete:
            if (caret == end) break;
            Remember();
            letters.erase(size_t(caret), 1);
            Edited();
            break;
        case Key::Enter:
            if (manyLines && !event.control) Insert("\n");
            else Submit();
            break;
        case Key::Tab:
            FocusNext();
            break;
        case Key::A:
            if (event.control) MarkAll();
            break;
        case Key::C:
            if (event.control && IsMarked() && !secret) CopyMarked();
            break;
        case Key::V:
            if (event.control && clipboard) Insert(clipboard().View());
            break;
        case Key::Z:
            if (event.control) TakeBack();
            break;
        case Key::Escape:
        case Key::Back:
            Unfocus();
            break;
        default:
            break;
    }
}

void UIInput::MarkAll() {
    if (!HasFocus()) return;
    marked = 0;
    caret = int(letters.size());
    Show();
}
// Grows from the caret to the next blank on both sides: in "one two" at 5 it marks 4 to 7, at 3 it
// marks "one". Touched calls Show afterwards.
void UIInput::MarkWord() {
    const auto isBlank = [](char32_t c) { return c == ' ' || c == '\n'; };
    const auto end = std::find_if(letters.begin() + caret, letters.end(), isBlank);
    const auto begin = std::find_if(std::make_reverse_iterator(letters.begin() + caret), letters.rend(), isBlank).base();
    marked = int(begin - letters.begin());
    caret = int(end - letters.begin());
}

void UIInput::Submit() {
    // Stays closed until Type sees other input or OnUpdate finds the double click time over and no
    // answer awaited.
    if (submittedAt >= 0) return;
    submittedAt = GetWorld().Clock().unscaledTime;
    OnSubmit();
}

// ---- focus ----

UIInput* UIInput::Focused(World& world) { return dynamic_cast<UIInput*>(world.Service<UISystem>().focus.Get()); }
bool UIInput::HasFocus() const { return GetWorld().Service<UISystem>().focus == this; }

void UIInput::Focus() {
    if (HasFocus() || !IsActive() || (mayFocus && !mayFocus())) return;
    // Before `system.focus` changes: Unfocus returns at once for a field that no longer has the
    // focus, and would leave its handlers connected and its syllable open.
    if (UIInput* other = Focused(GetWorld())) other->Unfocus();
    UISystem& system = GetWorld().Service<UISystem>();
    system.focus = this;
    system.Typed.Add(this, [this](const InputEvent& event) { Type(event); });
    system.AnyPressed.Add(this, [this](const UITouch& touch) {
        // A press on the field itself keeps the focus and notes the letter, which becomes the
        // fixed end if a drag follows.
        if (!touch.pressed || &touch.pressed->Object() != &Object()) return Unfocus();
        pressed = LetterAt(touch);
    });
    Object().GetOrAdd<UICollider>().Dragged.Add(this, [this](Vec2) {
        // First, because it can change the letters and the layout from which the caret's place is
        // then read.
        KeepOpen();
        marked = pressed;
        caret = LetterAt(*GetWorld().Service<UISystem>().CurrentTouch());
        Show();
    });
    earlier.clear();
    isRemembered = false;
    caret = int(letters.size());
    sinceEdit = 0;
    Show();
    FocusChanged(true);
}

/// Among the nearest fields around this one, and from the last to the first.
void UIInput::FocusNext() {
    std::vector<UIInput*> fields;
    for (GameObject* around = Object().Parent(); around && fields.size() < 2; around = around->Parent()) {
        // Each round gathers from the whole branch again, so what the smaller one gave would be in
        // there twice.
        fields.clear();
        around->GetAllInChildren(fields);
    }
    const auto self = std::find(fields.begin(), fields.end(), this);
    if (fields.size() > 1) (self + 1 == fields.end() ? fields.front() : self[1])->Focus();
}

/// The last syllable counts, too, and the input method begins anew.
void UIInput::KeepOpen() {
    if (composing.empty()) return;
    if (showKeyboard) showKeyboard(nullptr);
    // Emptied before Insert, whose Edited would otherwise add the open syllable to the letters
    // that already contain it. If Insert refuses it, Edited takes it out of `text`.
    const String last = Utf8(std::exchange(composing, {}));
    if (!Insert(last.View())) Edited();
}

void UIInput::Unfocus() {
    if (!HasFocus()) return;
    // While the focus is still here. The Show it causes may call for the keyboard again, so that
    // is closed further down, after the focus has gone.
    KeepOpen();
    UISystem& system = GetWorld().Service<UISystem>();
    system.focus = nullptr;
    system.Typed.RemoveAllOf(this);
    system.AnyPressed.RemoveAllOf(this);
    Object().GetOrAdd<UICollider>().Dragged.RemoveAllOf(this);
    firstShown = 0;
    marked = -1;
    if (showKeyboard) showKeyboard(nullptr);
    Show();
    FocusChanged(false);
}

void UIInput::Touched() {
    KeepOpen();
    const bool had = HasFocus();
    const double now = GetWorld().Clock().unscaledTime;
    // The time is stored at every click, but a double one counts only if the field had the focus
    // before. After a first click that brought the focus, the second can therefore mark.
    const bool isDouble = now - std::exchange(touchedAt, now) < DoubleClick && had;
    Focus();
    const UITouch* touch = GetWorld().Service<UISystem>().CurrentTouch();
    // Asked again, since `mayFocus` can refuse and a handler of FocusChanged can give the focus
    // away.
    if (!HasFocus() || !label || !touch || !touch->camera || letters.empty()) return;
    if (!had) Show();
    caret = LetterAt(*touch);
    marked = -1;
    if (isDouble) manyLines ? MarkWord() : MarkAll();
    sinceEdit = 0;
    Show();
}

int UIInput::LetterAt(const UITouch& touch) const {
    if (!label || !touch.camera) return caret;
    const Vec3 point = label->Object().WorldMatrix().Inverted().Point(touch.camera->ToWorld(touch.position));
    const Vec2 origin = label->TextOrigin();
    // The layout holds the whole text, while the label begins at `firstShown`. If that letter lies
    // at x 40 and nothing is indented, a touch 25 to the right of the label's origin is at 65 in
    // the layout.
    const Vec2 start = layout.PlaceOf(firstShown);
    return layout.CharacterAt({point.x - origin.x + (manyLines ? 0 : start.x - Indent()), origin.y - point.y + start.y});
}

// ---- hooks ----

void UIInput::OnEnable() {
    UICollider& collider = Object().GetOrAdd<UICollider>();
    // OnDisable leaves this handler in place, so without the removal an object enabled twice would
    // answer each click twice.
    collider.Clicked.RemoveAllOf(this);
    collider.Clicked.Add(this, [this] { Touched(); });
    // Read once, before the first Show: later the label may wear the placeholder's colour.
    if (!started && label) textColor = label->GetColor();
    started = true;
    letters = Letters(text.View());
    caret = int(letters.size());
    Show();
}

void UIInput::OnDisable() { Unfocus(); }

void UIInput::OnUpdate() {
    const bool isHabit = GetWorld().Clock().unscaledTime - submittedAt < DoubleClick;
    // Both have to be over: the time in which a second Enter is mere habit, and the wait for an
    // answer.
    if (submittedAt >= 0 && !isHabit && !(isAnswerAwaited && isAnswerAwaited())) submittedAt = -1;
    if (sinceFull < FullSign) {
        sinceFull += GetWorld().Clock().unscaledDelta;
        // Once, when the time is up, to give the frame its usual picture back.
        if (sinceFull >= FullSign) Show();
    }
    if (!mark || !HasFocus()) return;
    // Seen in the first half of each second. Edits and moves set `sinceEdit` to 0, so the caret is
    // visible while somebody writes.
    sinceEdit = std::fmod(sinceEdit + GetWorld().Clock().unscaledDelta, 1.0f);
    mark->SetAlpha(!IsMarked() && sinceEdit < 0.5f ? 1.0f : 0.0f);
}

// ---- what is seen ----

/// Where a line that isn't full begins, by its label's alignment.
float UIInput::Indent() const {
    const TextAlignment alignment = label->Options().alignment;
    // A label 200 wide with 120 shown leaves 80 free: centred, the text begins at 40. `shownWidth`
    // is set for a single line, and Indent is asked for no other.
    const float free = float(label->Width()) - shownWidth;
    return alignment == TextAlignment::Center ? free / 2 : alignment == TextAlignment::Right ? free : 0;
}

void UIInput::Show() {
    if (!label || !started) return;
    const bool focused = HasFocus();
    if (frame) frame->SetSprite(wrong || sinceFull < FullSign ? "input-wrong" : focused ? "input-focus" : "input");

    // One dot for each letter, so places in the layout still count the letters.
    std::u32string all = secret ? std::u32string(letters.size(), U'•') : letters;
    all.insert(size_t(caret), composing);
    TextOptions o = label->Options();
    // A '[' that somebody typed must be laid out as a letter. Only the text for the label below
    // carries markup.
    o.markup = false;
    o.places = true;
    // Measured from the left without the label's width, as the visible part is cut out below; the
    // alignment returns through Indent.
    if (!manyLines) {
        o.width = 0;
        o.alignment = TextAlignment::Left;
    }
    layout.Set(Utf8(all).View(), o);

    // Of a text longer than the field the part around the caret.
    int end = int(all.size());
    const int at = caret + int(composing.size());
    if (manyLines) {
        const float height = layout.LineHeight();
        const auto lineOf = [&](int letter) { return int(std::lround(layout.PlaceOf(letter).y / height)); };
        const auto& lines = layout.Lines();
        const int count = int(lines.size()), room = std::max(3, int(float(label->Height()) / height)), line = lineOf(at);
        // The one above and the one below are seen, too: a touch there leads on.
        int first = focused ? std::clamp(lineOf(std::min(firstShown, end)), line - room + 2, std::max(line - 1, 0)) : 0;
        // Never scrolled past the end: of 6 lines with room for 4, the first is at most 2.
        first = std::clamp(first, 0, std::max(count - room, 0));
        firstShown = int(lines[size_t(first)].firstCharacter);
        if (first + room < count) end = int(lines[size_t(first + room)].firstCharacter);
        // Without the last visible line's own break, which would give the label an empty line
        // more.
        if (end < int(all.size()) && all[size_t(end - 1)] == '\n') --end;
    } else {
        const float room = float(label->Width()) - CaretWidth;
        const auto x = [&](int letter) { return layout.PlaceOf(letter).x; };
        // First the caret is brought into view, then the start goes back while the rest still
        // fits, then the end is cut. With room 100 and letters 10 wide, 15 letters with the caret
        // last begin at 5; once only 10 are left they begin at 0 again.
        firstShown = focused ? std::clamp(firstShown, 0, at) : 0;
        while (focused && x(at) - x(firstShown) > room) ++firstShown;
        while (firstShown > 0 && x(end) - x(firstShown - 1) <= room) --firstShown;
        while (x(end) - x(firstShown) > room) --end;
        shownWidth = x(end) - x(firstShown);
    }

    std::string shown;
    for (int i = firstShown; i < end; ++i) {
        // Lines end where the caret's do; the label alone would give a last word company.
        if (i > firstShown && layout.PlaceOf(i).y > layout.PlaceOf(i - 1).y && all[size_t(i - 1)] != '\n') shown += '\n';
        // A syllable that begins before the visible part is coloured from the first shown letter
        // on.
        if (!composing.empty() && i == std::max(caret, firstShown)) shown += "[b5714a]";
        if (!composing.empty() && i == at) shown += "[-]";
        // Doubled, so that the label shows it and doesn't read it as markup.
        if (all[size_t(i)] == '[') shown += '[';
        AppendCharacter(shown, all[size_t(i)]);
    }
    const bool empty = all.empty();
    label->SetMarkup(true);
    label->SetColor(empty ? placeholderColor : textColor);
    label->SetText(empty ? String(EscapeMarkup(placeholder.View())) : String(shown));
    ShadeMarked(end);
    PlaceCaret(at);
}

void UIInput::Lay(Ref<UISprite>& sprite, Vec2 place, float width) {
    if (!sprite) {
        GameObject& object = GetWorld().Create("caret", &label->Object());
        object.SetLayer(label->Object().Layer());
        sprite = &object.Add<UISprite>();
        sprite->SetSprite("white");
        sprite->SetPivot(Pivot::TopLeft);
        sprite->SetDepth(label->Depth() + 1);
    }
    const float height = std::round(label->FontSize() * 1.2f);
    sprite->SetSize(int(width), int(height));
    sprite->SetColor(textColor);
    // From places in the whole text to places in what is shown; a single line also gets its
    // indent.
    place.y -= layout.PlaceOf(firstShown).y;
    if (!manyLines) place.x += Indent() - layout.PlaceOf(firstShown).x;
    const Vec2 origin = label->TextOrigin();
    // The layout counts y downwards, the label upwards. A line height of 30 and a font size of 20
    // give a height of 24, moved down by 3 to stand in the middle.
    sprite->Object().SetLocalPosition(
        {std::round(origin.x + place.x), std::round(origin.y - place.y - (layout.LineHeight() - height) / 2), 0});
}

void UIInput::ShadeMarked(int end) {
    // Shades are hidden and used again, not removed, so there are as many as the most lines marked
    // so far.
    for (const auto& shade : shades)
        if (shade) shade->SetAlpha(0);
    if (!HasFocus() || !IsMarked()) return;
    const auto [first, last] = Marked();
    const auto& lines = layout.Lines();
    for (size_t i = 0, used = 0; i < lines.size(); ++i) {
        // For the last line one more than there are letters, so that `to` can't reach it and the
        // width comes from the letter's place.
        const int next = i + 1 < lines.size() ? int(lines[i + 1].firstCharacter) : int(letters.size()) + 1;
        const int from = std::max({first, firstShown, int(lines[i].firstCharacter)}), to = std::min({last, end, next});
        if (from >= to) continue;
        const Vec2 place = layout.PlaceOf(from);
        if (used == shades.size()) shades.emplace_back();
        // When the mark goes on to the next line, the place of `to` is already down there, so the
        // line's own width counts. The least width lets a marked empty line be seen.
        Lay(shades[used], place, std::max((to == next ? lines[i].width : layout.PlaceOf(to).x) - place.x, CaretWidth));
        shades[used++]->SetAlpha(MarkedAlpha);
    }
}

void UIInput::PlaceCaret(int at) {
    if (!HasFocus()) {
        if (mark) mark->SetAlpha(0);
        return;
    }
    Lay(mark, layout.PlaceOf(at), CaretWidth);
    mark->SetAlpha(IsMarked() ? 0 : 1);

    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!showKeyboard || !camera) return;
    const Vec2 place = camera->InWindow(mark->Object().Position());
    // The height as a share of the window: a mark 24 high, a camera 800 high and a place of height
    // 1 give 0.03.
    const Rect window{place.x, place.y, 0, float(mark->Height()) / camera->Size().y * camera->Place().height};
    showKeyboard(&window);
}

}  // namespace engine
