#include "arena/battle/DuelRecord.h"

#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "server/requests/DuelRequests.h"

namespace game {

void DuelRecord::Update() {
    GameRequest::GetDuelInfo::Request({Team()._id}, [](GameResponseType type, const auto& answer) {
        if (type == GameResponseType::OK)
            *Team().duel = {Team()._id, answer->todayWin, answer->todayLose, answer->totalWin, answer->totalLose};
        return true;  // otherwise the next sign-in brings it
    });
}

}  // namespace game
