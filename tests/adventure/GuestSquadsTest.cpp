/*
 * Checks which squad is offered next for a guest mission. Two squads of one hero each stand side
 * by side, and the first is passed over when its hero has fought today or is out on an expedition.
 */
#include "account/adventure/MissionSchemaUtil.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "tests/team/AccountFixture.h"

namespace game {

using GuestSquadsTest = AccountFixture;

TEST_F(GuestSquadsTest, WhoeverHasFoughtRestsUntilMidnightAndIsTheFirstAgainTomorrow) {
    const GameData data = GameData::World();
    constexpr int32_t Guest = 7, First = SquadSchema::MissionMultiSqudIdx_Begin + Guest * 10;
    constexpr int64_t Day = 86400000;
    const auto company = std::make_shared<TeamSchema>();
    Session::Instance().Init(company);
    for (const int32_t place : {0, 1}) {
        const auto squad = std::make_shared<SquadSchema>();
        squad->idx = First + place;
        squad->slots = {std::make_shared<SquadSlotSchema>()};
        squad->slots[0]->actorId = Id(1 + place);
        company->squads.push_back(squad);
    }
    MissionSchema& guest = *company->GetMission(Guest);
    guest.usedActorIds = {Id(1)};
    // With a reset time of now, hero 1 counts as used and the second squad is next. A day earlier
    // lies before the last midnight, so the list of used heroes is out of date and the first squad
    // is back.
    struct {
        int64_t fought;
        int32_t next;
    } cases[] = {{0, First + 1}, {Day, First}};
    for (const auto& c : cases) {
        guest.battleCntResetTime = Now() - c.fought;
        EXPECT_EQ(StartMissionBattleUtil::FindNextSquad(guest, First), c.next) << c.fought;
    }
    const auto away = std::make_shared<ExpeditionSchema>();  // since before midnight
    away->uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::AdventMission), Guest, 1);
    away->endTime = Now() + 1000;
    // The reset time is still a day old from the last case, so it is this expedition of squad 1
    // that holds the first squad back.
    company->expeditions.push_back(away);
    EXPECT_EQ(StartMissionBattleUtil::FindNextSquad(guest, First), First + 1);
}

}  // namespace game
