/*
 * Runs the kitchen page, where a hero eats dishes to raise his abilities. OnSelectedActor fills
 * the list of foods and picks one to begin with; picking goes through OnConsumableFoodSelected,
 * which sets the details and the switches. OnEat runs EatFoodSequence and compares the hero before
 * and after to choose words, gesture and celebration. Refresh redraws the same page without
 * changing the choice. The info classes take their hero from a shared UIConsumableFoodInfoParam,
 * and the dish last chosen travels in the view's startupDishType from OnExit to the next
 * OnSelectedActor.
 */
#include "screens/hero/HeroViewContextFood.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/FoodDataUtil.h"
#include "account/hero/SkillDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/RandomGenerator.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/hero/HeroSequences.h"
#include "showcase/Reaction.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIConsumableFoodInfo, infoGameResource, labelFormatters, switchers)
MEMBERS(UIConsumableFoodListElem)
MEMBERS(UIConsumableFoodList)
MEMBERS(UIFoodAbilInfo, labelName, labelAmount, barAmount)
MEMBERS(UIFoodAbilListElem)
MEMBERS(UIFoodAbilList)
MEMBERS(HeroViewContextFood, infoActor, foodAbilList, listConsumableFood, infoSelectedConsumableFood, npcSpeech, labelAsleep,
        switcherHasSelectedFood, switcherCanEat, switcherHasDish, switcherIsAwake, switcherIsMedicine, switcherIsGrown)
METHODS(HeroViewContextFood, OnConsumableFoodSelected, OnEat)

namespace {

/// It feeds nobody, but makes room.
bool IsMedicine(const ConsumableFoodData& food) { return food.incSatietyRange && food.incSatietyRange->x < 0; }

/// That he would eat; 0: such food needs none.
int32_t DishOf(const ConsumableFoodData& food) {
    // The first cost that is an item counts as the dish; costs of other types are passed over,
    // wherever they stand.
    const auto dish = std::ranges::find(food.costs, int32_t(GameResourceType::Item), &GameResourceData::type);
    return dish != food.costs.end() && (*dish)->item ? (*dish)->item->type : 0;
}
/// One that can still do something for him.
bool LacksDish(const ActorSchema& hero, const ConsumableFoodData& food) {
    // A food that can do nothing more for him lacks nothing, even with none in stock, so nobody is
    // sent to look for it. For medicine that means all abilities are full, for the rest that this
    // one ability has reached its maximum. An ability he hasn't gained yet counts as unfinished.
    const ActorFoodData* own = FoodRows().FindActorFoodData(hero.race);
    const auto gained = hero.FindFoodAbil(food.abilityType);
    const bool isDone =
        IsMedicine(food) ? FoodDataUtil::IsMaxAllAmounts(hero) : own && gained && gained->amount >= own->GetMaxAbilAmount(food.abilityType);
    return !isDone && DishOf(food) != 0 && Team().CountItemByItemType(DishOf(food)) < 1;
}
// Equal ends are written as one number: 3 and 3 give 3, while 3 and 5 go into the text for a
// range.
String Span(const Tuple2& range) { return range.x == range.y ? Format("{0}", range.x) : Localizer::LTFormat("ui.range", range.x, range.y); }

}  // namespace

FormatValue UIConsumableFoodInfo::ValueOf(LabelFormatterValueType type) const {
    using enum LabelFormatterValueType;
    // Relies on OnRefresh having checked the source before it asks for values.
    const ConsumableFoodData& food = *Source();
    // Null when no hero was handed over. Values that depend on him then fall back to an empty
    // range or no value at all.
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    const ActorFoodData* own = param && param->actor ? FoodRows().FindActorFoodData(param->actor->race) : nullptr;
    switch (type) {
        case MinIncAmount:
            return food.incAbilityRange ? food.incAbilityRange->x : 0;
        case MaxIncAmount:
            return food.incAbilityRange ? food.incAbilityRange->y : 0;
        case MinIncSatiety:
            return food.incSatietyRange ? food.incSatietyRange->x : 0;
        case MaxIncSatiety:
            return food.incSatietyRange ? food.incSatietyRange->y : 0;
        case Gain:
            return Span(param && param->actor ? FoodDataUtil::GetGain(*param->actor, food.type) : Tuple2());
        case Filling:
            return Span(param && param->actor ? FoodDataUtil::GetFilling(*param->actor, food.type) : Tuple2());
        // Medicine has a negative range, so the sign is turned to tell how much room it makes: -30
        // reads as 30.
        case Room:
            return food.incSatietyRange ? -food.incSatietyRange->x : 0;
        case SuccessRate: {
            // Found only through the param and its actor, so past this line both are known to
            // exist.
            if (!own) return {};
            const auto gained = param->actor->FindFoodAbil(food.abilityType);
            const int32_t most = own->GetMaxAbilAmount(food.abilityType);
            // The chance depends on how full the ability is already: 30 of 120 asks for the rate
            // at 0.25. The answer is divided by 10 as a float to keep one decimal, so 855 reads as
            // 85.5.
            return float(food.GetChanceByRate(most > 0 && gained ? float(gained->amount) / float(most) : 0)) / 10;
        }
        case AbilName:
            return SkillDescTool::BuildAbilityName(ActorAbilityType(food.abilityType));
        case None:
            break;
    }
    return {};
}

void UIConsumableFoodInfo::OnRefresh() {
    if (!Source()) return;
    if (infoGameResource && !Source()->costs.empty()) {
        // As many as there are.
        const int32_t type = Source()->costs[0]->item ? Source()->costs[0]->item->type : 0;
        const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
        // Shows the stock in place of the price, and 0 if he has none of it.
        infoGameResource->SetSource(GameResourceDataUtil::MakeMaterialCost(type, own ? own->count : 0));
    }
    // Conditions other than Always are all answered by HelpsNow.
    AnswerLayout([this](LabelFormatterValueType type) { return ValueOf(type); },
                 [this](LabelFormatterConditionType type) { return type == LabelFormatterConditionType::Always || HelpsNow(); });
}

bool UIConsumableFoodInfo::HelpsNow() const {
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    // The same sign that IsMedicine goes by, and it must also be worth eating for this hero now.
    return param && Source()->incSatietyRange && Source()->incSatietyRange->x < 0 &&
           FoodDataUtil::IsWorthEating(*param->actor, Source()->type);
}

void UIFoodAbilInfo::OnRefresh() {
    if (!Source()) return;
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    const ActorFoodData* own = param ? FoodRows().FindActorFoodData(param->actor->race) : nullptr;
    // The cap for his present state, which can differ from the maximum that ValueOf reckons the
    // chance with. It is 0 without a hero or a food row, and the bar then stays empty instead of
    // dividing by zero.
    const int32_t most = own ? FoodDataUtil::CalcAbilityCap(*own, Source()->abilType, FoodDataUtil::CalcMinSyncPointIdx(*param->actor)) : 0;
    Write(labelName, SkillDescTool::BuildAbilityName(ActorAbilityType(Source()->abilType)));
    Write(labelAmount, Format("{0:N0} / {1:N0}", Source()->amount, most));
    if (barAmount) barAmount->Set(most > 0 ? float(Source()->amount) / float(most) : 0);
}

void HeroViewContextFood::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    const FoodBalanceData* rules = BalanceManager::GetFoodBalanceData();
    const ActorFoodData* own = rules ? rules->FindActorFoodData(hero->race) : nullptr;
    // He must have awakened at least once and have a food row; either alone isn't enough.
    Switch(switcherIsAwake, hero->awkLevel > 0 && own);
    // The kitchen opens long before anybody can awaken.
    const String whyNot = UnlockDescTool::IsUnlocked(UnlockId::ActorAwaken)
                              ? Localizer::LT("ui.meal.asleep")
                              : Localizer::LTFormat("ui.meal.later", UnlockDescTool::BuildLockNotice(UnlockId::ActorAwaken));
    Write(labelAsleep, whyNot + "\n" + Localizer::LT("ui.meal.what"));
    // Cleared first, as the choice made further down switches it on again. If no food fits, it
    // stays off.
    Switch(switcherHasSelectedFood, false);
    if (infoActor) infoActor->SetSource(hero);
    if (!listConsumableFood) return;
    const auto about = std::make_shared<UIConsumableFoodInfoParam>();
    about->actor = hero;
    // Set before the list is filled, so that its elements learn whose meal it is. They share one
    // param, which the lambda keeps alive.
    listConsumableFood->postProcessor = [about](UIConsumableFoodListElem& element) { element.SetParamOnly(about); };
    List<const ConsumableFoodData*> foods = Empty;
    if (own)
        for (const auto& food : own->consumableFoodDatas) foods.push_back(food.get());
    // From here on the page chooses, not the player: until it is cleared, OnConsumableFoodSelected
    // doesn't open the places where a missing dish is found.
    isChoosing = true;
    listConsumableFood->SetSourceList(foods).Renew();
    Refresh();
    // What the player has come for, or else what can be eaten at once.
    const int32_t wanted = hero->awkLevel > 0 ? std::exchange(Param()->startupDishType, 0) : 0;
    // The test for 0 matters: DishOf gives 0 for foods that need no dish, and they would match
    // when nothing is wanted.
    auto first = std::ranges::find_if(foods, [wanted](const auto* food) { return wanted != 0 && DishOf(*food) == wanted; });
    if (first == foods.end())  // somebody else eats other dishes
        first = std::ranges::find_if(
            foods, [&hero](const auto* food) { return !LacksDish(*hero, *food) && FoodDataUtil::IsWorthEating(*hero, food->type); });
    if (first != foods.end()) listConsumableFood->SelectIndex(int(first - foods.begin()));
    isChoosing = false;
    if (FoodDataUtil::IsMaxAllAmounts(*hero)) Say("InnFoodSpeech_Max_{0}", Empty, 0);
    else Say("InnFoodSpeech_Enter_{0}_{2}", Empty, 2);
}

// Puts race, food and a random variant into the key as {0}, {1} and {2}; a key may leave some out.
// With 3 variants a draw of 0.5 gives 1 + 1 = 2. With 0 variants the number is 1, and the keys
// passed that way don't use it.
void HeroViewContextFood::Say(const char* key, const String& food, int32_t variants) {
    Well512Generator random;
    const int32_t which = 1 + int32_t(random.NextDouble() * variants);
    Write(npcSpeech, Localizer::LT(Format(key, Hero()->race, food, which)));
}

void HeroViewContextFood::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    if (infoActor) infoActor->Refresh();
    if (listConsumableFood) listConsumableFood->RefreshAllElems();
    if (infoSelectedConsumableFood) infoSelectedConsumableFood->Refresh();
    const ConsumableFoodData* food = listConsumableFood ? listConsumableFood->Source() : nullptr;
    Switch(switcherIsGrown, FoodDataUtil::IsMaxAllAmounts(*hero));
    // With no food chosen he counts as having the dish, so nothing is reported missing.
    Switch(switcherHasDish, !food || !LacksDish(*hero, *food));
    Switch(switcherCanEat, food && FoodDataUtil::IsWorthEating(*hero, food->type));
    const ActorFoodData* own = FoodRows().FindActorFoodData(hero->race);
    if (!foodAbilList || !own) return;
    List<Ptr<FoodAbilitySchema>> gained = Empty;
    for (const int32_t type : own->GetAllAbilityTypes()) {
        const auto known = hero->FindFoodAbil(type);
        gained.push_back(known ? known : std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{type, 0}));
    }
    const auto about = std::make_shared<UIConsumableFoodInfoParam>();
    about->actor = hero;
    foodAbilList->postProcessor = [about](UIFoodAbilListElem& element) { element.SetParamOnly(about); };
    foodAbilList->SetSourceList(gained).Renew();
}

void HeroViewContextFood::OnConsumableFoodSelected(UIConsumableFoodListElem& element) {
    if (infoSelectedConsumableFood) infoSelectedConsumableFood->SetSourceOf(&element);
    Switch(switcherIsMedicine, IsMedicine(*element.Source()));
    Switch(switcherHasSelectedFood, true);
    // The same two switches that Refresh sets, here from the element just picked.
    Switch(switcherHasDish, !LacksDish(*Hero(), *element.Source()));
    Switch(switcherCanEat, FoodDataUtil::IsWorthEating(*Hero(), element.Source()->type));
    // Comes last, when the details are already set, and only for a choice made by the player.
    if (!isChoosing) ShowWhereToGet(*element.Source());
}

bool HeroViewContextFood::ShowWhereToGet(const ConsumableFoodData& food) {
    // Also false for a dish that is missing but no longer of use to him, so OnEat goes on in that
    // case.
    if (!LacksDish(*Hero(), food)) return false;
    ShowPlacesOf(DishOf(food));
    return true;
}

void HeroViewContextFood::OnExit() {
    // Remembers the dish, not the food, so that another hero who eats the same dish can start with
    // it as well. Without a choice the old value stays.
    if (const ConsumableFoodData* food = listConsumableFood ? listConsumableFood->Source() : nullptr)
        Param()->startupDishType = DishOf(*food);
}

void HeroViewContextFood::OnEat() {
    const Ptr<ActorSchema> hero = Hero();
    const ConsumableFoodData* food = listConsumableFood ? listConsumableFood->Source() : nullptr;
    if (!hero) return;
    if (!food) return UIAlert::Refuse("code.innrestaurantview.3");
    // A missing dish leads to where it is found, and the meal ends there.
    if (ShowWhereToGet(*food)) return;
    const auto before = hero->FindFoodAbil(food->abilityType);
    // The amount and the satiety from before are copied into the callback, because the hero it
    // holds is the one that the meal changes.
    EatFoodSequence::Run(hero->race, food->type,
                         {this, [this, hero, food, had = before ? before->amount : 0, wasFull = hero->satiety](bool done) {
        if (!done || !View()) return;
        // The difference may be negative: from 40 to 70 plays 30, and medicine that takes him from
        // 70 to 40 plays -30.
        if (infoActor) infoActor->PlayIncSatietyAnim(hero->satiety - wasFull);
        const auto now = hero->FindFoodAbil(food->abilityType);
        // The speech keys name foods by letter: type 0 is A, type 2 is C.
        const String name(std::string(1, char('A' + food->type)));
        const bool isMedicine = IsMedicine(*food);
        // Medicine is asked first, since it is judged by other means than a gain and would
        // otherwise sound like a failure. Being full in everything comes before success, so the
        // meal that completes him gets the words for that.
        if (isMedicine) Say("InnFoodSpeech_Digestion_{0}", Empty, 0);
        else if (FoodDataUtil::IsMaxAllAmounts(*hero)) Say("InnFoodSpeech_Max_{0}", Empty, 0);
        else if (now && now->amount > had) Say("InnFoodSpeech_Succ_{0}_{1}_{2}", name, 3);
        else Say("InnFoodSpeech_Fail_{0}_{1}_{2}", name, 3);
        // Reckoned apart from the words, so the meal that completes him is still celebrated.
        const bool isGood = isMedicine || (now && now->amount > had);
        ShowTaste(isGood);
        // Passes a way to find the line, not the line itself, as Refresh renews the list and its
        // elements.
        if (isGood) Celebrate([this, type = food->abilityType] { return GainOf(type); });
    }});
}

/// Where it says how much eating has given him of that ability.
GameObject* HeroViewContextFood::GainOf(int32_t abilityType) const {
    for (UIFoodAbilListElem* line : foodAbilList ? foodAbilList->ContElems() : List<UIFoodAbilListElem*>(Empty))
        if (line && line->Source()->abilType == abilityType) return &line->Object();
    // No list, or no line for that ability.
    return nullptr;
}

/// As his own row has it.
void HeroViewContextFood::ShowTaste(bool isGood) {
    Character* eater = View()->ViewBackgroundCharacter();
    const ActorFoodData* taste = FoodRows().FindActorFoodData(Hero()->race);
    const AnimationStateType gesture =
        taste ? AnimationStateUtility::Parse((isGood ? taste->successAnim : taste->failAnim).View()) : AnimationStateType::None;
    // Without a figure in the background, a food row or a gesture that can be read, he simply
    // doesn't react.
    if (eater && gesture != AnimationStateType::None) React(*eater, gesture, isGood);
}

}  // namespace game
