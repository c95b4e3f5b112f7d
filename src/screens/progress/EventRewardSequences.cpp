/*
 * Runs the flows that take the rewards of events, season passes, achievement lists and purchase
 * totals, and the one that buys season pass points. The flows derive from GiftSequence, which lets
 * a ticket's choice be made before the request and then shows what came or puts it into a shared
 * basket. A subclass gives its checks, its request and the change to the player's own records;
 * TakeHero and BuyPoints send theirs without the shared Take. Most Run functions start a single
 * flow, while ReceiveEventGiftsSequence gathers all that waits and takes it one after another.
 */
#include "screens/progress/EventRewardSequences.h"

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/hero/ActorDescTool.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "screens/economy/PreRewardSelectUtil.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/progress/UIAchievementAlert.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/AchievementRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

/// The most that it can be: whether it would fit.
GameResources MostOf(const Ptr<RewardGenData>& reward) { return RewardMaker::MakeMaxGameResourcesFromRewardGenDatas({reward}); }

/// Takes what waits at an event.
class GiftSequence : public RequestSequence {
public:
    // Null for a gift taken alone. It has to be set before RunSequence, since PostCheck, Take and
    // HandleError all go by it.
    Ptr<ReceiveEventGiftsSequence::Gifts> basket;  // what is taken together with others goes there, and nobody is asked or told

protected:
    // Read by PostCheck to find a ticket with a choice. A subclass that returns Empty has nothing
    // to choose from.
    virtual List<Ptr<RewardGenData>> Gifts() const = 0;

    /// A ticket with a choice asks now, and is used when it has come.
    void PostCheck(Report report) override {
        // In a basket run the ticket stays null, so Take never comes to its deferred part.
        if (basket) return report(true);
        // The lambda holds the sequence by a shared pointer, so it lives until the choice is made.
        // The ticket is stored before report is called, because Take copies it when the flow goes
        // on. Whether something was chosen is passed on as the result.
        PreRewardSelectUtil::Select(
            Gifts(), [self = std::static_pointer_cast<GiftSequence>(shared_from_this()), report](bool isChosen, Ptr<RequestSequence> flow) {
            self->ticket = std::move(flow);
            report(isChosen);
        });
    }
    /// Takes the gift, and tells of it in passing.
    template <class R, class Change>
    void Take(const Report& report, typename R::RequestData data, const char* words, Change change) {
        // The answer's lambda copies all it needs and doesn't touch the sequence. Of the words
        // only the pointer is copied, so they must be a literal or live as long as the request.
        Send<R>(report, std::move(data), std::move(change), [used = ticket, into = basket, words, report](const auto& answer, const auto&) {
            const AnswerParts came(answer);
            // The basket goes before the ticket and the popup, and each way reports once. Report
            // comes after the rewards are added, because TakeNext goes on from it and may hand the
            // basket to done: 3 rewards in it and 2 in the answer make 5.
            if (into) {
                into->rewards.insert(into->rewards.end(), came.rewards.begin(), came.rewards.end());
                into->draws.insert(into->draws.end(), came.gotchaRewardsList.begin(), came.gotchaRewardsList.end());
                return report(true);
            }
            // The ticket that was chosen takes over here, so the gift itself isn't shown. Report
            // doesn't wait for the ticket to finish.
            if (used) {
                used->RunDeferredExecution({});
                return report(true);
            }
            // Here the flow ends only when the popup calls back.
            UIRewardPopupUtil::ShowInPassing(Localizer::LT(words), came.rewards, came.gotchaRewardsList, came.chessActorGotchaRewardsList,
                                             [report] { report(true); });
        });
    }

    // The same for every response: true in a basket run, false for a gift taken alone.
    bool HandleError(GameResponseType) override { return bool(basket); }

private:
    Ptr<RequestSequence> ticket;
};

// The gift of the day at one event. The player's record is looked up once, when the flow is made,
// and both Gifts and Execute dereference it, so they may run only after PreCheck has passed.
class TakeToday final : public GiftSequence {
public:
    explicit TakeToday(int32_t event) : type(event), own(Team().FindSpecialDailyRewardSchema(event)) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override {
        return SpecialDailyRewardRows().FindSpecialDailyRewardData(type)->FindRewardGenDatas(own->cnt);
    }
    void PreCheck(Report report) override {
        if (SpecialDailyRewardUtil::CanGetTodayReward(own.get(), Now())) report(true);
        else Refuse(report, "Error_Event_NothingToTake");
    }
    void Execute(Report report) override {
        // The time is the one handed over with the answer, not the one that PreCheck read.
        Take<GameRequest::ReceiveSpecialDailyReward>(report, {type}, "code.specialdailyrewardcontext.1", [this](const auto&, int64_t now) {
            return SpecialDailyRewardUtil::TakeToday(*own, now);
        });
    }

private:
    const int32_t type;
    const Ptr<SpecialDailyRewardSchema> own;
};

// One step of a growth event. The record may be missing, and since CanReceiveReward takes it by
// reference, PreCheck tests it first. Gifts follows the event and its step without a test and
// counts on that check.
class TakeGrowth final : public GiftSequence {
public:
    TakeGrowth(int32_t event, int32_t step) : type(event), idx(step), own(Team().FindSpecialGrowRewardSchema(event)) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override {
        return SpecialDailyRewardRows().FindSpecialGrowRewardData(type)->FindRewardUnit(idx)->rewardGens;
    }
    void PreCheck(Report report) override {
        if (own && SpecialGrowRewardUtil::CanReceiveReward(Team(), *own, idx)) report(true);
        else Refuse(report, "Error_Event_NothingToTake");
    }
    void Execute(Report report) override {
        Take<GameRequest::ReceiveSpecialGrowReward>(report, {type, idx}, "code.specialgrowrewardcontext.1",
                                                    [this](const auto&, int64_t) { return SpecialGrowRewardUtil::TakeReward(*own, idx); });
    }

private:
    const int32_t type, idx;
    const Ptr<SpecialGrowRewardSchema> own;
};

/// Something done of a festival's list.
class TakeDeed final : public GiftSequence {
public:
    // There is no PreCheck here: AllThatWait makes this flow, and only for deeds that can be
    // claimed.
    explicit TakeDeed(const AchievementData& deed) : data(deed) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override { return data.rewardGens; }
    void Execute(Report report) override {
        Take<GameRequest::CompleteAchievement>(report, {data.aid}, "code.specialachievementrewardcontext.1",
                                               [this](const auto&, int64_t now) { return AchievementUtil::Complete(Team(), data, now); });
    }

private:
    // A reference into the achievement records and no copy, so they must outlive the flow.
    const AchievementData& data;
};

// Takes a hero of the player's choice, by race, for one step of an event. It asks before it sends,
// and it doesn't use Take, because the hero has to be raised and shown before the rest of his
// rewards.
class TakeHero final : public GiftSequence {
public:
    TakeHero(int32_t event, int32_t step, int32_t race)
        : type(event),
          idx(step),
          raceType(race),
          data(JumpingEventRows().FindJumpingEventData(event)),
          own(Team().FindJumpingEventSchema(event)) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override { return Empty; }
    void PreCheck(Report report) override {
        // Both pointers are tested before CanReceiveReward dereferences the record. Either may be
        // null for an unknown event, and all three cases give the same refusal.
        if (!data || !own || !JumpingEventUtil::CanReceiveReward(Team(), *own, idx)) return Refuse(report, "Error_Event_NothingToTake");
        // Measured by the most that his rewards can come to, so that the result fits whichever way
        // it falls out.
        CheckResources(report, RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(data->FindRewardsByRaceType(raceType)),
                       GameResourceNotAppliablePopupUtil::RewardOption::OnlyMoveView);
    }
    void Ask(Report report) override { Question(report, "ui.practice.ask", ActorDescTool::GetActorName(raceType)); }
    void Execute(Report report) override {
        Send<GameRequest::ReceiveJumpingEventReward>(report, {type, idx, raceType}, [this](const auto&, int64_t) {
            // Marks the step as taken in the player's record, which CanReceiveReward is given the
            // next time.
            own->rewarded.push_back(idx);
            return Deal{.cause = AnalyticsActionType::ReceiveJumpingEventReward, .showsHeroes = true};
        }, [event = data, race = raceType, report](const auto& answer, const auto&) {
            // Only now is he there to be raised. What that counts for is no deed of the player's: nobody congratulates him.
            const int64_t now = Now();
            // Boost works on the hero in the company, so it has to wait for the answer. The
            // commands it returns move the achievements on.
            AchievementProgressUpdater::UpdateCmds(Team(), JumpingEventUtil::Boost(Team(), *event, race),
                                                   AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
            // Has to follow the update, or the alerts raised by it would still be pending. It
            // clears all that are pending, not just those of this hero.
            UIAchievementAlert::ClearAllPendedAchievements();
            // He comes first, and then what he has brought along.
            GameResources gear = answer.rewards;
            // Works on a copy of the rewards. From a hero and two items only the two items are
            // left, so he isn't shown a second time.
            std::erase_if(gear, [](const auto& reward) { return reward->type == int32_t(GameResourceType::Actor); });
            UIRewardPopupUtil::showHeroes([gear, report] {
                if (ViewLoader::Instance().IsLoading()) report(true);  // he went with the screen
                else UIRewardPopupUtil::ShowRewardPopupsInSequence(gear, [report] { report(true); });
            });
        });
    }

private:
    const int32_t type, idx, raceType;
    const JumpingEventData* const data;
    const Ptr<JumpingEventSchema> own;
};

// Takes the reward for one mark of gathered purchase points; accumPoint is the mark that is
// claimed, not what the player has.
class TakeForPurchases final : public GiftSequence {
public:
    explicit TakeForPurchases(int32_t points) : accumPoint(points), own(Team().cashShopAccumEvent) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override { return Empty; }
    void PreCheck(Report report) override {
        // The reason is looked for in a fixed order, and the null test has to be first because the
        // others read the record. With 300 points and a mark of 500 the text ends in 7; with 600
        // points and 500 already rewarded it ends in 8; whatever is left gets 6.
        if (own && CashShopAccumEventSchemaUtil::CanTake(*own, accumPoint, Now())) report(true);
        else
            Refuse(report, !own || own->accumPoint < accumPoint ? "code.uicashshopaccumeventpopup.7"
                           : own->rewarded.Contains(accumPoint) ? "code.uicashshopaccumeventpopup.8"
                                                                : "code.uicashshopaccumeventpopup.6");
    }
    void Execute(Report report) override {
        Take<GameRequest::GetCashShopAccumEventReward>(
            report, {accumPoint}, "code.cashshopaccumeventcontext.3",
            [this](const auto&, int64_t) { return CashShopAccumEventSchemaUtil::Take(*own, accumPoint); });
    }

private:
    const int32_t accumPoint;
    const Ptr<CashShopAccumEventSchema> own;
};

// Looks up the pass and the player's record of it for both flows below. Either can be null, so
// each PreCheck has to test them before anything else reads them.
class PassSequence : public GiftSequence {
public:
    explicit PassSequence(int32_t type) : type(type), data(SeasonPassRows().FindSeasonPassData(type)), own(Team().FindSeasonPass(type)) {}

protected:
    List<Ptr<RewardGenData>> Gifts() const override { return Empty; }
    const int32_t type;
    const SeasonPassData* const data;
    const Ptr<SeasonPassSchema> own;
};

// Buys points for a pass. It brings no gift, so it sends the request itself and shows no popup.
class BuyPoints final : public PassSequence {
public:
    BuyPoints(int32_t type, int32_t points) : PassSequence(type), pt(points) {}

protected:
    void PreCheck(Report report) override {
        // Ends without a word to the player, unlike the refusals below.
        if (!data || !own) return report(false);
        if (!SeasonPassUtil::IsOpened(type, Now())) return Refuse(report, "Error_Event_NotRunning");
        // The purchase may reach the maximum but not pass it: with 950 of 1000 points, 50 can be
        // bought and 60 are refused.
        if (own->pt + pt > data->GetMaxPt()) return Refuse(report, "code.buyseasonpassptsequence.1");
        CheckResources(report, SeasonPassUtil::MakePointCosts(*data, pt));
    }
    // Tells the price and the number of points before anything is sent. The price comes from the
    // pass data, for the same pt that the request carries.
    void Ask(Report report) override { Question(report, "code.buyseasonpassptsequence.2", data->CalcRankUpCrystalCost(pt), pt); }
    void Execute(Report report) override {
        Send<GameRequest::BuySeasonPassPt>(report, {type, pt},
                                           [this](const auto&, int64_t) { return SeasonPassUtil::BuyPoints(*own, *data, pt); });
    }

private:
    const int32_t pt;
};

// Takes the reward at one place of a pass. Unlike the other flows for passes and lists it returns
// its reward from Gifts, so a ticket there can ask for a choice.
class TakePassReward final : public PassSequence {
public:
    TakePassReward(int32_t type, int32_t place) : PassSequence(type), idx(place) {}

protected:
    void PreCheck(Report report) override {
        // CanGetReward has to pass before Reward is called, which uses idx as an index without a
        // test of its own.
        if (!data || !own || !SeasonPassUtil::CanGetReward(*own, idx, Now())) return report(false);
        CheckResources(report, MostOf(Reward()));
    }
    List<Ptr<RewardGenData>> Gifts() const override { return {Reward()}; }
    void Execute(Report report) override {
        Take<GameRequest::GetSeasonPassReward>(report, {type, idx}, "code.specialachievementrewardcontext.1",
                                               [this](const auto&, int64_t) { return SeasonPassUtil::TakeReward(*own, idx); });
    }

private:
    // Counts places from 0 and needs data to be set. What it returns is a reference into the pass
    // data.
    const Ptr<RewardGenData>& Reward() const { return data->rewardDatas[size_t(idx)]->rewardGen; }
    const int32_t idx;
};

// Takes the reward that an achievement set gives for a number of completed deeds.
class TakeListReward final : public GiftSequence {
public:
    TakeListReward(int32_t set, int32_t count) : setType(set), completedCount(count) {}

protected:
    void PreCheck(Report report) override {
        // Null means that there is nothing to take for this set and count, and the flow ends
        // quietly. The step is used for the check alone; the request carries only the two numbers.
        const auto* step = AchievementUtil::FindDailyEventReward(Team(), setType, completedCount);
        if (step) CheckResources(report, MostOf(step->rewardGen));
        else report(false);
    }
    List<Ptr<RewardGenData>> Gifts() const override { return Empty; }
    void Execute(Report report) override {
        Take<GameRequest::GetDailyAchievementEventReward>(
            report, {setType, completedCount}, "code.specialachievementrewardcontext.1",
            [this](const auto&, int64_t) { return AchievementUtil::TakeDailyEventReward(Team(), setType, completedCount); });
    }

private:
    const int32_t setType, completedCount;
};

using Sequences = List<Ptr<GiftSequence>>;

// Only gathers and sends nothing. The order is that in which the gifts are taken later: daily
// ones, growth steps, then deeds. All are judged by the one time passed in.
Sequences AllThatWait(int64_t now) {
    Sequences gifts = Empty;
    for (const auto& own : Team().spDailyRewards)
        if (SpecialDailyRewardUtil::CanGetTodayReward(own.get(), now)) gifts.push_back(std::make_shared<TakeToday>(own->type));
    for (const auto& own : Team().spGrowRewards) {
        const auto* event = SpecialDailyRewardRows().FindSpecialGrowRewardData(own->type);
        // Whether it has expired is reckoned from the player's own start, so the same event can be
        // over for one player and still run for another. An event without a row is skipped.
        if (!event || event->IsExpired(own->startTime, now)) continue;
        for (const auto& unit : event->growRewardUnits)
            if (SpecialGrowRewardUtil::CanReceiveReward(Team(), *own, unit->idx))
                gifts.push_back(std::make_shared<TakeGrowth>(own->type, unit->idx));
    }
    for (const auto& set : AchievementRows().achievementSetDatas) {
        // Only sets that run for a range of time are looked through, and only while they aren't
        // out of date for this player.
        if (set->eventType != int32_t(AchievementSetEventType::Range) || set->IsOutOfDate(Team().achievementSets, now)) continue;
        for (const auto& deed : set->achievementDatas)
            if (AchievementUtil::IsClaimable(Team(), *deed)) gifts.push_back(std::make_shared<TakeDeed>(*deed));
    }
    return gifts;
}

// Takes the first gift and calls itself from that gift's callback, so a request starts only when
// the one before has ended. The list and the basket are shared, because they must outlive each
// single call.
void TakeNext(Ptr<Sequences> gifts, Ptr<ReceiveEventGiftsSequence::Gifts> basket,
              Func<void(const ReceiveEventGiftsSequence::Gifts&)> done) {
    // The only way out: done is called once, also when nothing waited, and then gets an empty
    // basket.
    if (gifts->empty()) return done(*basket);
    const Ptr<GiftSequence> gift = gifts->front();
    // Taken off the list before it runs, so a gift that fails isn't tried again. The local pointer
    // still holds it.
    gifts->erase(gifts->begin());
    gift->basket = basket;
    // The result is ignored on purpose of the loop: one gift that can't be taken doesn't keep the
    // others from being taken.
    gift->RunSequence([gifts, basket, done](bool) { TakeNext(gifts, basket, done); });
}

}  // namespace

void ReceiveSpecialDailyRewardSequence::Run(int32_t type, Report callback) { StartFlow<TakeToday>(std::move(callback), type); }
void ReceiveSpecialGrowRewardSequence::Run(int32_t type, int32_t idx, Report callback) {
    StartFlow<TakeGrowth>(std::move(callback), type, idx);
}
void ReceiveEventGiftsSequence::Run(Func<void(const Gifts& came)> done) {
    // The time is read once for the whole list. The basket reaches done as a const reference, so
    // whoever wants to keep the rewards has to copy them.
    TakeNext(std::make_shared<Sequences>(AllThatWait(Now())), std::make_shared<Gifts>(), std::move(done));
}
void ReceiveJumpingEventRewardSequence::Run(int32_t type, int32_t idx, int32_t raceType, Report callback) {
    StartFlow<TakeHero>(std::move(callback), type, idx, raceType);
}
void GetCashShopAccumEventRewardSequence::Run(int32_t accumPoint, Report callback) {
    StartFlow<TakeForPurchases>(std::move(callback), accumPoint);
}
void BuySeasonPassPtSequence::Run(int32_t type, int32_t pt, Report callback) { StartFlow<BuyPoints>(std::move(callback), type, pt); }
void GetSeasonPassRewardSequence::Run(int32_t type, int32_t idx, Report callback) {
    StartFlow<TakePassReward>(std::move(callback), type, idx);
}
void GetDailyAchievementEventRewardSequence::Run(int32_t setType, int32_t completedCount, Report callback) {
    StartFlow<TakeListReward>(std::move(callback), setType, completedCount);
}

}  // namespace game
