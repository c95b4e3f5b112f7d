#include "content/ContentFiles.h"

#include <filesystem>

#include "content/CdnBundleManager.h"
#include "core/FileUtil.h"
#include "engine/base/Zip.h"

namespace game {

String ContentFiles::BundleOf(std::string_view path) {
    const size_t slash = path.rfind('/');
    return slash == path.npos ? std::string_view("root") : path.substr(0, slash);
}

std::optional<std::string> ContentFiles::Read(const String& path) {
    if (!IsSafeRelativePath(path)) return std::nullopt;
    if (CdnBundleManager::IsLoaded())
        if (auto bytes = CdnBundleManager::LoadAsset(BundleOf(path), path)) return bytes;
    return ReadFile(folder + "/" + path);
}

bool ContentFiles::Exists(const String& path) {
    if (!IsSafeRelativePath(path)) return false;
    if (CdnBundleManager::IsLoaded() && CdnBundleManager::DoesBundleAssetExists(BundleOf(path), path)) return true;
    return std::filesystem::is_regular_file((folder + "/" + path).c_str());
}

}  // namespace game
