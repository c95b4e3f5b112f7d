// Without a graphics card, the driver's own threads draw. The last of them tells that a picture is done, and only then lets go of the lock
// that he told it under; whoever asks in between takes lock and all for free memory (Mesa 22.3, llvmpipe). On a busy machine four zeros
// were then written into what was somebody else's by now, and the game ended minutes later, wherever it was. So a lock waits for its last
// holder before it ends, whoever's it is: libraries call this in place of the system's own.
#include <features.h>

#ifdef __GLIBC__
#include <ctime>

#include <dlfcn.h>
#include <pthread.h>

extern "C" [[gnu::visibility("default")]] int pthread_mutex_destroy(pthread_mutex_t* lock) noexcept {
    static const auto end = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    timespec patience{};  // for those who never let go
    clock_gettime(CLOCK_REALTIME, &patience);
    ++patience.tv_sec;
    if (pthread_mutex_timedlock(lock, &patience) == 0) pthread_mutex_unlock(lock);
    return end(lock);
}
#endif
