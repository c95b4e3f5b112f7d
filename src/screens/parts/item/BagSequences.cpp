/*
 * Runs what is done with things in the bag as flows of steps: selling, enlarging a bag, and
 * locking. A step passes true to its report to go on, and false or a refusal to stop. The checks
 * look at locks, wearers and resources, and Execute sends the request along with a function that
 * makes the change to the team. Values needed for the closing message are copied into the last
 * function, so that they don't depend on what the deal leaves behind.
 */
#include "screens/parts/item/BagSequences.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "screens/parts/item/BagPopups.h"
#include "server/requests/ItemRequests.h"
#include "server/requests/ShopRequests.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

// The proceeds as a gold record, in the form in which CheckResources takes them. The count applies
// to the items given, so it stays 1 for a list of separate pieces.
Ptr<GameResourceData> GoldFor(const List<Ptr<ItemSchema>>& items, int32_t count = 1) {
    return GameResourceDataUtil::MakePointReward(GameResourceType::Gold, Saturated(ItemDeals::PriceOf(items, count)));
}
// Takes the wide number, so the message names the price as it was worked out, not the narrowed one
// that the resource check and the popup get.
void TellSold(const char* key, int64_t gold) {
    UISoundTable::PlaySound(UISoundType::Gold);
    UIAlert::Tell(key, FormatValue(gold).Text("N0"));
}

}  // namespace

// ---- one stack ----

void SellItemInBagSequence::Run(const Ptr<ItemSchema>& itemSchema, int32_t amount, ResultCallback callback) {
    StartFlow<SellItemInBagSequence>(std::move(callback), itemSchema, amount);
}
void SellItemInBagSequence::PreCheck(ResultCallback report) {
    // Ends without a message, unlike the refusals below.
    if (!_itemSchema) return report(false);
    // The lock is looked at before the wearer, so a thing that is both locked and worn is refused
    // for its lock.
    if (_itemSchema->locked) return Refuse(report, "code.selliteminbagsequence.2");
    if (_itemSchema->IsEquipped()) {
        // The wearer may not be found; then race 0 goes into the name lookup instead of a null
        // being read.
        const Ptr<ActorSchema> wearer = Team().FindActor(_itemSchema->actorId);
        return Refuse(report, "code.selliteminbagsequence.3", ActorDescTool::GetActorName(wearer ? wearer->race : 0));
    }
    CheckResources(report, {GoldFor({_itemSchema}, _amount)});
}
void SellItemInBagSequence::Execute(ResultCallback report) {
    // Worked out before the request goes out, since the deal changes the stack from which the
    // price comes.
    const int64_t gold = ItemDeals::PriceOf({_itemSchema}, _amount);
    Send<GameRequest::SellItem>(report, {{_itemSchema->_id}, _amount}, [this](const auto&, int64_t) {
        return ItemDeals::Sell(Team(), {_itemSchema}, _amount);
    }, [report, gold](const auto&, const auto&) {
        TellSold("code.selliteminbagsequence.1", gold);
        report(true);
    });
}

// ---- several pieces ----

void PartingSequence::PostCheck(ResultCallback report) {
    // Looks for the company's pet by its id among the things that go. When it isn't there, the
    // flow goes on without a question; otherwise the player's answer decides.
    const auto own = std::ranges::find(_items, Team().repPetId, &ItemSchema::_id);
    if (own == _items.end()) return report(true);
    Question(report, "ui.bag.ownpet", ItemDescTool::GetItemName((*own)->type));
}

void SellItemInEquipSequence::Run(const List<Ptr<ItemSchema>>& items, ResultCallback callback) {
    StartFlow<SellItemInEquipSequence>(std::move(callback), items);
}
void SellItemInEquipSequence::PreCheck(ResultCallback report) {
    if (_items.empty()) return Refuse(report, "code.uiselliteminequipcmd.1");
    // One locked or worn piece stops the whole sale; it isn't left out while the others are sold.
    // The empty list comes first, because neither of these checks would catch it.
    if (std::ranges::any_of(_items, &ItemSchema::locked)) return Refuse(report, "code.selliteminequipsequence.2");
    if (std::ranges::any_of(_items, &ItemSchema::IsEquipped)) return Refuse(report, "code.bagviewcontextequip.6");
    CheckResources(report, {GoldFor(_items)});
}
void SellItemInEquipSequence::Ask(ResultCallback report) {
    // Only Yes goes on; any other way of closing the popup counts as no. The price is narrowed
    // because the popup takes a 32-bit number.
    UIItemSellPopup::Show(Saturated(ItemDeals::PriceOf(_items)), _items,
                          [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
void SellItemInEquipSequence::Execute(ResultCallback report) {
    List<String> ids = Empty;
    for (const auto& item : _items) ids.push_back(item->_id);
    const int64_t gold = ItemDeals::PriceOf(_items);
    // The 1 is the amount for each id, not for the list: three pieces go as three ids with amount
    // 1. Request and deal must name the same amount.
    Send<GameRequest::SellItem>(report, {ids, 1}, [this](const auto&, int64_t) { return ItemDeals::Sell(Team(), _items, 1); },
                                [report, gold](const auto&, const auto&) {
        TellSold("code.selliteminequipsequence.1", gold);
        report(true);
    });
}

// ---- a larger bag ----

void ExtendBagSizeSequence::Run(int32_t bagId, const String& contextName, ResultCallback callback) {
    StartFlow<ExtendBagSizeSequence>(std::move(callback), bagId, contextName);
}
void ExtendBagSizeSequence::PreCheck(ResultCallback report) {
    // Comes before the popup, so that a bag that can't grow is refused instead of offered.
    if (!ItemDeals::CanExtendBag(Team(), _bagId)) return Refuse(report, "code.bagviewcontextequip.5");
    report(true);
}
void ExtendBagSizeSequence::Ask(ResultCallback report) {
    UIExtendBagSizePopup::Show(_contextName, _bagId, [report](UIPopupResult result) { report(result == UIPopupResult::Yes); });
}
/// Only there the player sees what it costs.
void ExtendBagSizeSequence::PostCheck(ResultCallback report) {
    // Finds the cost by the steps taken so far, as the popup does, so what is checked belongs to
    // the step that was shown.
    CheckResources(report, *ItemRows().GetBagExtendCost(ItemDeals::GetBagExtendCnt(Team(), _bagId)));
}
void ExtendBagSizeSequence::Execute(ResultCallback report) {
    Send<GameRequest::ExtendBagSize>(report, {_bagId}, [this](const auto&, int64_t) { return ItemDeals::ExtendBag(Team(), _bagId); });
}

// ---- the lock ----

void LockItemSeqeunce::Run(const String& itemId, bool locked, ResultCallback callback) {
    StartFlow<LockItemSeqeunce>(std::move(callback), itemId, locked);
}
void LockItemSeqeunce::PreCheck(ResultCallback report) {
    // Looked up by id and kept, because Execute writes to this very object. Execute must therefore
    // not run without this step.
    _itemSchema = Team().FindItemById(_itemId);
    if (!_itemSchema) return Refuse(report, "code.lockitemseqeunce.1");
    report(true);
}
void LockItemSeqeunce::Execute(ResultCallback report) {
    Send<GameRequest::LockItem>(report, {_itemId, _locked}, [this](const auto&, int64_t) {
        // The flag is set to what was asked for, not switched over, so asking twice for the same
        // leaves it as it is. The empty deal carries no costs or gains.
        _itemSchema->locked = _locked;
        return Deal();
    }, [report, locked = _locked](const auto&, const auto&) {
        UIAlert::Tell(locked ? "code.lockitemseqeunce.2" : "code.lockitemseqeunce.3");
        report(true);
    });
}

}  // namespace game
