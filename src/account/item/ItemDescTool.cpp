/*
 * Turns item numbers and item properties into localized words, text colours and sprite names. The
 * short GetItemName keeps finished names in a table that its callers share and that is emptied
 * when the language, the texts or the balance data change; the full GetItemName puts prefix,
 * level, suffix and colour tags round that short name. BuildItemDesc chooses a description by the
 * sort of item and hands hero cards, meals and festival slips to the helpers at the top. Those
 * helpers look at the player's team if there is one, so the same card or meal can read differently
 * as the team grows.
 */
#include "account/item/ItemDescTool.h"

#include <algorithm>

#include "account/economy/GotchaDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/AbilityUtility.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/ItemUses.h"
#include "account/team/Session.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/tables/ColorTable.h"
#include "text/TimeFormatter.h"
#include "text/Words.h"

namespace game {
namespace {

/// The festival draw that takes these slips.
const GotchaData* FindEventGotcha(int32_t itemType) {
    // The data are fetched only for a type that passes the test. Null therefore has three causes:
    // the type is no festival slip, the gotcha data aren't there, or no draw takes this slip.
    const GotchaBalanceData* data = ItemTypeUtil::IsEventGotchaMat(itemType) ? BalanceManager::GetGotchaBalanceData() : nullptr;
    return data ? data->FindEventGotchaByCostItemType(itemType) : nullptr;
}

/// Festivals come again each year: slips and money that are left over are good once more.
String WhenItIsGood(int64_t start, int64_t end) {
    // Only the start is held against the clock, and a start equal to now counts as begun. The end
    // is merely shown, as the day that LastDay makes of it.
    const String lastDay = TimeFormatter::GetDateString(TimeFormatter::LastDay(end));
    if (start <= Now()) return Localizer::LTFormat("ui.item.slipnow", lastDay);
    return Localizer::LTFormat("ui.item.sliplater", TimeFormatter::GetDateString(start), lastDay);
}

// The text under `key` has a gap for the hero's name, which is found by turning the card type back
// into the hero's race type.
String CardName(const char* key, int32_t itemType) {
    return Localizer::LTFormat(key, ActorDescTool::GetActorName(ItemTypeUtil::ActorCardTypeToRaceType(itemType)));
}

// Chooses the text by what the cards can still do for this player's hero. A wildcard has no single
// hero, and without a session or a team there is nothing to ask, so those cases get the usual text
// before Team() is touched.
const char* CardDescKey(int32_t itemType) {
    constexpr const char* usual = "ItemActorCardDesc";
    if (itemType == ItemTypeUtil::ActorCard_Wildcard || !Session::HasInstance() || !Session::Instance().TeamPtr()) return usual;
    switch (UseOfCards(itemType, Team())) {
        case CardUse::HeroIsMissing:
            return "ui.card.notyet";
        case CardUse::RefiningAfterNextStar:
            return "ui.card.waits";
        case CardUse::NothingUntilNextStar:
            return "ui.card.nextstar";
        case CardUse::SkillsAndAwakening:
            return "ui.card.skillsandawakening";
        case CardUse::SkillsAlone:
            return "ui.card.full";
        case CardUse::AwakeningAlone:
            return "ui.card.toawaken";
        case CardUse::None:
            return "ui.card.done";
        // Plain refining is the ordinary case and shares the usual text below. With no default
        // here, a CardUse value that isn't listed ends there as well.
        case CardUse::Refining:
            break;
    }
    return usual;
}

// Format is given the enum and not the bare number, so the end of the key is whatever Format
// writes for that enum value.
String KindName(int32_t kindType) { return Localizer::LT(Format("ItemKindType_{0}", ItemKindType(kindType))); }

/// What this hero gains by eating it; null: he doesn't.
const ConsumableFoodData* GainOf(const ActorFoodData& hero, int32_t itemType) {
    // A cost may have no item at all, so that is tested before its type is read.
    const auto isOfIt = [itemType](const auto& cost) { return cost->item && cost->item->type == itemType; };
    // The first meal in data order that has this item among its costs wins. The pointer returned
    // is still owned by the hero's record, so it must not outlive the balance data.
    for (const auto& meal : hero.consumableFoodDatas)
        if (std::ranges::any_of(meal->costs, isOfIt)) return meal.get();
    return nullptr;
}

/// The company's own hero has got out of such meals all that there is.
bool HasEatenEnough(const ActorFoodData& hero, const ConsumableFoodData& meal) {
    // A meal without an ability range, or with one that ends below 1, raises nothing that could
    // ever be full. It counts as not finished, and so does every meal while no team is loaded.
    if (!meal.incAbilityRange || meal.incAbilityRange->y < 1 || !Session::HasInstance() || !Session::Instance().TeamPtr()) return false;
    // A hero that the player doesn't own, or one that has gained nothing of this ability yet, has
    // no record here and so counts as still hungry for it.
    const Ptr<ActorSchema> own = Team().FindOwnActorByRaceType(hero.race);
    const Ptr<FoodAbilitySchema> gained = own ? own->FindFoodAbil(meal.abilityType) : nullptr;
    return gained && gained->amount >= hero.GetMaxAbilAmount(meal.abilityType);
}

/// Who gains by a meal, and what: null when it isn't the same for all of them.
struct FedBy {
    List<String> names = Empty, done = Empty;  // both empty: nobody ever does, it is only good company
    const ConsumableFoodData* gain = nullptr;
    bool isDigestive = false;  // for whoever is full
};
FedBy HeroesFedBy(int32_t itemType) {
    // Returned as it is when the food data are missing; MealDesc then falls back to the general
    // words for meals.
    FedBy fed;
    const FoodBalanceData* food = BalanceManager::GetFoodBalanceData();
    if (!food) return fed;
    for (const auto& hero : food->actorFoodDatas) {
        const ConsumableFoodData* meal = GainOf(*hero, itemType);
        if (!meal) continue;
        // A satiety range that starts below zero marks a meal that makes room instead of filling.
        // This is noted before the test for full heroes, so it is known even if all of them end up
        // in `done`.
        fed.isDigestive = meal->incSatietyRange && meal->incSatietyRange->x < 0;
        if (HasEatenEnough(*hero, *meal)) {
            // Full heroes are only named. They take no part in the comparison of gains below, so
            // they can't spoil a gain that the others share.
            fed.done.push_back(ActorDescTool::GetActorName(hero->race));
            continue;
        }
        // Reads both ranges without a test. The caller's condition makes sure of them first:
        // `fed.gain` is only ever set to a meal with a range, and `meal` is tested just before the
        // call.
        const auto isLike = [meal](const ConsumableFoodData& other) {
            return other.abilityType == meal->abilityType && other.incAbilityRange->x == meal->incAbilityRange->x &&
                   other.incAbilityRange->y == meal->incAbilityRange->y;
        };
        // The first hungry hero sets the gain and each later one can only cancel it. With gains of
        // 1-3, 1-3 and 2-4 the third clears it, and it stays null because `names` is no longer
        // empty. That is also why the name is added after this step and not before.
        if (fed.names.empty()) fed.gain = meal->incAbilityRange ? meal : nullptr;
        else if (!fed.gain || !meal->incAbilityRange || !isLike(*fed.gain)) fed.gain = nullptr;
        fed.names.push_back(ActorDescTool::GetActorName(hero->race));
    }
    return fed;
}
String MealDesc(int32_t itemType) {
    // Up to four heroes are named one by one; a fifth switches to the text that speaks of all.
    constexpr size_t MostNamed = 4;
    const FedBy fed = HeroesFedBy(itemType);
    // Tested first, so a digestive meal gets its own words whether or not any hero is still able
    // to gain.
    if (fed.isDigestive) return Localizer::LT("ui.meal.digestive");
    // Nobody is left who gains. Either some heroes are full and get named as such, or the item
    // feeds no one and the general words for meals have to do.
    if (fed.names.empty())
        return fed.done.empty() ? Localizer::LT("ItemKindDesc_Meal") : Localizer::LTFormat("ui.meal.done", Joined(fed.done, ", "));
    if (fed.names.size() > MostNamed) return Localizer::LT("ui.meal.forall");
    const String names = Joined(fed.names, ", ");
    // The heroes gain different things, or nothing that has a range, so the text names them
    // without an amount. Past this line `gain` has a range, which the next call reads.
    if (!fed.gain) return Localizer::LTFormat("ui.meal.for", names);
    return Localizer::LTFormat("ui.meal.gives", names, SkillDescTool::BuildAbilityName(ActorAbilityType(fed.gain->abilityType)),
                               fed.gain->incAbilityRange->x, fed.gain->incAbilityRange->y);
}

/// "Frame_Icon_Equip_T3"; empty for what is no rarity.
String OfRarity(const char* prefix, int32_t rarity) {
    // Outside 1 to 8 the result is empty and not a prefix with a number that belongs to no rarity.
    return rarity >= 1 && rarity <= 8 ? Format("{0}{1}", prefix, rarity) : String(Empty);
}

/// Colours of a scale lie next to each other; 0 counts as 1. False: beyond the scale.
bool ColorOf(ColorType first, int32_t count, int32_t value, ColorType& color) {
    // On false `color` is left untouched, so callers must look at the result before they use it.
    if (value < 0 || value > count) return false;
    // Relies on the enum keeping the colours of one scale in unbroken order. With a count of 6,
    // values 0 and 1 both give `first`, 6 gives `first` + 5, and 7 has already been turned away.
    color = ColorType(int32_t(first) + std::max(value, 1) - 1);
    return true;
}
// A value beyond the scale gives "000000", so the text still gets a well-formed colour tag.
String TextColorOf(ColorType first, int32_t count, int32_t value) {
    ColorType color{};
    return ColorOf(first, count, value, color) ? ColorTable::GetColorHexRGB(color) : String("000000");
}

}  // namespace

// Answers from the table if it can and otherwise builds the name once. Fallback names are kept
// too: a type without a text stays under its raw key until one of the three stamps changes.
String ItemDescTool::GetItemName(int32_t itemType) {
    struct Names {
        SystemLanguageId language{};
        uint32_t texts = 0, data = 0;
        Dict<int32_t, String> byType;
    };
    static Names names;
    // Carries an empty `byType`, so assigning it to `names` both takes over the new stamps and
    // throws away every old name. Names from two languages can't mix that way.
    const Names now{Localizer::CurLanguage(), Localizer::Version(), BalanceManager::Generation(), {}};
    if (now.language != names.language || now.texts != names.texts || now.data != names.data) names = now;
    if (const String* known = names.byType.Find(itemType)) return *known;
    const String name = BuildItemName(itemType);
    names.byType.Add(itemType, name);
    return name;
}

// Tries in turn the hero card pattern, the item's own text, the title of the festival draw that
// takes it, and last the bare key, such as "ItemName_123" for type 123.
String ItemDescTool::BuildItemName(int32_t itemType) {
    const String own = Format("ItemName_{0}", itemType);
    // Comes before the item's own text, so a hero's card always takes its name from the hero. The
    // wildcard is left out because no hero's name would fit, and goes on to the texts below.
    if (ItemTypeUtil::IsActorCard(itemType) && itemType != ItemTypeUtil::ActorCard_Wildcard) return CardName("ItemActorCardName", itemType);
    if (Localizer::Contains(own)) return Localizer::LT(own);
    const GotchaData* gotcha = FindEventGotcha(itemType);
    return gotcha ? Localizer::LT(gotcha->eventTitle, false) : own;
}

// Each flag in `parts` can only take something away; the item must still qualify for that part.
// Colour and prefix are for equipment alone, while the level may follow the name of any item.
String ItemDescTool::GetItemName(int32_t itemType, int32_t setType, int32_t grade, int32_t level, int32_t rarity, const Options* options,
                                 NameParts parts) {
    if (!RowOf::Item(itemType)) return Empty;
    const bool isEquipment = ItemTypeUtil::IsEquipment(itemType), isColored = parts.color && isEquipment;
    std::string name;
    if (isColored) name += "[" + GetGradeColorForText(grade) + "]";
    // Rarity 1 and below is the plain piece and gets no prefix.
    if (parts.prefix && isEquipment && rarity > 1) name += BuildItemNamePrefix(rarity) + " ";
    name += GetItemName(itemType);
    if (parts.level && level > 0) name += Format(" +{0}", level);
    // The suffix is built first and the brackets are added only if it has any words, so no empty
    // pair of brackets is left behind.
    if (const String suffix = parts.suffix ? BuildItemNameSuffix(itemType, setType, options) : String(); !suffix.empty())
        name += " [" + suffix + "]";
    // Hangs on the same flag as the opening tag, so the two always come as a pair.
    if (isColored) name += "[-]";
    return name;
}

String ItemDescTool::BuildItemNamePrefix(int32_t rarity) { return Localizer::LT(Format("ItemNamePrefix_{0}", rarity)); }

String ItemDescTool::BuildItemNameSuffix(int32_t itemType, int32_t setType, const Options* options) {
    const ItemData* item = RowOf::Item(itemType);
    if (!item) return Empty;
    const ItemKindType kind = ItemKindType(item->kindType);
    // A weapon with options is finished here, even if none of them is bound to heroes; the suffix
    // is then empty. Armour and accessories go on to the set name.
    if (options && ItemKindTypeUtil::IsWeapon(kind)) return BuildActorBonusName(*options);
    const bool canBeSet = ItemKindTypeUtil::IsArmor(kind) || ItemKindTypeUtil::IsAccessory(kind);
    return canBeSet && ItemTypeUtil::IsSetItem(itemType) ? BuildItemSetName(setType) : String(Empty);
}

String ItemDescTool::BuildItemRarityName(int32_t rarity) { return Localizer::LT(Format("ItemRarity_{0}", rarity)); }
// An item without a grade reads as the first one: 0 and 1 both use "ItemGrade_1".
String ItemDescTool::BuildItemGradeName(int32_t grade) { return Localizer::LT(Format("ItemGrade_{0}", std::max(grade, 1))); }
String ItemDescTool::BuildItemShapeName(int32_t shape) { return Localizer::LT(Format("ItemShapeName_{0}", ItemShapeType(shape))); }
String ItemDescTool::BuildItemSetName(int32_t setType) { return Localizer::LT(Format("Item_Set_{0}", setType)); }
String ItemDescTool::BuildHeroBonusName(int32_t type) { return Localizer::LT(Format("ItemHeroBonusName_{0}", type)); }

// Only the first hero bonus in the list is named, even if further options carry one.
String ItemDescTool::BuildActorBonusName(const Options& options) {
    for (const ItemBuffOpResultData& option : options)
        if (option.categoryType == ItemBuffOpCategoryType::HeroBonus) return BuildActorBonusName(option.reqHeroRaceTypes);
    return Empty;
}
String ItemDescTool::BuildActorBonusName(const List<int32_t>& raceTypes) {
    List<String> names = Empty;
    for (const int32_t race : raceTypes) names.push_back(ActorDescTool::GetActorName(race));
    return Joined(names, ", ");
}

String ItemDescTool::BuildEquipSlotName(int32_t slotType) {
    switch (EquipSlotType(slotType)) {
        case EquipSlotType::NormalWeapon:
            return Localizer::LT("EquipSlotName_Weapon");
        case EquipSlotType::BodyArmor:
            return Localizer::LT("EquipSlotName_BodyArmor");
        case EquipSlotType::HeadArmor:
            return Localizer::LT("EquipSlotName_HeadArmor");
        case EquipSlotType::SubArmor:
            return Localizer::LT("EquipSlotName_SubArmor");
        case EquipSlotType::Accessory:
            return Localizer::LT("EquipSlotName_Acc");
        case EquipSlotType::Treasure:
            return Localizer::LT("EquipSlotName_Treasure");
        case EquipSlotType::ExcWeapon:
            return Localizer::LT("EquipSlotName_ExcWeapon");
        default:
            return Empty;
    }
}

String ItemDescTool::BuildItemKindTypeName(int32_t kindType) {
    List<int32_t> kinds = Empty;
    kinds.push_back(kindType);
    return BuildItemKindTypeName(kinds);
}
// Sorts the kinds into weapon, armour and accessory and then shortens. Body, head and sub armour
// together become one word, and with a weapon and an accessory as well the whole list becomes
// "ItemKindType_All". Body and head alone are still named singly.
String ItemDescTool::BuildItemKindTypeName(const List<int32_t>& kindTypes) {
    String weapon, accessory;
    List<String> armors = Empty, parts = Empty;
    bool body = false, head = false, sub = false;
    for (const int32_t type : kindTypes) {
        const ItemKindType kind = ItemKindType(type);
        if (ItemKindTypeUtil::IsWeapon(kind)) weapon = KindName(type);
        if (ItemKindTypeUtil::IsArmor(kind)) armors.push_back(KindName(type));
        if (ItemKindTypeUtil::IsAccessory(kind)) accessory = KindName(type);
        body |= kind == ItemKindType::BodyArmor;
        head |= kind == ItemKindType::HeadArmor;
        sub |= kind == ItemKindType::SubArmor;
    }
    // All three pieces are needed. The flags are gathered over the whole list, so neither order
    // nor repeats matter to this test.
    const bool allArmor = body && head && sub;
    if (allArmor && !weapon.empty() && !accessory.empty()) return Localizer::LT("ItemKindType_All");
    if (!weapon.empty()) parts.push_back(weapon);
    if (allArmor) parts.push_back(Localizer::LT("ItemKindType_AllArmor"));
    else parts.insert(parts.end(), armors.begin(), armors.end());
    if (!accessory.empty()) parts.push_back(accessory);
    return Joined(parts, ", ");
}

// Empty for anything but a main or a sub rune. A sub rune's text is found by the number of its
// kind, whereas main runes share one text for each family of kinds.
String ItemDescTool::GetRuneCategoryName(int32_t itemType) {
    const ItemData* item = ItemTypeUtil::IsRune(itemType) ? RowOf::Item(itemType) : nullptr;
    if (!item) return Empty;
    const int32_t kind = item->runeKindType;
    if (item->kindType == int32_t(ItemKindType::RuneSub)) return Localizer::LT(Format("ItemRuneKindType_{0}", kind));
    if (item->kindType != int32_t(ItemKindType::RuneMain)) return Empty;
    const char* family = RuneTypeUtil::IsMermaidRune(kind) ? "Mermaid"
                         : RuneTypeUtil::IsEagleRune(kind) ? "Eagle"
                         : RuneTypeUtil::IsRockRune(kind)  ? "Rock"
                         : RuneTypeUtil::IsTigerRune(kind) ? "Tiger"
                                                           : nullptr;
    // A main rune that is in none of the four families has no name here.
    return family ? Localizer::LT(Format("ItemRuneKindType_{0}", family)) : String(Empty);
}

// Goes by the same two tests as HeroesFedBy, so a hero who is already full is left out here too.
// The races come in the order of the food data, and without those data the list is empty.
List<int32_t> ItemDescTool::GetHeroesFedBy(int32_t itemType) {
    List<int32_t> races = Empty;
    if (const FoodBalanceData* food = BalanceManager::GetFoodBalanceData())
        for (const auto& hero : food->actorFoodDatas)
            if (const ConsumableFoodData* meal = GainOf(*hero, itemType); meal && !HasEatenEnough(*hero, *meal))
                races.push_back(hero->race);
    return races;
}

// The order of the tests decides: an item's own text wins over all that follows, then come slips,
// cards and meals, and the words for the whole kind are the last resort.
String ItemDescTool::BuildItemDesc(int32_t itemType) {
    const String own = Format("ItemDesc_{0}", itemType);
    const ItemData* item = RowOf::Item(itemType);
    if (Localizer::Contains(own)) {
        using enum ItemKindType;
        // `item` may be null here, since a text can exist for a type that has no row. Such a type
        // still gets its text, only without the uses.
        const bool isMaterial = item && (ItemKindType(item->kindType) == RaidMat || ItemKindType(item->kindType) == CraftMat);
        if (isMaterial) return Format("{0} {1}", Localizer::LT(own), ItemUses::Words(itemType));
        // Festival money gets its dates added as long as a shelf that takes it can be found;
        // otherwise the text stands alone.
        const auto* shelf = ItemTypeUtil::IsEventShopCost(itemType) ? ShopSchemaUtil::FindEventShelfFor(itemType) : nullptr;
        return shelf ? Format("{0} {1}", Localizer::LT(own), WhenItIsGood(shelf->startTime, shelf->endTime)) : Localizer::LT(own);
    }
    if (!item) return Empty;
    if (const GotchaData* draw = FindEventGotcha(itemType))
        return Format("{0} {1}", Localizer::LT("ui.item.slip"), WhenItIsGood(draw->startPickableTime, draw->endPickableTime));
    if (ItemTypeUtil::IsActorCard(itemType)) return CardName(CardDescKey(itemType), itemType);
    if (ItemTypeUtil::IsMeal(itemType)) return MealDesc(itemType);
    // For some kinds this text is a pattern with gaps. The last two returns fill them: highest
    // hero grade and awakening level for grow tickets, amount of experience for potions.
    const String ofKind = Localizer::LT(Format("ItemKindDesc_{0}", ItemKindType(item->kindType)));
    if (ItemTypeUtil::IsGotchaTicket(itemType))  // is worth what its draw brings
        return LTOr(Format("GotchaDesc_{0}", GotchaID(ItemTypeUtil::GotchaTicketTypeToGotchaId(itemType))), ofKind);
    if (item->actorGrowTicketData) return Format(ofKind, ActorBalanceData::GetActorMaxGrade(), item->actorGrowTicketData->growAwkLevel);
    return ItemTypeUtil::IsExpPotion(itemType) ? Format(ofKind, item->expAmount) : ofKind;
}

String ItemDescTool::BuildBuffOpCategoryName(ItemBuffOpCategoryType category, const List<int32_t>& reqHeroRaceTypes) {
    switch (category) {
        case ItemBuffOpCategoryType::Default:
            return Localizer::LT("code.itemdesctool.1");
        case ItemBuffOpCategoryType::HeroBonus:
            return Format(Localizer::LT("code.itemdesctool.2"), BuildActorBonusName(reqHeroRaceTypes));
        case ItemBuffOpCategoryType::SetBonus:
            return Localizer::LT("code.itemdesctool.3");
        default:
            return Empty;
    }
}

// Picks unit and decimals by the ability and leaves the writing to the other overload.
String ItemDescTool::BuildItemBuffOpAmount(int32_t abilityType, float amount) {
    // Things don't give what comes after this, but skills do: shares throughout, as their words say.
    if (abilityType > int32_t(ActorAbilityType::DefaultAttackDefRate)) return BuildItemBuffOpAmount(amount, false, true);
    return BuildItemBuffOpAmount(amount, AbilityUtility::IsNonPercentAbility(abilityType),
                                 AbilityUtility::IsNeedToShowDecimalPoint(abilityType));
}
// Adds the percent sign without any scaling of its own, so 12.5 with a decimal point becomes
// "12.5%". Mind that the flag says when the sign is left out.
String ItemDescTool::BuildItemBuffOpAmount(float amount, bool isNonPercent, bool isNeedToShowDecimalPoint) {
    return FormatValue(amount).Text(isNeedToShowDecimalPoint ? "0.0" : "N0") + (isNonPercent ? "" : "%");
}
String ItemDescTool::BuildItemBuffOpPotentialRate(float rate) { return ItemSchemaUtil::BuildItemBuffOpPotentialStr(rate); }
String ItemDescTool::BuildItemBuffOpPotentialRankName(int32_t rank) {
    // The place in this list is the rank, from 0 for D to 5 for SS. The grade icons and the
    // potential icons both depend on that order.
    constexpr const char* names[] = {"D", "C", "B", "A", "S", "SS"};
    return rank >= 0 && rank < int32_t(std::size(names)) ? String(names[rank]) : String(Empty);
}

String ItemDescTool::GetGradeColorForText(int32_t grade) { return TextColorOf(ColorType::ItemGradeText1, 6, grade); }
String ItemDescTool::GetRarityColorForText(int32_t rarity) { return TextColorOf(ColorType::ItemRarityText1, 8, rarity); }
Color ItemDescTool::GetRarityColorForSprite(int32_t rarity) {
    // This scale has four colours where the text colours have eight, so rarities from 5 up get the
    // fixed colour at the end.
    ColorType color{};
    return ColorOf(ColorType::ItemRarityBack1, 4, rarity, color) ? ColorTable::GetColor(color) : Color{0, 0, 0, 1};
}

String ItemDescTool::BuildItemGradeIcon(int32_t grade) {
    // Grades start at 1 and ranks at 0. Grade 1 gives D and grade 6 gives SS, which grade 7
    // shares. Grade 0 becomes rank -1, has no letter, and falls back to D on the next line.
    const String letter = BuildItemBuffOpPotentialRankName(grade == 7 ? 5 : grade - 1);
    return "Frame_Icon_Equip_Grade_" + (letter.empty() ? String("D") : letter);
}
// Only 0 is mended, to 1. Any other number goes into the name as it is.
String ItemDescTool::GetRarityFrameSpriteName(int32_t rarity) { return Format("Frame_EquipGradeBg_{0}", rarity == 0 ? 1 : rarity); }
String ItemDescTool::GetGotchaRarityBgSpriteName(int32_t rarity) { return Format("Main_Gotcha_Card_{0}", rarity == 0 ? 1 : rarity); }
String ItemDescTool::GetRarityIconSpriteName(std::string_view atlasName, int32_t rarity) {
    // The atlas decides which set of pictures is meant; the search for "Gotcha" minds upper and
    // lower case.
    return OfRarity(atlasName.find("Gotcha") != atlasName.npos ? "Main_Gotcha_T" : "Frame_Icon_Equip_T", rarity);
}
String ItemDescTool::GetSetRarityIconSpriteName(int32_t rarity) { return OfRarity("Frame_SetEquip_T", rarity); }
String ItemDescTool::GetPotentialGradeSpriteName(int32_t rank) {
    const String letter = BuildItemBuffOpPotentialRankName(rank);
    // Without a letter the name stays empty, so no prefix is handed out that ends in nothing.
    return letter.empty() ? letter : String("Frame_Icon_Potential_" + letter);
}
String ItemDescTool::GetItemSetNumSprite(int32_t setCount, bool disable) {
    return Format("Main_Icon_SetItem_{0}{1}", setCount, disable ? "_gray" : "");
}
String ItemDescTool::GetItemBuffOpReqAwkLevelSprite(int32_t reqAwkLevel, bool isUnlocked) {
    return Format("Main2_Icon_Awakening_{0}{1}", reqAwkLevel, isUnlocked ? "" : "_gray");
}
String ItemDescTool::GetEquipSlotIconSpriteName(int32_t slotType) {
    switch (EquipSlotType(slotType)) {
        case EquipSlotType::NormalWeapon:
            return "Main_Equip_Slot_Weapon";
        case EquipSlotType::BodyArmor:
            return "Main_Equip_Slot_BodyArmor";
        case EquipSlotType::HeadArmor:
            return "Main_Equip_Slot_HeadArmor";
        case EquipSlotType::SubArmor:
            return "Main_Equip_Slot_SubArmor";
        case EquipSlotType::Accessory:
            return "Main_Equip_Slot_Acc";
        case EquipSlotType::ExcWeapon:
            return "Main_Equip_Slot_ExcWeapon";
        // An empty name tells the caller that the slot has no icon. The treasure slot ends up here
        // too, though it has a name above.
        default:
            return Empty;
    }
}
String ItemDescTool::GetGameResourceIconSprite(int32_t resourceType) {
    // Any resource other than crystal shows the gold icon.
    return resourceType == int32_t(GameResourceType::Crystal) ? "Main_Icon_TopBar_Crystal" : "Main_Icon_TopBar_Gold";
}

}  // namespace game
