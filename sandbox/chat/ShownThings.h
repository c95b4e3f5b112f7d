#pragma once

#include "engine/base/String.h"

namespace game {

/// Who has shown which of his things in the chat: everybody may look at those.
struct ShownThings {
    static void Remember(const engine::String& itemId, const engine::String& teamId);
    static engine::String OwnerOf(const engine::String& itemId);  // empty: nobody has shown it
};

}  // namespace game
