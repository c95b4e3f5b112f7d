#pragma once

#include <stdexcept>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

/// Texts that say what a skill does name its numbers instead of repeating them: "Damage <op[0].dmg[0].weight:%>". "<#Burning>" puts in
/// another text, which may hold such names itself.
struct TextTemplate {
    /// What stands for whatever can't be told.
    static constexpr const char* Unknown = "NULL";

    /// A name that makes no sense, or points at nothing: the whole text can't be told.
    struct Error : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    /// "family[index].rest". Family and rest point into the text.
    struct Key {
        std::string family;  // in lower case
        int32_t index = -1;  // -1: none
        bool isNumber = false;
        std::string_view rest;
        explicit Key(std::string_view text);  // throws Error
    };

    /// `value` tells what a name stands for. What it gives is looked through again.
    static String Expand(std::string_view text, const Func<String(std::string_view key)>& value);
    /// Puts in the other texts alone.
    static std::string WithSubTexts(std::string_view text);
};

}  // namespace game
