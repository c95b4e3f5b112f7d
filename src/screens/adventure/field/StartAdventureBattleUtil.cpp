#include "screens/adventure/field/StartAdventureBattleUtil.h"

#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "server/requests/AdventureRequests.h"
#include "ui/ViewLoader.h"

namespace game {

void StartAdventureBattleUtil::StartAdventure(int32_t pointUid, const StageData& stage, int32_t squadIdx,
                                              const QuestObjectiveTargetContext* context, bool doContinuousBattle,
                                              const Ptr<BattleViewOutput>& output, Func<void()> agreed) {
    const auto feature = std::make_shared<AdventureBattleParam>();
    feature->worldPointUid = pointUid;
    if (context) feature->questObjectiveTargetContext = *context;
    feature->storedRepeatEntities = AdventureMainSystem::Instance().EntityManager().RepeatEntities;
    const auto param = std::make_shared<BattleViewParam>();
    param->contentsType = BattleContentsType::Adventure;
    param->stageData = BattleViewParam::StageOf(stage.stageId);
    param->modeType = GameModeType(stage.stageType);
    param->squadIdx = squadIdx;
    param->doContinuousBattle = doContinuousBattle;
    param->battleViewOutput = output;
    param->feature = feature;

    GameRequest::StartAdventureBattle::Request({pointUid, stage.stageId}, [=](GameResponseType type, const auto& answer) {
        const WorldPointData* point =
            AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(pointUid) : nullptr;
        if (type != GameResponseType::OK || !point) return false;
        const Ptr<WorldPointSchema> record = Session::Instance().Team().adventure->GetWorldPoint(pointUid);
        if (answer->point && record) record->CopyFrom(*answer->point, false);
        param->battleSeed = answer->battleSeed;
        param->levelSceneNames = {point->levelSceneName};
        param->customLayoutId = point->customLayoutId;
        if (agreed) agreed();
        UISoundTable::PlaySound(UISoundType::BattleStart);
        ViewLoader& loader = ViewLoader::Instance();
        const auto unasked = std::make_shared<ViewLoaderParam>();
        unasked->ignoreCheckCurrentViewToBackOrPush = true;
        if (loader.CurrentViewType() == ViewType::ReportView) loader.ChangeCurrent(ViewType::BattleView, param, unasked);
        else loader.Push(ViewType::BattleView, param, unasked);
        return true;
    });
}

}  // namespace game
