#pragma once

#include "core/Game.h"

namespace game {

class Accounts;
class Caller;

/// Who may not speak in the chat for a while, because several companies have complained of him.
struct Silence {
    static void Report(const Caller& caller, const String& teamId);
    /// When it began, and when it ends. 0 and 0: he may speak.
    struct Times {
        int64_t begin = 0, end = 0;
    };
    static Times Of(const Accounts& accounts, const String& teamId, int64_t now);
};

}  // namespace game
