/*
 * Lists the meals of one kind of food and lets the player cook one of them in a popup. Choosing a
 * meal opens UIFoodCraftPopup, where slider and buttons set a count, CraftItem sends the request,
 * Cook plays the pan and Cooked shows the reward, followed by the level popup if the cook level
 * rose. After cooking and on closing, the popup calls back so that the list behind it is drawn
 * anew. The view's parameter keeps the open tab and the meal and material to return to, while the
 * save data keeps, under "Meals", the cook level up to which meals count as seen.
 */
#include "screens/inn/InnViewContextCook.h"

#include <algorithm>
#include <cmath>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/hero/ActorDescTool.h"
#include "account/inn/InnDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/item/ItemMakingSequences.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/Toast.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(InnViewContextCook, tabFilter, listCook, labelLevel, labelExp, barExp, switcherIsMaxLevel, siwtcherHasCook, switcherHasReady)
METHODS(InnViewContextCook, OnTabFilter, OnSelectedCookList)
MEMBERS(UIFoodCraftPopup, infoItemCraft, labelTeamItemCount, labelFoodCategory, labelGoldCost, labelCraftCount, labelAtOnce, listMaterial,
        sliderCraftCount, eaters, eaterNames, pan, switcherCanCraft, craftEffSec)
METHODS(UIFoodCraftPopup, SetCraftCount, IncreaseProgressValue, DecreaseProgressValue, CraftItem, OnSelectedGameResource)
MEMBERS(UICraftItemRecipeUpgradeAlert, spriteIcon, labelItemName, labelDesc)
MEMBERS(UICookLevelUpPopup, labelCookLv, labelNews, listNews)

namespace {

FoodCategoryType CategoryOf(const ItemCraftData& recipe) {
    return FoodCategoryType(FoodRows().GetFoodCategoryTypeByItemType(recipe.targetItemType));
}

/// Tabs go by the names of the kinds of food.
List<const ItemCraftData*> MealsOf(const String& tab) {
    int32_t category = -1;
    // A name that is no kind of food is treated like "All" and filters nothing.
    const bool isAll = tab == "All" || !EnumNames(static_cast<const FoodCategoryType*>(nullptr))->Parse(tab, category);
    List<const ItemCraftData*> meals = Empty;
    for (const auto& recipe : ItemRows().itemCraftDatas)
        if (recipe->craftType == int32_t(ItemCraftType::Meal) && (isAll || int32_t(CategoryOf(*recipe)) == category))
            meals.push_back(recipe.get());
    return meals;
}

/// Whether the day allows so many more.
bool IsAllowed(const ItemCraftData& recipe, int32_t count) {
    // A limit of -1 means none. With a limit of 5 and 3 already cooked, 2 more pass and 3 don't.
    return recipe.maxCraftCount == -1 || recipe.CalcCraftCount(Team(), Now()) + count <= recipe.maxCraftCount;
}
bool CanCook(const ItemCraftData& recipe, int32_t count) {
    // All three must hold: the limit, the recipe's own conditions, and the costs for the whole
    // count rather than for one.
    return IsAllowed(recipe, count) && recipe.IsAllConditionsSatisfied(Team()) &&
           GameResourceDataUtil::CanPayCosts(recipe.GetCosts({}, nullptr, count), Team(), Now());
}

}  // namespace

// ---- the kitchen ----

void InnViewContextCook::OnEnter() {
    // To whoever comes for the first time nothing is new yet.
    if (TeamSaveData* saved = Session::Instance().TeamSaveData(); saved && saved->SeenWaiting("Meals") == 0)
        saved->SetSeenWaiting("Meals", Team().cookLevel);
    // Taken once and reset, so that a later visit opens normally.
    const int32_t wanted = std::exchange(Param()->cookContextParam.startupCraftItemType, -1);
    // A wanted meal may belong to any kind of food, so "All" is opened to be sure of finding it;
    // otherwise the tab left open last time returns. The list is filled by OnTabFilter, which is
    // why the tab is set before anything is selected.
    if (tabFilter) tabFilter->Init(wanted == -1 ? Param()->cookContextParam.openTab : String("All"));
    if (wanted != -1 && listCook)
        listCook->SelectAndFocus([wanted](UIItemCraftListElem& elem) { return elem.Source()->targetItemType == wanted; });
}
void InnViewContextCook::OnExit() {
    if (tabFilter) Param()->cookContextParam.openTab = tabFilter->Source();
    if (listCook) listCook->Clear();
    // Written on leaving, not on entering, so that the marks of new meals stay for the whole
    // visit.
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetSeenWaiting("Meals", Team().cookLevel);
}
bool InnViewContextCook::IsNew(const ItemCraftData& recipe) {
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const int32_t seen = saved ? saved->SeenWaiting("Meals") : 0;
    // New is a meal that can be made now and asks for a cook level above the one last seen. With 4
    // seen and the team at 6, a meal for level 5 is new and one for level 4 isn't. A seen level of
    // 0 marks nothing.
    return seen > 0 && recipe.IsAllConditionsSatisfied(Team()) && std::ranges::any_of(recipe.condDatas, [seen](const auto& condition) {
        return condition->condType == int32_t(ItemCraftCondType::CookLevel) && condition->level > seen;
    });
}

void InnViewContextCook::OnTabFilter(const String& tab) {
    if (listCook) listCook->Clear();  // what another tab shows begins at its top
    RenewCookList(tab);
    // After the list, because it also shows whether the list has anything in it.
    RefreshCookInfo();
}
void InnViewContextCook::RenewCookList(const String& tab) {
    if (!listCook) return;
    listCook->customSorter = UIItemCraftListSorter::CookSorter();
    // Set before Renew, which builds the elements that these marks belong to.
    listCook->postProcessor = [](UIItemCraftListElem& elem) {
        elem.SetTagActive("New", IsNew(*elem.Source()));
        elem.SetTagActive("Ready", CanCook(*elem.Source(), 1));
    };
    const List<const ItemCraftData*> meals = MealsOf(tab);
    listCook->SetSourceList(meals).Renew();
    // Looks only at the meals of the open tab, not at the whole kitchen.
    Switch(switcherHasReady, std::ranges::any_of(meals, [](const ItemCraftData* meal) { return CanCook(*meal, 1); }));
}

void InnViewContextCook::RefreshCookInfo() {
    const TeamBalanceData& company = TeamRows();
    const int32_t needed = company.cookExpTableData->CalcMaxExp(Team().cookLevel);
    Write(labelLevel, Format("{0}", Team().cookLevel));
    Write(labelExp, Format("{0:N0}/{1:N0}", Team().cookExp, needed));
    if (barExp && needed > 0) barExp->Set(float(Team().cookExp) / float(needed));
    Switch(switcherIsMaxLevel, Team().cookLevel >= company.maxCookLevel);
    // Reads the sources set by RenewCookList, so it is right only when that has run first.
    if (siwtcherHasCook && listCook) siwtcherHasCook->Switch(!listCook->Sources().empty());
}

void InnViewContextCook::OnSelectedCookList(UIItemCraftListElem& elem) {
    const auto refresh = [tab = Ref<InnViewContextCook>(this)] {
        // The popup calls this after each cooking and when it closes, and by then the tab may be
        // gone or inactive.
        if (!tab || !tab->Object().IsActive()) return;
        tab->RenewCookList(tab->tabFilter->Source());  // a new level has brought new meals
        tab->RefreshCookInfo();
    };
    // The material the player went to fetch is passed on once; -1 means there is none to point at.
    UIFoodCraftPopup::Show(*elem.Source(), refresh, std::exchange(Param()->startupMaterialType, -1),
                           [refresh](UIPopupResult) { refresh(); });
}

// ---- one meal ----

void UIFoodCraftPopup::Show(const ItemCraftData& data, Func<void()> cooked, int32_t material, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIFoodCraftPopup>("Ui/Popup/Inn/FoodCraftPopup", std::move(callback));
    if (!popup) return;
    // The recipe must be in place before ShowEaters and SetCount, which both read it.
    popup->_data = &data;
    popup->_onCraftItemCallback = std::move(cooked);
    popup->ShowEaters();
    // The lower end of the range is named, or 1 if the recipe has no range; for a single portion
    // the label stays empty.
    const int32_t atOnce = data.amountRange ? data.amountRange->x : 1;
    Write(popup->labelAtOnce, atOnce > 1 ? Localizer::LTFormat("ui.food.atonce", atOnce) : String(Empty));
    popup->SetCount(1);
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) {
        // While the pan is on the fire, changes to the account are not drawn, as they would give
        // away the result. Cooked catches up with them through SetCount.
        if (!popup->pan || !popup->pan->IsActive()) popup->RefreshAll();  // what is in the pan isn't ready
    });
    // Only now, since the material list was filled by the SetCount above.
    if (material != -1 && popup->listMaterial)
        popup->listMaterial->Focus(
            [material](UIGameResourceListElem& elem) { return elem.Source()->item && elem.Source()->item->type == material; });
}

/// A meal for everybody names nobody.
void UIFoodCraftPopup::ShowEaters() {
    const List<int32_t> races = ItemDescTool::GetHeroesFedBy(_data->targetItemType);
    for (size_t i = 0; i < eaters.size(); ++i) {
        if (!eaters[i]) continue;
        // With four pictures, two races fill the first two and hide the others, while six races
        // hide all four.
        const bool isShown = races.size() <= eaters.size() && i < races.size();
        // Two levels up, so that the whole frame goes with its name and not just the picture.
        eaters[i]->Object().Parent()->Parent()->SetActive(isShown);
        if (!isShown) continue;
        eaters[i]->SetPicture(OwnLook::Face(races[i]));
        if (i < eaterNames.size()) Write(eaterNames[i], ActorDescTool::GetActorName(races[i]));
    }
}

// Gives the highest count that stock and limit allow, but at least 1, so that the popup has costs
// to show even when nothing can be cooked. Whether cooking is possible is for CanCook to say, not
// for this number.
int32_t UIFoodCraftPopup::CalcMaxCraftCount(const ItemCraftData& data, const TeamSchema& team, int64_t now) {
    int64_t most = INT32_MAX;
    for (const auto& cost : data.GetCosts({}, nullptr, 1)) {
        const int64_t owned =
            cost->item ? team.CountItemByItemType(cost->item->type) : team.GetGameResourcePoint(GameResourceType(cost->type));
        const int64_t needed = cost->item ? cost->item->count : cost->point;
        // The scarcest cost decides: 7 owned with 2 needed gives 3, 12 owned with 3 needed gives
        // 4, so 3 remain. Costs of zero are passed over, which also avoids dividing by them.
        if (needed > 0) most = std::min(most, owned / needed);
    }
    if (data.maxCraftCount != -1) most = std::min<int64_t>(most, data.maxCraftCount - data.CalcCraftCount(team, now));
    // INT32_MAX means that neither a cost nor a limit has set a bound, and that too gives 1.
    return most < 1 || most == INT32_MAX ? 1 : int32_t(most);
}

void UIFoodCraftPopup::RefreshAll() {
    const int32_t most = CalcMaxCraftCount(*_data, Team(), Now());
    // Stock may have shrunk since the last time. The upper end is at least 1, so the range is
    // valid.
    _curCount = std::clamp(_curCount, 1, most);
    if (infoItemCraft) infoItemCraft->SetSource(_data);
    Write(labelTeamItemCount, Localizer::LTFormat("code.uifoodcraftpopup.1", Team().CountItemByItemType(_data->targetItemType)));
    Write(labelFoodCategory, FoodDescTool::GetFoodCategoryName(int32_t(CategoryOf(*_data))));
    ShowEnds(Object(), _curCount > 1, _curCount < most);
    // The materials are split off for the list, while the gold is written to its own label from
    // the full costs.
    const GameResources costs = _data->GetCosts({}, nullptr, _curCount), things = GameResourceDataUtil::GetItemCostsToGameResource(costs);
    ListCosts(listMaterial, things);
    // A reached limit is named first, then missing materials, and only then the count. The switch
    // below judges by the full costs, so it can be off while the count is shown.
    Write(labelCraftCount, !IsAllowed(*_data, _curCount) ? Localizer::LTFormat("ui.food.enough", _data->maxCraftCount)
                           : GameResourceDataUtil::CanPayCosts(things, Team(), Now())
                               ? Localizer::LTFormat("code.uifoodcraftpopup.2", _curCount, most)
                               : Localizer::LT("ui.food.short"));
    WriteGoldCost(labelGoldCost, costs);
    Switch(switcherCanCraft, CanCook(*_data, _curCount));
}

bool UIFoodCraftPopup::HasAllForOne() const { return IsAllowed(*_data, 1) && HasThings(_data->GetCosts({}, nullptr, 1)); }
void UIFoodCraftPopup::SetCraftCount() {
    if (!_data || !sliderCraftCount) return;
    const int32_t most = CalcMaxCraftCount(*_data, Team(), Now());
    // One step of the slider. With a highest count of 4 it is 0.25: a slider at 0.1 is pushed up
    // to 0.25 and gives 1, and one at 0.6 gives 2.4, rounded to 2. If there is too little for one,
    // the slider is held at 0 and the count at 1.
    const float least = HasAllForOne() ? 1 / float(most) : 0;  // nobody cooks nothing, unless he has too little for one
    if (sliderCraftCount->Value() < least || least == 0) sliderCraftCount->Set(least);
    const int32_t count = std::max(1, int32_t(std::nearbyint(float(most) * sliderCraftCount->Value())));
    // Small moves within the same step end here, without sound or redrawing.
    if (count == _curCount) return;
    UISoundTable::PlaySound(UISoundType::Drag);
    _curCount = count;
    // SetCount isn't used here, because it would move the slider to the exact step while it is
    // being dragged.
    RefreshAll();
}
void UIFoodCraftPopup::SetCount(int32_t count) {
    const int32_t most = CalcMaxCraftCount(*_data, Team(), Now());
    _curCount = std::clamp(count, 1, most);
    // The reverse of SetCraftCount: 3 of at most 4 puts the slider at 0.75.
    if (sliderCraftCount) sliderCraftCount->Set(HasAllForOne() ? float(_curCount) / float(most) : 0);
    RefreshAll();
}

void UIFoodCraftPopup::CraftItem() {
    // The old level is captured before the request runs, as it can't be told afterwards. If the
    // request fails, the popup stays as it was.
    CraftItemSequence::Run(_data->targetItemType, 0, 0, nullptr, _curCount,
                           {this, [this, oldLevel = Team().cookLevel](bool isDone, const Ptr<GameResourceData>& reward) {
        if (!isDone) return;
        // Held until Cooked releases it, so that nothing can be pressed while the pan is moving.
        UIBlockerManager::HoldFor(*this);
        UISoundTable::PlaySound(UISoundType::InnCookStart);
        GetWorld().Start(*this, Cook(reward, oldLevel));
    }});
}

/// The pan is shaken over the fire, and steams.
Routine UIFoodCraftPopup::Cook(Ptr<GameResourceData> reward, int32_t oldLevel) {
    constexpr float Width = 14, Height = 22, Tosses = 3;
    // Remembered, because each frame places the pan relative to it and the end puts it back there.
    const Vec3 place = pan ? pan->LocalPosition() : Vec3();
    // Named with its namespace, since the popup's own Show would otherwise be found first.
    game::Show(pan, true);
    if (pan) UIEffectUtil::AttachEffect("Effect/Ui/PanSteam", *pan, pan->Layer());
    for (float time = 0; time < craftEffSec; time += GetWorld().Clock().delta) {
        // Runs from 0 to three full turns. The pan swings sideways once per turn, and half the
        // angle gives one hop per turn: after a sixth of the time the turn is Pi, so the pan is in
        // the middle and at its full height of 22. With a craftEffSec of 0 the loop is skipped and
        // the meal is ready at once.
        const float turn = time / craftEffSec * Tosses * 2 * Pi;
        if (pan) pan->SetLocalPosition(place + Vec3{Width * std::sin(turn), Height * std::abs(std::sin(turn / 2)), 0});
        co_await NextFrame();
    }
    if (pan) pan->SetLocalPosition(place);
    // Hidden before Cooked, so that account changes are drawn again from here on.
    game::Show(pan, false);
    Cooked(reward, oldLevel);
}

void UIFoodCraftPopup::Cooked(const Ptr<GameResourceData>& reward, int32_t oldLevel) {
    // The block is lifted before any return below, so a missing reward can't leave the screen
    // held.
    UIBlockerManager::ReleaseFor(*this);
    if (_onCraftItemCallback) _onCraftItemCallback();
    SetCount(_curCount);  // of fewer now, which the slider has to show
    if (!reward) return;
    UISoundTable::PlaySound(UISoundType::InnCookComplete);
    UIRewardPopup::Show(Localizer::LT("commonstring.word.rewardReceive"), {reward}, [oldLevel](UIPopupResult) {
        // Asked when the reward popup closes, so the two popups come one after the other.
        if (Team().cookLevel > oldLevel) UICookLevelUpPopup::Show(oldLevel);
    });
}

void UIFoodCraftPopup::OnSelectedGameResource(UIGameResourceListElem& elem) {
    // Whoever goes to get it finds this meal again.
    const auto goes = [meal = _data->targetItemType, material = elem.Source()->item ? elem.Source()->item->type : -1] {
        auto* inn = ViewLoader::Instance().GetViewParam<InnViewParam>(ViewType::InnView);
        if (!inn) return;
        // Both are stored before the inn is left. On the way back OnEnter takes the meal and
        // OnSelectedCookList the material, which Show then brings into view.
        inn->cookContextParam.startupCraftItemType = meal;
        inn->startupMaterialType = material;
        InnView::GoForThings();
    };
    UIGameResourceLocationInfoPopup::Show(elem.Source(), goes, [self = Ref<UIFoodCraftPopup>(this)](UIPopupResult) {
        // Setting the same count again works out the new maximum and moves the slider to match.
        if (self) self->SetCount(self->_curCount);  // some of it can be had on the spot
    });
}

void UICraftItemRecipeUpgradeAlert::Show(const ItemCraftData& recipe) {
    auto* toast = Toast::Show<UICraftItemRecipeUpgradeAlert>("Ui/Prefab/Alert/UICraftItemRecipeUpgradeAlert", 2);
    if (!toast) return;
    const ItemData* data = ItemRows().FindItemData(recipe.targetItemType);
    // An item without data gets the picture for rarity 1.
    if (toast->spriteIcon) toast->spriteIcon->SetSprite(RewardPictures::OfItem(recipe.targetItemType, data ? data->minRarity : 1));
    Write(toast->labelItemName, ItemDescTool::GetItemName(recipe.targetItemType));
    Write(toast->labelDesc, Localizer::LT(recipe.craftType == int32_t(ItemCraftType::Alchemy) ? "code.uicraftitemrecipeupgradealert.1"
                                                                                              : "code.uicraftitemrecipeupgradealert.2"));
}

void UICookLevelUpPopup::Show(int32_t oldLevel) {
    auto* popup = UIPopupBase::Show<UICookLevelUpPopup>("Ui/Popup/Inn/CookLevelUpPopup");
    if (!popup) return;
    Write(popup->labelCookLv, Format("{0}", Team().cookLevel));
    GameResources news = Empty;
    // Goes through all meals, whatever tab is open, and takes those whose level lies above the old
    // one and not above the present one. From 4 to 6, meals for levels 5 and 6 are shown and those
    // for 4 are not, so a jump over several levels loses none.
    for (const ItemCraftData* recipe : MealsOf("All"))
        for (const auto& condition : recipe->condDatas)
            if (condition->condType == int32_t(ItemCraftCondType::CookLevel) && condition->level > oldLevel &&
                condition->level <= Team().cookLevel)
                news.push_back(GameResourceDataUtil::MakeMaterialReward(recipe->targetItemType, 1));
    // A level that brings no meals has its own text, and the list is then set to empty.
    Write(popup->labelNews, Localizer::LT(news.empty() ? "ui.kitchen.nonews" : "ui.kitchen.news"));
    if (popup->listNews) popup->listNews->SetSourceList(news).Renew();
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

}  // namespace game
