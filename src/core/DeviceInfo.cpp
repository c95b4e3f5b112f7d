/*
 * Gives the installation's number and some facts about the system. The number is remembered per
 * world along with the folder it came from; it is read from a file there, or drawn at random and
 * written when the file holds no usable one.
 */
#include "core/DeviceInfo.h"

#include <sys/utsname.h>

#include <unistd.h>

#include <system_error>

#include "core/AppPath.h"
#include "core/FileUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Log.h"
#include "engine/base/PerWorld.h"

namespace game {

String DeviceInfo::UniqueIdentifier() {
    struct Known {
        String identifier, folder;
    };
    static PerWorld<Known> known;
    auto& [identifier, folder] = *known;
    // A changed data folder means another installation, so the number is looked up again.
    if (identifier.empty() || folder != AppPath::persistentDataPath()) {
        folder = AppPath::persistentDataPath();
        const std::string path = folder + "/device";
        identifier = ReadFile(path).value_or("");
        // 16 random bytes make 32 digits. A missing file reads as "" and fails the length test, as
        // does a file cut short.
        if (identifier.size() != 32 || identifier.View().find_first_not_of("0123456789abcdefABCDEF") != std::string_view::npos) {
            identifier = BasicCrypto::BytesToHexString(RandomBytes(16));
            try {
                WriteFileAtomically(path, identifier);
            } catch (const std::system_error& error) {  // the next run has another one, and nothing worse
                LogWarning(std::string("this installation's number isn't kept: ") + error.what());
            }
        }
    }
    return identifier;
}

// Multiplied in 64 bits, as bytes would overflow an int: 2097152 pages of 4096 bytes give 8192.
int DeviceInfo::SystemMemoryMb() { return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024)); }

String DeviceInfo::Model() {
    utsname system{};
    return uname(&system) == 0 ? system.machine : "?";
}
String DeviceInfo::OperatingSystem() {
    utsname system{};
    return uname(&system) == 0 ? std::string(system.sysname) + " " + system.release : "?";
}

}  // namespace game
