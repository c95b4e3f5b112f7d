/*
 * Ends a mutex that another thread still holds and expects the call to wait until it is let go.
 */
#include <atomic>
#include <chrono>
#include <thread>

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <pthread.h>

/// As drivers end theirs.
TEST(LastHolder, ALockEndsOnceHeHasLetGo) {
    // Looked up by name at run time, so that the call goes to whichever definition the process
    // finds first.
    const auto end = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> isHeld = false, isDone = false;
    std::thread holder([&] {
        pthread_mutex_lock(&lock);
        isHeld = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        isDone = true;
        pthread_mutex_unlock(&lock);
    });
    while (!isHeld) std::this_thread::yield();
    EXPECT_EQ(end(&lock), 0);
    EXPECT_TRUE(isDone);
    holder.join();
}
