/*
 * Shows one craft recipe, tells whether it can be made, and puts recipes in order for the cook.
 * MissingOf finds the first condition that the team doesn't meet; the labels, the switchers,
 * WhatIsMissing and the sorter all build on it, so they agree on what is locked. IsReady asks for
 * more: every condition met, costs that can be paid and, where the recipe has custom item costs, a
 * main piece that is free to use.
 */
#include "screens/item/UIItemCraftInfo.h"

#include <algorithm>
#include <tuple>

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIItemCraftInfo, infoItem, notifier, labelFormatters, switchers)
MAY_LACK(UIItemCraftInfo, infoItem)
MEMBERS(UIItemCraftListElem)
MEMBERS(UIItemCraftList)

namespace {

// Goes through the conditions in the recipe's own order, so the first unmet one is the one players
// read about. Null means that all are met. The pointer belongs to the recipe and must not outlive
// it.
const ItemCraftCondData* MissingOf(const ItemCraftData& recipe) {
    const auto missing = std::ranges::find_if(recipe.condDatas, [](const auto& condition) { return !condition->IsSatisfied(Team()); });
    return missing == recipe.condDatas.end() ? nullptr : missing->get();
}
/// "Kitchen level 4"; with "_Hint" how one gets there.
String WordsOf(const ItemCraftCondData& condition, const char* ending = "") {
    // The null pointer is never read; its type alone tells EnumNames which enum is meant. For
    // CookLevel the key becomes "ItemCraftCondType_CookLevel", or the same with "_Hint" behind it.
    // A value without a name gives an empty text.
    const char* name = EnumNames(static_cast<const ItemCraftCondType*>(nullptr))->NameOf(condition.condType);
    return name ? Localizer::LTFormat(("ItemCraftCondType_" + std::string(name) + ending).c_str(), condition.level) : String(Empty);
}

}  // namespace

String UIItemCraftInfo::WhatIsMissing(const ItemCraftData& recipe) {
    const ItemCraftCondData* missing = MissingOf(recipe);
    return missing ? WordsOf(*missing) : String(Empty);
}

bool UIItemCraftInfo::IsReady(const ItemCraftData& recipe) {
    const auto& things = Team().items;
    // Pieces that are locked or worn don't count, even if they would fit the recipe.
    const auto main = std::ranges::find_if(things, [&recipe](const Ptr<ItemSchema>& one) {
        return ItemDeals::IsMainPiece(*one, recipe) && !one->locked && !one->IsEquipped();
    });
    // Recipes without custom item costs go on without a main piece, and GetCosts then gets null
    // for it.
    if (!recipe.customItemCostTypes.empty() && main == things.end()) return false;
    const GameResources costs = recipe.GetCosts({}, main == things.end() ? nullptr : *main, 1);
    return recipe.IsAllConditionsSatisfied(Team()) && GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
}

void UIItemCraftInfo::OnRefresh() {
    if (!Source()) return;
    if (infoItem) {
        // A sample made for display: its count is how many the team owns, not how many the recipe
        // yields.
        const auto item = std::make_shared<ItemSchema>();
        item->type = Source()->targetItemType;
        item->count = Team().CountItemByItemType(item->type);
        infoItem->SetSource(item);
    }
    if (notifier) {
        const auto context = std::make_shared<ItemCraftContext>();
        context->itemTypes = {Source()->targetItemType};
        notifier->SetContext(context);
    }
    const ItemCraftCondData* missing = MissingOf(*Source());
    const int32_t most = Source()->maxCraftCount;  // -1: as often as one likes
    const auto holds = [missing, most](LabelFormatterConditionType condition) {
        if (condition == LabelFormatterConditionType::IfIsLimited) return most != -1;
        // Two yes-or-no answers are compared here. With nothing missing, IfIsLocked gives true ==
        // false and fails, while IfIsUnlocked gives false == false and holds.
        return condition == LabelFormatterConditionType::Always ||
               (condition == LabelFormatterConditionType::IfIsLocked) == (missing != nullptr);
    };
    ProcessLabelFormatters(labelFormatters, [this, missing, most](LabelFormatterValueType value) -> FormatValue {
        if (value == LabelFormatterValueType::MaxCraftCount) return most;
        // With a limit of 5 and 2 made, 3 remain. Without a limit `most` is -1 and the difference
        // is no count, so a label with this value belongs under IfIsLimited.
        if (value == LabelFormatterValueType::RamainedCraftCount) return most - Source()->CalcCraftCount(Team(), Now());
        if (value == LabelFormatterValueType::UnlockHint && missing) return WordsOf(*missing, "_Hint");
        return value == LabelFormatterValueType::UnlockCond && missing ? WordsOf(*missing) : String(Empty);
    }, holds);
    ProcessSwitchers(switchers, holds);
}

const UIItemCraftListSorter::Sorter& UIItemCraftListSorter::CookSorter() {
    // Tuples compare from left to right and false sorts before true: recipes with nothing missing
    // come first, then lower cook levels, then lower item types. Locked recipes for levels 7 and 5
    // thus end up as 5, 7. One without a cook level gets INT32_MAX and goes to the end of its
    // half.
    static const Sorter sorter = [](List<const ItemCraftData*>& recipes) {
        using Key = std::tuple<bool, int32_t, int32_t>;
        // Keys are worked out once per recipe, so that the sort doesn't search the conditions
        // again at each comparison.
        std::vector<std::pair<Key, const ItemCraftData*>> keyed;
        for (const ItemCraftData* recipe : recipes) {
            const auto lore = FindRecord(recipe->condDatas, &ItemCraftCondData::condType, int32_t(ItemCraftCondType::CookLevel));
            keyed.push_back({{MissingOf(*recipe) != nullptr, lore ? lore->level : INT32_MAX, recipe->targetItemType}, recipe});
        }
        std::ranges::sort(keyed, {}, [](const auto& one) { return one.first; });
        for (size_t i = 0; i < keyed.size(); ++i) recipes[i] = keyed[i].second;
    };
    return sorter;
}

}  // namespace game
