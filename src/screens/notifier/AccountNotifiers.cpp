/*
 * Counts what waits for the player, one constant for each NotifierType. Each constant joins the
 * type to a function that reads the team, its cache or its save data and returns a number, where 0
 * means that nothing waits. A context narrows the question to certain mails, friends, rooms or
 * guests, and for many of them an empty list asks about all. Some constants also hand over the
 * plans by which their count starts anew. Missing rules or save data and locked features mostly
 * end in 0, so the functions can be asked early.
 */
#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/inn/InnDeals.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/DailyRewardUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/progress/UnlockManager.h"
#include "account/social/MailSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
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
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/economy/ShopUtil.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/progress/UIAchievementInfo.h"
#include "screens/social/GameNoticeUtil.h"
#include "screens/social/UnreadChat.h"

// Rewards that wait, letters that are unread, and what is on today.

namespace game {
namespace {

bool Open(UnlockId id) { return UnlockDescTool::IsUnlocked(id); }
// Start of the plan's latest period. A stored time before it belongs to an earlier period, which
// is how the functions below see that something is due again.
int64_t PeriodStart(const Ptr<PlanSchema>& plan, int64_t now) { return PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now).start; }

// ---- achievements ----

const AchievementSetData* Set(AchievementSetType type) {
    // Null when the balance data or the set is missing; the callers take that as nothing to count.
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    return rules ? rules->FindAchievementSetData(type) : nullptr;
}

/// Those of a set that are done and whose reward can be taken now. Of a group one step shows when the one before is taken, but for a
/// house's book, where all of them wait. Numbers stand in pairs: which one, and how far.
int32_t Ready(const AchievementSetData& set, const List<int32_t>& pairs) {
    const bool isInBook =
        set.type == int32_t(AchievementSetType::GuildAchievement) || set.type == int32_t(AchievementSetType::GuildMemberAchievement);
    int32_t count = 0;
    // Steps by pairs: {a, 3, b, 5} is a with progress 3 and b with progress 5. A last number
    // without a partner is left out.
    for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
        // The set is written into the number itself, so a list that mixes several sets can be
        // passed whole.
        if (AchievementContSchemaUtil::GetSetTypeFromHighInt(pairs[i]) != set.type) continue;
        UIAchievementInfoSource deed;
        deed.achievement = AchievementContSchemaUtil::MakeAchievementValue(pairs[i], pairs[i + 1]);
        const AchievementData* data = deed.CachedAchievementData();
        // The progress must equal the target: for a target of 10, a 9 doesn't count and neither
        // does an 11. The filter is asked only outside the house's books.
        count += data && pairs[i + 1] == data->GetTargetProgress() && (isInBook || UIAchievementListFilter::FilterHide(deed));
    }
    return count;
}

// One function for each set, without captures, so that it can be handed to a notifier by name. A
// team keeps its deeds in several containers, and the set's deeds are summed over all of them.
template <AchievementSetType type>
int32_t ReadyOfTeam(const NullContext&) {
    const AchievementSetData* set = Open(UnlockId::Achievement) ? Set(type) : nullptr;
    int32_t count = 0;
    if (set)
        for (const auto& container : Team().achievementConts)
            if (container) count += Ready(*set, container->achieves);
    return count;
}
// The plan by which the set begins anew, or an empty list if the set or its plan is missing.
template <AchievementSetType type>
List<Ptr<PlanSchema>> ResetPlan() {
    const AchievementSetData* set = Set(type);
    return set && set->resetPlan ? List<Ptr<PlanSchema>>{set->resetPlan} : List<Ptr<PlanSchema>>();
}

using Kind = AchievementSetType;
// Daily and weekly deeds hand over their reset plan as well; the three sets after them have none
// to give here.
const Notifies<NullContext> daily(NotifierType::AchievementDaily, ReadyOfTeam<Kind::DailyAchievement>, ResetPlan<Kind::DailyAchievement>);
const Notifies<NullContext> weekly(NotifierType::AchievementWeekly, ReadyOfTeam<Kind::WeeklyAchievement>,
                                   ResetPlan<Kind::WeeklyAchievement>);
const Notifies<NullContext> road(NotifierType::AchievementAdventure, ReadyOfTeam<Kind::AdventureAchievement>);
const Notifies<NullContext> heroes(NotifierType::AchievementActor, ReadyOfTeam<Kind::ActorAchievement>);
const Notifies<NullContext> growing(NotifierType::AchievementGrowing, ReadyOfTeam<Kind::GrowingAchievement>);
/// Deeds of a house's members are counted for everybody, but there is nowhere else to take their rewards.
bool HasHouse() { return Open(UnlockId::Guild) && GuildApi::IsFormalGuildSchema(Team().guild.get()); }
// Needs both a house and the unlocked achievements, as ReadyOfTeam asks for the latter itself.
const Notifies<NullContext> members(NotifierType::AchievementGuildMember, [](const NullContext& context) {
    return HasHouse() ? ReadyOfTeam<Kind::GuildMemberAchievement>(context) : 0;
});
// Reads the house's own list and not the team's containers, and so doesn't ask for
// UnlockId::Achievement. The set is null without a house, which keeps the guild from being read
// then.
const Notifies<NullContext> house(NotifierType::AchievementGuild, [](const NullContext&) {
    const AchievementSetData* set = HasHouse() ? Set(Kind::GuildAchievement) : nullptr;
    return set ? Ready(*set, Team().guild->achievements) : 0;
});
/// What the house's week has reached already, though the player's own count hasn't followed.
const Notifies<NullContext> week(NotifierType::AchievementGuildMemberWeeklyAchievementScore, [](const NullContext& context) {
    // Rewards that the player's own count shows as ready go first. Only when there are none is the
    // house's score looked at, so the two counts are never added together.
    const int32_t ready = HasHouse() ? ReadyOfTeam<Kind::GuildMemberWeeklyAchievement>(context) : 0;
    const AchievementSetData* set = HasHouse() && ready == 0 ? Set(Kind::GuildMemberWeeklyAchievement) : nullptr;
    const TeamCache* cache = Session::Instance().TeamCache();
    const int32_t score = cache ? cache->GuildMemberWeeklyAchievementScore : 0;
    if (!set || score <= 0) return ready;
    return int32_t(std::ranges::count_if(set->achievementDatas, [score](const auto& data) {
        // With a house score of 120 and an own progress of 40, a target of 100 counts and a target
        // of 200 doesn't. A progress of -1 is left out, and so is one that has reached its target
        // already.
        const int32_t progress = AchievementContSchemaUtil::GetProgress(Team().FindAchievementValueById(data->aid));
        return AchievementType(data->type) == AchievementType::GuildMemberWeeklyAchievementScoreAmount && progress != -1 &&
               progress < data->GetTargetProgress() && score >= data->GetTargetProgress();
    }));
});

/// Of one hero: his own challenges, and those that count them.
const Notifies<ActorContext> challenges(NotifierType::AchievementActorChallenge, [](const ActorContext& context) {
    const AchievementSetData* set = Open(UnlockId::Achievement) ? Set(Kind::ActorChallengeAchievement) : nullptr;
    if (!set) return 0;
    // Without a hero the question is about the whole team, and the usual count by containers
    // answers it.
    if (!context.actor) return ReadyOfTeam<Kind::ActorChallengeAchievement>({});
    // A deed is the hero's in two ways: its condition names his race, or the map lists it under
    // his race. The second test goes by the record's address, so the set and the map must share
    // the same records.
    const auto& all = AchievementRows().GetCachedActorChallengeAchievementDataMap();
    const auto* own = all.Find(context.actor->race);
    const auto isHis = [&](const AchievementData& data) {
        return (data.cond && data.cond->raceType == context.actor->race) || (own && own->completeAchievementData.Contains(&data));
    };
    return int32_t(std::ranges::count_if(set->achievementDatas, [&](const auto& data) {
        return isHis(*data) && AchievementContSchemaUtil::IsWaitComplete(Team().FindAchievementValueById(data->aid), *data);
    }));
});

// ---- rewards, letters, notices ----

const Notifies<NullContext> dailyReward(NotifierType::DailyReward, [](const NullContext&) {
    return Open(UnlockId::DailyReward) && DailyRewardUtil::CanGetTodayReward(Team(), Now()) ? 1 : 0;
});

// Given keys are counted by themselves, without a look at the mails: of two keys with one seen, 1
// is left. Without keys the whole list of mails is gone through.
int32_t Unread(const List<Ptr<MailSchema>>& mails, const List<String>& keys) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    int32_t count = 0;
    // Without save data nobody knows what was read, and the answer is 0 rather than every mail.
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

// A null list of ids asks for all notices active now. Given ids are looked up whether active or
// not, and a list that is empty but not null matches nothing. Either way only new notices are
// counted.
const Notifies<GameNoticeContext> notices(NotifierType::GameNoticeOpened, [](const GameNoticeContext& context) {
    const int64_t now = Now();
    int32_t count = 0;
    for (const auto& notice : Team().gameNotices)
        if (notice && (context.gameNoticeIds.IsNull() ? notice->IsActive(now) : context.gameNoticeIds.Contains(notice->_id)))
            count += GameNoticeUtil::IsNew(*notice);
    return count;
});

/// Who waits at the house's door, for whoever may open it.
const Notifies<NullContext> atTheDoor(NotifierType::GuildApplicant, [](const NullContext&) {
    const GuildSchema* house = Team().guild.get();
    // The house is tested first, so the privilege is asked for only where there is one.
    const bool mayOpen =
        house && GuildApi::HasCommandPermission("AcceptGuildJoin", GuildApi::GetMemberPrivilegeClass(house, Team()._id.View()),
                                                GuildMemberPrivilegeClass::Unguileded);
    return mayOpen ? GuildApi::GetCurApplicantNum(house) : 0;
});

// Says only whether there is something new, 1 or 0, and not how many messages.
const Notifies<GuildChatContext> houseChat(NotifierType::GuildChat, [](const GuildChatContext&) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    return seen && Team().guild && seen->GetNewGuildChatMessage(Team().guildId) > 0 ? 1 : 0;
});
// One named room gives 1 or 0. Without a name the rooms with news are counted, not their messages:
// with three rooms, two of them holding five new messages each, the result is 2.
const Notifies<ChatRoomContext> chat(NotifierType::ChatRoom, [](const ChatRoomContext& context) {
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (!seen) return 0;
    if (!context.roomId.empty()) return seen->GetNewChatMessage(context.roomId) > 0 ? 1 : 0;
    // The function that lists the rooms may not be set, and calling it then would fail; no rooms
    // are assumed instead.
    const List<String> rooms = UnreadChat::privateRooms ? UnreadChat::privateRooms() : List<String>(Empty);
    return int32_t(std::ranges::count_if(rooms, [seen](const String& room) { return seen->GetNewChatMessage(room) > 0; }));
});

// ---- friends ----

/// Somebody asks, and there is room.
const Notifies<FriendContext> invitations(NotifierType::FriendIvite, [](const FriendContext&) {
    // Both numbers come from the cache, as the server last gave them. The limit must be above the
    // number of friends: 30 friends with room for 30 give 0.
    const TeamCache* cache = Session::Instance().TeamCache();
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    return cache && rules && cache->InviterTeamsCache.GetDataNumInServer() >= 1 &&
                   rules->CalcMaxFriendNum(Team().level) > cache->FriendTeamsCache.GetDataNumInServer()
               ? 1
               : 0;
});
// One friend whose last greeting was sent before the current period is enough, and more of them
// still give 1. Without rules the period starts at 0, and no ordinary time lies before that.
const Notifies<FriendContext> greetings(NotifierType::Friendship, [](const FriendContext& context) {
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    const int64_t today = rules ? PeriodStart(rules->friendshipSendResetPlan, Now()) : 0;
    const bool isAnyDue = std::ranges::any_of(Team().friends, [&](const auto& friendly) {
        return (context.friendTeamIds.empty() || context.friendTeamIds.Contains(friendly->id)) && friendly->lastFriendshipSendTime < today;
    });
    return isAnyDue ? 1 : 0;
});
const Notifies<FriendContext> sharedGifts(NotifierType::FriendCommonReward, [](const FriendContext&) {
    const TeamCache* cache = Session::Instance().TeamCache();
    // A gift is good until just before its expiry; at that very moment it no longer counts.
    const auto isGood = [now = Now()](const auto& gift) { return now < gift->expireTime; };
    return (cache && cache->CanGetFriendCommonReward) || std::ranges::any_of(Team().friendCommonRewardRewards, isGood) ? 1 : 0;
});

// ---- stages ----

/// Who never played is asked in; who did has a reward to take, or a new period to begin.
int32_t IsStageWaiting(const List<int32_t>& asked) {
    // Each of the two types adds at most 1, even if several reasons hold at once. An empty list
    // asks for both.
    const StageBalanceData* rules = BalanceManager::GetStageBalanceData();
    const int64_t now = Now();
    int32_t count = 0;
    for (const auto& [type, unlock] :
         {std::pair{FlagPvpType::Normal, UnlockId::FlagPvpNormal}, std::pair{FlagPvpType::Grand, UnlockId::FlagPvpGrand}}) {
        const FlagPvpData* data = rules ? rules->FindFlagPvpData(int32_t(type)) : nullptr;
        if (!data || !Open(unlock) || !(asked.empty() || asked.Contains(int32_t(type)))) continue;
        const Ptr<FlagPvpEntrySchema> entry = Team().FindFlagPvpEntry(int32_t(type));
        // The order matters: the entry is read only after the test that there is one. An entry
        // last reset before the current period counts, and so does a rank that still has its
        // reward.
        count += !entry || entry->rewardResetTime < PeriodStart(data->resetRewardPlan, now) || entry->rewardRank > 0;
    }
    return count;
}
const Notifies<FlagPvpContext> stages(NotifierType::FlagPvp,
                                      [](const FlagPvpContext& context) { return IsStageWaiting(context.flagPvpTypes); }, [] {
                                          // Lists the reset plans of both types, whatever is
                                          // unlocked or asked for. A type without data is passed
                                          // over.
                                          const StageBalanceData* rules = BalanceManager::GetStageBalanceData();
                                          List<Ptr<PlanSchema>> plans;
                                          for (const FlagPvpType type : {FlagPvpType::Normal, FlagPvpType::Grand})
                                              if (const FlagPvpData* data = rules ? rules->FindFlagPvpData(int32_t(type)) : nullptr)
                                                  plans.push_back(data->resetRewardPlan);
                                          return plans;
                                      });

const Notifies<NullContext> raidOffice(NotifierType::RaidOfficeReward, [](const NullContext&) {
    return Open(UnlockId::Raid) && Team().raid && Team().raid->CanGetOfficeReward(Now()) ? 1 : 0;
});

// The boss must be open as a feature and unlocked for this team; otherwise it stays null and the
// count is 0.
const Notifies<NullContext> worldBoss(NotifierType::WorldBoss, [](const NullContext&) {
    const int64_t now = Now();
    const ArenaBalanceData* rules = BalanceManager::GetArenaBalanceData();
    const WorldBossData* boss = rules && UnlockManager::IsFeatureOpen(FeatureType::WorldBoss) && Open(UnlockId::WorldBoss)
                                    ? rules->GetLastWorldBossData(now)
                                    : nullptr;
    if (!boss) return 0;
    // Looked up by season, so an entry from an earlier one isn't found. Without an entry no
    // success has been used, and the boss's full number counts as left.
    const Ptr<WorldBossEntrySchema> entry = Team().FindWorldBossEntry(boss->season);
    return (entry ? entry->GetRemainedSuccessCount(now) : boss->maxSuccessCnt) > 0 ? 1 : 0;
});

// ---- market and inn ----

/// Somebody new would come, and the player hasn't seen it yet.
const Notifies<InnRelationContext> guests(NotifierType::InnRelation, [](const InnRelationContext& context) {
    const InnBalanceData* rules = BalanceManager::GetInnBalanceData();
    const TeamSaveData* seen = Session::Instance().TeamSaveData();
    if (!rules || !seen || !Open(UnlockId::Inn)) return 0;
    // A guest counts if there is no relation with him yet, no hero of his race in the team and no
    // mark that he was looked at. A team without an inn has no relations, so the first test passes
    // for it.
    return int32_t(std::ranges::count_if(rules->relationDatas, [&](const auto& guest) {
        return (context.raceTypes.empty() || context.raceTypes.Contains(guest->race)) &&
               !(Team().inn && Team().inn->FindRelation(guest->race)) && !Team().FindActorByRaceType(guest->race) &&
               !seen->LoadInnRelationActorChecked(guest->race) && InnDeals::WouldCome(*guest, Team());
    }));
});

bool IsCounterOpen(int32_t shopType) { return UnlockDescTool::IsUnlocked(ShopUtil::GetUnlockId(shopType)); }

// Here an empty list of shop types gives 0 and doesn't mean all of them.
const Notifies<ShopContext> discounts(NotifierType::ShopDiscount, [](const ShopContext& context) {
    const ItemBalanceData* rules = BalanceManager::GetItemBalanceData();
    const int64_t now = Now();
    int32_t count = 0;
    for (const int32_t type : context.shopTypes)
        if (const ShopData* shop = rules && IsCounterOpen(type) ? rules->FindShopData(type) : nullptr)
            for (const auto& group : shop->groups)
                if (group->discountRate > 0 && group->discountStartTime <= now && now < group->discountEndTime) {
                    // Counters are counted, not discounts: two reduced groups in one shop give 1,
                    // hence the break. The start of a discount belongs to its time, the end
                    // doesn't.
                    ++count;
                    break;
                }
    return count;
});

// Counts the things that can be done with known guests for free and right now. Unlike the notifier
// for new guests, this one needs an inn and an existing relation.
const Notifies<InnFreeInteractionContext> atTheTable(NotifierType::InnFreeInteraction, [](const InnFreeInteractionContext& context) {
    const InnBalanceData* rules = BalanceManager::GetInnBalanceData();
    const int64_t now = Now();
    int32_t count = 0;
    if (!rules || !Open(UnlockId::Inn) || !Team().inn) return 0;
    for (const auto& guest : rules->relationDatas) {
        const Ptr<InnRelationSchema> known = Team().inn->FindRelation(guest->race);
        if (!known || !(context.raceTypes.empty() || context.raceTypes.Contains(guest->race))) continue;
        // Each kind of interaction counts by itself. A guest with three free ones, of which one is
        // still in its waiting time and none is at its limit, adds 2.
        for (const auto& what : guest->interactionDatas)
            count += what->costs.empty() && (context.interTypes.empty() || context.interTypes.Contains(what->type)) &&
                     !known->IsInteractionInWaitTime(what->type, now) && !known->IsInteractionCntMax(what->type, now);
    }
    return count;
});

}  // namespace
}  // namespace game
