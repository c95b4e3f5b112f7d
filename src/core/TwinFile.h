#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Game.h"

namespace game {

/// A small file in two copies that are written in turn, each with a checksum. When one is damaged, the other still has what was there
/// before the last change.
class TwinFile {
public:
    explicit TwinFile(std::string path) : path(std::move(path)) {}

    /// Nothing when there is none. Throws std::system_error when there is one that can't be opened, and no whole one beside it.
    std::optional<std::string> Read();
    /// Replaces the older copy. Throws like WriteFileAtomically.
    void Write(std::string_view content);

    int WholeCopies() const { return wholeCopies; }  // that were read
    /// No whole copy is left: what Read gave is the rest of one.
    bool IsLost() const { return isLost; }

private:
    std::string PathOf(int copy) const { return copy == 0 ? path : path + ".2"; }

    std::string path;
    int newest = 1, wholeCopies = 0;
    int64_t number = 0;  // of the last change
    bool isLost = false;
};

}  // namespace game
