#pragma once

#include "core/Game.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Math.h"

namespace game {

/// One pooled audio source with its bookkeeping.
struct SoundSource {
    enum class ManageType { Auto /* handed out again once idle */, Manual /* kept for its owner */ };

    Ref<AudioSource> audio;
    int32_t revId = 0;  // raised by every new handle
    double loadedTime = 0;
    bool isDestroyIfStoped = false;
    ManageType type = ManageType::Auto;
    bool isManaged = false;  // made by the manager

    /// Idle. A new source has a moment's grace until its first play has started; a paused one is still wanted.
    bool IsUnused(double now) const;
    void Stop();
    void Pause();
    void UnPause();
};

/// One play of a sound. Once its source plays something else, the handle answers as silence does and changes nothing.
class SoundHandle {
public:
    static Ptr<SoundHandle> Create(const Ptr<SoundSource>& source);

    int32_t Id() const { return _id; }  // 1 for the first of the run, then 2, 3 ...
    AudioSource* Audio() const { return _source->audio.Get(); }
    Ptr<AudioClip> Clip() const;
    bool IsValid() const { return _revId == _source->revId; }
    bool IsPlaying() const;

    float Volume() const;
    void SetVolume(float value);
    float PanStereo() const;
    void SetPanStereo(float value);
    float ReverbZoneMix() const;
    void SetReverbZoneMix(float value);
    float Time() const;
    void SetTime(float seconds);
    float Length() const;
    float RemainLength() const;
    Vec3 Position() const;
    void SetPosition(Vec3 value);

    void Stop();
    void Pause();
    void Resume();
    void ChangeManageType(SoundSource::ManageType type);

private:
    static inline int32_t IdSeed = 0;
    int32_t _id = 0, _revId = 0;
    Ptr<SoundSource> _source;
};

}  // namespace game
