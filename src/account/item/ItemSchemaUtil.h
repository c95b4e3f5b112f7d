#pragma once

#include <optional>

#include "data/ItemRecords.h"
#include "data/RewardRecords.h"

namespace game {

class DistributedTables;
class MersenneTwister;
struct EquipmentParam;
struct ItemMixRarityData;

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

    bool HasHeroBonus() const { return categoryType == ItemBuffOpCategoryType::HeroBonus; }
    bool HasReqHeroRaceType(int32_t raceType) const { return reqHeroRaceTypes.empty() || reqHeroRaceTypes.Contains(raceType); }
    /// The number that stands for this option in the item; -1 and false when there is none.
    bool TryGetMatchedOpVal(const ItemSchema& item, int32_t& opVal) const;
};

/// The options that a new item can have. Of each inner list it gets one.
struct ItemOptionPreview {
    using Options = List<ItemBuffOpResultData>;
    Options mainBuffOps = Empty;  // certain
    List<Options> subBuffOpsList = Empty, heroBonusBuffOpsList = Empty;
    Options awkBuffOps = Empty, elStoneBuffOps = Empty;
};

/// Why items can't be mixed.
enum class CanMixItemResultType : int32_t { OK, Err, IncorrectMaterialNum, NotSameKindMaterials, IncorrecMaterialLevel };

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
    static float GetItemPotentialAvgRate(const ItemSchema& item) { return GetItemPotentialAvgRate(item.ops); }
    static int32_t CalcRuneSkillLevel(int32_t rarity, float potenRate);
    static int32_t CalcTalismanSkillLevel(int32_t rarity, float potenRate);

    // ---- rolls. Servers roll the same from the same generator: every number is taken, in this order ----
    /// Null for what is no equipment or has no data. `tables` even out luck; without them each roll stands alone.
    static Ptr<ItemSchema> CreateDefaultEquipment(const EquipmentParam& param, MersenneTwister& random,
                                                  DistributedTables* tables = nullptr);
    /// Adds the options to which the item is entitled by now. False for an unknown type.
    static bool ExpandAllOps(MersenneTwister& random, int32_t potentialTableType, int32_t itemType, int32_t itemRarity,
                             int32_t itemHeroBonusType, List<int32_t>& ops);

    /// Those who suit the tag.
    static List<int32_t> FilterHeroesWithMatchingTag(const List<int32_t>& sourceHeroTypes, int32_t matchingTag);
    /// For whom such a thing can do more than for others; each once.
    static List<int32_t> FindBonusHeroes(int32_t itemType);
    /// Which of its bonuses works for the hero; 0: none.
    static int32_t FindHeroBonusFor(int32_t itemType, int32_t race);

    // ---- options as they work ----
    /// In the item's order, then those of awakening, locked ones too. Null for an unknown type.
    /// `sortedSetRarities`: of the pieces of its set, from the highest on, the item among them; empty: it alone.
    static List<ItemBuffOpResultData> BuildBuffOps(const ItemSchema& schema, const List<int32_t>& sortedSetRarities = Empty);
    static List<ItemBuffOpResultData> BuildAwkBuffOps(int32_t itemType);
    static List<ItemBuffOpResultData> BuildSetBuffOps(int32_t itemType, int32_t rarity, int32_t setBonusType);
    /// Before it is made: amounts are still -1. None for an unknown type.
    static std::optional<ItemOptionPreview> BuildCraftBuffOps(int32_t itemType, int32_t maxNumOps, int32_t heroBonusType,
                                                              int32_t maxHeroBonusNumOps);
    /// At its lowest rarity, every option with the same roll.
    static std::optional<ItemOptionPreview> BuildCollectionBuffOps(int32_t itemType, int32_t maxNumOps, int32_t heroBonusType,
                                                                   int32_t maxHeroBonusNumOps, int32_t level, int32_t opSeed);
    /// The level from which the option works; -1 when it is none of the item's.
    static int32_t GetBuffOpUnlockLevel(const ItemBuffOpResultData& buffOpResultData, int32_t itemType, int32_t itemRarity);
    static int32_t GetBuffOpUnlockAwkLevel(const ItemBuffOpResultData& buffOpResultData, int32_t itemType);
    static bool IsUnlockedBuffOp(const ItemBuffOpResultData& buffOpResultData, int32_t itemType, int32_t itemRarity, int32_t itemLevel,
                                 int32_t itemAwkLevel);
    /// As if the hero wore the item at that place.
    static List<int32_t> GetSortedSetRaritiesForCompare(const ActorSchema& actorSchema, const ItemSchema& itemSchema, int32_t presetIdx,
                                                        int32_t targetSlot);

    // ---- what may be done with items. Screens ask before they offer it, servers before they do it ----
    static bool CanEquip(const ItemSchema& schema, const ActorSchema& actor);
    /// Leaves only where the items are worn in that preset, as if it were the default one.
    static void ConvertItemPresetsToDefault(const List<Ptr<ItemSchema>>& items, int32_t presetIdx);

    /// A special change is of one chosen option, and of that group alone once one was kept.
    static bool CanChangeItemOpSpecial(const ItemSchema& item, int32_t changeIdx);
    static bool CanChangeItemOpNormal(const ItemSchema& item, int32_t changeIdx);
    /// Templates that the option at `targetIdx` may turn into, its own among them. Empty when there is no other.
    static List<int32_t> GetOpChangeCandidateIdxs(int32_t itemType, int32_t heroBonus, const List<int32_t>& ops, int32_t targetIdx);
    /// The options after one change.
    static List<int32_t> ChangeOps(MersenneTwister& random, int32_t itemType, int32_t itemRarity, int32_t heroBonus,
                                   const List<int32_t>& ops, int32_t targetIdx);

    static bool CanAwakening(int32_t itemType, int32_t awkLevel);
    static bool CanEnchantItemPotential(const ItemSchema& item, int32_t targetIdx);
    /// The option afterwards: the same one after a failure, -1 when the rules have nothing for it.
    static int32_t EnchantItemPotential(int32_t itemType, const List<int32_t>& ops, const List<int32_t>& matOps, int32_t targetIdx,
                                        MersenneTwister& random);

    static CanMixItemResultType CanMixItem(const List<Ptr<ItemSchema>>& materials);
    static Ptr<ItemSchema> MixItems(const ItemMixRarityData& mixRarityData, const List<int32_t>& matLevels, MersenneTwister& random);

    /// Items that are not there yet follow.
    static List<Ptr<ItemSchema>> MergeItemSchemas(const List<Ptr<ItemSchema>>& sources, const List<Ptr<ItemSchema>>& itemSchemas);

    // A skill option: the hero's race, the skill, and the levels that it adds.
    static constexpr int32_t MakeItemSkillOpVal(int32_t raceType, int32_t skillId, int32_t level) {
        return int32_t(uint32_t(raceType) << 16 | (uint32_t(skillId) & 0xFF) << 8 | (uint32_t(level) & 0xFF));
    }
    static constexpr int32_t GetItemSkillOpRaceType(int32_t opVal) { return int32_t(uint32_t(opVal) >> 16); }
    static constexpr int32_t GetItemSkillOpId(int32_t opVal) { return opVal >> 8 & 0xFF; }
    static constexpr int32_t GetItemSkillOpLevel(int32_t opVal) { return opVal & 0xFF; }
};

}  // namespace game
