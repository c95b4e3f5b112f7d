#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

class MissionOpensTest : public RoadFixture {
protected:
    /// Back from the first victory at the mission's lowest degree.
    bool HearsOfSomethingNew(int32_t openBefore) {
        UIAlert::Close();
        const auto param = std::make_shared<NormalMissionEntryViewParam>();
        param->missionSchema = Team().GetMission(int32_t(MissionType::Conquest));
        param->missionSchema->degree = 4;
        param->selectedHigherDegree = param->selectedLowerDegree = 0;
        param->battleViewOutput = std::make_shared<BattleViewOutput>();
        param->battleViewOutput->outWasCleared = true;
        param->battleViewOutput->storedDegree = openBefore;
        ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, param);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::NormalMissionEntryView); }));
        const bool hears = Do("wait \"Now open\" 1").empty();
        ViewLoader::Instance().BackTo(ViewType::CampView);
        EXPECT_TRUE(IsInCamp());
        return hears;
    }
};

}  // namespace

/// A strong company's first victory opens several degrees at once. Those are no news when it wins them, too.
TEST_F(MissionOpensTest, OnlyWhatTheVictoryHasOpenedIsNews) {
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    EXPECT_TRUE(HearsOfSomethingNew(0));
    EXPECT_FALSE(HearsOfSomethingNew(4));
}

/// Else a company that had grown for weeks would begin each evening where its first heroes did.
TEST_F(MissionOpensTest, WhoeverWasLedOnBeginsThereNextTime) {
    GoToCampAsWorkbench();
    const auto begins = [] {
        const auto last = Session::Instance().TeamSaveData()->LoadLastBattleNormalMission(int32_t(MissionType::Conquest));
        return last.higherDegree + last.lowerDegree;
    };
    ASSERT_EQ(begins(), 0);
    HearsOfSomethingNew(0);
    EXPECT_GT(begins(), 0);
}

}  // namespace game
