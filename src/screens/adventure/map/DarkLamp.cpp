#include "screens/adventure/map/DarkLamp.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/map/NextLamp.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/parts/camp/CompanionNews.h"
#include "screens/team/SquadUtil.h"
#include "text/Localizer.h"

namespace game {

namespace {

/// The story has come so far, in the main areas and beside them.
bool IsToldNow(const WorldPointData& point, bool isMainToo) {
    const auto relations = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(point.uid);
    return std::ranges::any_of(relations, [isMainToo](const WorldPointRelation& relation) {
        if (!relation.quest || (!isMainToo && relation.quest->Group().Data().type == QuestGroupData_Type::MainQuest)) return false;
        const QuestStateType state = relation.quest->GetState();
        return state == QuestStateType::Ready || state == QuestStateType::InProgress;
    });
}

const WorldPointData* FindHardest(int32_t except, bool isMainToo) {
    const TeamSchema& team = Session::Instance().Team();
    const AdventureSchema* road = team.adventure.get();
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!road || !road->GetWorldData() || !stages || !AdventureMainSystem::HasInstance()) return nullptr;
    const WorldPointData* best = nullptr;
    int32_t most = 0;
    for (const Ptr<WorldPointData>& point : road->GetWorldData()->points) {
        if (point->pointType != WorldPointType::Field || point->isSubPoint || point->uid == except || point->locked) continue;
        const StageData* stage = stages->FindStageData(point->stageId);
        if (!stage || WorldSchemaBaseUtil::IsWorldPointCleared(road->GetWorldPoint(point->uid).get()) || team.level < point->reqTeamLevel ||
            !IsToldNow(*point, isMainToo))
            continue;
        const int32_t squad = SquadUtil::GetSquadIdxByStageData(*stage);
        const int32_t asked = SuggestedTeamBattlePowerCalculator::Calc(squad, *stage);
        if (asked <= most || asked > team.CalcSquadBattlePower(squad)) continue;
        most = asked;
        best = point.get();
    }
    return best;
}

/// More isn't read in passing.
String FirstSentence(const String& tale) {
    const std::string_view words = tale.View();
    const size_t end = words.find(". ");
    return end == std::string_view::npos ? tale : String(std::string(words.substr(0, end + 1)));
}

const Fills kew([] {
    CompanionNews::latest = []() -> CompanionNews {
        const WorldPointData* lamp = DarkLamp::FindBesideTheStory();
        const NextLamp next = lamp ? NextLamp() : NextLamp::Find();
        if (!lamp && !next.point) return {};
        return {lamp ? Localizer::LTFormat("ui.hub.darklamp", StageDescTool::BuildWorldAreaName(lamp->areaId))
                     : Localizer::LTFormat("ui.hub.nextlamp", FirstSentence(next.Tale())),
                [uid = (lamp ? lamp : next.point)->uid] {
                    UIAdventureEntryPopup::Show(Session::Instance().Team().adventure->GetWorldPoint(uid), nullptr);
                }};
    };
});

}  // namespace

const WorldPointData* DarkLamp::Find(int32_t except) { return FindHardest(except, true); }
const WorldPointData* DarkLamp::FindBesideTheStory() { return FindHardest(0, false); }

}  // namespace game
