/*
 * Prepares the parameters of an adventure battle, asks the server to begin it and opens the battle
 * view from the answer. What the caller knows goes into the param before the request; the seed,
 * the support buffs and the point's scene and layout are added in the reply. The reply handler
 * holds both shared pointers, so they outlive the call. If the point can't be found when the reply
 * comes, the caller's callback doesn't run and no view opens.
 */
#include "screens/adventure/field/StartAdventureBattleUtil.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "server/AskServer.h"
#include "server/requests/AdventureRequests.h"
#include "ui/ViewLoader.h"

namespace game {

/// The scene that the lamp's people have behind the way into its battle.
static Ptr<BattleViewParam> CutsceneOfVictory(int32_t pointUid) {
    const auto isOf = [](EntityActionType type) { return [type](const EntityActionData& action) { return action.type == type; }; };
    for (const WorldPointRelation& relation : AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(pointUid))
        for (const EntityBehaviorData& behavior : relation.entity->Data().behaviors) {
            const auto way = std::ranges::find_if(behavior.actions, isOf(EntityActionType::ShowAdventureEntryPopup));
            // The first entry popup of a behavior decides: if it leads to another point, the
            // behavior is passed over.
            if (way == behavior.actions.end() || way->refWorldPointUid != pointUid) continue;
            const auto scene = std::ranges::find_if(behavior.actions, isOf(EntityActionType::ShowCutscene));
            // Order within the behavior matters: [popup, cutscene] gives the scene, [cutscene,
            // popup] gives null. The search ends here either way, and later relations aren't
            // looked at.
            return scene < way || scene == behavior.actions.end()
                       ? nullptr
                       : AdventureEntityActionHandler::PrepareCutScene(scene->cutsceneSceneName, scene->cutsceneName, 0, false);
        }
    return nullptr;
}

void StartAdventureBattleUtil::StartAdventure(int32_t pointUid, const StageData& stage, int32_t squadIdx,
                                              const QuestObjectiveTargetContext* context, bool doContinuousBattle,
                                              const Ptr<BattleViewOutput>& output, Func<void()> agreed, Ptr<BattleViewParam> cutscene) {
    const auto feature = std::make_shared<AdventureBattleParam>();
    feature->worldPointUid = pointUid;
    if (context) feature->questObjectiveTargetContext = *context;
    // Taken before the request, so it keeps the repeat entities as they stood when the battle was
    // asked for.
    feature->storedRepeatEntities = AdventureMainSystem::Instance().EntityManager().RepeatEntities;
    const auto param = std::make_shared<BattleViewParam>();
    param->contentsType = BattleContentsType::Adventure;
    param->stageData = BattleViewParam::StageOf(stage.stageId);
    param->modeType = GameModeType(stage.stageType);
    param->squadIdx = squadIdx;
    param->doContinuousBattle = doContinuousBattle;
    param->battleViewOutput = output;
    param->feature = feature;

    // Slot i is paired with predefined hero i, and the shorter list ends the pairing: with five
    // slots and three heroes, slots 3 and 4 get no extra ops.
    if (stage.squadConstraint && squadIdx == SquadSchema::PredefinedSquadIdx) {
        const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
        const auto& heroes = stage.squadConstraint->predefinedActorDatas;
        for (size_t i = 0; squad && i < squad->slots.size() && i < heroes.size(); ++i)
            if (!heroes[i]->extraOps.empty()) param->actorBuffOpsMap[squad->slots[i]->actorId] = heroes[i]->extraOps;
    }

    AskServer<GameRequest::StartAdventureBattle>({pointUid, stage.stageId}, [=](const auto& answer) {
        // The system may be gone by the time the reply comes, so it is tested first and the point
        // is looked up afresh.
        const WorldPointData* point =
            AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().GetWorldPointData(pointUid) : nullptr;
        if (!point) return;
        const Ptr<WorldPointSchema> record = Team().adventure->GetWorldPoint(pointUid);
        if (answer.point && record) record->CopyFrom(*answer.point, false);
        // A scene from the caller wins. Without one, a nonzero rank leaves the pointer null, and a
        // missing record or rank 0 looks up the point's own. The record is updated above, before
        // its rank is read.
        feature->cutsceneOnVictory = cutscene || (record && record->GetRank(0) != 0) ? cutscene : CutsceneOfVictory(pointUid);
        if (const Ptr<RozoSupportSchema>& support = Team().support) {
            const auto kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(*point));
            // One reading of the clock serves both calls, so buffs and flag can't disagree over a
            // support that runs out in between.
            const int64_t now = Now();
            param->teamBuffOps = RozoSupportBuffUtil::GetApplicableActorBuffOps(*support, kind, now);
            feature->hadSupport = RozoSupportBuffUtil::IsApplicableSupport(*support, kind, now);
        }
        param->battleSeed = answer.battleSeed;
        param->levelSceneNames = {point->levelSceneName};
        param->customLayoutId = point->customLayoutId;
        if (agreed) agreed();
        UISoundTable::PlaySound(UISoundType::BattleStart);
        ViewLoader& loader = ViewLoader::Instance();
        // Coming from a report, the battle takes that view's place; otherwise it is pushed on top
        // of the current view.
        if (loader.CurrentViewType() == ViewType::ReportView) loader.ChangeCurrent(ViewType::BattleView, param, Unasked());
        else loader.Push(ViewType::BattleView, param, Unasked());
    });
}

}  // namespace game
