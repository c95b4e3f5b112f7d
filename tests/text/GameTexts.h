#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/json/Json.h"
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
    static GameTexts World(std::string_view language = "en") {
        JsonWriter texts;
        texts.BeginList();
        for (const auto& file : std::filesystem::directory_iterator("content/text")) {
            const Ptr<const Json> json = Json::Load(file.path().string());
            for (const Json& text : (*json)["texts"])
                texts.BeginObject().Name("key").Text(text["key"].Text()).Name("value").Text(text[language].Text()).EndObject();
        }
        texts.EndList();
        return GameTexts(texts.Result());
    }
    ~GameTexts() { Localizer::Clear(); }
    GameTexts(const GameTexts&) = delete;
};

}  // namespace game
