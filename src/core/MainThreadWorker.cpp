#include "core/MainThreadWorker.h"

#include "engine/base/Guard.h"
#include "engine/base/PerWorld.h"

namespace game {

namespace {

/// An address that each thread has for itself.
const void* ThisThread() {
    static thread_local char mark;
    return &mark;
}

}  // namespace

MainThreadWorker::MainThreadWorker() : mainThread(ThisThread()) {}

MainThreadWorker& MainThreadWorker::Instance() {
    static PerWorld<MainThreadWorker> worker;
    return *worker;
}

bool MainThreadWorker::InMainThread() const { return mainThread == ThisThread(); }

void MainThreadWorker::Queue(Func<void()> work) {
    const std::lock_guard hold(lock);
    mainThreadWorks.push_back(std::move(work));
}

void MainThreadWorker::RunPending() {
    {
        const std::lock_guard hold(lock);
        tempWorks.swap(mainThreadWorks);
    }
    for (Func<void()>& work : tempWorks) {
        Guarded("work for the main thread", work);
        work = nullptr;  // what it held on to goes now, not with the whole batch
    }
    tempWorks.clear();
}

}  // namespace game
