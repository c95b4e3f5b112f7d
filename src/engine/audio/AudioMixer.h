#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/AudioClip.h"

namespace engine {

class Reverb;

/// One play of a clip. It goes stale when the play has ended; a stale one answers as silence does, and changes nothing.
struct Voice {
    uint32_t slot = 0, turn = 0;
    friend bool operator==(Voice, Voice) = default;
};

struct VoiceSettings {
    float volume = 1;
    float pitch = 1;   // also the speed
    float pan = 0;     // -1 left, 1 right
    float reverb = 1;  // share of the room's reverb
    bool loop = false;
    float start = 0;  // seconds into the clip
    int group = -1;   // from FindGroup; -1: straight into the mix
};

/// Mixes all sounds of the program into one stream.
///
/// Every sound belongs to a group, and every group to a volume that the player sets. The device asks for the stream from its own
/// thread; everything else is called by the main thread. Nothing is allocated while sounds only play.
class AudioMixer {
public:
    static constexpr float Silence = -80;  // decibels and below: not heard at all

    explicit AudioMixer(int rate = 44100);
    ~AudioMixer();
    int Rate() const { return rate; }

    // ---- groups ----
    void AddVolume(const String& name, float decibels);
    void AddGroup(const String& name, const String& volume);
    int FindGroup(std::string_view name) const;  // -1: none
    /// False when there is no such volume.
    bool SetVolume(std::string_view name, float decibels);
    /// Decibels; `otherwise` when there is none.
    float Volume(std::string_view name, float otherwise = 0) const;
    /// Lowers a group behind others, whatever its volume. 0: not at all.
    void Duck(int group, float decibels);

    // ---- voices ----
    Voice Play(const Ptr<AudioClip>& clip, const VoiceSettings& settings);
    void Stop(Voice voice);  // within a few milliseconds, without a click
    void SetPaused(Voice voice, bool paused);
    void SetVolume(Voice voice, float volume);
    /// Moves the volume there over so many seconds of playing. Ends the voice when asked for and there.
    void Fade(Voice voice, float volume, float seconds, bool thenStop = false);
    void SetPitch(Voice voice, float pitch);
    void SetPan(Voice voice, float pan);
    void SetReverb(Voice voice, float share);
    void SetLoop(Voice voice, bool loop);  // switched off, the clip plays on to its end
    void SetGroup(Voice voice, int group);
    void SetTime(Voice voice, float seconds);

    bool IsAlive(Voice voice) const;  // also while paused
    bool IsPaused(Voice voice) const;
    float Time(Voice voice) const;
    float Volume(Voice voice) const;
    int Count() const;

    /// How strong and how long the room answers that sounds are in. Level 0, the default, is no room.
    void SetRoom(float level, float seconds);

    // ---- the device ----
    /// The next frames of the stream: left, right, left ... From any thread. Many loud sounds add up to more than 1: see Limiter.
    void Mix(float* out, uint32_t frames);
    /// Lets time pass as if the frames had been heard. For a program without a device.
    void Skip(uint32_t frames);
    /// Once a frame, by the main thread: lets go of what has been played.
    void Sweep();

private:
    struct Playing;
    struct Volumes {
        String name;
        float decibels;
    };
    struct Group {
        String name;
        int volume;
        float duck = 1;
    };

    Playing* Find(Voice voice) const;
    void MixVoice(Playing& playing, float* out, uint32_t frames, float gain);
    static void Step(Playing& playing, uint64_t distance);
    static void MoveFade(Playing& playing, float seconds);

    const int rate;
    mutable std::mutex lock;
    std::vector<Volumes> volumes;
    std::vector<Group> groups;
    std::vector<float> gains;  // of the groups
    std::vector<std::unique_ptr<Playing>> voices;
    std::vector<float> send;
    std::unique_ptr<Reverb> reverb;
    float roomLevel = 0;
};

}  // namespace engine
