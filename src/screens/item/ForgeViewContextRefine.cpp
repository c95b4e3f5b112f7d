/*
 * Runs the forge pages that improve one thing: raising its awakening, strengthening one of its
 * traits, or turning a trait into another. The shared part keeps the thing, the twin to be given
 * for it and the position of the chosen trait, and draws the page from the Step that the mode's
 * Next() works out. Refresh rebuilds the page and drops the twin, while RefreshStep only redraws
 * costs, chance and limits for the present choice. Go hands over to the mode's Run, which starts a
 * sequence; its answer leads through an animation back to Refresh. While that lasts, isAtWork
 * keeps account changes from redrawing the page.
 */
#include "screens/item/ForgeViewContextRefine.h"

#include <algorithm>
#include <utility>

#include "account/item/ItemDescTool.h"
#include "account/item/ItemGrowth.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/ItemSelectionPopups.h"
#include "screens/item/UIItemBuffOpConfirmPopup.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"

namespace game {

MEMBERS(ForgeViewContextRefine, itemInfo, buffOpList, candidateBuffOpList, infoTwin, costList, goldCostLabel, successRateLabel, gainLabel,
        reqDurDescLabel, canDoSwitcher, reqSameItemCostSwitcher, switcherHasTwin, switcherHasCandidates, switcherCanMend)
MAY_LACK(ForgeViewContextRefine, buffOpList, candidateBuffOpList, infoTwin, successRateLabel, reqDurDescLabel, reqSameItemCostSwitcher,
         switcherHasTwin, switcherHasCandidates, switcherCanMend)
METHODS(ForgeViewContextRefine, OnBuffOpSelected, ChooseTwin, Go, OnChargeBtn, FindMaterial, OnEquipInfoBtn, OnDescBtn)
MEMBERS(ForgeViewContextAwakening, canAwakeningSwitcher)
MEMBERS(ForgeViewContextRuneAwakening)
MEMBERS(ForgeViewContextPotenEnchant, hasNotEnchantableOpSwitcher, labelWhyNot, labelGainName)
MEMBERS(ForgeViewContextRunePotenEnchant)
MEMBERS(ForgeViewContextOpChange, canChangeSwitcher, switcherHasOptions)
MEMBERS(ForgeViewContextRuneOpChange)

namespace {

/// Why a trait stays as it is. `rarity` is the lowest in which it can go on.
String Said(TraitLimit limit, const char* otherwise, int32_t rarity = 0) {
    // Limits without a case of their own, None and Never among them, get the words of the caller,
    // so each mode can word its plain refusal itself. Only Rarity makes use of the number.
    switch (limit) {
        case TraitLimit::Fixed:
            return Localizer::LT("ui.forge.limit.fixed");
        case TraitLimit::Worn:
            return Localizer::LT("ui.forge.limit.worn");
        case TraitLimit::WornOut:
            return Localizer::LT("ui.forge.limit.wornout");
        case TraitLimit::Best:
            return Localizer::LT("ui.forge.limit.best");
        case TraitLimit::Rarity:
            return Localizer::LTFormat("ui.forge.limit.rarity", ItemDescTool::BuildItemRarityName(rarity));
        case TraitLimit::Awakening:
            return Localizer::LT("ui.forge.limit.awakening");
        default:
            return Localizer::LT(otherwise);
    }
}

}  // namespace

// ---- what all of them do ----

void ForgeViewContextRefine::ResetPrivateVariables() {
    _item = _selectedMat = nullptr;
    // Minus one stands for no chosen trait; the modes' CanChoose turns it down before anything is
    // looked up in ops.
    position = -1;
}

void ForgeViewContextRefine::OnEnter() {
    // Without a new target the thing from before stays; only when there is neither does the player
    // have to choose one.
    if (const Ptr<ItemSchema> wanted = TakeTarget(StartupId())) _item = wanted;
    if (!_item) return View()->ChooseThing();
    View()->RefreshTabMenuActives(*_item);
    View()->BackgroundCameraFocusCenter();
    View()->HideNpcSpeech();
    // What OnExit left is taken out here, so it is used for one return only and can't come up
    // again at a later visit.
    const auto chosen = std::exchange(Param()->refining, {});
    // A trait's position means something only for the same thing in the same mode; for any other,
    // the page starts with none chosen.
    const bool isAsLeft = chosen.mode == GetName() && chosen.thingId == _item->_id;
    position = isAsLeft ? chosen.trait : -1;
    // This has to come after position is set, as Refresh tries to select that trait again, and
    // before the twin is put back, as Refresh clears it.
    Refresh();
    // The twin is looked up again by its id, since it may have been used up, locked or put on in
    // the meantime. Then it is left out, and the player chooses anew.
    if (const Ptr<ItemSchema> twin = isAsLeft ? Team().FindItemById(chosen.twinId) : nullptr;
        twin && !twin->locked && !twin->IsEquipped()) {
        _selectedMat = twin;
        RefreshStep();
    }
    if (Next().isPossible) TutorialManager::Instance().TryStart(Lesson());
}
/// Whoever went for a material finds chosen what it is for: he would pay for another trait.
void ForgeViewContextRefine::OnExit() {
    if (!_item) return;
    Param()->prevContextEquipId = _item->_id;
    Param()->refining = {GetName(), _item->_id, _selectedMat ? _selectedMat->_id : NilId, position};
}

/// What is chosen stays so, unless the thing itself has changed: an offer from an earlier visit is answered over this page.
void ForgeViewContextRefine::OnAccountChanged() {
    // During the animation the account already holds the outcome. Redrawing now would give it away
    // before it is shown; the Refresh that follows catches up.
    if (!_item || isAtWork) return;
    // Traits that changed, or a chosen one that can't go on, need the list rebuilt. Otherwise
    // RefreshStep is enough, and it keeps both the trait and the twin.
    if (ChoosesOption() && (!CanChoose(position) || _item->ops != shownOps)) Refresh();
    else RefreshStep();
}

void ForgeViewContextRefine::Refresh() {
    // This ends the time in which account changes are ignored. It stands before the check for a
    // thing, so that the flag can't stay set.
    isAtWork = false;
    if (!_item) return;
    _selectedMat = nullptr;
    // Kept for OnAccountChanged, which compares it with the thing's traits to see whether the list
    // is out of date.
    shownOps = _item->ops;
    if (itemInfo) itemInfo->SetSource(_item);
    if (buffOpList && ChoosesOption()) {
        List<Ptr<ItemBuffOpResultData>> options = Empty;  // those that the thing carries itself, not what a set gives
        int32_t value = 0;
        // The place of an option is found by looking up its matched value in ops, because the
        // built list need not have the same order. Of two equal values the first place is taken.
        for (const ItemBuffOpResultData& option : ItemSchemaUtil::BuildBuffOps(*_item))
            if ((option.categoryType == ItemBuffOpCategoryType::Default || option.categoryType == ItemBuffOpCategoryType::HeroBonus) &&
                option.TryGetMatchedOpVal(*_item, value) && IsOffered(int32_t(std::ranges::find(_item->ops, value) - _item->ops.begin())))
                options.push_back(std::make_shared<ItemBuffOpResultData>(option));
        const auto about = std::make_shared<UIItemBuffOpInfoParam>();
        about->itemSchema = _item;
        buffOpList->postProcessor = [about](UIItemBuffOpListElem& elem) { elem.SetParamOnly(about); };
        // The validator also runs for the selections that Refresh makes itself. With isRenewing
        // set it refuses those silently, so the player gets alerts only for his own touches.
        buffOpList->selectionValidator = [this](UIItemBuffOpListElem& elem) {
            const bool canBe = CanChoose(elem.FindPosition());
            if (!canBe && !isRenewing) UIAlert::Show(Refusal(elem.FindPosition()));
            return canBe;
        };
        isRenewing = true;
        buffOpList->SetSourceList(options).Renew();
        // Position is emptied first, so that -1 afterwards means that no selection came through.
        // Say trait 2 was chosen and is now worn: the validator refuses it, then one that
        // CanChoose accepts is tried, and if there is none, position goes back to 2.
        const int32_t wanted = std::exchange(position, -1);
        buffOpList->Select([wanted](UIItemBuffOpListElem& elem) { return elem.FindPosition() == wanted; });
        if (position == -1) buffOpList->Select([this](UIItemBuffOpListElem& elem) { return CanChoose(elem.FindPosition()); });
        if (position == -1) position = wanted;  // whoever mends a worn thing goes on with the trait that he had chosen
        isRenewing = false;
    }
    RefreshStep();
}

void ForgeViewContextRefine::OnBuffOpSelected(UIItemBuffOpListElem& elem) {
    position = elem.FindPosition();
    // Another trait may need no twin, or one of other heroes, so the old twin isn't carried over.
    _selectedMat = nullptr;
    // While the list is renewed this is left out: the trait may change more than once, and Refresh
    // calls RefreshStep itself at the end.
    if (!isRenewing) RefreshStep();
}

// Draws all that depends on the trait and the twin. It changes neither of them, so it can be
// called after any change of either.
void ForgeViewContextRefine::RefreshStep() {
    if (!_item) return;
    ListCandidates();
    const Step step = Next();
    Switch(reqSameItemCostSwitcher, step.isPossible && step.needsTwin);
    Switch(switcherHasTwin, _selectedMat != nullptr);
    if (infoTwin && _selectedMat) infoTwin->SetSource(_selectedMat);
    ListCosts(costList, step.costs);
    WriteGoldCostOrFree(goldCostLabel, step.costs);
    // A step that needs a twin isn't ready until one is chosen. Whether the costs can be paid is
    // asked separately below, against the account as it is now.
    const bool isReady = step.isPossible && (!step.needsTwin || _selectedMat);
    // Chances are in thousandths, so 450 is written as 45%. A withTwin of 0 or more adds the
    // second chance, the one with the chosen twin; a negative one means that there is none to
    // tell.
    Write(successRateLabel, !step.isPossible || !step.isKnown ? String("-")
                            : step.withTwin >= 0 ? Localizer::LTFormat("ui.forge.chancewith", step.chance / 10, step.withTwin / 10)
                                                 : Format("{0}%", step.chance / 10));
    Write(gainLabel, step.isKnown && !step.gain.empty() ? step.gain : String("-"));
    Write(reqDurDescLabel, WhatItWears());
    Switch(switcherCanMend, !UIItemDurChargePopup::IsWhole(*_item, Wear()));
    ShowLimits();
    if (canDoSwitcher) canDoSwitcher->Switch(isReady && GameResourceDataUtil::CanPayCosts(step.costs, Team(), Now()));
}

void ForgeViewContextRefine::ListCandidates() {
    if (!candidateBuffOpList) return;
    constexpr int32_t ChangeOpTable = 202;
    const Tuple2 range = ItemRows().GetPotentialRange(_item->type, _item->rarity, ChangeOpTable);
    const auto about = std::make_shared<UIItemBuffOpInfoParam>();
    about->itemSchema = _item;
    // The range in which the potential of a new option can fall goes to each element by way of
    // this shared parameter; the candidates themselves are built with seed 0.
    about->minPoten = range.x;
    about->maxPoten = range.y;
    candidateBuffOpList->postProcessor = [about](UIItemBuffOpListElem& elem) { elem.SetParamOnly(about); };
    const List<Ptr<ItemBuffOpResultData>> options = Candidates();
    candidateBuffOpList->SetSourceList(options).Renew();
    Switch(switcherHasCandidates, !options.empty());
}

void ForgeViewContextRefine::OnChargeBtn() {
    if (!_item) return;
    if (UIItemDurChargePopup::IsWhole(*_item, Wear())) return UIAlert::Refuse("ui.forge.whole");
    // The popup may be answered after the page is gone, so the mode is held by a Ref and tested. A
    // full Refresh follows, because mending can make traits choosable that were refused as worn.
    UIItemDurChargePopup::Show(_item, Wear(), [mode = Ref(this)](UIPopupResult result) {
        if (mode && result == UIPopupResult::Ok) mode->Refresh();
    });
}
void ForgeViewContextRefine::FindMaterial(UIGameResourceListElem& elem) {
    if (elem.Source() && elem.Source()->item) ShowPlacesOf(elem.Source()->item->type);
}
void ForgeViewContextRefine::OnEquipInfoBtn() { UIItemSheetPopup::Show(_item); }
void ForgeViewContextRefine::OnDescBtn() { UINoticePopup::Show(Words("about")); }
String ForgeViewContextRefine::Words(const char* topic) const {
    std::string_view mode = GetName().View();
    // A mode whose name begins with Rune loses these four letters and so shares its texts with the
    // mode for gear: RuneOpChange would look up the words of OpChange.
    if (mode.starts_with("Rune")) mode.remove_prefix(4);  // runes are refined like gear
    return Localizer::LT(Format("ui.forge.{0}.{1}", topic, String(mode)));
}

void ForgeViewContextRefine::ChooseTwin() {
    const Step step = Next();
    if (!step.needsTwin) return;
    // The heroes of the thing are handed on only where the step asks for a twin of the same ones;
    // otherwise the list is empty.
    UIItemSelectionPopup::Show(_item->type, step.needsSameHeroes ? _item->heroes : List<int32_t>(Empty), _item, _selectedMat,
                               Words("gives"), [mode = Ref(this)](UIPopupResult result, const Ptr<ItemSchema>& twin) {
        if (!mode || result != UIPopupResult::Yes) return;
        mode->_selectedMat = twin;
        // Only the step is redrawn: a Refresh would drop the twin that was just chosen.
        mode->RefreshStep();
    });
}
void ForgeViewContextRefine::Go() {
    if (_item) Run();
}
// Shows how a try ended. The telling is packed into a function that ShowWork gets along with the
// animation, and only there is the page refreshed. `before` has to be a copy made ahead of the
// sequence, as it is compared with the thing as it is now.
void ForgeViewContextRefine::ShowOutcome(const Ptr<ItemSchema>& before, const Ptr<ItemSchema>& twin, bool isBetter, UISoundType tune,
                                         const String& consolation) {
    const auto tell = [this, before, isBetter, tune, consolation] {
        // Remembered before Refresh, which may move on to another trait when this one has reached
        // its limit.
        const int32_t improved = position;
        {
            const ByItself happens;  // the trait that he goes on with stays in sight
            Refresh();
        }
        UISoundTable::PlaySound(tune);
        if (!isBetter) return UIAlert::Show(consolation, false);  // the tune has said it
        // Where it can't go on, another trait is chosen: whoever touches the button again would pay for that one.
        UIItemUpgradePopup::Show(before, _item, [mode = Ref(this), item = _item, improved](UIPopupResult) {
            if (mode && mode->_item == item && mode->position != improved && mode->position != -1)
                UIAlert::Show(mode->Refusal(improved), false);
        });
    };
    // Set before the animation starts, so that no account change slips in between; the Refresh in
    // the function above clears it.
    isAtWork = true;
    ShowWork(before, UISoundType::ItemAwakeningAnim, tell, AsCosts({twin}));  // whoever listens doesn't know it before he sees it
}

// ---- awakening ----

ForgeViewContextRefine::Step ForgeViewContextAwakening::Next() const {
    constexpr int32_t Certain = 1000;
    if (!ItemSchemaUtil::CanAwakening(_item->type, _item->awkLevel)) return {};
    // A free try needs neither costs nor twin, so it is answered before the row of the level is
    // looked up.
    if (ItemGrowth::IsAwakeningFree(*_item)) return {.isPossible = true};
    const ItemAwakeningLevelData& row = *ItemRows().itemAwakeningData->FindItemData(_item->type)->FindLevelData(_item->awkLevel);
    // Without a twin its level counts as 0. The chance worked out from that is not shown, as
    // isKnown stays false until one is chosen.
    const int32_t with = _selectedMat ? _selectedMat->awkLevel : 0;
    const int32_t toFreeTry = ItemRows().itemAwakeningData->maxAwkMileage - _item->awkMileage;
    // The gain is what a failed try counts towards the free one, and never more than is missing:
    // if 100 are needed and 95 are there, a row that gives 10 shows +5. A certain try can't fail,
    // so it shows a dash.
    return {.isPossible = true,
            .costs = row.costs,
            .needsTwin = true,
            .needsSameHeroes = row.reqSameActorBonusRaceForSameItemCost,
            .chance = row.GetChance(with),
            .isKnown = _selectedMat != nullptr,
            .gain = row.GetChance(with) == Certain ? String("-") : Format("+{0}", std::min(row.GetIncMileage(with), toFreeTry))};
}
void ForgeViewContextAwakening::ShowLimits() { Switch(canAwakeningSwitcher, ItemSchemaUtil::CanAwakening(_item->type, _item->awkLevel)); }
void ForgeViewContextAwakening::Run() {
    // The sequence changes the thing in place, so its former level and count have to be copied
    // first.
    const Ptr<ItemSchema> before = Clone(_item);
    LevelUpItemAwakeningLevelSequence::Run(_item, _selectedMat, {this, [this, before, twin = _selectedMat](bool done) {
        if (!done || !_item) return;  // the player may have left
        const int32_t most = ItemRows().itemAwakeningData->maxAwkMileage;
        // `done` only says that the try took place. Whether it succeeded shows in the level,
        // compared with the copy.
        const bool isBetter = _item->awkLevel > before->awkLevel;
        // The consolation is used only after a failure. If the count went from 90 to 97 of 100, it
        // names 7 gained and 3 missing; once it is full, it says that the next try is free.
        ShowOutcome(before, twin, isBetter, isBetter ? UISoundType::ItemAwakeningSuccess : UISoundType::ItemAwakeningFail,
                    _item->awkMileage >= most
                        ? Localizer::LT("ui.forge.nextfree")
                        : Localizer::LTFormat("ui.forge.counts", _item->awkMileage - before->awkMileage, most - _item->awkMileage));
    }});
}

// ---- a stronger option ----

bool ForgeViewContextPotenEnchant::CanChoose(int32_t at) const { return at >= 0 && ItemSchemaUtil::CanEnchantItemPotential(*_item, at); }
// Gives 0 where the place lies outside ops or the tables have no row for it.
int32_t ForgeViewContextPotenEnchant::RarityFor(int32_t at) const {
    const ItemPotentialEnchantItemData* data = ItemRows().itemPotentialEnchantData->FindItemData(_item->type);
    const int32_t* op = _item->ops.At(at);
    const ItemPotentialEnchantRankData* row = data && op ? data->FindRankDataByOpSeed(*op) : nullptr;
    return row ? row->reqRarity : 0;
}
String ForgeViewContextPotenEnchant::Refusal(int32_t at) const {
    return Said(TraitLimits::OfPotential(*_item, at), "code.forgeviewcontextrefinemodepotenenchant.1", RarityFor(at));
}
String ForgeViewContextPotenEnchant::WhatItWears() const {
    return Localizer::LTFormat("ui.forge.wears", ItemRows().itemPotentialEnchantData->reqDurability);
}
/// Of several reasons the one tells most about which most can be done: a higher rarity, rather than the end, and the next rather than a
/// later one.
void ForgeViewContextPotenEnchant::ShowLimits() {
    Switch(hasNotEnchantableOpSwitcher, !CanChoose(position));
    // Pairs compare by the limit first, so this leans on the order of the values in TraitLimit.
    // The rarity is negated to let the lower one win: of two traits that need rarity 4 and 5, -4
    // is greater than -5, and the first is named.
    const auto hope = [this](int32_t at) { return std::pair(TraitLimits::OfPotential(*_item, at), -RarityFor(at)); };
    int32_t best = 0;
    // Only a strictly better reason replaces the one found, so among equals the earliest trait is
    // named.
    for (int32_t i = 0; i < int32_t(_item->ops.size()); ++i)
        if (hope(i) > hope(best)) best = i;
    Write(labelWhyNot, Refusal(best));
    Write(labelGainName, Localizer::LT(Next().isPotential ? "ui.forge.potentialgain" : "ui.forge.becomes"));
}

ForgeViewContextRefine::Step ForgeViewContextPotenEnchant::Next() const {
    const ItemPotentialEnchantItemData* data = ItemRows().itemPotentialEnchantData->FindItemData(_item->type);
    const ItemPotentialEnchantRankData* row =
        data && CanChoose(position) ? data->FindRankDataByOpSeed(_item->ops[size_t(position)]) : nullptr;
    // No row means no step: no trait is chosen, it can't go on, or the tables know nothing for it.
    // Below this, position is a valid place in ops.
    if (!row) return {};
    // The twin counts by the average potential of its traits, and as 0 while none is chosen.
    const int32_t with = _selectedMat ? ItemSchemaUtil::GetItemPotentialValue(ItemSchemaUtil::GetItemPotentialAvgRate(*_selectedMat)) : 0;
    const Tuple2 gain = row->GetPotenIncRangeMinMaxWhenSuccess(with);
    // Writes the whole amount that the trait would have after the raise, not the difference;
    // raisedBy(0) is therefore the amount of today. The seed is cut off at 0xFFFF, so that a raise
    // near the top can't run past its 16 bits.
    const auto raisedBy = [this](int32_t thousandths) {
        const int32_t op = _item->ops[size_t(position)], category = ItemSchemaUtil::GetItemOpCat(op);
        const auto* templates = ItemSchemaUtil::GetItemOpDatas(_item->type, _item->heroBonus, _item->setBonus, category);
        const ItemBuffOpData& option = *(*templates)[size_t(ItemSchemaUtil::GetItemOpIdx(op))];
        const int32_t seed = std::min(ItemSchemaUtil::GetItemOpSeed(op) + ItemSchemaUtil::MakeItemOpSeeds(thousandths), 0xFFFF);
        const float amount = option.GetAmount(_item->type, _item->rarity, _item->level, seed);
        return Format("+{0}", ItemDescTool::BuildItemBuffOpAmount(option.abilityType, amount));
    };
    const auto span = [](const String& least, const String& most) {
        return least == most ? least : Localizer::LTFormat("ui.range", least, most);
    };
    const float rate = ItemSchemaUtil::ConvertSeedToRate(_item->ops[size_t(position)]);
    // A raise can't show more than is missing to 1000: with a potential of 970, a gain of 50 is
    // written as 30. At least 1 counts as missing, so the text never comes out as zero or less for
    // that reason.
    const auto potential = [missing = std::max(1, 1000 - ItemSchemaUtil::GetItemPotentialValue(rate))](int32_t thousandths) {
        return Format("+{0}%", ItemSchemaUtil::BuildItemBuffOpPotentialStr(float(std::min(thousandths, missing)) / 1000));
    };
    // Amounts are compared as they are written. If even the greatest gain leaves the same text,
    // the player would see no change, so the potential is shown instead and ShowLimits changes the
    // caption to match.
    const bool isUnseen = gain.x <= gain.y && raisedBy(gain.y) == raisedBy(0);
    // The order matters: an empty range gets a dash before anything is compared. If today's text
    // is +12, the least gain leaves +12 and the greatest makes +13, then "up to +13" is written,
    // as a range would begin with no gain at all.
    const String becomes = gain.x > gain.y                   ? String("-")
                           : isUnseen                        ? span(potential(gain.x), potential(gain.y))
                           : raisedBy(gain.x) == raisedBy(0) ? Localizer::LTFormat("ui.forge.upto", raisedBy(gain.y))
                                                             : span(raisedBy(gain.x), raisedBy(gain.y));
    // The plain chance is always the one without a twin. Next to it withTwin holds the chance with
    // the chosen one, or -1, which makes RefreshStep write a single number.
    return {.isPossible = true,
            .costs = row->costs,
            .needsTwin = row->reqSameItemCost,
            .needsSameHeroes = row->reqSameActorBonusRaceForSameItemCost,
            .chance = row->GetSuccessChance(0),
            .withTwin = _selectedMat ? row->GetSuccessChance(with) : -1,
            .gain = becomes,
            .isPotential = isUnseen};
}
void ForgeViewContextPotenEnchant::Run() {
    // Go can be called while no trait can go on, so this is asked again before the sequence gets
    // the position.
    if (!CanChoose(position)) return;
    using Result = EnchantItemPotentialSequence::ResultType;
    const Ptr<ItemSchema> before = Clone(_item);
    EnchantItemPotentialSequence::Run(_item, _selectedMat, position, {this, [this, before, twin = _selectedMat](Result result) {
        // An error is no failed try: nothing is played and no wear is reported.
        if (result == Result::Error || !_item) return;
        const bool isBetter = result == Result::Success;
        ShowOutcome(before, twin, isBetter, isBetter ? UISoundType::ItemPotenEnchantSuccess : UISoundType::ItemPotenEnchantFail,
                    Localizer::LTFormat("ui.forge.worn", ItemRows().itemPotentialEnchantData->reqDurability));
    }});
}

// ---- another option ----

/// What can turn into nothing else isn't even shown.
bool ForgeViewContextOpChange::IsOffered(int32_t at) const {
    return !ItemSchemaUtil::GetOpChangeCandidateIdxs(_item->type, _item->heroBonus, _item->ops, at).empty();
}
// The sign is tested first, as the two checks after it look the place up.
bool ForgeViewContextOpChange::CanChoose(int32_t at) const {
    return at >= 0 && ItemSchemaUtil::CanChangeItemOpSpecial(*_item, at) && IsOffered(at);
}
ForgeViewContextRefine::Step ForgeViewContextOpChange::Next() const {
    // The count is worked out ahead of the check, so that the player sees it even where no trait
    // can be changed. A thing without an opChange record counts as 0.
    const String progress = Format("{0}/{1}", _item->opChange ? _item->opChange->mileage : 0, ItemRows().itemOpChangeData->maxMileage);
    if (!CanChoose(position)) return {.gain = progress};
    // A full count makes the change free, which is told by empty costs.
    const bool isFree = ItemGrowth::HasFullOpChangeMileage(*_item);
    return {.isPossible = true,
            .costs = isFree ? GameResources(Empty) : ItemRows().itemOpChangeData->GetSpecialCosts(_item->type, _item->heroes),
            .gain = progress};
}
String ForgeViewContextOpChange::Refusal(int32_t at) const {
    return Said(TraitLimits::OfChange(*_item, at), "code.tryitemopchangespecialsequence.1");
}
TraitLimit ForgeViewContextOpChange::Limit() const {
    // One trait that can be changed is enough for None. Otherwise the greatest limit among the
    // offered traits is kept, by the order of TraitLimit; if none is offered, it stays Never, and
    // ShowLimits takes that as having no options.
    TraitLimit limit = TraitLimit::Never;
    for (int32_t i = 0; i < int32_t(_item->ops.size()); ++i) {
        if (!IsOffered(i)) continue;
        const TraitLimit own = TraitLimits::OfChange(*_item, i);
        if (own == TraitLimit::None) return own;
        limit = std::max(limit, own);
    }
    return limit;
}
void ForgeViewContextOpChange::ShowLimits() {
    const TraitLimit limit = Limit();
    Switch(canChangeSwitcher, limit == TraitLimit::None);
    Switch(switcherHasOptions, limit != TraitLimit::Never);
}
String ForgeViewContextOpChange::WhatItWears() const {
    // Where nothing can be changed, the reason takes the place of the line about wear.
    if (const TraitLimit limit = Limit(); limit != TraitLimit::None) return Said(limit, "code.tryitemopchangespecialsequence.1");
    return ItemGrowth::HasFullOpChangeMileage(*_item)
               ? Localizer::LT("code.forgeviewcontextrefinemodeopchange.5")
               : Localizer::LTFormat("code.forgeviewcontextrefinemodeopchange.1", ItemRows().itemOpChangeData->reqDurability);
}
void ForgeViewContextOpChange::Run() {
    if (!CanChoose(position)) return;
    TryItemOpChangeSpecialSequence::Run(_item, position, {this, [this](bool done) {
        if (!done || !_item) return;
        // The new option is already drawn but not yet answered. The page stands still until the
        // confirmation closes and Refresh clears the flag.
        isAtWork = true;
        ShowWork(_item, UISoundType::ItemBuffOpRefine, [this] {
            // The result isn't looked at: whichever way the player answers, the page is rebuilt
            // from the thing as it then is.
            UIItemBuffOpConfirmPopup::Show(_item, [mode = Ref(this)](UIPopupResult) {
                if (mode) mode->Refresh();
            });
        });
    }});
}
List<Ptr<ItemBuffOpResultData>> ForgeViewContextOpChange::Candidates() const {
    List<Ptr<ItemBuffOpResultData>> options = Empty;
    if (!CanChoose(position)) return options;
    // A change stays within the category of the chosen trait: the candidates are indexes into the
    // templates of that category, so both must come from the same type and bonuses.
    const int32_t category = ItemSchemaUtil::GetItemOpCat(_item->ops[size_t(position)]);
    const auto* templates = ItemSchemaUtil::GetItemOpDatas(_item->type, _item->heroBonus, _item->setBonus, category);
    for (const int32_t idx : ItemSchemaUtil::GetOpChangeCandidateIdxs(_item->type, _item->heroBonus, _item->ops, position)) {
        const ItemBuffOpData& option = *(*templates)[size_t(idx)];
        // The amount is that of seed 0, as the real one isn't drawn yet; orgOp points to the
        // template in the tables and not to a copy.
        options.push_back(std::make_shared<ItemBuffOpResultData>(
            ItemBuffOpResultData{.orgOp = &option,
                                 .abilityType = option.abilityType,
                                 .amount = option.GetAmount(_item->type, _item->rarity, _item->level, 0),
                                 .categoryType = ItemBuffOpCategoryType(category),
                                 .reqHeroRaceTypes = _item->heroes}));
    }
    return options;
}

}  // namespace game
