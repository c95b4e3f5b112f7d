#pragma once

#include <vector>

#include "account/adventure/QuestData.h"
#include "data/AdventureRecords.h"

namespace game {

class AdventureMainSystem;
class Quest;
class QuestGroup;
class QuestManager;
struct EntityAndQuestRelation;

/// One target of a quest's current step that was drawn and has to be seen to.
struct QuestObjectiveTargetContext {
    game::Quest* quest = nullptr;
    const QuestStepData* stepData = nullptr;
    const QuestObjectiveData* objectiveData = nullptr;
    const QuestObjectiveTargetData* targetData = nullptr;
    int32_t activeTargetIdx = 0;  // among those that were drawn
    bool targetFinished = false;
    int32_t dynamicEntityId = 0;  // 0: it stands there anyway
};

enum class QuestObjectiveTargetContextQueryOption { All, OnlyInProgress };

/// One quest. What state it is in follows from its group's record and is worked out at each question.
class Quest {
public:
    Quest(QuestManager& manager, QuestGroup& group, const QuestData& data, int index)
        : _questManager(manager), _questGroup(group), _questData(data), _index(index) {}

    QuestManager& Manager() const { return _questManager; }
    QuestGroup& Group() const { return _questGroup; }
    const QuestData& Data() const { return _questData; }
    AdventureMainSystem& MainSystem() const;
    /// Its place in its group.
    int Index() const { return _index; }

    QuestStateType GetState() const;
    QuestStepStateType GetStepState(int32_t stepId) const;
    QuestObjectiveStateType GetObjectiveState(int32_t stepId, int32_t objectiveId) const;
    int32_t GetObjectiveProgress(int32_t stepId, int32_t objectiveId) const;
    bool CanComplete() const;

    // False, and nothing happens, when it isn't time.
    bool AcceptQuest();
    bool CompleteQuest();
    bool FinishObjectiveTarget(const QuestObjectiveTargetContext& context);
    bool PropagateOnCompleteQuestEvent();

    /// `functor` takes a const QuestObjectiveTargetContext&. The same targets in the same order every time.
    template <class F>
    void ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption option, F&& functor);

    // Null when there is none of that number.
    const QuestStepData* GetStepData(int32_t stepId) const;
    const QuestObjectiveData* GetObjectiveData(int32_t stepId, int32_t objectiveId) const;

    /// Where the quest's battle waits; null when nowhere, or when the quest is hidden. `areaId` below 1: anywhere.
    const EntityAndQuestRelation* GetRelatedAreaBattleEntityRelation(int32_t areaId, bool mainPointOnly) const;

private:
    QuestManager& _questManager;
    QuestGroup& _questGroup;
    const QuestData& _questData;
    const int _index;
};

/// Quests that follow each other. How far a player has come is one small record: the current quest, its step, and the finished targets.
class QuestGroup {
public:
    QuestGroup(QuestManager& manager, const QuestGroupData& data, Ptr<QuestGroupSchema> schema)
        : _questManager(manager), _questGroupData(data), _questGroupSchema(std::move(schema)) {}

    QuestManager& Manager() const { return _questManager; }
    const QuestGroupData& Data() const { return _questGroupData; }
    const Ptr<QuestGroupSchema>& Schema() const { return _questGroupSchema; }
    AdventureMainSystem& MainSystem() const;
    /// A hero's own story: one quest leads to the next, and each is rewarded by itself.
    bool IsChapter() const { return Data().type == QuestGroupData_Type::SpecialQuest && Data().subType == 1; }

    QuestStateType GetQuestState(const Quest& quest) const;
    QuestStepStateType GetQuestStepState(const Quest& quest, int32_t stepId) const;
    QuestObjectiveStateType GetQuestObjectiveState(const Quest& quest, int32_t stepId, int32_t objectiveId) const;
    int32_t GetQuestObjectiveProgress(const Quest& quest, int32_t stepId, int32_t objectiveId) const;
    bool CanCompleteQuest(const Quest& quest) const;

    bool AcceptQuest(Quest& quest);
    bool CompleteQuest(Quest& quest);
    bool FinishObjectiveTarget(Quest& quest, const QuestObjectiveTargetContext& context);
    std::vector<QuestObjectiveTargetContext> GetCurrentObjectiveTargetContexts(Quest& quest);
    void SetInitialState() { _questGroupSchema->SetInitialState(); }

    struct QuestWithState {
        Quest* quest;
        QuestStateType state;
    };
    /// The one to play now or next; when all are done the last one. Null for a group without quests.
    QuestWithState GetPlayingQuestWithState() const;
    Quest* GetPlayingQuest() const { return GetPlayingQuestWithState().quest; }

    // A quest's completion is an event that must happen once, also when the program ends in between.
    bool CanPropagateOnCompleteQuestEvent(const Quest& quest) const;
    bool PropagateOnCompleteQuestEvent(Quest& quest);
    void FinishedOnCompleteQuestEvent(const Quest& quest);

    /// Finished targets of an objective in the current step.
    int32_t CountObjectiveProgress(int32_t objectiveId) const;

    const std::vector<Quest*>& Quests() const { return quests; }
    int32_t CountQuests() const { return int32_t(quests.size()); }
    Quest* GetQuestAt(int32_t index) const { return index >= 0 && index < CountQuests() ? quests[size_t(index)] : nullptr; }
    int32_t IndexOfQuest(int32_t questId) const;  // -1: none
    int32_t IndexOfQuest(const Quest& quest) const { return &quest.Group() == this ? quest.Index() : -1; }
    Quest* GetFirstQuest() const { return GetQuestAt(0); }
    Quest* GetLastQuest() const { return GetQuestAt(CountQuests() - 1); }
    Quest* GetFirstQuestInState(QuestStateType state) const;
    template <class F>
    void ForEachQuest(F&& functor) const {
        for (Quest* quest : quests) functor(*quest);
    }

private:
    friend class QuestManager;
    int CurrentIndex() const;
    bool Holds(const Quest& quest) const;  // its requirements
    bool IsStepDone(const QuestStepData& step) const;
    bool IsLastStepDone(const Quest& quest) const;
    bool IsCompleted() const { return _questGroupSchema->curStepId == QuestGroupSchema::StepIdAsCompleted; }

    QuestManager& _questManager;
    const QuestGroupData& _questGroupData;
    const Ptr<QuestGroupSchema> _questGroupSchema;
    std::vector<Quest*> quests;
    mutable bool isAsked = false;  // its next quest's requirements are being looked at
};

template <class F>
void Quest::ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption option, F&& functor) {
    for (const QuestObjectiveTargetContext& context : _questGroup.GetCurrentObjectiveTargetContexts(*this))
        if (option == QuestObjectiveTargetContextQueryOption::All || !context.targetFinished) functor(context);
}

}  // namespace game
