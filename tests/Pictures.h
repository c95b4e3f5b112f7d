/*
 * Checks whether a photograph resembles a smaller target picture. ExpectLooksLike reads the
 * target, walks over the photograph in squares and has Difference compare the mean colours of
 * each, so fine detail counts little. If a square differs too much, the whole photograph is
 * written to disk.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Pixels.h"

namespace tests {

inline engine::Pixels ReadPicture(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    return engine::DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
}

/// How far the means of a share of both pictures lie apart, in the colour that differs most.
inline int Difference(const engine::Pixels& a, const engine::Pixels& b, const engine::Rect& share) {
    int most = 0;
    for (int c = 0; c < 3; ++c) {
        const auto mean = [&](const engine::Pixels& p) {
            // The share is a fraction of the whole, so it fits both sizes: x = 40 / 1280 = 0.03125
            // is column 40 of the photograph and column 10 of a target 320 wide. It must cover at
            // least one pixel of either, or w * h is 0.
            const int x0 = int(share.x * float(p.width)), y0 = int(share.y * float(p.height));
            const int w = int(share.width * float(p.width)), h = int(share.height * float(p.height));
            int sum = 0;
            for (int y = y0; y < y0 + h; ++y)
                for (int x = x0; x < x0 + w; ++x) sum += p.At(x, y)[c];
            return sum / (w * h);
        };
        most = std::max(most, std::abs(mean(a) - mean(b)));
    }
    return most;
}

/// Compares a photograph of 1280x720 with a smaller target, in squares of 40 units, except for some places. What differs is kept.
inline void ExpectLooksLike(const engine::Pixels& photo, const std::filesystem::path& target, const std::vector<engine::Rect>& except = {},
                            int bearable = 16) {
    const engine::Pixels wanted = ReadPicture(target);
    // A failed ASSERT leaves only this function; the calling test goes on.
    ASSERT_EQ(photo.width, 1280);
    ASSERT_EQ(wanted.width, 320) << target;
    constexpr int Side = 40;
    bool differs = false;
    for (int y = 0; y < 720; y += Side)
        for (int x = 0; x < 1280; x += Side) {
            const bool isExcepted = std::any_of(except.begin(), except.end(), [&](const engine::Rect& r) {
                // Places are in units of the photograph. A square that overlaps one in part is
                // left out, one that merely touches its edge is not.
                return float(x + Side) > r.x && r.x + r.width > float(x) && float(y + Side) > r.y && r.y + r.height > float(y);
            });
            if (isExcepted) continue;
            const engine::Rect share{float(x) / 1280, float(y) / 720, float(Side) / 1280, float(Side) / 720};
            const int difference = Difference(photo, wanted, share);
            // EXPECT goes on after a failure, so one run names each square that differs.
            EXPECT_LE(difference, bearable) << target.filename() << " at " << x << ", " << y;
            differs |= difference > bearable;
        }
    if (!differs) return;
    const std::filesystem::path kept = std::filesystem::path("build") / target.filename();
    WritePng(photo, kept.string());
    ADD_FAILURE() << "the photograph is kept in " << kept;
}

}  // namespace tests
