#pragma once

#include <exception>

#include "engine/object/Event.h"

namespace engine {

/// Raised when an error has ended a routine that somebody owns: whoever waits for it waits in vain. The log has it already.
Event<Living&, const std::exception_ptr&>& RoutineFailed();

}  // namespace engine
