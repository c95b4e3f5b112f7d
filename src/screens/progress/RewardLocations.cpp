// The gift of each day and the day's achievements, as places where things can be got.

#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/guild/HouseBook.h"
#include "screens/parts/menu/Ways.h"
#include "screens/progress/UIAchievementInfo.h"
#include "text/Localizer.h"
#include "ui/ViewType.h"

namespace game {
namespace {

using Places = LocationKind::Places;

// ---- the gift of each day ----

void FindGifts(const LocationWish& wish, Places& places) {
    // The place needs no id, as there is one list of daily gifts. A wish for anything but an item
    // never leads here.
    if (wish.type == GameResourceType::Item && wish.IsIn(DailyRewardRows().rewards)) LocationKind::Add(places);
}

LocationContext LookAtGifts(const UILocationInfoSource& place) {
    LocationContext context;
    context.unlockId = UnlockId::DailyReward;
    context.name = Localizer::LT("commonstring.word.Attend");
    context.isUnlocked = context.isActable = UnlockDescTool::IsUnlocked(int32_t(UnlockId::DailyReward));
    const DailyRewardBalanceData& gifts = DailyRewardRows();
    const TeamSchema& team = Team();
    // The start of the plan's latest range as of now. A gift taken before it belongs to an earlier
    // day, so today's is still due.
    const int64_t today = PlanSchemaUtil::GetLastTimeRangeOfPlan(gifts.dailyRewardPlan.get(), Now()).start;
    const bool isTodaysDue = team.dailyRewardTime < today;
    const int32_t count = int32_t(gifts.rewards.size());
    // Counts the steps from the next gift to the first one wished for, going round the end of the
    // list. With 7 gifts, a count of 5 and the wish at index 1, it looks at 5, 6, 0 and 1 and
    // stops at 3. With no match it stops at the size of the list; an empty list ends the loop
    // before the remainder is taken.
    int32_t days = 0;
    while (days < count && !place.wish.IsIn({gifts.rewards[size_t((team.dailyRewardCnt + days) % count)]})) ++days;
    context.canGetNow = context.isUnlocked && isTodaysDue && days == 0;
    // Once today's gift is taken, the count already points at the following day's, so the wait is
    // a day longer: 3 steps become 4 days.
    if (!isTodaysDue) ++days;
    context.desc = !context.isUnlocked ? Localizer::LT("code.uilocationinfo.21")
                   : context.canGetNow ? Localizer::LT("code.uilocationinfo.25")
                                       : Localizer::LTFormat("code.uilocationinfo.26", days);
    return context;
}

void GoToGifts(const UILocationInfoSource&, const LocationCallback& callback) {
    Ways::dailyReward();
    // The gift opens without a change of view, so the callback is answered here.
    if (callback) callback(LocationResult::OkButNoViewChange);
}

const LocationKind gifts({.type = UILocationType::DailyReward,
                          .order = 109,
                          .sprite = "Main_Icon_Camp_Daily",
                          .find = FindGifts,
                          .look = LookAtGifts,
                          .go = GoToGifts});

// ---- achievements: of the day for what the player uses, of his house for what that needs ----

void FindAchievements(const LocationWish& wish, Places& places) {
    if (wish.type == GameResourceType::Item) return;
    const bool isForHouse = wish.type == GameResourceType::GuildSquare || wish.type == GameResourceType::GuildOrnament;
    const AchievementSetData* set =
        AchievementRows().FindAchievementSetData(isForHouse ? AchievementSetType::GuildAchievement : AchievementSetType::DailyAchievement);
    if (!set) return;
    // One whose reward waits, or else one that can still be done: what comes at certain hours leaves the day's list after them.
    const auto isListed = [isForHouse](const AchievementData& data) {
        return isForHouse || UIAchievementListFilter::FilterHide(*UIAchievementInfoSource::OfTeam(data));
    };
    const AchievementData* best = nullptr;
    // One candidate is kept: 2 stands for a waiting reward, 1 for one still open, 0 for one
    // completed. Starting at -1 lets a completed one through if there is nothing better, so the
    // place is still found.
    int most = -1;
    for (const auto& achievement : set->achievementDatas) {
        const int64_t value = AchievementUtil::ValueOf(Team(), *achievement);
        const int worth = AchievementContSchemaUtil::IsWaitComplete(value, *achievement) ? 2
                          : AchievementContSchemaUtil::IsCompleted(value)                ? 0
                                                                                         : 1;
        // Only a higher worth replaces the candidate, so the first of equals stays: 0, 1, 1, 2
        // picks the first, second and fourth in turn. The list filter comes last, and just for
        // open ones, because it builds a source each time.
        if (worth <= most || !wish.IsIn(achievement->rewardGens) || (worth == 1 && !isListed(*achievement))) continue;
        best = achievement.get();
        most = worth;
    }
    // LookAtAchievement and GoToAchievements find the achievement again by this id.
    if (best) LocationKind::Add(places, best->aid);
}

LocationContext LookAtAchievement(const UILocationInfoSource& place) {
    LocationContext context;
    const AchievementData* data = RowOf::Achievement(place.id);
    const AchievementSetData* set = data ? data->GetAchievementSetData() : nullptr;
    // An unknown id, or an achievement without a set, gives a context with nothing filled in.
    if (!set) return context;
    const bool isOfHouse = AchievementSetSchemaUtil::IsGuildAchievementSetType(AchievementSetType(set->type));
    context.unlockId = isOfHouse ? UnlockId::Guild : UnlockId::None;
    context.isUnlocked = !isOfHouse || UnlockDescTool::IsUnlocked(int32_t(UnlockId::Guild));
    const int64_t value = AchievementUtil::ValueOf(Team(), *data);
    context.isActable = !AchievementContSchemaUtil::IsCompleted(value);
    context.canGetNow = AchievementContSchemaUtil::IsWaitComplete(value, *data);
    context.name = Localizer::LT(isOfHouse ? "Location_Achievement_GuildAchievement" : "Location_Achievement_DailyAchievement");
    // Done means the deed, not the reward: one that waits has the same description as one already
    // taken, and `canGetNow` tells them apart.
    const bool isDone = context.canGetNow || !context.isActable;
    context.desc = Localizer::LT(!context.isUnlocked ? "code.uilocationinfo.21"
                                 : isDone            ? "code.uilocationinfo.40"
                                                     : "code.uilocationinfo.41");
    if (!context.isActable) context.whyNot = Localizer::LT("code.uilocationutil.8");
    return context;
}

void GoToAchievements(const UILocationInfoSource& place, const LocationCallback& callback) {
    const AchievementData* data = RowOf::Achievement(place.id);
    // An unknown id goes to the general view as well. There GoToView gets the callback; the
    // house's book doesn't, so that way answers it itself.
    if (!data || !AchievementUtil::IsOfGuild(*data)) return UILocationUtil::GoToView(ViewType::AchievementView, nullptr, callback);
    HouseBook::openAt(place.id);
    if (callback) callback(LocationResult::OkButNoViewChange);
}

const LocationKind achievements({.type = UILocationType::Achievement,
                                 .order = 111,
                                 .sprite = "Main2_Icon_Camp_GuildMission",
                                 .find = FindAchievements,
                                 .look = LookAtAchievement,
                                 .go = GoToAchievements});

}  // namespace
}  // namespace game
