#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

/// How far this device has come on its first way into the game. Kept here and told to the server, which learns where players give up.
enum class UserProgressType : int32_t {
    DownloadingBalanceData = 2,
    SelectingAuth = 3,
    CdnDownloadReady = 5,
    CdnDownloadTouch = 7,
    CdnDownloadStart = 10,
    CdnDecompressStart = 61,
    CdnDone = 69,
    BackToLogin = 70,
    EnteringGame = 85
};

/// Never goes back.
void RaiseUserProgress(UserProgressType progress);
/// Some way between two named marks.
void RaiseUserProgress(int32_t progress);

}  // namespace game
