#pragma once

#include "battle/rules/manor/PlacedActor.h"

namespace game {

/// Something that defends a manor from its place, where nobody can harm it. Some earn battle points while they stand. ManorBuilder puts
/// them up.
class Tower : public PlacedActor {
    COMPONENT(Tower, PlacedActor)
public:
    void Init(const TowerData& data, int32_t upgradeCount);

    const TowerData& Data() const { return *_data; }
    int32_t Type() const { return _data->type; }
    int32_t UpgradeCount() const { return _upgradeCount; }

    float MoveSpeed() const override { return 0; }
    bool ShootsStraightAhead() const override { return !CanTurn(); }
    bool IsInSight(const IActor& target) const override;
    void UpdateByTime(float seconds) override;

    /// Nobody walks through it from now on.
    void StandInTheWay();

private:
    const TowerData* _data = nullptr;
    int32_t _upgradeCount = 0;
    float _bpBoostGauge = 0;
};

}  // namespace game
