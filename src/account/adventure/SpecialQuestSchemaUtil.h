#pragma once

#include "account/economy/Deal.h"

namespace game {

struct SpecialQuestMatrixSchema;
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

    static void Accept(TeamSchema& team, const SpecialQuestPackData& data, int64_t pickTime, int64_t now);
    /// `dropStoryPoints`: the stops of a hero's story, which can be played anew.
    static void Cancel(TeamSchema& team, const SpecialQuestPackData& data, const List<int32_t>& dropStoryPoints, int64_t now);
    /// What was fought for comes with the answer. Whoever plays a hero's story again does it for the story.
    static Deal Complete(TeamSchema& team, const SpecialQuestPackData& data, const List<int32_t>& dropStoryPoints, int64_t now);
    static bool IsStory(const SpecialQuestPackData& data);
    static bool IsPlayedAgain(const SpecialQuestPackData& data, const SpecialQuestPackSchema& pack);

    /// The team's record of what the pack takes turns with, made when missing. Null: it takes none.
    static SpecialQuestMatrixSchema* GetMatrix(TeamSchema& team, int32_t questPackType);
};

}  // namespace game
