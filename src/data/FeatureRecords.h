#pragma once

#include "data/CommonRecords.h"

namespace game {

enum class FeatureType : int32_t { None, ManorDefense, WorldBoss, Tournament, SurvivalPvp, Dominion, GuildWar, Chess };
const EnumType* EnumNames(const FeatureType*);

struct FeatureData {
    int32_t type = 0;
    bool stable = false;
    bool development = false;

    static const RecordType Type;
};

struct FeatureBalanceData : BalanceData {
    List<Ptr<FeatureData>> opened = Empty;

    static const RecordType Type;

    /// Whether players may see a mode. None is always open; what has no row is closed.
    bool IsOpend(FeatureType type, bool isStable = true) const;
};

}  // namespace game
