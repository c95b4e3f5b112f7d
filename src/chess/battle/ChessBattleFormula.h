#pragma once

#include "chess/battle/ChessBattleEvent.h"

namespace game {

class ChessBattleActor;

/// The duel's numbers. Both players' clients must come to the same ones: single precision, in the written order.
namespace ChessBattleFormula {

/// To the nearest whole number, halves to the even one. Throws when it doesn't fit.
int32_t ToRoundInt(float v);
/// Of a kind and level; 0 for an unknown one.
int32_t CalcAbility(ChessAbilityType abilityType, int32_t race, int32_t level);
int32_t CalcMainAbility(int32_t baseValue, int32_t level);

struct DamageResult {
    int32_t finalDmg, defDmg;  // what hurts, and what defence kept away
};
DamageResult CalcDamage(int32_t attack, float atkCoefficient, float extraDmgRate, int32_t defense);

// Rates in thousandths.
int32_t CalcCriticalHitRate(const ChessBattleActor& attacker, const ChessBattleActor& target);
int32_t CalcEffectHitRate(const ChessBattleActor& invoker, const ChessBattleActor& target, int32_t chance);

/// Above 0: the attacker's attribute beats the target's; below 0: the other way round.
float GetAttrCounterCoefficient(ChessAttr attackerAttr, ChessAttr targetAttr);

}  // namespace ChessBattleFormula
}  // namespace game
