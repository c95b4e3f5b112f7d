#pragma once

#include <memory>

#include "battle/rules/actor/GameModeType.h"
#include "battle/rules/ground/PathFinder.h"
#include "core/GameOption.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"

namespace game {

class ActorGroup;
class IActor;

/// What fighters ask of the rules that they fight by. GameMode answers; where there are none, everything is as it stands here.
class BattleRules {
public:
    virtual ~BattleRules() = default;

    GameModeType Type = GameModeType::None;
    virtual bool IsPlayed() const { return false; }
    virtual bool IsEnded() const { return false; }
    virtual float PlayTime() const { return 0; }                          // seconds
    virtual BattleType BattleKind() const { return BattleType::Normal; }  // whose rates count
    /// Of battles that make blows and shields weaker.
    virtual float DamageWeight() const { return 1; }
    virtual float ShieldWeight() const { return 1; }
    virtual bool EnableAutoSkillUse() const { return true; }
    virtual float RpRechargeRate() const { return 1; }
    virtual bool SupportAssembleGroupAI() const { return false; }
    virtual AutoBattleModeType AutoBattleMode() const { return AutoBattleModeType::Manual; }
    virtual AutoBattleModeType GetAutoBattleModeOfActorGroup(const ActorGroup&) const { return AutoBattleMode(); }
    virtual AutoBattleModeType GetAutoBattleModeOfActor(const IActor&) const { return AutoBattleMode(); }
    virtual AISkillUseModeType AiSkillUseMode() const { return AISkillUseModeType::Manual; }
    virtual AIFocusTimeModeType AiFocusTimeMode() const { return AIFocusTimeModeType::Off; }
};

/// The stage as whoever stands on it knows it. There is one kind, Stage, which knows all of them in turn.
class IStage : public Component {
    COMPONENT(IStage, Component)
public:
    /// The loaded scene's, or null.
    static IStage* Current();
    static const BattleRules& CurrentRules();
    /// Whom the player commands, with or without a stage.
    static ActorGroup* PlayerGroup();
    /// The one whom he leads by hand.
    static IActor* PlayerActor();

    NavMeshHeightType navMeshHeightType = NavMeshHeightType::AlwaysZero;

    virtual const BattleRules& Rules() const = 0;
    /// Whom the player commands; null before his heroes have come, and where he only watches. PlayerController steers them.
    virtual const std::shared_ptr<ActorGroup>& ControlGroup() const = 0;
    /// Fog may hide somebody from a side.
    virtual bool IsVisible(TeamFlagType observer, const IActor& target) const = 0;
    /// Delays and moves of this battle. They go by its steps, so a pause holds them and a seed repeats them, and end with their owner.
    virtual Tweens& GetTweens() = 0;
    /// One step of all that belongs to nobody: what waits, the rules, then volumes and whatever else moves, then the objectives. Frames
    /// take it, or whoever steps a battle by hand; the actors' step follows.
    virtual void Step(float seconds) = 0;
};

}  // namespace game
