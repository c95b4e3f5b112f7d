#include "engine/object/GameObject.h"
#include "showcase/UIEffectTexture.h"
#include "tests/ui/GameFixture.h"

namespace game {

class UIEffectTextureTest : public GameFixture {};

/// Panels in lists are used again: what glowed for one record must not for the next.
TEST_F(UIEffectTextureTest, WhatWasHiddenStaysAwayAndWhatWasCoveredComesBack) {
    templates["Effect/Test/Fire"] = R"({"name":"Fire"})";
    GameObject& place = app.GetWorld().Create("Place");
    auto& fire = place.Add<UIEffectTexture>();
    fire.SetEffect("burns", "Effect/Test/Fire");
    const auto burnsAfter = [&](const auto& deed) {
        deed();
        Frames(3);
        return !place.Children().empty();
    };
    EXPECT_TRUE(burnsAfter([&] { fire.Spawn("burns"); }));
    EXPECT_FALSE(burnsAfter([&] { place.SetActive(false); }));
    EXPECT_TRUE(burnsAfter([&] { place.SetActive(true); }));
    EXPECT_FALSE(burnsAfter([&] { fire.Hide(); }));
}

}  // namespace game
