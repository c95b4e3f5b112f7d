/*
 * Fails for each screen type that Screens::Coming() still lists although Screens::Declared()
 * already contains it.
 */
#include "ui/Screen.h"

#include <gtest/gtest.h>

namespace game {

TEST(ScreensTest, WhatIsSaidOfAScreenToComeMovesBesideItWhenItIsThere) {
    for (const auto& [type, facts] : Screens::Coming())
        EXPECT_FALSE(Screens::Declared().Contains(type)) << NameOf(ViewType(type)) << " still stands in a file ComingScreens.cpp";
}

}  // namespace game
