/*
 * Runs a list of items sorted by firetime, with `next` as the border between those passed and
 * those to come. Begin fills the list and sets the time back; each frame Advance fires what is due
 * and puts actions into `running`, then ProcessActions moves these on and takes out those that are
 * over. Scrubbing and skipping use the same two steps with goals of their own. Finish closes a run
 * and makes the timeline Inactive again.
 */
#include "engine/timeline/Timeline.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace engine {

RECORD_ENUM_NAMED(Timeline::State, "TimelineState", Inactive, Playing, Scrubbing, Paused, Holding)
MEMBERS(TimelineItem, firetime)
MEMBERS(TimelineAction, duration)
MEMBERS(Timeline, length)

const std::vector<TimelineItem*>& Timeline::Items() {
    // Kept after the first call, since `next` is an index into this order; only Begin empties it.
    if (items.empty()) {
        Object().GetAllInChildren(items, true);
        Sort(items, [](const TimelineItem* a, const TimelineItem* b) { return a->firetime < b->firetime; });
    }
    return items;
}

void Timeline::Begin() {
    items.clear();  // a template may have changed them
    running.clear();
    next = 0;
    time = 0;
    // A length that is too short grows: 8 becomes 10 if the last item ends at 10.
    for (const TimelineItem* item : Items()) length = std::max(length, item->firetime + item->Duration());
}

void Timeline::Play() {
    if (isEnding || state == State::Playing) return;
    const bool begins = state == State::Inactive;
    if (begins) Begin();
    state = State::Playing;
    // The state is set before this, so an item at 0 that pauses the timeline isn't overruled.
    if (begins) Advance(0, true);
}
void Timeline::Pause() {
    if (state != State::Inactive) state = State::Paused;
}
void Timeline::Hold() {
    if (state != State::Inactive) state = State::Holding;
}

void Timeline::OnUpdate() {
    if (state != State::Playing) return;
    Advance(time + GetWorld().Clock().delta, true);
    ProcessActions();
    if (state == State::Playing && time >= length && running.empty()) Finish();
}

/// Fires what lies before `to`. False when an item has stopped the time at its own moment.
bool Timeline::Advance(float to, bool all) {
    const State before = state;
    while (next < items.size() && items[next]->firetime <= to) {
        TimelineItem& item = *items[next++];
        time = std::max(time, item.firetime);
        if (!all && !item.Lasts()) continue;
        Guarded("timeline item", [&] { item.Fire(*this); });
        if (auto* action = dynamic_cast<TimelineAction*>(&item)) {
            running.push_back(action);
            if (action->duration <= 0) ProcessActions();  // those after it find it done
        }
        // An item has changed the state, so `time` stays at its firetime instead of going on to
        // `to`; the next call starts with the item after it.
        if (state != before) return false;
    }
    time = to;
    return true;
}

void Timeline::ProcessActions() {
    for (size_t i = 0; i < running.size();) {
        TimelineAction& action = *running[i];
        const float passed = time - action.firetime;
        const bool ends = passed >= action.duration;
        Guarded("timeline action", [&] {
            // A late frame is cut to the full duration: an action of 1 second that is found at 1.3
            // gets 1, and then its End.
            action.Process(*this, ends ? action.duration : passed);
            if (ends) action.End(*this);
        });
        if (ends) std::erase(running, &action);
        else ++i;
    }
}

void Timeline::ScrubToTime(float seconds) {
    if (state == State::Inactive) Begin();
    state = State::Scrubbing;
    if (seconds < time) {
        // Undone from the latest to the earliest, so each Reverse finds what its own Fire left.
        // Items exactly at the goal stay fired.
        for (; next > 0 && items[next - 1]->firetime > seconds; --next) Guarded("timeline item", [&] { items[next - 1]->Reverse(*this); });
        std::erase_if(running, [seconds](const TimelineAction* action) { return action->firetime > seconds; });
        time = seconds;
    } else {
        // What is only said on the way stays unsaid; at the goal all of it counts.
        while (next < items.size() && items[next]->firetime < seconds) Advance(items[next]->firetime, false);
        ProcessActions();
        Advance(seconds, true);
    }
    time = seconds;
    ProcessActions();
}

void Timeline::Skip() {
    if (state == State::Inactive || isEnding) return;
    state = State::Scrubbing;
    for (const size_t count = items.size(); next < count;) Advance(items[next]->firetime, false);
    // Begin made `length` reach the last item's end, so the actions still running get their full
    // duration and End before Finish.
    time = std::max(time, length);
    ProcessActions();
    Finish();
}

void Timeline::Stop() {
    if (state != State::Inactive && !isEnding) Finish();
}

void Timeline::Finish() {
    // Stays set until Finished has returned: Play, Skip and Stop do nothing when called from End,
    // Stopped or a handler of the event.
    isEnding = true;
    for (TimelineAction* action : std::exchange(running, {})) Guarded("timeline action", [&] { action->End(*this); });
    for (size_t i = 0; i < next; ++i) Guarded("timeline item", [&] { items[i]->Stopped(*this); });
    state = State::Inactive;
    Finished(*this);
    isEnding = false;
}

}  // namespace engine
