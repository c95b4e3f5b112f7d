#pragma once

#include <vector>

#include "engine/base/Dict.h"
#include "sound/SoundHandle.h"

namespace game {

/// The one player of every sound: effects, interface, voices, music and ambience.
///
/// Sources are pooled and clips kept by name. Of one clip only so many play at a time, and the beginning of a clip's name decides in
/// which group it is mixed: ui_, sfx_, battle_, bgm_, amb_, amb_object_ and voice. Music steps back behind voices and short tunes.
class SoundManager : public Component {
    COMPONENT(SoundManager, Component)
public:
    using ManageType = SoundSource::ManageType;

    static SoundManager& Instance();  // made at first use; survives scenes
    static bool HasInstance();
    static void DestroyInstance();

    // ---- play: null when there is no such clip, or too many of it play already ----
    Ptr<SoundHandle> Play2D(const String& clipName, bool loop = false, float volume = 1, bool force = false,
                            bool isDestroyIfStopped = false);
    Ptr<SoundHandle> Play2D(const Ptr<AudioClip>& clip, bool loop, float volume, bool force, bool isDestroyIfStopped,
                            const String& mixerName, ManageType type);
    void Play2D(AudioSource* source, const Ptr<AudioClip>& clip, bool loop, float volume, bool force);  // on a source of the caller's
    Ptr<SoundHandle> Play3D(const String& clipName, Vec3 position, bool loop = false, bool isDestroyIfStopped = false, float volume = 1);
    Ptr<SoundHandle> Play3D(const Ptr<AudioClip>& clip, Vec3 position, bool loop, bool isDestroyIfStopped, float volume);
    Ptr<SoundHandle> Play3D(AudioSource* source, bool isDestroyIfStopped);  // a source of the caller's, set up by its template

    void StopSound(const Ptr<AudioClip>& clip);
    void StopLoop(const Ptr<AudioClip>& clip);  // everything that plays it finishes its pass
    int32_t Get2DPlayingCount(const Ptr<AudioClip>& clip) const { return PlayingCount(clip, _2dSources); }
    int32_t Get3DPlayingCount(const Ptr<AudioClip>& clip) const { return PlayingCount(clip, _3dSources); }

    // ---- clips and sources ----
    Ptr<AudioClip> GetClip(const String& name) { return Load(name); }
    Ptr<AudioClip> Load(const String& name);
    void UnloadUnusedSounds();
    void AddNonRecyclableSource(AudioSource& source);  // never handed out for other sounds

    // ---- volumes: "MusicVolume", "EffectVolume", "VoiceVolume", from 0 to 100 ----
    void SetUserVolume(const String& group, int32_t volume);
    int32_t GetUserVolume(const String& group) const;
    float ConvertUserVolumeToMixerVolume(const String& group, int32_t volume) const;  // decibels
    float GetMaxMixerVolume(const String& group) const;
    float GetMinMixerVolume() const { return AudioMixer::Silence; }
    int GetMixerGroup(const String& soundName);  // -1: none

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    using Sources = std::vector<Ptr<SoundSource>>;

    Ptr<SoundSource> GetSource(Sources& pool, const char* name, bool isDestroyIfStopped);
    int32_t PlayingCount(const Ptr<AudioClip>& clip, const Sources& pool) const;
    bool IsTooMany(const Ptr<AudioClip>& clip, const Sources& pool) const { return PlayingCount(clip, pool) > MaxPlayCount; }
    bool IsCrowdedFrame(const AudioClip& clip);
    void MakeRoom();
    void ApplyUserVolumes();

    int32_t MaxPlayCount = 3;       // a clip is refused when more than this many play: four at once sound
    Curve userVolumeGradientCurve;  // share of the slider to share of the way from silence to the loudest, in decibels

    Dict<String, Ptr<AudioClip>> _clips;
    Sources _2dSources, _3dSources;
    std::vector<Ref<AudioSource>> _nonRecyclableSources;
    Dict<String, int> _cachedMixerGroups;
    std::vector<const AudioClip*> _startedInFrame;  // at places
    uint64_t _frame = 0;
    float _ducked = 0;  // decibels
};

}  // namespace game
