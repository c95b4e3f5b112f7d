#pragma once

#include <memory>

#include "core/Singleton.h"
#include "engine/base/Math.h"

namespace game {

class ActorGroup;
class PoolingEffect;

/// A mark on the ground where a group gathers, for as long as it does. One at a time.
class DestinationIndicator : public Component, public Singleton<DestinationIndicator> {
    COMPONENT(DestinationIndicator, Component)
public:
    static constexpr const char* ObjectName = "~DestinationIndicator";
    static constexpr bool DiesWithItsScene = true;

    void Show(Vec3 place, const std::shared_ptr<ActorGroup>& group);
    void Hide();

protected:
    void OnUpdate() override;

private:
    std::weak_ptr<ActorGroup> gathering;
    Ref<PoolingEffect> mark;
};

}  // namespace game
