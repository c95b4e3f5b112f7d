#pragma once

#include "battle/rules/actor/Character.h"
#include "battle/rules/manor/Facing.h"
#include "battle/rules/manor/StageGrid.h"

namespace game {

/// Somebody who was put on squares of a grid, to one of four sides. He turns and sees from there as far as he was made to.
class PlacedActor : public Character {
    COMPONENT(PlacedActor, Character)
public:
    const String& Id() const { return _id; }  // by which the grid knows who holds its squares

    float BaseAngle() const { return _facing.base; }
    void SetBaseAngle(float angle);
    bool CanTurn() const { return _facing.range > 0; }
    const Sight& GetSight() const { return _sight; }
    /// What it covers, here or there.
    Footprint Print() const { return Print(Position()); }
    Footprint Print(Vec3 at) const { return {at, BaseAngle(), _width, _height}; }
    /// Its squares are taken, or there are none.
    virtual bool IsInWrongPlace() const;
    /// Holds the squares under it, in place of those that it held; and no squares at all.
    void TakePlace();
    void LeavePlace();

    void LookAt(Vec3 position, bool force) override;
    void SetAngle(float degrees) override;
    bool IsInSight(const IActor& target) const override;

    bool ShowsSensor = false;  // for whoever plans: the ground that it sees

protected:
    static constexpr float AllAround = 360;  // as a range: it turns like everybody
    void Place(String id, int32_t width, int32_t height, float range, const Sight& sight);

private:
    String _id;
    int32_t _width = 1, _height = 1;
    Facing _facing;
    Sight _sight;
};

}  // namespace game
