#include "screens/report/ReportViewContextRetryUtil.h"

#include <algorithm>

#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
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
    UIAlert::Show(Localizer::LT(key));
    return false;
}

bool OfferEnergy() {
    UIGameResourceLocationInfoPopup::Show(Localizer::LT("code.reportviewcontextretryutil.2"), false, GameResourceType::Energy, nullptr,
                                          nullptr);
    return false;
}

template <class Prize>
bool HasRoomFor(const Prize& prize) {
    GameResources notAppliable;
    if (ViewCommonUtil::CheckBagSpace(prize, notAppliable)) return true;
    GameResourceNotAppliablePopupUtil::Show(notAppliable);
    return false;
}

/// From the one that has just fought onwards, and round again. Null: everybody has had his turn.
Ptr<SquadSchema> NextSquad(const ReportViewParam& param, const List<String>& usedActors) {
    List<Ptr<SquadSchema>> squads = param.squadSchemas;
    const auto current = std::ranges::find_if(squads, [&](const auto& squad) { return squad && squad->idx == param.squadSchema->idx; });
    if (current != squads.end()) std::rotate(squads.begin(), current, squads.end());
    const auto next = std::ranges::find_if(squads, [&](const auto& squad) {
        return squad && !SquadSchemaUtil::IsEmptySquad(*squad) && !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, usedActors);
    });
    return next == squads.end() ? nullptr : *next;
}

}  // namespace

bool ReportViewContextRetryUtil::HasAdventureTries(const ReportViewParam& param, const WorldPointSchema& pointSchema,
                                                   const WorldPointData& pointData) {
    const AdventureSchema& road = *Session::Instance().Team().adventure;
    return StageBalanceData::IsRepeatStage(param.stageData->stageId) || pointData.maxDailyBattleCnt <= 0 ||
           WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(road, pointSchema, TimeUtil::GetCurrentServerTick()) > 0;
}

bool ReportViewContextRetryUtil::RetryAdventureStage(const ReportViewParam& param, const WorldPointSchema& pointSchema,
                                                     const WorldPointData& pointData) {
    if (!param.squadSchema) return false;
    const StageData& stage = *param.stageData;
    if (!HasAdventureTries(param, pointSchema, pointData)) return Refuse("code.uiadventureentrypopup.11");
    if (!StartBattleCommonUtil::CheckEnergy(1, stage, pointData.uid)) return OfferEnergy();
    if (!HasRoomFor(stage)) return false;
    StartAdventureBattleUtil::StartAdventure(pointData.uid, stage, param.squadSchema->idx, param.questObjectiveTargetContext.get(),
                                             param.doContinuousBattle, param.battleViewOutput, nullptr, param.cutsceneOnVictoryParam);
    return true;
}

bool ReportViewContextRetryUtil::RetryMissionStage(const ReportViewParam& param, const Ptr<MissionSchema>& missionSchema,
                                                   const MissionData& missionData, int32_t missionDegree) {
    using Start = StartMissionBattleUtil;
    if (!param.squadSchema) return false;
    if (!Start::CheckRemainedMissionBattleCnt(1, *missionSchema)) return Refuse("code.reportviewcontextmission.1");
    if (!Start::CheckMissionPlayable(*missionSchema, missionDegree, true)) return false;
    if (!Start::CheckEnergy(missionSchema->type, missionDegree)) return OfferEnergy();
    if (!HasRoomFor(*param.stageData)) return false;
    if (missionDegree < int32_t(missionData.gotchaDatasByDegree.size()))
        for (const auto& box : missionData.gotchaDatasByDegree[size_t(missionDegree)])
            if (box && !HasRoomFor(*box)) return false;

    Ptr<SquadSchema> squad = param.squadSchema;
    if (param.doContinuousBattle && missionData.useMultiSquad && missionData.cantUseUsedActors && !param.squadSchemas.empty()) {
        squad = NextSquad(param, missionSchema->usedActorIds);
        if (!squad) return Refuse("code.reportviewcontextretryutil.1");
    }
    Start::StartMission(*param.stageData, missionSchema, squad->idx, param.doContinuousBattle, param.battleViewOutput,
                        missionData.setType == int32_t(MissionSetType::Advent) || missionData.setType == int32_t(MissionSetType::Event));
    return true;
}

}  // namespace game
