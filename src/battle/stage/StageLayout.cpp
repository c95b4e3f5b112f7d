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

namespace game {

MEMBERS(StartPoint)
MEMBERS(SpawnPoint, setId, radius)
MEMBERS(StageLayout, modeType, customLayoutId)

StartPoint* StageLayout::GetFirstStartPoint() const { return Object().GetInChildren<StartPoint>(); }
std::vector<SpawnPoint*> StageLayout::SpawnPoints() const {
    std::vector<SpawnPoint*> points;
    Object().GetAllInChildren(points);
    return points;
}
SpawnPoint* StageLayout::NextSpawnPoint() const {
    const Stage* stage = Stage::Instance();
    for (SpawnPoint* point : SpawnPoints())
        if (!point->IsDone() && stage && stage->FindSpawnSet(point->setId)) return point;
    return nullptr;
}

void SpawnPoint::Spawn() {
    _isDone = true;
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    const SpawnSetData* set = stage ? stage->FindSpawnSet(setId) : nullptr;
    if (!data || !set) return;
    const float turn = 2 * Pi / float(std::max<size_t>(1, set->unitIdxs.size()));
    for (size_t i = 0; i < set->unitIdxs.size(); ++i) {
        const size_t unit = size_t(set->unitIdxs[i]);
        const SpawnUnitData* row = unit < data->enemies.size() ? data->enemies[unit].get() : nullptr;
        if (!row) continue;
        auto schema = std::make_shared<ActorSchema>();
        schema->race = row->raceType;
        schema->costume = row->costumeType;
        schema->level = row->level ? BattleRandom::Range(row->level->x, row->level->y + 1) : 1;
        GameCharacterCreateParam param;
        param.type = ActorType::Npc;
        param.schema = schema;
        param.extraBuffOps = row->buffOps;
        const float angle = turn * float(i);
        param.pos = Object().Position() + Vec3{exact::Sin(angle), 0, exact::Cos(angle)} * (set->unitIdxs.size() > 1 ? radius : 0.0f);
        if (Character* enemy = GameCharacterMaker::Create(param)) {
            enemy->RenderingSystem().Dissolve("appear");
            Stage::CurrentMode().OnSpawn(*enemy);
        }
    }
}

}  // namespace game
