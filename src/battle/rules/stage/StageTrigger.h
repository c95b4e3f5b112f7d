#pragma once

#include "battle/rules/stage/StageVolume.h"
#include "core/RecordBasics.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"

namespace engine {
struct EnumType;
}

namespace game {

/// The script of a stage: what has to happen, and what comes of it. With a collider on its object it also knows who stands there.
///
/// A condition that was met counts until the trigger fires; standing in a volume counts only at the moment in which it can fire. Actions
/// run from the last to the first. What only shows registers its kinds of actions on its own side.
class StageTrigger : public Component {
    COMPONENT(StageTrigger, Component)
public:
    enum class ConditionOpType : int32_t { All, Any };
    enum class ConditionType : int32_t {
        Enter,
        SpawnPointClear,
        SpawnPointGroupClear,
        WaveStart,
        Exit,
        CreateActorPointClear,
        CutsceneBegin,
        CutsceneEnd,
        CreateActorPointHp,
        EnterAI,
        SpawnPointHp,
        PlayerGroupHp,
        TriggerInvoke
    };
    enum class ActionType : int32_t {
        None,
        Animation,
        Reserved_01,
        ActivateSpawnPoint,
        Deactivate,
        SpawnManually,
        CutsceneEvent = 7,
        CreateActor = 10,
        Activate,
        DeactivateSpawnPoint,
        Reserved_02,
        SetActorAI,
        MakeVictory,
        MakeDefeat,
        DisableVictoryObjective,
        DisableDefeatObjective,
        EnableAI,
        DisableAI,
        SelfDestruct,
        SetForcedCameraTarget,
        SetTintColor,
        PlayEffectAtTargetPosition,
        ExpiresSpawnPoint,
        ActivateDamageArea,
        DeactivateDamageArea,
        EnableCantBeTarget,
        DisableCantBeTarget,
        ActivateMovingPlatform = 50,
        DeactivateMovingPlatform,
        PlayAnimator = 400,
        PlayMusic = 410,
        PlayEmissionAnimation = 412
    };

    /// What the parameters mean depends on the type: see TriggerKinds.cpp.
    struct TriggerCondition {
        ConditionType type = ConditionType::Enter;
        bool boolParameter = false;
        Ref<GameObject> objParameter;
        int32_t intParameter = 0;
        float floatParameter = 0;
        String strParameter;

        int32_t checkSpawnPointCount = 0;  // of the group: not cleared yet
        bool isOver = false;               // met once, and never again
        static const RecordType Type;
    };
    struct TriggerAction {
        ActionType type = ActionType::None;
        float delay = 0;
        Ref<GameObject> objParameter;
        float floatParameter = 0;
        int32_t intParameter = 0;
        String strParameter;
        bool boolParameter = false, boolParameter2 = false;
        Color colorParameter;

        /// Null when the target is of another kind, and nothing happens.
        template <class T>
        T* GetObject() const {
            return objParameter ? objParameter->Get<T>() : nullptr;
        }
        static const RecordType Type;
    };

    int32_t guid = 0;
    List<Ref<StageTrigger>> prerequisiteTriggers;  // which have fired before
    ConditionOpType op = ConditionOpType::All;
    List<TriggerCondition> conditions = Empty;
    List<TriggerAction> actions = Empty, cooltimeActions = Empty;
    bool useRequiredHeroCount = false;
    int32_t requiredHeroCount = -1;  // exactly so many living heroes inside
    float cooltime = 0;              // seconds until it can fire again; 0: not before a volume condition arms it

    /// While the layout is found: it sees the spawn points before it.
    void Init();
    /// The player's heroes are there.
    void LateInitOnStartBattle();

    /// A condition that listens was met.
    void Meet();
    /// False: not yet.
    bool Invoke();
    /// A server says that it has fired.
    void InvokeByServer();
    /// As a server tells it to one who comes later, `ago` seconds after it has fired: only what lasts is done again, and nobody is sent
    /// for.
    void SyncWithServer(bool triggered, float ago);
    /// For the rest of the battle: what it would have brought is switched off, too.
    void Deactivate();

    bool IsTriggered() const { return _isTriggered; }
    int32_t TriggeredCount() const { return _triggeredCount; }
    int32_t ConditionPendingCount() const { return _conditionPendingCount; }
    int GetHeroCountInArea() const;

    Event<StageTrigger&> Invoked;

private:
    void UpdateVolume();
    void OnEntered(const IActor& actor);
    void OnStay(const IActor& actor);
    void OnLeft(const IActor& actor);
    void TryInvoke(const IActor& actor, const TriggerCondition& condition);
    void Execute(const List<TriggerAction>& list);
    void ArmAgain(float seconds);

    StageVolume _volume;
    bool _isInited = false, _isLateInited = false, _isTriggered = false;
    int32_t _triggeredCount = 0, _conditionPendingCount = 0;
};
const EnumType* EnumNames(const StageTrigger::ConditionOpType*);
const EnumType* EnumNames(const StageTrigger::ConditionType*);
const EnumType* EnumNames(const StageTrigger::ActionType*);

/// One kind of action, registered beside what it does:
///
///     const TriggerActionKind music(StageTrigger::ActionType::PlayMusic, [](StageTrigger&, const auto& action) { ... });
struct TriggerActionKind {
    using Run = void (*)(StageTrigger& trigger, const StageTrigger::TriggerAction& action);
    TriggerActionKind(StageTrigger::ActionType type, Run run);
    static Run Find(StageTrigger::ActionType type);
    /// Where a server decides it is asked for these, and waits for their delay itself.
    static bool IsAskedFor(StageTrigger::ActionType type);
    /// Whoever comes later must find it done; the rest was for those who were there.
    static bool Lasts(StageTrigger::ActionType type);
};

/// One kind of condition: listens to whatever meets it. False: there is nothing to listen to.
struct TriggerConditionKind {
    using Watch = bool (*)(StageTrigger& trigger, StageTrigger::TriggerCondition& condition);
    TriggerConditionKind(StageTrigger::ConditionType type, Watch watch);
    static Watch Find(StageTrigger::ConditionType type);
    static constexpr bool IsOfVolume(StageTrigger::ConditionType type) {
        using enum StageTrigger::ConditionType;
        return type == Enter || type == Exit || type == EnterAI;
    }
};

}  // namespace game
