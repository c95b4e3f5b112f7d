#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// Lets the sound beside it go the way the game's time goes: deep and slow in a great moment, and held while all stands still.
class AudioPitchFromTimeScale : public Component {
    COMPONENT(AudioPitchFromTimeScale, Component)
public:
    float lerpSpeed = 5;  // a second of real time
    float minPitch = 0, maxPitch = 1.5f;

protected:
    void OnUpdate() override;
};

}  // namespace game
