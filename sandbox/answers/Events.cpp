// What is given for coming every day, and what runs for a time: attendance events and the growth of new teams.

#include "account/economy/RewardGenDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/progress/DailyRewardUtil.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/EventRewardRequests.h"

namespace game {
namespace {

/// All of them, not those that win.
template <class Answer>
void GiveAll(Caller& caller, const Deal& deal, const List<Ptr<RewardGenData>>& rewardGens, Answer& answer) {
    // The generator gets a new seed for each answer, so two claims of the same list are drawn
    // apart. The rewards are laid into the answer first, and then Agree is called with that answer
    // and the deal; the other handlers that fill answer.rewards themselves keep this order too.
    MersenneTwister random(NewSeed());
    answer.rewards = RewardMaker::MakeGameResourcesFromAllRewardGenDatas(rewardGens, {}, random);
    Agree(caller, answer, deal);
}

const Answers<GameRequest::ReceiveDailyReward> receiveEveryDay([](Caller& caller, const auto&, auto& answer) {
    TeamSchema& team = caller.Team();
    if (!DailyRewardUtil::CanGetTodayReward(team, caller.Now())) throw Refusal("Event_NothingToTake");
    // Read on a line of its own, before ReceiveTodayReward runs: C++ fixes no order for the
    // arguments of one call, so inside PayFor the index might be read after the day was taken.
    // Days count from one here and rows from zero, so day 1 asks FindReward for row 0.
    const int32_t today = DailyRewardUtil::GetTodayIdx(team, caller.Now());
    PayFor(caller, DailyRewardUtil::ReceiveTodayReward(team, caller.Now()), {DailyRewardRows().FindReward(today - 1)}, answer);
});

const Answers<GameRequest::ReceiveSpecialDailyReward> receiveDaily([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialDailyRewardData* data = SpecialDailyRewardRows().FindSpecialDailyRewardData(sent.type);
    const auto own = FindRecord(caller.Team().spDailyRewards, &SpecialDailyRewardSchema::type, sent.type);
    // Both must be there, the event's data and the team's own record of it, for the lines below
    // use both without asking again.
    if (!data || !own) throw Refusal("Event_NotRunning");
    if (!SpecialDailyRewardUtil::CanGetTodayReward(own.get(), caller.Now())) throw Refusal("Event_NothingToTake");
    // own->cnt picks the row, so it is read before TakeToday is handed the record.
    const auto today = data->FindRewardGenDatas(own->cnt);
    PayFor(caller, SpecialDailyRewardUtil::TakeToday(*own, caller.Now()), today, answer);
});

const Answers<GameRequest::ReceiveSpecialGrowReward> receiveGrow([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialGrowRewardData* data = SpecialDailyRewardRows().FindSpecialGrowRewardData(sent.type);
    const auto own = FindRecord(caller.Team().spGrowRewards, &SpecialGrowRewardSchema::type, sent.type);
    // IsExpired counts from the team's own startTime, so two teams can be at different points of
    // the same event. The two null checks have to stay in front of it.
    if (!data || !own || data->IsExpired(own->startTime, caller.Now())) throw Refusal("Event_NotRunning");
    // The index comes from the client. FindRewardUnit below is dereferenced at once, so this
    // question must be asked before it.
    if (!SpecialGrowRewardUtil::CanReceiveReward(caller.Team(), *own, sent.idx)) throw Refusal("Event_NothingToTake");
    PayFor(caller, SpecialGrowRewardUtil::TakeReward(*own, sent.idx), data->FindRewardUnit(sent.idx)->rewardGens, answer);
    answer.newGrowRewarded = {sent.idx};
});

const Answers<GameRequest::ReceiveJumpingEventReward> jump([](Caller& caller, const auto& sent, auto& answer) {
    const JumpingEventData* event = JumpingEventRows().FindJumpingEventData(sent.type);
    const auto own = FindRecord(caller.Team().jumpingEvents, &JumpingEventSchema::type, sent.type);
    if (!event || !own || event->IsExpired(own->startTime, caller.Now())) throw Refusal("Event_NotRunning");
    if (!JumpingEventUtil::CanReceiveReward(caller.Team(), *own, sent.idx)) throw Refusal("Event_NothingToTake");
    List<Ptr<RewardGenData>> gens = event->FindRewardsByRaceType(sent.raceType);
    // A null list, unlike an empty one, means that the event has nothing for this race, and the
    // claim ends here before anything is given or noted.
    if (gens.IsNull()) throw Refusal("Shop_NoHeroChosen");
    if (!FindRecord(caller.Team().actors, &ActorSchema::race, sent.raceType)) {  // he joins first
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = sent.raceType;
        // The hero goes to the front of the list, so that he stands before the event's other
        // rewards.
        gens.insert(gens.begin(), RewardGenDataUtil::CreateActor(1000, hero));
    }
    GiveAll(caller, {AnalyticsActionType::ReceiveJumpingEventReward}, gens, answer);
    // Noted only after GiveAll: if that throws, this line isn't reached and the index isn't marked
    // as taken.
    own->rewarded.push_back(sent.idx);
    Count(caller, JumpingEventUtil::Boost(caller.Team(), *event, sent.raceType));
});

// ---- season passes ----

SeasonPassSchema& PassOf(Caller& caller, int32_t type) {
    // The reference that is returned leads into the record in the team's own list, so what
    // BuyPoints and TakeReward do to the pass is done to the team. It must not be kept longer than
    // the record stays in that list. A pass that is missing and one that isn't open give the same
    // refusal.
    const auto own = FindRecord(caller.Team().seasonPasses, &SeasonPassSchema::type, type);
    if (!own || !SeasonPassUtil::IsOpened(type, caller.Now())) throw Refusal("Event_NotRunning");
    return *own;
}

const Answers<GameRequest::BuySeasonPassPt> buyPassPoints([](Caller& caller, const auto& sent, auto& answer) {
    SeasonPassSchema& pass = PassOf(caller, sent.type);
    const SeasonPassData& data = *SeasonPassRows().FindSeasonPassData(sent.type);
    // The sum is made in 64 bits, so a huge number of points can't wrap round and slip under the
    // limit. With 950 points of at most 1000, 50 more may be bought, but 51 make 1001 and are
    // refused. Fewer than one is refused too, or a negative purchase would pass the limit.
    if (sent.pt < 1 || int64_t(pass.pt) + sent.pt > data.GetMaxPt()) throw Refusal("Shop_SoldOut");
    Agree(caller, answer, SeasonPassUtil::BuyPoints(pass, data, sent.pt));
});

const Answers<GameRequest::GetSeasonPassReward> getPassReward([](Caller& caller, const auto& sent, auto& answer) {
    SeasonPassSchema& pass = PassOf(caller, sent.type);
    // This has to come before the subscript below, which takes sent.idx as it is.
    if (!SeasonPassUtil::CanGetReward(pass, sent.idx, caller.Now())) throw Refusal("Event_NothingToTake");
    const auto& rewards = SeasonPassRows().FindSeasonPassData(sent.type)->rewardDatas;
    GiveAll(caller, SeasonPassUtil::TakeReward(pass, sent.idx), {rewards[size_t(sent.idx)]->rewardGen}, answer);
});

}  // namespace
}  // namespace game
