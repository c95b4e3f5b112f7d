/*
 * Finds a stall's rules and the team's record of it, decides whether a try may begin, and books
 * tries and the daily gift. A stall is open when its plan is running and the team has seen enough
 * mornings. TriesLeft and ToStart read the record as it stands, so MiniGameSchema::ResetByTime
 * must have run before them if a new period is to give its tries back.
 */
#include "account/modes/MiniGameDeals.h"

#include "account/progress/Mornings.h"
#include "data/BalanceManager.h"
#include "data/PlanRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD(MiniGameRewardMailData, rank, totalRank)

const MiniGameData* MiniGameDeals::FindData(int32_t type) {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    return games ? games->GetMiniGameData(MiniGameType(type)) : nullptr;
}
MiniGameSchema& MiniGameDeals::RecordOf(TeamSchema& team, int32_t type) {
    // The reference stays valid after the Ptr is gone, since the team's list holds the record too.
    if (const Ptr<MiniGameSchema> own = team.FindMiniGameSchema(type)) return *own;
    const auto made = std::make_shared<MiniGameSchema>();
    made->teamId = team._id;
    made->type = type;
    team.miniGames.push_back(made);
    return *made;
}

static int64_t MorningOf(int32_t stall) {
    switch (MiniGameType(stall)) {
        case MiniGameType::EllaDefense:
            return Mornings::HoldTheStall;
        case MiniGameType::KnifeHit:
            return Mornings::TurningPlate;
        case MiniGameType::MobDivision:
            return Mornings::SortingNight;
        default:
            // Other stalls wait for no morning of their own, and HasOpenedToday is false for them.
            return 0;
    }
}
bool MiniGameDeals::IsOpen(const MiniGameData& data, const TeamSchema& team, int64_t now) {
    // Both ends of the plan belong to it, and a stall without a plan is closed.
    return data.miniGamePlan && now >= data.miniGamePlan->startDate && now <= data.miniGamePlan->endDate &&
           Mornings::SeenBy(team, now) >= MorningOf(data.miniGameType);
}
bool MiniGameDeals::HasOpenedToday(int32_t type, const TeamSchema& team, int64_t now) {
    // Equal, not at least: a stall is new on one morning only, and merely open on those after it.
    return MorningOf(type) > 0 && Mornings::SeenBy(team, now) == MorningOf(type);
}
int32_t MiniGameDeals::TriesLeft(const MiniGameData& data, const MiniGameSchema& own) {
    // A negative limit means no limit. Otherwise a limit of 3 with 4 tries used gives 0 and never
    // -1, which would read as endless.
    return data.maxChallengeCnt < 0 ? -1 : std::max(0, data.maxChallengeCnt - own.challengeCnt);
}
MiniGameDeals::Obstacle MiniGameDeals::ToStart(const MiniGameData& data, const TeamSchema& team, const MiniGameSchema& own, int64_t now) {
    // Tries are asked first, so a closed stall without tries reports NoTriesLeft.
    if (TriesLeft(data, own) == 0) return Obstacle::NoTriesLeft;
    return IsOpen(data, team, now) ? Obstacle::None : Obstacle::Closed;
}

void MiniGameDeals::Start(MiniGameSchema& own, int64_t now) {
    // Must come before the count: otherwise the next reset would wipe out this try together with
    // the old ones.
    own.ResetByTime(now);
    ++own.challengeCnt;
}
Deal MiniGameDeals::TakeDailyGift(MiniGameSchema& own) {
    // Marks the gift as taken without asking whether it is due; CanGetDailyJoinRewards answers
    // that. The mark lasts until ResetByTime clears it.
    own.isJoinRewardGained = true;
    return {.cause = AnalyticsActionType::GetMiniGameDailyJoinRewards, .showsHeroes = true};
}

}  // namespace game
