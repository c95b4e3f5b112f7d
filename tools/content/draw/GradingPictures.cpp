/*
 * Makes one 256 by 16 PNG for each entry of gradings.json. Each pixel stands for one input colour
 * and holds what Graded makes of it: saturation first, then the tint, then the curve.
 */
#include <cmath>
#include <filesystem>
#include <stdexcept>

#include "engine/base/Math.h"
#include "engine/base/Pixels.h"
#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"

using namespace engine;

namespace content {
namespace {

/// What becomes of one colour.
Vec3 Graded(Vec3 c, const Json& how) {
    const auto tint = [&](const char* name) {
        const Json& t = how[name];
        // Anything but a list gives white, which changes nothing when multiplied.
        return t.IsList() ? Vec3{t[0].Float(), t[1].Float(), t[2].Float()} : Vec3{1, 1, 1};
    };
    const float bright = Dot(c, {0.3f, 0.59f, 0.11f}), curve = how["curve"].Float();
    // `bright` is taken before the change, so the input's brightness chooses between the dark and
    // the bright tint.
    c = Lerp(Vec3{bright, bright, bright}, c, how["saturation"].Float(1)) * Lerp(tint("dark"), tint("bright"), bright);
    const auto curved = [curve](float v) {
        v = Clamp01(v);
        // Curve 0 keeps the value, curve 1 gives the full S: 0.25 becomes about 0.16.
        return Lerp(v, v * v * (3 - 2 * v), curve);
    };
    return {curved(c.x), curved(c.y), curved(c.z)};
}

/// Pictures in which the renderer looks up colours: 16 squares side by side, red to the right, green down, blue from square to square.
const Maker gradings("grading", {"look/gradings.json"}, [](const std::string& source, const std::string& output) {
    constexpr int Steps = 16;
    const auto table = LoadJson(source + "/look/gradings.json");
    std::filesystem::create_directories(output);
    for (const Json& how : *table) {
        if (how.Name() == "//") continue;
        Pixels picture(Steps * Steps, Steps);
        for (int x = 0; x < picture.width; ++x)
            for (int y = 0; y < picture.height; ++y) {
                // Column 37 is red 5 in square 2; dividing by 15 lets the last step reach exactly
                // 1.
                const Vec3 c = Graded(Vec3{float(x % Steps), float(y), float(x / Steps)} * (1.0f / (Steps - 1)), how);
                uint8_t* pixel = picture.At(x, y);
                for (const float part : {c.x, c.y, c.z}) *pixel++ = uint8_t(std::lround(part * 255));
                *pixel = 255;
            }
        const std::string file = output + "/" + std::string(how.Name()) + ".png";
        if (!WritePng(picture, file.c_str())) throw std::runtime_error("cannot write " + file);
    }
});

}  // namespace
}  // namespace content
