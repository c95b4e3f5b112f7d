// What only those have who fight: buffs from skills, and what friends give each other. See ActorParameter.h.
#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/SummonMaster.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/object/World.h"

namespace game {
namespace {

/// Everybody who can help others, or be helped, by being there.
struct PassiveLinks {
    explicit PassiveLinks(World&) {}
    std::vector<Ref<IActor>> actors;
    std::vector<Ref<IActor>> helpers;  // the few of them who help anybody

    /// Each is reckoned anew once, with the stage's next step, however many helpers come and go until then.
    void Refresh(IActor& actor);

private:
    void RefreshAll();

    std::vector<Ref<IActor>> _due;
    // The stage that already holds a pending RefreshAll, or null when none is pending.
    Ref<Living> _dueWith;
};

void PassiveLinks::Refresh(IActor& actor) {
    // An actor already waiting is not listed twice, so several changes before the next step cost
    // him one reset.
    if (std::ranges::find(_due, &actor, &Ref<IActor>::Get) == _due.end()) _due.push_back(&actor);
    IStage* stage = IStage::Current();
    // Without a stage there is nothing to wait for, so the reset happens within this call.
    if (!stage) return RefreshAll();
    if (_dueWith.Get() == stage) return;
    _dueWith = stage;
    stage->GetTweens().After(stage, 0, [this] { RefreshAll(); });
}
/// They get what they gain in health, or lose it; nobody dies of that.
void PassiveLinks::RefreshAll() {
    // Both the mark and the list are emptied before any actor is reset, so a Refresh called
    // meanwhile starts a new round and doesn't change the list being walked.
    _dueWith = nullptr;
    for (const auto& actor : std::exchange(_due, {})) {
        if (!actor) continue;
        const float before = actor->MaxHp();
        actor->ChangeParameter().Reset(true);
        // If the maximum goes from 1000 to 1200, a current health of 300 becomes 500. When the 200
        // are lost again, somebody with 150 left keeps 1 and doesn't fall to -50. The dead are
        // left as they are.
        const float change = actor->MaxHp() - before;
        if (change != 0 && !actor->IsDead()) actor->SetCurHp(std::max(1.0f, actor->CurHp() + change));
    }
}

// Whoever fails this never gets into the lists of PassiveLinks, so he neither gives nor receives.
bool CanBeLinked(const IActor& actor) {
    if (actor.HasTag(ShownActor | EscortTargetActor | DefenseTargetActor | MinionActor) || actor.CantBeTarget || actor.IsFixture() ||
        actor.AIForbidTargetingFromFriendSkill || SummonSlave::MasterOf(actor))
        return false;
    return !ActorTypeUtil::IsNonCharacterType(actor.ActorType) && actor.ActorType != ActorType::Tower &&
           actor.ActorType != ActorType::Puppet;
}

/// Whom a skill helps by its being there; null when it doesn't do that.
const SkillConstraint* LinkOf(int64_t known) {
    const SkillData* data = RowOf::Skill(Global::GetHighInt(known));
    if (!data || !data->HasTag(int32_t(SkillTagType::PassiveSlot) | int32_t(SkillTagType::Auto)) || data->autoUseConstraints.empty())
        return nullptr;
    // Just the first constraint is looked at: it must be of the kind Started, and its hitTarget
    // then says who is helped.
    const SkillConstraint& first = *data->autoUseConstraints.front();
    return first.cond == SkillConstraint_ConditionType::Started ? &first : nullptr;
}

/// What an ability is worth for buffs that are a share of it.
float ShareBase(const ActorParameterBase& parameter, const SkillAddBuffOpData& op) {
    using enum ActorAbilityType;
    const BattleBalanceData& rules = BattleRows();
    const auto given = [&](ActorAbilityType type) {
        return parameter.GetStaticAbility(type, op.refItemAbility, op.refSkillAbility, false);
    };
    const auto value = [&](bool attack, int32_t damageType) {
        // The general bonuses for all damage types come first; those for physical and magic are
        // added on top for each bit set in the mask, so a mask with both bits gathers both.
        float flat = given(attack ? AllAtk : AllDef), rate = given(attack ? AllAtkRate : AllDefRate);
        if (damageType & int32_t(DamageType::Physical)) {
            flat += given(attack ? PhyAtk : PhyDef);
            rate += given(attack ? PhyAtkRate : PhyDefRate);
        }
        if (damageType & int32_t(DamageType::Magic)) {
            flat += given(attack ? MagAtk : MagDef);
            rate += given(attack ? MagAtkRate : MagDefRate);
        }
        const float born = float(attack ? rules.CalcAttack(parameter, damageType, true, true, false, 0, nullptr)
                                        : rules.CalcDefense(parameter, damageType, true, true));
        // The rate works on the flat bonus and the inborn value together. With flat 50, rate 20
        // and born 200 the gain is 50 + 0.2 * 250 = 100; refInitialAbility makes it 300 by
        // counting the inborn value too.
        const float more = flat + rate / 100 * (flat + born);
        return op.refInitialAbility ? born + more : more;
    };
    enum { Attack = 1, PhysicalDefence, MagicDefence, BothDefences, BetterDefence };
    switch (op.refAbilityType) {
        case Attack:
            return value(true, parameter.DamageType());
        case PhysicalDefence:
        case MagicDefence:
        case BothDefences:
            // The cases 2, 3 and 4 turn into the damage masks 1, 2 and 3, so the order of the enum
            // above must not change.
            return value(false, op.refAbilityType - 1);
        case BetterDefence:
            return std::max(value(false, int32_t(DamageType::Physical)), value(false, int32_t(DamageType::Magic)));
        default:
            return 0;
    }
}

}  // namespace

void ActorParameter::SetOwner(IActor* owner) { _owner = owner; }

// Builds a buff from a skill's row and level and hands it to AddBuffDebuff. The result is empty
// when the ability can't be buffed this way or the buff is refused. Otherwise it is the plain
// amount for the level, without stacks, shield scaling or the share of another ability.
std::optional<float> ActorParameter::ApplySkillBuff(IActor* invoker, int32_t skillType, int32_t skillLevel, const SkillAddBuffOpData& op) {
    const auto ability = ActorAbilityType(op.abilityType);
    if (ability == ActorAbilityType::Hp || ability == ActorAbilityType::HpRate || op.abilityType < 0) return {};
    // Level 1 gives the fixed amount alone; with 10 fixed and 2 for each further level, level 4
    // gives 16. The subtraction is done in 64 bits so that the lowest possible level can't
    // overflow.
    const float levels = float(int64_t(skillLevel) - 1), amount = op.fixAmount + levels * op.amountInc;
    DynamicValue::Buff buff;
    buff.val = amount;
    buff.valIncByStack = op.amountIncByStack + levels * op.amountIncByLvPerStack;
    buff.refStackType = op.refStackType;
    buff.maxStackCount = op.maxStackCount;
    if (ability == ActorAbilityType::Shield || ability == ActorAbilityType::UsableShield) {
        // A shield is as strong as it was when it was given: a share of the health of whoever gets it.
        buff.val += std::exchange(buff.valIncByStack, 0.0f) * float(GetStackCount(ActorStackType(std::exchange(buff.refStackType, 0))));
        buff.maxStackCount = 0;
        buff.val *= IStage::CurrentRules().ShieldWeight() / 100 * (_owner ? _owner->MaxHp() : float(MaxHp()));
    }
    if (op.refAbilityType > 0) buff.val += op.amountIncRateByAbility * ShareBase(*this, op) / 100;
    buff.reqStackType = op.reqStackType;
    buff.reqStackCnt = op.reqStackCnt;
    // A buff whose required stacks are still missing is added all the same, but marked as lacking
    // them.
    buff.notEnoughReqStack = op.reqStackType != 0 && GetStackCount(ActorStackType(op.reqStackType)) < op.reqStackCnt;
    buff.uniqueBuffId = op.uniqueBuffId;
    buff.keepType = SkillKeepType(op.keepType);
    buff.invoker = invoker;
    switch (buff.keepType) {
        case SkillKeepType::OnStackExists:
            buff.keepValue = op.keepStackType;
            break;
        case SkillKeepType::OnSummon:
            buff.keepValue = invoker ? invoker->SummonMaster().CurSummonId() : 0;
            break;
        case SkillKeepType::OnGradation:
            // The gradation index takes the top 8 bits and the skill type is added below it; index
            // 2 gives 2 * 16777216 + skillType. A negative index is stored as 255.
            buff.keepValue = int32_t(uint32_t(op.keepGradationIdx < 0 ? 255 : op.keepGradationIdx) << 24) + skillType;
            break;
        default:
            // The time grows with each level after the first; it is reckoned in 64 bits and
            // clamped, so a huge level can't wrap around to a negative time.
            buff.keepValue = int32_t(std::clamp<int64_t>(op.keepTime + (int64_t(skillLevel) - 1) * op.keepTimeInc, INT32_MIN, INT32_MAX));
    }
    if (!AddBuffDebuff(ability, buff, BuffFlag(op.buffFlag))) return {};
    // Whoever comes back after a broken line has his stacks before his skills begin, and perhaps as many as there can be.
    const auto grows = ActorStackType(buff.refStackType);
    if (const int32_t gathered = buff.refStackType != 0 ? GetStackCount(grows) : 0; gathered > 0) UpdateByStack(grows, gathered);
    return amount;
}

// ---- passive links ----

bool ActorParameter::Helps(const IActor& other) const {
    // Nobody helps himself, and nobody helps before he has joined or after he has left.
    if (!_isLinked || !_owner || &other == _owner.Get()) return false;
    return std::any_of(SkillList().begin(), SkillList().end(), [&](int64_t skill) {
        const SkillConstraint* link = LinkOf(skill);
        return link && ActorExtensions::CheckTargetType(*_owner, other, link->hitTarget);
    });
}

void ActorParameter::ApplyPassiveSkillsOfOthers() {
    if (!_isLinked || !_owner) return;
    for (const auto& other : _owner->GetWorld().Service<PassiveLinks>().helpers) {
        // Helpers are weak references that may have gone empty, and the owner can be in the list
        // himself.
        if (!other || other == _owner) continue;
        for (const int64_t skill : other->Parameter().SkillList()) {
            const int32_t level = Global::GetLowInt(skill);
            const SkillConstraint* link = level > 0 ? LinkOf(skill) : nullptr;
            if (!link || !ActorExtensions::CheckTargetType(*other, *_owner, link->hitTarget)) continue;
            const int32_t type = Global::GetHighInt(skill);
            // The row needs no null check here, because LinkOf has found the same row for this
            // skill.
            for (const auto& group : RowOf::Skill(type)->opGroups) ApplySkillStaticBuff(type, level, group->addBuffOp);
        }
    }
}

void ActorParameter::JoinFriends() {
    if (_isLinked || !_owner || !CanBeLinked(*_owner) || !IsValid()) return;
    PassiveLinks& links = _owner->GetWorld().Service<PassiveLinks>();
    // This has to be set before the reset below, since ApplyPassiveSkillsOfOthers does nothing for
    // an actor who isn't linked.
    _isLinked = true;
    // The newcomer is reset at once, and just when somebody present helps him; those whom he helps
    // wait for the stage's next step.
    if (std::ranges::any_of(links.helpers, [this](const auto& other) { return other && other->Parameter().Helps(*_owner); })) Reset(true);
    links.actors.push_back(_owner);
    // Whoever has no linking skill is still listed among the actors, so that later helpers find
    // him, but he changes nothing for the others.
    if (std::ranges::none_of(SkillList(), LinkOf)) return;
    links.helpers.push_back(_owner);
    RefreshFriends();
}
void ActorParameter::LeaveFriends() {
    if (!_isLinked || !_owner) return;
    PassiveLinks& links = _owner->GetWorld().Service<PassiveLinks>();
    const auto isGone = [this](const auto& other) { return !other || other == _owner; };
    std::erase_if(links.actors, isGone);
    // He must be out of the helpers before his friends are reset, which without a stage happens
    // right here, or they would gain from him again. The mark _isLinked is cleared last because
    // Helps, which picks those friends, answers false without it.
    if (std::erase_if(links.helpers, isGone)) RefreshFriends();
    _isLinked = false;
}

void ActorParameter::RefreshFriends() {
    PassiveLinks& links = _owner->GetWorld().Service<PassiveLinks>();
    for (const auto& other : links.actors)
        if (other && Helps(*other)) links.Refresh(*other);
}

}  // namespace game
