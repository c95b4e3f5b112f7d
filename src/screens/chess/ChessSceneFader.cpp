/*
 * Runs one alpha tween at a time on the fade target, by the unscaled clock, and keeps its object
 * active only while alpha is above 0.
 */
#include "screens/chess/ChessSceneFader.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIWidget.h"

namespace game {

MEMBERS(ChessSceneFader, fadeTarget)

void ChessSceneFader::Fade(float from, float to, float seconds) {
    if (!fadeTarget) return;
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Cancel(_fade);
    const auto show = [this](float alpha) {
        fadeTarget->SetAlpha(alpha);
        fadeTarget->Object().SetActive(alpha > 0);
    };
    // Without a duration this already sets the end value, and no tween starts.
    show(seconds > 0 ? from : to);
    if (seconds > 0) _fade = tweens.Run(this, from, to, {.seconds = seconds, .clock = TweenClock::Unscaled}, show);
}

}  // namespace game
