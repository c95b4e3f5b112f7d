// Recipes of forge, kitchen and kettle, as places where things can be got.

#include <algorithm>
#include <tuple>

#include "account/inn/AlchemyDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnViewContextCook.h"
#include "screens/item/UIItemCraftInfo.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "ui/ViewType.h"

namespace game {
namespace {

using Places = LocationKind::Places;

/// To the one that brews it, if there is one. Else he chooses a kettle, and finds the brew there.
void GoToKettle(const UILocationInfoSource& place, const LocationCallback& callback) {
    // `place.id` is an item type here, both for a place that FindBrew offered and for one that
    // GoToRecipe hands on. So the recipe has to be looked up again by that type.
    const auto param = std::make_shared<InnViewParam>();
    param->startupMode = "Alchemy";
    param->alchemyContextParam.startupAlchemyGameResourceType = int32_t(GameResourceType::Item);
    param->alchemyContextParam.startupAlchemyItemType = place.id;
    param->alchemyContextParam.wanted = ItemRows().FindAlchemyData(GameResourceType::Item, place.id);
    UILocationUtil::GoToView(ViewType::InnView, param, callback);
}

// ---- what is made or cooked ----

/// How each craft is spoken of: where, when it can be done now, and when it can't.
struct Craft {
    // `content` is the unlock that opens the craft. `name`, `ready` and `notYet` are text keys
    // that go through the Localizer in LookAtRecipe, while `sprite` is handed on as it stands.
    UnlockId content;
    const char *sprite, *name, *ready, *notYet;
};
// The three rows are static, so the reference that is returned stays valid after the call.
const Craft& CraftOf(const ItemCraftData& recipe) {
    static constexpr Craft Forge{UnlockId::EquipCraft, "Main_Icon_Camp_Forge", "code.uilocationinfo.42", "code.uilocationinfo.31",
                                 "code.uilocationinfo.32"};
    static constexpr Craft Kitchen{UnlockId::Meal, "Main_Icon_Camp_Inn", "commonstring.word.Inn", "code.uilocationinfo.29",
                                   "code.uilocationinfo.30"};
    static constexpr Craft Kettle{UnlockId::Alchemy, "Main_Icon_Camp_Inn", "commonstring.word.Inn", "code.uilocationinfo.27",
                                  "code.uilocationinfo.28"};
    // Whatever is neither a meal nor a brew is spoken of as the forge's work, so a new craft type
    // lands there until it gets a row of its own.
    const auto type = ItemCraftType(recipe.craftType);
    return type == ItemCraftType::Meal ? Kitchen : type == ItemCraftType::Alchemy ? Kettle : Forge;
}

// Conditions and the count decide for a meal; every other craft must be ready as well.
// LookAtRecipe picks its text by this answer, and asks IsReady of meals separately for `canMake`.
bool CanMake(const ItemCraftData& recipe) {
    if (!recipe.IsAllConditionsSatisfied(Team())) return false;
    // -1 means without limit. With a limit of 3, two crafts so far let it pass and the third
    // closes it.
    if (recipe.maxCraftCount != -1 && recipe.CalcCraftCount(Team(), Now()) >= recipe.maxCraftCount) return false;
    return ItemCraftType(recipe.craftType) == ItemCraftType::Meal || UIItemCraftInfo::IsReady(recipe);
}

// Nails, varnish and the like are what is left of gear and runes that are taken apart.

bool IsLeftOf(int32_t thing, int32_t rarity, int32_t sought) {
    // What is left depends on the rarity of the thing, so the same type may leave the sought item
    // at one rarity and not at another. A type that can't be taken apart, or has nothing for this
    // rarity, counts as no. Rewards that aren't items are passed over.
    const ItemDisassembleData* apart = ItemRows().FindItemDisassembleData(thing);
    const auto* left = apart ? apart->FindRewardGens(rarity) : nullptr;
    return left && std::ranges::any_of(*left, [=](const auto& gen) { return gen->item && gen->item->itemType == sought; });
}
/// One that leaves it; 0: nothing does.
int32_t WhatLeaves(int32_t sought) {
    // Tries each rarity step of each thing and stops at the first hit. The answer is therefore one
    // example in the order of the map, good for telling the bench and whether there is any source,
    // but not a full list.
    for (const auto& [thing, apart] : ItemRows().itemDisassembleMap)
        for (const auto& step : apart->rewardDatas)
            if (IsLeftOf(thing, step->reqRarity, sought)) return thing;
    return 0;
}
// The forge's own choice of start mode decides what a rune is, so this agrees with the bench that
// GoToRecipe opens for a rare craft.
bool IsRune(int32_t thing) { return ForgeViewParamUtil::GetStartupModeFromCraftItem(thing) == "RuneCraft"; }

/// What lies in the bag and could be taken apart for it, the plainest first. Runes and all else have a bench each: what lies at the
/// less usual one counts where the other has nothing.
List<Ptr<ItemSchema>> SpareFor(int32_t sought) {
    // Locked and worn things are left out, so neither the count shown to the player nor the one
    // chosen beforehand includes them.
    List<Ptr<ItemSchema>> spare = Empty;
    for (const Ptr<ItemSchema>& item : Team().items)
        if (!item->locked && !item->IsEquipped() && IsLeftOf(item->type, item->rarity, sought)) spare.push_back(item);
    // false sorts before true, so things of the usual bench come first; within a bench, rarity,
    // then awakening, then level decide, each from low to high. A level 1 thing of rarity 3 thus
    // stands behind a level 20 one of rarity 2.
    std::ranges::sort(spare, {}, [areUsual = IsRune(WhatLeaves(sought))](const auto& item) {
        return std::tuple(IsRune(item->type) != areUsual, item->rarity, item->awkLevel, item->level);
    });
    // After the sort the first one tells which bench is meant, and the rest must follow it, since
    // only one bench can be opened. With gear as the usual source, one sword and two runes leave
    // just the sword; two runes alone both stay.
    const bool areRunes = !spare.empty() && IsRune(spare.front()->type);
    std::erase_if(spare, [areRunes](const auto& item) { return IsRune(item->type) != areRunes; });
    return spare;
}
// LookAtTakingApart and GoToRecipe both ask here, so the bench whose lock is shown is also the one
// that opens. With an empty bag the example from WhatLeaves stands in.
bool IsAtRunes(int32_t sought, const List<Ptr<ItemSchema>>& spare) {
    return IsRune(spare.empty() ? WhatLeaves(sought) : spare.front()->type);
}

LocationContext LookAtTakingApart(int32_t sought) {
    const List<Ptr<ItemSchema>> spare = SpareFor(sought);
    LocationContext context;
    context.unlockId = IsAtRunes(sought, spare) ? UnlockId::Rune : UnlockId::EquipCraft;
    context.isUnlocked = context.isActable = UnlockDescTool::IsUnlocked(int32_t(context.unlockId));
    context.canGetNow = !spare.empty();
    context.sprite = "Main_Icon_Camp_Forge";
    context.name = Localizer::LT("code.uilocationinfo.42");
    // A locked bench outranks what lies in the bag: the count of spare things is told only once
    // the bench is open.
    context.desc = !context.isUnlocked ? Localizer::LT("code.uilocationinfo.21")
                   : !spare.empty()    ? Localizer::LTFormat("ui.where.apart", spare.size())
                                       : Localizer::LT("ui.where.apartlater");
    return context;
}

// The place keeps nothing but the item type. Whether it means a craft or taking apart is worked
// out anew by LookAtRecipe and GoToRecipe, and a craft wins where both would do.
void FindRecipe(const LocationWish& wish, Places& places) {
    if (wish.type == GameResourceType::Item && (ItemRows().FindCraftData(wish.subject) || WhatLeaves(wish.subject) != 0))
        LocationKind::Add(places, wish.subject);
}

LocationContext LookAtRecipe(const UILocationInfoSource& place) {
    LocationContext context;
    const ItemCraftData* recipe = ItemRows().FindCraftData(place.id);
    if (!recipe) return LookAtTakingApart(place.id);
    const Craft& craft = CraftOf(*recipe);
    const bool isMeal = ItemCraftType(recipe->craftType) == ItemCraftType::Meal;
    const bool isOpen = UnlockDescTool::IsUnlocked(int32_t(craft.content));
    // Once the inn is open, what still holds a meal back is its own conditions, not a piece of
    // content, so no unlock is named for it.
    context.unlockId = isMeal && isOpen ? UnlockId::None : craft.content;
    context.isUnlocked = context.isActable = isOpen && (!isMeal || recipe->IsAllConditionsSatisfied(Team()));
    // Stricter than the text below: a meal can read as ready by CanMake while IsReady still says
    // no, and then `canMake` stays false.
    context.canMake = isOpen && CanMake(*recipe) && UIItemCraftInfo::IsReady(*recipe);
    if (isMeal) {
        context.actionType = LocationContext::ActionType::Cook;
        context.whyNot = Localizer::LTFormat("code.uilocationutil.9", UIItemCraftInfo::WhatIsMissing(*recipe));
    }
    context.sprite = craft.sprite;
    context.name = Localizer::LT(craft.name);
    context.desc = Localizer::LT(!isOpen ? "code.uilocationinfo.21" : CanMake(*recipe) ? craft.ready : craft.notYet);
    // Replaces the text chosen above. For a meal in an open inn whose conditions aren't met, it
    // names what is missing instead of a general "not yet".
    if (isMeal && isOpen && !context.isUnlocked)
        context.desc = Localizer::LTFormat("ui.where.opensit", UIItemCraftInfo::WhatIsMissing(*recipe));
    return context;
}

// Must make the same choice between craft and taking apart as LookAtRecipe, or the player ends up
// somewhere else than the text told him.
void GoToRecipe(const UILocationInfoSource& place, const LocationCallback& callback) {
    const auto param = std::make_shared<ForgeViewParam>();
    if (!ItemRows().FindCraftData(place.id)) {
        const List<Ptr<ItemSchema>> spare = SpareFor(place.id);
        const bool isRune = IsAtRunes(place.id, spare);
        param->startupMode = isRune ? "RuneDisassemble" : "Disassemble";
        // The bench decides which of the two contexts gets the id. The first spare one is the
        // plainest, so that is laid ready; with none, the bench opens with nothing chosen.
        if (!spare.empty())
            (isRune ? param->runeDisassembleContextParam.startupMaterialId : param->disassembleContextParam.startupMaterialId) =
                spare.front()->_id;
        return UILocationUtil::GoToView(ViewType::ForgeView, param, callback);
    }
    // Can't be null: the branch above has returned for items without a recipe.
    const ItemCraftData& recipe = *ItemRows().FindCraftData(place.id);
    switch (ItemCraftType(recipe.craftType)) {
        case ItemCraftType::Meal:
            // A meal is cooked in a popup over the present view. The callback is therefore told
            // that no view changed, and hears it when the popup closes, whatever its result.
            UIFoodCraftPopup::Show(recipe, nullptr, -1, [callback](UIPopupResult) {
                if (callback) callback(LocationResult::OkButNoViewChange);
            });
            return;
        case ItemCraftType::Alchemy:
            return GoToKettle(place, callback);
        case ItemCraftType::ExclusiveWeapon:
            param->startupMode = "Exclusive";
            param->exclusiveContextParam.startupExclusiveType = recipe.targetItemType;
            break;
        case ItemCraftType::RareEquipment:
            param->startupMode = ForgeViewParamUtil::GetStartupModeFromCraftItem(recipe.targetItemType);
            param->rareContextParam.startupEquipmentType = place.id;  // of several that come of one recipe, too
            break;
    }
    // Reached by the two equipment crafts after their `break`, and by craft types without a case,
    // which open the forge without a start mode.
    UILocationUtil::GoToView(ViewType::ForgeView, param, callback);
}

// The three functions hang together by `place.id`: what FindRecipe puts in as an item type, the
// other two read as one.
const LocationKind recipes({.type = UILocationType::CraftItem,
                            .order = 110,
                            .sprite = "Main_Icon_Camp_Forge",
                            .find = FindRecipe,
                            .look = LookAtRecipe,
                            .go = GoToRecipe});

// ---- what is brewed ----

void FindBrew(const LocationWish& wish, Places& places) {
    if (wish.type == GameResourceType::Item && ItemRows().FindAlchemyData(GameResourceType::Item, wish.subject))
        LocationKind::Add(places, wish.subject);
}

/// A kettle stands idle, or one more may be used.
bool CanBrew(const AlchemyData& recipe) {
    // Below the limit of kettles the conditions for one more decide; at the limit one of those in
    // use must have no tries left. With a limit of 2, kettles at 3 and 0 tries will do, 3 and 1
    // won't. An empty list of conditions counts as met.
    const auto kettles = Team().FindAlchemySchemaList(int32_t(GameResourceType::Item), recipe.itemType);
    if (int32_t(kettles.size()) >= recipe.maxSlotCount)
        return std::ranges::any_of(kettles, [](const auto& kettle) { return kettle->tryCnt <= 0; });
    return std::ranges::all_of(recipe.condDatas, [](const auto& condition) { return condition->IsSatisfied(Team()); });
}

LocationContext LookAtBrew(const UILocationInfoSource& place) {
    LocationContext context;
    const AlchemyData* recipe = ItemRows().FindAlchemyData(GameResourceType::Item, place.id);
    if (!recipe) return context;
    context.unlockId = UnlockId::Alchemy;
    context.isUnlocked = context.isActable = UnlockDescTool::IsUnlocked(int32_t(UnlockId::Alchemy));
    context.name = Localizer::LT("commonstring.word.Inn");
    context.desc = Localizer::LT(!context.isUnlocked ? "code.uilocationinfo.21"
                                 : CanBrew(*recipe)  ? "code.uilocationinfo.27"
                                                     : "code.uilocationinfo.28");
    // Asked only when alchemy is open, so that the text about the locked content isn't
    // overwritten. A missing condition other than the kettle's level leaves the general text too.
    const ItemCraftCondData* missing = context.isUnlocked ? AlchemyDeals::WhyLocked(*recipe, Team()) : nullptr;
    if (missing && missing->condType == int32_t(ItemCraftCondType::AlchemyLevel))  // he would read it there only at a free kettle
        context.desc = Localizer::LTFormat("ui.where.kettlelevel", missing->level);
    return context;
}

const LocationKind brews({.type = UILocationType::Alchemy,
                          .order = 113,
                          .sprite = "Main_Icon_Camp_Inn",
                          .isOnePlace = true,
                          .find = FindBrew,
                          .look = LookAtBrew,
                          .go = GoToKettle});

}  // namespace
}  // namespace game
