/*
 * Takes today's gift: it checks the player's team first, sends the request, then collects the
 * event gifts, and only after that shows anything. Daily gift and event gifts share one run of
 * popups, with a line about the festival when it has news or sent something. Cards to turn are
 * left out of the popups and opened last. Success is reported once the popups are through, just
 * before those cards.
 */
#include "screens/progress/ReceiveDailyRewardSequence.h"

#include <algorithm>

#include "account/progress/DailyRewardUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/GotchaRecords.h"
#include "data/RowOf.h"
#include "screens/economy/GotchaPickViewParam.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/progress/EventRewardSequences.h"
#include "server/requests/AccountRequests.h"

namespace game {

/// Cards from Orrela's table are turned by whoever gets them. Null: there are none.
static Ptr<GotchaPickViewParam> CardsToTurn(const GameRequest::ReceiveDailyReward::ResponseData& answer) {
    const auto draw = std::ranges::find_if(answer.rewards, [](const auto& reward) { return reward && reward->gotchaId > 0; });
    const GotchaData* gotcha = draw == answer.rewards.end() ? nullptr : RowOf::Gotcha((*draw)->gotchaId);
    // If one of these tests fails, the draw is shown like an ordinary reward: there is no draw, no
    // row for it, its kind isn't turned by hand, or nothing was drawn.
    if (!gotcha || gotcha->showType != int32_t(GotchaShowType::Interactive) || answer.gotchaRewardsList.empty()) return nullptr;
    const auto cards = std::make_shared<GotchaPickViewParam>();
    cards->gotchaData = gotcha;
    cards->isOneTime = true;
    for (const GameResources& list : answer.gotchaRewardsList)
        cards->rewardDatas.insert(cards->rewardDatas.end(), list.begin(), list.end());
    return cards;
}

/// What the festival has to say to whoever comes home.
static String FromTheFestival(bool sendsGifts) {
    const Ptr<UIUnifiedEventInfoSource> news = UnifiedEventKind::NewToday(Now());
    const String gifts = sendsGifts ? Localizer::LT("ui.dailyreward.festival") : String(Empty);
    if (!news) return gifts;
    const String name = UnifiedEventKind::Find(news->eventType)->name(news->subType);
    const String told = Localizer::LTFormat("ui.dailyreward.news", name);
    return gifts.empty() ? told : Format("{0} {1}", gifts, told);
}

/// What waits at the festival comes along: whoever comes home opens one window, and not one for each gift.
static void ShowAll(const GameRequest::ReceiveDailyReward::ResponseData& answer, ReceiveEventGiftsSequence::Gifts all,
                    const RequestSequence::ResultCallback& report) {
    const Ptr<GotchaPickViewParam> cards = CardsToTurn(answer);
    // Asked before the daily gift is put into the same lists. Later they would no longer tell
    // whether the festival sent anything, and its line would appear without cause.
    const bool isAlone = all.rewards.empty() && all.draws.empty();
    const auto end = [cards, report] {
        report(true);
        if (cards) GotchaPickViewParam::Show(cards);
    };
    if (cards && isAlone) return end();
    // With cards, the daily gift stays out of the popups, or the player would see what he drew
    // before turning it. Without them it goes in front of the event gifts.
    if (!cards) {
        all.rewards.insert(all.rewards.begin(), answer.rewards.begin(), answer.rewards.end());
        all.draws.insert(all.draws.begin(), answer.gotchaRewardsList.begin(), answer.gotchaRewardsList.end());
    }
    UIRewardPopupUtil::ShowRewardPopupsInSequence(GameResourceDataUtil::MergeGameResources(all.rewards), all.draws, {}, end,
                                                  FromTheFestival(!isAlone));
}

void ReceiveDailyRewardSequence::Run(ResultCallback callback) { StartFlow<ReceiveDailyRewardSequence>(std::move(callback)); }

void ReceiveDailyRewardSequence::PreCheck(ResultCallback report) {
    if (DailyRewardUtil::CanGetTodayReward(Team(), Now())) report(true);
    else Refuse(report, "Error_Event_NothingToTake");
}

void ReceiveDailyRewardSequence::Execute(ResultCallback report) {
    Send<GameRequest::ReceiveDailyReward>(report, {}, [](const auto&, int64_t now) {
        return DailyRewardUtil::ReceiveTodayReward(Team(), now);
    }, [report](const auto& answer, const auto&) {
        // The answer is copied, since this callback may run after the reference is gone.
        ReceiveEventGiftsSequence::Run([report, answer](const auto& more) { ShowAll(answer, more, report); });
    });
}

}  // namespace game
