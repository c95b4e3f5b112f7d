/*
 * Holds the rules of a battle's small places: triggers that fire and cool down, random start
 * positions, strongholds that open line after line, bonuses paid once, and lists of who stands in
 * an area. A stronghold owns no actors; it hooks into the spawn points its row names by guid, and
 * these call back when guardians come and die. Its Init must run before those points spawn, and
 * Start adds the death hooks.
 */
#include "arena/server/LevelPoints.h"

#include <charconv>
#include <cmath>

#include "arena/server/Actor.h"
#include "arena/server/Messages.h"
#include "arena/server/SpawnPoint.h"
#include "arena/server/World.h"

namespace game::Arena::Virtual {

bool StageTrigger::Invoke(int32_t invokeSeq) {
    const int64_t now = _world.Now();
    // The cooldown is settled on the next call, not by a timer, so IsTriggered stays true until
    // then. With a cooltime of 5000 and a firing at 1000, a call at 6000 finds it ready. Below 1
    // it never resets, and an instant trigger fires once.
    if (_triggered && _data->cooltime >= 1 && now - _triggeredTime >= _data->cooltime) _triggered = false;
    if (_data->instant && _triggered) return false;
    _triggered = true;
    _invokeSeq = invokeSeq;
    _triggeredTime = now;
    Protocol::InvokeTriggerNotifyMsg message;
    message.set_id(Id());
    message.set_time(now);
    _world.Broadcast(ArenaPacketId::NET_ARENA_INVOKE_TRIGGER_NOTIFY, message);
    return true;
}

Vec2 StartPoint::GetRandomPosition(World& world) const {
    // The square root spreads positions evenly over the disc; without it they would crowd the
    // centre. A draw of 0.25 gives half the range, which encloses a quarter of the area.
    const float angle = world.Luck().NextFloat() * 6.2831853f, distance = std::sqrt(world.Luck().NextFloat()) * _data->range;
    return {_data->x + std::cos(angle) * distance, _data->z + std::sin(angle) * distance};
}

// ---- strongholds ----

template <class Do>
static void EachPoint(World& world, const List<int32_t>& guids, Do act) {
    for (const int32_t guid : guids)
        if (SpawnPoint* point = world.FindSpawnPoint(guid)) act(*point);
}

void StrongPoint::Init() {
    EachPoint(_world, _data->guardians, [this](SpawnPoint& point) {
        point.actorType = NetActorType::Guardian;
        point.isImmortal = true;
        point.actorSpawned.push_back([this](Actor& actor) { OnGuardianSpawned(actor); });
    });
    EachPoint(_world, _data->minions, [](SpawnPoint& point) {
        point.actorType = NetActorType::Minion;
        point.Activate(0, false);
    });
    EachPoint(_world, _data->supplies, [](SpawnPoint& point) { point.actorType = NetActorType::Chest; });
    // Comes last, since it takes back the immortality given above and may let the supplies spawn
    // at once, so their type must be set.
    if (_data->line < 2) ChangeToMortal();
}
void StrongPoint::Start() {
    EachPoint(_world, _data->guardians,
              [this](SpawnPoint& point) { point.actorDied.push_back([this](Actor& actor) { OnGuardianDie(actor); }); });
}

void StrongPoint::ChangeToMortal() {
    EachPoint(_world, _data->guardians, [](SpawnPoint& point) { point.isImmortal = false; });
    for (const int32_t id : _guardians)
        if (Actor* guardian = _world.FindActor(id)) guardian->ChangeImmortal(false);
    EachPoint(_world, _data->supplies, [](SpawnPoint& point) { point.Activate(0, false); });
}

void StrongPoint::OnGuardianSpawned(const Actor& actor) { _guardians.push_back(actor.Id()); }
void StrongPoint::OnGuardianDie(const Actor& actor) {
    std::erase(_guardians, actor.Id());
    if (!_guardians.empty()) return;
    EachPoint(_world, _data->minions, [](SpawnPoint& point) { point.Deactivate(false); });
    EachPoint(_world, _data->supplies, [](SpawnPoint& point) {
        point.SelfDestruct(0);
        point.Deactivate(false);
    });
    if (StrongPoint* next = _world.FindStrongPoint(TeamFlag(), Line() + 1)) next->ChangeToMortal();
}

// ---- bonuses, areas ----

int32_t BonusScore::Gain(Arena_BonusScoreConditionType conditionType, const String& val) {
    if (_gained || _data->conditionType != int32_t(conditionType)) return 0;
    if (conditionType == Arena_BonusScoreConditionType::Kill) {
        if (_data->conditionValueStr != val) return 0;
    } else {
        int32_t number = 0;
        // Reads the number at the front and ignores what follows, so "12abc" counts as 12; empty
        // text is an error and earns nothing.
        const auto read = std::from_chars(val.data(), val.data() + val.size(), number);
        if (read.ec != std::errc() || number != _data->conditionValueInt) return 0;
    }
    _gained = true;
    return _data->score;
}

void CapturePoint::Enter(const Actor& actor) {
    if (std::find(_actors.begin(), _actors.end(), actor.Id()) == _actors.end()) _actors.push_back(actor.Id());
}
void CapturePoint::Leave(const Actor& actor) { std::erase(_actors, actor.Id()); }

}  // namespace game::Arena::Virtual
