#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// A touch on a link in the label beside it opens the link outside the game.
class UILabelLinkOpener : public Component {
    COMPONENT(UILabelLinkOpener, Component)
public:
    /// For texts that come from outside. False: this one has no links.
    static bool AddComponentWhenIncludeURL(UILabel& label);

protected:
    void OnStart() override;

private:
    void Open();
};

}  // namespace game
