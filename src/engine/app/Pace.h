#pragma once

#include "engine/base/Func.h"

namespace engine {

class Application;

/// How the time on the wall passes in the game, for whoever calls frame after frame.
///
/// Blows, shots and minds go by steps, and long steps cost blows: a long frame is several of them, of which the last is drawn. Who always
/// draws slowly keeps pace with servers and other players that way; after a single stall the game goes on where it was.
class Pace {
public:
    /// `showsEach`: every step has to be drawn. There a slow machine slows the game.
    /// `listen`: to the hands, between two steps. A click takes one, so that who taps fast would else be heard later and later.
    void Frame(Application& app, float seconds, bool showsEach = false, const Func<void()>& listen = nullptr);

private:
    /// Where the steps are what makes frames long, more of them would make them longer still.
    int MostSteps(float seconds);
    void Learn(float seconds);

    float before = 0;  // seconds of the last frame
    float cost = 0;    // real seconds of a step that isn't drawn; 0: not known yet
};

}  // namespace engine
