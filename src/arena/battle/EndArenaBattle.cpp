/*
 * Reports the end of a raid, world boss or duel to the game server and puts its answer into the
 * report view.
 */
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "arena/solo/Server.h"
#include "battle/show/report/BattleEnd.h"
#include "data/TeamRecords.h"
#include "server/requests/ArenaRequests.h"

// What a battle on a live server leads to. The game server has its result from there; of one played alone it hears it here.

namespace game {
namespace {

using Request = GameRequest::EndArenaBattle;

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    // Whoever gave up sends nothing from here.
    if (outcome.gaveUp) return;
    Request::RequestData data;
    data.checkLostAndFound = false;
    data.resultState = outcome.IsWon();
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // Only a solo game with a current game on the virtual server adds its own score; otherwise
    // extraData isn't set here.
    if (const auto* game = arena && arena->IsSolo() ? Arena::Virtual::Server::Instance().CurrentGame() : nullptr) {
        data.extraData = std::make_shared<Request::ExtraData>();
        data.extraData->resultState = data.resultState;
        data.extraData->gameScore = game->CalcGameScore(Team()._id.View());
    }
    // The answer's result and score go into the report, whatever was sent. Proficiency is
    // replaced, not added to, and heroes that the team doesn't have are skipped.
    BattleEnd::Send<Request>(report, std::move(data), [](const auto& answer, ReportViewParam& report) {
        report.isWin = answer->result == 1;
        report.score = answer->score;
        for (const auto& hero : answer->actors)
            if (const Ptr<ActorSchema> own = hero ? Team().FindActor(hero->_id) : nullptr) own->proficiency = hero->proficiency;
    });
}

// These constants tie each kind of battle to Tell and its reports. A duel shows the same report
// whether won or lost.
const BattleEnd raid(BattleContentsType::Raid, Tell, {.won = ReportType::Raid, .lost = ReportType::Defeat}),
    worldBoss(BattleContentsType::WorldBoss, Tell, {.won = ReportType::WorldBoss, .lost = ReportType::Defeat}),
    duel(BattleContentsType::Duel, Tell, {.won = ReportType::Duel, .lost = ReportType::Duel});

}  // namespace
}  // namespace game
