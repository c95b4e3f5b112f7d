/*
 * Answers what a squad index is used for, how many heroes such a squad needs or holds, and who
 * stands in its slots. The SquadSchema lookups at the top scan the slot list from the front, and
 * several of the helpers below build on them. Sizes are read from the balance tables at each call,
 * so nothing is remembered between calls. FindMissingSupporter first asks FindLeastMissed who
 * would leave, and measures the newcomer against that hero.
 */
#include "account/team/SquadSchemaUtil.h"

#include <algorithm>
#include <map>
#include <utility>

#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/StageRecords.h"

namespace game {

// ---- one squad ----

Ptr<SquadSlotSchema> SquadSchema::FindSquadSlotByActorId(std::string_view actorId) const {
    return FindRecord(slots, &SquadSlotSchema::actorId, actorId);
}
Ptr<SquadSlotSchema> SquadSchema::FindSquadSlotByGridXY(int32_t gridX, int32_t gridY) const {
    // RemoveActorFromSquad leaves a slot's place on the grid as it was. Without the IsEmpty test a
    // vacated cell would still count as taken.
    return FirstRecord(slots,
                       [&](const SquadSlotSchema& slot) { return !slot.IsEmpty() && slot.GridX() == gridX && slot.GridY() == gridY; });
}
int32_t SquadSchema::GetSquadSlotOrderByActorId(std::string_view actorId) const {
    // Null and empty slots are counted too, so the result is an index into `slots` and not a rank
    // among the heroes present.
    for (size_t i = 0; i < slots.size(); ++i)
        if (slots[i] && slots[i]->actorId == actorId) return int32_t(i);
    return -1;
}
void SquadSchema::AddSquadSlotSchema(const Ptr<SquadSlotSchema>& slot) {
    // Empty slots may repeat, but a hero gets one slot at most: a second slot with the same
    // actorId is dropped without a sign to the caller.
    if (slot && (slot->IsEmpty() || !FindSquadSlotByActorId(slot->actorId))) slots.push_back(slot);
}
int32_t SquadSchema::GetActorNum() const {
    int32_t count = 0;
    for (const auto& slot : slots) count += slot && !slot->IsEmpty();
    return count;
}
Ptr<SquadSlotSchema> SquadSchema::GetControlActor() const {
    return FirstRecord(slots, [](const SquadSlotSchema& slot) { return slot.isControlActor && !slot.IsEmpty(); });
}
bool SquadSchema::IsControlActor(std::string_view actorId) const {
    return FirstRecord(slots, [&](const SquadSlotSchema& slot) { return slot.isControlActor && slot.actorId == actorId; }) != nullptr;
}

// ---- the scheme of indexes ----

SquadType SquadSchemaUtil::GetSquadType(int32_t idx) {
    // Both ends belong to a range: 16 is still FlagPvp, and 20 is the first of FlagPvpGrand. Rows
    // are tried from the top and the first that holds the index decides, so a new row must not
    // overlap an earlier one. An index in no row gives None.
    static constexpr struct {
        int32_t first, last;
        SquadType type;
    } ranges[] = {
        {0, 5, SquadType::Main},
        {10, 16, SquadType::FlagPvp},
        {20, 22, SquadType::FlagPvpGrand},
        {60, 60, SquadType::Repeat},
        {70, 70, SquadType::Tournament},
        {80, 81, SquadType::SurvivalPvp},
        {90, 90, SquadType::GuildWar},
        {100, 101, SquadType::Mission},
        {SquadSchema::MissionSquadIdx_Begin, SquadSchema::MissionSquadIdx_End, SquadType::Mission},
        {SquadSchema::CustomMainSquadIdx_Begin, SquadSchema::CustomMainSquadIdx_End, SquadType::Main},
        {SquadSchema::MissionMultiSqudIdx_Begin, SquadSchema::MissionMultiSqudIdx_End, SquadType::Mission},
        {SquadSchema::AwakeningBattleMainSquadIdx_Begin, SquadSchema::AwakeningBattleMainSquadIdx_End, SquadType::Awakening},
        {SquadSchema::ManorDefenseBatleSquadIdx_Begin, SquadSchema::ManorDefenseBatleSquadIdx_End, SquadType::ManorDefense},
        {SquadSchema::StageDependentMainSquadIdx_Begin, SquadSchema::StageDependentMainSquadIdx_End, SquadType::Main},
    };
    for (const auto& range : ranges)
        if (idx >= range.first && idx <= range.last) return range.type;
    return SquadType::None;
}

int32_t SquadSchemaUtil::GetManorDefenseSquadIdx(int32_t type, int32_t subIdx) {
    // Each type owns ten indexes in a row: type 2 with subIdx 3 gives the beginning plus 23. A
    // subIdx of 10 would already be the next type's first. The sum is made in 64 bits so that a
    // large type can't wrap round and slip under the end of the range.
    const int64_t idx = SquadSchema::ManorDefenseBatleSquadIdx_Begin + int64_t(type) * 10 + subIdx;
    return idx <= SquadSchema::ManorDefenseBatleSquadIdx_End ? int32_t(idx) : -1;
}
List<int32_t> SquadSchemaUtil::GetManorDefenseSquadIdxList(int32_t type) {
    const ManorDefenseBalanceData* data = BalanceManager::GetManorDefenseBalanceData();
    List<int32_t> idxs = Empty;
    // Without the balance table the list stays empty. A battle that falls past the end of the
    // range still gets its entry, a -1, so that positions in the list match the battle numbers.
    for (int32_t i = 0; data && i < data->maxBattleCnt; ++i) idxs.push_back(GetManorDefenseSquadIdx(type, i));
    return idxs;
}
int32_t SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(int32_t missionType, int32_t degree) {
    // Types other than Solo have one index each, offset by the type's number, and their degree
    // plays no part.
    if (missionType != int32_t(MissionType::Solo)) return SquadSchema::MissionSquadIdx_Begin + missionType;
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    // A degree equal to the threshold already counts as high. Without the table the low squad is
    // used.
    return data && degree >= data->soloHighMissionDegree ? SquadSchema::SoloHighMissionSquadIdx : SquadSchema::SoloLowMissionSquadIdx;
}

int32_t SquadSchemaUtil::GetMinActorNumInSquad(int32_t squadIdx) {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    return data ? PairValue(data->minActorNumInSquads, squadIdx, 1) : 1;
}
int32_t SquadSchemaUtil::GetMaxActorNumInSquad(int32_t squadIdx, const StageData* stageData) {
    const SquadConstraint* constraint = stageData ? stageData->squadConstraint.get() : nullptr;
    // The stage's limit goes before the table, but only when the constraint is switched on and its
    // maximum isn't -1. With -1 the stage leaves the number to the table below.
    if (constraint && constraint->useConstraint && constraint->maxActorNum != -1) return constraint->maxActorNum;
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    return data ? PairValue(data->maxActorNumInSquads, squadIdx, data->defaultMaxActorNumInSquad) : 0;
}

// ---- lists of squads and heroes ----

List<Ptr<SquadSchema>> SquadSchemaUtil::MergeSquadSchemas(const List<Ptr<SquadSchema>>& sources,
                                                          const List<Ptr<SquadSchema>>& squadSchemas) {
    // Those of `sources` come first and win over a squad with the same _id. The search runs over
    // the growing result, so repeats within `squadSchemas` are dropped as well, while `sources` is
    // copied as it stands.
    List<Ptr<SquadSchema>> merged(sources.begin(), sources.end());
    for (const auto& squad : squadSchemas)
        if (squad && !FindRecord(merged, &SquadSchema::_id, squad->_id)) merged.push_back(squad);
    return merged;
}

void SquadSchemaUtil::RemoveActorFromSquad(SquadSchema& squad, std::string_view actorId) {
    // Only the hero and his lead are taken out. The slot itself stays, so the order of the others
    // doesn't shift. `actorId` must not be a view into this slot's own id, which is overwritten
    // before the loop below compares with it.
    if (const auto slot = squad.FindSquadSlotByActorId(actorId)) {
        slot->actorId = Global::NullObjectId;
        slot->isControlActor = false;
    }
    // These ids are kept apart from the slots, so they are cleared on their own, even when the
    // hero was in no slot.
    for (String& id : squad.breakIntoSlots)
        if (id == actorId) id = Global::NullObjectId;
}

bool SquadSchemaUtil::HasAnyUsedActorInSquad(const SquadSchema& squad, const List<String>& usedActorIds) {
    // A vacated slot holds NullObjectId, so looking for that id would find an empty place and
    // report it as a used hero.
    for (const String& id : usedActorIds)
        if (id != Global::NullObjectId && squad.FindSquadSlotByActorId(id)) return true;
    return false;
}

static int32_t PositionOf(const ActorSchema& hero) { return hero.CachedRaceData() ? hero.CachedRaceData()->positionType : 0; }
static int32_t PowerOf(const ActorSchema& hero, const TeamSchema& team) {
    // Each hero is measured alone and with the default equipment preset, so that two of them can
    // be compared on equal terms.
    return team.CalcBattlePowerByActorIds({hero._id}, int32_t(EquipPresetIdx::Default));
}

Ptr<ActorSchema> SquadSchemaUtil::FindLeastMissed(const SquadSchema& squad, const TeamSchema& team) {
    List<Ptr<ActorSchema>> going = Empty;
    std::map<int32_t, int> positions;
    // The leader adds to the count of his position but is no candidate. Somebody who shares the
    // leader's position is therefore not the only one there.
    for (const Ptr<SquadSlotSchema>& slot : squad.slots)
        if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr) {
            ++positions[PositionOf(*hero)];
            if (!slot->isControlActor) going.push_back(hero);
        }
    // Pairs compare the flag first, and false comes before true, so power decides only within the
    // same flag. With two heroes in front of 500 and 300 and a lone one behind of 100, the one of
    // 300 goes. Somebody alone in his position is chosen only when all candidates are.
    const auto isMissed = [&](const Ptr<ActorSchema>& hero) { return std::pair(positions[PositionOf(*hero)] == 1, PowerOf(*hero, team)); };
    return going.empty() ? nullptr : *std::ranges::min_element(going, {}, isMissed);
}

Ptr<ActorSchema> SquadSchemaUtil::FindMissingSupporter(const SquadSchema& squad, const TeamSchema& team) {
    constexpr double KeepsUp = 0.9;  // somebody's help is worth a tenth of his power, not half of it
    const Ptr<ActorSchema> makesRoom = FindLeastMissed(squad, team);
    if (!makesRoom) return nullptr;
    Ptr<ActorSchema> best;
    int32_t strongest = 0;
    for (const Ptr<ActorSchema>& hero : team.actors) {
        // Who only makes others stronger is worth less than whoever makes room for him.
        if (!hero || PositionOf(*hero) != int32_t(ActorPositionType::PureSuport)) continue;
        // One such supporter in the squad settles it, whoever was found before him; the leader
        // counts too.
        if (squad.FindSquadSlotByActorId(hero->_id)) return nullptr;
        const int32_t power = PowerOf(*hero, team);
        // Among equals the earlier hero stays, and a power of 0 never makes a candidate.
        if (power > strongest) strongest = power, best = hero;
    }
    // If the one who makes room has a power of 1000, a supporter of 950 may come and one of 850
    // may not.
    return double(strongest) >= KeepsUp * double(PowerOf(*makesRoom, team)) ? best : nullptr;
}
List<Ptr<ActorSchema>> SquadSchemaUtil::GetAllActorsInSquad(const SquadSchema& squad, const TeamSchema& team) {
    List<Ptr<ActorSchema>> actors = Empty;
    for (const auto& slot : squad.slots) {
        Ptr<ActorSchema> actor = slot ? team.FindActor(slot->actorId) : nullptr;
        // The blank hero keeps the list in step with the slots, so an index in one is valid in the
        // other.
        actors.push_back(actor ? actor : std::make_shared<ActorSchema>());
    }
    return actors;
}

}  // namespace game
