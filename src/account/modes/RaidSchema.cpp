/*
 * Holds a team's saved raid and world boss records against the balance tables to tell what is left
 * and what is allowed. For a raid, CanPlay goes from the game type to the card, then to its
 * degree, and lets CheckRequirements test each condition against the team. For the world boss, the
 * season number leads to a table row whose plans give the opening hours, the round and the period
 * in which successes count. Rows are looked up anew at each call, and a missing one ends in null,
 * false, zero or default limits instead of a failure.
 */
#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/base/Log.h"

namespace game {

// ---- cards and the office ----

Ptr<RaidCardSchema> RaidSchema::FindCard(std::string_view id) const { return FindRecord(cards, &RaidCardSchema::id, id); }
// Ids stay unique in the list: a null card or one whose id is already there is refused, and the
// older card is kept.
bool RaidSchema::AddCard(const Ptr<RaidCardSchema>& card) {
    if (!card || FindCard(card->id)) return false;
    cards.push_back(card);
    return true;
}
bool RaidSchema::DeleteCard(std::string_view id) { return RemoveRecord(cards, &RaidCardSchema::id, id); }

const RaidCardData* RaidCardSchema::CachedData() const {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    return arena ? arena->FindRaidCardData(type) : nullptr;
}
// Null either when the card's type has no row or when that row has no such degree, so callers need
// one check for both.
const RaidCardDegreeData* RaidCardSchema::CachedDegreeData() const {
    const RaidCardData* data = CachedData();
    return data ? data->GetDegreeData(degree) : nullptr;
}

Ptr<RaidOfficeSlotSchema> RaidSchema::FindOfficeSlot(int32_t slotId) const {
    return FindRecord(officeSlots, &RaidOfficeSlotSchema::slotId, slotId);
}
// Several vacant places can carry the null id at once, so searching for it would return an
// arbitrary one. It counts as not found instead.
Ptr<RaidOfficeSlotSchema> RaidSchema::FindOfficeSlotByActorId(std::string_view actorId) const {
    return actorId == Global::NullObjectId ? nullptr : FindRecord(officeSlots, &RaidOfficeSlotSchema::actorId, actorId);
}
// A place gets its record at the first assignment and keeps it when emptied, as the null id is
// then stored in it. The length of officeSlots is therefore not the number of lent heroes. Nothing
// is checked here: RaidOfficeDeals::CanAssign answers whether the place and the hero fit.
void RaidSchema::AssignActorToOfficeSlot(int32_t slotId, const String& actorId) {
    Ptr<RaidOfficeSlotSchema> slot = FindOfficeSlot(slotId);
    if (!slot) {
        slot = std::make_shared<RaidOfficeSlotSchema>();
        slot->slotId = slotId;
        officeSlots.push_back(slot);
    }
    slot->actorId = actorId;
}
bool RaidSchema::CanGetOfficeReward(int64_t now) const {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    if (!arena) return false;
    // Once the book is closed for this period the stored count decides, and it is zero after the
    // pay was taken. Before that, one hero who is lent now is enough.
    if (lastOfficeResetTime >= PlanSchemaUtil::GetPeriodStart(arena->raidOfficeResetPlan, now)) return lastOfficeSlotNum > 0;
    // The server will count them when it is asked next.
    return FirstRecord(officeSlots, [](const RaidOfficeSlotSchema& slot) {
        return !slot.actorId.empty() && slot.actorId != Global::NullObjectId;
    }) != nullptr;
}

// Returned by value, so that without a table the callers still get an object with default limits
// and need no null check.
static RaidCardCommonData Common() {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    return arena && arena->raidCardCommon ? *arena->raidCardCommon : RaidCardCommonData();
}
// Never below zero, even if the saved count exceeds the limit: a limit of 3 with 5 joins used
// gives 0.
int32_t RaidSchema::GetRemainedFreeJoinCount() const { return std::max(0, Common().dailyFreeJoinCount - freeJoinCount); }
int32_t RaidSchema::GetRemainedPaidJoinTicketBuyCount() const { return Common().dailyPaidJoinTicketCount - paidJoinTicketBuyCount; }
bool RaidSchema::HasRemainedSearchCount() const {
    const RaidCardCommonData common = Common();
    return common.dailyFreeSearchCount > freeSearchCount || common.dailyPaidSearchCount > paidSearchCount;
}

// ---- who may play ----

bool RaidSchema::CheckRequirement(const RaidRequirementData& requirement, const TeamSchema& team, int32_t highestBattlePower) const {
    using Type = RaidRequirementData_Type;
    // May be null, and that matters just for the two actor conditions, which then fail. The others
    // don't look at it.
    const auto actor = team.FindActorByRaceType(requirement.actorRaceType);
    switch (requirement.type) {
        case Type::ActorGrade:
            return actor && actor->grade >= requirement.actorGrade;
        case Type::ActorAwkLevel:
            return actor && actor->awkLevel >= requirement.actorAwkLevel;
        case Type::TeamLevel:
            return team.level >= requirement.teamLevel;
        case Type::Achievement: {
            const AchievementData* data = RowOf::Achievement(requirement.aid);
            const int64_t value = team.FindAchievementValueById(requirement.aid);
            // An achievement that is reached but still waits to be completed counts as much as a
            // completed one.
            return data && (AchievementContSchemaUtil::IsWaitComplete(value, *data) || AchievementContSchemaUtil::IsCompleted(value));
        }
        case Type::HunterLv:
            return hunterLv >= requirement.hunterLv;
        case Type::HeroBattlePower:
            // -1 means that the caller has no figure at hand. Then the heroes are searched until
            // one is strong enough, with the battle power of their raid equipment. A team without
            // heroes fails.
            if (highestBattlePower != -1) return highestBattlePower >= requirement.battlePower;
            return FirstRecord(team.actors, [&](const ActorSchema& hero) {
                return ActorSchemaUtil::CalcBattlePower(hero, int32_t(EquipPresetIdx::Raid), 15) >= requirement.battlePower;
            }) != nullptr;
    }
    // Each known type returns from the switch, so this point is reached just for a type without a
    // case. A new type needs its case above, or it passes unchecked.
    LogWarning("a raid asks for something that this version doesn't know (" + std::to_string(int32_t(requirement.type)) +
               "); the server decides");
    return true;
}
// All conditions must hold. An empty list passes, and null entries are skipped.
bool RaidSchema::CheckRequirements(const RaidCardDegreeData& degree, const TeamSchema& team, int32_t highestBattlePower) const {
    return std::all_of(degree.requirements.begin(), degree.requirements.end(), [&](const Ptr<RaidRequirementData>& requirement) {
        return !requirement || CheckRequirement(*requirement, team, highestBattlePower);
    });
}
// The game type carries both the card's type and its difficulty. If either has no row the answer
// is no, before any condition is tested.
bool RaidSchema::CanPlay(int32_t gameType, const TeamSchema& team) const {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    const RaidCardData* card = arena ? arena->FindRaidCardData(GameType::GetSubType(gameType)) : nullptr;
    const RaidCardDegreeData* degree = card ? card->GetDegreeData(GameType::GetDifficulty(gameType)) : nullptr;
    return degree && CheckRequirements(*degree, team);
}

// ---- the world boss ----

static const WorldBossData* FindSeason(int32_t season) {
    const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData();
    return arena ? arena->FindWorldBossData(season) : nullptr;
}

bool WorldBossData::IsOpen(int64_t tick) const {
    // The start belongs to the range and the end doesn't, so at the very tick of the end the boss
    // is closed.
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(openPlan.get(), tick);
    return range.start <= tick && tick < range.end;
}
// Rounds count from 0, and -1 means that there is none: a plan is missing, the tick lies before
// the first round, or the plan repeats neither daily nor weekly. With a weekly plan, a tick 15
// days after the first start gives 15 / 7 = round 2.
int32_t WorldBossData::CalcRound(int64_t tick) const {
    if (!openPlan || !roundPlan) return -1;
    // Counted from the start of the round period around the opening date, not from the date
    // itself, so that rounds change at the plan's own boundaries.
    const int64_t first = PlanSchemaUtil::GetPeriodStart(roundPlan, openPlan->startDate);
    const auto repeat = PlanRepeatType(roundPlan->repeatType);
    if (tick < first || (repeat != PlanRepeatType::Daily && repeat != PlanRepeatType::Weekly)) return -1;
    return int32_t((tick - first) / (PlanSchemaUtil::OneDay * (repeat == PlanRepeatType::Weekly ? 7 : 1)));
}

const WorldBossData* WorldBossEntrySchema::CachedData() const { return FindSeason(season); }
int32_t WorldBossEntrySchema::GetRemainedSuccessCount(int64_t tick) const {
    const WorldBossData* data = CachedData();
    if (!data) return 0;
    // Successes from before the current period no longer count. With a maximum of 3 and 2 saved
    // successes, 1 is left within the period and 3 after the next reset, though successCnt itself
    // is not changed here.
    const bool isCurrent = successCntResetTime > PlanSchemaUtil::GetPeriodStart(data->resetPlan, tick);
    return std::max(0, data->maxSuccessCnt - (isCurrent ? successCnt : 0));
}
bool WorldBossEntrySchema::IsOpen(int64_t tick) const {
    const WorldBossData* data = CachedData();
    return data && data->IsOpen(tick);
}

Ptr<WorldBossRoundSchema> WorldBossSchema::FindRound(int32_t round) const {
    return FindRecord(rounds, &WorldBossRoundSchema::round, round);
}
// Without a current round, or if the team has no record for it, the score is 0.
int32_t WorldBossSchema::GetScore(int64_t tick) const {
    const WorldBossData* data = FindSeason(season);
    const auto round = data ? FindRound(data->CalcRound(tick)) : nullptr;
    return round ? round->score : 0;
}
bool WorldBossSchema::IsOpen(int64_t tick) const {
    const WorldBossData* data = FindSeason(season);
    return data && data->IsOpen(tick);
}

}  // namespace game
