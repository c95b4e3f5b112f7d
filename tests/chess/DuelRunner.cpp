/*
 * Draws two companies from a seed, lets the skill selector play both sides, and sums the events up
 * in one number. The constructor fills the world, Play advances it and notes each choice in
 * `uses`, and Hash reads the events written so far. Play can be called again with a higher limit
 * to go on with the same duel.
 */
#include "tests/chess/DuelRunner.h"

#include <cstring>

#include "data/BalanceManager.h"

namespace game {

DuelRunner::DuelRunner(int32_t seed) {
    // This generator is shared, so making a runner seeds it anew for whoever else draws from it.
    // The order of draws is part of the duel: one more or one moved changes the companies for the
    // same seed.
    MersenneTwister& draw = MersenneTwister::Instance();
    draw.Initialize(seed);
    world.Init(seed);
    const ChessBalanceData& data = ChessRows();
    for (int32_t side = 1; side <= 2; ++side) {
        // A copy for each side, so the shuffle leaves the rows as they are and both sides may draw
        // the same race.
        List<Ptr<ChessRaceData>> races = data.raceDatas;
        Shuffle(draw, races);
        for (int32_t order = 0; order < 5; ++order) {
            const ChessRaceData& race = *races[size_t(order)];
            // Ids are 10 to 14 for side 1 and 20 to 24 for side 2.
            world.CreateBattleActor(side * 10 + order, side, order, race.race, 1 + draw.Next(9), race.attr, order == 0, side == 2);
        }
    }
}

void DuelRunner::Play(int32_t maxTurns) {
    while (world.GlobalTurn() < maxTurns) {
        const auto result = world.Advance();
        if (result == ChessBattleWorld::AdvanceResult::Done) return;
        if (result != ChessBattleWorld::AdvanceResult::WaitUseSkill) continue;
        // The reference holds until the next emplace_back, which comes after ReserveUseSkill has
        // read it.
        const Use& use = uses.emplace_back(world.ActorIdInTurn(),
                                           ChessBattleSkillSelector::SelectSkill(world, *world.FindBattleActorById(world.ActorIdInTurn())));
        world.ReserveUseSkill(use.actorId, use.choice.skillType, use.choice.targetIds);
    }
}

uint64_t DuelRunner::Hash() const {
    uint64_t hash = 14695981039346656037u;
    // Takes each value by its bits, so a float must be equal to the last bit. Smaller values are
    // filled up with zeros, and one of more than 32 bits doesn't compile. Multiplying after each
    // xor makes the order count.
    const auto fold = [&]<class... T>(const T&... values) {
        const auto one = [&](const auto& value) {
            uint32_t bits = 0;
            static_assert(sizeof value <= sizeof bits);
            memcpy(&bits, &value, sizeof value);
            hash = (hash ^ bits) * 1099511628211u;
        };
        (one(values), ...);
    };
    for (const ChessBattleEvent& e : world.Events()) {
        fold(e.tick, e.type, e.invokerId, e.targetId, e.clientId, e.order, e.race, e.level, e.attr, e.isLeader, e.skillType, e.damageType,
             e.effectType, e.effectId, e.action, e.trigger, e.keepTime, e.amt, e.damage, e.defDamage, e.decShieldAmt, e.groupId, e.chance,
             e.actionHitRate, e.rand, e.result, e.hp, e.maxHp, e.orgMaxHp, e.shield, e.healType, e.actionGauge, e.v1, e.v2, e.v3,
             e.globalTurn, e.chanceCalcMethod);
        for (const int32_t target : e.targetIds) fold(target);
    }
    return hash;
}

}  // namespace game
