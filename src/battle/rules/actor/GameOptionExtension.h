#pragma once

#include "battle/rules/actor/IActor.h"
#include "core/GameOption.h"

namespace game {

/// What the player's choice for great moments means for one actor. Only his own side is ever concerned.
struct GameOptionExtension {
    static constexpr float AIFocusTime_CameraFocusDistance = 6;  // from the hero whom he leads

    static bool ShouldDoCameraAnimation(AIFocusTimeModeType mode, const IActor& actor);
    static bool ShouldDoTimeScale(AIFocusTimeModeType mode, const IActor& actor) { return ShouldDoCameraAnimation(mode, actor); }
    static bool ShouldDoCameraFocus(AIFocusTimeModeType mode, const IActor& actor);
    static bool ShouldStopMotion(AIFocusTimeModeType mode, const IActor& actor);
    static bool ShouldDoFadeFocus(AIFocusTimeModeType mode, const IActor& actor);
    /// What other players' heroes do is shown without its effects, for whoever wants it so. Duels show all.
    static bool ShouldSimplifyEffect(const IActor& actor);
};

}  // namespace game
