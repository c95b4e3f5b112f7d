/*
 * Shows how far an item is worn, by option changes or by potential, and starts its mending. Show
 * stores the item and the kind of wear before it calls Init, which picks the record and the rules
 * by that kind and fills the labels, bar and switchers. OnChargeBtn runs the sequence for the same
 * kind and closes the popup with Ok once that reports success. Init and the button both ask
 * IsWhole whether there is anything to mend.
 */
#include "screens/item/UIItemDurChargePopup.h"

#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/parts/item/UIItemInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIItemDurChargePopup, infoItem, curDurLabel, maxDurLabel, remainedChargeCntLabel, pointRewardCostLabel, barDur, canChargeSwitcher,
        switcherIsByPotential)
METHODS(UIItemDurChargePopup, OnChargeBtn)

void UIItemDurChargePopup::Show(const Ptr<ItemSchema>& item, Wear wear, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemDurChargePopup>("Ui/Popup/Item/ItemDurChargePopup", std::move(callback));
    if (!popup) return;
    popup->_item = item;
    popup->_wear = wear;
    if (popup->infoItem) popup->infoItem->SetSource(item);
    popup->Init();
}

bool UIItemDurChargePopup::IsWhole(const ItemSchema& item, Wear wear) {
    // Generic, so that one body serves both records and both sets of rules. An item without a
    // record has never been worn and counts as whole.
    const auto isWhole = [](const auto& record, const auto& rules) {
        return !record || record->dur == -1 || record->dur >= rules.maxDurability;  // -1: never used
    };
    return wear == Wear::ByPotential ? isWhole(item.potenEnc, *ItemRows().itemPotentialEnchantData)
                                     : isWhole(item.opChange, *ItemRows().itemOpChangeData);
}

void UIItemDurChargePopup::Init() {
    const ItemBalanceData& rules = ItemRows();
    // The last three fields have no starting value: `read` has to run before any of them is used.
    // Without a record `dur` stays -1 and `charged` 0.
    struct {
        int32_t dur = -1, charged = 0, most, mostCharges;
        const GameResources* costs;
    } now;
    const auto read = [&now](const auto& record, const auto& data) {
        if (record) now.dur = record->dur, now.charged = record->chargeCnt;
        now.most = data.maxDurability;
        now.mostCharges = data.maxDurabilityChargeCnt;
        // Points into the balance data instead of copying the costs.
        now.costs = &data.durabilityChargeCosts;
    };
    if (_wear == Wear::ByPotential) read(_item->potenEnc, *rules.itemPotentialEnchantData);
    else read(_item->opChange, *rules.itemOpChangeData);
    // Has to follow `read`, which supplies `most`. With a maximum of 100 an unused item then shows
    // 100 of 100 and a full bar, not -1.
    if (now.dur == -1) now.dur = now.most;  // never used
    const bool isWhole = IsWhole(*_item, _wear);
    Switch(switcherIsByPotential, _wear == Wear::ByPotential);

    const auto write = [](const Ref<UILabel>& label, const String& text) { Write(label, text); };
    write(curDurLabel, Format("{0}", now.dur));
    write(maxDurLabel, Format("{0}", now.most));
    // Without a maximum there is nothing to divide by, and the bar stays empty.
    if (barDur) barDur->Set(now.most > 0 ? float(now.dur) / float(now.most) : 0);
    // With 3 of 5 charges used, the text gets 2 and 5. A whole item says so instead.
    write(remainedChargeCntLabel, isWhole ? Localizer::LT("ui.forge.whole")
                                          : Localizer::LTFormat(_wear == Wear::ByPotential ? "code.uiitempotenencdurchargepopup.1"
                                                                                           : "code.uiitemopdurchargepopup.1",
                                                                now.mostCharges - now.charged, now.mostCharges));
    write(pointRewardCostLabel, Format("{0:N0}", GameResourceDataUtil::GetTotalPointCost(*now.costs, GameResourceType::Crystal)));
    // Three things are needed at once: some wear, a charge that is left, and costs the team can
    // pay now.
    if (canChargeSwitcher)
        canChargeSwitcher->Switch(!isWhole && now.charged < now.mostCharges &&
                                  GameResourceDataUtil::CanPayCosts(*now.costs, Team(), Now()));
}

void UIItemDurChargePopup::OnChargeBtn() {
    if (IsWhole(*_item, _wear)) return UIAlert::Refuse("ui.forge.whole");
    // On false the popup stays open with the numbers that Init wrote.
    const OwnedCallback<bool> mended{this, [this](bool done) {
        if (done) Ok();
    }};
    if (_wear == Wear::ByPotential) ChargeItemPotenEncDurSequence::Run(_item, mended);
    else ChargeItemOpDurSequence::Run(_item, mended);
}

}  // namespace game
