#pragma once

#include <vector>

#include "engine/base/Func.h"
#include "sound/SoundHandle.h"

namespace game {

/// Fades music and ambience. Of each tag the newest sound comes in and all others go out, then stop.
class BackgroundSoundFader {
public:
    using OnFinishedFadeOut = Func<void(SoundHandle&)>;

    /// Speed is loudness a second; 0 is at once. The first callback of a tag is kept.
    void FadeIn(const Ptr<SoundHandle>& handle, float fadeSpeed, float maximumVolume, const String& tag, OnFinishedFadeOut finished);
    void FadeOut(const String& tag);
    void FadeOutAll(float fadeSpeed);
    void OnUpdate(float seconds);

private:
    struct SoundFadeConfig {
        float targetVol;
        Ptr<SoundHandle> source;
        float fadeSpeed;
        bool isThere = false;  // from then on others may change the volume

        void SetTarget(float volume);
        void OnUpdate(float seconds);
        bool IsFinishedFadeOut() const { return targetVol <= 0 && source->Volume() <= 0; }
    };
    struct SoundFadeGroupConfig {
        String tag;
        OnFinishedFadeOut finished;
        std::vector<SoundFadeConfig> pendingSoundFadeConfigs, soundFadeConfigs;  // oldest first

        void ForceUpdateAllPendingSound();
        void OnUpdate(float seconds);
    };

    std::vector<SoundFadeGroupConfig> _soundFadeGroupConfigs;
};

}  // namespace game
