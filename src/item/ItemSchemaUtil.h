#pragma once

#include "data/RewardRecords.h"

namespace game {

/// Rules about items that belong to no one of them.
class ItemSchemaUtil {
public:
    /// A new stack. Null for a type that the data don't know; the card of any hero is known without a row.
    static Ptr<ItemSchema> CreateMaterial(int32_t itemType, int32_t itemCount);

    /// Where the item is worn in that preset, an EquipSlotType. Where it isn't, the place in preset 0 may answer.
    static int32_t GetEquippedSlotType(const ItemSchema& item, int32_t presetIdx, bool useDefaultPresetWhenCurPresetIsEmpty);

    // A skill option: the hero's race, the skill, and the levels that it adds.
    static constexpr int32_t MakeItemSkillOpVal(int32_t raceType, int32_t skillId, int32_t level) {
        return int32_t(uint32_t(raceType) << 16 | (uint32_t(skillId) & 0xFF) << 8 | (uint32_t(level) & 0xFF));
    }
    static constexpr int32_t GetItemSkillOpId(int32_t opVal) { return opVal >> 8 & 0xFF; }
    static constexpr int32_t GetItemSkillOpLevel(int32_t opVal) { return opVal & 0xFF; }
};

}  // namespace game
