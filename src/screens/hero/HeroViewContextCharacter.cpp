/*
 * Drives five pages' worth of a hero's growth and looks, from attributes and awakening to food and
 * costumes. The pages share a pattern: OnSelectedActor takes a startup value out of the view's
 * parameter, fills the lists and redraws, and a button runs a server sequence whose callback first
 * checks that the view is still there. Choices are written back to the parameter on leaving or
 * before a reload, so the same entry opens again. Prices, limits and chances come from the balance
 * tables, and hindrances from ActorGrowth and FoodDataUtil.
 */
#include "screens/hero/HeroViewContextCharacter.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/FoodDataUtil.h"
#include "account/hero/SkillDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "core/RandomGenerator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/economy/ShopSequences.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/hero/HeroScenes.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/menu/Ways.h"
#include "server/AskServer.h"
#include "server/requests/ShopRequests.h"
#include "showcase/PortraitModelView.h"
#include "showcase/Reaction.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(HeroViewContextAttribute, listAttribute, infoAttribute, infoCompareAttribute, listAttrMonsterBuff, listAttributeCondition,
        listMaterial, labelGoldCost, labelLevel, labelStory, labelAttrMonsterName, labelAttrMonsterDesc, switcherCanAttributeLevelUp,
        switcherIsUnlocked, switcherIsMaxLevel, switcherIsMonster, switcherHasCondition)
METHODS(HeroViewContextAttribute, OnSelectedAttribute, OnSelectedAttrMonster, OnLevelUp)
MEMBERS(UIActorAwakeningConditionInfo, labelDesc, switcherIsSatisfied)
MEMBERS(UIActorAwakeningConditionListElem)
MEMBERS(UIActorAwakeningConditionList)
MEMBERS(HeroViewContextAwakening, labelDegree, labelGoldCost, labelLevelUpGoldCost, listCondition, listMaterialCost, switcherCanOpenTemple,
        switcherCanLevelUp, switcherState)
METHODS(HeroViewContextAwakening, OnOpenTemple, OnLevelUp, OnBattle)
MEMBERS(UIConsumableFoodInfo, infoGameResource, labelFormatters, switchers)
MEMBERS(UIConsumableFoodListElem)
MEMBERS(UIConsumableFoodList)
MEMBERS(UIFoodAbilInfo, labelName, labelAmount, barAmount)
MEMBERS(UIFoodAbilListElem)
MEMBERS(UIFoodAbilList)
MEMBERS(HeroViewContextFood, infoActor, foodAbilList, listConsumableFood, infoSelectedConsumableFood, npcSpeech, switcherHasSelectedFood,
        switcherIsAwake, switcherIsMedicine)
METHODS(HeroViewContextFood, OnConsumableFoodSelected, OnEat)
MEMBERS(HeroViewContextCostume, wardrobe, switcherIsWorn, switcherIsOwned, switcherBuyButton)
METHODS(HeroViewContextCostume, OnChangeCostume, OnBuyCostume, ChangeOrientationPortrait)

namespace {

const ActorBalanceData& Rules() { return *BalanceManager::GetActorBalanceData(); }
/// Whether a step can be done, apart from its gold: the button says that in red.
bool HasThingsFor(const GameResources& costs) {
    // Keeps the item part of the price and tests that alone, so a lack of gold does not fail it.
    return GameResourceDataUtil::CanPayCosts(GameResourceDataUtil::GetItemCostsToGameResource(costs), Team(),
                                             TimeUtil::GetCurrentServerTick());
}
int32_t GoldOf(const GameResources& costs) { return GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold); }

constexpr int32_t Friendship = 1, Monster = 2;  // ActorAttrType

}  // namespace

// ---- character ----

const ActorAttrData* HeroViewContextAttribute::Selected() const {
    // Null without a hero, without race data, or when the race has no attribute of the chosen
    // type, as with -1 at the start.
    const Ptr<ActorSchema> hero = Hero();
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    return race ? race->FindAttrData(selectedAttrType) : nullptr;
}

void HeroViewContextAttribute::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    const RaceData* race = hero->CachedRaceData();
    if (!race) return;
    Write(labelStory, ActorDescTool::BuildActorShortStory(hero->race));
    List<Ptr<UnifiedSkillSchema>> skills = Empty;
    List<int32_t> types = Empty;
    for (const auto& attr : race->attrDatas) {
        const SkillData* skill = RowOf::Skill(attr->refSkillType);
        // An attribute without a skill row is left out of both lists, which keeps their indices in
        // step.
        if (!skill) continue;
        const Ptr<SkillSchema> own = hero->FindSkillById(skill->skillId);
        // A skill he does not have yet is made up at his attribute level, so the list can show it
        // as well.
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(
            own ? own : SkillSchemaUtil::CreateSkillSchema(skill->skillId, ActorGrowth::GetAttrLevel(*hero, *attr))));
        // Entry i here is the type of skill i, which turns a wanted type into a list index below.
        types.push_back(attr->attrType);
    }
    if (listAttribute) listAttribute->SetSkills(hero, skills);
    Write(labelAttrMonsterDesc, ActorDescTool::BuildAttrAbilityDesc(race->tag & int32_t(RaceTag::AttrTagMask)));

    // Reading the wish also clears it, so the next hero starts from the default again unless a new
    // one is set.
    const int32_t wanted = std::exchange(Param()->startupActorAttrType, -1);
    const int32_t type = wanted != -1 ? wanted : Friendship;
    const auto at = std::ranges::find(types, type);
    // With types 1 and 3 listed and 3 wanted, index 1 is selected. A type that is not listed falls
    // back to the first entry. An unlisted monster type, an empty list or no list at all goes to
    // the monster attribute.
    if (listAttribute && at != types.end()) listAttribute->SelectIndex(int(at - types.begin()));
    else if (listAttribute && type != Monster && !types.empty()) listAttribute->SelectIndex(0);
    else OnSelectedAttrMonster();
}

void HeroViewContextAttribute::OnSelectedAttribute(UISkillListElem& element) {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // The element knows its skill but not its attribute type, so the type is found by matching the
    // skill.
    for (const auto& attr : hero->CachedRaceData()->attrDatas)
        if (attr->refSkillType == element.SkillType()) {
            if (infoAttribute) infoAttribute->SetSourceOf(&element);
            return Select(attr->attrType);
        }
}
void HeroViewContextAttribute::OnSelectedAttrMonster() {
    // Clears the list's mark, so no skill looks chosen beside the monster attribute.
    if (listAttribute) listAttribute->UnselectAll();
    Select(Monster);
}
void HeroViewContextAttribute::Select(int32_t attrType) {
    // Must be stored before Refresh, which finds its data through this field.
    selectedAttrType = attrType;
    Switch(switcherIsMonster, attrType == Monster);
    Refresh();
}

void HeroViewContextAttribute::Refresh() {
    const ActorAttrData* attr = Selected();
    const Ptr<ActorSchema> hero = Hero();
    // Off before the early return, so a missing attribute cannot leave the button on from the last
    // one.
    Switch(switcherCanAttributeLevelUp, false);
    // A found attribute also means there is a hero, because Selected goes through him; the lines
    // below rely on that.
    if (!attr) return;
    const int32_t level = ActorGrowth::GetAttrLevel(*hero, *attr);
    // The price of the step up from this level.
    const GameResources& costs = attr->GetCosts(level);
    const bool isUnlocked = attr->IsUnlocked(hero->race, hero->grade, hero->level);
    Write(labelLevel, Format("{0}", level));
    Write(labelAttrMonsterName, Localizer::LTFormat("code.heroviewcontextattribute.6", level, ActorDescTool::GetActorName(hero->race)));
    Switch(switcherIsUnlocked, isUnlocked);
    Switch(switcherIsMaxLevel, level >= attr->maxLevel);
    // Needs both no hindrance from ActorGrowth and the items in hand. Gold is judged by
    // HasThingsFor's rule, so the button can be on while the gold is short.
    Switch(switcherCanAttributeLevelUp, !ActorGrowth::ToLevelUpAttr(*hero, selectedAttrType, Team()) && HasThingsFor(costs));
    ListCosts(listMaterial, costs);
    WriteGoldCost(labelGoldCost, GoldOf(costs));
    ListConditions(*attr, level);
    // A locked attribute is compared as level 0, whatever level was worked out above.
    const auto alone = UIActorAbilityCompareInfoSource::OfAttribute(*hero, selectedAttrType, isUnlocked ? level : 0);
    if (infoCompareAttribute) infoCompareAttribute->SetSource(alone);
    // The gains are listed for the monster attribute alone; for the others this list keeps what it
    // had.
    if (listAttrMonsterBuff && selectedAttrType == Monster) listAttrMonsterBuff->SetSourceList(alone->ListGains(*attr)).Renew();
}

void HeroViewContextAttribute::ListConditions(const ActorAttrData& attr, int32_t level) {
    AchievementSources conditions = Empty;
    // Ids without an achievement row are skipped, so if none can be found the switch below says
    // that there is no condition.
    for (const int32_t aid : attr.GetReqAids(level))
        if (const AchievementData* deed = RowOf::Achievement(aid)) conditions.push_back(UIAchievementInfoSource::OfTeam(*deed));
    Switch(switcherHasCondition, !conditions.empty());
    if (listAttributeCondition) listAttributeCondition->SetSourceList(conditions).Renew();
}

void HeroViewContextAttribute::OnLevelUp() {
    const Ptr<ActorSchema> hero = Hero();
    // Without a chosen type there is nothing to raise.
    if (!hero || selectedAttrType == -1) return;
    LevelUpActorAttrSequence::Run(hero, selectedAttrType,
                                  {this, [this](bool done) {
                                       // The label is tested twice: here, and again inside
                                       // Celebrate's callback, which may run after it has gone.
                                       if (done && View() && labelLevel)
                                           Celebrate([label = labelLevel] { return label ? &label->Object() : nullptr; });
                                   }});
}
void HeroViewContextAttribute::OnAccountChanged() {
    // OnSelectedActor empties this wish and would otherwise jump to the default attribute. Setting
    // it first keeps the player's choice through the rebuild.
    Param()->startupActorAttrType = selectedAttrType;
    if (const Ptr<ActorSchema> hero = Hero()) OnSelectedActor(hero);
}

// ---- awakening ----

bool UIActorAwakeningConditionInfoSource::IsSatisfied() const {
    // A row with data is judged by its own condition, and his growth plays no part in it.
    if (data) return data->IsSatisfied(Team());
    // From the first awakening on, growth counts as reached.
    if (awkLevel > 0) return true;
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(actorRaceType);
    // The second limit is asked for his present grade, so both must hold together; no such hero in
    // the team means not satisfied.
    return hero && hero->grade >= Rules().GetActorMaxGrade() && hero->encLevel >= Rules().GetActorMaxEnchantLevel(hero->grade);
}
String UIActorAwakeningConditionInfo::Words() const {
    const auto& source = *Source();
    if (source.data) return ActorDescTool::BuildAwakeningCondDesc(*source.data);
    // Worded by the level he has reached, while at level 0 the text below names the two limits
    // instead.
    if (source.awkLevel > 0) return Localizer::LTFormat("code.uiactorawakeningconditioninfo.5", source.awkLevel);
    const int32_t grade = Rules().GetActorMaxGrade();
    return Localizer::LTFormat("code.uiactorawakeningconditioninfo.4", grade, Rules().GetActorMaxEnchantLevel(grade));
}
void UIActorAwakeningConditionInfo::OnRefresh() {
    if (!Source()) return;
    Write(labelDesc, Words());
    Switch(switcherIsSatisfied, Source()->IsSatisfied());
}

void HeroViewContextAwakening::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // The exchange empties the parameter, so one won battle gives one popup even though heroes can
    // be selected again.
    if (const Ptr<BattleViewOutput> battle = std::exchange(Param()->awakeningBattle, nullptr); battle && battle->outWasCleared)
        UIAwakeningResultPopup::ShowStep(hero);
    Refresh();
}

void HeroViewContextAwakening::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    if (!race) return;
    const ActorAwakeningData* way = race->awakeningData.get();
    // No awakening data reads as finished, and `way` may be used wherever isMax is false.
    const bool isMax = !way || hero->awkLevel >= Rules().maxAwakeningLevel;
    const bool isPaid = !isMax && way->CanLevelUpAwkLevelWithoutBattle(hero->awkLevel);
    if (switcherState) switcherState->Switch(isMax ? "Max" : isPaid ? "Paid" : hero->isTempleOpened ? "Open" : "Closed");
    // Names the next level, held at the limit: with a limit of 6, level 2 shows 3 and level 6
    // still shows 6.
    Write(labelDegree, Localizer::LTFormat("code.awakeningview.2", std::min(hero->awkLevel + 1, Rules().maxAwakeningLevel)));
    // From here on `way` is not null.
    if (isMax) return;

    List<Ptr<UIActorAwakeningConditionInfoSource>> conditions = Empty;
    const auto add = [&](const ActorAwakeningConditionData* data) {
        conditions.push_back(
            std::make_shared<UIActorAwakeningConditionInfoSource>(UIActorAwakeningConditionInfoSource{hero->awkLevel, hero->race, data}));
    };
    // Null data makes the growth row, which comes before the conditions of the table.
    add(nullptr);
    // The bound guards the lookup for a level that has no entry; he then sees the growth row
    // alone.
    if (hero->awkLevel < int32_t(way->condsByLevel.size()))
        for (const auto& condition : way->condsByLevel[size_t(hero->awkLevel)]) add(condition.get());
    if (listCondition) listCondition->SetSourceList(conditions).Renew();

    const ActorAwakeningTempleData* temple = Rules().FindActorAwakeningTempleData(race->roleType);
    // A role without a temple row costs nothing, so canPay is judged on an empty price.
    const GameResources costs = temple ? temple->MakeCosts(hero->race, hero->awkLevel) : GameResources(Empty);
    const bool canPay = GameResourceDataUtil::CanPayCosts(costs, Team(), TimeUtil::GetCurrentServerTick());
    Switch(switcherCanOpenTemple, canPay && !ActorGrowth::ToOpenTemple(*hero, Team()));
    // Paying takes three things: the price, a level that needs no battle, and no hindrance from
    // ActorGrowth.
    Switch(switcherCanLevelUp, canPay && isPaid && !ActorGrowth::ToLevelUpAwakening(*hero, Team()));
    ListCosts(listMaterialCost, costs);
    WriteGoldCost(labelGoldCost, GoldOf(costs));
    WriteGoldCost(labelLevelUpGoldCost, GoldOf(costs));
}

void HeroViewContextAwakening::OnOpenTemple() {
    if (const Ptr<ActorSchema> hero = Hero())
        OpenAwakeningTempleSequence::Run(hero->_id, {this, [role = hero->CachedRaceData()->roleType](bool done) {
                                                         // Only the role is captured, so this works without
                                                         // touching the page.
                                                         if (done) UIAwakeningOpenAlert::Show(role);
                                                     }});
}
void HeroViewContextAwakening::OnLevelUp() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    LevelUpActorAwakeningLevelSequence::Run(hero->_id, {this, [this, hero](bool done) {
                                                            // A failed request or a closed view ends it without
                                                            // the effect.
                                                            if (!done || !View()) return;
                                                            UIEffectLevelUpActorAwakeningLevel::Play(
                                                                hero, [self = Ref<HeroViewContextAwakening>(this), hero] {
                                                                    // Between the start and the end of the effect the
                                                                    // page can go, hence the second test through the
                                                                    // Ref.
                                                                    if (self && self->View()) UIAwakeningResultPopup::ShowStep(hero);
                                                                });
                                                        }});
}
/// Its squad is chosen on a screen of its own.
void HeroViewContextAwakening::OnBattle() {
    if (const Ptr<ActorSchema> hero = Hero()) UIAwakeningEntryPopup::Show(hero, nullptr);
}

// ---- the kitchen ----

FormatValue UIConsumableFoodInfo::ValueOf(LabelFormatterValueType type) const {
    using enum LabelFormatterValueType;
    const ConsumableFoodData& food = *Source();
    // The parameter tells whose dish this is. Without it the rate below has no answer, while the
    // plain amounts still have one.
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    const ActorFoodData* own =
        param && param->actor ? BalanceManager::GetFoodBalanceData()->FindActorFoodData(param->actor->race) : nullptr;
    switch (type) {
        case MinIncAmount:
            return food.incAbilityRange ? food.incAbilityRange->x : 0;
        case MaxIncAmount:
            return food.incAbilityRange ? food.incAbilityRange->y : 0;
        case MinIncSatiety:
            return food.incSatietyRange ? food.incSatietyRange->x : 0;
        case MaxIncSatiety:
            return food.incSatietyRange ? food.incSatietyRange->y : 0;
        case Room:
            // Turned positive for the reader: a dish whose range starts at -30 makes room for 30.
            return food.incSatietyRange ? -food.incSatietyRange->x : 0;
        case SuccessRate: {
            if (!own) return {};
            const auto gained = param->actor->FindFoodAbil(food.abilityType);
            const int32_t most = own->GetMaxAbilAmount(food.abilityType);
            // The chance depends on how full the ability already is: 40 gained of 160 asks for a
            // rate of 0.25. Nothing gained yet, or a limit of 0, asks for 0, which avoids a
            // division by zero. The answer is in tenths of a percent, so 255 shows as 25.5.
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
        // The count on show is the team's own stock and not the price, with 0 if the item is
        // missing.
        const Ptr<ItemSchema> own = Team().FindItemByItemType(type);
        infoGameResource->SetSource(GameResourceDataUtil::MakeMaterialCost(type, own ? own->count : 0));
    }
    // Conditions other than Always are answered by HelpsNow.
    AnswerLayout([this](LabelFormatterValueType type) { return ValueOf(type); },
                 [this](LabelFormatterConditionType type) { return type == LabelFormatterConditionType::Always || HelpsNow(); });
}
bool UIConsumableFoodInfo::HelpsNow() const {
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    // True for a dish that lowers satiety and that this hero may eat at the moment. Without a hero
    // to ask about it is false.
    return param && Source()->incSatietyRange && Source()->incSatietyRange->x < 0 &&
           FoodDataUtil::CanEat(*param->actor, Source()->type) == CanEatResultType::OK;
}

/// It feeds nobody, but makes room.
static bool IsMedicine(const ConsumableFoodData& food) { return food.incSatietyRange && food.incSatietyRange->x < 0; }

void UIFoodAbilInfo::OnRefresh() {
    if (!Source()) return;
    // The limits differ by race, so the hero comes in through the same parameter as for the
    // dishes.
    const auto* param = dynamic_cast<const UIConsumableFoodInfoParam*>(Param().get());
    const ActorFoodData* own = param ? BalanceManager::GetFoodBalanceData()->FindActorFoodData(param->actor->race) : nullptr;
    const int32_t most = own ? own->GetMaxAbilAmount(Source()->abilType) : 0;
    Write(labelName, SkillDescTool::BuildAbilityName(ActorAbilityType(Source()->abilType)));
    Write(labelAmount, Format("{0:N0} / {1:N0}", Source()->amount, most));
    // Without a known limit the bar stays empty instead of dividing by zero: 30 of 120 fills a
    // quarter.
    if (barAmount) barAmount->Set(most > 0 ? float(Source()->amount) / float(most) : 0);
}

void HeroViewContextFood::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    const FoodBalanceData* rules = BalanceManager::GetFoodBalanceData();
    const ActorFoodData* own = rules ? rules->FindActorFoodData(hero->race) : nullptr;
    // The kitchen opens to him after his first awakening, and only if his race has a food row.
    Switch(switcherIsAwake, hero->awkLevel > 0 && own);
    // The selected dish belonged to the previous hero, so its panel is closed until a new choice
    // is made.
    Switch(switcherHasSelectedFood, false);
    if (infoActor) infoActor->SetSource(hero);
    if (!listConsumableFood) return;
    const auto about = std::make_shared<UIConsumableFoodInfoParam>();
    about->actor = hero;
    // Set before the list is filled, so that the elements have the hero when their values are
    // asked for. It captures the parameter by value and so keeps it alive with the list.
    listConsumableFood->postProcessor = [about](UIConsumableFoodListElem& element) { element.SetParamOnly(about); };
    List<const ConsumableFoodData*> foods = Empty;
    if (own)
        for (const auto& food : own->consumableFoodDatas) foods.push_back(food.get());
    // While this is set, choosing a dish from code does not open the popup that tells where to get
    // it.
    isChoosing = true;
    listConsumableFood->SetSourceList(foods).Renew();
    // Still inside the guarded stretch, since it redraws elements that may have a selection.
    Refresh();
    // Used once: the dish on which the page was left, or one that another screen asked for.
    const int32_t wanted = std::exchange(Param()->startupConsumableFoodType, -1);
    if (wanted != -1) listConsumableFood->Select([wanted](UIConsumableFoodListElem& element) { return element.Source()->type == wanted; });
    isChoosing = false;
    // The greeting comes last and depends on whether there is anything left to gain.
    if (FoodDataUtil::IsMaxAllAmounts(*hero)) Say("InnFoodSpeech_Max_{0}", Empty, 0);
    else Say("InnFoodSpeech_Enter_{0}_{2}", Empty, 2);
}

void HeroViewContextFood::Say(const char* key, const String& food, int32_t variants) {
    Well512Generator random;
    // Picks a line from 1 upwards: with 3 variants a draw of 0.5 gives 1 + 1 = 2. With 0 variants
    // it is 1, for keys that have no number in them.
    const int32_t which = 1 + int32_t(random.NextDouble() * variants);
    // The key is filled with race, dish and number in that order, and leaves out those it has no
    // place for.
    Write(npcSpeech, Localizer::LT(Format(key, Hero()->race, food, which)));
}

void HeroViewContextFood::Refresh() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // These three redraw from sources they already hold, so the chosen dish stays chosen; the
    // ability list below is built anew.
    if (infoActor) infoActor->Refresh();
    if (listConsumableFood) listConsumableFood->RefreshAllElems();
    if (infoSelectedConsumableFood) infoSelectedConsumableFood->Refresh();
    const ActorFoodData* own = BalanceManager::GetFoodBalanceData()->FindActorFoodData(hero->race);
    if (!foodAbilList || !own) return;
    List<Ptr<FoodAbilitySchema>> gained = Empty;
    for (const int32_t type : own->GetAllAbilityTypes()) {
        const auto known = hero->FindFoodAbil(type);
        // An ability he has not gained yet is shown as 0, so the list covers what his race can
        // gain.
        gained.push_back(known ? known : std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{type, 0}));
    }
    const auto about = std::make_shared<UIConsumableFoodInfoParam>();
    about->actor = hero;
    // Given before the source list, because each line needs the hero to find its limit.
    foodAbilList->postProcessor = [about](UIFoodAbilListElem& element) { element.SetParamOnly(about); };
    foodAbilList->SetSourceList(gained).Renew();
}

void HeroViewContextFood::OnConsumableFoodSelected(UIConsumableFoodListElem& element) {
    if (infoSelectedConsumableFood) infoSelectedConsumableFood->SetSourceOf(&element);
    Switch(switcherIsMedicine, IsMedicine(*element.Source()));
    Switch(switcherHasSelectedFood, true);
    // A tap on a dish that is not in stock leads to where it is found; a selection made by
    // OnSelectedActor stays quiet.
    if (!isChoosing) ShowWhereToGet(*element.Source());
}
bool HeroViewContextFood::ShowWhereToGet(const ConsumableFoodData& food) {
    const auto dish = std::ranges::find(food.costs, int32_t(GameResourceType::Item), &GameResourceData::type);
    // False means that eating can go on: the price has no item in it, or the team owns at least
    // one. True means that the popup is up and the caller should stop.
    if (dish == food.costs.end() || !(*dish)->item || Team().CountItemByItemType((*dish)->item->type) > 0) return false;
    UIGameResourceLocationInfoPopup::Show(*dish);
    return true;
}

void HeroViewContextFood::OnExit() {
    // Remembered by type, so the page can select the dish again after the list has been rebuilt.
    if (const ConsumableFoodData* food = listConsumableFood ? listConsumableFood->Source() : nullptr)
        Param()->startupConsumableFoodType = food->type;
}

void HeroViewContextFood::OnEat() {
    const Ptr<ActorSchema> hero = Hero();
    const ConsumableFoodData* food = listConsumableFood ? listConsumableFood->Source() : nullptr;
    if (!hero) return;
    // Nothing chosen gets a message, unlike a missing hero, for whom the button does nothing.
    if (!food) return UIAlert::Show(Localizer::LT("code.innrestaurantview.3"));
    // A dish out of stock ends here, before the server is asked.
    if (ShowWhereToGet(*food)) return;
    const auto before = hero->FindFoodAbil(food->abilityType);
    // The amount and the satiety from before the meal travel in the callback, since success is
    // judged by the difference once the answer has come.
    EatFoodSequence::Run(hero->race, food->type,
                         {this, [this, hero, food, had = before ? before->amount : 0, wasFull = hero->satiety](bool done) {
                              // The request can fail or the page can close in the meantime, and
                              // then nothing is played.
                              if (!done || !View()) return;
                              // The difference is negative after a medicine: from 80 down to 50
                              // plays as -30.
                              if (infoActor) infoActor->PlayIncSatietyAnim(hero->satiety - wasFull);
                              // Looked up again, because the entry may not have existed before the
                              // first gain.
                              const auto now = hero->FindFoodAbil(food->abilityType);
                              // Turns the dish type into a letter for the speech key: type 0 gives
                              // A and type 2 gives C.
                              const String name(std::string(1, char('A' + food->type)));
                              const bool isMedicine = IsMedicine(*food);
                              // The order matters: a medicine is answered as such even when his
                              // abilities are full, and a meal that fills the last one gets the
                              // line for full instead of the one for success.
                              if (isMedicine) Say("InnFoodSpeech_Digestion_{0}", Empty, 0);
                              else if (FoodDataUtil::IsMaxAllAmounts(*hero)) Say("InnFoodSpeech_Max_{0}", Empty, 0);
                              else if (now && now->amount > had) Say("InnFoodSpeech_Succ_{0}_{1}_{2}", name, 3);
                              else Say("InnFoodSpeech_Fail_{0}_{1}_{2}", name, 3);
                              // A medicine counts as a success although it adds no ability; a dish
                              // must have raised the amount, so 12 after 12 is a failure.
                              const bool isGood = isMedicine || (now && now->amount > had);
                              ShowTaste(isGood);
                              // The place is looked up when Celebrate asks for it, since the
                              // ability list may have been rebuilt by then.
                              if (isGood) Celebrate([this, type = food->abilityType] { return GainOf(type); });
                          }});
}

/// Where it says how much eating has given him of that ability.
GameObject* HeroViewContextFood::GainOf(int32_t abilityType) const {
    // Without a list there is nothing to go through, and the answer is null as for an ability that
    // is not shown.
    for (UIFoodAbilListElem* line : foodAbilList ? foodAbilList->ContElems() : List<UIFoodAbilListElem*>(Empty))
        if (line && line->Source()->abilType == abilityType) return &line->Object();
    return nullptr;
}

/// As his own row has it.
void HeroViewContextFood::ShowTaste(bool isGood) {
    Character* eater = View()->ViewBackgroundCharacter();
    const ActorFoodData* taste = BalanceManager::GetFoodBalanceData()->FindActorFoodData(Hero()->race);
    // The gesture's name is parsed from the table, and a race without a food row makes none.
    const AnimationStateType gesture =
        taste ? AnimationStateUtility::Parse((isGood ? taste->successAnim : taste->failAnim).View()) : AnimationStateType::None;
    if (eater && gesture != AnimationStateType::None) React(*eater, gesture, isGood);
}

// ---- costumes ----

void HeroViewContextCostume::OnStartup() {
    // Trying on hangs on this event, so a choice in the wardrobe reaches the figure and the
    // switches.
    if (wardrobe) wardrobe->ChosenEvent.Add(this, [this] { TryOn(); });
}
void HeroViewContextCostume::OnCleanup() {
    if (!wardrobe) return;
    // The handler captures the page, so it has to be taken off before the page goes.
    wardrobe->ChosenEvent.RemoveAllOf(this);
    wardrobe->Clear();
}

void HeroViewContextCostume::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // Opens on the costume noted in the parameter, once; -1 stands for no wish.
    if (wardrobe) wardrobe->Show(hero, std::exchange(Param()->startupSelectedCostumeType, -1));
    // Comes after Show, because BuyCostume needs a chosen costume. The flag is used up as well, so
    // the purchase does not open again by itself. Passing false skips the sale time check.
    if (std::exchange(Param()->showBuyPopupImmediately, false)) BuyCostume(false);
}

void HeroViewContextCostume::TryOn() {
    const Ptr<ActorSchema> hero = Hero(), dressed = wardrobe->TriedOn();
    // Nothing tried on means no costume to compare or to dress the figure in.
    if (!hero || !dressed) return;
    const ShopRewardGroupData* sold =
        BalanceManager::GetItemBalanceData()->FindCostumeShopProductData(hero->race, dressed->costume).groupData;
    const bool isOwned = !wardrobe->Chosen()->isLocked;
    Switch(switcherIsWorn, dressed->costume == hero->costume);
    Switch(switcherIsOwned, isOwned);
    // For sale means not owned, listed in the shop, and either without start and end or inside its
    // sale time. A costume with just one of the two set is left to IsInSaleTime.
    Switch(switcherBuyButton,
           !isOwned && sold &&
               ((!sold->startTime && !sold->endTime) || UIActorCostumeInfo::IsInSaleTime(sold, TimeUtil::GetCurrentServerTick())));
    // Dresses the figure in the background alone; the hero himself keeps his costume until
    // OnChangeCostume.
    View()->ChangeBackgroundActor(dressed, false, true);
}

void HeroViewContextCostume::OnChangeCostume() {
    const Ptr<ActorSchema> hero = Hero();
    // Without a choice in the wardrobe there is nothing to change into.
    if (!hero || !wardrobe || !wardrobe->Chosen()) return;
    ChangeCostumeSequence::Run(hero, wardrobe->Chosen()->costumeType, {this, [this](bool done) {
                                                                           if (!done || !View()) return;
                                                                           UIAlert::Show(Localizer::LT("code.uiactorchangecostumepopup.4"),
                                                                                         false);
                                                                       }});
}
void HeroViewContextCostume::OnAccountChanged() {
    if (!wardrobe) return;
    wardrobe->Refresh();
    // He may be wearing something else after the change, so the switch is set again for the
    // costume on trial, without dressing the figure anew.
    if (Hero() && wardrobe->TriedOn()) Switch(switcherIsWorn, wardrobe->TriedOn()->costume == Hero()->costume);
}

void HeroViewContextCostume::ChangeOrientationPortrait() {
    const auto param = std::make_shared<PortraitModelViewParam>();
    // Shows what he has tried on and not what he wears, so an unowned costume can be seen there
    // too.
    param->actorSchema = wardrobe ? wardrobe->TriedOn() : nullptr;
    if (!param->actorSchema) return;
    // Noted before leaving, so that the wardrobe opens on the same costume on return.
    Param()->startupSelectedCostumeType = param->actorSchema->costume;
    ViewLoader::Instance().Push(ViewType::PortraitModelView, param);
}

/// The wardrobe's counter must have been laid out for the company before it sells.
void HeroViewContextCostume::BuyCostume(bool checkTime) {
    const Ptr<UIActorCostumeInfoSource> chosen = wardrobe ? wardrobe->Chosen() : nullptr;
    if (!Hero() || !chosen) return;
    const ShopRewardGroupData* sold =
        BalanceManager::GetItemBalanceData()->FindCostumeShopProductData(chosen->raceType, chosen->costumeType).groupData;
    // A sale that has both a start and an end is refused outside its time. This is skipped when
    // checkTime is false, as when the purchase is taken up again.
    if (checkTime && sold && sold->startTime && sold->endTime && !UIActorCostumeInfo::IsInSaleTime(sold, TimeUtil::GetCurrentServerTick()))
        return UIAlert::Show(Localizer::LT("code.heroviewcontextcostume.3"));
    // The shop is asked for once: with one already in the team the purchase opens without a
    // request.
    if (Team().FindShopByShopType(int32_t(ShopType::Costume))) return OpenPurchase();
    AskServer<GameRequest::RefreshShop>({Empty, int32_t(ShopType::Costume)},
                                        [self = Ref<HeroViewContextCostume>(this)](const auto& answer) {
                                            // Kept for the team even if the page has closed in the
                                            // meantime, so the next purchase finds it.
                                            Team().SetShop(answer.newShop);
                                            // OpenPurchase belongs to the page, so it runs only if
                                            // the page and its view are still there.
                                            if (self && self->View()) self->OpenPurchase();
                                        });
}

void HeroViewContextCostume::OpenPurchase() {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(int32_t(ShopType::Costume));
    const Ptr<UIActorCostumeInfoSource> chosen = wardrobe->Chosen();
    // The choice is read again here, as it may have changed while the server was answering.
    if (!shop || !chosen) return;
    // Products carry race and costume in one number, so the choice is put into the same form
    // before comparing.
    const int32_t wanted = RaceTypeUtil::BuildRaceAndCostumeType(chosen->raceType, chosen->costumeType);
    for (const auto& product : shop->products) {
        // Empty slots, other kinds of goods and other costumes are passed over. If nothing
        // matches, the method ends without a purchase.
        if (!product || product->type != int32_t(GameResourceType::Costume) || product->raceAndCostume != wanted) continue;
        const auto bought = [this, costume = chosen->costumeType](bool done) {
            // Shows the wardrobe again on the costume just bought, so it appears as the chosen
            // one.
            if (done && Hero()) wardrobe->Show(Hero(), costume);
        };
        // The first match is bought and the loop ends. The last callback holds the parameter and
        // not the page, so it can leave its notes even if the page has gone.
        return BuyShopProductSequence::Run(shop, product, {this, bought}, [param = Param(), costume = chosen->costumeType] {
            param->startupSelectedCostumeType = costume;
            // Together with the costume type this lets OnSelectedActor take up the same purchase
            // later.
            param->showBuyPopupImmediately = true;
        });
    }
}

/// What he only tried on goes back.
void HeroViewContextCostume::OnExit() {
    const Ptr<ActorSchema> hero = Hero();
    // Needed only if the choice differs from what he wears; the other pages would otherwise show
    // him in a costume he does not have on.
    if (hero && wardrobe && wardrobe->Chosen() && wardrobe->Chosen()->costumeType != hero->costume)
        View()->ChangeBackgroundActor(hero, false, true);
}

}  // namespace game
