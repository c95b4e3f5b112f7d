#pragma once

#include "data/RewardRecords.h"

namespace game {

/// Two things beside each other: the one that is shown, and the one that is worn now, or was before.
struct UIItemCompareInfoSource {
    Ptr<ItemSchema> sourceItemSchema, compareItemSchema;  // the second may be absent
    Ptr<ActorSchema> actorSchema;                         // for whom both are judged, or nobody
    int32_t targetActorPresetIdx = 0;
    int32_t equipPresetApplyFlag = 15;
    bool forceCompare = false;  // skills that are added show their level even beside nothing
    /// Of the pieces of each one's set, from the highest on; empty: it alone.
    List<int32_t> sourceSortedSetRarities = Empty, compareSortedSetRarites = Empty;
};

}  // namespace game
