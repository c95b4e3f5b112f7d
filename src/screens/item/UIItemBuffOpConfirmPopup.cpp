/*
 * Lets the player choose between the option a thing has and the one it was offered. Show puts both
 * side by side, working out which position changed, and sets the hints for equal or weaker offers
 * from what the two panels then hold. Either button goes through Decide, which closes the popup
 * with Ok once the sequence reports success. SettleAll builds on that Ok to go from one waiting
 * thing to the next.
 */
#include "screens/item/UIItemBuffOpConfirmPopup.h"

#include <algorithm>

#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "screens/item/ItemGrowthSequences.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIItemBuffOpConfirmPopup, itemInfo, oldBuffOpInfo, newBuffOpInfo, incMileageLabel, switcherIsSame, switcherIsOldBetter)
METHODS(UIItemBuffOpConfirmPopup, KeepOld, TakeNew)

namespace {

bool IsPending(const ItemSchema& item) { return item.opChange && !item.opChange->changedOps.IsNull(); }

void ShowOption(const Ref<UIItemBuffOpInfo>& info, const Ptr<ItemSchema>& item, int32_t position) {
    const int32_t* wanted = item->ops.At(position);
    const List<ItemBuffOpResultData> options = ItemSchemaUtil::BuildBuffOps(*item);
    // An item holds bare numbers, so the option is found by the value it matches at this position.
    // Without a match the panel gets no source, and the comparisons below then answer no.
    const auto option = std::ranges::find_if(options, [&](const ItemBuffOpResultData& one) {
        int32_t value = 0;
        return wanted && one.TryGetMatchedOpVal(*item, value) && value == *wanted;
    });
    if (!info || option == options.end()) return;
    const auto about = std::make_shared<UIItemBuffOpInfoParam>();
    about->itemSchema = item;
    info->SetSource(std::make_shared<ItemBuffOpResultData>(*option), about);
}

/// To the player's eye.
bool IsSame(const Ref<UIItemBuffOpInfo>& one, const Ref<UIItemBuffOpInfo>& other) {
    if (!one || !other || !one->Source() || !other->Source()) return false;
    const ItemBuffOpResultData &a = *one->Source(), &b = *other->Source();
    // Compares the written amounts, not the raw ones: two that differ only beyond what the text
    // shows count as the same.
    return a.abilityType == b.abilityType &&
           ItemDescTool::BuildItemBuffOpAmount(a.abilityType, a.amount) == ItemDescTool::BuildItemBuffOpAmount(b.abilityType, b.amount);
}

/// Different traits are a matter of taste.
bool IsWeaker(const Ref<UIItemBuffOpInfo>& one, const Ref<UIItemBuffOpInfo>& other) {
    if (!one || !other || !one->Source() || !other->Source()) return false;
    return one->Source()->abilityType == other->Source()->abilityType && one->Source()->amount < other->Source()->amount;
}

}  // namespace

// The item must have a pending change, as `opChange` is read without a check; SettleAll makes sure
// of that with IsPending.
void UIItemBuffOpConfirmPopup::Show(const Ptr<ItemSchema>& item, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemBuffOpConfirmPopup>("Ui/Popup/Item/ItemBuffOpConfirmPopup", std::move(callback));
    if (!popup) return;
    popup->_item = item;
    if (popup->itemInfo) popup->itemInfo->SetSource(item);
    // The offer is put on a copy, so the player's own item keeps its options until he has decided.
    const Ptr<ItemSchema> after = Clone(item);
    after->ops = item->opChange->changedOps;
    const int32_t tried = item->opChange->lastTargetIdx;
    // -1 means that no position was recorded, so the first difference is taken: {5, 7, 9} against
    // {5, 8, 9} gives 1.
    const int32_t changed = tried != -1 ? tried : int32_t(std::ranges::mismatch(item->ops, after->ops).in1 - item->ops.begin());
    ShowOption(popup->oldBuffOpInfo, item, changed);
    ShowOption(popup->newBuffOpInfo, after, changed);
    const bool isSame = IsSame(popup->oldBuffOpInfo, popup->newBuffOpInfo);
    Switch(popup->switcherIsSame, isSame);
    // The new one goes first: the question is whether it is weaker than the old.
    Switch(popup->switcherIsOldBetter, IsWeaker(popup->newBuffOpInfo, popup->oldBuffOpInfo));
    // Where there is something to choose, only whoever keeps the old one comes closer.
    Write(popup->incMileageLabel, item->opChange->useMileage
                                      ? Localizer::LT("code.uiitembuffopconfirmaskpopup.2")
                                      : Localizer::LTFormat(isSame ? "code.uiitembuffopconfirmaskpopup.1" : "ui.forge.keepold",
                                                            ItemRows().itemOpChangeData->failureMileage));
}

// When the sequence isn't done, the popup stays open and the choice can be made again.
void UIItemBuffOpConfirmPopup::Decide(bool changeToNewOp) {
    ConfirmItemOpSequence::Run(_item, changeToNewOp, {this, [this](bool done) {
        if (done) Ok();
    }});
}

void UIItemBuffOpConfirmPopup::SettleAll() {
    const TeamSchema& team = Team();
    // A copy, because the gear worn in the heroes' presets is added to it. A thing in two presets
    // may stand here twice, which does no harm as only the first pending one is used.
    List<Ptr<ItemSchema>> items = team.items;
    for (const auto& hero : team.actors)
        for (const auto& worn : hero->GetAllPresetEquips()) items.push_back(worn);
    const auto pending = std::ranges::find_if(items, [](const auto& item) { return IsPending(*item); });
    if (pending == items.end()) return;
    // Each Ok starts a new search from the beginning, so a settled thing must no longer be pending
    // by then, or it would be asked about again.
    Show(*pending, [](UIPopupResult result) {
        if (result == UIPopupResult::Ok) SettleAll();  // one that can't open, or that goes with its view, ends the search
    });
}

}  // namespace game
