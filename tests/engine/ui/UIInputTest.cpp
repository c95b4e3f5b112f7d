/*
 * Drives a text field through the events a player causes and compares its text, its label and what
 * its handlers were told. Type, Press and the fixture's touches send events to ui, which passes
 * them to the field that has the focus. Text comes either finished or as a syllable still being
 * composed, which the next event of its kind replaces. Some hooks of UIInput are static and so
 * shared by all fields: a test that sets them to lambdas over its own variables has to clear them
 * before it ends.
 */
#include "engine/ui/UIInput.h"

#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "tests/engine/ui/UiFixture.h"

namespace engine {

class UIInputTest : public UiFixture {
protected:
    // Builds one field of 200 by 48 around the origin with a label of 180 in it. The text thus
    // starts at x = -90, a tap at 0 hits the field and one at 400 misses it.
    UIInputTest() {
        root->GetOrAdd<UIPanel>();
        UICollider& place = MakeTouchable("input", 0, 0, 200, 48);
        GameObject& inside = Make("label", 0, 0, &place.Object());
        label = &inside.Add<UILabel>();
        label->SetSize(180, 30);
        label->SetPivot(Pivot::Left);
        input = &place.Object().Add<UIInput>();
        input->SetEnabled(false);  // templates set members before anything runs
        *static_cast<Ref<UILabel>*>(UIInput::StaticType().FindMember("label")->In(input)) = label;
        input->SetEnabled(true);
        Frame();
    }
    // Sends finished text by default; Composing sends the syllable an input method still works on,
    // and an empty one closes it.
    void Type(const char* text, InputEvent::Kind kind = InputEvent::Kind::Text) {
        InputEvent event;
        event.kind = kind;
        event.text = text;
        ui.Handle(event);
    }
    // Sends the key alone. The letter it stands for would come as a separate text event, so
    // Press(Key::A) writes nothing.
    void Press(Key key, bool control = false, bool shift = false) {
        InputEvent event;
        event.kind = InputEvent::Kind::KeyDown;
        event.key = key;
        event.control = control;
        event.shift = shift;
        ui.Handle(event);
    }

    UIInput* input;
    UILabel* label;
};

TEST_F(UIInputTest, TouchesGiveAndTakeTheFocus) {
    int keys = 0;
    ui.AnyKey.Add([&](Key) { ++keys; });
    Type("lost");
    Press(Key::A);
    Tap(0, 0);
    EXPECT_TRUE(input->HasFocus());
    Type("Wick");
    Press(Key::A);
    EXPECT_EQ(input->Text(), "Wick");
    // Only the first A counted, which came before the field had the focus.
    EXPECT_EQ(keys, 1);  // what hangs on keys rests while somebody writes
    Tap(400, 0);
    EXPECT_FALSE(input->HasFocus());
    Type("lost");
    EXPECT_EQ(input->Text(), "Wick");

    input->mayFocus = [] { return false; };
    Tap(0, 0);
    EXPECT_FALSE(input->HasFocus());
}

TEST_F(UIInputTest, TabLeadsThroughTheFieldsOfAForm) {
    UIInput& second = MakeTouchable("second", 0, 100, 200, 48).Object().Add<UIInput>();
    Frame();
    input->Focus();
    Press(Key::Tab);
    EXPECT_TRUE(second.HasFocus());
    // From the last field Tab goes round to the first.
    Press(Key::Tab);
    EXPECT_TRUE(input->HasFocus());
}

TEST_F(UIInputTest, KeysEditAtTheCaret) {
    // The text goes from "lanten" to "lantern" by the "r" before its last letter, to "lanter" by
    // Backspace, to "anter" by Delete at the start and to "Lanter" at last.
    input->Focus();
    Type("lanten");
    Press(Key::Left);
    Type("r");
    Press(Key::End);
    Press(Key::Backspace);
    Press(Key::Home);
    Press(Key::Delete);
    Type("L");
    EXPECT_EQ(input->Text(), "Lanter");
    int submits = 0;
    input->OnSubmit.Add([&] { ++submits; });
    Press(Key::Enter);
    EXPECT_EQ(submits, 1);
    input->manyLines = true;
    // The caret still stands behind the "L", so the break goes there. With many lines it takes
    // Control and Enter to submit.
    Press(Key::Enter);
    EXPECT_EQ(submits, 1);
    EXPECT_EQ(input->Text(), "L\nanter");
    Press(Key::Enter, true);
    EXPECT_EQ(submits, 2);
}

TEST_F(UIInputTest, WhatWasMarkedCanBeCopiedCutAndHadBack) {
    String board;
    UIInput::copy = [&board](const String& text) { board = text; };
    UIInput::clipboard = [&board] { return board; };
    input->Focus();
    Type("lantern");
    Press(Key::A, true);
    Press(Key::C, true);
    // The key must leave the marking alone, or the letter after it would find nothing to replace.
    Press(Key::A);  // which a keyboard tells before its letter
    Type("a");      // slipped: all of it is gone
    Type("h");
    EXPECT_EQ(input->Text(), "ah");
    // One step takes back the "h", the other the slip, and the caret ends up behind the text,
    // where the paste then goes.
    Press(Key::Z, true);
    Press(Key::Z, true);
    EXPECT_EQ(input->Text(), "lantern");
    Press(Key::V, true);
    EXPECT_EQ(input->Text(), "lanternlantern");
    Press(Key::A, true);
    // All events of one syllable, together with the marked text it replaced, make a single step
    // for undo.
    Type("ㄹ", InputEvent::Kind::Composing);
    Type("라", InputEvent::Kind::Composing);
    Type("", InputEvent::Kind::Composing);
    Type("라");
    Press(Key::Z, true);
    EXPECT_EQ(input->Text(), "lanternlantern");
    board = nullptr;
    input->secret = true;
    Press(Key::A, true);
    Press(Key::C, true);
    // Cutting a secret text must neither copy nor remove it.
    Press(Key::X, true);
    EXPECT_EQ(input->Text(), "lanternlantern");
    EXPECT_TRUE(board.empty()) << "nobody reads a password so";
    input->secret = false;
    // The marking from before still holds, so no second Control and A is needed.
    Press(Key::X, true);
    EXPECT_EQ(input->Text(), "");
    EXPECT_EQ(board, "lanternlantern");
    UIInput::copy = nullptr;
    UIInput::clipboard = nullptr;
}

TEST_F(UIInputTest, WhatNobodySeesIsNotTakenIn) {
    input->Focus();
    // Among the letters are a byte order mark, a space without width, a variation selector and a
    // sign that turns the writing direction. The ordinary space and the heart stay.
    Type("\uFEFFLA\u200BMP \u2665\uFE0F\u202E");
    EXPECT_EQ(input->Text(), "LAMP \u2665");
}

TEST_F(UIInputTest, WhatIsPastedBecomesTheLettersOfAKeyboard) {
    const struct {
        const char *pasted, *written;
    } cases[] = {
        {"\u1112\u1161\u11AB\u1100\u1173\u11AF", "한글"}, {"cafe\u0301", "café"}, {"Ｎｏ．１∼２！", "No.1~2!"},
        {"name\tpower\u2028next", "name power next"},     {"\u3164", ""},
    };
    input->Focus();
    // Just enough for "name power next". The limit has to count what is written in the end: Hangul
    // pasted as six single letters becomes two syllables.
    input->limit = 15;
    for (const auto& one : cases) {
        input->SetText("");
        Type(one.pasted);
        EXPECT_EQ(input->Text(), one.written);
    }
}

TEST_F(UIInputTest, EnterPressedTwiceSubmitsOnceAndAFirstOneAlways) {
    // Long enough that a later Enter no longer passes for the second half of a double press.
    constexpr int Moment = 60;  // frames
    const auto wait = [this] {
        for (int i = 0; i < Moment; ++i) Frame();
    };
    bool isWaiting = false;
    UIInput::isAnswerAwaited = [&isWaiting] { return isWaiting; };
    std::string sent;
    input->OnSubmit.Add([&] {
        sent += std::string(input->Text().View()) + " ";
        isWaiting = true;
    });
    input->Focus();
    Type("LAMP");
    // An answer awaited for another reason must not swallow the first Enter. After that the same
    // text isn't sent again while waiting, neither at once nor after a moment.
    isWaiting = true;  // for something else
    Press(Key::Enter);
    Press(Key::Enter);
    wait();
    Press(Key::Enter);
    EXPECT_EQ(sent, "LAMP ");
    // A changed text goes out even while an answer is awaited.
    Type("S");
    Press(Key::Enter);
    EXPECT_EQ(sent, "LAMP LAMPS ");
    isWaiting = false;  // it was refused: he may try again
    wait();
    Press(Key::Enter);
    EXPECT_EQ(sent, "LAMP LAMPS LAMPS ");
    // The lambda refers to a local variable of this test.
    UIInput::isAnswerAwaited = nullptr;
}

TEST_F(UIInputTest, OnlyWhatIsAllowedComesIn) {
    input->Focus();
    input->limit = 5;
    // Two letters, two for the sign and one for "c" make five, so "d" finds no room.
    Type("ab😀cd");  // a sign beyond 16 bits counts twice
    EXPECT_EQ(input->Text(), "ab😀c");
    // The limit binds what is typed, not what code sets.
    input->SetText("longer than that");
    EXPECT_EQ(input->Text(), "longer than that");
    input->SetText("");
    input->wholeNumbers = true;
    // A minus is taken only at the start; the letter, the second minus, the point and the line
    // break drop out.
    Type("-1a-2.5\n");
    Type("가", InputEvent::Kind::Composing);
    EXPECT_EQ(input->Text(), "-125");
    input->MarkAll();
    Type("a");
    // Lets go of the marking with the caret at the end, so the 7 is added and doesn't replace the
    // number.
    Press(Key::Right);
    Type("7");
    EXPECT_EQ(input->Text(), "-1257") << "what can't come in takes nothing away";
}

TEST_F(UIInputTest, AHandlerMayRewriteTheText) {
    int changes = 0;
    input->OnChange.Add([&] {
        ++changes;
        std::string text = input->Text();
        std::erase(text, ' ');
        // Setting the text in a handler must not call the handler again, or this would never end.
        input->SetText(text);
    });
    input->Focus();
    Type("ab");
    Press(Key::Left);
    // The field holds "a x b" for a moment and "axb" after the handler. The caret has to stay
    // behind the "x" for the "y" to land there.
    Type(" x ");
    Type("y");
    EXPECT_EQ(input->Text(), "axyb");
    EXPECT_EQ(changes, 3);
}

TEST_F(UIInputTest, TheInputMethodsLastSyllableCounts) {
    input->Focus();
    Type("안", InputEvent::Kind::Composing);
    EXPECT_EQ(input->Text(), "안");
    // While a syllable is open, the field leaves this key alone; otherwise one press would delete
    // twice.
    Press(Key::Backspace);  // the input method's own
    Type("안");
    Type("녕", InputEvent::Kind::Composing);
    EXPECT_EQ(StripMarkup(label->Text().View()), "안녕");
    // Moving the caret closes the open syllable where it stands, and the next one starts at the
    // new place.
    Tap(-90, 0);  // where the caret goes
    Type("참", InputEvent::Kind::Composing);
    EXPECT_EQ(input->Text(), "참안녕");
    // Losing the focus keeps the open syllable too.
    Tap(400, 0);
    EXPECT_EQ(input->Text(), "참안녕");
}

TEST_F(UIInputTest, AnOpenSyllableIsPartOfTheText) {
    std::vector<std::string> told;
    input->OnChange.Add([&] {
        std::string text(input->Text().View());
        told.push_back(text);
        std::erase(text, 'x');
        input->SetText(text);
    });
    input->Focus();
    input->limit = 3;
    Type("a");
    Type("b");
    Press(Key::Left);
    Type("녀", InputEvent::Kind::Composing);
    // Takes the place of the syllable before it, so the text stays at three characters and within
    // the limit.
    Type("녕", InputEvent::Kind::Composing);
    Type("녕");
    Type("한", InputEvent::Kind::Composing);  // a fourth has no room
    Type("한");
    EXPECT_EQ(told, (std::vector<std::string>{"a", "ab", "a녀b", "a녕b", "a녕b"}));
    EXPECT_EQ(input->Text(), "a녕b");
    input->SetText("");
    // The handler removes the "x" at once, so the field is empty when the next syllable opens.
    Type("x");
    Type("가", InputEvent::Kind::Composing);
    input->SetText("x가");  // who rewrites keeps what is still open
    // Replaces the open syllable in "x가", which gives "x각", and the handler then takes out the
    // "x".
    Type("각", InputEvent::Kind::Composing);
    EXPECT_EQ(input->Text(), "각");
    input->Unfocus();
    EXPECT_EQ(input->Text(), "각");
}

TEST_F(UIInputTest, WhatIsMarkedMakesRoomForWhatIsTypedNext) {
    input->SetText("Lamplighter");
    input->Focus();
    InputEvent all;
    all.kind = InputEvent::Kind::KeyDown;
    all.key = Key::A;
    all.control = true;
    // Finished and composed text must both replace what is marked, even with a key event in
    // between.
    for (const auto kind : {InputEvent::Kind::Text, InputEvent::Kind::Composing}) {
        ui.Handle(all);
        Press(Key::M);  // a letter's key comes before the letter
        Type("마", kind);
        EXPECT_EQ(input->Text(), "마");
        Type("마");
    }
    ui.Handle(all);
    // The caret goes to the start, where Backspace has nothing to delete.
    Press(Key::Left);
    Press(Key::Backspace);
    EXPECT_EQ(input->Text(), "마") << "whoever moves the caret has let go of it";
    ui.Handle(all);
    Press(Key::Backspace);
    EXPECT_EQ(input->Text(), "");
}

TEST_F(UIInputTest, APartIsMarkedByKeysADragOrADoubleClick) {
    const auto mark = [this](Key key, int times) {
        for (int i = 0; i < times; ++i) Press(key, false, true);
    };
    String board;
    UIInput::copy = [&board](const String& text) { board = text; };
    input->Focus();
    Type("가나다라");
    mark(Key::Left, 2);
    Press(Key::C, true);
    EXPECT_EQ(board, "다라");
    Type("마", InputEvent::Kind::Composing);
    Type("마");
    EXPECT_EQ(input->Text(), "가나마");
    // One step out and one back leave an empty marking, so each Backspace takes a single
    // character: first "마", then "나".
    mark(Key::Left, 1);
    mark(Key::Right, 1);
    Press(Key::Backspace);  // nothing is marked any more
    Press(Key::Backspace);
    EXPECT_EQ(input->Text(), "가");
    Type("나다");
    mark(Key::Home, 1);
    Press(Key::Right);
    Type("라");
    EXPECT_EQ(input->Text(), "가나다라") << "the caret goes to the end of what was marked";

    // The drag begins and ends beyond the label's edges at -90 and 90 and still reaches the first
    // and the last character.
    Down(-95, 0);
    Move(-60, 0);
    Move(95, 0);
    Up(95, 0);
    Press(Key::X, true);
    EXPECT_EQ(board, "가나다라");
    EXPECT_EQ(input->Text(), "");

    label->SetPivot(Pivot::TopLeft);
    input->manyLines = true;
    input->SetText("one two\nthree");
    // Two taps at one place mark the word there, "one", and not the whole text.
    Tap(-85, -10);
    Tap(-85, -10);
    Type("1");
    EXPECT_EQ(input->Text(), "1 two\nthree") << "nobody means the whole notice";
    UIInput::copy = nullptr;
}

TEST_F(UIInputTest, OfALongLineThePartAroundTheCaretIsSeen) {
    input->Focus();
    // What is typed is never markup: the "[b]" shows as three plain characters.
    Type("[b]somebody has lit the mill again and left");
    EXPECT_LE(label->Layout().Size().x, 180);
    EXPECT_TRUE(StripMarkup(label->Text().View()).ends_with("and left"));
    Press(Key::Home);
    EXPECT_TRUE(StripMarkup(label->Text().View()).starts_with("[b]some"));
    // A touch between two letters puts the caret there: "[b]" takes about 27 units.
    Tap(-90 + 27, 0);
    Type("X");
    EXPECT_TRUE(input->Text().starts_with("[b]X")) << input->Text();
}

TEST_F(UIInputTest, OfManyLinesThoseAroundTheCaretAreSeen) {
    label->SetSize(180, 90);
    label->SetPivot(Pivot::TopLeft);
    input->manyLines = true;
    input->Focus();
    Type("one\ntwo\nthree\nfour\nfive");
    // Three lines fit into a height of 90, and the caret stands in the last one.
    EXPECT_EQ(label->Text(), "three\nfour\nfive");
    // From "five" up to "two", which is then shown between its neighbours.
    for (int i = 0; i < 3; ++i) Press(Key::Up);
    EXPECT_EQ(label->Text(), "one\ntwo\nthree");
    Press(Key::End);
    Type("!");
    Press(Key::Home);
    Type("-");
    EXPECT_EQ(label->Text(), "one\n-two!\nthree") << "of the caret's own line";
    // With Control, End goes to the end of the whole text. The break typed there opens an empty
    // line, which is shown as the caret is in it.
    Press(Key::End, true);
    Type("\n");
    EXPECT_EQ(label->Text(), "four\nfive\n");
}

}  // namespace engine
