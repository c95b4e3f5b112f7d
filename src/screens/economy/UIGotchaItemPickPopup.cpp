/*
 * Lets the player fill a fixed number of places per rarity with wished items, each with a hero if
 * the item allows it, and stores the result. Init copies the stored wishes onto three shelves and
 * builds the list of candidates, which the two tab rows filter through `kind` and `rarity`. Clicks
 * change the copies on the shelves, and the views and "Selected" tags are refreshed from there.
 * Save joins the shelves again and sends them only if they differ from what is stored. It runs
 * before closing, before leaving for the hero view, and from the close callback if the popup
 * wasn't asked.
 */
#include "screens/economy/UIGotchaItemPickPopup.h"

#include <algorithm>
#include <utility>

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/GotchaIDUtil.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/TabRow.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIGotchaItemPickUnitListElem, infoItem, sprFrame, texHero, switcherIsEmpty, switcherCanSelectHero)
METHODS(UIGotchaItemPickUnitListElem, OnSelectActorBtn)
MEMBERS(UIGotchaItemPickUnitList)
MEMBERS(UIGotchaItemPickPopup, listT6Units, listT4Units, listT8Units, tabRarityFilter, tabKindTypeFilter, listCandidateItem,
        switcherIsCandidateListEmpty)
METHODS(UIGotchaItemPickPopup, OnRarityTabFilter, OnKindTypeTabFilter, OnCandidateItemSelected, OnUnitSelected, MoveToHeroView)

namespace {

bool IsFree(const Ptr<GotchaItemPickUnitSchema>& place) { return place->IsEmpty(); }

// The names are compared as text with `kind` and with the sources of the tabs, so they have to
// match the list in ShowKinds. The three kinds of armor share one tab. An item of another kind
// becomes "None", which has no tab in that list.
const char* KindOf(int32_t itemType) {
    const ItemData* item = RowOf::Item(itemType);
    switch (ItemKindType(item ? item->kindType : 0)) {
        case ItemKindType::NormalWeapon:
            return "NormalWeapon";
        case ItemKindType::BodyArmor:
        case ItemKindType::HeadArmor:
        case ItemKindType::SubArmor:
            return "Armor";
        case ItemKindType::Accessory:
            return "Accessory";
        case ItemKindType::Treasure:
            return "Treasure";
        case ItemKindType::ExcWeapon:
            return "ExcWeapon";
        case ItemKindType::RuneMain:
            return "RuneMain";
        case ItemKindType::RuneSub:
            return "RuneSub";
        default:
            return "None";
    }
}

// Builds an item for display alone, one piece at level 1, since a wish holds just type and rarity.
Ptr<GameResourceData> Shown(int32_t itemType, int32_t rarity) {
    const auto item = std::make_shared<ItemSchema>();
    item->type = itemType;
    item->rarity = rarity;
    item->level = item->count = 1;
    return GameResourceDataUtil::MakeItemReward(item);
}

}  // namespace

// ---- a wish ----

bool UIGotchaItemPickUnitListElem::CanSelectHero(int32_t itemType) {
    const ItemData* item = RowOf::Item(itemType);
    // One filled list of heroes is enough, whether it comes from a bonus, a rune or an elStone
    // requirement.
    return item && (!item->heroBonusTypes.empty() || !item->runeReqHeroTypes.empty() || !item->elStoneReqHeroTypes.empty());
}

void UIGotchaItemPickUnitListElem::OnRefresh() {
    if (!Source()) return;
    const GotchaItemPickUnitSchema& unit = *Source();
    Switch(switcherIsEmpty, unit.IsEmpty());
    Switch(switcherCanSelectHero, !unit.IsEmpty() && CanSelectHero(unit.itemType));
    if (infoItem) infoItem->Object().SetActive(!unit.IsEmpty());
    if (infoItem && !unit.IsEmpty()) infoItem->SetSource(Shown(unit.itemType, unit.rarity));
    // Hero 0 means nobody; the picture is then taken away, or a reused element would keep the
    // former face.
    if (texHero) texHero->SetPicture(unit.hero != 0 ? OwnLook::Face(unit.hero) : nullptr);
}

/// For whom it is to be made; whoever stands there goes again.
void UIGotchaItemPickUnitListElem::OnSelectActorBtn() {
    if (!Source()) return;
    // The exchange clears the hero and tells whether there was one. With hero 7 the click leaves 0
    // and ends here; with 0 it goes on to the selection.
    if (std::exchange(Source()->hero, 0) != 0) return Refresh();
    UIItemActorCardSelectionPopup::Show(ItemSchemaUtil::FindBonusHeroes(Source()->itemType),
                                        [self = Ref<UIGotchaItemPickUnitListElem>(this)](int32_t race) {
        // The choice comes later, when the element may be gone or without a source. Race 0 is no
        // choice and leaves the wish as it is.
        if (!self || race == 0 || !self->Source()) return;
        self->Source()->hero = race;
        self->Refresh();
    }, UIItemActorCardSelectionPopup::TitleFor(Source()->itemType));
}

// ---- the deck ----

void UIGotchaItemPickPopup::Show(int32_t gotchaId, UIPopupCallback callback) {
    // Signposts lead away from here without asking the popup.
    const auto opened = std::make_shared<Ref<UIGotchaItemPickPopup>>();
    // The callback needs the popup, which is known only once Show has returned, so both share the
    // holder `opened`. `isSaved` tells it that CheckWhenClose has already done the saving.
    auto* popup = UIPopupBase::Show<UIGotchaItemPickPopup>("Ui/Popup/Gotcha/GotchaItemPickPopup", [opened, callback](UIPopupResult result) {
        if (*opened && !(*opened)->isSaved) (*opened)->Save([] {});
        if (callback) callback(result);
    });
    if (!popup) return;
    *opened = popup;
    popup->Init(gotchaId);
}

void UIGotchaItemPickPopup::Init(int32_t id) {
    initialGotchaId = id;
    gotchaId = GotchaIDUtil::GetItemPickId(id);
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    if (!gotcha) return;
    // This order is also the order of saving: the places of rarity 6 first, then 4, then 8.
    shelves = {{{6, listT6Units}, {4, listT4Units}, {8, listT8Units}}};
    // Where the rows have changed since, wishes move to the places of their rarity, and what is too much is left out.
    const Ptr<GotchaItemPickSchema> stored = Team().FindGotchaItemPick(gotchaId);
    const auto places = size_t(gotcha->itemPickNum);
    // A stored list of exactly the present size is read by position, otherwise by rarity. With 3
    // places per shelf that size is 9.
    const bool isAsBefore = stored && stored->units.size() == places * shelves.size();
    for (size_t i = 0; i < shelves.size(); ++i) {
        Shelf& shelf = shelves[i];
        // By position, k / places names the shelf: with 3 places, unit 4 belongs to 4 / 3 = 1, the
        // shelf of rarity 4. Empty units keep their position this way. The units are cloned, so
        // that clicks don't touch the team's record, against which Save compares. Empty units then
        // fill each shelf up to `places`. With 0 places the size check fails first, so nothing is
        // divided by zero.
        for (size_t k = 0; stored && k < stored->units.size() && shelf.units.size() < places; ++k)
            if (const auto& unit = stored->units[k];
                isAsBefore ? k / places == i : unit && !unit->IsEmpty() && unit->rarity == shelf.rarity)
                shelf.units.push_back(Clone(unit));
        while (shelf.units.size() < places) shelf.units.push_back(std::make_shared<GotchaItemPickUnitSchema>());
    }
    RefreshUnits();

    GameResources candidates = Empty;
    for (const auto& unit : GotchaDataUtil::GetRewardGensFromGotchaData(*gotcha)) {
        const Ptr<ItemSchema> item = unit && unit->item ? RewardGenDataUtil::ToItemSchema(*unit) : nullptr;
        // Things of a rarity without a shelf are left out here, and OnCandidateItemSelected relies
        // on that.
        if (item && ShelfOf(item->rarity)) candidates.push_back(GameResourceDataUtil::MakeItemReward(item));
    }
    engine::Sort(candidates, [](const auto& a, const auto& b) { return a->item->rarity > b->item->rarity; });
    if (listCandidateItem) {
        // The filter reads `kind` and `rarity` whenever the list is renewed, so a tab needs only
        // to set its field and call RenewCandidates.
        listCandidateItem->customFilter = [this](const GameResources& all) {
            GameResources shown = Empty;
            for (const auto& one : all)
                if (kind == KindOf(one->item->type) && (rarity == 0 || rarity == one->item->rarity)) shown.push_back(one);
            return shown;
        };
        listCandidateItem->postProcessor = [this](UIGameResourceListElem& elem) {
            // The shelves are searched each time the tag is asked, so after a change refreshing
            // the tags is enough and the list keeps its elements.
            elem.SetTagActivator("Selected", [this, &elem] { return elem.Source() && FindUnit(elem.Source()->item->type) != nullptr; });
            elem.RefreshTags();
        };
        listCandidateItem->SetSourceList(candidates);
    }
    ShowKinds(candidates);
    rarity = 0;
    if (tabRarityFilter) tabRarityFilter->Init(rarity);
    if (tabKindTypeFilter) tabKindTypeFilter->Init(kind);
    // This renews the list for the first time, so filter, source and both fields have to be set
    // before it.
    OnKindTypeTabFilter(kind);
}

/// Only those that the deck has. One alone is no choice.
void UIGotchaItemPickPopup::ShowKinds(const GameResources& candidates) {
    // Stays in force if there is no tab row or no tab has a candidate.
    kind = "NormalWeapon";
    if (!tabKindTypeFilter) return;
    List<const UITabConfig<String>*> found = Empty;
    for (const char* one : {"NormalWeapon", "Armor", "Accessory", "Treasure", "ExcWeapon", "RuneMain", "RuneSub"}) {
        const auto* tab = tabKindTypeFilter->GetTabConfigBySource(one);
        if (!tab || !tab->gameObject) continue;
        const bool has =
            std::ranges::any_of(candidates, [one](const auto& thing) { return std::string_view(KindOf(thing->item->type)) == one; });
        tab->gameObject->SetActive(has);
        if (has) found.push_back(tab);
    }
    if (!found.empty()) kind = found[0]->type;
    // Its kind is already chosen above, so hiding the last tab doesn't change what the list shows.
    if (found.size() == 1) found[0]->gameObject->SetActive(false);
    CloseRanks(tabKindTypeFilter->Object());
}

UIGotchaItemPickPopup::Shelf* UIGotchaItemPickPopup::ShelfOf(int32_t rarity) {
    const auto shelf = std::ranges::find(shelves, rarity, &Shelf::rarity);
    return shelf == shelves.end() ? nullptr : &*shelf;
}

void UIGotchaItemPickPopup::RefreshUnits() {
    for (const Shelf& shelf : shelves)
        if (shelf.list) shelf.list->SetSourceList(shelf.units).Renew();
}

void UIGotchaItemPickPopup::OnKindTypeTabFilter(const String& wanted) {
    kind = wanted;
    RenewCandidates();
}
void UIGotchaItemPickPopup::OnRarityTabFilter(int32_t wanted) {
    rarity = wanted;
    RenewCandidates();
}
void UIGotchaItemPickPopup::RenewCandidates() {
    if (!listCandidateItem) return;
    listCandidateItem->Renew();
    // Counts what the filter has let through, so it has to follow Renew; before, it would judge by
    // the former tab.
    if (switcherIsCandidateListEmpty) switcherIsCandidateListEmpty->Switch(listCandidateItem->FilteredSourceCount() == 0);
}

// Searches all shelves by type alone. As a click on a wished item empties its place, a type can't
// be added a second time.
Ptr<GotchaItemPickUnitSchema> UIGotchaItemPickPopup::FindUnit(int32_t itemType) const {
    for (const Shelf& shelf : shelves)
        for (const auto& unit : shelf.units)
            if (unit->itemType == itemType) return unit;
    return nullptr;
}

/// In, or out again.
void UIGotchaItemPickPopup::OnCandidateItemSelected(UIGameResourceListElem& elem) {
    const ItemSchema& item = *elem.Source()->item;
    if (const auto unit = FindUnit(item.type)) {
        unit->SetEmpty();
    } else {
        // ShelfOf can't be null here, since Init admitted only candidates whose rarity has a
        // shelf.
        Units& places = ShelfOf(item.rarity)->units;
        const auto free = std::ranges::find_if(places, IsFree);
        // With all places of this rarity taken, the click changes nothing; an older wish is not
        // pushed out.
        if (free == places.end()) return UIAlert::Refuse("code.uigotchaitempickpopup.2", ItemDescTool::BuildItemRarityName(item.rarity));
        (*free)->itemType = item.type;
        (*free)->rarity = item.rarity;
        (*free)->hero = 0;
    }
    RefreshUnits();
    listCandidateItem->RefreshAllTagsOfElems();
}

/// Out again. A free place shows what could stand there.
void UIGotchaItemPickPopup::OnUnitSelected(UIGotchaItemPickUnitListElem& elem) {
    if (!elem.Source()) return;
    if (elem.Source()->IsEmpty()) {
        // The rarity is taken from the shelf that holds the unit, not from the unit, which is
        // empty.
        for (const Shelf& shelf : shelves)
            if (shelf.units.Contains(elem.Source()) && tabRarityFilter) tabRarityFilter->SetSourceOnly(shelf.rarity);
        return;
    }
    elem.Source()->SetEmpty();
    // Only this place has changed, so its own refresh is enough; the candidate's tag has to follow
    // separately.
    elem.Refresh();
    if (listCandidateItem) listCandidateItem->RefreshAllTagsOfElems();
}

void UIGotchaItemPickPopup::Save(const Func<void()>& then) {
    // Empty places are sent too. The list therefore has the full size, and the next Init can read
    // it by position.
    Units units = Empty;
    for (const Shelf& shelf : shelves) units.insert(units.end(), shelf.units.begin(), shelf.units.end());
    const Ptr<GotchaItemPickSchema> stored = Team().FindGotchaItemPick(gotchaId);
    const auto same = [](const auto& a, const auto& b) {
        return a->itemType == b->itemType && a->rarity == b->rarity && a->hero == b->hero;
    };
    // Lists of different length are never equal, so wishes that Init has moved to a new number of
    // places are sent even without a click. If nothing is stored, shelves without a wish count as
    // unchanged.
    const bool isUnchanged = stored ? std::ranges::equal(stored->units, units, same) : std::ranges::all_of(units, IsFree);
    if (isUnchanged) return then();
    // `then` runs whatever the result is, so a failed save doesn't keep the popup open or block
    // the way to the hero view.
    SetGotchaItemPickUnitSequence::Run(gotchaId, units, [then](bool) { then(); });
}

void UIGotchaItemPickPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Set before saving, so that the close callback doesn't save a second time. The answer waits
    // until Save is through.
    isSaved = true;
    Save([answer] { answer(true); });
}

/// To look at somebody before wishing for him. The popup is open again on the way back.
void UIGotchaItemPickPopup::MoveToHeroView() {
    if (!ViewLoader::Instance().CanShow(ViewType::HeroView)) return ViewLoader::Instance().Push(ViewType::HeroView);  // says so
    // Keeps the id that Show was given, not the translated one, because Init translates it again
    // when the popup reopens.
    if (auto* param = ViewLoader::Instance().GetViewParam<ShopViewParam>(ViewType::ShopView))
        param->specialGotchaContextParam.selectedItemPickGotchaId = initialGotchaId;
    // The view changes only after saving, so the wishes are sent before the popup is left.
    Save([] { ViewLoader::Instance().Push(ViewType::HeroView); });
}

}  // namespace game
