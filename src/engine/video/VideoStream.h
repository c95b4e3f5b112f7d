#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/audio/AudioClip.h"
#include "engine/base/Pixels.h"

namespace engine {

/// Decodes a video a little ahead of what is shown, on a thread of its own. The address is a file's path or begins with http.
class VideoStream {
public:
    enum class State { Opening, Ready, Failed };

    /// Pictures come in this size; 0: the video's own.
    VideoStream(const String& address, int width, int height);
    ~VideoStream();  // waits for the thread, which gives up at once

    State GetState() const { return state.load(std::memory_order_acquire); }
    /// A broken connection can end a stream that was ready. Read these two only after the state or IsOver told so.
    const String& Error() const { return error; }
    double Length() const { return length; }  // seconds; 0: unknown

    /// Its sound, which is decoded along with it; null when it has none. Ready to play from the state Ready on.
    const Ptr<AudioClip>& Sound() const { return sound; }

    /// The picture for this moment, when there is a newer one than was taken last. Earlier ones are dropped.
    bool Take(double time, Pixels& picture);
    /// Nothing is there yet for this moment: whoever plays it must wait.
    bool IsStarving(double time) const;
    /// All pictures are taken, and there will be no more.
    bool IsOver() const;

private:
    struct Picture {
        double time;
        Pixels pixels;
    };
    class Decoder;

    void Run();
    void Fail(const String& text);

    const String address;
    const int width, height;
    std::atomic<State> state = State::Opening;
    std::atomic<bool> stopping = false;
    String error;
    double length = 0;
    Ptr<AudioClip> sound;

    mutable std::mutex lock;
    std::condition_variable wake;
    std::deque<Picture> pictures;
    std::vector<Pixels> spare;  // used again, so that playing allocates nothing
    bool ended = false;
    std::thread worker;
};

}  // namespace engine
