/*
 * Runs one gear tab of the hero page: it shows what the hero wears and what is spare, previews
 * what a thing would change, and wears, takes off, locks or sells it. The tab's name picks its
 * filter and slots. Renew rebuilds both lists for the current hero and outfit; a selection goes
 * through ShowChoice, the buttons act on the chosen thing, and a finished sequence comes back
 * through Changed to Renew. While selling, selections gather in toSell instead. Power comparisons
 * run as routines spread over frames. What must outlast a visit elsewhere goes into the page's
 * gear parameters through Remember, and OnEnter and OnSelectedActor take it out again.
 */
#include "screens/hero/HeroViewContextGear.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/OutfitChoice.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/OwnWeapon.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIToggle.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroSequences.h"
#include "screens/hero/UIRecommendedEquipPopup.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/item/BagSequences.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(HeroViewContextGear, infoActor, listEquippedItem, listUnequippedItem, infoItem, infoCompare, infoDifference, tabEquipSet,
        objDefaultPresetHasEquipped, objRaidPresetHasEquipped, objPvpPresetHasEquipped, modelViewer, tabEquipType, labelPower, labelBagSize,
        labelEquippedRuneCost, switcherHasItemOfEquipType, switcherHasChoice, switcherIsWorn, switcherLocked, switcherCanAutoEquip,
        switcherCanRaiseLimit, switcherCanAutoUnequip, switcherCanWear, switcherIsNext, switcherReplaces, labelTotalSellPrice,
        labelSellEquipCount, switcherIsSelling, switcherIsSelectedItemToSell, listToSell, switcherHasOutfits, switcherHasMany,
        switcherHasForge, switcherIsNoDefaultAndHasNoEquippedItem, switcherCanExtend, switcherHasBetter, switcherIsFromElsewhere,
        switcherCanAdvise, labelWhoCan)
MAY_LACK(HeroViewContextGear, modelViewer, labelEquippedRuneCost, switcherCanRaiseLimit, switcherIsFromElsewhere, switcherCanAdvise)
METHODS(HeroViewContextGear, ChangeEquipSet, OnChangeEquipTypeTab, OnShowFilterPopup, OnSelectedEquippedItem, OnSelectedUnequippedItem,
        OnUnselectedItem, Wear, TakeOff, Lock, LookCloser, MoveToForge, DoAutoEquip, DoAutoUnequip, OpenRuneCostLevelUpPopup,
        ShowRecommendedEquip, SwitchToSellMode, SwitchToEquipMode, SellItem, KeepAfterAll, ExtendBagSize)

namespace {

/// Where an outfit has nothing of a kind, the road's things count: in battles, so on this page, too.
constexpr int32_t EveryKind = 15;

/// What differs from tab to tab. An unknown one is like the first.
struct Tab {
    // Compared with GetName() by TabOf, so it has to be spelled exactly like the name of the
    // context.
    const char* name;
    Ptr<EquipFilterContext> (*filter)();
    // A pointer to the setter in the save data; MarkAsSeen calls it with the present time.
    void (TeamSaveData::*markAsSeen)(int64_t);
    bool remembersFilter;  // until the next visit
    // The text key that DoAutoUnequip refuses with when none of the tab's slots holds anything.
    const char* nothingToTakeOff;
};
// Gives the table one plain function pointer per filter type. A new context is made at each call,
// so two tabs or two visits share a filter only where it was kept on purpose.
template <class Context>
Ptr<EquipFilterContext> Make() {
    return std::make_shared<Context>();
}
const Tab& TabOf(const String& name) {
    static const Tab tabs[] = {
        {"Equip", Make<EquipFilterContext>, &TeamSaveData::SetLatestEquipmentTimestamp, true, "code.heroviewcontextequip.7"},
        {"Rune", Make<EquipRuneFilterContext>, &TeamSaveData::SetLatestRuneTimestamp, true, "code.heroviewcontextequip.7"},
        {"ElStone", Make<EquipElStoneFilterContext>, &TeamSaveData::SetLatestElStoneTimestamp, true, "code.heroviewcontextelstone.1"},
        {"Pet", Make<EquipPetFilterContext>, &TeamSaveData::SetLatestPetTimestamp, false, "code.heroviewcontextpet.2"},
    };
    for (const Tab& tab : tabs)
        if (name == tab.name) return tab;
    // The first row doubles as the fallback, so "Equip" has to stay at the top of the table.
    return tabs[0];
}
/// There is more than the road to dress for.
bool HasOutfits() {
    return UnlockDescTool::IsUnlocked(int32_t(UnlockId::Raid)) || UnlockDescTool::IsUnlocked(int32_t(UnlockId::FlagPvpNormal));
}
// A thing without table data gets the zero kind, so callers can pass the result on without testing
// for data first.
ItemKindType KindOf(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    return data ? ItemKindType(data->kindType) : ItemKindType{};
}

}  // namespace

// Neither toSell nor touchedPlace is reset here: SetSelling empties the one when the tab is
// entered, and Renew clears the other.
void HeroViewContextGear::ResetPrivateVariables() {
    _filterCtx = nullptr;
    chosen = nullptr;
}

// ---- coming and going ----

void HeroViewContextGear::OnEnter() {
    HeroViewParam::GearParam& param = Param()->gear[GetName()];
    // A sale still open is ended before the filter is exchanged, and toSell is emptied even if
    // none was open.
    SetSelling(false);
    // The kept filter is taken out of the parameters, so it serves one entry; OnExit puts it back
    // for tabs that remember theirs. Without one, the tab's row makes a fresh filter.
    _filterCtx = param.startupFilterCtx ? std::exchange(param.startupFilterCtx, nullptr) : TabOf(GetName()).filter();
    if (tabEquipType) tabEquipType->Init(_filterCtx->EquipType());
    Switch(switcherHasOutfits, HasOutfits());
    Switch(switcherHasForge, UnlockDescTool::IsUnlocked(int32_t(UnlockId::EquipEnchant)));
    // The base class comes last, when the filter is already there: RenewUnequippedItemList does
    // nothing without one.
    HeroViewContext::OnEnter();
}

/// All of it counts as seen, and numbers are told for the everyday outfit again.
void HeroViewContextGear::OnExit() {
    // This has to come before the outfit goes back to 0, since Remember reads the current outfit
    // both to store it and to tell whether the chosen thing is worn in it. When not leaving, the
    // filter alone is kept.
    IsLeaving() ? Remember() : KeepFilter();
    View()->SetCurPresetIdx(0, EveryKind, IsLeaving());
    MarkAsSeen();
}
void HeroViewContextGear::MarkAsSeen() const {
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) (saved->*TabOf(GetName()).markAsSeen)(Now());
}
void HeroViewContextGear::OnCleanup() {
    for (const auto& list : {listEquippedItem, listUnequippedItem})
        if (list) list->Clear();
}
/// Whoever has looked into another tab finds the shelf as he has sorted it.
void HeroViewContextGear::KeepFilter() {
    if (isSelling && _filterCtx) _filterCtx->isAscending = false;  // the least comes first only while he sells
    // The parameters share the filter object itself, not a copy. A tab that doesn't remember
    // leaves the field alone, and its next entry starts with a fresh filter.
    if (TabOf(GetName()).remembersFilter) Param()->gear[GetName()].startupFilterCtx = _filterCtx;
}
void HeroViewContextGear::Remember() {
    KeepFilter();
    HeroViewParam::GearParam& param = Param()->gear[GetName()];
    param.startupOutfit = View()->CurPresetIdx();
    // What another outfit has lies on the shelf.
    const bool isOn = chosen && Hero() && Hero()->GetEquipItemById(chosen->_id, View()->CurPresetIdx());
    // The field that gets the id tells OnSelectedActor in which list to look for the thing. With
    // nothing chosen, neither field is written.
    if (chosen) (isOn ? param.startupEquippedItemId : param.startupUnequippedItemId) = chosen->_id;
}

void HeroViewContextGear::OnSelectedActor(const Ptr<ActorSchema>&) {
    // What was chosen before another screen was opened from here.
    HeroViewParam::GearParam& param = Param()->gear[GetName()];
    // Whatever was remembered is taken out with an exchange below, so it applies to the first hero
    // shown after coming back; the next one starts with outfit 0 and no wish.
    View()->SetCurPresetIdx(0, EveryKind, true);
    // The exchange stands in the init part of the condition, so the remembered outfit is used up
    // even where there is no outfit tab to set and Renew is called directly.
    if (const int32_t outfit = std::exchange(param.startupOutfit, 0); tabEquipSet && HasOutfits()) tabEquipSet->Init(outfit);
    else Renew();
    const String wanted = std::exchange(param.startupUnequippedItemId, NilId), worn = std::exchange(param.startupEquippedItemId, NilId);
    const auto has = [](const String& id) { return [id](UIItemListElem& element) { return element.Source()->_id == id; }; };
    // What was chosen for one hero is nothing for another, to whom a lesson may have gone on meanwhile.
    const auto suits = [&](const Ptr<ItemSchema>& item) { return item->_id == wanted && ItemSchemaUtil::CanEquip(*item, *Hero()); };
    // Selecting has to wait until the lists are renewed, because Renew clears the choice and
    // ChooseUsable makes its own. A thing that has gone from Spare() meanwhile is passed over, and
    // that choice stands.
    if (wanted != NilId && listUnequippedItem && std::ranges::any_of(Spare(), suits)) listUnequippedItem->SelectAndFocus(has(wanted));
    if (worn != NilId && listEquippedItem) listEquippedItem->Select(has(worn));
    if (const Ptr<RecommendedEquipPlace> place = std::exchange(param.recommendedEquip, nullptr)) OpenRecommendedEquip(place);
    if (std::exchange(param.showCostLevelupPopup, false)) OpenRuneCostLevelUpPopup();
}
void HeroViewContextGear::OnAccountChanged() {
    // Compares numbers, not contents: with 40 things listed and 41 spare the shelf is rebuilt,
    // while a changed lock on one of 40 leaves it as it is.
    if (Hero() && listUnequippedItem && listUnequippedItem->Sources().size() != Spare().size())
        KeepInHand(&HeroViewContextGear::RenewUnequippedItemList);
}
/// What was chosen stays so, as long as it is there: the button beneath is meant for it.
void HeroViewContextGear::KeepInHand(void (HeroViewContextGear::*renew)()) {
    // The id is copied before the renewal, which clears or replaces the chosen thing. Comparing
    // ids instead of pointers finds the thing again even if its object has been exchanged.
    const String held = chosen ? chosen->_id : NilId;
    (this->*renew)();
    if (isSelling || held == NilId) return;
    const auto isHeld = [&held](const Ptr<ItemSchema>& item) { return item && item->_id == held; };
    // Looks through the filtered sources and not the cells, so a thing far down the shelf is
    // found, too. If the filter now hides it, or it has gone, the choice made by the renewal
    // stays.
    for (const auto& list : {listUnequippedItem, listEquippedItem})
        if (list && std::ranges::any_of(list->FilteredSources(), isHeld))
            return list->Select([isHeld](UIItemListElem& one) { return isHeld(one.Source()); });
}
void HeroViewContextGear::ChangeEquipSet(int32_t presetIdx) {
    View()->SetCurPresetIdx(presetIdx, EveryKind, false);
    Renew();
}

// ---- lists ----

void HeroViewContextGear::Renew() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    touchedPlace = {};
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own(View()->CurPresetIdx(), View()->EquipPresetApplyFlag()));
    // The old choice goes first. RenewUnequippedItemList below ends in ChooseUsable, whose new
    // choice would be lost if this came after it.
    ShowChoice(nullptr, false);
    ShowOutfits();
    // The worn list is renewed before the shelf, because choosing on the shelf asks the worn
    // places for their slot types, and those are assigned here.
    RenewEquippedItemList();
    RenewUnequippedItemList();
    if (labelEquippedRuneCost && GetName() == "Rune") {
        // The row for the hero's role and level may be missing, and the limit then reads 0. With a
        // cost of 14 and a limit of 20 the label says "14/20".
        const auto* row = ActorRows().FindActorRuneCostLevelData(hero->CachedRaceData()->roleType, hero->runeCostLv);
        labelEquippedRuneCost->SetText(
            Format("{0}/{1}", ActorSchemaUtil::CalcCurRuneCost(*hero, View()->CurPresetIdx()), row ? row->maxRuneCost : 0));
        // ToLevelUpRuneCost answers with the reason against a level-up, or null if there is none;
        // hence the negation.
        Switch(switcherCanRaiseLimit, !ActorGrowth::ToLevelUpRuneCost(*hero));
    }
}

// Makes a new object with the hero and outfit of this moment. The lists' post-processors hold on
// to theirs, so after a change of hero or outfit both lists must be renewed, or their cells would
// go on describing the old one.
Ptr<UIItemInfoParam> HeroViewContextGear::AboutItems() const {
    const auto about = std::make_shared<UIItemInfoParam>();
    about->targetActorSchema = Hero();
    about->targetActorPresetIdx = View()->CurPresetIdx();
    about->equipPresetApplyFlag = View()->EquipPresetApplyFlag();
    return about;
}

void HeroViewContextGear::RenewEquippedItemList() {
    if (!listEquippedItem) return;
    const List<Ptr<ItemSchema>> worn = WornIn(View()->CurPresetIdx());
    listEquippedItem->presetIdx = View()->CurPresetIdx();
    listEquippedItem->postProcessor = [this, about = AboutItems()](UIItemListElem& element) {
        element.SetParamOnly(about);
        SetMarks(element);
    };
    // An empty place is turned down as a selection, but the touch isn't lost: outside a sale it
    // makes HoldOutFor look for something to put there.
    listEquippedItem->selectionValidator = [this](UIItemListElem& place) {
        const bool isTaken = place.Source() && place.Source()->CachedItemData();
        if (!isTaken && !isSelling) HoldOutFor(place.slotType);
        return isTaken;
    };
    listEquippedItem->SetSourceList(worn).Renew();
    // Slot types go by position and can be assigned only once Renew has made the cells.
    // ChosenPlace, LightPlace and the validator above rely on them.
    const auto places = listEquippedItem->ContElems();
    for (size_t i = 0; i < places.size(); ++i)
        if (places[i]) places[i]->slotType = listEquippedItem->predefinedEquipSlotTypes.ValueAt(int64_t(i));
    // On when another outfit than the default has nothing of this kind while the default has
    // something. With outfit 1 empty and two things in outfit 0 it is on; for outfit 0 itself it
    // stays off.
    Switch(switcherIsNoDefaultAndHasNoEquippedItem, View()->CurPresetIdx() != 0 && worn.empty() && !WornIn(0).empty());
    ShowPet(worn);
}

/// A light on each outfit in which he has something of this kind.
void HeroViewContextGear::ShowOutfits() {
    // The position in this array is the outfit's index: 0 for the default, 1 for raids, 2 for PvP.
    // The order must not change.
    const Ref<GameObject>* lights[] = {&objDefaultPresetHasEquipped, &objRaidPresetHasEquipped, &objPvpPresetHasEquipped};
    for (int32_t preset = 0; preset < int32_t(std::size(lights)); ++preset) Show(*lights[preset], !WornIn(preset).empty());
}
/// Of this tab's kind.
List<Ptr<ItemSchema>> HeroViewContextGear::WornIn(int32_t presetIdx) const {
    List<Ptr<ItemSchema>> worn = Empty;
    const auto slots = OutfitChoice::Slots(GetName());
    // A kind that fits several slots is judged by the first of them, so the tab's slots must
    // include that first one for the thing to be counted.
    for (const auto& item : std::as_const(*Hero()).GetPresetEquips(presetIdx))
        if (item && std::ranges::find(slots, Global::GetFirstEquipSlotType(KindOf(*item))) != slots.end()) worn.push_back(item);
    return worn;
}
void HeroViewContextGear::ShowPet(const List<Ptr<ItemSchema>>& worn) {
    if (!modelViewer) return;
    // Hidden when nothing is worn, since the model is taken from the first worn thing and an empty
    // list has none.
    modelViewer->Object().SetActive(!worn.empty());
    if (!worn.empty()) modelViewer->SetActorRaceType(worn[0]->CachedItemData()->petRaceType, 0).Refresh();
}

/// What lies in the bag, and what this hero wears in other outfits only. Nothing is taken from others.
List<Ptr<ItemSchema>> HeroViewContextGear::Spare() const {
    const Ptr<ActorSchema> hero = Hero();
    List<Ptr<ItemSchema>> spare(Team().items.begin(), Team().items.end());
    // If the hero wears one thing in outfits 0 and 1 and another in outfit 1 alone, then outfit 0
    // finds the second here and not the first, which it wears already.
    for (const auto& item : hero->GetAllPresetEquips())
        if (item && !hero->GetEquipItemById(item->_id, View()->CurPresetIdx())) spare.push_back(item);
    return spare;
}

/// First what "Wear the best" would put on, so that both ways lead to the same outfit; else whatever is for him. Whoever wears the best has
/// nothing in his hand.
void HeroViewContextGear::ChooseUsable() {
    const Ptr<ItemSchema> first = listUnequippedItem->Source();
    if (!first) return;
    const auto& things = listUnequippedItem->FilteredSources();  // all that there is: far down the shelf nothing stands yet
    const auto hold = [this](const Ptr<ItemSchema>& thing) {
        listUnequippedItem->Select([thing](UIItemListElem& one) { return one.Source() == thing; });
    };
    // Asked with the same arguments as in DoAutoEquip. If the two calls came to differ, the thing
    // in his hand would no longer be one that the button puts on.
    const auto best = OutfitChoice::ToBest(GetName(), *Hero(), Spare(), View()->CurPresetIdx()).on;
    if (best.empty()) return listUnequippedItem->UnselectAll();  // all of it is worse, or for others
    // Follows the order of the shelf, so among the pieces of the best outfit the topmost one is
    // taken. A piece that the filter hides is not among these things.
    for (const auto& thing : things) {
        const auto piece = std::ranges::find(best, thing, &OutfitChoice::Piece::item);
        if (piece == best.end()) continue;
        // The place comes before the thing: selecting a worn place runs OnSelectedEquippedItem,
        // which unselects the shelf and would drop a thing chosen earlier.
        ChoosePlaceFor(*thing, piece->slot);
        return hold(thing);
    }
    const auto suits = [hero = Hero()](const Ptr<ItemSchema>& item) { return item && ItemSchemaUtil::CanEquip(*item, *hero); };
    // Reached when the filter hides all pieces of the best outfit. The first wearable thing is
    // then selected, unless the top of the shelf is wearable itself; if nothing is, the selection
    // is left alone.
    const auto own = std::ranges::find_if(things, suits);
    if (!suits(first) && own != things.end()) hold(*own);
}
/// Where all places of its kind are taken, the first of them may hold something better than the one that is to give way.
void HeroViewContextGear::ChoosePlaceFor(const ItemSchema& thing, int32_t slot) {
    const int32_t place = SlotFor(thing);
    const bool isGiven = ChosenPlace() != EquipSlotType{} || touchedPlace != EquipSlotType{};
    // Steps back if the player has pointed at a place, if both ways agree, or if the place is
    // free. If SlotFor says 5, which is taken, and the best outfit wants 6, then place 6 is
    // selected.
    if (isGiven || place == slot || !Hero()->GetEquipItemSchemaAtSlot(place, View()->CurPresetIdx())) return;
    listEquippedItem->Select([slot](UIItemListElem& worn) { return int32_t(worn.slotType) == slot; });
}
void HeroViewContextGear::RenewUnequippedItemList() {
    if (!listUnequippedItem || !_filterCtx) return;
    listUnequippedItem->kindTypeFilters = UIEquipFilterPopup::Filter(*_filterCtx);
    // The sorter captures the hero and the selling mode as they are now, so switching the mode
    // takes effect only with another renewal, which SetSelling asks for.
    listUnequippedItem->customSorter = [usual = UIEquipFilterPopup::SorterOf(*_filterCtx, ViewType::HeroView), hero = Hero(),
                                        sells = isSelling](List<Ptr<ItemSchema>>& items) {
        usual(items);
        if (sells) return;
        // Copied before clearing, since both passes read it. Each pass keeps the usual order
        // within its group: if B and D of A, B, C, D can be worn, the result is B, D, A, C.
        const List<Ptr<ItemSchema>> sorted = items;
        items.clear();
        for (const bool fits : {true, false})  // what he can't wear comes last, unless it is to go
            std::ranges::copy_if(sorted, std::back_inserter(items),
                                 [&](const auto& item) { return ItemSchemaUtil::CanEquip(*item, *hero) == fits; });
    };
    listUnequippedItem->postProcessor = [this, about = AboutItems()](UIItemListElem& element) {
        element.SetParamOnly(about);
        SetTags(element);
        // A cell that is filled anew has to get its toggle back if its thing is chosen for sale.
        if (UIToggle* toggle = toSell.Contains(element.Source()) ? element.Object().Get<UIToggle>() : nullptr) toggle->Set(true);
        if (!comparing.IsRunning()) comparing = GetWorld().Start(*this, Compare());  // it came while the player was scrolling
    };
    // What is chosen for sale stays so, in whichever tab it lies.
    List<Ptr<ItemSchema>> kept = std::exchange(toSell, Empty);
    // Unselecting runs OnUnselectedItem, which removes things from toSell while selling. That is
    // why the list was moved out beforehand. It goes back, less what has left the bag, before the
    // cells are filled, because the post-processor reads it.
    listUnequippedItem->UnselectAll();
    std::erase_if(kept, [](const Ptr<ItemSchema>& item) { return !Team().items.Contains(item); });
    toSell = kept;
    listUnequippedItem->SetSourceList(Spare()).Renew();
    if (isSelling) RefreshSellInfo();
    else ChooseUsable();
    Switch(switcherHasItemOfEquipType, listUnequippedItem->FilteredSourceCount() > 0);
    Switch(switcherIsFromElsewhere, _filterCtx->EquipType() == "ElStoneSub");
    Switch(switcherCanAutoUnequip, !isSelling && !WornIn(View()->CurPresetIdx()).empty());
    // An earlier search still running would judge the old shelf and could set the switches after
    // the new one has.
    lookingForBetter.Stop();
    lookingForBetter = GetWorld().Start(*this, LookForBetter());
    RefreshCompareTags();
    RefreshBagSize();
}

/// Whether "Wear the best" has something to put on, or to tell.
Routine HeroViewContextGear::LookForBetter() {
    constexpr size_t InOneFrame = 6;  // each costs a look at the whole hero
    const Ptr<ActorSchema> hero = Hero();
    const List<Ptr<ItemSchema>> spare = Spare();
    const int32_t preset = View()->CurPresetIdx(), applied = View()->EquipPresetApplyFlag();
    // Null means that there is nothing to change, and it is null throughout a sale, which turns
    // off both the button and its highlight.
    const Ptr<ActorSchema> best = isSelling ? nullptr : InBest(GetName(), *hero, spare, preset);
    const auto power = [&](const ActorSchema& him) { return ActorSchemaUtil::CalcBattlePower(him, preset, applied); };
    bool canBe = best != nullptr;
    Switch(switcherCanAutoEquip, canBe);
    // A best outfit of equal power can be put on but isn't highlighted: with 1,000 now and 1,000
    // after, switcherCanAutoEquip is on and hasBetter is false.
    hasBetter = canBe && power(*best) > power(*hero);  // the amber button: what only promises more later may wait
    Switch(switcherHasBetter, hasBetter);
    LightNext();
    if (isSelling || GetName() != "Equip") co_return;
    // Runs only if the best outfit has offered nothing, and stops at the first find. Fourteen
    // spare things are looked at as 6, 6 and 2, with a frame awaited before each batch.
    for (size_t i = 0; i < spare.size() && !canBe; i += InOneFrame) {
        co_await NextFrame();
        const List<Ptr<ItemSchema>> some(spare.begin() + ptrdiff_t(i), spare.begin() + ptrdiff_t(std::min(i + InOneFrame, spare.size())));
        canBe = BetterThing::For(*hero, some, preset, applied).thing != nullptr;
    }
    Switch(switcherCanAutoEquip, canBe);
}

// Reads the first kind of the shelf's filter, so RenewUnequippedItemList must have set a filter
// that isn't empty before anything here asks for the bag.
int32_t HeroViewContextGear::BagId() const { return ItemRows().GetBagIdByItemKindType(listUnequippedItem->kindTypeFilters[0]); }
void HeroViewContextGear::RefreshBagSize() {
    constexpr int32_t Many = 12;  // so few are seen at a glance: nothing is to be sorted, nor to be made room for
    // With all types shown and no sale on, 11 things leave this off and 12 turn it on. A sale or a
    // narrower type turns it on whatever the number.
    Switch(switcherHasMany, Team().CountItemByBagId(BagId()) >= Many || isSelling || _filterCtx->EquipType() != _filterCtx->AllType());
    Switch(switcherCanExtend, ItemDeals::CanExtendBag(Team(), BagId()));
    const int32_t size = Team().GetBagSize(BagId());
    // A size of -1 stands for no limit to show, so the label is emptied; otherwise it reads like
    // "1,200/1,500".
    if (labelBagSize) labelBagSize->SetText(size == -1 ? String(Empty) : Format("{0:N0}/{1:N0}", Team().CountItemByBagId(BagId()), size));
}
void HeroViewContextGear::ExtendBagSize() {
    ExtendBagSizeSequence::Run(BagId(), GetName(), {this, [this](bool done) {
        if (done) RefreshBagSize();
    }});
}

/// Also told of the tab that the page begins with, and that may be late: by then he holds what the page was opened for.
void HeroViewContextGear::OnChangeEquipTypeTab(const String& tab) {
    if (!_filterCtx) return;
    // Comparing the type before and after means that being told the same tab again doesn't rebuild
    // the shelf and throw away the choice.
    const String before = _filterCtx->EquipType();
    _filterCtx->SetEquipType(tab);
    if (_filterCtx->EquipType() != before && Hero()) RenewUnequippedItemList();
}
void HeroViewContextGear::OnShowFilterPopup() {
    // The popup works on the very filter object of this tab, so the renewal needs nothing handed
    // back. The reference is tested first, because the page may be gone by the time of the answer.
    UIEquipFilterPopup::Show(_filterCtx, [self = Ref<HeroViewContextGear>(this)](bool canRenew) {
        if (!canRenew || !self || !self->Hero()) return;
        self->KeepInHand(&HeroViewContextGear::RenewUnequippedItemList);
    });
}

// ---- what a thing would change ----

EquipSlotType HeroViewContextGear::ChosenPlace() const {
    // The zero slot type stands for no place chosen.
    const auto places = listEquippedItem ? listEquippedItem->SelectedElems() : List<UIItemListElem*>(Empty);
    return places.empty() || !places[0] ? EquipSlotType{} : places[0]->slotType;
}
/// Where it would go: the place that is chosen, the free one that was touched, the first that is free, or the first of its kind.
int32_t HeroViewContextGear::SlotFor(const ItemSchema& item) const {
    // A place that can't take this kind is passed over, so a chosen weapon place doesn't draw
    // armour to it. Both ShowChoice and Wear ask here, which keeps the preview and the deed at the
    // same slot.
    for (const EquipSlotType place : {ChosenPlace(), touchedPlace})
        if (Global::CanEquipToSlotOfKindType(KindOf(item), place)) return int32_t(place);
    return PlaceFor(*Hero(), KindOf(item), View()->CurPresetIdx());
}

// With a null item the slot is tried empty; that is how ShowChoice finds out what a worn thing is
// worth.
Ptr<ActorSchema> HeroViewContextGear::HeroWith(const Ptr<ItemSchema>& item, int32_t slot) const {
    return TryOn(*Hero(), item.get(), slot, View()->CurPresetIdx());
}
int32_t HeroViewContextGear::PowerWith(const Ptr<ItemSchema>& item, int32_t slot) const {
    return ActorSchemaUtil::CalcBattlePower(*HeroWith(item, slot), View()->CurPresetIdx(), View()->EquipPresetApplyFlag());
}

/// On the shelf, and on the hero.
void HeroViewContextGear::SetMarks(UIItemListElem& element) const {
    // A source of type 0 counts as an empty place. Tags are written whether on or off, so a cell
    // that is given another thing doesn't keep an old mark.
    const bool isThere = element.Source() && element.Source()->type != 0;
    element.SetTagActive("Lock", isThere && element.Source()->locked);
    element.SetTagActive("Potential", isThere && _filterCtx && _filterCtx->sorterType == "Potential");
}
void HeroViewContextGear::SetTags(UIItemListElem& element) const {
    element.SetTagActive("Unable", Hero() && !ItemSchemaUtil::CanEquip(*element.Source(), *Hero()));
    SetMarks(element);
}
void HeroViewContextGear::RefreshCompareTags() {
    if (!Hero() || !listUnequippedItem) return;
    for (UIItemListElem* place : listEquippedItem ? listEquippedItem->ContElems() : List<UIItemListElem*>(Empty)) {
        if (!place) continue;
        SetMarks(*place);
        place->RefreshTags();
    }
    for (UIItemListElem* element : listUnequippedItem->ContElems()) {
        if (!element) continue;
        SetTags(*element);
        element->RefreshTags();
    }
    // Starts the comparison again from the top. When a cell arrives by scrolling, the
    // post-processor starts Compare without this reset, and it goes on where it had stopped.
    compared = 0;
    comparing.Stop();
    comparing = GetWorld().Start(*this, Compare());
}
/// Marks what would make the hero stronger or weaker; while a place is chosen, at that place. Each costs a look at the whole hero: a few in
/// each frame, from the top.
Routine HeroViewContextGear::Compare() {
    constexpr size_t InOneFrame = 6;
    while (true) {
        co_await NextFrame();  // a renewal asks for it several times
        const Ptr<ActorSchema> hero = Hero();
        // Hero, cells and place are fetched anew after each awaited frame, since any of them may
        // have changed. With 15 cells the batches are 6, 6 and 3, and the next round ends the
        // routine.
        const auto elements = listUnequippedItem->ContElems();
        if (!hero || compared >= elements.size()) co_return;
        const int32_t now = HeroPower::Of(*hero, View()->CurPresetIdx(), View()->EquipPresetApplyFlag());
        const EquipSlotType place = ChosenPlace();
        for (const size_t end = std::min(compared + InOneFrame, elements.size()); compared < end; ++compared) {
            UIItemListElem* element = elements[compared];
            if (!element || !ItemSchemaUtil::CanEquip(*element->Source(), *hero)) continue;
            // While a place is chosen, a thing for other places counts as no change and so shows
            // neither mark.
            const bool fits = place == EquipSlotType{} || Global::CanEquipToSlotOfKindType(KindOf(*element->Source()), place);
            const int32_t change = fits ? PowerWith(element->Source(), SlotFor(*element->Source())) - now : 0;
            element->SetTagActive("Up", change > 0);
            element->SetTagActive("Down", change < 0);
            element->RefreshTags();
        }
    }
}

void HeroViewContextGear::LightPlace(int32_t slot) {
    if (!listEquippedItem) return;
    for (UIItemListElem* place : listEquippedItem->ContElems()) {
        if (!place) continue;
        // Slot 0 matches no place, so LightPlace(0) puts out all lights. A free place is lit as
        // the target, a taken one as what the thing is compared with.
        const bool isIt = slot != 0 && int32_t(place->slotType) == slot, isFree = !place->Source() || place->Source()->type == 0;
        place->SetTagActive("EquipSlot", isIt && isFree);
        place->SetTagActive("Compare", isIt && !isFree);
        place->RefreshTags();
    }
}

void HeroViewContextGear::OnSelectedEquippedItem(UIItemListElem& element) {
    if (isSelling) {
        listEquippedItem->UnselectAll();
        return TakeOffToSell(element.Source());
    }
    touchedPlace = {};
    // This works one way only: choosing a worn thing empties the hand on the shelf, but choosing
    // on the shelf leaves the worn place selected, so that SlotFor can use it as the target.
    if (listUnequippedItem) listUnequippedItem->UnselectAll();
    ShowChoice(element.Source(), true);
    RefreshCompareTags();
}
/// Whoever touches an empty place sees what would help most there.
void HeroViewContextGear::HoldOutFor(EquipSlotType place) {
    if (!Hero() || !listUnequippedItem) return;
    Ptr<ItemSchema> best;
    int32_t most = 0;
    for (const Ptr<ItemSchema>& item : Spare()) {
        if (!item || !Global::CanEquipToSlotOfKindType(KindOf(*item), place) || !ItemSchemaUtil::CanEquip(*item, *Hero())) continue;
        const int32_t power = PowerWith(item, int32_t(place));
        // The first candidate is taken whatever its power, and a tie keeps the earlier one: of
        // 900, 950 and 950 the second wins. Nothing here demands that it beat the current power,
        // as the place is empty.
        if (!best || power > most) best = item, most = power;
    }
    const ItemData* own = OwnWeapon::Of(Hero()->race);
    if (!best && place == EquipSlotType::ExcWeapon && own && ItemRows().FindCraftData(own->itemType))  // nobody comes upon it by chance
        return (void)UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialCost(own->itemType, 1));
    if (!best) return UIAlert::Refuse("ui.gear.nothingthere");
    listEquippedItem->UnselectAll();  // it isn't to replace what was chosen before
    // Set after the worn list is unselected, because SlotFor prefers a selected place, and before
    // the shelf is renewed, because ChoosePlaceFor leaves a touched place alone.
    touchedPlace = place;
    const auto isIt = [&best](const Ptr<ItemSchema>& item) { return item == best; };
    // If the filter hides the best thing, the shelf has to move to its tab first, or there would
    // be nothing to select.
    if (std::ranges::none_of(listUnequippedItem->FilteredSources(), isIt)) {
        OpenTabOf(*best);
        RenewUnequippedItemList();
    }
    listUnequippedItem->SelectAndFocus([&](UIItemListElem& one) { return one.Source() == best; });
}
void HeroViewContextGear::TakeOffToSell(const Ptr<ItemSchema>& item) {
    if (!item || !Hero()) return;
    if (item->locked) return UIAlert::Refuse("code.heroviewcontextequip.1");
    AskPlayer(*this, Localizer::LT("code.bagviewcontextequip.2"), [this, item] {
        const auto add = [this, item](bool done) {
            if (!done) return UIAlert::Refuse("code.bagviewcontextequip.3");
            // Taken off here, it may still be worn in another outfit, and then it can't be sold.
            const bool isFree = !item->IsEquipped();
            if (isFree) {
                OpenTabOf(*item);
                // The thing joins the sale before Changed renews the shelf, so that its new cell
                // comes up ticked; the tab is switched before that for the same reason.
                toSell.push_back(item);
            }
            Changed(done);
            if (!isFree) return UIAlert::Refuse("code.heroviewcontextequip.8");  // another outfit keeps it
            listUnequippedItem->Focus([&](UIItemListElem& other) { return other.Source() == item; });
        };
        UnequipItemSequence::Run(Hero(), item, View()->CurPresetIdx(), View()->EquipPresetApplyFlag(), {this, add});
    });
}
// Moves the filter and the tab display to the type that holds this kind, and does nothing if the
// kind is already shown. It doesn't renew the shelf: both callers do that afterwards.
void HeroViewContextGear::OpenTabOf(const ItemSchema& item) {
    if (!tabEquipType || _filterCtx->Kinds().Contains(KindOf(item))) return;
    for (const char* key : {"Weapon", "Armor", "Acc", "RuneMain", "RuneSub", "ElStoneMain", "ElStoneSub"}) {
        if (!EquipFilterContext::KindsOf(key).Contains(KindOf(item))) continue;
        _filterCtx->SetEquipType(key);
        tabEquipType->SetSourceOnly(_filterCtx->EquipType());
    }
}
void HeroViewContextGear::OnSelectedUnequippedItem(UIItemListElem& element) {
    const Ptr<ItemSchema> item = element.Source();
    if (!isSelling) return ShowChoice(item, false);
    // The post-processor sets the toggle of a thing that is already listed, which can lead back
    // here; without this test the thing would be entered twice.
    if (toSell.Contains(item)) return;
    if (item->locked || item->IsEquipped()) {
        // For a thing both locked and worn elsewhere, the lock is named. It never enters toSell,
        // so unselecting it changes no totals.
        UIAlert::Refuse(item->locked ? "code.heroviewcontextequip.1" : "code.heroviewcontextequip.8");
        return listUnequippedItem->Unselect([&](UIItemListElem& other) { return other.Source() == item; });
    }
    toSell.push_back(item);
    RefreshSellInfo();
}
void HeroViewContextGear::OnUnselectedItem(UIItemListElem& element) {
    if (isSelling) {
        if (std::erase(toSell, element.Source()) > 0) RefreshSellInfo();
        return;
    }
    // Compared with the chosen thing, so that news of an old selection ending doesn't wipe out a
    // newer choice.
    if (element.Source() == chosen) ShowChoice(nullptr, false);
    // Having a slot type marks a place of the worn list. Without that place chosen, the marks on
    // the shelf are meant for other slots and must be worked out again.
    if (element.slotType != EquipSlotType{}) RefreshCompareTags();
}

/// Runes, lamp glass and weapons may have been made for somebody else.
static String WhoCanWear(const ItemSchema& item) {
    // An exclusive owner in the item's data goes before the heroes noted on the thing itself. If
    // neither names anybody, the general refusal is shown.
    const int32_t owner = item.CachedItemData() ? item.CachedItemData()->exclusiveRaceType : 0;
    const List<int32_t> heroes = owner != 0 ? List<int32_t>{owner} : item.heroes;
    return heroes.empty() ? Localizer::LT("code.heroviewcontextequip.2")
                          : Localizer::LTFormat("code.uiexclusiveweaponinfo.1", ItemDescTool::BuildActorBonusName(heroes));
}

void HeroViewContextGear::ShowChoice(const Ptr<ItemSchema>& item, bool isWorn) {
    chosen = item;
    Switch(switcherHasChoice, item != nullptr);
    // Without a thing the details keep their old contents; switcherHasChoice tells that there is
    // nothing to show.
    if (!item) return LightPlace(0);
    const Ptr<ActorSchema> hero = Hero();
    const bool canWear = ItemSchemaUtil::CanEquip(*item, *hero);
    LightPlace(isWorn || !canWear ? 0 : SlotFor(*item));
    Switch(switcherIsWorn, isWorn);
    Switch(switcherLocked, item->locked);
    Switch(switcherCanWear, canWear);
    if (!canWear) Write(labelWhoCan, WhoCanWear(*item));
    if (infoItem) infoItem->SetSource(item, AboutItems());
    if (infoDifference && !isWorn) {
        const auto beside = std::make_shared<UIItemCompareInfoSource>();
        const int32_t place = SlotFor(*item);
        const auto raritiesWith = [&](const ItemSchema& one) {
            return ItemSchemaUtil::GetSortedSetRaritiesForCompare(*hero, one, View()->CurPresetIdx(), place);
        };
        beside->sourceItemSchema = item;
        beside->sourceSortedSetRarities = raritiesWith(*item);
        // What would give way is looked up only if he can wear the thing; otherwise the comparison
        // has no second side and switcherReplaces is off.
        if (canWear) beside->compareItemSchema = hero->GetEquipItemSchemaAtSlot(place, View()->CurPresetIdx());
        if (beside->compareItemSchema) beside->compareSortedSetRarites = raritiesWith(*beside->compareItemSchema);
        beside->actorSchema = hero;
        Switch(switcherReplaces, beside->compareItemSchema != nullptr);
        beside->targetActorPresetIdx = View()->CurPresetIdx();
        beside->equipPresetApplyFlag = View()->EquipPresetApplyFlag();
        infoDifference->SetSource(beside);
    }
    const auto compared = std::make_shared<UIActorAbilityCompareInfoSource>();
    compared->ignoreAttackDamageType = true;
    compared->equipPresetIdx = View()->CurPresetIdx();
    // For a worn thing the hero without it is compared with the hero as he is, so the gain shown
    // is what the thing gives. For one he can't wear, both sides are the same hero and nothing
    // differs.
    compared->sourceActorSchema =
        isWorn ? HeroWith(nullptr, ItemSchemaUtil::GetEquippedSlotType(*item, View()->CurPresetIdx(), true)) : hero;
    compared->compareActorSchema = isWorn || !canWear ? hero : HeroWith(item, SlotFor(*item));
    if (infoCompare) infoCompare->SetSource(compared);
    if (!labelPower) return;
    const int32_t now = HeroPower::Of(*hero, View()->CurPresetIdx(), View()->EquipPresetApplyFlag());
    // Worn, with 1,000 now and 930 without it, a thing shows +70. From the shelf, with 970 after
    // putting it on, it shows -30 and sets weakens.
    const int32_t change = isWorn    ? now - PowerWith(nullptr, ItemSchemaUtil::GetEquippedSlotType(*item, View()->CurPresetIdx(), true))
                           : canWear ? PowerWith(item, SlotFor(*item)) - now
                                     : 0;
    weakens = change < 0;
    LightNext();
    // A negative number brings its own sign, so only the plus is written out. No change shows a
    // dash, in the colour of a gain.
    labelPower->SetText(change == 0 ? String("-") : Format(change > 0 ? "+{0:N0}" : "{0:N0}", change));
    labelPower->SetColor(ColorTable::GetColor(change < 0 ? ColorType::ItemBuffOpDown : ColorType::ItemBuffOpUp));
}
// Lit when neither a stronger outfit is waiting nor the chosen thing would weaken him.
// LookForBetter sets the one flag and ShowChoice the other, and both call this afterwards, in
// whichever order they finish.
void HeroViewContextGear::LightNext() const { Switch(switcherIsNext, !hasBetter && !weakens); }

// ---- selling ----

void HeroViewContextGear::SetSelling(bool value) {
    const bool changed = isSelling != value;
    // Set before the lists are touched, because the selection handlers run by the calls below look
    // at it to decide what a selection means.
    isSelling = value;
    toSell.clear();
    Switch(switcherIsSelling, value);
    Switch(switcherCanAdvise, !value);
    // Entering the tab outside a sale ends here, with toSell emptied and the switches set but the
    // lists untouched.
    if (!changed) return;
    listUnequippedItem->SetSelectMode(value ? UIListSelectMode::MultiSelect : UIListSelectMode::SingleSelect);
    if (value) listEquippedItem->UnselectAll();
    if (value) MarkAsSeen();  // what has just been won isn't the first to go
    ShowChoice(nullptr, false);
    if (_filterCtx) _filterCtx->isAscending = value;
    if (_filterCtx && Hero()) RenewUnequippedItemList();
    // RenewUnequippedItemList refreshes the totals only while selling, so at the end of a sale
    // they are brought back to zero here.
    RefreshSellInfo();
}
/// Back ends the sale first, as in the bag.
bool HeroViewContextGear::OnWhenBackCallback() {
    if (!isSelling) return true;
    SetSelling(false);
    return false;
}
void HeroViewContextGear::KeepAfterAll(UIItemListElem& element) {
    // Held on its own, because the refresh at the end renews the list for sale and with it
    // possibly this cell. Erased first, it makes OnUnselectedItem find nothing to remove, and the
    // totals are refreshed once.
    const Ptr<ItemSchema> item = element.Source();
    std::erase(toSell, item);
    listUnequippedItem->Unselect([&](UIItemListElem& other) { return other.Source() == item; });
    RefreshSellInfo();
}
void HeroViewContextGear::RefreshSellInfo() {
    if (listToSell) listToSell->SetSourceList(toSell).Renew();
    Write(labelTotalSellPrice, Format("{0:N0}", ItemDeals::PriceOf(toSell)));
    Write(labelSellEquipCount, Localizer::LTFormat("code.heroviewcontextequip.4", toSell.size()));
    Switch(switcherIsSelectedItemToSell, !toSell.empty());
}
void HeroViewContextGear::SellItem() {
    SellItemInEquipSequence::Run(toSell, {this, [this](bool done) {
        // The answer may come when the page has closed, and then there is no view to renew.
        if (!done || !View()) return;
        // Emptied before the renewal, which would otherwise carry over whatever of it is still in
        // the bag.
        toSell.clear();
        const ByItself happens;
        RenewUnequippedItemList();
    }});
}

// ---- putting on and taking off ----

void HeroViewContextGear::Changed(bool done) {
    // On failure or after the page has closed, nothing is redrawn.
    if (!done || !View()) return;
    const ByItself happens;  // whoever looks further down the shelf goes on there
    Renew();
}
void HeroViewContextGear::PutOn(const Ptr<ItemSchema>& item) {
    // Hands over a way to find the place, not the place itself, since renewing the list may
    // exchange its cells. The answer is null if the thing isn't on show.
    Celebrate([list = listEquippedItem, item]() -> GameObject* {
        if (list)
            for (UIItemListElem* place : list->ContElems())
                if (place && place->Source() && place->Source()->_id == item->_id) return &place->Object();
        return nullptr;
    });
}

void HeroViewContextGear::Wear() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero || !chosen) return;
    if (!ItemSchemaUtil::CanEquip(*chosen, *hero))
        return UIAlert::Show(Localizer::LT("code.heroviewcontextequip.2") + " " + GearUse::Words(*chosen));
    const int32_t preset = View()->CurPresetIdx(), slot = SlotFor(*chosen);
    // Null if the slot is free; the cost below is then counted without anything being taken off.
    const Ptr<ItemSchema> old = hero->GetEquipItemSchemaAtSlot(slot, preset);
    if (ActorSchemaUtil::IsOverCost(*chosen, old.get(), *hero, preset)) {
        if (hero->runeCostLv >= ActorRows().maxActorRuneCostLevel) return UIAlert::Refuse("ui.hero.overrunelimit");
        // One level may not be enough.
        const auto weightOf = [](const ItemSchema& rune) { return ItemRows().GetRuneCostByRarity(rune.rarity); };
        // What gives way is subtracted: with 18 in use, a new rune of 5 and an old one of 3 the
        // sum is 20, which a limit of 18 doesn't allow. The question names both numbers.
        const int32_t weight = ActorSchemaUtil::CalcCurRuneCost(*hero, preset) + weightOf(*chosen) - (old ? weightOf(*old) : 0);
        const int32_t limit = ActorRows().FindActorRuneCostLevelData(hero->CachedRaceData()->roleType, hero->runeCostLv)->maxRuneCost;
        return AskPlayer(*this, Localizer::LTFormat("code.uiheroviewunequippediteminfo.1", weight, limit),
                         [this] { OpenRuneCostLevelUpPopup(); });
    }
    // The thing is captured by itself, because Changed renews the page and may have put another
    // one in his hand before PutOn is reached. The unselecting at the end lets go of that one,
    // too.
    EquipItemSequence::Run(hero, chosen, slot, preset, View()->EquipPresetApplyFlag(), {this, [this, item = chosen](bool done) {
        Changed(done);
        if (!done) return;
        PutOn(item);
        listUnequippedItem->UnselectAll();
    }});
}
void HeroViewContextGear::TakeOff() {
    if (!Hero() || !chosen) return;
    UnequipItemSequence::Run(Hero(), chosen, View()->CurPresetIdx(), View()->EquipPresetApplyFlag(),
                             {this, [this](bool done) { Changed(done); }});
}
void HeroViewContextGear::Lock() {
    if (!chosen) return;
    LockItemSeqeunce::Run(chosen->_id, !chosen->locked, {this, [this](bool done) {
        // By the time of the answer the choice may have been dropped. The lock is read from the
        // thing again instead of being assumed.
        if (!done || !chosen) return;
        Switch(switcherLocked, chosen->locked);
        RefreshCompareTags();
    }});
}
void HeroViewContextGear::LookCloser() {
    // The lock may be changed from within the sheet, so the switch and the tags are read anew when
    // it calls back.
    if (chosen)
        UIItemSheetPopup::Show(chosen, AboutItems(), [self = Ref<HeroViewContextGear>(this)] {
            if (!self || !self->chosen) return;
            Switch(self->switcherLocked, self->chosen->locked);
            self->RefreshCompareTags();
        });
}
void HeroViewContextGear::MoveToForge() {
    if (chosen)
        UIForgeQuickMenuPopup::Show(chosen, [self = Ref<HeroViewContextGear>(this)] {
            // Stores filter, outfit and chosen thing, so that coming back from the forge finds the
            // page as it was.
            if (self) self->Remember();
        });
}

void HeroViewContextGear::DoAutoEquip() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    if (isSelling) return UIAlert::Refuse("code.heroviewcontextequip.6");
    const int32_t preset = View()->CurPresetIdx();
    const OutfitChoice::Change change = OutfitChoice::ToBest(GetName(), *hero, Spare(), preset);
    // Without a piece to put on, nothing is taken off either; the player hears of a stronger thing
    // if there is one, and is refused otherwise.
    if (change.on.empty()) {
        if (!TellStronger()) UIAlert::Refuse("bagview.equip.autoequip.not_changed");
        return;
    }
    UISoundTable::PlaySound(UISoundType::ItemAutoEquip);
    ChangeOutfitSequence::Run(hero, change.off, change.on, preset, View()->EquipPresetApplyFlag(),
                              {this, [this, on = change.on](bool done) {
        Changed(true);  // something may have come off, and nothing gone on
        if (!done) return;
        // Comes after Changed, so that the renewed places already hold the new pieces when PutOn
        // looks for them.
        for (const ChangeOutfitSequence::Piece& piece : on) PutOn(piece.item);
        if (!TellStronger()) listUnequippedItem->UnselectAll();  // what is left in the bag is worse
    }});
}
/// The best is what is worth keeping. Where something else gives more power for now, he hears what, and has it in his hand.
bool HeroViewContextGear::TellStronger() {
    // True means that the player has been told and has the thing in his hand, so DoAutoEquip then
    // neither refuses nor unselects.
    if (GetName() != "Equip" || !Hero()) return false;
    const BetterThing better = BetterThing::For(*Hero(), Spare(), View()->CurPresetIdx(), View()->EquipPresetApplyFlag());
    if (!better.thing) return false;
    listUnequippedItem->SelectAndFocus([&](UIItemListElem& element) { return element.Source() == better.thing; });
    UIAlert::Tell("ui.outfit.keeps", ItemDescTool::GetItemName(better.thing->type), better.gain);
    return true;
}

void HeroViewContextGear::DoAutoUnequip() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    if (isSelling) return UIAlert::Refuse("code.heroviewcontextequip.6");
    List<ChangeOutfitSequence::Piece> off = Empty;
    for (const EquipSlotType slot : OutfitChoice::Slots(GetName()))
        if (const Ptr<ItemSchema> worn = hero->GetEquipItemSchemaAtSlot(int32_t(slot), View()->CurPresetIdx()))
            off.push_back({worn, int32_t(slot)});
    if (off.empty()) return UIAlert::Refuse(TabOf(GetName()).nothingToTakeOff);
    // One sound stands for the whole outfit, that of the first piece; the test above makes sure
    // there is one. Its type is copied into the callback.
    ChangeOutfitSequence::Run(hero, off, Empty, View()->CurPresetIdx(), View()->EquipPresetApplyFlag(),
                              {this, [this, first = off[0].item->type](bool done) {
        if (done) ItemSoundTable::PlayUnequipSound(first);
        Changed(done);
    }});
}

void HeroViewContextGear::ShowRecommendedEquip() {
    if (isSelling) return UIAlert::Refuse("code.heroviewcontextequip.9");
    // The popup is opened at "Armor" for the tab "Equip"; the other tabs pass on their own name.
    OpenRecommendedEquip(
        std::make_shared<RecommendedEquipPlace>(RecommendedEquipPlace{GetName() == "Equip" ? String("Armor") : GetName()}));
}
void HeroViewContextGear::OpenRecommendedEquip(const Ptr<RecommendedEquipPlace>& place) {
    if (!Hero()) return;
    // Stored before the popup opens: if the player leaves through it, the note stays and
    // OnSelectedActor opens it again at this place. If he merely closes it, the note is removed
    // below.
    Param()->gear[GetName()].recommendedEquip = place;
    UIRecommendedEquipPopup::Show(Hero()->race, place, [self = Ref<HeroViewContextGear>(this)](UIPopupResult) {
        if (!self) return;
        if (IsLeaving()) return self->Remember();
        self->Param()->gear[self->GetName()].recommendedEquip = nullptr;
    });
}

void HeroViewContextGear::OpenRuneCostLevelUpPopup() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // The answer is the text key of the obstacle, or null if the level can be raised.
    if (const char* why = ActorGrowth::ToLevelUpRuneCost(*hero)) return UIAlert::Refuse(why);
    // Works like the note for recommended gear: it survives leaving and is cleared by closing.
    Param()->gear[GetName()].showCostLevelupPopup = true;
    UIActorRuneCostLevelUpPopup::Show(hero->race, [self = Ref<HeroViewContextGear>(this)](UIPopupResult result) {
        if (!self) return;
        if (IsLeaving()) return self->Remember();
        self->Param()->gear[self->GetName()].showCostLevelupPopup = false;
        // The whole page is renewed for the new limit, but the rune he wanted to wear stays in his
        // hand, so he can go straight on to it.
        if (result == UIPopupResult::Yes) self->KeepInHand(&HeroViewContextGear::Renew);
    });
}

}  // namespace game
