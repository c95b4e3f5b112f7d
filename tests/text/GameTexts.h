#pragma once

#include <gtest/gtest.h>

#include "tests/text/WorldTexts.h"
#include "text/Localizer.h"

namespace game {

/// The game's words for the length of a test, as a test writes them down.
class GameTexts {
public:
    explicit GameTexts(std::string_view json = "{}") {
        Localizer::Clear();
        EXPECT_TRUE(Localizer::AddTable(json));
    }
    /// As players read them.
    static GameTexts World(std::string_view language = "en") { return GameTexts(WorldTexts(language)); }
    ~GameTexts() { Localizer::Clear(); }
    GameTexts(const GameTexts&) = delete;
};

}  // namespace game
