#include "battle/rules/stage/Stage.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/Navigator.h"
#include "battle/show/view/ActorSounds.h"
#include "core/MemoryUtility.h"
#include "data/StageRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(Stage, navMeshHeightType)

Stage* Stage::Instance() {
    Application* app = Application::Instance();
    return app ? app->GetWorld().Find<Stage>() : nullptr;
}

GameMode& Stage::CurrentMode() {
    static GameMode none;
    Stage* stage = Instance();
    return stage ? stage->Mode() : none;
}

void Stage::Init(GameModeType modeType, int32_t customLayoutId, const StageData* data) {
    _data = data;
    _mode = MakeGameMode(modeType);
    std::vector<StageLayout*> layouts;
    Object().GetAllInChildren(layouts, true);
    const auto find = [&](int32_t type, int32_t id) {
        for (StageLayout* layout : layouts)
            if (layout->modeType == type && (id == 0 || layout->customLayoutId == id)) return layout;
        return static_cast<StageLayout*>(nullptr);
    };
    StageLayout* chosen = customLayoutId > 0 ? find(int32_t(GameModeType::Custom), customLayoutId) : nullptr;
    if (!chosen) chosen = find(int32_t(modeType), 0);
    if (!chosen) chosen = find(int32_t(GameModeType::Normal), 0);
    for (StageLayout* layout : layouts) layout->Object().SetActive(layout == chosen);
    _layout = chosen;
    if (chosen) chosen->Init();
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& actor) { _mode->OnDead(actor); });
    BattleStatManager::Instance().Init();
    _mode->Init();
    if (MemoryUtility::IsLowMemory()) return;
    PreloadEnemies();
    BattleEffectUtil::PreloadTable();
    EffectLoader::PreloadBattleCommonEffect();
    ActorSounds::Preload();
    if (_mode->UseNavigator()) Navigator::Preload();
}

/// The models of all waves, before the fight begins.
void Stage::PreloadEnemies() const {
    Dict<int32_t, std::pair<int32_t, int32_t>> races;  // costume and number
    for (const auto& point : _layout ? _layout->SpawnPoints() : Markers<SpawnPoint>())
        if (const SpawnSetData* set = FindSpawnSet(point->setId))
            for (const int32_t unit : set->unitIdxs)
                if (const Ptr<SpawnUnitData> row = _data->enemies.ValueAt(unit)) {
                    races[row->raceType].first = row->costumeType;
                    ++races[row->raceType].second;
                }
    for (const auto& [race, wanted] : races) ModelLoader::Instance().PreloadForBattle(race, wanted.first, wanted.second);
}

void Stage::OnStartBattle() {
    if (_mode->HasWave()) StartNextWave();
    _mode->Start();
}

const SpawnSetData* Stage::FindSpawnSet(int32_t setId) const {
    if (_data)
        for (const auto& set : _data->spawnSets)
            if (set && set->setId == setId) return set.get();
    return nullptr;
}

int Stage::MaxWave() const {
    int count = 0;
    if (_layout)
        for (const auto& point : _layout->SpawnPoints()) count += FindSpawnSet(point->setId) != nullptr;
    return count;
}
bool Stage::StartNextWave() {
    SpawnPoint* next = _layout ? _layout->NextSpawnPoint() : nullptr;
    if (!next) return false;
    next->Activate();
    WaveStartedEvent(++_wave);
    return true;
}
bool Stage::HasSpawnPoint() const { return _layout && _layout->HasSpawnPoint(); }
std::optional<Vec3> Stage::NextWavePosition(Vec3) const {
    const SpawnPoint* next = _layout ? _layout->NextSpawnPoint() : nullptr;
    return next ? std::optional(next->Object().Position()) : std::nullopt;
}

void Stage::OnUpdate() {
    if (BattleManualUpdator::IsActivating()) return;
    _mode->Update(GetWorld().Clock().delta);
    if (GameObjectiveManager::HasInstance()) GameObjectiveManager::Instance().Step();
}

}  // namespace game
