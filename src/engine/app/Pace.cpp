#include "engine/app/Pace.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <utility>

#include "engine/app/Application.h"

namespace engine {

void Pace::Frame(Application& app, float seconds, bool showsEach, const Func<void()>& listen) {
    constexpr float AfterStall = 0.1f, Slowest = 0.25f, LongestStep = 0.055f, Alike = 1.5f;
    const float usual = std::exchange(before, showsEach ? 0 : seconds) * Alike;
    const float passes = std::min(seconds, showsEach ? AfterStall : std::clamp(usual, AfterStall, Slowest));
    const int steps = showsEach ? 1 : std::max(1, int(std::ceil(passes / LongestStep)));
    const int drawnOf = std::exchange(app.drawnOf, INT_MAX);
    for (int step = 1; step < steps; ++step) {
        app.Frame(passes / float(steps));
        if (listen) listen();
    }
    app.drawnOf = drawnOf;
    app.Frame(passes / float(steps));
}

}  // namespace engine
