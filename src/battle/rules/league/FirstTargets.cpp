/*
 * Foretells the first target of each hero by letting the fighters choose one after the other, in
 * the order of their turns. SetSide builds the fighters of one side and sorts both sides together;
 * Reckon then runs the choice, and TargetOf reads the outcome. After a SetSide there are no
 * targets until Reckon is called again.
 */
#include "battle/rules/league/FirstTargets.h"

#include <algorithm>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/league/GameMode_FlagPvp.h"
#include "battle/rules/mind/LeagueTactics.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"

namespace game {

void FirstTargets::SetSide(TeamFlagType side, const TeamSchema& team, const SquadSchema& squad) {
    for (const auto& fighter : fighters) fighter->target = nullptr;  // it may be one of those who go now
    std::erase_if(fighters, [side](const auto& fighter) { return fighter->side == side; });
    for (const auto& slot : squad.slots) {
        const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr;
        if (!hero) continue;
        auto parameter = std::make_unique<ActorParameterBase>();
        parameter->Setup(hero, {.equipPresetIdx = int32_t(EquipPresetIdx::Pvp), .isInPvP = true});
        fighters.push_back(std::make_unique<Fighter>(Fighter{side, slot, std::move(parameter)}));
    }
    // Being stable, the sort leaves equal turns as they stood: fighters of the side that stays
    // come before the new ones, and those in the order of their slots.
    std::ranges::stable_sort(fighters, [](const auto& a, const auto& b) {
        return BattleManualUpdator::TurnOf(*a->parameter, a->side) < BattleManualUpdator::TurnOf(*b->parameter, b->side);
    });
}

void FirstTargets::Reckon() {
    constexpr float Apart = 16;  // from one side's first cell to the other's, on the Great Stage
    const auto placeOf = [](const Fighter& fighter) {
        const Vec3 cell = FlagPvpGrid::OffsetOf(fighter.side, fighter.slot->GridX(), fighter.slot->GridY());
        // Blue's columns count towards Red: in column 1 Red stands at 2 and Blue at 16 - 2 = 14.
        return fighter.side == TeamFlagType::Red ? cell : cell + Vec3{Apart, 0, 0};
    };
    std::vector<const Fighter*> enemies;
    std::vector<LeagueFoe> foes;
    for (const auto& fighter : fighters) fighter->target = nullptr;
    for (const auto& fighter : fighters) {
        enemies.clear();
        foes.clear();
        for (const auto& other : fighters) {
            if (other->side == fighter->side) continue;
            enemies.push_back(other.get());
            // True only for foes who chose earlier in this run, which is why all targets are
            // cleared before the loop.
            foes.emplace_back(*other->parameter, placeOf(*other), AITargetTacticsType(other->slot->aiTargetTactics),
                              other->target == fighter.get());
        }
        const int32_t chosen = LeagueTactics::Choose(AITargetTacticsType(fighter->slot->aiTargetTactics), placeOf(*fighter), foes);
        // Both lists are filled in step, so an index into foes is also one into enemies. A
        // negative one leaves the hero without a target.
        if (chosen >= 0) fighter->target = enemies[size_t(chosen)];
    }
}

const String& FirstTargets::TargetOf(const String& actorId) const {
    static const String nobody = Empty;
    const auto found = std::ranges::find_if(fighters, [&](const auto& fighter) { return fighter->slot->actorId == actorId; });
    return found == fighters.end() || !(*found)->target ? nobody : (*found)->target->slot->actorId;
}

}  // namespace game
