#pragma once

#include "battle/stage/GameMode.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

/// The one object of every scene with actors: its layout, its rules, and the wave it is in.
class Stage : public Component {
    COMPONENT(Stage, Component)
public:
    /// The loaded scene's, or null.
    static Stage* Instance();
    /// The present rules; a scene without has plain ones that allow little.
    static GameMode& CurrentMode();

    GameMode& Mode() const { return *_mode; }

    Event<int> WaveStartedEvent;
    Event<> PostInitEvent;

private:
    std::shared_ptr<GameMode> _mode = std::make_shared<GameMode>();
};

}  // namespace game
