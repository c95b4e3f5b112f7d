#pragma once

#include <exception>
#include <source_location>
#include <string>

#include "engine/base/Log.h"

namespace engine {

/// Runs one callback so that its failure is logged and the rest of the frame goes on. False when it failed.
template <class F>
bool Guarded(const char* what, F&& call, std::source_location at = std::source_location::current()) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        LogError(std::string(what) + ": " + error.what(), at);
    } catch (...) {
        LogError(std::string(what) + ": unknown failure", at);
    }
    return false;
}

}  // namespace engine
