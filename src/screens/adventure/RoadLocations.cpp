// Stops of the road and the inn's quests, as places where things can be got.

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialQuestDescTool.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/inn/InnViewParam.h"
#include "screens/parts/economy/Locations.h"
#include "text/Localizer.h"
#include "ui/ViewType.h"

namespace game {
namespace {

using Places = LocationKind::Places;

// Null unless the record has its world data too; FindStop and LookAtStop rely on that and use
// GetWorldData() without another check.
const AdventureSchema* Road() {
    const AdventureSchema* road = Team().adventure.get();
    return road && road->GetWorldData() ? road : nullptr;
}

// ---- the road ----

/// The furthest stop that the player has behind him; without one the first that lies before him.
void FindStop(const LocationWish& wish, Places& places) {
    // A wish for something other than an item leaves the road null and so finds no stop.
    const AdventureSchema* road = wish.type == GameResourceType::Item ? Road() : nullptr;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!road || !stages || !stages->adventureData) return;

    std::vector<std::pair<int32_t, const WorldPointData*>> stops;  // by the order in which one comes there
    for (const auto& point : road->points) {
        const WorldPointData* stop = road->GetWorldData()->GetWorldPointData(point->pointUid);
        if (!stop || stop->pointType != WorldPointType::Field || stop->isSubPoint || stop->areaId > WorldDataDefines::LastNormalAreaId)
            continue;  // a battle for the inn or for a favour is no lamp, and belongs to its quest
        const StageData* stage = stages->FindStageData(stop->stageId);
        // The stop counts if what is wished for is among the rewards of its stage; a stop whose
        // stage has no row is passed over.
        if (!stage || !wish.IsIn(stage->rewardGens, false)) continue;
        const auto& areas = stages->adventureData->adventureAreaDatas;
        // What counts is the area's position in the list, not its id, since the list gives the
        // order of the journey.
        const auto area = std::ranges::find(areas, stop->areaId, [](const auto& data) { return data->areaId; });
        // The position of the area goes into the upper bits and the stop's order into the lower
        // 16. Order 5 in the area at position 2 gives 131077 and comes after order 40 at position
        // 1, which gives 65576. This holds while openOrder stays below 65536. An area that isn't
        // in the list counts as position 0.
        stops.emplace_back(stop->openOrder | int32_t(area == areas.end() ? 0 : area - areas.begin()) << 16, stop);
    }
    // The uid decides between equal keys, so the result doesn't depend on the order of the team's
    // points.
    std::ranges::sort(stops, {}, [](const auto& stop) { return std::pair(stop.first, stop.second->uid); });
    const auto isBehind = [&](const auto& stop) { return road->IsOrderCleared(stop.second->areaId, stop.second->openOrder); };
    // Searched from the back: with stops A and B cleared and C not, B is found. With none cleared,
    // A is added below. One place at most comes out of it.
    const auto last = std::find_if(stops.rbegin(), stops.rend(), isBehind);
    if (last != stops.rend()) LocationKind::Add(places, last->second->uid);
    else if (!stops.empty()) LocationKind::Add(places, stops.front().second->uid);
}

/// By the night that is told there.
String NameOf(const WorldPointData& stop) {
    // The first relation of the point that has a quest gives the name. Without one, or while the
    // story isn't set up, it is the name of the area.
    if (AdventureMainSystem::HasInstance())
        for (const WorldPointRelation& relation : AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(stop.uid))
            if (relation.quest) return QuestWords::Head(relation.quest->Data().name);
    return StageDescTool::BuildWorldAreaName(stop.areaId);
}

// Sets isUnlocked and whyNot before the lookups, so a point that the team or the data doesn't know
// still comes back with these two and nothing more.
LocationContext LookAtStop(const UILocationInfoSource& place) {
    LocationContext context;
    context.isUnlocked = true;
    context.whyNot = Localizer::LT("code.uilocationutil.1");
    const AdventureSchema* road = Road();
    const Ptr<WorldPointSchema> own = road ? road->GetWorldPoint(place.id) : nullptr;
    const WorldPointData* stop = road ? road->GetWorldData()->GetWorldPointData(place.id) : nullptr;
    if (!own || !stop) return context;
    context.name = NameOf(*stop);
    // A stop can be visited once its order is cleared; whether something can be won there today is
    // a separate question, answered by the battles left for the day.
    context.isActable = road->IsOrderCleared(stop->areaId, stop->openOrder);
    context.canGetNow = WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(*road, *own, Now()) > 0;
    // The uncleared stop is asked about first, so its text wins even when battles are left for the
    // day.
    context.desc = Localizer::LT(!context.isActable  ? "code.uilocationinfo.19"
                                 : context.canGetNow ? "code.uilocationinfo.18"
                                                     : "code.uilocationinfo.4");
    return context;
}

void GoToStop(const UILocationInfoSource& place, const LocationCallback& callback) {
    // The popup counts as a change of view. If none comes up the caller hears Fail, and the
    // callback itself may be empty.
    const bool isShown = UIAdventureEntryPopup::Show(Road()->GetWorldPoint(place.id), nullptr) != nullptr;
    if (callback) callback(isShown ? LocationResult::OkAndViewChange : LocationResult::Fail);
}

const LocationKind stops({.type = UILocationType::Adventure,
                          .order = 104,
                          .sprite = "Main_Icon_Camp_Explorer",
                          .isOnePlace = true,
                          .find = FindStop,
                          .look = LookAtStop,
                          .go = GoToStop});

// ---- the inn's quests ----

/// What its quests bring besides is drawn: until then it may be any of it.
bool Brings(const SpecialQuestPackData& pack, const SpecialQuestPackSchema* own, const LocationWish& wish) {
    const auto isIn = [&wish](const Ptr<SpecialQuestRewardData>& reward) { return wish.IsIn(reward->rewardGens); };
    const auto& all = pack.questRewardCandidates;
    // What the pack gives at its end is looked at first: by the team's record if there is one,
    // else by the row.
    if (wish.IsIn(own ? own->GetCompleteRewards(&pack) : pack.completeRewards)) return true;
    // Before the draw each candidate is possible, so one fitting candidate is enough. Afterwards
    // the drawn indexes decide: with 0 and 3 drawn, a fitting candidate 1 no longer counts. An
    // index that has no candidate is passed over.
    if (!own || own->gids.empty()) return std::ranges::any_of(all, isIn);
    return std::ranges::any_of(own->rewardIdxs, [&](int32_t drawn) { return all.At(drawn) && isIn(*all.At(drawn)); });
}

void FindQuests(const LocationWish& wish, Places& places) {
    const SpecialQuestManager* inn = wish.type == GameResourceType::Item ? SpecialQuestManager::Instance() : nullptr;
    if (!inn) return;
    // Read once, so that the packs are judged by the same moment.
    const int64_t now = Now();
    for (const auto& pack : inn->QuestPacks()) {
        const Ptr<SpecialQuestPackSchema> own = inn->GetQuestPackSchema(pack->questPackType);
        // A story that has been completed once is left out even while the inn still shows it.
        // Without a record it can't have been completed.
        const bool isToldOnce = pack->questPackCategory == int32_t(SpecialQuestPackCategory::Story) && own && own->completedCnt > 0;
        if (isToldOnce || !inn->GetQuestPackStatusInfo(pack->questPackType, now).isVisible) continue;
        if (Brings(*pack, own.get(), wish)) LocationKind::Add(places, pack->questPackType);
    }
}

LocationContext LookAtQuest(const UILocationInfoSource& place) {
    LocationContext context;
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    // Without the manager or a row for this pack the context goes back as it was made.
    if (!inn || !inn->GetQuestPackData(place.id)) return context;
    context.name = SpecialQuestDescTool::BuildName(place.id);
    context.unlockId = UnlockId::SpecialQuest;
    // Both flags follow the one unlock of the inn's quests; whether this pack can be accepted at
    // the moment goes into canGetNow instead.
    context.isUnlocked = context.isActable = UnlockDescTool::IsUnlocked(int32_t(UnlockId::SpecialQuest));
    context.canGetNow = inn->GetQuestPackStatusInfo(place.id, Now()).isAcceptable(true);
    // The lock is asked about first, so a locked inn never shows the text for a pack that could be
    // taken.
    context.desc = Localizer::LT(!context.isUnlocked ? "code.uilocationinfo.21"
                                 : context.canGetNow ? "code.uilocationinfo.18"
                                                     : "code.uilocationinfo.20");
    return context;
}

void GoToQuest(const UILocationInfoSource& place, const LocationCallback& callback) {
    const SpecialQuestPackData* pack = SpecialQuestManager::Instance()->GetQuestPackData(place.id);
    const auto param = std::make_shared<InnViewParam>();
    // The second argument tells the inn's view whether the pack is a story.
    param->OpenQuests(place.id, pack->questPackCategory == int32_t(SpecialQuestPackCategory::Story));
    UILocationUtil::GoToView(ViewType::InnView, param, callback);
}

const LocationKind quests({.type = UILocationType::SpecialQuest,
                           .order = 103,
                           .sprite = "Main_Icon_Camp_Inn",
                           .find = FindQuests,
                           .look = LookAtQuest,
                           .go = GoToQuest});

}  // namespace
}  // namespace game
