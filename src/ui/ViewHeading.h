#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Component.h"

namespace game {

/// The title and the way back of a view that nobody has drawn by hand yet. Gives way to the top bar while that is shown.
class ViewHeading : public Component {
    COMPONENT(ViewHeading, Component)
public:
    void Back();

    /// Set by the top bar.
    static inline Func<bool()> isReplaced;

protected:
    void OnUpdate() override;
};

}  // namespace game
