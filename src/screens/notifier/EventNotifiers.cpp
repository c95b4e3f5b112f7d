// What runs for a time: its rewards wait, or nobody has looked at it yet.

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"

namespace game {
namespace {

/// How many of the team's records wait, of those that the badge asks about.
template <class Record, class IsWaiting>
int32_t CountOf(const List<Ptr<Record>>& own, int32_t Record::* type, const List<int32_t>& asked, IsWaiting isWaiting) {
    // An empty list of asked types stands for every type. Otherwise the type is compared first,
    // and isWaiting runs only for records that match. With asked {7} and records of types 7, 7 and
    // 9, the result is at most 2. Entries are dereferenced unchecked, so the list must not hold
    // null pointers.
    return int32_t(std::ranges::count_if(
        own, [&](const Ptr<Record>& record) { return (asked.empty() || asked.Contains((*record).*type)) && isWaiting(*record); }));
}

const Notifies<SpecialDailyRewardContext> attendance(NotifierType::SpecialDailyReward, [](const SpecialDailyRewardContext& context) {
    // Each record is judged against the clock at the time of asking, and nothing is remembered
    // between calls, so the number can change without any change to the records.
    return CountOf(Team().spDailyRewards, &SpecialDailyRewardSchema::type, context.spDailyRewardTypes,
                   [](const auto& own) { return SpecialDailyRewardUtil::CanGetTodayReward(&own, Now()); });
});

const Notifies<SpecialGrowRewardContext> growth(NotifierType::SpecialGrowReward, [](const SpecialGrowRewardContext& context) {
    // Growth rewards have their rows in the same balance data as the daily ones. The pointer is
    // fetched once and captured, and if it is null every record counts as not waiting.
    const SpecialDailyRewardBalanceData* rules = BalanceManager::GetSpecialDailyRewardBalanceData();
    return CountOf(Team().spGrowRewards, &SpecialGrowRewardSchema::type, context.spGrowRewardTypes, [rules](const auto& own) {
        // A record whose type has no row any more is passed over. The time limit runs from the
        // record's own startTime, so two records of the same type can expire at different moments.
        const SpecialGrowRewardData* data = rules ? rules->FindSpecialGrowRewardData(own.type) : nullptr;
        return data && !data->IsExpired(own.startTime, Now()) && SpecialGrowRewardUtil::HasRewardsToReceive(Team(), own);
    });
});

// Shared by both kinds of lists below. An outdated set is refused before its achievements are
// looked at, so completed ones in it no longer light anything.
bool IsSetWaiting(const AchievementSetData& set) {
    return !set.IsOutOfDate(Team().achievementSets, Now()) && AchievementBalanceData::HasAnyWaitCompleteInSet(set, Team());
}
const Notifies<SpecialAchievementRewardContext> lists(
    NotifierType::SpecialAchievementReward, [](const SpecialAchievementRewardContext& context) {
        // Unlike the badges above, this one walks the rows of the balance data and not records of
        // the team, so a set can count although the team holds no record for it in a list of its
        // own.
        const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
        return rules ? CountOf(rules->achievementSetDatas, &AchievementSetData::type, context.setTypes,
                               [](const auto& set) {
            // The row keeps its event type as a plain number, hence the cast. Sets with another
            // event type than Range are left out even if the badge asks for them by type.
            return AchievementSetEventType(set.eventType) == AchievementSetEventType::Range && IsSetWaiting(set);
        })
                     : 0;
    });

const Notifies<DailyAchievementEventContext> dailyLists(
    NotifierType::DailyAchievementEvent, [](const DailyAchievementEventContext& context) {
        const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
        // Here the team's own records are walked again, and setType leads from the record to its
        // row.
        return CountOf(Team().dailyAchievementEvents, &DailyAchievementEventSchema::setType, context.setTypes, [rules](const auto& own) {
            const AchievementSetData* set = rules ? rules->FindAchievementSetData(AchievementSetType(own.setType)) : nullptr;
            // This date test isn't made superfluous by the one in IsSetWaiting: a false from there
            // only moves on to the steps below, which would then still count for an outdated set.
            if (!set || set->IsOutOfDate(Team().achievementSets, Now())) return false;
            // Either a completed achievement or a reached step that wasn't collected is enough.
            // With completedCnt 5, steps at 3, 5 and 7 and gainedRewards {3}, step 5 waits. Once 5
            // is collected too, nothing does, since 7 isn't reached.
            return IsSetWaiting(*set) || std::ranges::any_of(set->dailyEventRewardDatas, [&own](const auto& step) {
                return own.completedCnt >= step->completedCount && !own.gainedRewards.Contains(step->completedCount);
            });
        });
    });

const Notifies<JumpingEventContext> jumps(NotifierType::JumpingEvent, [](const JumpingEventContext& context) {
    const JumpingEventBalanceData* rules = BalanceManager::GetJumpingEventBalanceData();
    return CountOf(Team().jumpingEvents, &JumpingEventSchema::type, context.jumpingEventTypes, [rules](const auto& own) {
        // Works as for the growth rewards: no row, or a time limit that has run out since
        // startTime, rules the record out before its rewards are examined.
        const JumpingEventData* data = rules ? rules->FindJumpingEventData(own.type) : nullptr;
        return data && !data->IsExpired(own.startTime, Now()) && JumpingEventUtil::HasRewardsToReceive(Team(), own);
    });
});

const Notifies<SeasonPassContext> passes(NotifierType::SeasonPass, [](const SeasonPassContext& context) {
    // A pass counts once, however many of its rewards can be taken.
    return CountOf(Team().seasonPasses, &SeasonPassSchema::type, context.seasonPassTypes, [](const auto& own) {
        const SeasonPassData* data = SeasonPassRows().FindSeasonPassData(own.type);
        // The null test sits in the loop condition, so a pass without a row falls straight through
        // to false. Rewards are addressed by their position in rewardDatas, and the search stops
        // at the first that can be taken.
        for (int32_t i = 0; data && i < int32_t(data->rewardDatas.size()); ++i)
            if (SeasonPassUtil::CanGetReward(own, i, Now())) return true;
        return false;
    });
});

const Notifies<NullContext> purchases(NotifierType::CashShopAccumEventReward, [](const NullContext&) {
    const auto& own = Team().cashShopAccumEvent;
    // There is at most one such event, so the answer is 0 or 1. The pointer is tested first
    // because a team may have none.
    return own && CashShopAccumEventSchemaUtil::HasRewardsToGet(*own, Now()) ? 1 : 0;
});

/// Kew has brought something for these days, and the player hasn't seen it since the last morning.
const Notifies<NullContext> cheers(NotifierType::RozoSupportEvent, [](const NullContext&) {
    const RozoSupportBalanceData* rules = BalanceManager::GetRozoSupportBalanceData();
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    const auto isOn = [](const auto& support) {
        // Returning isEvent covers two cases at once: false for a support that isn't an event,
        // true for an event without a plan, which is on at all times.
        if (!support->isEvent || !support->applicableTimePlan) return support->isEvent;
        const auto range = PlanSchemaUtil::GetLastTimeRangeOfPlan(support->applicableTimePlan.get(), Now());
        return range.start <= Now() && Now() < range.end;
    };
    // Without a save nobody can tell whether it was seen, so the badge stays dark. It also does
    // when no support is on.
    if (!rules || !save || std::ranges::none_of(rules->supportDatas, isOn)) return 0;
    const auto today = PlanSchemaUtil::GetLastTimeRangeOfPlan(rules->useCntResetPlan.get(), Now());
    const int64_t seen = save->LatestRozoSupportEventTimestamp();
    // The day is the latest range of useCntResetPlan, with its end left out. For a range from 100
    // to 200, a visit at 90 or at 200 lights the badge, while one at 100 or 150 keeps it dark.
    return seen < today.start || seen >= today.end ? 1 : 0;
});

// ---- the page on which all of them have a tab ----

enum class EventTab : int32_t {
    // These numbers arrive from outside as the upper part of a tab's id and are cast to this enum,
    // so existing values must not shift when a tab is added.
    SpecialDailyReward,
    SpecialGrowReward,
    SpecialAchievementReward,
    // Number 3 is skipped, and so is 11 further down. An id with one of these falls through the
    // switches below to their neutral result.
    MiniGameEvent = 4,
    EventMission,
    EventGotcha,
    EventShop,
    Costume,
    Package,
    Hyperlink,
    SeasonPass = 12,
    JumpingEvent,
    DailyAchievementEvent
};

template <class Context>
int32_t Ask(NotifierType type, List<int32_t> Context::* about, int32_t which) {
    // The list gets exactly one entry. Were it left empty, the checks would take that as a
    // question about everything and the tab would light for its neighbours.
    Context context;
    context.*about = {which};
    // The context lives in this stack frame, so its address is good only for the length of the
    // call.
    return NotifierManager::Check({type}, &context);
}

// What the second number means depends on the tab: mostly the type of the row that the tab shows,
// which is handed on to the notifier of that kind.
int32_t CountOfTab(EventTab tab, int32_t which) {
    switch (tab) {
        case EventTab::SpecialDailyReward:
            return Ask(NotifierType::SpecialDailyReward, &SpecialDailyRewardContext::spDailyRewardTypes, which);
        case EventTab::SpecialGrowReward:
            return Ask(NotifierType::SpecialGrowReward, &SpecialGrowRewardContext::spGrowRewardTypes, which);
        case EventTab::SpecialAchievementReward:
            return Ask(NotifierType::SpecialAchievementReward, &SpecialAchievementRewardContext::setTypes, which);
        case EventTab::MiniGameEvent:
            return Ask(NotifierType::MiniGame, &MiniGameContext::miniGameTypes, which);
        case EventTab::EventMission:
            return Ask(NotifierType::Mission, &MissionContext::missionTypes, which);
        case EventTab::EventGotcha: {
            // The notifier is asked about the item that pays for the draw, not about the gotcha.
            // That item is taken from the first cost, and a missing row, an empty cost list or a
            // cost without an item gives 0.
            const GotchaData* gotcha = RowOf::Gotcha(which);
            const Ptr<ItemSchema> slip = gotcha && !gotcha->costs.empty() ? gotcha->costs[0]->item : nullptr;
            return slip ? Ask(NotifierType::EventGotcha, &EventGotchaContext::costItemTypes, slip->type) : 0;
        }
        case EventTab::EventShop: {
            // The tab's second number plays no part here, because the money depends on the time
            // alone. The value -1 means that there is none.
            const int32_t money = ShopSchemaUtil::GetEventShopMoney(Now());
            if (money == -1) return 0;
            ItemContext context;
            // The item is made up for the question and carries nothing but the type that is looked
            // for. It isn't one of the team's items.
            context.item = std::make_shared<ItemSchema>();
            context.item->type = money;
            return NotifierManager::Check({NotifierType::ItemLocation}, &context);
        }
        case EventTab::SeasonPass:
            return Ask(NotifierType::SeasonPass, &SeasonPassContext::seasonPassTypes, which);
        case EventTab::JumpingEvent:
            return Ask(NotifierType::JumpingEvent, &JumpingEventContext::jumpingEventTypes, which);
        case EventTab::DailyAchievementEvent:
            return Ask(NotifierType::DailyAchievementEvent, &DailyAchievementEventContext::setTypes, which);
        case EventTab::Costume:
        case EventTab::Package:
        case EventTab::Hyperlink:
            break;  // nothing is to be had there
    }
    // Reached from the tabs without rewards and also for numbers that the enum doesn't name.
    return 0;
}

/// Festivals come again each year, and their lists, cards and clothes with them, as seasons do: since when they hang there this time. 0:
/// they hang there once.
int64_t BeginningOf(EventTab tab, int32_t which) {
    switch (tab) {
        case EventTab::SpecialAchievementReward:
            return Team().FindAchievementSetStartTime(which);  // goes on after its festival: by then the row has next year's days
        case EventTab::SeasonPass: {
            const SeasonPassData* season = SeasonPassRows().FindSeasonPassData(which);
            return season && season->plan ? season->plan->startDate : 0;
        }
        // Counts from the start of the list's resetPlan. A missing row or plan gives 0, as in the
        // other cases.
        case EventTab::DailyAchievementEvent: {
            const AchievementSetData* list = AchievementRows().FindAchievementSetData(AchievementSetType(which));
            return list && list->resetPlan ? list->resetPlan->startDate : 0;
        }
        case EventTab::EventGotcha: {
            const GotchaData* gotcha = RowOf::Gotcha(which);
            return gotcha ? gotcha->startPickableTime : 0;
        }
        // All three kinds share one table of promos and are found there by id.
        case EventTab::Costume:
        case EventTab::Package:
        case EventTab::Hyperlink: {
            const PromoData* promo = PromoRows().FindPromoDataById(which);
            return promo && promo->plan ? promo->plan->startDate : 0;
        }
        default:
            return 0;
    }
}
bool IsUnread(const TeamSaveData& save, int32_t type, int32_t which) {
    // Zero means never opened. With an opening at 500 and a beginning of 400 the tab is read; when
    // it returns with a beginning of 900, it is unread again. A beginning of 0 can't exceed any
    // stored time, so one opening settles it for good.
    const int64_t opened = save.GetUnifiedEventCheckTime(type, which);
    return opened == 0 || opened < BeginningOf(EventTab(type), which);
}

/// A tab that wasn't opened yet lights it by itself.
const Notifies<UnifiedEventContext> events(NotifierType::UnifiedEvent, [](const UnifiedEventContext& context) {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // The badge's own list comes first, then the one from the hook in Ways if that is set. With
    // neither there are no tabs, and the result is 0.
    const List<int64_t> tabs = !context.unifiedEvents.empty() ? context.unifiedEvents
                               : Ways::unifiedEventTabs       ? Ways::unifiedEventTabs()
                                                              : List<int64_t>(Empty);
    for (const int64_t tab : tabs) {
        // One 64-bit number carries both parts: the upper is the EventTab, the lower the row.
        // Parts 4 and 9 ask for mini game 9.
        const int32_t type = Global::GetHighInt(tab), which = Global::GetLowInt(tab);
        // Without a save this test is skipped, not failed, so the tab can still light through its
        // rewards.
        if (save && IsUnread(*save, type, which)) return 1;
        // The first tab with something to collect decides, and later ones aren't asked. Tabs with
        // 0, 3 and 2 waiting give 3, not 5, so the order of the list affects the number.
        if (const int32_t count = CountOfTab(EventTab(type), which)) return count;
    }
    return 0;
});

}  // namespace
}  // namespace game
