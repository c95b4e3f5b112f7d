#include "battle/rules/stage/StageLayout.h"

#include <algorithm>
#include <limits>

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/GameCharacterMaker.h"
#include "battle/rules/mind/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "core/MersenneTwister.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(HpBarType, None, Auto, Large, Small, Boss, BigBoss)
MEMBERS(SpawnPoint, guid, groupId, setId, spawnType, spawnCount, spawnDelay, radius, disableAI, hpBarType, aiTargetTactics)
MEMBERS(StageLayout, modeType, customLayoutId)

void StageLayout::Init() {
    const auto find = [this]<class T>(Markers<T>& markers) {
        std::vector<T*> found;
        Object().GetAllInChildren(found);
        markers.assign(found.begin(), found.end());
    };
    std::apply([&](auto&... markers) { (find(markers), ...); }, _markers);

    Markers<SpawnPoint> byGroup;
    for (const auto& point : SpawnPoints()) {
        if (Ref<SpawnPoint>& known = _spawnPointGuIdMap[point->guid]; !known) known = point;  // the first keeps a number given twice
        byGroup.insert(std::ranges::upper_bound(byGroup, point->groupId, {}, [](const auto& other) { return other->groupId; }), point);
    }
    std::get<Markers<SpawnPoint>>(_markers) = std::move(byGroup);
}

namespace {

constexpr auto Any = [](const auto&) { return true; };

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
template <class T>
T* WithGuid(const Markers<T>& markers, int32_t guid) {
    return guid ? FirstOf(markers, [guid](const T& marker) { return marker.guid == guid; }) : nullptr;
}
template <class T>
T* NearestOf(std::span<const Ref<T>> markers, Vec3 position) {
    T* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const Ref<T>& marker : markers) {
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
    if (All<StartPoint>().size() < count) return std::nullopt;
    std::vector<StartPoint*> points = GetAllStartPointsWithTeamFlag(teamFlag);
    Shuffle(MersenneTwister::Instance(), points);
    points.resize(std::min(points.size(), count));
    return points;
}

// ---- where enemies come from ----

SpawnPoint* StageLayout::NextSpawnPoint() const {
    return FirstOf(SpawnPoints(), [](const SpawnPoint& point) { return !point.IsDone() && !point.IsExpired(); });
}
bool StageLayout::HasSpawnPoint() const {
    return FirstOf(SpawnPoints(), [](const SpawnPoint& point) { return point.Object().ActiveSelf() && !point.IsExpired(); });
}
void StageLayout::DeactivateAllSpawnPoints() const {
    for (SpawnPoint* point : AllOf(SpawnPoints(), Any)) point->Deactivate();
}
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
    path.clear();
    const auto place = [&](size_t index) { return points[index]->Object().Position(); };
    size_t next = size_t(std::ranges::find(points, nearest, &Ref<WayPoint>::Get) - points.begin());
    if (MathHelper::Distance2D(place(next), source) <= Reached) ++next;
    if (next + 1 < points.size()) {
        // Not back to a point that lies beside the way, but onto the way a little ahead.
        const Vec3 from = place(next), to = place(next + 1), ahead = to - source;
        const float lead = std::min(LongestLead, Length(ahead) / 3);
        path.push_back(MathHelper::ClosestPointOnLine(from, to, source + Normalized(ahead) * lead));
        ++next;
    }
    for (; next < points.size(); ++next) path.push_back(place(next));
    return true;
}
bool StageLayout::HasKeepPointMode() const {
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
    size_t place = 0;
    if (actor.HasGroup()) {
        const auto& units = actor.Group().Formation().Units();
        const auto found = std::ranges::find_if(units, [&](const Formation::Unit& unit) { return unit.actor == &actor; });
        if (found != units.end()) place = size_t(found - units.begin());
    }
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
    const Ref<SpawnPoint>* found = guid ? _spawnPointGuIdMap.Find(guid) : nullptr;
    return found ? found->Get() : nullptr;
}
SetActorAIPoint* StageLayout::FindSetActorAIPoint(int32_t guid) const { return WithGuid(All<SetActorAIPoint>(), guid); }
StageTrigger* StageLayout::FindTrigger(int32_t guid) const { return WithGuid(All<StageTrigger>(), guid); }
std::optional<Vec3> StageLayout::GetCeremonyPosition() const {
    if (const CeremonyPoint* point = FirstOf(All<CeremonyPoint>(), Any)) return point->Object().Position();
    const std::vector<SpawnPoint*> points = AllOf(SpawnPoints(), Any);
    return points.empty() ? std::nullopt : std::optional(points.back()->Object().Position());
}

// ---- who comes ----

List<Ptr<SpawnUnitData>> SpawnPoint::Units() const {
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    List<Ptr<SpawnUnitData>> units = Empty;
    if (!data) return units;
    if (spawnType == SpawnType::Boss) {
        if (!data->bosses.empty()) units.push_back(data->bosses.front());
    } else if (const SpawnSetData* set = stage->FindSpawnSet(setId)) {
        for (const int32_t unit : set->unitIdxs)
            if (size_t(unit) < data->enemies.size() && data->enemies[size_t(unit)]) units.push_back(data->enemies[size_t(unit)]);
    }
    return units;
}

bool SpawnPoint::IsInStage() const {
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    return data && (spawnType == SpawnType::Boss ? !data->bosses.empty() : stage->FindSpawnSet(setId) != nullptr);
}
bool SpawnPoint::IsExpired() const {
    if (_isActive) return false;
    return _isDone || !IsInStage();
}
void SpawnPoint::Activate() {
    if (_isActive) return;
    _isActive = _isDone = true;
    _remaining = spawnCount;
    Spawn();
}
void SpawnPoint::Deactivate() {
    if (!std::exchange(_isActive, false)) return;
    Stage* stage = Stage::Instance();
    if (!stage) return;
    stage->GetTweens().CancelAllOf(this);
    stage->SpawnPointExpired();
}

void SpawnPoint::Spawn() {
    if (!_isActive || _remaining == 0) return;
    if (_remaining > 0) --_remaining;
    const List<Ptr<SpawnUnitData>> units = Units();
    const float turn = 2 * Pi / float(std::max<size_t>(1, units.size()));
    for (size_t i = 0; i < units.size(); ++i) {
        const SpawnUnitData& row = *units[i];
        auto schema = std::make_shared<ActorSchema>();
        schema->race = row.raceType;
        schema->costume = row.costumeType;
        schema->level = row.level ? BattleRandom::Range(row.level->x, row.level->y + 1) : 1;
        GameCharacterCreateParam param;
        param.type = ActorType::Npc;
        param.schema = schema;
        param.extraBuffOps = row.buffOps;
        param.hpBarType = hpBarType;
        param.aiTargetTactics = int32_t(aiTargetTactics);
        const float angle = turn * float(i);
        param.pos = Object().Position() + Vec3{exact::Sin(angle), 0, exact::Cos(angle)} * (units.size() > 1 ? radius : 0.0f);
        Character* enemy = GameCharacterMaker::Create(param);
        if (!enemy) continue;
        ++_spawned;
        _actors.push_back(enemy);
        enemy->Events().Died.Add(this, [this](IActor& who, IActor*) { Leave(who); });
        enemy->Events().Destroyed.Add(this, [this](IActor& who) { Leave(who); });
        if (disableAI) enemy->AISystem().SetEnabled(false);
        enemy->RenderingSystem().Dissolve("appear");
        Stage::CurrentMode().OnSpawn(*enemy);
    }
    if (_remaining == 0 || _actors.empty()) Deactivate();
}

void SpawnPoint::Leave(const IActor& actor) {
    const bool wasHere = std::erase_if(_actors, [&](const auto& known) { return !known || known.Get() == &actor; }) > 0;
    if (!wasHere || !_actors.empty() || !_isActive) return;
    if (Stage* stage = Stage::Instance()) stage->GetTweens().After(this, spawnDelay, [this] { Spawn(); });
}

}  // namespace game
