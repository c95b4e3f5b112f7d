/*
 * Works out whom a skill reaches, in two settings: the units that may be chosen before a skill is
 * used, and the units that one action hits while it runs. Both go through FindCandidates, which
 * gathers units by side or by selection and puts each one through IsFiltered. FindActionTargets
 * then ranks the result and cuts it to one where the target kind is single, while
 * FindPossibleTargets applies Taunt and Threat. Results are appended to the caller's list as plain
 * pointers to units that the world owns.
 */
#include "chess/battle/ChessBattleTargetFinder.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Sort.h"
#include "engine/record/Record.h"

namespace game::ChessBattleTargetFinder {

bool IsFiltered(const ChessBattleWorld& world, const ChessBattleActor& owner, const ChessBattleActor& target,
                ChessSkillTargetFilter filter) {
    switch (filter) {
        // None still leaves out the dead; Dontcare is the one that lets everybody through.
        case ChessSkillTargetFilter::None:
            return target.IsDead();
        case ChessSkillTargetFilter::Dontcare:
            return false;
        // Keeps only the dead who have no resurrection pending, so a unit that is about to rise
        // can't be picked a second time.
        case ChessSkillTargetFilter::Died:
            return !target.IsDead() || world.ResurrectionSystem.HasResurrection(target.Id());
        case ChessSkillTargetFilter::ExcludeSelf:
            return &target == &owner;
        case ChessSkillTargetFilter::ExcludeResurrecting:
            return world.ResurrectionSystem.HasResurrection(target.Id());
        case ChessSkillTargetFilter::AnyGoodEffect:
            return target.GetGoodEffectCount() == 0;
        case ChessSkillTargetFilter::AnyBadEffect:
            return target.GetBadEffectCount() == 0;
    }
    // Reached only by a number outside the enum, such as one from bad data.
    throw std::runtime_error("unsupported filter type: " + std::to_string(int32_t(filter)));
}

void FindCandidates(ChessBattleWorld& world, ChessBattleActor& owner, ChessBattleActor* invoker, ChessSkillTarget target,
                    ChessSkillTargetFilter filter, Targets& outTargets) {
    // Null is dropped here, so callers may pass a missing invoker or the result of a failed lookup
    // by id.
    const auto add = [&](ChessBattleActor* actor) {
        if (actor && !IsFiltered(world, owner, *actor, filter)) outTargets.push_back(actor);
    };
    // Sides are told apart by ClientId relative to the owner. The owner is on his own side, so
    // Friend includes him unless a filter takes him out.
    const auto addSide = [&](bool own) {
        for (const auto& actor : world.Actors())
            if ((actor->ClientId() == owner.ClientId()) == own) add(actor.get());
    };
    switch (target) {
        case ChessSkillTarget::None:
            return;
        case ChessSkillTarget::Self:
            return add(&owner);
        // The single and the "all" kinds gather the same units; narrowing to one is left to
        // FindActionTargets.
        case ChessSkillTarget::Enemy:
        case ChessSkillTarget::AllEnemy:
            return addSide(false);
        case ChessSkillTarget::Friend:
        case ChessSkillTarget::AllFriend:
            return addSide(true);
        case ChessSkillTarget::TriggerInvoker:
            return add(invoker);
        case ChessSkillTarget::Selected:
            for (const int32_t id : owner.GetSelectTargetIds()) add(world.FindBattleActorById(id));
    }
}

void FindActionTargets(ChessBattleWorld& world, ChessBattleActor& owner, ChessBattleActor* invoker, ChessSkillTarget target,
                       ChessSkillTargetFilter filter, ChessSkillTargetSorter sorter, Targets& outTargets) {
    FindCandidates(world, owner, invoker, target, filter, outTargets);
    // Also guards the resize below: on an empty list, resize(1) would add a null pointer. Sorting
    // and cutting touch the whole list, so it should come in empty.
    if (outTargets.size() < 2) return;
    if (sorter == ChessSkillTargetSorter::LowestHp) {
        // The share of health counts first: 30% goes before 50%, even with more Hp in numbers.
        // Ties go to the lower Hp, then the fuller gauge, then the lower Order.
        Sort(outTargets, [](const ChessBattleActor* a, const ChessBattleActor* b) {
            if (a->HpPercent() != b->HpPercent()) return a->HpPercent() < b->HpPercent();
            if (a->Hp() != b->Hp()) return a->Hp() < b->Hp();
            return a->ActionGauge() != b->ActionGauge() ? a->ActionGauge() > b->ActionGauge() : a->Order() < b->Order();
        });
    }
    // Without a sorter the first one is simply the first gathered, which for a side means the unit
    // created earliest.
    if (ChessSkillDataExtensions::IsSingle(target)) outTargets.resize(1);
}

void FindPossibleTargets(ChessBattleWorld& world, ChessBattleActor& owner, const ChessSkillData& skill, Targets& outTargets) {
    const bool picksEnemy = skill.target == ChessSkillTarget::Enemy;
    // Under Taunt the taunter is the whole choice, with no filter applied; if the lookup doesn't
    // find him, nothing is added.
    if (picksEnemy && owner.HasEffect(ChessEffect::Taunt)) {
        if (ChessBattleActor* taunter = world.FindBattleActorById(owner.GetEffectInvokerId(ChessEffect::Taunt)))
            outTargets.push_back(taunter);
        return;
    }
    // Nobody has triggered anything yet, so there is no invoker, and a TriggerInvoker skill yields
    // no candidates.
    FindCandidates(world, owner, nullptr, skill.target, skill.targetFilter, outTargets);
    // Used on oneself, most of a help for others would be lost.
    const auto isForOthers = [](const auto& row) { return row->targetFilter == ChessSkillTargetFilter::ExcludeSelf; };
    if (skill.target == ChessSkillTarget::Friend && std::ranges::any_of(skill.actionDatas, isForOthers)) std::erase(outTargets, &owner);
    const auto threatens = [](const ChessBattleActor* actor) { return actor->HasEffect(ChessEffect::Threat); };
    // If one of three enemies has Threat, only that one stays. Without the any_of check the list
    // would be emptied whenever nobody has it.
    if (picksEnemy && std::any_of(outTargets.begin(), outTargets.end(), threatens))
        std::erase_if(outTargets, [&](const ChessBattleActor* actor) { return !threatens(actor); });
}

}  // namespace game::ChessBattleTargetFinder
