/*
 * Compares the engine's own mathematics with the standard library or with results that follow from
 * geometry, and sends pictures through their encoders and back. Damaged input must give a picture
 * of width 0.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <limits>

#include "engine/base/Math.h"
#include "engine/base/Webp.h"

using namespace engine;

TEST(Math, ExactFunctionsAgreeWithTheLibraryToSixDigits) {
    for (float x = -50; x < 50; x += 0.37f) {
        EXPECT_NEAR(exact::Sin(x), std::sin(x), 2e-6f) << x;
        EXPECT_NEAR(exact::Cos(x), std::cos(x), 2e-6f) << x;
        // As x grows, the point passes through three quadrants, and the sign of the second
        // argument changes at 3.
        EXPECT_NEAR(exact::Atan2(x, 3 - x), std::atan2(x, 3 - x), 1e-6f) << x;
        EXPECT_NEAR(exact::Acos(x / 50), std::acos(x / 50), 1e-6f) << x;
        // Results run from e^-10 to e^10, so the ratio is compared: a fixed difference would be
        // too strict at one end and too loose at the other.
        EXPECT_NEAR(exact::Exp(x / 5) / std::exp(x / 5), 1, 1e-6f) << x;
        if (x > 0) EXPECT_NEAR(exact::Pow(x, 1.7f) / std::pow(x, 1.7f), 1, 2e-6f) << x;
    }
    EXPECT_EQ(exact::Pow(-2, 3), -8);
}

TEST(Math, ConversionsSaturate) {
    // A plain cast of a value outside the range of int is undefined in C++, so the limits, and 0
    // for NaN, are a promise of ToInt itself.
    EXPECT_EQ(exact::ToInt(1e20f), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(exact::ToInt(-1e20f), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(exact::ToInt(std::numeric_limits<float>::quiet_NaN()), 0);
    EXPECT_EQ(exact::ToInt(-2.9f), -2);
}

TEST(Math, TurnsAndMatricesAgree) {
    const Quat q = LookRotation({1, 0, 0});
    const Vec3 ahead = Rotate(q, {0, 0, 1});
    EXPECT_NEAR(ahead.x, 1, 1e-6f);
    const Mat4 m = Mat4::Compose({1, 2, 3}, Euler({20, 30, 40}), {2, 3, 4});
    // The inverse has to undo scale, turn and shift together; the three scales differ, so a mere
    // transpose would not do.
    const Vec3 p = m.Inverted().Point(m.Point({5, 6, 7}));
    EXPECT_NEAR(p.x, 5, 1e-5f);
    EXPECT_NEAR(p.y, 6, 1e-5f);
    EXPECT_NEAR(p.z, 7, 1e-5f);
    const Vec3 eye = Mat4::LookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0}).Point({0, 0, 0});
    // The camera looks along its negative z axis, so what lies 5 ahead is at -5.
    EXPECT_NEAR(eye.z, -5, 1e-6f);
}

TEST(Pixels, PngKeepsEveryPixelAndDamagedBytesGiveNoPicture) {
    Pixels picture(3, 2);
    // The 24 bytes run from 0 to 207 in steps of 9 and are all different, so swapped channels or
    // rows would show.
    for (size_t i = 0; i < picture.data.size(); ++i) picture.data[i] = uint8_t(i * 9);
    std::vector<uint8_t> bytes = EncodePng(picture);
    EXPECT_EQ(DecodePicture(bytes.data(), bytes.size()).data, picture.data);
    EXPECT_EQ(DecodePicture(bytes.data(), bytes.size() / 2).width, 0);
    const uint8_t jpeg[] = {0xFF, 0xD8, 0xFF, 0xE0, 0, 1};
    EXPECT_EQ(DecodePicture(jpeg, sizeof jpeg).width, 0);
}

TEST(Pixels, WhatIsClearInAWebpKeepsItsColourForTheEdges) {
    Pixels picture(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x)
            std::copy_n(std::array<uint8_t, 4>{200, 40, 40, uint8_t(x < 32 ? 255 : 0)}.data(), 4, picture.At(x, y));
    const std::vector<uint8_t> bytes = EncodeWebp(picture, 90);
    const Pixels read = DecodePicture(bytes.data(), bytes.size());
    ASSERT_EQ(read.width, 64);
    // Columns 31 and 32 lie on both sides of the edge between opaque and clear. Smooth scaling
    // mixes such neighbours, and a clear pixel that had lost its colour would leave a rim.
    for (const int x : {10, 31, 32, 60}) {
        EXPECT_NEAR(read.At(x, 20)[0], 200, 8) << x;
        EXPECT_NEAR(read.At(x, 20)[1], 40, 8) << x;
        EXPECT_EQ(read.At(x, 20)[3], x < 32 ? 255 : 0) << x;
    }
    EXPECT_EQ(DecodePicture(bytes.data(), bytes.size() / 2).width, 0);
}
