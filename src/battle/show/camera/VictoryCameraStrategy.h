#pragma once

#include "battle/show/camera/ICameraStrategy.h"

namespace game {

class IActor;

/// After a won battle: glides round to the front of the one who leads the winners. Runs on real time, through the slow motion. While the
/// screen is being recorded it frames all of them, and then goes on around them.
class VictoryCameraStrategy : public ICameraStrategy {
public:
    using ICameraStrategy::ICameraStrategy;
    CameraType Type() const override { return CameraType::Victory; }
    void Reset() override;
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig&) override {}

    /// In place of the leader, from the next Reset on.
    void SetOverrideTarget(IActor* actor);
    void MoveToEnd() { _elapsed = _duration; }

private:
    struct Framing {
        Vec3 target, direction;
        float distance = 0;
    };
    Ref<IActor> _overrideTarget;
    float _duration = 0, _elapsed = 0;  // 0: nothing to show yet
    Framing _from, _to;
    bool _circles = false;  // for a recording; from then on always
};

}  // namespace game
