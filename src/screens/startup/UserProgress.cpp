/*
 * Keeps the highest progress number reached in the save data and reports each rise to the server;
 * equal or lower numbers are dropped before anything is sent.
 */
#include "screens/startup/UserProgress.h"

#include "core/GlobalSaveData.h"
#include "server/requests/TeamRequests.h"

namespace game {

void RaiseUserProgress(UserProgressType progress) { RaiseUserProgress(int32_t(progress)); }
void RaiseUserProgress(int32_t progress) {
    GlobalSaveData& save = GlobalSaveData::Instance();
    if (save.UserProgress() >= progress) return;
    save.SetUserProgress(progress);
    GameRequest::SetUserProgress::Request({progress}, nullptr);
}

}  // namespace game
