#pragma once

#include <vector>

#include "chess/battle/ChessBattleEvent.h"

namespace game {

/// What a piece has done and suffered so far, as the playback has shown it.
struct ChessActorStat {
    struct EffectStat {
        ChessEffect type;
        int32_t id, keepTime;
        float v1;
    };
    int32_t externalId = 0, clientId = 0, race = 0, level = 0;
    ChessAttr attr = ChessAttr::None;
    bool isLeader = false;
    int32_t battleActorId = 0;  // 0: the duel hasn't made it yet

    int32_t atk = 0;   // damage dealt
    int32_t def = 0;   // damage that its defence has kept away
    int32_t heal = 0;  // healing received
    int32_t eftCnt = 0, criCnt = 0;
    int32_t hp = 0;
    ChessBattleAbilitySet baseAbilitySet, finalAbilitySet;
    std::vector<EffectStat> effects;

    void AddEffect(const EffectStat& effect) { effects.push_back(effect); }
    void ChangeEffect(const EffectStat& effect);
    void RemoveEffect(ChessEffect type, int32_t id);
    /// Another duel begins with the same piece.
    void ClearByClearWorld();
};

}  // namespace game
