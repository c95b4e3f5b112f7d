/*
 * Builds the adventure's map and judges how far a team has come on it. WorldData answers from an
 * index of its points by uid, area and order; WorldSchemaBase sets that against the team's own
 * point records to tell which orders and areas are cleared, and from this whether a point may be
 * entered. SubQuest and Repeat points can be found by uid but count for no order. A new adventure
 * needs its world data set before its point records are made.
 */
#include "account/adventure/WorldMap.h"

#include <algorithm>
#include <climits>
#include <map>
#include <set>
#include <stdexcept>

#include "account/adventure/AdventureCoreData.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/Rows.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Those points alone that open one after the other.
struct WorldData::PointIndex {
    // These pointers own nothing and hold only while the world's points stay where they are.
    Dict<int32_t, const WorldPointData*> byUid;
    std::map<int32_t, std::map<int32_t, std::vector<const WorldPointData*>>> areas;  // by area and order
    std::set<int32_t> areaIds;                                                       // of all points

    const std::map<int32_t, std::vector<const WorldPointData*>>* Area(int32_t areaId) const {
        const auto found = areas.find(areaId);
        return found == areas.end() ? nullptr : &found->second;
    }
    std::span<const WorldPointData* const> Points(int32_t areaId, int32_t order) const {
        const auto* area = Area(areaId);
        // Without an area, the empty iterator only gives found a type. The test for area comes
        // first below, so it is never compared.
        const auto found = area ? area->find(order) : decltype(area->end())();
        if (!area || found == area->end()) return {};
        return found->second;
    }
};

const WorldData::PointIndex& WorldData::Index() const {
    return index.Get([this] {
        PointIndex all;
        ForEachWorldPointData([&](const WorldPointData& point) {
            all.byUid.Add(point.uid, &point);
            all.areaIds.insert(point.areaId);
            // If these two kinds got in, the last order's size would include them while
            // GetClearedPointNumInArea leaves them out, and an area whose last order held one
            // could never be cleared.
            if (point.pointType != WorldPointType::SubQuest && point.pointType != WorldPointType::Repeat)
                all.areas[point.areaId][point.openOrder].push_back(&point);
        });
        return all;
    });
}

const WorldPointData* WorldData::GetWorldPointData(int32_t uid) const { return Index().byUid.ValueOf(uid); }
// Links are kept with the smaller uid first, so 7 and 3 find the same link as 3 and 7.
const WorldLinkData* WorldData::GetWorldLinkData(int32_t uidA, int32_t uidB) const {
    for (const Ptr<WorldLinkData>& link : links)
        if (link && link->pointUidMin == std::min(uidA, uidB) && link->pointUidMax == std::max(uidA, uidB)) return link.get();
    return nullptr;
}
const WorldCurveData* WorldData::GetWorldCurveData(int32_t uid) const { return FindRow(curves, &WorldCurveData::uid, uid); }

// Where several points share the order, this is the first in the order of the world's points.
const WorldPointData* WorldData::GetWorldPointDataByAreaIdAndOpenOrder(int32_t areaId, int32_t openOrder) const {
    const auto points = Index().Points(areaId, openOrder);
    return points.empty() ? nullptr : points[0];
}
int32_t WorldData::GetPointNumInArea(int32_t areaId) const {
    int32_t count = 0;
    if (const auto* area = Index().Area(areaId))
        for (const auto& [order, points] : *area) count += int32_t(points.size());
    return count;
}
// Returns how many points share the last order. For an unknown area it returns 0 and leaves
// openOrder as the caller set it.
int32_t WorldData::GetLastPointOpenOrderInArea(int32_t areaId, int32_t& openOrder) const {
    const auto* area = Index().Area(areaId);
    if (!area) return 0;
    // An area enters the index only together with a point, so there is a last entry to read.
    openOrder = area->rbegin()->first;
    return int32_t(area->rbegin()->second.size());
}
// The order itself needn't exist. With orders 0, 1 and 3, both 2 and 3 lead back to 1, and 0 gives
// -1 for none.
int32_t WorldData::GetPrevOrder(int32_t areaId, int32_t order) const {
    const auto* area = Index().Area(areaId);
    if (!area) return -1;
    const auto at = area->lower_bound(order);
    return at == area->begin() ? -1 : std::prev(at)->first;
}
// The counterpart upwards: with orders 0, 1 and 3, 1 leads to 3, and 3 gives INT_MAX.
int32_t WorldData::GetNextOrder(int32_t areaId, int32_t order) const {
    const auto* area = Index().Area(areaId);
    if (!area) return INT_MAX;
    const auto at = area->upper_bound(order);
    return at == area->end() ? INT_MAX : at->first;
}
List<int32_t> WorldData::GetAreaIds() const { return {Index().areaIds.begin(), Index().areaIds.end()}; }
// True also for an area that has only SubQuest or Repeat points, although the functions about
// orders don't know such an area.
bool WorldData::HasAreaId(int32_t areaId) const { return Index().areaIds.contains(areaId); }

// ---- how far a team has come ----

/// Other worlds than the adventure's have no orders.
static const WorldData& Orders(const WorldSchemaBase& world) {
    if (world.type != 0) throw std::logic_error("only the adventure's world has points that open in order");
    // A world without data is treated as an empty one, so callers find no points and needn't check
    // for null.
    static const WorldData nowhere;
    return world.GetWorldData() ? *world.GetWorldData() : nowhere;
}

Ptr<WorldPointSchema> WorldSchemaBase::GetWorldPoint(int32_t pointUid) const {
    return FindRecord(points, &WorldPointSchema::pointUid, pointUid);
}

int32_t WorldSchemaBase::GetClearedPointNumInArea(int32_t areaId, int32_t openOrder) const {
    int32_t count = 0;
    Orders(*this).ForEachWorldPointData([&](const WorldPointData& data) {
        if (data.areaId != areaId || data.openOrder != openOrder || data.pointType == WorldPointType::SubQuest ||
            data.pointType == WorldPointType::Repeat)
            return;
        const Ptr<WorldPointSchema> point = GetWorldPoint(data.uid);
        // Adds 1 or 0. A point without a record counts as not cleared, and only the rank of degree
        // 0 matters.
        count += point && WorldSchemaBaseUtil::IsWorldPointCleared(data, point->GetRank(0));
    });
    return count;
}
// Looks at the last order alone, since its points open only once the order before is cleared. An
// area without orders is never cleared.
bool WorldSchemaBase::IsAreaCleared(int32_t areaId) const {
    int32_t lastOrder = 0;
    const int32_t count = Orders(*this).GetLastPointOpenOrderInArea(areaId, lastOrder);
    return count > 0 && GetClearedPointNumInArea(areaId, lastOrder) >= count;
}
// An order without points counts as cleared, as 0 of 0, unlike an area without points.
bool WorldSchemaBase::IsOrderCleared(int32_t areaId, int32_t order) const {
    int32_t count = 0;
    Orders(*this).ForEachWorldPointData([&](const WorldPointData& data) {
        count += data.areaId == areaId && data.openOrder == order && data.pointType != WorldPointType::SubQuest &&
                 data.pointType != WorldPointType::Repeat;
    });
    return GetClearedPointNumInArea(areaId, order) >= count;
}
bool WorldSchemaBase::IsPrevOrderCleared(int32_t areaId, int32_t order) const {
    const int32_t before = Orders(*this).GetPrevOrder(areaId, order);
    return before != -1 && IsOrderCleared(areaId, before);
}

bool WorldSchemaBase::CanEnterToPoint(const TeamSchema* team, int32_t pointUid) const {
    const WorldPointData* point = worldData ? worldData->GetWorldPointData(pointUid) : nullptr;
    if (!point || point->locked) return false;
    // Without a team only the map is asked: the point exists and isn't locked.
    if (!team) return true;
    if (team->level < point->reqTeamLevel) return false;
    // Called for its exception alone, so that a world of another type fails here even when none of
    // the tests below would ask for orders.
    Orders(*this);
    // Area 5 needs area 4 cleared, while areas up to 1 need none. A gap in the numbering keeps the
    // area behind it shut, because a missing area is never cleared.
    if (point->areaId >= 2 && !IsAreaCleared(point->areaId - 1)) return false;
    // Asked from order 1 on, because a first order has none before it and IsPrevOrderCleared would
    // refuse it.
    if (point->openOrder >= 1 && !IsPrevOrderCleared(point->areaId, point->openOrder)) return false;
    // Order -1 marks points that open last, once the whole area is cleared.
    return point->openOrder != -1 || IsAreaCleared(point->areaId);
}

bool WorldSchemaBaseUtil::IsWorldPointCleared(const WorldPointSchema* point) {
    WorldPointData data;
    if (point) data.pointType = WorldPointType(point->type);
    return point && IsWorldPointCleared(data, point->GetRank(0));
}

int32_t WorldSchemaBaseUtil::GetRemainedDailyBattleCnt(const WorldSchemaBase& world, const WorldPointSchema& point, int64_t now) {
    const WorldPointData* data = world.GetWorldData() ? world.GetWorldData()->GetWorldPointData(point.pointUid) : nullptr;
    if (!data) return 0;
    if (data->maxDailyBattleCnt <= 0) return INT_MAX;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const Ptr<PlanSchema> plan = stages && stages->adventureData ? stages->adventureData->worldPointResetPlan : nullptr;
    // A count from an earlier period is ignored here but not reset. With a limit of 3 and 3
    // battles fought, 0 remain in the same period and 3 in the next.
    const bool isNewPeriod = point.lastBattleTime < PlanSchemaUtil::GetPeriodStart(plan, now);
    return data->maxDailyBattleCnt - (isNewPeriod ? 0 : point.dailyBattleCnt);
}

Ptr<WorldData> WorldProcessor::CreateWorldData(const List<Ptr<WorldPointData>>& points) {
    const auto world = std::make_shared<WorldData>();
    world->points = points;
    // Only a default: CreateNewAdventure moves the start to the first Field point.
    if (!points.empty()) world->startPointUid = points[0]->uid;
    return world;
}

void WorldProcessor::SetupPoints(WorldSchemaBase& world) {
    if (!world.GetWorldData()) return;
    world.GetWorldData()->ForEachWorldPointData([&](const WorldPointData& data) {
        const auto point = std::make_shared<WorldPointSchema>();
        point->pointUid = data.uid;
        point->type = int32_t(data.pointType);
        world.points.push_back(point);
    });
}

Ptr<AdventureSchema> WorldProcessor::CreateNewAdventure(const AdventureCoreData& story) {
    const auto world = CreateWorldData(story.pointDatas);
    const auto first = std::ranges::find_if(story.pointDatas, [](const auto& point) { return point->pointType == WorldPointType::Field; });
    // Checked before first and areaDatas[0] are used, as neither may be read when its list has
    // nothing to offer.
    if (first == story.pointDatas.end() || story.areaDatas.empty()) throw std::runtime_error("the story has no place to begin");
    world->startPointUid = (*first)->uid;

    const auto adventure = std::make_shared<AdventureSchema>();
    adventure->SetWorldData(world);
    // Comes after SetWorldData, since without world data it returns and adds no records.
    SetupPoints(*adventure);
    static constexpr int32_t FirstCompanion = 49;
    const AreaData& start = story.areaDatas[0];
    adventure->play = std::make_shared<AdventurePlaySchema>();
    adventure->play->areaId = start.areaId;
    adventure->play->x = start.startX;
    adventure->play->z = start.startZ;
    adventure->play->rot = 180;
    adventure->play->memberRaceVars = {FirstCompanion};
    return adventure;
}

}  // namespace game
