/*
 * Decides whether the reward of an achievement can be taken, and books the taking. Everything
 * first splits by owner: progress of guild sets lies in the guild's one list, that of the others
 * in the team's list for their type. IsClaimable and FindDailyEventReward only ask; Complete and
 * TakeDailyEventReward write and rely on the question having been asked before. Taking a reward is
 * itself an event that counts for other achievements.
 */
#include "account/progress/AchievementUtil.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;

// A row that has no set is treated as the team's own.
bool AchievementUtil::IsOfGuild(const AchievementData& data) {
    const AchievementSetData* set = data.GetAchievementSetData();
    return set && set->target == int32_t(AchievementTargetType::Guild);
}
int64_t AchievementUtil::ValueOf(const TeamSchema& team, const AchievementData& data) {
    // A guild achievement of a team without a guild is worth 0 here, the same as one that was
    // never recorded.
    const int64_t known = !IsOfGuild(data) ? team.FindAchievementValueById(data.aid)
                          : team.guild     ? Updater::GetAchievement(team.guild->achievements, data)
                                           : 0;
    // 0 means nothing is recorded. The caller then still gets a full value, with set type and id
    // packed in and progress 0. This path needs the row to have a set.
    return known != 0 ? known : AchievementContSchemaUtil::MakeAchievementValue(data.GetAchievementSetData()->type, data.aid, 0);
}

bool AchievementUtil::IsClaimable(const TeamSchema& team, const AchievementData& data) {
    if (IsOfGuild(data)) return team.guild && AchievementContSchemaUtil::IsWaitComplete(ValueOf(team, data), data);
    const Ptr<AchievementContSchema> cont = FindRecord(team.achievementConts, &AchievementContSchema::type, data.type);
    const AchievementSetData* set = data.GetAchievementSetData();
    // Nothing counts towards what lessons and quests give: who has done them says so.
    if (set && (set->type == int32_t(AchievementSetType::TutorialReward) || set->type == int32_t(AchievementSetType::Reward)))
        return !cont || !cont->IsCompletedAchievement(data.aid);
    // Without a list for the type nothing has been counted yet, so nothing can wait.
    return cont && AchievementContSchemaUtil::IsWaitComplete(Updater::GetAchievement(cont->achieves, data), data);
}

Deal AchievementUtil::Complete(TeamSchema& team, const AchievementData& data, int64_t now) {
    if (IsOfGuild(data)) {
        const List<int32_t> completed = Updater::CompleteAchievementById(data.aid, team.guild->achievements, {});
        // Null means there was no reward to take, and the list stays. The counting below runs all
        // the same, which is why IsClaimable has to be asked first.
        if (!completed.IsNull()) team.guild->achievements = completed;
        // Comes after the new list is stored, so that the count starts from a list in which this
        // achievement is already completed.
        Updater::UpdateGuildCmds(*team.guild, {Updater::CreateCompletedAchievementCount(data.aid)},
                                 AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(team, now));
        return {AnalyticsActionType::CompleteAchievement};
    }
    // The list may not exist yet: IsClaimable lets tutorial and reward sets through without one.
    const Ptr<AchievementContSchema> cont = Updater::GetOrAddCont(team, AchievementType(data.type));
    const List<int32_t> completed = Updater::CompleteAchievementById(data.aid, cont->achieves, {});
    if (!completed.IsNull()) cont->achieves = completed;
    const AchievementSetData* set = data.GetAchievementSetData();
    // Only sets with a daily event record keep this tally; FindDailyEventReward measures its steps
    // against it.
    if (const auto event = set ? FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set->type) : nullptr)
        ++event->completedCnt;
    // Unlike for the guild, the count is not applied here but travels in the Deal.
    return {.cause = AnalyticsActionType::CompleteAchievement,
            .counts = {Updater::CreateCompletedAchievementCount(data.aid)},
            .showsHeroes = true};
}

void AchievementUtil::CountWhatWasTaken(GuildSchema& guild, int64_t now) {
    AchievementProgressUpdaterParam param{.curServerTick = now};
    // The default is Team, but the sets passed below are the guild's.
    param.TargetType = AchievementTargetType::Guild;
    guild.achievements =
        Updater::ForEachAchievementDatas(guild.achievementSets, guild.achievements, AchievementType::CompletedAchievementCount, param,
                                         [&guild](int32_t current, const AchievementData& data) {
        // Counts afresh instead of adding, so a repeated call changes nothing: with two of three
        // ids taken, progress 1 becomes 2, while progress 3 stays 3.
        const auto taken = std::ranges::count_if(data.cond->completedAchievementIds,
                                                 [&](int32_t aid) { return GuildApi::IsCompletedAchievement(&guild, aid); });
        return std::max(current, int32_t(taken));
    });
}

const DailyAchievementEventRewardData* AchievementUtil::FindDailyEventReward(const TeamSchema& team, int32_t setType,
                                                                             int32_t completedCount) {
    const AchievementSetData* set = AchievementRows().FindAchievementSetData(AchievementSetType(setType));
    const auto own = FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, setType);
    // With three completed, the step for five gives null, and so does the step for three once it
    // stands in gainedRewards.
    if (!set || !own || own->completedCnt < completedCount || own->gainedRewards.Contains(completedCount)) return nullptr;
    return FindRecord(set->dailyEventRewardDatas, &DailyAchievementEventRewardData::completedCount, completedCount).get();
}
Deal AchievementUtil::TakeDailyEventReward(TeamSchema& team, int32_t setType, int32_t completedCount) {
    // The event record must exist, as it does after FindDailyEventReward has found a row. The
    // entry made here is what keeps the same step from being offered again.
    FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, setType)->gainedRewards.push_back(completedCount);
    return {AnalyticsActionType::GetDailyAchievementEventReward};
}

}  // namespace game
