/*
 * Keeps a team's progress in step with the client's: achievements, quests of the story and the
 * events that begin. Count lets DeliverForgottenRewards run before it adds anything, and that lets
 * SettlePastEvents close what is over before it looks at the lists about to begin anew.
 * BegunEvents relies on the same order, as it begins only what the team has no record of or may
 * have again. Times are passed in, so that all steps of one call judge by the same moment.
 */
#include "sandbox/Progress.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/FirstSteps.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/EventSchemas.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/progress/Mornings.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "core/TimeUtil.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "sandbox/Letters.h"
#include "sandbox/PastEvents.h"
#include "sandbox/Payment.h"

namespace game {

void Count(Caller& caller, const List<AchievementUpdater>& updaters) { Count(caller, updaters, caller.Now()); }
void Count(Caller& caller, const List<AchievementUpdater>& updaters, int64_t time) {
    DeliverForgottenRewards(caller, time);
    AchievementProgressUpdater::UpdateCmds(caller.Team(), updaters,
                                           AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(caller.Team(), time));
}

// Tries the reset on copies first, puts into a letter what would be lost by it, and only then has
// the team's own lists reset. A visit at which nothing begins anew and nothing is lost changes
// nothing here beyond what SettlePastEvents did.
void DeliverForgottenRewards(Caller& caller, int64_t time) {
    using Updater = AchievementProgressUpdater;
    TeamSchema& team = caller.Team();
    // Goes first: deeds of lists that are over are marked as Completed there, and so aren't
    // waiting any more when the loop below looks for them.
    SettlePastEvents(caller, time);
    auto param = AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(team, time);
    param.TargetType = AchievementTargetType::Team;
    const auto letter = std::make_shared<MailSchema>();
    List<int32_t> states, left;
    // Without achievements, this is asked only for the reset times as they would be now. If they
    // differ from the team's, some list begins anew.
    Updater::ResetAchievementsByTime(team.achievementSets, Empty, param, states, left);
    const bool beginsAnew = states != team.achievementSets;
    for (const Ptr<AchievementContSchema>& cont : team.achievementConts) {
        if (!beginsAnew && cont->type != int32_t(AchievementType::LoginCount)) continue;  // a visit's hours end in the middle of the day
        // Now `left` holds what would remain of these achievements, while the team's own stay
        // untouched.
        Updater::ResetAchievementsByTime(team.achievementSets, cont->achieves, param, states, left);
        for (size_t i = 0; i + 2 <= cont->achieves.size(); i += 2) {
            const AchievementData* deed = RowOf::Achievement(AchievementContSchemaUtil::GetAidFromHighInt(cont->achieves[i]));
            // It reads through `deed`, so it may be called only after the test for null below.
            const auto isWaiting = [deed](const List<int32_t>& list) {
                return AchievementContSchemaUtil::IsWaitComplete(Updater::GetAchievement(list, *deed), *deed);
            };
            // Only what waits now and would no longer wait after the reset goes into the letter. A
            // deed at 5 of 5 that is still at 5 in `left` can be taken as before, and giving it
            // here would give it twice.
            if (!deed || !isWaiting(cont->achieves) || isWaiting(left)) continue;
            AddGifts(letter->rewardGens, deed->rewardGens);
        }
    }
    // Only sets whose reset time moves are asked. This reads the team's old progress, so it has to
    // come before UpdateCmds.
    for (const Ptr<AchievementSetData>& set : AchievementRows().achievementSetDatas)
        if (Updater::FindAchievementSetResetTime(states, set->type) !=
            Updater::FindAchievementSetResetTime(team.achievementSets, set->type))
            AddGiftsForSeveral(team, *set, letter->rewardGens);
    // No updaters, so nothing is counted: the call is made for the reset itself. Without it the
    // same deeds would still wait at the next visit and be sent again. The second condition is for
    // login deeds, which can be lost though no set begins anew.
    if (beginsAnew || !letter->rewardGens.empty()) Updater::UpdateCmds(team, Empty, param);
    if (letter->rewardGens.empty()) return;
    letter->title = "$DeedsReward";
    PutIntoBox(team, letter);
}

bool SyncedQuests::IsQuestCompleted(std::string_view questName) const {
    // The team is held only weakly, so it may be gone; then nothing counts as completed.
    const Ptr<const TeamSchema> asked = team.lock();
    if (!asked) return false;
    for (const QuestGroupData& group : story->questGroupDatas)
        for (const QuestData& quest : group.quests)
            if (quest.name == questName) return IsCompleted(*story, *asked, group.groupId, quest.questId);
    return false;
}
bool SyncedQuests::IsQuestGroupCompleted(int groupId) const {
    const Ptr<const TeamSchema> asked = team.lock();
    return asked && IsCompleted(*story, *asked, groupId, -1);
}

// Goes by the places of quests in their group, not by the size of their ids. With quests 10, 30,
// 20 and the team at 30, quest 10 is completed, 20 isn't, and 30 is only if its step is
// StepIdAsCompleted.
bool SyncedQuests::IsCompleted(const AdventureCoreData& story, const TeamSchema& team, int32_t gid, int32_t questId) {
    const auto data = std::ranges::find(story.questGroupDatas, gid, &QuestGroupData::groupId);
    const auto record = team.adventure ? FindRecord(team.adventure->questGroups, &QuestGroupSchema::gid, gid) : nullptr;
    // A group without a record hasn't been begun. One without quests must leave here, as back()
    // below needs at least one.
    if (data == story.questGroupDatas.end() || data->quests.empty() || !record) return false;
    const auto place = [&](int32_t id) { return std::ranges::find(data->quests, id, &QuestData::questId) - data->quests.begin(); };
    const auto current = place(record->curQid), asked = place(questId == -1 ? data->quests.back().questId : questId);
    // An id that isn't in the group gets the place past the end. As the current one it would make
    // every quest before it look completed.
    if (current == std::ssize(data->quests) || asked == std::ssize(data->quests)) return false;
    return asked < current || (asked == current && record->curStepId == QuestGroupSchema::StepIdAsCompleted);
}

static void LowerToTargets(List<int32_t>& achieves) {
    for (size_t i = 0; i + 2 <= achieves.size(); i += 2) {
        const AchievementData* data = RowOf::Achievement(AchievementContSchemaUtil::GetAidFromHighInt(achieves[i]));
        const int32_t target = data ? data->GetTargetProgress() : -1;
        // With a target of 10, 12 becomes 10 and 7 stays. Deeds without a row or with a target of
        // 0 or less are left alone.
        if (target > 0) achieves[i + 1] = std::min(achieves[i + 1], target);
    }
}
void LowerToTargets(TeamSchema& team) {
    for (const Ptr<AchievementContSchema>& cont : team.achievementConts) LowerToTargets(cont->achieves);
    if (team.guild) LowerToTargets(team.guild->achievements);
}

// The windows join without overlapping, as each excludes its last bound: on the morning ThirdWeek
// the NormalPlanEvent can no longer begin and Season2_Normal can. The first group passes at any
// time, since whether it is due was decided when the creatable rows were chosen.
static bool IsTimeFor(SpecialDailyRewardType event, int64_t mornings) {
    switch (event) {
        case SpecialDailyRewardType::NewBacknangEvent:
        case SpecialDailyRewardType::WellComeBackEvent:  // for whoever was away
        case SpecialDailyRewardType::Season2_WellComeBack:
        case SpecialDailyRewardType::AsiaOpen_WellComeBack:
            return true;
        case SpecialDailyRewardType::NormalPlanEvent:
            return mornings >= Mornings::SecondWeek && mornings < Mornings::ThirdWeek;
        case SpecialDailyRewardType::Season2_Normal:
            return mornings >= Mornings::ThirdWeek && mornings < Mornings::FourthWeek;
        case SpecialDailyRewardType::AsiaOpen_NewBacknang:
            return mornings >= Mornings::FourthWeek && mornings < Mornings::WeeksOfTheYear;
        default:
            return mornings >= Mornings::WeeksOfTheYear;
    }
}

BegunEvents::BegunEvents(Caller& caller, int64_t away, int64_t now) {
    TeamSchema& team = caller.Team();
    // One record goes into both lists, so the team and whoever reads the begun events share the
    // same object.
    const auto begin = [](auto& all, auto& begun, auto event) {
        begun.push_back(std::make_shared<decltype(event)>(event));
        all.push_back(begun.back());
    };
    if (!FirstSteps::AreDone(team)) return;
    const int64_t seen = Mornings::SeenBy(team, now);

    // Weeks that have expired but were kept by EndWeeks are among these.
    List<int32_t> existing = Empty;
    for (const Ptr<SpecialDailyRewardSchema>& event : team.spDailyRewards) existing.push_back(event->type);
    for (const SpecialDailyRewardData* data :
         SpecialDailyRewardUtil::GetCreatableSpecialDailyRewardDatas(existing, team.createdTime, team.level, away, now))
        if (IsTimeFor(SpecialDailyRewardType(data->type), seen))
            begin(team.spDailyRewards, attendance,
                  SpecialDailyRewardSchema{._id = Global::CreateObjectId(), .teamId = team._id, .type = data->type, .startTime = now});

    // A record that EndGrowth has closed still counts as the team's own, so its type doesn't begin
    // again.
    for (const int32_t type : SpecialGrowRewardSchemaUtil::GetSpecialGrowRewardTypesInProgress(team.createdTime, now))
        if (!FindRecord(team.spGrowRewards, &SpecialGrowRewardSchema::type, type) &&
            seen >= (type == int32_t(SpecialGrowRewardType::Season3_GrowReward) ? Mornings::DoorFrame : Mornings::Parcels))
            begin(team.spGrowRewards, growth,
                  SpecialGrowRewardSchema{
                      ._id = Global::CreateObjectId(), .teamId = team._id, .type = type, .growRewarded = Empty, .startTime = now});

    passes = SeasonPassUtil::BeginDue(team, now);
    for (const int32_t type : JumpingEventSchemaUtil::GetJumpingEventTypesInProgress(now)) {
        const auto own = FindRecord(team.jumpingEvents, &JumpingEventSchema::type, type);
        if (!own && seen >= Mornings::Practice)
            begin(
                team.jumpingEvents, jumps,
                JumpingEventSchema{._id = Global::CreateObjectId(), .teamId = team._id, .type = type, .startTime = now, .rewarded = Empty});
        // Who is chosen there fits in no letter: for whoever has still to choose, it begins again.
        if (own && JumpingEventRows().FindJumpingEventData(type)->IsExpired(own->startTime, now) &&
            JumpingEventUtil::HasRewardsToReceive(team, *own)) {
            // The record is in the team's list already, so only its time changes and it is told
            // among the begun ones. An event begun just above isn't looked at here, for `own` was
            // found before it was added.
            own->startTime = now;
            jumps.push_back(own);
        }
    }

    // This part stays last, since its early return would skip whatever followed it.
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    if (!rules || seen < Mornings::DailyList) return;  // no rules: in one process with a client that reads them anew
    // The time to join includes its start and excludes its end. Once EndList has removed the
    // record, the same set can begin again.
    for (const Ptr<AchievementSetData>& set : rules->achievementSetDatas)
        if (set->eventType == int32_t(AchievementSetEventType::Daily) && set->dailyEventJoinStartTime <= now &&
            now < set->dailyEventJoinEndTime && !FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set->type))
            begin(team.dailyAchievementEvents, achievements,
                  DailyAchievementEventSchema{.teamId = team._id, .setType = set->type, .gainedRewards = Empty});
}

}  // namespace game
