#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

/// One button of several that do the same to different things: a click on the button beside it tells which one it is.
class UIKeyButton : public Component {
    COMPONENT(UIKeyButton, Component)
public:
    String key;
    Event<const String&> OnClick;

protected:
    void OnStart() override;
};

}  // namespace game
