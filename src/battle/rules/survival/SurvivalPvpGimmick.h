#pragma once

#include <memory>

#include "battle/rules/survival/SurvivalPvpContext.h"
#include "engine/object/Component.h"

namespace game {

enum class SurvivalPvpStateType : int32_t { Sync, Battle, Max };
enum class SurvivalPvpWorldBossType : int32_t;
struct Tuple2f;

/// Whatever comes up in the ring beside those who wait behind a door: a hazard, or a gift. Each has its door, and keeps quiet before and
/// after it.
class SurvivalPvpGimmick : public Living {
public:
    SurvivalPvpGimmick(SurvivalPvpContext& context, int32_t cycle) : _context(context), _cycle(cycle) {}
    virtual ~SurvivalPvpGimmick() = default;
    virtual void Update(float /*seconds*/) {}
    virtual void OnStartState(SurvivalPvpStateType) {}
    virtual void OnEndState(SurvivalPvpStateType) {}
    virtual void OnOppActorDead(IActor&) {}

protected:
    SurvivalPvpContext& Context() const { return _context; }
    bool IsItsCycle() const { return _context.CurCycle() == _cycle; }
    /// The fight for its door goes on, and has lasted so long.
    bool IsTime(float seconds) const { return IsItsCycle() && !_context.IsForceEnded() && _context.BattleTime() >= seconds; }
    /// Somebody is going to appear here.
    void Announce(int32_t race, float spawnTime, SurvivalPvpWorldBossType type = {}) {
        _context.SpawnAlarms.push_back({race, spawnTime, _cycle, type});
    }

private:
    SurvivalPvpContext& _context;
    int32_t _cycle;
};

/// All that comes up in a run. What luck decides about it is drawn from the first door's generator, in the order in which it is made.
class SurvivalPvpGimmickManager {
public:
    explicit SurvivalPvpGimmickManager(SurvivalPvpContext& context) : _context(context) {}

    /// The gifts that were handed out for this run.
    void SetupBonusGimmicks(const List<Ptr<SurvivalPvpBonusStateSchema>>& bonusStates);
    /// The hazards of all doors.
    void SetupGimmicks();
    /// Behind the last door that has hazards of its own those of the last one come again, and sooner.
    void AddGimmicksAfterMaxCycle();
    static float GetWorldBossSpawnTime(const Tuple2f& time, MersenneTwister& random);

    void Update(float seconds);
    void OnStartState(SurvivalPvpStateType type);
    void OnEndState(SurvivalPvpStateType type);
    void OnOppActorDead(IActor& actor);

private:
    SurvivalPvpContext& _context;
    std::vector<std::unique_ptr<SurvivalPvpGimmick>> _gimmicks;
};

/// What one blow against the Button Wall shakes out.
class GoldDistributor {
public:
    GoldDistributor(int32_t seed, int32_t totalGoldAmount, int32_t totalDropCount)
        : _random(seed), _totalGoldAmount(totalGoldAmount), _remainedGoldAmt(totalGoldAmount), _totalCoinDropCount(totalDropCount) {}
    int32_t Distribute();

private:
    MersenneTwister _random;
    int32_t _totalGoldAmount, _remainedGoldAmt, _totalCoinDropCount;
};

/// Some traps that come up together. They stand where its children are.
class SurvivalPvpTrapSpawnGroup : public Component {
    COMPONENT(SurvivalPvpTrapSpawnGroup, Component)
public:
    int32_t id = 0;
};

// ---- for those who make gimmicks ----

/// Who isn't anybody's hero.
struct SurvivalPvpConsts {
    static constexpr int32_t RaceTypeForGoldWall = 10132, RaceTypeForMimic = 10133, RaceTypeForWorldboss = 10134, RaceTypeForCannon = 10142,
                             RaceTypeForBuffChest = 20002, RaceTypeForDamageAreaActor = 20026;
};
struct SurvivalPvpActorCreator {
    struct Fixture {
        int32_t race;
        Vec3 pos, forward{0, 0, 1};
        int32_t level = 1;
        TeamFlagType teamFlag = TeamFlagType::Blue;
        bool hasBar = true, thinks = true;
    };
    /// Null when there is no such race, or no figure for it.
    static IActor* Create(const Fixture& fixture);
    /// He dissolves and is gone.
    static void LetGo(IActor& actor);
};

using SurvivalPvpGimmickPtr = std::unique_ptr<SurvivalPvpGimmick>;
struct SurvivalPvpHazards {
    static SurvivalPvpGimmickPtr Cannon(SurvivalPvpContext& context, const SurvivalPvpGimmickCannonData& data, const String& layout);
    static SurvivalPvpGimmickPtr DamageArea(SurvivalPvpContext& context, int32_t cycle, const SurvivalPvpGimmickDamageAreaData& data);
    static SurvivalPvpGimmickPtr Trap(SurvivalPvpContext& context, const SurvivalPvpTrapSpawnTimeData& times,
                                      const SurvivalPvpGimmickTrapData& data);
    static SurvivalPvpGimmickPtr WorldBoss(SurvivalPvpContext& context, int32_t cycle, float time,
                                           const SurvivalPvpGimmickWorldBossData& data);
};
struct SurvivalPvpGifts {
    /// Null: there is no such gift.
    static SurvivalPvpGimmickPtr Create(SurvivalPvpContext& context, const SurvivalPvpBonusStateSchema& state);
};

}  // namespace game
