/*
 * Runs drawing work from many threads on a single one and saves drawings that were made before.
 * InStudio queues a task, and its caller waits until it is done. Work given to InStudio must not
 * call it again, as the thread would wait for itself.
 */
#include "tools/content/scenery/Studio.h"

#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/device/Window.h"
#include "tools/content/photo/TakenPictures.h"
#include "tools/content/scenery/SceneDigest.h"

namespace content {
namespace {

using namespace engine;

class Studio {
public:
    ~Studio() {
        // An empty task ends the loop, after everything queued earlier.
        Put(std::packaged_task<void()>());
        hand.join();
    }
    void Put(std::packaged_task<void()> task) {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(task));
        changed.notify_one();
    }

private:
    void Work() {
        for (;;) {
            std::unique_lock lock(mutex);
            changed.wait(lock, [this] { return !waiting.empty(); });
            std::packaged_task<void()> task = std::move(waiting.front());
            waiting.pop_front();
            // Others can queue work while this task runs.
            lock.unlock();
            if (!task.valid()) return;
            task();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::packaged_task<void()>> waiting;
    // Declared last, so the queue and its lock exist before the thread uses them.
    std::thread hand{[this] { Work(); }};
};

}  // namespace

void InStudio(const Func<void(Renderer&)>& work) {
    static Studio studio;
    std::packaged_task<void()> task([&work] {
        // The 0 keeps a driver that is already set.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);  // nobody needs to see it
        work(Window::Open({.visible = false}).Draw());
    });
    std::future<void> done = task.get_future();
    studio.Put(std::move(task));
    done.get();
}

Pixels Photographed(Renderer& draw, const Func<Pixels(Renderer&)>& take, std::source_location place) {
    SceneDigest scene(draw);
    // Only the digest matters here; the returned picture is empty.
    take(scene);
    return TakenPictures::Take(scene.digest, [&] { return take(draw); }, place);
}

}  // namespace content
