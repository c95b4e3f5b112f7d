/*
 * Keeps the accounts of heroes lent to others: which places are open, who stands in them and what
 * they earn. CloseBook stores the number of lent heroes in lastOfficeSlotNum once per period, Pay
 * turns it into gold, and TakePay sets it back to zero. In a new period CloseBook has to run
 * before Pay, or the count of an earlier period is used.
 */
#include "account/modes/RaidOfficeDeals.h"

#include <algorithm>

#include "account/progress/AchievementProgressUpdater.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

namespace game {

// A place can be vacant in two ways, with an empty id or with the null id, so both are ruled out.
static bool IsLent(const Ptr<RaidOfficeSlotSchema>& slot) {
    return slot && !slot->actorId.empty() && slot->actorId != Global::NullObjectId;
}

bool RaidOfficeDeals::IsOpen(const RaidSchema& raid, const RaidOfficeSlotData& slot) { return raid.hunterLv >= slot.reqHunterLv; }
int32_t RaidOfficeDeals::CountOpen(const RaidSchema& raid) {
    return int32_t(std::ranges::count_if(ArenaRows().raidOfficeSlotDatas, [&](const auto& slot) { return IsOpen(raid, *slot); }));
}
int32_t RaidOfficeDeals::CountLent(const RaidSchema& raid) { return int32_t(std::ranges::count_if(raid.officeSlots, IsLent)); }

bool RaidOfficeDeals::CanAssign(const TeamSchema& team, int32_t slotId, const String& actorId) {
    const RaidOfficeSlotData* slot = ArenaRows().FindRaidOfficeSlotData(slotId);
    if (!slot || !team.raid || !IsOpen(*team.raid, *slot)) return false;
    // The null id skips the hero checks, since emptying a place needs no hero. A hero who already
    // holds a place is refused, even for that same place.
    return actorId == Global::NullObjectId || (team.FindActor(actorId) && !team.raid->FindOfficeSlotByActorId(actorId.View()));
}

bool RaidOfficeDeals::CloseBook(RaidSchema& raid, int64_t now) {
    // A book closed exactly at the period's start counts as closed, so a second call in the same
    // period changes nothing.
    if (raid.lastOfficeResetTime >= PlanSchemaUtil::GetPeriodStart(ArenaRows().raidOfficeResetPlan, now)) return false;
    raid.lastOfficeResetTime = now;
    raid.lastOfficeSlotNum = CountLent(raid);
    return true;
}
int32_t RaidOfficeDeals::Pay(const RaidSchema& raid, int64_t now) {
    // With 50 gold per place, 3 counted at closing and 2 lent now, this gives 150 while the reward
    // is due and 100 once it is taken.
    return ArenaRows().raidOfficeGoldRewardPerSlot * (raid.CanGetOfficeReward(now) ? raid.lastOfficeSlotNum : CountLent(raid));
}
Deal RaidOfficeDeals::TakePay(RaidSchema& raid) {
    raid.lastOfficeSlotNum = 0;
    return {AnalyticsActionType::GetRaidOfficeReward};
}
Deal RaidOfficeDeals::CountHired(const TeamSchema& team, const List<Ptr<ActorSchema>>& told) {
    Deal deal;
    for (const auto& lent : told)
        if (const Ptr<ActorSchema> hero = team.FindActor(lent->_id)) {
            // The told number is a total and replaces the old one, so hearing it twice doesn't
            // count twice.
            hero->hiredCnt = lent->hiredCnt;
            deal.counts.push_back(AchievementProgressUpdater::CreateActorHiredCount(hero->race, hero->hiredCnt));
        }
    return deal;
}

}  // namespace game
