#pragma once

#include "text/Localizer.h"
#include "ui/UIBlockerManager.h"

namespace game {

/// Keeps the player waiting, with a word of what for, until the routine that has it ends, however it ends.
class ProgressBlock {
public:
    explicit ProgressBlock(const String& message) : handle(UIBlockerManager::BlockWithProgress(message)) {}
    ~ProgressBlock() { UIBlockerManager::Unblock(handle); }
    ProgressBlock(const ProgressBlock&) = delete;

private:
    int32_t handle;
};

}  // namespace game
