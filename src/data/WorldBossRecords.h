/*
 * Keeps a world boss season as a list of rounds with their scores, and declares lookups into it by
 * round number or by tick.
 */
#pragma once

#include "core/RecordBasics.h"

namespace game {

struct WorldBossRoundSchema {
    int32_t round = 0;
    int32_t score = 0;
    static const RecordType Type;
};

struct WorldBossSchema {
    String _id;
    int32_t season = 0;
    List<Ptr<WorldBossRoundSchema>> rounds = Empty;
    Ptr<WorldBossRoundSchema> FindRound(int32_t round) const;
    int32_t GetScore(int64_t tick) const;  // of the round at that time
    bool IsOpen(int64_t tick) const;

    static const RecordType Type;
};

}  // namespace game
