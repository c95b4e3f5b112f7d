#pragma once

#include "content/Exception.h"

namespace game {

/// Tells the people who run the game which step of bringing in content failed, where and on what. Nobody waits for an answer, and
/// nothing is sent while no address is set.
struct CdnExceptionLogger {
    static inline String Host;  // scheme, name and port
    static void RecordException(const String& step, const Exception& exception);
};

}  // namespace game
