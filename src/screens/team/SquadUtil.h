#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

struct ActorSchema;
struct SquadConstraint;
struct SquadViewParam;
struct StageData;

/// Who may stand in a squad, and which squad goes to which stage.
class SquadUtil {
public:
    /// AutoSquadAssign leaves out whom filling a squad must not take: those in its reserve, in squads beside it, and who had their turn.
    enum class GetAssignableActorsMode : int32_t { All, AutoSquadAssign };
    static List<Ptr<ActorSchema>> GetAssignableActors(int32_t squadIdx, const SquadViewParam& param, GetAssignableActorsMode mode);
    static int32_t GetRaceContentsFilter(int32_t squadIdx);

    static bool IsBannedRoleType(const List<int32_t>& bannedRoleTypes, int32_t roleType) { return bannedRoleTypes.Contains(roleType); }
    static bool IsBannedRaceType(const List<int32_t>& bannedRaceTypes, int32_t raceType) { return bannedRaceTypes.Contains(raceType); }
    static bool IsDeadActor(const List<String>& deadActorIds, const String& actorId) { return deadActorIds.Contains(actorId); }

    /// The squads that share their heroes with this one, itself among them.
    static List<int32_t> GetSquadGroup(int32_t squadIdx, const SquadViewParam& param);
    static bool ExistsActorInSquads(const SquadViewParam& param, int32_t squadIdx, const String& actorId);
    static bool ExistsBreakIntoActorInSquads(const SquadViewParam& param, int32_t squadIdx, const String& actorId);

    /// -1 for a stage that brings its own heroes.
    static int32_t GetSquadIdxByStageData(const StageData& stageData);
    /// Whether a stage's squad would be of no use elsewhere, and so has an index of its own.
    static bool ShouldUseStageDependentMainSquadIdx(const SquadConstraint& constraint);

    /// Which of these squads is too weak for its league, in words; null when none is. `format` takes the squad, the tier and the power that
    /// it asks for. -1: the tier where the player stands.
    static String WhyTooWeakInFlagPvpNormal(const List<int32_t>& squadIdxs, const String& format, int32_t overrideTier = -1);
    /// Shows these words, and answers whether there were any.
    static bool CheckIfBattlePowerIsEnoughInFlagPvpNormalAndShowNoticeMsg(const List<int32_t>& squadIdxs, const String& format,
                                                                          int32_t overrideTier = -1);
};

}  // namespace game
