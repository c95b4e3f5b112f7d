/*
 * Fills a page with the steps of an event and handles the taking of their gifts. Renew asks the
 * derived page for its steps, marks what can no longer be had, hands them to the list and moves it
 * to the step that matters now. Each row shows one step and reports touches through the callbacks
 * that Renew gives it. A gift that was taken leads back to Renew, so the page is built again from
 * the records and not patched.
 */
#include "screens/event/EventSteps.h"

#include <algorithm>

#include "core/TimeUtil.h"
#include "data/RewardRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/progress/DeedWays.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIEventStepListElem, labelName, labelProgress, listReward, barProgress, switcherByState, switcherHasWay)
MAY_LACK(UIEventStepListElem, labelProgress, barProgress, switcherHasWay)
METHODS(UIEventStepListElem, OnTake, GoThere)
MEMBERS(UIEventStepList)
MEMBERS(EventStepsContext, listStep)

/// Whoever is on the road already needs no way there.
static bool HasWay(const EventStep& step) {
    const std::string_view way = step.deed && step.state == EventStep::State::InProgress ? DeedWays::Of(*step.deed) : std::string_view();
    return !way.empty() && UIQuickWays::WhyStay(way).IsNull();
}

void UIEventStepListElem::OnRefresh() {
    if (!Source()) return;
    const EventStep& step = *Source();
    labelName->SetText(step.name);
    listReward->SetSourceList(step.rewards).Renew();
    // A target of 0 or 1 shows no count: such a step is "Locked" until it can be taken. It also
    // keeps the division for the bar below away from 0.
    const bool isCounting = step.state == EventStep::State::InProgress && step.target > 1;
    switcherByState->Switch(isCounting                                   ? "Counting"
                            : step.state == EventStep::State::InProgress ? "Locked"
                            : step.state == EventStep::State::CanTake    ? "CanTake"
                            : step.state == EventStep::State::Over       ? "Over"
                                                                         : "Taken");
    Switch(switcherHasWay, HasWay(step));
    if (!isCounting) return;
    for (const auto& label : labelProgress)
        label->SetText(Format("{0} / {1}", FormatValue(step.progress).Text("N0"), FormatValue(step.target).Text("N0")));
    if (barProgress) barProgress->Set(float(step.progress) / float(step.target));
}

void UIEventStepListElem::OnTake() {
    if (Source() && onTake) onTake(*Source());
}
void UIEventStepListElem::GoThere() {
    // The way is asked for again at the touch, as it may have closed since the row was drawn.
    if (Source() && onGo && HasWay(*Source())) onGo(*Source());
}

void EventStepsContext::Renew() {
    const EventSteps steps = MakeSteps();
    EndIfOver(steps);
    ShowGiftsTaken(int32_t(std::ranges::count(steps, EventStep::State::Taken, &EventStep::state)), int32_t(steps.size()));
    listStep->postProcessor = [this](UIEventStepListElem& elem) {
        elem.onTake = [this](const EventStep& step) { OnTake(step); };
        elem.onGo = [this](const EventStep& step) { Go(step); };
    };
    listStep->SetSourceList(steps).Renew();

    const auto first = [&steps](EventStep::State state) { return std::ranges::find(steps, state, &EventStep::state); };
    auto next = first(EventStep::State::CanTake);
    if (next == steps.end()) next = first(EventStep::State::InProgress);
    // The key is copied, so the search doesn't hang on the local list of steps.
    if (next != steps.end()) listStep->Focus([key = (*next)->key](UIEventStepListElem& elem) { return elem.Source()->key == key; });
}

// Const only for the page: the steps are shared, so their states change for the caller too. Gifts
// already taken stay Taken.
void EventStepsContext::EndIfOver(const EventSteps& steps) const {
    if (UnifiedEventKind::Find(Source()->eventType)->running(Now()).Contains(SubType())) return;
    for (const auto& step : steps)
        if (step->state != EventStep::State::Taken) step->state = EventStep::State::Over;
}

void EventStepsContext::WatchPeriods(const Ptr<PlanSchema>& plan) {
    TimeEventSystem::Attach(Object()).SetPlanStartTime("NewPeriod", TimeEventPriority::VeryHigh, plan).SetOnTime([this](int64_t now) {
        // The records are renewed first, because Renew builds its steps from them.
        OnNewPeriod(now);
        Renew();
        NotifierManager::Instance().InvalidateAll();
        return TimeEventOnTimeResult::KeepRunning;
    });
}

void EventStepsContext::OnTake(const EventStep& step) {
    // The state is asked first, so a touch on a locked step doesn't set isTaking. Once set, it
    // turns away further touches until the answer comes, also when that is a failure.
    if (step.state != EventStep::State::CanTake || std::exchange(isTaking, true)) return;
    Take(step, {this, [this](bool isTaken) {
        isTaking = false;
        if (!isTaken) return;
        Renew();
    }});
}

void EventStepsContext::Go(const EventStep& step) {
    // Whoever sets out stays on the road. A lamp that burns is shown here, over the list.
    if (DeedWays::Of(*step.deed) != "ClickAdventure") ComeBackHere();
    DeedWays::Go(Object().GetOrAdd<UIQuickWays>(), *step.deed);
}

}  // namespace game
