#pragma once

#include <cstdint>

#include "chess/battle/ChessBattleSkillSelector.h"

namespace game {

/// A duel of five against five that the computer plays for both, with everything decided by the seed. Needs the world's rows.
class DuelRunner {
public:
    explicit DuelRunner(int32_t seed);

    /// To the end, or to `maxTurns`.
    void Play(int32_t maxTurns = 2000);
    /// Of every member of every event. Equal duels have equal ones.
    uint64_t Hash() const;

    ChessBattleWorld world;
    /// What was used, to play the same duel again.
    struct Use {
        int32_t actorId;
        ChessBattleSkillSelector::Result choice;
    };
    std::vector<Use> uses;
};

}  // namespace game
