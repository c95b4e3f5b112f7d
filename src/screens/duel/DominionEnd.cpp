/*
 * Brings the account up to date after a game at the Ring of Lamps and tells the player what came
 * of it. The battle's end asks the server, and its answer goes through Apply, which keeps a copy
 * of the standing before the game beside the rewards. TellOfLamp and TellOfSeries then compare
 * that copy with the live account, so they make sense only after Apply has run. TellOfMissed takes
 * the whole path by popups alone, for a game whose end the player did not see.
 */
#include "screens/duel/DominionEnd.h"

#include "account/modes/ArenaDeals.h"
#include "account/modes/DominionDeals.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/solo/Server.h"
#include "battle/show/report/BattleEnd.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "screens/duel/DominionPopups.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/DuelRequests.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"

namespace game {

using Request = GameRequest::EndArenaBattle;

bool DominionReportRewardParam::IsRanked() const { return gameType == GameType::DominionRank; }

// The clone must be taken before anything else touches the league: `league` is the live record,
// and every later comparison needs the old lamp, points and series.
Ptr<DominionReportRewardParam> DominionEnd::Apply(const Request::ResponseData& answer) {
    TeamSchema& team = Team();
    DominionSchema& league = *team.dominion;
    const auto game = std::make_shared<DominionReportRewardParam>(answer);
    game->before = Clone(league);
    ArenaDeals::TakePractice(team, answer.actors);
    // Only these four fields are filled in `now`, the rest keep their defaults. A game of another
    // type skips this, so its answer's points and tier are not handed on.
    if (game->IsRanked()) {
        DominionSchema now;
        now.lp = answer.lp;
        now.tier = answer.tier;
        now.promotionSeries = answer.promotionSeries;
        now.demotionSeries = answer.demotionSeries;
        DominionDeals::EndRanked(league, now, answer.result);
    }
    game->rewards = answer.rewards;
    game->rewardApplyResult = ApplyAnswer(answer, DominionDeals::EndGame(team, Empty));
    return game;
}

// At most one popup is shown, and the order of the checks decides which. From tier 3 to 4 it is
// Promoted; from 3 to 2 Demoted; still 3 with the promotion series gone, NotPromoted. A fall from
// tier 0 or below is not told as Demoted.
void DominionEnd::TellOfLamp(const DominionReportRewardParam& game, Func<void()> done) {
    const DominionSchema& now = *Team().dominion;
    using enum UIDominionTierPopup::Type;
    const auto tell = [&](UIDominionTierPopup::Type what) { UIDominionTierPopup::Show(what, now.tier, [done](auto) { done(); }); };
    const bool wasLit = game.before->tier > 0;
    if (!game.IsRanked()) return done();
    if (now.tier > game.before->tier) return tell(Promoted);
    if (now.tier < game.before->tier && wasLit) return tell(Demoted);
    if (!game.before->promotionSeries.empty() && now.promotionSeries.empty()) return tell(NotPromoted);
    done();
}
// Only the step from an empty series to a filled one counts. A series that merely goes on is
// filled on both sides and stays silent.
void DominionEnd::TellOfSeries(const DominionReportRewardParam& game, Func<void()> done) {
    const DominionSchema& now = *Team().dominion;
    using enum UIDominionNoticePopup::Type;
    const auto tell = [&](UIDominionNoticePopup::Type what) { UIDominionNoticePopup::Show(what, [done](auto) { done(); }); };
    if (game.before->promotionSeries.empty() && !now.promotionSeries.empty()) return tell(PromotionSeries);
    if (game.before->demotionSeries.empty() && !now.demotionSeries.empty()) return tell(WarningDemotion);
    done();
}

void DominionEnd::TellOfMissed(const Request::ResponseData& answer, Func<void()> done) {
    const Ptr<DominionReportRewardParam> game = Apply(answer);
    const auto reward = [game, done] {
        game->rewards.empty() ? done() : UIRewardPopupUtil::ShowRewardPopupsInSequence(game->rewards, done);
    };
    // Serves both outcomes of the question below. If the penalty could not be fetched, the waiting
    // time is the one the account already knew. The popups follow one another through their
    // callbacks: ending, lamp, series, rewards, then `done`.
    const auto tell = [game, reward] {
        String told = ArenaReportRewardParam::HowItEnded(game->gameType, game->result);
        if (const int32_t wait = SecondsToWait(); wait > 0)
            told = told + "\n" + Localizer::LTFormat("code.uidominionmodeselectpopup.3", wait);
        UIMessagePopup::Show(told, [game, reward](auto) { TellOfLamp(*game, [game, reward] { TellOfSeries(*game, reward); }); });
        return true;
    };
    AskServer<GameRequest::CheckDominionPenalty>({}, [tell](const auto& penalty) {
        Team().dominion->escapePenaltyTime = penalty.escapePenaltyTime;
        tell();
    }, tell);
}
// Times are in milliseconds and the division drops the rest: 2999 left gives 2, 999 gives 0, so
// the last part of a second no longer counts as waiting. A time already past gives 0.
int32_t DominionEnd::SecondsToWait() { return int32_t(std::max<int64_t>(0, Team().dominion->escapePenaltyTime - Now()) / 1000); }

// ---- the battles' ends ----

namespace {

/// The game server knows from the live one how it has ended.
void TellOfRing(const BattleOutcome& outcome, ReportViewParam& report) {
    // After giving up, nothing is sent from here, and the report gets no reward parameters from
    // this function.
    if (outcome.gaveUp) return;
    Request::RequestData data;
    data.checkLostAndFound = false;
    data.resultState = outcome.IsWon();
    BattleEnd::Send<Request>(report, std::move(data), [](const auto& answer, ReportViewParam& report) {
        // The server's result replaces the local view of who won. The parameters set next are what
        // the Dominion report reads.
        report.isWin = answer->result == int32_t(Arena::GameResultState::Victory);
        report.rewardParams = DominionEnd::Apply(*answer);
    });
}
const BattleEnd dominion(BattleContentsType::Dominion, TellOfRing, {.won = ReportType::Dominion, .lost = ReportType::Dominion});

}  // namespace
}  // namespace game
