/*
 * Plays one gesture on a figure with a matching face, and takes both back by a timer that runs as
 * long as the gesture's animation.
 */
#include "showcase/Reaction.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/ModelData.h"
#include "engine/model/Figure.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"

namespace game {

void React(IActor& figure, AnimationStateType gesture, bool isGlad) {
    using Utility = AnimationStateUtility;
    IAnimationSystem& body = figure.AnimationSystem();
    // Only a stay state is worth going back to; a gesture begun in the middle of another ends in
    // Stay1.
    const AnimationStateType before = Utility::IsStayState(body.CurState()) ? body.CurState() : AnimationStateType::Stay1;
    const auto look = [&figure](std::string_view face) {
        if (Figure* head = figure.Object().Get<Figure>()) head->ChangeFacial(face);
    };
    body.ForceChangeState(gesture);
    look(isGlad ? "facialup" : "facialdown");
    figure.GetWorld().GetTweens().After(&figure, figure.ModelData().GetAnimationLength(gesture), [&body, before, gesture, look] {
        // If something else has changed the state meanwhile, only the face is reset.
        if (body.CurState() == gesture) body.ForceChangeState(before);
        look({});
    });
}

}  // namespace game
