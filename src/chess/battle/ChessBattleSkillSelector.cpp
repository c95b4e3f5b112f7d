/*
 * Picks the skill and targets for one unit's turn by trying a fixed list of rules until one gives
 * a skill type of at least 1. The rules, except the default skill's, share one walk over the
 * unit's skills, from the last to the first, which drops skills that can't be used or have no
 * possible targets. Each rule then only judges a skill and narrows its targets. Nothing is carried
 * out here: the result holds just the type and the target ids.
 */
#include "chess/battle/ChessBattleSkillSelector.h"

#include <algorithm>

#include "chess/battle/ChessBattleFormula.h"
#include "chess/battle/ChessBattleTargetFinder.h"
#include "data/BalanceManager.h"
#include "engine/base/Sort.h"

namespace game::ChessBattleSkillSelector {
namespace {

using ChessBattleTargetFinder::Targets;
using ChessSkillDataExtensions::IsSingle;

// Compared with >, so a unit at exactly 60 percent still counts as in need of healing.
constexpr float HealBelow = 60;   // percent of health
constexpr int EnoughEffects = 3;  // units with the same effect: it isn't worth a turn any more

Result Choose(const ChessSkillData& skill, const Targets& targets) {
    Result result{skill.type, {}};
    for (const ChessBattleActor* target : targets) result.targetIds.push_back(target->Id());
    return result;
}

// Silence blocks every skill but the one at index 0, so a silenced unit can still act. A row that
// wasn't found (null) fails here, which lets callers dereference the skill afterwards.
bool Qualifies(const ChessBattleActor& actor, size_t index, const ChessSkillData* skill) {
    return skill && actor.CanUseSkill(skill->type) && (index == 0 || !actor.HasEffect(ChessEffect::Silence));
}

bool Heals(const ChessSkillData& skill) {
    return ChessRows().ContainsAction(skill.type, ChessSkillTrigger::SelectTarget, ChessSkillAction::Recovery);
}

/// Asks for each skill, the strongest first, with those whom it may be used on. `choose` leaves the type at 0 to go on.
template <class F>
Result FirstChoice(ChessBattleWorld& world, ChessBattleActor& actor, F choose) {
    const std::vector<int32_t>& skills = actor.Skills();
    // The index is unsigned, so it is tested before it is lowered: three skills give 2, 1, 0, and
    // an empty list gives no pass at all.
    for (size_t i = skills.size(); i-- > 0;) {
        const ChessSkillData* skill = ChessRows().FindChessSkillData(skills[i]);
        if (!Qualifies(actor, i, skill)) continue;
        Targets targets;
        ChessBattleTargetFinder::FindPossibleTargets(world, actor, *skill, targets);
        if (targets.empty()) continue;
        // The list may be moved away, as each pass builds a new one.
        if (Result result = choose(*skill, std::move(targets)); result.skillType >= 1) return result;
    }
    return {};
}

Result SelectDefaultSkill(ChessBattleWorld& world, ChessBattleActor& actor) {
    const ChessSkillData* skill = ChessRows().FindChessSkillData(actor.DefaultSkill());
    // Index 0 lets the default skill through under Silence.
    if (!Qualifies(actor, 0, skill)) return {};
    Targets targets;
    ChessBattleTargetFinder::FindPossibleTargets(world, actor, *skill, targets);
    if (targets.empty()) return {};
    // The cast comes before the modulo, so even a negative draw gives an index within the list.
    // The check for an empty list above keeps the divisor from being 0.
    return {skill->type, {targets[size_t(MersenneTwister::Instance().Next()) % targets.size()]->Id()}};
}

Result SelectEnhanceEffectSkill(ChessBattleWorld& world, ChessBattleActor& actor, bool isGood) {
    return FirstChoice(world, actor, [&](const ChessSkillData& skill, Targets targets) -> Result {
        const ChessSkillActionData* row = ChessRows().GetPrimaryEnhanceActionData(skill.type, ChessSkillTrigger::SelectTarget);
        // Skills without a cooldown are passed over here, but SelectAnySkill may still take them.
        if (!row || row->cooltime <= 0) return {};
        const ChessEffect effect = row->vEffect;
        if (isGood ? !ChessEffectExtentions::IsGoodEffect(effect) && !ChessEffectExtentions::IsSuperEffect(effect)
                   : !ChessEffectExtentions::IsBadEffect(effect))
            return {};
        // Counted over all possible targets, before a single-target skill is cut down to one: two
        // units with the effect still allow the skill, three don't.
        if (std::count_if(targets.begin(), targets.end(), [&](const auto* t) { return t->HasEffect(effect); }) >= EnoughEffects) return {};
        if (IsSingle(skill.target)) targets.resize(1);
        return Choose(skill, targets);
    });
}

Result SelectHealSkill(ChessBattleWorld& world, ChessBattleActor& actor) {
    return FirstChoice(world, actor, [&](const ChessSkillData& skill, Targets targets) -> Result {
        if (!Heals(skill)) return {};
        const auto isWell = [](const ChessBattleActor* target) { return target->HpPercent() > HealBelow; };
        if (IsSingle(skill.target)) {
            // The lowest absolute health decides who is looked at, the percentage then decides
            // whether a heal is worth it.
            Sort(targets, [](const auto* a, const auto* b) { return a->Hp() < b->Hp(); });
            targets.resize(1);
            return isWell(targets[0]) ? Result() : Choose(skill, targets);
        }
        std::erase_if(targets, isWell);
        // A group heal needs at least two units at 60 percent or less. For one alone it is left to
        // the later rules.
        return targets.size() > 1 ? Choose(skill, targets) : Result();
    });
}

Result SelectAllAttackSkill(ChessBattleWorld& world, ChessBattleActor& actor) {
    return FirstChoice(world, actor, [&](const ChessSkillData& skill, const Targets& targets) -> Result {
        const bool attacksAll =
            !IsSingle(skill.target) && ChessRows().ContainsAction(skill.type, ChessSkillTrigger::SelectTarget, ChessSkillAction::Attack);
        return attacksAll ? Choose(skill, targets) : Result();
    });
}

Result SelectAnySkill(ChessBattleWorld& world, ChessBattleActor& actor) {
    return FirstChoice(world, actor, [&](const ChessSkillData& skill, Targets targets) -> Result {
        if (ChessSkillDataExtensions::IsPassive(skill)) return {};
        if (skill.target == ChessSkillTarget::Friend && Heals(skill)) {
            // As the last resort, anyone below full health is worth a heal, not only those at 60
            // percent or less.
            std::erase_if(targets, [](const ChessBattleActor* target) { return target->HpPercent() >= 100; });
            if (targets.empty()) return {};
        }
        if (IsSingle(skill.target)) {
            const auto advantage = [&](const auto* target) {
                return ChessBattleFormula::GetAttrCounterCoefficient(actor.Attr(), target->Attr());
            };
            // The best attribute coefficient comes first, and lower health only breaks ties: 1.5
            // with 900 health goes before 1.0 with 100.
            Sort(targets, [&](const auto* a, const auto* b) {
                return advantage(a) != advantage(b) ? advantage(a) > advantage(b) : a->Hp() < b->Hp();
            });
            targets.resize(1);
        }
        return Choose(skill, targets);
    });
}

}  // namespace

Result SelectSkill(ChessBattleWorld& world, ChessBattleActor& actor) {
    // If the default skill can't be used or finds no target, the unit goes on to the rules below
    // like any other.
    if (actor.IsAiTeam() && !actor.IsLeader())
        if (Result result = SelectDefaultSkill(world, actor); result.skillType >= 1) return result;
    if (Result result = SelectEnhanceEffectSkill(world, actor, true); result.skillType >= 1) return result;
    if (Result result = SelectEnhanceEffectSkill(world, actor, false); result.skillType >= 1) return result;
    if (Result result = SelectHealSkill(world, actor); result.skillType >= 1) return result;
    if (Result result = SelectAllAttackSkill(world, actor); result.skillType >= 1) return result;
    return SelectAnySkill(world, actor);
}

}  // namespace game::ChessBattleSkillSelector
