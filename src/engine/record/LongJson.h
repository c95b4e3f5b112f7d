#pragma once

#include "engine/record/Type.h"

namespace engine {

/// As ReadJson, straight from a text that may have megabytes: its lists of records are taken entry by entry. False when it is no JSON or no
/// object; the record is then worth nothing.
bool ReadLongJson(std::string_view text, const RecordType& type, void* record, String* error = nullptr);

}  // namespace engine
