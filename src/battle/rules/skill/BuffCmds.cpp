/*
 * Carries changes to abilities, conditions, cool-downs and whole sides as pooled commands. Create
 * takes a command from the pool and fills it, Travel names the fields that pass through the
 * archive, and OnRun applies them. Actors are held by Ref and may be gone by then, so each OnRun
 * first checks for the one it works on. AddBuffCmd and AddGlobalBuffCmd can also carry a result
 * reckoned by the server, which then takes precedence over what this machine would work out.
 */
#include "battle/rules/skill/BuffCmds.h"

#include <cmath>
#include <string>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/Condition.h"
#include "battle/rules/skill/GlobalBuffs.h"
#include "battle/rules/skill/Skill.h"
#include "data/RowOf.h"

namespace game {

// ---- abilities ----

AddBuffCmd& AddBuffCmd::Create(const SkillUse& use) {
    // The skill's type and level are copied, so that OnRun can work without the SkillUse. The
    // buffs themselves come afterwards by Add.
    AddBuffCmd& command = Pop(&use.Body());
    command._target = &use.target;
    command._targetType = use.context.targetType;
    command._maxTargetNo = use.context.maxTargetNo;
    command._skillType = use.skill.Type();
    command._skillLevel = use.skill.Level();
    return command;
}
// Only what is named here passes through the archive, so a new field that OnRun reads has to be
// added here too.
void AddBuffCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("targetType", _targetType);
    archive.Field("skillType", _skillType);
    archive.Field("skillLevel", _skillLevel);
    archive.Field("maxTargetNo", _maxTargetNo);
    archive.Field("targetHp", _targetHp);
    archive.Field("targetMaxHp", _targetMaxHp);
    archive.Each("buffs", _buffs, [&](SkillAddBuffOpData& op) {
        archive.Field("reqStackType", op.reqStackType);
        archive.Field("reqStackCnt", op.reqStackCnt);
        archive.Field("abilityType", op.abilityType);
        archive.Field("fixAmount", op.fixAmount);
        archive.Field("amountInc", op.amountInc);
        archive.Field("refStackType", op.refStackType);
        archive.Field("amountIncByStack", op.amountIncByStack);
        archive.Field("amountIncByLvPerStack", op.amountIncByLvPerStack);
        archive.Field("maxStackCount", op.maxStackCount);
        archive.Field("refAbilityType", op.refAbilityType);
        archive.Field("amountIncRateByAbility", op.amountIncRateByAbility);
        archive.Field("refInitialAbility", op.refInitialAbility);
        archive.Field("refItemAbility", op.refItemAbility);
        archive.Field("refSkillAbility", op.refSkillAbility);
        archive.Field("keepType", op.keepType);
        archive.Field("keepTime", op.keepTime);
        archive.Field("keepTimeInc", op.keepTimeInc);
        archive.Field("keepGradationIdx", op.keepGradationIdx);
        archive.Field("keepStackType", op.keepStackType);
        archive.Field("uniqueBuffId", op.uniqueBuffId);
        archive.Field("buffFlag", op.buffFlag);
    });
}
static bool IsHealth(int32_t ability) { return ability == int32_t(ActorAbilityType::Hp) || ability == int32_t(ActorAbilityType::HpRate); }
void AddBuffCmd::OnRun() {
    IActor* target = _target.Get();
    if (!target) return;
    // Meant for one: on himself, or with a limit of 0 or 1. A limit of -1 doesn't count as one, so
    // -1 and 3 both give false.
    const bool isForOne = _targetType == TargetType::Self || (_maxTargetNo != -1 && _maxTargetNo < 2);
    bool givesHealth = false;
    for (const SkillAddBuffOpData& op : _buffs) {
        // Noted before the buff is applied, because health is raised below even if ApplySkillBuff
        // returns no amount for it.
        givesHealth |= IsHealth(op.abilityType);
        const std::optional<float> amount = target->ChangeParameter().ApplySkillBuff(_actor.Get(), _skillType, _skillLevel, op);
        // No amount, no news: neither the target's listeners nor the giver's hear of this one.
        if (!amount) continue;
        const BuffInfo info{_actor.Get(), _skillType, ActorAbilityType(op.abilityType), *amount, isForOne};
        target->Events().BuffAdded(*target, info);
        // The giver may be gone by now; the target has had his event already.
        if (_actor) _actor->Events().BuffAddedToTarget(*_actor, *target, info);
    }
    if (_targetMaxHp > 0) {  // the server has reckoned
        // The maximum goes first, so that the current health is set against the new one.
        target->FixedMaxHp = _targetMaxHp;
        target->SetCurHp(_targetHp);
    } else if (givesHealth) {
        RaiseMaxHp();
    }
}
/// More health is no buff: it stays, and who was well is well afterwards.
void AddBuffCmd::RaiseMaxHp() {
    // Builds the whole new list, since the setters below replace what was there: first this
    // command's health values, then those from before. Relies on OnRun having checked the target.
    List<int32_t> values;
    for (const SkillAddBuffOpData& op : _buffs)
        if (IsHealth(op.abilityType))
            values.push_back(ExtraBuffOpUtil::MakeOpVal(op.abilityType, op.fixAmount + op.amountInc * float(_skillLevel - 1)));
    // Has to be asked before the new values are set, because afterwards the maximum is no longer
    // the one he was full at.
    const bool wasWell = _target->CurHp() == _target->MaxHp();
    const SkillData* data = RowOf::Skill(_skillType);
    // Auto skills keep their values in a list of their own. A skill without a row counts as not
    // auto.
    const bool isAuto = data && data->HasTag(int32_t(SkillTagType::Auto));
    ActorParameter& parameter = _target->ChangeParameter();
    for (const int32_t before : isAuto ? parameter.ExtraAutoBuffOps() : parameter.ExtraBuffOps()) values.push_back(before);
    if (isAuto) parameter.SetExtraAutoBuffOps(values);
    else parameter.SetExtraBuffOps(values);
    // Only whoever was full is filled up again; for anybody else the current health isn't set
    // here.
    if (wasWell) _target->SetCurHp(_target->MaxHp());
}

RemoveBuffCmd& RemoveBuffCmd::Create(const SkillUse& use) {
    RemoveBuffCmd& command = Pop(&use.Body());
    command._target = &use.target;
    return command;
}
void RemoveBuffCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Each("buffs", _buffs, [&](Buff& buff) {
        archive.Field("abilityType", buff.abilityType);
        archive.Field("uniqueBuffId", buff.uniqueBuffId);
        archive.Field("checkInvoker", buff.checkInvoker);
    });
}
// The command's actor goes along as the invoker, and each buff's checkInvoker goes with him.
void RemoveBuffCmd::OnRun() {
    if (!_target) return;
    for (const Buff& buff : _buffs)
        _target->ChangeParameter().RemoveBuffDebuff(buff.uniqueBuffId, ActorAbilityType(buff.abilityType), _actor.Get(), buff.checkInvoker);
}

// ---- conditions ----

AddConditionCmd* AddConditionCmd::Create(IActor& actor, IActor* invoker, IActor& target, int32_t skillType, const Param& param) {
    // Asked here and not again in OnRun, so it is settled once, where the command is made. Callers
    // have to expect null, and have nothing to run then.
    if (target.ApplyConditionIgnore(param.type)) {
        IgnoreConditionCmd::Create(actor, target, param.type).Run();  // no server passes it on: whoever notices it shows it
        return nullptr;
    }
    AddConditionCmd& command = Pop(&actor);
    command._invoker = invoker;
    command._target = &target;
    command._skillType = skillType;
    command._param = param;
    return &command;
}
void AddConditionCmd::Travel(CmdArchive& archive) {
    archive.Field("invoker", _invoker);
    archive.Field("target", _target);
    archive.Field("skillType", _skillType);
    archive.Field("type", _param.type);
    archive.Field("val", _param.value);
    archive.Field("keepType", _param.keepType);
    archive.Field("keepTime", _param.keepTime);
    archive.Field("keepGradationIdx", _param.keepGradationIdx);
    archive.Field("tag", _param.tag);
    // The finishing stack goes as a list of none or one. What Count returns decides, not the field
    // itself, and without an entry the method leaves before Enter, so that Enter and Leave stay
    // paired.
    if (archive.Count("finishStack", _param.finish.stackType != 0 ? 1 : 0) == 0) return;
    archive.Enter("finishStack", 0);
    archive.Field("type", _param.finish.stackType);
    archive.Field("duration", _param.finish.duration);
    archive.Field("addCount", _param.finish.addCount);
    archive.Field("maxCount", _param.finish.maxCount);
    archive.Leave();
}
// Puts the end of a condition into one number, whose meaning depends on the keep type: gradation
// and skill, a summon's id, or milliseconds.
int32_t AddConditionCmd::KeepValue() const {
    if (_param.keepType == ConditionKeepType::OnGradation)
        return int32_t(uint32_t(_param.keepGradationIdx < 0 ? 255 : _param.keepGradationIdx) << 24) + _skillType;
    // Here the condition hangs on the summon that is out at this moment; without an invoker the
    // number is 0.
    if (_param.keepType == ConditionKeepType::OnSummon) return _invoker ? _invoker->SummonMaster().CurSummonId() : 0;
    // 1.5 seconds become 1500. The default keepTime is the largest float, far beyond what an
    // int32_t holds, so it is reckoned as a double and capped at 2147483647 before the conversion,
    // which would otherwise be undefined.
    const double milliseconds = double(_param.keepTime) * 1000;
    return milliseconds >= double(std::numeric_limits<int32_t>::max()) ? std::numeric_limits<int32_t>::max() : int32_t(milliseconds);
}
void AddConditionCmd::OnRun() {
    using enum ActorConditionType;
    if (!_target) return;
    const IConditionSystem& present = _target->ConditionSystem();
    // Immunity is looked at when the command runs, not when it is made, so one gained in between
    // still counts. Invulnerable stops crowd control only; abnormal conditions have their own
    // check below.
    if (ActorConditionTypeUtil::IsCC(_param.type) && (present.Has(CCImmune) || present.Has(Invulnerable))) return;
    if (ActorConditionTypeUtil::IsAbnormal(_param.type) && present.Has(AbnormalImmune)) return;
    // Somebody already being moved by crowd control isn't thrown into the air on top of it.
    if (_param.type == Airborne && _target->ActionSystem().IsInMovingCC()) return;
    // These two keep types are refused with a log entry, and the condition isn't added at all.
    if (_param.keepType == ConditionKeepType::OnAttack || _param.keepType == ConditionKeepType::OnDamaged) {
        LogError("conditions don't end with blows: skill " + std::to_string(_skillType));
        return;
    }
    // Null stands for no finishing stack. Otherwise the pointer leads into this command, which is
    // pooled, so it holds no longer than the command does.
    _target->ConditionSystem().Add(_param.type, _invoker.Get(), _param.value, _param.keepType, KeepValue(), _param.tag,
                                   _param.finish.stackType != 0 ? &_param.finish : nullptr);
}

RemoveConditionCmd& RemoveConditionCmd::Create(IActor& actor, IActor& target, ActorConditionType type, int32_t tag) {
    RemoveConditionCmd& command = Pop(&actor);
    command._target = &target;
    command._type = type;
    command._tag = tag;
    return command;
}
void RemoveConditionCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("type", _type);
    archive.Field("tag", _tag);
}
void RemoveConditionCmd::OnRun() {
    // No invoker is named; type and tag alone say what goes.
    if (_target) _target->ConditionSystem().Remove(_type, nullptr, _tag);
}

IgnoreConditionCmd& IgnoreConditionCmd::Create(IActor& invoker, IActor& target, ActorConditionType type) {
    IgnoreConditionCmd& command = Pop(&invoker);
    command._target = &target;
    command._type = type;
    return command;
}
void IgnoreConditionCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("type", _type);
}
void IgnoreConditionCmd::OnRun() {
    // Needs both: the event is raised on the target and names the actor as the one whose condition
    // was shrugged off.
    if (_actor && _target) _target->Events().ConditionIgnored(*_target, _actor.Get(), _type);
}

// ---- cool-downs, and a whole side ----

ReduceCooldownCmd& ReduceCooldownCmd::Create(IActor& actor, IActor& target, int32_t skillType, float amount) {
    ReduceCooldownCmd& command = Pop(&actor);
    command._target = &target;
    command._skillType = skillType;
    command._amount = amount;
    return command;
}
void ReduceCooldownCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("skillType", _skillType);
    archive.Field("amount", _amount);
}
void ReduceCooldownCmd::OnRun() {
    if (!_target) return;
    // Type 0 reaches all the skills in ControllSkills. Any other type reaches one skill, and if
    // the target doesn't have it nothing happens.
    if (_skillType == 0) {
        for (Skill* skill : _target->SkillSystem().ControllSkills()) skill->ReduceCooldown(_amount);
    } else if (Skill* skill = _target->SkillSystem().FindSkill(_skillType)) {
        skill->ReduceCooldown(_amount);
    }
}

AddGlobalBuffCmd& AddGlobalBuffCmd::Create(const SkillUse& use) {
    AddGlobalBuffCmd& command = Pop(&use.Body());
    return command;
}
void AddGlobalBuffCmd::Add(const SkillAddGlobalBuffOpData& op) {
    // Ability and amount are packed into one number here. The skill's level isn't taken into
    // account, unlike in RaiseMaxHp.
    _buffs.push_back({op.targetType, ExtraBuffOpUtil::MakeOpVal(op.abilityType, op.amount)});
}
void AddGlobalBuffCmd::Travel(CmdArchive& archive) {
    archive.Each("buffs", _buffs, [&](Buff& buff) {
        archive.Field("target", buff.target);
        archive.Field("value", buff.value);
    });
    // Lists within a list: for each side its flag, then all that it has been given.
    archive.Each("result", _result, [&](Side& side) {
        archive.Field("teamFlag", side.teamFlag);
        archive.Each("buffs", side.buffs, [&](Side::Given& given) {
            archive.Field("invoker", given.invoker);
            archive.Field("value", given.value);
        });
    });
}
void AddGlobalBuffCmd::OnRun() {
    if (!_actor) return;
    // Without a result each buff is added to what is there. With one, the buffs of this command
    // are passed over, as adding them too would count them twice.
    if (_result.empty())
        for (const Buff& buff : _buffs) GlobalBuffs::AddGlobalBuff(*_actor, GlobalBuffTargetType(buff.target), buff.value);
    for (const Side& side : _result) {
        std::vector<GlobalBuffs::Given> all;
        for (const Side::Given& given : side.buffs)
            all.push_back({given.invoker == 0 ? _actor.Get() : ActorManager::Instance().FindActorByNetId(given.invoker), given.value});
        // Replaces what the side had, so the result has to hold the older buffs too, not only the
        // new ones.
        GlobalBuffs::Replace(_actor->GetWorld(), TeamFlagType(side.teamFlag), all);
    }
}

}  // namespace game
