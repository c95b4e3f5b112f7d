/*
 * Assigns hired mercenaries to the slots of one manor. The chosen slot is kept in _slot; choosing
 * a mercenary works out a whole new slot list from it and sends that to the server. The manor's
 * record changes only when the answer comes, and Renew then rebuilds both lists from the record.
 * The view keeps no list of its own, so anything that changes the slots has to be followed by
 * Renew.
 */
#include "screens/manor/MercenarySlotView.h"

#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "server/AskServer.h"
#include "server/requests/ManorRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ManorDefenseMercenarySlotView, slotList, mercenaryList, stateSome, stateNone)
METHODS(ManorDefenseMercenarySlotView, OnSelectedMercenarySlotListElem, OnSelectedMercenaryListElem, HireSomebody)

/// Each manor has its own.
static ScreenTitle TitleOf(const ScreenState& state) {
    const auto* param = state.Param<ManorDefenseMercenarySlotViewParam>();
    // Without a parameter there is no manor to name, so a general title is used.
    if (!param) return "code.uitopbar.45";
    return Localizer::LTFormat("ui.manor.hands", ManorDefenseDescTool::BuildManorName(param->manorType));
}
static const Screen<ManorDefenseMercenarySlotView> screen({.title = TitleOf, .music = SoundCategory::ManorDefenseView, .hasPurses = false});

Ptr<ManorSchema> ManorDefenseMercenarySlotView::Manor() const { return Team().GetManorDefense()->GetManor(Param()->manorType); }

void ManorDefenseMercenarySlotView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("ManorDefense");
    _slot = 0;
    _hasJustFilled = false;
    // Before Renew, which marks the chosen slot in the list.
    ChooseEmptySlot();
    Renew();
}
void ManorDefenseMercenarySlotView::ChooseEmptySlot() {
    // Takes the first slot that is both empty and unlocked. With [7, 0, 0] and index 1 locked it
    // chooses 2. A value of 0 or less means empty.
    for (int32_t i = 0; i < ManorDefenseRows().mercenarySlotCount; ++i)
        if (Manor()->mercSlots.ValueAt(i) <= 0 && !UIMercenarySlotInfoSource{i}.IsLocked()) return void(_slot = i);
}
void ManorDefenseMercenarySlotView::OnCleanup() { ViewBackgroundManager::Leave(); }

void ManorDefenseMercenarySlotView::Renew() {
    const List<int32_t>& posted = Manor()->mercSlots;
    List<Ptr<UIMercenarySlotInfoSource>> slots = Empty;
    for (int32_t i = 0; i < ManorDefenseRows().mercenarySlotCount; ++i)
        slots.push_back(std::make_shared<UIMercenarySlotInfoSource>(i, posted.ValueAt(i)));
    slotList->SetSourceList(slots).Renew();
    slotList->Select([this](UIMercenarySlotListElem& elem) { return elem.Source()->index == _slot; });

    List<Ptr<UIMercenaryInfoSource>> hands = Empty;
    // Somebody whose data row is missing is left out, and the two states below go by what is left.
    for (const auto& own : Team().GetManorDefense()->mercs)
        if (const MercenaryData* row = own->CachedData()) hands.push_back(std::make_shared<UIMercenaryInfoSource>(row, Param()->manorType));
    mercenaryList->SetSourceList(hands).Renew();
    Show(stateSome, !hands.empty());
    Show(stateNone, hands.empty());
}

void ManorDefenseMercenarySlotView::OnSelectedMercenarySlotListElem(UIMercenarySlotListElem& elem) {
    if (std::exchange(_slot, elem.Source()->index) != _slot) _hasJustFilled = false;
    // A locked slot stays chosen nevertheless; OnSelectedMercenaryListElem refuses to put anybody
    // there.
    if (elem.Source()->IsLocked()) UIAlert::Refuse("code.manordefensemercenaryslotview.1");
}

void ManorDefenseMercenarySlotView::OnSelectedMercenaryListElem(UIMercenaryListElem& elem) {
    // Moves on only for somebody without a slot here. One who already has a slot trades with the
    // chosen one or leaves it, so the choice must stay put.
    if (_hasJustFilled && elem.Source()->Slot() < 0) ChooseEmptySlot();  // whoever names one after the other wants them all
    if (UIMercenarySlotInfoSource{_slot}.IsLocked()) return UIAlert::Refuse("code.manordefensemercenaryslotview.1");
    const int32_t hand = elem.Source()->data->type, before = elem.Source()->Slot();
    const bool leaves = before == _slot, fills = Manor()->mercSlots.ValueAt(_slot) <= 0;
    // Worked out on a copy, so a refused request leaves the manor as it was. With [5, 8, 0] and
    // slot 0 chosen, naming 8 gives [8, 5, 0], naming 5 gives [0, 8, 0], and naming a newcomer 9
    // gives [9, 8, 0].
    List<int32_t> slots = Manor()->mercSlots;
    // The stored list may be shorter than the number of slots. It is widened with zeros and never
    // cut, so that the chosen index exists.
    slots.resize(std::max(slots.size(), size_t(ManorDefenseRows().mercenarySlotCount)));
    // The old place is written first, while slots[_slot] still names whoever has to move there.
    if (before >= 0) slots[before] = leaves ? 0 : slots[_slot];  // two who are here already trade places
    if (!leaves) slots[_slot] = hand;
    AskServer<GameRequest::UpdateMercenarySlot>(
        {Param()->manorType, slots}, [self = Ref<ManorDefenseMercenarySlotView>(this), manor = Manor(), slots, leaves, fills](const auto&) {
        // The record is held by the callback itself, so it is brought up to date even if the view
        // has been closed; what belongs to the view is done only while it exists.
        manor->mercSlots = slots;
        // True just when an empty slot was filled. After a trade, a replacement or a departure the
        // chosen slot stays for the next choice.
        if (self) self->_hasJustFilled = fills;
        UIAlert::Tell(leaves ? "code.uimanordefensemercenaryslotassignpopup.4" : "code.uimanordefensemercenaryslotassignpopup.2");
        NotifierManager::Instance().InvalidateAll();
        const ByItself happens;  // the next one is looked for where this one was
        if (self) self->Renew();
    });
}

/// On the page from which one comes here, as a rule.
void ManorDefenseMercenarySlotView::HireSomebody() {
    ViewLoader& loader = ViewLoader::Instance();
    // If that page is already open further back, its parameter is changed before returning to it,
    // so that it starts with the mercenary list. Otherwise a new page is pushed with the same
    // mode.
    auto* const before = loader.GetViewParam<ManorDefenseViewParam>(ViewType::ManorDefenseView);
    if (before) before->startupMode = "MercenaryList";
    if (before) return loader.BackTo(ViewType::ManorDefenseView);
    const auto param = std::make_shared<ManorDefenseViewParam>();
    param->startupMode = "MercenaryList";
    loader.Push(ViewType::ManorDefenseView, param);
}

}  // namespace game
