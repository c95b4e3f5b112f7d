/*
 * Puts items on heroes and takes them off, adds up rune costs, fills in awakening skills and draws
 * refining results. Wearing is recorded in the preset's list, in the item's slots and in its
 * actorId, and SetEquipItemToActor and RemoveEquipItemFromActor change these together. With a team
 * given, an item leaves the bag with its first preset and returns with its last. Questions of
 * strength are passed on to ActorPower::current.
 */
#include "account/hero/ActorSchemaUtil.h"

#include "account/economy/GotchaSelector.h"
#include "account/hero/ActorPower.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Math.h"

namespace game {

// ---- wearing ----

bool ActorSchemaUtil::SetEquipItemToActor(ActorSchema& actor, int32_t slot, const Ptr<ItemSchema>& item, TeamSchema* team,
                                          int32_t presetIdx) {
    auto* preset = actor.GetPresetEquips(presetIdx);
    if (slot == int32_t(EquipSlotType::None)) return false;  // it is worn in other outfits only
    // All refusals come before the first change, so false means that neither item nor bag was
    // touched. One item can't fill two slots of the same preset.
    if (!preset || !item || actor.GetEquipItemSchemaAtSlot(slot, presetIdx) || actor.GetEquipItemById(item->_id, presetIdx)) return false;
    // Has to be asked before the item joins the preset, or it would already count as worn. An item
    // worn in preset 0 and now added to preset 2 isn't in the bag any more.
    if (team && actor.GetItemEquippedPresetIdx(item->_id) < 0) team->RemoveItemById(item->_id);
    item->actorId = actor._id;
    const auto place = std::make_shared<ItemSlotSchema>();
    place->preset = presetIdx;
    place->slot = slot;
    item->slots.push_back(place);
    preset->push_back(item);
    return true;
}

bool ActorSchemaUtil::ReplaceEquipItemOfActor(ActorSchema& actor, int32_t slot, const Ptr<ItemSchema>& item, TeamSchema& team,
                                              int32_t presetIdx) {
    // The old item goes first, because SetEquipItemToActor refuses a slot that is taken.
    if (const Ptr<ItemSchema> old = actor.GetEquipItemSchemaAtSlot(slot, presetIdx))
        RemoveEquipItemFromActor(actor, *old, &team, presetIdx);
    return SetEquipItemToActor(actor, slot, item, &team, presetIdx);
}

bool ActorSchemaUtil::RemoveEquipItemFromActor(ActorSchema& actor, const ItemSchema& item, TeamSchema* team, int32_t presetIdx) {
    // Holding the pointer keeps the item alive once the preset has let go of it.
    const Ptr<ItemSchema> worn = actor.GetEquipItemById(item._id, presetIdx);
    if (!worn) return false;
    RemoveRecord(*actor.GetPresetEquips(presetIdx), &ItemSchema::_id, worn->_id);
    std::erase_if(worn->slots, [presetIdx](const Ptr<ItemSlotSchema>& slot) { return !slot || slot->preset == presetIdx; });
    // Another preset still wears it, so it keeps its owner and stays out of the bag.
    if (actor.GetItemEquippedPresetIdx(worn->_id) >= 0) return true;
    worn->actorId = Global::NullObjectId;
    if (team) team->AddItem(worn);
    return true;
}

void ActorSchemaUtil::RemoveFromAllPresets(ActorSchema& actor, std::string_view itemId) {
    // Changes the lists alone; the item's slots and actorId, and the bag, stay as they are.
    for (auto& preset : actor.presetEquips) RemoveRecord(preset, &ItemSchema::_id, itemId);
}

// Preset 0 lends by whole groups. If preset 2 wears one rune and no pet, it gets no runes from
// preset 0, but does get its pet if canUseDefaultPets is set.
List<Ptr<ItemSchema>> ActorSchemaUtil::BuildItemListForPreset(const ActorSchema& actor, int32_t presetIdx, bool canUseDefaultEquips,
                                                              bool canUseDefaultRunes, bool canUseDefaultElStones, bool canUseDefaultPets) {
    const auto& own = actor.GetPresetEquips(presetIdx);
    List<Ptr<ItemSchema>> items(own.begin(), own.end());
    // Preset 0 can't borrow from itself; its items would be listed twice.
    if (presetIdx == 0) return items;

    struct {
        bool (*isIn)(int32_t slot);
        bool isLent;
    } groups[] = {
        {EquipSlotTypeUtil::IsEquipSlot, canUseDefaultEquips},
        {EquipSlotTypeUtil::IsRuneSlot, canUseDefaultRunes},
        {EquipSlotTypeUtil::IsElStoneSlot, canUseDefaultElStones},
        {EquipSlotTypeUtil::IsPetSlot, canUseDefaultPets},
    };
    // This pass must end before any lending starts, since one item of its own switches off the
    // entire group.
    for (const auto& item : own)
        for (auto& group : groups)
            if (item && group.isIn(ItemSchemaUtil::GetEquippedSlotType(*item, presetIdx, true))) group.isLent = false;
    for (const auto& item : actor.GetPresetEquips(0))
        for (const auto& group : groups)
            if (item && group.isLent && group.isIn(ItemSchemaUtil::GetEquippedSlotType(*item, 0, true))) items.push_back(item);
    return items;
}

// ---- runes ----

static int32_t RuneCost(const ItemSchema& item) {
    // Anything but a rune costs 0, so sums can run over all that is worn.
    const ItemData* data = item.CachedItemData();
    return data && ItemKindTypeUtil::IsRune(ItemKindType(data->kindType)) ? ItemRows().GetRuneCostByRarity(item.rarity) : 0;
}
int32_t ActorSchemaUtil::CalcCurRuneCost(const ActorSchema& actor, int32_t presetIdx) {
    int32_t sum = 0;
    for (const auto& item : actor.GetPresetEquips(presetIdx))
        if (item) sum += RuneCost(*item);
    return sum;
}
bool ActorSchemaUtil::IsOverCost(const ItemSchema& item, const ItemSchema* replacementTarget, const ActorSchema& actor, int32_t presetIdx) {
    const ItemData* data = item.CachedItemData();
    const RaceData* race = actor.CachedRaceData();
    if (!data || !race || !ItemKindTypeUtil::IsRune(ItemKindType(data->kindType))) return false;
    // The rune that gives way is taken off the sum. With a limit of 10, 9 worn and 3 of them
    // replaced, a new rune of 4 just fits and one of 5 is over.
    const int32_t others = CalcCurRuneCost(actor, presetIdx) - (replacementTarget ? RuneCost(*replacementTarget) : 0);
    const ActorRuneCostLevelData* row = ActorRows().FindActorRuneCostLevelData(race->roleType, actor.runeCostLv);
    return row && row->maxRuneCost < RuneCost(item) + others;
}

// ---- growing ----

List<Ptr<ActorSchema>> ActorSchemaUtil::MergeActorSchemas(const List<Ptr<ActorSchema>>& sources,
                                                          const List<Ptr<ActorSchema>>& actorSchemas) {
    // The first list wins where an id is in both, and repeated ids within the second are added
    // once.
    List<Ptr<ActorSchema>> merged(sources.begin(), sources.end());
    for (const auto& actor : actorSchemas)
        if (actor && !FindRecord(merged, &ActorSchema::_id, actor->_id)) merged.push_back(actor);
    return merged;
}

// Fills empty places only, so what the player chose stays. Returns whether anything was added.
bool ActorSchemaUtil::SetDefaultAwkSkills(int32_t raceType, int32_t awkLevel, List<Ptr<AwkSkillSchema>>& awkSkills) {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    const RaceData* race = RowOf::Race(raceType);
    if (!race || !skills) return false;
    const size_t before = awkSkills.size();
    for (const auto& unlock : skills->awkSkillUnlockDatas) {
        if (!unlock || unlock->isFixed || awkLevel < unlock->reqAwkLevel || FindRecord(awkSkills, &AwkSkillSchema::sid, unlock->sid))
            continue;
        // Pairs are a place and a skill type. The first pair for the place whose skill he doesn't
        // have yet is taken: with 50 and 60 offered and 50 in use, he gets 60. Skills added in
        // earlier rounds count as in use.
        const auto free = FirstRecord(race->awkDefaultSkillList, [&](const Tuple2& pair) {
            return pair.x == unlock->sid && !FindRecord(awkSkills, &AwkSkillSchema::type, pair.y);
        });
        // A negative type ends the search as well, and the place stays empty.
        if (!free || free->y < 0) continue;
        awkSkills.push_back(std::make_shared<AwkSkillSchema>());
        awkSkills.back()->sid = unlock->sid;
        awkSkills.back()->type = free->y;
    }
    return awkSkills.size() > before;
}

List<int32_t> ActorSchemaUtil::MakeEnchantActorResults(const ActorSchema& actor, int32_t maxEnchantableTimes, int32_t& incEnchantExp,
                                                       MersenneTwister& random) {
    incEnchantExp = 0;
    List<int32_t> results = Empty;
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    const ActorEnchantData* enchant = data ? data->GetEnchantData(actor.grade) : nullptr;
    if (!enchant || !enchant->expTable) return results;
    List<int32_t> chances = Empty;
    // Rows that are missing still get a chance of 0, so that the drawn index fits
    // enchantSuccessData.
    for (const auto& row : data->enchantSuccessData) chances.push_back(row ? row->chance : 0);

    // Experience up to the last refining level, and the most that all draws together may bring.
    int32_t remaining = std::max(
        0, enchant->expTable->CalcTotalExp(enchant->maxEnchantLevel) - enchant->expTable->CalcAccumulatedExp(actor.encLevel, actor.encExp));
    for (int32_t i = 0; i < maxEnchantableTimes; ++i) {
        const int32_t drawn = GotchaSelector::SelectIndex(random, chances);
        if (drawn < 0) break;
        const ActorEnchantSuccessData* row = data->enchantSuccessData[size_t(drawn)].get();
        results.push_back(row->successType);
        const int32_t gain = exact::ToInt(float(enchant->increaseExp) * row->expRate);
        // What goes beyond the ceiling is lost. With 250 remaining, gains of 100 and 200 add 100
        // and 150, and the loop ends with two results, whatever maxEnchantableTimes still allows.
        incEnchantExp += std::min(gain, remaining);
        if (gain >= remaining) break;
        remaining -= gain;
    }
    return results;
}

// Strips the actor in place, so that the chosen attribute is the only one above its bottom level;
// hand in one that may be spoiled. Without balance data the stripping still happens.
void ActorSchemaUtil::MakeForAttrPreview(ActorSchema& actor, int32_t attrType, int32_t level) {
    actor.level = 1;
    actor.grade = actor.encLevel = actor.awkLevel = 0;
    actor.skills = Empty;
    actor.attrs = Empty;
    const RaceData* race = actor.CachedRaceData();
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    if (!race || !skills) return;
    for (const auto& row : race->actorSkillList)
        if (const SkillData* skill = row ? skills->FindSkillData(row->skillType) : nullptr)
            actor.skills.push_back(SkillSchemaUtil::CreateSkillSchema(skill->skillId, 0));
    // Every attribute gets an entry, even at 0, because GetAttrLevel takes a missing one to be at
    // its defaultLevel.
    for (const auto& row : race->attrDatas) {
        actor.attrs.push_back(std::make_shared<ActorAttrSchema>());
        actor.attrs.back()->type = row->attrType;
        actor.attrs.back()->level = row->attrType == attrType ? level : 0;
    }
}

int32_t ActorSchemaUtil::CalcBattlePower(const ActorSchema& actor, int32_t presetIdx, int32_t equipPresetApplyFlag) {
    return ActorPower::current->CalcActorBattlePower(actor, {presetIdx, equipPresetApplyFlag, nullptr, 0});
}
int32_t ActorSchemaUtil::CalcMaxHp(const ActorSchema& actor, const List<int32_t>& extraBuffOps, float additionalHpRate) {
    // Asks about preset 0 with the flag 15, the same values ActorPowerParam has by default.
    return ActorPower::current->CalcMaxHp(actor, {0, 15, extraBuffOps, additionalHpRate});
}

}  // namespace game
