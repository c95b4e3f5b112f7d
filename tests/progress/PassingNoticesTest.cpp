#include "engine/ui/UILabel.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "tests/ui/GameFixture.h"

namespace game {

TEST_F(GameFixture, WhatComesInPassingWaitsUntilALessonIsOver) {
    templates["ui/Alert"] =
        R"({"name":"Alert","components":[{"type":"UIRewardAlert","alphaPanel":"Sheet","label":"Sheet/Words"}],
        "children":[{"name":"Sheet","components":[{"type":"UIPanel"}],"children":[{"name":"Words","components":[{"type":"UILabel"}]}]}]})";
    GameObject& alert = LoadAsset<const Template>("ui/Alert")->Instantiate(app.GetWorld());
    const GameObject& sheet = *alert.Find("Sheet");
    const Func<bool()> usual = static_cast<const Func<bool()>&>(Tutorials::hasRunningOrDelayed);
    static bool isTaught;
    isTaught = true;
    Tutorials::hasRunningOrDelayed = [] { return isTaught; };
    UIRewardAlert::Show("Star pins +10", false);
    Frames(3);
    EXPECT_FALSE(sheet.ActiveSelf()) << "nobody could read it under the shade";
    isTaught = false;
    Frames(3);
    EXPECT_TRUE(sheet.ActiveSelf());
    EXPECT_EQ(alert.Find("Sheet/Words")->Get<UILabel>()->Text(), "Star pins +10");
    Tutorials::hasRunningOrDelayed = usual;
}

}  // namespace game
