/*
 * Tells the player what a material is good for by looking at who asks for it as a cost. Read walks
 * the recipes, upgrades, alchemy and inn gifts once and sets one bit for each kind of use under
 * the item type. Words keeps that table between calls and turns the bits of one item into text.
 */
#include "account/item/ItemUses.h"

#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "text/Words.h"

namespace game {
namespace {

// Powers of two, so that uses add up: a material for meals and gifts has 2 | 8 = 10.
enum Use : uint32_t { Forge = 1, Kitchen = 2, Kettle = 4, Gift = 8 };
// The order here is the order of the places in the sentence.
constexpr std::pair<Use, const char*> names[] = {
    {Forge, "ui.item.use.forge"}, {Kitchen, "ui.item.use.kitchen"}, {Kettle, "ui.item.use.kettle"}, {Gift, "ui.item.use.gift"}};

using Uses = Dict<int32_t, uint32_t>;

Uses Read() {
    Uses uses;
    // Setting a bit again changes nothing, so many recipes may ask for the same item.
    const auto note = [&uses](const List<Ptr<GameResourceData>>& costs, Use use) {
        for (const auto& cost : costs)
            if (cost && cost->item) uses[cost->item->type] |= use;
    };
    if (const ItemBalanceData* items = BalanceManager::GetItemBalanceData()) {
        for (const auto& recipe : items->itemCraftDatas)
            note(recipe->basicCosts, recipe->craftType == int32_t(ItemCraftType::Meal) ? Kitchen : Forge);
        for (const auto& upgrade : items->itemUpgradeDatas) note(upgrade->baseCosts, Forge);
        for (const auto& recipe : items->alchemyDatas) note(recipe->costs, Kettle);
    }
    if (const InnBalanceData* inn = BalanceManager::GetInnBalanceData())
        for (const auto& guest : inn->relationDatas)
            for (const auto& kindness : guest->interactionDatas) note(kindness->costs, Gift);
    return uses;
}

}  // namespace

String ItemUses::Words(int32_t itemType) {
    static Uses uses;
    static uint32_t generation = 0;  // of the rows that it was read from
    // New rows bring a new generation and force a reread; an empty table is also read again at
    // each call.
    if (uses.empty() || generation != BalanceManager::Generation()) {
        uses = Read();
        generation = BalanceManager::Generation();
    }
    const uint32_t* own = uses.Find(itemType);
    if (!own) return Localizer::LT("ui.item.use.none");
    List<String> places = Empty;
    for (const auto& [use, name] : names)
        if (*own & use) places.push_back(Localizer::LT(name));
    return Localizer::LTFormat("ui.item.use", Joined(places, ", "));
}

}  // namespace game
