#pragma once

#include "core/RecordBasics.h"
#include "core/ViewParam.h"

namespace game {

struct GrowthAdvice;

/// Where the forge opens, and for each of its modes on which thing. A mode takes its part when it begins, and writes it again before a
/// way leads elsewhere, so that whoever comes back finds all as it was.
struct ForgeViewParam : ViewParam {
    String startupMode = Empty;           // a mode's name: "Enchant", "RuneCraft"...; empty: "Exclusive"
    int32_t startupTabMenuType = 0;       // a ForgeView::TabMenuType; 0: that of the mode
    String prevContextEquipId = NilId;    // the thing that goes along from one tab to the next
    String strengthenedId = NilId;        // on the anvil until the player went to make something: there it lies when he comes back
    int32_t startupMatType = 0;           // whoever went to get it sees once more where there is some, and how much of it he has now
    Dict<String, String> startupFilters;  // what the player was looking through, by the mode's name
    int32_t startupCraftRaceType = 0;     // for whom the thing was to be made, whose material the player went to look for
    bool hasSeenRecipes = false;          // of what can be made: from one of them the way back leads there

    struct {
        String thingId = NilId;
        int32_t type = 0, count = 0;
    } stones;  // chosen to strengthen that thing; without one: the next that is chosen

    struct {
        String mode = Empty, thingId = NilId, twinId = NilId;
        int32_t trait = -1;
    } refining;  // what was to be done with that thing: the trait, and the piece that goes into it

    struct EnchantContextParam {
        String startupEnchantEquipId = NilId;
    } enchantContextParam;
    struct UpgradeContextParam {
        String startupUpgradeEquipId = NilId;
    } upgradeContextParam;
    struct RuneEnchantContextParam {
        String startupEnchantRuneId = NilId;
    } runeEnchantContextParam;
    struct ElStoneEnchantContextParam {
        String startupEnchantElStoneId = NilId;
    } elStoneEnchantContextParam;
    struct PetEnchantContextParam {
        String startupEnchantPetId = NilId;
    } petEnchantContextParam;
    struct RuneUpgradeContextParam {
        String startupUpgradeRuneId = NilId;
    } runeUpgradeContextParam;
    struct ExclusiveContextParam {
        int32_t startupExclusiveType = -1, startupMaterialType = -1, startupFocusingItemType = -1;
        String startupItemCostId;
    } exclusiveContextParam;
    struct RareContextParam {
        int32_t startupEquipmentType = -1, startupMaterialType = -1, startupFocusingEquipmentType = -1;
        String startupItemCostId;
    } rareContextParam;
    struct DisassembleContextParam {
        String startupMaterialId = Empty;
    } disassembleContextParam;
    struct RuneDisassembleContextParam {
        String startupMaterialId = Empty;
    } runeDisassembleContextParam;
    struct AwakeningContextParam {
        String startupEquipId = NilId;
    } awakeningContextParam;
    struct RuneAwakeningContextParam {
        String startupEquipId = NilId;
    } runeAwakeningContextParam;
    struct OpChangeContextParam {
        String startupOpChangeEquipId = NilId;
    } opChangeContextParam;
    struct PotenEnchantContextParam {
        String startupPotentialEquipId = NilId;
    } potenEnchantContextParam;
    struct RuneOpChangeContextParam {
        String startupOpChangeEquipId = NilId;
    } runeOpChangeContextParam;
    struct RunePotenEnchantContextParam {
        String startupPotentialEquipId = NilId;
    } runePotenEnchantContextParam;
    struct MixContextParam {
        String startupMaterialEquipId = NilId;
    } mixContextParam;
    struct ElStoneMixContextParam {
        String startupMaterialElStoneId = NilId;
    } elStoneMixContextParam;
    struct PetMixContextParam {
        String startupMaterialPetId = NilId;
    } petMixContextParam;
};

struct ForgeViewParamUtil {
    /// The mode in which such a thing is made; empty for what nobody makes.
    static String GetStartupModeFromCraftItem(int32_t itemType);
    /// Null when the advice isn't about the forge.
    static Ptr<ForgeViewParam> ToFollow(const GrowthAdvice& advice);
};

/// Which of the books of things opens.
struct EquipCollectionViewParam : ViewParam {
    enum class MainViewType : int32_t { EquipCollectionView, RuneCollectionView, ElStoneCollectionView, PetCollectionView };
    MainViewType mainViewType = MainViewType::EquipCollectionView;
    String startupMode = Empty;            // a category's key; empty: the first
    int32_t startupItemType = 0;           // chosen when the page opens
    int32_t startupItemHeroBonusType = 0;  // with which it is then looked at
};

}  // namespace game
