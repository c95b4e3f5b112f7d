#pragma once

#include <memory>
#include <string>

#include "core/Game.h"
#include "engine/base/Dict.h"

namespace game {

/// Texts by name that outlive the program: one small file (TwinFile), read once and replaced as a whole, so that a crash at any
/// moment leaves either the old or the new one.
///
/// A disk takes several milliseconds to be sure of anything, and a slider saves at every step: the writing is done by a
/// thread of the store's own, which leaves out states that were replaced meanwhile.
class KeyValueStore {
public:
    explicit KeyValueStore(std::string path);
    ~KeyValueStore();  // writes what is still to be written
    /// The game's own, in its folder.
    static KeyValueStore& Instance();

    /// The file was damaged in both copies: most of what was kept is gone.
    bool IsLost() const;

    bool HasKey(std::string_view name) const { return values.Contains(name); }
    String GetString(std::string_view name) const;  // empty when absent
    void SetString(const String& name, const String& value);
    void DeleteKey(std::string_view name);
    void DeleteAll();
    uint32_t TimesEmptied() const { return timesEmptied; }  // for those who remember what they have read

    /// Has everything set so far written, at once and in the background.
    void Flush();
    /// Waits until that has happened. False when the device takes nothing: the log says why, and the next Flush tries again.
    bool Finish();

private:
    uint32_t timesEmptied = 0;
    struct Writer;

    Dict<String, String> values;  // changed under the writer's lock
    std::unique_ptr<Writer> writer;
};

}  // namespace game
