/*
 * Mixes the playing voices into one stereo stream of floats. Play puts a clip into a slot and
 * returns a handle; the setters change the slot under the lock, and Mix takes the same lock to add
 * up the voices and the reverb. Skip moves play time on without sound. A voice ends as Done in
 * either of them, and Sweep then releases its clip and frees the slot, so Sweep has to be called
 * regularly for slots to be used again. A handle's turn tells its voice from later ones in the
 * same slot.
 */
#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/audio/Reverb.h"

namespace engine {
namespace {

constexpr uint64_t One = uint64_t(1) << 32;  // positions count frames in 32.32 bits

using Four = float __attribute__((ext_vector_type(4)));  // two frames
using FourShorts = int16_t __attribute__((ext_vector_type(4)));

// -20 decibels give 0.1 and 0 give 1; at Silence or below it is exactly 0, which lets MixVoice
// leave out the adding.
float GainOf(float decibels) { return decibels <= AudioMixer::Silence ? 0 : std::pow(10.0f, decibels / 20); }

/// Loudness of both sides, moving evenly through a run.
struct Ramp {
    float left, right, leftStep, rightStep;
    Four At(uint32_t frame) const {
        const float f = float(frame);
        return Four{left + leftStep * f, right + rightStep * f, left + leftStep * (f + 1), right + rightStep * (f + 1)};
    }
};

template <bool WithSend>
void AddRun(const int16_t* samples, uint32_t frames, float* out, float* send, float share, const Ramp& ramp) {
    Four gain = ramp.At(0);
    // Two frames are done at a time, so the gain moves by twice the step of one.
    const Four step = {2 * ramp.leftStep, 2 * ramp.rightStep, 2 * ramp.leftStep, 2 * ramp.rightStep};
    uint32_t n = 0;
    for (; n + 2 <= frames; n += 2, gain += step) {
        FourShorts in;
        Four mixed;
        std::memcpy(&in, samples + 2 * n, sizeof in);
        std::memcpy(&mixed, out + 2 * n, sizeof mixed);
        const Four heard = __builtin_convertvector(in, Four) * gain;
        mixed += heard;
        std::memcpy(out + 2 * n, &mixed, sizeof mixed);
        if constexpr (WithSend) {
            std::memcpy(&mixed, send + 2 * n, sizeof mixed);
            mixed += heard * share;
            std::memcpy(send + 2 * n, &mixed, sizeof mixed);
        }
    }
    if (n < frames)
        for (uint32_t side = 0; side < 2; ++side) {
            const float heard = float(samples[2 * n + side]) * gain[side];
            out[2 * n + side] += heard;
            if constexpr (WithSend) send[2 * n + side] += heard * share;
        }
}

/// The same at another speed, between two frames where need be.
template <bool WithSend>
void AddBentRun(const int16_t* samples, uint64_t position, uint64_t step, uint32_t frames, float* out, float* send, float share,
                const Ramp& ramp) {
    float left = ramp.left, right = ramp.right;
    for (uint32_t n = 0; n < frames; ++n, position += step, left += ramp.leftStep, right += ramp.rightStep) {
        // Reads two frames, `s[2]` and `s[3]` being the next one, so the frame after the last
        // played one has to be in memory.
        const int16_t* s = samples + 2 * (position >> 32);
        // The lower 32 bits are cut to 24, which a float holds exactly; rounding can't lift the
        // fraction to 1.
        const float between = float(uint32_t(position) >> 8) * 0x1p-24f;
        const float l = (float(s[0]) + float(s[2] - s[0]) * between) * left, r = (float(s[1]) + float(s[3] - s[1]) * between) * right;
        out[2 * n] += l;
        out[2 * n + 1] += r;
        if constexpr (WithSend) {
            send[2 * n] += l * share;
            send[2 * n + 1] += r * share;
        }
    }
}

}  // namespace

// A slot goes from Free to Alive, then to Done, directly or by way of Ending, and back to Free in
// Sweep. `turn` grows with each use, so old handles no longer fit.
struct AudioMixer::Playing {
    enum State : uint8_t { Free, Alive, Ending /* stopped, and not yet silent */, Done };
    State state = Free;
    bool paused = false, loop = false, heard = false, stopAfterFade = false;
    uint32_t turn = 0;
    int group = -1;
    Ptr<AudioClip> clip;
    uint64_t position = 0, step = One;
    float volume = 1, pan = 0, reverb = 1;
    float fadeTo = 1, fadeSpeed = 0;  // a second; 0: no fade
    float left = 0, right = 0;        // as loud as it last was

    void SetPitch(float pitch, int mixRate) {
        // A clip at 22050 in a mix at 44100 has a step of half a frame at pitch 1. A pitch of 0
        // gives step 0: the voice stands still.
        step = uint64_t(double(std::clamp(pitch, 0.0f, 16.0f)) * clip->Rate() / mixRate * double(One));
    }
    void SetTime(float seconds) {
        position = uint64_t(std::clamp(double(seconds) * clip->Rate() + 0.5, 0.0, double(clip->Frames()))) << 32;
    }
};

AudioMixer::AudioMixer(int r) : rate(r) {}
AudioMixer::~AudioMixer() = default;

// ---- groups ----

void AudioMixer::AddVolume(const String& name, float decibels) {
    // SetVolume takes the lock itself, so this call comes before the guard.
    if (SetVolume(name, decibels)) return;
    const std::lock_guard guard(lock);
    volumes.push_back({name, decibels});
}

void AudioMixer::AddGroup(const String& name, const String& volume) {
    const std::lock_guard guard(lock);
    int index = -1;
    float gain = 1;
    for (size_t i = 0; i < volumes.size(); ++i)
        if (volumes[i].name == volume) index = int(i), gain = GainOf(volumes[i].decibels);
    for (size_t i = 0; i < groups.size(); ++i)
        if (groups[i].name == name) {
            // The entry is reused, so that the index voices hold for this name stays right.
            // `gains` runs parallel to `groups`.
            groups[i].volume = index;
            groups[i].duck = 1;  // whoever had lowered it is gone
            gains[i] = gain;
            return;
        }
    groups.push_back({name, index});
    gains.push_back(gain);
}

int AudioMixer::FindGroup(std::string_view name) const {
    for (size_t i = 0; i < groups.size(); ++i)
        if (groups[i].name == name) return int(i);
    return -1;
}

bool AudioMixer::SetVolume(std::string_view name, float decibels) {
    const std::lock_guard guard(lock);
    for (size_t i = 0; i < volumes.size(); ++i) {
        if (!(volumes[i].name == name)) continue;
        volumes[i].decibels = decibels;
        for (size_t k = 0; k < groups.size(); ++k)
            if (groups[k].volume == int(i)) gains[k] = GainOf(decibels);
        return true;
    }
    return false;
}

float AudioMixer::Volume(std::string_view name, float otherwise) const {
    for (const Volumes& volume : volumes)
        if (volume.name == name) return volume.decibels;
    return otherwise;
}

void AudioMixer::Duck(int group, float decibels) {
    const std::lock_guard guard(lock);
    // Kept apart from `gains`, so that ducking and the volume setting don't overwrite each other;
    // Mix multiplies them.
    if (group >= 0 && group < int(groups.size())) groups[size_t(group)].duck = GainOf(decibels);
}

// ---- voices ----

AudioMixer::Playing* AudioMixer::Find(Voice voice) const {
    // Callers hold the lock. Turn 0 belongs to no voice, as the first use of a slot gets 1. A
    // stopped voice isn't found any more, even while it fades out.
    if (voice.turn == 0 || voice.slot >= voices.size()) return nullptr;
    Playing& found = *voices[voice.slot];
    return found.turn == voice.turn && found.state == Playing::Alive ? &found : nullptr;
}

Voice AudioMixer::Play(const Ptr<AudioClip>& clip, const VoiceSettings& settings) {
    if (!clip || clip->Frames() == 0) return {};
    const std::lock_guard guard(lock);
    uint32_t slot = 0;
    while (slot < voices.size() && voices[slot]->state != Playing::Free) ++slot;
    if (slot == voices.size()) voices.push_back(std::make_unique<Playing>());
    Playing& p = *voices[slot];
    // Saved before the slot is reset, or handles of its earlier voice could fit the new one.
    const uint32_t turn = p.turn + 1;
    p = Playing();
    p.state = Playing::Alive;
    p.turn = turn;
    p.clip = clip;
    p.loop = settings.loop;
    p.group = settings.group;
    p.volume = settings.volume;
    p.pan = settings.pan;
    p.reverb = settings.reverb;
    p.SetPitch(settings.pitch, rate);
    p.SetTime(settings.start);
    return {slot, turn};
}

void AudioMixer::Stop(Voice voice) {
    const std::lock_guard guard(lock);
    // A voice in the midst of sounding gets Ending, and the next run takes it down to silence
    // without a click. A paused or still unheard one is Done at once.
    if (Playing* p = Find(voice)) p->state = p->paused || !p->heard ? Playing::Done : Playing::Ending;
}

void AudioMixer::SetPaused(Voice voice, bool paused) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->paused = paused;
}

void AudioMixer::SetVolume(Voice voice, float volume) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) {
        p->volume = volume;
        p->fadeSpeed = 0;
    }
}

void AudioMixer::Fade(Voice voice, float volume, float seconds, bool thenStop) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) {
        p->fadeTo = volume;
        // From 1 to 0 in 2 seconds is 0.5 a second. The lower bounds keep the speed above 0, which
        // would mean no fade, and avoid dividing by 0.
        p->fadeSpeed = std::max(std::abs(volume - p->volume), 1e-6f) / std::max(seconds, 1e-6f);
        p->stopAfterFade = thenStop;
    }
}

void AudioMixer::SetPitch(Voice voice, float pitch) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->SetPitch(pitch, rate);
}

void AudioMixer::SetPan(Voice voice, float pan) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->pan = pan;
}

void AudioMixer::SetReverb(Voice voice, float share) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->reverb = share;
}

void AudioMixer::SetLoop(Voice voice, bool loop) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->loop = loop;
}

void AudioMixer::SetGroup(Voice voice, int group) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->group = group;
}

void AudioMixer::SetTime(Voice voice, float seconds) {
    const std::lock_guard guard(lock);
    if (Playing* p = Find(voice)) p->SetTime(seconds);
}

bool AudioMixer::IsAlive(Voice voice) const {
    const std::lock_guard guard(lock);
    return Find(voice) != nullptr;
}

bool AudioMixer::IsPaused(Voice voice) const {
    const std::lock_guard guard(lock);
    const Playing* p = Find(voice);
    return p && p->paused;
}

float AudioMixer::Time(Voice voice) const {
    const std::lock_guard guard(lock);
    const Playing* p = Find(voice);
    return p ? float(double(p->position) / double(One) / p->clip->Rate()) : 0;
}

float AudioMixer::Volume(Voice voice) const {
    const std::lock_guard guard(lock);
    const Playing* p = Find(voice);
    return p ? p->volume : 0;
}

int AudioMixer::Count() const {
    const std::lock_guard guard(lock);
    return int(std::count_if(voices.begin(), voices.end(), [](const auto& p) { return p->state == Playing::Alive; }));
}

void AudioMixer::SetRoom(float level, float seconds) {
    // The reverb is built before the lock is taken, and the old one, swapped into `made`, is
    // destroyed after it is released, so Mix isn't held up by either.
    auto made = level > 0 ? std::make_unique<Reverb>(rate, seconds) : nullptr;
    const std::lock_guard guard(lock);
    reverb.swap(made);
    roomLevel = level;
}

// ---- the stream ----

/// Moves on by so much of the clip: round the loop, or to the end.
void AudioMixer::Step(Playing& p, uint64_t distance) {
    // A voice already past the loop's end isn't caught by it and plays to the clip's end.
    const bool inLoop = p.loop && p.position < uint64_t(p.clip->LoopEnd()) << 32;
    p.position += distance;
    const uint64_t end = uint64_t(inLoop ? p.clip->LoopEnd() : p.clip->Frames()) << 32;
    if (p.position < end) return;
    if (inLoop) {
        const uint64_t start = uint64_t(p.clip->LoopStart()) << 32;
        // With a loop from 100 to 400, a step from 390 by 630 comes to 1020; 620 past the end,
        // modulo 300, leaves 20, so it goes on at 120.
        p.position = start + (p.position - end) % (end - start);
    } else {
        p.position = end;
        p.state = Playing::Done;
    }
}

void AudioMixer::MoveFade(Playing& p, float seconds) {
    if (p.fadeSpeed <= 0) return;
    const float way = p.fadeTo - p.volume, step = p.fadeSpeed * seconds;
    if (std::abs(way) > step) {
        p.volume += way > 0 ? step : -step;
        return;
    }
    p.volume = p.fadeTo;
    p.fadeSpeed = 0;
    // In Mix, MixVoice follows at once and ramps the voice down from its last loudness in this
    // same run.
    if (p.stopAfterFade) p.state = Playing::Ending;
}

void AudioMixer::MixVoice(Playing& p, float* out, uint32_t frames, float gain) {
    const AudioClip& clip = *p.clip;
    // Dividing by 32768 brings 16-bit samples to the range of -1 to 1. A target of 0 for a stopped
    // or paused voice makes this run its fade-out.
    const float loudness = p.state == Playing::Ending || p.paused ? 0 : p.volume * gain / 32768;
    const float left = loudness * std::min(1.0f, 1 - p.pan), right = loudness * std::min(1.0f, 1 + p.pan);
    if (!p.heard) p.left = left, p.right = right;  // begins as sharply as it was recorded
    p.heard = true;
    const Ramp whole = {p.left, p.right, (left - p.left) / float(frames), (right - p.right) / float(frames)};
    const bool silent = p.left == 0 && p.right == 0 && left == 0 && right == 0;
    const float share = reverb ? p.reverb * roomLevel : 0;

    for (uint32_t done = 0; done < frames && p.state != Playing::Done;) {
        const bool inLoop = p.loop && p.position < uint64_t(clip.LoopEnd()) << 32;
        const uint32_t ready = clip.Ready(), end = inLoop ? clip.LoopEnd() : clip.Frames();
        // While decoding goes on, the last ready frame is held back, since interpolation needs the
        // one after it: 11025 ready frames make 11024 readable. Past that the voice waits where it
        // is and isn't advanced.
        const uint64_t readable = uint64_t(ready == clip.Frames() ? end : std::min(end, std::max(ready, 1u) - 1)) << 32;
        uint32_t run = frames - done;
        // Rounded up to the output frames that begin before the limit: 10 frames at step 3 take 4,
        // from 0, 3, 6 and 9. The step must not be 0 here; Mix sees to that.
        if (p.position < readable) run = uint32_t(std::min<uint64_t>(run, (readable - p.position + p.step - 1) / p.step));
        else if (readable < uint64_t(end) << 32) break;  // not decoded yet: it waits
        if (!silent && p.position < readable) {
            const Ramp ramp = {whole.left + whole.leftStep * float(done), whole.right + whole.rightStep * float(done), whole.leftStep,
                               whole.rightStep};
            float *to = out + 2 * done, *sent = share > 0 ? send.data() + 2 * done : nullptr;
            if (p.step == One && uint32_t(p.position) == 0) {
                const int16_t* from = clip.Samples() + 2 * (p.position >> 32);
                if (share > 0) AddRun<true>(from, run, to, sent, share, ramp);
                else AddRun<false>(from, run, to, sent, share, ramp);
            } else {
                if (share > 0) AddBentRun<true>(clip.Samples(), p.position, p.step, run, to, sent, share, ramp);
                else AddBentRun<false>(clip.Samples(), p.position, p.step, run, to, sent, share, ramp);
            }
        }
        Step(p, p.step * run);
        done += run;
    }
    // The next run starts its ramp here, which keeps the loudness from jumping.
    p.left = left;
    p.right = right;
    if (p.state == Playing::Ending) p.state = Playing::Done;
}

void AudioMixer::Mix(float* out, uint32_t frames) {
    const std::lock_guard guard(lock);
    std::fill_n(out, size_t(frames) * 2, 0.0f);
    if (reverb) send.assign(size_t(frames) * 2, 0);
    for (const auto& voice : voices) {
        Playing& p = *voice;
        // At step 0 a voice is passed over below, so a stopped one would never get to Done.
        if (p.state == Playing::Ending && p.step == 0) p.state = Playing::Done;
        if ((p.state != Playing::Alive && p.state != Playing::Ending) || p.step == 0) continue;
        // A paused voice gets one more run to fade out and is passed over from then on.
        if (p.paused && p.left == 0 && p.right == 0) continue;
        if (!p.paused) MoveFade(p, float(frames) / float(rate));
        const bool isGrouped = p.group >= 0 && p.group < int(gains.size());
        MixVoice(p, out, frames, isGrouped ? gains[size_t(p.group)] * groups[size_t(p.group)].duck : 1);
    }
    if (reverb) {
        bool asked = false;
        for (const float s : send) asked |= s != 0;
        // Goes on after the last sent sound until the reverb is quiet, so that its tail isn't cut
        // off.
        if (asked || !reverb->IsQuiet()) reverb->Process(send.data(), out, frames);
    }
}

void AudioMixer::Skip(uint32_t frames) {
    const std::lock_guard guard(lock);
    for (const auto& voice : voices) {
        Playing& p = *voice;
        if (p.state == Playing::Ending) p.state = Playing::Done;
        if (p.state != Playing::Alive || p.paused) continue;
        MoveFade(p, float(frames) / float(rate));
        // MoveFade may just have stopped the voice. Decoding isn't waited for: time goes on by
        // itself.
        if (p.state == Playing::Alive) Step(p, p.step * frames);
    }
}

void AudioMixer::Sweep() {
    const std::lock_guard guard(lock);
    for (const auto& voice : voices)
        if (voice->state == Playing::Done) {
            // Done voices keep their clip until here, so Mix doesn't release sound memory.
            voice->clip = nullptr;
            voice->state = Playing::Free;
        }
}

}  // namespace engine
