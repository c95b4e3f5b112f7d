/*
 * Keeps one piece's tally and effects for the playback; an effect is known by its type and id
 * together.
 */
#include "chess/show/ChessActorStat.h"

#include <algorithm>

namespace game {

void ChessActorStat::ChangeEffect(const EffectStat& effect) {
    for (EffectStat& each : effects)
        if (each.type == effect.type && each.id == effect.id) {
            each = effect;
            return;
        }
}
void ChessActorStat::RemoveEffect(ChessEffect type, int32_t id) {
    const auto found = std::ranges::find_if(effects, [&](const EffectStat& each) { return each.type == type && each.id == id; });
    if (found != effects.end()) effects.erase(found);
}
// Fields not named here fall back to their defaults, so battleActorId becomes 0 and the effects
// are emptied.
void ChessActorStat::ClearByClearWorld() {
    *this = {.externalId = externalId, .clientId = clientId, .race = race, .level = level, .attr = attr, .isLeader = isLeader};
}

}  // namespace game
