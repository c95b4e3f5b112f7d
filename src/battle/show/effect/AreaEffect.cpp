/*
 * Shows an area of effect through a pooled effect or a model, together with its sounds.
 * AreaOfEffectLook::Show sets these up and passes the area's begin, progress and end on to the
 * AreaEffect on the pooled object, if there is one. BasicAreaEffect answers with one-off effects,
 * ArrowRainEffect with arrows it moves itself. OnDestroy stops the loop, lets the AreaEffect clean
 * up and releases the pooled object.
 */
#include "battle/show/effect/AreaEffect.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/effect/EffectHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/view/ActorSounds.h"
#include "core/ResourceManager.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scenery/Outlines.h"
#include "sound/SoundManager.h"

namespace game {

MEMBERS(AreaOfEffectLook)
MEMBERS(AreaEffect)
MEMBERS(BasicAreaEffect, beginPrefab, progressPrefab, endPrefab, triggeredEndPrefab)
MEMBERS(ArrowRainEffect, arrowPrefab, splashPrefab, height, speed, interval, maxCount)

void AreaOfEffectLook::Show(AreaOfEffect& area, const IActor& caster) {
    const AreaOfEffect::Look& look = area.GetLook();
    _look = EffectLoader::SpawnPoolingEffectByPath(look.resourcePath);
    if (_look) {
        GameObject& object = _look->Object();
        _look->SetLoop(true);
        object.SetParent(&Object());
        object.SetLocalPosition({});
        object.SetLocalRotation({});
        object.SetLocalScale(look.scale);
        // Follows the general hiding of effects, unless the caster belongs to a cutscene.
        if (auto* helper = object.Get<EffectHelper>())
            helper->SetHideAndPause(!caster.HasTag(CutsceneActor) && EffectHelper::HideAndPauseAll());
    }
    // The model is only a substitute: with an effect path set it isn't shown, even if that effect
    // couldn't be spawned.
    if (look.resourcePath.empty() && !look.modelName.empty()) ShowFigure(look.modelName, look.startState, look.scale);
    if (!look.beginSound.empty()) SoundManager::Instance().Play3D(ActorSounds::TakeOf(look.beginSound), Object().Position());
    // The handle is kept because OnLateUpdate moves this sound and OnDestroy has to stop it.
    if (!look.progressLoopSound.empty()) _progressLoop = SoundManager::Instance().Play3D(look.progressLoopSound, Object().Position(), true);
    // Comes after the look has its parent, rotation and scale, since BasicAreaEffect copies them
    // to what it plays. Init goes first so that the range is known by OnBegin.
    if (AreaEffect* effect = Effect()) {
        effect->Init(area.Range());
        effect->OnBegin();
    }
    area.Progressed.Add(this, [this] {
        if (AreaEffect* effect = Effect()) effect->OnProgress();
    });
    // The sound and the state are copied into the handler, so it doesn't depend on the reference
    // `look` when the area ends.
    area.Ended.Add(this, [this, sound = look.endSound, end = look.endState](bool triggered) {
        LeaveFigure(end);
        if (!sound.empty()) SoundManager::Instance().Play3D(ActorSounds::TakeOf(sound), Object().Position());
        if (AreaEffect* effect = Effect()) effect->OnEnd(triggered);
    });
}

void AreaOfEffectLook::ShowFigure(const String& modelName, AnimationStateType start, Vec3 scale) {
    GameObject* made = ModelLoader::SpawnByModelName(modelName);
    _figure = made ? made->Get<Figure>() : nullptr;
    if (!_figure) return;
    made->SetParent(&Object(), true);
    made->SetLocalScale(scale);
    if (start != AnimationStateType::None) _figure->GetAnimator().Play(AnimationStateUtility::Str(start));
}
/// He plays his last part where the area was.
void AreaOfEffectLook::LeaveFigure(AnimationStateType end) {
    Stage* stage = Stage::Instance();
    ModelData* model = _figure ? _figure->Object().Get<ModelData>() : nullptr;
    // Without a stage or an animation for this state the figure stays attached here.
    if (!stage || !model || !model->HasState(end)) return;
    GameObject& left = _figure->Object();
    _figure->GetAnimator().Play(AnimationStateUtility::Str(end));
    // Detached so that it can outlast this object. The stage's tweens destroy it when the
    // animation is over, and the callback holds the figure's object rather than this component.
    left.SetParent(nullptr);
    stage->GetTweens().After(model, model->GetAnimationLength(end), [&left] { left.Destroy(); });
}

void AreaOfEffectLook::OnLateUpdate() {
    if (_progressLoop && _progressLoop->IsValid()) _progressLoop->SetPosition(Object().Position());
}

AreaEffect* AreaOfEffectLook::Effect() const { return _look ? _look->Object().Get<AreaEffect>() : nullptr; }

void AreaOfEffectLook::OnDestroy() {
    if (_progressLoop) _progressLoop->Stop();
    if (AreaEffect* effect = Effect()) effect->Cleanup();
    if (!_look) return;
    // Taken out from under this object before it goes, because the instance belongs to the pool.
    // Cleanup had to come earlier, as Effect finds the AreaEffect through _look.
    _look->Object().SetParent(nullptr);
    _look->StopBodies();
    _look->Stop(false);
}

void BasicAreaEffect::Play(const AssetRef<const Template>& prefab, Ref<PoolingEffect>* kept) {
    PoolingEffect* effect = prefab.IsSet() ? EffectLoader::SpawnPoolingEffectByPrefab(prefab.Get()) : nullptr;
    if (!effect) return;
    effect->Object().SetPosition(Object().Position());
    effect->Object().SetRotation(Object().Rotation());
    effect->Object().SetLocalScale(Object().LocalScale());
    if (!kept) return;
    *kept = effect;
    // Compares first, because a newer effect may have taken the place: if progress played A and
    // then B, the end of A must not clear the reference to B.
    effect->OnDespawn.Add(this, [kept](PoolingEffect& ended) {
        if (kept->Get() == &ended) *kept = nullptr;
    });
}
void BasicAreaEffect::OnBegin() { Play(beginPrefab, &_beginEffect); }
void BasicAreaEffect::OnProgress() { Play(progressPrefab, &_progressEffect); }
// Without an effect of its own a triggered end uses endPrefab. Nothing is kept, so Cleanup doesn't
// cut the end effect short.
void BasicAreaEffect::OnEnd(bool triggered) { Play(triggered && triggeredEndPrefab.IsSet() ? triggeredEndPrefab : endPrefab, nullptr); }
void BasicAreaEffect::Cleanup() {
    if (_beginEffect) _beginEffect->Stop(true);
    if (_progressEffect) _progressEffect->Stop(true);
}

// Asks for one arrow at a time, as many as may be falling together.
void ArrowRainEffect::Init(float range) {
    _range = range;
    for (int i = 0; i < maxCount; ++i) ResourceManager::Instance().Preload(arrowPrefab.Get(), 1, nullptr);
}

// Lowers the arrows, lands those that reach the ground and drops at most one new arrow a frame.
// With the default values an arrow falls for 5 seconds over level ground, while 20 are dropped in
// about 2, so maxCount then holds the rain back until the first ones land.
void ArrowRainEffect::OnUpdate() {
    const float seconds = GetWorld().Clock().delta, ground = PathFinder::GetBottomHeight(Object().Position());
    _interval -= seconds;
    // Goes backwards so that erasing an entry doesn't shift those still to be visited. An arrow
    // that has vanished by other means is erased without a splash.
    for (size_t i = _arrows.size(); i-- > 0;) {
        PoolingEffect* arrow = _arrows[i].Get();
        if (arrow) {
            Vec3 place = arrow->Object().Position();
            place.y = std::max(place.y - speed * seconds, ground);
            arrow->Object().SetPosition(place);
            if (place.y > ground) continue;
            arrow->StopForcefully();
            if (PoolingEffect* splash = EffectLoader::SpawnPoolingEffectByPrefab(splashPrefab.Get())) splash->Object().SetPosition(place);
        }
        _arrows.erase(_arrows.begin() + std::ptrdiff_t(i));
    }
    if (_interval > 0) return;
    _interval = interval;
    if (_arrows.size() < size_t(maxCount)) Drop();
}

void ArrowRainEffect::Drop() {
    PoolingEffect* arrow = EffectLoader::SpawnPoolingEffectByPrefab(arrowPrefab.Get());
    if (!arrow) return;
    static Chance chance(7);  // only for looks
    Vec3 place = Object().Position() + Vec3{chance.Around(_range), 0, chance.Around(_range)};
    place.y = PathFinder::GetBottomHeight(place) + height;
    // Looped so that it lasts until OnUpdate lands it, however long the fall takes.
    arrow->SetLoop(true);
    arrow->Object().SetPosition(place);
    arrow->Object().SetRotation(LookRotation({0, -1, 0}, {0, 0, 1}));
    _arrows.push_back(arrow);
}

// Arrows still in the air end here without a splash.
void ArrowRainEffect::Cleanup() {
    for (size_t i = _arrows.size(); i-- > 0;)
        if (_arrows[i]) _arrows[i]->StopForcefully();
    _arrows.clear();
}

}  // namespace game
