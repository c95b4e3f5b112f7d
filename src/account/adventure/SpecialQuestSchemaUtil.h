#pragma once

#include "data/RecordBasics.h"

namespace game {

struct SpecialQuestPackData;
struct SpecialQuestPackSchema;
struct TeamSchema;

/// What may be done with special quests.
class SpecialQuestSchemaUtil {
public:
    /// The team's record of the pack; made when missing.
    static SpecialQuestPackSchema& GetPack(TeamSchema& team, int32_t questPackType);

    struct Drawn {
        List<int32_t> gids, rewardIdxs;
        int32_t completeRewardIdx;
    };
    /// Offers what was drawn for the period that began at `pickTime`.
    static void Offer(TeamSchema& team, const SpecialQuestPackData& data, const Drawn& drawn, int64_t pickTime);
};

}  // namespace game
