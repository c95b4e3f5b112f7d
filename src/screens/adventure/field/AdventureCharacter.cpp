/*
 * Builds the figures of the adventure field, party heroes as well as bystanders, on top of the
 * battle's Character. Create spawns the model, sets identity and place, gives the actor a bare set
 * of parameters, adds its systems and then hands it to ActorManager. Heroes also get control and
 * camera systems, while the others stroll about a centre or stand still.
 */
#include "screens/adventure/field/AdventureCharacter.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/AnimationSystem.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/view/ActorSounds.h"
#include "battle/show/view/ModelRenderingSystem.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(AdventureCharacter)

namespace {

/// Walks in the row behind the one who leads, or strolls. Nobody here means to fight.
class AdventureCharacterAISystem : public AISystem {
public:
    bool UseAIPattern() const override { return false; }
    void ChangeAIType(int32_t) override {}
    void Apply(const IActor& actor, const AdventureCharacterParam& param) {
        ChangeBehaviorTree(actor.ActorType == ActorType::Hero ? "Adv_Hero_Common" : "Adv_Npc_Common");
        if (actor.ActorType == ActorType::Hero) return;
        // Without a centre, or with a range of 0 or less, there is nowhere to stroll: the AI is
        // switched off and none of the variables below are set.
        if (!param.walkCenterPos || param.walkRange <= 0) return SetEnabled(false);
        SetVariable("walkCenterX", param.walkCenterPos->x);
        SetVariable("walkCenterZ", param.walkCenterPos->z);
        SetVariable("walkRange", param.walkRange);
        SetVariable("sleepTime", param.sleepTime);
        actor.AnimationSystem().SetWalkingState(param.isWalkAnimationMode ? AnimationWalkingState::Walking
                                                                          : AnimationWalkingState::Running);
    }
};

}  // namespace

AdventureCharacter* AdventureCharacter::Create(const AdventureCharacterParam& param) {
    GameObject* object = ModelLoader::SpawnByType(param.race, param.costume);
    if (!object) return nullptr;
    AdventureCharacter& actor = object->Add<AdventureCharacter>();
    object->SetName(param.name);
    actor.ActorType = param.type;
    actor.ActorName = param.name;
    actor.TeamFlag = TeamFlagType::Red;
    actor.CantBeTarget = true;
    actor.IsControllable = param.type == ActorType::Hero;
    // MoveSpeed multiplies by this factor, so 0 would nail the figure to the ground; 0 or less
    // counts as 1.
    actor._speedFactor = param.speedFactor > 0 ? param.speedFactor : 1;
    actor.SetPosition(param.pos);
    actor.LookAt(param.lookPos, true);

    auto schema = std::make_shared<ActorSchema>();
    schema->race = param.race;
    schema->costume = param.costume;
    schema->level = 1;
    auto parameter = std::make_shared<ActorParameter>();
    parameter->SetOwner(&actor);
    parameter->Setup(schema, {});
    actor.SetParameter(parameter);

    actor.AddSystem<game::ActionSystem>();
    actor.AddSystem<game::AnimationSystem>();
    actor.AddSystem<ModelRenderingSystem>();
    actor.AddSystem<ActorSounds>();
    if (param.type == ActorType::Hero) {
        actor.AddSystem<game::ControlSystem>();
        actor.AddSystem<CameraSystem>();
    }
    actor.AddSystem<game::EffectSystem>();
    actor.AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    // Apply reads the actor's type and sets its walking state, so the type and the animation
    // system must be there before it.
    actor.AddSystem<AdventureCharacterAISystem>().Apply(actor, param);
    actor.AnimationSystem().ResetState(AnimationStateType::Stay1, 0);
    actor.ActionSystem().SetDontDestroyAfterDie(true);
    actor.ActionSystem().SetDontValidateActionTarget(true);
    // Registered only now, so that whoever goes through the manager meets an actor with its
    // parameters and systems.
    ActorManager::Instance().Add(actor);
    actor.SetLayer(LayerActor);
    return &actor;
}

void AdventureCharacter::SetPace(float times) {
    // MoveSpeed reads _pace and the animation gets the same number, which keeps the feet from
    // sliding: at 2 both ground and legs go twice as fast.
    if (_pace == times) return;
    _pace = times;
    AnimationSystem().SetSpeedMultiplier(times);
}

}  // namespace game
