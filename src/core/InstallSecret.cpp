#include "core/InstallSecret.h"

#include <system_error>

#include "core/AppPath.h"
#include "core/TwinFile.h"
#include "core/crypto/BasicCrypto.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"

namespace game {

namespace {
struct Known {
    String folder;
    Bytes key;
    bool isLost = false;
};
PerWorld<Known> known;
}  // namespace

ByteView InstallSecret::Key() {
    auto& [folder, key, isLost] = *known;
    if (key.empty() || folder != AppPath::persistentDataPath()) {
        folder = AppPath::persistentDataPath();
        TwinFile file(folder + "/key");
        const std::optional<std::string> kept = file.Read();
        const bool isKnown = kept && kept->size() == 32 && !file.IsLost();
        isLost = kept && !isKnown;
        key = isKnown ? Bytes(kept->begin(), kept->end()) : RandomBytes(32);
        try {
            for (int copies = file.WholeCopies(); copies < 2; ++copies) file.Write(TextOf(key));
        } catch (const std::system_error& error) {
            if (!isKnown) throw;
            LogWarning(std::string("this installation's key has one copy only: ") + error.what());
        }
    }
    return key;
}

bool InstallSecret::IsLost() {
    Key();
    return known->isLost;
}

String InstallSecret::StoreSecret() {
    if (*STORE_SECRET) return STORE_SECRET;
    Bytes labelled(Key().begin(), Key().end());
    for (const char c : std::string_view("settings")) labelled.push_back(uint8_t(c));
    return BasicCrypto::BytesToHexString(Sha256(labelled)).substr(0, 18);
}

}  // namespace game
