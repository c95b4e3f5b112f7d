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
    return actorId == Global::NullObjectId || (team.FindActor(actorId) && !team.raid->FindOfficeSlotByActorId(actorId.View()));
}

bool RaidOfficeDeals::CloseBook(RaidSchema& raid, int64_t now) {
    const auto dayOf = [](int64_t time) { return PlanSchemaUtil::GetPeriodStart(ArenaRows().raidOfficeResetPlan, time); };
    if (raid.lastOfficeResetTime >= dayOf(now)) return false;
    if (raid.lastOfficeResetTime > 0)  // they have earned something each night, whether or not somebody has fetched it
        raid.lastOfficeSlotNum += CountLent(raid) * int32_t((dayOf(now) - dayOf(raid.lastOfficeResetTime)) / PlanSchemaUtil::OneDay);
    raid.lastOfficeResetTime = now;
    return true;
}
int32_t RaidOfficeDeals::Pay(const RaidSchema& raid, int64_t now) {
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
            hero->hiredCnt = lent->hiredCnt;
            deal.counts.push_back(AchievementProgressUpdater::CreateActorHiredCount(hero->race, hero->hiredCnt));
        }
    return deal;
}

}  // namespace game
