#pragma once

#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace engine {
class UIProgressBar;
}

namespace game {

/// One gift of an event, and what it is given for: a day, a step of the company's growth, something done.
struct EventStep {
    enum class State : int32_t { InProgress, CanTake, Taken, Over };
    int32_t key = 0;  // as the event tells its gifts apart
    State state{};
    String name;
    List<Ptr<RewardGenData>> rewards;
    int64_t progress = 0, target = 0;       // 0: there is nothing to count
    const AchievementData* deed = nullptr;  // in a list of things to do
};
using EventSteps = List<Ptr<EventStep>>;

namespace events {
/// A festival's list, as its page has it: what waits comes first, what was taken last.
EventSteps StepsOfSet(const AchievementSetData& set);
}  // namespace events

class UIEventStepListElem : public UIInfo<EventStep> {
    COMPONENT(UIEventStepListElem, UIInfo<EventStep>)
public:
    void OnTake();
    void GoThere();
    Func<void(const EventStep&)> onTake, onGo;

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    List<Ref<UILabel>> labelProgress;  // with the arrow of a way, and without one
    Ref<UIRewardGenList> listReward;
    Ref<UIProgressBar> barProgress;
    Ptr<UISwitcherByString> switcherByState;  // "Locked", "Counting", "CanTake", "Taken", "Over"
    Ptr<UISwitcherByBool> switcherHasWay;     // to where it is done
};
class UIEventStepList : public UIList<UIEventStepListElem, EventStep> {
    COMPONENT(UIEventStepList, UIList<UIEventStepListElem, EventStep>)
};

/// A page of gifts that are taken one by one. An event says which there are and how one is taken.
class EventStepsContext : public UIUnifiedEventPopupContext {
    COMPONENT(EventStepsContext, UIUnifiedEventPopupContext)
protected:
    virtual EventSteps MakeSteps() { return Empty; }
    virtual void Take(const EventStep&, RequestSequence::ResultCallback report) { report(false); }

    void OnInit() override { Renew(); }
    void OnOver() override { Renew(); }
    void Renew();
    /// What was left at an event comes by letter: whoever still reads its page is offered none of it.
    void EndIfOver(const EventSteps& steps) const;
    /// Each period of the plan begins a new page, also for who looks at it. For OnInit.
    void WatchPeriods(const Ptr<PlanSchema>& plan);
    virtual void OnNewPeriod(int64_t) {}
    void OnTake(const EventStep& step);

private:
    void Go(const EventStep& step);

    Ref<UIEventStepList> listStep;
    bool isTaking = false;
};

}  // namespace game
