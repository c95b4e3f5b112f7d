#pragma once

#include "account/team/ServerBulkDatas.h"
#include "battle/rules/survival/SurvivalPvpBattle.h"
#include "server/requests/SurvivalPvpRequests.h"

namespace game {

/// A run that the game's servers keep.
struct SurvivalPvpRun : SurvivalPvpBattle {
    void AskStanding(Func<void(const SurvivalPvpStanding&)> then) override;
    void BeginDoor(Func<void()> then) override;
    void AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) override;
    void TakeBreak() override;

    // ---- what servers answer and hear, as the rules have it ----
    template <class Answer>
    static SurvivalPvpDoor DoorOf(const Answer& answer) {
        for (const auto& team : answer.opponentTeams)
            if (team)
                team->SetupServerBulkDatas(
                    {.actors = answer.opponentActors, .squads = answer.opponentSquads, .items = answer.opponentItems});
        return {.cycle = answer.cycle, .cycleSeed = answer.cycleSeed, .opponentTeams = answer.opponentTeams};
    }
    static SurvivalPvpStanding StandingOf(const GameRequest::GetCurSurvivalPvpCycle::ResponseData& answer);
    static GameRequest::GoToNextSurvivalPvpCycle::RequestData Tell(const SurvivalPvpProgress& progress);
};

struct SurvivalPvpUtil {
    /// The company has left in the middle of a door.
    static void ShowPenaltyPopup(int32_t penaltyScore, Func<void()> done);
};

}  // namespace game
