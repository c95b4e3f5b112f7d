/*
 * Fills in the record pointers that rules and pages read without a null check. A table names such
 * members for each row type; on first use it is resolved into a map from record type to members,
 * and LackingIn checks one record against it. Complete creates what is lacking, then walks the
 * record's own members, those of its base types and whatever is nested in them, and calls itself
 * for each record it meets.
 */
#include "data/NeededParts.h"

#include <unordered_map>

#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemRecords.h"
#include "data/PvpRecords.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Type.h"

namespace game {
namespace {

struct Part {
    const RecordType& of;
    const char* name;
};

// Taking the member's address makes a misspelt name fail to compile. The string is what FindMember
// looks up at run time, so the member must also stand in its type's RECORD list.
#define PART(ROW, NAME) {ROW::Type, (void(&ROW::NAME), #NAME)}
const Part parts[] = {
    PART(AchievementData, cond),
    PART(ActorAttrAbilityData, valueTable),
    PART(ActorBalanceData, expTableData),
    PART(ActorEnchantData, expTable),
    PART(ArenaBalanceData, dominionCommonData),
    PART(ArenaBalanceData, raidCardCommon),
    PART(CashShopGrowRewardData, condData),
    PART(ChessGotchaData, cost),
    PART(ConsumableFoodData, incAbilityRange),
    PART(FlagPvpData, resetOpponentCost),
    PART(GotchaData, table),
    PART(GuildBalanceData, rejoinGuildBalanceData),
    PART(ItemBalanceData, alchemyImmediateData),
    PART(ItemBalanceData, equipCollectionData),
    PART(ItemBalanceData, itemAwakeningData),
    PART(ItemBalanceData, itemOpChangeData),
    PART(ItemBalanceData, itemPotentialEnchantData),
    PART(JumpingEventUnitData, condData),
    PART(RaidCardCommonData, paidJoinCost),
    PART(RaidCardCommonData, paidSearchCost),
    PART(SkillData, passiveOpGroup),
    PART(SkillData, rpRechargeConstraint),
    PART(SpecialGrowRewardUnitData, condData),
    PART(SurvivalPvpBonusData, cycleRange),
    PART(SurvivalPvpBonusData, numRange),
    PART(SurvivalPvpGimmickWorldBossData, time),
    PART(TeamBalanceData, alcExpTableData),
    PART(TeamBalanceData, cookExpTableData),
    PART(TeamGeneratorDegreeData, levelRange),
    PART(TeamGeneratorTeamData, actorDegreeRange),
    PART(WorldBossData, openPlan),
};
#undef PART

using Members = std::unordered_map<const RecordType*, List<const Member*>>;
const List<const Member*>* NeededOf(const RecordType& type) {
    // Built on the first call and not at start-up, because FindMember needs record types that
    // other source files set up, in an order the language does not fix between files.
    static const Members needed = [] {
        Members found;
        for (const Part& part : parts) found[&part.of].push_back(part.of.FindMember(part.name));
        return found;
    }();
    const auto found = needed.find(&type);
    return found == needed.end() ? nullptr : &found->second;
}

// A null pointer met here stays null: only members listed in the table above are created, and
// Complete does that.
void CompleteIn(const Type& type, void* value) {
    if (type.kind == Kind::Record) NeededParts::Complete(*type.record, value);
    if (type.kind == Kind::RecordPtr && type.ptr->get(value)) NeededParts::Complete(*type.record, type.ptr->get(value));
    // Relies on Kind placing the kinds that can hold records next to each other, from Record to
    // Dict.
    if (!type.element || type.element->kind < Kind::Record || type.element->kind > Kind::Dict) return;  // numbers, words: most lists
    for (size_t i = 0; type.kind == Kind::List && i < type.list->size(value); ++i) CompleteIn(*type.element, type.list->at(value, i));
    for (size_t i = 0; type.kind == Kind::Dict && i < type.dict->size(value); ++i) CompleteIn(*type.element, type.dict->valueAt(value, i));
}

}  // namespace

List<const Member*> NeededParts::LackingIn(const RecordType& type, const void* record) {
    List<const Member*> lacking = Empty;
    // Looks up this exact type and not its bases. A listed member must be a pointer to a record,
    // since it is read through type->ptr.
    if (const auto* needed = NeededOf(type))
        for (const Member* part : *needed)
            if (!part->type->ptr->get(part->In(record))) lacking.push_back(part);
    return lacking;
}

void NeededParts::Complete(const RecordType& type, void* record) {
    // New parts are made before the walk, so that the walk also completes what is lacking inside
    // them.
    for (const Member* part : LackingIn(type, record)) part->type->ptr->make(part->In(record));
    for (const RecordType* of = &type; of; of = of->base)
        for (const Member& member : of->members) CompleteIn(*member.type, member.In(record));
}

}  // namespace game
