/*
 * Opens and fills two bag popups, one that states a sale price and one that offers the next
 * enlargement of a bag. Each static Show opens its popup by path, passes the callback on, and
 * writes labels only if a popup came back. The figures for the enlargement are put together from
 * the balance rules and the team's present state.
 */
#include "screens/item/BagPopups.h"

#include "account/item/ItemDeals.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIItemSellPopup, labelPrice)
MEMBERS(UIExtendBagSizePopup, labelMsg, labelCurBagSize, labelNextBagSize, labelRemainedExtendCount, labelCost)

namespace {

void Write(const Ref<UILabel>& label, const String& text) {
    if (label) label->SetText(text);
}
String Number(int32_t value) { return FormatValue(value).Text("N0"); }

}  // namespace

void UIItemSellPopup::Show(int32_t price, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIItemSellPopup>("Ui/Popup/Item/ItemSellPopup", std::move(callback)))
        Write(popup->labelPrice, Number(price));
}

void UIExtendBagSizePopup::Show(const String& contextName, int32_t bagId, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIExtendBagSizePopup>("Ui/Popup/Forge/ExtendBagSizePopup", std::move(callback)))
        popup->Init(contextName, bagId);
}
void UIExtendBagSizePopup::Init(const String& contextName, int32_t bagId) {
    const ItemBalanceData& rules = *BalanceManager::GetItemBalanceData();
    const TeamSchema& team = Session::Instance().Team();
    // `extended` counts the steps already taken and also looks up the cost of the next one. With 3
    // of at most 10 taken, the cost is asked for with 3, the next size is calculated for 4, and 7
    // remain.
    const int32_t extended = ItemDeals::GetBagExtendCnt(team, bagId), most = rules.GetMaxBagExtendCnt(bagId);
    const GameResources* costs = rules.GetBagExtendCost(extended);
    // Reading the first cost entry below relies on this check.
    if (extended >= most || !costs || costs->empty()) return;
    Write(labelMsg, Localizer::LTFormat("code.uiextendbagsizepopup.1", Localizer::LT("BagName_" + contextName)));
    Write(labelCurBagSize, Number(team.GetBagSize(bagId)));
    Write(labelNextBagSize, Number(rules.CalcBagSize(bagId, extended + 1)));
    Write(labelRemainedExtendCount, Localizer::LTFormat("code.uiextendbagsizepopup.2", most - extended, most));
    Write(labelCost, Number((*costs)[0]->point));
}

}  // namespace game
