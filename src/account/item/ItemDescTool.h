/*
 * Offers the words, colours and sprite names for items as static functions that keep no object, so
 * callers pass in numbers and options and get finished strings back. Names come in a short form by
 * type alone and a full form that takes set, grade, level and rarity too. Values that are out of
 * range mostly come back as an empty string or a plain fallback and not as an error.
 */
#pragma once

#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Math.h"

namespace game {

// The fixed underlying type lets this header pass the enum by value without its full definition.
// ItemBuffOpResultData is only declared, so code that fills or walks an Options list must include
// the header that defines it.
enum class ItemBuffOpCategoryType : int32_t;
struct ItemBuffOpResultData;

/// The words about items, and the pictures of what they are.
struct ItemDescTool {
    using Options = List<ItemBuffOpResultData>;

    // ---- names ----
    static String GetItemName(int32_t itemType);  // kept, since lists ask for it again and again
    // Builds the name afresh on each call and leaves the kept names alone; GetItemName is the one
    // for lists.
    static String BuildItemName(int32_t itemType);
    struct NameParts {
        // These defaults can't serve a default argument inside the same enclosing class, as they
        // aren't complete until its closing brace. That is why GetItemName spells out all four
        // values; a new flag has to be added there too.
        bool prefix = true, level = true, suffix = true, color = true;
    };
    /// In full: "[RRGGBB]Gilded Coat +7 [Harbour set][-]". Empty for a type that the data don't know.
    static String GetItemName(int32_t itemType, int32_t setType, int32_t grade, int32_t level, int32_t rarity,
                              const Options* options = nullptr, NameParts parts = {true, true, true, true});
    static String BuildItemNamePrefix(int32_t rarity);
    static String BuildItemNameSuffix(int32_t itemType, int32_t setType, const Options* options);
    static String BuildItemRarityName(int32_t rarity);
    static String BuildItemGradeName(int32_t grade);
    static String BuildItemShapeName(int32_t shapeType);
    static String BuildItemSetName(int32_t setType);
    static String BuildHeroBonusName(int32_t heroBonusType);
    static String BuildActorBonusName(const Options& options);
    static String BuildActorBonusName(const List<int32_t>& raceTypes);
    static String BuildEquipSlotName(int32_t slotType);
    /// Several kinds in few words: all clothes together are one.
    static String BuildItemKindTypeName(const List<int32_t>& kindTypes);
    // The same as a list with this one kind in it.
    static String BuildItemKindTypeName(int32_t kindType);
    static String GetRuneCategoryName(int32_t itemType);

    static String BuildItemDesc(int32_t itemType);
    static List<int32_t> GetHeroesFedBy(int32_t itemType);  // who gains by eating it

    // ---- options ----
    static String BuildBuffOpCategoryName(ItemBuffOpCategoryType category, const List<int32_t>& reqHeroRaceTypes);
    static String BuildItemBuffOpAmount(int32_t abilityType, float amount);
    // `amount` is written as it comes, so a share has to be given in per cent and not as a
    // fraction.
    static String BuildItemBuffOpAmount(float amount, bool isNonPercent, bool isNeedToShowDecimalPoint);
    static String BuildItemBuffOpPotentialRate(float rate);
    static String BuildItemBuffOpPotentialRankName(int32_t rank);

    // ---- colours; text colours as "RRGGBB" ----
    static String GetGradeColorForText(int32_t grade);
    static String GetRarityColorForText(int32_t rarity);
    static Color GetRarityColorForSprite(int32_t rarity);

    // ---- sprites ----
    static String BuildItemGradeIcon(int32_t grade);
    static String GetRarityFrameSpriteName(int32_t rarity);
    // Equipment backgrounds use the rarity frames, so a change to those changes both.
    static String GetEquipBgSpriteName(int32_t rarity) { return GetRarityFrameSpriteName(rarity); }
    static String GetGotchaRarityBgSpriteName(int32_t rarity);
    static String GetRarityIconSpriteName(std::string_view atlasName, int32_t rarity);
    static String GetSetRarityIconSpriteName(int32_t rarity);
    static String GetPotentialGradeSpriteName(int32_t rank);
    static String GetItemSetNumSprite(int32_t setCount, bool disable);
    static String GetItemBuffOpReqAwkLevelSprite(int32_t reqAwkLevel, bool isUnlocked);
    static String GetEquipSlotIconSpriteName(int32_t slotType);
    static String GetGameResourceIconSprite(int32_t resourceType);
};

}  // namespace game
