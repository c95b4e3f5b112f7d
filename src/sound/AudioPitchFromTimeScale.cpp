/*
 * Draws the pitch of the sound beside it towards the world's time scale, kept between minPitch and
 * maxPitch.
 */
#include "sound/AudioPitchFromTimeScale.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(AudioPitchFromTimeScale, lerpSpeed, minPitch, maxPitch)

void AudioPitchFromTimeScale::OnUpdate() {
    const WorldClock& clock = GetWorld().Clock();
    AudioSource* source = Object().Get<AudioSource>();
    if (!source) return;
    const float wanted = std::clamp(clock.scale, minPitch, maxPitch), now = source->Pitch();
    if (now == wanted) return;
    constexpr float Unheard = 0.002f;
    // Lerp alone only creeps closer; the last 0.002 is jumped, so that later updates can return
    // early.
    const bool isThere = std::abs(wanted - now) < Unheard;
    source->SetPitch(isThere ? wanted : Lerp(now, wanted, std::clamp(clock.unscaledDelta * lerpSpeed, 0.0f, 1.0f)));
}

}  // namespace game
