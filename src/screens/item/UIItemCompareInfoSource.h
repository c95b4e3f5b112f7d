#pragma once

#include "data/RewardRecords.h"

namespace game {

/// Two things beside each other: the one that is there, and the one that could be.
struct UIItemCompareInfoSource {
    Ptr<ItemSchema> sourceItemSchema, compareItemSchema;
    Ptr<ActorSchema> actorSchema;  // who wears them, or nobody
    int32_t targetActorPresetIdx = 0;
    int32_t equipPresetApplyFlag = 15;
    bool forceCompare = false;  // though the hero wears neither
};

}  // namespace game
