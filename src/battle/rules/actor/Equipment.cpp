/*
 * Turns a hero's items into ability points and skill levels. ApplyItems passes each item allowed
 * by the apply flags to ApplyItem, which adds its unlocked options, its skill levels and its
 * exclusive, rune and talisman skills. Set bonuses depend on several items, so ApplyItemSet
 * gathers them after that loop. Both ways end in ApplyItemBuffOps, which adds to the item share of
 * an ability, while skills go into _skills as one 64-bit number with the type in the high half and
 * the level in the low half.
 */
#include <algorithm>

#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/actor/ActorParameter.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"

// What a hero's equipment adds to his abilities and skills.

namespace game {

using Category = ItemBuffOpCategoryType;

// An item without data counts as None, so callers need no null check of their own.
static ItemKindType KindOf(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    return data ? ItemKindType(data->kindType) : ItemKindType::None;
}

bool ActorParameterBase::IsAppliableByFlag(const ItemSchema& item) const {
    const ItemKindType kind = KindOf(item);
    return HasExactApplyFlag(ItemKindTypeUtil::IsPet(kind)       ? Pets
                             : ItemKindTypeUtil::IsRune(kind)    ? Runes
                             : ItemKindTypeUtil::IsElStone(kind) ? ElStones
                                                                 : Equips);
}

void ActorParameterBase::ApplyItems() {
    for (const auto& item : _items)
        if (item && IsAppliableByFlag(*item)) ApplyItem(*item);
    ApplyItemSet();
}

void ActorParameterBase::ApplyItem(const ItemSchema& item) {
    const ItemBalanceData& rules = ItemRows();
    const ItemData* data = item.CachedItemData();
    if (!data) return;
    List<ItemBuffOpResultData> options = ItemSchemaUtil::BuildBuffOps(item);
    // Set bonuses are dropped here because ApplyItemSet grants them by the number of pieces; kept,
    // they would count once more for each item.
    std::erase_if(options, [&item](const ItemBuffOpResultData& option) {
        return option.categoryType == Category::SetBonus ||
               !ItemSchemaUtil::IsUnlockedBuffOp(option, item.type, item.rarity, item.level, item.awkLevel);
    });
    ApplyItemBuffOps(options);
    ApplyItemSkillOps(item.sks);

    const auto learn = [this](int32_t skillType, int32_t level) { _skills.push_back(Global::MakeLong(skillType, level)); };
    if (data->exclusiveBonusType != 0 && data->exclusiveRaceType == RaceType())
        if (const auto* bonus = rules.FindExclusiveBonusData(data->exclusiveBonusType); bonus && bonus->exclusiveOp)
            learn(bonus->exclusiveOp->skillType, bonus->exclusiveOp->level);
    // Rune and talisman skills take their level from the item's rarity and average potential,
    // whereas the exclusive skill has a fixed level in its row.
    const float potential = ItemSchemaUtil::GetItemPotentialAvgRate(item);
    if (data->runeBonusType != 0)
        if (const auto* bonus = rules.FindRuneBonusData(data->runeBonusType); bonus && bonus->runeOp)
            learn(bonus->runeOp->skillType, ItemSchemaUtil::CalcRuneSkillLevel(item.rarity, potential));
    if (data->talismanBonusType != 0)
        if (const auto* bonus = rules.FindTalismanBonusData(data->talismanBonusType); bonus && bonus->talismanOp)
            learn(bonus->talismanOp->skillType, ItemSchemaUtil::CalcTalismanSkillLevel(item.rarity, potential));
}

void ActorParameterBase::ApplyItemBuffOps(const List<ItemBuffOpResultData>& options) {
    // The main stone is looked for among all items, not just the one whose options are being
    // added, because it decides whether the bonuses of the other stones count.
    const bool hasMainElStone =
        std::any_of(_items.begin(), _items.end(), [](const auto& item) { return item && KindOf(*item) == ItemKindType::ElStoneMain; });
    for (const ItemBuffOpResultData& option : options) {
        if (!option.HasReqHeroRaceType(RaceType()) || (option.categoryType == Category::ElStoneBonus && !hasMainElStone)) continue;
        // Points add up over items; an ability that this actor doesn't have is skipped.
        if (Ability* ability = Find(ActorAbilityType(option.abilityType))) ability->item.point += option.amount;
    }
}

void ActorParameterBase::ApplyItemSkillOps(const List<int32_t>& skillOps) {
    for (const int32_t op : skillOps) {
        if (ItemSchemaUtil::GetItemSkillOpRaceType(op) != RaceType()) continue;
        const int32_t id = ItemSchemaUtil::GetItemSkillOpId(op), levels = ItemSchemaUtil::GetItemSkillOpLevel(op);
        const RaceData_SkillData* skill = _raceData->FindActorSkill(id);
        if (!skill || !SkillSchemaUtil::IsActorSkillSlotUnlocked(id, RaceType(), _actorSchema->grade, Level())) continue;
        // Levels are added to a skill he already knows, so level 3 with an option of 2 becomes 5.
        // An unknown skill is learned at the option's own level, here 2.
        const auto known =
            std::find_if(_skills.begin(), _skills.end(), [skill](int64_t one) { return Global::GetHighInt(one) == skill->skillType; });
        if (known != _skills.end()) *known = Global::MakeLong(skill->skillType, Global::GetLowInt(*known) + levels);
        else _skills.push_back(Global::MakeLong(skill->skillType, levels));
    }
}

/// Two pieces of a set give its first bonus, each further piece the next one, as strong as that piece is rare.
void ActorParameterBase::ApplyItemSet() {
    struct Set {
        int32_t itemType;  // of the first piece
        List<int32_t> rarities = Empty;
    };
    Dict<int32_t, Set> sets;
    for (const auto& item : _items) {
        if (!item || item->type == 0 || item->setBonus <= 0 || !IsAppliableByFlag(*item)) continue;
        sets.Add(item->setBonus, {item->type});  // the first to come stays
        sets.Find(item->setBonus)->rarities.push_back(item->rarity);
    }
    List<ItemBuffOpResultData> bonuses = Empty;
    for (auto& [type, set] : sets) {
        // The rarest piece comes first and gives no bonus itself. Rarities 3, 5 and 4 become 5, 4,
        // 3: the first bonus is built with rarity 4 and the second with rarity 3.
        std::sort(set.rarities.rbegin(), set.rarities.rend());
        for (size_t k = 1; k < set.rarities.size(); ++k) {
            const List<ItemBuffOpResultData> options = ItemSchemaUtil::BuildSetBuffOps(set.itemType, set.rarities[k], type);
            // A set may have fewer bonuses than pieces worn; the pieces beyond the last bonus add
            // nothing.
            if (k <= options.size()) bonuses.push_back(options[k - 1]);
        }
    }
    ApplyItemBuffOps(bonuses);
}

}  // namespace game
