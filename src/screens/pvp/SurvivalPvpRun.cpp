/*
 * Connects the rules of a survival run with the game's servers and turns a finished run into a
 * report. The run's methods send requests and pass the answers on through callbacks: AskStanding
 * fetches the whole state, BeginDoor and AskNextDoor carry the run from door to door, and
 * TakeBreak leaves it for now. When the standing or the next door is refused, LeaveRing goes back
 * to the page before. The battle's end is handled apart from these, by a BattleEnd object that
 * sends the totals and fills in the parts of the score once the server has answered.
 */
#include "screens/pvp/SurvivalPvpRun.h"

#include <algorithm>

#include "account/modes/SurvivalPvpDeals.h"
#include "account/team/Session.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/survival/GameMode_SurvivalPvp.h"
#include "battle/show/report/BattleEnd.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/pvp/SurvivalPvpReport.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Both tests count: an answer can come late, and by then another view or another mode's battle may
// be open, which a step back would close by mistake.
bool IsInRing() {
    return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView && Stage::CurrentMode().As<GameMode_SurvivalPvp>();
}
void GoBack() {
    if (IsInRing()) ViewLoader::Instance().BackToPrev(Unasked());
}
/// While a view loads nobody can go anywhere.
Routine GoBackWhenLoaded(Func<void()> then) {
    // Loading is waited out first, so that IsInRing judges the view that has really opened. If
    // that is no longer the ring, nothing is closed and the callback runs at once.
    co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
    if (IsInRing()) ViewLoader::Instance().ProcessQueue({ViewStackUpdaterCreator::BackToPrev()}, Unasked(), then);
    else if (then) then();
}
void LeaveRing(Func<void()> then = nullptr) {
    ViewLoader::Instance().GetWorld().Start(ViewLoader::Instance(), GoBackWhenLoaded(std::move(then)));
}
/// He hears why on the page that he comes back to: what is said now would go with the ring's picture.
bool LeaveRefused(GameResponseType type) {
    // The message is copied now, because another request may have replaced it by the time the page
    // before is back.
    LeaveRing([type, error = GameClient::Instance().LastErrMsg()] { GameClient::DefaultErrorCallback(type, error); });
    return true;
}

/// Nobody looks at an empty ring, unless the answer keeps him waiting: then he is asked, and has to see it.
Routine KeepCovered(Ptr<bool> hasAnswer) {
    constexpr float Patience = 3;
    World& world = ViewLoader::Instance().GetWorld();
    // Ends with the answer or after three seconds, whichever comes first. The unscaled delta keeps
    // these real seconds whatever the speed of the game; at 30 frames a second that is about 90
    // rounds.
    for (float waited = 0; !*hasAnswer && waited < Patience; waited += world.Clock().unscaledDelta) {
        world.Service<SceneSystem>().TellUnfinished();
        co_await NextFrame();
    }
}

}  // namespace

SurvivalPvpStanding SurvivalPvpRun::StandingOf(const GameRequest::GetCurSurvivalPvpCycle::ResponseData& answer) {
    SurvivalPvpStanding standing;
    // DoorOf also hands the opponents' actors, squads and items to their teams, so the standing
    // carries teams that are filled in.
    standing.door = DoorOf(answer);
    standing.actorStates = answer.actorStates;
    standing.bonusStates = answer.bonusStates;
    standing.bonusGold = answer.bonusGold;
    standing.bonusChestIdxs = answer.bonusChestIdxs;
    standing.extraBuffOps = answer.extraBuffOps;
    standing.score = answer.score;
    standing.timeScore = answer.timeScore;
    return standing;
}
GameRequest::GoToNextSurvivalPvpCycle::RequestData SurvivalPvpRun::Tell(const SurvivalPvpProgress& progress) {
    GameRequest::GoToNextSurvivalPvpCycle::RequestData data;
    data.changedActorStates = progress.changedActorStates;
    data.bonusGold = progress.bonusGold;
    data.bonusChestIdxs = progress.bonusChestIdxs;
    data.extraBuffOps = progress.extraBuffOps;
    data.score = progress.score;
    data.timeScore = progress.timeScore;
    return data;
}

void SurvivalPvpRun::AskStanding(Func<void(const SurvivalPvpStanding&)> then) {
    // Shared, because the covering routine and both handlers outlive this call. Each handler sets
    // it before anything else, or a popup could stay covered until the patience runs out.
    const auto hasAnswer = std::make_shared<bool>(false);
    ViewLoader::Instance().GetWorld().Start(ViewLoader::Instance(), KeepCovered(hasAnswer));
    AskServer<GameRequest::GetCurSurvivalPvpCycle>({}, [then, hasAnswer](const auto& answer) {
        *hasAnswer = true;
        const SurvivalPvpStanding standing = StandingOf(answer);
        // One hero of the squad whom the team still owns is enough. Null states and heroes no
        // longer in the team don't count; if nobody is left, the callback isn't run and closing
        // the popup leaves the ring.
        if (std::ranges::any_of(standing.actorStates,
                                [](const auto& state) { return state && state->inSquad && Team().FindActor(state->actorId); }))
            then(standing);
        else UIMessagePopup::Show(Localizer::LT("ui.survival.nobody"), [](UIPopupResult) { LeaveRing(); });
    }, [hasAnswer](GameResponseType type) {
        *hasAnswer = true;
        return LeaveRefused(type);  // nobody stands in a ring in which nothing happens
    });
}

void SurvivalPvpRun::BeginDoor(Func<void()> then) {
    AskServer<GameRequest::StartSurvivalPvpCycle>({}, then,
                                                  [then] { return then(), true; });  // whether it was heard shows at the door's end
}

/// The door stays beaten: the company waits there until the answer has come.
void SurvivalPvpRun::AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) {
    AskServer<GameRequest::GoToNextSurvivalPvpCycle>(Tell(progress), [then](const auto& answer) { then(DoorOf(answer)); }, LeaveRefused);
}

void SurvivalPvpRun::TakeBreak() {
    AskServer<GameRequest::ExitSurvivalPvpCycle>({}, [](const auto& answer) {
        // The popup shows what the server took off: a fall from 1200 to 1100 shows 100. The step
        // back waits until it is closed.
        if (answer.hasPenalty) SurvivalPvpUtil::ShowPenaltyPopup(answer.prevScore - answer.newScore, GoBack);
        else GoBack();
    }, [] { return GoBack(), true; });
}

void SurvivalPvpUtil::ShowPenaltyPopup(int32_t penaltyScore, Func<void()> done) {
    UIMessagePopup::Show(Localizer::LTFormat("code.survivalpvputil.1", penaltyScore), [done](UIPopupResult) {
        if (done) done();
    });
}

// ---- the end ----

namespace {

const BattleEnd survivalPvp(BattleContentsType::SurvivalPvp, [](const BattleOutcome&, ReportViewParam& report) {
    auto* mode = Stage::CurrentMode().As<GameMode_SurvivalPvp>();
    if (!mode) return;
    const SurvivalPvpContext& run = mode->Context();
    GameRequest::EndSurvivalPvpBattle::RequestData data;
    data.bonusGold = run.BonusGold;
    data.bonusChestIdxs = run.BonusChestIdxs;
    data.score = run.Score();
    // The report gets this object before the request goes out, and the handler completes the same
    // one. Until the answer comes, the other sums stay zero.
    const auto told = std::make_shared<SurvivalPvpRewardParam>();
    told->curScore = run.Score();
    told->timeScore = run.TimeScore();
    told->door = run.CurCycle();
    report.rewardParams = told;
    // Worked out now and captured by value, like the cycle, so that the handler doesn't need the
    // battle's context later.
    const bool hasFound = run.BonusGold > 0 || run.BonusChestCount() > 0;
    BattleEnd::Send<GameRequest::EndSurvivalPvpBattle>(report, data,
                                                       [told, hasFound, cycle = run.CurCycle()](const auto& answer, ReportViewParam&) {
        const Ptr<SurvivalPvpEntrySchema>& entry = Team().survivalPvpEntry;
        told->rewards = answer->rewards;
        told->comesByLetter = hasFound && answer->rewards.empty();
        told->rewardApplyResult = ApplyAnswer(*answer, {});
        ShopOpenManager::CheckAndOpenShops();
        told->defaultScore = answer->defaultScore;
        told->curRank = answer->curRank;
        if (!entry) return;
        told->hasPenalty = entry->penaltyCnt > 0;
        // The order matters: EndRun takes the run's own score, and the next line compares that
        // with the entry's score before curScore is overwritten. With a skip bonus of 500, a run
        // score of 2000 and 1900 in the entry, skipBonusScore is 500 - 100 = 400. With a default
        // of 1000 and 200 for time, killScore is then 1900 - 400 - 1000 - 200 = 300, so the four
        // parts add up to the score shown.
        told->isBestScore = SurvivalPvpDeals::EndRun(*entry, told->curScore, cycle);
        told->skipBonusScore = StageRows().GetBonusScoreSkipableCycle(entry->initialCycle) - (told->curScore - entry->score);
        told->curScore = entry->score;
        told->killScore = told->curScore - told->skipBonusScore - told->defaultScore - told->timeScore;
        entry->rank = answer->curRank;
    });
}, {.won = ReportType::SurvivalPvp, .lost = ReportType::SurvivalPvp});

}  // namespace
}  // namespace game
