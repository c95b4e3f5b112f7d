/*
 * Shows the things that can be worked on at the open bench and lets the player choose one. OnEnter
 * takes the thing worked on before out of the param, opens the tab where it lies, fills the list
 * and selects it. Things gathers what the open tab holds, and Renew puts it into the list. The
 * selection lives in _targetEquip, which the tooltip's buttons act on. GoOnWith writes the id back
 * into the param and hands over to the view, both for a new choice and for going back to the
 * earlier thing.
 */
#include "screens/item/ForgeViewContextCommonEquip.h"

#include <algorithm>

#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/item/BagSequences.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "text/Localizer.h"
#include "ui/TabRow.h"

namespace game {

MEMBERS(ForgeViewToolTipWidget, selectedItemTooltipBySelectMode, selectedItemTooltipPotentialInfo, switcherTooltipPotential, switcherLocked)
METHODS(ForgeViewToolTipWidget, SwitchToPotential, SwitchToNormal, Action, Lock)
MEMBERS(ForgeViewContextCommonEquip, tabEquip, listItem, toolTip, switcherHasItems)
METHODS(ForgeViewContextCommonEquip, ChangeEquipTab, OnSelectedItem, OnUnselectedItem)

// ---- the thing in one's hand ----

void ForgeViewToolTipWidget::Show(const Ptr<ItemSchema>& item) {
    Object().SetActive(true);
    SetSource(item);
    // Each thing that is newly shown starts on the plain side, whichever side was open for the
    // last one.
    Switch(false);
}
void ForgeViewToolTipWidget::Switch(bool isGrown) {
    if (switcherTooltipPotential) switcherTooltipPotential->Switch(isGrown);
}
void ForgeViewToolTipWidget::OnRefresh() {
    if (!Source()) return;
    // The level is raised on a copy, so the company's own thing isn't touched. A thing at level 3
    // whose CachedMaxLevel is 10 shows 3 on one side and 10 on the other.
    const Ptr<ItemSchema> grown = Clone(Source());
    grown->level = Source()->CachedMaxLevel();
    if (selectedItemTooltipBySelectMode) selectedItemTooltipBySelectMode->SetSource(Source(), Param());
    if (selectedItemTooltipPotentialInfo) selectedItemTooltipPotentialInfo->SetSource(grown, Param());
    if (switcherLocked) switcherLocked->Switch(Source()->locked);
}

// ---- the shelf ----

void ForgeViewContextCommonEquip::OnEnter() {
    if (toolTip) {
        toolTip->LockDelegate = [this] { LockItem(); };
        toolTip->ActionDelegate = [this] { ChangeToActionMode(); };
        toolTip->Hide();
    }
    // Taken out of the param but kept here, so that GoOnAsBefore can still return to it when the
    // player goes back without choosing.
    workedOn = std::exchange(Param()->prevContextEquipId, NilId);
    const Ptr<ItemSchema> before = Team().FindItemById(workedOn);
    // Setting the tabs below can call ChangeEquipTab; the flag holds back its Renew, and the list
    // is filled once, when the right tab is open.
    isEntering = true;
    ShowOutfits();
    // Without a wearer the outfit is 0, which opens the "Default" tab unless the bag is chosen
    // below.
    const Ptr<ActorSchema> wearer = before && before->IsEquipped() ? Team().FindActor(before->actorId) : nullptr;
    const auto outfit = EquipPresetIdx(wearer ? wearer->GetItemEquippedPresetIdx(before->_id.View()) : 0);
    if (tabEquip) tabEquip->Init(outfit == EquipPresetIdx::Raid ? "Raid" : outfit == EquipPresetIdx::Pvp ? "Pvp" : "Default");
    // With no earlier thing, the bag opens only if the tab just set has nothing to offer. Things
    // reads the open tab, so this has to come after Init.
    const bool isInBag = before ? !before->IsEquipped() : Things().empty();
    if (tabEquip && isInBag) tabEquip->SetSource("Unequipped");
    isEntering = false;
    Renew();
    // Has to follow Renew, which fills the list that is searched here.
    if (before && listItem) listItem->SelectAndFocus([&before](UIItemListElem& elem) { return elem.Source() == before; });
    Ask();
}
/// Who hasn't been in a raid or a duel has no outfit for it.
void ForgeViewContextCommonEquip::ShowOutfits() {
    if (!tabEquip) return;
    constexpr std::pair<const char*, UnlockId> Outfits[] = {{"Raid", UnlockId::Raid}, {"Pvp", UnlockId::FlagPvpNormal}};
    // Only these two tabs are shown or hidden; the others stay as they are.
    for (const auto& [name, content] : Outfits)
        if (const auto* config = tabEquip->GetTabConfigBySource(name); config && config->gameObject)
            config->gameObject->SetActive(UnlockDescTool::IsUnlocked(int32_t(content)));
    CloseRanks(tabEquip->Object());
}

void ForgeViewContextCommonEquip::OnExit() {
    if (listItem) listItem->Clear();
    _targetEquip = nullptr;
}
void ForgeViewContextCommonEquip::Ask() {
    View()->BackgroundCameraFocusLeft([mode = Ref(this)] {
        // Asked again when the camera has arrived, since a thing may have been chosen while it was
        // moving.
        if (mode && !mode->_targetEquip) mode->View()->ShowNpcSpeech(Localizer::LT("ui.forge.choose"));
    });
}

void ForgeViewContextCommonEquip::ChangeEquipTab(const String&) {
    if (!isEntering) Renew();
}

/// The strongest hero's things come first.
List<Ptr<ItemSchema>> ForgeViewContextCommonEquip::Things() const {
    // Without a tab row everything is treated as the bag, as it is in Renew.
    const String tab = tabEquip ? tabEquip->Source() : String("Unequipped");
    const TeamSchema& team = Team();
    List<Ptr<ItemSchema>> things = Empty;
    const auto add = [this, &things](const Ptr<ItemSchema>& item) {
        // Gaps in an outfit are skipped, and so is whatever the open bench has no work for.
        if (item && View()->HasWorkFor(*item)) things.push_back(item);
    };
    if (tab == "Unequipped") {
        std::ranges::for_each(team.items, add);
        return things;
    }
    const int32_t preset = tab == "Raid"  ? int32_t(EquipPresetIdx::Raid)
                           : tab == "Pvp" ? int32_t(EquipPresetIdx::Pvp)
                                          : int32_t(EquipPresetIdx::Default);
    // Sorted in a list of its own, so the order of the company's heroes isn't disturbed. Equally
    // strong heroes keep that order, because the sort is stable.
    List<Ptr<ActorSchema>> heroes = team.actors;
    std::ranges::stable_sort(heroes, std::ranges::greater(), [](const auto& hero) { return HeroPower::Of(*hero); });
    for (const auto& hero : heroes) std::ranges::for_each(std::as_const(*hero).GetPresetEquips(preset), add);
    return things;
}

void ForgeViewContextCommonEquip::Renew() {
    if (!listItem) return;
    const EquipFilterContext order;
    const bool isBag = !tabEquip || tabEquip->Source() == "Unequipped";
    // The bag is sorted by the filter's default order. Outfits get no sorter, as it would undo the
    // order by hero that Things has made.
    listItem->customSorter = isBag ? UIEquipFilterPopup::EquipSorter(order, ViewType::NoView) : nullptr;
    listItem->postProcessor = [](UIItemListElem& elem) { elem.SetTagActive("Lock", elem.Source() && elem.Source()->locked); };
    const List<Ptr<ItemSchema>> things = Things();
    listItem->SetSourceList(things).Renew();
    if (switcherHasItems) switcherHasItems->Switch(!things.empty());
}

/// What is chosen stays so.
void ForgeViewContextCommonEquip::OnAccountChanged() {
    // Compares which things there are and in what order, not what has changed within them; if
    // nothing came, went or moved, the list is left alone.
    if (!listItem || listItem->Sources() == Things()) return;
    // Kept aside because filling the list anew may unselect the thing and so empty _targetEquip.
    // If it has gone meanwhile, nothing matches and nothing is selected.
    const Ptr<ItemSchema> chosen = _targetEquip;
    Renew();
    if (chosen) listItem->Select([&chosen](UIItemListElem& elem) { return elem.Source() == chosen; });
}

void ForgeViewContextCommonEquip::OnSelectedItem(UIItemListElem& elem) {
    _targetEquip = elem.Source();
    if (toolTip) toolTip->Show(_targetEquip);
    View()->HideNpcSpeech();
}
void ForgeViewContextCommonEquip::OnUnselectedItem(UIItemListElem& elem) {
    // When another thing has been chosen already, the farewell of the old one may come late; it
    // must not clear the new choice or hide its tooltip.
    if (_targetEquip != elem.Source()) return;
    _targetEquip = nullptr;
    if (toolTip) toolTip->Hide();
}

void ForgeViewContextCommonEquip::LockItem() {
    if (!_targetEquip) return;
    LockItemSeqeunce::Run(_targetEquip->_id, !_targetEquip->locked, {this, [this](bool done) {
        if (!done) return;
        if (toolTip) toolTip->Refresh();
        // The lock mark is set by the postProcessor from Renew, so it has to run again. The list
        // itself isn't renewed, and the choice stays.
        listItem->PostProcessAllElems();
        listItem->RefreshAllTagsOfElems();
    }});
}
void ForgeViewContextCommonEquip::ChangeToActionMode() {
    if (_targetEquip) GoOnWith(*_targetEquip);
}
bool ForgeViewContextCommonEquip::GoOnAsBefore() {
    const Ptr<ItemSchema> item = Team().FindItemById(workedOn);
    // False when the thing has been used up or has no work left here; CheckWhenBack then decides
    // as usual.
    if (!item || !View()->HasWorkFor(*item)) return false;
    GoOnWith(*item);
    return true;
}
void ForgeViewContextCommonEquip::GoOnWith(const ItemSchema& item) {
    // Has to be written before WorkOn, which leads back to a mode that looks for its thing there
    // through TakeTarget.
    Param()->prevContextEquipId = item._id;
    View()->WorkOn(item);
}

}  // namespace game
