#include "arena/battle/DuelRecord.h"

#include <algorithm>

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "server/AskServer.h"
#include "server/requests/DuelRequests.h"

namespace game {

// Each entry of rounds names the side that won it. Of 5 rounds, 5 / 2 = 2, so a third win decides;
// of 4 it also takes three. An entry that is neither Red nor Blue counts only towards the number
// played.
bool DuelRecord::IsDecided(const NetworkService& line) {
    if (!line.GameInfo() || !line.Rule()) return false;
    const List<int32_t>& rounds = line.GameInfo()->rounds;
    const int32_t all = line.Rule()->round;
    const auto wonBy = [&rounds](TeamFlagType side) { return int32_t(std::ranges::count(rounds, int32_t(side))); };
    return int32_t(rounds.size()) >= all || std::max(wonBy(TeamFlagType::Red), wonBy(TeamFlagType::Blue)) > all / 2;
}

void DuelRecord::Update() {
    // The answer comes later and replaces the whole record, so nothing is added up here.
    AskServer<GameRequest::GetDuelInfo>(
        {Team()._id},
        [](const auto& answer) { *Team().duel = {Team()._id, answer.todayWin, answer.todayLose, answer.totalWin, answer.totalLose}; },
        Silently());  // otherwise the next sign-in brings it
}

}  // namespace game
