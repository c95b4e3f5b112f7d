#pragma once

#include "data/ChessRecords.h"

namespace game {

/// How it is decided whether a skill's action takes effect.
enum class ChessSkillActionChanceCalcMethod : int32_t {
    Always,
    Pure,         // by the action's own chance
    AsBadEffect,  // by the user's accuracy against the target's resistance
    Invalid
};

namespace ChessSkillDataExtensions {
inline bool IsPassive(const ChessSkillData& skill) { return skill.target == ChessSkillTarget::None; }
/// Whether that kind picks one unit out of many.
bool IsSingle(ChessSkillTarget target);
/// Throws for an action that no skill may have.
ChessSkillActionChanceCalcMethod GetChanceCalcMethod(const ChessSkillActionData& action);
bool HasAttrAdvantage(const List<Ptr<ChessSkillActionData>>& actions);
/// Within a skill, lower ones take effect first: cleansing, then effects, gauges, stronger attacks, and last what hits and heals.
int32_t GetPriority(const ChessSkillActionData& action);
}  // namespace ChessSkillDataExtensions

namespace ChessEffectExtentions {
/// When an effect acts and when it ends.
struct Process {
    enum : int32_t { None, Pre = 1, RemoveAtPre = 2, Post = 4, RemoveAtPost = 8, NormalDamaged = 16, StealHpDamaged = 32 };
};

constexpr bool IsBetween(ChessEffect effect, ChessEffect first, ChessEffect last) { return effect >= first && effect <= last; }
constexpr bool IsGoodEffect(ChessEffect e) { return IsBetween(e, ChessEffect::GoodEffectBegin, ChessEffect::GoodEffectEnd); }
constexpr bool IsBadEffect(ChessEffect e) { return IsBetween(e, ChessEffect::BadEffectBegin, ChessEffect::BadEffectEnd); }
constexpr bool IsSuperEffect(ChessEffect e) { return IsBetween(e, ChessEffect::SuperEffectBegin, ChessEffect::SuperEffectEnd); }
constexpr bool IsEnhanceEffect(ChessEffect e) { return IsBetween(e, ChessEffect::EnhanceBegin, ChessEffect::EnhanceEnd); }
constexpr bool IsBuffEffect(ChessEffect e) { return IsBetween(e, ChessEffect::BuffBegin, ChessEffect::BuffEnd); }
constexpr bool IsImmuneEffect(ChessEffect e) { return IsBetween(e, ChessEffect::ImmuneBegin, ChessEffect::ImmuneEnd); }
constexpr bool IsShield(ChessEffect e) { return IsBetween(e, ChessEffect::ShieldBegin, ChessEffect::ShieldEnd); }
constexpr bool IsCC(ChessEffect e) { return IsBetween(e, ChessEffect::Stun, ChessEffect::Sleep); }
int32_t GetProcess(ChessEffect effect);
}  // namespace ChessEffectExtentions

}  // namespace game
