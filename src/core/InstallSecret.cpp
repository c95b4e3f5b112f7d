#include "core/InstallSecret.h"

#include "core/AppPath.h"
#include "core/FileUtil.h"
#include "core/crypto/BasicCrypto.h"

namespace game {

ByteView InstallSecret::Key() {
    static String folder;
    static Bytes key;
    if (key.empty() || folder != AppPath::persistentDataPath()) {
        folder = AppPath::persistentDataPath();
        const std::string path = folder + "/key";
        const std::string kept = ReadFile(path).value_or("");
        key = Bytes(kept.begin(), kept.end());
        if (key.size() != 32) {
            key = RandomBytes(32);
            WriteFileAtomically(path, TextOf(key));
        }
    }
    return key;
}

String InstallSecret::StoreSecret() {
    if (*STORE_SECRET) return STORE_SECRET;
    Bytes labelled(Key().begin(), Key().end());
    for (const char c : std::string_view("settings")) labelled.push_back(uint8_t(c));
    return BasicCrypto::BytesToHexString(Sha256(labelled)).substr(0, 18);
}

}  // namespace game
