/*
 * Computes health, attack, defence and battle power from an actor's abilities and the balance
 * data. Attack and defence gather flat amounts and percent rates in a Sum, limit the share of
 * temporary buffs, and come out as whole numbers of at least 1. Either can be partly converted
 * into the other; the nested call then runs without conversion, which keeps the two from calling
 * each other forever. Battle power is built on the finished health, attack and defence, divided
 * back to the scale of the basic abilities. HeroPower offers power and health for a hero's record
 * by filling an ActorParameterBase from it first.
 */
#include <algorithm>
#include <tuple>

#include "battle/actor/ActorParameter.h"
#include "core/Global.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "hero/ActorPower.h"

// The formulas that turn abilities into health, attack and defence. Every client and server must get the same numbers from them:
// single precision throughout, and the order of the terms counts.

namespace game {
namespace {

using enum ActorAbilityType;
constexpr int32_t Physical = int32_t(DamageType::Physical), Magic = int32_t(DamageType::Magic);
constexpr int32_t SkillHit = 8;  // HitTypeDefine

/// A sum of flat amounts and one of rates, of which buffs that end may only give so much.
struct Sum {
    const ActorParameterBase& of;
    // Rates are in percent. limitedRate is a share already contained in rate, kept apart only for
    // ClampLimited.
    float flat = 0, rate = 0, limitedRate = 0;

    void Flat(ActorAbilityType type) { flat += of.GetFinalAbility(type); }
    void Rate(ActorAbilityType type) {
        rate += of.GetFinalAbility(type);
        limitedRate += of.GetDynamicAbilityOnlyLimitedTime(type);
    }
    void ClampLimited(float least, float most) {
        // Only the overshoot is taken back, so lasting rates stay whole: with rate 150, of which
        // 120 is limited, and most 100, rate becomes 130.
        if (limitedRate < least) rate -= limitedRate - least;
        else if (limitedRate > most) rate -= limitedRate - most;
    }
    // Rates can't take away more than 80 percent: flat 200 with rate -95 gives 200 - 160 = 40.
    float Total() const { return flat + flat * std::max(-80.0f, rate) / 100; }
};

/// Without what buffs add.
float Lasting(const ActorParameterBase& param, ActorAbilityType type) {
    return param.GetFinalAbility(type) - param.GetDynamicAndExtraAbility(type);
}

int32_t Whole(float value) { return std::max(1, exact::ToInt(value)); }

}  // namespace

float BattleBalanceData::CalcBornAbilityHpWeight(const ActorParameterBase& parameter) const {
    const RaceData* race = parameter.CachedRaceData();
    if (!race) return 1;
    // The higher of the two weights counts, relative to strength; the result is then held between
    // the balance data's bounds.
    const float weight = std::max(race->bornIntWeight, race->bornResWeight) / race->bornStrWeight;
    return std::min(std::max(weight, minBornAbilityHpWeight), maxBornAbilityHpWeight);
}

int32_t BattleBalanceData::CalcMinDamage(int32_t maxDamage) const {
    // The product is taken in 64 bits because a large damage times the percentage could overflow
    // 32. With minDmgStart 90, 250 gives 225. A result below 1 is raised to 1, but never above
    // maxDamage, so 0 stays 0.
    const int64_t percent = int64_t(maxDamage) * minDmgStart;
    return int32_t(std::min<int64_t>(percent >= 100 ? percent / 100 : 1, maxDamage));
}

int32_t BattleBalanceData::CalcMaxHp(const ActorParameterBase& parameter, bool initial) const {
    float hp = parameter.GetFinalAbility(Stm) * CalcBornAbilityHpWeight(parameter) * hpPerStamina;
    if (!initial) {
        // HpRate also raises the health that comes from stamina: 1000 from stamina, Hp 200 and
        // HpRate 10 give 1200 + 120 = 1320. The initial value leaves out both Hp and HpRate.
        const float sum = hp + parameter.GetFinalAbility(Hp);
        hp = sum + sum * (parameter.GetFinalAbility(HpRate) / 100);
    }
    const RaceData* race = parameter.CachedRaceData();
    // A fixed maximum is a lower bound, not a replacement: a higher computed health stays. Values
    // below 1 mean there is none.
    if (race && race->fixedMaxHp >= 1) hp = std::max(hp, float(race->fixedMaxHp));
    return exact::ToInt(hp);
}

int32_t BattleBalanceData::CalcAttack(const ActorParameterBase& param, int32_t dmgType, bool initial, bool includeConversion,
                                      bool includeFactor, int32_t hitType, const ActorParameterBase* defender) const {
    const RaceData* race = param.CachedRaceData();
    const auto ability = [&param](ActorAbilityType type) { return param.GetFinalAbility(type); };
    Sum sum{param};
    // With both bits set, both rounds count: strength goes in twice, and the flats and rates of
    // both types add up in one Sum.
    for (const auto& [bit, flat, rate] : {std::tuple(Physical, PhyAtk, PhyAtkRate), {Magic, MagAtk, MagAtkRate}}) {
        if (!(dmgType & bit)) continue;
        sum.flat += ability(Str) * atkPerStr;
        if (initial) continue;
        sum.Flat(flat);
        sum.Rate(rate);
    }
    if (!initial) {
        sum.Flat(AllAtk);
        // Only the full rate is added here; its limited share follows further down, before
        // ClampLimited needs it. The conversion rates added in between never enter limitedRate, so
        // the clamp doesn't see them and they have caps of their own.
        sum.rate += ability(AllAtkRate);
        if (includeConversion) {
            if (defender) {
                const float byCritical = ability(CriticalDmgRateToAtkRate);
                // Only critical damage beyond 100 percent, after the defender's reduction, is
                // converted. With 80 + 150 - 30 = 200 the excess over 100 is 100, so a conversion
                // of 20 adds 20 to the rate, unless the cap is lower.
                const float excess = ability(CriticalDmgRate) + float(criDmgRate) - defender->GetFinalAbility(CriticalDmgDefRate);
                if (byCritical > 0 && excess > 100)
                    sum.rate += std::min(byCritical * (excess - 100) / 100, buff_criticalDmgRateToAtkRate_maxAtkRate);
                const float bySkill = hitType & SkillHit ? ability(SkillAtkRateToAtkRate) : 0;
                // Converts only the lead over the defender's skill defence, and only for skill
                // hits: a lead of 50 at a conversion of 10 adds 5.
                const float ahead = ability(SkillAtkRate) - defender->GetFinalAbility(SkillDefRate);
                if (bySkill > 0 && ahead > 0) sum.rate += std::min(bySkill * ahead / 100, buff_skillAtkRateToAtkRate_maxAtkRate);
            }
            const auto mean = [&] {
                // The halving is done in integers, so 100 and 101 give 100. Conversion must stay
                // off in these calls, as CalcDefense with it would call CalcAttack again.
                return float((CalcDefense(param, Physical, false, false) + CalcDefense(param, Magic, false, false)) / 2);
            };
            const auto meanStatic = [&] { return float((CalcDefenseStatic(param, Physical) + CalcDefenseStatic(param, Magic)) / 2); };
            // Converted defence joins the flat part, so the attack rates raise it too: a share of
            // 10 of a mean of 300 adds 30 before rates. Testing for 0 first saves computing both
            // defences.
            if (const float share = ability(DefToAtk); share != 0) sum.flat += share * mean() / 100;
            if (const float share = ability(DefToAtkStatic); share != 0) sum.flat += share * meanStatic() / 100;
            if (race && race->HasTag(int32_t(RaceTag::Melee))) {
                if (const float share = ability(DefToMeleeAtk); share != 0) sum.flat += share * mean() / 100;
                if (const float share = ability(DefToMeleeAtkStatic); share != 0) sum.flat += share * meanStatic() / 100;
            }
        }
        sum.limitedRate += param.GetDynamicAbilityOnlyLimitedTime(AllAtkRate);
        // A race with both tags gets the melee rate only.
        if (race && race->HasTag(int32_t(RaceTag::Melee))) sum.Rate(MeleeAtkRate);
        else if (race && race->HasTag(int32_t(RaceTag::Range))) sum.Rate(RangeAtkRate);
    }
    sum.ClampLimited(minDynamicAtkRate, maxDynamicAtkRate);
    float attack = sum.Total();
    if (includeFactor && race) {
        const bool skill = (hitType & SkillHit) != 0;
        // The race's factors mix attack, health and both defences into a new attack, with one set
        // of factors for skills and one for normal hits. Health is divided by hpPerStamina first,
        // and the defences come without conversion.
        const float total =
            attack * (skill ? race->skillAtkAtkFactor : race->normalAtkAtkFactor) +
            (skill ? race->skillAtkHpFactor : race->normalAtkHpFactor) * (float(CalcMaxHp(param, false)) / hpPerStamina) +
            (skill ? race->skillAtkPhyDefFactor : race->normalAtkPhyDefFactor) * float(CalcDefense(param, Physical, false, false)) +
            (skill ? race->skillAtkMagDefFactor : race->normalAtkMagDefFactor) * float(CalcDefense(param, Magic, false, false));
        attack = float(exact::ToInt(total));
    }
    return Whole(attack);
}

int32_t BattleBalanceData::CalcDefense(const ActorParameterBase& param, int32_t damageType, bool initial, bool includeConversion) const {
    Sum sum{param};
    if (damageType & (Physical | Magic)) {
        // Unlike in CalcAttack, the types exclude each other: with both bits set only the physical
        // values count. With neither, just AllDef and its rate remain.
        const bool physical = (damageType & Physical) != 0;
        sum.flat = physical ? param.GetFinalAbility(Res) * phyDefPerRes : param.GetFinalAbility(Int) * magDefPerInt;
        if (!initial) {
            sum.Flat(physical ? PhyDef : MagDef);
            sum.Rate(physical ? PhyDefRate : MagDefRate);
        }
    }
    if (!initial) {
        sum.Flat(AllDef);
        sum.Rate(AllDefRate);
        if (includeConversion) {
            const int32_t type = param.CachedRaceData() ? param.DamageType() : Physical;
            // The attack is asked for without conversion, factors or defender, which ends the
            // recursion. Without race data the physical attack is taken.
            if (const float share = param.GetFinalAbility(AtkToDef); share != 0)
                sum.flat += share * float(CalcAttack(param, type, false, false, false, 0, nullptr)) / 100;
            if (const float share = param.GetFinalAbility(AtkToDefStatic); share != 0)
                sum.flat += share * float(CalcAttackStatic(param, type)) / 100;
        }
    }
    sum.ClampLimited(minDynamicDefRate, maxDynamicDefRate);
    return Whole(sum.Total());
}

// Attack from lasting abilities only, the source for AtkToDefStatic. It has no conversions, no
// melee or ranged rates and no ClampLimited, so it calls no other formula.
int32_t BattleBalanceData::CalcAttackStatic(const ActorParameterBase& param, int32_t dmgType) const {
    Sum sum{param};
    for (const auto& [bit, flat, rate] : {std::tuple(Physical, PhyAtk, PhyAtkRate), {Magic, MagAtk, MagAtkRate}}) {
        if (!(dmgType & bit)) continue;
        sum.flat += Lasting(param, Str) * atkPerStr + Lasting(param, flat);
        sum.rate += Lasting(param, rate);
    }
    sum.flat += Lasting(param, AllAtk);
    sum.rate += Lasting(param, AllAtkRate);
    return Whole(sum.Total());
}

int32_t BattleBalanceData::CalcDefenseStatic(const ActorParameterBase& param, int32_t damageType) const {
    Sum sum{param};
    // Physical wins over magic when both bits are set, as in CalcDefense.
    if (damageType & Physical) {
        sum.flat = Lasting(param, Res) * phyDefPerRes + Lasting(param, PhyDef);
        sum.rate = Lasting(param, PhyDefRate);
    } else if (damageType & Magic) {
        sum.flat = Lasting(param, Int) * magDefPerInt + Lasting(param, MagDef);
        sum.rate = Lasting(param, MagDefRate);
    }
    sum.flat += Lasting(param, AllDef);
    sum.rate += Lasting(param, AllDefRate);
    return Whole(sum.Total());
}

int32_t BattleBalanceData::CalcActorBattlePower(const ActorParameterBase& param, bool includeConversion) const {
    const auto sum = [&param](std::initializer_list<ActorAbilityType> types) {
        float power = 0;
        // Percentages become fractions: 25 adds 0.25.
        for (const ActorAbilityType type : types) power += param.GetFinalAbility(type) / 100;
        return power;
    };
    const float offence = sum({AtkSpdRate, Critical, CriticalDmgRate, NormalEnemyAtkRate, EliteEnemyAtkRate, WorldBossAtkRate, PvPAtkRate,
                               RaidAtkRate, Accuracy, SkillAtkRate, DefPiercing, HpDrain, UltimateSkillAtkRate, DefaultAttackAtkRate});
    const float defence = sum({CriticalDef, NormalEnemyDefRate, EliteEnemyDefRate, WorldBossDefRate, PvPDefRate, RaidDefRate, Evade,
                               HpRecoverPerSec, HpRecoverPerKill, SkillDefRate, RecvHeal, ReflectAllDmgRate, ReflectPhyDmgRate,
                               ReflectMagDmgRate, CriticalDmgDefRate, UltimateSkillDefRate, DefaultAttackDefRate});
    const float utility = sum({GiveHeal, CooltimeReductionRate, MoveSpdRate, AllCCSuccessChance, AllCCDefenseChance,
                               AllAbnormalSuccessChance, AllAbnormalDefenseChance});

    // Brings health back to the scale of stamina. The weight divided out is held to 1 to 1.25, so
    // a greater one still shows as power: 100 stamina at 10 health each and weight 1.5 make 1500,
    // and 1500 / 12.5 is 120.
    const float h = float(CalcMaxHp(param, false)) / (hpPerStamina * std::clamp(CalcBornAbilityHpWeight(param), 1.0f, 1.25f));
    // Exactly one type is passed on, so an actor with both bits counts as magic and its strength
    // isn't doubled.
    const int32_t type = param.DamageType() == Physical ? Physical : Magic;
    const float a = float(CalcAttack(param, type, false, includeConversion, false, 0, nullptr)) / atkPerStr;
    const float p = float(CalcDefense(param, Physical, false, includeConversion)) / phyDefPerRes;
    const float m = float(CalcDefense(param, Magic, false, includeConversion)) / magDefPerInt;
    const float base = (a + (h + p + m) / 3) * 0.5f;
    // With h, a, p and m all 100 and no bonuses, base is 100 and the total 400 + 100 + 50 + 50 +
    // 33.3 = 633.3. The three bonus groups scale only with base.
    float total = h + a + p + m + base + (offence + 1) * base * 0.5f + (defence + 1) * base * 0.5f + (utility + 1) * base / 3;
    // The low half of each entry serves as the level: 1 adds nothing, 5 adds four times
    // skillBPPerLevel.
    for (const int64_t skill : param.SkillList()) total += skillBPPerLevel * float(Global::GetLowInt(skill) - 1);
    return FloatUtil::ToInt(total);
}

namespace {

/// Screens outside battles ask by a hero's record.
class HeroPower final : public ActorPower {
public:
    HeroPower() { current = this; }

    int32_t CalcActorBattlePower(const ActorSchema& actor, const ActorPowerParam& param) const override {
        return Rules().CalcActorBattlePower(Parameter(actor, param), true);
    }
    int32_t CalcMaxHp(const ActorSchema& actor, const ActorPowerParam& param) const override {
        return Rules().CalcMaxHp(Parameter(actor, param), false);
    }

private:
    static const BattleBalanceData& Rules() { return *BalanceManager::GetBattleBalanceData(); }
    static const ActorParameterBase& Parameter(const ActorSchema& actor, const ActorPowerParam& param) {
        // Each call overwrites the same object, so a returned reference describes its hero only
        // until the next call.
        static ActorParameterBase parameter;  // large, and used at once
        ActorParameterBase::SetupParam setup;
        setup.equipPresetIdx = param.equipPresetIdx;
        setup.equipPresetApplyFlag = param.equipPresetApplyFlag;
        setup.extraBuffOps = param.extraBuffOps;
        setup.additionalHpRate = param.additionalHpRate;
        // This Ptr owns nothing: it shares an empty Ptr's ownership and merely points at the
        // caller's record, so it never deletes it. The record must outlive each use of the
        // parameter.
        parameter.Setup(Ptr<ActorSchema>(Ptr<ActorSchema>(), const_cast<ActorSchema*>(&actor)), setup);
        return parameter;
    }
};
// Needed only for its constructor, which enters it as current during static initialization.
const HeroPower heroPower;

}  // namespace
}  // namespace game
