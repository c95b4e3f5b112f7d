#pragma once

#include "core/ViewParam.h"

namespace game {

struct ManorSchema;
struct MissionSchema;
struct SquadConstraint;
struct SquadSchema;
struct StageData;

/// Whose squads the squad view shows, and who may stand in them. An empty list says nothing.
struct SquadViewParam : ViewParam {
    int32_t initialSquadIdx = 0;   // its kind is what the whole view is about
    List<int32_t> multiSquadIdxs;  // the squads of one battle; no hero stands in two of them
    List<String> deadActorIds;     // fell earlier on the way
    List<String> usedActorIds;     // had their turn; a squad with one of them is as it is
    int32_t raceTagFilter = 0;     // one of these bits
    int32_t damageTypeFilter = 0;  // one of these bits
    List<int32_t> roleTypesFilter, bannedRoleTypes;
    List<int32_t> raceTypesFilter, bannedRaceTypes;
    bool allowZero = false;             // the view may be left with too few
    bool canUnsetControlActor = false;  // nobody has to lead
    int32_t maxActorNum = -1;           // of squads that the view makes; -1: as usual for them
    List<int32_t> essentialActorRaces;  // who has to go
    int32_t reqRaceTypeForReward = 0;   // who would bring a reward
    String offeredActorId;              // who was advised, and is looked at first in place of anybody

    /// What a stage or a mode asks for.
    void SetupSquadConstraint(const SquadConstraint* constraint);

    // ---- kept while the player is elsewhere ----
    /// What the server has, for everything that can be changed here.
    struct Stored {
        List<Ptr<SquadSchema>> squads;
        int32_t defSquadIdx = 0;     // which squad defends in the league
        List<Ptr<Stored>> onItsWay;  // what was sent since, and has no answer yet
    };
    Ptr<Stored> stored;
    int32_t defSquadIdx = 0;
};

/// The parameters for the battles that anybody can begin. Null: there is no such battle.
struct SquadViewParamCreator {
    static Ptr<SquadViewParam> CreateForAdventure(const StageData* stageData, int32_t squadIdx);
    static Ptr<SquadViewParam> CreateForMission(const StageData* stageData, const MissionSchema* mission, int32_t initialSquadIdx);
    static Ptr<SquadViewParam> CreateForAwakening(const StageData& stageData, int32_t squadIdx, int32_t raceType);
    static Ptr<SquadViewParam> CreateForManorDefense(const StageData& stageData, const ManorSchema& manor, int32_t initialSquadIdx);
    static Ptr<SquadViewParam> CreateForGuildWar();
};

}  // namespace game
