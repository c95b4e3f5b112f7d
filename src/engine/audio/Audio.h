#pragma once

#include <memory>

#include "engine/audio/AudioMixer.h"
#include "engine/object/Event.h"

namespace engine {

/// Where the mix is heard.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;
    /// Once a frame. True when sound comes out elsewhere now, or nowhere: the player has put on headphones.
    virtual bool Frame(float seconds) = 0;
};

/// Hears nothing, but lets play time advance with the frames: who waits for a voice to end must not wait forever.
std::unique_ptr<AudioDevice> MakeSilentDevice(AudioMixer& mixer);

/// The program's sound: one mixer and the device that plays it. Silent until it is given another.
class Audio {
public:
    Audio();
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;

    /// The one that exists; null when there is none.
    static Audio* Instance();

    AudioMixer& Mixer() { return mixer; }
    void SetDevice(std::unique_ptr<AudioDevice> device);
    /// Once a frame, in real seconds.
    void Frame(float seconds);
    Event<> DeviceChanged;

private:
    AudioMixer mixer;
    std::unique_ptr<AudioDevice> device;
};

}  // namespace engine
