#pragma once

#include "engine/model/StatePlayer.h"
#include "engine/object/Component.h"

namespace engine {

class Figure;

enum class AnimatorCulling : uint8_t {
    AlwaysAnimate,
    WhenSeen,  // rests while no scene camera has drawn its figure
};
enum class AnimatorClock : uint8_t { Scaled, Unscaled };

/// Runs the states of the Figure on the same object, with the world's time or by hand.
///
/// Every component of the object that is an AnimationListener hears of states and events, after the figure's bones have moved.
class Animator : public Component, private AnimationListener {
    COMPONENT(Animator, Component)
public:
    AnimatorCulling culling = AnimatorCulling::AlwaysAnimate;
    AnimatorClock clock = AnimatorClock::Scaled;

    /// It has a model: states can be asked for.
    bool IsPlayable() const { return player.GetModel() != nullptr; }

    bool Play(std::string_view state, float normalizedTime = 0) { return player.Play(state, normalizedTime); }
    bool CrossFade(std::string_view state, float seconds = 0.1f) { return player.CrossFade(state, seconds); }
    /// By hand, also while the component is disabled.
    void Step(float seconds);

    StatePlayer& Player() { return player; }
    const StatePlayer& Player() const { return player; }

protected:
    void OnAnimate() override;

private:
    friend class Figure;
    void OnStateEntered(const ModelState& state) override;
    void OnAnimationEvent(const AnimationEvent& event) override;

    StatePlayer player;
    Ref<Figure> figure;
    bool seen = true;  // since the last frame
};

}  // namespace engine
