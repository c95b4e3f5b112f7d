/*
 * Holds decoded 16-bit stereo samples and fills them while they may already be played. Read opens
 * a decoder and hands it to AudioDecoding, which decodes the first piece on the calling thread and
 * queues the rest for one worker. Samples are written first and `ready` is raised after them with
 * release order, so a reader that goes by Ready() sees finished frames. Jobs hold their clips
 * weakly, so a clip nobody uses any more is dropped from the queue.
 */
#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <mutex>
#include <thread>

#include "engine/audio/AudioDecoder.h"

namespace engine {

/// One worker for all clips. It goes on with the one that has least, so that short sounds never wait for a tune.
class AudioDecoding {
public:
    static AudioDecoding& Instance() {
        static AudioDecoding decoding;
        return decoding;
    }

    ~AudioDecoding() {
        {
            // Set under the lock, or the worker could check `ending`, miss the change and then
            // sleep through the wake-up.
            const std::lock_guard guard(lock);
            ending = true;
        }
        wake.notify_one();
        if (worker.joinable()) worker.join();
    }

    /// Decodes the beginning here and leaves the rest to the worker.
    void Take(const Ptr<AudioClip>& clip, std::unique_ptr<AudioDecoder> decoder) {
        if (Continue(*clip, *decoder)) return;
        const std::lock_guard guard(lock);
        jobs.push_back({clip, std::move(decoder)});
        if (!worker.joinable()) worker = std::thread([this] { Work(); });
        wake.notify_one();
    }

private:
    struct Job {
        std::weak_ptr<AudioClip> clip;
        std::unique_ptr<AudioDecoder> decoder;
    };

    /// A quarter of a second more. True when the clip is complete.
    static bool Continue(AudioClip& clip, AudioDecoder& decoder) {
        // At a rate of 44100 a piece is 11025 frames; the last one is cut to what is left. Fewer
        // frames than wanted mean that the decoder has ended, and Complete silences the remainder.
        const uint32_t ready = clip.Ready(), wanted = std::min(uint32_t(clip.rate) / 4, clip.frames - ready);
        const uint32_t got = decoder.Read(clip.samples.get() + size_t(ready) * 2, wanted);
        if (got < wanted || ready + got == clip.frames) {
            clip.Complete(ready + got);
            return true;
        }
        clip.ready.store(ready + got, std::memory_order_release);
        return false;
    }

    void Work() {
        std::unique_lock guard(lock);
        while (!ending) {
            if (jobs.empty()) {
                wake.wait(guard);
                continue;
            }
            // A clip that is gone counts as 0 ready frames, so its job is picked early and thrown
            // away.
            size_t next = 0;
            uint32_t least = UINT32_MAX;
            for (size_t i = 0; i < jobs.size(); ++i) {
                const Ptr<AudioClip> clip = jobs[i].clip.lock();
                const uint32_t ready = clip ? clip->Ready() : 0;
                if (ready < least) least = ready, next = i;
            }
            // The job leaves the list before the lock is released, as Take may add to `jobs`
            // during decoding.
            Job job = std::move(jobs[next]);
            jobs.erase(jobs.begin() + long(next));
            guard.unlock();
            const Ptr<AudioClip> clip = job.clip.lock();
            const bool done = !clip || Continue(*clip, *job.decoder);
            guard.lock();
            if (!done) jobs.push_back(std::move(job));
        }
    }

    std::mutex lock;
    std::condition_variable wake;
    std::vector<Job> jobs;
    std::thread worker;
    bool ending = false;
};

AudioClip::AudioClip(const String& n, int r, uint32_t f) : name(n), rate(r), frames(f), loopEnd(f) {
    // One frame more than the clip has, for the one that Complete writes past the end;
    // interpolation reads it.
    samples.reset(static_cast<int16_t*>(std::malloc((size_t(f) + 1) * 2 * sizeof(int16_t))));
    if (!samples) throw std::bad_alloc();
}

void AudioClip::Free::operator()(int16_t* memory) const { std::free(memory); }

/// A file that ends too early is silent from there on. The frame past the end is what a loop goes on with.
void AudioClip::Complete(uint32_t decoded) {
    std::fill(samples.get() + size_t(decoded) * 2, samples.get() + (size_t(frames) + 1) * 2, int16_t(0));
    if (decoded > 0 && loopEnd == frames) {
        samples[size_t(frames) * 2] = samples[size_t(loopStart) * 2];
        samples[size_t(frames) * 2 + 1] = samples[size_t(loopStart) * 2 + 1];
    }
    ready.store(frames, std::memory_order_release);
}

uint32_t AudioClip::Append(uint32_t at, const int16_t* more, uint32_t count) {
    // With 1000 frames in the clip, 300 more at 900 are cut to 100.
    const uint32_t end = at + std::min(count, frames - std::min(at, frames));
    std::copy_n(more, size_t(end - at) * 2, samples.get() + size_t(at) * 2);
    ready.store(end == frames ? end - 1 : end, std::memory_order_release);  // the last frame comes with the one that follows it
    return end;
}

void AudioClip::SetLoop(uint32_t start, uint32_t end) {
    if (start >= end || end > frames) return;
    loopStart = start;
    loopEnd = end;
}

Ptr<AudioClip> AudioClip::FromSamples(const String& name, const std::vector<int16_t>& samples, int rate) {
    // An odd last sample has no partner and is left out.
    const auto clip = std::make_shared<AudioClip>(name, rate, uint32_t(samples.size() / 2));
    std::copy_n(samples.begin(), size_t(clip->frames) * 2, clip->samples.get());
    clip->Complete(clip->frames);
    return clip;
}

Ptr<AudioClip> AudioClip::Read(const String& name, std::vector<uint8_t> file, String* error) {
    auto decoder = AudioDecoder::Open(std::move(file), error);
    if (!decoder) return nullptr;
    const auto clip = std::make_shared<AudioClip>(name, decoder->rate, decoder->frames);
    // Has to come before Take, since Complete looks at the loop to fill the extra frame. A decoder
    // without loop tags gives 0, 0, which SetLoop refuses, and the whole clip stays the loop.
    clip->SetLoop(decoder->loopStart, decoder->loopEnd);
    AudioDecoding::Instance().Take(clip, std::move(decoder));
    return clip;
}

Ptr<AudioClip> AudioClip::Load(const String& path, String* error) {
    std::ifstream in(path, std::ios::binary);
    if (!in) {
        if (error) *error = path + ": can't be read";
        return nullptr;
    }
    // `sounds/v1.2/horn.ogg` gives `horn`; in `sounds/v1.2/horn` the dot stands before the name
    // and is ignored.
    const size_t slash = path.rfind('/'), begin = slash == path.npos ? 0 : slash + 1, dot = path.rfind('.');
    const String name = path.substr(begin, dot == path.npos || dot < begin ? path.npos : dot - begin);
    Ptr<AudioClip> clip = Read(name, std::vector<uint8_t>(std::istreambuf_iterator<char>(in), {}), error);
    if (!clip && error) *error = path + ": " + *error;
    return clip;
}

}  // namespace engine
