#pragma once

#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "battle/actor/ActorEvents.h"
#include "battle/actor/ActorParameter.h"
#include "battle/actor/ActorSystem.h"
#include "data/LayoutRecords.h"
#include "engine/object/Component.h"

namespace game {

class ModelData;

enum class ActorType : int32_t { Hero, Npc, Prop = 3, AoE, Chest, FragPoint, Tower, Guardian = 50, Minion, Puppet = 100, Invalid = -1 };
struct ActorTypeUtil {
    static constexpr bool IsCharacterType(ActorType type) { return type == ActorType::Hero || type == ActorType::Npc; }
    static constexpr bool IsNonCharacterType(ActorType type) { return type >= ActorType::Prop && type <= ActorType::Chest; }
};

/// Marks of an actor, as bits.
enum ActorTag : int32_t { CutsceneActor = 32, CampActor = 64, ModelViewerActor = 128 };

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
    int32_t Tag() const { return _tag; }
    void SetTag(int32_t bits) { _tag |= bits; }
    bool HasTag(int32_t bits) const { return (_tag & bits) != 0; }
    /// Yellow is everybody's friend.
    bool IsEnemyOf(const IActor& other) const;

    /// Never null; an actor whose record wasn't set has an empty one.
    const ActorParameterBase& Parameter() const { return *_parameter; }
    void SetParameter(Ptr<ActorParameterBase> parameter) { _parameter = std::move(parameter); }
    game::ModelData& ModelData() const;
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
    Ptr<ActorParameterBase> _parameter;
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

public:
    IActor();
};

}  // namespace game
