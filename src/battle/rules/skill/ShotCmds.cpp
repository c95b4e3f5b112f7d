/*
 * Builds, carries and runs the commands by which an actor fires or recalls shots, makes, attaches
 * or ends areas, and shows marks and effects. Create pops a command for the actor and fills it,
 * Travel passes its fields through an archive, and OnRun looks up what it needs and does the work.
 * Commands born of an action hold an ActionRef, which uses the action's pointer if it has one and
 * else finds the action by key in the actor's data. OnRun has no effect when the actor, the action
 * or the area can't be found.
 */
#include "battle/rules/skill/ShotCmds.h"

#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/skill/Projectile.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"

namespace game {

// The pointer itself can't travel, so its key is taken from it just before the archive sees the
// field. Without a pointer the key goes through as it stands, and Get later resolves it by Find.
void ActionRef::Travel(CmdArchive& archive) {
    if (_arg) _argKey = _arg->key;
    archive.Field("argKey", _argKey);
}
// Looks in the data that the actor's action system holds now, so an actor without such data yields
// null, and Get then yields null too.
const ActionArg::Header* ActionRef::Find(const IActor& actor) const {
    const RuntimeActionData* data = actor.ActionSystem().ActionData();
    return data ? data->FindArg(_argKey) : nullptr;
}

// ---- shots ----

FireProjectileCmd& FireProjectileCmd::Create(IActor& shooter, const ActionArg::FireProjectile& arg) {
    FireProjectileCmd& command = Pop(&shooter);
    command._action.Set(arg);
    // Copied by value: the shot keeps this aim even if the actor turns to another target before
    // the command runs.
    if (const ActionTarget* target = shooter.ActionSystem().ActionTarget()) command._target = *target;
    if (!arg.ricochet.enabled) return command;
    // The group is made here and not in OnRun, so that its id can travel with the command and
    // later shots can join it.
    command._ricochetId = shooter.AddSystem<ProjectileRicochetSystem>().Create()->id;
    // A ricochet needs somebody to spring from, so a shot without a target takes an actor found
    // ahead. A target that is already set stays.
    if (IActor* ahead = command._target ? nullptr : Projectile::FindAhead(shooter, arg))
        command._target = {ActionTargetType::Actor, ahead, {}};
    return command;
}
// Joins an existing group instead of making one. The source set here is what makes OnRun choose
// Spring over Fire.
FireProjectileCmd& FireProjectileCmd::Create(IActor& shooter, const ActionArg::FireProjectile& arg, const ProjectileRicochetModule& group,
                                             IActor& source, IActor& target) {
    FireProjectileCmd& command = Pop(&shooter);
    command._action.Set(arg);
    command._target = {ActionTargetType::Actor, &target, {}};
    command._ricochetId = group.id;
    command._ricochetSrc = &source;
    return command;
}
void FireProjectileCmd::Travel(CmdArchive& archive) {
    _action.Travel(archive);
    archive.Field("type", _target.type);
    archive.Field("target", _target.target);
    Vec3 aim = _target.vec.value_or(Vec3{});
    archive.Point("tx", "tz", aim);
    // The aim goes through a plain vector, zero if there was none. It is put back just for the two
    // kinds that are aimed at a point or along a way; an actor as target must not gain a vector
    // from that zero.
    if (_target.type == ActionTargetType::Position || _target.type == ActionTargetType::Direction) _target.vec = aim;
    archive.Field("ricochetId", _ricochetId);
    archive.Field("ricochetSrc", _ricochetSrc);
}
void FireProjectileCmd::OnRun() {
    const auto* arg = _actor ? _action.Get<ActionArg::FireProjectile>(*_actor) : nullptr;
    if (!arg) return;
    const Projectile::Group group = _ricochetId > 0 ? _actor->AddSystem<ProjectileRicochetSystem>().Get(_ricochetId) : nullptr;
    // Without a source this is a first shot, fired at whatever the target holds. With one it
    // springs from there to the target, and if that target is gone nothing is fired.
    if (!_ricochetSrc) Projectile::Fire(*_actor, *arg, &_target, group);
    else if (_target.target) Projectile::Spring(*_actor, *arg, *_target.target, group, *_ricochetSrc);
}

ReturnProjectileCmd& ReturnProjectileCmd::Create(IActor& shooter, const ActionArg::ReturnProjectile& arg) {
    ReturnProjectileCmd& command = Pop(&shooter);
    command._action.Set(arg);
    return command;
}
void ReturnProjectileCmd::OnRun() {
    const auto* arg = _actor ? _action.Get<ActionArg::ReturnProjectile>(*_actor) : nullptr;
    if (!arg) return;
    // Walks over a copy of the list, so that the loop holds even if StartReturn changes the
    // manager's own. Shots of other actors, or fired from another state than the action names, fly
    // on.
    for (const auto& shot : std::vector(_actor->GetWorld().Service<ProjectileManager>().Projectiles))
        if (shot && shot->Shooter() == _actor.Get() && shot->FiredState() == arg->firedState) shot->StartReturn(arg->returnType);
}

// ---- areas ----

CreateAoeCmd& CreateAoeCmd::Create(IActor& caster, const ActionArg::Header& arg, Vec3 position, IActor* attachTarget) {
    CreateAoeCmd& command = Pop(&caster);
    command._action.Set(arg);
    command._position = position;
    command._attachTarget = attachTarget;
    const auto* area = dynamic_cast<const ActionArg::CreateAoE*>(&arg);
    const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(&arg);
    const auto* move = dynamic_cast<const ActionArg::Move*>(&arg);
    // Each of the three kinds keeps its duration elsewhere; any other action counts as 0. The cast
    // drops a fraction, so 2.5 becomes 2.
    command._duration = int32_t(area ? area->duration.value : shot ? shot->aoe.duration.value : move ? move->aoe.duration.value : 0);
    return command;
}
void CreateAoeCmd::Travel(CmdArchive& archive) {
    _action.Travel(archive);
    archive.Point("x", "z", _position);
    archive.Field("attachTarget", _attachTarget);
    archive.Field("id", _id);
    archive.Field("duration", _duration);
}
// Tries the same three kinds as Create. A null `arg` fails every cast and so gives null, which
// lets OnRun pass on whatever Get returns.
AreaOfEffect* CreateAoeCmd::Make(IActor& caster, const ActionArg::Header* arg, Vec3 position, IActor* attachTarget, int32_t id) {
    if (const auto* area = dynamic_cast<const ActionArg::CreateAoE*>(arg))
        return AreaOfEffect::Create(caster, *area, position, attachTarget, id);
    if (const auto* shot = dynamic_cast<const ActionArg::FireProjectile*>(arg))
        return AreaOfEffect::Create(caster, *shot, shot->aoe, position, attachTarget, id);
    if (const auto* move = dynamic_cast<const ActionArg::Move*>(arg))
        return AreaOfEffect::Create(caster, *move, move->aoe, position, attachTarget, id);
    return nullptr;
}
void CreateAoeCmd::OnRun() {
    if (_actor) Make(*_actor, _action.Get<ActionArg::Header>(*_actor), _position, _attachTarget.Get(), _id);
}

AttachAoeCmd& AttachAoeCmd::Create(IActor& caster, int32_t aoeId, IActor& attachTarget) {
    AttachAoeCmd& command = Pop(&caster);
    command._aoeId = aoeId;
    command._attachTarget = &attachTarget;
    return command;
}
void AttachAoeCmd::Travel(CmdArchive& archive) {
    archive.Field("aoeId", _aoeId);
    archive.Field("attachTarget", _attachTarget);
}
void AttachAoeCmd::OnRun() {
    // The area is looked up by number at the time of running, because it may have ended since the
    // command was made. Both actors must still be there as well.
    AreaOfEffect* area = _actor && _attachTarget ? _actor->GetWorld().Service<AreaOfEffectManager>().Find(_aoeId) : nullptr;
    if (area) area->AttachTo(*_attachTarget);
}

DestroyAoeCmd& DestroyAoeCmd::Create(IActor& caster, int32_t aoeId) {
    DestroyAoeCmd& command = Pop(&caster);
    command._aoeId = aoeId;
    return command;
}
void DestroyAoeCmd::OnRun() {
    if (AreaOfEffect* area = _actor ? _actor->GetWorld().Service<AreaOfEffectManager>().Find(_aoeId) : nullptr) area->End(true, false);
}

// ---- marks and effects ----

ShowWarningMarkCmd& ShowWarningMarkCmd::Create(IActor& actor, const WarningInfo& info) {
    // `info.arg` must not be null here, since it is dereferenced for the key.
    ShowWarningMarkCmd& command = Pop(&actor);
    command._action.Set(*info.arg);
    command._info = info;
    return command;
}
void ShowWarningMarkCmd::Travel(CmdArchive& archive) {
    _action.Travel(archive);
    archive.Field("x", _info.pos.x);
    archive.Field("y", _info.pos.y);
    archive.Field("z", _info.pos.z);
    archive.Field("dx", _info.dir.x);
    archive.Field("dy", _info.dir.y);
    archive.Field("dz", _info.dir.z);
    archive.Field("radius", _info.radius);
    archive.Field("length", _info.length);
    archive.Field("duration", _info.duration);
}
void ShowWarningMarkCmd::OnRun() {
    // The copied info still holds the pointer from Create, or none after a journey, so it is
    // replaced by the action found through the key before the info is handed on.
    _info.arg = _actor ? _action.Get<ActionArg::ShowWarningMark>(*_actor) : nullptr;
    if (_info.arg) _actor->ActionSystem().AddWarningInfo(_info);
}

ShowEffectCmd& ShowEffectCmd::Create(IActor& actor, const String& effect, Vec3 position, Vec3 scale) {
    ShowEffectCmd& command = Pop(&actor);
    command._effect = effect;
    command._position = position;
    command._scale = scale;
    return command;
}
void ShowEffectCmd::Travel(CmdArchive& archive) {
    archive.Field("effect", _effect);
    archive.Field("x", _position.x);
    archive.Field("y", _position.y);
    archive.Field("z", _position.z);
    archive.Field("sx", _scale.x);
    archive.Field("sy", _scale.y);
    archive.Field("sz", _scale.z);
}
void ShowEffectCmd::OnRun() {
    GameObject* effect = _actor ? _actor->EffectSystem().PlayEffect(_effect, true) : nullptr;
    if (!effect) return;
    // Scale and place can be set only on the object that PlayEffect returns, so an effect that
    // didn't start ends the command above.
    effect->SetLocalScale(_scale);
    effect->SetPosition(_position);
}

}  // namespace game
