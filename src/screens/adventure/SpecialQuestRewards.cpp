/*
 * Asks the server for the rewards of special quests once they are completed, and moves the player
 * on to the next errand or to the reward of the whole pack. One path starts from the groups that a
 * sync has changed, the other goes through the groups of all packs that can still have rewards.
 * Both end in the same group check, which marks quests and groups as rewarded in the pack's record
 * before it asks. These marks are what keeps a repeated check from asking twice.
 */
#include "screens/adventure/SpecialQuestRewards.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "data/AdventureSyncContext.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/SpecialQuestRequests.h"

namespace game {
namespace {

using Answer = GameRequest::CompleteSpecialQuest::ResponseData;
// AfterSync shows the rewards and continues only afterwards. Recovery applies them to the account
// without showing them.
enum class Mode { AfterSync, Recovery };

// A story needn't be accepted as long as completions are left. A negative maximum sets no limit;
// with a maximum of 2, one completion still passes and two don't.
bool CanHaveRewards(const SpecialQuestPackData& data, const SpecialQuestPackSchema& pack) {
    return pack.IsAccepted() || (data.questPackCategory == int32_t(SpecialQuestPackCategory::Story) &&
                                 (data.maxCompleteCount < 0 || data.maxCompleteCount > pack.completedCnt));
}

// Null counts as not completed.
bool IsCompleted(const Quest* quest) { return quest && quest->GetState() == QuestStateType::Completed; }

/// False when it was marked before.
bool AddRewardedGroup(SpecialQuestPackSchema& pack, int32_t gid) {
    if (pack.IsRewardedQuestGroup(gid)) return false;
    pack.rewardedGids.push_back(gid);
    return true;
}

/// `then` runs when the player has seen what he got.
void Request(Mode mode, int32_t packType, int32_t gid, int32_t questId, Func<void()> then) {
    AskServer<GameRequest::CompleteSpecialQuest>({packType, gid, questId}, [mode, then](const auto& answer) {
        if (answer.hasRewards) ApplyAnswer(answer, {.cause = AnalyticsActionType::CompleteSpecialQuest, .showsHeroes = true});
        if (mode == Mode::AfterSync && answer.hasRewards)
            AdventureSurroundings::current->ShowRewards(answer.rewards, answer.gotchaRewardsList, then);
        else then();
    });
}

// Marks and requests whatever the group has earned but not yet been given. A chapter is rewarded
// quest by quest, other groups once at their end.
void CheckGroup(Mode mode, const SpecialQuestPackData& data, const Ptr<SpecialQuestPackSchema>& pack, const QuestGroup& group) {
    const int32_t gid = group.Data().groupId, packType = data.questPackType;
    // The mark lets only the first finish of a group go on to the pack check.
    const auto finishGroup = [pack, gid, packType] {
        if (AddRewardedGroup(*pack, gid)) SpecialQuestRewards::CheckSpecialQuestPackCompletion(packType);
    };
    if (!group.IsChapter()) {  // one reward for all of its quests
        // The order matters: the group may be marked only after its last quest is known to be
        // completed.
        if (!IsCompleted(group.GetLastQuest()) || !AddRewardedGroup(*pack, gid)) return;
        Request(mode, packType, gid, -1, [mode, packType] {
            if (mode == Mode::AfterSync) SpecialQuestRewards::CheckSpecialQuestPackCompletion(packType);
        });
        return;
    }

    const QuestGroup::QuestWithState playing = group.GetPlayingQuestWithState();
    if (!playing.quest) return;
    // Counts the quests done from the start. With the quest at index 1 still playing, done is 1;
    // once it is completed, done is 2, and quests 0 and 1 are looked at.
    const int32_t done = playing.quest->Index() + (playing.state == QuestStateType::Completed);
    const bool isFinished = done >= group.CountQuests();
    std::vector<int32_t> rewarded;
    for (int32_t i = 0; i < done; ++i) {
        const QuestData& quest = group.GetQuestAt(i)->Data();
        if (!pack->IsRewardedQuest(quest.questId) && data.GetQuestStepReward(quest.name)) rewarded.push_back(quest.questId);
    }
    // Marked before the first request, so that a check made while answers are pending skips them.
    pack->rewardedQids.insert(pack->rewardedQids.end(), rewarded.begin(), rewarded.end());
    for (const int32_t questId : rewarded) {
        Func<void()> then = [] {};
        // Only the last request finishes the group. If just quests 0 and 1 of three carry rewards,
        // the one for quest 1 does it.
        if (isFinished && questId == rewarded.back()) {
            if (mode == Mode::AfterSync) then = finishGroup;
            else then = [pack, gid] { AddRewardedGroup(*pack, gid); };
        }
        Request(mode, packType, gid, questId, std::move(then));
    }
    // No request is there to carry the finish, so it happens here.
    if (rewarded.empty() && isFinished) finishGroup();
}

}  // namespace

void SpecialQuestRewards::CheckSpecialQuestCompletion(const Ptr<AdventureSyncContext>& sent) {
    SpecialQuestManager* manager = SpecialQuestManager::Instance();
    if (!manager || sent->addQuestGroups.empty()) return;
    // The callback may run later, so it holds on to the sent context.
    manager->RefreshComplex(false, [manager, sent] {
        for (const Ptr<QuestGroupSchema>& changed : sent->addQuestGroups) {
            const QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(changed->gid);
            if (!group || group->Data().type != QuestGroupData_Type::SpecialQuest) continue;
            for (const Ptr<SpecialQuestPackData>& data : manager->QuestPacks()) {
                const Ptr<SpecialQuestPackSchema> pack = manager->GetQuestPackSchema(data->questPackType);
                if (!pack || !pack->gids.Contains(changed->gid) || !CanHaveRewards(*data, *pack)) continue;
                CheckGroup(Mode::AfterSync, *data, pack, *group);
                // The first pack that has the group and can have rewards takes it.
                break;
            }
        }
    });
}

void SpecialQuestRewards::RecoverSpecialQuestCompletion() {
    SpecialQuestManager* manager = SpecialQuestManager::Instance();
    if (!manager) return;
    for (const Ptr<SpecialQuestPackData>& data : manager->QuestPacks()) {
        const Ptr<SpecialQuestPackSchema> pack = manager->GetQuestPackSchema(data->questPackType);
        if (!pack || !CanHaveRewards(*data, *pack)) continue;
        for (const int32_t gid : pack->gids)
            if (const QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(gid))
                CheckGroup(Mode::Recovery, *data, pack, *group);
    }
}

void SpecialQuestRewards::CheckSpecialQuestPackCompletion(int32_t questPackType) {
    const SpecialQuestManager* manager = SpecialQuestManager::Instance();
    const Ptr<SpecialQuestPackSchema> pack = manager ? manager->GetQuestPackSchema(questPackType) : nullptr;
    if (!pack || !pack->IsAccepted()) return;
    for (const int32_t gid : pack->gids) {
        const QuestGroup* group = AdventureMainSystem::Instance().QuestManager().GetQuestGroupByGid(gid);
        // One unfinished group is enough to withhold the pack's reward.
        if (group && !IsCompleted(group->GetLastQuest())) return AdventureSurroundings::current->TellNextErrand();
    }
    AdventureSurroundings::current->OfferSpecialQuestPackReward(questPackType);
}

}  // namespace game
