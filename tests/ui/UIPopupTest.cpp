/*
 * Checks popups as a player meets them: how they are stacked, how they close, and how touches,
 * keys, the wheel, blockers and tooltips reach or miss them. Open1 shows a popup whose callback
 * appends its result number to a shared string, and the tests compare that string. Tap and Press
 * send events to the app and then run frames. Those frame counts matter, since several tests
 * depend on how soon a second input follows the first. A test that needs another kind of popup
 * replaces the template before it calls Open1.
 */
#include "GameFixture.h"

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UIMessageTooltip.h"
#include "ui/UINoticePopup.h"

namespace game {
namespace {

// A popup that can put off its consent to close. While later is set, each request to close leaves
// its callback in answers, and the popup waits until the test calls it; otherwise consent comes at
// once.
class TestPopup : public UIPopupBase {
    COMPONENT(TestPopup, UIPopupBase)
public:
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override {
        if (later) answers.push_back(answer);
        else answer(true);
    }
    bool later = false;
    List<Func<void(bool)>> answers;
};
MEMBERS(TestPopup)

class UIPopupTest : public GameFixture {
protected:
    UIPopupTest() {
        templates["scene/S"] = SceneText("NoView");
        // The key is in lower case while Open1 asks for "Ui/Popup/Test"; both spellings lead to
        // this template. Sheet is the area that counts as the popup itself for a touch, and Inner
        // has a panel of its own to show how depths are added up.
        templates["ui/popup/Test"] =
            R"({"name":"Test","components":[{"type":"TestPopup","useBlurredBackground":true}],
                "children":[{"name":"Sheet","components":[{"type":"UIWidget","width":400,"height":200}]},{"name":"Inner","components":[{"type":"UIPanel","depth":5}]}]})";
        templates["_Prefab/UIBlocker"] =
            R"({"name":"UIBlocker","components":[{"type":"UIBlocker"},{"type":"UIPanel"},{"type":"UICollider","fitsWidget":false,"size":[3000,2000]}]})";
        Open("S");
    }
    // Each result is written as its number and a blank, so "5 0 " means two closings. In these
    // tests 0 comes from Ok, 1 from Yes, and 5 from leaving without an answer: a touch beside the
    // popup, Escape, Close or forced destruction.
    TestPopup& Open1() {
        TestPopup* popup =
            UIPopupBase::Show<TestPopup>("Ui/Popup/Test", [this](UIPopupResult r) { results += std::to_string(int(r)) + " "; });
        EXPECT_TRUE(popup);
        return *popup;
    }
    // Positions are fractions of the screen, so 0.5, 0.5 is its middle. Down and up arrive without
    // a frame between them; the frames run afterwards and set the distance to the next tap.
    void Tap(float x, float y, int frames = 8) {
        InputEvent event;
        event.finger = 1;
        event.position = {x, y};
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            event.kind = kind;
            app.Handle(event);
        }
        Frames(frames);
    }
    // Sends no KeyUp, so a key pressed twice through here looks like one that is held. A test that
    // needs a fresh press has to send the release itself.
    void Press(Key key, int frames = 6) {
        InputEvent event;
        event.kind = InputEvent::Kind::KeyDown;
        event.key = key;
        app.Handle(event);
        Frames(frames);
    }
    std::string results;
};

}  // namespace

TEST_F(UIPopupTest, EachStandsAboveTheOneBeneathAndTheTopAloneOnItsLayer) {
    TestPopup &first = Open1(), &second = Open1();
    // Each popup begins 10000 above the one beneath. A panel inside keeps its own depth on top of
    // that, so Inner with 5 stands at 30005 in the second popup.
    EXPECT_EQ(first.Object().Get<UIPanel>()->Depth(), 20000);
    EXPECT_EQ(second.Object().Get<UIPanel>()->Depth(), 30000);
    EXPECT_EQ(second.Object().Find("Inner")->panel->Depth(), 30005);
    EXPECT_EQ(second.Object().Get<UIPanel>()->SortingOrder(), 3000);
    // Working out the depth again must give the same value, not add the base a second time.
    second.RefreshDepth();
    EXPECT_EQ(second.Object().Get<UIPanel>()->Depth(), 30000);
    EXPECT_EQ(first.Object().Layer(), LayerUi);
    EXPECT_EQ(second.Object().Layer(), LayerPopup);
    // Once the top popup has closed, the one beneath must be given the popup layer, or it would
    // stay on the ordinary one with nothing above it.
    second.Yes();
    Frames(8);
    EXPECT_EQ(first.Object().Layer(), LayerPopup);
    EXPECT_EQ(results, "1 ");
}

TEST_F(UIPopupTest, TouchBesideItClosesAndTwoLateAnswersCloseOnce) {
    Open1();
    Frames(8);
    Tap(0.5f, 0.5f);  // on its sheet
    EXPECT_TRUE(UIPopupBase::GetLastPopup());
    Tap(0.05f, 0.05f);
    EXPECT_EQ(results, "5 ");
    EXPECT_FALSE(UIPopupBase::GetLastPopup());

    TestPopup& slow = Open1();
    // Ok and Cancel both ask before either is answered, so two callbacks wait. Both then consent,
    // but only the first may close the popup and report: one 0 is added, and nothing for Cancel.
    slow.later = true;
    slow.Ok();
    slow.Cancel();
    // The list belongs to the popup that the answers close, so the loop walks over a copy.
    const List<Func<void(bool)>> answers = slow.answers;
    for (const auto& answer : answers) answer(true);
    Frames(8);
    EXPECT_EQ(results, "5 0 ");
}

TEST_F(UIPopupTest, WhatFollowsOneDoesNotFollowOntoTheNextScreen) {
    Open1();
    // This popup's callback opens another one while all are being destroyed. That newcomer has to
    // go as well: one 5 comes from the popup opened first and one from the newcomer, since this
    // callback writes nothing itself.
    UIPopupBase::Show<TestPopup>("Ui/Popup/Test", [this](UIPopupResult) { Open1(); });
    UIPopupBase::ForceDestroyAllPopup();
    EXPECT_FALSE(UIPopupBase::GetLastPopup());
    EXPECT_EQ(results, "5 5 ");
}

TEST_F(UIPopupTest, OneThatCannotOpenAnswersClose) {
    const LogCapture log;
    // Without a template Show returns null but still calls the callback, with 5, so a caller that
    // waits for an answer isn't left waiting. This callback writes no blank after the number.
    EXPECT_FALSE(UIPopupBase::Show<TestPopup>("Ui/Popup/Missing", [this](UIPopupResult r) { results += std::to_string(int(r)); }));
    EXPECT_EQ(results, "5");
    EXPECT_TRUE(log.Has("Missing"));
}

TEST_F(UIPopupTest, TheScreenIsSharpAgainHoweverSoonOneCloses) {
    const UICamera* camera = app.GetWorld().FindObject("PopupCamera")->Get<UICamera>();
    // With 8 frames or 1 the blur is on before the popup closes. With 0 it has not begun yet, and
    // it must not begin after the popup has gone.
    for (const int seen : {8, 1, 0}) {
        TestPopup& popup = Open1();
        Frames(seen);
        EXPECT_EQ(camera->blurs, seen > 0) << seen;
        popup.Ok();
        Frames(20);
        EXPECT_FALSE(camera->blurs) << seen;
    }
}

TEST_F(UIPopupTest, ANoticeMakesNoWayForWordsThatAreBlurred) {
    World& world = app.GetWorld();
    const auto make = [&](const char* parent, std::string_view text) -> GameObject& {
        // Instantiates a template straight from its text, below the named object.
        return Template::Read(Json::Parse(text), "ui/It")->Instantiate(world, world.FindObject(parent));
    };
    make("Root", R"({"name":"Heading","layer":8,"components":[{"type":"UILabel","text":"Your company","fontSize":24}]})")
        .SetLocalPosition({0, 330, 0});
    GameObject& notice = make("PopupRoot", R"({"name":"Notice","layer":22,"components":[
        {"type":"UIQuietPlace","places":[[440,0],[440,600]]},{"type":"UIWidget","width":400,"height":60}]})");
    Frames(8);
    EXPECT_LT(notice.LocalPosition().y, 0) << "it lies below the heading";
    // The notice is off while the popup opens, so when it comes back the heading is already
    // blurred. It then no longer has to make way and may lie in the upper half again.
    notice.SetActive(false);
    Open1();
    notice.SetActive(true);
    Frames(8);
    EXPECT_GT(notice.LocalPosition().y, 0);
}

TEST_F(UIPopupTest, ARequestThatGoesOutUnderAFingerTakesNothingFromItsTouch) {
    Open1();
    Frames(8);
    GameObject& sheet = *UIPopupBase::GetLastPopup()->Object().Find("Sheet");
    int clicks = 0;
    sheet.Add<UICollider>().Clicked.Add(&sheet, [&clicks] { ++clicks; });
    InputEvent finger;
    finger.finger = 1;
    finger.position = {0.5f, 0.5f};
    // Unlike Tap, this runs a frame after every event, so that a request or a block can come
    // between down and up.
    const auto touch = [&](InputEvent::Kind kind) {
        finger.kind = kind;
        app.Handle(finger);
        Frames(1);
    };
    touch(InputEvent::Kind::PointerDown);
    // A request with progress that starts under a finger lets that touch finish as a click, but a
    // touch that begins while it runs does nothing. The number it returns is needed to end it.
    const int32_t request = UIBlockerManager::BlockWithProgress(Empty);
    touch(InputEvent::Kind::PointerUp);
    EXPECT_EQ(clicks, 1);
    Tap(0.5f, 0.5f);
    EXPECT_EQ(clicks, 1) << "nothing begins before the answer";
    UIBlockerManager::Unblock(request);

    touch(InputEvent::Kind::PointerDown);
    // A plain block is stricter: it also takes the click from a finger that is already down, so
    // the count stays at 1.
    UIBlockerManager::Block();
    touch(InputEvent::Kind::PointerUp);
    EXPECT_EQ(clicks, 1) << "the page changes";
    UIBlockerManager::Unblock();
}

TEST_F(UIPopupTest, ADoubleClickAsksOnceHoweverSoonTheAnswerComes) {
    Open1();
    Frames(8);
    GameObject& sheet = *UIPopupBase::GetLastPopup()->Object().Find("Sheet");
    int asked = 0;
    UIBlockerManager::Instance();
    sheet.Add<UICollider>().Clicked.Add(&sheet, [&asked] {
        ++asked;
        // The request ends within the click itself, so no block is left when the second tap comes.
        // That tap, 2 frames later, must be ignored for its nearness alone; the third comes 8
        // frames after it and counts.
        UIBlockerManager::Unblock(UIBlockerManager::BlockWithProgress(Empty));
    });
    Tap(0.5f, 0.5f, 2);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    Tap(0.5f, 0.5f);
    EXPECT_EQ(asked, 1);
    Tap(0.5f, 0.5f);
    EXPECT_EQ(asked, 2);

    // Both fingers go down before either goes up, a frame apart each time. Together they make one
    // click, which takes asked from 2 to 3.
    for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})  // of two fingers on one button
        for (const int finger : {1, 2}) {
            InputEvent event;
            event.kind = kind;
            event.finger = finger;
            event.position = {0.5f, 0.5f};
            app.Handle(event);
            Frames(1);
        }
    EXPECT_EQ(asked, 3);
}

TEST_F(UIPopupTest, AKeyThatIsPressedTwiceIsNotForThePopupThatComesBetween) {
    UIPopupBase::Show<TestPopup>("Ui/Popup/Test", [this](UIPopupResult) { Open1(); });
    // The first Escape closes the outer popup, whose callback opens the next one. The second comes
    // 6 frames later and is swallowed, and only the third closes the newcomer. The outer popup
    // writes nothing into results, so the single 5 is the newcomer's.
    Press(Key::Escape);
    Press(Key::Escape);
    EXPECT_EQ(results, "");
    Press(Key::Escape);
    EXPECT_EQ(results, "5 ");
}

TEST_F(UIPopupTest, EnterThatIsPressedTwiceIsNotForWhatLiesBeneath) {
    templates["ui/popup/Notice"] = R"({"name":"Notice","components":[{"type":"UINoticePopup"}]})";
    // Both notices are open from the start, so here the second Enter must spare one that was there
    // all along, not one that has just opened.
    for (int i = 0; i < 2; ++i) UIPopupBase::Show<UINoticePopup>("Ui/Popup/Notice", [this](UIPopupResult) { results += "closed "; });
    Frames(6);
    Press(Key::Enter);
    Press(Key::Enter);
    EXPECT_EQ(results, "closed ");
    Press(Key::Enter);
    EXPECT_EQ(results, "closed closed ");
}

TEST_F(UIPopupTest, TheWheelOverCardsAndKeysPressTheArrowsThatTurnThem) {
    templates["ui/popup/Test"] = R"({"name":"Test","components":[{"type":"TestPopup"}],"children":[
        {"name":"Cards","components":[{"type":"UIWidget","width":400,"height":200},{"type":"UITurnedByArrows","back":"Back","on":"On"}]},
        {"name":"Back","position":[-300,0,0],"components":[{"type":"UIWidget","width":50,"height":50},{"type":"UICollider"},{"type":"UIButton"}]},
        {"name":"On","position":[300,0,0],"components":[{"type":"UIWidget","width":50,"height":50},{"type":"UICollider"},{"type":"UIButton"}]}]})";
    const GameObject& popup = Open1().Object();
    for (const char* arrow : {"Back", "On"}) popup.Find(arrow)->Get<UICollider>()->Clicked.Add([this, arrow] { results += arrow; });
    Frames(30);
    // Turns the wheel at a point and returns the names of the arrows that were clicked, emptying
    // results for the next call. The 30 frames keep one turn from running into the next.
    const auto turn = [this](Vec2 at, float notches) {
        InputEvent event;
        event.kind = InputEvent::Kind::Wheel;
        event.position = at;
        event.delta = {0, notches};
        app.Handle(event);
        Frames(30);
        return std::exchange(results, {});
    };
    EXPECT_EQ(turn({0.5f, 0.5f}, -1), "On");
    EXPECT_EQ(turn({0.5f, 0.5f}, 1), "Back");
    // Parts of a notch are added up: the first -0.6 is too little, and the second brings the sum
    // to -1.2, which is past a whole notch and presses On once.
    EXPECT_EQ(turn({0.5f, 0.5f}, -0.6f), "") << "two fingers on a laptop turn it by small parts";
    EXPECT_EQ(turn({0.5f, 0.5f}, -0.6f), "On");
    EXPECT_EQ(turn({0.5f, 0.9f}, -1), "") << "not over them";
    Press(Key::Right, 30);
    Press(Key::PageUp, 30);
    EXPECT_EQ(std::exchange(results, {}), "OnBack");
    InputEvent release;
    release.kind = InputEvent::Kind::KeyUp;
    release.key = Key::Right;
    // The first round starts 60 frames after Right was last sent, and no release came between, yet
    // it counts. Its second press follows 2 frames later and is taken for a held key. The release
    // then lets the next round count at once, although only 2 frames have passed.
    for (int i = 0; i < 2; ++i) {
        Press(Key::Right, 2);
        Press(Key::Right, 2);
        EXPECT_EQ(std::exchange(results, {}), "On") << "a key that is held waits, one that is pressed anew doesn't";
        app.Handle(release);
    }

    popup.Find("On")->Get<UIButton>()->SetUsable(false);
    EXPECT_EQ(turn({0.5f, 0.5f}, -1), "") << "there are no more";
    templates["ui/popup/Notice"] = R"({"name":"Notice","components":[{"type":"UINoticePopup"}]})";
    UIPopupBase::Show<UINoticePopup>("Ui/Popup/Notice", nullptr);
    // Turned towards Back, whose button is still usable, so only the notice above can be what
    // stops it.
    EXPECT_EQ(turn({0.5f, 0.5f}, 1), "") << "a notice lies over them";
}

TEST_F(UIPopupTest, WhoeverIsAskedForWordsWritesAtOnceAndEscapeStillLeaves) {
    templates["ui/popup/Test"] = R"({"name":"Test","components":[{"type":"TestPopup"}],
        "children":[{"name":"Field","components":[{"type":"UIInput","text":"old"},{"type":"UIFirstField"}]}]})";
    const auto type = [this] {
        InputEvent event;
        event.kind = InputEvent::Kind::Text;
        event.text = "word";
        app.Handle(event);
    };
    Open1();
    Frames(30);
    // Nothing has been written yet, so one Escape is enough to leave.
    Press(Key::Escape, 30);
    EXPECT_EQ(results, "5 ") << "nothing is lost";

    const UIInput& field = *Open1().Object().Find("Field")->Get<UIInput>();
    Frames(2);
    type();
    // The first text replaces "old" as a whole, without a touch on the field.
    EXPECT_EQ(field.Text(), "word");
    // A second popup opens above the field and closes, which writes the second 5. The field must
    // then take text again without being touched, and this time the text is added to what stands
    // there.
    Open1().Close();
    Frames(30);
    type();
    EXPECT_EQ(field.Text(), "wordword") << "after what was said above it";
    // The field now holds written text, so the first Escape doesn't close the popup and results
    // stays at "5 5 ". The next one does, which gives the third 5.
    Press(Key::Escape, 30);
    EXPECT_EQ(results, "5 5 ");
    Press(Key::Escape, 30);
    EXPECT_EQ(results, "5 5 5 ");

    Open1();
    Frames(2);
    type();
    Open1().Close();
    Frames(30);
    Press(Key::Escape, 30);
    EXPECT_EQ(results, "5 5 5 5 ") << "what was written before the notice isn't lost by one key, either";
}

TEST_F(UIPopupTest, BlockedInputReachesOnlyTheClientsOwnPrompts) {
    TestPopup& popup = Open1();
    Frames(8);
    GameObject& owner = app.GetWorld().Create("owner");
    // Two blocks are held from here on: one tied to the life of owner, and a plain one that
    // Unblock gives back. Input stays blocked until both are gone.
    UIBlockerManager::HoldFor(owner);
    UIBlockerManager::Block();
    Tap(0.05f, 0.05f);
    EXPECT_EQ(results, "");
    // Lifts this popup over the blocker, so the same tap that did nothing before now closes it.
    popup.StandAboveBlocker();
    Tap(0.05f, 0.05f);
    EXPECT_EQ(results, "5 ");
    UIBlockerManager::Unblock();
    EXPECT_TRUE(UIBlockerManager::IsBlocked());
    owner.Destroy();  // whatever ends the owner gives its block back
    Frames(2);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
}

TEST_F(UIPopupTest, ATooltipStandsAboveThePopupAlsoWhereOnlyItsListHasAPanel) {
    TestPopup& popup = Open1();
    templates["ui/tooltip"] = R"({"name":"Tooltip","components":[{"type":"UIMessageTooltip"},{"type":"UIWidget","width":40,"height":20}],
        "children":[{"name":"List","components":[{"type":"UIPanel"}]}]})";
    auto* tooltip = UITooltipBase::Create<UIMessageTooltip>(LoadAsset<const Template>("ui/tooltip"), std::make_shared<UITooltipParam>());
    ASSERT_TRUE(tooltip);
    tooltip->SetTarget(*popup.Object().Find("Sheet"));
    // The template gives a panel to List alone, yet the root must have one after SetTarget. It has
    // to sort above the popup and lie beneath the list's own panel.
    const UIPanel *ground = tooltip->Object().Get<UIPanel>(), *list = tooltip->Object().Find("List")->panel;
    ASSERT_TRUE(ground);
    EXPECT_GT(ground->SortingOrder(), popup.Object().Get<UIPanel>()->SortingOrder());
    EXPECT_LT(ground->Depth(), list->Depth());
}

TEST_F(UIPopupTest, WhoeverPullsOrTurnsAListUnderATooltipMovesIt) {
    TestPopup& popup = Open1();
    Frames(8);
    GameObject& strip = app.GetWorld().Create("strip", popup.Object().Find("Sheet"));
    strip.SetLayer(popup.Object().Layer());
    UIPanel& panel = strip.Add<UIPanel>();
    // The list needs the popup's sorting order and a greater depth, or it would not lie on top of
    // the sheet.
    panel.SetDepth(popup.Object().Get<UIPanel>()->Depth() + 10);
    panel.SetSortingOrder(popup.Object().Get<UIPanel>()->SortingOrder());
    panel.SetClips(true);
    panel.SetClip({0, 0}, {400, 200});
    UIScrollView& view = strip.Add<UIScrollView>();
    GameObject& rows = app.GetWorld().Create("rows", &strip);
    rows.SetLayer(strip.Layer());
    // The rows are 2000 high in a clip of 200, so there is plenty of room to scroll in either
    // round.
    rows.Add<UIWidget>().SetSize(400, 2000);
    rows.Add<UIDragForwarder>();
    Frames(2);
    view.ResetPosition();
    templates["ui/tooltip"] = R"({"name":"Tooltip","components":[{"type":"UIMessageTooltip"},{"type":"UIWidget","width":40,"height":20},
        {"type":"UICollider","fitsWidget":false,"size":[3200,1440]}]})";
    for (const bool isTurned : {false, true}) {
        // A Ref becomes false once its object has gone, which is what the last check of the round
        // relies on.
        const Ref<UIMessageTooltip> tooltip =
            UITooltipBase::Create<UIMessageTooltip>(LoadAsset<const Template>("ui/tooltip"), std::make_shared<UITooltipParam>());
        tooltip->SetTarget(rows);
        Frames(2);
        // Read anew in each round, because the pull has already moved the list when the wheel's
        // turn comes.
        const float before = view.Offset().y;
        InputEvent event;
        event.position = {0.5f, 0.55f};
        if (isTurned) {
            event.kind = InputEvent::Kind::Wheel;
            event.delta = {0, -1};
            app.Handle(event);
        } else {
            for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerMove, InputEvent::Kind::PointerUp}) {
                event.kind = kind;
                app.Handle(event);
                // The finger goes down at 0.55, and the move and the release both happen at 0.45,
                // so the whole pull is made in one step.
                event.position.y = 0.45f;
            }
        }
        EXPECT_GT(view.Offset().y, before + 50) << isTurned;
        Frames(2);
        EXPECT_FALSE(tooltip) << isTurned;
    }
}

}  // namespace game
