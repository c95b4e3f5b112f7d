#pragma once

#include "engine/object/Event.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UIWidget.h"

namespace engine {

struct InputEvent;
class UILabel;
class UISprite;
struct UITouch;

/// A field to write into. One field at a time has the focus: a touch gives it, a touch elsewhere takes it, Tab hands it on. Shift with keys
/// that move the caret, or a drag, marks a part of it; a double click marks the line, or a word where there are many; Control and A all.
/// What is typed next takes its place, Control with C or X copies it or cuts it out. Control and Z takes back what was written or has gone
/// since the field was chosen. Enter that is pressed twice out of habit, or again while an answer
/// is awaited, submits once.
class UIInput : public Component {
    COMPONENT(UIInput, Component)
public:
    const String& Text() const { return text; }
    /// Also tells `OnChange`, but not when that is what calls: its handler may rewrite the text.
    void SetText(const String& value);
    const String& Placeholder() const { return placeholder; }
    void SetPlaceholder(const String& value);

    Event<> OnChange;
    Event<> OnSubmit;  // Enter; where Enter begins a new line, Enter with Control
    Event<bool> FocusChanged;

    int32_t limit = 0;  // of 16-bit units that can be typed; 0: none. What code sets is never cut
    bool wholeNumbers = false;
    bool manyLines = false;
    bool secret = false;  // shows dots

    bool HasFocus() const;
    void Focus();  // asks `mayFocus` first
    void Unfocus();
    void MarkAll();
    Func<bool()> mayFocus;

    /// The field that is written into, if any.
    static UIInput* Focused(World& world);

    /// What the window does for whoever writes. Set by the program.
    static inline Func<void(const Rect* caret)> showKeyboard;  // shares of the window, y down; null: no more
    static inline Func<String()> clipboard;
    static inline Func<void(const String& text)> copy;
    static inline Func<bool()> isAnswerAwaited;  // null: never

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    static constexpr float CaretWidth = 2;
    void Type(const InputEvent& event);
    void Press(const InputEvent& key);
    void Submit();
    bool Insert(std::string_view typed);  // false: nothing of it
    void FocusNext();
    void Touched();
    void Edited();
    std::pair<int, int> Marked() const;  // from where to where; both are the same: nothing
    bool IsMarked() const { return marked >= 0 && marked != caret; }
    void MarkWord();
    void CopyMarked() const;
    void TakeMarked();  // away
    void KeepOpen();
    void Remember();  // what is about to change
    void TakeBack();
    void Show();
    void PlaceCaret(int letter);
    void ShadeMarked(int end);  // of what is shown
    void Lay(Ref<UISprite>& sprite, Vec2 place, float width);
    int LetterAt(const UITouch& touch) const;
    float Indent() const;

    Ref<UILabel> label;
    Ref<UISprite> frame;  // "input", "input-focus" or "input-wrong"
    String text, placeholder;
    Color placeholderColor = Color::Rgb(0x5F4C40);

    std::u32string letters;    // of `text`
    std::u32string composing;  // what the input method still works on, at the caret
    int caret = 0;             // before this letter
    int marked = -1;           // where the marked part begins or ends, the caret being its other end; -1: nothing is
    int pressed = 0;           // where a finger came down
    std::vector<std::u32string> earlier;
    bool isRemembered = false;  // what was there before the syllable that is being written
    int firstShown = 0;         // of a text longer than the field
    float shownWidth = 0;
    TextLayout layout;                  // of all letters
    Ref<UISprite> mark;                 // the caret's picture
    std::vector<Ref<UISprite>> shades;  // of what is marked, one for each line
    Color textColor;
    bool wrong = false, telling = false, started = false;
    float sinceEdit = 0, sinceFull = 1;  // the latter: since somebody typed more than has room
    double touchedAt = -1;
    double submittedAt = -1;  // what stands there; -1: it may be submitted
};

}  // namespace engine
