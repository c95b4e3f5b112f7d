/*
 * Builds small trees of widgets, panels and colliders in a fixture's world, feeds them touches and
 * wheel events, and checks what is picked, reported, scrolled and drawn. Places are given in units
 * of a 1280 by 720 window, counted from its middle with y upwards, while Pick and input events
 * take fractions of the window with y downwards. A case usually makes its objects, runs a frame so
 * that layout and cameras settle, then acts and compares. Listeners append to a string or raise a
 * counter, so the order and the number of reports are checked as well. Many expectations build on
 * what earlier steps of the same case left behind, so steps can't be moved freely.
 */
#include "UiFixture.h"

#include "engine/json/Json.h"
#include "engine/ui/Atlas.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIFastTaps.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollArrow.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIToggle.h"

using namespace engine;

using UISystemTest = UiFixture;

TEST_F(UISystemTest, TopmostTouchableIsPickedInDrawingOrder) {
    UICollider& low = MakeTouchable("low", 0, 0, 200, 200, 5);
    UICollider& high = MakeTouchable("high", 50, 0, 200, 200, 6);
    GameObject& popup = Make("popup", 0, 0);
    popup.Add<UIPanel>().SetSortingOrder(20000);
    UICollider& dim = popup.Add<UICollider>();  // without a widget: below everything of its panel
    dim.size = {600, 600};
    UICollider& sheet = MakeTouchable("sheet", 0, -100, 100, 100, -50, &popup);
    Frame();
    // This point lies 100 units below the middle, where the sheet spans -150 to -50. The sheet
    // wins over dim in spite of its depth of -50, because dim has no widget, and over low and high
    // because its panel is sorted higher.
    EXPECT_EQ(ui.Pick({0.5f, 0.5f + 100 / 720.0f}), &sheet);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &dim);
    popup.SetActive(false);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &high);
    // With depth 4 it falls below low, which has 5. No frame runs in between, so a pick has to
    // heed the new depth at once.
    high.Object().widget->SetDepth(4);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &low);
    low.SetEnabled(false);
    high.SetEnabled(false);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), nullptr);
}

TEST_F(UISystemTest, WhoeverJustMissesASmallButtonHasStillMeantItWhereNothingElseAnswers) {
    UICollider& sheet = MakeTouchable("sheet", 0, 0, 600, 400, -1);
    UICollider& button = MakeTouchable("button", 0, 0, 100, 40);
    // It spans y from -66 to -22, and the button from -20 to 20, so the points between and around
    // them show who gets a near miss.
    UICollider& below = MakeTouchable("below", 0, -44, 100, 44);  // begins 2 units further down
    // The listeners matter: a near miss is only granted to something that answers a click, and the
    // sheet stays without one so that it counts as empty ground.
    for (UICollider* one : {&button, &below}) one->Clicked.Add([] {});
    const struct {
        float x, y;
        UICollider* touched;
    } cases[] = {{0, 26, &button}, {0, 30, &sheet}, {0, -24, &below}, {54, 0, &sheet}};
    const auto pick = [this](float x, float y) { return ui.Pick({0.5f + x / 1280, 0.5f - y / 720}); };
    for (const auto& c : cases) EXPECT_EQ(pick(c.x, c.y), c.touched) << c.x << ", " << c.y;
    // With a listener for drags the sheet answers for itself, so the same point that went to the
    // button a moment ago is now its own.
    sheet.Dragged.Add([](Vec2) {});
    EXPECT_EQ(pick(0, 26), &sheet) << "a map is pulled beside its buttons, too";
    UICollider& stick = MakeTouchable("stick", 0, 70, 100, 96, -1);  // ends 2 units above the button
    // The stick spans 22 to 118, so 24 is inside it and 4 units above the button. A listener for
    // presses is enough to keep the touch from being passed on.
    stick.Pressed.Add([](bool) {});
    EXPECT_EQ(pick(0, 24), &stick) << "what answers a finger before it is lifted isn't empty";
}

TEST_F(UISystemTest, UpperCameraWinsAndSeesOnlyItsLayers) {
    UICollider& screen = MakeTouchable("screen", 0, 0, 200, 200, 100);
    UICollider& popup = MakeTouchable("popup", 0, 0, 100, 100, 0);
    popup.Object().SetLayer(22);
    // With the fixture's camera alone the screen is hit, whose depth is 100 against the popup's 0.
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &screen);
    UICamera& upper = world.Create("popups").Add<UICamera>();
    // The mask has one bit for each layer, so this camera sees layer 22, where the popup was put,
    // and nothing of the screen's layer. Its higher order then outweighs the screen's greater
    // depth.
    upper.mask = 1 << 22;
    upper.order = 1;
    Frame();
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &popup);
    upper.SetEnabled(false);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &screen);
}

TEST_F(UISystemTest, ClickNeedsNoDragBetweenAndEveryPressEnds) {
    UICollider& target = MakeTouchable("target", 0, 0, 200, 200);
    std::string told;
    target.Pressed.Add([&](bool down) { told += down ? "down " : "up "; });
    target.Clicked.Add([&] { told += "click "; });
    // The whole delta is cut to an integer, which makes the size of a drag part of the told
    // string.
    target.Dragged.Add([&](Vec2 delta) { told += "drag" + std::to_string(int(delta.x)) + " "; });
    Frame();
    Tap(10, 10);
    EXPECT_EQ(told, "down up click ");
    told.clear();
    Down(0, 0);
    Move(5, 0);  // a trembling finger
    Move(30, 0);
    Up(30, 0);
    // The move by 5 is held back, and the next report carries all 30 units since the press, not
    // the last 25. Once a drag has begun, lifting the finger gives an up but no click.
    EXPECT_EQ(told, "down drag30 up ");

    told.clear();
    Down(0, 0);
    // Something now covers the target while the finger is down. The target is still told that its
    // press has ended, but the click is dropped because the finger is lifted over something else.
    MakeTouchable("popup", 0, 0, 400, 400, 50);
    Frame();
    Up(0, 0);
    EXPECT_EQ(told, "down up ");

    told.clear();
    // The filter turns away the whole touch, so not even a press arrives. It stays set, which is
    // why this step comes last.
    ui.filter = [](const UITouch&, UICollider*, bool) { return false; };
    Tap(90, 90);
    EXPECT_EQ(told, "");
}

TEST_F(UISystemTest, ADoubleClickIsNotForWhatItsFirstHalfHasBrought) {
    // Each page has a panel of its own, so the sorting order decides which page lies on top. The
    // button is returned and its page is reached as its parent.
    const auto makePage = [this](const char* name, int order) -> UICollider& {
        GameObject& page = Make(name, 0, 0);
        page.Add<UIPanel>().SetSortingOrder(order);
        return MakeTouchable("button", 0, 0, 400, 400, 0, &page);
    };
    int bought = 0, asked = 0, closed = 0;
    UICollider &shelf = makePage("shelf", 1), &question = makePage("question", 2);
    GameObject& popup = *question.Object().Parent();
    popup.SetActive(false);
    shelf.Clicked.Add([&] {
        ++asked;
        popup.SetActive(true);
    });
    question.Clicked.Add([&] { ++bought; });
    Frame();
    // Thirty frames are enough for the next tap to count as a new one and not as the second half
    // of a double click.
    const auto waitAWhile = [this] {
        for (int i = 0; i < 30; ++i) Frame();
    };
    Tap(0, 0);
    Frame();
    Tap(3, 3);
    // The first tap opened the question and the second landed on its button, close in time and
    // place, so it is swallowed: asked is 1 and bought still 0.
    EXPECT_EQ(asked + bought, 1);
    Tap(100, 100);  // somewhere else: he knows what he wants
    EXPECT_EQ(bought, 1);
    waitAWhile();
    Tap(0, 0);
    EXPECT_EQ(bought, 2);

    UICollider& news = makePage("news", 3);  // the page before it goes, and the one below comes to light
    // A click takes away the topmost page, so a second tap at the same place would land on the
    // question below. It must not buy anything, and bought stays at 2.
    news.Clicked.Add([&] {
        ++closed;
        news.Object().Parent()->Destroy();
    });
    waitAWhile();
    Tap(0, 0);
    Frame();
    Tap(0, 0);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(bought, 2);
    waitAWhile();
    Tap(0, 0);
    Tap(0, 0);  // twice on one page is twice
    EXPECT_EQ(bought, 4);

    UICollider &lock = MakeTouchable("lock", 0, 0, 40, 40, 1, &popup), &unlock = MakeTouchable("unlock", 0, 0, 40, 40, 1, &popup);
    bool isLocked = false;
    // Two buttons at one place take turns, so a click on one puts the other under the finger,
    // within the same page this time.
    const auto turn = [&] {
        isLocked = !isLocked;
        lock.Object().SetActive(!isLocked);
        unlock.Object().SetActive(isLocked);
    };
    lock.Clicked.Add(turn);
    unlock.Clicked.Add(turn);
    unlock.Object().SetActive(false);
    // The first round locks and the second unlocks. In both the second tap meets the button that
    // has just appeared and is ignored, so the state changes once per round.
    for (const bool then : {true, false}) {
        waitAWhile();
        Tap(0, 0);
        Frame();
        Tap(0, 0);
        EXPECT_EQ(isLocked, then);
    }
    // With this component the button accepts the quick second tap. The first tap locks, the second
    // unlocks again, and the state ends as it began.
    unlock.Object().Add<UIFastTaps>();  // as if nothing came of it
    waitAWhile();
    Tap(0, 0);
    Frame();
    Tap(0, 0);
    EXPECT_FALSE(isLocked);
}

// The child's own alpha of 0.5 times the parent's 0.5 gives 0.25, found in the top byte of the
// colour. Its corner is 100 + 5 to the right of the middle and 50 + 5 above it, and as drawn y
// runs downwards the latter is subtracted from 360.
TEST_F(UISystemTest, WidgetIsDrawnAtItsPlaceWithTheAlphaOfAllAboveIt) {
    GameObject& parent = Make("parent", 100, 50);
    parent.Add<UIWidget>().SetAlpha(0.5f);
    UITexture& child = Make("child", 0, 0, &parent).Add<UITexture>();
    child.SetTexture({1});
    child.SetSize(10, 10);
    child.SetAlpha(0.5f);
    Frame();
    const std::vector<UiVertex>& drawn = ui.Layers()[0].list.vertices;
    ASSERT_EQ(drawn.size(), 4u);
    EXPECT_NEAR(float(drawn[0].color >> 24), 0.25f * 255, 2);
    EXPECT_NEAR(drawn[1].x, 640 + 105, 1e-2f);  // the upper right corner
    EXPECT_NEAR(drawn[1].y, 360 - 55, 1e-2f);
}

TEST_F(UISystemTest, AnchoredEdgesFollowTheWindow) {
    GameObject& object = Make("bar", 0, 0);
    UIWidget& bar = object.Add<UIWidget>();
    GameObject& screen = Make("screen", 0, 0);
    // An anchor names an object, a share of its extent and an offset in units. The left edge is at
    // share 0 plus 20 and the right one at share 1 minus 20, which leaves 1280 - 40 = 1240.
    bar.left = {&screen, 0, 20};
    bar.right = {&screen, 1, -20};
    bar.top = {&screen, 1, -10};
    bar.SetHeight(40);
    ui.Build({1280, 720});
    EXPECT_EQ(bar.Width(), 1240);
    // The top is anchored 10 below the window's edge at 360, thus at 350. No bottom anchor is set,
    // so the height of 40 holds and the middle comes to 330.
    EXPECT_NEAR(object.LocalPosition().y, 330, 0.1f);
    // The window grows in width alone, and the bar must follow to 1600 - 40 = 1560.
    ui.Build({1600, 720});
    ui.Build({1600, 720});
    EXPECT_EQ(bar.Width(), 1560);
}

// ---- toggles ----

TEST_F(UISystemTest, TogglesOfAGroupReportInOrderAndOneStaysOn) {
    std::string told;
    UIToggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        // The array element has to be filled before the handler is made, because the handler
        // captures a copy of the array as it stands at that moment.
        toggles[i] = &MakeTouchable("t", float(i) * 100, 0, 90, 90).Object().Add<UIToggle>();
        toggles[i]->group = 7;
        toggles[i]->handler = [&told, i, toggles] {
            EXPECT_EQ(UIToggle::Current(), toggles[i]);
            told += std::to_string(i) + (UIToggle::Current()->Value() ? "on " : "off ");
        };
    }
    // The value changes at once, but the handler waits for the first frame, which then reports the
    // toggle as on.
    toggles[0]->Set(true);
    EXPECT_TRUE(toggles[0]->Value());
    EXPECT_EQ(told, "");  // not started yet
    Frame();
    EXPECT_EQ(told, "0on ");
    told.clear();
    Tap(100, 0);
    Tap(100, 0);  // the only one that is on
    // The one that goes off is told before the one that comes on. The second tap leaves no trace,
    // since the last toggle that is on can't be turned off by a tap.
    EXPECT_EQ(told, "0off 1on ");
    told.clear();
    // The validator refuses to be turned on. Set then returns false, and the toggle that was on
    // must not have been switched off on the way.
    toggles[2]->validator = [](bool on) { return !on; };
    EXPECT_FALSE(toggles[2]->Set(true));
    EXPECT_TRUE(toggles[1]->Value());
    toggles[1]->canBeNone = true;
    Tap(100, 0);
    EXPECT_EQ(told, "1off ");
    // Outside of a handler there is no current toggle, so code that asks for it must do so while
    // being called.
    EXPECT_EQ(UIToggle::Current(), nullptr);
}

// ---- layout and scrolling ----

TEST_F(UISystemTest, GridFillsLinesAndSkipsInactiveChildren) {
    GameObject& object = Make("grid", 0, 0);
    UIGrid& grid = object.Add<UIGrid>();
    grid.perLine = 2;
    grid.cellWidth = 50;
    grid.cellHeight = 30;
    GameObject* cells[4];
    for (auto& cell : cells) cell = &Make("cell", 9, 9, &object);
    cells[1]->SetActive(false);
    int told = 0;
    grid.Repositioned.Add([&] { ++told; });
    grid.Reposition();
    EXPECT_EQ(told, 1);
    // The inactive second cell takes no place, so the third moves into the second column at 50 and
    // the fourth begins a new line at -30.
    EXPECT_EQ(cells[2]->LocalPosition(), (Vec3{50, 0, 0}));
    EXPECT_EQ(cells[3]->LocalPosition(), (Vec3{0, -30, 0}));
}

TEST_F(UISystemTest, WhatARoutineShowsIsLaidOutBeforeItIsDrawn) {
    GameObject& object = Make("grid", 0, 0);
    object.Add<UIGrid>().cellWidth = 50;
    for (int i = 0; i < 2; ++i) Make("cell", 9, 9, &object);
    object.SetActive(false);
    // A delay of 0 makes the tween fire inside the next frame. The grid wakes in the middle of it
    // and still has to lay out its cells before that frame is over, or they would be drawn once at
    // 9, 9.
    world.GetTweens().After(nullptr, 0, [&object] { object.SetActive(true); });
    Frame();
    ASSERT_TRUE(object.IsActive());
    EXPECT_EQ(object.Children()[1]->LocalPosition().x, 50);
}

TEST_F(UISystemTest, ScrolledContentStopsAtItsEnds) {
    UIScrollView& view = MakeView({200, 100});
    // Ten rows of 40 make 400 units. The first has its middle at 30 and its top at 50, which is
    // the upper edge of the view, so 400 - 100 = 300 can be scrolled.
    for (int i = 0; i < 10; ++i) MakeTouchable("row", 0, 30 - float(i) * 40, 200, 40, 0, &view.Object()).Object().Add<UIDragForwarder>();
    Frame();
    view.ResetPosition();
    EXPECT_EQ(view.DragAmount(), (Vec2{0, 0}));
    Down(0, 0);
    Move(0, 60);
    Frame();
    EXPECT_NEAR(view.Offset().y, 60, 0.5f);
    // The point is 80 units below the middle, while the view ends at 50. There is a row at that
    // place, but what is clipped away can't be touched.
    EXPECT_EQ(ui.Pick({0.5f, 0.5f - 80 / 720.0f}), nullptr);  // outside the region
    Up(0, 60);
    for (int i = 0; i < 300; ++i) Frame();
    EXPECT_GT(view.Offset().y, 60);  // momentum
    // Amounts beyond 1 are cut to 1, so 5 means the end at an offset of 300.
    view.SetDragAmount(0, 5);
    EXPECT_EQ(view.DragAmount(), (Vec2{0, 1}));
    EXPECT_NEAR(view.Offset().y, 300, 0.5f);
}

TEST_F(UISystemTest, ButtonsAndStripsInARowLeaveTheListToWhoeverPullsIt) {
    UIScrollView& list = MakeView({400, 100});
    for (int i = 0; i < 10; ++i) MakeTouchable("row", 0, 30 - float(i) * 40, 400, 40, 0, &list.Object()).Object().Add<UIDragForwarder>();
    GameObject& row = *list.Object().Children()[0];
    UICollider& face = MakeTouchable("button", -150, 0, 40, 40, 1, &row);
    face.Object().Add<UIButton>();
    int clicks = 0;
    face.Clicked.Add([&] { ++clicks; });
    UIScrollView& strip = MakeView({100, 40}, UIScrollView::Movement::Horizontal, &row);
    // Five things of 40 make 200 units in a strip 100 wide, so it has something to scroll sideways
    // inside a list that scrolls upwards.
    for (int i = 0; i < 5; ++i) MakeTouchable("thing", float(i) * 40 - 30, 0, 40, 40, 2, &strip.Object()).Object().Add<UIDragForwarder>();
    Frame();
    // Both views are reset first because the row's height on the screen depends on the list's
    // offset. The result is the change of the strip in x and of the list in y, so one comparison
    // shows that the right one moved and the other stayed.
    const auto pull = [&](float x, Vec2 by) {  // from the first row
        list.ResetPosition();
        strip.ResetPosition();
        const Vec2 before{strip.Offset().x, list.Offset().y};
        const float y = row.Position().y * UnitsPerWorld;
        Down(x, y);
        Move(x + by.x, y + by.y);
        Up(x + by.x, y + by.y);
        return Vec2{strip.Offset().x, list.Offset().y} - before;
    };
    // The pull begins on the button but belongs to the list, and the button must not count it as a
    // click.
    EXPECT_LT(Length(pull(-150, {0, 50}) - Vec2{0, 50}), 0.5f);
    EXPECT_EQ(clicks, 0);
    // The main direction of the pull decides: mostly upwards moves the list by 50 though it starts
    // in the strip, mostly sideways moves the strip, and the small other part is dropped.
    EXPECT_LT(Length(pull(0, {3, 50}) - Vec2{0, 50}), 0.5f);
    EXPECT_LT(Length(pull(0, {-50, 3}) - Vec2{-50, 0}), 0.5f);
    const auto stroke = [&](float x, Vec2 by) {  // by a wheel, or by two fingers on a laptop
        list.ResetPosition();
        strip.ResetPosition();
        const Vec2 before{strip.Offset().x, list.Offset().y};
        InputEvent event;
        event.kind = InputEvent::Kind::Wheel;
        event.position = {0.5f + x / 1280, 0.5f - row.Position().y * UnitsPerWorld / 720};
        event.delta = by;
        ui.Handle(event);
        return Vec2{strip.Offset().x, list.Offset().y} - before;
    };
    // One notch of the wheel is 60 units, against the sign of its delta. The larger component
    // chooses the view, as with a finger.
    EXPECT_LT(Length(stroke(0, {0.1f, -1}) - Vec2{0, 60}), 0.5f);
    EXPECT_LT(Length(stroke(0, {1, 0.1f}) - Vec2{-60, 0}), 0.5f);
    // At 100 the pointer is beside the strip, which ends at 50. The list doesn't move sideways, so
    // nothing happens at all.
    EXPECT_EQ(stroke(100, {1, 0.1f}), Vec2());
    // One thing of 40 is left in a strip of 100. A pull that starts on it still has to reach the
    // list.
    for (size_t i = 1; i < 5; ++i) strip.Object().Children()[i]->SetActive(false);  // all of it fits
    EXPECT_LT(Length(pull(-30, {0, 50}) - Vec2{0, 50}), 0.5f);
    list.ResetPosition();
    Tap(-150, row.Position().y * UnitsPerWorld);
    EXPECT_EQ(clicks, 1);
}

TEST_F(UISystemTest, AListGlidesAsFastAsItWasPulledWhenTheFingerLeft) {
    UIScrollView& view = MakeView({200, 400});
    for (int i = 0; i < 100; ++i) MakeTouchable("row", 0, 180 - float(i) * 40, 200, 40, 0, &view.Object()).Object().Add<UIDragForwarder>();
    Frame();
    // The finger travels 180 units in 6 frames, 30 in each, however many moves that is split into.
    // Resting frames come before the release, and the result is how far the list goes on by
    // itself.
    const auto glide = [&](int movesInAFrame, int framesAtRest) {
        view.ResetPosition();
        Down(0, -150);
        for (int i = 1; i <= 6 * movesInAFrame; ++i) {
            Move(0, -150 + 30 * float(i) / float(movesInAFrame));
            if (i % movesInAFrame == 0) Frame();
        }
        for (int i = 0; i < framesAtRest; ++i) Frame();
        const float before = view.Offset().y;
        Up(0, 30);
        for (int i = 0; i < 300; ++i) Frame();
        return view.Offset().y - before;
    };
    EXPECT_GT(glide(1, 0), 200);
    EXPECT_NEAR(glide(16, 0), glide(1, 0), 5);  // a mouse tells more than a finger
    // After 30 frames at rest the earlier speed has to be forgotten, so the list stays where it
    // was let go.
    EXPECT_NEAR(glide(1, 30), 0, 1);

    // A finger is heard of sixty times a second, however often the screen is drawn.
    const auto flick = [&](int rate) {
        view.ResetPosition();
        Down(0, -150);
        int moves = 0;
        for (int frame = 1; moves < 6; ++frame) {
            // Sends the moves that are due by now at 60 a second: at 240 frames a second one in
            // every fourth frame, at 30 two in each. Frames without a move must not be taken for a
            // finger at rest.
            for (; moves < 6 && (moves + 1) * rate <= frame * 60; ++moves) Move(0, -120 + 30 * float(moves));
            Frame(1 / float(rate));
        }
        // The release comes a sixtieth of a second after the last move, which is 4 frames at 240,
        // 1 at 60 and none at 30.
        for (int i = 0; i < rate / 60; ++i) Frame(1 / float(rate));  // that it has left is the next word
        const float before = view.Offset().y;
        Up(0, 30);
        for (int i = 0; i < 5 * rate; ++i) Frame(1 / float(rate));
        return view.Offset().y - before;
    };
    // The distances needn't agree exactly, as the glide is worked out frame by frame; 15 percent
    // is allowed.
    for (const int rate : {30, 144, 240}) EXPECT_NEAR(flick(rate), flick(60), flick(60) * 0.15f) << rate;

    // A touch that stops it chooses nothing, also on a button in a row; the next one does.
    int chosen = 0;
    for (const auto& row : view.Object().Children()) {
        row->Get<UICollider>()->Clicked.Add([&chosen] { ++chosen; });
        MakeTouchable("button", 80, 0, 40, 40, 1, row.get()).Clicked.Add([&chosen] { ++chosen; });
    }
    // At 0 the tap meets the row itself, at 80 the button lying on it.
    for (const float place : {0.0f, 80.0f}) {
        chosen = 0;
        view.ResetPosition();
        Down(0, -150);
        for (int i = 1; i <= 6; ++i) {
            Move(0, -150 + 30 * float(i));
            Frame();
        }
        Up(0, 30);
        // Three frames are few enough for the list to be still gliding when the tap comes.
        for (int i = 0; i < 3; ++i) Frame();
        const float stopped = view.Offset().y;
        Tap(place, 0);
        for (int i = 0; i < 30; ++i) Frame();
        EXPECT_NEAR(view.Offset().y, stopped, 1);
        EXPECT_EQ(chosen, 0);
        // The list is at rest now, so the same tap chooses. The count is 1 and not 2, because the
        // button takes the touch from the row beneath it.
        Tap(place, 0);
        EXPECT_EQ(chosen, 1);
    }

    // Whoever leaves the window meanwhile finds it as it was, and what he carried where he had it.
    view.ResetPosition();
    Down(0, -150);
    Move(0, -100);
    // Resting lets the speed die away, so that whatever moves the list after the release could
    // only come from the place of the release.
    for (int i = 0; i < 30; ++i) Frame();
    bool isCarried = false;
    ui.AnyDragged.Add([&isCarried](const UITouch&) { isCarried = true; });
    // The finger is lifted ten windows away. That place must not count as a last move: the offset
    // stays at the 50 units pulled before and no drag is reported.
    Up(-10 * 1280, 10 * 720);
    for (int i = 0; i < 300; ++i) Frame();
    EXPECT_NEAR(view.Offset().y, 50, 1);
    EXPECT_FALSE(isCarried);
    EXPECT_FALSE(view.IsPressed());
}

TEST_F(UISystemTest, RowsAndColumnsOfATableAreAsLargeAsWhatStandsInThem) {
    GameObject& object = Make("table", 0, 0);
    UITable& table = object.Add<UITable>();
    table.columns = 2;
    table.padding = {5, 10};
    const Vec2 sizes[] = {{40, 20}, {60, 30}, {100, 10}, {20, 20}};
    std::vector<UIWidget*> cells;
    for (const Vec2 size : sizes) {
        cells.push_back(&Make("cell", 7, 7, &object).Add<UIWidget>());
        cells.back()->SetSize(int(size.x), int(size.y));
    }
    table.Reposition();
    // Padding stands on both sides of a cell, so the second column begins at 5 + 100 + 5 + 5 = 115
    // and the second line at -10 - 30 - 10 - 10 = -60. Cells stand at the upper left of their
    // place, so half their own size is added.
    const Vec3 middles[] = {
        {5 + 20, -10 - 10, 0}, {5 + 100 + 10 + 30, -10 - 15, 0}, {5 + 50, -10 - 30 - 20 - 5, 0}, {115 + 10, -60 - 10, 0}};
    for (size_t i = 0; i < 4; ++i) EXPECT_LT(Length(cells[i]->Object().LocalPosition() - middles[i]), 0.01f) << i;
}

TEST_F(UISystemTest, AScrollBarShowsAndSetsWhereItsViewIsAndAPlaceComesIntoTheMiddle) {
    UIScrollView& view = MakeView({200, 100});
    UIPanel& panel = *view.Object().Get<UIPanel>();
    UIWidget* rows[10];
    for (int i = 0; i < 10; ++i) {
        rows[i] = &Make("row", 0, 30 - float(i) * 40, &view.Object()).Add<UIWidget>();
        rows[i]->SetSize(200, 40);
    }
    UICollider& track = MakeTouchable("track", 300, 0, 20, 200);
    UIWidget& thumb = Make("thumb", 0, 0, &track.Object()).Add<UIWidget>();
    UIScrollBar& bar = Make("bar", 0, 0).Add<UIScrollBar>();
    bar.view = &view;
    bar.track = track.Object().widget;
    bar.thumb = &thumb;
    bar.SetEnabled(false);
    bar.SetEnabled(true);  // it finds its track now
    Frame();
    view.ResetPosition();
    Frame();
    EXPECT_NEAR(thumb.Height(), 50, 1);  // a quarter of the content is seen
    // The thumb is 50 high on a track from 100 to -100, so its middle can go from 75 down to -75,
    // a way of 150 units.
    EXPECT_NEAR(thumb.Object().LocalPosition().y, 75, 0.5f);
    EXPECT_TRUE(panel.IsVisible(*rows[1]));
    EXPECT_FALSE(panel.IsVisible(*rows[5]));

    view.CenterOn({0, rows[5]->Object().LocalPosition().y}, true);
    EXPECT_TRUE(panel.IsVisible(rows[5]->Object().Position()));
    EXPECT_NEAR(rows[5]->Object().Position().y, 0, 0.01f);
    // A press beside the thumb brings its middle there, and -75 is the lowest place it can have.
    Down(300, -75);
    Frame();
    Up(300, -75);
    EXPECT_NEAR(view.DragAmount().y, 1, 0.01f);
    EXPECT_TRUE(panel.IsVisible(*rows[9]));
    Frame();
    // The thumb now covers -100 to -50, so this press takes hold of it without moving it. Only the
    // way from here on counts: 30 up of 150 is 0.2, which leaves 0.8.
    Down(300, -60);
    EXPECT_NEAR(view.DragAmount().y, 1, 0.01f) << "the thumb is there already";
    Move(300, -30);  // 30 of 150
    EXPECT_NEAR(view.DragAmount().y, 0.8f, 0.01f);
    Up(300, -30);

    // The rest of a long list is only made when its end is near: whoever wants the end comes to that.
    auto grow = [&view, this, next = 10]() mutable {
        Make("row", 0, 30 - float(next++) * 40, &view.Object()).Add<UIWidget>().SetSize(200, 40);
        view.InvalidateBounds();
        Frame();
        Frame();
    };
    Frame();
    Down(300, -98);
    grow();
    EXPECT_NEAR(view.DragAmount().y, 1, 0.01f);
    Up(300, -98);  // also after he has let go
    grow();
    EXPECT_NEAR(view.DragAmount().y, 1, 0.01f);
    // Scrolling by nothing is enough to give up the wish for the end. The next row makes 13, or
    // 520 units, and the old offset of 380 is then about 0.9 of the 420 that can be scrolled.
    view.Scroll(0);
    grow();
    EXPECT_LT(view.DragAmount().y, 0.95f);
    // Being scrolled to the end counts like the press on the track: the view stays at the end when
    // another row comes.
    view.Scroll(-1000);
    grow();
    EXPECT_NEAR(view.DragAmount().y, 1, 0.01f);
    for (const auto& row : view.Object().Children())
        if (row->LocalPosition().y < 30 - 9.5f * 40) row->SetActive(false);

    // Two rows of 40 remain in a view of 100, so there is nothing to scroll and the track becomes
    // invisible.
    for (int i = 2; i < 10; ++i) rows[i]->Object().SetActive(false);
    view.InvalidateBounds();
    Frame();
    EXPECT_EQ(bar.track->Alpha(), 0);  // all of it fits
}

TEST_F(UISystemTest, ArrowsStandWhereAStripHidesSomethingAndTurnByWholeEntries) {
    UIScrollView& view = MakeView({200, 80}, UIScrollView::Movement::Horizontal);
    // The first entry has its middle at -60 and is 80 wide, so it starts at -100, the left edge of
    // the view. The third reaches from 60 to 140 and is cut by the right edge at 100.
    GameObject& entries = Make("entries", -60, 0, &view.Object());
    UIGrid& grid = entries.Add<UIGrid>();
    grid.cellWidth = 80;
    for (int i = 0; i < 5; ++i) Make("entry", 0, 0, &entries).Add<UIWidget>().SetSize(80, 80);
    GameObject* buttons[2];
    for (const bool leadsBack : {false, true}) {
        UICollider& face = MakeTouchable("turn", leadsBack ? -300 : 300, 0, 40, 40);
        UIScrollArrow& arrow = Make("arrow", 0, 0).Add<UIScrollArrow>();
        arrow.view = &view;
        arrow.button = &face.Object().Add<UIButton>();
        arrow.leadsBack = leadsBack;
        buttons[leadsBack] = &face.Object();
    }
    const auto isSeen = [&] {
        for (int i = 0; i < 60; ++i) Frame();  // until it rests
        // The arrow that leads back is named first, then the one that leads on, as they stand on
        // the screen.
        return std::pair{buttons[1]->ActiveSelf(), buttons[0]->ActiveSelf()};
    };
    const auto shown = [&] {
        std::string all;
        for (const auto& entry : entries.Children()) all += entry->widget->FinalAlpha() > 0 ? "x" : "-";
        return all;
    };
    Frame();
    view.ResetPosition();
    const float start = view.Offset().x;
    EXPECT_EQ(isSeen(), (std::pair{false, true}));
    EXPECT_EQ(shown(), "xxx--");
    Down(300, 0);
    Up(300, 0);
    EXPECT_EQ(isSeen(), (std::pair{true, true}));
    EXPECT_EQ(shown(), "--xxx");
    // Two entries of 80 fit whole into 200, so a turn goes by 160 and the entry that was cut is
    // now the first one.
    EXPECT_NEAR(view.Offset().x, start - 160, 0.5f);  // two are in view
    Down(300, 0);
    Up(300, 0);
    // Five entries are 400 wide, so after 160 only 40 are left to go. The second turn stops at the
    // end, and the arrow leading on disappears.
    EXPECT_EQ(isSeen(), (std::pair{true, false}));
    for (int i = 0; i < 7; ++i) Make("entry", 0, 0, &entries).Add<UIWidget>().SetSize(80, 80);
    grid.Reposition();
    view.ResetPosition();
    Frame();
    // The second press comes three frames after the first. It has to count from where the first
    // turn will end, not from where the strip happens to be, so together they make 320.
    for (int i = 0; i < 2; ++i) {  // again while it still turns
        Down(300, 0);
        Up(300, 0);
        for (int k = 0; k < 3; ++k) Frame();
    }
    isSeen();
    EXPECT_NEAR(view.Offset().x, start - 320, 0.5f);
    for (size_t i = 2; i < 12; ++i) entries.Children()[i]->SetActive(false);
    view.InvalidateBounds();
    view.ResetPosition();
    EXPECT_EQ(isSeen(), (std::pair{false, false}));  // all of it fits
}

TEST_F(UISystemTest, AnArrowOverTheLastEntryInViewGetsThatPlaceWhileThereIsMore) {
    UIScrollView& view = MakeView({200, 60}, UIScrollView::Movement::Horizontal);
    UIPanel& panel = *view.Object().Get<UIPanel>();
    GameObject& entries = Make("entries", -75, 0, &view.Object());
    entries.Add<UIGrid>().cellWidth = 50;
    for (int i = 0; i < 6; ++i) Make("entry", 0, 0, &entries).Add<UIWidget>().SetSize(50, 50);
    // The arrow covers 80 to 120 and so lies over the fourth entry, which stands from 50 to 100.
    UICollider& face = MakeTouchable("turn", 100, 0, 40, 40);
    UIScrollArrow& arrow = Make("arrow", 0, 0).Add<UIScrollArrow>();
    arrow.view = &view;
    arrow.button = &face.Object().Add<UIButton>();
    // Shows the first few entries, lets view and arrow settle for 60 frames and returns how wide
    // the clipped region has become.
    const auto widthWith = [&](size_t count) {
        for (size_t i = 0; i < 6; ++i) entries.Children()[i]->SetActive(i < count);
        view.InvalidateBounds();
        view.ResetPosition();
        for (int i = 0; i < 60; ++i) Frame();
        return panel.ClipSize().x;
    };
    EXPECT_EQ(widthWith(6), 140);                // three
    // Half of the width of 140 is 70, so this is the left edge. It stays at -100, and the region
    // gives way on the arrow's side alone.
    EXPECT_EQ(panel.ClipCenter().x - 70, -100);  // from where they began
    // Four entries of 50 fill the 200 exactly, so nothing is hidden and the region gets its full
    // width back.
    EXPECT_EQ(widthWith(4), 200);                // all of them, and no arrow
}

// ---- gestures ----

TEST_F(UISystemTest, TwoFingersOrTheWheelPinchAndAHeldOnePressesLong) {
    UICollider& target = MakeTouchable("map", 0, 0, 400, 400);
    float wider = 0, anywhere = 0;
    int held = 0, clicks = 0;
    target.Pinched.Add([&](float by) { wider += by; });
    target.LongPressed.Add([&] { ++held; });
    target.Clicked.Add([&] { ++clicks; });
    ui.AnyPinched.Add([&](float by) { anywhere += by; });
    Frame();
    Down(-50, 0, 1);
    Down(50, 0, 2);
    Move(150, 0, 2);
    // The fingers were 100 apart and are now 200, which is reported as 100. The next move makes it
    // 240 and the sum 140.
    EXPECT_NEAR(wider, 100, 0.1f);
    Move(-90, 0, 1);
    EXPECT_NEAR(wider, 140, 0.1f);
    Up(150, 0, 2);
    Up(-90, 0, 1);
    InputEvent wheel;
    wheel.kind = InputEvent::Kind::Wheel;
    wheel.position = {0.5f, 0.5f};
    // A notch of -1 is worth 60 units of pinching inwards, so the sum falls from 140 to 80, for
    // the target and for whoever listens to all pinches.
    wheel.delta = {0, -1};
    ui.Handle(wheel);
    EXPECT_NEAR(wider, 80, 0.1f);
    EXPECT_NEAR(anywhere, 80, 0.1f);

    Down(0, 0);
    for (int i = 0; i < 50; ++i) Frame();
    Up(0, 0);
    EXPECT_EQ(held, 1);
    EXPECT_EQ(clicks, 0);  // it was something else
    Tap(0, 0);
    EXPECT_EQ(clicks, 1);

    Down(0, 0);
    // Something covers the map while the finger is still down. The long press is then given
    // neither to the map nor to the newcomer.
    MakeTouchable("popup", 0, 0, 600, 600, 50);
    for (int i = 0; i < 50; ++i) Frame();
    Up(0, 0);
    EXPECT_EQ(held, 1) << "what came over it is meant by nobody yet";
}

TEST_F(UISystemTest, ASliderFollowsTheFingerInStepsAndTellsCodesChangesToo) {
    UICollider& track = MakeTouchable("slider", 0, 0, 200, 40);
    UISlider& slider = track.Object().Add<UISlider>();
    // Five steps allow 0, 0.25, 0.5, 0.75 and 1. The press at -60 is 40 of 200, or 0.2, and goes
    // to 0.25; 48 is 0.74 and goes to 0.75; 500 is beyond the track and gives 1.
    slider.steps = 5;
    std::string told;
    slider.Changed.Add([&](float value) { told += std::to_string(int(value * 100)) + " "; });
    slider.DragFinished.Add([&] { told += "done "; });
    Frame();
    Down(-60, 0);
    Move(48, 0);
    Move(500, 0);
    Up(500, 0);
    slider.Set(0.5f);
    // Setting the value it already has tells nothing, so 50 appears once, and without a "done",
    // since no finger was involved.
    slider.Set(0.5f);
    EXPECT_EQ(told, "25 75 100 done 50 ");
}

// ---- pictures ----

TEST_F(UISystemTest, OnlyTheFilledShareOfAPictureIsDrawn) {
    UITexture& picture = Make("gauge", 0, 0).Add<UITexture>();
    picture.SetTexture({1});
    picture.SetSize(100, 20);
    picture.SetFillAmount(0.25f);
    Frame();
    const std::vector<UiVertex>& drawn = ui.Layers()[0].list.vertices;
    ASSERT_EQ(drawn.size(), 4u);
    EXPECT_NEAR(drawn[1].x - drawn[0].x, 25, 0.01f);
    // The texture is cut at the same share as the width, so a quarter of the picture is shown and
    // not the whole of it squeezed.
    EXPECT_NEAR(drawn[1].u, 0.25f, 1e-4f);
    picture.SetFillAmount(0);
    Frame();
    EXPECT_TRUE(ui.Layers()[0].list.vertices.empty());
}

TEST_F(UISystemTest, AFrameEndsBetweenTwoPixelsAndSoDoesWhatClipsIt) {
    const auto atlas =
        Atlas::Read("ui", *Json::Parse(R"({"sprites": {"row": {"page": 0, "at": [0, 0, 8, 8], "size": [8, 8], "border": [2, 2, 2, 2]}}})"),
                    {Pixels(8, 8)});
    GameObject& list = Make("list", 0, 0);
    UIPanel& panel = list.Add<UIPanel>();
    panel.SetClips(true);
    // Clip and sprite have the same middle and size, both from 0 to 101 and 0 to 41 units, so
    // their edges have to coincide after rounding too.
    panel.SetClip({50.5f, 20.5f}, {101, 41});
    UISprite& row = Make("row", 50.5f, 20.5f, &list).Add<UISprite>();
    row.SetAtlas(atlas);
    row.SetSprite("row");
    row.SetSize(101, 41);
    Frame();
    // At 540 pixels of height a unit is 0.75 pixels, and the edge at 101 would fall on 75.75.
    // Edges are therefore moved to whole pixels for the size of the window.
    for (const Vec2 window : {Vec2{960, 540}, Vec2{1280, 720}, Vec2{1125, 633}}) {  // the last one's middle lies in a pixel
        ui.Build(window);
        const UiList& drawn = ui.Layers()[0].list;
        // The border cuts the sprite into nine pieces of 4 vertices each. The last piece begins at
        // 32, and its third corner, number 34, is the lower right one of the whole.
        ASSERT_EQ(drawn.vertices.size(), 36u);
        const float pixels = window.y / 720;
        const UiVertex &first = drawn.vertices.front(), &last = drawn.vertices[34];  // upper left and lower right corner
        for (const float edge : {first.x, first.y, last.x, last.y})
            EXPECT_NEAR(edge * pixels, std::round(edge * pixels), 0.02f) << window.x;
        const Rect& clip = drawn.batches[0].clip;
        EXPECT_NEAR(clip.x, first.x, 0.01f) << window.x;
        EXPECT_NEAR(clip.x + clip.width, last.x, 0.01f) << window.x;
        EXPECT_NEAR(clip.y + clip.height, last.y, 0.01f) << window.x;
    }
}

TEST_F(UISystemTest, ACameraSeesAndIsTouchedOnlyInItsPartOfTheWindow) {
    UICollider& target = MakeTouchable("target", 0, 0, 100, 100);
    camera->viewport = {0.5f, 0, 0.5f, 1};
    Frame();
    // The right half of the window is 640 by 720 pixels. As it is higher than wide, 720 units go
    // across it, and 810 from top to bottom.
    EXPECT_EQ(camera->Size(), (Vec2{720, 720 / (640.0f / 720)}));  // upright
    EXPECT_EQ(ui.Layers()[0].list.viewport, camera->viewport);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), nullptr);
    EXPECT_EQ(ui.Pick({0.75f, 0.5f}), &target);

    camera->viewport = {0, 0, 1, 1};
    camera->aspect = 4.0f / 3;
    // A picture of 4:3 at full height is 960 of the 1280 units wide. The remaining quarter is
    // shared by both sides, 0.125 each.
    EXPECT_NEAR(camera->Place().x, 0.125f, 1e-5f);
    EXPECT_NEAR(camera->Size().x, 960, 0.01f);
    camera->aspect = 2;
    // At 2:1 the width is full and the height 1280 / 2 = 640 of 720, which is 8/9.
    EXPECT_NEAR(camera->Place().height, 8.0f / 9, 1e-5f);
    camera->target = {7};  // a picture for others
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), nullptr);
}

TEST_F(UISystemTest, AButtonIsHeldByItsRimThoughItShrinksUnderTheFinger) {
    UICollider& face = MakeTouchable("button", 0, 0, 200, 100);
    UIButton& button = face.Object().Add<UIButton>();
    int clicks = 0;
    button.OnClick.Add([&] { ++clicks; });
    Frame();
    // 98 is 2 units inside the rim at 100. The ten frames leave the button time to shrink away
    // from under the finger, and the click must count all the same.
    for (const float x : {0.0f, 98.0f}) {
        Down(x, 0);
        for (int i = 0; i < 10; ++i) Frame();
        Up(x, 0);
        for (int i = 0; i < 10; ++i) Frame();
    }
    EXPECT_EQ(clicks, 2);
}

TEST_F(UISystemTest, AListGoesOnFollowingAFingerWhenAnotherHasLetGoOfIt) {
    UIScrollView& view = MakeView({400, 100});
    for (int i = 0; i < 20; ++i) MakeTouchable("row", 0, 30 - float(i) * 40, 400, 40, 0, &view.Object()).Object().Add<UIDragForwarder>();
    Frame();
    Down(0, 20, 1);
    Move(0, 40, 1);
    Frame();
    const float before = view.Offset().y;
    // The second finger touches the same list and leaves it without moving. The list must neither
    // take this for its release nor lose the first finger's place: its next 100 units arrive in
    // full.
    Down(50, -30, 2);
    Up(50, -30, 2);
    Move(0, 140, 1);
    EXPECT_NEAR(view.Offset().y, before + 100, 1);
    Up(0, 140, 1);
    EXPECT_FALSE(view.IsPressed());
}
