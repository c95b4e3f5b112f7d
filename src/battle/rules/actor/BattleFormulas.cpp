/*
 * Computes health, attack, defence, the damage of a blow, condition chances and battle power from
 * an actor's abilities and the balance tables. Attack and defence gather flat amounts and rates in
 * a Sum, limit the share of temporary buffs and round to at least 1. A blow then combines both
 * sides' rates, sets attack against defence and reports the damage dealt and the damage kept away.
 * Battle power reuses the same health, attack and defence formulas, and a HeroPower object offers
 * it to callers that hold a hero's record instead of prepared parameters.
 */
#include <algorithm>
#include <limits>
#include <tuple>

#include "account/hero/ActorPower.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/actor/ActorParameter.h"
#include "battle/rules/actor/Condition.h"
#include "battle/rules/actor/GameModeType.h"
#include "battle/rules/actor/HitType.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/StageRecords.h"
#include "engine/record/Copy.h"

// The formulas that turn abilities into health, attack and defence. Every client and server must get the same numbers from them:
// single precision throughout, and the order of the terms counts.

namespace game {
namespace {

using enum ActorAbilityType;
// These are bit masks, so one blow may be both physical and magic.
constexpr int32_t Physical = int32_t(DamageType::Physical), Magic = int32_t(DamageType::Magic);
constexpr int32_t SkillHit = HitTypeDefine::Skill, UltimateSkillHit = HitTypeDefine::UltimateSkill;

/// A sum of flat amounts and one of rates, of which buffs that end may only give so much.
struct Sum {
    const ActorParameterBase& of;
    // The limited rate is already contained in the rate; it is tracked apart just so that
    // ClampLimited can tell how much to take back.
    float flat = 0, rate = 0, limitedRate = 0;

    void Flat(ActorAbilityType type) { flat += of.GetFinalAbility(type); }
    void Rate(ActorAbilityType type) {
        rate += of.GetFinalAbility(type);
        limitedRate += of.GetDynamicAbilityOnlyLimitedTime(type);
    }
    // With a rate of 70, of which 50 is temporary, and a limit of 30, the rate falls by 20 to 50.
    // The limited rate itself is not updated, so a second call would take the excess off again;
    // call it once, after the last rate is added.
    void ClampLimited(float least, float most) {
        if (limitedRate < least) rate -= limitedRate - least;
        else if (limitedRate > most) rate -= limitedRate - most;
    }
    // Penalties stop at -80, so a fifth of the flat amount remains: 200 at a rate of -95 gives 40.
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
    // With weights of 12 for Int, 8 for Res and 10 for Str the result is 1.2 before the limits: a
    // race that starts with less strength gets more health from its stamina.
    const float weight = std::max(race->bornIntWeight, race->bornResWeight) / race->bornStrWeight;
    return std::min(std::max(weight, minBornAbilityHpWeight), maxBornAbilityHpWeight);
}

int32_t BattleBalanceData::CalcMinDamage(int32_t maxDamage) const {
    // The product is formed in 64 bits, as it could overflow 32. A maximum of 50 at 90 percent
    // gives 45; a product below 100 gives 1, but the result never exceeds the maximum, so 0 stays
    // 0.
    const int64_t percent = int64_t(maxDamage) * minDmgStart;
    return int32_t(std::min<int64_t>(percent >= 100 ? percent / 100 : 1, maxDamage));
}

int32_t BattleBalanceData::CalcMaxHp(const ActorParameterBase& parameter, bool initial) const {
    float hp = parameter.GetFinalAbility(Stm) * CalcBornAbilityHpWeight(parameter) * hpPerStamina;
    if (!initial) {
        const float sum = hp + parameter.GetFinalAbility(Hp);
        // The rate works on stamina health and flat health together: 1000 + 500 at a rate of 20
        // gives 1800. The initial value has neither.
        hp = sum + sum * (parameter.GetFinalAbility(HpRate) / 100);
    }
    const RaceData* race = parameter.CachedRaceData();
    // The fixed value is a lower bound; a higher computed result stands.
    if (race && race->fixedMaxHp >= 1) hp = std::max(hp, float(race->fixedMaxHp));
    return exact::ToInt(hp);
}

// Attack can draw on defence and defence on attack. Each asks the other with conversion switched
// off, which is what ends the recursion; passing includeConversion on would make the two call each
// other without end.
int32_t BattleBalanceData::CalcAttack(const ActorParameterBase& param, int32_t dmgType, bool initial, bool includeConversion,
                                      bool includeFactor, int32_t hitType, const ActorParameterBase* defender) const {
    const RaceData* race = param.CachedRaceData();
    const auto ability = [&param](ActorAbilityType type) { return param.GetFinalAbility(type); };
    Sum sum{param};
    for (const auto& [bit, flat, rate] : {std::tuple(Physical, PhyAtk, PhyAtkRate), {Magic, MagAtk, MagAtkRate}}) {
        if (!(dmgType & bit)) continue;
        // Strength counts once for each kind of damage, so a blow that is both physical and magic
        // gets it twice.
        sum.flat += ability(Str) * atkPerStr;
        if (initial) continue;
        sum.Flat(flat);
        sum.Rate(rate);
    }
    if (!initial) {
        sum.Flat(AllAtk);
        sum.rate += ability(AllAtkRate);
        if (includeConversion) {
            if (defender) {
                const float byCritical = ability(CriticalDmgRateToAtkRate);
                // With 40 from the attacker, a base of 150 and 20 from the defender, the excess is
                // 170, which is 70 above the plain 100. A conversion of 50 turns that into 35 more
                // attack rate, up to the cap.
                const float excess = ability(CriticalDmgRate) + float(criDmgRate) - defender->GetFinalAbility(CriticalDmgDefRate);
                if (byCritical > 0 && excess > 100)
                    sum.rate += std::min(byCritical * (excess - 100) / 100, buff_criticalDmgRateToAtkRate_maxAtkRate);
                const float bySkill = hitType & SkillHit ? ability(SkillAtkRateToAtkRate) : 0;
                const float ahead = ability(SkillAtkRate) - defender->GetFinalAbility(SkillDefRate);
                // Works the same way for skills: a conversion of 30 and a lead of 40 over the
                // defender's rate add 12, up to the cap.
                if (bySkill > 0 && ahead > 0) sum.rate += std::min(bySkill * ahead / 100, buff_skillAtkRateToAtkRate_maxAtkRate);
            }
            // The halving is done in integers, so 101 and 200 give 150. Being a lambda, it costs
            // nothing for actors without a conversion.
            const auto mean = [&] {
                return float((CalcDefense(param, Physical, false, false) + CalcDefense(param, Magic, false, false)) / 2);
            };
            const auto meanStatic = [&] { return float((CalcDefenseStatic(param, Physical) + CalcDefenseStatic(param, Magic)) / 2); };
            // A share of 10 and a mean defence of 150 add 15. It goes into the flat part, so the
            // attack rates multiply it too.
            if (const float share = ability(DefToAtk); share != 0) sum.flat += share * mean() / 100;
            if (const float share = ability(DefToAtkStatic); share != 0) sum.flat += share * meanStatic() / 100;
            if (race && race->HasTag(int32_t(RaceTag::Melee))) {
                if (const float share = ability(DefToMeleeAtk); share != 0) sum.flat += share * mean() / 100;
                if (const float share = ability(DefToMeleeAtkStatic); share != 0) sum.flat += share * meanStatic() / 100;
            }
        }
        // The temporary part of the rate that was added before the conversions. The two together
        // do what Sum::Rate does, so a change to one needs the other.
        sum.limitedRate += param.GetDynamicAbilityOnlyLimitedTime(AllAtkRate);
        if (race && race->HasTag(int32_t(RaceTag::Melee))) sum.Rate(MeleeAtkRate);
        else if (race && race->HasTag(int32_t(RaceTag::Range))) sum.Rate(RangeAtkRate);
    }
    sum.ClampLimited(minDynamicAtkRate, maxDynamicAtkRate);
    float attack = sum.Total();
    // The factors let a race strike with its health and defences as well. Health is first turned
    // back into stamina points: 2000 at 10 per point and a factor of 0.5 adds 100. Skills and
    // normal attacks have separate factors.
    if (includeFactor && race) {
        const bool skill = (hitType & SkillHit) != 0;
        const float total =
            attack * (skill ? race->skillAtkAtkFactor : race->normalAtkAtkFactor) +
            (skill ? race->skillAtkHpFactor : race->normalAtkHpFactor) * (float(CalcMaxHp(param, false)) / hpPerStamina) +
            (skill ? race->skillAtkPhyDefFactor : race->normalAtkPhyDefFactor) * float(CalcDefense(param, Physical, false, false)) +
            (skill ? race->skillAtkMagDefFactor : race->normalAtkMagDefFactor) * float(CalcDefense(param, Magic, false, false));
        attack = float(exact::ToInt(total));
    }
    return Whole(attack);
}

// If both damage bits are set, the physical side is used; if neither is, the abilities for all
// defence are what remains. The result is at least 1.
int32_t BattleBalanceData::CalcDefense(const ActorParameterBase& param, int32_t damageType, bool initial, bool includeConversion) const {
    Sum sum{param};
    if (damageType & (Physical | Magic)) {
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
            // Attack is asked for without conversion, factors or a defender, so that the call
            // cannot come back here.
            if (const float share = param.GetFinalAbility(AtkToDef); share != 0)
                sum.flat += share * float(CalcAttack(param, type, false, false, false, 0, nullptr)) / 100;
            if (const float share = param.GetFinalAbility(AtkToDefStatic); share != 0)
                sum.flat += share * float(CalcAttackStatic(param, type)) / 100;
        }
    }
    sum.ClampLimited(minDynamicDefRate, maxDynamicDefRate);
    return Whole(sum.Total());
}

// Takes what the actor has without its buffs. No conversion is read here, so the static shares in
// CalcAttack and CalcDefense can use it without recursion, and with no temporary rate in the sum
// there is nothing to clamp.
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

// ---- one blow ----

float BattleBalanceData::CalcEvadeChance(const ActorParameterBase& attacker, const ActorParameterBase& defender) const {
    // Negative abilities count as 0 on either side, so poor accuracy does not help the defender.
    // Evade 30 against Accuracy 45 gives -15, which is raised to 0 or to the minimum; the maximum
    // is applied last and wins.
    const float chance = std::max(0.0f, defender.GetFinalAbility(Evade)) - std::max(0.0f, attacker.GetFinalAbility(Accuracy));
    return std::min(std::max({0.0f, chance, float(minEvdRate)}), float(maxEvdRate));
}
float BattleBalanceData::CalcCriticalChance(const ActorParameterBase& attacker, const ActorParameterBase& defender) const {
    const float chance = std::max(0.0f, attacker.GetFinalAbility(Critical)) - std::max(0.0f, defender.GetFinalAbility(CriticalDef));
    return std::min(std::max({0.0f, chance, float(minCriRate)}), float(maxCriRate));
}

namespace {

/// What rates of both sides add to a blow, and what of the defender's is left over and keeps damage away.
struct Rates {
    float extra = 0, blocked = 0;
    void Apply(float add, float sub, float least, float most) {
        // Without this return, bounds that exclude 0 would change the blow although neither side
        // has the ability.
        if (add == 0 && sub == 0) return;
        extra += std::max(least, std::min(add - sub, most));
        // Counts the part of the defender's rate that had an effect. With 10 against 50 and a
        // floor of -30, extra falls by 30; 10 of the 50 was lost to the floor, so blocked rises by
        // 40. Likewise, 150 against 20 with a ceiling of 100 blocks nothing, as the attacker would
        // reach the ceiling anyway.
        blocked += std::max(0.0f, sub - std::max(0.0f, add - most) - std::max(0.0f, sub - add + least));
    }
};

}  // namespace

BattleBalanceData::Hurt BattleBalanceData::CalcDmgByAtkDef(const ActorParameterBase& attacker, const ActorParameterBase& defender,
                                                           int32_t orgDmg, const Blow& blow) const {
    const auto atkOf = [&](ActorAbilityType type) { return attacker.GetFinalAbility(type); };
    const auto defOf = [&](ActorAbilityType type) { return defender.GetFinalAbility(type); };
    Rates rates{blow.extraDmgAddRate};
    switch (BattleType(blow.battleType)) {
        case BattleType::Normal:
        case BattleType::Raid:
        case BattleType::WorldBoss:
        case BattleType::ManorDefense:
            // An elite attacker is tested first: then the defender's elite rate alone counts, even
            // if the defender is elite too. Against an elite defender it is the attacker's rate
            // alone, and otherwise both normal rates meet.
            if (blow.isAttackerElite) rates.Apply(0, defOf(EliteEnemyDefRate), minEliteEnemyAtkRate, maxEliteEnemyAtkRate);
            else if (blow.isDefenderElite) rates.Apply(atkOf(EliteEnemyAtkRate), 0, minEliteEnemyAtkRate, maxEliteEnemyAtkRate);
            else rates.Apply(atkOf(NormalEnemyAtkRate), defOf(NormalEnemyDefRate), minNormalEnemyAtkRate, maxNormalEnemyAtkRate);
            break;
        case BattleType::PvP:
            rates.Apply(atkOf(PvPAtkRate), defOf(PvPDefRate), minPvPAtkRate, maxPvPAtkRate);
            break;
        default:
            break;
    }
    if (blow.hitType & SkillHit) {
        rates.Apply(atkOf(SkillAtkRate), defOf(SkillDefRate), minSkillAtkRate, maxSkillAtkRate);
    } else if (const float more = atkOf(DefaultAttackAtkRate) - defOf(DefaultAttackDefRate); more > 0) {
        rates.extra += more;
    } else {
        const float less = std::min(defaultAttackDefMaxRate, -more);
        rates.blocked += less;
        rates.extra -= less;
    }
    // Tested apart from the skill bit, so a blow that carries both gets both sets of rates.
    if (blow.hitType & UltimateSkillHit)
        rates.Apply(atkOf(UltimateSkillAtkRate), defOf(UltimateSkillDefRate), minUltimateSkillAtkRate, maxUltimateSkillAtkRate);

    const int32_t attack = std::max(1, CalcAttack(attacker, blow.dmgType, false, true, true, blow.hitType, &defender));
    float atk = float(attack), def = float(std::max(1, CalcDefense(defender, blow.dmgType, false, true)));
    // Grows as the attacker loses health: at a ratio of 0.25 an ability of 40 gives 30. It raises
    // the bonus rate and also the attack that is measured against defence, but not the integer
    // attack used for the base below.
    if (const float desperate = (1 - blow.attackerHpRatio) * atkOf(InvMaxHpAtkRate); atkOf(InvMaxHpAtkRate) > 0 && desperate > 0) {
        rates.extra += desperate;
        atk += atk * desperate / 100;
    }
    float pierced = 0;
    if (const float piercing = atkOf(DefPiercing); piercing > 0) {
        // The reduction is the smallest of three: an amount per point, a percentage of the
        // defence, and a fixed share of it.
        const float cut =
            std::min(std::min(piercing * defPiercingEachDefReduce, def * piercing / 100), def * defPiercingMaxDefReduceWeight);
        // Extra damage grows as defence outweighs attack: between a start of 1 and an end of 2, a
        // ratio of 1.5 gives half. It must be read before the cut is subtracted, since it uses the
        // full defence.
        const float gap = (def / atk - defPiercingStartAddDmg_DefDiff) / (defPiercingEndAddDmg_DefDiff - defPiercingStartAddDmg_DefDiff);
        pierced = std::min(piercing * (Clamp01(gap) * defPiercingEachAddDmg), atk * defPiercingMaxAddDmgWeight);
        def -= cut;
    }

    // Bonus rates work on one plain attack at most: for damage of 300, an attack of 100 and an
    // extra of 50, the blow becomes 350, not 450.
    const float base = float(std::min(attack, orgDmg));
    const float dmg = float(exact::ToInt(std::max(float(orgDmg) * guaranteeDmgRateBeforeApplyDef,  //
                                                  pierced + (float(orgDmg) + rates.extra / 100 * base))));
    // The share of damage that defence absorbs. With weights of 0.5 and 0.3, defence at half the
    // attack absorbs 0.25, at one and a half times 0.65, and from twice upwards 0.8. Both branches
    // meet at equal values, so there is no jump.
    float share = def > atk ? defWeight1 + std::min(def / atk - 1, 1.0f) * defWeight2 : std::min(def / atk, 1.0f) * defWeight1;
    share = Clamp01(share + std::max(0.0f, defOf(Tough)) / 100);
    const float weight = std::max(0.0f, blow.modeWeight + blow.modeWeight * atkOf(DamageAmp) / 100);
    // The guaranteed share holds even against full absorption, and the mode weight is applied
    // after it. At least 1 damage always remains.
    const float reduced = std::max(1.0f, std::max(dmg - dmg * share, dmg * guaranteeDmgRateAfterApplyDef) * weight);
    // Adds what rates and defence each kept away: with a weight of 1, blocked 30 on a base of 100
    // is 30, and 200 reduced to 150 is 50, so 80 is reported.
    const float stopped = std::max(0.0f, rates.blocked) / 100 * base * weight + std::max(0.0f, dmg * weight - reduced);
    return {exact::ToInt(reduced), exact::ToInt(stopped)};
}

int32_t BattleBalanceData::CalcCriticalDamage(const ActorParameterBase& attacker, const ActorParameterBase& defender, int32_t baseDmg,
                                              int32_t hitType, float modeWeight) const {
    const float own = attacker.GetFinalAbility(CriticalDmgRate) + float(criDmgRate) - defender.GetFinalAbility(CriticalDmgDefRate);
    const float rate = std::max(std::min(own, float(maxCriDmgRate)), float(minCriDmgRate));
    // Without the setting, the whole damage is multiplied by the critical rate.
    if (criBaseDefaultDmgRate <= 0) return exact::ToInt(float(baseDmg) * rate / 100);
    const int32_t attack = std::max(1, CalcAttack(attacker, attacker.DamageType(), false, true, true, hitType, &defender));
    // Otherwise the bonus applies to a limited part, so a very strong skill does not gain in full:
    // damage of 500 at a rate of 150 with a limit of 200 gives 500 + 0.5 * 200 = 600 instead of
    // 750.
    const float most = float(attack) * criBaseDefaultDmgRate * modeWeight;
    return exact::ToInt(float(baseDmg) + (rate - 100) / 100 * std::min(float(baseDmg), most));
}

int32_t BattleBalanceData::CalcStrongWeakTagDamage(const ActorParameterBase& attacker, const ActorParameterBase& defender,
                                                   int32_t baseDmg) const {
    if (!attacker.DoesApplyStrongWeakTagDamage()) return baseDmg;
    const int32_t own = attacker.RaceTag(), other = defender.RaceTag();
    float weight = (other & RaceData::GetStrongTag(own)) != 0 ? strongTagWeight : 0;
    // The penalty is dropped when the weakness is mutual. Strength and weakness can both match, in
    // which case their weights offset each other.
    if ((other & RaceData::GetWeakTag(own)) != 0 && (own & RaceData::GetWeakTag(other)) == 0) weight -= weakTagWeight;
    return weight == 0 ? baseDmg : exact::ToInt(float(baseDmg) + float(baseDmg) * weight);
}

// ---- conditions ----

float BattleBalanceData::CalcConditionChance(const ActorParameterBase& attacker, const ActorParameterBase& defender,
                                             ActorConditionType type) const {
    // Airborne gets no chance from the crowd control abilities, but is still tested as an abnormal
    // condition. The difference may be negative.
    if (ActorConditionTypeUtil::IsCC(type) && type != ActorConditionType::Airborne)
        return attacker.GetFinalAbility(AllCCSuccessChance) - defender.GetFinalAbility(AllCCDefenseChance);
    if (ActorConditionTypeUtil::IsAbnormal(type))
        return attacker.GetFinalAbility(AllAbnormalSuccessChance) - defender.GetFinalAbility(AllAbnormalDefenseChance);
    return 0;
}
float BattleBalanceData::CalcConditionKeepTime(ActorConditionType type, float orgKeepTime, float chance) const {
    const bool isCC = ActorConditionTypeUtil::IsCC(type);
    if (chance >= 0 || (!isCC && !ActorConditionTypeUtil::IsAbnormal(type))) return orgKeepTime;
    const float least = isCC ? minCCKeepTime : minAbnormalKeepTime;
    if (least == std::numeric_limits<float>::lowest()) return orgKeepTime;  // never shorter
    const float span = orgKeepTime - least;
    // A negative chance shortens the time above the minimum: 4 seconds with a minimum of 1 and a
    // chance of -50 loses half of 3 and lasts 2.5. From -100 downwards the minimum remains, and a
    // time already at or below it is kept.
    return span > 0 ? orgKeepTime - std::min(span, span * chance / -100) : orgKeepTime;
}
bool BattleBalanceData::CheckConditionSingleInvoker(ActorConditionType type) { return type != ActorConditionType::Sacrifice; }
bool BattleBalanceData::CheckConditionApplyToSelf(ActorConditionType type) { return type != ActorConditionType::Sacrifice; }
bool BattleBalanceData::CheckConditionPriority(ActorConditionType prev, ActorConditionType next, bool& outRemovePrev) {
    outRemovePrev = false;
    if (ActorConditionUtility::GetCategoryNo(next) == 4 || !ActorConditionUtility::IsSameCategory(prev, next)) return true;
    // Within a category the lower enum value wins and displaces the earlier condition. An equal
    // one is refused, so a condition does not replace itself.
    return outRemovePrev = next < prev;
}

int32_t BattleBalanceData::CalcPureItemBattlePower(const ItemSchema& item) const {
    const ItemBalanceData& items = ItemRows();
    // The table starts at rarity 1, and level 1 brings no increase: 50 points with 0.1 per level
    // make 60 at level 3.
    const float perOption =
        itemBP_OperationPtPerRarity.ValueAt(int64_t(item.rarity) - 1) * (itemBP_OperationPtIncPerLevel * float(item.level - 1) + 1);
    const int32_t best = ItemTypeUtil::IsElStone(item.type) ? ItemSchemaUtil::MakeItemOpSeeds(items.itemElStonePotential)
                         : ItemTypeUtil::IsPet(item.type)   ? ItemSchemaUtil::MakeItemOpSeeds(items.itemPetPotential)
                                                            : int32_t(ItemOpSeed::Max);
    float total = 0;
    for (const ItemBuffOpResultData& option : ItemSchemaUtil::BuildBuffOps(item)) {
        const bool isOfSet = option.categoryType == ItemBuffOpCategoryType::SetBonus;
        const float most = option.orgOp->GetAmount(item.type, item.rarity, item.level,
                                                   isOfSet ? ItemSchemaUtil::MakeItemOpSeeds(items.itemSetBonusPotential) : best);
        // An option earns points by how near it comes to its best roll: 30 of a possible 40 gives
        // three quarters, and a poor roll still gets a tenth. If the best is 0 there is nothing to
        // compare with, and it counts in full.
        total += perOption * (most != 0 ? std::clamp(option.amount / most, 0.1f, 1.0f) : 1);
    }
    return FloatUtil::ToInt(total);
}

int32_t BattleBalanceData::CalcActorBattlePower(const ActorParameterBase& param, bool includeConversion) const {
    const auto sum = [&param](std::initializer_list<ActorAbilityType> types) {
        float power = 0;
        // Rates enter as fractions, so an ability of 25 adds 0.25.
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

    // Health, attack and defences are divided back into points of their base abilities, so that
    // they can be added on one scale.
    const float h = float(CalcMaxHp(param, false)) / (hpPerStamina * std::clamp(CalcBornAbilityHpWeight(param), 1.0f, 1.25f));
    const int32_t type = param.DamageType() == Physical ? Physical : Magic;
    const float a = float(CalcAttack(param, type, false, includeConversion, false, 0, nullptr)) / atkPerStr;
    const float p = float(CalcDefense(param, Physical, false, includeConversion)) / phyDefPerRes;
    const float m = float(CalcDefense(param, Magic, false, includeConversion)) / magDefPerInt;
    // Attack makes up half and the mean of the other three the other half: an attack of 300 with
    // 100 for each of the rest gives 200.
    const float base = (a + (h + p + m) / 3) * 0.5f;
    // The 1 in each bracket means that an actor without such abilities still gets the base
    // portion; the sums scale it from there.
    float total = h + a + p + m + base + (offence + 1) * base * 0.5f + (defence + 1) * base * 0.5f + (utility + 1) * base / 3;
    for (const auto& item : param.Items())
        if (item->IsEquipped()) total += float(CalcPureItemBattlePower(*item));
    // The low half of the packed value serves as the level, and level 1 adds nothing.
    for (const int64_t skill : param.SkillList()) total += skillBPPerLevel * float(Global::GetLowInt(skill) - 1);
    return FloatUtil::ToInt(total);
}

namespace {

/// Screens outside battles ask by a hero's record.
class HeroPower final : public ActorPower {
public:
    // Constructing the object is what registers it, so the constant at the end of the file must
    // stay even though nothing names it.
    HeroPower() { current = this; }

    int32_t CalcActorBattlePower(const ActorSchema& actor, const ActorPowerParam& param) const override {
        return BattleRows().CalcActorBattlePower(Parameter(actor, param), true);
    }
    int32_t CalcMaxHp(const ActorSchema& actor, const ActorPowerParam& param) const override {
        return BattleRows().CalcMaxHp(Parameter(actor, param), false);
    }
    int32_t SimulateItemBattlePower(const ItemSchema& item, const ActorSchema& actor, int32_t presetIdx,
                                    int32_t equipPresetApplyFlag) const override {
        const ItemData* data = item.CachedItemData();
        if (!data) return 0;
        // The trial is made on a copy, so the caller's hero keeps its equipment.
        const Ptr<ActorSchema> hero = actor.Clone();
        int32_t slot = hero->GetEmptyEquipSlotForItemKindType(data->kindType, presetIdx);
        if (slot == int32_t(EquipSlotType::None)) {
            slot = int32_t(Global::GetFirstEquipSlotType(ItemKindType(data->kindType)));
            // The worn item comes off before the first measurement, so the result is what the new
            // item adds to an empty slot, not its lead over the old one.
            if (const Ptr<ItemSchema> worn = hero->GetEquipItemSchemaAtSlot(slot, presetIdx))
                ActorSchemaUtil::RemoveEquipItemFromActor(*hero, *worn, nullptr, presetIdx);
        }
        ActorPowerParam param;
        param.equipPresetIdx = presetIdx;
        param.equipPresetApplyFlag = equipPresetApplyFlag;
        const int32_t before = CalcActorBattlePower(*hero, param);
        const bool isWorn = ActorSchemaUtil::SetEquipItemToActor(*hero, slot, Clone(item), nullptr, presetIdx);
        return isWorn ? CalcActorBattlePower(*hero, param) - before : 0;
    }

private:
    // The returned reference points to one object per thread, and the next call on that thread
    // overwrites it. Finish with one result before asking for another.
    static const ActorParameterBase& Parameter(const ActorSchema& actor, const ActorPowerParam& param) {
        thread_local ActorParameterBase parameter;  // large, and used at once
        ActorParameterBase::SetupParam setup;
        setup.equipPresetIdx = param.equipPresetIdx;
        setup.equipPresetApplyFlag = param.equipPresetApplyFlag;
        setup.extraBuffOps = param.extraBuffOps;
        setup.additionalHpRate = param.additionalHpRate;
        // The pointer is built on an empty owner, so it does not free the caller's record and does
        // not keep it alive either.
        parameter.Setup(Ptr<ActorSchema>(Ptr<ActorSchema>(), const_cast<ActorSchema*>(&actor)), setup);
        return parameter;
    }
};
const HeroPower heroPower;

}  // namespace
}  // namespace game
