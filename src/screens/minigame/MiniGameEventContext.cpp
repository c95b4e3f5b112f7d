/*
 * Fills the event page of one mini-game: rank and score, tries left, the gift of the day and two
 * countdowns. OnInit draws what the team's record tells at once, then takes the rank from the
 * cache or asks the server; either way it arrives through RefreshByRank. RefreshTries redraws what
 * hangs on the record and runs again once the rank is known or the gift is taken. The helpers
 * before the class methods list the open games as events and carry out the request for the gift.
 */
#include "screens/minigame/MiniGameEventContext.h"

#include "account/modes/MiniGameDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/economy/PreRewardSelectUtil.h"
#include "screens/minigame/MiniGameUtil.h"
#include "screens/minigame/UIMiniGameRankingListPopup.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/MinigameRequests.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(MiniGameEventContext, labelRank, labelScore, labelRemainedOpenDate, labelRemainedInitChallengeCnt, labelChallengeCnt, rootTries,
        objTries, infoDailyJoinReward, switcherCanStartGame, switcherCanGetJoinRewards, switcherAlreadyGainedJoinReward,
        switcherMyRankExists)
METHODS(MiniGameEventContext, ShowMiniGameRankPopup, StartMiniGame, GetDailyJoinRewards)

namespace {

template <class... Args>
void Tell(const Ref<UILabel>& label, std::string_view key, const Args&... args) {
    Write(label, Localizer::LTFormat(key, args...));
}

// A game is listed while it has data and is open for the team. The picture and end callbacks use
// that data without asking, so they are meant for the numbers that running returns. An end of 0
// means that the game has no plan, and a begun of 0 that it was not opened today.
const UnifiedEventKind stalls(UIUnifiedEventInfoSource::EventType::MiniGameEvent,
                              {.page = "MiniGameEventContext", .running = [](int64_t now) {
                                   List<int32_t> open = Empty;
                                   for (const MiniGameType game : MiniGameBalanceData::GetAllMiniGameTypes())
                                       if (const MiniGameData* data = MiniGameDeals::FindData(int32_t(game));
                                           data && MiniGameDeals::IsOpen(*data, Team(), now))
                                           open.push_back(int32_t(game));
                                   return open;
                               }, .name = [](int32_t game) {
                                   return Localizer::LT(Format("MiniGameName_{0}", game));
                               }, .picture = [](int32_t game) { return MiniGameDeals::FindData(game)->imageUrl; }, .end = [](int32_t game) {
                                   const auto& plan = MiniGameDeals::FindData(game)->miniGamePlan;
                                   return plan ? plan->endDate : 0;
                               }, .begun = [](int32_t game) -> int64_t {
                                   return MiniGameDeals::HasOpenedToday(game, Team(), Now()) ? Now() : 0;
                               }});

/// The gift of the day, for whoever has played.
class GetMiniGameDailyJoinRewardsSequence : public RequestSequence {
public:
    explicit GetMiniGameDailyJoinRewardsSequence(int32_t type) : _type(type) {}

protected:
    // Two obstacles are told to the player; any other answer but Ok ends the request silently.
    // Otherwise the choice of reward decides whether it goes on.
    void PreCheck(ResultCallback report) override {
        using enum MiniGameSchema::CanGetDailyJoinRewardResultType;
        const auto answer = MiniGameDeals::RecordOf(Team(), _type).CanGetDailyJoinRewards();
        if (answer == AlreadyGained) return Refuse(report, "code.minigameeventcontext.4");
        if (answer == NotChallenged) return Refuse(report, "code.minigameeventcontext.3");
        if (answer != Ok) return report(false);
        // The choice comes back later, so the callback holds a shared pointer that keeps the
        // sequence alive until then.
        PreRewardSelectUtil::Select(MiniGameDeals::FindData(_type)->dailyJoinRewards,
                                    [self = shared_from_this(), this, report](bool isChosen, Ptr<RequestSequence> ticket) {
            _ticket = std::move(ticket);
            report(isChosen);
        });
    }
    void Execute(ResultCallback report) override {
        Send<GameRequest::GetMiniGameDailyJoinRewards>(report, {_type}, [this](const auto&, int64_t) {
            return MiniGameDeals::TakeDailyGift(MiniGameDeals::RecordOf(Team(), _type));
        }, [this, report](const auto& answer, const auto&) {
            // Reported before any reward is shown, so the page can redraw its gift switches first.
            // A ticket from the choice then takes over the rest; without one the plain reward
            // popups follow.
            report(true);
            if (_ticket) return _ticket->RunDeferredExecution({});
            UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, nullptr);
        });
    }

private:
    int32_t _type;
    Ptr<RequestSequence> _ticket;
};

}  // namespace

// Hands out the live record, not a copy, after bringing it up to the present time. Reading through
// here keeps tries and gifts of a past period from being shown or counted after the turn.
MiniGameSchema& MiniGameEventContext::Own() const {
    MiniGameSchema& own = MiniGameDeals::RecordOf(Team(), int32_t(_type));
    own.ResetByTime(Now());
    return own;
}

void MiniGameEventContext::OnInit() {
    const auto type = _type = MiniGameType(SubType());
    // Until RefreshByRank sets this, RefreshTries keeps the start switch off, even when tries are
    // left.
    _isRankKnown = false;
    miniGameData = MiniGameDeals::FindData(int32_t(type));
    if (!miniGameData) return;

    Tell(labelRank, "Error_Requesting");
    Write(labelScore, Empty);
    Switch(switcherMyRankExists, false);
    if (infoDailyJoinReward && !miniGameData->dailyJoinRewards.empty()) {
        // Only the first reward of the list is shown on the page.
        infoDailyJoinReward->SetSourceOnly(miniGameData->dailyJoinRewards[0], nullptr);
        infoDailyJoinReward->Refresh();
    }
    RefreshTries();
    WatchTime();

    // A rank still in the cache is drawn at once, and the server is not asked.
    if (const TeamCache::CachedMiniGameRank* known = Session::Instance().TeamCache()->FindCachedMiniGameRank(int32_t(type), Now()))
        return RefreshByRank(known->totalRank, known->myRank, known->myScore);
    // The page may be gone or show another game when the answer comes. The answer is cached for
    // the game it was asked for in any case, but drawn only if the page still shows that game:
    // asked for 3 and switched to 5, the page ignores it.
    AskServer<GameRequest::GetMyMiniGameRanking>({int32_t(type)}, [self = Ref<MiniGameEventContext>(this), type](const auto& answer) {
        Session::Instance().TeamCache()->SetCachedMiniGameRank(int32_t(type), answer.totalRank, answer.myRank, answer.myScore,
                                                               GameClient::Instance().LastTimestamp());
        if (self && self->_type == type) self->RefreshByRank(answer.totalRank, answer.myRank, answer.myScore);
    });
}

void MiniGameEventContext::RefreshByRank(int32_t totalRank, int32_t myRank, int32_t myScore) {
    _isRankKnown = true;
    // Three cases: a place with its percentage when TopPercent gives one, the place alone when it
    // gives 0, and a text without numbers when the place is below 1.
    if (const int32_t top = MiniGameUtil::TopPercent(myRank, totalRank)) Tell(labelRank, "code.minigameeventcontext.2", myRank, top);
    else if (myRank >= 1) Tell(labelRank, "code.uiminigamerankinglistpopup.2", myRank);
    else Tell(labelRank, "code.minigameeventcontext.1");
    Write(labelScore, FormatValue(myScore).Text("#,##0"));
    Switch(switcherMyRankExists, myRank >= 1);
    // Now that the rank is known, the start switch may come on.
    RefreshTries();
}

/// Also when a new day has begun.
void MiniGameEventContext::RefreshTries() {
    const MiniGameSchema& own = Own();
    // Below zero means that tries are not limited: the text then carries no numbers, and the row
    // of tries and the countdown to new ones are hidden.
    const int32_t left = MiniGameDeals::TriesLeft(*miniGameData, own);
    if (left < 0) Tell(labelChallengeCnt, "code.minigameeventcontext.6");
    else Tell(labelChallengeCnt, "code.minigameeventcontext.5", left, miniGameData->maxChallengeCnt);
    Show(rootTries, left >= 0);
    if (labelRemainedInitChallengeCnt) labelRemainedInitChallengeCnt->Object().SetActive(left >= 0);
    // With two tries left the first two objects are on and the others off; with -1 all are off.
    for (size_t i = 0; i < objTries.size(); ++i)
        if (objTries[i]) objTries[i]->SetActive(int32_t(i) < left);
    Switch(switcherCanStartGame, _isRankKnown && CanStartGame(false));
    const bool hasGift = own.CanGetDailyJoinRewards() == MiniGameSchema::CanGetDailyJoinRewardResultType::Ok;
    Switch(switcherCanGetJoinRewards, hasGift);
    // The camp's badge was seen on the way to the stall: what he has earned there since is news.
    if (TeamSaveData* saved = hasGift ? Session::Instance().TeamSaveData() : nullptr) saved->SetSeenWaiting("Stalls", 0);
    Switch(switcherAlreadyGainedJoinReward, own.isJoinRewardGained);
}

void MiniGameEventContext::WatchTime() {
    timeEventSystem = &TimeEventSystem::Attach(Object());
    // OnInit can run again on the same page, and countdowns from the earlier run would otherwise
    // remain beside the new ones.
    timeEventSystem->Clear();
    const Ptr<PlanSchema>& plan = miniGameData->miniGamePlan;
    if (!plan) return;
    // New tries come at the end of the plan's present time range, the plan's own end when it
    // closes. A moment that is already past gets no countdown below.
    const int64_t now = Now(), newTries = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now).end;
    const auto show = [](Ref<UILabel> label, const char* key) {
        // Label and key are captured by value, because the countdown calls this long after
        // WatchTime has returned.
        return [label, key](int64_t left) { Tell(label, key, TimeFormatter::GetRemainTimeString(left)); };
    };
    if (plan->endDate > now)
        timeEventSystem->SetTimeout("RemainedMiniGameCloseTime", TimeEventPriority::Medium, plan->endDate - now)
            .SetOnUpdate(show(labelRemainedOpenDate, "code.uiminigameentrypopup.5"))
            .SetOnTime([this](int64_t) {
            // At closing time only the start switch goes off; rank and gift stay as they are.
            Switch(switcherCanStartGame, false);
            return TimeEventOnTimeResult::StopRunning;
        });
    if (newTries > now)
        timeEventSystem->SetTimeout("RemainedInitChallengeCnt", TimeEventPriority::Medium, newTries - now)
            .SetOnUpdate(show(labelRemainedInitChallengeCnt, "code.uiminigameentrypopup.6"))
            .SetOnTime([this](int64_t) {
            if (!MiniGameDeals::IsOpen(*miniGameData, Team(), Now())) return TimeEventOnTimeResult::StopRunning;
            const GameClient::Glance glance;
            // Goes through the whole setup again: tries, rank and the countdown to the next range,
            // which is why this one may stop.
            OnInit();  // his place may have been the last week's
            return TimeEventOnTimeResult::StopRunning;
        });
}

// ---- buttons ----

bool MiniGameEventContext::CanStartGame(bool showAlert) const {
    // Used silently to draw the switch and with an alert when the button is pressed. The record is
    // brought up to date on each call, so a press is judged by the present state and not by what
    // was last drawn.
    if (!miniGameData) return false;
    const auto obstacle = MiniGameDeals::ToStart(*miniGameData, Team(), Own(), Now());
    if (obstacle == MiniGameDeals::Obstacle::None) return true;
    if (showAlert)
        UIAlert::Refuse(obstacle == MiniGameDeals::Obstacle::NoTriesLeft ? "code.uiminigameentrypopup.3" : "code.uiminigameentrypopup.4");
    return false;
}

void MiniGameEventContext::StartMiniGame() {
    if (!CanStartGame(true)) return;
    // The coming play may change the rank, so the next OnInit has to ask the server again.
    Session::Instance().TeamCache()->ClearCachedMiniGameRank(int32_t(_type));
    MiniGameUtil::StartMiniGame(_type);
}

void MiniGameEventContext::GetDailyJoinRewards() {
    if (!miniGameData) return;
    const RequestSequence::ResultCallback heard(this, [this](bool isDone) {
        if (isDone) RefreshTries();
    });
    // Must be owned by a shared pointer, since PreCheck calls shared_from_this. On success the
    // callback redraws the tries and the gift switches; a refusal or a cancelled choice leaves the
    // page alone.
    std::make_shared<GetMiniGameDailyJoinRewardsSequence>(int32_t(_type))->RunSequence(heard);
}

void MiniGameEventContext::ShowMiniGameRankPopup() {
    if (miniGameData) UIMiniGameRankingListPopup::Show(_type);
}

}  // namespace game
