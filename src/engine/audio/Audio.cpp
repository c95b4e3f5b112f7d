#include "engine/audio/Audio.h"

namespace engine {
namespace {

Audio* current = nullptr;

class SilentDevice final : public AudioDevice {
public:
    explicit SilentDevice(AudioMixer& m) : mixer(m) {}
    bool Frame(float seconds) override {
        owed += double(seconds) * mixer.Rate();
        const uint32_t frames = uint32_t(owed);
        owed -= frames;
        mixer.Skip(frames);
        return false;
    }

private:
    AudioMixer& mixer;
    double owed = 0;  // frames, with the part that is still missing to a whole one
};

}  // namespace

std::unique_ptr<AudioDevice> MakeSilentDevice(AudioMixer& mixer) { return std::make_unique<SilentDevice>(mixer); }

Audio::Audio() : device(MakeSilentDevice(mixer)) { current = this; }
Audio::~Audio() {
    device = nullptr;  // its thread must not ask a mixer that is gone
    if (current == this) current = nullptr;
}

Audio* Audio::Instance() { return current; }

void Audio::SetDevice(std::unique_ptr<AudioDevice> value) { device = value ? std::move(value) : MakeSilentDevice(mixer); }

void Audio::Frame(float seconds) {
    if (device->Frame(seconds)) DeviceChanged();
    mixer.Sweep();
}

}  // namespace engine
