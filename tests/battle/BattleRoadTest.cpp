#include "battle/mind/BehaviorTree.h"
#include "battle/report/ReportView.h"
#include "battle/screen/BattleView.h"
#include "battle/skill/ActionData.h"
#include "engine/model/Model.h"
#include "tests/startup/RoadFixture.h"
#include "tools/content/model/MakeModels.h"

namespace game {

/// From the camp into a battle and out of it again, as a player goes.
class BattleRoadTest : public RoadFixture {
protected:
    BattleRoadTest() {
        AssetLoader<const Model>::load = [this](const String& name) {
            return std::make_shared<const Model>(models.Make(std::string(name.View())));
        };
        RuntimeActionData::load = [](const String& model) { return Json::Load("content/actiondata/" + model + ".json"); };
        BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
    }
    ~BattleRoadTest() override {
        AssetLoader<const Model>::load = nullptr;
        RuntimeActionData::load = nullptr;
        BehaviorTree::load = nullptr;
    }
    static bool Shows(ViewType view) { return ViewLoader::Instance().CurrentViewType() == view && !ViewLoader::Instance().IsLoading(); }
    void SetOutAndTurnBack() {
        EXPECT_EQ(Do("tap \"Set out\""), "");
        EXPECT_TRUE(FramesUntil([] { return Shows(ViewType::BattleView) && BattleView::Instance()->IsPlayed(); }));
        BattleView::Instance()->Exit();
        EXPECT_EQ(Do("wait \"Yes\"\n tap \"Yes\""), "");
    }

    content::ModelMaker models{"content"};
};

TEST_F(BattleRoadTest, AReportEndsEveryBattleAndAServerThatRefusesItLeavesAWayBack) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    SetOutAndTurnBack();
    ASSERT_TRUE(FramesUntil([] { return Shows(ViewType::ReportView); }));
    EXPECT_FALSE(ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView)->isWin);
    EXPECT_EQ(sandbox->TimesExecuted("EndMissionBattle"), 1);
    ASSERT_EQ(Do("tap \"To camp\""), "");
    ASSERT_TRUE(IsInCamp());

    sandbox->Refuse("EndMissionBattle", "Mission_NoBattle");
    SetOutAndTurnBack();
    EXPECT_TRUE(IsInCamp());
}

TEST_F(BattleRoadTest, ABattleWithoutAStageLeadsBack) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const auto nothing = std::make_shared<BattleViewParam>();
    nothing->levelSceneNames = {"Battle_Yard"};
    ViewLoader::Instance().Push(ViewType::BattleView, nothing);
    ASSERT_TRUE(FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView; }));
    EXPECT_TRUE(IsInCamp());
}

}  // namespace game
