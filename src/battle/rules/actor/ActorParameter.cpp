/*
 * Works out an actor's abilities and skill list from its record, then keeps the values current
 * while a battle adds and removes buffs. Setup stores the inputs and calls Reset, which clears the
 * old contributions, lets skills, attributes, items, foods and buff operations add theirs, and
 * finally has CalcAbility turn the sums into final values. Buffs enter through AddBuffDebuff,
 * which marks the ability in _buffed so that UpdateAll need not visit all the others.
 * Recalculating an ability also discards the cached turn attack.
 */
#include "battle/rules/actor/ActorParameter.h"

#include <bit>

#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/SkillSchemaUtil.h"
#include "core/Numbers.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

using enum SkillTagType;
// Skills in these slots are not listed for an actor that hasn't learnt them unless the race gives
// them a level of at least 1; see MakeSkills.
constexpr int32_t NoActiveSlot = int32_t(DefaultSlot) | int32_t(PassiveSlot) | int32_t(SpecialSlot);

/// What a table says that the hero was born with; -1: nothing.
float BornAbilityOf(const ActorParameterTableRaceData& row, int32_t level, int32_t abilityType) {
    const auto* ability = RowAt(row.abilities, abilityType);
    if (!ability || level < 1 || ability->ratios.empty()) return -1;
    // Levels count from 1 and ratios from 0: at level 10 the ratio at index 9 is used, so a
    // maxValue of 1000 with 0.25 there gives 250.
    return float(ability->maxValue) * ValueNear(ability->ratios, level - 1);
}

}  // namespace

ActorParameterBase::Ability* ActorParameterBase::Find(ActorAbilityType type) {
    // Ability types come out of data tables as plain numbers. One outside the range gives null,
    // which callers use to pass over the entry. The test for negatives has to come before the cast
    // to size_t, which would make them huge.
    return int32_t(type) >= 0 && int32_t(type) < AbilityCount ? &_abilities[size_t(type)] : nullptr;
}

void ActorParameterBase::Setup(Ptr<ActorSchema> actorSchema, const SetupParam& param) {
    // The record is read on the next line already, so it must not be null. A race without a record
    // is allowed: Reset then leaves all abilities at 0.
    _actorSchema = std::move(actorSchema);
    _raceData = RowOf::Race(_actorSchema->race);
    _parameterTable = param.parameterTable;
    // One bit for each of the four equipment groups: 15 lends all, 5 lends the first and the
    // third.
    const auto lends = [&param](int32_t group) { return (param.equipPresetApplyFlag & group) != 0; };
    _items = ActorSchemaUtil::BuildItemListForPreset(*_actorSchema, param.equipPresetIdx, lends(1), lends(2), lends(4), lends(8));
    _extraBuffOps = param.extraBuffOps;
    // Automatic operations of an earlier setup don't carry over. SetExtraAutoBuffOps has to be
    // called after Setup, or its operations are lost here.
    _extraAutoBuffOps = nullptr;
    _globalBuffOps = GlobalBuffUtil::Merge(param.globalBuffOps);
    _extraSkills = param.extraSkills;
    _applyFlag = param.applyFlag;
    _isInPvP = param.isInPvP;
    _additionalHpRate = param.additionalHpRate;
    // 0 means that no tag was set by hand, so RaceTag falls back to the race's record.
    _raceTag = 0;
    // Comes last because it reads everything stored above. Called without the argument, it also
    // drops the buffs of an earlier battle.
    Reset();
}

void ActorParameterBase::SetExtraBuffOps(const List<int32_t>& ops) {
    _extraBuffOps = ops;
    // New operations may arrive in the middle of a battle, so the running buffs are kept while the
    // rest is worked out afresh.
    Reset(true);
}
void ActorParameterBase::SetExtraAutoBuffOps(const List<int32_t>& ops) {
    _extraAutoBuffOps = ops;
    Reset(true);
}
void ActorParameterBase::SetGlobalBuffOps(const List<int32_t>& ops) {
    _globalBuffOps = GlobalBuffUtil::Merge(ops);
    Reset(true);
}

void ActorParameterBase::Reset(bool keepDynamicValues) {
    if (!_raceData) {  // nothing may be left of whoever it was before
        _abilities.fill({});
        _skills.clear();
        return;
    }
    DistributeBornAbilities();
    // Must come before ApplyPassiveSkills, which reads the list that is built here.
    MakeSkills();
    for (Ability& ability : _abilities) {
        // The steps below add to these parts with +=, so they have to start from zero; otherwise
        // every Reset would count equipment and skills once more.
        ability.item = ability.skill = ability.food = {};
        // Cleared even when buffs stay, because ApplyAdditionalBuffOps adds its amounts again: an
        // operation worth 50 would otherwise stand at 100 after the second Reset.
        if (keepDynamicValues) ability.dynamic.extraVal = 0;
        else ability.dynamic.Reset();
    }
    ApplyPassiveSkills();
    ApplyAttrs();
    ApplyItems();
    ApplyFoodAbilities();
    ApplyAdditionalBuffOps();
    // Final values are derived last, once all contributions are in.
    for (int32_t type = 0; type < AbilityCount; ++type) CalcAbility(type);
}

void ActorParameterBase::DistributeBornAbilities() {
    const auto* row = _parameterTable ? FindRow(_parameterTable->datas, &ActorParameterTableRaceData::raceType, RaceType()) : nullptr;
    // Just the first four types have a born value; for the others initialValue stays as it is. A
    // table without a row for the race falls back to the balance data, while a row that lacks the
    // ability gives 0, since its -1 is raised to 0.
    for (int32_t type = 0; type < 4; ++type) {
        const float born = row ? std::max(0.0f, BornAbilityOf(*row, Level(), type))
                               : ActorRows().CalcTotalBornAbility(ActorAbilityType(type), *_actorSchema);
        _abilities[size_t(type)].initialValue = float(exact::ToInt(born));
    }
}

void ActorParameterBase::MakeSkills() {
    const SkillBalanceData& rules = SkillRows();
    const ActorSchema& actor = *_actorSchema;
    _skills.clear();
    for (const auto& entry : _raceData->actorSkillList) {
        const SkillData* data = rules.FindSkillData(entry->skillType);
        // Entries without a skill record are passed over, and so are skills marked OnlyPvE when
        // the actor is set up for PvP.
        if (!data || (_isInPvP && data->HasTag(int32_t(OnlyPvE)))) continue;
        const SkillSchema* learnt = nullptr;
        for (const auto& skill : actor.skills) {
            // The record names a skill by sid and the race's list by type, so the sid is first
            // looked up in the race. The first learnt skill of the type decides.
            const RaceData_SkillData* own = _raceData->FindActorSkill(skill->sid);
            if (own && own->skillType == entry->skillType) {
                learnt = skill.get();
                break;
            }
        }
        if (learnt) {
            // A learnt skill ignores the race's default level. Level -1 is listed as level 0,
            // which ApplyPassiveSkills passes over; a learnt level of 0 keeps the skill out of the
            // list altogether.
            if (learnt->level >= 1 || learnt->level == -1)  // -1: known, and not usable yet
                _skills.push_back(Global::MakeLong(entry->skillType, std::max(0, learnt->level)));
        } else if (SkillSchemaUtil::IsActorSkillSlotUnlocked(data->skillId, actor.race, actor.grade, actor.level) &&
                   (!data->HasTag(NoActiveSlot) || entry->level >= 1)) {
            // Not learnt but unlocked, so the race's default level is taken. A skill outside the
            // NoActiveSlot slots may be listed at level 0 this way.
            _skills.push_back(Global::MakeLong(entry->skillType, entry->level));
        }
    }
    // The isFixed mark splits these skills between two sources: those not fixed come from the
    // actor's own record, the fixed ones from the race's list below. Both need awkLevel to reach
    // reqAwkLevel.
    for (const auto& skill : actor.awkSkills) {
        const AwkSkillUnlockData* unlock = rules.FindAwkSkillUnlockData(skill->sid);
        if (unlock && !unlock->isFixed && actor.awkLevel >= unlock->reqAwkLevel) AddAwkSkill(skill->type);
    }
    for (const auto& pair : _raceData->awkDefaultSkillList) {
        const AwkSkillUnlockData* unlock = rules.FindAwkSkillUnlockData(pair->x);
        if (unlock && unlock->isFixed && actor.awkLevel >= unlock->reqAwkLevel) AddAwkSkill(pair->y);
    }
    // Extra skills raise a level but never lower it. With type 7 at level 3 in the list, an extra
    // 7 at level 5 replaces it and one at level 2 changes nothing. The type is in the high half of
    // the packed number and the level in the low half.
    for (const int64_t extra : _extraSkills) {
        int64_t* known = nullptr;
        for (int64_t& skill : _skills)
            if (Global::GetHighInt(skill) == Global::GetHighInt(extra)) {
                known = &skill;
                break;
            }
        // The list grows just when no pointer into it was found, so `known` is never used after a
        // reallocation.
        if (!known) _skills.push_back(extra);
        else if (Global::GetLowInt(*known) < Global::GetLowInt(extra)) *known = extra;
    }
}

void ActorParameterBase::AddAwkSkill(int32_t skillType) {
    const SkillData* data = RowOf::Skill(skillType);
    // Enters at the highest level of its record and is appended without a look for the same type,
    // so a type can end up in the list twice.
    if (data && !(_isInPvP && data->HasTag(int32_t(OnlyPvE))) && !data->HasTag(int32_t(Deactivate)))
        _skills.push_back(Global::MakeLong(skillType, data->maxLevel));
}

void ActorParameterBase::ApplyPassiveSkills() {
    if (HasExactApplyFlag(Skills))
        for (const int64_t skill : _skills) {
            const int32_t type = Global::GetHighInt(skill), level = Global::GetLowInt(skill);
            // Level 0 stands for a skill that is listed but not usable yet; it gives no ability.
            const SkillData* data = level >= 1 ? RowOf::Skill(type) : nullptr;
            if (!data || !data->HasTag(int32_t(PassiveSlot))) continue;
            for (const auto& group : data->opGroups) ApplySkillStaticBuff(type, level, group->addBuffOp);
        }
    // Stands outside the flag test, so the additional HP rate counts even when skills are switched
    // off.
    if (_additionalHpRate > 0) _abilities[size_t(ActorAbilityType::HpRate)].skill.point += _additionalHpRate;
    // Runs while the skill parts are being rebuilt, so whatever an override adds there is cleared
    // and added anew with each Reset.
    ApplyPassiveSkillsOfOthers();
}

void ActorParameterBase::ApplySkillStaticBuff(int32_t, int32_t skillLevel, const List<Ptr<SkillAddBuffOpData>>& ops) {
    for (const auto& op : ops) {
        if (op->keepTime != -1) continue;  // of a battle, not for good
        // The first level gives fixAmount alone, and each further one adds amountInc: with 10 and
        // 2, level 4 gives 10 + 3 * 2 = 16.
        if (Ability* ability = Find(ActorAbilityType(op->abilityType)))
            ability->skill.point += op->fixAmount + float(skillLevel - 1) * op->amountInc;
    }
}

void ActorParameterBase::ApplyAttrs() {
    if (!HasExactApplyFlag(Attrs)) return;
    const ActorSchema& actor = *_actorSchema;
    for (const auto& data : _raceData->attrDatas) {
        const ActorAttrSchema* own = FindRow(actor.attrs, &ActorAttrSchema::type, data->attrType);
        // The actor's own level wins even when it is 0; the default level is for attributes that
        // are missing from the record and already unlocked.
        const int32_t level = own ? own->level : data->IsUnlocked(actor.race, actor.grade, actor.level) ? data->defaultLevel : 0;
        if (level < 1) continue;
        // The amount is added to the skill part, so GetStaticAbility without skills leaves
        // attributes out as well.
        for (const auto& gives : data->abilityDatas)
            if (Ability* ability = Find(ActorAbilityType(gives->abilityType)))
                ability->skill.point += float(gives->valueTable->CalcMaxExp(level));
    }
}

void ActorParameterBase::ApplyFoodAbilities() {
    if (!HasExactApplyFlag(Foods)) return;
    for (const auto& food : _actorSchema->foodAbils)
        if (Ability* ability = Find(ActorAbilityType(food->abilType))) ability->food.point += float(food->amount);
}

void ActorParameterBase::ApplyAdditionalBuffOps() {
    // These amounts go to the dynamic side and not into the static sum. GetStaticAbility therefore
    // doesn't show them, while GetDynamicAndExtraAbility does.
    for (const List<int32_t>* ops : {&_extraBuffOps, &_extraAutoBuffOps, &_globalBuffOps})
        for (const int32_t op : *ops)
            if (Ability* ability = Find(ActorAbilityType(ExtraBuffOpUtil::GetAbilityType(op))))
                ability->dynamic.extraVal += ExtraBuffOpUtil::GetAbilityAmount(op);
}

void ActorParameterBase::CalcAbility(int32_t type) {
    Ability& ability = _abilities[size_t(type)];
    ability.finalValue = ability.dynamic.Calc(GetStaticAbility(ActorAbilityType(type)));
    // The attack may depend on this ability, so TurnAttack has to work it out again.
    _turnAttack = -1;
}

float ActorParameterBase::GetFinalAbility(ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability ? ability->finalValue : 0;
}
float ActorParameterBase::GetStaticAbility(ActorAbilityType type, bool applyItems, bool applySkills, bool includeInitial) const {
    const Ability* ability = Find(type);
    if (!ability) return 0;
    // Food is where the sum starts, and there is no switch to leave it out as there is for items
    // and skills.
    StaticValue sum = ability->food;
    const auto add = [&sum](const StaticValue& value) {
        sum.point += value.point;
        sum.percent += value.percent;
    };
    if (applyItems) add(ability->item);
    if (applySkills) add(ability->skill);
    float value = ability->initialValue + sum.point;
    // The percentages are added up first and then applied once to initial value and points
    // together. With 100 initial, 50 points and 20 percent the result is 150 + 30 = 180.
    if (sum.percent != 0) value += value * (sum.percent / 100);
    // Taken off after the percentage, so the rest still holds the percentage's share of the
    // initial value: 80 in the example above, not 60.
    if (!includeInitial) value -= ability->initialValue;
    // The first four types can't fall below 0. Other types may be negative, and a reduction must
    // get through as such.
    return int32_t(type) < 4 ? std::max(0.0f, value) : value;
}
float ActorParameterBase::GetDynamicAbility(ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability ? ability->dynamic.Point() : 0;
}
float ActorParameterBase::GetDynamicAndExtraAbility(ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability ? ability->dynamic.Point() + ability->dynamic.extraVal : 0;
}
float ActorParameterBase::GetDynamicAbilityOnlyLimitedTime(ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability ? ability->dynamic.PointOnlyLimitedTime() : 0;
}
float ActorParameterBase::GetDynamicAbilityNotSubtracted(ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability ? ability->dynamic.PointNotSubtracted() : 0;
}

// A tag set with SetRaceTag takes precedence here. HasRaceTag asks the race's record alone.
int32_t ActorParameterBase::RaceTag() const { return _raceTag ? _raceTag : _raceData ? _raceData->tag : 0; }
bool ActorParameterBase::HasRaceTag(int32_t tag) const { return _raceData && _raceData->HasTag(tag); }
bool ActorParameterBase::IsHero() const { return _raceData && _raceData->IsHero(); }
int32_t ActorParameterBase::DamageType() const { return _raceData ? _raceData->damageType : 0; }
int32_t ActorParameterBase::MaxLife() const { return _raceData ? _raceData->maxLife : 0; }
int32_t ActorParameterBase::MaxHp() const { return BattleRows().CalcMaxHp(*this, false); }
int32_t ActorParameterBase::TurnAttack() const {
    // Worked out at the first request after a change and then kept; a negative value marks it as
    // out of date.
    if (_turnAttack < 0) _turnAttack = BattleRows().CalcAttack(*this, DamageType(), false, true, false, 0, nullptr);
    return _turnAttack;
}
int32_t ActorParameterBase::MaxMp() const { return BattleRows().mpMax; }
int32_t ActorParameterBase::MaxRp() const { return BattleRows().rpMax; }

// ---- what a battle changes ----

bool ActorParameterBase::AddBuffDebuff(ActorAbilityType type, const DynamicValue::Buff& buff, BuffFlag flag) {
    Ability* ability = IsValid() ? Find(type) : nullptr;  // things without a record share one: it stays empty
    if (!ability) return false;
    ability->dynamic.Add(buff, flag);
    // Type 70 sets bit 6 of word 1. Without the bit UpdateAll would pass the ability over, and its
    // buffs would not run out with time or events.
    _buffed[size_t(type) / 64] |= uint64_t(1) << size_t(type) % 64;
    CalcAbility(int32_t(type));
    return true;
}
bool ActorParameterBase::HasUniqueBuff(int32_t uniqueBuffId, ActorAbilityType type) const {
    const Ability* ability = Find(type);
    return ability && ability->dynamic.HasUniqueBuff(uniqueBuffId);
}
void ActorParameterBase::RemoveBuffDebuff(int32_t uniqueBuffId, ActorAbilityType type, const IActor* invoker, bool checkInvoker) {
    Ability* ability = Find(type);
    if (!ability) return;
    // The bit in _buffed may outlast the last buff; the next UpdateAll notices that and clears it.
    ability->dynamic.Remove(uniqueBuffId, invoker, checkInvoker);
    CalcAbility(int32_t(type));
}

float ActorParameterBase::DecreaseShield(float amount, bool simulate) {
    for (const ActorAbilityType type : {ActorAbilityType::Shield, ActorAbilityType::UsableShield}) {
        if (amount <= 0) break;
        // What one shield can't take goes on to the next. With 30 in Shield and 50 in
        // UsableShield, a hit of 100 leaves 70 and then 20, which is returned. Find isn't tested
        // for null, so both types have to stay below AbilityCount.
        amount = Find(type)->dynamic.AddSubstractVal(amount, simulate);
        if (!simulate) CalcAbility(int32_t(type));
    }
    return amount;
}

template <class Changes>
bool ActorParameterBase::UpdateAll(Changes changes) {
    bool any = false;
    for (size_t word = 0; word < _buffed.size(); ++word)
        for (uint64_t left = _buffed[word]; left != 0; left &= left - 1) {
            // `left` is a copy of the word from which the lowest set bit is taken in each step, so
            // clearing bits in _buffed meanwhile doesn't disturb the walk. Bit 6 of word 1 leads
            // back to type 70.
            Ability& ability = _abilities[word * 64 + size_t(std::countr_zero(left))];
            if (changes(ability.dynamic)) {
                // The static part can't have changed here, so it isn't summed up again as
                // CalcAbility would do.
                ability.finalValue = ability.dynamic.Calc();
                _turnAttack = -1;
                any = true;
            }
            // `left & -left` is the bit being visited: for 1100 in binary it is 100. The test is
            // made even when nothing changed, so bits left behind by RemoveBuffDebuff or Reset go
            // away too.
            if (!ability.dynamic.HasBuffs()) _buffed[word] &= ~(left & -left);
        }
    return any;
}
void ActorParameterBase::UpdateByTime(float seconds) {
    // Whether something changed is not passed on here, unlike in the updates below, which return
    // true when at least one ability was changed.
    UpdateAll([seconds](DynamicValue& value) { return value.UpdateByTime(seconds); });
}
bool ActorParameterBase::UpdateByEvent(SkillKeepType keepType, int32_t count) {
    return UpdateAll([=](DynamicValue& value) { return value.UpdateByEvent(keepType, count); });
}
bool ActorParameterBase::UpdateByGradationDone(int32_t skillType, int32_t gradationIdx) {
    return UpdateAll([=](DynamicValue& value) { return value.UpdateByGradationDone(skillType, gradationIdx); });
}
bool ActorParameterBase::UpdateBySlaveDied(int32_t summonId) {
    return UpdateAll([=](DynamicValue& value) { return value.UpdateBySlaveDied(summonId); });
}
bool ActorParameterBase::UpdateByStack(ActorStackType type, int32_t count) {
    return UpdateAll([=](DynamicValue& value) { return value.UpdateByStack(int32_t(type), count); });
}

}  // namespace game
