#pragma once

#include "data/RecordBasics.h"
#include "engine/base/Func.h"

namespace game {

/// Has a pack's quests and rewards drawn for the period that began at `clientPickTime`.
class PickQuestsInSpecialQuestPackSequence {
public:
    /// False also when they are drawn already.
    static void Run(int32_t questPackType, int64_t clientPickTime, Func<void(bool)> callback);
};

}  // namespace game
