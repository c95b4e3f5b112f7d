#pragma once

#include <cstddef>

namespace engine {

/// As many files and connections for this process as the system allows. To be called before there are any.
void RaiseHandleLimit();

/// How many connections one server may hold at once: a process has several, and none takes the others' away, whoever keeps it busy.
size_t MostConnections();

}  // namespace engine
