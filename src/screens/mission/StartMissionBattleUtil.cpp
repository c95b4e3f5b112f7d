/*
 * Decides whether a squad, a mission or an adventure point allows a battle, starts mission
 * battles, and names what ends a run of continuous ones. Checks that take showAlert can tell the
 * player the reason; without it they answer silently. StartMission asks the server first, and only
 * its answer updates the team's records and opens the battle view. The rules come from the balance
 * rows and the player's state from Team(), both read at the time of the call, so an answer holds
 * only for that moment.
 */
#include "screens/mission/StartMissionBattleUtil.h"

#include <stdexcept>

#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/adventure/WorldMap.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/stage/GameMode.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "screens/mission/MissionUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/team/SquadViewParam.h"
#include "server/AskServer.h"
#include "server/requests/MissionRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// The result is false whether or not an alert is shown, so a check can refuse and explain in one
// return.
bool Refuse(bool showAlert, const char* key) {
    if (showAlert) UIAlert::Refuse(key);
    return false;
}

const MissionSetData* SetOf(const MissionData& mission) { return StageRows().FindMissionSetData(MissionSetType(mission.setType)); }

}  // namespace

// ---- squads ----

bool StartBattleCommonUtil::CheckSquad(int32_t squadIdx, const List<String>& usedActorIds, bool showAlert) {
    const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
    // A squad that doesn't exist and one without actors are the same to the player: somebody must
    // be assigned.
    if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return Refuse(showAlert, "Error_Squad_NeedAssignActor");
    if (SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, usedActorIds)) return Refuse(showAlert, "code.startbattlecommonutil.1");
    return true;
}

// With the adventure system running, the price depends on the point as well as the stage;
// otherwise it is the stage's own. Either way it is for one battle and is multiplied: 3 battles at
// 5 energy cost 15.
int32_t StartBattleCommonUtil::GetEnergyCost(int32_t count, const StageData& stage, int32_t pointUid) {
    if (!AdventureMainSystem::HasInstance()) return count * stage.energyCost;
    return count * AdventureBattle::GetEnergyCost(Team(), AdventureMainSystem::Instance().CoreData(), pointUid, stage);
}
bool StartBattleCommonUtil::CheckEnergy(int32_t count, const StageData& stage, int32_t pointUid) {
    return GameResourceDataUtil::CanPayCost(
        GameResourceDataUtil::MakePointCost(GameResourceType::Energy, GetEnergyCost(count, stage, pointUid)), Team(), Now());
}

// Here true is the bad case, unlike in the checks around it: some actor stands in two slots.
// Squads that don't exist and empty slots are passed over.
bool StartBattleCommonUtil::CheckHasDuplicatedActorInSquads(const TeamSchema& team, const List<int32_t>& squadIdxs, bool showAlert) {
    List<String> seen;
    for (const int32_t idx : squadIdxs) {
        const Ptr<SquadSchema> squad = team.GetSquad(idx);
        if (!squad) continue;
        for (const auto& slot : squad->slots) {
            if (!slot || slot->actorId == NilId) continue;
            // Refuse gives false, so the comma drops its result and true is returned. If squad 1
            // holds A and B and squad 2 holds C and A, the second A ends the search. The same
            // squad index given twice is also found this way, unless that squad is empty.
            if (seen.Contains(slot->actorId)) return Refuse(showAlert, "code.startbattlecommonutil.2"), true;
            seen.push_back(slot->actorId);
        }
    }
    return false;
}

// One squad that has actors, none of them used, is enough. Missions without squads of their own
// pass at once, while an empty list of squads fails.
bool StartMissionBattleUtil::CheckUsableSquad(bool useMultiSquad, const List<Ptr<SquadSchema>>& multiSquads,
                                              const List<String>& usedActorIds) {
    if (!useMultiSquad) return true;
    for (const auto& squad : multiSquads)
        if (squad && !SquadSchemaUtil::IsEmptySquad(*squad) && !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, usedActorIds)) return true;
    return false;
}

// The list has one place for each battle of the mission, and the place in it is the battle's
// number from 0. Places may hold null, so they must be tested before use. Without mission data or
// without multi squads the list is empty.
List<Ptr<SquadSchema>> StartMissionBattleUtil::GetMultiSquads(const MissionSchema& mission) {
    List<Ptr<SquadSchema>> squads = Empty;
    const MissionData* data = MissionUtil::DataOf(mission);
    for (int32_t i = 0; data && data->useMultiSquad && i < data->maxBattleCnt; ++i)
        squads.push_back(Team().GetSquad(MissionUtil::MultiSquadIdx(mission.type, i)));
    return squads;
}

// Gives the actors barred from this mission. None are barred where the mission lets actors fight
// again.
List<String> StartMissionBattleUtil::UsedActorIds(const MissionSchema& mission) {
    const MissionData* data = MissionUtil::DataOf(mission);
    if (!data || !data->cantUseUsedActors) return Empty;
    // The stored list belongs to the period in which the counts were last reset. If that reset
    // lies before the start of the present period, the list is out of date and nobody counts as
    // used.
    const bool isOfPeriod = mission.battleCntResetTime >= PlanSchemaUtil::GetPeriodStart(data->plan, Now());
    return isOfPeriod ? mission.usedActorIds : List<String>(Empty);
}

// Looks for a squad that can fight now, beginning with the given one and going round to those
// before it. The result is the squad's index in the team, not its place in the mission, or -1 if
// none can go.
int32_t StartMissionBattleUtil::FindNextSquad(const MissionSchema& mission, int32_t squadIdx) {
    const List<String> used = UsedActorIds(mission);
    const List<Ptr<SquadSchema>> squads = GetMultiSquads(mission);
    // An index that lies before the mission's own squads is raised to place 0, so a caller without
    // a present squad can pass 0.
    const size_t count = squads.size(), current = size_t(std::max(0, squadIdx - MissionUtil::MultiSquadIdx(mission.type, 0)));
    for (size_t i = 0; i < count; ++i) {
        // With 3 squads and place 1 as the present one, the order is 1, 2, 0. With no squads the
        // loop doesn't run, so there is no division by zero.
        const size_t place = (current + i) % count;
        const Ptr<SquadSchema>& squad = squads[place];
        if (!squad || SquadSchemaUtil::IsEmptySquad(*squad) || SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, used)) continue;
        // Midnight gives those who are out on the road another battle, but doesn't bring them home.
        const Ptr<ExpeditionSchema> away = Team().GetExpedition(
            ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::AdventMission), mission.type, int32_t(place) + 1));
        // An expedition whose end has passed no longer holds its squad back. The expedition's uid
        // counts places from 1, hence the + 1 above.
        if (!away || away->endTime < Now()) return squad->idx;
    }
    return -1;
}

// ---- the mission ----

bool StartMissionBattleUtil::CheckMissionPlayable(const MissionSchema& mission, int32_t degree, bool showAlert) {
    // The degree is tested before the state, so a degree not yet reached is the reason the player
    // hears first.
    return degree >= 0 && CheckDegree(mission, degree, showAlert) && CheckMissionState(mission, showAlert);
}

// Passes when the degree has been reached and its stage has a row. Without mission data it passes
// too, and CheckMissionState then refuses the mission.
bool StartMissionBattleUtil::CheckDegree(const MissionSchema& mission, int32_t degree, bool showAlert) {
    const MissionData* data = MissionUtil::DataOf(mission);
    if (!data) return true;
    // mission.degree is the highest degree open to the player: at 3, degree 3 passes and 4 is
    // refused, unless the mission unlocks all of them.
    if (!data->forceUnlockAllDegrees && mission.degree < degree) return Refuse(showAlert, "code.startmissionbattleutil.2");
    return RowOf::Stage(data->GetStageIdByDegree(degree)) != nullptr;
}

// Only an open mission with a battle left passes. The order of the tests decides which reason is
// shown when several apply.
bool StartMissionBattleUtil::CheckMissionState(const MissionSchema& mission, bool showAlert) {
    const MissionData* data = MissionUtil::DataOf(mission);
    if (!data) return false;
    const MissionState state = MissionUtil::GetMissionState(mission);
    // What was never open has no battles left either: its lock is the better reason.
    if (state == MissionState::Locked) return CheckMissionUnlocked(mission, showAlert);
    // A mission still waiting to open skips this refusal, so that the player hears about the
    // waiting and not about the battle count.
    if (!CheckRemainedMissionBattleCnt(1, mission) && state != MissionState::WaitOpen)
        return Refuse(showAlert, "code.startmissionbattleutil.1");
    if (state == MissionState::WaitOpen) {
        const auto set = MissionSetType(data->setType);
        return Refuse(showAlert, set == MissionSetType::Normal   ? "code.adventurebattleutil.2"
                                 : set == MissionSetType::Advent ? "code.startmissionbattleutil.3"
                                                                 : "code.startmissionbattleutil.4");
    }
    // Any state left over besides Open is refused with a common message.
    return state == MissionState::Open || Refuse(showAlert, "code.adventurebattleutil.3");
}

// Only the lock counts here: a mission that is unlocked but not open now passes. That is why the
// mission list can lead to its entry screen outside its hours.
bool StartMissionBattleUtil::CheckMissionUnlocked(const MissionSchema& mission, bool showAlert) {
    if (MissionUtil::GetMissionState(mission) != MissionState::Locked) return true;
    const MissionData* data = MissionUtil::DataOf(mission);
    if (showAlert) UIAlert::Show(UnlockDescTool::BuildQuestLockNotice(data ? data->questName : String()));
    return false;
}

// Two limits apply, that of the whole set and that of the mission, and both must leave room for
// count battles. Without a mission row or its set the answer is no.
bool StartMissionBattleUtil::CheckRemainedMissionBattleCnt(int32_t count, const MissionSchema& mission) {
    const MissionData* data = MissionUtil::DataOf(mission);
    const MissionSetData* set = data ? SetOf(*data) : nullptr;
    if (!set) return false;
    const int64_t now = Now();
    // A maximum of 0 means that the set has no limit of its own. With 2 battles left in the set, a
    // count of 3 fails here even if the mission itself would allow 3.
    if (set->maxSetBattleCnt > 0 && TeamSchema::GetRemainedMissionSetBattleCnt(*Team().GetMissionSet(data->setType), now) < count)
        return false;
    return TeamSchema::GetRemainedMissionBattleCnt(mission, now, true) >= count;
}

bool StartMissionBattleUtil::CheckEnergy(int32_t missionType, int32_t degree) {
    const MissionData* data = RowOf::Mission(missionType);
    return data && GameResourceDataUtil::CanPayCost(
                       GameResourceDataUtil::MakePointCost(GameResourceType::Energy, data->GetEnergyCostByDegree(degree)), Team(), Now());
}

// ---- on the way ----

void StartMissionBattleUtil::SetupMissionSquad(const StageData& stageData, const MissionSchema& mission, int32_t initialSquadIdx) {
    // The squad view opens only if parameters could be made for this stage and mission.
    if (const auto param = SquadViewParamCreator::CreateForMission(&stageData, &mission, initialSquadIdx))
        ViewLoader::Instance().Push(ViewType::SquadView, param);
}

void StartMissionBattleUtil::StartMission(const StageData& stageData, const Ptr<MissionSchema>& missionSchema, int32_t squadIdx,
                                          bool doContinuousBattle, const Ptr<BattleViewOutput>& battleViewOutput, bool isAdvent) {
    // None of the checks above is made from here on, so callers run them first; only a mode
    // without rules is turned away before the server is asked.
    const auto mode = GameModeType(stageData.stageType);  // the same numbers, as far as missions go
    if (!GameModeUtility::HasRules(mode)) return SayNotOpenYet();
    // The answer comes after this method has returned, so the lambda keeps its own copies and
    // shared pointers. The stage is held by address, since = alone would copy the whole row, and
    // that row must still exist when the answer arrives.
    const auto begin = [=, stage = &stageData](const auto& answer) {
        const MissionData* mission = MissionUtil::DataOf(*missionSchema);
        const int32_t degree = mission ? mission->GetDegreeByStageId(stage->stageId) : -1;
        // A mission without data also ends here with -1, so below this line mission isn't null and
        // degree can index its lists.
        if (degree < 0) return;
        TeamSchema& team = Team();
        // The answer carries only some of the records, and those it lacks stay as they are. The
        // values are copied into the team's existing objects, so whoever holds these sees the new
        // counts. This must come before the battle view opens.
        if (answer.missionSet) *team.GetMissionSet(mission->setType) = *answer.missionSet;
        if (answer.mission) team.GetMission(missionSchema->type)->CopyFrom(*answer.mission);

        // Only a mission with a limited number of battles is remembered as going on; for others
        // the mark is set to 0.
        if (TeamSaveData* saved = Session::Instance().TeamSaveData())
            saved->SetMissionGoingOn(mission->maxBattleCnt > 0 ? missionSchema->type : 0);

        const auto param = std::make_shared<BattleViewParam>();
        param->contentsType = BattleContentsType::Mission;
        param->battleSeed = answer.battleSeed;
        param->levelSceneNames = {mission->levelNamesByDegree.ValueAt(degree)};
        param->squadIdx = squadIdx;
        param->stageData = BattleViewParam::StageOf(stage->stageId);
        param->modeType = mode;
        param->customLayoutId = mission->customLayoutIdsByDegree.ValueAt(degree);
        param->battleViewOutput = battleViewOutput;
        param->missionType = missionSchema->type;
        param->doContinuousBattle = doContinuousBattle;

        UISoundTable::PlaySound(isAdvent ? UISoundType::AdventMissionStart : UISoundType::BattleStart);
        ViewLoader& loader = ViewLoader::Instance();
        // From a report the battle takes the report's place. Pushing it would leave one more
        // report below with every battle that follows.
        if (loader.CurrentViewType() == ViewType::ReportView) loader.ChangeCurrent(ViewType::BattleView, param, Unasked());
        else loader.Push(ViewType::BattleView, param);
    };
    AskServer<GameRequest::StartMissionBattle>({missionSchema->type, stageData.stageId}, begin);
}

// ---- again and again ----

ContinuousBattleUtil::ContinuousBattleBrokenType ContinuousBattleUtil::GetMissionContinuousBattleBrokenType(bool isCleared,
                                                                                                            const MissionSchema& mission,
                                                                                                            const StageData& stage) {
    using enum ContinuousBattleBrokenType;
    // Tells why the next battle of a run can't begin, or None if it can. The first reason found
    // wins, so a defeat is named even when energy is short as well.
    const MissionData* data = MissionUtil::DataOf(mission);
    if (!isCleared) return Defeat;
    if (!data) return Error;
    const int64_t now = Now();
    const PlanTimeRangeSchema open = PlanSchemaUtil::GetLastTimeRangeOfPlan(data->plan.get(), now);
    // Both ends belong to the open time: a moment equal to start or end still counts as open.
    if (now < open.start || now > open.end) return NotOpenTime;
    if (!StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, mission)) return NoBattleCount;
    // Searching from 0 tries all the mission's squads. A mission without multi squads isn't tested
    // for its squad here.
    if (data->useMultiSquad && StartMissionBattleUtil::FindNextSquad(mission, 0) < 0) return NoUsableSquad;
    const int32_t degree = data->GetDegreeByStageId(stage.stageId);
    if (!StartMissionBattleUtil::CheckEnergy(mission.type, degree)) return NoEnergy;
    // CheckBagSpace fills this with what wouldn't fit; only its yes or no is used here.
    GameResources notAppliable;
    if (!ViewCommonUtil::CheckBagSpace(stage, notAppliable)) return NoBagSpace;
    // The extra rewards of this degree need room too, each tested by itself.
    for (const auto& gotcha : data->gotchaDatasByDegree.ValueAt(degree))
        if (gotcha && !ViewCommonUtil::CheckBagSpace(*gotcha, notAppliable)) return NoBagSpace;
    return None;
}

ContinuousBattleUtil::CanDoResult ContinuousBattleUtil::CanDoContinuousBattleOfMission(const MissionSchema& mission, int32_t degree) {
    const MissionData* data = MissionUtil::DataOf(mission);
    if (!data) return CanDoResult::Error;
    // The degree must lie below the highest open one, because that one is open but not yet won. At
    // mission.degree 3, degree 2 can be repeated, while degree 3 can be fought only singly.
    return degree < mission.degree || data->forceUnlockAllDegrees ? CanDoResult::Ok : CanDoResult::NotClearCurDegree;
}

static const WorldPointData* DataOf(const WorldPointSchema& point) {
    return Team().adventure->GetWorldData()->GetWorldPointData(point.pointUid);
}
bool ContinuousBattleUtil::DoesSupportContinuousBattleOfAdventure(const WorldPointSchema& point, const StageData& stage) {
    const WorldPointData* data = DataOf(point);
    // A repeat stage qualifies wherever it lies; any other stage needs a field point that isn't a
    // sub point.
    return StageBalanceData::IsRepeatStage(stage.stageId) || (data && data->pointType == WorldPointType::Field && !data->isSubPoint);
}
ContinuousBattleUtil::CanDoResult ContinuousBattleUtil::CanDoContinuousBattleOfAdventure(const WorldPointSchema& point, int32_t degree,
                                                                                         const StageData& stage) {
    // A rank other than 0 means that this degree of the point has been won. Repeat stages need no
    // earlier win.
    return StageBalanceData::IsRepeatStage(stage.stageId) || point.GetRank(degree) != 0 ? CanDoResult::Ok : CanDoResult::NotClear;
}
// The counterpart for adventure points, again with the first reason winning. Rozo support is asked
// for last and only if the caller wants it, so its lack is named when nothing else stands in the
// way.
ContinuousBattleUtil::ContinuousBattleBrokenType ContinuousBattleUtil::GetAdvContinuousBattleBrokenType(bool isCleared,
                                                                                                        const WorldPointSchema& point,
                                                                                                        const StageData& stage,
                                                                                                        bool checkRozoSupport) {
    using enum ContinuousBattleBrokenType;
    const TeamSchema& team = Team();
    const int64_t now = Now();
    const WorldPointData* data = DataOf(point);
    if (!isCleared) return Defeat;
    if (!data || !DoesSupportContinuousBattleOfAdventure(point, stage)) return Error;
    // Repeat stages have no daily count, and a maximum of 0 means no limit for the point.
    if (!StageBalanceData::IsRepeatStage(stage.stageId) && data->maxDailyBattleCnt > 0 &&
        WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*team.adventure, point, now) < 1)
        return NoBattleCount;
    if (!StartBattleCommonUtil::CheckEnergy(1, stage, point.pointUid)) return NoEnergy;
    GameResources notAppliable;
    if (!ViewCommonUtil::CheckBagSpace(stage, notAppliable)) return NoBagSpace;
    return checkRozoSupport && !RozoSupportBuffUtil::IsInProgressSupport(*team.support, now) ? NoRozoSupport : None;
}

// Call this only with a result that refuses: Ok has no message and makes GetMessageOfResult throw.
void ContinuousBattleUtil::ShowAlert(CanDoResult result) { UIAlert::Show(GetMessageOfResult(result)); }

String ContinuousBattleUtil::GetMessageOfResult(CanDoResult result) {
    switch (result) {
        case CanDoResult::NotClear:
            return Localizer::LT("code.continuousbattleutil.1");
        case CanDoResult::NotClearCurDegree:
            return Localizer::LT("code.continuousbattleutil.4");
        case CanDoResult::Error:
            return Localizer::LT("code.continuousbattleutil.5");
        case CanDoResult::Ok:
            // Ok leaves the switch and reaches the throw below.
            break;
    }
    throw std::logic_error("nothing speaks against this continuous battle");
}

String ContinuousBattleUtil::GetContinuousBattleBrokenMsg(ContinuousBattleBrokenType type) {
    const auto key = [type] {
        using enum ContinuousBattleBrokenType;
        switch (type) {
            case Defeat:
                return "code.uibattlecontinuousinfo.3";
            case NoEnergy:
                return "code.uibattlecontinuousinfo.4";
            case NoBagSpace:
                return "code.uibattlecontinuousinfo.5";
            case NoBattleCount:
                return "code.uibattlecontinuousinfo.6";
            case NotOpenTime:
                return "code.continuousbattleutil.2";
            case NoUsableSquad:
                return "code.continuousbattleutil.3";
            case NoRozoSupport:
                return "code.continuousbattleutil.6";
            case NoOpponents:
                return "code.continuousbattleutil.7";
            case Error:
                return "code.uibattlecontinuousinfo.7";
            // None and whatever has no case of its own get the general text, so this method has a
            // message for every value, unlike GetMessageOfResult.
            default:
                return "code.uibattlecontinuousinfo.2";
        }
    };
    return Localizer::LT(key());
}

}  // namespace game
