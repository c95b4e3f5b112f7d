/*
 * Copies heroes and answers what one wears and has learned. Outfits are lists of shared items, one
 * list for each preset index, and the same item may lie in several of them, so searches go by id.
 * What isn't found comes back as null, -1, None or an empty list, depending on the method. The
 * preset lists come into being when the non-const GetPresetEquips is first called; const readers
 * cope without them.
 */
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "engine/record/Copy.h"

namespace game {

// The presets are appended to what engine::Clone made, which counts on it leaving that list empty.
// Items are cloned one by one, so taking off or changing something on the copy doesn't touch the
// original's items.
Ptr<ActorSchema> ActorSchema::Clone() const {
    const Ptr<ActorSchema> copy = engine::Clone(*this);
    for (const auto& preset : presetEquips) {
        List<Ptr<ItemSchema>> items = Empty;
        for (const auto& item : preset) items.push_back(engine::Clone(item));
        copy->presetEquips.push_back(std::move(items));
    }
    return copy;
}

// Takes over just what a rank entry knows; items, skills and attributes keep their defaults.
Ptr<ActorSchema> ActorBattlePowerRankSchema::ToActorSchema() const {
    const auto actor = std::make_shared<ActorSchema>();
    actor->teamId = teamId;
    actor->race = race;
    actor->level = level;
    actor->encLevel = encLevel;
    actor->grade = grade;
    actor->awkLevel = awkLevel;
    actor->costume = costume;
    actor->hiredCnt = hiredCnt;
    actor->helpCnt = helpCnt;
    return actor;
}

const RaceData* ActorSchema::CachedRaceData() const { return RowOf::Race(race); }
// Awakening raises the limit. Without balance data it is 0, so every hero then counts as fully
// grown.
int32_t ActorSchema::MaxLevel() const {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    return data ? data->GetMaxLevel(awkLevel) : 0;
}

// ---- what it wears ----

List<Ptr<ItemSchema>>* ActorSchema::GetPresetEquips(int32_t presetIdx) {
    // Makes all presets at once on first use, so any valid index can be written to afterwards.
    if (presetEquips.empty()) presetEquips.resize(size_t(EquipPresetIdxUtil::GetPrefixCount()), Empty);
    return presetEquips.At(presetIdx);
}
const List<Ptr<ItemSchema>>& ActorSchema::GetPresetEquips(int32_t presetIdx) const {
    // Static, because a reference to it is handed out when the preset doesn't exist.
    static const List<Ptr<ItemSchema>> nothing = Empty;
    const auto* preset = presetEquips.At(presetIdx);
    return preset ? *preset : nothing;
}

List<Ptr<ItemSchema>> ActorSchema::GetAllPresetEquips() const {
    List<Ptr<ItemSchema>> all = Empty;
    // An item worn in several presets is listed once, at its first place.
    for (const auto& preset : presetEquips)
        for (const auto& item : preset)
            if (item && !FindRecord(all, &ItemSchema::_id, item->_id)) all.push_back(item);
    return all;
}
Ptr<ItemSchema> ActorSchema::GetEquipItemById(std::string_view id, int32_t presetIdx) const {
    return FindRecord(GetPresetEquips(presetIdx), &ItemSchema::_id, id);
}
Ptr<ItemSchema> ActorSchema::GetEquipItemSchemaAtSlot(int32_t slotType, int32_t presetIdx) const {
    return FirstRecord(GetPresetEquips(presetIdx),
                       [&](const ItemSchema& item) { return ItemSchemaUtil::GetEquippedSlotType(item, presetIdx, true) == slotType; });
}
// Takes the first free slot in the order of Global's list. If a kind fits slots 3 and 4 and 3 is
// worn, the answer is 4; with 4 in excludes it is None.
int32_t ActorSchema::GetEmptyEquipSlotForItemKindType(int32_t kindType, int32_t presetIdx, const List<int32_t>& excludes) const {
    for (const EquipSlotType slot : Global::GetEquipSlotTypes(ItemKindType(kindType)))
        if (!excludes.Contains(int32_t(slot)) && !GetEquipItemSchemaAtSlot(int32_t(slot), presetIdx)) return int32_t(slot);
    return int32_t(EquipSlotType::None);
}
// The lowest preset that holds the item; -1 tells callers that it is worn nowhere.
int32_t ActorSchema::GetItemEquippedPresetIdx(std::string_view itemId) const {
    for (size_t i = 0; i < presetEquips.size(); ++i)
        if (FindRecord(presetEquips[i], &ItemSchema::_id, itemId)) return int32_t(i);
    return -1;
}

List<int32_t> ActorSchema::GetPresetEquipsItemSetTypes(int32_t presetIdx) const {
    Dict<int32_t, int32_t> counts;
    for (const auto& item : GetPresetEquips(presetIdx))
        if (item && item->type != 0 && item->setBonus > 0) ++counts[item->setBonus];
    List<int32_t> sets = Empty;
    // A set counts from two pieces on: bonuses 7, 7 and 9 give only 7.
    for (const auto& [set, count] : counts)
        if (count > 1) sets.push_back(set);
    return sets;
}

int32_t ActorSchema::CalcAppliedEquipItemSkillOpLevel(int32_t id, int32_t presetIdx) const {
    // A locked skill gains nothing from items. Otherwise the levels of matching options add up: 1
    // and 2 for this id and 4 for another give 3.
    if (!SkillSchemaUtil::IsActorSkillSlotUnlocked(id, race, grade, level)) return 0;
    int32_t sum = 0;
    for (const auto& item : GetPresetEquips(presetIdx))
        if (item)
            for (const int32_t op : item->sks)
                sum += ItemSchemaUtil::GetItemSkillOpId(op) == id ? ItemSchemaUtil::GetItemSkillOpLevel(op) : 0;
    return sum;
}

// ---- what it has learned ----

Ptr<SkillSchema> ActorSchema::FindSkillById(int32_t skillId) const { return FindRecord(skills, &SkillSchema::sid, skillId); }
// Searches by the skill itself, whereas FindAwkSkillById searches by the place it sits in.
Ptr<AwkSkillSchema> ActorSchema::FindAwkSkill(int32_t skillType) const { return FindRecord(awkSkills, &AwkSkillSchema::type, skillType); }
Ptr<AwkSkillSchema> ActorSchema::FindAwkSkillById(int32_t sid) const { return FindRecord(awkSkills, &AwkSkillSchema::sid, sid); }
Ptr<ActorAttrSchema> ActorSchema::FindAttr(int32_t attrType) const { return FindRecord(attrs, &ActorAttrSchema::type, attrType); }
Ptr<FoodAbilitySchema> ActorSchema::FindFoodAbil(int32_t abilType) const {
    return FindRecord(foodAbils, &FoodAbilitySchema::abilType, abilType);
}

}  // namespace game
