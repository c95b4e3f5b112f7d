/*
 * Starts the battle of a finished report once more, from its stage, squad and battle settings, for
 * adventure stages and for missions. Both ways check in turn the tries left, the energy and the
 * room in the bag, and the first check that fails ends the attempt with its own message or popup.
 * True means the battle was started within the call. False can also mean that the bag popup is
 * still open: its answer may start the battle later through the callback handed to it.
 */
#include "screens/report/ReportViewContextRetryUtil.h"

#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "battle/show/report/ReportViewParam.h"
#include "core/TimeUtil.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "screens/adventure/field/StartAdventureBattleUtil.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

bool Refuse(const char* key) {
    UIAlert::Refuse(key);
    return false;
}

bool OfferEnergy() {
    UIGameResourceLocationInfoPopup::Show(Localizer::LT("code.reportviewcontextretryutil.2"), false, GameResourceType::Energy, nullptr,
                                          nullptr);
    return false;
}

/// With a full bag he may go on all the same, as when he set out. Battles that repeat by themselves end there.
template <class Prize>
bool HasRoomFor(const Prize& prize, const ReportViewParam& param, const Func<void()>& goOn) {
    using Util = GameResourceNotAppliablePopupUtil;
    // Filled by the check below with what doesn't fit, for the popup to show.
    GameResources notAppliable;
    if (ViewCommonUtil::CheckBagSpace(prize, notAppliable)) return true;
    // The popup answers later, so the caller gets false now and must not start anything itself;
    // `goOn` does that if he chooses to go on.
    Util::Show(notAppliable, param.doContinuousBattle ? Util::RewardOption::Ok : Util::RewardOption::CanBattle,
               [goOn, isAsked = !param.doContinuousBattle](Util::Result result) {
        // In a continuous battle `isAsked` is false, so `goOn` never runs, whatever the popup
        // returns.
        if (isAsked && result == Util::Result::OverflowInventory) goOn();
    });
    return false;
}

}  // namespace

bool ReportViewContextRetryUtil::HasAdventureTries(const ReportViewParam& param, const WorldPointSchema& pointSchema,
                                                   const WorldPointData& pointData) {
    const AdventureSchema& road = *Team().adventure;
    // A limit of 0 or less means no daily limit. With a limit of 3 and none left the answer is
    // false, unless the stage is a repeat stage.
    return StageBalanceData::IsRepeatStage(param.stageData->stageId) || pointData.maxDailyBattleCnt <= 0 ||
           WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(road, pointSchema, Now()) > 0;
}

bool ReportViewContextRetryUtil::RetryAdventureStage(const ReportViewParam& param, const WorldPointSchema& pointSchema,
                                                     const WorldPointData& pointData) {
    // `start` dereferences the squad, perhaps only after the popup, so a report without one ends
    // here.
    if (!param.squadSchema) return false;
    const StageData& stage = *param.stageData;
    if (!HasAdventureTries(param, pointSchema, pointData)) return Refuse("code.uiadventureentrypopup.11");
    if (!StartBattleCommonUtil::CheckEnergy(1, stage, pointData.uid)) return OfferEnergy();
    // Holds the report by shared pointer and the point by its uid alone, since the popup may call
    // this after the caller's references are gone. The report must therefore already be owned by a
    // shared pointer.
    const auto start = [report = param.shared_from_this(), uid = pointData.uid] {
        StartAdventureBattleUtil::StartAdventure(uid, *report->stageData, report->squadSchema->idx,
                                                 report->questObjectiveTargetContext.get(), report->doContinuousBattle,
                                                 report->battleViewOutput, nullptr, report->cutsceneOnVictoryParam);
    };
    if (!HasRoomFor(stage, param, start)) return false;
    start();
    return true;
}

bool ReportViewContextRetryUtil::RetryMissionStage(const ReportViewParam& param, const Ptr<MissionSchema>& missionSchema,
                                                   const MissionData& missionData, int32_t missionDegree) {
    using Start = StartMissionBattleUtil;
    if (!param.squadSchema) return false;
    if (!Start::CheckRemainedMissionBattleCnt(1, *missionSchema)) return Refuse("code.reportviewcontextmission.1");
    if (!Start::CheckMissionPlayable(*missionSchema, missionDegree, true)) return false;
    if (!Start::CheckEnergy(missionSchema->type, missionDegree)) return OfferEnergy();
    const bool isOfGuests = missionData.setType == int32_t(MissionSetType::Advent) || missionData.setType == int32_t(MissionSetType::Event);
    const auto start = [report = param.shared_from_this(), missionSchema, isOfGuests](const SquadSchema& squad) {
        Start::StartMission(*report->stageData, missionSchema, squad.idx, report->doContinuousBattle, report->battleViewOutput, isOfGuests);
    };
    // Keeps the report's own squad. That suffices, as the popup calls this only outside continuous
    // battles, and only those change squads below.
    const auto goOn = [start, squad = param.squadSchema] { start(*squad); };
    // The stage's own rewards come first, then each box of this degree. With boxes listed for 3
    // degrees, degree 2 is checked and degree 3 has none to check. Going on from the popup starts
    // at once, without looking at the boxes that remain.
    if (!HasRoomFor(*param.stageData, param, goOn)) return false;
    if (missionDegree < int32_t(missionData.gotchaDatasByDegree.size()))
        for (const auto& box : missionData.gotchaDatasByDegree[size_t(missionDegree)])
            if (!HasRoomFor(*box, param, goOn)) return false;

    Ptr<SquadSchema> squad = param.squadSchema;
    // Where used actors can't fight again, a repeating battle moves on to the next squad, searched
    // from the current one. When there is none, the repeating ends with a message.
    if (param.doContinuousBattle && missionData.useMultiSquad && missionData.cantUseUsedActors && !param.squadSchemas.empty()) {
        squad = Team().GetSquad(Start::FindNextSquad(*missionSchema, squad->idx));
        if (!squad) return Refuse("code.reportviewcontextretryutil.1");
    }
    start(*squad);
    return true;
}

}  // namespace game
