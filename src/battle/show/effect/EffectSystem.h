/*
 * Holds, for one actor, the effects now shown on it, and offers the calls through which more are
 * asked for or ended. Effects are filed by how they are found again: in plain lists, as loops
 * beside the data that limits them, by action key or condition type, and in single slots where one
 * is enough. The handles point to pooled instances that are used again after their end, so none
 * may be relied on past that. The switch for buff marks is static and thus shared; the rest
 * belongs to one object.
 */
#pragma once

#include <vector>

#include "battle/rules/actor/ActorSystem.h"
#include "battle/show/view/LookArg.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"

namespace game {

// Named only: the members hold both through Ref, so whoever includes this header needn't see their
// definitions.
class PoolingEffect;
class WarningMarkEffect;

/// Shows what happens to an actor and what it does: blows, healing, marks over its head, and the effects that its animations call for.
class EffectSystem : public IEffectSystem {
public:
    void Init(IActor& actor) override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override;
    // Just stores the flag; an effect that is already playing isn't touched by the call.
    void SetNoEffectOnDie(bool value) override { _noEffectOnDie = value; }
    void PlayEffect(const ActionArg::Effect& arg) override;
    GameObject* PlayEffect(const String& path, bool worldSpace) override;
    void StopEffect(const String& name, bool immediate) override;
    void StopAllEffectForcefully() override;
    void PlayBuffDebuffMarkEffect(bool isBuff) override;
    void Clear() override;

    /// Marks of buffs over all heads; off while a story tells something else.
    static bool ShowBuffDebuffMark() { return marks->areShown; }
    static void SetShowBuffDebuffMark(bool value) { marks->areShown = value; }

private:
    struct Marks {
        bool areShown = true;
    };
    static inline PerWorld<Marks> marks;

    using LoopOption = ActionArg::Effect::LoopOption;
    // One looping effect together with the data that its end may depend on, so that dropping the
    // entry drops both.
    struct LoopingState {
        LoopOption option = LoopOption::CurState;
        float maxLifeTime = 0, lifeTime = 0;
        // Not owned, like bindingSkill below: the list must outlive the entry.
        const List<AnimationStateType>* multiStates = nullptr;
        int32_t abilityType = -1, uniqueBuffId = 0;
        const Skill* bindingSkill = nullptr;
        int32_t gradationIdx = 0;
        Ref<PoolingEffect> effect;
    };

    bool CanPlay() const;
    GameObject* FindBone(std::string_view name) const;
    bool Prolong(const String& path);
    void Place(PoolingEffect& effect, const ActionArg::Effect& arg) const;
    void AddLoop(PoolingEffect& effect, const ActionArg::Effect& arg);
    void FollowBuff(LoopingState& loop, int32_t opIdx) const;
    template <class Ends>
    void StopLoops(const Ends& ends, bool forcefully = false);
    void LeaveNoTrace();

    void OnTimeUpdate(float seconds);
    void RefreshMoveSpeedEffect();
    void ShowHit(int32_t hitType, int32_t damageType);
    void ShowCondition(ActorConditionType type);
    void HideCondition(ActorConditionType type);
    void ShowWarning(const WarningInfo& info);
    void HideWarning(const WarningInfo& info);
    void ShowAbsorbed(IActor& from, const ActionArg::Absorb& arg);
    void ShowHeld(IActor& whom, const ActionArg::Absorb& arg, bool holds);
    void ShowDice(int32_t face);
    void RefreshFury();
    // Takes the handle by reference, so that it can change the caller's member and not just the
    // effect behind it.
    static void Detach(Ref<PoolingEffect>& effect, bool immediate = true);

    IActor* _body = nullptr;
    bool _enabled = true, _hided = false, _noEffectOnDie = false;
    std::vector<Ref<PoolingEffect>> _managedEffects, _unmanagedEffects;  // from action data, and by path
    std::vector<LoopingState> _loopingEffects;
    Dict<String, Ref<WarningMarkEffect>> _warningMarkEfts;  // by the key of their action
    Ref<PoolingEffect> _moveSpeedChangeEffect, _buffMarkEffect, _furyEffect;
    Dict<int32_t, Ref<PoolingEffect>> _conditionEffects;                     // by ActorConditionType
    std::vector<std::pair<const IActor*, Ref<PoolingEffect>>> _heldEffects;  // on those whom he draws from
    float _lastMoveSpeedRate = 0;
    int32_t _furyStacks = 0;
};

}  // namespace game
