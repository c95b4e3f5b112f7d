#pragma once

#include <filesystem>
#include <string>

#include "engine/json/Json.h"

namespace game {

/// All of the game's words in one language, as Localizer takes them.
inline std::string WorldTexts(std::string_view language) {
    JsonWriter texts;
    texts.BeginList();
    for (const auto& file : std::filesystem::directory_iterator("content/text")) {
        const Ptr<const Json> json = Json::Load(file.path().string());
        for (const Json& text : (*json)["texts"])
            texts.BeginObject().Name("key").Text(text["key"].Text()).Name("value").Text(text[language].Text()).EndObject();
    }
    texts.EndList();
    return texts.Take();
}

}  // namespace game
