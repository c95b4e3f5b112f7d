#pragma once

#include "data/RewardRecords.h"

namespace game {

class MersenneTwister;
struct ChessActorSchema;

/// How a new piece of equipment is to be.
struct EquipmentParam {
    int32_t itemType = 0;
    int32_t grade = 1, rarity = 1, level = 0, awkLevel = 0;
    const Tuple2* heroNums = nullptr;  // how many heroes it is matched to
    int32_t fixedHeroBonusType = 0;    // 0: drawn
    const List<int32_t>* fixedHeroes = nullptr;
    int32_t potentialTableType = 0;
    bool distribute = false;  // evens out luck, in tables kept under `processId`
    String processId = {};
};

/// Rewards that other features draw: equipment with its options, gachas, chess tickets. Each of them is drawn the same by servers and
/// clients that begin with the same generator. What a feature does not draw yet gives nothing.
class RewardSources {
public:
    virtual ~RewardSources() = default;
    virtual Ptr<ItemSchema> CreateDefaultEquipment(const EquipmentParam&, MersenneTwister&) const { return nullptr; }

    virtual bool HasGotcha(int32_t /*gotchaId*/) const { return false; }
    virtual List<Ptr<RewardGenData>> SelectGotcha(MersenneTwister&, int32_t /*gotchaId*/, const List<int32_t>* /*heroCandidates*/) const {
        return Empty;
    }
    /// All that the gacha can give, at its most.
    virtual List<Ptr<GameResourceData>> GetMaxGotchaResources(int32_t /*gotchaId*/) const { return Empty; }

    virtual bool HasChessTicket(int32_t /*itemType*/) const { return false; }
    /// Draws for these heroes and leaves them as they are afterwards.
    virtual List<Ptr<GameResourceData>> SelectChessTicket(MersenneTwister&, int32_t /*itemType*/, int32_t /*count*/,
                                                          List<Ptr<ChessActorSchema>>& /*actors*/) const {
        return Empty;
    }

    static const RewardSources* current;
};

}  // namespace game
