/*
 * Sorts items, item kinds, equipment slots, rune kinds and presets into families by comparing
 * plain numbers. Most of it is constexpr and needs no loaded data; four ItemTypeUtil functions are
 * only declared here because they look at the registered tables. ItemTypeUtil judges by an item's
 * type number and ItemKindTypeUtil by the kind in its row, and the two can differ for functions of
 * the same name. The ranges and offsets are tied together, so moving a range means changing the
 * conversions that add or subtract its start.
 */
#pragma once

#include "data/ItemRecords.h"

namespace game {

/// A hero keeps one set of equipment for each.
enum class EquipPresetIdx : int32_t { Default, Raid, Pvp, Max };
/// What a saved squad is for.
enum class SquadType : int32_t {
    // Starting at -1 makes Main 0 and GuildWar 12. A new value in the middle would shift the
    // numbers of those after it.
    None = -1,
    Main,
    FlagPvp,
    FlagPvpGrand,
    Explorer,
    Mission,
    WorldBoss,
    Infinity,
    Repeat,
    ManorDefense,
    Tournament,
    SurvivalPvp,
    Awakening,
    GuildWar
};

/// What an item is follows from the range that its type number falls in. Servers and data count on these ranges.
struct ItemTypeUtil {
    // Lies inside the IsActorCard range, so ActorCardTypeToRaceType turns it into 9998 and not
    // into 0.
    static constexpr int32_t ActorCard_Wildcard = 69998;  // stands for a card of any hero

// Defines each test for plain numbers and for ItemType, both ends included. One unsigned
// comparison checks both ends: for 6000 to 6999, type 6500 gives 500 < 1000, while 5999 wraps
// round to 4294967295 and fails.
#define ITEM_RANGE(IsX, first, last)                                                                                \
    static constexpr bool IsX(int32_t itemType) { return uint32_t(itemType) - first < uint32_t(last - first + 1); } \
    static constexpr bool IsX(ItemType itemType) { return IsX(int32_t(itemType)); }

    // Ranges may nest, so several tests can hold at once: 11000 is equipment and an exclusive
    // weapon. IsWeapon ends at 999 and leaves exclusive weapons out, unlike
    // ItemKindTypeUtil::IsWeapon.
    ITEM_RANGE(IsEquipment, 1, 24999)
    ITEM_RANGE(IsWeapon, 10, 999)
    ITEM_RANGE(IsRune, 6000, 6999)
    ITEM_RANGE(IsElStone, 8000, 8999)
    ITEM_RANGE(IsExcWeapon, 11000, 19999)
    ITEM_RANGE(IsTalisman, 21000, 21999)
    ITEM_RANGE(IsPet, 22000, 22999)
    ITEM_RANGE(IsMaterial, 25000, 29999)
    ITEM_RANGE(IsEvolutionMaterial, 25001, 25099)
    ITEM_RANGE(IsAttrMaterial, 25100, 25199)
    ITEM_RANGE(IsAwakenMaterial, 25200, 25299)
    ITEM_RANGE(IsEssenceItem, 27000, 27099)
    ITEM_RANGE(IsCookMaterial, 27100, 27199)
    ITEM_RANGE(IsAlchemyMaterial, 27200, 27299)
    ITEM_RANGE(IsEventGotchaMat, 27300, 27399)
    ITEM_RANGE(IsJumpingEventMaterial, 27400, 27499)
    ITEM_RANGE(IsUpgradeMaterial, 27600, 27699)
    ITEM_RANGE(IsEventShopCost, 27700, 27799)
    ITEM_RANGE(IsMeal, 30000, 39999)
    ITEM_RANGE(IsExpPotion, 50000, 50099)
    ITEM_RANGE(IsEnchantStone, 50100, 50199)
    ITEM_RANGE(IsActorCard, 60000, 69999)
    ITEM_RANGE(IsActorGrowTicket, 70000, 70099)
    ITEM_RANGE(IsChessActorRewardTicket, 80000, 89999)
    ITEM_RANGE(IsGotchaTicket, 100000, 199999)
    ITEM_RANGE(IsEmblem, 200000, 209999)
    ITEM_RANGE(IsEmoticon, 210000, 219999)
#undef ITEM_RANGE

    /// Screens and rules rely on these two never holding, although treasures have a range of their own.
    static constexpr bool IsTreasure(int32_t) { return false; }
    static constexpr bool IsGoldItem(int32_t) { return false; }

    // Equipment is not in the list, nor is a number outside these ranges, such as 40000.
    // IsMaterial covers the narrower material ranges, so they need no mention.
    static constexpr bool IsStackable(int32_t itemType) {
        return IsMaterial(itemType) || IsMeal(itemType) || IsExpPotion(itemType) || IsEnchantStone(itemType) || IsActorCard(itemType) ||
               IsActorGrowTicket(itemType) || IsChessActorRewardTicket(itemType) || IsGotchaTicket(itemType) || IsEmblem(itemType) ||
               IsEmoticon(itemType);
    }
    static constexpr bool IsStackable(ItemType itemType) { return IsStackable(int32_t(itemType)); }
    /// El-stones and pets have no rolled potential.
    static constexpr bool HasFixedPotential(int32_t itemType) { return IsElStone(itemType) || IsPet(itemType); }

    // Race 12 becomes card 60012. The race has to stay within 0 to 9999; 10000 would give 70000,
    // which counts as a grow ticket.
    static constexpr int32_t ToActorCardType(int32_t race) { return race + 60000; }
    // The way back, with 0 for a type that is no card.
    static constexpr int32_t ActorCardTypeToRaceType(int32_t itemType) { return IsActorCard(itemType) ? itemType - 60000 : 0; }
    // Ids from 0 to 99999 stay within the IsGotchaTicket range.
    static constexpr int32_t ToGotchaTicketType(int32_t gotchaId) { return gotchaId + 100000; }
    // Subtracts without a range check, so the result has a meaning only for types that
    // IsGotchaTicket accepts: 500 would give -99500.
    static constexpr int32_t GotchaTicketTypeToGotchaId(int32_t itemType) { return itemType - 100000; }
    /// 0 for the rarities that have no exclusive weapons.
    static constexpr int32_t ToExcWeaponType(int32_t race, ItemRarityType rarity) {
        // Each of the three rarities has its own block of numbers: race 25 at R6 gives 12025.
        return rarity == ItemRarityType::R4   ? 11000 + race
               : rarity == ItemRarityType::R6 ? 12000 + race
               : rarity == ItemRarityType::R8 ? 13000 + race
                                              : 0;
    }

    // These ask the registered data; false or 0 for what they don't know.
    static bool IsCollectable(int32_t itemType);
    static bool IsSetItem(int32_t itemType);
    static bool IsHeroBonusItem(int32_t itemType);
    static int32_t ExcWeaponTypeToRaceType(int32_t itemType);
};

// Works on the kind from an item's row, which tells apart what the type number may not, such as
// body, head and sub armor.
struct ItemKindTypeUtil {
    using Kind = ItemKindType;
    // Includes exclusive weapons, so they land in the same rarity table as normal ones.
    static constexpr bool IsWeapon(Kind kind) { return IsNormalWeapon(kind) || IsExcWeapon(kind); }
    static constexpr bool IsNormalWeapon(Kind kind) { return kind == Kind::NormalWeapon; }
    static constexpr bool IsExcWeapon(Kind kind) { return kind == Kind::ExcWeapon; }
    static constexpr bool IsArmor(Kind kind) { return kind == Kind::BodyArmor || kind == Kind::HeadArmor || kind == Kind::SubArmor; }
    static constexpr bool IsAccessory(Kind kind) { return kind == Kind::Accessory; }
    static constexpr bool IsTalisman(Kind kind) { return kind == Kind::Talisman; }
    // Can hold, although ItemTypeUtil::IsTreasure never does.
    static constexpr bool IsTreasure(Kind kind) { return kind == Kind::Treasure; }
    static constexpr bool IsPet(Kind kind) { return kind == Kind::Pet; }
    static constexpr bool IsRune(Kind kind) { return kind == Kind::RuneMain || kind == Kind::RuneSub; }
    static constexpr bool IsElStone(Kind kind) { return kind == Kind::ElStoneMain || kind == Kind::ElStoneSub; }
    // Relies on the order of ItemKindType: the enchant stone kinds must stay together between
    // these two.
    static constexpr bool IsEnchantStone(Kind kind) { return kind >= Kind::EnchantStoneWeapon && kind <= Kind::EnchantStoneRune; }
};

// The range tests and the slot lists state the same slots twice, so a new slot has to go into
// both.
struct EquipSlotTypeUtil {
    static constexpr bool IsEquipSlot(int32_t slotType) { return slotType >= 10 && slotType <= 17; }
    static constexpr bool IsRuneSlot(int32_t slotType) { return slotType >= 31 && slotType <= 34; }
    static constexpr bool IsElStoneSlot(int32_t slotType) { return slotType >= 40 && slotType <= 47; }
    static constexpr bool IsPetSlot(int32_t slotType) { return slotType == 51; }
    // In the order in which screens show them.
    static List<int32_t> GetEquipSlots() { return {10, 16, 12, 11, 13, 14, 15, 17}; }
    static List<int32_t> GetRuneSlots() { return {31, 32, 33, 34}; }
    static List<int32_t> GetElStoneSlots() { return {40, 41, 42, 43, 44, 45, 46, 47}; }
    static List<int32_t> GetPetSlots() { return {51}; }
};

/// The four families of devil runes.
struct RuneTypeUtil {
    // Whole-number division drops the last two digits: 1234 / 100 is 12, an eagle rune and not a
    // mermaid one.
    static constexpr bool IsMermaidRune(int32_t runeKindType) { return runeKindType / 100 == 11; }
    static constexpr bool IsEagleRune(int32_t runeKindType) { return runeKindType / 100 == 12; }
    static constexpr bool IsRockRune(int32_t runeKindType) { return runeKindType / 100 == 13; }
    static constexpr bool IsTigerRune(int32_t runeKindType) { return runeKindType / 100 == 14; }
    // Spans exactly the four families above, so a fifth one would need a wider range here.
    static constexpr bool IsDevilRune(int32_t runeKindType) { return runeKindType >= 1100 && runeKindType <= 1499; }
};

struct EquipPresetIdxUtil {
    // Max stands last and is no preset itself, so its value is the number of presets: 3.
    static constexpr int32_t GetPrefixCount() { return int32_t(EquipPresetIdx::Max); }
    // Accepts 0 to 2; negative numbers and Max are refused.
    static constexpr bool IsCorrectEquipPresetIdx(int32_t presetIdx) { return presetIdx >= 0 && presetIdx < GetPrefixCount(); }
    /// Squads that meet other players wear the Pvp set, all others the default one.
    static constexpr EquipPresetIdx GetEquipPresetIdxBySquadType(SquadType type) {
        // Raid is not returned for any squad. A new squad type gets the default set unless it is
        // added to this list.
        return type == SquadType::FlagPvp || type == SquadType::FlagPvpGrand || type == SquadType::Tournament ||
                       type == SquadType::SurvivalPvp || type == SquadType::GuildWar
                   ? EquipPresetIdx::Pvp
                   : EquipPresetIdx::Default;
    }
};

}  // namespace game
