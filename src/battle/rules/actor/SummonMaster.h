#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Ref.h"

namespace game {

/// Those whom an actor has summoned, the fallen too, until they are gone. They go with him.
class SummonMaster : public ISummonMaster {
public:
    void Init(IActor& actor) override;
    const std::vector<Ref<IActor>>* Slaves() const override { return &_slaves; }
    void AddSlave(IActor& slave) override;
    /// He was there before: only this machine knows him anew.
    void KeepSlave(IActor& slave);
    int LiveSlaveCount(int32_t raceType) const;
    /// Of those who live, the one with the least time left.
    IActor* GetOldestSlave(int32_t raceType) const override;
    int32_t GenSummonId() override { return ++_summonId; }
    int32_t CurSummonId() const override { return _summonId; }
    bool HasAnySlaveAlive() const override;

private:
    IActor* _body = nullptr;
    std::vector<Ref<IActor>> _slaves;
    int32_t _summonId = 0;
};

/// Binds somebody to whoever has summoned him, for as long as that lasts.
class SummonSlave : public ActorSystem {
public:
    void Init(IActor& actor) override { _body = &actor; }
    void SetInfo(IActor& master, float duration);
    IActor* Master() const { return _master.Get(); }
    float LifeTime() const { return _lifeTime; }
    bool IsDespawned() const { return _despawned; }
    void Despawn(bool force);
    int32_t SummonId = 0;  // all that one summoning brings have the same

    /// Null for somebody who serves nobody.
    static IActor* MasterOf(const IActor& actor);

private:
    IActor* _body = nullptr;
    Ref<IActor> _master;
    float _lifeTime = 0;
    bool _despawned = false;
};

}  // namespace game
