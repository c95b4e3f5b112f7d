#pragma once

#include <optional>

#include "battle/rules/mind/PathFinder.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/rules/stage/StageLayout.h"
#include "engine/object/Event.h"

namespace game {

struct SpawnSetData;
struct StageData;

/// The one object of every scene with actors: its layout, its rules, and the wave it is in.
class Stage : public Component {
    COMPONENT(Stage, Component)
public:
    /// The loaded scene's, or null.
    static Stage* Instance();
    /// The present rules; a scene without has plain ones that allow little.
    static GameMode& CurrentMode();

    NavMeshHeightType navMeshHeightType = NavMeshHeightType::AlwaysZero;

    /// Chooses the layout and the rules. Once for a scene.
    void Init(GameModeType modeType, int32_t customLayoutId, const StageData* data);
    void OnStartBattle();
    void OnPlayBattle() { _mode->Play(); }

    GameMode& Mode() const { return *_mode; }
    StageLayout* Layout() const { return _layout.Get(); }
    const StageData* GetStageData() const { return _data; }
    const SpawnSetData* FindSpawnSet(int32_t setId) const;

    // ---- waves ----
    int CurWave() const { return _wave; }
    int MaxWave() const;
    /// False: there is none left.
    bool StartNextWave();
    std::optional<Vec3> NextWavePosition(Vec3 from) const;
    Event<int> WaveStartedEvent;
    /// Somebody will still come: from a point that is at work, or in a later wave.
    bool HasSpawnPoint() const;
    Event<> SpawnPointExpired;

protected:
    void OnUpdate() override;

private:
    void PreloadEnemies() const;

    std::shared_ptr<GameMode> _mode = std::make_shared<GameMode>();
    Ref<StageLayout> _layout;
    const StageData* _data = nullptr;
    int _wave = 0;
};

}  // namespace game
