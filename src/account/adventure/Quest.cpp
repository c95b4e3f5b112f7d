/*
 * Leads the quests of a group through their order by means of one small record: the current quest
 * and step, the finished targets of that step, a random seed, and the last quest whose completion
 * was announced. A quest's state isn't stored but worked out from its index against the current
 * one; Quest passes such questions on to its group. The way of a quest with steps is AcceptQuest,
 * FinishObjectiveTarget until the last step is done, CompleteQuest, then
 * PropagateOnCompleteQuestEvent. GetCurrentObjectiveTargetContexts supplies the targets to finish.
 * Each change is in the record before its event goes out.
 */
#include "account/adventure/Quest.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "core/MersenneTwister.h"

namespace game {

// ---- one quest ----

AdventureMainSystem& Quest::MainSystem() const { return _questManager.MainSystem(); }

QuestStateType Quest::GetState() const { return _questGroup.GetQuestState(*this); }
QuestStepStateType Quest::GetStepState(int32_t stepId) const { return _questGroup.GetQuestStepState(*this, stepId); }
QuestObjectiveStateType Quest::GetObjectiveState(int32_t stepId, int32_t objectiveId) const {
    return _questGroup.GetQuestObjectiveState(*this, stepId, objectiveId);
}
int32_t Quest::GetObjectiveProgress(int32_t stepId, int32_t objectiveId) const {
    return _questGroup.GetQuestObjectiveProgress(*this, stepId, objectiveId);
}
bool Quest::CanComplete() const { return _questGroup.CanCompleteQuest(*this); }
bool Quest::AcceptQuest() { return _questGroup.AcceptQuest(*this); }
bool Quest::CompleteQuest() { return _questGroup.CompleteQuest(*this); }
bool Quest::FinishObjectiveTarget(const QuestObjectiveTargetContext& context) { return _questGroup.FinishObjectiveTarget(*this, context); }
bool Quest::PropagateOnCompleteQuestEvent() { return _questGroup.PropagateOnCompleteQuestEvent(*this); }

const QuestStepData* Quest::GetStepData(int32_t stepId) const {
    const auto found = std::ranges::find(_questData.steps, stepId, &QuestStepData::id);
    return found == _questData.steps.end() ? nullptr : &*found;
}
const QuestObjectiveData* Quest::GetObjectiveData(int32_t stepId, int32_t objectiveId) const {
    const QuestStepData* step = GetStepData(stepId);
    if (!step) return nullptr;
    const auto found = std::ranges::find(step->objectives, objectiveId, &QuestObjectiveData::id);
    return found == step->objectives.end() ? nullptr : &*found;
}

const EntityAndQuestRelation* Quest::GetRelatedAreaBattleEntityRelation(int32_t areaId, bool mainPointOnly) const {
    // Each state has its bit in this flag, by the state's number: a quest in state 2 is hidden if
    // the flag contains 4.
    if (_questData.hideInQuestBookStateFlag >> int32_t(GetState()) & 1) return nullptr;
    const EntityAndQuestRelation* best = nullptr;
    int bestScore = -1;
    for (const EntityAndQuestRelation& relation : MainSystem().RelationManager().GetEntityAndQuestRelations(*this)) {
        const Entity& entity = *relation.entity;
        const bool isMainPoint = entity.Data().name.find("_Stage_") != String::npos;
        if (relation.actionData->type != EntityActionType::ShowAdventureEntryPopup || (mainPointOnly && !isMainPoint)) continue;
        // An areaId below 1 lets entities of every area pass.
        if (areaId >= 1 && AdventureCoreUtil::GetMajorAreaFromLocationDataArray(entity.Data().locations, -1) != areaId) continue;
        // Lifetime outweighs the rest: 20 alone beats the 11 of a main point with a location.
        // Being a main point only decides between entities that are otherwise equal, and of equal
        // scores the first is kept.
        const int score = (entity.IsOnLifetime() ? 20 : 0) + (entity.DesiredLocationData() ? 10 : 0) + isMainPoint;
        if (score <= bestScore) continue;
        bestScore = score;
        best = &relation;
    }
    return best;
}

// ---- the states of a group ----

AdventureMainSystem& QuestGroup::MainSystem() const { return _questManager.MainSystem(); }

/// -1: nothing has been accepted or completed yet.
int QuestGroup::CurrentIndex() const {
    if (_questGroupSchema->curQid < 1) return -1;
    const int index = IndexOfQuest(_questGroupSchema->curQid);
    // All states are worked out by comparing with this index, so a record that names an unknown
    // quest stops here instead of passing for one where nothing has begun.
    if (index < 0)
        throw std::logic_error("quest group " + _questGroupData.name + " has no quest " + std::to_string(_questGroupSchema->curQid));
    return index;
}

/// Quests may ask for each other. One that is asked while it asks has to wait.
bool QuestGroup::Holds(const Quest& quest) const {
    // This answer doesn't touch the flag, so a quest without requirements holds even while another
    // is being asked.
    if (quest.Data().requirements.empty()) return true;
    // Requirements may ask for the state of a quest in this same group, which leads back here. The
    // inner call answers false instead of going round without end. The flag isn't kept per quest,
    // so another quest with requirements gets false meanwhile, too.
    if (isAsked) return false;
    // The destructor clears the flag on every way out, also when the evaluation throws. Left set,
    // it would keep quests with requirements locked.
    struct Asking {
        bool& flag;
        explicit Asking(bool& f) : flag(f) { flag = true; }
        ~Asking() { flag = false; }
    } const asking(isAsked);
    return AdventureConditionChecker::Evaluate(quest.Data().requirements, {MainSystem(), &quest});
}

// The record holds progress for the current step only, so the answer means something for that step
// alone. A step without objectives is done at once.
bool QuestGroup::IsStepDone(const QuestStepData& step) const {
    return std::ranges::all_of(step.objectives, [&](const QuestObjectiveData& objective) {
        return CountObjectiveProgress(objective.id) >= objective.activeTargetCount;
    });
}
bool QuestGroup::IsLastStepDone(const Quest& quest) const {
    const List<QuestStepData>& steps = quest.Data().steps;
    return steps.empty() || GetQuestStepState(quest, steps.back().id) == QuestStepStateType::Done;
}

// An index means something only within its own group; a quest of another one would be compared
// with the wrong neighbours.
static void MustBelong(const QuestGroup& group, const Quest& quest) {
    if (&quest.Group() != &group) throw std::logic_error(quest.Data().name + " is no quest of the group " + group.Data().name);
}

// With quest 2 current and not completed, 0 and 1 are Completed, 2 is InProgress or WaitComplete,
// and 3 onwards are Locked. Once 2 is completed, 3 is Ready if its requirements hold, and 4 stays
// Locked. With nothing accepted yet the current index is -1, which makes quest 0 the next.
QuestStateType QuestGroup::GetQuestState(const Quest& quest) const {
    MustBelong(*this, quest);
    const int current = CurrentIndex(), index = quest.Index();
    if (index < current || (index == current && IsCompleted())) return QuestStateType::Completed;
    if (index == current) return IsLastStepDone(quest) ? QuestStateType::WaitComplete : QuestStateType::InProgress;
    const bool isNext = index == current + 1 && (current == -1 || IsCompleted());
    return isNext && Holds(quest) ? QuestStateType::Ready : QuestStateType::Locked;
}

static size_t StepIndex(const Quest& quest, int32_t stepId) {
    const QuestStepData* step = quest.GetStepData(stepId);
    if (!step) throw std::logic_error("quest " + quest.Data().name + " has no step " + std::to_string(stepId));
    // GetStepData points into this same list, so the difference of the pointers is the index.
    return size_t(step - quest.Data().steps.data());
}

// Only the current step needs its objectives counted: those before it are Done, those after it
// Ready. A quest that hasn't begun, even a locked one, has nothing but Ready steps.
QuestStepStateType QuestGroup::GetQuestStepState(const Quest& quest, int32_t stepId) const {
    MustBelong(*this, quest);
    const int current = CurrentIndex(), index = quest.Index();
    if (index > current) return QuestStepStateType::Ready;
    // This has to come before curStepId is looked up: for an earlier quest it is a step of another
    // one, and after completion it holds StepIdAsCompleted. StepIndex throws for an id that it
    // can't find.
    if (index < current || IsCompleted()) return QuestStepStateType::Done;
    const size_t currentStep = StepIndex(quest, _questGroupSchema->curStepId), step = StepIndex(quest, stepId);
    if (step != currentStep) return step < currentStep ? QuestStepStateType::Done : QuestStepStateType::Ready;
    return IsStepDone(quest.Data().steps[step]) ? QuestStepStateType::Done : QuestStepStateType::InProgress;
}

static const QuestObjectiveData& ObjectiveOf(const Quest& quest, int32_t stepId, int32_t objectiveId) {
    const QuestObjectiveData* objective = quest.GetObjectiveData(stepId, objectiveId);
    if (!objective)
        throw std::logic_error("quest " + quest.Data().name + ", step " + std::to_string(stepId) + " has no objective " +
                               std::to_string(objectiveId));
    return *objective;
}

// Objectives of a step that hasn't begun are called InProgress as well; their progress of 0
// doesn't tell them from a current one without a finished target, only the step's state does.
QuestObjectiveStateType QuestGroup::GetQuestObjectiveState(const Quest& quest, int32_t stepId, int32_t objectiveId) const {
    switch (GetQuestStepState(quest, stepId)) {
        case QuestStepStateType::Ready:
            return QuestObjectiveStateType::InProgress;
        case QuestStepStateType::Done:
            return QuestObjectiveStateType::Done;
        default:
            return CountObjectiveProgress(objectiveId) >= ObjectiveOf(quest, stepId, objectiveId).activeTargetCount
                       ? QuestObjectiveStateType::Done
                       : QuestObjectiveStateType::InProgress;
    }
}
int32_t QuestGroup::GetQuestObjectiveProgress(const Quest& quest, int32_t stepId, int32_t objectiveId) const {
    switch (GetQuestStepState(quest, stepId)) {
        case QuestStepStateType::Ready:
            return 0;
        case QuestStepStateType::Done:
            // The finished targets are cleared when the next step begins, so they can't be counted
            // any more. A done step answers with the full number instead.
            return ObjectiveOf(quest, stepId, objectiveId).activeTargetCount;
        default:
            return CountObjectiveProgress(objectiveId);
    }
}

bool QuestGroup::CanCompleteQuest(const Quest& quest) const {
    const QuestStateType state = GetQuestState(quest);
    // AcceptQuest turns down a quest without steps, so such a quest goes from Ready straight to
    // completed.
    return state == QuestStateType::WaitComplete || (state == QuestStateType::Ready && quest.Data().steps.empty());
}

// Gives the running quest if there is one, else the next, and after the last quest that one as
// Completed. The next may be Locked, so callers have to look at the state, too.
QuestGroup::QuestWithState QuestGroup::GetPlayingQuestWithState() const {
    const int current = CurrentIndex();
    if (current >= 0 && !IsCompleted()) {
        Quest* quest = quests[size_t(current)];
        return {quest, IsLastStepDone(*quest) ? QuestStateType::WaitComplete : QuestStateType::InProgress};
    }
    if (Quest* next = GetQuestAt(current + 1)) return {next, Holds(*next) ? QuestStateType::Ready : QuestStateType::Locked};
    return {GetQuestAt(current), QuestStateType::Completed};
}
Quest* QuestGroup::GetFirstQuestInState(QuestStateType state) const {
    const auto found = std::ranges::find(quests, state, [](const Quest* quest) { return quest->GetState(); });
    return found == quests.end() ? nullptr : *found;
}
// An unknown id gives -1, which lies before every quest. CurrentIndex takes that as an error, the
// completion events as nothing announced yet.
int32_t QuestGroup::IndexOfQuest(int32_t questId) const {
    const Quest* quest = _questManager.GetQuestById(questId);
    return quest ? IndexOfQuest(*quest) : -1;
}

// ---- progress ----

static int32_t ObjectiveIdOf(int32_t progress) { return progress >> 16; }
// One number holds an objective's id in its upper 16 bits and a bit for each finished target in
// the lower 16. Objective 3 with targets 0 and 2 finished is 3 << 16 | 5, and its progress is the
// two bits that are set.
static int32_t FinishedTargets(int32_t progress) { return progress & 0xFFFF; }

int32_t QuestGroup::CountObjectiveProgress(int32_t objectiveId) const {
    const List<int32_t>& progs = _questGroupSchema->curStepObjProgs;
    const auto found = std::ranges::find(progs, objectiveId, ObjectiveIdOf);
    return found == progs.end() ? 0 : std::popcount(uint32_t(FinishedTargets(*found)));
}

bool QuestGroup::AcceptQuest(Quest& quest) {
    // Ready also means that no other quest of this group is under way, so the fields below
    // overwrite nothing that is still needed to go on.
    if (quest.Data().steps.empty() || GetQuestState(quest) != QuestStateType::Ready) return false;
    _questGroupSchema->curQid = quest.Data().questId;
    _questGroupSchema->curStepId = quest.Data().steps[0].id;
    // The seed is kept in the record so that GetCurrentObjectiveTargetContexts chooses the same
    // targets whenever it is asked during this quest.
    _questGroupSchema->randSeed = MersenneTwister::Instance().Next();
    MainSystem().PropagateQuestEvent(quest.Data().questId, AdventureEventType::OnAcceptQuest);
    return true;
}

bool QuestGroup::CompleteQuest(Quest& quest) {
    if (!CanCompleteQuest(quest)) return false;
    // A quest without steps was never accepted, so curQid still names the one before it, or none.
    // No event goes out here: PropagateOnCompleteQuestEvent sends it, and refuses until the quest
    // is Completed.
    _questGroupSchema->curQid = quest.Data().questId;
    _questGroupSchema->curStepId = QuestGroupSchema::StepIdAsCompleted;
    return true;
}

bool QuestGroup::FinishObjectiveTarget(Quest& quest, const QuestObjectiveTargetContext& context) {
    QuestGroupSchema& record = *_questGroupSchema;
    if (!context.stepData || !context.objectiveData) return false;
    const int32_t stepId = context.stepData->id, objectiveId = context.objectiveData->id;
    // Only the step that is current now takes targets. A context gathered before the step moved on
    // is turned down.
    if (GetQuestState(quest) != QuestStateType::InProgress || record.curStepId != stepId) return false;

    const int32_t target = int32_t(1u << (context.activeTargetIdx & 31));
    bool isKnown = false;
    for (int32_t& progress : record.curStepObjProgs) {
        if (ObjectiveIdOf(progress) != objectiveId) continue;
        // Finishing the same target twice changes nothing and sends no event.
        if (FinishedTargets(progress) & target) return false;
        progress |= target;
        isKnown = true;
    }
    // The first finished target of an objective makes its entry: objective 3 with target 1 becomes
    // 3 << 16 | 2. Later ones only add their bits to it.
    if (!isKnown) record.curStepObjProgs.push_back(int32_t(uint32_t(objectiveId) << 16) | target);

    const int32_t questId = quest.Data().questId;
    const bool isStepDone = GetQuestStepState(quest, stepId) == QuestStepStateType::Done;  // by this target, and not by what it sets off
    // This goes out before the step moves on, so listeners still find stepId as the current step,
    // with the new target counted.
    MainSystem().PropagateQuestObjectiveEvent(questId, AdventureEventType::OnFinishQuestObjectiveTarget, stepId, objectiveId);
    if (!isStepDone) return true;

    const List<QuestStepData>& steps = quest.Data().steps;
    const size_t next = StepIndex(quest, stepId) + 1;
    // After the last step nothing moves and nothing is cleared: by the finished targets that stay,
    // the quest is WaitComplete. Without them its objectives would be open again.
    if (next < steps.size()) {
        record.curStepId = steps[next].id;
        record.curStepObjProgs = Empty;
    }
    // The next step, if there is one, is already current by now; the event names the one that was
    // finished.
    MainSystem().PropagateQuestStepEvent(questId, AdventureEventType::OnDoneQuestStep, stepId);
    return true;
}

std::vector<QuestObjectiveTargetContext> QuestGroup::GetCurrentObjectiveTargetContexts(Quest& quest) {
    std::vector<QuestObjectiveTargetContext> contexts;
    const QuestStateType state = GetQuestState(quest);
    const QuestStepData* step = quest.GetStepData(_questGroupSchema->curStepId);
    // A quest that waits for its completion still lists the targets of its last step. In any other
    // state but InProgress the list is empty.
    if ((state != QuestStateType::InProgress && state != QuestStateType::WaitComplete) || !step) return contexts;

    // Starting anew from the stored seed repeats the same draws in the same order. One draw more
    // or less in the loops below would choose other targets for quests already under way.
    MersenneTwister random(_questGroupSchema->randSeed);
    for (const QuestObjectiveData& objective : step->objectives) {
        const int32_t count = int32_t(std::min<size_t>(objective.targets.size(), 32));
        // As many bits as there are active targets, shuffled.
        uint32_t active = uint32_t((uint64_t(1) << std::clamp(objective.activeTargetCount, 0, 32)) - 1);
        // Goes from the last target to the first and swaps each bit with a random one at or below
        // it. With 2 active of 4 the mask begins as 0011; for last 3 and other 1 the bits differ,
        // and flipping both gives 1001. Equal bits need no swap, and the number of set bits stays
        // the same.
        for (int32_t last = count - 1; last >= 0; --last) {
            const int32_t other = random.Next() % (last + 1);
            if ((active >> last & 1) != (active >> other & 1)) active ^= 1u << last | 1u << other;
        }
        int32_t done = 0;
        for (const int32_t progress : _questGroupSchema->curStepObjProgs)
            if (ObjectiveIdOf(progress) == objective.id) done |= FinishedTargets(progress);
        // Counts the active targets only. The finished bits go by this number and not by the place
        // in the list: with the mask 1001, targets 0 and 3 get the numbers 0 and 1.
        int32_t number = 0;
        for (int32_t i = 0; i < count; ++i) {
            if (!(active >> i & 1)) continue;
            const QuestObjectiveTargetData& target = objective.targets[size_t(i)];
            int32_t entityId = 0;
            // Only a dynamic target has its entity looked up here; the others carry 0.
            if (target.type == QuestObjectiveTargetData_Type::DynamicEntity)
                entityId = MainSystem().EntityManager().GetQuestObjectiveTargetDynamicEntityId(quest.Data().questId, step->id, objective.id,
                                                                                               number, random);
            contexts.push_back({&quest, step, &objective, &target, number, number < 16 && (done >> number & 1), entityId});
            ++number;
        }
    }
    return contexts;
}

// ---- completion events ----

bool QuestGroup::CanPropagateOnCompleteQuestEvent(const Quest& quest) const {
    // A propagatedQid of 0 means that nothing was announced yet. After that only quests behind the
    // last announced one may follow.
    const int32_t last = _questGroupSchema->propagatedQid;
    return last == 0 || IndexOfQuest(last) < quest.Index();
}
// Sends the event without noting it. FinishedOnCompleteQuestEvent does that, and until it is
// called the same quest can be announced again.
bool QuestGroup::PropagateOnCompleteQuestEvent(Quest& quest) {
    if (GetQuestState(quest) != QuestStateType::Completed || !CanPropagateOnCompleteQuestEvent(quest)) return false;
    MainSystem().PropagateQuestEvent(quest.Data().questId, AdventureEventType::OnCompleteQuest);
    return true;
}
void QuestGroup::FinishedOnCompleteQuestEvent(const Quest& quest) {
    // The mark only moves forward: noting quest 1 after quest 3 changes nothing, so quests 2 and 3
    // aren't announced again.
    if (IndexOfQuest(_questGroupSchema->propagatedQid) < quest.Index()) _questGroupSchema->propagatedQid = quest.Data().questId;
}

}  // namespace game
