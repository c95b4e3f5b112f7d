#include "engine/net/Handles.h"

#include <sys/resource.h>

#include <algorithm>

namespace engine {

void RaiseHandleLimit() {
    rlimit limit{};
    if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return;
    limit.rlim_cur = limit.rlim_max;
    setrlimit(RLIMIT_NOFILE, &limit);
}

size_t MostConnections() {
    constexpr rlim_t Servers = 8, Most = 4000;  // the servers' own files count as some of them
    rlimit limit{};
    if (getrlimit(RLIMIT_NOFILE, &limit) != 0) return 100;
    return size_t(std::min(limit.rlim_cur / Servers, Most));
}

}  // namespace engine
