/*
 * Spawns the effects of skills, moves them and gives them back when they end. Emit decides how
 * many copies the piece's targets call for, Add places each one and records it in _fxs, and
 * Advance runs Step on the records. Step may call Burst, which appends to that same list while
 * Advance is walking it. The objects come from EffectLoader, so Step, Advance and Clear ask
 * whether a held one is still spawned before they use it.
 */
#include "chess/show/ChessFx.h"

#include <algorithm>

#include "battle/show/effect/EffectLoader.h"
#include "chess/show/ChessActorBody.h"
#include "core/VantorHelper.h"

namespace game {

using Place = ChessFxLocationType;

namespace {

bool IsOfTarget(Place place) { return place == Place::GroundOfTarget || place == Place::CenterOfTarget || place == Place::HeadOfTarget; }
Vec3 PointOf(const ChessActorBody& body, Place place) {
    return place == Place::CenterOfTarget ? body.CenterPosition()
           : place == Place::HeadOfTarget ? body.HeadPosition()
                                          : body.Object().Position();
}

}  // namespace

void ChessFxManager::Emit(const ChessFxData& fx, ChessActorBody& self) {
    std::vector<ChessActorBody*> targets;
    Vec3 middle;
    for (const auto& target : self.Targets())
        if (target.trigger == ChessSkillTrigger::SelectTarget && target.body) targets.push_back(target.body.Get());
    // The mean of the ground positions. With no targets the loop does not run, so nothing is
    // divided by zero.
    for (const ChessActorBody* target : targets) middle += target->Object().Position() * (1 / float(targets.size()));
    // When neither end lies at a single target, one copy serves the whole group. Otherwise each
    // target gets its own, and an empty list gives none.
    if (!IsOfTarget(fx.emitLocation) && !IsOfTarget(fx.destLocation)) return Add(fx, self, nullptr, middle);
    for (ChessActorBody* target : targets)
        if (!(IsOfTarget(fx.emitLocation) && fx.excludeSelf && target == &self)) Add(fx, self, target, middle);
}

void ChessFxManager::Add(const ChessFxData& data, ChessActorBody& self, ChessActorBody* target, Vec3 middle) {
    GameObject* object = EffectLoader::SpawnNormalEffectByPath(data.prefabPath);
    if (!object) return;
    Fx& fx = _fxs.emplace_back();
    fx.object = object;
    fx.data = data;
    fx.duration = data.AdjustedDuration();
    // The goal is fixed here, so an effect does not follow a target that moves later.
    fx.to = data.destOffset + (data.destLocation == Place::GroundOfTargetList ? middle
                               : target && IsOfTarget(data.destLocation)      ? PointOf(*target, data.destLocation)
                                                                              : self.Object().Position());
    const Vec3 offset = data.applyLocalOffset ? data.localOffset : Vec3{};
    const Quat own = Euler(data.localRotation), none{};
    Quat usual = none;  // for those that are turned by nothing
    const bool isAtSelf = data.emitLocation == Place::Self, hangs = isAtSelf && data.attach == ChessFxAttachType::Child;
    GameObject& bone = data.emitBoneName.empty() ? self.Object() : self.Bone(data.emitBoneName);
    if (hangs) {
        object->SetParent(&bone, true);
        object->SetLocalPosition(offset);
    } else {
        object->SetParent(nullptr, true);
        Vec3 from = middle;
        // Here the offset turns with the piece, while at a target or amid them it is added along
        // the world axes.
        if (isAtSelf) from = bone.Position() + Rotate(self.Object().Rotation(), offset);
        else if (target && IsOfTarget(data.emitLocation)) from = PointOf(*target, data.emitLocation) + offset;
        else from += offset;
        object->SetPosition(from);
        if (data.destLocation == Place::Self || (isAtSelf && data.destLocation == Place::GroundOfTargetList))
            usual = self.Object().Rotation();
        if (!isAtSelf && target && IsOfTarget(data.emitLocation)) usual = target->Object().Rotation();
    }
    object->SetLocalScale(data.applyLocalScale ? data.localScale : Vec3{1, 1, 1});
    const Vec3 way = fx.to - object->Position();
    // A way of 0.01 or less gives no direction to look along, so such an effect keeps the usual
    // rotation.
    const bool looks = data.rotate == ChessFxRotateType::LookTarget && Length(way) > 0.01f && data.destLocation != Place::Self;
    if (looks) object->SetRotation(LookRotation(Normalized(way)));
    else if (data.rotate == ChessFxRotateType::UseLocal) object->SetLocalRotation(hangs ? own : usual * own);
    else object->SetLocalRotation(usual);
    VantorHelper::SetLayer(*object, 0);
}

bool ChessFxManager::Step(Fx& fx, float dt) {
    if (!fx.object || !EffectLoader::IsSpawned(fx.object.Get())) return false;
    GameObject& object = *fx.object;
    fx.elapsed += dt;
    const ChessFxData& data = fx.data;
    if (data.movement != Ease::None && fx.elapsed > data.moveDelay) {
        // The start is read when the delay is over and not at spawning, because a hanging effect
        // moves with its bone until then. It is then let go, so that the bone no longer carries it
        // in flight.
        if (fx.move == Fx::Move::Idle) {
            fx.move = Fx::Move::Moving;
            fx.from = object.Position();
            object.SetParent(nullptr);
        }
        const float since = fx.elapsed - data.moveDelay;
        if (since < data.moveDuration) {
            const float t = std::min(since / data.moveDuration, 1.0f), way = EaseAt(data.movement, t);
            // x and z follow the easing, while y goes evenly with an arc on top: at t 0.5 the arc
            // is 4 * 0.25 = 1 times parabolaHeight, and at both ends it is 0.
            object.SetPosition({Lerp(fx.from.x, fx.to.x, way), Lerp(fx.from.y, fx.to.y, t) + 4 * data.parabolaHeight * t * (1 - t),
                                Lerp(fx.from.z, fx.to.z, way)});
        } else if (fx.move == Fx::Move::Moving) {
            // Leaving Moving makes the burst happen once, even when a single long step skips the
            // whole flight.
            fx.move = Fx::Move::Arrived;
            Burst(fx);
            if (data.removeWhenMoveComplete) return false;
        }
    }
    return fx.elapsed < fx.duration;
}

void ChessFxManager::Burst(const Fx& fx) {
    const ChessFxData& data = fx.data;
    GameObject* object = data.additionalFxPrefabPath.empty() ? nullptr : EffectLoader::SpawnNormalEffectByPath(data.additionalFxPrefabPath);
    if (!object) return;
    const Quat turn = fx.object->Rotation();
    object->SetParent(nullptr, true);
    object->SetPosition(fx.object->Position() + Rotate(turn, data.applyAdditionalFxOffset ? data.additionalFxOffset : Vec3{}));
    if (data.applyAdditionalFxScale) object->SetLocalScale(data.additionalFxScale);
    object->SetLocalRotation(data.applyAdditionalFxRotation ? Euler(data.additionalFxRotation) : turn);
    Fx burst;
    burst.object = object;
    burst.duration = data.additionalFxDuration;
    _fxs.push_back(burst);
}

void ChessFxManager::Advance(float dt) {
    // Going backwards, a burst appended at the end waits for the next call, and erasing shifts
    // only entries that have had their turn. With three effects, a burst from index 1 lands at 3
    // and slides to 2 when 1 is erased.
    for (size_t i = _fxs.size(); i-- > 0;) {
        Fx fx = std::move(_fxs[i]);  // another one may be added meanwhile
        const bool goesOn = Step(fx, dt);
        if (goesOn) {
            _fxs[i] = std::move(fx);
            continue;
        }
        if (fx.object && EffectLoader::IsSpawned(fx.object.Get())) EffectLoader::Despawn(fx.object.Get());
        _fxs.erase(_fxs.begin() + ptrdiff_t(i));
    }
}
// The destructor runs this as well, so EffectLoader must still be usable when the manager goes.
void ChessFxManager::Clear() {
    for (const Fx& fx : _fxs)
        if (fx.object && EffectLoader::IsSpawned(fx.object.Get())) EffectLoader::Despawn(fx.object.Get());
    _fxs.clear();
}

}  // namespace game
