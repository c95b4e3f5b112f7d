/*
 * Ties each type of notifier to a function that counts what waits for the player. The functions
 * take the session's team, the balance data and the server's time, change none of them, and work
 * the count out anew at each call. What is still locked, or lacks the rules or records it needs,
 * counts as 0. Some notifiers also hand over the plans by which their subject is reset. The
 * context that a caller passes narrows the count to certain letters, rooms, shops or guests.
 */
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/DailyRewardUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/social/MailSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/EventRecords.h"
#include "data/FeatureRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/guide/NotifierContexts.h"
#include "screens/social/GameNoticeUtil.h"

// Rewards that wait, letters that are unread, and what is on today.

namespace game {
namespace {

// The numbers are handed to UnlockDescTool::IsUnlocked as they are, so they must be the ids that
// it knows.
enum Unlock {
    Achievements = 30200,
    RoundStage = 30300,
    GreatStage = 30301,
    Raids = 30500,
    House = 30900,
    Draws = 31200,
    DailyRewards = 32300,
    Inn = 32400,
    WorldBosses = 33300,
    ShutDoors = 33400,
};

const TeamSchema& Team() { return Session::Instance().Team(); }
bool Open(Unlock id) { return UnlockDescTool::IsUnlocked(id); }
// Tells whether the balance data have the feature switched on, which is a separate question from
// what this player has unlocked; the world boss needs both. Without balance data it is closed.
bool IsFeatureOpen(FeatureType feature) {
    const FeatureBalanceData* features = BalanceManager::GetFeatureBalanceData();
    return features && features->IsOpend(feature);
}
// When the latest period of the plan began, seen from now. A time stored before it belongs to an
// earlier period.
int64_t PeriodStart(const Ptr<PlanSchema>& plan, int64_t now) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now).start; }

// ---- achievements ----

const AchievementSetData* Set(AchievementSetType type) {
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    return rules ? rules->FindAchievementSetData(type) : nullptr;
}

/// Those of a set that are done and whose reward was not yet taken. Numbers stand in pairs: which one, and how far.
int32_t Ready(const AchievementSetData& set, const List<int32_t>& pairs) {
    int32_t count = 0;
    // Steps from pair to pair; a single number left at the end is ignored. The first number of a
    // pair holds both the type of the set and the achievement's id, which is why it is taken apart
    // twice.
    for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
        if (AchievementContSchemaUtil::GetSetTypeFromHighInt(pairs[i]) != set.type) continue;
        // Only progress equal to the target counts, neither less nor any other value. With targets
        // of 5 and 5, progress of 5 and 3 gives 1.
        for (const auto& data : set.achievementDatas)
            if (data && data->aid == AchievementContSchemaUtil::GetAidFromHighInt(pairs[i]))
                count += pairs[i + 1] == data->GetTargetProgress();
    }
    return count;
}

template <AchievementSetType type>
int32_t ReadyOfTeam(const NullContext&) {
    // While achievements are locked the set stays null, and the count is 0 without a look at the
    // team.
    const AchievementSetData* set = Open(Achievements) ? Set(type) : nullptr;
    int32_t count = 0;
    if (set)
        for (const auto& container : Team().achievementConts)
            if (container) count += Ready(*set, container->achieves);
    return count;
}
// An empty list if the set is unknown or has no plan, so that no null plan is handed on.
template <AchievementSetType type>
List<Ptr<PlanSchema>> ResetPlan() {
    const AchievementSetData* set = Set(type);
    return set && set->resetPlan ? List<Ptr<PlanSchema>>{set->resetPlan} : List<Ptr<PlanSchema>>();
}

using Kind = AchievementSetType;
// Daily and weekly sets start again by a plan, so they pass it along; the sets below are
// registered without one.
const Notifies<NullContext> daily(NotifierType::AchievementDaily, ReadyOfTeam<Kind::DailyAchievement>, ResetPlan<Kind::DailyAchievement>);
const Notifies<NullContext> weekly(NotifierType::AchievementWeekly, ReadyOfTeam<Kind::WeeklyAchievement>,
                                   ResetPlan<Kind::WeeklyAchievement>);
const Notifies<NullContext> road(NotifierType::AchievementAdventure, ReadyOfTeam<Kind::AdventureAchievement>);
const Notifies<NullContext> heroes(NotifierType::AchievementActor, ReadyOfTeam<Kind::ActorAchievement>);
const Notifies<NullContext> growing(NotifierType::AchievementGrowing, ReadyOfTeam<Kind::GrowingAchievement>);
const Notifies<NullContext> members(NotifierType::AchievementGuildMember, [](const NullContext& context) {
    // Needs two unlocks: the house here, and achievements within ReadyOfTeam.
    return Open(House) ? ReadyOfTeam<Kind::GuildMemberAchievement>(context) : 0;
});
const Notifies<NullContext> house(NotifierType::AchievementGuild, [](const NullContext&) {
    const AchievementSetData* set = Open(House) ? Set(Kind::GuildAchievement) : nullptr;
    // These numbers belong to the guild and not to the team's own containers, so ReadyOfTeam can't
    // be used. Without a guild there is nothing to take.
    return set && Team().guild ? Ready(*set, Team().guild->achievements) : 0;
});

// ---- rewards, letters, notices ----

const Notifies<NullContext> dailyReward(NotifierType::DailyReward, [](const NullContext&) {
    return Open(DailyRewards) && DailyRewardUtil::CanGetTodayReward(Team(), TimeUtil::GetCurrentServerTick()) ? 1 : 0;
});

// If keys are given, they alone are counted and the letters are not looked at; without keys all
// letters count. Of three keys with one already seen, 2 remain.
int32_t Unread(const List<Ptr<MailSchema>>& mails, const List<String>& keys) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    int32_t count = 0;
    // Without save data nobody knows what was read, and nothing is reported instead of everything.
    if (!seen) return 0;
    for (const String& key : keys) count += !seen->FindMailKey(key);
    if (keys.empty())
        for (const auto& mail : mails) count += mail && !seen->FindMailKey(MailSchemaUtil::GetMailKey(*mail));
    return count;
}
const Notifies<MailContext> letters(NotifierType::MailOpened,
                                    [](const MailContext& context) { return Unread(Team().mails, context.mailKeys); });
const Notifies<MailContext> houseLetters(NotifierType::GuildMailOpened,
                                         [](const MailContext& context) { return Unread(Team().guildMails, context.mailKeys); });

// A null list of ids asks for all notices that are active now. A list that is there, even an empty
// one, asks for just those ids, whether active or not. Of either, only the new ones count.
const Notifies<GameNoticeContext> notices(NotifierType::GameNoticeOpened, [](const GameNoticeContext& context) {
    const int64_t now = TimeUtil::GetCurrentServerTick();
    int32_t count = 0;
    for (const auto& notice : Team().gameNotices)
        if (notice && (context.gameNoticeIds.IsNull() ? notice->IsActive(now) : context.gameNoticeIds.Contains(notice->_id)))
            count += GameNoticeUtil::IsNew(*notice);
    return count;
});

const Notifies<GuildChatContext> houseChat(NotifierType::GuildChat, [](const GuildChatContext&) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    // The messages are kept by guild, so the id must not be empty.
    return seen && !Team().guildId.empty() ? seen->GetNewGuildChatMessage(Team().guildId) : 0;
});
const Notifies<ChatRoomContext> chat(NotifierType::ChatRoom, [](const ChatRoomContext& context) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    return seen ? seen->GetNewChatMessage(context.roomId) : 0;
});
const Notifies<FriendContext> invitations(NotifierType::FriendIvite, [](const FriendContext&) { return int32_t(Team().inviters.size()); });

// ---- stages ----

/// Who never played is asked in; who did has a reward to take, or a new period to begin.
int32_t IsStageWaiting(const List<int32_t>& asked) {
    const StageBalanceData* rules = BalanceManager::GetStageBalanceData();
    const int64_t now = TimeUtil::GetCurrentServerTick();
    int32_t count = 0;
    // Each kind of stage has its own unlock, and adds at most 1, so the answer lies between 0 and
    // 2.
    for (const auto& [type, unlock] : {std::pair{FlagPvpType::Normal, RoundStage}, std::pair{FlagPvpType::Grand, GreatStage}}) {
        const FlagPvpData* data = rules ? rules->FindFlagPvpData(int32_t(type)) : nullptr;
        // An empty list asks for both kinds.
        if (!data || !Open(unlock) || !(asked.empty() || asked.Contains(int32_t(type)))) continue;
        const Ptr<FlagPvpEntrySchema> entry = Team().FindFlagPvpEntry(int32_t(type));
        // The missing entry is tested first, since the other two conditions read it. An entry last
        // reset at 90 counts when the period began at 100, even with no reward rank; one reset at
        // 110 counts only if its rank is above 0.
        count += !entry || entry->rewardResetTime < PeriodStart(data->resetRewardPlan, now) || entry->rewardRank > 0;
    }
    return count;
}
const Notifies<FlagPvpContext> stages(
    NotifierType::FlagPvp, [](const FlagPvpContext& context) { return IsStageWaiting(context.flagPvpTypes); },
    [] {
        const StageBalanceData* rules = BalanceManager::GetStageBalanceData();
        List<Ptr<PlanSchema>> plans;
        // Hands over the plans of both kinds, whether or not they are unlocked; a kind without
        // data is left out.
        for (const FlagPvpType type : {FlagPvpType::Normal, FlagPvpType::Grand})
            if (const FlagPvpData* data = rules ? rules->FindFlagPvpData(int32_t(type)) : nullptr) plans.push_back(data->resetRewardPlan);
        return plans;
    });

const Notifies<NullContext> raidOffice(NotifierType::RaidOfficeReward, [](const NullContext&) {
    // Without a raid record there is no reward; the record itself decides by the server's time.
    return Open(Raids) && Team().raid && Team().raid->CanGetOfficeReward(TimeUtil::GetCurrentServerTick()) ? 1 : 0;
});

const Notifies<NullContext> worldBoss(NotifierType::WorldBoss, [](const NullContext&) {
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const ArenaBalanceData* rules = BalanceManager::GetArenaBalanceData();
    const WorldBossData* boss =
        rules && IsFeatureOpen(FeatureType::WorldBoss) && Open(WorldBosses) ? rules->GetLastWorldBossData(now) : nullptr;
    // Null if the feature is off, the player hasn't unlocked it, or no boss is found for this
    // time.
    if (!boss) return 0;
    const Ptr<WorldBossEntrySchema> entry = Team().FindWorldBossEntry(boss->season);
    // Who has no entry for this season still has all tries: with a maximum of 3 and no entry the
    // answer is 1, with an entry that has 0 left it is 0. The number of tries itself isn't
    // reported.
    return (entry ? entry->GetRemainedSuccessCount(now) : boss->maxSuccessCnt) > 0 ? 1 : 0;
});

// ---- market and inn ----

const Notifies<ShopContext> discounts(NotifierType::ShopDiscount, [](const ShopContext& context) {
    const ItemBalanceData* rules = BalanceManager::GetItemBalanceData();
    const int64_t now = TimeUtil::GetCurrentServerTick();
    int32_t count = 0;
    // Here an empty list asks for no shop at all and gives 0, unlike the lists for stages and inn
    // guests, where empty means all.
    for (const int32_t type : context.shopTypes)
        if (const ShopData* shop = rules ? rules->FindShopData(type) : nullptr)
            for (const auto& group : shop->groups)
                if (group && group->discountRate > 0 && group->discountStartTime <= now && now < group->discountEndTime) {
                    ++count;
                    // One running discount is enough, so a shop with three of them still counts
                    // once. A discount holds from its start time up to, but not including, its
                    // end.
                    break;
                }
    return count;
});

const Notifies<InnFreeInteractionContext> atTheTable(NotifierType::InnFreeInteraction, [](const InnFreeInteractionContext& context) {
    const InnBalanceData* rules = BalanceManager::GetInnBalanceData();
    const int64_t now = TimeUtil::GetCurrentServerTick();
    int32_t count = 0;
    if (!rules || !Open(Inn) || !Team().inn) return 0;
    for (const auto& guest : rules->relationDatas) {
        // A guest with whom the inn has no relation yet is passed over.
        const Ptr<InnRelationSchema> known = guest ? Team().inn->FindRelation(guest->race) : nullptr;
        if (!known || !(context.raceTypes.empty() || context.raceTypes.Contains(guest->race))) continue;
        // Adds up single interactions, not guests: two guests with two free ones each give 4. One
        // counts if it costs nothing, is of a type asked for, isn't in its waiting time and hasn't
        // reached its maximum count.
        for (const auto& what : guest->interactionDatas)
            count += what && what->costs.empty() && (context.interTypes.empty() || context.interTypes.Contains(what->type)) &&
                     !known->IsInteractionInWaitTime(what->type, now) && !known->IsInteractionCntMax(what->type, now);
    }
    return count;
});

}  // namespace
}  // namespace game
