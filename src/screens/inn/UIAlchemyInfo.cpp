/*
 * Fills the layouts for a kettle, a recipe and a place for a hero who stirs, and sorts the recipe
 * list. On refresh a part sets its pictures and bars, then answers the questions its layout asks:
 * conditions with yes or no, values with a text or number. A question it doesn't know gets false
 * or an empty text. The kettle takes its state once per refresh and answers from that, while
 * recipes ask Team() again for each question. Without a source, a refresh changes nothing.
 */
#include "screens/inn/UIAlchemyInfo.h"

#include <algorithm>
#include <tuple>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectTexture.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/resource/UIGameResourceList.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

// The members named in MAY_LACK are tested for null before use below; keep such a test wherever
// one of them is used.
MEMBERS(UIAlchemyInfo, barInprogress, labelRemainedTime, infoReward, rewardEffectTexture, inProgressEffectTexture, labelFormatters,
        switchers)
MAY_LACK(UIAlchemyInfo, barInprogress, infoReward, rewardEffectTexture, inProgressEffectTexture)
MEMBERS(UIAlchemyListElem)
MEMBERS(UIAlchemyList)
MEMBERS(UIAlchemyRecipeInfo, infoReward, listCosts, labelFormatters, switchers)
MAY_LACK(UIAlchemyRecipeInfo, listCosts)
MEMBERS(UIAlchemyRecipeListElem)
MEMBERS(UIAlchemyRecipeList)
MEMBERS(UIAlchemyActorSlotInfo, spriteRoleType, texPortrait, labelFormatters, switchers)
MEMBERS(UIAlchemyActorSlotListElem)
MEMBERS(UIAlchemyActorSlotList)

namespace {

using Phase = KettleState::Phase;

/// A picture of what it makes.
void ShowProduct(const Ref<UIRewardGenInfo>& info, const AlchemyData* recipe) {
    // Takes the first reward that is an item or a point other than AlcExp, so a recipe that lists
    // experience first still shows what it makes. If none fits, the picture keeps the source it
    // had.
    if (!info || !recipe) return;
    const auto product = std::ranges::find_if(recipe->rewardGens, [](const auto& reward) {
        return reward->item || (GameResourceDataUtil::IsPointType(reward->type) && reward->type != int32_t(GameResourceType::AlcExp));
    });
    if (product != recipe->rewardGens.end()) info->SetSource(*product);
}
// Equal ends give a single number: 1500 to 1500 reads 1,500, while 3 to 5 goes through the range
// text.
String RangeOf(const AlchemyData& recipe) {
    const Tuple2 range = recipe.amountRange ? *recipe.amountRange : Tuple2();
    return range.x == range.y ? Format("{0:N0}", range.x)
                              : Format(Localizer::LT("ui.range"), Format("{0:N0}", range.x), Format("{0:N0}", range.y));
}
// Points have no item to describe them, so their text is found by the number of the resource type.
String AboutOf(const AlchemyData& recipe) {
    return GameResourceDataUtil::IsPointType(recipe.gameResourceType)
               ? Localizer::LT(Format("AlchemyPointDesc_{0}", recipe.gameResourceType))
               : ItemDescTool::BuildItemDesc(recipe.itemType);
}

}  // namespace

// ---- a kettle ----

void UIAlchemyInfo::OnRefresh() {
    if (!Source()) return;
    // Must come before the rest: the bar, the effects, Holds and ValueOf read _state and not the
    // kettle itself, so that one refresh shows one moment.
    _state = AlchemyDeals::StateOf(Team(), Source()->slotIdx, Now());
    ShowProduct(infoReward, AlchemyData());
    SetInProgressBar(_state.share, _state.left);
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
    // Hides first, so an effect whose reason is gone stops, and one that goes on starts afresh.
    // The two effects are judged apart: a kettle that boils on with something ready plays both.
    const auto play = [](const Ref<UIEffectTexture>& effect, bool on, const char* key) {
        if (!effect) return;
        effect->Hide();
        if (on) effect->Spawn(key);
    };
    play(rewardEffectTexture, _state.ready > 0, "getReward");
    play(inProgressEffectTexture, _state.phase == Phase::Boiling, "inProgress");
}

// Takes its numbers as arguments and leaves _state alone, so the bar and the time can move without
// a full refresh.
void UIAlchemyInfo::SetInProgressBar(float share, int64_t left) {
    if (barInprogress) barInprogress->Set(share);
    if (labelRemainedTime)
        labelRemainedTime->SetText(Localizer::LTFormat("code.uiinnrelationinfo.1", TimeFormatter::GetRemainTimeString(left)));
}

bool UIAlchemyInfo::Holds(LabelFormatterConditionType condition) const {
    const bool hasRecipe = AlchemyData() != nullptr;
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::IfIsUnlocked:
            return _state.phase != Phase::Locked;
        case LabelFormatterConditionType::IfIsLocked:
            return _state.phase == Phase::Locked;
        case LabelFormatterConditionType::IfCanGetReward:
            // Asks how many are ready and not for the phase, so it can hold together with
            // IfIsInProgress.
            return _state.ready > 0;
        case LabelFormatterConditionType::IfCanNotGetReward:
            return _state.ready < 1;
        case LabelFormatterConditionType::IfIsInProgress:
            return _state.phase == Phase::Boiling;
        case LabelFormatterConditionType::IfIsNotInProgress:
            // Also true for a locked or idle kettle; a layout that means idle alone must ask
            // IfIsIdle.
            return _state.phase != Phase::Boiling;
        case LabelFormatterConditionType::IfHasAlchemy:
            return hasRecipe;
        case LabelFormatterConditionType::IfHasNotAlchemy:
            return !hasRecipe;
        case LabelFormatterConditionType::IfIsEmptyActorSlot:
            // True when nobody at all is noted at this kettle, not when a single place is free.
            return Source()->slots.empty();
        case LabelFormatterConditionType::IfIsNotEmptyActorSlot:
            return !Source()->slots.empty();
        case LabelFormatterConditionType::IfIsIdle:
            return _state.phase == Phase::Idle;
    }
    // A condition without a case counts as not met, so a new one stays without effect until it
    // gets its case here.
    return false;
}

FormatValue UIAlchemyInfo::ValueOf(LabelFormatterValueType value) const {
    const game::AlchemyData* recipe = AlchemyData();
    switch (value) {
        case LabelFormatterValueType::None:
            break;
        case LabelFormatterValueType::IncreaseExpAmount:
            // Without a recipe this gives the number 0, where the values below that need a recipe
            // give an empty text.
            return recipe ? recipe->craftExp : 0;
        case LabelFormatterValueType::SlotUnlockCond:
            // Needs no recipe, just the index of the kettle, so a locked and empty one can tell
            // the level that opens it.
            return Localizer::LTFormat("code.uialchemyinfo.1", ItemRows().GetUnlockedAlchemySlotLevel(Source()->slotIdx));
        case LabelFormatterValueType::TargetItemName:
            if (recipe) return UIAlchemyRecipeInfo::NameOf(*recipe);
            break;
        case LabelFormatterValueType::TargetItemDesc:
            if (recipe) return AboutOf(*recipe);
            break;
        case LabelFormatterValueType::RewardRange:
            if (recipe) return RangeOf(*recipe);
            break;
        case LabelFormatterValueType::CurRewardAmount:
            if (!recipe) break;
            // With the present bonus, times the number ready but at least once: 12 per brew and 3
            // ready show 36; with none ready it shows 12, what one brew would give.
            return Format("{0:N0}", AlchemyDeals::GetAmount(*recipe, AlchemyDeals::GetBonus(Team(), Source()->slotIdx, Now())) *
                                        std::max(1, _state.ready));
    }
    return String(Empty);
}

// ---- a recipe ----

String UIAlchemyRecipeInfo::NameOf(const AlchemyData& recipe) {
    return GameResourceDataUtil::IsPointType(recipe.gameResourceType)
               ? GameResourceDescTool::BuildName(GameResourceType(recipe.gameResourceType))
               : ItemDescTool::GetItemName(recipe.itemType);
}

void UIAlchemyRecipeInfo::OnRefresh() {
    if (!Source()) return;
    ShowProduct(infoReward, Source());
    if (listCosts) {
        // The costs of a single brew.
        const GameResources costs = AlchemyDeals::GetCosts(*Source(), 1);
        for (const auto& cost : costs) cost->op = int32_t(GameResourceOpType::Nothing);  // the amount alone, whatever there is of it
        listCosts->SetSourceList(costs).Renew();
    }
    const auto holds = [this](LabelFormatterConditionType condition) { return Holds(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, holds);
}

// Needs a source, which OnRefresh has made sure of; Holds and ValueOf don't test it again.
bool UIAlchemyRecipeInfo::Holds(LabelFormatterConditionType condition) const {
    const bool isItem = Source()->gameResourceType == int32_t(GameResourceType::Item);
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::IfIsUnlocked:
            // WhyLocked gives the condition that is missing, or null when the recipe is open; here
            // just that difference counts.
            return !AlchemyDeals::WhyLocked(*Source(), Team());
        case LabelFormatterConditionType::IfIsLocked:
            return AlchemyDeals::WhyLocked(*Source(), Team());
        case LabelFormatterConditionType::IfHasRemainedSlot:
            return AlchemyDeals::CountFree(*Source(), Team()) > 0;
        case LabelFormatterConditionType::IfHasNotRemainedSlot:
            return AlchemyDeals::CountFree(*Source(), Team()) < 1;
        case LabelFormatterConditionType::IfIsItemType:
            return isItem;
        case LabelFormatterConditionType::IfIsNotItemType:
            return !isItem;
        case LabelFormatterConditionType::IfTakesThings:
            // Looks at the recipe's own costs, not at what the team owns.
            return !Source()->costs.empty();
        case LabelFormatterConditionType::IfTakesNothing:
            return Source()->costs.empty();
    }
    return false;
}

FormatValue UIAlchemyRecipeInfo::ValueOf(LabelFormatterValueType value) const {
    const AlchemyData& recipe = *Source();
    switch (value) {
        case LabelFormatterValueType::None:
            break;
        case LabelFormatterValueType::RamainedSlotCount:
            return AlchemyDeals::CountFree(recipe, Team());
        case LabelFormatterValueType::MaxSlotCount:
            return recipe.maxSlotCount;
        case LabelFormatterValueType::CurAmount:
            return Team().CountItemByItemType(recipe.itemType);
        case LabelFormatterValueType::IncreaseExpAmount:
            return recipe.craftExp;
        case LabelFormatterValueType::CraftTime:
            return TimeFormatter::GetRemainTimeString(recipe.craftTime);
        case LabelFormatterValueType::TargetItemName:
            return NameOf(recipe);
        case LabelFormatterValueType::TargetItemDesc:
            return AboutOf(recipe);
        case LabelFormatterValueType::RewardRange:
            return RangeOf(recipe);
        case LabelFormatterValueType::UnlockCond: {
            const ItemCraftCondData* missing = AlchemyDeals::WhyLocked(recipe, Team());
            // A text exists here for a missing alchemy level alone. An open recipe, or one locked
            // for another reason, falls through to the empty text.
            if (missing && missing->condType == int32_t(ItemCraftCondType::AlchemyLevel))
                return Localizer::LTFormat("ItemCraftCondType_AlchemyLevel", missing->level);
            break;
        }
        case LabelFormatterValueType::UnlockHint:
            return Localizer::LT("ItemCraftCondType_AlchemyLevel_Hint");
    }
    return String(Empty);
}

const UIAlchemyRecipeListSorter::Sorter& UIAlchemyRecipeListSorter::DefaultSorter() {
    // Captures nothing and asks Team() on each run, so the one static sorter serves later changes
    // of the team as well.
    static const Sorter sorter = [](List<const AlchemyData*>& recipes) {
        using Key = std::tuple<bool, bool, int32_t, int32_t, int32_t>;
        std::vector<std::pair<Key, const AlchemyData*>> keyed;
        for (const AlchemyData* recipe : recipes) {
            const ItemCraftCondData* missing = AlchemyDeals::WhyLocked(*recipe, Team());
            const ItemData* item = ItemRows().FindItemData(recipe->itemType);
            const auto kind = ItemKindType(item ? item->kindType : 0);
            const int32_t rank = kind == ItemKindType::GotchaTicket ? 0 : kind == ItemKindType::ExpPotion ? 1 : 2;
            keyed.push_back(
                {{missing, AlchemyDeals::CountFree(*recipe, Team()) < 1, missing ? missing->level : 0, rank, recipe->itemType}, recipe});
        }
        // The keys are worked out once per recipe beforehand, so comparisons don't repeat the
        // lookups. The sort isn't stable: recipes with wholly equal keys may come in any order.
        std::ranges::sort(keyed, {}, &decltype(keyed)::value_type::first);
        // Writes back into the same list, which keeps its length.
        for (size_t i = 0; i < keyed.size(); ++i) recipes[i] = keyed[i].second;
    };
    return sorter;
}

// ---- who stirs ----

void UIAlchemyActorSlotInfo::OnRefresh() {
    if (!Source()) return;
    if (spriteRoleType) spriteRoleType->SetSprite(ActorDescTool::GetRoleTypeSpriteName(Source()->roleType));
    // Null when nobody stands here. The portrait then isn't touched, so the layout has to hide the
    // old one by IfIsEmpty.
    const Ptr<ActorSchema> hero = Team().FindActor(Source()->actorId);
    if (hero && texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
    const auto holds = [&](LabelFormatterConditionType condition) {
        // INT32_MAX as role marks a place open to heroes of any role; such a place counts as
        // having no role bonus.
        const bool isForAll = Source()->roleType == INT32_MAX;
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::IfHasRoleBonus:
                return !isForAll;
            case LabelFormatterConditionType::IfHasNotRoleBonus:
                return isForAll;
            case LabelFormatterConditionType::IfIsEmpty:
                return !hero;
            case LabelFormatterConditionType::IfIsNotEmpty:
                return hero != nullptr;
        }
        return false;
    };
    ProcessLabelFormatters(labelFormatters, [&](LabelFormatterValueType value) -> FormatValue {
        // The bonus depends on the hero's grade and awkLevel, so an empty place shows no text. A
        // bonus of 15 reads +15%.
        const bool isBonus = value == LabelFormatterValueType::AmountBonus && hero;
        return isBonus ? Format("+{0}%", ItemRows().FindAlchemyAmountBonus(hero->grade, hero->awkLevel)) : String(Empty);
    }, holds);
    ProcessSwitchers(switchers, holds);
}

}  // namespace game
