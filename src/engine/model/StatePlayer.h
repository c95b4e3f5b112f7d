#pragma once

#include <span>
#include <string_view>

#include "engine/model/Model.h"

namespace engine {

/// An event of a clip on its way to whoever acts on it.
struct AnimationEvent {
    std::string_view function, text;
    const ModelState* source = nullptr;  // the state whose clip it stands in: while fading, that may be the outgoing one
};

class AnimationListener {
public:
    /// A state begins: at once when it is played, with the start of the fade when it is faded to.
    virtual void OnStateEntered(const ModelState&) {}
    virtual void OnAnimationEvent(const AnimationEvent&) {}

protected:
    ~AnimationListener() = default;
};

/// Which state a model is in, since when, and what it fades from. Knows nothing of pictures: it gives the same results drawn or
/// not, and a step allocates nothing.
///
/// An event fires when time passes it: in (before, after] of each step, at time 0 on entry, once in every loop. States of which
/// one fades into the other both go on and both fire. At speed 0 nothing moves and no event fires. Below 0 a clip runs backwards: it
/// stays at its start unless it loops, fires no events and leads to no other state.
class StatePlayer {
public:
    struct Layer {  // a state that shows, or fades in over those before it
        int state = 0;
        float time = 0;             // seconds since its start; in loops it grows past the length
        float faded = 1, fade = 0;  // the share that shows, and the seconds that fading takes
        float told = -1;            // events up to here have been told; -1: none yet, not even those at time 0
    };

    StatePlayer() = default;
    explicit StatePlayer(const Model* model) { SetModel(model); }

    /// Starts in the model's first state. The model must outlive its use here.
    void SetModel(const Model* model);
    const Model* GetModel() const { return model; }

    /// Jumps. False when there is no such state.
    bool Play(std::string_view state, float normalizedTime = 0);
    /// Begins to fade with the next step. False when there is no such state.
    bool CrossFade(std::string_view state, float seconds = 0.1f);

    /// Goes on by this time at the player's speed. Zero seconds take up what was asked for and give the first pose.
    void Step(float seconds);
    /// Tells what has happened since it was last asked: first the state entered, then events. Call it after each step; the
    /// pose is then up to date for whoever acts on an event. The listener may ask for states, which ends the telling of old events.
    void Tell(AnimationListener& listener);

    float Speed() const { return speed; }
    void SetSpeed(float value) { speed = value; }
    void SetBool(std::string_view parameter, bool value);
    bool GetBool(std::string_view parameter) const;

    /// The state that was entered last, or null without a model.
    const ModelState* Current() const;
    bool IsInTransition() const { return count > 1; }
    /// In the current state.
    float Seconds() const { return count ? layers[count - 1].time : 0; }
    /// 1 is one whole clip; grows past it in loops, and stops there in others.
    float NormalizedTime() const;

    /// What shows, the oldest first: each fades in over those before it.
    std::span<const Layer> Layers() const { return {layers, size_t(count)}; }
    /// Changes whenever the pose may have.
    uint32_t Version() const { return version; }

private:
    static constexpr int MostLayers = 4, MostParameters = 4;

    void Enter(int state, float fade);
    void Advance(Layer& layer, float seconds);
    void AskForExit();
    void TellEvents(Layer& layer, AnimationListener& listener);

    const Model* model = nullptr;
    Layer layers[MostLayers];
    int count = 0;
    int wanted = -1;  // to fade to with the next step
    float wantedFade = 0;
    bool entryUntold = false;
    float speed = 1;
    uint32_t version = 0, entries = 0;
    struct Parameter {
        String name;
        bool value = false;
    } parameters[MostParameters];
};

}  // namespace engine
