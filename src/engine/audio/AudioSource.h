#pragma once

#include "engine/audio/AudioMixer.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace engine {

/// Plays one clip at a time, at its object's place or at no place.
class AudioSource : public Component {
    COMPONENT(AudioSource, Component)
public:
    const Ptr<AudioClip>& Clip() const { return clip.Get(); }
    void SetClip(const Ptr<AudioClip>& value);  // another clip ends what plays

    void Play();  // from the beginning, or from the time that was set
    void Stop();
    void Pause();
    void UnPause();
    bool IsPlaying() const;  // not while paused
    bool IsPaused() const;

    float Time() const;  // seconds into the clip
    void SetTime(float seconds);
    bool Loop() const { return loop; }
    void SetLoop(bool value);  // switched off, the clip still plays to its end
    float Volume() const { return volume; }
    void SetVolume(float value);
    bool Mute() const { return mute; }
    void SetMute(bool value);
    float Pitch() const { return pitch; }
    void SetPitch(float value);
    float PanStereo() const { return panStereo; }
    void SetPanStereo(float value);
    float ReverbZoneMix() const { return reverbZoneMix; }
    void SetReverbZoneMix(float value);
    /// One of the mixer's groups; -1: none.
    int Group() const { return group; }
    void SetGroup(int value);

    /// 0: heard the same everywhere, 1: from its place.
    void SetSpatialBlend(float value) { spatialBlend = value; }
    /// Share of the loudness at a distance: the template's curve over the way to `maxDistance`, or, without one, halved with every
    /// doubling past `minDistance`.
    float RollOff(float distance) const;

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void Place();

    AssetRef<AudioClip> clip;  // set by the template
    bool playOnAwake = false, loop = false, mute = false;
    float volume = 1, pitch = 1, panStereo = 0, reverbZoneMix = 1;
    float spatialBlend = 0;
    float minDistance = 1, maxDistance = 40;
    Curve rollOff;

    int group = -1;
    Voice voice;
    float start = 0;                      // where the next play begins
    float placeVolume = 1, placePan = 0;  // what distance and direction make of it
};

}  // namespace engine
