/*
 * Drives the bag tabs for things that lie in stacks: consumables, materials, heroes' cards,
 * emoticons and event things. The tab's name and its chip decide which kinds are listed, and
 * RenewList turns them into the list's filters, order and marks. Selecting a stack sets
 * _selectedItem, on which the tooltip and the buttons depend. Use first asks WhyNotUse, then
 * either runs a request or leads to the screen or popup where the thing is spent. Once a stack may
 * have changed, Changed renews the list and chooses the same stack or its neighbour.
 */
#include "screens/item/BagViewContextStacks.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/FoodDataUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "screens/chess/ChessSequences.h"
#include "screens/economy/GotchaPopups.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIMaterialFilterPopup.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/BagPopups.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(BagViewContextStacks, rootTooltip, infoTooltip, switcherHasLocation, switcherCanSell, switcherCanUse, switcherIsOfUse,
        switcherAllOpenButtons, switcherShowGotchaInfo, labelMultipleGotchaCntOn)
METHODS(BagViewContextStacks, ShowFilterPopup, ShowSellPopup, OnUseItem, OnUseAllItems, FindMore, ShowChances)
MEMBERS(BagViewContextConsumable)
MEMBERS(BagViewContextMaterial)
MEMBERS(BagViewContextEmoticon)
MEMBERS(BagViewContextEvent)

namespace {

using Kind = ItemKindType;

/// What each chip of a tab lists. The first is the one with which the tab opens.
const List<Kind>& KindsOf(const String& tab, const String& chip) {
    // The order of rows counts: a tab's first row is also the fallback for chips without a row.
    // FirstChip names the same chips and has to be kept in step.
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
        {"Material", "Evolution", {Kind::EvolutionMat}},
        {"Material", "Raid", {Kind::RaidMat}},
        {"Material", "Craft", {Kind::CraftMat}},
        {"ActorCard", "ActorCard", {Kind::ActorCard}},
        {"Emoticon", "Emblem", {Kind::Emblem}},
        {"Emoticon", "Emoticon", {Kind::Emoticon}},
        {"Event", "Event", {Kind::EventGotchaMat, Kind::EventShopCost}},
    };
    const auto* row = std::ranges::find_if(rows, [&](const auto& one) { return tab == one.tab && chip == one.chip; });
    // The chips for heroes' roles have no row, so they get all cards here, and RenewList narrows
    // them down with OfRole. A tab that isn't in the table gets the very first row.
    if (row == std::end(rows)) row = std::ranges::find_if(rows, [&](const auto& one) { return tab == one.tab; });
    return row == std::end(rows) ? rows[0].kinds : row->kinds;
}

/// Heroes' cards, when the chip is a role.
List<Ptr<ItemSchema>> OfRole(const List<Ptr<ItemSchema>>& cards, int32_t role) {
    List<Ptr<ItemSchema>> found = Empty;
    for (const auto& card : cards)
        if (const RaceData* race = RowOf::Race(ItemTypeUtil::ActorCardTypeToRaceType(card->type)); race && race->roleType == role)
            found.push_back(card);
    return found;
}

Kind KindOf(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    // None falls to the default in CanUse, so an item without data can't be used.
    return data ? Kind(data->kindType) : Kind::None;
}
/// The event's draw that takes it and is open now.
const GotchaData* OpenDrawFor(int32_t itemType) {
    const int64_t now = Now();
    for (const auto& draw : GotchaRows().gotchas)
        if (draw->startPickableTime <= now && now < draw->endPickableTime &&
            std::ranges::any_of(draw->costs, [itemType](const auto& cost) { return cost->item && cost->item->type == itemType; }))
            return draw.get();
    return nullptr;
}
bool IsTakenByEventShop(int32_t itemType) {
    return std::ranges::any_of(ShopSchemaUtil::FindEventShelves(Now()),
                               [itemType](const auto* shelf) { return ShopSchemaUtil::GetMoneyOf(*shelf) == itemType; });
}
// Answers for the kind as a whole: is the feature unlocked, or does an event take it now. Whether
// this very item is of use to someone is for WhyNotUse to tell.
bool CanUse(const ItemSchema& item) {
    switch (KindOf(item)) {
        case Kind::ExpPotion:
            return UnlockDescTool::IsUnlocked(int32_t(UnlockId::ActorLevelUp));
        case Kind::Meal:
            return UnlockDescTool::IsUnlocked(int32_t(UnlockId::Meal));
        case Kind::GotchaTicket:
        case Kind::ActorGrowTicket:
        case Kind::ChessActorRewardTicket:
            return true;
        case Kind::EnchantStoneWeapon:
        case Kind::EnchantStoneArmor:
        case Kind::EnchantStoneAccessory:
        case Kind::EnchantStoneRune:
            return UnlockDescTool::IsUnlocked(int32_t(UnlockId::EquipEnchant));
        case Kind::EventShopCost:
            return IsTakenByEventShop(item.type);
        case Kind::EventGotchaMat:
            return OpenDrawFor(item.type) != nullptr;
        // Materials, cards, emblems and emoticons end here; they have no use that starts from the
        // bag.
        default:
            return false;
    }
}
/// Whom a ticket lifts: whoever hasn't come so far yet.
List<int32_t> RacesBelow(const ItemSchema& ticket) {
    // The item's data is read without a test, so callers must have found the kind to be
    // ActorGrowTicket first, which needs that data. Without ticket data the result is empty.
    const ItemActorGrowTicketData* grows = ticket.CachedItemData()->actorGrowTicketData.get();
    List<int32_t> races = Empty;
    for (const auto& hero : Team().actors)
        if (grows && grows->CanGrow(hero->awkLevel)) races.push_back(hero->race);
    return races;
}
/// Null while it can be used.
const char* WhyNotUse(const ItemSchema& item) {
    const Kind kind = KindOf(item);
    // Stands before CanUse, which would pass any meal once meals are unlocked, even one that isn't
    // eaten.
    if (kind == Kind::Meal && !FoodDataUtil::IsEaten(item.type)) return "ItemKindDesc_Meal";
    // A grow ticket passes CanUse, yet is refused when no hero is left that it can lift.
    if (CanUse(item)) return kind == Kind::ActorGrowTicket && RacesBelow(item).empty() ? "ui.bag.allfurther" : nullptr;
    return ItemKindTypeUtil::IsEnchantStone(kind) ? "code.bagviewcontextconsumable.6" : "code.bagviewcontextconsumable.1";
}
bool IsTicket(const ItemSchema& item) {
    // Grow tickets aren't tested for here, so ShowSellPopup doesn't turn them away as tickets.
    return ItemTypeUtil::IsGotchaTicket(item.type) || ItemTypeUtil::IsChessActorRewardTicket(item.type);
}

}  // namespace

// Returns a reference, because Remember writes the id through it and ShowWanted clears it. The
// tabs other than Consumable and Event share one field.
String& BagViewContextStacks::StartupId() const {
    BagViewParam& param = *Param();
    return GetName() == "Consumable" ? param.consumableContextParam.startupConsumableId
           : GetName() == "Event"    ? param.eventContextParam.startupItemId
                                     : param.materialContextParam.startupMaterialId;
}

void BagViewContextStacks::OnEnter() {
    const String* remembered = Param()->startupFilters.Find(GetName());
    // The chip has to be set before the list is renewed, since RenewList reads the kinds from it.
    TurnToChip(remembered ? *remembered : FirstChip());
    if (listItem) listItem->SetSelectMode(UIListSelectMode::SingleSelect);
    if (StartupId() != NilId) {
        // ShowWanted renews the list itself, so the other branch does it just when nothing is
        // wanted.
        ShowWanted();
    } else {
        RenewList();
        ChooseAgain();
    }
    RefreshBagSize();
}
String BagViewContextStacks::FirstChip() const {
    return GetName() == "Consumable" ? String("All") : GetName() == "Emoticon" ? String("Emblem") : GetName();
}
void BagViewContextStacks::TurnToChip(const String& chip) {
    // While the flag is up ChangeFilter returns at once. Otherwise setting a chip would mark
    // things as seen and build the list one time too many.
    isEntering = true;
    if (tabFilter) tabFilter->Init(chip);
    isEntering = false;
}

void BagViewContextStacks::ShowWanted() {
    // Taken out at once, so the same thing isn't sought again on the next entry.
    const String wanted = std::exchange(StartupId(), NilId);
    if (wanted == NilId) return;
    RenewAround(wanted);
    // True if the team owns the thing but it isn't the one selected, so the present chip doesn't
    // list it. A thing that is no longer owned gives no reason to change the chip.
    const bool isElsewhere = Team().FindItemById(wanted) && !(_selectedItem && _selectedItem->Source()->_id == wanted);
    if (!isElsewhere || !tabFilter || tabFilter->Source() == FirstChip()) return;
    // Say the chip "Meal" was remembered and a gotcha ticket is wanted: the first try finds
    // nothing, then "All" is set, which lists tickets, and the second try selects it.
    TurnToChip(FirstChip());  // it lies under another one
    RenewAround(wanted);
}

void BagViewContextStacks::OnExit() {
    // Both this and KeepChoice read the list, so they must come before Clear.
    RememberSeen();
    KeepChoice();
    if (tabFilter) Param()->startupFilters[GetName()] = tabFilter->Source();
    if (listItem) listItem->Clear();
}
/// What another chip or tab lists is still new there.
void BagViewContextStacks::RememberSeen() const {
    if (TeamSaveData* seen = Session::Instance().TeamSaveData(); seen && listItem)
        for (const auto& item : listItem->AllFilteredSources()) seen->SaveLatestStackableItemChecked(item->type, true);
}
void BagViewContextStacks::Remember() {
    if (_selectedItem) StartupId() = _selectedItem->Source()->_id;
    if (tabFilter) Param()->startupFilters[GetName()] = tabFilter->Source();
}

void BagViewContextStacks::ChangeFilter(const String&) {
    if (isEntering) return;
    // Has to run before the renewal, while the list still holds what the old chip showed.
    RememberSeen();
    if (listItem) listItem->KeepChosen([this] { RenewList(); });
}

void BagViewContextStacks::RenewList() {
    // Lets go of the selected element before the list is filled anew, as it may stand for another
    // stack afterwards.
    ShowTooltip(nullptr);
    if (!listItem) return;
    const String chip = tabFilter ? tabFilter->Source() : GetName();
    listItem->kindTypeFilters = KindsOf(GetName(), chip);
    int32_t role = 0;
    // Removes the role filter of an earlier chip. The chip "ActorCard" is no role, so parsing
    // fails and all cards stay listed.
    listItem->customFilter = nullptr;
    if (GetName() == "ActorCard" && EnumTypeOf<ActorRoleType>()->Parse(chip, role))
        listItem->customFilter = [role](const List<Ptr<ItemSchema>>& cards) { return OfRole(cards, role); };
    // The order lies in the bag's parameter, so the stack tabs share it and it outlives each of
    // them. It is made here on first need, and ShowFilterPopup relies on that.
    Ptr<MaterialFilterContext>& order = Param()->stackOrder;
    if (!order) order = std::make_shared<MaterialFilterContext>();
    // The sorter is built from the kinds, so the filters have to be set first.
    listItem->customSorter = UIMaterialFilterPopup::Sorter(*order, listItem->kindTypeFilters);
    listItem->postProcessor = [](UIItemListElem& elem) {  // what the dot on the tab is about
        // The condition is handed over as a function, so it can be asked again when marks change.
        // It holds the stack itself and not the element, which the list may use for another one.
        elem.SetTagActivator("Grown", [stack = elem.Source()] {
            const TeamSaveData* seen = Session::Instance().TeamSaveData();
            return seen && !seen->LoadLatestStackableItemChecked(stack->type) && !stack->IsNew();  // tickets have their mark everywhere
        });
    };
    listItem->SetSourceList(Team().items).Renew();
    if (switcherHasFilterItem) switcherHasFilterItem->Switch(listItem->FilteredSourceCount() > 0);
    Switch(switcherIsFromElsewhere, chip == "Raid" || chip == "Meal");
}
void BagViewContextStacks::RenewAround(const String& id) {
    // ChooseOrNext takes a copy of the id, so it stays valid while RenewList clears the selection
    // it may have come from.
    ChooseOrNext(id, [this] { RenewList(); });
}
// With nothing selected NilId is passed, which matches no stack, so the list is renewed and
// nothing new is chosen.
void BagViewContextStacks::RenewAroundChoice() { RenewAround(_selectedItem ? _selectedItem->Source()->_id : NilId); }

/// What is chosen stays so. The stacks themselves know how many lie in them.
void BagViewContextStacks::OnAccountChanged() {
    // The list holds the team's own stack objects. If these are the same ones, just their counts
    // can differ, and redrawing is enough; a stack added or gone calls for a renewal.
    if (listItem && listItem->Sources() != Team().items) {
        RenewAroundChoice();
    } else if (listItem) {
        listItem->RefreshAllElems();
        // Shows the same element again, so that the counts and buttons beside it follow.
        ShowTooltip(_selectedItem.Get());
    }
    RefreshBagSize();
}

void BagViewContextStacks::ShowFilterPopup() {
    // The tab may be gone by the time the popup answers. The renewal goes through KeepChosen, so a
    // new order doesn't cost the player his choice.
    UIMaterialFilterPopup::Show(Param()->stackOrder, [tab = Ref<BagViewContextStacks>(this)](bool canRenew) {
        if (tab && canRenew && tab->listItem) tab->listItem->KeepChosen([&tab] { tab->RenewList(); });
    });
}

void BagViewContextStacks::ShowTooltip(UIItemListElem* elem) {
    _selectedItem = elem;
    Show(rootTooltip, elem != nullptr);
    // RefreshUse and the methods it calls read _selectedItem without a test, so a cleared
    // selection must stop here.
    if (!elem) return;
    if (infoTooltip) infoTooltip->SetSource(elem->Source());
    if (switcherHasLocation) switcherHasLocation->Switch(!UILocationFinder::FindLocationsByItemType(elem->Source()->type).empty());
    if (switcherCanSell) switcherCanSell->Switch(!IsTicket(*elem->Source()));
    RefreshUse();
}

// ---- using it ----

void BagViewContextStacks::RefreshUse() {
    const int32_t count = CountToUse();
    // Two different answers: this one is about the kind being usable at all, the next also about
    // whether this item would help anyone now. A grow ticket that no hero needs turns the first on
    // and the second off.
    if (switcherCanUse) switcherCanUse->Switch(CanUse(*_selectedItem->Source()));
    Switch(switcherIsOfUse, !WhyNotUse(*_selectedItem->Source()));
    // The button for several at once appears from two up.
    Switch(switcherAllOpenButtons, count > 1);
    if (switcherShowGotchaInfo) switcherShowGotchaInfo->Switch(DrawOfChances() && DrawOfChances()->shouldShowChanceInfo);
    Write(labelMultipleGotchaCntOn, Localizer::LTFormat("code.bagviewcontextconsumable.3", count));
}

int32_t BagViewContextStacks::CountToUse() const {
    const ItemSchema& item = *_selectedItem->Source();
    const GotchaData* draw = Draw();
    const ChessActorRewardTicketData* pieces = ChessRows().FindChessActorRewardTicketData(item.type);
    // Several can be opened at once just where nothing has to be picked for each: draws of the
    // Straight type, and chess tickets whose reward isn't selectable.
    const bool canBeSeveral = (draw && draw->showType == int32_t(GotchaShowType::Straight)) || (pieces && !pieces->canSelectReward);
    // If the rules allow 10 at once, a stack of 25 gives 10 and a stack of 3 gives 3. What can't
    // be opened in numbers gives 1.
    return canBeSeveral ? std::min(item.count, GotchaRows().maxMultipleGotchaCnt) : 1;
}
const GotchaData* BagViewContextStacks::Draw() const {
    const int32_t type = _selectedItem->Source()->type;
    // Null for whatever isn't a gotcha ticket, which CountToUse and DrawOfChances both expect.
    return ItemTypeUtil::IsGotchaTicket(type) ? RowOf::Gotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(type)) : nullptr;
}
/// Of a ticket's own draw, or of the event's that is paid with it.
const GotchaData* BagViewContextStacks::DrawOfChances() const {
    const GotchaData* own = Draw();
    return own ? own : GotchaRows().FindEventGotchaByCostItemType(_selectedItem->Source()->type);
}
void BagViewContextStacks::ShowChances() {
    // Does nothing without a selection, or when the stack belongs to no draw.
    if (const GotchaData* draw = _selectedItem ? DrawOfChances() : nullptr) UIGotchaChanceInfoPopup::Show(draw->gotchaId, nullptr);
}

void BagViewContextStacks::Use(int32_t count) {
    if (!_selectedItem) return UIAlert::Refuse("code.bagview.4");
    const ItemSchema& item = *_selectedItem->Source();
    const Kind kind = KindOf(item);
    // The branches below count on this check. Of the kinds that get past it, meals and experience
    // potions are the ones left at the end, where the hero screen is opened.
    if (const char* why = WhyNotUse(item)) return UIAlert::Refuse(why);
    if (kind == Kind::ActorGrowTicket) return UseGrowTicket(item);
    // Shared by the requests that use up tickets on the spot. A request that isn't done leaves the
    // list untouched.
    const RequestSequence::ResultCallback used{this, [this](bool done) {
        if (done) Changed();
    }};
    if (kind == Kind::GotchaTicket) {
        Param()->consumableContextParam.openedTicket = _selectedItem->Source();  // the channel may hear what was in it
        return UseGotchaTicketSequence::Run(item.type, count, used);
    }
    if (kind == Kind::ChessActorRewardTicket) return UseChessActorRewardTicketSequence::Run(item.type, count, used);
    if (kind == Kind::EventGotchaMat) {
        using Event = UIUnifiedEventInfoSource;
        const auto event = std::make_shared<Event>(Event{Event::EventType::EventGotcha, OpenDrawFor(item.type)->gotchaId});
        UIUnifiedEventPopup::Show(event, [tab = Ref<BagViewContextStacks>(this)](UIPopupResult) {
            // The result of the popup isn't asked for, since draws may have been made in it
            // whichever way it was closed. A tab that was left meanwhile is renewed when it is
            // entered again.
            if (tab && tab->Object().IsActive()) tab->Changed();
        });
        return;
    }
    if (kind == Kind::EventShopCost) {
        const auto shop = std::make_shared<ShopViewParam>();
        shop->startupMode = "Event";
        return ViewLoader::Instance().Push(ViewType::ShopView, shop);
    }
    if (ItemKindTypeUtil::IsEnchantStone(kind)) {  // the player says there what it is for
        const auto forge = std::make_shared<ForgeViewParam>();
        // Stones for runes lead to a forge tab of their own, those for weapons, armor and
        // accessories to the common one.
        forge->startupMode = kind == Kind::EnchantStoneRune ? "RuneEnchant" : "Enchant";
        forge->stones.type = item.type;
        return ViewLoader::Instance().Push(ViewType::ForgeView, forge);
    }
    const auto param = std::make_shared<HeroViewParam>();
    param->startupMode = kind == Kind::Meal ? "Food" : "LevelUp";
    if (kind == Kind::Meal) {
        param->startupDishType = item.type;
        // Opens the screen at a hero who eats this dish. If none is found, the hero is left unset
        // and just the dish is passed on.
        if (const Ptr<ActorSchema> eater = FoodDataUtil::FindEater(Team(), item.type)) param->startupActorRaceType = eater->race;
    } else {
        // Passed as a condition, which reads the team when it is asked and not when the screen is
        // pushed.
        param->startupNeeds = [](const ActorSchema& hero) { return ActorGrowth::HasPolishFor(hero, Team()); };
    }
    ViewLoader::Instance().Push(ViewType::HeroView, param);
}

/// Who wakes for the first time also gets another look.
static void Celebrate(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& hero) {
    const auto tell = [before, hero] { UIAwakeningResultPopup::Show(before, hero, nullptr); };
    // `before` must be the state from ahead of the use: a hero who was at level 0 gets the costume
    // effect, one who was at 2 the level effect. The result popup is handed to either as what
    // follows.
    if (before->awkLevel == 0) UIEffectUnlockCostume::Play(hero, before->costume, tell);
    else UIEffectLevelUpActorAwakeningLevel::Play(hero, tell);
}

void BagViewContextStacks::UseGrowTicket(const ItemSchema& ticket) {
    // The type is copied into the callback, because the ticket is just a reference and the choice
    // is made later.
    UIItemActorCardSelectionPopup::Show(RacesBelow(ticket), [tab = Ref<BagViewContextStacks>(this), type = ticket.type](int32_t race) {
        // The popup hands back a race, so the hero is looked up again. If the hero or the tab is
        // missing, no ticket is used.
        const Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
        if (!tab || !hero) return;
        // The clone is made before the request is sent. The hero is the team's live object and
        // changes with the answer, so the comparison in Celebrate needs this copy.
        UseActorGrowTicketSequence::Run(hero, type, {tab.Get(), [tab = tab.Get(), hero, before = hero->Clone()](bool done) {
            if (!done) return;
            tab->Changed();
            Celebrate(before, hero);
        }});
    }, UIItemActorCardSelectionPopup::TitleFor(ticket.type));
}

/// Some of the chosen stack are gone, or all of it.
void BagViewContextStacks::Changed() {
    const ByItself happens;
    // A stack that still holds something is chosen again; if it is used up, the one that moved
    // into its place is, or the last if it lay at the end.
    RenewAroundChoice();
    // Comes after the renewal, as the bag is found through the list's filters.
    RefreshBagSize();
}

void BagViewContextStacks::ShowSellPopup() {
    if (!_selectedItem) return UIAlert::Refuse("code.bagview.2");
    // The same test turns switcherCanSell off; here it also stops a press that comes through
    // regardless.
    if (IsTicket(*_selectedItem->Source())) return UIAlert::Refuse("code.bagviewcontextconsumable.2");
    UIBagSellPopup::Show(_selectedItem->Source(), [tab = Ref<BagViewContextStacks>(this)](UIPopupResult result) {
        // Just a confirmed sale calls for a renewal. The tab is tested first, since it may have
        // gone while the popup was open.
        if (tab && result == UIPopupResult::Yes) tab->Changed();
    });
}

void BagViewContextStacks::FindMore() {
    if (!_selectedItem) return;
    const Ptr<ItemSchema> item = _selectedItem->Source();
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(item), nullptr,
                                          [tab = Ref<BagViewContextStacks>(this)](UIPopupResult) {
        if (tab && tab->Object().IsActive()) tab->Changed();  // some may have been bought on the spot
    });
}

}  // namespace game
