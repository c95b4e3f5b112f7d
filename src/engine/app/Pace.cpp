/*
 * Cuts a long frame into equal steps and runs the application once for each, with drawing held
 * back until the last. Learn keeps the measured cost of undrawn steps, and MostSteps turns it into
 * the limit that Frame obeys.
 */
#include "engine/app/Pace.h"

#include <algorithm>
#include <chrono>
#include <climits>
#include <cmath>
#include <utility>

#include "engine/app/Application.h"

namespace engine {

using Clock = std::chrono::steady_clock;

void Pace::Frame(Application& app, float seconds, bool showsEach, const Func<void()>& listen) {
    constexpr float AfterStall = 0.1f, Slowest = 0.25f, LongestStep = 0.055f, Alike = 1.5f;
    const float usual = std::exchange(before, showsEach ? 0 : seconds) * Alike;
    const float passes = std::min(seconds, showsEach ? AfterStall : std::clamp(usual, AfterStall, Slowest));
    // After a frame of 0.016 s, one of 1 s has `usual` 0.024 and `passes` 0.1: a stall, taken as
    // one step.
    const bool isStall = usual < passes;
    const int steps = showsEach || isStall ? 1 : std::clamp(int(std::ceil(passes / LongestStep)), 1, MostSteps(seconds));
    const float step = std::min(passes / float(steps), AfterStall);
    const int drawnOf = std::exchange(app.drawnOf, INT_MAX);
    for (int i = 1; i < steps; ++i) {
        const auto begin = Clock::now();
        app.Frame(step);
        Learn(std::chrono::duration<float>(Clock::now() - begin).count());
        if (listen) listen();
    }
    app.drawnOf = drawnOf;
    app.Frame(step);
}

int Pace::MostSteps(float seconds) {
    constexpr float Share = 0.25f, Forgets = 0.99f;
    cost *= Forgets;  // or a place where steps took long would be remembered for good
    // With a cost of 0.01 and a frame of 0.2 s, 0.05 s may go to undrawn steps: 5, and the drawn
    // one makes 6.
    return cost > 0 ? 1 + int(std::min(seconds * Share / cost, 100.0f)) : 2;
}

/// What else runs on the machine makes single ones longer.
void Pace::Learn(float seconds) {
    constexpr float Grows = 1.1f;
    cost = cost > 0 ? std::min(seconds, cost * Grows) : seconds;
}

}  // namespace engine
