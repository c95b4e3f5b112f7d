#include <atomic>

#include <SDL.h>

#include "engine/audio/Limiter.h"
#include "engine/base/Log.h"
#include "engine/device/AudioOutput.h"

namespace engine {
namespace {

class SdlAudio final : public AudioDevice {
public:
    explicit SdlAudio(AudioMixer& m) : mixer(m), silent(MakeSilentDevice(m)) {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
            LogWarning(std::string("no sound system: ") + SDL_GetError());
            return;
        }
        ready = true;
        SDL_AddEventWatch(&Watch, this);
        Open();
    }

    ~SdlAudio() override {
        if (!ready) return;
        SDL_DelEventWatch(&Watch, this);
        // Closing waits until the system takes sound, and another program may keep the device from it for hours.
        if (device && SDL_GetTicks64() > asked + 500) {
            SDL_PauseAudioDevice(device, 1);
            return;
        }
        Close();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    bool Frame(float seconds) override {
        const bool changed = plugged.exchange(false);
        // Nobody tells when a sound server that has ended is back. Its devices stay in the list.
        silence = device || SDL_GetNumAudioDevices(0) == 0 ? 0 : silence + seconds;
        // What plays on, or was moved to another device, is left alone.
        if ((changed && SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) || silence > 2) {
            Close();
            Open();
            silence = 0;
        }
        if (!device) silent->Frame(seconds);
        return changed;
    }

private:
    void Open() {
        SDL_AudioSpec wanted{};
        wanted.freq = mixer.Rate();
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 2;
        wanted.samples = 512;  // 12 ms: a click is heard with its button
        wanted.callback = [](void* self, Uint8* out, int bytes) {
            SdlAudio& audio = *static_cast<SdlAudio*>(self);
            audio.asked = SDL_GetTicks64();
            const uint32_t frames = uint32_t(bytes) / (2 * sizeof(float));
            audio.mixer.Mix(reinterpret_cast<float*>(out), frames);
            audio.limiter.Process(reinterpret_cast<float*>(out), frames);
        };
        wanted.userdata = this;
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        asked = SDL_GetTicks64();
        if (device) SDL_PauseAudioDevice(device, 0);
        else if (silence == 0) LogWarning(std::string("no sound: ") + SDL_GetError());
    }
    void Close() {
        if (device) SDL_CloseAudioDevice(device);
        device = 0;
    }

    /// Called by whichever thread notices.
    static int Watch(void* self, SDL_Event* event) {
        if ((event->type == SDL_AUDIODEVICEADDED || event->type == SDL_AUDIODEVICEREMOVED) && !event->adevice.iscapture)
            static_cast<SdlAudio*>(self)->plugged = true;
        return 1;
    }

    AudioMixer& mixer;
    Limiter limiter{mixer.Rate()};
    std::unique_ptr<AudioDevice> silent;
    SDL_AudioDeviceID device = 0;
    bool ready = false;
    float silence = 0;  // seconds without a device
    std::atomic<bool> plugged = false;
    std::atomic<uint64_t> asked = 0;  // when the system last wanted sound
};

}  // namespace

std::unique_ptr<AudioDevice> OpenAudioOutput(AudioMixer& mixer) { return std::make_unique<SdlAudio>(mixer); }

}  // namespace engine
