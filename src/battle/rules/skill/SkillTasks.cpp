/*
 * Runs what an actor does over several steps of time: a leap that strikes on its way, the height
 * of a flight, a charge that ends in another state, and a row of flashes. Play sets a task up, and
 * Update, where there is one, carries it on. In a leap, Update moves the body, Sweep looks for
 * whoever is in the way, Hit and Explode deal the blows, and End closes it. A blow can itself end
 * the leap, so _arg is tested again after blows.
 */
#include "battle/rules/skill/SkillTasks.h"

#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "engine/base/Sort.h"

namespace game {

// ---- a leap that strikes ----

void ActionMoveTask::Play(IActor& body, const ActionArg::Move& arg, Vec3 dest, IActor* target) {
    // Only the address is kept, so arg has to outlive the leap. _arg also tells whether one is
    // running.
    _arg = &arg;
    _target = target;
    _from = body.Position();
    _to = dest;
    _elapsed = 0;
    _hitCount = 0;
    _met.clear();
}

bool ActionMoveTask::HasShoving() const {
    return _arg && _arg->penetrate.enabed &&
           std::ranges::any_of(_arg->penetrate.hitInfos, [](const HitInfo& hit) { return hit.shoveDistance != 0; });
}

void ActionMoveTask::Update(IActor& body, float seconds) {
    // Expects a leap in progress. The floor keeps a duration of 0 from being divided by.
    const float duration = std::max(_arg->duration, 0.001f);
    _elapsed = std::min(_elapsed + seconds, duration);
    // Once lost, the target isn't sought again, and the leap goes on to the last place worked out
    // for it.
    if (_target && !ActorExtensions::CanBeRecognizedForTargetBy(*_target, body, false)) _target = nullptr;
    if (_target) {
        const Vec3 way = (_target->Position() - body.Position()) * Vec3{1, 0, 1};
        const float gap = Length(way), before = _arg->ignoreTargetActorRadius ? 0 : std::min(_target->Radius(), gap);
        // Aims at the target's rim: 5 away with a radius of 1, he lands 4 ahead. Inside the
        // radius, before equals gap, so he aims at his own spot and not behind himself.
        _to = gap > 0.01f ? _target->Position() - way * (before / gap) : body.Position();
    }
    const Ease ease = _arg->tweenType ? Ease(_arg->tweenType) : Ease::Linear;
    // Interpolated from the start of the leap, not from where he stands, so a moving target bends
    // the path. Only the piece since the last step is swept.
    const Vec3 before = body.Position(), next = Lerp(_from, _to, EaseAt(ease, _elapsed / duration));
    const std::optional<Vec3> stop = Sweep(body, before, next);
    if (!_arg) return;  // a blow of his own ended it
    body.SetPosition(stop.value_or(next));
    if (!stop && _elapsed < duration) return;
    // Where Sweep stopped him, it has dealt the blows and the explosion already.
    if (!stop) {
        HitAll(body, nullptr);
        Explode(body, nullptr);
    }
    End(body);
}

void ActionMoveTask::Explode(IActor& body, IActor* met) {
    if (!_arg) return;
    if (_arg->aoe.enabled) body.Exec(&CreateAoeCmd::Create(body, *_arg, body.Position(), _arg->aoe.attachToTarget ? met : nullptr));
    GameObject* burst = _arg->explosionResourcePath.empty() ? nullptr : body.EffectSystem().PlayEffect(_arg->explosionResourcePath, true);
    if (burst && _arg->explosionEffectHeightType == ActionArg::ExplosionHeight::Ground) {
        const Vec3 at = burst->Position();
        burst->SetPosition({at.x, PathFinder::GetBottomHeight(at), at.z});
    }
    if (!_arg->explosionSound.empty()) body.SoundSystem().PlaySound(_arg->explosionSound, false, false);
    if (_arg->colorCorrection.enabled) ColorCorrectionInfo::Burst(_arg->colorCorrection);
    if (!_arg->shake.disabled) body.Events().Shook(body, _arg->shake);
}

void ActionMoveTask::End(IActor& body) {
    // Cleared before the state changes, so a second End does nothing. The state changes only while
    // the leap's own is still playing; another that has replaced it is left alone.
    const ActionArg::Move* arg = std::exchange(_arg, nullptr);
    if (arg && arg->endStateType != AnimationStateType::None && body.AnimationSystem().CurState() == arg->State())
        body.AnimationSystem().ChangeState(arg->endStateType);
}

/// Strikes whoever stands on this piece of the way. Where one of them is the end of it: right before him.
std::optional<Vec3> ActionMoveTask::Sweep(IActor& body, Vec3 from, Vec3 to) {
    const Vec3 way = (to - from) * Vec3{1, 0, 1};
    const float length = Length(way);
    if (_arg->colliderSize.x == 0 && _arg->colliderSize.z == 0) return {};
    // Whoever stands at his breast already is struck, too.
    const Vec3 ahead = length < 1e-4f ? body.Forward() : way * (1 / length), side = Cross(ahead, {0, 1, 0}) * (_arg->colliderSize.x / 2);
    const Vec3 aside = Rotate(LookRotation(ahead), _arg->colliderOffset * Vec3{1, 0, 1});
    // Half the collider is added at both ends: a way of 2 with a size.z of 1 sweeps a strip 3
    // long.
    const Vec3 back = from + aside - ahead * (_arg->colliderSize.z / 2), front = to + aside + ahead * (_arg->colliderSize.z / 2);
    // Gathered first and struck later, so a blow that changes the list of actors can't upset the
    // loop over it. _met keeps anybody from being swept twice in one leap.
    std::vector<IActor*> found;
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor.Get() == &body || std::ranges::find(_met, actor) != _met.end()) continue;
        if (ActorExtensions::IsValidHitableTarget(&body, actor.Get(), _arg->target) &&
            MathHelper::OverlapCircleAndRectangle(actor->Position(), actor->Radius(), back + side, back - side, front + side))
            found.push_back(actor.Get());
    }
    // Whoever came back into a battle has heard of them in another order, and must see him stopped by the same one.
    if (BattleServer::Of(body)) Sort(found, [](const IActor* a, const IActor* b) { return a->NetId < b->NetId; });
    for (IActor* met : found) {
        _met.push_back(met);
        // The room between the two rims along the way: 3 apart with radii of 0.5 each leaves 2.
        // Negative room counts as 0 below, so he isn't set back behind from.
        const float gap = Dot(ahead, met->Position() - from) - body.Radius() - met->Radius();
        const Vec3 before = from + ahead * std::max(0.0f, gap);
        if (!_arg->penetrate.enabed) {
            HitAll(body, met);
            Explode(body, met);
            return before;
        }
        // _hitCount runs through the whole leap and rises even where there is no info, so passing
        // such an actor uses up a number.
        const HitInfo* info = _arg->penetrate.HitAt(_hitCount++);
        if (!info) continue;
        const IConditionSystem& conditions = met->ConditionSystem();
        // Read before the blow, which could change the conditions. Somebody who withstands the
        // shove ends the leap, whatever maxNo says.
        const bool stands = info->shoveDistance != 0 &&
                            (conditions.Has(ActorConditionType::CCImmune) || conditions.Has(ActorConditionType::MovingCCImmune) ||
                             conditions.Has(ActorConditionType::Invulnerable));
        Hit(body, met, *info, _arg->penetrate.applyGroupId);
        if (!_arg) return before;
        // A maxNo below 1 sets no limit; with 3, the third one met ends the leap.
        if (!stands && (_arg->penetrate.maxNo < 1 || _hitCount < _arg->penetrate.maxNo)) continue;
        Explode(body, met);
        return before;
    }
    return {};
}

void ActionMoveTask::HitAll(IActor& body, IActor* met) {
    const ActionArg::Move& arg = *_arg;  // a blow can end the leap; those after it then hit nobody
    for (const HitInfo& info : arg.hitInfos) Hit(body, met, info, arg.applyGroupId);
}

void ActionMoveTask::Hit(IActor& body, IActor* met, const HitInfo& info, int32_t group) {
    Skill* skill = _arg ? body.SkillSystem().GetBindingSkill(_arg->State()) : nullptr;
    if (!skill) return;
    const TargetType type = info.target == TargetType::None ? _arg->target : info.target;
    std::vector<IActor*> targets =
        ActorFinder::FindActorsInHitAreas({.actor = body, .targetType = type, .flag = ActorFinder::IncludeProp | ActorFinder::IncludeChest},
                                          body.Position(), body.Forward(), info.hitAreas);
    // The sweep touched him, so he is added even where the hit areas miss him.
    if (met && std::find(targets.begin(), targets.end(), met) == targets.end()) targets.insert(targets.begin(), met);
    // For a group of 0 or more the skill remembers whom it was applied to, and they are passed
    // over here. Below 0 nothing is remembered.
    if (group >= 0) std::erase_if(targets, [&](const IActor* actor) { return skill->ContainsAppliedActor(group, *actor); });
    HitContext context;
    context.hitType = HitTypeDefine::Melee | (AnimationStateUtility::IsSkillState(_arg->State()) ? int32_t(HitTypeDefine::Skill) : 0) |
                      (skill->IsUltimateSlot() ? int32_t(HitTypeDefine::UltimateSkill) : 0);
    context.targetState = info.targetState;
    context.origin = body.Position();
    context.direction = body.Forward();
    context.shoveDirectionType = ShoveDirectionType::Linear;
    context.shoveDistance = info.shoveDistance;
    context.shoveDuration = info.shoveDuration;
    if (info.shoveDistance != 0 && info.shoveType == ShoveType::Relative) {  // he takes them with him
        // The shove grows by the way still left and lasts for the time still left: 4 to go
        // straight ahead and a shove of 1 make 5.
        context.shoveDistance += Dot(body.Forward(), (_to - body.Position()) * Vec3{1, 0, 1});
        context.shoveDuration = std::max(0.0f, _arg->duration - _elapsed);
    }
    if (info.shoveTweenType) context.shoveEase = Ease(info.shoveTweenType);
    context.maxDist = _arg->GetActionRange();
    context.targetType = type;
    context.maxTargetNo = info.maxHitTargetNo;
    skill->ExecuteAll(targets, info.opIdx, context);
    if (group >= 0)
        for (IActor* actor : targets) skill->AddAppliedActor(group, *actor);
    // ExecuteAll may have ended the leap, so _arg is tested again.
    if (_arg && !targets.empty() && !_arg->shake.disabled) body.Events().Shook(body, _arg->shake);
}

// ---- in the air ----

void AirborneTask::Play(float duration) {
    _elapsed = 0;
    _duration = duration;
    _ends = false;
}
void AirborneTask::Update(IActor& body, float seconds) {
    auto* flyer = dynamic_cast<Character*>(&body);
    const SkillBalanceData* rules = BalanceManager::GetSkillBalanceData();
    _elapsed += seconds;
    // Whatever ends the flight, a Character comes back to height 0, and _duration is set to 0.
    if (!flyer || !rules || _ends || _elapsed >= _duration) {
        if (flyer) flyer->SetFlyHeight(0);
        _duration = 0;
        return;
    }
    const float rise = std::min(rules->airborneDuration, _duration / 2);
    // Goes up during rise, stays, and comes down in the same time. With a rise of 0.2 in a flight
    // of 1, both 0.1 and 0.9 give a share of 0.5, which the sine turns into about 0.71 of the
    // height. A flight too short for both gets half its time for each.
    const float share = rise > 0 ? std::min({_elapsed / rise, (_duration - _elapsed) / rise, 1.0f}) : 1;
    flyer->SetFlyHeight(exact::Sin(share * Pi / 2) * rules->airborneHeight);
}

// ---- charges and flashes ----

void ChargeTask::Play(AnimationStateType nextState, float maxTime) {
    _nextState = nextState;
    _maxTime = maxTime;
    _elapsed = 0;
    _enabled = true;
}
void ChargeTask::Update(IActor& body, float seconds) {
    _elapsed = std::min(_elapsed + seconds, _maxTime);
    if (_elapsed < _maxTime) return;
    // Switched off before the state changes, so a charge that the new state starts isn't undone.
    _enabled = false;
    body.AnimationSystem().ChangeState(_nextState);
}

void FlashTask::Play(IActor& body, const ActionArg::Flash& arg) {
    constexpr float Beside = 1, Anywhere = 3;
    // The first Play of a row starts the count, later ones go on with it. With 3 attack states,
    // the fourth Play ends in failStateType, and the one after that starts anew.
    if (!std::exchange(_enabled, true)) _count = 0;
    if (_count >= arg.attackStateTypes.size()) {
        _enabled = false;
        body.AnimationSystem().ChangeState(arg.failStateType);
        return;
    }
    const std::vector<IActor*> found =
        ActorFinder::FindActorsInHitAreas({.actor = body, .targetType = arg.target}, body.Position(), body.Forward(), arg.targetAreas);
    const AnimationStateType state = arg.attackStateTypes[_count++];
    const IActor* target = found.empty() ? nullptr : found[size_t(BattleRandom::Range(0, int32_t(found.size())))];
    const Vec3 here = body.Position();
    Vec3 to = PathFinder::GetRandomPosition(target ? target->Position() : here, target ? Beside : Anywhere);
    Vec3 look = target ? target->Position() : to + (to - here);
    // A place he can't reach keeps him where he is, looking ahead; the attack state is still
    // handed on and has used up its turn.
    if (!PathFinder::CanMove(here, to)) {
        to = here;
        look = here + body.Forward();
    }
    body.Exec(&FlashFragCmd::Create(body, to, look, state));
}

}  // namespace game
