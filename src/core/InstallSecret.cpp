/*
 * Gives each installation a random key of 32 bytes, kept in two copies, and derives from it the
 * secret for settings. On first use the file is read, a key that is missing or damaged is replaced
 * by a new one, and missing copies are written. A failure at that point is only logged; Save tries
 * again and throws if there is still no copy.
 */
#include "core/InstallSecret.h"

#include <optional>
#include <system_error>

#include "core/AppPath.h"
#include "core/TwinFile.h"
#include "core/crypto/BasicCrypto.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"

namespace game {
namespace {

struct Secret {
    explicit Secret(const String& home) : folder(home), file(home + "/key") {
        std::optional<std::string> kept;
        try {
            kept = file.Read();
        } catch (const std::system_error& error) {
            unreadable = error;
        }
        copies = file.WholeCopies();
        const bool isKnown = kept && kept->size() == 32 && !file.IsLost();
        // No file at all means a first run, not a loss. A file with content that isn't 32 whole
        // bytes does count as lost.
        isLost = kept && !isKnown;
        key = isKnown ? Bytes(kept->begin(), kept->end()) : RandomBytes(32);
        try {
            Save();
        } catch (const std::system_error& error) {
            LogWarning(std::string("this installation's key isn't kept, or in one copy only: ") + error.what());
        }
    }
    void Save() {
        // The new key then lives in memory for this run only, and the file stays untouched.
        if (unreadable) throw *unreadable;  // another key may be in that file
        // A new key is written twice, and one found in a single copy once more. If Write throws,
        // copies keeps what was reached, and the next Save goes on from there.
        for (; copies < 2; ++copies) file.Write(TextOf(key));
    }

    String folder;
    TwinFile file;
    Bytes key;
    int copies = 0;
    bool isLost = false;
    std::optional<std::system_error> unreadable;
};

Secret& Own() {
    static PerWorld<std::optional<Secret>> all;
    std::optional<Secret>& own = *all;
    // A changed data folder has its own key. The former Secret is destroyed here, so references
    // from earlier calls end with it.
    if (!own || own->folder != AppPath::persistentDataPath()) own.emplace(AppPath::persistentDataPath());
    return *own;
}

}  // namespace

ByteView InstallSecret::Key() { return Own().key; }
bool InstallSecret::IsLost() { return Own().isLost; }

void InstallSecret::Save() {
    Secret& own = Own();
    try {
        own.Save();
    } catch (const std::system_error&) {
        if (own.copies == 0) throw;  // with one, nothing is lost
    }
}

String InstallSecret::StoreSecret() {
    if (*STORE_SECRET) return STORE_SECRET;
    Bytes labelled(Key().begin(), Key().end());
    // The label sets this hash apart from a plain hash of the key. Changing it, or the length of
    // 18 digits, gives another secret than the one existing settings are hidden under.
    for (const char c : std::string_view("settings")) labelled.push_back(uint8_t(c));
    return BasicCrypto::BytesToHexString(Sha256(labelled)).substr(0, 18);
}

}  // namespace game
