#pragma once

#include "engine/object/Component.h"

namespace engine {

/// The ears of the scene. Sounds with a place are heard from the one that was switched on last.
class AudioListener : public Component {
    COMPONENT(AudioListener, Component)
public:
    static AudioListener* Current();

protected:
    void OnEnable() override;
};

}  // namespace engine
