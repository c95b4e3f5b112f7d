#include "engine/app/Pace.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/app/Application.h"
#include "engine/render/Renderer.h"

namespace engine {
namespace {

TEST(Pace, WhoeverDrawsSlowlyKeepsPaceAndAStallCostsNothing) {
    constexpr struct {
        const char* what;
        float frame;  // seconds
        int frames;
        float passes;
    } cases[] = {{"a fast screen", 1 / 240.0f, 240, 1}, {"an old telephone", 0.2f, 50, 10}, {"one that hardly moves", 2, 10, 2.5f}};
    for (const auto& c : cases) {
        const auto draw = MakeNullRenderer();
        Application app(*draw);
        Pace pace;
        for (int i = 0; i < c.frames; ++i) {
            pace.Frame(app, c.frame);
            if (i > 1) EXPECT_LE(app.GetWorld().Clock().delta, 0.055f) << c.what;  // or heroes strike less often
        }
        EXPECT_NEAR(app.Seconds(), c.passes, c.passes * 0.1f) << c.what;
        pace.Frame(app, 0.016f);
        const double before = app.Seconds();
        pace.Frame(app, 2);
        EXPECT_LE(app.Seconds() - before, 0.11) << c.what;  // it goes on where it was
    }
}

/// Each would make the frame longer, and a longer frame has more of them.
TEST(Pace, StepsThatTakeLongAreNotMultiplied) {
    const auto draw = MakeNullRenderer();
    Application app(*draw);
    int steps = 0;
    app.beforeFrame = [&steps](float) {
        ++steps;
        std::this_thread::sleep_for(std::chrono::milliseconds(30));
    };
    Pace pace;
    for (int i = 0; i < 4; ++i) pace.Frame(app, 0.1f);
    EXPECT_LE(steps, 5);  // one frame learns it
}

}  // namespace
}  // namespace engine
