/*
 * Moves a fallen object through its phases, driven by the stage's step event. Drop places it and
 * subscribes Step; Step moves it, looks for a touch and makes at most one phase change, and Change
 * tells the listeners. Drop resets neither _age nor _activated, so an object is meant for one
 * fall.
 */
#include "battle/rules/stage/StageObject.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StagePart.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(StageObject, modelName, appearTime, waitingTime, activatingTime, keepDone, autoActivating, touchRadius, bouncePower, bounceCount,
        gravity)
MEMBERS(Coin)
MEMBERS(Chest)
MEMBERS(Potion)

void StageObject::Drop(Vec3 from, Vec3 to, Callback onActivated) {
    _from = from;
    _to = to;
    _onActivated = std::move(onActivated);
    Object().SetPosition(from);
    if (GameObject* figure = ModelLoader::SpawnByModelName(modelName)) figure->SetParent(&Object(), true);
    // Comes before the first Change, so whoever subscribes to PhaseChanged in here still hears
    // Appear.
    StagePart<StageObject>::AddAll(*this);
    if (Stage* stage = Stage::Instance()) stage->Stepped.Add(this, [this](float seconds) { Step(seconds); });
    Change(Phase::Appear);
}

void StageObject::Change(Phase phase) {
    _phase = phase;
    _phaseTimer = 0;
    PhaseChanged(phase);
}

/// Leap after leap, each as much weaker as there are fewer left.
float StageObject::HeightNow() const {
    float since = _age;
    for (int32_t left = bounceCount; left > 0; --left) {
        // With power 4.9, gravity 9.8 and two leaps, the first lasts 1 second and peaks at 1.225;
        // the second starts with 2.45 and lasts 0.5. From 1.5 seconds on the height is 0.
        const float power = bouncePower * float(left) / float(bounceCount), lasts = 2 * power / gravity;
        if (since < lasts) return power * since - gravity * since * since / 2;
        since -= lasts;
    }
    return 0;
}

void StageObject::Step(float seconds) {
    if (ActorManager::Instance().HoldsActions || seconds <= 0) return;
    _age += seconds;
    _phaseTimer += seconds;
    // _age runs on through the phases, so leaps that outlast appearTime continue while the object
    // waits.
    if (_phase == Phase::Appear || bounceCount > 0) {
        const Vec3 at = Lerp(_from, _to, appearTime > 0 ? std::min(1.0f, _age / appearTime) : 1);
        Object().SetPosition(at + Vec3{0, HeightNow(), 0});
    }
    // A touch during Appear is remembered and takes effect in the first step of Waiting. The first
    // fitting actor in the list becomes the invoker.
    if (!_activated && _phase < Phase::Activating)
        for (const auto& actor : ActorManager::Instance().Actors()) {
            if (!actor || actor->IsDead() || !actor->CanInvokeTrigger()) continue;
            if (MathHelper::Distance2D(actor->Position(), Object().Position()) > actor->Radius() + touchRadius) continue;
            _activated = true;
            _invoker = actor;
            break;
        }
    switch (_phase) {
        case Phase::Appear:
            if (_phaseTimer >= appearTime) Change(Phase::Waiting);
            break;
        case Phase::Waiting:
            if (!_activated && _phaseTimer < waitingTime) break;
            if (_activated || autoActivating) {
                // Called before the change, so the callback still sees Waiting.
                if (_onActivated) _onActivated(*this, _invoker.Get());
                Change(Phase::Activating);
            } else {
                Change(Phase::Done);
            }
            break;
        case Phase::Activating:
            if (_phaseTimer >= activatingTime) Change(Phase::Done);
            break;
        case Phase::Done:
            // Reached one step after the change to Done. Without this a kept object would go on
            // being stepped.
            if (Stage* stage = Stage::Instance()) stage->Stepped.RemoveAllOf(this);
            if (!keepDone) Object().Destroy();
            break;
        case Phase::Init:
            break;
    }
}

}  // namespace game
