/*
 * Builds an actor's skills from the list in his parameters and lets the actor's events drive them.
 * Time updates advance the skills; a late update opens with the context, lets the unbidden skills
 * act on what it has gathered, and closes it again. Uses and changes of animation move _current,
 * the skill in progress. The other lists hold bare pointers to what _skills owns, and ResetSkills
 * builds them all anew.
 */
#include "battle/rules/skill/SkillSystem.h"

#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/SummonMaster.h"
#include "data/BalanceManager.h"
#include "data/Global.h"

namespace game {

// Meant to run once for an actor: each call adds the handlers to his events again, and they hold
// this, which has to outlive those events. _body comes first, since Listen and ResetSkills read
// it.
void SkillSystem::Init(IActor& actor) {
    _body = &actor;
    _everybody = &ActorManager::Instance();
    ActorEvents& events = actor.Events();
    events.SkillUse.Add([this](IActor&, Skill& skill) { OnUsed(skill); });
    events.SkillDone.Add([this](IActor&, Skill& skill) { _context.OnSkillDone(skill); });
    events.AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType next) { OnStateChanged(next); });
    events.TimeUpdate.Add([this](float seconds, bool passes) {
        if (!passes || seconds <= 0 || !_enabled || !_everybody->Playable) return;
        _autoSkillDelay = std::max(0.0f, _autoSkillDelay - seconds);
        _context.OnUpdateByTime(seconds);
        for (Skill* skill : _all)
            if (skill->FeelsTime()) skill->Update(seconds);
    });
    events.BeginLateUpdate.Add([this] {
        if (Acts()) _context.OnBeginLateUpdate();
    });
    events.LateUpdate.Add([this] {
        if (!Acts() || !IStage::CurrentRules().EnableAutoSkillUse()) return;  // where people only walk
        // A skill that waits for events is left alone in a quiet frame. The context is asked anew
        // for each skill, so what one does can wake those after it.
        for (Skill* skill : _unbidden)
            if (_context.HasAnythingHappened() || !skill->WaitsForEvents()) skill->LateUpdate();
    });
    events.EndLateUpdate.Add([this] {
        if (Acts()) _context.OnEndLateUpdate();
    });
    Listen();
    ResetSkills();
}

bool SkillSystem::Acts() const { return _enabled && _everybody->Playable && (!_body->TimeUpdateChecker || _body->TimeUpdateChecker()); }

/// What skills that act by themselves want to know.
void SkillSystem::Listen() {
    ActorEvents& events = _body->Events();
    // One blow is told twice: to the attacker's context as a hit, and to this one as damage. A
    // blow may have no attacker, and an attacker no context.
    events.Damaged.Add([this](IActor& hurt, const DamageInfo& blow) {
        if (blow.attacker)
            if (auto* context = blow.attacker->SkillSystem().SkillConstraintContext())
                context->OnHit(hurt, blow.skillType, blow.hitType, blow.isCritical);
        _context.OnDamaged(blow.attacker, blow.hitType, blow.isCritical, blow.damageType);
    });
    events.Evaded.Add([this](IActor&, IActor*, int32_t) { _context.OnEvaded(); });
    events.Kill.Add([this](IActor&, IActor& killed) { OnKill(killed); });
    events.Summoned.Add([this](IActor&, IActor& slave) {
        if (!slave.CantBeTarget) _context.OnSummon(slave);
    });
    events.ConditionGave.Add([this](IActor&, IActor& target, ActorConditionType type) { _context.OnConditionGave(target, type); });
    events.ConditionAdded.Add([this](IActor&, IActor* invoker, ActorConditionType type) { _context.OnConditionAdded(invoker, type); });
    events.Heal.Add([this](IActor&, IActor& target, const HealInfo& info) { _context.OnHeal(target, info.flag); });
    events.StackAdded.Add([this](IActor&, ActorStackType type, IActor*, int32_t) {
        for (Skill* skill : _all) skill->OnStackChanged(type, true);
    });
    events.StackRemoved.Add([this](IActor&, ActorStackType type, IActor*, int32_t) {
        for (Skill* skill : _all) skill->OnStackChanged(type, false);
    });
}

void SkillSystem::OnUsed(Skill& skill) {
    constexpr float AutoSkillDelay = 4;
    // Both kinds share one delay: after a Rage skill, CanUseAutoSkill refuses Friendship too until
    // 4 seconds of updates have passed.
    if (skill.HasTag(SkillTagType::Friendship) || skill.HasTag(SkillTagType::Rage)) _autoSkillDelay = AutoSkillDelay;
    _context.OnSkillUsed(skill);
    // An instant skill doesn't become the current one, so the one in progress goes on.
    if (!skill.IsInstantSlot()) _current = &skill;
}
/// What ends takes its conditions along, before the next one brings its own. So does the step of a combo that another follows.
void SkillSystem::EndCurrent() {
    // _current is cleared before Done runs, so an event from Done that leads back here can't end
    // the same skill twice.
    if (_current) std::exchange(_current, nullptr)->Done();
}
bool SkillSystem::CanUseAutoSkill(const Skill& skill) const {
    return _autoSkillDelay <= 0 || !(skill.HasTag(SkillTagType::Friendship) || skill.HasTag(SkillTagType::Rage));
}

void SkillSystem::OnKill(IActor& killed) {
    // A slave that can't be targeted is announced to nobody as a kill.
    if (killed.CantBeTarget && SummonSlave::MasterOf(killed)) return;
    for (const auto& actor : _everybody->Actors()) {
        if (!actor || !ActorTypeUtil::IsCharacterType(actor->ActorType)) continue;
        if (auto* context = actor->SkillSystem().SkillConstraintContext()) context->OnDeadBroadcast(*actor, killed);
    }
    _context.OnKill(killed);
}

void SkillSystem::ResetSkills() {
    // Whatever points into _skills here is emptied with it, and before the early return, so none
    // of these members keeps a destroyed skill. The running auto delay stays.
    _skills.clear();
    _all.clear();
    _control.clear();
    _awakened.clear();
    _unbidden.clear();
    _byState = {};
    _ultimate = _current = nullptr;
    const SkillBalanceData* data = BalanceManager::GetSkillBalanceData();
    if (!data) return;
    for (const int64_t known : _body->Parameter().SkillList()) {
        const SkillData* row = data->FindSkillData(Global::GetHighInt(known));
        if (!row) continue;
        // One number holds two: the row's id in the high half, the Skill's third argument in the
        // low. The unique_ptr keeps the Skill's address steady while _skills grows, which the
        // pointers below rely on.
        Skill& skill = *_skills.emplace_back(std::make_unique<Skill>(*_body, *row, Global::GetLowInt(known)));
        _all.push_back(&skill);
        if (skill.IsActiveSlot()) _control.push_back(&skill);
        if (skill.HasTag(SkillTagType::Awaken) && skill.HasTag(SkillTagType::Auto)) _awakened.push_back(&skill);
        if (skill.ActsUnbidden()) _unbidden.push_back(&skill);
        if (skill.IsUltimateSlot()) _ultimate = &skill;
        if (!skill.IsInstantSlot()) skill.BeforeUse.Add([this](Skill&) { EndCurrent(); });
        // Some skills keep step with another.
        skill.GradationChanged.Add([this](Skill& changed) {
            // A follower names its leader by number: its gradationType is the leader's skillId
            // plus FollowSkillId_Start. The list is read when the event comes, so followers built
            // after their leader are found too.
            for (Skill* other : _control)
                if (other->Data().gradationType == changed.Data().skillId + int32_t(SkillGradationType::FollowSkillId_Start))
                    other->ReadyGradationIdx(changed.GradationReadyIdx());
        });
    }
    // Needs the finished _all, because FindByState looks through it.
    _byState.Fill([this](AnimationStateType state) { return FindByState(state); });
    _context.Reset();
}

// An exact match in any skill beats a match by category, and within each pass the first skill in
// the list wins. Skills of level 0 don't count.
Skill* SkillSystem::FindByState(AnimationStateType state) const {
    for (Skill* skill : _all)
        if (skill->Level() > 0 && skill->Plays(state)) return skill;
    // Steps of one animation belong to whoever plays its beginning.
    const auto category = AnimationStateUtility::Category(state);
    if (category != AnimationStateCategoryType::None)
        for (Skill* skill : _all)
            if (skill->Level() > 0 && AnimationStateUtility::Category(skill->FirstAnimation()) == category) return skill;
    return nullptr;
}
bool SkillSystem::HasHealOpSkill() const {
    return std::any_of(_all.begin(), _all.end(), [](const Skill* skill) { return skill->HasHealOrShieldOp(); });
}
int SkillSystem::CountSkillTag(int32_t tag, bool friendTarget, bool enemyTarget, bool selfTarget) const {
    // A skill counts once, however many of the wanted sides fit; one for All fits both enemy and
    // self.
    return int(std::count_if(_all.begin(), _all.end(), [=](const Skill* skill) {
        using enum TargetType;
        const TargetType type = skill->TargetType();
        const bool isEnemy = type == Enemy || type == All || type == EnemyAndFriend;
        const bool isSelf =
            type == Self || type == FriendAndSelf || type == All || type == FriendAndSelfButNoSlave || type == SameSpawnGroup;
        return skill->Data().HasTag(tag) &&
               ((friendTarget && ActorExtensions::IsFriendType(type)) || (enemyTarget && isEnemy) || (selfTarget && isSelf));
    }));
}
Skill* SkillSystem::FindSkill(int32_t type) const {
    for (Skill* skill : _all)
        if (skill->Type() == type) return skill;
    return nullptr;
}

void SkillSystem::OnStateChanged(AnimationStateType next) {
    for (Skill* skill : _all) skill->OnAnimationStateChanged(next);
    // Steps bound to the current skill keep it going, and Charge1 does so whatever it is bound to.
    // A state without a skill ends it.
    if (next != AnimationStateType::Charge1 && GetBindingSkill(next) != _current) EndCurrent();
}

}  // namespace game
