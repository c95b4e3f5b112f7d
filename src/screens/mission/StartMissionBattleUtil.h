#pragma once

#include "battle/show/report/ReportViewParam.h"
#include "engine/base/List.h"

namespace game {

struct MissionSchema;
struct SquadSchema;
struct TeamSchema;
struct WorldPointSchema;

// Whether a battle may begin. With `showAlert` a refusal tells the player why; otherwise it is silent.

struct StartBattleCommonUtil {
    /// Somebody stands in the squad, and nobody who has fought already.
    static bool CheckSquad(int32_t squadIdx, const List<String>& usedActorIds, bool showAlert);
    /// True: a hero stands in two of the squads.
    static bool CheckHasDuplicatedActorInSquads(const TeamSchema& team, const List<int32_t>& squadIdxs, bool showAlert);
    // So many battles of a stage at that point of the world map.
    static int32_t GetEnergyCost(int32_t count, const StageData& stage, int32_t pointUid);
    static bool CheckEnergy(int32_t count, const StageData& stage, int32_t pointUid);
};

struct StartMissionBattleUtil {
    static bool CheckMissionPlayable(const MissionSchema& mission, int32_t degree, bool showAlert);
    static bool CheckDegree(const MissionSchema& mission, int32_t degree, bool showAlert);
    static bool CheckMissionState(const MissionSchema& mission, bool showAlert);
    static bool CheckMissionUnlocked(const MissionSchema& mission, bool showAlert);
    static bool CheckRemainedMissionBattleCnt(int32_t count, const MissionSchema& mission);
    static bool CheckEnergy(int32_t missionType, int32_t degree);
    /// With several squads: one of them is rested.
    static bool CheckUsableSquad(bool useMultiSquad, const List<Ptr<SquadSchema>>& multiSquads, const List<String>& usedActorIds);
    /// The squads that a guest or festival meets one after the other.
    static List<Ptr<SquadSchema>> GetMultiSquads(const MissionSchema& mission);
    /// Who has fought there in this period, where everybody fights once.
    static List<String> UsedActorIds(const MissionSchema& mission);
    /// The first of them, from this one on, that is rested and not out on the road; -1: there is none.
    static int32_t FindNextSquad(const MissionSchema& mission, int32_t squadIdx);

    /// To the screen on which squads are chosen.
    static void SetupMissionSquad(const StageData& stageData, const MissionSchema& mission, int32_t initialSquadIdx);
    /// Asks the server, and goes into the battle when it agrees. A refusal changes nothing.
    static void StartMission(const StageData& stageData, const Ptr<MissionSchema>& missionSchema, int32_t squadIdx, bool doContinuousBattle,
                             const Ptr<BattleViewOutput>& battleViewOutput, bool isAdvent);
};

/// Battles that begin again by themselves.
struct ContinuousBattleUtil {
    using ContinuousBattleBrokenType = game::ContinuousBattleBrokenType;
    enum class CanDoResult : int32_t { Ok, NotClear, NotClearCurDegree, Error };

    /// After a battle of a series: why the next one can't follow. None: it can.
    static ContinuousBattleBrokenType GetMissionContinuousBattleBrokenType(bool isCleared, const MissionSchema& mission,
                                                                           const StageData& stage);
    static CanDoResult CanDoContinuousBattleOfMission(const MissionSchema& mission, int32_t degree);
    // The same on the road: lamps and repeated battles may be fought in series, what was made for one quest may not.
    static ContinuousBattleBrokenType GetAdvContinuousBattleBrokenType(bool isCleared, const WorldPointSchema& point,
                                                                       const StageData& stage, bool checkRozoSupport);
    static bool DoesSupportContinuousBattleOfAdventure(const WorldPointSchema& point, const StageData& stage);
    static CanDoResult CanDoContinuousBattleOfAdventure(const WorldPointSchema& point, int32_t degree, const StageData& stage);
    static void ShowAlert(CanDoResult result);
    static String GetMessageOfResult(CanDoResult result);  // throws for Ok, which has none
    static String GetContinuousBattleBrokenMsg(ContinuousBattleBrokenType type);
};

}  // namespace game
