#pragma once

#include <vector>

#include "data/ArenaRecords.h"
#include "data/LayoutRecords.h"
#include "engine/base/Math.h"

namespace game::Arena::Virtual {

class Actor;
class World;

// The small places of a battle.

/// Decides whether a trigger may fire, and says when it has. What it does happens on every client.
class StageTrigger {
public:
    StageTrigger(World& world, Ptr<const StageTriggerData> data) : _world(world), _data(std::move(data)) {}

    int32_t Id() const { return _data->guid; }
    bool Invoke(int32_t invokeSeq);
    bool IsTriggered() const { return _triggered; }
    int32_t InvokeSeq() const { return _invokeSeq; }  // -1: never
    int64_t TriggeredTime() const { return _triggeredTime; }

private:
    World& _world;
    Ptr<const StageTriggerData> _data;
    bool _triggered = false;
    int32_t _invokeSeq = -1;
    int64_t _triggeredTime = 0;
};

class StartPoint {
public:
    explicit StartPoint(Ptr<const StartPointData> data) : _data(std::move(data)) {}

    int32_t Index() const { return _data->index; }
    int32_t TeamFlag() const { return _data->teamFlag; }
    float Angle() const { return _data->angle; }
    float HpRecoveryRate() const { return _data->hpRecoveryRate; }
    Vec2 GetRandomPosition(World& world) const;

private:
    Ptr<const StartPointData> _data;
};

/// A side's stronghold. Its guardians can't be hurt until those of the line before have fallen; the first two lines are open from the
/// start.
class StrongPoint {
public:
    StrongPoint(World& world, Ptr<const ArenaStrongPointData> data) : _world(world), _data(std::move(data)) {}

    int32_t TeamFlag() const { return _data->teamFlag; }
    int32_t Line() const { return _data->line; }
    Vec2 Pos() const { return {_data->x, _data->z}; }
    void Init();
    void Start();
    void ChangeToMortal();

private:
    void OnGuardianSpawned(const Actor& actor);
    void OnGuardianDie(const Actor& actor);

    World& _world;
    Ptr<const ArenaStrongPointData> _data;
    std::vector<int32_t> _guardians;  // by their ids
};

/// Earned once a game.
class BonusScore {
public:
    explicit BonusScore(Ptr<const ArenaBonusScoreData> data) : _data(std::move(data)) {}

    int32_t Id() const { return _data->id; }
    int32_t Score() const { return _data->score; }
    bool IsGained() const { return _gained; }
    /// What it is worth when that has just earned it, else 0. `val`: a spawn point's name, or a number as text.
    int32_t Gain(Arena_BonusScoreConditionType conditionType, const String& val);

private:
    Ptr<const ArenaBonusScoreData> _data;
    bool _gained = false;
};

/// Who stands in an area that can be taken. What comes of it is decided by the kind of game.
class CapturePoint {
public:
    explicit CapturePoint(Ptr<const CapturePointData> data) : _data(std::move(data)) {}

    const String& Name() const { return _data->name; }
    const CapturePointData& Data() const { return *_data; }
    const std::vector<int32_t>& Actors() const { return _actors; }  // by their ids
    void Enter(const Actor& actor);
    void Leave(const Actor& actor);

private:
    Ptr<const CapturePointData> _data;
    std::vector<int32_t> _actors;
};

}  // namespace game::Arena::Virtual
