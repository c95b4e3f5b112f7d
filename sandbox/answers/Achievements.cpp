// What achievements are worth, and when they start again.

#include <algorithm>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "account/economy/RewardMaker.h"
#include "account/progress/AchievementUtil.h"
#include "core/MersenneTwister.h"
#include "data/AdventureRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"
#include "sandbox/HouseDoors.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/RoadLamps.h"
#include "server/requests/AchievementRequests.h"

namespace game {
namespace {

using Updater = AchievementProgressUpdater;

// Refuses an unknown id, one without a set, and one whose set isn't for teams, so that callers may
// use the row and its set without a check.
const AchievementData& Find(int32_t aid) {
    const AchievementData* data = RowOf::Achievement(aid);
    const AchievementSetData* set = data ? data->GetAchievementSetData() : nullptr;
    if (!set || set->target != int32_t(AchievementTargetType::Team)) throw Refusal("Achievement_Gone");
    return *data;
}

/// Some quest gives it, and the team has come so far: by its own story, and by the lamps that it has lit. What only a part of a quest gives
/// may be taken while it goes on.
bool HasEarnedByQuest(const Caller& caller, int32_t aid) {
    using Quests = std::vector<const QuestData*>;
    // Looks for the first quest in the chain that gives the achievement and compares its place
    // with that of the team's current quest. The chain must therefore be in the order of play.
    const auto hasCome = [&](const Quests& chain) {
        const auto isPart = [aid](const QuestData* quest) {
            for (const QuestStepData& step : quest->steps)
                for (const QuestObjectiveData& objective : step.objectives)
                    for (const QuestObjectiveTargetData& target : objective.targets)
                        if (target.rewardAchievementId == aid) return true;
            return false;
        };
        const auto given =
            std::ranges::find_if(chain, [&](const auto* quest) { return quest->rewardAchievementId == aid || isPart(quest); });
        const Ptr<AdventureSchema>& road = caller.Team().adventure;
        for (const auto& progress : road ? road->questGroups : List<Ptr<AdventureCore_QuestGroupSchema>>(Empty)) {
            const auto now = std::ranges::find(chain, progress->curQid, [](const auto* quest) { return quest->questId; });
            if (now == chain.end() || given == chain.end() || given > now) continue;
            // If the second of three quests gives it, a team at the third is done with it, a team
            // at the first is passed over above, and a team at the second is done only when its
            // step says completed.
            const bool isDone = given < now || progress->curStepId == AdventureCore_QuestGroupSchema::StepIdAsCompleted;
            // The first record that has come this far decides. A finished quest needs its lamps
            // lit; one still going on counts only if a part of it gives the achievement, not if
            // the quest as a whole does.
            return isDone ? RoadLamps::AreLit(caller, (*given)->questId) : isPart(*given);
        }
        return false;
    };
    Quests road;  // all fields' main quests are one chain
    for (const QuestGroupData& group : caller.Story().questGroupDatas) {
        Quests own;
        // A main quest group adds to the common chain and leaves `own` empty, for which `hasCome`
        // is false. The common chain can be judged only after the loop, when all its groups are
        // in.
        Quests& chain = group.type == QuestGroupData_Type::MainQuest ? road : own;
        for (const QuestData& quest : group.quests) chain.push_back(&quest);
        if (hasCome(own)) return true;
    }
    return hasCome(road);
}

const Answers<GameRequest::CompleteAchievement> completeAchievement([](Caller& caller, const auto& sent, auto& answer) {
    const AchievementData& data = Find(sent.aid);
    Count(caller, {});  // what was reached yesterday has gone out by letter
    if (!AchievementUtil::IsClaimable(caller.Team(), data)) throw Refusal("Achievement_NotCompleted");
    // For this type being claimable isn't enough: the quests are asked as well.
    if (data.GetAchievementSetData()->type == int32_t(AchievementSetType::Reward) && !HasEarnedByQuest(caller, sent.aid))
        throw Refusal("Achievement_NotCompleted");
    MersenneTwister random(NewSeed());
    answer.rewards = Updater::MakeAchievementRewardById(sent.aid, random);
    // Drawn from the rewards just made, so it has to follow them.
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    Agree(caller, answer, AchievementUtil::Complete(caller.Team(), data, caller.Now()));
});

/// What the house has reached together pays into its purse, once.
const Answers<GameRequest::CompleteGuildAchievement> completeGuildAchievement([](Caller& caller, const auto& sent, auto& answer) {
    HouseToChange(caller, sent.guildId, "GuildAchievement");
    const AchievementData* data = RowOf::Achievement(sent.aid);
    if (!data || !AchievementUtil::IsOfGuild(*data)) throw Refusal("Achievement_Gone");
    // Another member may have been quicker, so this refusal speaks of a changed house, where the
    // team's own achievements say that it isn't completed.
    if (!AchievementUtil::IsClaimable(caller.Team(), *data)) throw Refusal("Guild_Changed");  // somebody else has
    MersenneTwister random(NewSeed());
    answer.rewards = Updater::MakeAchievementRewardById(sent.aid, random);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    Agree(caller, answer, AchievementUtil::Complete(caller.Team(), *data, caller.Now()));
});

const Answers<GameRequest::GetDailyAchievementEventReward> getDailyEventReward([](Caller& caller, const auto& sent, auto& answer) {
    // The same set type and count are used again for the taking below, so that the step that is
    // paid is the one that gets marked.
    const auto* step = AchievementUtil::FindDailyEventReward(caller.Team(), sent.setType, sent.completedCount);
    if (!step) throw Refusal("Achievement_NotCompleted");
    MersenneTwister random(NewSeed());
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas({step->rewardGen}, nullptr, random);
    Agree(caller, answer, AchievementUtil::TakeDailyEventReward(caller.Team(), sent.setType, sent.completedCount));
});

const Answers<GameRequest::ResetAchievementsByTime> resetByTime([](Caller& caller, const auto&, auto&) { Count(caller, {}); });

const Answers<GameRequest::ResetGuildAchievementsByTime> resetGuildByTime([](Caller& caller, const auto& sent, auto&) {
    // Both are asked because the house itself is used below, and an id alone doesn't show that it
    // is there.
    if (!caller.Team().guild || caller.Team().guildId != sent.guildId) throw Refusal("Guild_NotMember");
    Updater::UpdateGuildCmds(*caller.Team().guild, Empty,
                             AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(caller.Team(), caller.Now()));
});

const Answers<GameRequest::ResetAchievementsByAids> resetByAids([](Caller& caller, const auto& sent, auto&) {
    const List<Ptr<AchievementContSchema>>& conts = caller.Team().achievementConts;
    // All ids are looked at before anything is reset. If 5 and 7 are sent and 7 is completed, 5
    // stays as it was, too.
    for (const int32_t aid : sent.aids)
        for (const Ptr<AchievementContSchema>& cont : conts)
            if (cont->IsCompletedAchievement(aid)) throw Refusal("Achievement_AlreadyCompleted");  // it would be paid twice
    // Each container gets the whole list of ids, since the client doesn't say which one holds
    // which achievement.
    for (const Ptr<AchievementContSchema>& cont : conts) cont->achieves = Updater::ResetAchievementsByAids(cont->achieves, sent.aids, {});
});

}  // namespace
}  // namespace game
