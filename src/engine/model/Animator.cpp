/*
 * Advances a StatePlayer and passes what it reports on to the object's listening components. A
 * step moves the player, then brings the bone children up to date, and only then tells of states
 * and events, so a listener finds the bones in place. The player speaks to the Animator, which
 * hands the call on.
 */
#include "engine/model/Animator.h"

#include <typeinfo>
#include <unordered_map>

#include "engine/base/Guard.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {

MEMBERS(Animator)

namespace {

/// Whether its class listens: for most the answer takes longer than telling those who do, so each is asked once.
bool Listens(const Component& component) {
    thread_local std::unordered_map<const std::type_info*, bool> known;
    const auto [place, isNew] = known.try_emplace(&typeid(component));
    // AnimationListener is a private base of Animator, so this cast gives null for an Animator and
    // it never tells itself in a circle.
    if (isNew) place->second = dynamic_cast<const AnimationListener*>(&component);
    return place->second;
}

template <class F>
void ForEachListener(const GameObject& object, const F& tell) {
    for (size_t i = 0; i < object.Components().size(); ++i) {  // a listener may add components
        Component& component = *object.Components()[i];
        if (!component.IsDying() && Listens(component))
            Guarded(component.GetType().name, [&] { tell(dynamic_cast<AnimationListener&>(component)); });
    }
}

}  // namespace

void Animator::Step(float seconds) {
    player.Step(seconds);
    if (figure && figure->IsFollowed()) figure->PlaceBones();
    player.Tell(*this);
}

void Animator::OnAnimate() {
    // Figure::Collect sets `seen` again; time that passes while resting is not made up later.
    if (culling == AnimatorCulling::WhenSeen && !seen) return;
    seen = false;
    const WorldClock& time = GetWorld().Clock();
    Step(clock == AnimatorClock::Scaled ? time.delta : time.unscaledDelta);
}

void Animator::OnStateEntered(const ModelState& state) {
    ForEachListener(Object(), [&](AnimationListener& listener) { listener.OnStateEntered(state); });
}

void Animator::OnAnimationEvent(const AnimationEvent& event) {
    ForEachListener(Object(), [&](AnimationListener& listener) { listener.OnAnimationEvent(event); });
}

}  // namespace engine
