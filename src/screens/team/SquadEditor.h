#pragma once

#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "screens/parts/team/SquadViewParam.h"
#include "server/requests/TeamRequests.h"

namespace game {

/// The squads of one battle while a player changes them, without a picture.
///
/// Changes go into the account at once. What the server has stays in the view's parameter until the server has accepted what was sent, so
/// only what differs travels, and everything can be taken back. Whatever can be refused answers the key of the reason, or null when it is
/// done.
class SquadEditor {
public:
    /// League squads are checked and sent as the leagues ask.
    enum class Rules : uint8_t { Squad, League };
    static constexpr int32_t FirstReserve = 10;  // places: 0 to 9 go at once, from here on they enter later

    /// The parameter outlives the editing.
    void Begin(SquadViewParam& param, Rules rules);
    void End() { *this = {}; }
    const SquadViewParam& Param() const { return *param; }

    // ---- the squad at hand ----
    void ChangeSquadIdx(int32_t squadIdx);
    int32_t CurrentSquadIdx() const { return squadIdx; }
    SquadType CurrentType() const;
    const Ptr<SquadSchema>& CurrentSquad() const { return squad; }
    /// Those that the player sees in one row with it, itself among them.
    List<int32_t> GetSquadsBeside(int32_t squadIdx) const;
    /// Made when the account has none yet.
    Ptr<SquadSchema> GetSquadSchema(int32_t squadIdx) const;
    int32_t EquipPreset() const;
    bool UsesGrid() const;

    /// Null: the squad can be changed.
    const char* WhyLocked() const;
    bool IsSquadInExpedition() const { return TimeAway() > 0; }
    int64_t TimeAway() const { return TimeAway(squadIdx); }  // until it is home from the road; 0: it is in camp
    /// The same for somebody who stands in a squad beside this one.
    int64_t TimeAwayOf(const String& actorId) const;
    bool HasAnyUsedActor() const;

    const char* Assign(int32_t place, const Ptr<ActorSchema>& hero);
    const char* Remove(const String& actorId);
    const char* WhyNotFilled() const;
    bool HasRoom() const;    // a place is empty, and somebody who stays could stand there
    bool WouldGrow() const;  // and he would, if it were filled anew: he isn't kept for another squad
    const char* SetAutoAssignSquad();
    /// Nobody here mends, and he could come without being missed in a squad beside this one. Null: there is no such hero.
    Ptr<ActorSchema> FindMissingSupporter() const;
    /// Whom he goes for when nobody steers him.
    const char* SetTargetTactics(const String& actorId, int32_t tactics);
    const char* ResetTactics();
    /// How his kind fights. False for somebody unknown.
    static bool TakeOldHabits(SquadSlotSchema& slot);

    // ---- who leads: the player steers them ----
    static int32_t GetRequiredControlActorNum(int32_t squadIdx);
    static int32_t GetControlActorNum(const SquadSchema& squad);
    const char* SetControlActor(const String& actorId);
    const char* UnsetControlActor(const String& actorId);

    // ---- the grid ----
    static constexpr int32_t GridNumX = 4, GridNumY = 5;  // lines from back to front, cells of a line from right to left
    struct Cell {
        int32_t x = 0, y = 0;
    };
    Cell FindEmptyGridXY() const;
    /// False when somebody stands there, or he does already, or the squad is locked.
    bool MoveTo(const String& actorId, Cell cell);

    // ---- which squad defends in the league ----
    int32_t DefSquadIdx() const;
    const char* SetDefSquadIdx();

    // ---- leaving ----
    /// Null: everything is as this battle asks.
    String WhyNotDone() const;
    /// A squad that this battle needs, too, and that has too few heroes. -1: none.
    int32_t FirstTooSmallSquadIdx() const;
    /// The same, or one that defends and is too weak for its league: no other gets away before it is seen to.
    int32_t FirstLackingSquadIdx() const;
    List<Ptr<SquadSchema>> GetModifiedSquadSchemas() const;
    /// Of a squad that the server has with more heroes: others may be about to come.
    bool HasSentAnybodyAway() const;
    bool IsChanged() const;
    /// Sends what has changed. `callback` hears whether the server has all of it; offline that is never, and nobody waits.
    void Save(Func<void(bool)> callback);
    /// As the server has it.
    void TakeBack();

private:
    List<int32_t> GetSquadsToStore() const;
    List<int32_t> GetSquadsToCheck() const;
    static int64_t TimeAway(int32_t squadIdx);
    size_t FreeNum() const;  // who can stand in this squad, or stands there
    size_t ShareOf(size_t free) const;
    bool CanSpareReserves() const;
    void SetSquadSlot(SquadSlotSchema& slot, const ActorSchema* hero);
    void RemoveAssignedActor(const String& actorId);
    void MakeControlActor(const Ptr<SquadSlotSchema>& slot);
    void Forget(const Ptr<SquadSlotSchema>& slot);

    SquadViewParam* param = nullptr;
    Rules rules = Rules::Squad;
    List<int32_t> essentialSquadIdxs;
    int32_t squadIdx = 0;
    Ptr<SquadSchema> squad;
    List<Ptr<SquadSlotSchema>> controlActorQueue;  // who leads, oldest first
};

}  // namespace game
