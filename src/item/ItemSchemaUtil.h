#pragma once

#include "data/ItemRecords.h"
#include "data/RewardRecords.h"

namespace game {

class DistributedTables;
class MersenneTwister;
struct EquipmentParam;

/// Which list of templates an option comes from.
enum class ItemBuffOpCategoryType : int32_t { Default, HeroBonus, SetBonus, ExclusiveBonus, AwkBonus, ElStoneBonus };

/// An item's option as it works: what it raises, by how much, and for whom.
struct ItemBuffOpResultData {
    const ItemBuffOpData* orgOp = nullptr;
    int32_t abilityType = -1;
    float amount = 0;
    ItemBuffOpCategoryType categoryType = ItemBuffOpCategoryType::Default;
    List<int32_t> reqHeroRaceTypes = Empty;  // empty: every hero
    int32_t setBuffRarity = 0;

    bool HasReqHeroRaceType(int32_t raceType) const { return reqHeroRaceTypes.empty() || reqHeroRaceTypes.Contains(raceType); }
};

/// Rules about items that belong to no one of them.
class ItemSchemaUtil {
public:
    /// A new stack. Null for a type that the data don't know; the card of any hero is known without a row.
    static Ptr<ItemSchema> CreateMaterial(int32_t itemType, int32_t itemCount);

    /// Where the item is worn in that preset, an EquipSlotType. Where it isn't, the place in preset 0 may answer.
    static int32_t GetEquippedSlotType(const ItemSchema& item, int32_t presetIdx, bool useDefaultPresetWhenCurPresetIsEmpty);

    // ---- an option in one number: category, place in the category's list, and the roll that makes it strong or weak ----
    static constexpr int32_t MakeOpVal(int32_t cat, int32_t idx, int32_t seed) {
        return int32_t(uint32_t(cat) << 24 | (uint32_t(idx) & 0xFF) << 16 | (uint32_t(seed) & 0xFFFF));
    }
    static constexpr int32_t MakeOpVal(ItemBuffOpCategoryType cat, int32_t idx, int32_t seed) { return MakeOpVal(int32_t(cat), idx, seed); }
    static constexpr int32_t GetItemOpCat(int32_t opVal) { return int32_t(uint32_t(opVal) >> 24); }
    static constexpr int32_t GetItemOpIdx(int32_t opVal) { return opVal >> 16 & 0xFF; }
    static constexpr int32_t GetItemOpSeed(int32_t opVal) { return opVal & 0xFFFF; }
    static constexpr int32_t SetItemOpSeed(int32_t opVal, int32_t seed) {
        return int32_t((uint32_t(opVal) & 0xFFFF0000u) | (uint32_t(seed) & 0xFFFF));
    }
    /// From thousandths. There and back loses one at the top: 1000 reads back as 999.
    static constexpr int32_t MakeItemOpSeeds(int32_t rank) { return int32_t(int64_t(rank) * 65535 / 1000 & 0xFFFF); }
    static constexpr float ConvertSeedToRate(int32_t seed) { return float(seed & 0xFFFF) / 65536.0f; }

    /// Null for categories and bonuses without a list.
    static const List<Ptr<ItemBuffOpData>>* GetItemOpDatas(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opCat);
    static int32_t GetItemOpGroupId(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opCat, int32_t opIdx);
    static bool IsSameGroupBuffOp(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opA, int32_t opB);

    /// "50.0" for a half.
    static String BuildItemBuffOpPotentialStr(float rate);
    /// In thousandths, as that text says.
    static int32_t GetItemPotentialValue(float rate);
    static float GetItemPotentialAvgRate(const List<int32_t>& ops);
    static int32_t CalcRuneSkillLevel(int32_t rarity, float potenRate);
    static int32_t CalcTalismanSkillLevel(int32_t rarity, float potenRate);

    // ---- rolls. Servers roll the same from the same generator: every number is taken, in this order ----
    /// Null for what is no equipment or has no data. `tables` even out luck; without them each roll stands alone.
    static Ptr<ItemSchema> CreateDefaultEquipment(const EquipmentParam& param, MersenneTwister& random,
                                                  DistributedTables* tables = nullptr);
    /// Adds the options to which the item is entitled by now. False for an unknown type.
    static bool ExpandAllOps(MersenneTwister& random, int32_t potentialTableType, int32_t itemType, int32_t itemRarity,
                             int32_t itemHeroBonusType, List<int32_t>& ops);

    // A skill option: the hero's race, the skill, and the levels that it adds.
    static constexpr int32_t MakeItemSkillOpVal(int32_t raceType, int32_t skillId, int32_t level) {
        return int32_t(uint32_t(raceType) << 16 | (uint32_t(skillId) & 0xFF) << 8 | (uint32_t(level) & 0xFF));
    }
    static constexpr int32_t GetItemSkillOpId(int32_t opVal) { return opVal >> 8 & 0xFF; }
    static constexpr int32_t GetItemSkillOpLevel(int32_t opVal) { return opVal & 0xFF; }
};

}  // namespace game
