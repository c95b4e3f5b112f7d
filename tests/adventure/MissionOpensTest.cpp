/*
 * Checks what the entry page of a mission tells the player: which degrees a victory has opened,
 * where he begins next time, and why a hero can't be sent or isn't the one meant. The tests change
 * the team's records or make up a battle's result, push the page and look for its words with Do,
 * which returns an empty text on success. The solo tests rest on two squads, one for the low
 * degrees and one for the high.
 */
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/progress/UIAchievementLocationInfo.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

class MissionOpensTest : public RoadFixture {
protected:
    /// Back from the first victory at the mission's lowest degree.
    bool HearsOfSomethingNew(int32_t openBefore, const String& words = "Now open") {
        // An alert left from the call before could still show the words and be taken for a new
        // one.
        UIAlert::Close();
        const auto param = std::make_shared<NormalMissionEntryViewParam>();
        param->missionSchema = Team().GetMission(int32_t(MissionType::Conquest));
        param->missionSchema->degree = 4;
        param->selectedHigherDegree = param->selectedLowerDegree = 0;
        param->battleViewOutput = std::make_shared<BattleViewOutput>();
        param->battleViewOutput->outWasCleared = true;
        // The mission stands at degree 4 now, and storedDegree tells how far it was open before
        // the battle. From 0 there is something new, from 4 there isn't, though the battle was won
        // both times.
        param->battleViewOutput->storedDegree = openBefore;
        ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, param);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::NormalMissionEntryView); }));
        const bool hears = Do(Format("wait \"{0}\" 1", words)).empty();
        // The next call pushes the same page again, so this one has to be left first.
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
    // The sum is 0 only at the lowest degree, where the made-up victory was won. Had something
    // higher been saved already, the last check would prove nothing.
    ASSERT_EQ(begins(), 0);
    // Only a strong company is led on to a harder degree, so the heroes are raised before the page
    // opens.
    for (const auto& hero : Team().actors) hero->grade = 6, hero->level = 60;
    EXPECT_TRUE(HearsOfSomethingNew(0, "Now open: Breezy")) << "not which of its steps: all of them are new";
    EXPECT_GT(begins(), 0);
}

// On stage alone, one goes to the first steps and perhaps another to those after them.

static void Goes(int32_t squadIdx, const String& hero) {
    const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
    // This leaves only Goes itself: without the squad the calling test goes on, with the failure
    // noted.
    ASSERT_TRUE(squad);
    squad->slots = {std::make_shared<SquadSlotSchema>()};
    squad->slots[0]->actorId = hero;
}

TEST_F(MissionOpensTest, WhoeverCantBeSentFromTheStageHearsWhyAndNotWhatKeepsTheOther) {
    GoToCampAsWorkbench();
    const auto weak = std::make_shared<ActorSchema>();
    weak->_id = "weak";
    weak->race = weak->grade = weak->level = 1;
    Team().actors.push_back(weak);
    // The low squad is left without a hero and the high one gets a hero too weak for it. The
    // degree chosen is the first of the high ones, so the page must speak of his strength and not
    // of the empty low squad.
    Goes(SquadSchema::SoloLowMissionSquadIdx, NilId);
    Goes(SquadSchema::SoloHighMissionSquadIdx, weak->_id);
    const auto param = std::make_shared<NormalMissionEntryViewParam>();
    param->missionSchema = Team().GetMission(int32_t(MissionType::Solo));
    // One degree above the chosen step, so that the step itself is open.
    param->missionSchema->degree = TeamRows().soloHighMissionDegree + 1;
    const auto step = RowOf::Mission(param->missionSchema->type)->GetHigherAndLowerDegree(TeamRows().soloHighMissionDegree);
    param->selectedHigherDegree = step->higher;
    param->selectedLowerDegree = step->lower;
    ViewLoader::Instance().Push(ViewType::NormalMissionEntryView, param);
    EXPECT_EQ(Do("wait \"Who goes\"\nsleep 1\ntap \"Send\"\nwait \"isn't strong enough to go alone\" 2"), "");
}

TEST_F(MissionOpensTest, WhoeverIsLedToAHerosDeedHearsWhetherTheOneWhoGoesIsMeant) {
    GoToCampAsWorkbench();
    const AchievementData& deed = *RowOf::Achievement(112002);
    // The one meant is a copy of other with an id of his own and the race the deed asks for. The
    // test needs other to be of another race, or he would do for the deed as well.
    const Ptr<ActorSchema> other = Team().actors[0], meant = std::make_shared<ActorSchema>(*other);
    meant->_id = "meant";
    meant->race = deed.cond->raceType;
    Team().actors.push_back(meant);
    const MissionData& stage = *RowOf::Mission(int32_t(MissionType::Solo));
    const auto step = stage.GetHigherAndLowerDegree(TeamRows().soloHighMissionDegree);
    Team().GetMission(stage.missionType)->degree = TeamRows().soloHighMissionDegree;
    // The page opens at the step saved last. This one is the first high step, so it's the high
    // squad that counts.
    Session::Instance().TeamSaveData()->SaveLastBattleNormalMission(stage.missionType, step->higher, step->lower);
    const auto hearsThatHeIsnt = [&](const String& low, const String& high) {
        Goes(SquadSchema::SoloLowMissionSquadIdx, low);
        Goes(SquadSchema::SoloHighMissionSquadIdx, high);
        UIAlert::Close();
        UIAchievementLocationInfoSource::FindLocation(deed)->Go();
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::NormalMissionEntryView); }));
        const bool hears = Do("wait \"isn't in the squad yet\" 1").empty();
        ViewLoader::Instance().BackTo(ViewType::CampView);
        EXPECT_TRUE(IsInCamp());
        return hears;
    };
    // The one meant is in a squad both times. The hint stays away only while he is in the high
    // squad, since being in the low one doesn't help at this step.
    EXPECT_FALSE(hearsThatHeIsnt(other->_id, meant->_id));
    EXPECT_TRUE(hearsThatHeIsnt(meant->_id, other->_id));
}

}  // namespace game
