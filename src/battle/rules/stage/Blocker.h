#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"

namespace game {

/// A wall of light across the way, as wide as its object's scale. While it is there nobody walks through; triggers put it up and take it
/// away by switching its object.
class Blocker : public Component {
    COMPONENT(Blocker, Component)
public:
    bool deactivateOnAwake = false;  // it waits for its trigger

    /// Where its panes stand: side by side, with a margin at both ends, and never none.
    std::vector<Vec3> Panes() const;

    Event<bool> Raised;  // for whoever shows it: up, or down

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    uint32_t _obstacle = 0;  // on the ground; 0: none
};

}  // namespace game
