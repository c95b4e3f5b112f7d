/*
 * Puts extra figures beside an actor when a step of his animation asks for them. Both kinds of
 * step go through one function that spawns the model, makes it a character that can't be a target
 * and gives it the systems to move, sound and show effects. A passing figure is then simply timed
 * to go, while a clone gets one more system that follows its master's events until its time or his
 * life ends.
 */
#include "battle/rules/actor/AnimationSystem.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/view/ActorSounds.h"
#include "battle/show/view/ModelRenderingSystem.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/object/GameObject.h"
#include "engine/record/Record.h"

// Whom an action shows beside its actor. They are only seen: nobody can strike them, and their blows hurt nobody.

namespace game {
namespace {

/// Null when there is no such figure.
Character* Invite(IActor& body, const String& modelName, int32_t costume, Vec3 offset, AnimationStateType startState) {
    GameObject* object = ModelLoader::SpawnByModelName(modelName, costume);
    if (!object) return nullptr;
    // Without colliders, and with CantBeTarget below, the guest is only scenery for the fight
    // although it carries a team flag.
    object->GetOrAdd<ModelData>().DisableColliders();
    Character& guest = object->Add<Character>();
    guest.ActorType = ActorType::Npc;
    guest.TeamFlag = body.TeamFlag;
    guest.CantBeTarget = true;
    // The offset is in the actor's own axes: a guest placed at his side stays at that side
    // whichever way he faces.
    guest.SetPosition(body.Position() + Rotate(body.Object().Rotation(), offset));
    object->SetRotation(body.Object().Rotation());
    guest.AddSystem<AnimationSystem>();
    guest.AddSystem<ModelRenderingSystem>();
    guest.AddSystem<ActorSounds>();
    guest.AddSystem<ActionSystem>();
    guest.AddSystem<EffectSystem>();
    // The systems must be there before the first state is set, since that state belongs to one of
    // them. None means the plain standing pose.
    guest.AnimationSystem().ResetState(startState == AnimationStateType::None ? AnimationStateType::Stay1 : startState, 0);
    guest.SetLayer(body.Object().Layer());
    // When time is stepped by hand, the guest gets its seconds from those same steps and so keeps
    // pace with the battle.
    if (BattleManualUpdator::IsActivating())
        BattleManualUpdator::Instance().ActorsStepped.Add(&guest, [&guest](float seconds) { guest.UpdateByTime(seconds); });
    return &guest;
}

}  // namespace

/// An image of somebody: it does his second skill with him, and goes when its time is over or he falls.
class CloneSystem : public ActorSystem {
public:
    void Init(IActor& actor) override { _body = &actor; }
    // Needs _body, so Init must have run before.
    void SetInfo(IActor& master, float lifeTime) {
        _lifeTime = lifeTime;
        // Time counts only in updates that let it pass; a held moment doesn't shorten the clone's
        // life.
        _body->Events().TimeUpdate.Add([this](float seconds, bool passes) {
            if (passes && (_lifeTime -= seconds) <= 0) Leave();
        });
        master.Events().Died.Add(_body, [this](IActor&, IActor*) { Leave(); });
        master.Events().Destroyed.Add(_body, [this](IActor&) { Leave(); });
        // Only the second skill is copied. The clone first turns the way its master faces now, as
        // he may have turned since it was made.
        master.Events().AnimationStateChanged.Add(_body, [this](IActor& who, AnimationStateType, AnimationStateType next) {
            if (next != AnimationStateType::Skill2) return;
            _body->LookAt(_body->Position() + who.Forward(), false);
            _body->AnimationSystem().ChangeState(next);
        });
    }

private:
    void Leave() {
        // Several events can end a clone, and the time update goes on after zero, so the flag lets
        // only the first call through. The body stays as long as its dissolving takes, but at
        // least 0.01 seconds.
        if (!std::exchange(_destroyed, true)) _body->DestroyActor(std::max(0.01f, _body->RenderingSystem().Dissolve("die")));
    }

    IActor* _body = nullptr;
    float _lifeTime = 0;
    bool _destroyed = false;
};

namespace ActionArg {

/// Somebody stands beside him for a moment.
struct CreateCharacter : Header {
    int32_t raceType = 0;  // 0: the model says who
    String modelName = Empty;
    AnimationStateType startState = AnimationStateType::None;
    float duration = 0, showDelay = 0;
    Vec3 offset;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override {
        const RaceData* race = raceType ? RowOf::Race(raceType) : nullptr;
        // Only a sidekick wears the costume number of the actor; another race, or a figure known
        // by its model name alone, gets 0.
        const int32_t costume = race && race->IsSideKick() ? body.Parameter().Schema()->costume : 0;
        Character* guest = Invite(body, race ? race->modelName : modelName, costume, offset, startState);
        if (!guest) return;
        // Both times start here: a duration of 2 with a showDelay of 0.5 leaves the guest 1.5
        // seconds in sight.
        guest->DestroyActor(std::max(duration, 0.01f));
        if (showDelay <= 0) return;
        guest->RenderingSystem().SetEnabled(false);
        guest->GetWorld().GetTweens().After(guest, showDelay, [guest] { guest->RenderingSystem().SetEnabled(true); });
    }
};

/// His image stays there.
struct CreateClone : Header {
    AnimationStateType startState = AnimationStateType::None;
    Vec3 offset;
    float duration = 10;
    static const RecordType Type;

protected:
    void OnExecute(IActor& body) const override {
        Character* image = Invite(body, body.ModelData().modelName, body.Parameter().Schema()->costume, offset, startState);
        if (image) image->AddSystem<CloneSystem>().SetInfo(body, duration);
    }
};

// A new field of these steps has to be listed here as well, as the present ones are.
RECORD_OF(CreateCharacter, Header, raceType, modelName, startState, duration, offset, showDelay)
RECORD_OF(CreateClone, Header, startState, offset, duration)

namespace {

const ActionKind<CreateCharacter> createCharacter("CreateCharacter");
const ActionKind<CreateClone> createClone("CreateClone");

}  // namespace
}  // namespace ActionArg
}  // namespace game
