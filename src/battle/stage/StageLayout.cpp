/*
 * Runs the places enemies come from. Activate starts the first round, Spawn creates the units in a
 * circle, and Leave notices when the last of them is gone and schedules the next round. Deactivate
 * ends this cycle and tells the stage. The count of remaining rounds and the list of living actors
 * decide which step follows.
 */
#include "battle/stage/StageLayout.h"

#include "battle/actor/BattleTime.h"
#include "battle/actor/GameCharacterMaker.h"
#include "battle/mind/PathFinder.h"
#include "battle/stage/Stage.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

MEMBERS(StartPoint)
RECORD_ENUM(HpBarType, None, Auto, Large, Small, Boss, BigBoss)
MEMBERS(SpawnPoint, setId, spawnType, spawnCount, spawnDelay, radius, disableAI, hpBarType)
MEMBERS(StageLayout, modeType, customLayoutId)

StartPoint* StageLayout::GetFirstStartPoint() const { return Object().GetInChildren<StartPoint>(); }
std::vector<SpawnPoint*> StageLayout::SpawnPoints() const {
    std::vector<SpawnPoint*> points;
    Object().GetAllInChildren(points);
    return points;
}
// Points whose set the stage doesn't know are passed over, and without a stage there is no next
// one.
SpawnPoint* StageLayout::NextSpawnPoint() const {
    const Stage* stage = Stage::Instance();
    for (SpawnPoint* point : SpawnPoints())
        if (!point->IsDone() && stage && stage->FindSpawnSet(point->setId)) return point;
    return nullptr;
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
        // A negative index becomes a huge size_t and so fails the same bounds check as one too
        // large.
        for (const int32_t unit : set->unitIdxs)
            if (size_t(unit) < data->enemies.size() && data->enemies[size_t(unit)]) units.push_back(data->enemies[size_t(unit)]);
    }
    return units;
}

// The done mark outlasts Deactivate, so NextSpawnPoint won't offer this point again, though a
// direct call can still restart it.
void SpawnPoint::Activate() {
    if (_isActive) return;
    _isActive = _isDone = true;
    _remaining = spawnCount;
    Spawn();
}
void SpawnPoint::Deactivate() {
    // The exchange lets only the first call through, so the stage hears of each activation's end
    // once.
    if (!std::exchange(_isActive, false)) return;
    GetWorld().GetTweens().CancelAllOf(this);
    if (Stage* stage = Stage::Instance()) stage->SpawnPointExpired();
}

void SpawnPoint::Spawn() {
    if (!_isActive || _remaining == 0) return;
    // A negative count is never lowered and so never reaches the 0 that ends the rounds.
    if (_remaining > 0) --_remaining;
    const List<Ptr<SpawnUnitData>> units = Units();
    // Four units stand a quarter turn apart; a single one stands on the point itself.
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
    // If nobody is there, no death could start another round, so the point ends now.
    if (_remaining == 0 || _actors.empty()) Deactivate();
}

// Reached by both death and destruction. The first call removes the actor, so the second doesn't
// schedule another round for him.
void SpawnPoint::Leave(const IActor& actor) {
    const bool wasHere = std::erase_if(_actors, [&](const auto& known) { return !known || known.Get() == &actor; }) > 0;
    if (!wasHere || !_actors.empty() || !_isActive) return;
    GetWorld().GetTweens().After(this, spawnDelay, [this] { Spawn(); });
}

}  // namespace game
