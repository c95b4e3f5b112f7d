#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Addresses on the content network, all below one root, by the player's language or region.
class CdnSetting {
public:
    /// Without a content network everything comes from what is built in.
    static bool UseCdn() { return !resourceUrl().empty(); }
    static const String& resourceUrl();  // no slash at its end

    static constexpr const char* configExt = ".jx";
    static constexpr const char* platform = "live";  // the folder of this build's settings
    static inline String languageCode = "kr";        // of the game's texts
    static inline String regionId = "kr";            // of the chosen region

    static String BuildConfigUrl();
    static String BuildCdnImageUrl(int32_t channel, const String& path);
    static String BuildCdnImageCachePath(int32_t channel, const String& path);
    static String BuildTextUrl(const String& path);  // the only ones that follow the region
    static String BuildTextCachePath(const String& path);
    static String BuildTermsUrl(const String& path);
    static String BuildVideoUrl(const String& path);
    static String BuildVideoLocalDataPath(const String& path);
    static String BuildSettingUrl(const String& path);
};

struct CdnSettingUrlUtil {
    // Whose files and bundles this client reads. Desktops have none of their own.
    static inline const char* OsCode = "aos";
    static inline const char* PlatformName = "Android";

    /// Puts the system's code in the place of "[os]".
    static String FormatUrl(const String& url);
};

struct CdnVideoUtil {
    /// Where the video of an address lies on this device.
    static String GetVideoFilePath(const String& url, const String& languageCode, const String& videoDir);
};

}  // namespace game
