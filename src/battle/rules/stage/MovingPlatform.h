#pragma once

#include "core/RecordBasics.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"

namespace engine {
struct EnumType;
}

namespace game {

class IActor;

/// A stop of a platform, or a point on its way.
class MovingPlatformPath : public Component {
    COMPONENT(MovingPlatformPath, Component)
public:
    Ref<GameObject> connector;  // a gangway, there only while the platform rests here

    void Arrive() { Connect(true); }
    void Depart() { Connect(false); }

private:
    void Connect(bool on);
};

/// Ground that moves there and back along its stops, rests at both ends, and carries whoever stands on it.
///
/// It is a box, its collider. Below its whole way lies ordinary ground, of which only the part can be walked on where it is now.
class MovingPlatform : public Component {
    COMPONENT(MovingPlatform, Component)
public:
    enum class ActivateType : int32_t { OnStart, OnManual };

    ActivateType activateType = ActivateType::OnStart;
    List<Ref<MovingPlatformPath>> paths = Empty;
    float stayTime = 5, speed = 1;

    void Activate();
    /// It stops where it next could rest.
    void Deactivate() { _activated = false; }
    void Jump(size_t path);
    bool IsMoving() const { return _moving; }

    Event<bool> Opened;  // for whoever shows it: one can step on and off, or no longer

protected:
    void OnStart() override;

private:
    void Step(float seconds);
    void Leave();
    void MoveTo(Vec3 place);
    void Keep(IActor& rider);
    void CloseGaps();

    size_t _cur = 0;  // where it is, or where it goes
    bool _runs = false, _activated = false, _moveToNext = true, _moving = false;
    float _rest = 0;
    std::vector<uint32_t> _gaps;  // on the ground: two for each leg of the way
    Vec3 _gapsFor;
    std::vector<Ref<IActor>> _riders;  // as it came here
};
const EnumType* EnumNames(const MovingPlatform::ActivateType*);

}  // namespace game
