/*
 * Tests a queue that carries work from other threads to the one that created the worker. Queue may
 * be called from anywhere, and RunPending runs what has gathered, on the thread that calls it.
 * Work from one thread keeps its order, and a piece that throws doesn't stop the rest.
 */
#include "core/MainThreadWorker.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "engine/base/Log.h"

using namespace game;

TEST(MainThreadWork, FromSeveralThreadsRunsOnceAndInOrder) {
    MainThreadWorker worker;
    std::vector<std::pair<int, int>> ran;
    bool elsewhere = true, here = false;
    std::vector<std::thread> posters;
    for (int t = 0; t < 4; ++t)
        posters.emplace_back([&, t] {
            if (worker.InMainThread()) elsewhere = false;
            for (int i = 0; i < 250; ++i)
                worker.Queue([&, t, i] {
                    here = worker.InMainThread();
                    // Runs only within RunPending on the test's own thread, so the vector needs no
                    // lock.
                    ran.push_back({t, i});
                });
        });
    while (ran.size() < 400) worker.RunPending();  // while they still post
    for (std::thread& poster : posters) poster.join();
    // Fetches what was posted after the loop's last round; only after the joins is nothing more to
    // come.
    worker.RunPending();

    ASSERT_EQ(ran.size(), 1000u);
    int next[4] = {};
    // Checks the order for each thread alone, since the threads may mix in any way.
    for (const auto& [t, i] : ran) EXPECT_EQ(i, next[t]++) << "thread " << t;
    EXPECT_TRUE(elsewhere && here);
}

TEST(MainThreadWork, FailuresAreLoggedAndNewWorkWaitsForTheNextFrame) {
    MainThreadWorker worker;
    LogCapture log;
    std::string ran;
    worker.Queue([] { throw std::runtime_error("socket gone"); });
    worker.Queue([&] {
        ran += "a";
        // Queued while RunPending is at work, so it waits for the next call; otherwise work that
        // queues itself could hold up a frame for ever.
        worker.Queue([&] { ran += "b"; });
    });
    worker.RunPending();
    EXPECT_EQ(ran, "a");
    EXPECT_TRUE(log.Has("socket gone"));
    worker.RunPending();
    EXPECT_EQ(ran, "ab");
}
