/*
 * Sets a placed defender up from its record, earns battle points at intervals and blocks the
 * walking mesh where it stands. Init must come first, since the rest reads the record it keeps.
 */
#include "battle/rules/manor/Tower.h"

#include "battle/rules/ground/Ground.h"
#include "battle/rules/stage/Stage.h"
#include "data/ManorDataUtil.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"

namespace game {

MEMBERS(Tower)

void Tower::Init(const TowerData& data, int32_t upgradeCount) {
    _data = &data;
    _upgradeCount = upgradeCount;
    Place(Format("{0}", data.type), data.width, data.height, data.angleConstraint, data.sensor ? Sight::Of(*data.sensor) : Sight{});
}
/// Without a sensor it is blind.
bool Tower::IsInSight(const IActor& target) const { return _data->sensor && PlacedActor::IsInSight(target); }

void Tower::UpdateByTime(float seconds) {
    PlacedActor::UpdateByTime(seconds);
    const int32_t amount = ManorDataUtil::GetBpBoostAmount(*_data, _upgradeCount);
    // Below 1 the gauge doesn't even run, as the test ends there. Time beyond the interval is
    // dropped on the reset, not carried over.
    if (amount < 1 || (_bpBoostGauge += seconds) < _data->bpBoostInterval) return;
    _bpBoostGauge = 0;
    if (Stage::CurrentMode().IncBattlePoint(amount)) Events().BattlePointBoosted(*this, amount);
}

void Tower::StandInTheWay() {
    constexpr float High = 2;
    NavMesh* mesh = Ground::Mesh();
    if (!mesh) return;
    const float half = StageGrid::CellSize / 2;
    // Width and height go in halved: 3 cells give 1.5.
    const uint32_t id = mesh->AddObstacle({Position(), {half * float(_data->width), High, half * float(_data->height)}, BaseAngle()});
    Events().Destroyed.Add([id](IActor&) {
        // Fetched anew, since the mesh may be gone by then.
        if (NavMesh* left = Ground::Mesh()) left->RemoveObstacle(id);
    });
}

}  // namespace game
