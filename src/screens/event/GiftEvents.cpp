// Events whose page is a row of gifts: for coming each day, for growing, for things done, for having bought something.

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/JumpingEventUtil.h"
#include "account/progress/QuestWords.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/ui/UILabel.h"
#include "screens/event/EventSteps.h"
#include "screens/event/UIJumpingEventPopup.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/progress/EventRewardSequences.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game::events {  // badges ask by the same names
namespace {

using EventType = UIUnifiedEventInfoSource::EventType;
using State = EventStep::State;
using Report = RequestSequence::ResultCallback;

/// Words by the number of an event: NameOf<"SpecialDailyRewardName_{0}">.
template <size_t N>
struct Key {
    // N counts the closing zero too, so text remains a C string. The member is public because a
    // class type can only be a template argument if its members are.
    char text[N];
    constexpr Key(const char (&key)[N]) { std::copy_n(key, N, text); }
};
// With the key as a template argument, Words<...> is a plain function of one number and fits the
// name and desc of a kind as it stands.
template <Key key>
String Words(int32_t which) {
    // For event 3, "JumpingEventName_{0}" becomes "JumpingEventName_3", and that key is looked up.
    return Localizer::LT(Format(key.text, which));
}

/// The types of those of the team's records that still run.
template <class Record, class Runs>
List<int32_t> TypesOf(const List<Ptr<Record>>& records, Runs runs) {
    // Null records are passed over before runs is asked, so the callbacks can take a reference.
    // The types keep the order of the records.
    List<int32_t> types = Empty;
    for (const auto& record : records)
        if (record && runs(*record)) types.push_back(record->type);
    return types;
}

}  // namespace

// ---- a gift for every day ----

static const SpecialDailyRewardData* DaysOf(int32_t type) { return SpecialDailyRewardRows().FindSpecialDailyRewardData(type); }

// The gifts are taken strictly in order: cnt of the company's record says how many it has, and a
// step's key is its day counted from 0. Take hands on only the event's type and not the day, since
// no more than one step can be taken at a time.
class SpecialDailyRewardContext : public EventStepsContext {
    COMPONENT(SpecialDailyRewardContext, EventStepsContext)
protected:
    void OnInit() override {
        EventStepsContext::OnInit();
        // A page that stays open over the change of day is built again, which can turn the next
        // gift from InProgress into CanTake.
        WatchPeriods(SpecialDailyRewardRows().dailyRewardPlan);
    }
    EventSteps MakeSteps() override {
        const Ptr<SpecialDailyRewardSchema> own = Team().FindSpecialDailyRewardSchema(SubType());
        const bool canTake = SpecialDailyRewardUtil::CanGetTodayReward(own.get(), Now());
        EventSteps steps = Empty;
        for (const auto& gifts : DaysOf(SubType())->rewards) {
            const int32_t day = int32_t(steps.size());
            // With cnt 3, days 0 to 2 are Taken. Day 3 is CanTake if today's gift is still to be
            // had, otherwise InProgress like the days after it.
            const State state = day < own->cnt ? State::Taken : day == own->cnt && canTake ? State::CanTake : State::InProgress;
            // The key counts from 0 but the words from 1: the step with key 3 is called day 4.
            steps.push_back(std::make_shared<EventStep>(
                EventStep{day, state, Localizer::LTFormat("code.uispecialdailyrewardpopup.6", day + 1), gifts}));
        }
        return steps;
    }
    void Take(const EventStep&, Report report) override { ReceiveSpecialDailyRewardSequence::Run(SubType(), report); }
};
MEMBERS(SpecialDailyRewardContext)

static const UnifiedEventKind attendance(
    EventType::SpecialDailyReward,
    {.page = "SpecialDailyRewardContext", .running = [](int64_t now) {
         return TypesOf(Team().spDailyRewards, [now](const auto& own) { return !SpecialDailyRewardUtil::IsExpired(own, now); });
     }, .name = Words<"SpecialDailyRewardName_{0}">, .desc = Words<"SpecialDailyRewardDesc_{0}">, .picture = [](int32_t type) {
         return DaysOf(type)->imageUrl;
     }, .end = [](int32_t type) {
         // The end is reckoned from the company's own start, so two companies can see the same
         // event end at different times.
         return Team().FindSpecialDailyRewardSchema(type)->startTime + DaysOf(type)->expireTimeAfterStart;
     }, .canGetReward = [](int32_t type, int64_t now) {
         return SpecialDailyRewardUtil::CanGetTodayReward(Team().FindSpecialDailyRewardSchema(type).get(), now);
     }, .isCompleteAllReward = [](int32_t type) {
         return SpecialDailyRewardUtil::IsCompleteAllReward(Team().FindSpecialDailyRewardSchema(type).get());
     }});

// ---- the company grows ----

static const SpecialGrowRewardData* GrowthOf(int32_t type) { return SpecialDailyRewardRows().FindSpecialGrowRewardData(type); }

/// What a step waits for; the rows of all such events say it alike.
static String GrowthWords(int32_t condType, int32_t var1, int32_t var2) {
    // Condition 1 puts var1 straight into its words. The others read var1 and var2 as a point of
    // the quests and show its heading.
    if (condType == 1) return Localizer::LTFormat("code.uispecialgrowrewardunitinfo.1", var1);
    return Localizer::LTFormat("code.uijumpingeventunitinfo.2", QuestWords::OfPoint(var1, var2).heading);
}

// The steps stand in the order of the event's row. Their key is unit->idx, the number that
// growRewarded holds and that Take hands on, so it can't be replaced by a position in the list.
class SpecialGrowRewardContext : public EventStepsContext {
    COMPONENT(SpecialGrowRewardContext, EventStepsContext)
protected:
    EventSteps MakeSteps() override {
        const Ptr<SpecialGrowRewardSchema> own = Team().FindSpecialGrowRewardSchema(SubType());
        EventSteps steps = Empty;
        for (const auto& unit : GrowthOf(SubType())->growRewardUnits) {
            // Taken is asked first, so a step that has been rewarded isn't offered again even if
            // its condition still holds.
            const State state = own->growRewarded.Contains(unit->idx)                              ? State::Taken
                                : SpecialGrowRewardUtil::CanReceiveReward(Team(), *own, unit->idx) ? State::CanTake
                                                                                                   : State::InProgress;
            const auto& waitsFor = *unit->condData;
            steps.push_back(std::make_shared<EventStep>(
                EventStep{unit->idx, state, GrowthWords(waitsFor.condType, waitsFor.var1, waitsFor.var2), unit->rewardGens}));
        }
        return steps;
    }
    void Take(const EventStep& step, Report report) override { ReceiveSpecialGrowRewardSequence::Run(SubType(), step.key, report); }
};
MEMBERS(SpecialGrowRewardContext)

static const UnifiedEventKind growth(
    EventType::SpecialGrowReward,
    {.page = "SpecialGrowRewardContext", .running = [](int64_t now) {
         // A record whose row can't be found is left out here. That is why picture and end can use
         // GrowthOf(type) without asking.
         return TypesOf(Team().spGrowRewards,
                        [now](const auto& own) { return GrowthOf(own.type) && !GrowthOf(own.type)->IsExpired(own.startTime, now); });
     }, .name = Words<"SpecialGrowRewardName_{0}">, .desc = Words<"SpecialGrowRewardDesc_{0}">, .picture = [](int32_t type) {
         return GrowthOf(type)->imageUrl;
     }, .end = [](int32_t type) {
         return Team().FindSpecialGrowRewardSchema(type)->startTime + GrowthOf(type)->expireTimeAfterStart;
     }, .canGetReward = [](int32_t type, int64_t) {
         // Without a record there is nothing to receive and nothing to look through, so the answer
         // is false.
         const auto own = Team().FindSpecialGrowRewardSchema(type);
         return own && SpecialGrowRewardUtil::HasRewardsToReceive(Team(), *own);
     }, .isCompleteAllReward = [](int32_t type) {
         const auto own = Team().FindSpecialGrowRewardSchema(type);
         return own && SpecialGrowRewardUtil::IsCompleteAllUnit(*own);
     }, .begun = [](int32_t type) { return Team().FindSpecialGrowRewardSchema(type)->startTime; }});

// ---- a festival's list ----

static const AchievementSetData* SetOf(int32_t type) { return AchievementRows().FindAchievementSetData(AchievementSetType(type)); }

/// The list goes on for some weeks after its festival: by then nobody can do what was only to be done there.
static bool IsOver(const AchievementData& deed, int64_t now) {
    // A deed without a condition, or whose condition leads to no mission, can't be over by this
    // test. Nor can one whose mission isn't of the Event set.
    const MissionData* battles = deed.cond ? RowOf::Mission(deed.cond->missionType) : nullptr;
    return battles && battles->setType == int32_t(MissionSetType::Event) && !battles->IsActiveMission(now);
}

// Makes new steps at each call, so the caller may change their states, as EndIfOver does, without
// touching the records.
EventSteps StepsOfSet(const AchievementSetData& set) {
    using Util = AchievementContSchemaUtil;
    const int64_t now = Now();
    EventSteps steps = Empty;
    for (const auto& data : set.achievementDatas) {
        const int64_t own = Team().FindAchievementValueById(data->aid);
        // The order of these questions matters. A deed that was finished in time but not yet
        // collected stays CanTake after its mission has closed; only an unfinished one becomes
        // Over.
        const State state = Util::IsCompleted(own)             ? State::Taken
                            : Util::IsWaitComplete(own, *data) ? State::CanTake
                            : IsOver(*data, now)               ? State::Over
                                                               : State::InProgress;
        // A progress below 0 is shown as 0. The deed itself goes along as a pointer to its row,
        // because the button that leads to where it is done needs it.
        steps.push_back(std::make_shared<EventStep>(EventStep{data->aid, state, AchievementDescTool::BuildDesc(data->aid), data->rewardGens,
                                                              std::max(0, Util::GetProgress(own)), data->GetTargetProgress(), data.get()}));
    }
    // Sorts by the place of the state in Order and then by key. For example, 5 Taken, 7
    // InProgress, 9 CanTake and 3 InProgress come out as 9, 3, 7, 5. A new state must be added to
    // Order, or it would sort behind Taken.
    std::ranges::stable_sort(steps, {}, [](const auto& step) {
        constexpr State Order[] = {State::CanTake, State::InProgress, State::Over, State::Taken};
        return std::pair(std::ranges::find(Order, step->state) - Order, step->key);
    });
    return steps;
}
// Shared by both kinds of page that show a set; the key of their steps is the aid that is asked
// for here.
void TakeOfSet(int32_t aid, Report report) { CompleteAchievementSequence::RunById(aid, std::move(report), {.tellsInPassing = true}); }

// Both the steps and the way they are taken come from the set, so nothing is kept here. Renew in
// the base does the rest.
class SpecialAchievementRewardContext : public EventStepsContext {
    COMPONENT(SpecialAchievementRewardContext, EventStepsContext)
protected:
    EventSteps MakeSteps() override { return StepsOfSet(*SetOf(SubType())); }
    void Take(const EventStep& step, Report report) override { TakeOfSet(step.key, report); }
};
MEMBERS(SpecialAchievementRewardContext)

static String AboutSet(int32_t type) {
    // One deed that can no longer be done is enough to change the words. IsOver doesn't look at
    // the team, so this holds even if the company has finished that deed.
    const bool isFestivalOver = std::ranges::any_of(SetOf(type)->achievementDatas, [](const auto& deed) { return IsOver(*deed, Now()); });
    return isFestivalOver ? Localizer::LT("ui.eventlist.over") : AchievementDescTool::BuildSetDesc(type);
}

/// What only a game that can't be played yet would fill isn't hung up.
static bool CanBeFilled(const AchievementSetData& set) {
    // A set that isn't of the chess event passes at once. One that is passes only while WhyClosed
    // has no reason to give.
    return !AchievementSetSchemaUtil::IsChessEventAchievementSetType(AchievementSetType(set.type)) ||
           UIQuickWays::WhyClosed("ClickChessMain").empty();
}

static List<int32_t> RunningLists(int64_t now) {
    List<int32_t> types = Empty;
    // Goes through the table and not through the team's records. Of its sets only those of the
    // Range kind are hung up, so a set that resets by a plan must be offered by a kind of its own.
    for (const auto& set : AchievementRows().achievementSetDatas)
        if (AchievementSetEventType(set->eventType) == AchievementSetEventType::Range && !set->IsOutOfDate(Team().achievementSets, now) &&
            CanBeFilled(*set))
            types.push_back(set->type);
    return types;
}

static const UnifiedEventKind lists(
    EventType::SpecialAchievementReward,
    {.page = "SpecialAchievementRewardContext",
     .running = RunningLists,
     .name = AchievementDescTool::BuildSetName,
     .desc = AboutSet,
     .picture = [](int32_t type) { return SetOf(type)->imageUrl; },
     .end = [](int32_t type) { return Team().FindAchievementSetStartTime(type) + SetOf(type)->rangeEventExpireTimeAfterStart; },
     .canGetReward = [](int32_t type, int64_t) { return AchievementBalanceData::HasAnyWaitCompleteInSet(*SetOf(type), Team()); },
     .isCompleteAllReward = [](int32_t type) {
         // Compares with the full length of the set, so a deed that ended unfinished keeps the
         // list from ever counting as complete.
         return AchievementBalanceData::GetCompletedAchievementCountInSet(*SetOf(type), Team()) ==
                std::ssize(SetOf(type)->achievementDatas);
     }});

// ---- a list for every day ----

class DailyAchievementEventContext : public EventStepsContext {
    COMPONENT(DailyAchievementEventContext, EventStepsContext)
protected:
    void OnInit() override {
        OnNewPeriod(Now());  // it may have begun while nobody looked
        // This builds the page at once, so it has to come after the records have been brought up
        // to the present period.
        EventStepsContext::OnInit();
        // The watch is set last; from then on each new period runs OnNewPeriod and Renew in that
        // order.
        WatchPeriods(SetOf(SubType())->resetPlan);
    }
    /// The day's list begins anew, here as on the server.
    void OnNewPeriod(int64_t now) override {
        // The list of commands is empty: nothing has been done that should count, and only the
        // time is handed over.
        AchievementProgressUpdater::UpdateCmds(Team(), Empty, AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
    }
    EventSteps MakeSteps() override {
        // The second row hangs on this call: whenever the base's Renew asks for steps, the gifts
        // for the number of deeds are built again too. Whoever calls MakeSteps therefore also
        // changes what is on the screen.
        RenewCompletedCountRewardList();
        return StepsOfSet(*SetOf(SubType()));
    }
    void Take(const EventStep& step, Report report) override { TakeOfSet(step.key, report); }

private:
    void RenewCompletedCountRewardList() {
        // Needs the company's record of this list. The kind below offers only types taken from
        // such records.
        const DailyAchievementEventSchema& own = *Team().FindDailyAchievementEvent(SubType());
        labelCurCompletedCount->SetText(Localizer::LTFormat("code.dailyachievementeventcontext.1", own.completedCnt));
        EventSteps steps = Empty;
        for (const auto& reward : SetOf(SubType())->dailyEventRewardDatas) {
            const int32_t count = reward->completedCount;
            // With 4 deeds completed, the gift for 3 can be taken and the one for 5 is still in
            // progress. The count is also the step's key, by which gainedRewards remembers it.
            const State state = own.gainedRewards.Contains(count) ? State::Taken
                                : own.completedCnt >= count       ? State::CanTake
                                                                  : State::InProgress;
            steps.push_back(std::make_shared<EventStep>(EventStep{count, state, Format("{0}", count), {reward->rewardGen}}));
        }
        // The base does this only for the steps that MakeSteps returns, so this row has to ask for
        // itself.
        EndIfOver(steps);
        // These gifts are asked for by their count through a sequence of their own, so the rows
        // can't use the page's OnTake, which would lead to Take and an aid. Renew afterwards
        // rebuilds both rows.
        listCompletedCountReward->postProcessor = [this](UIEventStepListElem& elem) {
            elem.onTake = [this](const EventStep& step) {
                GetDailyAchievementEventRewardSequence::Run(SubType(), step.key, {this, [this](bool isTaken) {
                    if (!isTaken) return;
                    Renew();
                }});
            };
        };
        listCompletedCountReward->SetSourceList(steps).Renew();
        // Looks for a gift not yet taken, whether or not it can be had already. If all are taken,
        // no row matches.
        listCompletedCountReward->Focus([](UIEventStepListElem& elem) { return elem.Source()->state != State::Taken; });
    }

    Ref<UIEventStepList> listCompletedCountReward;
    Ref<UILabel> labelCurCompletedCount;
};
MEMBERS(DailyAchievementEventContext, listCompletedCountReward, labelCurCompletedCount)

static const UnifiedEventKind dailyLists(
    EventType::DailyAchievementEvent,
    {.page = "DailyAchievementEventContext", .running = [](int64_t now) {
         List<int32_t> types = Empty;
         // Goes by the company's records, unlike RunningLists. A record whose set has no row is
         // passed over before the set is asked for its date.
         for (const auto& own : Team().dailyAchievementEvents)
             if (const auto* set = SetOf(own->setType); set && !set->IsOutOfDate(Team().achievementSets, now))
                 types.push_back(own->setType);
         return types;
     }, .name = AchievementDescTool::BuildSetName, .desc = AchievementDescTool::BuildSetDesc, .picture = [](int32_t type) {
         return SetOf(type)->imageUrl;
     }, .end = [](int32_t type) { return SetOf(type)->resetPlan->endDate; }});

// ---- one long night of practice ----

static const JumpingEventData* PracticeOf(int32_t type) { return JumpingEventRows().FindJumpingEventData(type); }

// Taking a step here opens a popup of its own instead of sending a request at once. Whoever leaves
// that popup to read about a hero comes back to a new page, and GoOn takes up the same step there.
// What has to outlast the old page therefore travels in the callbacks and not in its members.
class JumpingEventContext : public EventStepsContext {
    COMPONENT(JumpingEventContext, EventStepsContext)
protected:
    EventSteps MakeSteps() override {
        // Each event has its own ticket: event 3 shows number 27403.
        constexpr int32_t NightTicket = 27400;  // and the event's number
        const JumpingEventSchema& own = *Team().FindJumpingEventSchema(SubType());
        EventSteps steps = Empty;
        for (const auto& unit : PracticeOf(SubType())->unitDatas) {
            const State state = own.rewarded.Contains(unit->idx)                             ? State::Taken
                                : JumpingEventUtil::CanReceiveReward(Team(), own, unit->idx) ? State::CanTake
                                                                                             : State::InProgress;
            // The gift shown is put together here, a single ticket for each step, as the unit's
            // row isn't asked for one.
            steps.push_back(
                std::make_shared<EventStep>(EventStep{unit->idx,
                                                      state,
                                                      GrowthWords(unit->condData->condType, unit->condData->var1, unit->condData->var2),
                                                      {RewardGenDataUtil::CreateMaterial(0, NightTicket + SubType(), Tuple2{1, 1})}}));
        }
        return steps;
    }
    void Take(const EventStep& step, Report report) override {
        // The key is copied because the step may be gone when this runs, and the page is held by a
        // Ref so that its end can be noticed.
        const auto leaves = [self = Ref<JumpingEventContext>(this), step = step.key](int32_t reads) {
            if (!self) return;
            self->ComeBackHere();
            // Only a number other than 0 leads back into the choice. The action is left with the
            // view on top of the stack, to run when that view starts again, and it carries the
            // step and the race by value.
            if (reads) ViewLoader::Instance().ViewStack().back()->viewParam->ReserveStartupAction([=](ViewBase&) { GoOn(step, reads); });
        };
        // The race is handed over once and set to 0, so opening a step later begins without it.
        // Only Ok reports the step as taken; every other result just frees the page for the next
        // touch.
        UIJumpingEventPopup::Show(*PracticeOf(SubType()), step.key, std::exchange(hasReadOf, 0), leaves,
                                  [report](UIPopupResult result) { report(result == UIPopupResult::Ok); });
    }

private:
    /// Whoever has read about somebody goes on choosing, on the page that has just opened again.
    static void GoOn(int32_t step, int32_t race) {
        // Static because the page that was left may no longer exist. The one to go on with is
        // looked for in the last popup, and if there is none, nothing happens.
        const UIPopupBase* wall = UIPopupBase::GetLastPopup();
        auto* page = wall ? wall->Object().GetInChildren<JumpingEventContext>() : nullptr;
        if (!page) return;
        // Must be set before OnTake, which runs Take, and Take reads it at once.
        page->hasReadOf = race;
        // The steps are made anew, so OnTake judges by the present state: a step that can't be
        // taken any more opens nothing.
        for (const auto& one : page->MakeSteps())
            if (one->key == step) page->OnTake(*one);
    }
    int32_t hasReadOf = 0;  // a hero's race
};
MEMBERS(JumpingEventContext)

static const UnifiedEventKind practice(
    EventType::JumpingEvent, {.page = "JumpingEventContext", .running = [](int64_t now) {
                                  // The row is looked for before it is asked about its end, so a
                                  // record without one is dropped and the callbacks below can rely
                                  // on PracticeOf.
                                  return TypesOf(Team().jumpingEvents, [now](const auto& own) {
                                      return PracticeOf(own.type) && !PracticeOf(own.type)->IsExpired(own.startTime, now);
                                  });
                              }, .name = Words<"JumpingEventName_{0}">, .desc = Words<"JumpingEventDesc_{0}">, .picture = [](int32_t type) {
                                  return PracticeOf(type)->imageUrl;
                              }, .end = [](int32_t type) {
                                  return Team().FindJumpingEventSchema(type)->startTime + PracticeOf(type)->expireTimeAfterStart;
                              }, .canGetReward = [](int32_t type, int64_t) {
                                  const auto own = Team().FindJumpingEventSchema(type);
                                  return own && JumpingEventUtil::HasRewardsToReceive(Team(), *own);
                              }, .isCompleteAllReward = [](int32_t type) {
                                  // Goes by number alone: an event of 7 units is complete once 7
                                  // are in rewarded.
                                  const auto own = Team().FindJumpingEventSchema(type);
                                  return own && own->rewarded.size() >= PracticeOf(type)->unitDatas.size();
                              }, .begun = [](int32_t type) { return Team().FindJumpingEventSchema(type)->startTime; }});

// ---- thanks for what was bought ----

static const CashShopAccumEventData* Thanks() { return ItemRows().cashShopAccumEvent.get(); }

// The steps are sums, and each one's key is its accumPoint. The same number is looked for in
// rewarded and sent by Take, so it must stay in points; only what is shown is turned into money.
class CashShopAccumEventContext : public EventStepsContext {
    COMPONENT(CashShopAccumEventContext, EventStepsContext)
public:
    void OnPackageShopBtn() {
        // Closing is enough in this case. Pushing the view again would put a second shop on top of
        // the first.
        if (ViewLoader::Instance().CurrentViewType() == ViewType::PackageShopView)  // they lie below: he has come from there
            return Object().GetInParent<UIPopupBase>()->Close();
        // Asked for before the view changes, while this page is still the one to come back to.
        ComeBackHere();
        ViewLoader::Instance().Push(ViewType::PackageShopView);
    }

protected:
    EventSteps MakeSteps() override {
        // Needs the company's record; running names the event only while there is one.
        const CashShopAccumEventSchema& own = *Team().cashShopAccumEvent;
        EventSteps steps = Empty;
        for (const auto& unit : Thanks()->rewardUnits) {
            const State state = own.rewarded.Contains(unit->accumPoint)                               ? State::Taken
                                : CashShopAccumEventSchemaUtil::CanTake(own, unit->accumPoint, Now()) ? State::CanTake
                                                                                                      : State::InProgress;
            // Sum and progress are multiplied alike, so the bar shows the same share as the points
            // would. For example, 50 of 100 points are shown as 2,200 of 4,400. The factor is 64
            // bits wide, so the product is too.
            const int64_t asked = unit->accumPoint * MoneyOfPoint;
            steps.push_back(std::make_shared<EventStep>(EventStep{unit->accumPoint, state, Localizer::LTFormat("ui.events.bought", asked),
                                                                  unit->rewardGens, own.accumPoint * MoneyOfPoint, asked}));
        }
        return steps;
    }
    void Take(const EventStep& step, Report report) override { GetCashShopAccumEventRewardSequence::Run(step.key, report); }

private:
    static constexpr int64_t MoneyOfPoint = 44;
};
MEMBERS(CashShopAccumEventContext)
METHODS(CashShopAccumEventContext, OnPackageShopBtn)

static const UnifiedEventKind thanks(
    EventType::CashShopAccumEvent,
    {.page = "CashShopAccumEventContext",
     .running =
         [](int64_t now) {
             // The start belongs to the period and the end doesn't: at the very second of the end
             // the event no longer runs. Without a record of the company it doesn't run either,
             // whatever the plan says.
             const auto period = PlanSchemaUtil::GetLastTimeRangeOfPlan(Thanks() ? Thanks()->eventResetPlan.get() : nullptr, now);
             const bool isOn = Team().cashShopAccumEvent && period.start <= now && now < period.end;
             return isOn ? List<int32_t>{Thanks()->eventType} : List<int32_t>(Empty);
         },
     .name = Words<"CashShopAccumEventName_{0}">,
     .desc = Words<"CashShopAccumEventDesc_{0}">,
     .picture = [](int32_t) { return Thanks()->imageUrl; },
     // The sum begins anew with each period, also where that is shorter than the row has it: not all months have 31 days.
     .end =
         [](int32_t) {
             // The earlier of the two times counts. If the period would last until the 31st but
             // the next one starts on the 30th, the page names the 30th.
             const PlanSchema* plan = Thanks()->eventResetPlan.get();
             return std::min(PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, Now()).end,
                             PlanSchemaUtil::GetNextTimeRangeOfPlan(plan, Now()).start);
         },
     .canGetReward =
         [](int32_t, int64_t now) {
             // The record is asked for first, because a company without one has nothing to get and
             // there would be nothing to dereference.
             return Team().cashShopAccumEvent && CashShopAccumEventSchemaUtil::HasRewardsToGet(*Team().cashShopAccumEvent, now);
         },
     .isCompleteAllReward = [](int32_t) {
         return Team().cashShopAccumEvent && CashShopAccumEventSchemaUtil::IsCompleteAllUnit(*Team().cashShopAccumEvent);
     }});

}  // namespace game::events
