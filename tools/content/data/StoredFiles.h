#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/record/Type.h"

namespace content {

/// Compiled files as JSON and back, byte for byte, whoever wrote them.
///
/// What stands in the file goes over as it is: no getter, setter or default has a say, absent and empty differ, and both copies of a
/// member that is stored twice are shown. A member that the JSON leaves out gets its class's own default.
///
/// Numbers that JSON can't hold are written as the hexadecimal text of their bits ("0x7fc00000"), texts that are no UTF-8 as
/// {"bytes": "c328"}. A file that begins otherwise than the game writes it says so in a member "//front".
std::string DumpFile(std::span<const uint8_t> file, bool named);
std::vector<uint8_t> CompileFile(const engine::RecordType& type, std::string_view json);

/// "BalanceVersion: version int32, date string": the members as they are stored.
std::string LayoutOf(const engine::RecordType& type);

}  // namespace content
