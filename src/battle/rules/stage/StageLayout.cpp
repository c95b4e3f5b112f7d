/*
 * Sorts the markers found below the layout's object into one list per kind and answers questions
 * about places from those lists. Init fills the lists and the guid map and the other methods leave
 * both as they are, so before Init they find nothing. The lists keep the order in which the tree
 * was walked, but spawn points are sorted again by group; Preload, GetNextCenterOfSpawnPoints and
 * GetCeremonyPosition lean on that order. Many lookups run through the small templates AllOf,
 * FirstOf and NearestOf, which pass over empty references and give null or an empty vector when
 * nothing fits.
 */
#include "battle/rules/stage/StageLayout.h"

#include <algorithm>
#include <limits>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/StageTrigger.h"
#include "core/MersenneTwister.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(StageLayout, modeType, customLayoutId)

void StageLayout::Init() {
    std::vector<Component*> all;
    Object().GetAllInChildren(all);
    // The returned pointer doubles as the answer to "was it of this kind", which the fold below
    // needs.
    const auto add = []<class T>(Markers<T>& markers, Component* component) {
        T* marker = dynamic_cast<T*>(component);
        if (marker) markers.push_back(marker);
        return marker;
    };
    for (Component* component : all) {
        // The || stops at the first list whose type fits, so a component lands in one list at
        // most; if it could fit two, the order of the types in the tuple decides.
        std::apply([&](auto&... markers) { (add(markers, component) || ...); }, _markers);
        if (auto* trigger = dynamic_cast<StageTrigger*>(component)) trigger->Init();
        if (auto* escort = dynamic_cast<EscortPoint*>(component)) escort->Init();
    }
    auto& points = std::get<Markers<SpawnPoint>>(_markers);
    // Runs before the sort, so the first with a given guid is the first in the tree and not the
    // one with the lowest group.
    for (const auto& point : points)
        if (Ref<SpawnPoint>& known = _spawnPointGuIdMap[point->guid]; !known) known = point;  // the first keeps a number given twice
    // Later code takes the first and last spawn points for those of the lowest and highest group.
    // The points are set up in this order too.
    engine::Sort(points, [](const auto& a, const auto& b) { return a->groupId < b->groupId; });
    for (const auto& point : points) point->Init();
    for (const auto& group : All<StageSubGoalGroup>()) group->Init();
    for (const auto& point : All<MinionSpawnPoint>()) point->Init();
}

// Counts for each figure how many to keep ready, then hands the totals over in one go. Spawn
// points and minion points are counted by different rules, and the larger result wins.
void StageLayout::Preload() const {
    const BattleRandom::Aside aside;  // whether figures are kept ready must not change the battle
    Dict<int64_t, int32_t> wanted;    // by race and costume
    std::optional<int32_t> first;
    for (const auto& point : SpawnPoints()) {
        if (!point || point->IsExpired()) continue;
        // The points are sorted by group, so this is the lowest group with an unexpired point that
        // isn't a chest.
        if (!first && point->spawnType != SpawnType::Chest) first = point->groupId;
        for (const Ptr<SpawnUnitData>& unit : point->GetSpawnUnitDatas()) {
            // Packs both numbers into one key: costume 2 and race 5 give 2 << 32 | 5, and the last
            // loop gets 5 back from the low half and 2 from the high half.
            int32_t& count = wanted[int64_t(unit->costumeType) << 32 | unit->raceType];
            // If the first group sends a figure three times and a later one twice, the count stays
            // 3. A figure that only later groups send stays at 1, however often it comes.
            if (count == 0 || point->groupId == first) ++count;
        }
    }
    for (const auto& point : All<MinionSpawnPoint>())
        for (const auto& action : point->actions) {
            Dict<int64_t, int32_t> group;  // as many as come at a time
            for (const Ptr<SpawnUnitData>& unit : point->GetSpawnUnitDatas(action))
                ++group[int64_t(unit->costumeType) << 32 | unit->raceType];
            // The larger number, not the sum: with 3 wanted so far and a minion action that sends
            // 5, 5 are kept ready.
            for (const auto& [figure, count] : group) wanted[figure] = std::max(wanted[figure], count);
        }
    for (const auto& [figure, count] : wanted) ModelLoader::Instance().PreloadForBattle(int32_t(figure), int32_t(figure >> 32), count);
}
void StageLayout::ActivateSpawnPointsOnStart() const {
    for (const auto& point : SpawnPoints())
        if (point) point->ActivateOnStart();
}
void StageLayout::LateInitOnStartBattle() const {
    for (const auto& trigger : All<StageTrigger>())
        if (trigger) trigger->LateInitOnStartBattle();
}

namespace {

constexpr auto Any = [](const auto&) { return true; };

// Keeps the order of the list. The result holds plain pointers, which don't notice when a marker
// is destroyed later.
template <class T, class Fits>
std::vector<T*> AllOf(const Markers<T>& markers, Fits fits) {
    std::vector<T*> found;
    for (const Ref<T>& marker : markers)
        if (marker && fits(*marker)) found.push_back(marker.Get());
    return found;
}
template <class T, class Fits>
T* FirstOf(const Markers<T>& markers, Fits fits) {
    for (const Ref<T>& marker : markers)
        if (marker && fits(*marker)) return marker.Get();
    return nullptr;
}
template <class T>
T* WithId(const Markers<T>& markers, int32_t id) {
    return FirstOf(markers, [id](const T& marker) { return marker.id == id; });
}
// Guid 0 means no marker. Without the test it would find the first marker whose guid was left at
// 0.
template <class T>
T* WithGuid(const Markers<T>& markers, int32_t guid) {
    return guid ? FirstOf(markers, [guid](const T& marker) { return marker.guid == guid; }) : nullptr;
}
template <class T>
T* NearestOf(std::span<const Ref<T>> markers, Vec3 position) {
    T* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const Ref<T>& marker : markers) {
        // An empty reference gets the least distance so far and therefore fails the next test. As
        // that test is >=, the first of two equally near markers is kept.
        const float distance = marker ? MathHelper::Distance2D(marker->Object().Position(), position) : least;
        if (distance >= least) continue;
        least = distance;
        nearest = marker.Get();
    }
    return nearest;
}

}  // namespace

// ---- where somebody begins ----

StartPoint* StageLayout::GetFirstStartPoint() const { return FirstOf(All<StartPoint>(), Any); }
StartPoint* StageLayout::GetStartPointWithId(int32_t id) const { return WithId(All<StartPoint>(), id); }
StartPoint* StageLayout::GetStartPointWithTeamFlag(TeamFlagType teamFlag, int32_t id) const {
    return FirstOf(All<StartPoint>(), [=](const StartPoint& point) { return point.teamFlag == teamFlag && point.id == id; });
}
StartPoint* StageLayout::GetStartPointWithType(StartPointType type) const {
    return FirstOf(All<StartPoint>(), [type](const StartPoint& point) { return point.startType == type; });
}
std::vector<StartPoint*> StageLayout::GetAllStartPointsWithTeamFlag(TeamFlagType teamFlag) const {
    return AllOf(All<StartPoint>(), [teamFlag](const StartPoint& point) { return point.teamFlag == teamFlag; });
}
std::optional<std::vector<StartPoint*>> StageLayout::GetRandomStartPointsWithTeamFlag(TeamFlagType teamFlag, size_t count) const {
    // This counts the points of all sides, so fewer than `count` can come back: with 2 of this
    // side, 2 of another and a count of 3, the test passes and the 2 of this side are returned.
    if (All<StartPoint>().size() < count) return std::nullopt;
    std::vector<StartPoint*> points = GetAllStartPointsWithTeamFlag(teamFlag);
    // The whole side is shuffled before the cut, so that each of its points can be among those
    // kept. The draws come from the shared generator.
    Shuffle(MersenneTwister::Instance(), points);
    points.resize(std::min(points.size(), count));
    return points;
}

// ---- where enemies come from ----

bool StageLayout::HasSpawnPoint() const {
    // The found pointer turns into the answer. A point that is switched off doesn't count, even if
    // it hasn't expired.
    return FirstOf(SpawnPoints(), [](const SpawnPoint& point) { return point.Object().ActiveSelf() && !point.IsExpired(); });
}
bool StageLayout::HasCreateNpcActorPoint() const {
    return FirstOf(All<CreateActorPoint>(), [](const CreateActorPoint& point) {
        return point.Object().ActiveSelf() && point.actorType == ActorType::Npc && !point.IsExpired();
    });
}
void StageLayout::DeactivateAllSpawnPoints() const {
    for (SpawnPoint* point : AllOf(SpawnPoints(), Any)) point->Deactivate();
}
// Averages the unexpired points that share the group of the first unexpired one, wherever they
// stand in the span. With x = 2 and x = 4 in group 1 and more points in group 2, the middle lies
// at x = 3. In a span that isn't sorted, the first usable point still decides the group, not the
// lowest number.
std::optional<Vec3> StageLayout::GetNextCenterOfSpawnPoints(std::span<const Ref<SpawnPoint>> points) {
    Vec3 sum;
    int32_t count = 0, group = 0;
    for (const Ref<SpawnPoint>& point : points) {
        if (!point || point->IsExpired()) continue;
        if (count == 0) group = point->groupId;
        if (point->groupId != group) continue;
        sum = sum + point->Object().Position();
        ++count;
    }
    return count ? std::optional(sum * (1 / float(count))) : std::nullopt;
}

// ---- the way ----

bool StageLayout::FindWayPointPath(std::span<const Ref<WayPoint>> points, Vec3 source, std::vector<Vec3>& path) {
    constexpr float Reached = 1, LongestLead = 3;
    const WayPoint* nearest = NearestOf(points, source);
    if (!nearest) return false;
    // Cleared only now, so that a false answer leaves the caller's path untouched.
    path.clear();
    const auto place = [&](size_t index) { return points[index]->Object().Position(); };
    size_t next = size_t(std::ranges::find(points, nearest, &Ref<WayPoint>::Get) - points.begin());
    // Close enough counts as reached, and the way goes on from the next point. If this was the
    // last one, the path stays empty and the answer is still true.
    if (MathHelper::Distance2D(place(next), source) <= Reached) ++next;
    if (next + 1 < points.size()) {
        // Not back to a point that lies beside the way, but onto the way a little ahead.
        const Vec3 from = place(next), to = place(next + 1), ahead = to - source;
        // A third of the way to the following point, but 3 at most. With points at x = 0, 10 and
        // 20 on z = 0 and a source at x = 4, z = 3, `ahead` is (6, -3), a third of it leads to x =
        // 6, z = 2, and the closest place on the line is x = 6. The path becomes 6, 10, 20,
        // without the point at 0.
        const float lead = std::min(LongestLead, Length(ahead) / 3);
        path.push_back(MathHelper::ClosestPointOnLine(from, to, source + Normalized(ahead) * lead));
        ++next;
    }
    // When `next` is already the last point, the block above is skipped and the path is that point
    // alone.
    for (; next < points.size(); ++next) path.push_back(place(next));
    return true;
}
bool StageLayout::HasKeepPointMode() const {
    // The flag of the first way point speaks for the whole layout; those on later ones are not
    // read.
    const WayPoint* first = FirstOf(All<WayPoint>(), Any);
    return first && first->keepPointMode;
}
WayPoint* StageLayout::GetEnemyCommonDefensePoint() const {
    return FirstOf(All<WayPoint>(), [](const WayPoint& point) { return point.wayType == WayPointType::EnemyCommon; });
}
WayPoint* StageLayout::GetFriendCommonDefensePoint() const {
    return FirstOf(All<WayPoint>(), [](const WayPoint& point) { return point.wayType == WayPointType::FriendCommon; });
}
WayPoint* StageLayout::GetFormationDefensePoint(IActor& actor) const {
    // Stays 0 for an actor without a group, or one whom the formation doesn't list, so such an
    // actor gets the first way point.
    size_t place = 0;
    if (actor.HasGroup()) {
        const auto& units = actor.Group().Formation().Units();
        const auto found = std::ranges::find_if(units, [&](const Formation::Unit& unit) { return unit.actor == &actor; });
        if (found != units.end()) place = size_t(found - units.begin());
    }
    // The third unit of the formation gets the third way point of the tree, and a unit beyond
    // their number gets null.
    return place < All<WayPoint>().size() ? All<WayPoint>()[place].Get() : nullptr;
}

// ---- other places ----

std::vector<DummyPoint*> StageLayout::GetDummyPointsWithKey(const String& key) const {
    return AllOf(All<DummyPoint>(), [&](const DummyPoint& point) { return point.key == key; });
}
DummyPoint* StageLayout::GetDummyPointWithKey(const String& key, int32_t id) const {
    const std::vector<DummyPoint*> found =
        AllOf(All<DummyPoint>(), [&](const DummyPoint& point) { return point.key == key && point.id == id; });
    return found.empty() ? nullptr : found.back();
}
DummyPoint* StageLayout::GetDummyPointWithId(int32_t id) const { return WithId(All<DummyPoint>(), id); }
CameraPoint* StageLayout::GetCameraPoint(size_t index) const {
    return index < All<CameraPoint>().size() ? All<CameraPoint>()[index].Get() : nullptr;
}
EscortPoint* StageLayout::GetEscortPoint() const { return FirstOf(All<EscortPoint>(), Any); }
GuildSquarePoint* StageLayout::GetGuildSquarePoint(int32_t id) const { return WithId(All<GuildSquarePoint>(), id); }
CapturePoint* StageLayout::GetNearestCapturePoint(Vec3 position) const {
    return NearestOf(std::span<const Ref<CapturePoint>>(All<CapturePoint>()), position);
}
SpawnPoint* StageLayout::FindSpawnPoint(int32_t guid) const {
    // Points with guid 0 are in the map as well, but 0 asks for none of them. A known guid also
    // gives null once its reference is empty.
    const Ref<SpawnPoint>* found = guid ? _spawnPointGuIdMap.Find(guid) : nullptr;
    return found ? found->Get() : nullptr;
}
SetActorAIPoint* StageLayout::FindSetActorAIPoint(int32_t guid) const { return WithGuid(All<SetActorAIPoint>(), guid); }
StageTrigger* StageLayout::FindTrigger(int32_t guid) const { return WithGuid(All<StageTrigger>(), guid); }
StageSubGoalGroup* StageLayout::FindSubGoalGroup(int32_t groupId) const {
    return FirstOf(All<StageSubGoalGroup>(), [groupId](const StageSubGoalGroup& group) { return group.groupId == groupId; });
}
std::optional<Vec3> StageLayout::GetCeremonyPosition() const {
    if (const CeremonyPoint* point = FirstOf(All<CeremonyPoint>(), Any)) return point->Object().Position();
    const std::vector<SpawnPoint*> points = AllOf(SpawnPoints(), Any);
    // Sorted by group, the last point belongs to the highest one, whether or not it has expired.
    return points.empty() ? std::nullopt : std::optional(points.back()->Object().Position());
}

// Looks at the triggers with a WaveStart condition for this wave and takes the longest delay plus
// sending time among the wave points they activate. A delay of 2 and 10 seconds of sending make
// 12, which beats a delay of 5 and 4 seconds. Triggers that are set off in turn aren't followed,
// and without a match the answer is 0.
float StageLayout::CalcWaveLength(int wave) const {
    using Trigger = StageTrigger;
    float longest = 0;
    for (const auto& trigger : All<Trigger>()) {
        const auto starts = [wave](const Trigger::TriggerCondition& condition) {
            return condition.type == Trigger::ConditionType::WaveStart && condition.intParameter == wave;
        };
        if (!trigger || std::ranges::none_of(trigger->conditions, starts)) continue;
        for (const Trigger::TriggerAction& action : trigger->actions) {
            const SpawnPoint* point = action.type == Trigger::ActionType::ActivateSpawnPoint ? action.GetObject<SpawnPoint>() : nullptr;
            if (point && point->spawnType == SpawnType::Wave) longest = std::max(longest, point->GetActivatingTimeLength() + action.delay);
        }
    }
    return longest;
}

}  // namespace game
