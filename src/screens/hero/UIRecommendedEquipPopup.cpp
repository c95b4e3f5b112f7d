/*
 * Shows what is recommended for one hero: clothes grouped by set in one list, the rest in another
 * that is filtered by tab. Show builds both from the recommendation table; after that OnChangeTab
 * decides which list is seen, and a choice in either ends in OnSelectEquip, which sets `_selected`
 * for the texts and buttons. The place object is shared with the caller and written as the player
 * moves about. `acquired` holds the types that the company has, and must be filled before elements
 * are marked.
 */
#include "screens/hero/UIRecommendedEquipPopup.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIRecommendedEquipSetInfo, labelSetName, labelSetBonus, itemList)
METHODS(UIRecommendedEquipSetInfo, OnSelectItem)
MEMBERS(UIRecommendedEquipSetList)
MEMBERS(UIRecommendedEquipPopup, tabEquipType, listRecommendedEquip, listRecommendedSetItem, labelHeroName, labelEquipName, labelEquipBonus,
        texHeroPortrait, switcherIsItemSelected, switcherHasEquip, switcherIsSetArmor)
METHODS(UIRecommendedEquipPopup, OnChangeTab, OnSelectEquip, ShowLocations, OnEquipCollectionBtnClick)

void UIRecommendedEquipPopup::Show(int32_t race, const Ptr<RecommendedEquipPlace>& place, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIRecommendedEquipPopup>("Ui/Popup/RecommendedEquipPopup", std::move(callback));
    if (!popup) return;
    popup->_selectedRace = race;
    popup->_place = place;
    popup->labelHeroName->SetText(Localizer::LTFormat("code.uirecommendedequippopup.1", ActorDescTool::GetActorName(race)));
    popup->texHeroPortrait->SetPicture(OwnLook::Figure(race));
    popup->RefreshAcquiredItemList();
    popup->BuildItemList();
    // Set before the tab is initialised, so that elements filled by the first tab are marked as
    // well.
    popup->listRecommendedEquip->postProcessor = [popup](UIItemListElem& element) { popup->MarkMissing(element); };
    // Read before the tab is initialised, because OnChangeTab overwrites the shared place with an
    // item type of 0 and the remembered choice would be lost.
    const int32_t wanted = place->itemType;
    popup->tabEquipType->Init(place->tab);
    popup->FocusAndSelect(wanted);
}

/// In the bag or on anybody; only lamp glass made for one hero counts for him alone.
void UIRecommendedEquipPopup::RefreshAcquiredItemList() {
    // Built anew each time, so a type that has left the company drops out as well.
    acquired = Empty;
    const auto take = [this](const Ptr<ItemSchema>& item) {
        const ItemData* data = item && ItemTypeUtil::IsEquipment(item->type) ? item->CachedItemData() : nullptr;
        // Null entries, things that are no equipment and types already noted are passed over, so
        // each type stands in the list once, however many pieces there are.
        if (!data || acquired.Contains(item->type)) return;
        // With `_selectedRace` 5, a main piece whose `heroes` holds just 3 doesn't count, while
        // one with 5 among them or with an empty list does. Another piece of the same type may
        // still be taken later, since this one leaves no trace.
        if (ItemKindType(data->kindType) == ItemKindType::ElStoneMain && !item->heroes.empty() && !item->heroes.Contains(_selectedRace))
            return;
        acquired.push_back(item->type);
    };
    const TeamSchema& team = Team();
    for (const auto& item : team.items) take(item);
    for (const auto& hero : team.actors)
        for (const auto& item : hero->GetAllPresetEquips()) take(item);
}
// Serves the plain list and the lists inside the sets. It reads `acquired` when it runs, so after
// a change there the post-processing has to run again, as LookAgain does.
void UIRecommendedEquipPopup::MarkMissing(UIItemListElem& element) const {
    element.SetTagActive("Missing", !acquired.Contains(element.Source()->type));
    element.RefreshTags();
}

/// Clothes hang together with the others of their set.
void UIRecommendedEquipPopup::BuildItemList() {
    const auto row = std::ranges::find(ItemRows().recommendedEquipDatas, _selectedRace,
                                       [](const Ptr<RecommendedEquipData>& one) { return one->heroType; });
    // Without a row for this hero `_itemSchemas` stays empty and the set list gets no sources, so
    // both kinds of tab show that there is nothing.
    if (row == ItemRows().recommendedEquipDatas.end()) return;
    List<Ptr<UIRecommendedEquipSetInfoSource>> sets = Empty;
    for (const auto& entry : (*row)->recommEquipList) {
        const ItemData* data = ItemRows().FindItemData(entry->x);
        if (!data) continue;
        // These are samples for display and not pieces that the player owns: the type and hero
        // bonus come from the table entry, the rarity is the lowest that the type can have.
        const auto item = std::make_shared<ItemSchema>();
        item->type = entry->x;
        item->rarity = data->minRarity;
        item->heroBonus = entry->y;
        if (!ItemTypeUtil::IsSetItem(item->type)) {
            _itemSchemas.push_back(item);
            continue;
        }
        // A piece goes into each set that its data names: with bonus types 7 and 9 the same shared
        // sample hangs in both. Sets keep the order in which the table first mentions them.
        for (const int32_t type : data->setBonusTypes) {
            auto set = std::ranges::find(sets, type, [](const auto& known) { return known->itemSetBonusType; });
            if (set == sets.end()) {
                sets.push_back(std::make_shared<UIRecommendedEquipSetInfoSource>(UIRecommendedEquipSetInfoSource{type, Empty}));
                // The push may have moved the elements, so the iterator is taken again from the
                // end, where the new set now stands.
                set = sets.end() - 1;
            }
            (*set)->itemSchemas.push_back(item);
        }
    }
    listRecommendedSetItem->SetSourceList(sets);
}

// Forgets the old choice both here and in the shared place, then fills the list that belongs to
// the tab. On "Armor" the first piece of the first set is chosen at once; on the other tabs
// nothing is chosen until the player does so or Show restores a remembered item.
void UIRecommendedEquipPopup::OnChangeTab(const String& tabName) {
    *_place = {tabName, 0};
    _selected = nullptr;
    switcherIsItemSelected->Switch(false);
    const bool isOfSets = tabName == "Armor";
    switcherIsSetArmor->Switch(isOfSets);
    if (isOfSets) {
        // Has to come before FocusAndSelect, which searches the elements that the list holds at
        // that moment.
        listRecommendedSetItem->Renew();
        const auto& sets = listRecommendedSetItem->Sources();
        if (!sets.empty() && !sets[0]->itemSchemas.empty()) FocusAndSelect(sets[0]->itemSchemas[0]->type);
        return switcherHasEquip->Switch(!sets.empty());
    }
    // The source is the same for each of these tabs and the filter alone makes the difference, so
    // the filter is set before the list is renewed. The count after filtering then tells whether
    // this tab has anything to show.
    listRecommendedEquip->kindTypeFilters = EquipFilterContext::KindsOf(tabName);
    listRecommendedEquip->SetSourceList(_itemSchemas).Renew();
    switcherHasEquip->Switch(listRecommendedEquip->FilteredSourceCount() > 0);
}

// A type of 0 means that nothing was remembered. Which list is searched depends on the tab in the
// shared place, so that must already be the one on show.
void UIRecommendedEquipPopup::FocusAndSelect(int32_t itemType) {
    if (itemType == 0) return;
    const auto isIt = [itemType](UIItemListElem& element) { return element.Source()->type == itemType; };
    if (_place->tab != "Armor") return listRecommendedEquip->SelectAndFocus(isIt);
    // The search ends at the first set that has the piece, so a piece hanging in two sets is
    // chosen in the upper one. The outer list is focused on the set first, then the piece is
    // selected in the set's own list.
    for (UIRecommendedEquipSetInfo* set : listRecommendedSetItem->ContElems())
        if (set && std::ranges::any_of(set->Source()->itemSchemas, [itemType](const auto& item) { return item->type == itemType; })) {
            listRecommendedSetItem->Focus([set](UIRecommendedEquipSetInfo& other) { return &other == set; });
            return set->Items()->Select(isIt);
        }
}

/// For whom it is better than for others, or what it can do.
String UIRecommendedEquipPopup::WhyItSuits(const ItemSchema& item) const {
    // An empty result tells TellUse to write whether the company has the piece instead. The kinds
    // are tried in order: an item with a hero bonus but no record for it gives an empty text and
    // isn't looked at as a rune or an exclusive weapon.
    const ItemData* data = item.CachedItemData();
    if (ItemTypeUtil::IsHeroBonusItem(item.type)) {
        const ItemHeroBonusData* bonus = ItemRows().FindHeroBonusData(item.heroBonus);
        return bonus ? ItemDescTool::BuildHeroBonusName(bonus->bonusType) : String(Empty);
    }
    if (data && ItemKindType(data->kindType) == ItemKindType::RuneMain) {
        const ItemRuneBonusData* rune = ItemRows().FindRuneBonusData(data->runeBonusType);
        return rune && rune->runeOp && rune->runeOp->skillType > 0 ? SkillDescTool::BuildSkillName(rune->runeOp->skillType, false)
                                                                   : String(Empty);
    }
    if (ItemTypeUtil::IsExcWeapon(item.type))
        return Localizer::LTFormat("code.uiexclusiveweaponinfo.1", ActorDescTool::GetActorName(_selectedRace));
    return Empty;
}

void UIRecommendedEquipPopup::OnSelectEquip(UIItemListElem& element) {
    // Each set has a list of its own that knows nothing of the others, so their selections are
    // cleared here to keep a single piece chosen. For an element outside a set this is null, and
    // then the sets are all cleared.
    const auto* chosenFrom = element.Object().GetInParent<UIRecommendedEquipSetInfo>();
    for (UIRecommendedEquipSetInfo* set : listRecommendedSetItem->ContElems())
        if (set && set != chosenFrom) set->Items()->UnselectAll();
    _selected = element.Source();
    // Goes into the caller's object too, so the next opening can find this piece again.
    _place->itemType = _selected->type;
    labelEquipName->SetText(ItemDescTool::GetItemName(_selected->type));
    TellUse();
    switcherIsItemSelected->Switch(true);
}
void UIRecommendedEquipPopup::TellUse() {
    const String why = WhyItSuits(*_selected);
    labelEquipBonus->SetText(
        !why.empty() ? why : Localizer::LT(acquired.Contains(_selected->type) ? "ui.hero.thinghere" : "ui.hero.thingmissing"));
}

void UIRecommendedEquipPopup::ShowLocations() {
    if (!_selected) return;
    // The popup may be gone when the other one closes, hence the Ref that is tested before use.
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialCost(_selected->type, 1), nullptr,
                                          [self = Ref<UIRecommendedEquipPopup>(this)](UIPopupResult) {
        if (self) self->LookAgain();  // some may have been bought on the spot
    });
}
// `acquired` is renewed first, because the marks and the text below are both read from it. The
// choice and the scroll position are left alone, as the lists are post-processed and not renewed.
void UIRecommendedEquipPopup::LookAgain() {
    RefreshAcquiredItemList();
    listRecommendedEquip->PostProcessAllElems();
    for (UIRecommendedEquipSetInfo* set : listRecommendedSetItem->ContElems())
        if (set) set->Items()->PostProcessAllElems();
    if (_selected) TellUse();
}

/// To its place on the shelves of everything that there is.
void UIRecommendedEquipPopup::OnEquipCollectionBtnClick() {
    if (!_selected) return;
    using Book = EquipCollectionViewParam::MainViewType;
    const int32_t type = _selected->type;
    const auto param = std::make_shared<EquipCollectionViewParam>();
    // Runes and lamp stones have their own books, and anything else falls to the equipment. The
    // categories below must be taken from the same book, or the page found wouldn't belong to the
    // view that opens.
    param->mainViewType = ItemTypeUtil::IsRune(type)      ? Book::RuneCollectionView
                          : ItemTypeUtil::IsElStone(type) ? Book::ElStoneCollectionView
                                                          : Book::EquipCollectionView;
    const EquipCollectionData& shelves = *ItemRows().equipCollectionData;
    const auto& categories = param->mainViewType == Book::RuneCollectionView      ? shelves.RuneCategories()
                             : param->mainViewType == Book::ElStoneCollectionView ? shelves.ElStoneCategories()
                                                                                  : shelves.EquipCategories();
    const auto page = std::ranges::find_if(categories, [type](const auto* one) { return one->CategoryItemTypes().Contains(type); });
    // If no category contains the type, the view opens with its default mode but still gets the
    // item.
    if (page != categories.end()) param->startupMode = (*page)->categoryNameKey;
    param->startupItemType = type;
    param->startupItemHeroBonusType = _selected->heroBonus;
    ViewLoader::Instance().Push(ViewType::EquipCollectionView, param);
}

// ---- a set ----

/// What two, three and more of the set do together, at the least.
static String WhatItGives(const UIRecommendedEquipSetInfoSource& set) {
    // The first piece stands for the whole set. Its rarity is the lowest of its type, as
    // BuildItemList made it, so the amounts are the smallest ones.
    if (set.itemSchemas.empty()) return Empty;
    const ItemSchema& piece = *set.itemSchemas[0];
    std::string gains;
    // Raised before it is printed: the first option is written for 2 pieces worn, the second for
    // 3. The options must therefore come in order of pieces, without gaps.
    int32_t worn = 1;
    for (const auto& option : ItemSchemaUtil::BuildSetBuffOps(piece.type, piece.rarity, set.itemSetBonusType)) {
        if (!gains.empty()) gains += '\n';
        gains += Localizer::LTFormat("ui.suits.worn", ++worn, SkillDescTool::BuildAbilityName(ActorAbilityType(option.abilityType)),
                                     ItemDescTool::BuildItemBuffOpAmount(option.abilityType, option.amount));
    }
    return gains;
}

void UIRecommendedEquipSetInfo::OnRefresh() {
    if (!Source()) return;
    if (labelSetName) labelSetName->SetText(ItemDescTool::BuildItemSetName(Source()->itemSetBonusType));
    if (labelSetBonus) labelSetBonus->SetText(WhatItGives(*Source()));
    if (!itemList) return;
    const auto* popup = Object().GetInParent<UIRecommendedEquipPopup>();
    // Set before the renewal below, so that the new elements are marked. The popup is looked up
    // once and may be null, in which case the pieces stay unmarked.
    itemList->postProcessor = [popup](UIItemListElem& element) {
        if (popup) popup->MarkMissing(element);
    };
    itemList->SetSourceList(Source()->itemSchemas).Renew();
}
void UIRecommendedEquipSetInfo::OnSelectItem(UIItemListElem& element) {
    // Passed on to the popup, so that a piece from a set and one from the plain list are handled
    // in the same place.
    if (auto* popup = Object().GetInParent<UIRecommendedEquipPopup>()) popup->OnSelectEquip(element);
}

}  // namespace game
