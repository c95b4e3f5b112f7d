/*
 * Passes the signed-in team and the client's last timestamp to the fuller overload; a failed
 * result starts the disconnect, yet still reaches the caller.
 */
#include "server/ApplyAnswer.h"

#include "account/team/Session.h"
#include "server/GameClient.h"
#include "text/Localizer.h"

namespace game {

GameResourceApplyResult ApplyAnswer(const AnswerParts& answer, const Deal& deal) {
    const GameResourceApplyResult applied = ApplyAnswer(Team(), answer, deal, GameClient::Instance().LastTimestamp());
    if (!applied.isApplied) GameClient::HandleError_Disconnect(Localizer::LT("Error_OutOfStep"));
    return applied;
}

}  // namespace game
