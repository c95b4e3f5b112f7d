/*
 * Chooses whom monsters of raids and world boss battles turn to, and how much nearness counts for
 * it. The brain takes its distances from the balance data by game mode. For an enemy hero it asks
 * Toughest, one service for the whole world, so all brains share one answer for each side.
 */
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/World.h"

namespace game {
namespace {

/// Whom all monsters of a battle see first: the toughest hero of a side, one who is made for it before all others. Every hero is a company
/// of his own there, so none of them leads.
class Toughest {
public:
    explicit Toughest(World& world) : world(world) {}

    IActor* Of(TeamFlagType side) {
        // Eight slots: sides must stay below 8 to have one of their own.
        Known& known = sides[size_t(side) % sides.size()];
        // The first brain to ask in a frame does the work; the others get the kept anchor.
        if (std::exchange(known.frame, world.Clock().frame) == world.Clock().frame) return known.anchor.Get();
        std::vector<Ref<IActor>> heroes;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && actor->ActorType == ActorType::Hero && actor->TeamFlag == side && !actor->IsDead()) heroes.push_back(actor);
        // As long as the same heroes live, nobody is ranked again, even if their defence changes.
        if (heroes == known.heroes) return known.anchor.Get();
        // Kept before sorting, since the next comparison is with the order of Actors().
        known.heroes = heroes;
        engine::Sort(heroes, [](const Ref<IActor>& a, const Ref<IActor>& b) { return Rank(*a) > Rank(*b); });
        known.anchor = heroes.empty() ? Ref<IActor>() : heroes.front();
        return known.anchor.Get();
    }

private:
    static std::pair<bool, int64_t> Rank(const IActor& hero) {
        const RaceData* race = hero.Parameter().CachedRaceData();
        const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
        const auto defence = [&](DamageType type) {
            return rules ? int64_t(rules->CalcDefenseStatic(hero.Parameter(), int32_t(type))) : 0;
        };
        // The role is compared first: a warrior with defence 100 goes before another hero with
        // 900. Without balance data all defences are 0.
        return {race && int32_t(race->roleType) == int32_t(ActorRoleType::Warrior),
                defence(DamageType::Physical) + defence(DamageType::Magic)};
    }
    struct Known {
        uint64_t frame = ~uint64_t(0);
        std::vector<Ref<IActor>> heroes;
        Ref<IActor> anchor;
    };
    World& world;
    std::array<Known, 8> sides;
};

class ArenaNpcBrain : public NpcBrain {
public:
    using NpcBrain::NpcBrain;

protected:
    float AnchorBonusDist() const override {
        const BattleBalanceData& rules = BattleRows();
        return IsRaid() ? rules.anchorBonusDistForArenaRaidNpc : rules.anchorBonusDistForArenaWorldBossNpc;
    }
    float WarriorBonusDist() const override {
        const BattleBalanceData& rules = BattleRows();
        return IsRaid() ? rules.warriorBonusDistForArenaRaidNpc : rules.warriorBonusDistForArenaWorldBossNpc;
    }
    // Only heroes are judged by toughness; for other enemies the usual choice of NpcBrain holds.
    IActor* GetDefaultAnchor(IActor& enemy) const override {
        return enemy.ActorType == ActorType::Hero ? enemy.GetWorld().Service<Toughest>().Of(enemy.TeamFlag)
                                                  : NpcBrain::GetDefaultAnchor(enemy);
    }

private:
    static bool IsRaid() { return Stage::CurrentMode().Type == GameModeType::Raid; }
};
const BrainOf<ArenaNpcBrain> arenaNpc("arenanpc");

}  // namespace
}  // namespace game
