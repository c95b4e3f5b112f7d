#include "UiFixture.h"

#include "engine/ui/UIButton.h"
#include "engine/ui/UIGrid.h"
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
    EXPECT_EQ(ui.Pick({0.5f, 0.5f + 100 / 720.0f}), &sheet);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &dim);
    popup.SetActive(false);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &high);
    high.Object().widget->SetDepth(4);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &low);
    low.SetEnabled(false);
    high.SetEnabled(false);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), nullptr);
}

TEST_F(UISystemTest, UpperCameraWinsAndSeesOnlyItsLayers) {
    UICollider& screen = MakeTouchable("screen", 0, 0, 200, 200, 100);
    UICollider& popup = MakeTouchable("popup", 0, 0, 100, 100, 0);
    popup.Object().SetLayer(22);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f}), &screen);
    UICamera& upper = world.Create("popups").Add<UICamera>();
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
    target.Dragged.Add([&](Vec2 delta) { told += "drag" + std::to_string(int(delta.x)) + " "; });
    Frame();
    Tap(10, 10);
    EXPECT_EQ(told, "down up click ");
    told.clear();
    Down(0, 0);
    Move(5, 0);  // a trembling finger
    Move(30, 0);
    Up(30, 0);
    EXPECT_EQ(told, "down drag30 up ");

    told.clear();
    Down(0, 0);
    MakeTouchable("popup", 0, 0, 400, 400, 50);
    Frame();
    Up(0, 0);
    EXPECT_EQ(told, "down up ");

    told.clear();
    ui.filter = [](const UITouch&, UICollider*, bool) { return false; };
    Tap(90, 90);
    EXPECT_EQ(told, "");
}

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
    bar.left = {&screen, 0, 20};
    bar.right = {&screen, 1, -20};
    bar.top = {&screen, 1, -10};
    bar.SetHeight(40);
    ui.Build({1280, 720});
    EXPECT_EQ(bar.Width(), 1240);
    EXPECT_NEAR(object.LocalPosition().y, 330, 0.1f);
    ui.Build({1600, 720});
    ui.Build({1600, 720});
    EXPECT_EQ(bar.Width(), 1560);
}

// ---- toggles ----

TEST_F(UISystemTest, TogglesOfAGroupReportInOrderAndOneStaysOn) {
    std::string told;
    UIToggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        toggles[i] = &MakeTouchable("t", float(i) * 100, 0, 90, 90).Object().Add<UIToggle>();
        toggles[i]->group = 7;
        toggles[i]->handler = [&told, i, toggles] {
            EXPECT_EQ(UIToggle::Current(), toggles[i]);
            told += std::to_string(i) + (UIToggle::Current()->Value() ? "on " : "off ");
        };
    }
    toggles[0]->Set(true);
    EXPECT_TRUE(toggles[0]->Value());
    EXPECT_EQ(told, "");  // not started yet
    Frame();
    EXPECT_EQ(told, "0on ");
    told.clear();
    Tap(100, 0);
    Tap(100, 0);  // the only one that is on
    EXPECT_EQ(told, "0off 1on ");
    told.clear();
    toggles[2]->validator = [](bool on) { return !on; };
    EXPECT_FALSE(toggles[2]->Set(true));
    EXPECT_TRUE(toggles[1]->Value());
    toggles[1]->canBeNone = true;
    Tap(100, 0);
    EXPECT_EQ(told, "1off ");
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
    EXPECT_EQ(cells[2]->LocalPosition(), (Vec3{50, 0, 0}));
    EXPECT_EQ(cells[3]->LocalPosition(), (Vec3{0, -30, 0}));
}

TEST_F(UISystemTest, ScrolledContentStopsAtItsEnds) {
    GameObject& object = Make("view", 0, 0);
    UIPanel& panel = object.Add<UIPanel>();
    panel.SetClips(true);
    panel.SetClip({0, 0}, {200, 100});
    UIScrollView& view = object.Add<UIScrollView>();
    for (int i = 0; i < 10; ++i) MakeTouchable("row", 0, 30 - float(i) * 40, 200, 40, 0, &object).Object().Add<UIDragForwarder>();
    Frame();
    view.ResetPosition();
    EXPECT_EQ(view.DragAmount(), (Vec2{0, 0}));
    Down(0, 0);
    Move(0, 60);
    Frame();
    EXPECT_NEAR(view.Offset().y, 60, 0.5f);
    EXPECT_EQ(ui.Pick({0.5f, 0.5f - 80 / 720.0f}), nullptr);  // outside the region
    Up(0, 60);
    for (int i = 0; i < 300; ++i) Frame();
    EXPECT_GT(view.Offset().y, 60);  // momentum
    view.SetDragAmount(0, 5);
    EXPECT_EQ(view.DragAmount(), (Vec2{0, 1}));
    EXPECT_NEAR(view.Offset().y, 300, 0.5f);
}
