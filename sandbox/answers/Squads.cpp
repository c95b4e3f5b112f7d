// Who goes along. Players' programs decide that, so everything is looked at again here.

#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/Sandbox.h"
#include "server/requests/TeamRequests.h"

namespace game {
namespace {

/// Squads that fight one after the other, or at once, share their heroes.
int32_t GroupOf(int32_t idx) {
    // Ten neighbouring indexes make one group, named by its lowest: 123 / 10 * 10 gives 120, and
    // so does 127. A squad of no such kind is a group of its own.
    const bool isOneOfMany = SquadSchemaUtil::IsMissionMultiSquad(idx) || SquadSchemaUtil::IsManorDefenseSquad(idx);
    if (SquadSchemaUtil::GetSquadType(idx) == SquadType::FlagPvpGrand) return SquadSchema::FlagPvpGrandSquad1Idx;
    return isOneOfMany ? idx / 10 * 10 : idx;
}

/// Who had their turn in this period, and so stay where they are.
List<String> UsedActors(TeamSchema& team, int32_t idx, int64_t now) {
    // The type is read back out of the index, ten indexes to a type: 23 past the beginning belongs
    // to type 2. A manor without a record has no used heroes.
    if (SquadSchemaUtil::IsManorDefenseSquad(idx)) {
        const int32_t type = (idx - SquadSchema::ManorDefenseBatleSquadIdx_Begin) / 10;
        const auto manor = team.manorDefense ? FindRecord(team.manorDefense->manors, &ManorSchema::type, type) : nullptr;
        return manor ? manor->GetUsedActorIds(now) : List<String>(Empty);
    }
    if (!SquadSchemaUtil::IsMissionMultiSquad(idx)) return Empty;
    const int32_t type = (idx - SquadSchema::MissionMultiSqudIdx_Begin) / 10;
    const MissionData* data = RowOf::Mission(type);
    const auto mission = data ? team.GetMission(type) : nullptr;
    // The list of used heroes holds for one period of the mission's plan. If the count was last
    // reset before the current period began, the list is stale and counts as empty.
    const bool isOfToday = mission && mission->battleCntResetTime >= PlanSchemaUtil::GetPeriodStart(data->plan, now);
    return isOfToday ? mission->usedActorIds : List<String>(Empty);
}

// Refuses by throwing and changes nothing itself. It compares with the squad still stored under
// the same index, so it has to run before the new one is put there.
void Check(TeamSchema& team, const SquadSchema& wanted, int64_t now) {
    const SquadType type = SquadSchemaUtil::GetSquadType(wanted.idx);
    const int32_t league = SquadSchemaUtil::GetFlagPvpTypeBySquadType(type);
    const FlagPvpData* data = league == 0 ? nullptr : StageRows().FindFlagPvpData(league);
    constexpr size_t MostPlaces = 10;  // a stage may ask for more than its kind of squad has
    // Without flag PvP data the limit for break-in heroes is 0, so a single entry in that list is
    // enough for a refusal.
    if (type == SquadType::None || wanted.slots.size() > MostPlaces || wanted.breakIntoSlots.size() > size_t(data ? data->breakIntoNum : 0))
        throw Refusal("Squad_NotPossible");
    const List<String> used = UsedActors(team, wanted.idx, now);
    const Ptr<SquadSchema> before = team.GetSquad(wanted.idx);
    // Once somebody in the stored squad has had his turn, its slots are frozen: even a change to
    // another slot is refused.
    if (before && SquadSchemaUtil::HasAnyUsedActorInSquad(*before, used) &&
        !SameValue(*TypeOf<decltype(wanted.slots)>(), &before->slots, &wanted.slots))
        throw Refusal("Squad_ActorAlreadyUsed");
    const auto check = [&](const String& id) {
        if (id == NilId) return;
        if (!team.FindActor(id)) throw Refusal("Actor_Gone");
        // A used hero may be named again where he already stands in the stored slots. Otherwise
        // sending an unchanged squad would be refused.
        if (used.Contains(id) && !(before && before->FindSquadSlotByActorId(id))) throw Refusal("Squad_ActorAlreadyUsed");
    };
    for (const auto& slot : wanted.slots) check(slot->actorId);
    for (const String& id : wanted.breakIntoSlots) check(id);
}

// Looks at the squads as stored, slots and break-in places together, so one hero in both counts as
// twice. Empty places may repeat.
void CheckNobodyIsTwice(const TeamSchema& team, int32_t group) {
    List<String> seen = Empty;
    const auto check = [&seen](const String& id) {
        if (id == NilId) return;
        if (seen.Contains(id)) throw Refusal("Squad_DuplicatedActor");
        seen.push_back(id);
    };
    for (const auto& squad : team.squads) {
        if (GroupOf(squad->idx) != group) continue;
        for (const auto& slot : squad->slots) check(slot->actorId);
        for (const String& id : squad->breakIntoSlots) check(id);
    }
}

const Answers<GameRequest::AssignActorsToSquads> assignActors([](Caller& caller, const auto& sent, auto&) {
    TeamSchema& team = caller.Team();
    if (sent.squadSlots.size() != sent.squadIdxs.size() || sent.squadBreakIntoSlots.size() != sent.squadIdxs.size())
        throw Refusal("Squad_NotPossible");
    for (size_t i = 0; i < sent.squadIdxs.size(); ++i) {
        const auto wanted = std::make_shared<SquadSchema>();
        const Ptr<SquadSchema> before = team.GetSquad(sent.squadIdxs[i]);
        // A squad that is replaced keeps its id and its active flag; one that is new gets a fresh
        // id and starts inactive.
        wanted->_id = before && before->_id != NilId ? before->_id : Global::CreateObjectId();
        wanted->teamId = team._id;
        wanted->idx = sent.squadIdxs[i];
        wanted->active = before && before->active;
        for (const auto& slot : sent.squadSlots[i])
            if (slot) wanted->slots.push_back(slot);
        wanted->breakIntoSlots = sent.squadBreakIntoSlots[i];
        Check(team, *wanted, caller.Now());
        PutRecord(team.squads, &SquadSchema::idx, wanted);
    }
    // Waits until all sent squads are stored. Checked one by one, two squads that swap a hero in
    // the same request would be refused halfway.
    for (const int32_t idx : sent.squadIdxs) CheckNobodyIsTwice(team, GroupOf(idx));
    // An index outside the three defence squads means that no choice was sent, and the active
    // flags stay as they are.
    if (sent.flagPvpNormalDefSquadIdx < SquadSchema::FlagPvpDef1SquadIdx ||
        sent.flagPvpNormalDefSquadIdx > SquadSchema::FlagPvpDef3SquadIdx)
        return;
    for (const auto& squad : team.squads)
        if (squad->idx >= SquadSchema::FlagPvpDef1SquadIdx && squad->idx <= SquadSchema::FlagPvpDef3SquadIdx)
            squad->active = squad->idx == sent.flagPvpNormalDefSquadIdx;
});

}  // namespace
}  // namespace game
