#pragma once

#include <vector>

#include "battle/rules/stage/GameMode.h"
#include "core/MersenneTwister.h"
#include "data/LayoutRecords.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

class SpawnPoint;
class StageLayout;
class StageObject;
struct GameResourceData;

/// Beside the Stage. What enemies drop: chests for the stage's things, coins that share its gold, potions. It is planned when the battle
/// begins, from the seed that also decides what the server pays: what falls is what is paid.
class StageDropManager : public Component {
    COMPONENT(StageDropManager, Component)
public:
    /// A drop of one spawn of a point.
    struct DropCtx {
        Ref<SpawnPoint> spawnPoint;
        int32_t spawnIdx = 0;
        StageDropType dropType = StageDropType::None;
        Ptr<GameResourceData> chestReward;
        int32_t amount = 0;  // potions, or gold
        Ref<IActor> actor = {};
        bool spawned = false, dropped = false;
    };

    /// Shares gold out: one of three ordinary enemies has a coin, each elite two. The last coin is all that is left.
    class GoldDistributor {
    public:
        void Set(int32_t gold, int32_t normalSlots, int32_t eliteSlots);
        int32_t TotalGoldAmount() const { return _totalGoldAmount; }
        /// What lies elsewhere; never more than there is.
        int32_t TakeOut(int32_t gold);
        /// What one who has fallen leaves: the worth of each coin.
        std::vector<int32_t> Run(bool isElite);

    private:
        int32_t Distribute();

        int32_t _totalGoldAmount = 0, _totalCoinDropCount = 0, _totalNormalDropCount = 0, _totalEliteDropCount = 0;
        int32_t _normalDropCounter = 0, _dropPos = 0;
    };

    void Init(const StageLayout& layout);
    void AddPotionDropContext(SpawnPoint& point, int32_t spawnIdx, int32_t count);
    bool HasDropType(StageDropType type) const;
    /// Something falls from somebody. `taken`: it was touched, or has come by itself.
    void Drop(const char* name, const IActor& from, float radius, Func<void(StageObject&)> taken);
    /// Coins and chests that nobody has taken yet.
    int RemainedStageObjectCount() const;
    /// The first that lies there untouched: heroes who lead themselves go for it. Null: none.
    StageObject* FirstPotion() const;
    const std::vector<DropCtx>& DropContexts() const { return _dropCtxs; }

    Event<StageDropType, int32_t, StageObject&> GetEvent;  // taken: how much

private:
    void Fill(SpawnPoint& chest, int32_t gold);
    void OnSpawn(SpawnPoint& point, int32_t spawnIdx, IActor& actor);
    void OnDied(IActor& actor, IActor* killer);
    void DropOwn(StageDropType type, const char* name, const IActor& from, float radius, int32_t amount, Ref<IActor> killer);
    void HealSquad() const;

    std::vector<DropCtx> _dropCtxs;
    GoldDistributor _goldDistributor;
    std::vector<Ref<StageObject>> _remained;
    MersenneTwister _scatter{1};  // where things fall; the battle's own draws don't depend on it
};

}  // namespace game
