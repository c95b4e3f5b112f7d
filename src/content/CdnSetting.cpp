/*
 * Builds addresses and local paths by joining the root, the kind of content, the language or
 * region and the file's path. Paths in addresses pass through FormatUrl, while cache and local
 * paths keep "[os]" as it stands.
 */
#include "content/CdnSetting.h"

#include <filesystem>

#include "server/ClientInfo.h"
#include "server/ServerSettings.h"

namespace game {

const String& CdnSetting::resourceUrl() { return ServerSettings::Instance().contentUrl; }

static String Join(std::initializer_list<std::string_view> parts) {
    std::string out;
    for (const std::string_view part : parts) {
        // Empty parts at the front leave no slash, but one further back does: "a", "", "b" gives
        // "a//b".
        if (!out.empty()) out += '/';
        out += part;
    }
    return out;
}

String CdnSetting::BuildConfigUrl() {
    // Version 1.2.3 asks for "live/config/config_123.jx" below the root.
    std::string version = GameRequestAppInfo::Info()->appVersion;
    std::erase(version, '.');
    return Join({resourceUrl(), platform, "config", "config_" + version + configExt});
}
String CdnSetting::BuildCdnImageUrl(int32_t, const String& path) {
    return Join({resourceUrl(), "images", languageCode, CdnSettingUrlUtil::FormatUrl(path)});
}
String CdnSetting::BuildCdnImageCachePath(int32_t, const String& path) { return Join({"images", languageCode, path}); }
String CdnSetting::BuildTextUrl(const String& path) {
    return Join({resourceUrl(), "text-by-region", regionId, CdnSettingUrlUtil::FormatUrl(path)});
}
String CdnSetting::BuildTextCachePath(const String& path) { return Join({"text", languageCode, path}); }
String CdnSetting::BuildTermsUrl(const String& path) {
    return Join({resourceUrl(), "terms-by-lang", languageCode, CdnSettingUrlUtil::FormatUrl(path)});
}
String CdnSetting::BuildVideoUrl(const String& path) {
    return Join({resourceUrl(), "video", languageCode, CdnSettingUrlUtil::FormatUrl(path)});
}
String CdnSetting::BuildVideoLocalDataPath(const String& path) { return Join({"video", languageCode, path}); }
String CdnSetting::BuildSettingUrl(const String& path) { return Join({resourceUrl(), "setting", CdnSettingUrlUtil::FormatUrl(path)}); }

String CdnSettingUrlUtil::FormatUrl(const String& url) {
    constexpr std::string_view mark = "[os]";
    std::string out = url;
    // The search resumes at the start of the replacement, so OsCode must never contain the mark,
    // or this wouldn't end. "ui_[os].png" becomes "ui_aos.png".
    for (size_t at = 0; (at = out.find(mark, at)) != out.npos;) out.replace(at, mark.size(), OsCode);
    return out;
}

String CdnVideoUtil::GetVideoFilePath(const String& url, const String& languageCode, const String& videoDir) {
    // Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole address is the name.
    // "x/intro.webm" for "kr" in "v" gives "v/kr/intro.mp4".
    const std::filesystem::path name = url.substr(url.rfind('/') + 1);
    return (std::filesystem::path(videoDir.c_str()) / languageCode.c_str() / name).replace_extension(".mp4").string();
}

}  // namespace game
