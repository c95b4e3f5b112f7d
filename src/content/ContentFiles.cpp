/*
 * Finds content files by relative path in two places, the downloaded bundles and the built-in
 * folder. BundleOf works out from the path alone which bundle to ask, so its rules must match the
 * names under which bundles are published, or downloaded files won't be found. Read takes the
 * first hit, ReadBoth keeps both, and the listings merge the two places.
 */
#include "content/ContentFiles.h"

#include <algorithm>
#include <filesystem>

#include "content/CdnBundleManager.h"
#include "core/FileUtil.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/base/Zip.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// Until there is an application and the bundles are loaded, only built-in files are seen.
bool HasBundles() { return Application::Instance() && CdnBundleManager::IsLoaded(); }

std::optional<std::string> ReadDownloaded(const String& path) {
    return HasBundles() ? CdnBundleManager::LoadAsset(ContentFiles::BundleOf(path), path) : std::nullopt;
}
std::optional<std::string> ReadBuiltIn(const String& path) { return ReadFile(ContentFiles::folder + "/" + path); }

// A file may be both built in and downloaded and then turns up twice. unique drops only equal
// neighbours, so the sorting has to come first.
List<String> Sorted(List<String> names) {
    std::sort(names.begin(), names.end(), [](const String& a, const String& b) { return a.View() < b.View(); });
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

}  // namespace

/// Where a line breaks, each bundle that was on its way begins anew. So large folders lie in many: music and what goes on around it each in
/// one of its own, other sounds by their kind, pictures by their first letter. Models stay together: apart they would be half as long
/// again.
static std::string_view PartOf(std::string_view folder, std::string_view file) {
    // Music and ambience are cut at the dot, other sounds at the first underscore: "bgm_title.ogg"
    // gives "bgm_title", "ui_click.ogg" gives "ui". A name without that character is kept whole.
    if (folder == "sound") return file.substr(0, file.find(file.starts_with("bgm_") || file.starts_with("amb_") ? '.' : '_'));
    constexpr std::string_view Large[] = {"behind", "poster", "square", "picture/illustration", "picture/item", "picture/portrait"};
    // The folder has to match exactly; one below a large folder isn't split.
    if (std::ranges::find(Large, folder) == std::end(Large)) return {};
    constexpr std::string_view Texture = "Tex_";  // many begin so
    // One letter after the prefix counts too, otherwise all such pictures would share a bundle:
    // "Tex_Sword.png" gives "Tex_S", "sword.png" gives "s".
    return file.substr(0, file.starts_with(Texture) ? Texture.size() + 1 : 1);
}
String ContentFiles::BundleOf(std::string_view path) {
    const size_t slash = path.rfind('/');
    if (slash == path.npos) return "root";
    const std::string_view part = PartOf(path.substr(0, slash), path.substr(slash + 1));
    // The bundle's name is the beginning of the path: "picture/item/Tex_Sword.png" has its last
    // slash at 12 and a part of 5, so 18 characters remain, "picture/item/Tex_S".
    return path.substr(0, part.empty() ? slash : slash + 1 + part.size());
}

std::optional<std::string> ContentFiles::Read(const String& path) {
    if (!IsSafeRelativePath(path)) return std::nullopt;
    if (auto bytes = ReadDownloaded(path)) return bytes;
    return ReadBuiltIn(path);
}

Ptr<const Json> ContentFiles::ReadJson(const String& path) {
    const std::optional<std::string> text = Read(path);
    if (!text) return nullptr;
    String error;
    Ptr<const Json> json = Json::Parse(*text, &error);
    if (!json) LogError(path + ": " + error);
    return json;
}

List<std::string> ContentFiles::ReadBoth(const String& path) {
    List<std::string> found = Empty;
    if (!IsSafeRelativePath(path)) return found;
    // The order is part of the contract: callers let the later file add to the earlier.
    if (auto bytes = ReadBuiltIn(path)) found.push_back(std::move(*bytes));
    if (auto bytes = ReadDownloaded(path)) found.push_back(std::move(*bytes));
    return found;
}

bool ContentFiles::Exists(const String& path) {
    if (!IsSafeRelativePath(path)) return false;
    if (HasBundles() && CdnBundleManager::DoesBundleAssetExists(BundleOf(path), path)) return true;
    return fs::is_regular_file((folder + "/" + path).c_str());
}

List<String> ContentFiles::Folders() {
    List<String> names = Empty;
    // With an error code a missing folder gives an empty listing instead of an exception.
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(folder.c_str(), none))
        if (entry.is_directory()) names.push_back(entry.path().filename().string());
    // Only the part before the first slash counts, so "template/scene" adds "template".
    if (HasBundles())
        for (const CdnBundleInfo& bundle : CdnBundleManager::BundleInfos())
            names.push_back(bundle.bundleName.View().substr(0, bundle.bundleName.find('/')));
    return Sorted(std::move(names));
}

List<String> ContentFiles::Files(const String& wanted) {
    List<String> paths = Empty;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator((folder + "/" + wanted).c_str(), none))
        if (entry.is_regular_file()) paths.push_back(wanted + "/" + entry.path().filename().string());
    const std::string start = wanted + "/";
    // A large folder has several bundles, such as "sound/ui" for "sound". The prefix also lets in
    // bundles of subfolders; their files drop out because their last slash isn't right after the
    // wanted folder.
    if (HasBundles())
        for (const CdnBundleInfo& bundle : CdnBundleManager::BundleInfos())
            if (bundle.bundleName == wanted || bundle.bundleName.starts_with(start))
                for (const String& path : CdnBundleManager::GetAllAssetNames(bundle.bundleName))
                    if (path.rfind('/') == wanted.size()) paths.push_back(path);
    return Sorted(std::move(paths));
}

}  // namespace game
