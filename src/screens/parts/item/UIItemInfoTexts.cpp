/*
 * Answers the two questions that a thing's template raises: which value stands behind a name, and
 * whether a part is shown. LabelFormatterValueProvider turns an Ask into a FormatValue and
 * LabelFormatterConditionChecker turns a Condition into a bool, each through one switch over the
 * same Source() thing, its ItemData row and its adjusted level. Longer answers have methods of
 * their own, RequirementAndKind for the kind text and IsActiveBonusOption for the state of the
 * bonus. Both switches read cached buff options, so these have to belong to the present source
 * before either is called.
 */
#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/object/Members.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "screens/parts/item/UIItemInfo.h"
#include "text/Localizer.h"

// What a thing's template can ask for: the values that its texts name, and the conditions under which parts are shown.

namespace game {

using Ask = UIItemInfo::LabelFormatterValueType;
using Condition = UIItemInfo::LabelFormatterConditionType;

namespace {

// An id that the team doesn't have gives an empty name rather than a dereferenced null.
String HeroName(const String& id) {
    const Ptr<ActorSchema> hero = Team().FindActor(id);
    return hero ? ActorDescTool::GetActorName(hero->race) : String(Empty);
}
// Amounts and experience leave the switch as finished text, while levels, durability and mileage
// are returned as plain numbers.
String Number(int32_t value) { return FormatValue(value).Text("N0"); }
// A durability of -1 stands for one not recorded and is read as full. With a maximum of 10, -1
// gives 10 but 0 stays 0, so a thing that is used up isn't taken for a fresh one.
int32_t Left(int32_t durability, int32_t most) { return durability == -1 ? most : durability; }

}  // namespace

// Call it only while a thing is set, as Source() is dereferenced at once. ItemData() may be null,
// so each case that reads the row falls back to 0, to an empty text or to the thing's own field.
FormatValue UIItemInfo::LabelFormatterValueProvider(Ask valueType) const {
    const ItemSchema& item = *Source();
    const game::ItemData* data = ItemData();
    const int32_t type = item.type, level = AdjustedItemLevel();
    const auto hex = [](ColorType color) { return ColorTable::GetColorHexRGB(color); };
    // A lambda, so that the lookup runs only for the cases that need it, and MaxEnchantExp and
    // EnchantPercent work from the same figure.
    const auto requiredExp = [&] { return ItemRows().CalcRequiredEnchantExpAmount(type, item.grade, item.rarity, level); };
    switch (valueType) {
        case Ask::None:
            return {};
        case Ask::Name:
            return ItemDescTool::GetItemName(type);
        case Ask::NamePrefix:
            return ItemDescTool::BuildItemNamePrefix(item.rarity);
        case Ask::NameSuffix:
            return ItemDescTool::BuildItemNameSuffix(type, item.setBonus, &cachedBuffOps);
        case Ask::PotionExp:
            return Number(data ? data->expAmount : 0);
        case Ask::Quantity:
            return Number(item.count);
        case Ask::RequiredQuantity:
            return Number(RequiredQuantity);
        case Ask::Desc:
            // A special reward gets its note in front of the usual description.
            return (IsSpecialReward ? Localizer::LT("code.uiiteminfo.11") : String(Empty)) + ItemDescTool::BuildItemDesc(type);
        case Ask::Level:
            return level;
        case Ask::ActorBonus:
            return ItemDescTool::BuildActorBonusName(GetHeroBonusBuffOps(cachedBuffOps));
        case Ask::SetName:
            return ItemDescTool::BuildItemSetName(item.setBonus);
        case Ask::MaxEnchantExp:
            return Number(requiredExp());
        case Ask::CurEnchantExp:
            return Number(item.exp);
        case Ask::EnchantExpAmount:
            return Number(ItemRows().CalcEnchantMaterialExpAmount(type, item.grade, item.rarity, level));
        case Ask::EnchantPercent: {
            // The requirement is tested first, since 0 would mean a division by zero. The cast
            // cuts the fraction off, so 2 of 3 gives 66. There is no upper bound: 300 of 200 gives
            // 150.
            const int32_t required = requiredExp();
            return required > 0 ? int32_t(float(item.exp) / float(required) * 100) : 0;
        }
        case Ask::MaxLevel:
            return item.CachedMaxLevel();
        case Ask::EquipActor:
        case Ask::EquippedActorName:
            // Both asks get the same answer. The id is looked up only for a worn thing.
            return item.IsEquipped() ? HeroName(item.actorId) : String(Empty);
        case Ask::RarityName:
            return ItemDescTool::BuildItemRarityName(item.rarity);
        case Ask::GradeName:
            // A grade of 0 on the thing counts as not set, and the row's grade steps in: 0 with a
            // row grade of 4 names grade 4, while 5 names grade 5 whatever the row says.
            return ItemDescTool::BuildItemGradeName(item.grade == 0 && data ? data->grade : item.grade);
        case Ask::ShapeName:
            return data ? ItemDescTool::BuildItemShapeName(data->shapeType) : String(Empty);
        case Ask::OwnQuantity:
            // Counts what the team holds of this type, whereas Quantity tells the count of this
            // one entry.
            return Number(Team().CountItemByItemType(type));
        case Ask::EssenceKindName:
            // The type itself is part of the text key, so a new essence type needs a text of its
            // own: type 7 would ask for EssenceKindName_7.
            return ItemTypeUtil::IsEssenceItem(type) ? Localizer::LT(Format("EssenceKindName_{0}", type)) : String(Empty);
        case Ask::KindType:
            return RequirementAndKind();
        case Ask::ExclusiveBonusName:
            // A bonus type of 0 means that the row has none, so no key is built for it.
            return data && data->exclusiveBonusType != 0 ? Localizer::LT(Format("ExclusiveBonusName_{0}", data->exclusiveBonusType))
                                                         : String(Empty);
        case Ask::BonusOptionDesc: {
            // The hero bonus is asked for first, so a thing that passed both tests would be
            // described by its heroes and not by its set.
            if (ItemTypeUtil::IsHeroBonusItem(type)) {
                // The member itself serves as the predicate, and only the first option with a hero
                // bonus is named. When none has one, the sentence is still built around an empty
                // name, because end() must not be dereferenced.
                const auto bonus = std::ranges::find_if(cachedBuffOps, &ItemBuffOpResultData::HasHeroBonus);
                return Localizer::LTFormat("Item_ActorBonus", bonus == cachedBuffOps.end()
                                                                  ? String(Empty)
                                                                  : ItemDescTool::BuildActorBonusName(bonus->reqHeroRaceTypes));
            }
            return ItemTypeUtil::IsSetItem(type) ? Localizer::LTFormat("Item_SetBonus", ItemDescTool::BuildItemSetName(item.setBonus))
                                                 : String(Empty);
        }
        case Ask::PotentialAvgRank:
            // The average rate becomes a rank through the balance tables, and the rank becomes a
            // name. PotentialAvgRate starts from the same rate but skips the rank.
            return ItemDescTool::BuildItemBuffOpPotentialRankName(
                ItemRows().CalcItemBuffOpPotentialRank(ItemSchemaUtil::GetItemPotentialAvgRate(item)));
        case Ask::PotentialAvgRate:
            // Things with a fixed potential show a set text here instead of a rate.
            return ItemTypeUtil::HasFixedPotential(type)
                       ? Localizer::LT("code.uiiteminfo.15")
                       : ItemDescTool::BuildItemBuffOpPotentialRate(ItemSchemaUtil::GetItemPotentialAvgRate(item));
        case Ask::RuneCost:
            // Without a row, or for a kind other than a rune, the cost is 0.
            return data && ItemKindTypeUtil::IsRune(ItemKindType(data->kindType)) ? ItemRows().GetRuneCostByRarity(item.rarity) : 0;
        case Ask::ActorCardActorName:  // a main rune is one hero's, too
            // A card's hero follows from its type, a rune's from its heroes list, of which the
            // first is named. The list is tested for emptiness before that entry is read.
            return ItemTypeUtil::IsActorCard(type) ? ActorDescTool::GetActorName(ItemTypeUtil::ActorCardTypeToRaceType(type))
                   : ItemTypeUtil::IsRune(type) && !item.heroes.empty() ? ActorDescTool::GetActorName(item.heroes[0])
                                                                        : String(Empty);
        case Ask::CurAwkMileage:
            return item.awkMileage;
        case Ask::MaxAwkMileage:
            return ItemRows().itemAwakeningData->maxAwkMileage;
        case Ask::MaxAwkLevel:
            return ItemRows().itemAwakeningData->maxAwkLevel;
        case Ask::OpChangeCurDur:
            // A thing without an opChange record passes -1 on, which Left turns into the maximum.
            // With a maximum of 10, no record shows 10 and a recorded 4 shows 4.
            return Left(item.opChange ? item.opChange->dur : -1, ItemRows().itemOpChangeData->maxDurability);
        case Ask::OpChangeMaxDur:
            return ItemRows().itemOpChangeData->maxDurability;
        case Ask::OpChangeRemainedChargeCnt:
            // chargeCnt counts the charges already used: 3 allowed and 1 used leave 2. std::max
            // keeps a negative count from adding charges, so -1 leaves 3 and not 4.
            return ItemRows().itemOpChangeData->maxDurabilityChargeCnt - (item.opChange ? std::max(0, item.opChange->chargeCnt) : 0);
        case Ask::OpChangeMaxChargeCnt:
            return ItemRows().itemOpChangeData->maxDurabilityChargeCnt;
        case Ask::AwkLevel:
            return item.awkLevel;
        case Ask::PotenEncCurDur:
            // Read as for OpChangeCurDur: without a potenEnc record the durability is full.
            return Left(item.potenEnc ? item.potenEnc->dur : -1, ItemRows().itemPotentialEnchantData->maxDurability);
        case Ask::PotenEncMaxDur:
            return ItemRows().itemPotentialEnchantData->maxDurability;
        case Ask::PotenEncRemainedChargeCnt:
            return ItemRows().itemPotentialEnchantData->maxDurabilityChargeCnt - (item.potenEnc ? item.potenEnc->chargeCnt : 0);
        case Ask::PotenEncMaxChargeCnt:
            return ItemRows().itemPotentialEnchantData->maxDurabilityChargeCnt;
        case Ask::RuneCategoryName:
            return ItemDescTool::GetRuneCategoryName(type);
        case Ask::RuneSubCategoryName:
            return data && ItemTypeUtil::IsRune(type) ? Localizer::LT(Format("ItemRuneKindType_{0}", data->runeKindType)) : String(Empty);
        case Ask::CurOpChangeMileage:
            return item.opChange ? item.opChange->mileage : 0;
        case Ask::MaxOpChangeMileage:
            return ItemRows().itemOpChangeData->maxMileage;
        case Ask::ColorRarity:
            return ItemDescTool::GetRarityColorForText(item.rarity);
        case Ask::ColorEnchantExpAmount:
            return hex(ColorType::ItemEnchantExpAmount);
        case Ask::ColorActiveBonusOption:
            return hex(ColorType::ItemActorBonusBuffOp);
        case Ask::ColorInactiveBonusOption:
            return hex(ColorType::ItemBuffOpLock);
        case Ask::LevelLimit: {
            // WhatLeadsOn gives the key of a text, or null when it has nothing to name; null picks
            // the closing text instead.
            const char* more = UIForgeQuickMenuPopup::WhatLeadsOn(item);
            return Localizer::LT(more ? more : "ui.forge.limit.best");
        }
    }
    // Reached by a value that no case names. As the switch has no default label, a compiler can
    // warn when an Ask is added to the enum but not here.
    return {};
}

/// "Weapon (Fighter,Dovan)": who may use it, and what it is.
String UIItemInfo::RequirementAndKind() const {
    // Requirements are gathered in a fixed order, roles, then positions, then a hero, and the text
    // for the kind is chosen after that. Without a row neither part is known, so the result is
    // empty.
    const game::ItemData* data = ItemData();
    if (!data) return Empty;
    String required = Empty;
    // Puts the separator before each name but the first: Fighter and then Dovan give "Fighter,
    // Dovan".
    const auto add = [&](const String& name) { required += (required.empty() ? "" : ", ") + name; };
    // Both 0 and INT32_MAX mean that there is no restriction. INT32_MAX has all the bits tested
    // below set, so without this check it would list every role and position.
    const auto isFor = [](int32_t types) { return types != 0 && types != INT32_MAX; };
    // The requirement is a set of bits: 5 is 1 and 4, so the names of roles 1 and 4 are added, in
    // that order.
    if (isFor(data->reqRoleType))
        for (const int32_t role : {1, 2, 4, 8})
            if (data->reqRoleType & role) add(ActorDescTool::BuildRoleName(role));
    if (isFor(data->reqPositionType)) {
        // These two bits share one name, which is why the loop below passes over 8 and 64.
        constexpr int32_t Ranged = 8, Hybrid = 64;
        for (const int32_t position : {1, 2, 4, 16, 32})
            if (data->reqPositionType & position) add(ActorDescTool::BuildActorPositionName(position));
        // Either bit or both add the shared name once: 72 gives that name alone, and 12 gives the
        // name of position 4 followed by it.
        if (data->reqPositionType & (Ranged | Hybrid)) add(Localizer::LT("ActorPosition_RangedAndHybridAttacker"));
    }

    const auto kind = ItemKindType(data->kindType);
    // Only for these three groups of kinds does the heroes list count as a requirement. Its first
    // entry is the one named, and an empty list adds nothing.
    const bool isOfHeroes = ItemKindTypeUtil::IsTalisman(kind) || ItemKindTypeUtil::IsRune(kind) || ItemKindTypeUtil::IsElStone(kind);
    if (isOfHeroes && !Source()->heroes.empty()) add(ActorDescTool::GetActorName(Source()->heroes[0]));
    // The first match wins, so the order counts: exclusive weapons are tested before weapons in
    // general, which could otherwise claim them. Armor is split once more by whether the type
    // belongs to a set. A kind that matches nothing leaves the key null.
    const char* key = ItemKindTypeUtil::IsExcWeapon(kind)  ? "code.uiiteminfo.1"
                      : ItemKindTypeUtil::IsWeapon(kind)   ? "code.uiiteminfo.2"
                      : ItemKindTypeUtil::IsTreasure(kind) ? "code.uiiteminfo.9"
                      : ItemKindTypeUtil::IsTalisman(kind) ? "code.uiiteminfo.10"
                      : ItemKindTypeUtil::IsArmor(kind)
                          ? (ItemTypeUtil::IsSetItem(Source()->type) ? "code.uiiteminfo.3" : "code.uiiteminfo.4")
                      : ItemKindTypeUtil::IsAccessory(kind) ? "code.uiiteminfo.5"
                      : kind == ItemKindType::RuneMain      ? "code.uiiteminfo.6"
                      : kind == ItemKindType::RuneSub       ? "code.uiiteminfo.7"
                      : kind == ItemKindType::ElStoneMain   ? "code.uiiteminfo.12"
                      : kind == ItemKindType::ElStoneSub    ? "code.uiiteminfo.13"
                      : ItemKindTypeUtil::IsPet(kind)       ? "code.uiiteminfo.14"
                                                            : nullptr;
    // A null key is caught here and gives an empty text. The name of the exclusive hero is passed
    // along whichever text was chosen.
    const String what = !key ? String(Empty) : Localizer::LTFormat(key, ActorDescTool::GetActorName(data->exclusiveRaceType));
    // With no requirement the kind stands alone. Otherwise the requirement is the first argument
    // of the joining text and the kind the second.
    return required.empty() ? what : Localizer::LTFormat("code.uiiteminfo.8", required, what);
}

// Judges the bonus for the target hero of the param; without one the answer is false. A hero bonus
// decides alone: the hero's race has to be among the thing's heroes, and the set isn't looked at.
// Only a thing without a hero bonus is judged by the set pieces worn in the target preset.
bool UIItemInfo::IsActiveBonusOption() const {
    const UIItemInfoParam* param = ItemParam();
    if (IsEmpty() || !param || !param->targetActorSchema) return false;
    const ItemSchema& item = *Source();
    if (cachedHasActorBonusBuffOp) return item.heroes.Contains(param->targetActorSchema->race);
    const game::ItemData* data = ItemData();
    // One other worn piece is enough. If the hero wears a weapon of set 3, armor of set 3 is
    // active, but a second weapon of set 3 finds no partner in the first.
    return data && ItemTypeUtil::IsSetItem(item.type) &&
           std::ranges::any_of(std::as_const(*param->targetActorSchema).GetPresetEquips(param->targetActorPresetIdx),
                               [&](const auto& worn) {
        // An empty place or a type without a row can't complete a set. Comparing _id leaves out
        // the thing itself when it is already worn, and comparing kindType leaves out a piece of
        // the same kind.
        const game::ItemData* other = worn ? worn->CachedItemData() : nullptr;
        return other && worn->setBonus == item.setBonus && worn->_id != item._id && other->kindType != data->kindType;
    });
}

// When empty, only IfIsNull holds; even Always and the negated conditions are false. This test has
// to stay first, because the next line dereferences Source().
bool UIItemInfo::LabelFormatterConditionChecker(Condition type) const {
    if (IsEmpty()) return type == Condition::IfIsNull;
    const ItemSchema& item = *Source();
    const game::ItemData* data = ItemData();
    const TeamSchema& team = Team();
    const UIItemInfoParam* param = ItemParam();
    // Without a row the kind is None, so the comparisons below still have an answer:
    // IfIsNotRuneMain, for one, is then true.
    const auto kind = data ? ItemKindType(data->kindType) : ItemKindType::None;
    const int32_t level = AdjustedItemLevel();
    // This and the next two checks are lambdas, so their lookups run only for a condition that
    // asks. If the param brings a thing to compare with, both are handed to IsMaxEnchant.
    const auto isMax = [&] {
        return param && param->compareItemSchema ? ItemRows().IsMaxEnchant(item, *param->compareItemSchema) : ItemRows().IsMaxEnchant(item);
    };
    // The card's hero must be in the team and have reached grade 6. A hero that the team lacks
    // isn't at the maximum, so IfIsNotMaxActorGrade holds for him.
    const auto isMaxGrade = [&] {
        constexpr int32_t MaxActorGrade = 6;
        const Ptr<ActorSchema> hero = team.FindActorByRaceType(ItemTypeUtil::ActorCardTypeToRaceType(item.type));
        return hero && hero->grade >= MaxActorGrade;
    };
    // Looks at the main place in the target preset only. Without a param or a target hero it is
    // false, which makes the inactive condition true.
    const auto hasMainElStone = [&] {
        return param && param->targetActorSchema &&
               param->targetActorSchema->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::ElStoneMain), param->targetActorPresetIdx);
    };
    const bool isSet = ItemTypeUtil::IsSetItem(item.type), isWorn = item.IsEquipped();
    switch (type) {
        case Condition::Always:
        case Condition::IfIsNotNull:
            return true;
        case Condition::IfIsNull:
            return false;
        case Condition::IfIsEquipment:
            return ItemTypeUtil::IsEquipment(item.type);
        case Condition::IfIsMaterial:
            return ItemTypeUtil::IsMaterial(item.type);
        case Condition::IfIsQuantityZero:
            return item.count == 0;
        case Condition::IfIsQuantityNotZero:
            return item.count != 0;
        case Condition::IfIsRequiredQuantityZero:
            return RequiredQuantity == 0;
        case Condition::IfIsRequiredQuantityNotZero:
            return RequiredQuantity != 0;
        case Condition::IfIsLevelZero:
            return level == 0;
        case Condition::IfIsLevelNotZero:
            return level != 0;
        case Condition::IfHasRisen:  // beyond the level that all begin with
            // Levels 0 and 1 both answer false and 2 is the first to answer true, whereas
            // IfIsLevelNotZero already holds at 1.
            return level > 1;
        case Condition::IfHasActorBonus:
            return cachedHasActorBonusBuffOp;
        case Condition::IfHasNotActorBonus:
            return !cachedHasActorBonusBuffOp;
        case Condition::IfIsSetItem:
            return isSet;
        case Condition::IfIsNotSetItem:
            return !isSet;
        case Condition::IfIsExpPotion:
            return ItemTypeUtil::IsExpPotion(item.type);
        case Condition::IfIsMaxEnchant:
            return isMax();
        case Condition::IfIsNotMaxEnchant:
            return !isMax();
        case Condition::IfHasEnoughQuantity:
            // The exact amount is enough, so 5 of 5 passes, and a requirement of 0 is met by a
            // count of 0.
            return item.count >= RequiredQuantity;
        case Condition::IfHasNotEnoughQuantity:
            return item.count < RequiredQuantity;
        case Condition::IfIsEquippedByActor:
            return isWorn;
        case Condition::IfIsNotEquippedByActor:
            return !isWorn;
        case Condition::IfIsMaxActorGrade:
            return isMaxGrade();
        case Condition::IfIsNotMaxActorGrade:
            return !isMaxGrade();
        case Condition::IfHasSkillOp:
            return !item.sks.empty();
        case Condition::IfHasNotSkillOp:
            return item.sks.empty();
        case Condition::IfIsActorCard:
            return ItemTypeUtil::IsActorCard(item.type);
        case Condition::IfIsNotActorCard:
            return !ItemTypeUtil::IsActorCard(item.type);
        case Condition::IfIsGradeZero:
            // Reads the thing's own grade without the fallback of GradeName, so it can hold while
            // the row's grade is being named.
            return item.grade == 0;
        case Condition::IfIsWeapon:
            return ItemKindTypeUtil::IsWeapon(kind);
        case Condition::IfIsExclusiveWeapon:
            return ItemTypeUtil::IsExcWeapon(item.type);
        case Condition::IfIsArmor:
            return ItemKindTypeUtil::IsArmor(kind);
        case Condition::IfIsaccessory:
            return ItemKindTypeUtil::IsAccessory(kind);
        case Condition::IfIsExclusiveEquip:
            return data && data->exclusiveBonusType != 0;
        case Condition::IfIsActiveBonusOption:
            return IsActiveBonusOption();
        case Condition::IfIsInactiveBonusOption:
            // A plain negation, so it also holds for a thing that has no bonus at all or when
            // there is no target hero.
            return !IsActiveBonusOption();
        case Condition::IfIsInActorPreset:
            // Goes through all presets of the target hero, not just the target one. Matching by
            // _id keeps another thing of the same type from counting.
            return param && param->targetActorSchema &&
                   std::ranges::any_of(param->targetActorSchema->GetAllPresetEquips(),
                                       [&](const auto& worn) { return worn->_id == item._id; });
        case Condition::IfIsGotchaTicket:
            return ItemTypeUtil::IsGotchaTicket(item.type);
        case Condition::IfHasEquipSkillBonus:
            return data && (data->runeBonusType != 0 || data->talismanBonusType != 0);
        case Condition::IfIsRuneMain:
            return kind == ItemKindType::RuneMain;
        case Condition::IfIsRuneSub:
            return kind == ItemKindType::RuneSub;
        case Condition::IfIsNotRuneMain:
            return kind != ItemKindType::RuneMain;
        case Condition::IfIsRune:
            return ItemTypeUtil::IsRune(item.type);
        case Condition::IfIsTalisman:
            return ItemKindTypeUtil::IsTalisman(kind);
        case Condition::IfIsPet:
            return ItemKindTypeUtil::IsPet(kind);
        case Condition::IfIsElStone:
            return ItemKindTypeUtil::IsElStone(kind);
        case Condition::IfIsElStoneMain:
            return kind == ItemKindType::ElStoneMain;
        case Condition::IfIsElStoneSub:
            return kind == ItemKindType::ElStoneSub;
        case Condition::IfIsNotJumpingEventMaterial:
            return !ItemTypeUtil::IsJumpingEventMaterial(item.type);
        case Condition::IfHasFixedPotential:
            return ItemTypeUtil::HasFixedPotential(item.type);
        case Condition::IfSetAndEquipped:
            return isSet && isWorn;
        case Condition::IfSetAndNotEquipped:
            return isSet && !isWorn;
        case Condition::IfNotSetAndEquipped:
            return !isSet && isWorn;
        case Condition::IfNotSetAndNotEquipped:
            return !isSet && !isWorn;
        case Condition::IfCanNotEquip:
            // Without a target hero nobody could wear it, so the answer is true. With one, only
            // weapons are put to CanEquip; for other kinds the answer is false.
            return !param || !param->targetActorSchema ||
                   (ItemKindTypeUtil::IsWeapon(kind) && !ItemSchemaUtil::CanEquip(item, *param->targetActorSchema));
        case Condition::IfIsMaxEnchantAndLevelZero:
            return level == 0 && isMax();
        case Condition::IfIsMaxEnchantAndLevelNotZero:
            return level != 0 && isMax();
        case Condition::IfIsHasShapeType:
            return data && data->shapeType != 0;
        case Condition::IfIsLocked:
            return item.locked;
        case Condition::IfIsNotLocked:
            return !item.locked;
        case Condition::IfHasEmoticonOrEmblem:
            // Being of the right type isn't enough: the team must own at least one.
            return (ItemTypeUtil::IsEmoticon(item.type) || ItemTypeUtil::IsEmblem(item.type)) && team.CountItemByItemType(item.type) > 0;
        case Condition::IfIsHideSelectCheckMark:
            return param && param->isHideSelectCheckMark;
        case Condition::IfCanEnchant:
            return data && !data->IsNotEnchantable();
        case Condition::IfCanUpgrade:
            // Asks with the thing's own level, not with the adjusted one that the level conditions
            // use.
            return ItemRows().CanUpgradeItem(item.type, item.rarity, item.level) == ItemBalanceData::CanUpgradeItemResult::Ok;
        case Condition::IfHasNoUpgradeData:
            // Not the opposite of IfCanUpgrade: a result that is neither Ok nor NoData would make
            // both false.
            return ItemRows().CanUpgradeItem(item.type, item.rarity, item.level) == ItemBalanceData::CanUpgradeItemResult::NoData;
        case Condition::IfHasAwakeningData:
            return ItemRows().itemAwakeningData->FindItemData(item.type) != nullptr;
        case Condition::IfIsAwkLevelZero:
            return item.awkLevel == 0;
        case Condition::IfIsAwkLevelNotZero:
            return item.awkLevel != 0;
        case Condition::IfHasAlreadyItem:
            // Goes by type, so another thing of the same type in the team counts as well.
            return team.FindItemByItemType(item.type) != nullptr;
        case Condition::IfHasElStoneBonusData:
            return ItemRows().FindItemElStoneBonusData(item.type) != nullptr;
        case Condition::IfHasNotElStoneBonusData:
            return !ItemRows().FindItemElStoneBonusData(item.type);
        case Condition::IfIsActiveElStoneBonusOption:
            return hasMainElStone();
        case Condition::IfIsInactiveElStoneBonusOption:
            return !hasMainElStone();
    }
    // A condition that no case names counts as not met.
    return false;
}

}  // namespace game
