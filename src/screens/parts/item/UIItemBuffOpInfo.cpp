/*
 * Works out what the labels and sprites of one item option show. Source is the option; the
 * parameter from Given may add the item, a hero, a preset and display settings, and Item is null
 * without it. OnRefresh stops without a Source, which many of the queries need, then sets the
 * sprites and hands two questions to AnswerLayout: LabelFormatterValueProvider turns a value type
 * into text, a number or a color, and LabelFormatterConditionChecker says whether a condition
 * holds. Both rest on smaller queries, several of which start from FindPosition, the option's
 * place in the item's ops.
 */
#include "screens/parts/item/UIItemBuffOpInfo.h"

#include <algorithm>

#include "account/hero/AbilityUtility.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/ColorTable.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

using Category = ItemBuffOpCategoryType;
using Condition = UIItemBuffOpInfo::LabelFormatterConditionType;
using Ask = UIItemBuffOpInfo::LabelFormatterValueType;

MEMBERS(UIItemBuffOpInfo, sprAbility, sprSetNum, sprReqAwkLevel, sprPotentialGrade, useColorSetBuffRarity, sprSetBuffRarity,
        labelPotentialRank, valueAnchor, labelFormatters, switchers)
MAY_LACK(UIItemBuffOpInfo, sprAbility, labelPotentialRank)
MEMBERS(UIItemBuffOpListElem)
MEMBERS(UIItemBuffOpList)

namespace {

/// How many different pieces of the item's set the hero would wear with it.
int32_t CountSetPieces(const ItemSchema& item, const ActorSchema& hero, int32_t presetIdx) {
    const ItemData* own = item.CachedItemData();
    // The item itself counts as one. A worn piece adds to that only if it is another piece of the
    // same set and of another kind, since one of the same kind would give way to the item.
    int32_t count = 1;
    for (const auto& worn : hero.GetPresetEquips(presetIdx)) {
        const ItemData* other = worn ? worn->CachedItemData() : nullptr;
        if (other && own && worn->_id != item._id && worn->setBonus == item.setBonus && other->kindType != own->kindType) ++count;
    }
    return count;
}

/// So many of them have to be worn for an option of the set; 0: it has no such option.
int32_t PiecesFor(const ItemBuffOpResultData& option, const ItemSchema& item) {
    constexpr int32_t PiecesForFirst = 2;
    const ItemSetBonusData* set = option.categoryType == Category::SetBonus ? ItemRows().FindSetBonusData(item.setBonus) : nullptr;
    if (!set) return 0;
    const auto place = std::ranges::find_if(set->buffOps, [&](const auto& other) { return other->abilityType == option.abilityType; });
    // The place in the set's list decides: the first option needs 2 pieces, the second 3, the
    // third 4. An option that isn't in the list gives 0, and IsDisable can't count fewer pieces
    // than that.
    return place == set->buffOps.end() ? 0 : int32_t(place - set->buffOps.begin()) + PiecesForFirst;
}

/// Whole words: a Default blow is no Def.
bool HasWord(std::string_view name, std::string_view word) {
    for (size_t at = name.find(word); at != name.npos; at = name.find(word, at + 1)) {
        const size_t end = at + word.size();
        // Only the end of the word is checked: the name stops there, or a capital or digit
        // follows, both of which come before 'a'. So "Def" is found in "MagDef" but not in
        // "Default".
        if (end == name.size() || name[end] < 'a') return true;
    }
    return false;
}

/// The first of these words that its name has says what an ability is about.
const char* SignOf(int32_t abilityType) {
    // The order matters, as the first hit wins: "MagDef" and "AllDef" stand before "Def", and
    // "HpToAtk" before "Hp", or the general word would take their names.
    static constexpr struct {
        const char *word, *sign;
    } signs[] = {{"Heal", "sign-heal"},      {"Recover", "sign-heal"},   {"Drain", "sign-heal"},     {"Piercing", "sign-sword"},
                 {"DefTo", "sign-sword"},    {"MagDef", "sign-ward"},    {"AllDef", "sign-shields"}, {"Def", "sign-shield"},
                 {"Defense", "sign-shield"}, {"Ign", "sign-shield"},     {"Tough", "sign-shield"},   {"Evade", "sign-shield"},
                 {"Shield", "sign-shield"},  {"Limit", "sign-shield"},   {"HpToAtk", "sign-sword"},  {"HpAtk", "sign-sword"},
                 {"HpMe", "sign-sword"},     {"HpEnemy", "sign-sword"},  {"Hp", "sign-heart"},       {"Mag", "sign-staff"},
                 {"Spd", "sign-speed"},      {"Cooltime", "sign-clock"}, {"Accuracy", "sign-eye"}};
    const char* name = EnumTypeOf<ActorAbilityType>()->NameOf(abilityType);
    // An ability type without a name matches nothing and gets the sword, like a name with none of
    // these words.
    for (const auto& one : signs)
        if (name && HasWord(name, one.word)) return one.sign;
    return "sign-sword";
}

String BareAmount(int32_t abilityType, float amount) {
    return ItemDescTool::BuildItemBuffOpAmount(amount, true, AbilityUtility::IsNeedToShowDecimalPoint(abilityType));
}

}  // namespace

const ItemSchema* UIItemBuffOpInfo::Item() const {
    const UIItemBuffOpInfoParam* param = Given();
    return param ? param->itemSchema.get() : nullptr;
}

bool UIItemBuffOpInfo::IsUnlockedAbil() const {
    const ItemSchema* item = Item();
    // Without a source or an item nothing counts as unlocked, so IfIsLocked holds then.
    return Source() && item && ItemSchemaUtil::IsUnlockedBuffOp(*Source(), item->type, item->rarity, item->level, item->awkLevel);
}
int32_t UIItemBuffOpInfo::GetUnlockLevel() const {
    return Item() ? ItemSchemaUtil::GetBuffOpUnlockLevel(*Source(), Item()->type, Item()->rarity) : -1;
}
int32_t UIItemBuffOpInfo::GetUnlockAwkLevel() const {
    return Item() ? ItemSchemaUtil::GetBuffOpUnlockAwkLevel(*Source(), Item()->type) : -1;
}

bool UIItemBuffOpInfo::IsDisable(const ItemBuffOpResultData& option, const UIItemBuffOpInfoParam& about) {
    constexpr int32_t MainElStoneSlot = 40;
    // Without a hero the three bonus categories below are disabled; other categories never are.
    const ActorSchema* hero = about.reqActorSchema.get();
    switch (option.categoryType) {
        case Category::HeroBonus:
            return !hero || !option.HasReqHeroRaceType(hero->race);
        case Category::ElStoneBonus:
            return !hero || !hero->GetEquipItemSchemaAtSlot(MainElStoneSlot, about.targetPresetIdx);
        case Category::SetBonus:
            // For an option that needs 3 pieces, the item and one fitting worn piece make 2 and
            // leave it disabled; one more enables it.
            return !hero || !about.itemSchema ||
                   CountSetPieces(*about.itemSchema, *hero, about.targetPresetIdx) < PiecesFor(option, *about.itemSchema);
        default:
            return false;
    }
}
int32_t UIItemBuffOpInfo::GetSetPieces() const { return Item() ? PiecesFor(*Source(), *Item()) : 0; }

int32_t UIItemBuffOpInfo::FindPosition() const {
    const ItemSchema* item = Item();
    int32_t value = 0;
    // The option is matched to a raw value first and then looked up by it, so of equal values the
    // first place is returned. -1 means no item or no match, and callers test for it before they
    // index ops.
    if (!item || !Source()->TryGetMatchedOpVal(*item, value)) return -1;
    return int32_t(std::ranges::find(item->ops, value) - item->ops.begin());
}
int32_t UIItemBuffOpInfo::GetPotentialOpSeed() const {
    const int32_t position = FindPosition();
    // An option that has no place in the item's ops gets seed 0.
    return position < 0 ? 0 : ItemSchemaUtil::GetItemOpSeed(Item()->ops[size_t(position)]);
}
int32_t UIItemBuffOpInfo::GetReqAwkLevelForPotentialEnchant() const {
    const ItemPotentialEnchantItemData* row = Item() ? ItemRows().itemPotentialEnchantData->FindItemData(Item()->type) : nullptr;
    const ItemPotentialEnchantRankData* rank = row ? row->FindRankDataByOpSeed(GetPotentialOpSeed()) : nullptr;
    // 0 if the item has no potential data or no rank fits the seed, so no awakening level is asked
    // for then.
    return rank ? rank->reqAwkLevel : 0;
}
bool UIItemBuffOpInfo::IsFixed() const {
    const ItemSchema* item = Item();
    const ItemOpChangeSchema* change = item ? item->opChange.get() : nullptr;
    // A negative lastTargetIdx turns into a huge number when cast, so one comparison rejects it
    // along with an index past the end: -1 becomes 4294967295.
    if (!change || change->fixedIdx == -1 || uint32_t(change->lastTargetIdx) >= item->ops.size()) return false;
    const int32_t value = item->ops[size_t(change->lastTargetIdx)], category = ItemSchemaUtil::GetItemOpCat(value);
    // Compared by category and group, not by value, so an option of the same group counts even if
    // its raw value differs.
    return category == int32_t(Source()->categoryType) && Source()->orgOp &&
           ItemSchemaUtil::GetItemOpGroupId(item->type, item->heroBonus, item->setBonus, category, ItemSchemaUtil::GetItemOpIdx(value)) ==
               Source()->orgOp->groupId;
}
bool UIItemBuffOpInfo::CanChangeItemOpSpecial() const {
    const ItemSchema* item = Item();
    if (!item) return false;
    const ItemOpChangeSchema* change = item->opChange.get();
    // With nothing fixed, each option may be changed. Once something is, only options of the same
    // group as the last target pass.
    if (!change || change->fixedIdx == -1) return true;
    const int32_t position = FindPosition();
    return position >= 0 && uint32_t(change->lastTargetIdx) < item->ops.size() &&
           ItemSchemaUtil::IsSameGroupBuffOp(item->type, item->heroBonus, item->setBonus, item->ops[size_t(position)],
                                             item->ops[size_t(change->lastTargetIdx)]);
}
bool UIItemBuffOpInfo::HasChangeCandidate() const {
    const int32_t position = FindPosition();
    // The position is tested first because the rest reads Item() unchecked: a position of 0 or
    // more implies an item.
    return position >= 0 && !ItemSchemaUtil::GetOpChangeCandidateIdxs(Item()->type, Item()->heroBonus, Item()->ops, position).empty();
}
bool UIItemBuffOpInfo::CanEnchantPotential() const {
    const int32_t position = FindPosition();
    return position >= 0 && ItemSchemaUtil::CanEnchantItemPotential(*Item(), position);
}

// ---- amounts ----

float UIItemBuffOpInfo::AmountAt(int32_t seed) const {
    const ItemSchema& item = *Item();
    // Without orgOp there is nothing to compute from, and the amount is 0. Callers must have made
    // sure of an item.
    return Source()->orgOp ? Source()->orgOp->GetAmount(item.type, item.rarity, item.level, seed) : 0;
}
/// What comes of a set, el-stones and pets have one potential for all, so both ends are the same.
float UIItemBuffOpInfo::RangeEnd(int32_t potential, ItemOpSeed end) const {
    const int32_t fixed = Source()->categoryType == Category::SetBonus ? ItemRows().itemSetBonusPotential
                          : ItemTypeUtil::IsElStone(Item()->type)      ? ItemRows().itemElStonePotential
                          : ItemTypeUtil::IsPet(Item()->type)          ? ItemRows().itemPetPotential
                                                                       : potential;
    // A potential of -1 means none is given. Then the seed is the end itself, Min or Max. A fixed
    // or given potential of 0 or more makes the seed instead, and the end has no say.
    return AmountAt(fixed >= 0 ? ItemSchemaUtil::MakeItemOpSeeds(fixed) : int32_t(end));
}

/// Without what it is a share of.
static String ShortNameOf(const ItemBuffOpResultData& option) {
    const String name = SkillDescTool::BuildAbilityName(ActorAbilityType(option.abilityType));
    // If there is no " (", find gives npos and substr keeps the whole name. A name like "Attack
    // (of Hp)" becomes "Attack", and IsShare sees from the difference that something was cut.
    return String(name.View().substr(0, name.View().find(" (")));
}
bool UIItemBuffOpInfo::IsShare(const ItemBuffOpResultData& option) {
    return ShortNameOf(option) != SkillDescTool::BuildAbilityName(ActorAbilityType(option.abilityType));
}

FormatValue UIItemBuffOpInfo::LabelFormatterValueProvider(Ask valueType) const {
    const ItemBuffOpResultData& option = *Source();
    const UIItemBuffOpInfoParam* param = Given();
    const auto amountOf = [&](float amount) { return ItemDescTool::BuildItemBuffOpAmount(option.abilityType, amount); };
    const auto color = [](ColorType type) { return FormatValue(ColorTable::GetColorHexRGB(type)); };
    switch (valueType) {
        case Ask::OpName:
            return SkillDescTool::BuildAbilityName(ActorAbilityType(option.abilityType));
        case Ask::OpValue:
            // The order of these tests counts: the hyphen replaces any amount, and the display of
            // both values goes before the sample.
            if (param && param->showHyphen) return "-";
            // With Both, the parameter's value comes first and the option's own amount follows in
            // brackets, in the manner of "100 (+10)".
            if (param && param->displayType == UIItemBuffOpInfoParam::DisplayType::Both)
                return Format("{0} (+{1})", amountOf(param->absoulteValue), amountOf(option.amount));
            if (option.amount < 0 && Item() && ItemTypeUtil::HasFixedPotential(Item()->type))  // a sample: all of its kind have this much
                return amountOf(RangeEnd(-1, ItemOpSeed::Min));
            return amountOf(option.amount);
        case Ask::RawOpValue:
            return BareAmount(option.abilityType, option.amount);
        case Ask::MinValue:
            // Item comes out of the parameter, so having an item here means that param isn't null.
            // Without one the range is shown as 0.
            return Item() ? FormatValue(BareAmount(option.abilityType, RangeEnd(param->minPoten, ItemOpSeed::Min))) : FormatValue(0);
        case Ask::MaxValue:
            return Item() ? FormatValue(BareAmount(option.abilityType, RangeEnd(param->maxPoten, ItemOpSeed::Max))) : FormatValue(0);
        case Ask::UnlockLevel:
            return GetUnlockLevel();
        case Ask::PotentialRate:
            if (!Item()) return {};
            return ItemTypeUtil::HasFixedPotential(Item()->type) ? Localizer::LT("code.uiitembuffopinfo.1")
                                                                 : ItemDescTool::BuildItemBuffOpPotentialRate(GetPotentialOpRate());
        case Ask::CategoryName:
            return ItemDescTool::BuildBuffOpCategoryName(option.categoryType, option.reqHeroRaceTypes);
        case Ask::GroupId:
            return option.orgOp ? option.orgOp->groupId : 0;
        case Ask::ReqAwkLevelForEnchantPotential:
            return GetReqAwkLevelForPotentialEnchant();
        case Ask::UnlockAwkLevel:
            return GetUnlockAwkLevel();
        case Ask::ColorOpName:
            // The lock decides first. An unlocked option that comes from a hero, set or el-stone
            // bonus gets the bonus color.
            return color(IsLocked() ? ColorType::ItemBuffOpLock
                         : option.categoryType == Category::Default || option.categoryType == Category::ExclusiveBonus
                             ? ColorType::ItemBuffOpName
                             : ColorType::ItemActorBonusBuffOp);
        case Ask::ColorOpValue:
            return color(IsLocked() ? ColorType::ItemBuffOpLock : ColorType::ItemBuffOpValue);
        case Ask::ColorUpValue:
            return color(ColorType::ItemBuffOpUp);
        case Ask::ColorDownValue:
            return color(ColorType::ItemBuffOpDown);
        case Ask::SetPieces:
            return GetSetPieces();
        case Ask::MarkedName:
            return ShortNameOf(option) + (IsShare(option) ? "*" : "");
        case Ask::None:
            return {};
    }
    return {};
}

bool UIItemBuffOpInfo::LabelFormatterConditionChecker(Condition conditionType) const {
    const ItemBuffOpResultData& option = *Source();
    const ItemSchema* item = Item();
    const bool showsHyphen = Given() && Given()->showHyphen;
    const bool isOfHeroOrSet = option.categoryType == Category::HeroBonus || option.categoryType == Category::SetBonus;
    switch (conditionType) {
        case Condition::Always:
            return true;
        case Condition::IfIsActorBonusOrSetBuffOp:
            return isOfHeroOrSet;
        case Condition::IfIsNotActorBonusOrSetBuffOp:
            return !isOfHeroOrSet;
        case Condition::IfIsPercentAbility:
            return !AbilityUtility::IsNonPercentAbility(option.abilityType);
        case Condition::IfIsNonPercentAbility:
            return AbilityUtility::IsNonPercentAbility(option.abilityType);
        case Condition::IfShowHyphenFlagIsTrue:
            return showsHyphen;
        case Condition::IfShowHyphenFlagIsFalsePositive:
            // Zero counts as positive, so with the hyphen off one of these two conditions holds
            // and the other doesn't.
            return !showsHyphen && option.amount >= 0;
        case Condition::IfShowHyphenFlagIsFalseNegative:
            return !showsHyphen && option.amount < 0;
        case Condition::IfIsMax:
            // -1 asks for the top without regard to the potential limits in the parameter.
            return item && option.amount == RangeEnd(-1, ItemOpSeed::Max);
        case Condition::IfIsHigh: {
            // High leaves out the top itself, which belongs to IfIsMax: with a top of 100, amounts
            // of 90 and 99 are high, while 89 and 100 aren't.
            const float most = item ? RangeEnd(-1, ItemOpSeed::Max) : 0;
            // Without an item the test stops before the division, where most would be 0.
            return item && option.amount != most && option.amount / most >= 0.9f;
        }
        case Condition::IfIsLocked:
            return !IsUnlockedAbil();
        case Condition::IfIsUnlocked:
            return IsUnlockedAbil();
        case Condition::IfCanChangeItemOpSpecial:
            return CanChangeItemOpSpecial();
        case Condition::IfCanNotChangeItemOpSpecial:
            return !CanChangeItemOpSpecial();
        case Condition::IfIsDefaultCategory:
            return option.categoryType == Category::Default;
        case Condition::IfIsNotDefaultCategory:
            return option.categoryType != Category::Default;
        case Condition::IfHasChangeCandidate:
            return HasChangeCandidate();
        case Condition::IfHasNotChangeCandidate:
            return !HasChangeCandidate();
        case Condition::IfCanEnchantPotential:
            return CanEnchantPotential();
        case Condition::IfCanNotEnchantPotential:
            return !CanEnchantPotential();
        case Condition::IfIsReqAwkLevelUpForPotentialEnchant:
            // Without an item neither this nor its counterpart below holds, unlike plain opposites
            // such as IfIsLocked and IfIsUnlocked.
            return item && GetReqAwkLevelForPotentialEnchant() > item->awkLevel;
        case Condition::IfIsNotReqAwkLevelUpForPotentialEnchant:
            return item && GetReqAwkLevelForPotentialEnchant() <= item->awkLevel;
        case Condition::IfIsLockedByAwkLevel:
            // -1 counts as locked whatever the item's awakening level is. Otherwise an unlock
            // level of 3 locks the option at 2 and frees it at 3.
            return item && (GetUnlockAwkLevel() == -1 || GetUnlockAwkLevel() > item->awkLevel);
        case Condition::IfIsRemainedOneMoreAwkLevelToUnlock:
            return item && item->awkLevel == GetUnlockAwkLevel() - 1;
        case Condition::IfHasFixedPotential:
            return item && ItemTypeUtil::HasFixedPotential(item->type);
        case Condition::IfIsOfSet:
            return GetSetPieces() > 0;
    }
    return false;
}

// ---- drawing ----

void UIItemBuffOpInfo::ShowSetPieces() {
    if (!sprSetNum) return;
    const int32_t pieces = GetSetPieces();
    // Options outside a set hide the number, so a reused widget doesn't keep the one it showed
    // before.
    sprSetNum->Object().SetActive(pieces > 0);
    if (pieces > 0) sprSetNum->SetSprite(ItemDescTool::GetItemSetNumSprite(pieces, IsDisable()));
}

void UIItemBuffOpInfo::OnRefresh() {
    if (!Source()) return;
    ShowSetPieces();
    if (sprAbility) sprAbility->SetSprite(SignOf(Source()->abilityType));
    if (sprReqAwkLevel && Item())
        sprReqAwkLevel->SetSprite(ItemDescTool::GetItemBuffOpReqAwkLevelSprite(GetUnlockAwkLevel(), IsUnlockedAbil()));
    if (labelPotentialRank || sprPotentialGrade) {
        // One rank feeds both the label and the sprite, and it is worked out only if one of them
        // exists.
        const int32_t rank = ItemRows().CalcItemBuffOpPotentialRank(GetPotentialOpRate());
        Write(labelPotentialRank, ItemDescTool::BuildItemBuffOpPotentialRankName(rank));
        if (sprPotentialGrade) sprPotentialGrade->SetSprite(ItemDescTool::GetPotentialGradeSpriteName(rank));
    }
    if (sprSetBuffRarity) {
        sprSetBuffRarity->SetSprite(ItemDescTool::GetSetRarityIconSpriteName(Source()->setBuffRarity));
        if (useColorSetBuffRarity)
            sprSetBuffRarity->SetColor(ColorTable::GetColor(
                IsLocked()                                                                               ? ColorType::ItemBuffOpLock
                : LabelFormatterConditionChecker(LabelFormatterConditionType::IfIsActorBonusOrSetBuffOp) ? ColorType::ItemActorBonusBuffOp
                                                                                                         : ColorType::ItemBuffOpName));
    }
    const auto holds = [this](Condition condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](Ask value) { return LabelFormatterValueProvider(value); }, holds);
    // Comes last, after the sprites and AnswerLayout, so that the anchor goes by their final
    // state.
    if (valueAnchor) valueAnchor->UpdateAnchors();
}

List<UIItemBuffOpList::Value> UIItemBuffOpList::DoFilter(const List<Value>& sources) {
    List<Value> shown = Empty;
    // Null entries and options with ability type -1 are dropped, and the rest keep their order.
    for (const auto& option : sources)
        if (option && option->abilityType != -1) shown.push_back(option);
    return shown;
}

}  // namespace game
