/*
 * Popups around the alchemy kettles: who works at one, what it brews, starting several together,
 * paying to finish early, and notices of a new level or a product. The checks come from
 * AlchemyDeals, which answers with the key of a reason, or null when a step is allowed; sequences
 * then carry the step out and report whether it was done. Costs and reasons are worked out again
 * at each refresh, because stock and time move on while a popup is open. For a player who leaves
 * to get things, the inn's view param keeps what to show when he is back.
 */
#include "screens/inn/AlchemyPopups.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/SoundTables.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "screens/inn/AlchemySequences.h"
#include "screens/inn/InnView.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/item/CostList.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Toast.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"
#include "ui/resource/ResourceLook.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIAlchemyRecipePopup, listRecipes, infoSelectedRecipe, listCosts, labelWhyNot, labelGoldCost, rootGoldCost, switcherCanSelected,
        switcherCanRemove, switcherTakesThings, switcherHasCosts, switcherHasReady)
METHODS(UIAlchemyRecipePopup, OnSelectedRecipeList, OnSelectedGameResource, SelectRecipe, RemoveRecipe)
MEMBERS(UIAlchemyAllStartPopup, labelMsg, labelGoldCost, listCosts, listKettles, switcherCanStart, switcherTakesThings)
METHODS(UIAlchemyAllStartPopup, StartAllAlchemy, OnSelectedGameResource)
MEMBERS(UIAlchemyImmediatePopup, labelName, labelDesc)
METHODS(UIAlchemyImmediatePopup, ImmeidateCraft)
MEMBERS(UIAlchemyLevelUpPopup, labelAlchemistLv, labelNews, listNews)
MEMBERS(UIAlchemyAlert, infoReward, labelItemName)

namespace {

const AlchemyData* RecipeAt(int32_t slotIdx) { return AlchemyDeals::RecipeOf(Team().FindAlchemySchema(slotIdx).get()); }
/// Until the last batch of a kettle that boils is done.
int64_t TimeLeft(int32_t slotIdx) {
    const Ptr<AlchemySchema> kettle = Team().FindAlchemySchema(slotIdx);
    // The time counts for all batches together: started at 1000 with a craft time of 600 and 3
    // tries, at 1900 there are 1000 + 1800 - 1900 = 900 left. The slot must have a kettle with a
    // recipe, since neither is checked here.
    return kettle->lastCraftStartTime + RecipeAt(slotIdx)->craftTime * kettle->tryCnt - Now();
}

}  // namespace

// ---- who stirs ----

void UIAlchemyActorSlotPopup::Show(int32_t slotIdx, int32_t actorSlotIdx, RequestSequence::ResultCallback callback) {
    const auto isBusy = [](const ActorSchema& hero) {
        // -1 means that he stands at no kettle. Someone assigned to a kettle that isn't brewing is
        // not busy and can still be moved.
        const int32_t worksAt = Team().GetAssignedAlchemySlotIdx(hero.race);
        return worksAt != -1 && AlchemyDeals::IsBrewing(Team(), worksAt, Now());
    };
    UIActorSelectionPopup::ShowParam param;
    param.type = UIActorSelectionPopup::Type::Kettle;
    param.breakIntoDesc = Localizer::LT("ui.kettle.stars");
    param.alchemySlotIdx = slotIdx;
    param.alchemyActorSlotIdx = actorSlotIdx;
    param.curActorId = Team().GetAlchemySlotActorId(slotIdx, actorSlotIdx);
    param.canBeNone = true;
    // The reason is set when nobody at all is free; a single idle hero is enough to leave the
    // choice open.
    if (std::ranges::all_of(Team().actors, [isBusy](const Ptr<ActorSchema>& hero) { return isBusy(*hero); }))
        param.blockReason = Localizer::LT("code.innviewcontextmodecraft.12");
    param.checkSelectCallback = [isBusy](const Ptr<ActorSchema>& hero) { return !isBusy(*hero); };
    param.cantUseStateDelegate = [isBusy](const Ptr<ActorSchema>& hero) { return isBusy(*hero); };
    // Meant for a busy hero: TimeLeft needs the kettle he works at, and for someone without one
    // the slot would be -1.
    param.whyCantUse = [](const ActorSchema& hero) {
        const String left = TimeFormatter::GetSpecifiedTimeString(TimeLeft(Team().GetAssignedAlchemySlotIdx(hero.race)), 2);
        return Localizer::LTFormat("code.uialchemyactorslotpopup.1", left);
    };
    // Marks those who stand at another place, be it at this kettle or a different one. Whoever
    // holds the place being filled is left out.
    param.assignedStateDelegate = [current = param.curActorId](const Ptr<ActorSchema>& hero) {
        return hero->_id != current && Team().GetAssignedAlchemySlotIdx(hero->race) != -1;
    };
    param.asksAboutAssigned = false;
    param.customSorter = [isBusy](const ActorFilterContext&) -> UIActorListSorter::Sorter {
        return [isBusy](List<Ptr<ActorSchema>>& heroes) {
            using Key = std::tuple<bool, bool, int32_t, int32_t>;
            // The keys are worked out once for each hero and not again at each comparison. Since
            // false sorts before true, the unassigned come first, then those at idle kettles, then
            // the busy. Within a group the higher bonus leads because it is negated: 30 and 10
            // become -30 and -10. The race settles what is left.
            std::vector<std::pair<Key, Ptr<ActorSchema>>> keyed;
            for (const auto& hero : heroes)
                keyed.push_back({{Team().GetAssignedAlchemySlotIdx(hero->race) != -1, isBusy(*hero),
                                  -ItemRows().FindAlchemyAmountBonus(hero->grade, hero->awkLevel), hero->race},
                                 hero});
            std::ranges::sort(keyed, {}, [](const auto& one) { return one.first; });
            for (size_t i = 0; i < keyed.size(); ++i) heroes[i] = keyed[i].second;
        };
    };
    param.selectCallback = [=](const Ptr<ActorSchema>& hero, const String& current) {
        // Choosing whoever stands there already changes nothing, so no request is sent and
        // `callback` isn't called.
        if (hero && hero->_id == current) return true;
        const auto placed = [callback](bool isDone) {
            // The selection is closed before the caller hears, and after a failure it stays open
            // for another try.
            if (isDone) UIActorSelectionPopup::CloseForcefully();
            callback(isDone);
        };
        // No hero means that the place is to be emptied, which is sent as NilId.
        ChangeAlchemyActorSlotSequence::Run(slotIdx, actorSlotIdx, hero ? hero->_id : String(NilId), true, placed);
        return false;  // it stays open until somebody stands there: he may be wanted elsewhere
    };
    UIActorSelectionPopup::Show(param, nullptr);
}

// ---- what it brews ----

void UIAlchemyRecipePopup::Show(int32_t slotIdx, UIPopupCallback callback, const AlchemyData* wanted) {
    if (auto* popup = UIPopupBase::Show<UIAlchemyRecipePopup>("Ui/Popup/Alchemy/AlchemyRecipePopup", std::move(callback)))
        popup->Init(slotIdx, wanted);
}

/// The player has all that it takes, and not too many other kettles brew it.
bool UIAlchemyRecipePopup::IsReady(const AlchemyData& recipe) const {
    // The recipe that this kettle has now is allowed even if CountFree gives 0, because the kettle
    // itself may be the one that takes up the last place.
    const bool mayBrew = AlchemyDeals::CountFree(recipe, Team()) > 0 || &recipe == RecipeAt(_selectedSlotIdx);
    return mayBrew && !AlchemyDeals::WhyLocked(recipe, Team()) &&
           GameResourceDataUtil::CanPayCosts(AlchemyDeals::GetCosts(recipe, 1), Team(), Now());
}

void UIAlchemyRecipePopup::Init(int32_t slotIdx, const AlchemyData* wanted) {
    // Has to be set before the list is filled, because IsReady reads it for each tag.
    _selectedSlotIdx = slotIdx;
    // The check gives null when nothing stands against removing, hence the negation.
    Switch(switcherCanRemove, !AlchemyDeals::ToRemoveRecipe(Team(), slotIdx, Now()));
    if (!listRecipes) return;
    List<const AlchemyData*> recipes = Empty;
    for (const auto& recipe : ItemRows().alchemyDatas) recipes.push_back(recipe.get());
    listRecipes->customSorter = UIAlchemyRecipeListSorter::DefaultSorter();
    // The tag asks IsReady again whenever tags are refreshed, so ShowSelected can update the whole
    // list without renewing it.
    listRecipes->postProcessor = [this](UIAlchemyRecipeListElem& elem) {
        elem.SetTagActivator("Ready", [this, recipe = elem.Source()] { return IsReady(*recipe); });
    };
    listRecipes->SetSourceList(recipes).Renew();
    // A recipe asked for by the caller goes first, then the one in the kettle, then the top of the
    // list. That last one is read after the renewal, so it is the first in the order the player
    // sees and not in that of the data.
    const AlchemyData* now = wanted ? wanted : RecipeAt(slotIdx);
    const AlchemyData* first = now || recipes.empty() ? now : listRecipes->FilteredSources()[0];
    listRecipes->SelectAndFocus([first](UIAlchemyRecipeListElem& elem) { return elem.Source() == first; });
}

void UIAlchemyRecipePopup::OnSelectedRecipeList(UIAlchemyRecipeListElem& elem) {
    _selected = elem.Source();
    ShowSelected();
}

// Needs `_selected`. It is also run again after things were bought, so it works out costs, tags
// and reasons afresh and keeps nothing from the last time.
void UIAlchemyRecipePopup::ShowSelected() {
    if (infoSelectedRecipe) infoSelectedRecipe->SetSource(_selected);
    const GameResources costs = AlchemyDeals::GetCosts(*_selected, 1);
    ListCosts(listCosts, GameResourceDataUtil::GetItemCostsToGameResource(costs));
    const int32_t gold = GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold);
    WriteGoldCost(labelGoldCost, gold);
    game::Show(rootGoldCost, gold > 0);
    Switch(switcherTakesThings, !costs.empty());
    // Asks about the whole list and not just the selected recipe: it tells whether there is
    // anything that could be brewed right now.
    Switch(switcherHasReady, std::ranges::any_of(listRecipes->Sources(), [this](const auto* recipe) { return IsReady(*recipe); }));
    listRecipes->RefreshAllTagsOfElems();
    const char* why = WhyNot();
    const bool hasCosts = GameResourceDataUtil::CanPayCosts(costs, Team(), Now());
    Switch(switcherCanSelected, !why);
    // A reason hides the lack of things: with one, this switch is on whatever the stock is, and
    // the reason is the text shown. Without one, a shortage turns this switch off and gives its
    // own text, while switcherCanSelected stays on, because a recipe may be chosen before its
    // things are there.
    Switch(switcherHasCosts, hasCosts || why);
    if (!why && !hasCosts) why = "code.uialchemyrecipepopup.4";
    Write(labelWhyNot, why ? Localizer::LT(why) : String(Empty));
}

/// Whoever goes to get it finds this brew chosen when he asks again what the kettle shall make.
void UIAlchemyRecipePopup::OnSelectedGameResource(UIGameResourceListElem& elem) {
    // The recipe is copied into the callback now, so it is the one that was selected when the
    // player tapped, and the popup isn't needed any more when he leaves.
    const auto goes = [brew = _selected] {
        auto* inn = ViewLoader::Instance().GetViewParam<InnViewParam>(ViewType::InnView);
        if (inn) inn->alchemyContextParam.wanted = brew;
        InnView::GoForThings();
    };
    UIGameResourceLocationInfoPopup::Show(elem.Source(), goes, [self = Ref<UIAlchemyRecipePopup>(this)](UIPopupResult) {
        if (self) self->ShowSelected();  // some of it can be had on the spot
    });
}

// Null means that the recipe can be chosen. The lock is looked at first, so a locked recipe gets
// that reason even if the kettle would refuse it too. Costs are no part of this.
const char* UIAlchemyRecipePopup::WhyNot() const {
    if (AlchemyDeals::WhyLocked(*_selected, Team())) return "code.uialchemyrecipepopup.2";  // the page says what it asks for
    return AlchemyDeals::ToChangeRecipe(Team(), _selectedSlotIdx, _selected->gameResourceType, _selected->itemType, Now());
}

void UIAlchemyRecipePopup::SelectRecipe() {
    if (!_selected) return;
    // Asked again at the tap, since time or the team may have changed since the last refresh.
    if (const char* why = WhyNot()) return UIAlert::Refuse(why);
    ChangeAlchemyRecipeSequence::Run(_selectedSlotIdx, _selected->gameResourceType, _selected->itemType, {this, [this](bool isDone) {
        // The popup closes on success; after a failure it stays, with the same recipe selected.
        if (isDone) Yes();
    }});
}
void UIAlchemyRecipePopup::RemoveRecipe() {
    RemoveAlchemyRecipeSequence::Run(_selectedSlotIdx, {this, [this](bool isDone) {
        if (isDone) Yes();
    }});
}

// ---- all of them ----

void UIAlchemyAllStartPopup::Show(const List<int32_t>& slotIdxs, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIAlchemyAllStartPopup>("Ui/Popup/Alchemy/AlchemyAllStartPopup", std::move(callback));
    if (!popup) return;
    popup->_targetAlchemies = slotIdxs;
    GameResourceDataSet all;
    List<const AlchemyData*> recipes = Empty;
    for (const int32_t slotIdx : slotIdxs) {
        const AlchemyData& recipe = *RecipeAt(slotIdx);
        // Costs are for one batch in each kettle, which has to match the `tryCnt` of 1 that
        // StartAllAlchemy sends.
        all.Add(AlchemyDeals::GetCosts(recipe, 1));
        // The rewards are changed to include the bonus of this kettle's workers, so it is done on
        // a clone; the recipe in the tables is shared. Two kettles with the same recipe get a
        // clone each, as their bonuses may differ.
        const Ptr<AlchemyData> own = Clone(recipe);
        own->rewardGens = AlchemyDeals::GetProducts(recipe, AlchemyDeals::GetBonus(Team(), slotIdx, Now()));
        // The list gets raw pointers to the clones, so the popup has to own them for as long as it
        // shows them.
        popup->_recipes.push_back(own);
        recipes.push_back(own.get());
    }
    if (popup->listKettles) popup->listKettles->SetSourceList(recipes).Renew();
    popup->costs = GameResourceDataUtil::MergeGameResources(all.ToList());
    Write(popup->labelMsg, Localizer::LTFormat("code.uialchemyallstartpopup.4", slotIdxs.size()));
    popup->ShowCosts();
    // Things may be gained or spent while the popup is open, so the costs and the start switch are
    // refreshed with each change that the account tells of.
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) { popup->ShowCosts(); });
}
void UIAlchemyAllStartPopup::ShowCosts() {
    const GameResources things = GameResourceDataUtil::GetItemCostsToGameResource(costs);
    ListCosts(listCosts, things);
    WriteGoldCostOrFree(labelGoldCost, costs);
    // One kettle with a reason against it is enough to turn the start off for them all. Time and
    // team are read anew, so this can change between two refreshes.
    const bool areMinded =
        std::ranges::none_of(_targetAlchemies, [](int32_t slot) { return AlchemyDeals::ToStart(Team(), slot, 1, Now()); });
    Switch(switcherTakesThings, !things.empty());
    Switch(switcherCanStart, areMinded && GameResourceDataUtil::CanPayCosts(things, Team(), Now()));
}

/// Whoever goes away to get what is missing finds this question again; whoever answers it doesn't.
static void ComeBackToAllStart(bool value) {
    // The wish is kept in the inn's view param because it has to outlast this popup. Without such
    // a param nothing is remembered.
    if (auto* inn = ViewLoader::Instance().GetViewParam<InnViewParam>(ViewType::InnView))
        inn->alchemyContextParam.showAllStartPopup = value;
}
void UIAlchemyAllStartPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // An ordinary close takes back the wish, or the popup would open again on the next visit to
    // the inn. Closing itself is never refused.
    ComeBackToAllStart(false);
    answer(true);
}
void UIAlchemyAllStartPopup::OnSelectedGameResource(UIGameResourceListElem& elem) {
    UIGameResourceLocationInfoPopup::Show(elem.Source(), [] {
        // Set before leaving, so that it is in the param by the time the inn is shown again.
        ComeBackToAllStart(true);
        InnView::GoForThings();
    });
}

void UIAlchemyAllStartPopup::StartAllAlchemy() {
    // All kettles go into one request with one batch each, in the order in which they were passed
    // to Show.
    StartAlchemySequence::Units units;
    for (const int32_t slotIdx : _targetAlchemies) {
        const auto unit = std::make_shared<GameRequest::StartAlchemy::RequestUnit>();
        unit->slotIdx = slotIdx;
        unit->tryCnt = 1;
        units.push_back(unit);
    }
    StartAlchemySequence::Run(units, false, nullptr, {this, [this](bool isLit) {
        // Just the sound depends on the result; the popup closes with Yes in both cases.
        if (isLit) UISoundTable::PlaySound(UISoundType::InnAlchemyStart);
        Yes();
    }});
}

// ---- hurry ----

void UIAlchemyImmediatePopup::Show(int32_t slotIdx, UIPopupCallback callback) {
    // No costs means that there is nothing to hurry. This is asked before anything else, because
    // the name and the time below need a kettle with a recipe.
    if (AlchemyDeals::GetImmediateCosts(Team(), slotIdx, Now()).empty()) return UIAlert::Refuse("code.uiinnitemcraftimmediatepopup.3");
    auto* popup = UIPopupBase::Show<UIAlchemyImmediatePopup>("Ui/Popup/Alchemy/AlchemyImmediatePopup", std::move(callback));
    if (!popup) return;
    popup->_slotIdx = slotIdx;
    Write(popup->labelName, UIAlchemyRecipeInfo::NameOf(*RecipeAt(slotIdx)));
    popup->ShowPrice();
    // The timer hangs on the popup's object and runs for the time left at opening. Each update
    // writes the price again, and when the brew is done by itself the popup closes, since there is
    // nothing left to pay for.
    TimeEventSystem::Attach(popup->Object())
        .SetTimeout("Ready", TimeEventPriority::Medium, TimeLeft(slotIdx))
        .SetOnUpdate([popup](int64_t) {
        popup->ShowPrice();
    }).SetOnTime([popup](int64_t) {
        popup->Close();
        return TimeEventOnTimeResult::StopRunning;
    });
}
/// It falls while the player thinks.
void UIAlchemyImmediatePopup::ShowPrice() {
    const GameResources costs = AlchemyDeals::GetImmediateCosts(Team(), _slotIdx, Now());
    // The brew may be done a moment before the popup closes; the last price and text then simply
    // stay.
    if (costs.empty()) return;
    // The old price is kept for comparison: the text has the time in it and is written at each
    // update, but the price element is set again only when the amount has changed.
    const int32_t before = std::exchange(_costPoint, GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Crystal));
    Write(labelDesc,
          Localizer::LTFormat("code.uiinnitemcraftimmediatepopup.1", _costPoint, UIAlchemyRecipeInfo::NameOf(*RecipeAt(_slotIdx)),
                              TimeFormatter::GetSpecifiedTimeString(TimeLeft(_slotIdx), 2)));
    if (auto* price = Object().GetInChildren<UIGameResourceInfo>(); price && before != _costPoint) price->SetSource(costs[0]);
}
void UIAlchemyImmediatePopup::ImmeidateCraft() {
    // Sends the price last shown and not a newly calculated one, so the request carries the amount
    // that the player agreed to.
    ImmediateAlchemySequence::Run(_slotIdx, _costPoint, {this, [this](bool isDone) { isDone ? Yes() : No(); }});
}

// ---- what came of it ----

void UIAlchemyLevelUpPopup::Show(int32_t oldLevel) {
    auto* popup = UIPopupBase::Show<UIAlchemyLevelUpPopup>("Ui/Popup/Inn/AlchemyLevelUpPopup");
    if (!popup) return;
    Write(popup->labelAlchemistLv, Format("{0}", Team().alcLevel));
    GameResources news = Empty;
    for (const auto& recipe : ItemRows().alchemyDatas) {
        // Covers each level gained, even several at once: from 3 to 5, recipes that ask for 4 or 5
        // are news, those for 3 or 6 are not. Other conditions aren't looked at, so a recipe
        // listed here may still be locked for another reason.
        const auto opensNow = [oldLevel](const auto& condition) {
            return condition->condType == int32_t(ItemCraftCondType::AlchemyLevel) && condition->level > oldLevel &&
                   condition->level <= Team().alcLevel;
        };
        if (std::ranges::any_of(recipe->condDatas, opensNow) && !recipe->rewardGens.empty())
            news.push_back(ResourceLook::ExampleOf(*recipe->rewardGens.front()));
    }
    // Without a new recipe the popup still appears, with a different line and an empty list.
    Write(popup->labelNews, Localizer::LT(news.empty() ? "ui.kettle.nonews" : "ui.kettle.news"));
    if (popup->listNews) popup->listNews->SetSourceList(news).Renew();
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

void UIAlchemyAlert::Show(const AlchemyData& recipe) {
    auto* toast = Toast::Show<UIAlchemyAlert>("Ui/Prefab/Alert/UIAlchemyAlert", 2);
    if (!toast) return;
    // The first reward stands for the recipe; if it has none, the notice shows the name alone.
    if (toast->infoReward && !recipe.rewardGens.empty()) toast->infoReward->SetSource(recipe.rewardGens[0]);
    Write(toast->labelItemName, UIAlchemyRecipeInfo::NameOf(recipe));
}

}  // namespace game
