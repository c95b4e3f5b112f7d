#pragma once

#include "battle/rules/actor/AnimationState.h"
#include "engine/base/String.h"
#include "engine/object/Event.h"

namespace engine {
class GameObject;
}

namespace game {

class AreaOfEffect;
class IActor;
class Projectile;
class Skill;
struct ShakeInfo;
struct UserCommand;
struct WarningInfo;
enum class ActorAbilityType : int32_t;
enum class ActorConditionType : int32_t;
enum class ActorStackType : int32_t;

namespace ActionArg {
struct Header;
struct Hit;
}  // namespace ActionArg

/// A blow, as it arrived.
struct DamageInfo {
    IActor* attacker = nullptr;  // may be gone
    int32_t skillType = 0;
    int32_t hitType = 0;  // HitTypeDefine bits
    int32_t amount = 0;
    bool isCritical = false;
    int32_t damageType = 0;  // DamageType bits
    int32_t defended = 0;    // what defence and shields kept away
};
struct HealInfo {
    IActor* invoker = nullptr;
    float amount = 0;
    bool isPotion = false;
    int32_t flag = 0;  // HealCmdFlag bits
};
/// An ability that somebody has raised or lowered for a while.
struct BuffInfo {
    IActor* invoker = nullptr;
    int32_t skillType = 0;
    ActorAbilityType ability;
    float amount = 0;
    bool isForOne = false;  // whoever gave it couldn't have reached several
};

/// An event that is told in every step. Whoever listens stays as long as the actor, so a call has nothing to look after.
template <class... Args>
class UpdateEvent {
public:
    template <class F>
    void Add(F handler) {
        handlers.push_back(std::make_unique<Of<F>>(std::move(handler)));
    }
    void operator()(Args... args) const {
        const size_t count = handlers.size();
        size_t next = 0;
        while (next < count)  // after a failure with the one behind it
            Guarded("actor's update", [&] {
                while (next < count) handlers[next++]->Call(args...);
            });
    }

private:
    struct Handler {
        virtual ~Handler() = default;
        virtual void Call(Args... args) = 0;
    };
    template <class F>
    struct Of final : Handler {
        explicit Of(F&& call) : call(std::move(call)) {}
        void Call(Args... args) override { call(args...); }
        F call;
    };
    std::vector<std::unique_ptr<Handler>> handlers;
};

/// Everything that happens to one actor. Its systems do their share of each tick here; the screen, the opponents' minds and the
/// statistics listen.
struct ActorEvents {
    UpdateEvent<> Update;                                      // every tick, before any time passes
    UpdateEvent<float, bool> TimeUpdate;                       // seconds, and whether time passes for this actor
    UpdateEvent<> BeginLateUpdate, LateUpdate, EndLateUpdate;  // each for all actors before the next

    Event<IActor&, AnimationStateType, AnimationStateType> AnimationStateChanged;  // from, to
    Event<IActor&, const ActionArg::Header&> ActionArgExecuted;
    Event<IActor&, IActor*> Died;  // by whom
    Event<IActor&> Revived, Destroyed, Showed, Hided, HpChanged, MpChanged, RpChanged;
    Event<IActor&, IActor&> Kill;  // whom
    Event<IActor&> PotionGained;   // from one whom he has beaten
    Event<IActor&, int32_t> BattlePointBoosted;
    Event<IActor&, int> LayerChanged;

    // ---- blows and help ----
    Event<IActor&, IActor&, const DamageInfo&> Attack;  // whom
    Event<IActor&, const DamageInfo&> Damaged, DamageIgnored;
    Event<IActor&, const DamageInfo&, ActorConditionType> NoDamagedByCondition;
    Event<IActor&, IActor*, int32_t> Evaded;  // whose blow, HitTypeDefine
    Event<IActor&, const HealInfo&> Healed;
    Event<IActor&, IActor&, const HealInfo&> Heal;  // whom
    Event<IActor&, float> HpExploited, HpDrained, HpLosed, MpDrained, MpLosed, MpRecorvered;
    Event<IActor&, const BuffInfo&> BuffAdded;
    Event<IActor&, IActor&, const BuffInfo&> BuffAddedToTarget;

    // ---- skills ----
    Event<IActor&, Skill&> SkillUse;
    Event<IActor&, Skill&> SkillDone, AutoSkillUsed;  // by itself
    Event<IActor&, Skill&, int32_t> SkillGradationDone;
    Event<IActor&, ActorStackType, IActor*, int32_t> StackAdded, StackRemoved;
    Event<IActor&, IActor*, ActorConditionType> ConditionAdded, ConditionIgnored;
    Event<IActor&, IActor&, ActorConditionType> ConditionGave;
    Event<IActor&, ActorConditionType> ConditionRemoved;
    Event<IActor&, IActor&> Summoned, SlaveDied;

    // ---- for the eye ----
    Event<IActor&> Entered;                       // makes his entrance
    Event<IActor&, const String&> Said;           // the text's key
    Event<IActor&, const ShakeInfo&> Shook;       // the ground, for whoever watches him
    Event<IActor&, Projectile&> ProjectileFired;  // they have events of their own
    Event<IActor&, AreaOfEffect&> AreaCreated;
    Event<IActor&, const WarningInfo&> WarningInfoAdded, WarningInfoRemoved;
    Event<GameObject&> EffectSpawned, EffectDespawned;

    // ---- who means whom ----
    Event<IActor&, IActor*> LockOn, LockedOn;  // null: no longer
    Event<IActor&, const UserCommand&> UserCommand;
};

}  // namespace game
