/*
 * Edits squads directly in the team's live records, while param->stored keeps copies of what the
 * server is known to have. Begin must come first: it takes those copies and selects the squad that
 * most other methods work on. Editing methods return null when done or when nothing was to do, and
 * otherwise the text key of the refusal. Save sends what differs from the copies, and TakeBack
 * writes the copies over the live records. Leaders are kept twice, as a flag in the slot and in
 * controlActorQueue, which holds them in order of appointment.
 */
#include "screens/team/SquadEditor.h"

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "engine/base/Sort.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/team/SquadUtil.h"
#include "server/AskServer.h"
#include "text/Localizer.h"

namespace game {
namespace {

using enum SquadType;

constexpr const char* Locked = "code.squadview.11";

// Both ends are included: From(3, 5) gives 3, 4, 5. A last below first gives an empty list.
List<int32_t> From(int32_t first, int32_t last) {
    List<int32_t> all = Empty;
    for (int32_t idx = first; idx <= last; ++idx) all.push_back(idx);
    return all;
}
bool IsOneOfMany(int32_t idx) { return SquadSchemaUtil::IsMissionMultiSquad(idx) || SquadSchemaUtil::IsManorDefenseSquad(idx); }
bool IsAttack(int32_t idx) { return idx >= SquadSchema::FlagPvpAtk1SquadIdx && idx <= SquadSchema::FlagPvpAtk3SquadIdx; }
bool IsDefence(int32_t idx) { return idx >= SquadSchema::FlagPvpDef1SquadIdx && idx <= SquadSchema::FlagPvpDef3SquadIdx; }

// Null for squads outside the leagues; callers then take one leader and no reserve places.
const FlagPvpData* LeagueOf(int32_t squadIdx) {
    const int32_t league = SquadSchemaUtil::GetFlagPvpTypeBySquadType(SquadSchemaUtil::GetSquadType(squadIdx));
    return league == 0 ? nullptr : StageRows().FindFlagPvpData(league);
}

bool IsDifferent(const SquadSchema& stored, const SquadSchema& now) {
    for (size_t i = 0; i < stored.slots.size(); ++i)
        if (i >= now.slots.size() || !Same(*stored.slots[i], *now.slots[i])) return true;
    for (size_t i = 0; i < stored.breakIntoSlots.size(); ++i)
        if (i >= now.breakIntoSlots.size() || stored.breakIntoSlots[i] != now.breakIntoSlots[i]) return true;
    return false;
}

/// A battle gives an empty place its turn, too, and nobody comes for whoever has fallen: those who wait close up.
List<String> ClosedUp(List<String> reserves) {
    // The order of those who wait is their order of turn, so the partition has to be stable: A,
    // none, B becomes A, B, none.
    std::ranges::stable_partition(reserves, [](const String& id) { return id != NilId; });
    return reserves;
}

}  // namespace

// ---- beginning ----

void SquadEditor::Begin(SquadViewParam& about, Rules howItEnds) {
    End();
    param = &about;
    rules = howItEnds;
    const SquadType type = SquadSchemaUtil::GetSquadType(param->initialSquadIdx);
    // The order of these cases matters. Tournament and FlagPvpGrand are tested before the rules,
    // so under Rules::League, too, they require their own squads and not the first attack and
    // defence squads.
    if (type == Tournament) essentialSquadIdxs = {param->initialSquadIdx};  // whoever has never seen a league can sign up, too
    else if (type == FlagPvpGrand)
        essentialSquadIdxs = SquadUtil::GetSquadGroup(param->initialSquadIdx, *param);  // the same for its squads
    else if (rules == Rules::League || type == FlagPvp)
        essentialSquadIdxs = {SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpDef1SquadIdx};
    else if (type == SurvivalPvp) essentialSquadIdxs = GetSquadsToStore();
    else essentialSquadIdxs = {param->initialSquadIdx};

    const bool hasDefence = rules == Rules::League || type == FlagPvp;
    // Called for its side effect: GetSquadSchema creates the record where the team has none yet.
    if (hasDefence)
        for (const int32_t idx : {SquadSchema::FlagPvpDef2SquadIdx, SquadSchema::FlagPvpDef3SquadIdx}) GetSquadSchema(idx);
    if (!param->stored) {  // otherwise the player comes back, and what he had changed may not be saved yet
        param->stored = std::make_shared<SquadViewParam::Stored>();
        // Clones, because all editing happens in the live records. With shared ones nothing would
        // ever count as changed.
        for (const int32_t idx : GetSquadsToStore()) param->stored->squads.push_back(Clone(GetSquadSchema(idx)));
        if (hasDefence) param->stored->defSquadIdx = param->defSquadIdx = Team().GetCurrentFlagPvpDefSquadIdx();
    }
    ChangeSquadIdx(param->initialSquadIdx);
}

// Follows the squad the editor was opened with and not the current one, so the set stays the same
// while the player switches between squads.
List<int32_t> SquadEditor::GetSquadsToStore() const {
    switch (SquadSchemaUtil::GetSquadType(param->initialSquadIdx)) {
        case FlagPvp:
            return From(SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpDef3SquadIdx);
        case FlagPvpGrand:
            return From(SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad3Idx);
        case SurvivalPvp:
            return From(SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx);
        default:
            return IsOneOfMany(param->initialSquadIdx) ? param->multiSquadIdxs : List<int32_t>{param->initialSquadIdx};
    }
}
List<int32_t> SquadEditor::GetSquadsToCheck() const {
    // Asks the type of the current squad. In modes with several squads all of them must be in
    // order, elsewhere only the one on view.
    const bool areSeveral = CurrentType() == FlagPvp || CurrentType() == FlagPvpGrand || CurrentType() == SurvivalPvp;
    return areSeveral ? GetSquadsToStore() : List<int32_t>{squadIdx};
}

List<int32_t> SquadEditor::GetSquadsBeside(int32_t idx) const {
    if (IsAttack(idx)) return From(SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpAtk3SquadIdx);
    if (IsDefence(idx)) return From(SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef3SquadIdx);
    return SquadUtil::GetSquadGroup(idx, *param);
}

Ptr<SquadSchema> SquadEditor::GetSquadSchema(int32_t idx) const {
    if (const auto own = Team().GetSquad(idx)) return own;
    // In spite of const this adds a new record to the team, so callers can count on getting one.
    // It starts with empty slots only; -1 in maxActorNum means that the mode's own maximum
    // applies.
    const auto made = std::make_shared<SquadSchema>();
    made->teamId = Team()._id;
    made->idx = idx;
    const int32_t places = param->maxActorNum != -1 ? param->maxActorNum : SquadSchemaUtil::GetMaxActorNumInSquad(idx, nullptr);
    for (int32_t i = 0; i < places; ++i) made->slots.push_back(std::make_shared<SquadSlotSchema>());
    const FlagPvpData* league = LeagueOf(idx);
    for (int32_t i = 0; league && i < league->breakIntoNum; ++i) made->breakIntoSlots.push_back(NilId);
    Team().AddSquad(made);
    return made;
}

void SquadEditor::ChangeSquadIdx(int32_t idx) {
    squadIdx = idx;
    squad = GetSquadSchema(idx);
    // The queue belongs to the current squad alone and is rebuilt from the flags in slot order.
    // After a switch the leader in the lowest slot is therefore the first to give way in
    // SetControlActor.
    controlActorQueue = Empty;
    for (const auto& slot : squad->slots)
        if (slot->isControlActor) controlActorQueue.push_back(slot);
}

SquadType SquadEditor::CurrentType() const { return SquadSchemaUtil::GetSquadType(squadIdx); }
int32_t SquadEditor::EquipPreset() const { return int32_t(EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(CurrentType())); }
bool SquadEditor::UsesGrid() const { return SquadSchemaUtil::IsUsableGrid(CurrentType()); }

// ---- what can't be changed ----

int64_t SquadEditor::TimeAway(int32_t squadIdx) {
    const SquadType type = SquadSchemaUtil::GetSquadType(squadIdx);
    int32_t uid;
    if (SquadSchemaUtil::IsMissionMultiSquad(squadIdx)) {
        // The offset holds two numbers: tens for the mission, units for the squad, which counts
        // from 1 in the uid. An offset of 23 gives mission 2, squad 4.
        const int32_t number = squadIdx - SquadSchema::MissionMultiSqudIdx_Begin;
        uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::AdventMission), number / 10, number % 10 + 1);
    } else if (type == Mission) {
        const bool isSolo = squadIdx == SquadSchema::SoloLowMissionSquadIdx || squadIdx == SquadSchema::SoloHighMissionSquadIdx;
        uid = ExpeditionSchemaUtil::MakeUidOfMission(
            int32_t(ExpeditionType::NormalMission), isSolo ? int32_t(MissionType::Solo) : squadIdx - SquadSchema::MissionSquadIdx_Begin, 1);
    } else if (type == ManorDefense) {
        const int32_t number = squadIdx - SquadSchema::ManorDefenseBatleSquadIdx_Begin;
        uid = ExpeditionSchemaUtil::MakeUidOfManorDefense(number / 10, number % 10 + 1);
    } else {
        return 0;
    }
    const Ptr<ExpeditionSchema> expedition = Team().GetExpedition(uid);
    const int64_t now = Now();
    // An expedition that starts later, is over or doesn't exist gives 0. With now at 100 and an
    // end at 160, 60 remain.
    return expedition && expedition->startTime <= now ? std::max<int64_t>(0, expedition->endTime - now) : 0;
}
int64_t SquadEditor::TimeAwayOf(const String& actorId) const {
    // A hero may stand in another squad of the group that is on its way. The first squad found
    // with him decides.
    for (const int32_t idx : SquadUtil::GetSquadGroup(squadIdx, *param))
        if (const auto other = Team().GetSquad(idx); other && other->FindSquadSlotByActorId(actorId)) return TimeAway(idx);
    return 0;
}

bool SquadEditor::HasAnyUsedActor() const {
    if (CurrentType() != SurvivalPvp) return SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, param->usedActorIds);
    // SurvivalPvp doesn't look at used heroes: the defence squad counts as used while the entry
    // has an actively assigned tier, the attack squad never does.
    const auto entry = Team().survivalPvpEntry;
    return squadIdx == SquadSchema::SurvivalPvpDefSquadIdx && entry && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*entry, Now());
}

const char* SquadEditor::WhyLocked() const { return IsSquadInExpedition() || HasAnyUsedActor() ? Locked : nullptr; }

// ---- who goes ----

void SquadEditor::Forget(const Ptr<SquadSlotSchema>& slot) {
    slot->isControlActor = false;
    // The slot passed in must not be a reference to an element of this queue, because erasing
    // moves the elements while they are still being compared. SetControlActor therefore passes a
    // copy of the front one.
    std::erase(controlActorQueue, slot);
}

void SquadEditor::MakeControlActor(const Ptr<SquadSlotSchema>& slot) {
    slot->isControlActor = true;
    controlActorQueue.push_back(slot);
}

void SquadEditor::SetSquadSlot(SquadSlotSchema& slot, const ActorSchema* hero) {
    slot.actorId = hero ? hero->_id : String(NilId);
    // An emptied slot keeps its tactics; they are overwritten when the next hero comes. On a grid
    // they come from the hero's race data, with fixed values where that is lacking, and elsewhere
    // they are Auto.
    if (!hero) return;
    const RaceData* race = hero->CachedRaceData();
    slot.aiAggressionTactics = int32_t(!UsesGrid() ? AIAggressionTacticsType::Auto
                                       : race      ? race->aiFlagPvpAggressionTactics
                                                   : AIAggressionTacticsType::VeryHigh);
    slot.aiTargetTactics = int32_t(!UsesGrid() ? AITargetTacticsType::Auto
                                   : race      ? race->aiFlagPvpTargetTactics
                                               : AITargetTacticsType::FlagPvpFreeRole);
}

/// Out of wherever he stands among the squads that share their heroes.
void SquadEditor::RemoveAssignedActor(const String& actorId) {
    for (const int32_t idx : SquadUtil::GetSquadGroup(squadIdx, *param)) {
        const auto other = Team().GetSquad(idx);
        if (!other) continue;
        const Ptr<SquadSlotSchema> slot = other->FindSquadSlotByActorId(actorId);
        // Read before Forget clears the flag; the squad he leaves must know whether it needs a new
        // leader.
        const bool led = slot && slot->isControlActor;
        if (slot) {
            slot->ResetGridXY();
            Forget(slot);
        }
        SquadSchemaUtil::RemoveActorFromSquad(*other, actorId);
        if (!led || idx == squadIdx) continue;  // here whoever takes his place leads
        // Only the flag is set, since this is not the current squad and controlActorQueue knows
        // nothing of its slots.
        if (const auto next = FirstRecord(other->slots, [](const SquadSlotSchema& one) { return !one.IsEmpty() && !one.isControlActor; }))
            next->isControlActor = true;
    }
}

const char* SquadEditor::Assign(int32_t place, const Ptr<ActorSchema>& hero) {
    if (const char* why = WhyLocked()) return why;
    if (TimeAwayOf(hero->_id) > 0) return Locked;  // that squad would come home without him
    if (SquadUtil::IsDeadActor(param->deadActorIds, hero->_id)) return "code.uisquadsetup.2";
    // Who goes at once and who waits trade places.
    if (place >= FirstReserve) {
        // Places from FirstReserve on mean the reserve list, counted from its start. A place
        // beyond the list changes nothing.
        String* reserve = squad->breakIntoSlots.At(place - FirstReserve);
        if (!reserve) return nullptr;
        const Ptr<ActorSchema> next = Team().FindActor(*reserve);
        // His slot must be looked up before he is removed. If he had none in this squad, left
        // equals the number of slots and the trade below is skipped.
        const auto left = std::ranges::find(squad->slots, squad->FindSquadSlotByActorId(hero->_id)) - squad->slots.begin();
        // Remove passes on the lead within this squad, which RemoveAssignedActor doesn't do for
        // the current one, so it has to run first. The second call then clears him out of the
        // other squads of the group.
        Remove(hero->_id);
        RemoveAssignedActor(hero->_id);
        *reserve = hero->_id;
        // With A in slot 1 and B waiting, moving A to B's place leaves slot 1 empty, and this call
        // puts B there. Without a previous reserve, slot 1 stays empty.
        return next && next != hero && left < std::ssize(squad->slots) ? Assign(int32_t(left), next) : nullptr;
    }
    const Ptr<SquadSlotSchema> slot = squad->slots.ValueAt(place);
    if (!slot || slot->actorId == hero->_id) return nullptr;
    // Looked up before the removal, which may wipe his id from the list. If he waited and the slot
    // is taken, the two trade places; if the slot is empty, his waiting place becomes free.
    const auto reserve = std::ranges::find(squad->breakIntoSlots, hero->_id);
    RemoveAssignedActor(hero->_id);
    if (reserve != squad->breakIntoSlots.end() && !slot->IsEmpty()) *reserve = slot->actorId;
    // An empty slot may still carry an old cell, so it is cleared and a free one is sought below.
    // Whoever replaces another hero inherits his cell.
    if (slot->IsEmpty()) slot->ResetGridXY();
    Forget(slot);
    SetSquadSlot(*slot, hero.get());
    constexpr int32_t Nowhere = SquadSlotSchema::InvalidGridPos;
    if (UsesGrid() && (slot->GridX() == Nowhere || slot->GridY() == Nowhere)) {
        slot->ResetGridXY();  // he doesn't stand in his own way
        const Cell cell = FindEmptyGridXY();
        slot->SetGridXY(cell.x, cell.y);
    }
    // Counted after the slot was cleared: a newcomer leads if he replaces a leader or the squad
    // still lacks one, and otherwise follows.
    if (GetControlActorNum(*squad) < GetRequiredControlActorNum(squadIdx)) MakeControlActor(slot);
    return nullptr;
}

const char* SquadEditor::Remove(const String& actorId) {
    if (const char* why = WhyLocked()) return why;
    const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(actorId);
    const bool led = slot && slot->isControlActor;
    if (slot) {
        slot->ResetGridXY();
        Forget(slot);
    }
    SquadSchemaUtil::RemoveActorFromSquad(*squad, actorId);
    if (!led) return nullptr;
    // The lead goes to the first occupied slot that doesn't lead yet. If there is none, the squad
    // has one leader fewer, and WhyNotDone reports it unless the squad is empty.
    const auto next = FirstRecord(squad->slots, [](const SquadSlotSchema& other) { return !other.IsEmpty() && !other.isControlActor; });
    if (next) MakeControlActor(next);
    return nullptr;
}

/// How many of those who are free go at once. The Great Stage asks for all its squads: each takes no more than its share.
size_t SquadEditor::ShareOf(size_t free) const {
    if (CurrentType() != FlagPvpGrand) return free;
    const List<int32_t> group = SquadUtil::GetSquadGroup(squadIdx, *param);
    const auto waiting = size_t(std::ranges::count_if(
        group, [this](int32_t idx) { return idx == squadIdx || SquadSchemaUtil::IsEmptySquad(*GetSquadSchema(idx)); }));
    // Rounded up: 10 free heroes and 3 waiting squads give (10 + 2) / 3 = 4. The current squad
    // counts even when it isn't empty, so the divisor is at least 1 as long as its group contains
    // it.
    return (free + waiting - 1) / waiting;
}
/// Nobody sits and waits while a squad of the Great Stage has room.
bool SquadEditor::CanSpareReserves() const {
    return CurrentType() != FlagPvpGrand || std::ranges::all_of(SquadUtil::GetSquadGroup(squadIdx, *param), [this](int32_t idx) {
        return std::ranges::none_of(GetSquadSchema(idx)->slots, [](const auto& slot) { return slot->IsEmpty(); });
    });
}

const char* SquadEditor::WhyNotFilled() const {
    if (const char* why = WhyLocked()) return why;
    // In a league, heroes who wait can be drawn on as well, because SetAutoAssignSquad empties the
    // reserve places before it looks for candidates. They alone are reason enough to allow
    // filling.
    const bool hasReserves =
        rules == Rules::League && !std::ranges::all_of(squad->breakIntoSlots, [](const String& id) { return id == NilId; });
    const auto free = SquadUtil::GetAssignableActors(squadIdx, *param, SquadUtil::GetAssignableActorsMode::AutoSquadAssign);
    return free.empty() && !hasReserves ? "code.squadview.8" : nullptr;
}

size_t SquadEditor::FreeNum() const {
    return SquadUtil::GetAssignableActors(squadIdx, *param, SquadUtil::GetAssignableActorsMode::AutoSquadAssign).size();
}
bool SquadEditor::HasRoom() const {
    const size_t places = squad->slots.size(), taken = size_t(squad->GetActorNum());
    // With 5 places and 3 taken, 4 assignable heroes mean there is room worth filling; with only 3
    // there is not.
    return taken < places && !WhyLocked() && FreeNum() > taken;
}
bool SquadEditor::WouldGrow() const { return HasRoom() && ShareOf(FreeNum()) > size_t(squad->GetActorNum()); }

const char* SquadEditor::SetAutoAssignSquad() {
    if (const char* why = WhyNotFilled()) return why;
    if (rules == Rules::League) std::ranges::fill(squad->breakIntoSlots, String(NilId));  // their heroes can go at once
    List<Ptr<ActorSchema>> heroes = SquadUtil::GetAssignableActors(squadIdx, *param, SquadUtil::GetAssignableActorsMode::AutoSquadAssign);

    struct Candidate {
        Ptr<ActorSchema> hero;
        bool isEssential;
        int32_t power;
    };
    std::vector<Candidate> order;
    for (const auto& hero : heroes)
        order.push_back({hero, param->essentialActorRaces.Contains(hero->race), HeroPower::Of(*hero, EquipPreset())});
    // Required races come first whatever their power, then the stronger ones. The race number
    // settles equal power, so the result doesn't depend on the order in which the team lists its
    // heroes.
    Sort(order, [](const Candidate& a, const Candidate& b) {
        if (a.isEssential != b.isEssential) return a.isEssential;
        return a.power != b.power ? a.power > b.power : a.hero->race < b.hero->race;
    });

    auto next = order.begin();
    // End of those who may take a slot. The share is never larger than the number of candidates,
    // so this stays within the list; what lies beyond can only become reserves.
    const auto share = next + ptrdiff_t(ShareOf(order.size()));
    controlActorQueue = Empty;
    // The first filled slots lead until the number is reached. Because of the sorting these are
    // the required heroes and then the strongest.
    int32_t leaders = GetRequiredControlActorNum(squadIdx);
    for (size_t i = 0; i < squad->slots.size(); ++i) {
        const Ptr<SquadSlotSchema>& slot = squad->slots[i];
        slot->isControlActor = false;
        const bool isTaken = next != share;
        SetSquadSlot(*slot, isTaken ? next->hero.get() : nullptr);
        // Slots line up in the first column, slot 2 in cell (0, 2). Earlier positions are
        // overwritten, those of empty slots too.
        if (UsesGrid()) slot->SetGridXY(0, int32_t(i));
        if (!isTaken) continue;
        ++next;
        if (leaders-- > 0) MakeControlActor(slot);
    }
    // Must follow the filling of the slots, since this squad's own places count as well. If one
    // squad of the group still has room, next jumps to the end and all reserve places are emptied.
    if (!CanSpareReserves()) next = order.end();
    for (String& reserve : squad->breakIntoSlots) reserve = next != order.end() ? (next++)->hero->_id : String(NilId);
    return nullptr;
}

Ptr<ActorSchema> SquadEditor::FindMissingSupporter() const {
    const Ptr<ActorSchema> supporter = SquadSchemaUtil::FindMissingSupporter(*squad, Team());
    // The supporter is offered only if he could really be added: not used already, in none of the
    // squads that ExistsActorInSquads looks at, and among the assignable heroes.
    const bool isFree = supporter && !param->usedActorIds.Contains(supporter->_id) &&
                        !SquadUtil::ExistsActorInSquads(*param, squadIdx, supporter->_id) &&
                        SquadUtil::GetAssignableActors(squadIdx, *param, SquadUtil::GetAssignableActorsMode::All).Contains(supporter);
    return isFree ? supporter : nullptr;
}

const char* SquadEditor::SetTargetTactics(const String& actorId, int32_t tactics) {
    const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(actorId);
    // Tested before the lock, so choosing what is set already gives no refusal, even in a locked
    // squad.
    if (!slot || slot->aiTargetTactics == tactics) return nullptr;
    if (const char* why = WhyLocked()) return why;
    slot->aiTargetTactics = tactics;
    return nullptr;
}

const char* SquadEditor::ResetTactics() {
    if (const char* why = WhyLocked()) return why;
    for (const auto& slot : squad->slots) TakeOldHabits(*slot);
    return nullptr;
}
bool SquadEditor::TakeOldHabits(SquadSlotSchema& slot) {
    const Ptr<ActorSchema> hero = Team().FindActor(slot.actorId);
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    // Empty slots and heroes without race data keep the tactics they have.
    if (!race) return false;
    slot.aiAggressionTactics = int32_t(race->aiFlagPvpAggressionTactics);
    slot.aiTargetTactics = int32_t(race->aiFlagPvpTargetTactics);
    return true;
}

// ---- who leads ----

int32_t SquadEditor::GetRequiredControlActorNum(int32_t idx) {
    const FlagPvpData* league = LeagueOf(idx);
    return league ? league->controlActorNum : 1;
}
int32_t SquadEditor::GetControlActorNum(const SquadSchema& squad) {
    // A flag on an empty slot doesn't count, so nobody can be reported as leading from a vacant
    // place.
    return int32_t(std::ranges::count_if(squad.slots, [](const auto& slot) { return slot->isControlActor && !slot->IsEmpty(); }));
}

const char* SquadEditor::SetControlActor(const String& actorId) {
    if (const char* why = WhyLocked()) return why;
    // Only those who go at once can lead; a reserve would first need a slot.
    if (squad->breakIntoSlots.Contains(actorId)) return "code.squadview.15";
    const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(actorId);
    if (!slot || slot->isControlActor) return nullptr;
    // There may be too many already, when the data once asked for more.
    while (!controlActorQueue.empty() && int32_t(controlActorQueue.size()) >= GetRequiredControlActorNum(squadIdx))
        Forget(Ptr<SquadSlotSchema>(controlActorQueue.front()));
    // By now the longest-serving leaders have given way. With two required and A, B in the queue,
    // choosing C releases A and leaves B, C.
    MakeControlActor(slot);
    return nullptr;
}

const char* SquadEditor::UnsetControlActor(const String& actorId) {
    if (HasAnyUsedActor()) return Locked;
    // Nobody takes over here, unlike in Remove. The squad may stand without enough leaders until
    // WhyNotDone is asked.
    if (const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(actorId)) Forget(slot);
    return nullptr;
}

// ---- the grid ----

SquadEditor::Cell SquadEditor::FindEmptyGridXY() const {
    // Goes through x = 0 from top to bottom of y before trying x = 1. A full grid yields a default
    // Cell.
    for (int32_t x = 0; x < GridNumX; ++x)
        for (int32_t y = 0; y < GridNumY; ++y)
            if (!squad->FindSquadSlotByGridXY(x, y)) return {x, y};
    return {};
}

bool SquadEditor::MoveTo(const String& actorId, Cell cell) {
    const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(actorId);
    // The cell on which the hero stands himself counts as taken, so moving him there returns false
    // as well.
    if (!slot || WhyLocked() || squad->FindSquadSlotByGridXY(cell.x, cell.y)) return false;
    slot->SetGridXY(cell.x, cell.y);
    return true;
}

// ---- who defends ----

/// Where everybody was sent away from the chosen one, the first does.
int32_t SquadEditor::DefSquadIdx() const {
    const int32_t chosen = param->defSquadIdx;
    // An index that isn't one of the three defence squads is returned unchanged.
    return IsDefence(chosen) && SquadSchemaUtil::IsEmptySquad(*GetSquadSchema(chosen)) ? SquadSchema::FlagPvpDef1SquadIdx : chosen;
}
const char* SquadEditor::SetDefSquadIdx() {
    if (rules == Rules::League && IsAttack(squadIdx)) return "code.flagpvpsquadview.1";
    // The first defence squad may be chosen while empty, because DefSquadIdx falls back to it
    // anyway.
    if (squadIdx != SquadSchema::FlagPvpDef1SquadIdx && SquadSchemaUtil::IsEmptySquad(*squad)) return "code.squadview.18";
    param->defSquadIdx = squadIdx;
    return nullptr;
}

// ---- leaving ----

int32_t SquadEditor::FirstTooSmallSquadIdx() const {
    const auto isTooSmall = [](int32_t idx) {
        // A squad that has no record yet counts as too small. The result is -1 when all are large
        // enough or when allowZero lifts the rule.
        const auto own = Team().GetSquad(idx);
        return !own || own->GetActorNum() < SquadSchemaUtil::GetMinActorNumInSquad(idx);
    };
    const auto found = std::ranges::find_if(essentialSquadIdxs, isTooSmall);
    return param->allowZero || found == essentialSquadIdxs.end() ? -1 : *found;
}

int32_t SquadEditor::FirstLackingSquadIdx() const {
    const int32_t tooSmall = FirstTooSmallSquadIdx();
    if (tooSmall != -1 || CurrentType() != FlagPvp) return tooSmall;
    // Each defence squad is tested alone, so that the one to improve can be named. A null text
    // means no complaint.
    for (const int32_t idx : From(SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef3SquadIdx))
        if (!SquadUtil::WhyTooWeakInFlagPvpNormal({idx}, "{0}").IsNull()) return idx;
    return -1;
}

String SquadEditor::WhyNotDone() const {
    const bool haveNames = CurrentType() == FlagPvp || CurrentType() == FlagPvpGrand || CurrentType() == SurvivalPvp;
    // The tests run from size through leaders, defence strength and required heroes to heroes
    // placed twice, and the first complaint is returned. The later ones need not repeat the
    // earlier: the leader test, for one, skips empty squads.
    if (const int32_t idx = FirstTooSmallSquadIdx(); idx != -1) {
        const int32_t fewest = SquadSchemaUtil::GetMinActorNumInSquad(idx);
        const String name = SquadDescTool::BuildSquadSubName(idx);
        return name.empty() ? Format(Localizer::LT("commonstring.msg.SquadSetting"), fewest)
                            : Format(Localizer::LT("code.squadview.7"), name, fewest);
    }

    for (const int32_t idx : GetSquadsToCheck()) {
        const auto own = Team().GetSquad(idx);
        const int32_t leaders = GetRequiredControlActorNum(idx);
        // The number must match exactly, so too many leaders are refused as well as too few.
        if (!own || SquadSchemaUtil::IsEmptySquad(*own) || GetControlActorNum(*own) == leaders) continue;
        return haveNames ? Format(Localizer::LT("code.squadview.20"), SquadDescTool::BuildSquadSubName(idx), leaders)
                         : Format(Localizer::LT("code.squadview.21"), leaders);
    }

    if (CurrentType() == FlagPvp) {  // the Great Stage and the tournament have no squads for that
        const char* key = IsAttack(squadIdx) ? "code.squadview.22" : "code.squadview.23";
        const String weak = SquadUtil::WhyTooWeakInFlagPvpNormal(From(SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef3SquadIdx),
                                                                 Localizer::LT(key));
        if (!weak.IsNull()) return weak;
    }

    List<int32_t> missing = Empty, owned = Empty;
    // Runs backwards, and inserting at the front restores the original order for owned. With races
    // 1, 2, 3 and no hero of race 2, owned is 1, 3 and missing is 2. Testing i before lowering it
    // keeps an empty list from wrapping around.
    for (size_t i = param->essentialActorRaces.size(); i-- > 0;) {
        const int32_t race = param->essentialActorRaces[i];
        if (Team().FindActorByRaceType(race)) owned.insert(owned.begin(), race);
        else missing.push_back(race);
    }
    for (const int32_t idx : essentialSquadIdxs)
        for (const int32_t race : owned) {
            // Each required hero the team owns must stand in every essential squad, not just in
            // one of them.
            const auto own = Team().GetSquad(idx);
            if (!own || !own->FindSquadSlotByActorId(Team().FindActorByRaceType(race)->_id)) missing.push_back(race);
        }
    if (!missing.empty()) {
        std::string names;
        for (const int32_t race : missing) names += (names.empty() ? "" : ", ") + std::string(ActorDescTool::GetActorName(race).View());
        return Format(Localizer::LT("code.squadview.9"), names);
    }

    List<String> seen = Empty;
    // One list for the whole group, so a hero is found whether he stands twice in one squad or
    // once in each of two.
    for (const int32_t idx : SquadUtil::GetSquadGroup(squadIdx, *param))
        if (const auto own = Team().GetSquad(idx))
            for (const auto& slot : own->slots) {
                if (slot->IsEmpty()) continue;
                if (seen.Contains(slot->actorId)) return Localizer::LT("code.squadview.12");
                seen.push_back(slot->actorId);
            }
    return {};
}

/// What is on its way may be refused, or be put back before it arrives: until its answer comes it counts beside what the server has.
static bool IsAnyOf(const SquadViewParam::Stored& stored, const auto& differs) {
    return differs(stored) || std::ranges::any_of(stored.onItsWay, [&](const auto& sent) { return differs(*sent); });
}

List<Ptr<SquadSchema>> SquadEditor::GetModifiedSquadSchemas() const {
    List<Ptr<SquadSchema>> changed = Empty;
    for (const auto& stored : param->stored->squads) {
        const auto own = Team().GetSquad(stored->idx);
        // If the server has A, B is on its way and the player returns to A, the squad equals the
        // stored copy but differs from the one sent. It counts as modified and A is sent again. A
        // set that doesn't contain this squad says nothing about it.
        const bool isModified = own && IsAnyOf(*param->stored, [&](const SquadViewParam::Stored& known) {
            const auto squad = FindRecord(known.squads, &SquadSchema::idx, own->idx);
            return squad && IsDifferent(*squad, *own);
        });
        if (isModified) changed.push_back(own);
    }
    // Squads that share their heroes travel together, so that nobody is in two of them on the way.
    const List<int32_t> group = SquadUtil::GetSquadGroup(squadIdx, *param);
    // Adds the unchanged squads of the group, and GetSquadSchema creates those not yet made. If
    // nothing has changed, nothing is added.
    if (!changed.empty() && rules == Rules::Squad && group.size() > 1)
        for (const int32_t idx : group)
            if (const auto own = GetSquadSchema(idx); !changed.Contains(own)) changed.push_back(own);
    return changed;
}

bool SquadEditor::IsChanged() const {
    const auto hasOther = [this](const SquadViewParam::Stored& known) { return known.defSquadIdx != param->defSquadIdx; };
    return !GetModifiedSquadSchemas().empty() || IsAnyOf(*param->stored, hasOther);
}

bool SquadEditor::HasSentAnybodyAway() const {
    // Compares numbers only: exchanging one hero for another gives false.
    return std::ranges::any_of(param->stored->squads, [](const auto& stored) {
        const auto own = Team().GetSquad(stored->idx);
        return own && own->GetActorNum() < stored->GetActorNum();
    });
}

void SquadEditor::Save(Func<void(bool)> callback) {
    // Settled before IsChanged, so that falling back to the first defence squad counts as a change
    // and is sent.
    param->defSquadIdx = DefSquadIdx();
    // Offline and without changes the caller is told of success at once, and nothing is sent.
    if (!IsChanged() || !Session::Instance().IsOnlineMode) return callback(true);

    GameRequest::AssignActorsToSquads::RequestData request{Empty, Empty, Empty, param->defSquadIdx};
    const auto sent = std::make_shared<SquadViewParam::Stored>();  // what stands now, whatever is changed until the answer comes
    sent->defSquadIdx = param->defSquadIdx;
    for (const auto& own : GetModifiedSquadSchemas()) {
        const Ptr<SquadSchema>& squad = sent->squads.emplace_back(Clone(own));
        // Only the copy is closed up for now; the live list keeps its gaps while the player may
        // still be editing.
        squad->breakIntoSlots = ClosedUp(own->breakIntoSlots);
        request.squadIdxs.push_back(own->idx);
        request.squadSlots.push_back(squad->slots);
        request.squadBreakIntoSlots.push_back(squad->breakIntoSlots);
    }
    // Listed before asking, because both answers remove it again. Until then IsChanged compares
    // with it, too.
    param->stored->onItsWay.push_back(sent);
    // The answer holds the stored record and the sent copy instead of the editor, which may be
    // working on something else by then.
    AskServer<GameRequest::AssignActorsToSquads>(request, [stored = param->stored, sent, callback] {
        std::erase(stored->onItsWay, sent);
        for (const auto& squad : sent->squads) {
            PutRecord(stored->squads, &SquadSchema::idx, squad);
            const auto own = Team().GetSquad(squad->idx);
            // The live reserves take the closed-up order only if the player hasn't changed them
            // since. If A, none, B was sent as A, B, none and is still there, it is replaced; if C
            // has filled the gap, it stays.
            if (own && ClosedUp(own->breakIntoSlots) == squad->breakIntoSlots) own->breakIntoSlots = squad->breakIntoSlots;
        }
        const int32_t chosen = sent->defSquadIdx;
        stored->defSquadIdx = chosen;
        // With 0 the active flags are left alone. Otherwise the chosen defence squad is active and
        // the other two are not.
        if (chosen != 0)
            for (const int32_t idx : From(SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::FlagPvpDef3SquadIdx))
                if (const auto own = Team().GetSquad(idx)) own->active = idx == chosen;
        callback(true);
    }, [stored = param->stored, sent, callback] {
        // The stored copies are not touched, so the squads still differ from them and the next
        // Save sends them again.
        std::erase(stored->onItsWay, sent);
        callback(false);
    });
}

void SquadEditor::TakeBack() {
    // Written into the existing live records, so whoever holds a pointer to one of them sees the
    // restored squad.
    for (const auto& stored : param->stored->squads)
        if (const auto own = Team().GetSquad(stored->idx)) CopyRecord(SquadSchema::Type, stored.get(), own.get());
    param->defSquadIdx = param->stored->defSquadIdx;
    // Comes last: the queue must be rebuilt from the restored flags, or it would still name the
    // leaders from before.
    ChangeSquadIdx(squadIdx);
}

}  // namespace game
