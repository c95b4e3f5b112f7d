#pragma once

#include <memory>
#include <optional>
#include <span>
#include <typeindex>
#include <utility>
#include <vector>

#include "battle/rules/actor/ActorEvents.h"
#include "battle/rules/actor/ActorParameter.h"
#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/actor/Blackboard.h"
#include "battle/rules/actor/HpBarType.h"
#include "data/LayoutRecords.h"
#include "engine/object/Component.h"

namespace game {

class ActorCmd;
class ActorGroup;
class ModelData;
struct AIOption;
class SpawnPoint;
struct BattleLink;

enum class ActorType : int32_t { Hero, Npc, Prop = 3, AoE, Chest, FragPoint, Tower, Guardian = 50, Minion, Puppet = 100, Invalid = -1 };
const EnumType* EnumNames(const ActorType*);
struct ActorTypeUtil {
    static constexpr bool IsCharacterType(ActorType type) { return type == ActorType::Hero || type == ActorType::Npc; }
    static constexpr bool IsNonCharacterType(ActorType type) { return type >= ActorType::Prop && type <= ActorType::Chest; }
};

/// Marks of an actor, as bits.
enum ActorTag : int32_t {
    EliteActor = 2,
    EscortTargetActor = 8,
    DefenseTargetActor = 16,
    CutsceneActor = 32,
    CampActor = 64,
    ModelViewerActor = 128,
    BreakIntoActor = 256,                                      // somebody else's hero who has come to help
    MinionActor = 1024,                                        // walks the way of its spawn point
    ShownActor = CutsceneActor | CampActor | ModelViewerActor  // they only show themselves
};

/// Whoever can stand, strike and fall: heroes, monsters, things that break. Systems give it what it can do.
class IActor : public Component {
    COMPONENT(IActor, Component)
public:
    // ---- identity ----
    int32_t NetId = 0;
    String ActorName;
    TeamFlagType TeamFlag = TeamFlagType::None;
    game::ActorType ActorType = game::ActorType::Hero;
    bool CantBeTarget = false;
    HpBarType HpBar = HpBarType::Auto;
    int32_t Tag() const { return _tag; }
    void SetTag(int32_t bits) { _tag |= bits; }
    bool HasTag(int32_t bits) const { return (_tag & bits) != 0; }
    /// Yellow is everybody's friend.
    bool IsEnemyOf(const IActor& other) const;
    bool IsTrap() const, IsSwitch() const, IsTreasureBox() const, IsSupply() const;
    bool IsFixture() const { return IsTrap() || IsSwitch() || IsTreasureBox() || IsSupply(); }
    /// Whose command it follows, whom it keeps formation with. One that belongs to none has a group of its own.
    ActorGroup& Group();
    bool HasGroup() const { return _group != nullptr; }
    void SetGroup(std::shared_ptr<ActorGroup> group) { _group = std::move(group); }

    // ---- who steers ----
    bool IsControllable = false;
    /// The player steers this one now.
    bool IsControlled() const;
    /// Every change of a battle's state is a command. It takes effect now, or, where a server decides, some frames later: nobody may read
    /// the result right after the call. Commands for actors that others steer are dropped.
    void Exec(ActorCmd* cmd);
    /// To whoever decides in its place; null: it decides here.
    void SetLink(BattleLink* link) { _link = link; }
    bool HasControlAuthority() const;
    /// All that it has done in this step goes out together.
    void SendCommands();

    /// Never null; an actor whose record wasn't set has an empty one.
    const ActorParameter& Parameter() const { return *_parameter; }
    ActorParameter& ChangeParameter() { return *_parameter; }
    void SetParameter(Ptr<ActorParameter> parameter);
    game::ModelData& ModelData() const;
    game::Blackboard& Blackboard() const { return _blackboard; }
    float Radius() const, Height() const;

    // ---- systems ----
    /// The one of that class; made when there is none.
    template <class T>
    T& AddSystem() {
        for (const auto& [type, system] : _systems)
            if (type == typeid(T)) return static_cast<T&>(*system);
        auto made = std::make_unique<T>();
        T& system = *made;
        _systems.emplace_back(typeid(T), std::move(made));
        // The latest that fits a place has it.
        if constexpr (std::is_base_of_v<IAnimationSystem, T>) _animation = &system;
        if constexpr (std::is_base_of_v<IRenderingSystem, T>) _rendering = &system;
        if constexpr (std::is_base_of_v<ISoundSystem, T>) _sound = &system;
        if constexpr (std::is_base_of_v<IAISystem, T>) _ai = &system;
        if constexpr (std::is_base_of_v<IEffectSystem, T>) _effect = &system;
        if constexpr (std::is_base_of_v<IActionSystem, T>) _action = &system;
        if constexpr (std::is_base_of_v<ISkillSystem, T>) _skill = &system;
        if constexpr (std::is_base_of_v<IConditionSystem, T>) _condition = &system;
        if constexpr (std::is_base_of_v<IControlSystem, T>) _control = &system;
        if constexpr (std::is_base_of_v<ISummonMaster, T>) _summon = &system;
        system.Init(*this);
        return system;
    }
    template <class T>
    T* FindSystem() const {
        for (const auto& [type, system] : _systems)
            if (auto* found = dynamic_cast<T*>(system.get())) return found;
        return nullptr;
    }
    IAnimationSystem& AnimationSystem() const { return *_animation; }
    IRenderingSystem& RenderingSystem() const { return *_rendering; }
    ISoundSystem& SoundSystem() const { return *_sound; }
    IAISystem& AISystem() const { return *_ai; }
    IEffectSystem& EffectSystem() const { return *_effect; }
    IActionSystem& ActionSystem() const { return *_action; }
    ISkillSystem& SkillSystem() const { return *_skill; }
    IConditionSystem& ConditionSystem() const { return *_condition; }
    IControlSystem& ControlSystem() const { return *_control; }
    ISummonMaster& SummonMaster() const { return *_summon; }
    ActorEvents& Events() { return _events; }

    // ---- the tick ----
    /// One tick of the actor. Whoever steps a battle by hand calls it; otherwise the world's frames do.
    virtual void UpdateByTime(float seconds);
    /// Says whether time passes for this actor now: pauses, cutscenes.
    Func<bool()> TimeUpdateChecker;

    // ---- where ----
    virtual Vec3 Position() const;
    virtual void SetPosition(Vec3 position);
    float Angle() const;
    void SetLayer(int layer);
    void Show();
    void Hide();

    // ---- how it moves ----
    virtual float MoveSpeed() const { return 0; }
    /// From one blow to the next.
    virtual float GetAttackDelay(AnimationStateType) const { return 0; }
    virtual bool HasState(AnimationStateType) const { return false; }
    virtual Vec3 CenterPos() const { return Position(); }
    virtual void LookAt(Vec3 /*position*/, bool /*force*/) {}
    Vec3 Forward() const;
    /// Whether it may notice somebody there. Whoever stands fast sees only as far as he was turned to.
    virtual bool IsInSight(const IActor& target) const { return AISystem().IsInSight(target); }

    // ---- what it has left ----
    float FixedMaxHp = 0, FixedMaxMp = 0, FixedMaxRp = 0;  // above 0: in place of what its abilities give
    float MaxHp() const { return FixedMaxHp > 0 ? FixedMaxHp : float(Parameter().MaxHp()); }
    float MaxMp() const { return FixedMaxMp > 0 ? FixedMaxMp : float(Parameter().MaxMp()); }
    float MaxRp() const { return FixedMaxRp > 0 ? FixedMaxRp : float(Parameter().MaxRp()); }
    bool IsImmortal = false, IsNoMpLose = false;
    float CurHp() const { return IsImmortal ? MaxHp() : _curHp; }
    float CurMp() const { return IsNoMpLose ? MaxMp() : _curMp; }
    float CurRp() const { return _curRp; }
    void SetCurHp(float value);
    void SetCurMp(float value);
    void SetCurRp(float value);
    float CurHpRatio() const { return MaxHp() > 0 ? CurHp() / MaxHp() : 0; }
    float CurMpRatio() const { return IsDead() || MaxMp() <= 0 ? 0 : CurMp() / MaxMp(); }
    float CurRpRatio() const { return IsDead() || MaxRp() <= 0 ? 0 : CurRp() / MaxRp(); }
    float CurAllShield() const;
    /// What was really added. A resulting value (`hpRet` above 0) goes before the amount.
    float IncreaseHp(float amount, float hpRet = 0);
    float IncreaseMp(float amount);
    float IncreaseRp(float amount);
    /// What shields and health lost. Nobody is hurt before a battle plays and after it is decided.
    float ApplyDamage(float shieldDmg, float hpDmg, float hpRet = 0);
    /// Draws whether this one dodges a blow.
    bool ApplyEvade(const IActor& attacker);
    /// Draws whether this one shrugs a condition off.
    bool ApplyConditionIgnore(ActorConditionType type) const;

    // ---- what its stage wants of it ----
    int32_t AIAggressionTactics = 2, AITargetTactics = 1;
    bool AIHalfCoolDown = false, AINoDead = false, AIUseUltimateSkill = false, AIForbidTargetingFromFriendSkill = false;
    String AIActorKey = Empty;
    void SetAIOptions(std::span<const AIOption> options);

    // ---- what it counts for where something is held against it ----
    int32_t BattlePoint = 0;  // for whoever fells it
    int32_t DecLifeAmt = 0;   // lost when it gets through

    // ---- its place on the stage: set by the stage's rules, read by its mind ----
    Ref<game::SpawnPoint> SpawnPoint;     // from which it came, or nobody's
    std::optional<int32_t> SpawnGroup;    // of those who came together
    int32_t LastArrivedWayPointIdx = -1;  // how far it has got on the stage's way; -1: it hasn't set out
    /// It may follow its target again; before, it has just gone back to whom it guards.
    bool CheckFollowTargetDelay() const { return _targetFollowDelay <= 0; }
    void SetFollowTargetDealy(float seconds) { _targetFollowDelay = seconds; }
    /// The same for the point that it keeps.
    bool CheckKeepPointDelay() const { return _keepPointDelay <= 0; }
    void SetKeepPointDelay(float seconds) { _keepPointDelay = seconds; }
    /// Whether the stage's triggers take notice of it: by itself only a hero who leads, or any of them when nobody is left to fight.
    bool CanInvokeTrigger() const;
    void SetCanTriggerInvokerDelegate(Func<bool(const IActor&)> rule) { _canInvokeTrigger = std::move(rule); }

    // ---- life ----
    virtual bool IsDead() const { return false; }
    virtual void Dead(IActor* /*killer*/) {}
    virtual void Revive(float /*hp*/) {}
    /// Seconds from now; 0: at once.
    virtual void DestroyActor(float delay) = 0;

protected:
    void OnUpdate() override;

private:
    int32_t _tag = 0;
    bool MayHave(int32_t raceTag) const;

    Ptr<ActorParameter> _parameter;
    BattleLink* _link = nullptr;
    std::vector<ActorCmd*> _pending;  // for the link
    std::shared_ptr<ActorGroup> _group;
    Func<bool(const IActor&)> _canInvokeTrigger;
    float _curHp = 0, _curMp = 0, _curRp = 0, _evadeDelay = 0, _targetFollowDelay = 0, _keepPointDelay = 0;
    std::vector<std::pair<std::type_index, std::unique_ptr<ActorSystem>>> _systems;
    ActorEvents _events;
    IAnimationSystem* _animation;
    IRenderingSystem* _rendering;
    ISoundSystem* _sound;
    IAISystem* _ai;
    IEffectSystem* _effect;
    IActionSystem* _action;
    ISkillSystem* _skill;
    IConditionSystem* _condition;
    IControlSystem* _control;
    ISummonMaster* _summon;
    mutable Ref<game::ModelData> _modelData;
    mutable game::Blackboard _blackboard;

public:
    IActor();
    ~IActor() override;
};

}  // namespace game
