#pragma once

#include <set>
#include <string>

namespace content {

/// Rows whose names players would read as "GotchaName_50094". The texts must be known to the Localizer; `keys` are all of them.
void CheckNamesOfRows(const std::string& source, const std::set<std::string>& keys, std::set<std::string>& faults);

}  // namespace content
