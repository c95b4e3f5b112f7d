#pragma once

#include <string>

#include "core/Game.h"
#include "engine/base/Dict.h"

namespace game {

/// Texts by name that outlive the program: one small file, read once and replaced as a whole by every Flush, so that a
/// crash at any moment leaves either the old or the new one.
class KeyValueStore {
public:
    explicit KeyValueStore(std::string path);
    /// The game's own, in its folder.
    static KeyValueStore& Instance();

    bool HasKey(std::string_view name) const { return values.Contains(name); }
    String GetString(std::string_view name) const;  // empty when absent
    void SetString(const String& name, const String& value);
    void DeleteKey(std::string_view name);
    /// False, with a line in the log, when the device takes nothing; the values stay in memory and the next call tries again.
    bool Flush();

private:
    std::string path;
    Dict<String, String> values;
    bool unreadable = false;  // a file is there that couldn't be read: it must not be replaced by less
};

}  // namespace game
