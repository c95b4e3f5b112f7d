/*
 * Runs a child process out of memory three times and expects that Guarded reports it and returns
 * each time. The child limits its own address space, fills it, frees it and refills the reserve
 * before the next round. Its exit codes 2, 3 and 4 tell which step failed.
 */
#include "engine/base/MemoryReserve.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cstdio>
#include <new>
#include <vector>

#include "engine/base/Guard.h"

namespace engine {
namespace {

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define HAS_OWN_MEMORY
#endif
#endif

/// In a process of its own, which may have 64 MB more than now.
[[noreturn]] void RunOutOfMemoryThrice() {
    MemoryReserve reserve;
    long pages = 0;
    FILE* size = std::fopen("/proc/self/statm", "r");
    // The first number in statm is the size of the whole process in pages.
    if (!size || std::fscanf(size, "%ld", &pages) != 1) _exit(2);
    std::fclose(size);
    const rlimit limit{rlim_t(pages) * 4096 + (64 << 20), RLIM_INFINITY};
    if (setrlimit(RLIMIT_AS, &limit) != 0) _exit(3);
    for (int time = 0; time < 3; ++time) {
        void* last = nullptr;  // a chain of all that was taken: the list itself must need nothing
        const bool isDone =
            Guarded("a work without end that is told in a line which is too long to be written without any memory", [&last] {
            // Ever smaller blocks use up the gaps left by larger ones. Just the last size throws,
            // and that is the way out of the endless loop.
            for (size_t bytes : {1 << 20, 4096, 64, 16})
                for (;;) {
                    void* more = bytes > 16 ? ::operator new(bytes, std::nothrow) : ::operator new(bytes);
                    if (!more) break;
                    *static_cast<void**>(more) = last;
                    // The first bytes of each block point to the one taken before it, so the chain
                    // can be freed later.
                    last = more;
                }
        });
        if (isDone) _exit(4);
        while (last) ::operator delete(std::exchange(last, *static_cast<void**>(last)));
        reserve.Refill();
    }
    _exit(0);
}

TEST(MemoryReserve, WhoeverRunsOutOfMemorySaysSoAndGoesOn) {
#ifdef HAS_OWN_MEMORY
    GTEST_SKIP() << "the sanitizer ends a process without memory by itself";
#endif
    // The pattern is matched against what the child writes to standard error.
    EXPECT_EXIT(RunOutOfMemoryThrice(), testing::ExitedWithCode(0), "a work without end.*bad_alloc");
}

}  // namespace
}  // namespace engine
