/*
 * Shows what happens to one actor as effects, driven by the events that Init subscribes to.
 * Animations call PlayEffect, which spawns from the pool, places the effect and, if it loops,
 * notes in _loopingEffects what will end it. State changes, finished gradations and OnTimeUpdate
 * then go through StopLoops. Conditions, marks, warnings, speed and fury each keep their own
 * references, so that they can be replaced or taken away singly. CanPlay is the common gate for
 * much of this, and Clear takes down what the actor still shows.
 */
#include "battle/show/effect/EffectSystem.h"

#include <cmath>

#include "battle/rules/actor/ModelData.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/skill/ActorBehavior.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/skill/Projectile.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SkillTasks.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/AreaEffect.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/ChainEffect.h"
#include "battle/show/effect/EffectHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/effect/ProjectileEffect.h"
#include "battle/show/effect/WarningMarkEffect.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "engine/base/Log.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/object/GameObject.h"
#include "engine/scene/SceneCamera.h"

namespace game {
namespace {

// Building this object at static initialization hands over the function that gives an actor its
// EffectSystem, so nothing else here needs to call it.
const FighterPart effects([](IActor& actor) { actor.AddSystem<EffectSystem>(); });

constexpr size_t MostAtOnce = 5;  // of each kind of hit and healing

/// Lists shrink while they are walked: whoever ends says so.
template <class List, class Visit>
void ForEachBackwards(List& list, const Visit& visit) {
    // Going from the end keeps the lower indices valid when the visited entry goes. If visiting 4
    // of five entries removes two, the size is 3, so index 3 is skipped and 2 comes next.
    for (size_t i = list.size(); i-- > 0;)
        if (i < list.size()) visit(list[i]);
}

}  // namespace

void EffectSystem::Init(IActor& actor) {
    _body = &actor;
    ActorEvents& events = actor.Events();
    events.AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType next) {
        // A CurState loop ends at any change of state, a MultiState loop only when the next state
        // is not in its list.
        StopLoops([next](const LoopingState& loop) {
            return loop.option == LoopOption::CurState ||
                   (loop.option == LoopOption::MultiState &&
                    std::find(loop.multiStates->begin(), loop.multiStates->end(), next) == loop.multiStates->end());
        });
    });
    // The fury effect alone is asked to stop without haste; the loops end whatever their option
    // is.
    events.Died.Add([this](IActor&, IActor*) {
        Detach(_moveSpeedChangeEffect);
        Detach(_buffMarkEffect);
        StopLoops([](const LoopingState&) { return true; });
        Detach(_furyEffect, false);
    });
    // A blow that took nothing shows no hit here; blows held off by a condition or evaded come
    // through the two events below, with a damage type of 0.
    events.Damaged.Add([this](IActor&, const DamageInfo& blow) {
        if (blow.amount > 0) ShowHit(blow.hitType, blow.damageType);
    });
    events.NoDamagedByCondition.Add([this](IActor&, const DamageInfo& blow, ActorConditionType) { ShowHit(blow.hitType, 0); });
    events.Evaded.Add([this](IActor&, IActor*, int32_t hitType) { ShowHit(hitType, 0); });
    events.Destroyed.Add([this](IActor&) { Clear(); });
    events.Healed.Add([](IActor& who, const HealInfo& info) {
        if (!FogOfWar::VisibleManager::ShowsToPlayer(who)) return;
        const BattleEffectTable& table = BattleEffectTable::Instance();
        if (!info.isPotion) BattleEffectPool::Spawn(who, table.heal, false, MostAtOnce);
        else if (info.amount > 0) BattleEffectPool::Spawn(who, table.potionUse, false, MostAtOnce);
    });
    events.ConditionAdded.Add([this](IActor&, IActor*, ActorConditionType type) {
        ShowCondition(type);
        // ShowCondition comes first, as it notes the condition even when nothing may be shown. If
        // the stealth hides him from the player, what is already on him must go as well.
        if (type == ActorConditionType::Stealth && !CanPlay()) LeaveNoTrace();
    });
    events.ConditionRemoved.Add([this](IActor& who, ActorConditionType type) {
        HideCondition(type);
        if (type != ActorConditionType::Stealth) return;
        // Brings back the conditions he still has, including those that came while he was out of
        // sight, since ShowCondition leaves an entry for them too. Each key is already there, so
        // the walk adds none.
        for (const auto& [other, effect] : _conditionEffects)
            if (who.ConditionSystem().Has(ActorConditionType(other))) ShowCondition(ActorConditionType(other));
    });
    events.TimeUpdate.Add([this](float seconds, bool passes) {
        if (passes) OnTimeUpdate(seconds);
    });
    events.LayerChanged.Add([this](IActor&, int layer) {
        // In the light, or in the dark, with him.
        const auto bring = [layer](const Ref<PoolingEffect>& effect) {
            if (effect) effect->SetForceLayer(layer);
        };
        for (const auto* effects : {&_managedEffects, &_unmanagedEffects})
            for (const auto& effect : *effects) bring(effect);
        for (const auto& [type, effect] : _conditionEffects) bring(effect);
        bring(_buffMarkEffect);
    });
    events.Showed.Add([this](IActor&) {
        // The flag must change before the refresh, because that asks CanPlay.
        _hided = false;
        RefreshMoveSpeedEffect();
    });
    events.Hided.Add([this](IActor&) {
        _hided = true;
        Detach(_moveSpeedChangeEffect);
        Detach(_buffMarkEffect);
        StopAllEffectForcefully();
    });
    events.Entered.Add([](IActor& who) { BattleEffectUtil::ShowSpawnEffect(&who, BattleEffectUtil::SpawnEffectType::Default); });
    events.ProjectileFired.Add([](IActor&, Projectile& shot) { shot.Object().Add<ProjectileEffect>().Show(shot); });
    events.AreaCreated.Add([](IActor& caster, AreaOfEffect& area) { area.Object().Add<AreaOfEffectLook>().Show(area, caster); });
    // These two events are shared by all actors, unlike those of the actor himself, so each
    // handler must check that it is about its own body.
    AbsorbBehavior::Absorbed.Add(&actor, [this](IActor& who, IActor& from, const ActionArg::Absorb& arg) {
        if (&who == _body) ShowAbsorbed(from, arg);
    });
    AbsorbBehavior::Held.Add(&actor, [this](IActor& who, IActor& whom, const ActionArg::Absorb& arg, bool holds) {
        if (&who == _body) ShowHeld(whom, arg, holds);
    });
    events.WarningInfoAdded.Add([this](IActor&, const WarningInfo& info) { ShowWarning(info); });
    events.WarningInfoRemoved.Add([this](IActor&, const WarningInfo& info) { HideWarning(info); });
    events.SkillGradationDone.Add([this](IActor&, Skill& skill, int32_t gradationIdx) {
        StopLoops([&](const LoopingState& loop) {
            // An index of -1 ends the loops of all gradations of that skill; any other ends only
            // those with the same index.
            return loop.option == LoopOption::GradationTime && loop.bindingSkill == &skill &&
                   (gradationIdx == -1 || loop.gradationIdx == gradationIdx);
        }, true);
    });
    events.StackAdded.Add([this](IActor&, ActorStackType type, IActor*, int32_t count) {
        if (type == ActorStackType::DiceStack) ShowDice(count);
        if (type == ActorStackType::EmberfiendStack) _furyStacks += count;
    });
    events.StackRemoved.Add([this](IActor&, ActorStackType type, IActor*, int32_t count) {
        // Keeps the count from going below 0 when more stacks are taken than were counted.
        if (type == ActorStackType::EmberfiendStack) _furyStacks = std::max(0, _furyStacks - count);
    });
}

void EffectSystem::SetEnabled(bool on) {
    _enabled = on;
    if (!on) Clear();
}
bool EffectSystem::CanPlay() const { return _enabled && !_hided && FogOfWar::VisibleManager::ShowsToPlayer(*_body); }

void EffectSystem::Detach(Ref<PoolingEffect>& effect, bool immediate) {
    if (effect) effect->Stop(immediate);
    // Forgetting the reference lets the next call make a new effect even while the old one is
    // still fading.
    effect = nullptr;
}

/// What follows him would tell where he is.
void EffectSystem::LeaveNoTrace() {
    Detach(_moveSpeedChangeEffect);
    Detach(_buffMarkEffect);
    // Only the references are emptied. The keys stay, and the end of stealth goes by them to show
    // the conditions again.
    for (auto& [type, effect] : _conditionEffects) Detach(effect);
    StopLoops([](const LoopingState&) { return true; }, true);
}

// ---- what animations call for ----

GameObject* EffectSystem::FindBone(std::string_view name) const {
    // Null when there is no such bone; the callers then fall back to the body.
    return name == "Root" ? &_body->Object() : _body->Object().FindDeep(name);
}

/// Whether the same effect loops already; one that counts its time begins that anew.
bool EffectSystem::Prolong(const String& path) {
    for (LoopingState& loop : _loopingEffects) {
        // The name is the path because PlayEffect sets it so.
        if (!loop.effect || loop.effect->Object().Name() != path) continue;
        // With a life of 3 seconds of which 1 is left, it has 3 again.
        if (loop.option == LoopOption::LifeTime) loop.lifeTime = loop.maxLifeTime;
        return true;
    }
    return false;
}

void EffectSystem::PlayEffect(const ActionArg::Effect& arg) {
    if (!CanPlay() || (_noEffectOnDie && arg.State() == AnimationStateType::Die1)) return;
    const String path = arg.costumeResourcePathInfo.For(_body->Parameter().Schema()->costume, arg.resourcePath);
    if (arg.loop && Prolong(path)) return;
    // FollowBuff reads the skill's data without asking whether there is a skill, so such a loop
    // must not get that far.
    if (arg.loop && arg.loopOption == LoopOption::BuffKeepTime && !_body->SkillSystem().GetBindingSkill(arg.State()))
        return LogError(std::string(path.View()) + " is to last as long as a buff, but no skill plays its animation");
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(path);
    if (!effect) return;
    GameObject& object = effect->Object();
    // An instance made while everything is hidden must join in, because SetHideAndPauseAll reached
    // only the helpers of its moment. Actors of a cutscene stay visible.
    if (auto* helper = object.Get<EffectHelper>())
        helper->SetHideAndPause(!_body->HasTag(CutsceneActor) && EffectHelper::HideAndPauseAll());
    VantorHelper::SetLayer(object, _body->Object().Layer());
    // Prolong and StopEffect find the effect by this name, which is the path after the costume was
    // taken into account.
    object.SetName(path);
    effect->SetLoop(arg.loop);
    Place(*effect, arg);
    if (arg.loop) AddLoop(*effect, arg);
    effect->OnStop.Add(_body, [this](PoolingEffect& stopped) {
        // A stopped effect may still fade, so it leaves the loops now but stays managed until it
        // is despawned.
        std::erase_if(_loopingEffects, [&](const LoopingState& loop) { return loop.effect.Get() == &stopped; });
    });
    effect->OnDespawn.Add(_body, [this](PoolingEffect& gone) {
        std::erase_if(_managedEffects, [&](const auto& known) { return known.Get() == &gone; });
        _body->Events().EffectDespawned(gone.Object());
    });
    if (arg.applyChargeGuage)
        effect->OnUpdate.Add(_body, [this](PoolingEffect& growing) {
            // The size follows the gauge on every update while the charge is active; afterwards it
            // keeps the last value until the helper is reset.
            const auto* charge = _body->ActionSystem().Task<ChargeTask>(false);
            EffectHelper* helper = charge && charge->IsActive() ? growing.Object().Get<EffectHelper>() : nullptr;
            if (helper) helper->AddParticleSize(charge->Gauge());
        });
    if (arg.useDissolve) effect->Dissolve(arg.dissolveType, arg.dissolveDelay, arg.customDissolveColor);
    if (arg.alignParticleDirection) EffectHelper::AlignParticleDirection(object, _body->Forward());
    _body->Events().EffectSpawned(object);
    _managedEffects.push_back(effect);
}

void EffectSystem::Place(PoolingEffect& effect, const ActionArg::Effect& arg) const {
    GameObject& object = effect.Object();
    const GameObject& body = _body->Object();
    // Reads the parent's scale from its first axis alone, so this expects it to be the same on all
    // three.
    const float parentScale = body.Parent() ? Length(body.Parent()->WorldMatrix().Direction({1, 0, 0})) : 1;
    // What the animation does not set is taken from the instance's own local values.
    const Vec3 offset = arg.useLocalOffset ? arg.localOffset : object.LocalPosition();
    const Quat turn = arg.useLocalRotation ? Euler(arg.localRotation) : object.LocalRotation();
    const Vec3 scale = arg.useLocalScale ? arg.localScale : object.LocalScale();

    if (arg.boneName.empty() || arg.boneName == "None") {
        // A scale of 1 on a body of 2 under a parent of 1.5 becomes 3. The effect is not a child
        // of the body, so these scales have to be multiplied in by hand.
        object.SetLocalScale(scale * (body.LocalScale().x * parentScale));
        object.SetPosition(_body->Position() + Rotate(body.Rotation(), offset) * parentScale);
        object.SetRotation((arg.useWorldRotation ? Euler(arg.worldRotation) : body.Rotation()) * turn);
        return;
    }
    GameObject* bone = FindBone(arg.boneName.View());
    GameObject& point = bone ? *bone : _body->Object();
    // Takes the bone's place and turn as they are now, without becoming its child; only with
    // follow does it go along afterwards.
    if (arg.worldspace) {
        object.SetLocalScale(scale * parentScale);
        object.SetPosition(point.Position() + Rotate(point.Rotation(), offset));
        object.SetRotation(point.Rotation() * turn);
        if (arg.follow) effect.Follow(&point, offset);
        return;
    }
    // The parent comes first, so that the values below are meant relative to the bone.
    object.SetParent(&point);
    object.SetLocalPosition(offset);
    object.SetLocalRotation(turn);
    object.SetLocalScale(scale);
}

void EffectSystem::AddLoop(PoolingEffect& effect, const ActionArg::Effect& arg) {
    LoopingState loop;
    loop.option = arg.loopOption;
    loop.maxLifeTime = arg.lifeTime;
    // Points into the animation's data instead of copying, so that data must outlive the loop.
    loop.multiStates = &arg.multiStates;
    loop.bindingSkill = _body->SkillSystem().GetBindingSkill(arg.State());
    loop.gradationIdx = arg.gradationIdx;
    loop.effect = &effect;
    if (arg.loopOption == LoopOption::BuffKeepTime) FollowBuff(loop, arg.opIdx);
    // Comes after FollowBuff, which may have raised the longest life.
    loop.lifeTime = loop.maxLifeTime;
    _loopingEffects.push_back(loop);
}

/// It lasts as long as the buff that the skill gives: the one with an id, or the longest of those that only count time.
void EffectSystem::FollowBuff(LoopingState& loop, int32_t opIdx) const {
    const auto& groups = loop.bindingSkill->Data().opGroups;
    if (opIdx < 0 || size_t(opIdx) >= groups.size() || !groups[size_t(opIdx)]) return;
    for (const auto& op : groups[size_t(opIdx)]->addBuffOp) {
        if (op->uniqueBuffId != 0) {
            loop.uniqueBuffId = op->uniqueBuffId;
            loop.abilityType = op->abilityType;
        } else if (SkillKeepType(op->keepType) == SkillKeepType::OnTime) {
            // Times are in milliseconds: 5000 with 1000 more per level gives 7000 at level 3, so 7
            // seconds. The life given by the animation stays if it is longer.
            const int32_t keepTime = op->keepTime + (loop.bindingSkill->Level() - 1) * op->keepTimeInc;
            loop.maxLifeTime = std::max(loop.maxLifeTime, float(keepTime) / 1000);
        }
    }
    // Without an id there is no buff to ask for, so the loop counts down its time instead.
    if (loop.uniqueBuffId == 0) loop.option = LoopOption::LifeTime;
}

template <class Ends>
void EffectSystem::StopLoops(const Ends& ends, bool forcefully) {
    ForEachBackwards(_loopingEffects, [&](const LoopingState& loop) {
        if (!ends(loop)) return;
        // Holds its own reference, because stopping runs the OnStop handler, which erases the
        // entry that loop refers to.
        const Ref<PoolingEffect> effect = loop.effect;  // its end takes the entry away
        // No handler will come for an effect that is already gone, so its entry is erased here by
        // its place in the list.
        if (!effect) _loopingEffects.erase(_loopingEffects.begin() + (&loop - _loopingEffects.data()));
        else if (forcefully) effect->StopForcefully();
        else effect->Stop(true);
    });
}

// ---- by path ----

GameObject* EffectSystem::PlayEffect(const String& path, bool worldSpace) {
    // These effects are kept apart from those of the animations, so StopEffect does not find them,
    // while hiding the actor and Clear end them too.
    PoolingEffect* effect = CanPlay() ? EffectLoader::SpawnPoolingEffectByPath(path) : nullptr;
    if (!effect) return nullptr;
    GameObject& object = effect->Object();
    if (worldSpace) {
        // Only the position is set; turn and scale stay as the instance has them.
        object.SetPosition(_body->Position());
    } else {
        object.SetParent(&_body->Object());
        object.SetLocalPosition({});
        object.SetLocalRotation({});
        object.SetLocalScale(1);
    }
    effect->OnDespawn.Add(
        _body, [this](PoolingEffect& gone) { std::erase_if(_unmanagedEffects, [&](const auto& known) { return known.Get() == &gone; }); });
    _unmanagedEffects.push_back(effect);
    return &object;
}

void EffectSystem::StopEffect(const String& name, bool immediate) {
    // The walk below reads each name, so empty references have to go first.
    std::erase_if(_managedEffects, [](const auto& effect) { return !effect; });
    ForEachBackwards(_managedEffects, [&](const Ref<PoolingEffect>& effect) {
        if (effect->Object().Name() == name) effect->Stop(immediate);
    });
}

void EffectSystem::StopAllEffectForcefully() {
    for (auto* effects : {&_managedEffects, &_unmanagedEffects}) {
        // Empties the list before stopping anything, as the OnDespawn handlers erase from it and
        // would otherwise change it during the walk.
        const auto playing = std::exchange(*effects, {});
        for (size_t i = playing.size(); i-- > 0;)
            if (playing[i]) playing[i]->StopForcefully();
    }
}

void EffectSystem::Clear() {
    // Looping effects need no pass of their own: PlayEffect puts them among the managed ones too,
    // and their end removes the loop entry.
    StopAllEffectForcefully();
    for (const auto& [key, mark] : _warningMarkEfts)
        if (mark) mark->Stop();
    _warningMarkEfts.clear();
    Detach(_moveSpeedChangeEffect);
    Detach(_buffMarkEffect);
    Detach(_furyEffect);
    for (auto& [type, effect] : _conditionEffects) Detach(effect);
    for (auto& [held, effect] : _heldEffects) Detach(effect);
    _heldEffects.clear();
}

// ---- what happens to the actor ----

void EffectSystem::ShowHit(int32_t hitType, int32_t damageType) {
    if (!FogOfWar::VisibleManager::ShowsToPlayer(*_body)) return;
    if (const BattleEffectSpawner* hit = BattleEffectTable::Instance().GetHitEffectSpawner(hitType, damageType))
        BattleEffectPool::Spawn(*_body, *hit, true, MostAtOnce);
}

/// Something runs from the other's body to the hand that draws it.
void EffectSystem::ShowAbsorbed(IActor& from, const ActionArg::Absorb& arg) {
    ShowRim(from, arg.rimType, arg.rimColor, arg.rimDuration);
    PoolingEffect* effect = CanPlay() ? EffectLoader::SpawnPoolingEffectByPath(arg.resourcePath) : nullptr;
    if (!effect) return;
    GameObject *hand = FindBone(arg.boneName.View()), *spine = from.ModelData().Spine();
    // It loops because the ChainEffect decides when it ends: no duration is set, so it runs until
    // it is within reach of the hand.
    effect->SetLoop(true);
    effect->SetForceLayer(_body->Object().Layer());
    ChainEffect::Way way;
    // A speed of 0 or less leaves the default of the way.
    if (arg.pathSpeed > 0) way.pathSpeed = arg.pathSpeed;
    if (arg.followSpeed > 0) way.followSpeed = arg.followSpeed;
    way.aside = ConvertToAnimationCurve(arg.xCurve);
    way.up = ConvertToAnimationCurve(arg.yCurve);
    // A reused instance may still have the component from its last run.
    effect->Object().GetOrAdd<ChainEffect>().Play(spine ? *spine : from.Object(), hand ? *hand : _body->Object(), std::move(way));
}

/// On whoever is held, on the side of the one who holds him.
void EffectSystem::ShowHeld(IActor& whom, const ActionArg::Absorb& arg, bool holds) {
    if (arg.targetEffectResourcePath.empty()) return;
    if (!holds) {
        for (auto& [held, effect] : _heldEffects)
            if (held == &whom) Detach(effect);
        // Sweeps out all empty entries, both those detached just now and those whose effect went
        // by itself.
        return (void)std::erase_if(_heldEffects, [](const auto& entry) { return !entry.second; });
    }
    PoolingEffect* effect = CanPlay() ? EffectLoader::SpawnPoolingEffectByPath(arg.targetEffectResourcePath) : nullptr;
    if (!effect) return;
    const Vec3 middle = whom.CenterPos(), way = _body->CenterPos() - middle;
    // With the held one's middle at (0, 1, 0), the holder's at (4, 1, 0) and an offset of 0.5, the
    // effect stands at (0.5, 1, 0). If both middles coincide there is no direction, so it stays in
    // the middle.
    const Vec3 aside = Length(way) > 0 ? Normalized(way) * arg.targetEffectOffset : Vec3{};
    effect->SetLoop(true);
    effect->SetForceLayer(whom.Object().Layer());
    effect->Object().SetPosition(middle + aside);
    effect->Follow(&whom.Object(), middle + aside - whom.Position());
    _heldEffects.emplace_back(&whom, effect);
}

void EffectSystem::PlayBuffDebuffMarkEffect(bool isBuff) {
    if (!CanPlay() || !ShowBuffDebuffMark()) return;
    // There is one mark at a time, so a new one replaces the last.
    Detach(_buffMarkEffect);
    const BattleEffectTable& table = BattleEffectTable::Instance();
    PoolingEffect* mark = BattleEffectUtil::Spawn(isBuff ? table.buffMark : table.debuffMark, *_body);
    if (!mark) return;
    mark->SetForceLayer(_body->Object().Layer());
    mark->OnDespawn.Add(_body, [this](PoolingEffect& gone) {
        // A replaced mark may be despawned later than its successor was stored, so only its own
        // reference is cleared.
        if (_buffMarkEffect.Get() == &gone) _buffMarkEffect = nullptr;
    });
    BattleEffectUtil::TranslateToCamera(mark->Object(), _body->Radius());
    _buffMarkEffect = mark;
}

void EffectSystem::ShowCondition(ActorConditionType type) {
    const ConditionEffect* row = BattleEffectTable::Instance().GetConditionEffect(type);
    // Looking the type up makes an entry even if nothing is shown, and the end of stealth relies
    // on that. An effect already there is kept.
    Ref<PoolingEffect>& shown = _conditionEffects[int32_t(type)];
    if (!row || shown || !CanPlay()) return;
    PoolingEffect* effect = BattleEffectUtil::Spawn(row->loopingEffect, *_body);
    if (!effect) return;
    effect->SetLoop(true);
    effect->SetForceLayer(_body->Object().Layer());
    shown = effect;
}
void EffectSystem::HideCondition(ActorConditionType type) {
    Detach(_conditionEffects[int32_t(type)]);
    // The looping effect goes in any case, the closing one appears only if the actor may show
    // effects now.
    const ConditionEffect* row = CanPlay() ? BattleEffectTable::Instance().GetConditionEffect(type) : nullptr;
    if (PoolingEffect* last = row ? BattleEffectUtil::Spawn(row->endEffect, *_body) : nullptr) last->SetForceLayer(_body->Object().Layer());
}

void EffectSystem::ShowWarning(const WarningInfo& info) {
    // One mark per key: a second warning with the same key is ignored until HideWarning removes
    // the first.
    if (info.arg->dontRender || _warningMarkEfts.Find(info.arg->key)) return;
    const auto* spawners = BattleEffectTable::Instance().GetWarningMarkEffect(info.arg->eftType);
    if (!spawners) return;
    const bool isCircle = info.arg->type == ActionArg::ShowWarningMark::Shape::Circle;
    PoolingEffect* effect = BattleEffectUtil::Spawn(isCircle ? spawners->circle : spawners->line, Vec3());
    WarningMarkEffect* mark = effect ? effect->Object().Get<WarningMarkEffect>() : nullptr;
    if (!mark) return;
    mark->Play(*_body, info);
    _warningMarkEfts.Add(info.arg->key, mark);
}
void EffectSystem::HideWarning(const WarningInfo& info) {
    const auto* mark = _warningMarkEfts.Find(info.arg->key);
    if (!mark) return;
    if (*mark) (*mark)->Stop();
    _warningMarkEfts.Remove(info.arg->key);
}

void EffectSystem::OnTimeUpdate(float seconds) {
    // Counts down before asking, so a loop whose time runs out in this step ends in it.
    for (LoopingState& loop : _loopingEffects)
        if (loop.option == LoopOption::LifeTime) loop.lifeTime -= seconds;
    StopLoops([this](const LoopingState& loop) {
        return (loop.option == LoopOption::LifeTime && loop.lifeTime <= 0) ||
               (loop.option == LoopOption::BuffKeepTime &&
                !_body->Parameter().HasUniqueBuff(loop.uniqueBuffId, ActorAbilityType(loop.abilityType)));
    });
    RefreshMoveSpeedEffect();
    RefreshFury();
}

void EffectSystem::RefreshMoveSpeedEffect() {
    float rate = _body->Parameter().GetDynamicAbility(ActorAbilityType::MoveSpdRate);
    // Goes on with a rate of 0 while an effect is still there, since it has to be taken away
    // below.
    if ((rate == 0 && !_moveSpeedChangeEffect) || ActorTypeUtil::IsNonCharacterType(_body->ActorType)) return;
    const Stage* stage = Stage::Instance();
    const bool isOver = stage && stage->Result() != BattleResult::None;  // winners stand there as they are
    if (_body->IsDead() || isOver || !CanPlay()) rate = 0;
    // A change from 0.3 to -0.2 needs the other effect, so the old one goes and the next block
    // makes a new one. From 0.3 to 0.5 the same one stays.
    if (rate == 0 || (rate > 0) != (_lastMoveSpeedRate > 0)) Detach(_moveSpeedChangeEffect);
    if (rate == 0) return;
    if (!_moveSpeedChangeEffect) {
        const BattleEffectTable& table = BattleEffectTable::Instance();
        PoolingEffect* made = BattleEffectUtil::Spawn(rate > 0 ? table.moveSpeedBoost : table.moveSpeedDown, _body->Position());
        if (!made) return;
        made->SetLoop(true);
        _moveSpeedChangeEffect = made;
        _lastMoveSpeedRate = rate;
    }
    // The effect is no child of the body, so it is moved along at each refresh.
    _moveSpeedChangeEffect->Object().SetPosition(_body->Position());
}

// ---- two who have effects of their own ----

/// The die that turns up `face` to the camera.
void EffectSystem::ShowDice(int32_t face) {
    PoolingEffect* effect = BattleEffectUtil::Spawn(BattleEffectTable::Instance().diceOfDice, *_body);
    if (!effect) return;
    const CameraController* camera = CameraController::Instance();
    if (GameObject* dice = effect->Object().Find("Dice"); dice && camera) {
        const GameObject& eye = camera->Eye().Object();
        const Vec3 right = Rotate(eye.Rotation(), {1, 0, 0});
        // The aim runs from the top of the actor's body to the camera, and over is at right angles
        // to it and to the camera's right.
        const Vec3 aim = eye.Position() - (_body->Position() + Vec3{0, _body->Height(), 0}), over = Cross(right, aim);
        const auto minus = [](Vec3 v) { return v * -1.0f; };
        // Each face picks which axis of the die points along the aim: forward or back for 1 and 6,
        // up or down for 5 and 2, and one of the sides for 3 and 4. Other numbers are shown like
        // 1.
        dice->SetRotation(face == 2   ? LookRotation(over, minus(aim))
                          : face == 3 ? LookRotation(minus(right), over)
                          : face == 4 ? LookRotation(right, over)
                          : face == 5 ? LookRotation(minus(over), aim)
                          : face == 6 ? LookRotation(minus(aim), minus(over))
                                      : LookRotation(aim, over));
    }
    effect->SetForceLayer(_body->Object().Layer());
}

void EffectSystem::RefreshFury() {
    constexpr int32_t FirstRace = 14000, LastRace = 14002, StacksOfFury = 4;
    const int32_t race = _body->Parameter().RaceType();
    // The dead are left alone here, as the Died handler has already let the effect go.
    if (race < FirstRace || race > LastRace || _body->IsDead()) return;
    // With 3 stacks the effect is let go, and the fourth brings it.
    if (_furyStacks < StacksOfFury) return Detach(_furyEffect, false);
    if (!_furyEffect) {
        PoolingEffect* made = EffectLoader::SpawnPoolingEffectByPath("Effect/WorldBoss/Emberfiend/Effect_Emberfiend_Fury_01");
        if (!made) return;
        made->SetLoop(true);
        _furyEffect = made;
    }
    _furyEffect->Object().SetPosition(_body->Position() + Vec3{0, 1, 0});
}

}  // namespace game
