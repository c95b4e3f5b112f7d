/*
 * Tests notices that turn up by themselves, for a reward or an achievement, and when they must
 * hold back. Each test registers its own templates, instantiates the alert and runs frames while
 * watching whether its Sheet child is active. A notice is handed over by a static call such as
 * Show, Push or onCompleteAchievement, and the sheet is looked for only after frames have run. The
 * tutorial hook, the session and the waiting notices are shared state, so a test that changes them
 * has to put them back or clear them.
 */
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/progress/UIAchievementAlert.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {

TEST_F(GameFixture, WhatComesInPassingWaitsUntilALessonIsOver) {
    templates["ui/Alert"] =
        R"({"name":"Alert","components":[{"type":"UIRewardAlert","alphaPanel":"Sheet","label":"Sheet/Words"}],
        "children":[{"name":"Sheet","components":[{"type":"UIPanel"}],"children":[{"name":"Words","components":[{"type":"UILabel"}]}]}]})";
    GameObject& alert = LoadAsset<const Template>("ui/Alert")->Instantiate(app.GetWorld());
    const GameObject& sheet = *alert.Find("Sheet");
    // The hook is global, so the function it holds is copied here and put back on the last line.
    // The checks are EXPECT and not ASSERT, so a failed one doesn't return before that line.
    const Func<bool()> usual = static_cast<const Func<bool()>&>(Tutorials::hasRunningOrDelayed);
    // Static because the lambda below captures nothing. The separate assignment sets it on every
    // run, which an initialiser would do only once.
    static bool isTaught;
    isTaught = true;
    Tutorials::hasRunningOrDelayed = [] { return isTaught; };
    UIRewardAlert::Show("Star pins +10", false);
    Frames(3);
    EXPECT_FALSE(sheet.ActiveSelf()) << "nobody could read it under the shade";
    isTaught = false;
    // Show was called only once, during the lesson, so a sheet that appears now proves the notice
    // was kept and not dropped.
    Frames(3);
    EXPECT_TRUE(sheet.ActiveSelf());
    EXPECT_EQ(alert.Find("Sheet/Words")->Get<UILabel>()->Text(), "Star pins +10");
    Tutorials::hasRunningOrDelayed = usual;
}

/// Whoever goes from popup to popup would read the same one on every page.
TEST_F(GameFixture, ADeedIsToldOnceMoreOnlyIfNobodyCanHaveReadIt) {
    templates["scene/S"] = SceneText("NoView");
    templates["ui/Alert"] = R"({"name":"Alert","components":[{"type":"UIAchievementAlert","alphaPanel":"Sheet","duration":3}],
        "children":[{"name":"Sheet","components":[{"type":"UIPanel"}]}]})";
    templates["ui/Popup"] = R"({"name":"Popup","components":[{"type":"UIPopupBase"}]})";
    Open("S");
    const auto team = std::make_shared<TeamSchema>();
    team->_id = "one";
    team->level = 2;
    Session::Instance().Init(team);
    World& world = app.GetWorld();
    const GameObject& sheet = *LoadAsset<const Template>("ui/Alert")->Instantiate(world).Find("Sheet");
    UIPopupBase& popup = *LoadAsset<const Template>("ui/Popup")->Instantiate(world).Get<UIPopupBase>();
    // Plays one round: clears what waits, pushes one deed, gives the sheet up to 40 frames to
    // appear, lets it stand for the given number of frames and then reports a popup. The result
    // tells whether the sheet is back 20 frames later, so true means the deed is told again.
    const auto comesAfterAPopupAt = [&](int frames) {
        UIAchievementAlert::ClearAllPendedAchievements();
        UIAchievementAlert::Push(1);
        for (int i = 0; i < 40 && !sheet.ActiveSelf(); ++i) Frames(1);
        EXPECT_TRUE(sheet.ActiveSelf());
        Frames(frames);
        // Calls the hook directly, as if the popup had just opened. No frame runs before the next
        // check, so the sheet has to go within this call.
        UIPopupBase::onShowPopup()(popup);
        EXPECT_FALSE(sheet.ActiveSelf()) << "what opens in the middle of it comes first";
        Frames(20);
        return sheet.ActiveSelf();
    };
    // The 30 frames are one and a half seconds, so a frame lasts 0.05 seconds and 5 frames are a
    // quarter of a second, too short to read. Both stay below the duration of 3, so it is the
    // popup that ends the notice and not its own time.
    EXPECT_FALSE(comesAfterAPopupAt(30)) << "it stood there for a second and a half";
    EXPECT_TRUE(comesAfterAPopupAt(5));

    // The sheet is up again from the round before, so this checks that a lesson also takes away a
    // notice that is already showing.
    const Func<bool()> usual = static_cast<const Func<bool()>&>(Tutorials::hasRunningOrDelayed);
    Tutorials::hasRunningOrDelayed = [] { return true; };
    Frames(3);
    EXPECT_FALSE(sheet.ActiveSelf()) << "it would lie over what is said";
    Tutorials::hasRunningOrDelayed = usual;
    UIAchievementAlert::Close();
    Session::End();
}

/// It says where the reward waits: there must be such a list, and the reward in it.
TEST_F(GameFixture, ADeedIsToldWhileItsRewardWaits) {
    // Deeds and FestivalList are the types of the two sets in the table, Battles is the type of
    // the achievements inside them.
    constexpr int32_t Battles = 1, Deeds = 1, FestivalList = 201;
    const GameData data{{"AchievementBalanceData", R"({"achievementSetDatas":[
        {"type":1,"achievementDatas":[{"aid":5,"type":1,"cond":{"count":3}}]},
        {"type":201,"eventType":2,"achievementDatas":[{"aid":6,"type":1,"cond":{"count":3}}]}]})"}};
    templates["scene/S"] = SceneText("NoView");
    templates["ui/Alert"] = R"({"name":"Alert","components":[{"type":"UIAchievementAlert","alphaPanel":"Sheet","duration":1}],
        "children":[{"name":"Sheet","components":[{"type":"UIPanel"}]}]})";
    Open("S");
    const GameObject& sheet = *LoadAsset<const Template>("ui/Alert")->Instantiate(app.GetWorld()).Find("Sheet");
    const struct {
        const char* what;
        int32_t aid;
        bool hasList, isTaken, isTold;
    } cases[] = {
        {"a deed", 5, false, false, true},
        {"a deed whose reward was taken while its notice waited", 5, false, true, false},
        {"a festival's deed", 6, true, false, true},
        {"a festival's deed of somebody without its list", 6, false, false, false},
    };
    for (const auto& c : cases) {
        const auto team = std::make_shared<TeamSchema>();
        team->_id = "one";
        team->level = 2;
        const auto counted = std::make_shared<AchievementContSchema>();
        counted->type = Battles;
        // A flat list of pairs, key before count. The key has the set's type from bit 24 upwards
        // and the aid below: 1 << 24 | 5 is 16777221. 201 reaches the sign bit, which makes the
        // festival's key a negative int32. Both counts are 3, just what the table asks for.
        counted->achieves = {Deeds << 24 | 5, 3, FestivalList << 24 | 6, 3};
        team->achievementConts.push_back(counted);
        if (c.hasList) {
            team->dailyAchievementEvents.push_back(std::make_shared<DailyAchievementEventSchema>());
            team->dailyAchievementEvents[0]->setType = FestivalList;
        }
        Session::Instance().Init(team);
        AchievementProgressUpdater::onCompleteAchievement(c.aid);
        // Index 1 is the count that belongs to aid 5, and -1 marks its reward as taken. This
        // happens after the notice was handed over and before the first frame, so the reward has
        // to be looked at again when the notice is about to show.
        if (c.isTaken) counted->achieves[1] = -1;
        bool isTold = false;
        for (int i = 0; i < 40; ++i) {
            Frames(1);
            // With a duration of 1 the notice can come and go within these 40 frames, which are
            // two seconds, so a single sighting is remembered.
            isTold = isTold || sheet.ActiveSelf();
        }
        EXPECT_EQ(isTold, c.isTold) << c.what;
        // Takes down what this case left standing, which would otherwise be counted for the next
        // one.
        UIAchievementAlert::Close();
    }
    Session::End();
}

}  // namespace game
