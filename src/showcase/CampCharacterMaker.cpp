/*
 * Builds the characters that are put on show outside a battle, together with the side kicks that
 * accompany them. The maker spawns a model, gives it parameters and systems, lets CampModel set
 * the starting pose, and registers it with the ActorManager. Side kicks are made last, from the
 * hero's race data, and are bound to the finished hero. From then on they copy his layer,
 * animation and visibility through his events, and their place through their own update.
 */
#include "showcase/CampCharacterMaker.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/AnimationSystem.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/show/effect/EffectSystem.h"
#include "battle/show/view/ActorSounds.h"
#include "battle/show/view/ModelRenderingSystem.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/tables/SceneTables.h"
#include "showcase/CampCharacterAISystem.h"
#include "ui/resource/OwnLook.h"

namespace game {
namespace {

constexpr float PoseSettles = 0.2f;  // seconds until a tactics pose can be looked at

// The parameter shares the caller's schema rather than a copy of it, so the schema must not be
// null and later changes to it are seen by both.
Ptr<ActorParameter> ParameterOf(Ptr<ActorSchema> schema, int32_t equipPresetIdx) {
    auto parameter = std::make_shared<ActorParameter>();
    ActorParameterBase::SetupParam setup;
    setup.equipPresetIdx = equipPresetIdx;
    parameter->Setup(std::move(schema), setup);
    return parameter;
}

/// What its animations sound and look like. Nobody is there to be hit.
void AddPerformance(Character& hero, bool withActions) {
    hero.AddSystem<ActorSounds>();
    hero.AddSystem<EffectSystem>();
    if (!withActions) return;
    hero.AddSystem<ActionSystem>();
    // The AI given to heroes on show returns no target unless a lock-on is asked for, so actions
    // must be able to play without a valid one.
    hero.ActionSystem().SetDontValidateActionTarget(true);
}

// Makes one side kick in the master's costume, with the master's param for pose and tag. It does
// not go through Attach, so a side kick gets no AI system and no side kicks of its own.
void AddSideKick(Character& master, int32_t raceType, const CampActorCreateParam& param) {
    const int32_t costume = param.schema->costume;
    GameObject* object = ModelLoader::SpawnByType(raceType, costume);
    // Without a model the master simply stands alone.
    if (!object) return;
    auto schema = std::make_shared<ActorSchema>();
    schema->race = raceType;
    schema->costume = costume;
    Character& made = object->Add<Character>();
    made.SetParameter(ParameterOf(std::move(schema), 0));
    made.AddSystem<AnimationSystem>();
    made.AddSystem<ModelRenderingSystem>();
    AddPerformance(made, true);
    made.AddSystem<CampModelSideKick>().SetMaster(master, param.createType);
    made.AddSystem<CampModel>().Apply(param);
    made.SetTag(param.tag);
    ActorManager::Instance().Add(made);
}

}  // namespace

// The preset equipment is taken over only when the costume matches: if the own hero wears costume
// 1 and costume 2 is asked for, presetEquips stays empty.
CampActorCreateParam CampActorCreateParam::CreateModelViewerParam(int32_t raceType, int32_t costumeType) {
    auto schema = std::make_shared<ActorSchema>();
    schema->race = raceType;
    schema->costume = costumeType;
    // The company's own hero, as he is today, has in his hand what he wears.
    if (const Ptr<ActorSchema> own = OwnLook::Hero(raceType); own && own->costume == costumeType) schema->presetEquips = own->presetEquips;
    return {std::move(schema), ModelViewerActor, true};
}

// Returns null when no model could be spawned. The schema in param is read at once and must be
// set.
Character* CampCharacterMaker::Create(const CampActorCreateParam& param) {
    GameObject* object = ModelLoader::SpawnByType(param.schema->race, param.schema->costume);
    return object ? &Attach(*object, param) : nullptr;
}

// Turns an object that already has its model into a character. Animation and rendering have to be
// added before CampModel, whose Apply uses both.
Character& CampCharacterMaker::Attach(GameObject& object, const CampActorCreateParam& param) {
    Character& hero = object.Add<Character>();
    hero.TeamFlag = param.teamFlag;
    hero.SetParameter(ParameterOf(param.schema, param.equipPresetIdx));
    hero.AddSystem<AnimationSystem>();
    hero.AddSystem<ModelRenderingSystem>();
    AddPerformance(hero, !param.useNullActionSystem);
    hero.AddSystem<CampModel>().Apply(param);
    hero.AddSystem<CampCharacterAISystem>();
    hero.SetTag(param.tag);
    ActorManager::Instance().Add(hero);

    const RaceData* race = hero.Parameter().CachedRaceData();
    // The hero is complete and registered by now; missing race data only costs him his side kicks.
    if (!race) return hero;
    // A listed race is made only if the table has an entry for it with this costume and create
    // type, so the same hero can have company on one screen and none on another.
    for (const int32_t sideKick : race->sideKickRaceTypes)
        if (ActorSideKickConfigTable::GetConfig(sideKick, param.schema->costume, int32_t(param.createType)))
            AddSideKick(hero, sideKick, param);
    return hero;
}

void CampModel::Init(IActor& actor) {
    _body = &actor;
    actor.SetLayer(LayerActor);
    // A negative _hiddenFor means that no reveal is pending. From 0.2, steps of 0.15 leave 0.05
    // and then about -0.1, at which point the model is shown and the value is set to -1 so that
    // this happens once.
    actor.Events().TimeUpdate.Add([this](float seconds, bool) {
        if (_hiddenFor < 0 || (_hiddenFor -= seconds) > 0) return;
        _hiddenFor = -1;
        _body->RenderingSystem().SetEnabled(true);
    });
    // Hiding the actor cancels the pending reveal; otherwise the timer would switch the rendering
    // back on.
    actor.Events().Hided.Add([this](IActor&) { _hiddenFor = -1; });
}

// Needs Init to have set _body. The param is kept because side kicks later read isModelViewer from
// it.
void CampModel::Apply(const CampActorCreateParam& param) {
    _param = param;
    IAnimationSystem& animation = _body->AnimationSystem();
    animation.SetNormalState(AnimationNormalState::Normal);
    animation.ResetState(param.playTacticsStateOnStart ? AnimationStateType::Tactics1 : AnimationStateType::Stay1, 0);
    if (!param.playTacticsStateOnStart) return;
    // Only the rendering is switched off, so the animation can settle into its pose unseen until
    // the timer in Init runs out.
    _body->RenderingSystem().SetEnabled(false);
    _hiddenFor = PoseSettles;
}

void CampModelSideKick::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Update.Add([this] { Follow(); });
}

void CampModelSideKick::SetMaster(Character& master, CampActorCreateType createType) {
    _master = &master;
    _createType = createType;
    const Ref<IActor> body = _body;
    // Wraps a handler so that it drops the master passed by the event, hands on the remaining
    // arguments, and acts on the side kick only while that still exists. LayerChanged with layer 5
    // thus becomes SetLayer(5) on the side kick.
    const auto With = [body](auto act) {
        return [body, act](IActor&, auto... rest) {
            if (body) act(*body, rest...);
        };
    };
    ActorEvents& events = master.Events();
    events.LayerChanged.Add(_body, With([](IActor& kick, int layer) { kick.SetLayer(layer); }));
    events.Destroyed.Add(_body, With([](IActor& kick) { kick.DestroyActor(0); }));
    // Only the new state is copied; the previous one is ignored.
    events.AnimationStateChanged.Add(
        _body, With([](IActor& kick, AnimationStateType, AnimationStateType next) { kick.AnimationSystem().ChangeState(next); }));
    events.Showed.Add(_body, With([](IActor& kick) { kick.Show(); }));
    events.Hided.Add(_body, With([](IActor& kick) { kick.Hide(); }));
}

void CampModelSideKick::Follow() {
    if (!_master) return;
    const GameObject& master = _master->Object();
    GameObject& self = _body->Object();
    const ActorSchema& schema = *_body->Parameter().Schema();
    const ActorSideKickConfig* config = ActorSideKickConfigTable::GetConfig(schema.race, schema.costume, int32_t(_createType));
    // Both must share a parent, since the rotation, scale and position below are local values
    // taken from the master.
    if (self.Parent() != master.Parent()) self.SetParent(master.Parent(), true);
    self.SetLocalRotation(master.LocalRotation() * Euler({0, config ? config->rot : 0, 0}));
    const CampModel* shown = _master->FindSystem<CampModel>();
    const float scale = shown && shown->CreateParam().isModelViewer ? master.LocalScale().y : 1;  // in a screen he is as tall as his frame
    if (scale != 1) self.SetLocalScale(scale);
    // The offset turns and grows with the master. At scale 2 and no rotation, an offset of (1, 0,
    // 0) puts the side kick 2 units along x from him; without a config he stands on the master's
    // spot.
    self.SetLocalPosition(master.LocalPosition() + Rotate(master.LocalRotation(), config ? config->offset * scale : Vec3{}));
}

// The link is held by the side kick, so all registered actors are searched for those with this
// master. A null master matches nobody.
void CampModelSideKick::ShowOf(const Character* master, bool on) {
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors()) {
        const auto* kick = actor ? actor->FindSystem<CampModelSideKick>() : nullptr;
        if (!kick || !master || kick->Master() != master) continue;
        if (on) actor->Show();
        else actor->Hide();
    }
}

}  // namespace game
