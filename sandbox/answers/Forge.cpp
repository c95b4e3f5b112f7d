// Things that come of other things, and the bags they lie in.

#include <algorithm>
#include <sstream>

#include "account/item/ItemDeals.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/answers/Things.h"
#include "sandbox/chat/NeighbourTalk.h"
#include "sandbox/chat/ShownThings.h"
#include "server/requests/ItemRequests.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

// One refusal for every condition that fails. In the handlers below each Demand stands before
// Agree, so a request that can't be met ends before its deal is made.
void Demand(bool holds) {
    if (!holds) throw Refusal("Item_NotPossible");
}

/// What the player gives beside the usual costs, if the recipe asks for it.
Ptr<ItemSchema> CustomCost(Caller& caller, const ItemCraftData& recipe, const String& id) {
    // For a recipe that wants no special piece, the id that was sent isn't even looked at. Null
    // therefore means that nothing is asked for; a piece that is asked for but doesn't suit is
    // refused.
    if (recipe.customItemCostTypes.empty()) return nullptr;
    const Ptr<ItemSchema> item = SpareItemOf(caller, id);
    Demand(ItemDeals::IsMainPiece(*item, recipe));
    return item;
}

const Answers<GameRequest::CraftItem> craft([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t MostPieces = 1000;  // each is made by itself; meals are only counted
    const int32_t most = ItemTypeUtil::IsEquipment(sent.itemType) ? MostPieces : ItemRows().GetMaxStackableCnt(sent.itemType);
    const ItemCraftData* recipe = ItemRows().FindCraftData(sent.itemType);
    const int64_t now = caller.Now();
    const TeamSchema& crafter = caller.Team();
    // The recipe is tested first, for there is none for some types and the rest of the line uses
    // it. The count is bounded here before it is added to anything.
    Demand(recipe && sent.craftCount >= 1 && sent.craftCount <= most && recipe->IsAllConditionsSatisfied(crafter));
    const int32_t made = recipe->CalcCraftCount(crafter, now);
    // -1 stands for no limit. With a limit of 10 and 7 made already, 3 more are allowed and 4 are
    // refused.
    Demand(recipe->maxCraftCount == -1 || made + sent.craftCount <= recipe->maxCraftCount);
    // Zero means that the player chose nothing. A choice is taken only where the recipe allows
    // one, for the bonus and for the race apart.
    Demand((sent.selectedHeroBonusType == 0 || recipe->canSelectItemBonusOps) &&
           (sent.selectedRaceType == 0 || recipe->canSelectRaceTypeOps));

    const ItemCraftData::Choice choice{sent.selectedHeroBonusType, sent.selectedRaceType};
    const Ptr<ItemSchema> custom = CustomCost(caller, *recipe, sent.customItemCostId);
    // The rank is read off the piece before the Craft deal is handed it. Without such a piece it
    // is 0.
    const int32_t rank = custom ? ItemRows().CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(*custom)) : 0;
    MersenneTwister random(NewSeed());
    answer.rewards = recipe->GetRewards(sent.itemType, choice, sent.craftCount, rank, random);
    // A null list refuses the request while the materials are still untouched.
    Demand(!answer.rewards.IsNull());
    Agree(caller, answer, ItemDeals::Craft(caller.Team(), *recipe, sent.itemType, choice, custom, sent.craftCount, now));
});

const Answers<GameRequest::MixItem> mix([](Caller& caller, const auto& sent, auto& answer) {
    const List<Ptr<ItemSchema>> materials = SpareItemsOf(caller, sent.itemIds);
    // This must come before materials[0] is read: the kind and the rarity of the first piece alone
    // choose the row for the whole mixture.
    Demand(ItemSchemaUtil::CanMixItem(materials) == CanMixItemResultType::OK);
    const ItemData& data = *materials[0]->CachedItemData();
    const ItemMixRarityData& row = *ItemRows().FindItemMixData(ItemKindType(data.kindType))->FindMixRarityData(materials[0]->rarity);
    List<int32_t> levels = Empty;
    // All the levels go into the mixture, not only that of the first piece.
    for (const auto& material : materials) levels.push_back(material->level);
    MersenneTwister random(NewSeed());
    const Ptr<ItemSchema> mixed = ItemSchemaUtil::MixItems(row, levels, random);
    // MixItems may come back with nothing. That has to be found out before the Mix deal is handed
    // the materials.
    Demand(mixed != nullptr);
    answer.rewards = {GameResourceDataUtil::MakeItemReward(mixed)};
    Agree(caller, answer, ItemDeals::Mix(caller.Team(), materials));
});

const Answers<GameRequest::DisassembleItems> disassemble([](Caller& caller, const auto& sent, auto& answer) {
    const List<Ptr<ItemSchema>> items = SpareItemsOf(caller, sent.itemIds);
    MersenneTwister random(NewSeed());
    // The yield is worked out from the items while they are still there; only then does the deal
    // below get them.
    answer.rewards = ItemRows().DisassembleItems(items, random);
    Demand(!answer.rewards.IsNull());
    Agree(caller, answer, ItemDeals::Disassemble(caller.Team(), items));
});

const Answers<GameRequest::SellItem> sell([](Caller& caller, const auto& sent, auto& answer) {
    const List<Ptr<ItemSchema>> items = SpareItemsOf(caller, sent.itemIds);
    // The same count is asked of every stack. With stacks of 5 and 2, a count of 3 fails at the
    // second, and then nothing of the whole request is sold.
    for (const auto& item : items) Demand(sent.count >= 1 && sent.count <= item->count);
    Agree(caller, answer, ItemDeals::Sell(caller.Team(), items, sent.count));
});

const Answers<GameRequest::ExtendBagSize> extendBag([](Caller& caller, const auto& sent, auto& answer) {
    // The number of extensions made so far also finds the cost of the next one. Where there is no
    // cost the bag can't grow, and with at most 5 extensions a bag that has had 4 may grow once
    // more, but one that has had 5 may not.
    const int32_t extended = ItemDeals::GetBagExtendCnt(caller.Team(), sent.bagId);
    Demand(ItemRows().GetBagExtendCost(extended) && extended < ItemRows().GetMaxBagExtendCnt(sent.bagId));
    Agree(caller, answer, ItemDeals::ExtendBag(caller.Team(), sent.bagId));
});

/// One's own, and what others have shown in the chat, as it is now.
const Answers<GameRequest::FindItemById> findItem([](Caller& caller, const auto& sent, auto& answer) {
    // The owner decides where to look: in the player's own things if nobody or he himself is
    // named, at a neighbouring company, or else in another player's team.
    const String owner = ShownThings::OwnerOf(sent.itemId);
    if (owner.empty() || owner == caller.Team()._id) {
        answer.item = owner.empty() ? ItemOf(caller, sent.itemId) : caller.Team().FindItemById(sent.itemId);
    } else if (const Ptr<TeamSchema> neighbour = Neighbours::Find(owner.View())) {
        const Ptr<ItemSchema> gear = NeighbourTalk::GearOf(*neighbour);
        // A neighbour can show only the piece that GearOf gives at this moment. If it is another
        // one by now, the item stays unset and nothing is thrown.
        if (gear && gear->_id == sent.itemId) answer.item = gear;
    } else {
        caller.See(owner, [&](const TeamSchema& team) {
            // The other team is there to read only while See runs, so the answer gets a copy and
            // shares nothing with it afterwards.
            if (const Ptr<ItemSchema> shown = team.FindItemById(sent.itemId)) answer.item = std::make_shared<ItemSchema>(*shown);
        });
    }
});

/// What the team has now, and what it has used up.
const Answers<GameRequest::GetEquipCollection> collection([](Caller& caller, const auto&, auto& answer) {
    const auto add = [&answer](const Ptr<ItemSchema>& item) {
        // The check against the list keeps each type in it once, however many pieces of it lie in
        // the bags or are worn.
        if (ItemTypeUtil::IsCollectable(item->type) && !answer.items.Contains(item->type)) answer.items.push_back(item->type);
    };
    std::ranges::for_each(caller.Team().items, add);
    for (const auto& actor : caller.Team().actors) std::ranges::for_each(actor->GetAllPresetEquips(), add);
    // The types come as one text with commas, and its first character is dropped. From ",12,34"
    // the loop reads 12 and 34; with the leading comma left on, the first part would be empty and
    // atoi would add a type 0.
    std::istringstream once(TypesOnceOwned(caller).substr(1));
    for (std::string type; std::getline(once, type, ',');)
        if (const int32_t number = std::atoi(type.c_str()); !answer.items.Contains(number)) answer.items.push_back(number);
});

}  // namespace
}  // namespace game
