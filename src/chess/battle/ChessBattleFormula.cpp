/*
 * Works out the duel's numbers from the balance tables and the actors' ability sets: abilities by
 * level, damage, and the rates for criticals and effects. The functions keep no state and draw no
 * random numbers; callers compare the rates with their own draws. Damage passes through
 * ToRoundInt, so halves are treated alike everywhere.
 */
#include "chess/battle/ChessBattleFormula.h"

#include <cmath>
#include <stdexcept>

#include "chess/battle/ChessBattleActor.h"
#include "data/BalanceManager.h"

namespace game {

int32_t ChessBattleFormula::ToRoundInt(float v) {
    // A double holds a float exactly and has room for the added 0.5. The first guess is right for
    // halves, 2.5 to 2 and 3.5 to 4; the next line replaces it for the rest, 2.6 to 3.
    const double value = v, whole = std::trunc(value), rest = value - whole;
    double rounded = std::fmod(whole, 2) == 0 ? whole : whole + (value < 0 ? -1 : 1);
    if (value >= 0 ? rest != 0.5 : rest != -0.5) rounded = value >= 0 ? std::floor(value + 0.5) : std::ceil(value - 0.5);
    // Written as a negation so that NaN, which fails every comparison, throws too.
    if (!(rounded >= INT32_MIN && rounded <= INT32_MAX)) throw std::overflow_error("a chess value is out of range");
    return int32_t(rounded);
}

int32_t ChessBattleFormula::CalcAbility(ChessAbilityType abilityType, int32_t race, int32_t level) {
    const ChessRaceData* row = ChessRows().FindChessRaceData(race);
    if (!row) return 0;
    switch (abilityType) {
        case ChessAbilityType::Hp:
            return CalcMainAbility(row->hp, level);
        case ChessAbilityType::Attack:
            return CalcMainAbility(row->attack, level);
        case ChessAbilityType::Defense:
            return CalcMainAbility(row->defense, level);
        case ChessAbilityType::AttackSpeed:
            return row->attackSpeed;
        case ChessAbilityType::EffectHit:
            return row->effectHit;
        case ChessAbilityType::EffectRes:
            return row->effectRes;
        case ChessAbilityType::CriticalHit:
            return row->criticalHit;
        case ChessAbilityType::CriticalRes:
            return row->criticalRes;
        case ChessAbilityType::CriticalDmg:
            return row->criticalDmg;
    }
    return 0;
}

int32_t ChessBattleFormula::CalcMainAbility(int32_t baseValue, int32_t level) {
    // The level's value is a percentage, and the division drops the rest: 155 at 110 gives 170.
    return int32_t(int64_t(baseValue) * ChessRows().GetAbilityDistByLevel(level) / 100);
}

ChessBattleFormula::DamageResult ChessBattleFormula::CalcDamage(int32_t attack, float atkCoefficient, float extraDmgRate, int32_t defense) {
    const ChessBalanceData& data = ChessRows();
    const float raw = float(attack) * (atkCoefficient / 100) * (extraDmgRate + 1);
    // With q at 0.6 defence keeps away 0.4, unless maxDefRate is lower: 1800 raw damage becomes
    // 1080 and 720.
    const float q = data.defRateFormula1 / (data.defRateFormula2 + float(defense) * data.defRateFormula3);
    const float defRate = std::fmin(data.maxDefRate, 1 - std::fmax(0.0f, std::fmin(1.0f, q)));
    const int32_t finalDmg = ToRoundInt(raw * (1 - defRate));
    // Taken as the difference, so both parts add up to the rounded raw damage.
    return {finalDmg, ToRoundInt(raw) - finalDmg};
}

int32_t ChessBattleFormula::CalcCriticalHitRate(const ChessBattleActor& attacker, const ChessBattleActor& target) {
    const ChessBalanceData& data = ChessRows();
    const auto clamp = [&](int32_t rate) { return std::min(data.maxCriticalHitRate, std::max(data.minCriticalHitRate, rate)); };
    const int32_t rate = clamp(attacker.FinalAbilitySet().criticalHit + data.defaultCriticalHitRate - target.FinalAbilitySet().criticalRes);
    // Limited a second time, as effects count from the limited rate. With limits 0 and 1000, a
    // rate of 1200 and a DecCR of 20 give 800, not 1000.
    return clamp(rate + (attacker.GetEffectAmount(ChessEffect::IncCR, 0) - attacker.GetEffectAmount(ChessEffect::DecCR, 0)) * 10);
}

int32_t ChessBattleFormula::CalcEffectHitRate(const ChessBattleActor& invoker, const ChessBattleActor& target, int32_t chance) {
    // A surplus of effectHit can't lift the hit above 1000. 100 against 300 gives 800, and a
    // chance of 50 makes it 400.
    const int32_t hit = std::clamp(invoker.FinalAbilitySet().effectHit + 1000 - target.FinalAbilitySet().effectRes, 0, 1000);
    return int32_t(std::min<int64_t>(ChessRows().maxEffectHitRate, int64_t(hit) * chance / 100));
}

float ChessBattleFormula::GetAttrCounterCoefficient(ChessAttr attackerAttr, ChessAttr targetAttr) {
    using enum ChessAttr;
    const ChessBalanceData& data = ChessRows();
    const auto beats = [](ChessAttr a, ChessAttr b) {  // water, fire, earth in a circle; light and dark each other
        return (a == Water && b == Fire) || (a == Fire && b == Earth) || (a == Earth && b == Water) || (a == Light && b == Dark) ||
               (a == Dark && b == Light);
    };
    // Light and dark beat each other, so asking for the attacker first gives him the advantage.
    if (beats(attackerAttr, targetAttr)) return data.counterStrongAttr;
    return beats(targetAttr, attackerAttr) ? data.counterWeakAttr : 0;
}

}  // namespace game
