// What nearly every test reads beside the screens' headers, compiled once (see precompiled() in folders.cmake).
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/text/Format.h"

namespace game {

/// A failed test calls members of an enumeration by their names.
template <class E>
    requires std::is_enum_v<E>
void PrintTo(const E& value, std::ostream* out) {
    *out << FormatValue(value).Text();
}
namespace Arena {
using game::PrintTo;
}

}  // namespace game
