#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

struct ZipEntry {
    std::string name;
    std::vector<uint8_t> bytes;
};

/// Reads a whole archive from memory, in the order of its entries. Folders are left out.
///
/// Archives come from outside: names that lead out of their folder, too many entries and more than `mostBytes` unpacked are refused.
/// Throws std::runtime_error for those and for damaged ones.
std::vector<ZipEntry> ReadZip(std::span<const uint8_t> archive, size_t mostBytes = 512u << 20, size_t mostEntries = 10000);
std::vector<uint8_t> WriteZip(std::span<const ZipEntry> entries);

/// A relative path that stays below its folder: no "..", no drive, no backslash, nothing absolute.
bool IsSafeRelativePath(std::string_view path);

}  // namespace engine
