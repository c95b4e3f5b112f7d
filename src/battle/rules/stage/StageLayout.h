#pragma once

#include <optional>
#include <span>
#include <tuple>
#include <vector>

#include "battle/rules/stage/LayoutMarkers.h"
#include "engine/base/Dict.h"
#include "engine/object/Ref.h"

namespace game {

class CreateActorPoint;
class EscortPoint;
class IActor;
class MinionSpawnPoint;
class SetActorAIPoint;
class SpawnPoint;
class StageSubGoalGroup;
class StageTrigger;

/// Markers of one kind, in the order of the tree.
template <class T>
using Markers = std::vector<Ref<T>>;

/// One way to play a scene: whoever looks for a place of the stage asks here. What isn't there is null, or nothing.
class StageLayout : public Component {
    COMPONENT(StageLayout, Component)
public:
    int32_t modeType = 0;
    int32_t customLayoutId = 0;

    /// Finds the markers; once, when the stage has chosen this layout. What is switched off at that moment is no part of it. Triggers are
    /// set up as they are met: those whom they watch stand before them.
    void Init();
    /// The figures of the first group, and one of each later one.
    void Preload() const;
    void ActivateSpawnPointsOnStart() const;
    void LateInitOnStartBattle() const;

    template <class T>
    const Markers<T>& All() const {
        return std::get<Markers<T>>(_markers);
    }

    // ---- where somebody begins ----
    StartPoint* GetFirstStartPoint() const;
    StartPoint* GetStartPointWithId(int32_t id) const;
    StartPoint* GetStartPointWithTeamFlag(TeamFlagType teamFlag, int32_t id) const;
    StartPoint* GetStartPointWithType(StartPointType type) const;
    std::vector<StartPoint*> GetAllStartPointsWithTeamFlag(TeamFlagType teamFlag) const;
    /// Up to `count` of that side, in any order. Nothing when the layout has fewer than that for all sides together.
    std::optional<std::vector<StartPoint*>> GetRandomStartPointsWithTeamFlag(TeamFlagType teamFlag, size_t count) const;

    // ---- where enemies come from: by group, then in the order of the tree ----
    const Markers<SpawnPoint>& SpawnPoints() const { return All<SpawnPoint>(); }
    SpawnPoint* FindSpawnPoint(int32_t guid) const;
    bool HasSpawnPoint() const;  // from which somebody will still come
    bool HasCreateNpcActorPoint() const;
    void DeactivateAllSpawnPoints() const;
    /// The middle of the first group from which somebody will still come.
    std::optional<Vec3> GetNextCenterOfSpawnPoints() const { return GetNextCenterOfSpawnPoints(SpawnPoints()); }
    static std::optional<Vec3> GetNextCenterOfSpawnPoints(std::span<const Ref<SpawnPoint>> points);

    // ---- the way, and posts on it ----
    /// From the nearest way point to the last one; empty when that is reached. False without way points: the path stays as it is.
    bool FindWayPointPath(Vec3 source, std::vector<Vec3>& path) const { return FindWayPointPath(All<WayPoint>(), source, path); }
    static bool FindWayPointPath(std::span<const Ref<WayPoint>> points, Vec3 source, std::vector<Vec3>& path);
    bool HasKeepPointMode() const;
    WayPoint* GetEnemyCommonDefensePoint() const;
    WayPoint* GetFriendCommonDefensePoint() const;
    /// One for each place of the actor's group in its formation.
    WayPoint* GetFormationDefensePoint(IActor& actor) const;

    // ---- other places ----
    std::vector<DummyPoint*> GetDummyPointsWithKey(const String& key) const;
    DummyPoint* GetDummyPointWithKey(const String& key, int32_t id) const;  // the last of them
    DummyPoint* GetDummyPointWithId(int32_t id) const;
    CameraPoint* GetCameraPoint(size_t index) const;
    EscortPoint* GetEscortPoint() const;
    GuildSquarePoint* GetGuildSquarePoint(int32_t id) const;
    CapturePoint* GetNearestCapturePoint(Vec3 position) const;
    SetActorAIPoint* FindSetActorAIPoint(int32_t guid) const;
    StageTrigger* FindTrigger(int32_t guid) const;
    StageSubGoalGroup* FindSubGoalGroup(int32_t groupId) const;
    /// From the start of a wave until all its points have sent the last ones.
    float CalcWaveLength(int wave) const;
    /// Without a point of its own, where the last enemies came from.
    std::optional<Vec3> GetCeremonyPosition() const;

private:
    std::tuple<Markers<StartPoint>, Markers<SpawnPoint>, Markers<DummyPoint>, Markers<CameraPoint>, Markers<CeremonyPoint>,
               Markers<WayPoint>, Markers<CapturePoint>, Markers<GuildSquarePoint>, Markers<EscortPoint>, Markers<CreateActorPoint>,
               Markers<SetActorAIPoint>, Markers<StageTrigger>, Markers<StageSubGoalGroup>, Markers<MinionSpawnPoint>>
        _markers;
    Dict<int32_t, Ref<SpawnPoint>> _spawnPointGuIdMap;
};

}  // namespace game
