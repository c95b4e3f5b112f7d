/*
 * Carries out three orders of the player: crafting by a recipe, mixing several items into one, and
 * taking items apart. Each sequence first checks in PreCheck, which either refuses with a text key
 * or hands costs, and mostly rewards too, to CheckResources. Execute then sends the request,
 * together with a function that works out the same deal on Team() through ItemDeals. Ask and
 * Execute use the recipe and the items without testing them again, so they must not run unless
 * PreCheck has passed. The outcome goes to the caller's callback, with a null or empty result on
 * failure.
 */
#include "screens/item/ItemMakingSequences.h"

#include <algorithm>

#include "account/item/ItemDeals.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "screens/item/ItemHeroBonusPopups.h"
#include "server/requests/ItemRequests.h"
#include "text/Localizer.h"

namespace game {
namespace {

using RewardOption = GameResourceNotAppliablePopupUtil::RewardOption;

// The requests name items by _id, in the order given. No entry may be null.
List<String> IdsOf(const List<Ptr<ItemSchema>>& items) {
    List<String> ids = Empty;
    for (const auto& item : items) ids.push_back(item->_id);
    return ids;
}
// The first list is taken by value and added to, so the caller's stays as it was. Equal resources
// aren't merged; they stand as separate entries.
GameResources Together(GameResources all, const GameResources& more) {
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

}  // namespace

// ---- by a recipe ----

CraftItemSequence::CraftItemSequence(int32_t itemType, const ItemCraftData::Choice& wanted, const Ptr<ItemSchema>& customItemCost,
                                     int32_t count, CraftItemCallback callback)
    : _itemType(itemType),
      choice(wanted),
      _customItemCost(customItemCost),
      _count(count),
      _craftItemCallback(std::move(callback)),
      recipe(ItemRows().FindCraftData(itemType)) {}
// Two callbacks with different jobs: crafted hears what was made, callback goes to the flow itself
// and may be left empty.
void CraftItemSequence::Run(int32_t itemType, int32_t heroBonus, int32_t race, const Ptr<ItemSchema>& customItemCost, int32_t count,
                            CraftItemCallback crafted, ResultCallback callback) {
    StartFlow<CraftItemSequence>(std::move(callback), itemType, ItemCraftData::Choice{heroBonus, race}, customItemCost, count,
                                 std::move(crafted));
}

void CraftItemSequence::PreCheck(ResultCallback report) {
    const int64_t now = Now();
    // Must come first: the recipe was looked up in the constructor and is null for an item that
    // can't be crafted, and everything below reads it.
    if (!recipe) return Refuse(report, "code.craftitemsequence.5");
    if (!recipe->IsAllConditionsSatisfied(Team())) return Refuse(report, "code.craftitemsequence.1");
    // -1 means no limit. Otherwise the whole order has to fit: with a limit of 5 and 3 made so
    // far, 2 more pass, while 3 more would make 6 and are refused.
    if (recipe->maxCraftCount != -1 && recipe->CalcCraftCount(Team(), now) + _count > recipe->maxCraftCount)
        return Refuse(report, "code.craftitemsequence.2");
    // 0 is no wish and passes with any recipe. A wish for a bonus or a hero passes only if the
    // recipe lets the player choose that one.
    if (choice.heroBonusType != 0 && !recipe->canSelectItemBonusOps) return Refuse(report, "code.craftitemsequence.3");
    if (choice.raceType != 0 && !recipe->canSelectRaceTypeOps) return Refuse(report, "code.craftitemsequence.4");
    // Such a recipe uses up an item that the player picked himself, so it has to be there,
    // unlocked and worn by nobody.
    if (!recipe->customItemCostTypes.empty()) {
        if (!_customItemCost) return Refuse(report, "code.craftitemsequence.9");
        if (_customItemCost->locked) return Refuse(report, "code.forgeviewcontextenchant.6");
        if (_customItemCost->IsEquipped()) return Refuse(report, "code.forgeviewcontextenchant.2");
    }
    // Costs and rewards are checked in one go. What will come out isn't known yet, so the greatest
    // possible rewards are taken.
    CheckResources(report, Together(recipe->GetCosts(choice, _customItemCost, _count), recipe->GetMaxRewards(choice, _count)),
                   RewardOption::OnlyMoveView);
}
void CraftItemSequence::Ask(ResultCallback report) {
    // A recipe that leaves nothing to choose needs no second look and goes straight on.
    if (!recipe->canSelectItemBonusOps && !recipe->canSelectRaceTypeOps) return report(true);
    UIItemHeroBonusOptionConfirmPopup::Show(Localizer::LT("code.craftitemsequence.8"), _itemType, choice.heroBonusType, choice.raceType,
                                            recipe->GetCosts(choice, _customItemCost, _count),
                                            [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
void CraftItemSequence::Execute(ResultCallback report) {
    Send<GameRequest::CraftItem>(
        [report, crafted = _craftItemCallback](bool done) {
        // Failure is told here, and success in the answer handler below, where the rewards are at
        // hand.
        if (!done) crafted(false, nullptr);
        report(done);
    }, {_itemType, choice.heroBonusType, choice.raceType, _customItemCost ? _customItemCost->_id : String(Empty), _count},
        [this](const auto&, int64_t now) { return ItemDeals::Craft(Team(), *recipe, _itemType, choice, _customItemCost, _count, now); },
        [this, self = shared_from_this(), report](const auto& answer, const auto&) {
        // The answer can hold other rewards as well, so the first one whose item has the ordered
        // type is looked for. The handler reads members, and so holds self to keep the sequence
        // alive until the answer is there.
        const auto made = std::ranges::find_if(
            answer.rewards, [this](const auto& reward) { return reward && reward->item && reward->item->type == _itemType; });
        // If no reward has that type, the callback hears true together with null: the order
        // worked, but there is no piece to show.
        _craftItemCallback(true, made == answer.rewards.end() ? nullptr : *made);
        report(true);
    });
}

// ---- several into one ----

void MixItemSequence::Run(const List<Ptr<ItemSchema>>& items, MixKindType kind, MixCallback callback) {
    const auto flow = std::make_shared<MixItemSequence>(items, kind);
    // The callback holds a bare pointer, as a shared one kept by the flow would make it own
    // itself; the flow must therefore live until the callback has run. The reward is read only
    // then, because Execute fills it in.
    flow->RunSequence([callback, flow = flow.get()](bool done) { callback(done, done ? flow->_resultReward : nullptr); });
}
void MixItemSequence::PreCheck(ResultCallback report) {
    static constexpr const char* words[][3] = {
        {"code.mixitemsequence.2", "code.mixitemsequence.3", "code.mixitemsequence.4"},      // not as many as it takes
        {"code.mixitemsequence.5", "code.mixitemsequence.6", "code.mixitemsequence.7"},      // locked
        {"code.mixitemsequence.8", "code.mixitemsequence.9", "code.mixitemsequence.10"},     // worn
        {"code.mixitemsequence.11", "code.mixitemsequence.12", "code.mixitemsequence.13"}};  // don't go together
    // The row is the reason and the column the kind, so the order of both the table and
    // MixKindType matters. A locked pet gives words[1][2], which is "code.mixitemsequence.7".
    const auto refuse = [&](int why) { Refuse(report, words[why][int(_mixKindType)]); };
    // Without this, reading _items[0] further down would go past the end.
    if (_items.empty()) return refuse(0);
    // The first item that is locked or worn decides the message; if it is both, locked is what the
    // player hears.
    for (const auto& item : _items)
        if (item->locked || item->IsEquipped()) return refuse(item->locked ? 1 : 2);
    switch (ItemSchemaUtil::CanMixItem(_items)) {
        case CanMixItemResultType::OK:
            break;
        case CanMixItemResultType::IncorrectMaterialNum:
            return refuse(0);
        default:
            return refuse(3);
    }
    // Once CanMixItem has agreed, the first item stands for all of them, and its kind and rarity
    // find the costs.
    const ItemKindType kind = ItemKindType(_items[0]->CachedItemData()->kindType);
    CheckResources(report, ItemRows().FindItemMixData(kind)->FindMixRarityData(_items[0]->rarity)->costs);
}
void MixItemSequence::Execute(ResultCallback report) {
    Send<GameRequest::MixItem>(report, {IdsOf(_items)}, [this](const auto& answer, int64_t) {
        // Only the first reward is kept. With none, _resultReward stays null and the caller hears
        // true with null.
        if (!answer.rewards.empty()) _resultReward = answer.rewards[0];
        return ItemDeals::Mix(Team(), _items);
    });
}

// ---- apart ----

void DisassembleItemsSequence::Run(const List<Ptr<ItemSchema>>& items, DisassembleItemCallback disassembled, ResultCallback callback) {
    StartFlow<DisassembleItemsSequence>(std::move(callback), items, std::move(disassembled));
}
void DisassembleItemsSequence::PreCheck(ResultCallback report) {
    // Tested on its own, as the two tests below find nothing wrong with an empty list.
    if (_materialSchemas.empty()) return Refuse(report, "code.disassembleitemssequence.1");
    if (std::ranges::any_of(_materialSchemas, &ItemSchema::locked)) return Refuse(report, "code.disassembleitemssequence.2");
    if (std::ranges::any_of(_materialSchemas, &ItemSchema::IsEquipped)) return Refuse(report, "code.forgeviewcontextenchant.2");
    MersenneTwister random{int32_t(Now())};  // the server draws anew: only whether there is room counts
    const GameResources rewards = ItemRows().DisassembleItems(_materialSchemas, random);
    // The table holds the costs for one item, so they are multiplied by the number of items: three
    // items cost three times as much.
    const GameResources costs =
        GameResourceDataUtil::GetMultipliedResources(ItemRows().GetItemDisassembleCosts(), int32_t(_materialSchemas.size()));
    CheckResources(report, Together(costs, rewards), RewardOption::OnlyMoveView);
}
void DisassembleItemsSequence::Execute(ResultCallback report) {
    Send<GameRequest::DisassembleItems>([report, told = _disassembleItemCallback](bool done) {
        // The caller hears of a failure with an empty list, before the flow itself is told.
        if (!done) told(false, Empty);
        report(done);
    }, {IdsOf(_materialSchemas)}, [this](const auto&, int64_t) {
        return ItemDeals::Disassemble(Team(), _materialSchemas);
    }, [told = _disassembleItemCallback, report](const auto& answer, const auto&) {
        // These are the rewards from the answer. Those drawn in PreCheck served the check alone
        // and can differ.
        told(true, answer.rewards);
        report(true);
    });
}

}  // namespace game
