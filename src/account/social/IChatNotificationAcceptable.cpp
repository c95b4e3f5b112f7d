/*
 * Lets chat messages appear in battles if either the saved option or the fully automatic mode
 * allows it.
 */
#include "account/social/IChatNotificationAcceptable.h"

#include "account/team/GameOptionManager.h"
#include "core/GlobalSaveData.h"

namespace game {

bool IChatNotificationAcceptable::IsWantedInBattles() {
    return GlobalSaveData::Instance().EnableChatNotificationInBattle() ||
           GameOptionManager::Instance().AutoBattleMode() == AutoBattleModeType::FullAuto;
}

}  // namespace game
