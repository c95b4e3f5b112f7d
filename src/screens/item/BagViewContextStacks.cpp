#include "screens/item/BagViewContextStacks.h"

#include <algorithm>

#include "account/item/ItemDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/UILocationInfo.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/hero/HeroViewParam.h"
#include "screens/item/BagPopups.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIItemListSorter.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(BagViewContextStacks, rootTooltip, infoTooltip, switcherHasLocation, switcherCanSell, switcherCanUse, switcherAllOpenButtons,
        labelMultipleGotchaCntOn)
METHODS(BagViewContextStacks, ShowSellPopup, OnUseItem, OnUseAllItems, FindMore)
MEMBERS(BagViewContextConsumable)
MEMBERS(BagViewContextMaterial)
MEMBERS(BagViewContextEmoticon)
MEMBERS(BagViewContextEvent)

namespace {

using Kind = ItemKindType;

/// What each chip of a tab lists. The first is the one with which the tab opens.
const List<Kind>& KindsOf(const String& tab, const String& chip) {
    static const struct {
        const char *tab, *chip;
        List<Kind> kinds;
    } rows[] = {
        {"Consumable",
         "All",
         {Kind::ExpPotion, Kind::Meal, Kind::GotchaTicket, Kind::ChessActorRewardTicket, Kind::ActorGrowTicket, Kind::EnchantStoneWeapon,
          Kind::EnchantStoneArmor, Kind::EnchantStoneAccessory, Kind::EnchantStoneRune}},
        {"Consumable", "Potion", {Kind::ExpPotion}},
        {"Consumable", "Meal", {Kind::Meal}},
        {"Consumable", "Ticket", {Kind::GotchaTicket, Kind::ChessActorRewardTicket, Kind::ActorGrowTicket}},
        {"Consumable",
         "EnchantStone",
         {Kind::EnchantStoneWeapon, Kind::EnchantStoneArmor, Kind::EnchantStoneAccessory, Kind::EnchantStoneRune}},
        {"Material", "Material", {Kind::EvolutionMat, Kind::RaidMat, Kind::CraftMat}},
        {"ActorCard", "ActorCard", {Kind::ActorCard}},
        {"Emoticon", "Emblem", {Kind::Emblem}},
        {"Emoticon", "Emoticon", {Kind::Emoticon}},
        {"Event", "Event", {Kind::EventGotchaMat, Kind::EventShopCost}},
    };
    const auto* row = std::ranges::find_if(rows, [&](const auto& one) { return tab == one.tab && chip == one.chip; });
    if (row == std::end(rows)) row = std::ranges::find_if(rows, [&](const auto& one) { return tab == one.tab; });
    return row == std::end(rows) ? rows[0].kinds : row->kinds;
}

Kind KindOf(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    return data ? Kind(data->kindType) : Kind::None;
}
bool CanUse(const ItemSchema& item) {
    switch (KindOf(item)) {
        case Kind::ExpPotion:
            return UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorLevelUp));
        case Kind::Meal:
            return UnlockDescTool::IsUnlocked(int32_t(UnlockId::Meal));
        case Kind::GotchaTicket:
        case Kind::ActorGrowTicket:
            return true;
        default:
            return false;
    }
}
bool IsTicket(const ItemSchema& item) {
    return ItemTypeUtil::IsGotchaTicket(item.type) || ItemTypeUtil::IsChessActorRewardTicket(item.type);
}

}  // namespace

String& BagViewContextStacks::StartupId() const {
    BagViewParam& param = *Param();
    return GetName() == "Consumable" ? param.consumableContextParam.startupConsumableId
           : GetName() == "Event"    ? param.eventContextParam.startupItemId
                                     : param.materialContextParam.startupMaterialId;
}

void BagViewContextStacks::OnEnter() {
    isEntering = true;
    const String* remembered = Param()->startupFilters.Find(GetName());
    const String first = GetName() == "Consumable" ? "All" : GetName() == "Emoticon" ? "Emblem" : GetName();
    if (tabFilter) tabFilter->Init(remembered ? *remembered : first);
    Param()->startupFilters.Remove(GetName());
    isEntering = false;
    if (listItem) listItem->SetSelectMode(UIListSelectMode::SingleSelect);
    RenewList(std::exchange(StartupId(), NilId));
    RefreshBagSize();
}

void BagViewContextStacks::OnExit() {
    if (TeamSaveData* seen = Session::Instance().TeamSaveData(); seen && listItem)
        for (const auto& item : listItem->Sources()) seen->SaveLatestStackableItemChecked(item->type, true);
    if (listItem) listItem->Clear();
}
void BagViewContextStacks::Remember() {
    if (_selectedItem) StartupId() = _selectedItem->Source()->_id;
    if (tabFilter) Param()->startupFilters[GetName()] = tabFilter->Source();
}

void BagViewContextStacks::ChangeFilter(const String&) {
    if (!isEntering) RenewList();
}

void BagViewContextStacks::RenewList(const String& selectedId) {
    ShowTooltip(nullptr);
    if (!listItem) return;
    listItem->kindTypeFilters = KindsOf(GetName(), tabFilter ? tabFilter->Source() : GetName());
    const UIItemListSorter::Context order{listItem->kindTypeFilters, Empty};
    listItem->customSorter = UIItemListSorter::ItemKindTypeSorter(&order, true);
    listItem->SetSourceList(Session::Instance().Team().items).Renew();
    if (switcherHasFilterItem) switcherHasFilterItem->Switch(listItem->FilteredSourceCount() > 0);
    if (selectedId != NilId)
        listItem->SelectAndFocus([selectedId](UIItemListElem& elem) { return elem.Source() && elem.Source()->_id == selectedId; });
}

void BagViewContextStacks::ShowTooltip(UIItemListElem* elem) {
    _selectedItem = elem;
    if (rootTooltip) rootTooltip->SetActive(elem != nullptr);
    if (!elem) return;
    if (infoTooltip) infoTooltip->SetSource(elem->Source());
    if (switcherHasLocation) switcherHasLocation->Switch(!UILocationFinder::FindLocationsByItemType(elem->Source()->type).empty());
    if (switcherCanSell) switcherCanSell->Switch(!IsTicket(*elem->Source()));
    RefreshUse();
}

// ---- using it ----

void BagViewContextStacks::RefreshUse() {
    const int32_t count = CountToUse();
    if (switcherCanUse) switcherCanUse->Switch(CanUse(*_selectedItem->Source()));
    if (switcherAllOpenButtons) switcherAllOpenButtons->Switch(count > 1);
    if (labelMultipleGotchaCntOn) labelMultipleGotchaCntOn->SetText(Localizer::LTFormat("code.bagviewcontextconsumable.3", count));
}

int32_t BagViewContextStacks::CountToUse() const {
    const ItemSchema& item = *_selectedItem->Source();
    const GotchaBalanceData& draws = *BalanceManager::GetGotchaBalanceData();
    const GotchaData* draw =
        ItemTypeUtil::IsGotchaTicket(item.type) ? draws.FindGotchaData(ItemTypeUtil::GotchaTicketTypeToGotchaId(item.type)) : nullptr;
    return draw && draw->showType == int32_t(GotchaShowType::Straight) ? std::min(item.count, draws.maxMultipleGotchaCnt) : 1;
}

void BagViewContextStacks::Use(int32_t count) {
    if (!_selectedItem) return UIAlert::Show(Localizer::LT("code.bagview.4"));
    const ItemSchema& item = *_selectedItem->Source();
    const Kind kind = KindOf(item);
    if (!CanUse(item)) {
        const char* why = ItemKindTypeUtil::IsEnchantStone(kind) ? "code.bagviewcontextconsumable.6" : "code.bagviewcontextconsumable.1";
        return UIAlert::Show(Localizer::LT(why));
    }
    if (kind == Kind::ActorGrowTicket) return UseGrowTicket(item);
    if (kind == Kind::GotchaTicket)
        return UseGotchaTicketSequence::Run(item.type, count, {this, [this, id = item._id](bool done) {
                                                                   if (done) Changed(id);
                                                               }});
    const auto param = std::make_shared<HeroViewParam>();
    param->startupMode = kind == Kind::Meal ? "Food" : "LevelUp";
    if (kind == Kind::Meal) param->startupConsumableFoodType = item.type;
    ViewLoader::Instance().Push(ViewType::HeroView, param);
}

/// Who wakes for the first time also gets another look.
static void Celebrate(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& hero) {
    const auto tell = [before, hero] { UIAwakeningResultPopup::Show(before, hero, nullptr); };
    if (before->awkLevel == 0) UIEffectUnlockCostume::Play(hero, before->costume, tell);
    else UIEffectLevelUpActorAwakeningLevel::Play(hero, tell);
}

/// Whoever hasn't come so far yet may be lifted there.
void BagViewContextStacks::UseGrowTicket(const ItemSchema& ticket) {
    const ItemActorGrowTicketData* grows = ticket.CachedItemData()->actorGrowTicketData.get();
    List<int32_t> races = Empty;
    for (const auto& hero : Session::Instance().Team().actors)
        if (grows && grows->CanGrow(hero->awkLevel)) races.push_back(hero->race);
    UIItemActorCardSelectionPopup::Show(
        races,
        [tab = Ref<BagViewContextStacks>(this), type = ticket.type, id = ticket._id](int32_t race) {
            const Ptr<ActorSchema> hero = Session::Instance().Team().FindActorByRaceType(race);
            if (!tab || !hero) return;
            UseActorGrowTicketSequence::Run(hero, type, {tab.Get(), [tab = tab.Get(), id, hero, before = hero->Clone()](bool done) {
                                                             if (!done) return;
                                                             tab->Changed(id);
                                                             Celebrate(before, hero);
                                                         }});
        },
        ItemDescTool::GetItemName(ticket.type));
}

/// Some of a stack are gone: what is left stays chosen.
void BagViewContextStacks::Changed(const String& id) {
    RenewList(id);
    RefreshBagSize();
}

void BagViewContextStacks::ShowSellPopup() {
    if (!_selectedItem) return UIAlert::Show(Localizer::LT("code.bagview.2"));
    if (IsTicket(*_selectedItem->Source())) return UIAlert::Show(Localizer::LT("code.bagviewcontextconsumable.2"));
    const String id = _selectedItem->Source()->_id;
    UIBagSellPopup::Show(_selectedItem->Source(), [tab = Ref<BagViewContextStacks>(this), id](UIPopupResult result) {
        if (tab && result == UIPopupResult::Yes) tab->Changed(id);
    });
}

void BagViewContextStacks::FindMore() {
    if (_selectedItem) UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialReward(_selectedItem->Source()->type, 1));
}

}  // namespace game
