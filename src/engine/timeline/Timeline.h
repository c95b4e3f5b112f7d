#pragma once

#include "engine/object/Event.h"
#include "engine/object/GameObject.h"

namespace engine {

struct EnumType;
class Timeline;

/// Something that happens at a moment of a timeline. Whoever makes a kind of his own derives from it.
class TimelineItem : public Component {
    COMPONENT(TimelineItem, Component)
public:
    float firetime = 0;  // seconds from the timeline's start

    /// Its moment has come.
    virtual void Fire(Timeline&) {}
    /// Time runs backwards over it.
    virtual void Reverse(Timeline&) {}
    /// The timeline is over, or was stopped.
    virtual void Stopped(Timeline&) {}
    /// Changes what is seen from then on: whoever skips to the end finds it changed all the same. What is only said or heard doesn't.
    virtual bool Lasts() const { return true; }
    virtual float Duration() const { return 0; }
};

/// Something that takes its time.
class TimelineAction : public TimelineItem {
    COMPONENT(TimelineAction, TimelineItem)
public:
    float duration = 1;

    /// Every frame between its moment and its end, with the seconds since that moment; the last time with all of them.
    virtual void Process(Timeline&, float /*seconds*/) {}
    virtual void End(Timeline&) {}
    float Duration() const override { return duration; }
};

/// Plays what stands below its object: items on any number of objects, each at its moment, in game time. An item fires once when time
/// passes it, and those at 0 when it begins.
///
/// An item may pause, hold or skip its timeline: time then stays at that item's moment, and those after it wait.
class Timeline : public Component {
    COMPONENT(Timeline, Component)
public:
    enum class State : int32_t { Inactive, Playing, Scrubbing, Paused, Holding };

    /// Begins, or goes on.
    void Play();
    void Pause();
    void Hold();
    /// To its end at once.
    void Skip();
    /// Ends where it is.
    void Stop();
    /// Over all that lies between, the goal included.
    void ScrubToTime(float seconds);

    State GetState() const { return state; }
    float RunningTime() const { return time; }
    float Length() const { return length; }
    const std::vector<TimelineItem*>& Items();  // by their moments
    Event<Timeline&> Finished;                  // it came to its end, or was stopped

    float length = 0;  // 0: until the last item is over

protected:
    void OnUpdate() override;

private:
    void Begin();
    bool Advance(float to, bool all);
    void ProcessActions();
    void Finish();

    State state = State::Inactive;
    std::vector<TimelineItem*> items;
    std::vector<TimelineAction*> running;
    size_t next = 0;  // item
    float time = 0;
    bool isEnding = false;
};
const EnumType* EnumNames(const Timeline::State*);

}  // namespace engine
