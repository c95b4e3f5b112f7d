#pragma once

#include "battle/rules/actor/Character.h"
#include "battle/rules/manor/Facing.h"
#include "battle/rules/manor/StageGrid.h"

namespace game {

/// Something that defends a manor from its place: it turns and sees as far as it was made to, and nobody can harm it. Some earn battle
/// points while they stand. ManorBuilder puts them up.
class Tower : public Character {
    COMPONENT(Tower, Character)
public:
    void Init(const TowerData& data, int32_t upgradeCount);

    const TowerData& Data() const { return *_data; }
    int32_t Type() const { return _data->type; }
    const String& Id() const { return _id; }  // on the grid
    int32_t UpgradeCount() const { return _upgradeCount; }

    float BaseAngle() const { return _facing.base; }
    void SetBaseAngle(float angle);
    /// One that never turns shoots straight ahead.
    bool CanTurn() const { return _facing.range > 0; }
    const Sight& GetSight() const { return _sight; }
    /// What it covers, here or there.
    Footprint Print() const { return Print(Position()); }
    Footprint Print(Vec3 at) const { return {at, BaseAngle(), _data->width, _data->height}; }

    float MoveSpeed() const override { return 0; }
    void LookAt(Vec3 position, bool force) override;
    void SetAngle(float degrees) override;
    bool IsInSight(const IActor& target) const override;
    void UpdateByTime(float seconds) override;

    bool ShowsSensor = false;  // for whoever plans: the ground that it sees

    /// Nobody walks through it from now on.
    void StandInTheWay();

private:
    const TowerData* _data = nullptr;
    String _id;
    int32_t _upgradeCount = 0;
    Facing _facing;
    Sight _sight;
    float _bpBoostGauge = 0;
};

}  // namespace game
