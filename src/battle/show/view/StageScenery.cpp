/*
 * Sets scenery in motion when its object starts. EmissionController looks up an animation by name
 * and runs one endless tween that writes the glow of the figures below it; a later Play replaces
 * that tween. SimpleAnimatedStageObject just starts one animator state.
 */
#include "battle/show/view/StageScenery.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

RECORD_IN(EmissionController, Animation, name, from, to, time, tween, playOnStart)
MEMBERS(EmissionController, animations)
MEMBERS(SimpleAnimatedStageObject, initialState, randomInitialTime)

const EmissionController::Animation* EmissionController::FindAnimation(const String& aniName) const {
    const auto found = std::ranges::find(animations, aniName, &Animation::name);
    return found == animations.end() ? nullptr : &*found;
}
bool EmissionController::Play(const String& aniName) {
    const Animation* animation = FindAnimation(aniName);
    if (!animation) return false;
    std::vector<Figure*> found;
    Object().GetAllInChildren(found, true);
    // The figures are gathered once for each Play, so one that is added later doesn't glow until
    // the next. Refs let the tween outlive a figure.
    std::vector<Ref<Figure>> figures(found.begin(), found.end());
    Tweens& tweens = GetWorld().GetTweens();
    // The old tween has to go first, or two would write the same glow in turn.
    tweens.Cancel(_animDescr);
    _animDescr = tweens.Run(this, animation->from, animation->to,
                            {.seconds = animation->time, .ease = animation->tween, .times = 0, .thereAndBack = true},
                            [figures = std::move(figures)](float power) {
        for (const auto& figure : figures)
            if (figure) figure->look.glow = power;
    });
    return true;
}
void EmissionController::OnStart() {
    // Only the first one marked playOnStart is played.
    const auto found = std::ranges::find_if(animations, &Animation::playOnStart);
    if (found != animations.end()) Play(found->name);
}

void SimpleAnimatedStageObject::OnStart() {
    if (Figure* figure = Object().GetInChildren<Figure>())
        figure->GetAnimator().Play(initialState, randomInitialTime ? MersenneTwister::Instance().NextFloat() : 0);
}

}  // namespace game
