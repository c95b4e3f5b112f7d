/*
 * Checks which expeditions a player is offered. The first test fills a list by hand and sends it
 * through the default filter, which drops squads beyond the battles left today and sorts the rest.
 * The second lets ExpeditionUtil find expeditions for a company whose only hero is placed first in
 * one squad of the solo mission, then in the other. Both set up the session with a company of
 * their own.
 */
#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ManorRecords.h"
#include "data/RowOf.h"
#include "screens/mission/ExpeditionView.h"
#include "tests/team/AccountFixture.h"

namespace game {

using ExpeditionListTest = AccountFixture;

TEST_F(ExpeditionListTest, GuestsAreMetAndManorsHeldByNoMoreSquadsThanMayStillFight) {
    const GameData data = GameData::World();
    constexpr int32_t Yard = 2, Guest = 7, BattlesToday = 2;  // of three
    const auto company = std::make_shared<TeamSchema>();
    Session::Instance().Init(company);
    const int64_t now = Now();
    // One manor battle is left, and below one guest battle, too. The reset time of now makes the
    // counts today's.
    company->GetManorDefense()->battleCnt = ManorDefenseRows().maxBattleCnt - 1;
    company->GetManorDefense()->battleCntResetTime = now;
    const Ptr<MissionSetSchema> set = company->GetMissionSet(int32_t(MissionSetType::Advent));
    set->battleCnt = BattlesToday;
    set->battleCntResetTime = now;

    List<Ptr<ExpeditionSchema>> all = Empty;
    const auto add = [&all](ExpeditionType kind, int32_t mission, int32_t squad, int64_t end) {
        const auto one = std::make_shared<ExpeditionSchema>();
        one->uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(kind), mission, squad);
        one->endTime = end;
        all.push_back(one);
    };
    constexpr int64_t Hour = 3600000;
    // An end time of 0 is a squad that hasn't gone yet. Those compete for the battles left, and
    // squad 1 stays although squad 2 was added first.
    add(ExpeditionType::ManorDefense, 2, 2, 0);
    add(ExpeditionType::ManorDefense, 2, 1, 0);  // one more may hold a manor, too
    add(ExpeditionType::AdventMission, Guest, 2, 0);
    add(ExpeditionType::AdventMission, Guest, 1, 0);  // the one that may still go
    // Squads on their way or back have had their battle, so both stay beside the one that may
    // still go.
    add(ExpeditionType::AdventMission, 8, 1, now + Hour);
    add(ExpeditionType::AdventMission, 9, 1, now - Hour);  // back
    add(ExpeditionType::NormalMission, Yard, 1, 0);
    UIExpeditionListFilter::ExpeditionDefaultFilter(all);
    std::vector<std::pair<int32_t, int32_t>> left;
    for (const auto& one : all)
        left.emplace_back(ExpeditionSchemaUtil::GetMissionType(one->uid), ExpeditionSchemaUtil::GetMissionSquadNum(one->uid));
    // Seven went in and five are left: the guests first, with the one who is back before the one
    // away and the one waiting, then the manor and the normal mission. The last two pairs look
    // alike, because both missions have the number 2.
    EXPECT_EQ(left, (std::vector<std::pair<int32_t, int32_t>>{{9, 1}, {8, 1}, {Guest, 1}, {2, 1}, {Yard, 1}}));
}

/// The low degrees of One on Stage have a squad of their own.
TEST_F(ExpeditionListTest, NobodyIsListedForADegreeThatOthersPlay) {
    const GameData data = GameData::World();
    const auto company = std::make_shared<TeamSchema>();
    Session::Instance().Init(company);
    const MissionData& stage = *RowOf::Mission(int32_t(MissionType::Solo));
    const int32_t high = TeamRows().soloHighMissionDegree;
    company->GetMission(stage.missionType)->degree = high + 1;
    const auto hero = std::make_shared<ActorSchema>();
    hero->_id = Id(1);
    hero->race = hero->grade = 1;
    company->actors.push_back(hero);
    const auto goes = [&](int32_t squadIdx) {
        const auto squad = std::make_shared<SquadSchema>();
        squad->idx = squadIdx;
        squad->slots = {std::make_shared<SquadSlotSchema>()};
        squad->slots[0]->actorId = hero->_id;
        company->squads.push_back(squad);
    };
    const auto listed = [&] { return ExpeditionUtil::FindExpeditions(*company, ExpeditionType::NormalMission, Now()); };

    goes(SquadSchema::SoloHighMissionSquadIdx);
    while (company->CalcSquadBattlePower(SquadSchema::SoloHighMissionSquadIdx) <= stage.GetBattlePower(high - 1)) ++hero->level;
    ASSERT_LT(company->CalcSquadBattlePower(SquadSchema::SoloHighMissionSquadIdx), stage.GetBattlePower(high));
    EXPECT_TRUE(listed().empty());
    // The same hero now stands in the low squad as well, and that alone makes degree high - 1
    // appear.
    goes(SquadSchema::SoloLowMissionSquadIdx);
    ASSERT_EQ(listed().size(), 1u);
    EXPECT_EQ(listed()[0]->degree, high - 1);
}

}  // namespace game
