/*
 * Opens the bag's popups and fills in their texts. The static Show functions hand the callback to
 * the popup base, and write something only when a popup came back. In the popup for a stack, the
 * slider and the plus and minus buttons all end in SetAmount, which keeps the chosen count and
 * redraws what depends on it; confirming starts the selling flow with that count and closes with
 * its outcome. The other popups only show numbers and leave the deed to whoever gets the result.
 */
#include "screens/parts/item/BagPopups.h"

#include <algorithm>
#include <cmath>

#include "account/item/ItemDeals.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/parts/item/BagSequences.h"
#include "screens/parts/item/CostList.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIItemSellPopup, labelPrice, listThings)
MEMBERS(UIItemSellWarningPopup, labelWarningMsg)
MEMBERS(UIBagSellPopup, infoItem, sliderAmount, labelAmount, labelMaxAmount, labelPrice, labelSell)
METHODS(UIBagSellPopup, SetSellAmount, IncreaseProgressValue, DecreaseProgressValue, OnSellItem)
MEMBERS(UIExtendBagSizePopup, labelMsg, labelCurBagSize, labelNextBagSize, labelRemainedExtendCount, labelCost)

namespace {

// Whole numbers with separators between the thousands: 12000 reads "12,000".
String Number(int32_t value) { return FormatValue(value).Text("N0"); }

}  // namespace

void UIItemSellPopup::Show(int32_t price, const List<Ptr<ItemSchema>>& things, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemSellPopup>("Ui/Popup/Item/ItemSellPopup", std::move(callback));
    if (!popup) return;
    Write(popup->labelPrice, Number(price));
    if (popup->listThings) popup->listThings->SetSourceList(things).Renew();
}

void UIItemSellWarningPopup::Show(const String& actorName, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIItemSellWarningPopup>("Ui/Popup/Item/ItemSellWarningPopup", std::move(callback)))
        Write(popup->labelWarningMsg, Localizer::LTFormat("code.uiitemsellwarningpopup.2", actorName));
}

// ---- some of a stack ----

void UIBagSellPopup::Show(const Ptr<ItemSchema>& item, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIBagSellPopup>("Ui/Popup/Forge/BagSellPopup", std::move(callback));
    if (!popup) return;
    popup->_item = item;
    if (popup->infoItem) popup->infoItem->SetSource(item);
    Write(popup->labelMaxAmount, Format("/{0:N0}", item->count));
    // Opens with the whole stack chosen. It has to come after _item is set, because SetAmount
    // reads the count and the price from there.
    popup->SetAmount(item->count);
}
/// Halves go to the even number. In single precision, in which the slider is set: 0.35 of 10 is 4.
int32_t UIBagSellPopup::AmountAt(float slider, int32_t count) { return std::max(1, int32_t(std::nearbyint(slider * float(count)))); }

// The slider may stand between two counts. With 10 in the stack, 0.33 becomes 3, and SetAmount
// puts the slider back at 0.3, which gives 3 again.
void UIBagSellPopup::SetSellAmount() { SetAmount(AmountAt(sliderAmount->Value(), _item->count)); }
void UIBagSellPopup::SetAmount(int32_t amount) {
    // The buttons pass one more or one less without looking at the ends; the clamp stops them: 11
    // of 10 stays 10, and 0 becomes 1. The stack must hold at least one, or the bounds would be
    // the wrong way round. The former count is kept for the sound below.
    const int32_t before = std::exchange(_curCount, std::clamp(amount, 1, _item->count));
    if (sliderAmount) sliderAmount->Set(float(_curCount) / float(_item->count));
    // Whether there is room below and above: at 1 of 5 only upwards, at 5 of 5 only downwards, and
    // for a single piece neither.
    ShowEnds(Object(), _curCount > 1, _curCount < _item->count);
    Write(labelAmount, Number(_curCount));
    Write(labelPrice, FormatValue(ItemDeals::PriceOf({_item}, _curCount)).Text("N0"));
    // A stack of one keeps the plain word, though one is all of it.
    Write(labelSell, Localizer::LT(_curCount > 1 && _curCount == _item->count ? "ui.bag.sellall" : "ui.bag.sell"));
    if (before != _curCount) UISoundTable::PlaySound(UISoundType::Drag);
}
void UIBagSellPopup::OnSellItem() {
    // The popup stays until the flow reports, then closes either way: a refusal comes out as No,
    // just like a sale that failed.
    SellItemInBagSequence::Run(_item, _curCount,
                               {this, [this](bool done) { CloseWithResult(done ? UIPopupResult::Yes : UIPopupResult::No); }});
}

// ---- more room ----

void UIExtendBagSizePopup::Show(const String& contextName, int32_t bagId, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIExtendBagSizePopup>("Ui/Popup/Forge/ExtendBagSizePopup", std::move(callback)))
        popup->Init(contextName, bagId);
}
void UIExtendBagSizePopup::Init(const String& contextName, int32_t bagId) {
    const ItemBalanceData& rules = ItemRows();
    const TeamSchema& team = Team();
    // Steps are counted from zero, so the number already taken also finds the cost of the next
    // one. After 3 of 10 steps, cost 3 is read, the size for 4 steps is shown, and 7 remain.
    const int32_t extended = ItemDeals::GetBagExtendCnt(team, bagId), most = rules.GetMaxBagExtendCnt(bagId);
    const GameResources* costs = rules.GetBagExtendCost(extended);
    // Without a next step or a cost for it, no label is written. The check also covers the first
    // cost, which is read below without another look.
    if (extended >= most || !costs || costs->empty()) return;
    Write(labelMsg, Localizer::LTFormat("code.uiextendbagsizepopup.1", Localizer::LT("BagName_" + contextName)));
    Write(labelCurBagSize, Number(team.GetBagSize(bagId)));
    Write(labelNextBagSize, Number(rules.CalcBagSize(bagId, extended + 1)));
    Write(labelRemainedExtendCount, Localizer::LTFormat("code.uiextendbagsizepopup.2", most - extended, most));
    WriteCost(labelCost, (*costs)[0]->point, team.crystal);
}

}  // namespace game
