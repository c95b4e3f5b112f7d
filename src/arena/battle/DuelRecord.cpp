#include "arena/battle/DuelRecord.h"

#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "server/AskServer.h"
#include "server/requests/DuelRequests.h"

namespace game {

void DuelRecord::Update() {
    AskServer<GameRequest::GetDuelInfo>(
        {Team()._id},
        [](const auto& answer) { *Team().duel = {Team()._id, answer.todayWin, answer.todayLose, answer.totalWin, answer.totalLose}; },
        Silently());  // otherwise the next sign-in brings it
}

}  // namespace game
