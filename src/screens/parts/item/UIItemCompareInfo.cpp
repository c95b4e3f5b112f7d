/*
 * Sets one item against another and shows what the hero gains or loses in battle power, options
 * and skills. UIItemCompareInfo::OnRefresh splits the options of both items by kind, pairs them by
 * ability and hands the pairs to the lists. Each pair is drawn by a UIItemBuffOpCompareInfo, which
 * binds one line per side and works out the difference. Lines and lists have to be filled before
 * the layout is answered, because the layout's conditions read their state. Either item may bring
 * nothing to a pair: a missing option or a missing item counts as a gain of 0.
 */
#include "screens/parts/item/UIItemCompareInfo.h"

#include <algorithm>

#include "account/hero/ActorPower.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemDescTool.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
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
using PairAsk = UIItemBuffOpCompareInfo::LabelFormatterValueType;
using PairCondition = UIItemBuffOpCompareInfo::LabelFormatterConditionType;
using Ask = UIItemCompareInfo::LabelFormatterValueType;
using Condition = UIItemCompareInfo::LabelFormatterConditionType;

MEMBERS(UIItemBattlePowerInfo, labelValue, stateCompare, labelDiff, labelCompareValue, labelBraketOpen, labelBraketClose, sprUpArrow,
        sprDownArrow)
MEMBERS(UIItemBuffOpCompareInfo, sourceInfo, compareTargetInfo, labelFormatters, switchers)
MEMBERS(UIItemBuffOpCompareListElem)
MEMBERS(UIItemBuffOpCompareList)
MEMBERS(UIItemCompareInfo, battlePowerInfo, comparedMainOpInfo, listComparedBasicOps, hideMainOpInListBasicOps, onlyDifferences, rootSame,
        listComparedActorOps, listComparedSetOps, listComparedAwkOps, listComparedElStoneOps, listSkillOps, showDiff, labelFormatters,
        switchers)
MAY_LACK(UIItemCompareInfo, rootSame)

// ---- battle power ----

void UIItemBattlePowerInfo::Refresh() {
    const int32_t power = Source();
    const auto* other = dynamic_cast<const UIItemBattlePowerParam*>(Param().get());
    // With nothing to compare, the difference is 0 and both arrows go off. With 1200 against 1000
    // it is 200: the up arrow shows in the colour of a rise.
    const int32_t difference = other ? power - other->comparePower : 0;
    const Color color = ColorTable::GetColor(difference > 0 ? ColorType::ItemBuffOpUp : ColorType::ItemBuffOpDown);
    const auto show = [&color](const Ref<UISprite>& arrow, bool shown) {
        if (!arrow) return;
        arrow->SetColor(color);
        arrow->Object().SetActive(shown);
    };
    Write(labelValue, Format("{0:N0}", power));
    if (labelCompareValue && other) labelCompareValue->SetText(Format("{0:N0}", other->comparePower));
    Show(stateCompare, difference != 0);
    show(sprUpArrow, difference > 0);
    show(sprDownArrow, difference < 0);
    // Equal powers end here, after stateCompare has been told there is no difference; the texts
    // and colours below matter only for a real one.
    if (difference == 0) return;
    // The sign is dropped because arrow and colour carry it: a fall from 1200 to 1000 is written
    // as 200.
    Write(labelDiff, Format("{0:N0}", std::abs(difference)));
    for (const auto& label : {labelDiff, labelBraketOpen, labelBraketClose})
        if (label) label->SetColor(color);
}

// ---- one option beside its like ----

Ptr<UIItemBuffOpInfoParam> UIItemBuffOpCompareInfo::About(const Ptr<ItemSchema>& item, const UIItemBuffOpCompareInfoSource& pair) {
    // The item is passed apart from the pair because the pair holds two of them, while hero and
    // preset are common to both sides. The other fields keep their defaults, so a line shows its
    // own option alone.
    const auto about = std::make_shared<UIItemBuffOpInfoParam>();
    about->itemSchema = item;
    about->reqActorSchema = pair.reqActorSchema;
    about->targetPresetIdx = pair.targetActorPresetIdx;
    return about;
}

// Both lines are bound before the layout is answered: the conditions ask them whether their
// options are unlocked, and would otherwise answer for the previous pair.
void UIItemBuffOpCompareInfo::Refresh() {
    if (!Source()) return;
    const auto bind = [this](const Ref<UIItemBuffOpInfo>& line, const Ptr<ItemBuffOpResultData>& option, const Ptr<ItemSchema>& item) {
        if (!line) return;
        line->Object().SetActive(option != nullptr);
        // The source is set even when the option is null, so that a hidden line does not go on
        // holding the option of an earlier pair.
        line->SetSource(option, About(item, *Source()));
    };
    bind(sourceInfo, Source()->sourceOp, Source()->sourceItem);
    bind(compareTargetInfo, Source()->compareTargetOp, Source()->compareTartetItem);
    const auto holds = [this](PairCondition condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](PairAsk value) { return LabelFormatterValueProvider(value); }, holds);
    RefreshTags();
}

/// What the other pieces of its set give the hero already, whether he wears this one or not.
static float GivenByOthers(const ItemBuffOpResultData& option, const ItemSchema& item, const ActorSchema& hero, int32_t presetIdx) {
    // Finds the place of the option among the set's options and looks whether the remaining pieces
    // reach that place without this item. Options that are no set bonus, items without cached data
    // and options with no matching value give 0.
    const ItemData* data = item.CachedItemData();
    int32_t value = 0;
    if (option.categoryType != Category::SetBonus || !data || !option.TryGetMatchedOpVal(item, value)) return 0;
    const int32_t place = int32_t(Global::GetFirstEquipSlotType(ItemKindType(data->kindType)));
    List<int32_t> rarities = ItemSchemaUtil::GetSortedSetRaritiesForCompare(hero, item, presetIdx, place);
    // Takes out one entry of this item's rarity, so that the list stands for the other pieces; a
    // further piece of equal rarity stays in and still counts.
    rarities.erase(std::ranges::find(rarities, item.rarity));
    const size_t idx = size_t(ItemSchemaUtil::GetItemOpIdx(value));  // two pieces give the first one
    // Option idx needs idx + 2 pieces. For idx 0 two others must be left, and rarities[1] sets the
    // rarity the amount is built for; with one other left, 1 < 1 fails and the result is 0.
    return idx + 1 < rarities.size() ? ItemSchemaUtil::BuildSetBuffOps(item.type, rarities[idx + 1], item.setBonus)[idx].amount : 0;
}

// Takes the gain of the compared side from the gain of the source side. A gain is 0 for a missing
// or locked option, and for one that does nothing for the hero. From a set bonus, what the other
// pieces give already is taken off: an amount of 10 with 6 given by the others is a gain of 4.
float UIItemBuffOpCompareInfo::Difference(const UIItemBuffOpCompareInfoSource& pair) {
    const auto gain = [&pair](const Ptr<ItemBuffOpResultData>& option, const Ptr<ItemSchema>& item) {
        if (!option || !item || !ItemSchemaUtil::IsUnlockedBuffOp(*option, item->type, item->rarity, item->level, item->awkLevel))
            return 0.0f;
        const ActorSchema* hero = pair.reqActorSchema.get();
        // Without a hero there is nobody to wear a set or to be unsuited, so an unlocked option
        // counts in full.
        if (!hero) return option->amount;
        return UIItemBuffOpInfo::IsDisable(*option, *About(item, pair))
                   ? 0.0f
                   : option->amount - GivenByOthers(*option, *item, *hero, pair.targetActorPresetIdx);
    };
    return gain(pair.sourceOp, pair.sourceItem) - gain(pair.compareTargetOp, pair.compareTartetItem);
}

FormatValue UIItemBuffOpCompareInfo::LabelFormatterValueProvider(PairAsk valueType) const {
    const float difference = Difference();
    switch (valueType) {
        case PairAsk::None:
            return {};
        // The ability of the source option decides how the amount is written, so the pair must
        // have one; CompareBuffOps puts one into every pair it makes. Only a gain gets the plus
        // added here.
        case PairAsk::Difference: {
            const String amount = ItemDescTool::BuildItemBuffOpAmount(Source()->sourceOp->abilityType, difference);
            return difference > 0 ? String("+" + amount) : amount;
        }
        // A difference of 0 takes the colour of a rise here, whereas the battle power picks the
        // colour of a fall for it and then shows no arrow.
        case PairAsk::ColorDifference:
            return ColorTable::GetColorHexRGB(difference < 0 ? ColorType::ItemBuffOpDown : ColorType::ItemBuffOpUp);
    }
    return {};
}

bool UIItemBuffOpCompareInfo::LabelFormatterConditionChecker(PairCondition type) const {
    // A line that the layout lacks is neither locked nor unlocked. The locked conditions therefore
    // test for the line itself as well, since a missing one also leaves isOpen or isOtherOpen
    // false.
    const bool hasBoth = sourceInfo && compareTargetInfo;
    const bool isOpen = sourceInfo && sourceInfo->IsUnlockedAbil(), isOtherOpen = compareTargetInfo && compareTargetInfo->IsUnlockedAbil();
    const UIItemBuffOpCompareInfoSource& pair = *Source();
    switch (type) {
        case PairCondition::Always:
            return true;
        case PairCondition::BothLocked:
            return hasBoth && !isOpen && !isOtherOpen;
        case PairCondition::BothUnlocked:
            return isOpen && isOtherOpen;
        case PairCondition::SourceLocked:
            return sourceInfo && !isOpen;
        case PairCondition::SourceUnlocked:
            return isOpen;
        case PairCondition::CompareTargetLocked:
            return compareTargetInfo && !isOtherOpen;
        case PairCondition::CompareTargetUnlocked:
            return isOtherOpen;
        // Compares the bare amounts, not the gains: two options of 10 are the same here even if
        // one is locked, although Difference() then is not 0.
        case PairCondition::SameOpAmount:
            return pair.sourceOp && pair.compareTargetOp && pair.sourceOp->amount == pair.compareTargetOp->amount;
        case PairCondition::OnlySourceLocked:
            return sourceInfo && !isOpen && isOtherOpen;
        // The levels are equal by the time the maximum is tested, so one test serves both items.
        // The awakening level is not looked at.
        case PairCondition::SameItemAndSameMaxLevel: {
            const ItemSchema *item = pair.sourceItem.get(), *other = pair.compareTartetItem.get();
            return item && other && item->type == other->type && item->grade == other->grade && item->rarity == other->rarity &&
                   item->level == other->level && item->level == item->CachedMaxLevel();
        }
        // The item is tested first because without one the whole gain of the source option would
        // pass for a difference.
        case PairCondition::IfHasDifference:
            return pair.compareTartetItem && Difference() != 0;
        case PairCondition::IfIsCompared:
            return pair.compareTartetItem != nullptr;
    }
    return false;
}

// ---- which belong together ----

UIItemCompareInfo::Pairs UIItemCompareInfo::CompareBuffOps(const Options& sourceOps, const Options& compareOps,
                                                           const UIItemBuffOpCompareInfoSource& common) {
    // Goes through the source options in their order and gives each the first compare option of
    // the same ability that is still free. A source option with no like gets a pair without a
    // target; a compare option left over makes no pair.
    Pairs pairs = Empty;
    List<const ItemBuffOpResultData*> free = Empty;
    for (const auto& option : compareOps) free.push_back(&option);
    for (const auto& option : sourceOps) {
        // Starts from a copy of the common part, so each pair already knows both items, the hero
        // and the preset.
        const auto pair = std::make_shared<UIItemBuffOpCompareInfoSource>(common);
        pair->sourceOp = std::make_shared<ItemBuffOpResultData>(option);
        const auto like = std::ranges::find(free, option.abilityType, [](const auto* other) { return other->abilityType; });
        if (like != free.end()) {
            // The pair owns copies because OnRefresh passes lists that end with the call, while
            // the pairs live on in the UI.
            pair->compareTargetOp = std::make_shared<ItemBuffOpResultData>(**like);
            // A compare option is used once. With two source options of one ability against a
            // single like, the first is compared and the second stands alone.
            free.erase(like);
        }
        pairs.push_back(pair);
    }
    return pairs;
}

List<UIItemCompareInfo::ItemSkillOpTuple> UIItemCompareInfo::CompareSkillOps(bool showDiff, const List<int32_t>& sourceSkillOps,
                                                                             const List<int32_t>& compareSkillOps,
                                                                             const ItemSchema* compareItemSchema,
                                                                             const ActorSchema* actorSchema, bool forceCompare) {
    using Util = ItemSchemaUtil;
    // Without a hero every skill is usable. Otherwise the race must match and the hero's grade and
    // level must have opened the slot of the skill.
    const auto isUsable = [actorSchema](int32_t option) {
        return !actorSchema || (Util::GetItemSkillOpRaceType(option) == actorSchema->race &&
                                SkillSchemaUtil::IsActorSkillSlotUnlocked(Util::GetItemSkillOpId(option), actorSchema->race,
                                                                          actorSchema->grade, actorSchema->level));
    };
    // Leaves the lowest 8 bits out of the comparison: 0x1203 and 0x1205 both give 0x12 and count
    // as the same skill.
    const auto isSameSkill = [](int32_t one, int32_t other) { return one >> 8 == other >> 8; };
    List<ItemSkillOpTuple> lines = Empty;
    const auto add = [&lines](int32_t option, const String& exStr, bool isRemoved = false, bool isDisable = false) {
        const auto param = std::make_shared<UIItemSkillOpInfoParam>();
        param->exStr = exStr;
        param->isRemoved = isRemoved;
        param->isDisable = isDisable;
        lines.push_back({option, param});
    };

    // First come the usable skills of the source item. Level 3 against 1 adds "2" with showDiff
    // and "1", the other's level, without it. A skill with no match shows its own level if there
    // is something to compare with or forceCompare is set, and the level is not 0.
    for (const int32_t option : sourceSkillOps) {
        if (!isUsable(option)) continue;
        const int32_t level = Util::GetItemSkillOpLevel(option);
        bool isCompared = false;
        for (const int32_t other : compareSkillOps) {
            if (!isUsable(other) || !isSameSkill(option, other)) continue;
            const int32_t otherLevel = Util::GetItemSkillOpLevel(other);
            add(option, Format("{0}", showDiff ? level - otherLevel : otherLevel));
            isCompared = true;
        }
        if (!isCompared) add(option, (compareItemSchema || forceCompare) && level != 0 ? Format("{0}", level) : String(Empty));
    }
    // Next come the skills that would be lost, marked as removed: level 2 is written as "-2" with
    // showDiff. A source skill the hero cannot use does not save its like from being lost.
    for (const int32_t other : compareSkillOps) {
        const bool isLost = isUsable(other) && std::ranges::none_of(sourceSkillOps, [&](int32_t option) {
            return isUsable(option) && isSameSkill(option, other);
        });
        const int32_t level = Util::GetItemSkillOpLevel(other);
        if (isLost) add(other, Format("{0}", showDiff ? -level : level), true);
    }
    // Last come the source skills the hero cannot use, marked as disabled. Unusable skills of the
    // compared item get no line.
    for (const int32_t option : sourceSkillOps)
        if (!isUsable(option)) add(option, compareItemSchema ? "0" : "", false, true);
    return lines;
}

// ---- the whole thing ----

namespace {

/// What a thing can always do is the same for everybody; what it does for a set or for some heroes depends on the wearer.
struct Side {
    List<ItemBuffOpResultData> basic = Empty, bonus = Empty;

    Side(const ItemSchema* thing, const List<int32_t>& setRarities) {
        // No item leaves both lists empty, so the options of the other side find no partner and no
        // caller needs a separate case.
        if (!thing) return;
        // Awakening bonuses are left out here because OnRefresh builds them from the item type for
        // a list of their own.
        for (const auto& option : ItemSchemaUtil::BuildBuffOps(*thing, setRarities))
            if (option.categoryType != Category::AwkBonus) (option.categoryType == Category::Default ? basic : bonus).push_back(option);
    }
    // The result points into basic and holds only until that list changes; null means there is no
    // primary option.
    const ItemBuffOpResultData* Main() const {
        const auto main = std::ranges::find_if(
            basic, [](const auto& option) { return option.orgOp && option.orgOp->groupId == int32_t(ItemBuffOpGroupID::Primary); });
        return main == basic.end() ? nullptr : &*main;
    }
};

// Gives 0 when the hero or the power calculator is missing. Both items then come out equal, and no
// difference is shown.
int32_t PowerOf(const ItemSchema& worn, const UIItemCompareInfoSource& about) {
    return about.actorSchema && ActorPower::current ? ActorPower::current->SimulateItemBattlePower(
                                                          worn, *about.actorSchema, about.targetActorPresetIdx, about.equipPresetApplyFlag)
                                                    : 0;
}

}  // namespace

void UIItemCompareInfo::OnRefresh() {
    if (!Source() || !Source()->sourceItemSchema) return;
    const UIItemCompareInfoSource& about = *Source();
    const ItemSchema &item = *about.sourceItemSchema, *other = about.compareItemSchema.get();
    if (battlePowerInfo)
        battlePowerInfo->SetSource(PowerOf(item, about),
                                   other ? std::make_shared<UIItemBattlePowerParam>(PowerOf(*other, about)) : nullptr);

    Side mine(&item, about.sourceSortedSetRarities), others(other, about.compareSortedSetRarites);
    // Pairs made from plain name no hero, so Difference counts their options in full. Those made
    // from forHero are also checked against the hero and against the set pieces he has.
    UIItemBuffOpCompareInfoSource plain;
    plain.sourceItem = about.sourceItemSchema;
    plain.compareTartetItem = about.compareItemSchema;
    plain.targetActorPresetIdx = about.targetActorPresetIdx;
    UIItemBuffOpCompareInfoSource forHero = plain;
    forHero.reqActorSchema = about.actorSchema;

    const auto asList = [](const ItemBuffOpResultData* option) { return option ? Options{*option} : Options(Empty); };
    // Has to run before the main options are erased below. Each side gives at most one option, so
    // there is at most one pair, and none if the source item has no main option.
    if (comparedMainOpInfo) {
        const Pairs main = CompareBuffOps(asList(mine.Main()), asList(others.Main()), forHero);
        comparedMainOpInfo->Object().SetActive(!main.empty());
        if (!main.empty()) comparedMainOpInfo->SetSource(main[0]);
    }
    // Both sides lose their main option; if the other kept its own, an ordinary source option of
    // the same ability could be paired with it. The distance from data() turns the pointer into an
    // index for erase.
    if (hideMainOpInListBasicOps)
        for (Side* side : {&mine, &others})
            if (const auto* main = side->Main()) side->basic.erase(side->basic.begin() + (main - side->basic.data()));

    // A list that does not apply is cleared, not just skipped, so that lines of an earlier item go
    // away and the conditions about empty lists hold.
    const auto fill = [](const Ref<UIItemBuffOpCompareList>& list, bool isShown, const Pairs& pairs) {
        if (!list) return;
        if (!isShown) return list->Clear();
        list->Object().SetActive(true);
        list->SetSourceList(pairs).Renew();
    };
    const auto eitherIs = [&item, other](auto&& test) { return test(item) || (other && test(*other)); };
    const Pairs bonuses = CompareBuffOps(mine.bonus, others.bonus, forHero);
    Pairs first = CompareBuffOps(mine.basic, others.basic, plain);
    // A layout without any of the three bonus lists shows the bonuses among the basic options.
    // They join before the filter, so onlyDifferences applies to them too; in lists of their own
    // they stay unfiltered.
    if (!listComparedSetOps && !listComparedActorOps && !listComparedElStoneOps) first.insert(first.end(), bonuses.begin(), bonuses.end());
    if (onlyDifferences) std::erase_if(first, [](const auto& pair) { return UIItemBuffOpCompareInfo::Difference(*pair) == 0; });
    fill(listComparedBasicOps, true, first);
    Show(rootSame, first.empty());
    // The three lists get the same bonuses, and the kind of the items decides which are filled. It
    // is enough that one of the two items is of that kind.
    fill(listComparedSetOps, eitherIs([](const ItemSchema& one) { return ItemTypeUtil::IsSetItem(one.type); }), bonuses);
    fill(listComparedActorOps, eitherIs([](const ItemSchema& one) { return one.heroBonus != 0; }), bonuses);
    fill(listComparedElStoneOps, eitherIs([](const ItemSchema& one) { return ItemTypeUtil::IsElStone(one.type); }), bonuses);
    if (listComparedAwkOps)
        fill(listComparedAwkOps, true,
             CompareBuffOps(ItemSchemaUtil::BuildAwkBuffOps(item.type),
                            other ? ItemSchemaUtil::BuildAwkBuffOps(other->type) : Options(Empty), plain));
    ShowSkills();

    // Comes last because the conditions count the elements of the lists, the skill list included.
    const auto holds = [this](Condition condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](Ask value) { return LabelFormatterValueProvider(value); }, holds);
}

void UIItemCompareInfo::ShowSkills() {
    if (!listSkillOps) return;
    const UIItemCompareInfoSource& about = *Source();
    const ItemSchema* other = about.compareItemSchema.get();
    const List<ItemSkillOpTuple> lines = CompareSkillOps(showDiff, about.sourceItemSchema->sks, other ? other->sks : List<int32_t>(Empty),
                                                         other, about.actorSchema.get(), about.forceCompare);
    List<int32_t> skills = Empty;
    for (const auto& line : lines) skills.push_back(line.skillOpSource);
    size_t next = 0;
    // The list takes bare skill numbers, so the text and marks of each line are handed over here.
    // They are matched by order alone: skills and lines must run in step, and next moves on with
    // each element.
    listSkillOps->postProcessor = [&lines, &next](UIItemSkillOpListElem& elem) {
        if (next < lines.size()) elem.SetParamOnly(lines[next++].param);
    };
    listSkillOps->SetSourceList(skills).Renew();
    // The processor refers to lines and next, which end with this method, so it must not stay in
    // the list for a later renewal.
    listSkillOps->postProcessor = nullptr;
}

FormatValue UIItemCompareInfo::LabelFormatterValueProvider(Ask valueType) const {
    if (valueType != Ask::BonusOpDesc) return {};
    const ItemSchema& item = *Source()->sourceItemSchema;
    String whom = Empty;
    // The hero bonus is asked first, so an item of both kinds is described by its heroes and not
    // by its set. An item of neither kind leaves whom empty.
    if (ItemTypeUtil::IsHeroBonusItem(item.type)) {
        const Options options = ItemSchemaUtil::BuildBuffOps(item);
        const auto bonus = std::ranges::find_if(options, &ItemBuffOpResultData::HasHeroBonus);
        if (bonus != options.end()) whom = ItemDescTool::BuildActorBonusName(bonus->reqHeroRaceTypes);
    } else if (ItemTypeUtil::IsSetItem(item.type)) {
        whom = ItemDescTool::BuildItemSetName(item.setBonus);
    }
    return Localizer::LTFormat("code.uiitemcompareinfo.1", whom);
}

bool UIItemCompareInfo::LabelFormatterConditionChecker(Condition type) const {
    // A list that the layout lacks counts as empty, so a condition can be asked of any layout.
    const auto isEmpty = [](const auto& list) { return !list || list->ContElems().empty(); };
    switch (type) {
        case Condition::Always:
            return true;
        case Condition::BonusOpsListIsEmpty:
            return isEmpty(listComparedActorOps) && isEmpty(listComparedSetOps) && isEmpty(listSkillOps) && isEmpty(listComparedElStoneOps);
        case Condition::ActorOpsListIsEmpty:
            return isEmpty(listComparedActorOps);
        case Condition::SetOpsListIsEmpty:
            return isEmpty(listComparedSetOps);
        case Condition::SkillOpsListIsEmpty:
            return isEmpty(listSkillOps);
        case Condition::ElStoneOpsListIsEmpty:
            return isEmpty(listComparedElStoneOps);
        case Condition::BasicOpsListIsEmpty:
            return isEmpty(listComparedBasicOps);
        // Looks at the source options in the basic list only; the bonuses count when they were
        // joined to it.
        case Condition::HasShares:
            return listComparedBasicOps && std::ranges::any_of(listComparedBasicOps->Sources(), [](const auto& pair) {
                return pair->sourceOp && UIItemBuffOpInfo::IsShare(*pair->sourceOp);
            });
    }
    return false;
}

}  // namespace game
