/*
 * Runs the bag screen and holds what its tabs have in common. The view passes account changes, the
 * back button and requests for a certain tab to whichever tab is open, and the tab answers through
 * virtual methods. The shared tab code keeps a choice across tab changes, picks a neighbour when
 * the chosen thing is gone, and shows how full the bag is. Tabs set the list's kind filters when
 * they renew it, and the bag's id is read from those, so a list has to be renewed before the bag
 * size is refreshed.
 */
#include "screens/item/BagView.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/item/ItemDeals.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/item/BagSequences.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UINpcSpeech.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(BagView, tabMenu, npcSpeech, switcherVisibleUi)
METHODS(BagView, OnClickModel)
MEMBERS(BagViewContext, tabFilter, listItem, labelBagSize, switcherHasFilterItem, switcherIsInfinityBagSize, switcherCanExtend,
        switcherIsFromElsewhere)
MAY_LACK(BagViewContext, switcherIsInfinityBagSize)
METHODS(BagViewContext, ChangeFilter, OnSelectedItem, OnUnselectedItem, ExtendBagSize)

static const Screen<BagView> screen({.title = "code.uitopbar.32", .music = SoundCategory::HeroView, .keepsLines = true});

void BagView::OnStartup() {
    *BagViewParam::changeMode = [view = Ref<BagView>(this)](const String& mode) {
        // The callback is stored outside the view, so it holds a Ref and tests it. OnCleanup takes
        // it away again.
        if (!view) return;
        UIPopupBase::CloseAllPopup();  // whoever is led here from above the bag wants to see it
        view->ChangeMode(mode);
    };
    // The start tab is taken out of the parameter here, and OnCleanup writes back the one open at
    // the end, so the screen returns to it.
    if (tabMenu) tabMenu->Init(std::exchange(Param()->startupMode, Empty));
    ViewBackgroundManager::Instance().ChangeBackground("Bag", [] {
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        const auto place = [&stage](int32_t spot, const Ptr<ActorSchema>& who) {
            stage.CreateActor(spot, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        };
        place(0, RozoAndPetUtil::CreateRozoActorSchema());
        place(1, RozoAndPetUtil::CreatePetActorSchema());
    });
    if (npcSpeech) npcSpeech->Begin(Localizer::LT("code.bagview.6"));
    AccountChanges::Instance().Told.Add(this, [this](uint32_t parts) {
        // A change of nothing but seen marks leaves the lists as they are. If Seen comes together
        // with another part, the values differ and the tab is told.
        if (parts == uint32_t(AccountPart::Seen)) return;
        if (auto* tab = GetCurrentViewContext<BagViewContext>()) tab->OnAccountChanged();
    });
}

void BagView::OnCleanup() {
    AccountChanges::Instance().Told.RemoveAllOf(this);
    *BagViewParam::changeMode = nullptr;
    if (tabMenu) Param()->startupMode = tabMenu->Source();
    ViewBackgroundManager::Leave();
}

void BagView::CheckWhenBack(Func<void(bool)> callback) {
    auto* tab = GetCurrentViewContext<BagViewContext>();
    // True lets the screen close. A tab whose GoBack returns true has used up the press itself, as
    // the equipment tab does when it ends selling.
    callback(!tab || !tab->GoBack());
}

void BagView::ChangeMode(const String& mode) {
    if (!tabMenu) return;
    auto* open = GetCurrentViewContext<BagViewContext>();
    // A tab that is open already isn't entered again, so it has to be asked to show what is
    // wanted.
    if (open && tabMenu->Source() == mode) open->ShowWanted();
    else tabMenu->SetSourceOnly(mode);
}
void BagView::SetUiVisible(bool visible) { Switch(switcherVisibleUi, visible); }
void BagView::OnClickModel() { ViewBackgroundManager::Instance().PlayGesture(RozoAndPetUtil::RozoRaceType); }

// ---- what all tabs share ----

void BagViewContext::OnStartup() {
    _chosen = nullptr;
    // Tabs are objects of their own and write into shared parameters, so just the active one may
    // remember its state. The subscription lasts until OnCleanup replaces it.
    beforeCleanup = ViewLoader::Instance().onBeforeCleanupView.Add([self = Ref<BagViewContext>(this)](ViewBase&) {
        if (self && self->Object().IsActive()) self->Remember();
    });
}

void BagViewContext::KeepChoice() {
    // With several chosen at once there is no single thing to return to, so leaving while selling
    // keeps none.
    _chosen = listItem && listItem->SelectMode() == UIListSelectMode::SingleSelect ? listItem->Source() : nullptr;
}
void BagViewContext::ChooseAgain() {
    // The kept thing may be gone by now or lie under another chip, and then nothing is chosen.
    if (_chosen && listItem && listItem->FilteredSources().Contains(_chosen))
        listItem->SelectAndFocus([this](UIItemListElem& elem) { return elem.Source() == _chosen; });
}

// Notes where the thing lay in the filtered list, renews, and looks it up again. `id` is taken by
// value because callers read it from the selected element, which `renew` lets go of.
void BagViewContext::ChooseOrNext(String id, const Func<void()>& renew) {
    const auto placeOf = [&id](const List<Ptr<ItemSchema>>& things) {
        return size_t(std::ranges::find(things, id, &ItemSchema::_id) - things.begin());
    };
    // A copy is needed, since `renew` replaces the list's contents.
    const List<Ptr<ItemSchema>> before = listItem->FilteredSources();
    renew();
    const List<Ptr<ItemSchema>> now = listItem->FilteredSources();
    // A thing that isn't found gets the size of the list as its place, which the next lines use as
    // the sign for missing.
    const size_t gone = placeOf(before), place = placeOf(now);
    if (now.empty() || (place == now.size() && gone == before.size())) return;
    // If B is sold from A, B, C, its old place 1 now holds C. If C is sold instead, place 2 is
    // past the end of A, B and is cut to 1, so B is chosen.
    const Ptr<ItemSchema> chosen = now[std::min(place < now.size() ? place : gone, now.size() - 1)];
    listItem->SelectAndFocus([&chosen](UIItemListElem& elem) { return elem.Source() == chosen; });
}

// The first kind filter stands for the whole tab, so the kinds listed together should belong to
// one bag. Without a list or filters the id is 0.
int32_t BagViewContext::BagId() const {
    return !listItem || listItem->kindTypeFilters.empty() ? 0 : ItemRows().GetBagIdByItemKindType(listItem->kindTypeFilters[0]);
}

void BagViewContext::RefreshBagSize() {
    const TeamSchema& team = Team();
    // A size of -1 means a bag without limit: the count is hidden and the infinity switcher turned
    // on.
    const int32_t bag = BagId(), size = team.GetBagSize(bag);
    if (labelBagSize) {
        labelBagSize->Object().SetActive(size != -1);
        labelBagSize->SetText(Format("{0:N0}/{1:N0}", team.CountItemByBagId(bag), size));
    }
    Switch(switcherIsInfinityBagSize, size == -1);
    Switch(switcherCanExtend, ItemDeals::CanExtendBag(team, bag));
}

/// Two tabs are known to players by the name of the bag that they look into.
void BagViewContext::ExtendBagSize() {
    const String name = GetName() == "Emoticon" ? String("Material") : GetName();
    ExtendBagSizeSequence::Run(BagId(), name, {this, [this](bool done) {
        if (done) RefreshBagSize();
    }});
}

}  // namespace game
