#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace game {

/// A sum of money that a screen writes by itself, with the money's picture beside it: tells whether the player can pay it, as costs that
/// are records do. Layouts put it on what a button costs.
class UIPriceLabel : public Component {
    COMPONENT(UIPriceLabel, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    bool Lacks() const;

    std::optional<Color> payable;  // the label's own colour, while another shows that it can't be paid
    bool isPaled = false;          // the button around
    String sum, money;             // as they were when it was last told
    bool isStale = true;
};

}  // namespace game
