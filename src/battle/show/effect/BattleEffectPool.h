#pragma once

#include "core/Game.h"
#include "data/tables/BattleTables.h"
#include "engine/object/Component.h"

namespace game {

class IActor;
class PoolingEffect;

/// Common effects as the table describes them. Null where nothing is shown.
struct BattleEffectUtil {
    enum class SpawnEffectType { Default, BreakIntoIn, BreakIntoOut };

    static PoolingEffect* Spawn(const BattleEffectSpawner& spawner, IActor& actor);
    static PoolingEffect* Spawn(const BattleEffectSpawner& spawner, Vec3 position);
    static void Preload(const BattleEffectSpawner& spawner);
    /// Everything that most battles need.
    static void PreloadTable();

    static void ShowSpawnEffect(IActor* actor, SpawnEffectType type);
    /// Where the player has sent somebody.
    static void ShowTouchEffect(Vec3 position);
    /// So that a body doesn't hide it.
    static void TranslateToCamera(GameObject& object, float dist);
};

/// Keeps a storm of blows from piling up effects: of each kind only some play at once, and the oldest makes room.
class BattleEffectPool : public Component {
    COMPONENT(BattleEffectPool, Component)
public:
    static void Spawn(IActor& actor, const BattleEffectSpawner& spawner, bool translateToCamera, size_t limitCount);

private:
    struct Pool {
        const BattleEffectSpawner* spawner;
        std::vector<Ref<PoolingEffect>> spawned;  // those that haven't been stopped, oldest first
    };
    Pool& PoolOf(const BattleEffectSpawner& spawner);
    void Forget(PoolingEffect& effect);

    static inline PerWorld<Ref<BattleEffectPool>> _instance;
    std::vector<Pool> _pools;
};

}  // namespace game
