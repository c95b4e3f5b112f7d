#pragma once

#include <optional>

#include "content/CdnBundleInfo.h"
#include "content/Exception.h"
#include "engine/base/Dict.h"
#include "engine/base/Ptr.h"

namespace engine {
class World;
}

namespace game {

class AssetBundle;

/// Owns the downloaded content while the game runs: knows the current patch's bundles and what each needs, and opens them when an asset
/// is first asked for.
class CdnBundleManager {
public:
    static CdnBundleManager& Instance();
    explicit CdnBundleManager(World&) {}

    /// Fetches the patch's list and its manifest. Ignored, callback and all, until Cleanup when it was called before.
    static void Startup(const String& patchUrl, const String& downloadDir, const String& originalDir,
                        Func<void(const Exception&)> callback);
    /// It has been tried: also after a failure.
    static bool IsLoaded() { return Instance()._isStarted && Instance()._isDone; }
    /// Forgets everything, unless it is still being fetched.
    static void Cleanup();

    static const List<CdnBundleInfo>& BundleInfos() { return Instance()._bundleInfos; }
    static bool DoesBundleExists(const String& bundleName) { return Instance().FindInfo(bundleName) != nullptr; }
    /// Direct and indirect ones; null when none are known.
    static const List<String>* GetDependencies(const String& bundleName) { return Instance()._bundleDependenciesDict.Find(bundleName); }
    /// The bundle and all that it needs.
    static void AddBundleInfosToDownload(const String& bundleName, Dict<String, CdnBundleInfo>& map);

    // These open the bundle, after those that it needs.
    static bool DoesBundleAssetExists(const String& bundleName, const String& assetName);
    static List<String> GetAllAssetNames(const String& bundleName);
    /// An asset's bytes, by path or file name, with or without extension, in any case. Nothing when there is none, or when it is
    /// damaged: the whole bundle then counts as missing.
    static std::optional<std::string> LoadAsset(const String& bundleName, const String& assetName);

    static void Unload(const String& bundleName) { Instance()._loadedBundles.Remove(bundleName); }
    static void UnloadAllBundles() { Instance()._loadedBundles.clear(); }

private:
    static Routine DownloadAndProcessBundleList(String patchUrl, String downloadDir, String originalDir);
    const CdnBundleInfo* FindInfo(const String& bundleName) const;
    Ptr<const AssetBundle> LoadBundle(const String& bundleName);
    Ptr<const AssetBundle> OpenBundle(const String& bundleName);
    void DropDamaged(const CdnBundleInfo& info, const char* why);

    String _originalDir;
    bool _isStarted = false, _isDone = false;
    List<CdnBundleInfo> _bundleInfos;
    Dict<String, size_t> _bundleInfoDict;  // places in _bundleInfos
    Dict<String, List<String>> _bundleDependenciesDict;
    Dict<String, Ptr<const AssetBundle>> _loadedBundles;
};

class CdnBundleManagerManifestBundleInfoNotFoundException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
class CdnBundleManagerManifestBundleLoadFailException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The manifest's one asset: which bundles each bundle needs. {"text":[],"ui/prefab":["ui/atlas"]}
inline constexpr const char* BundleManifestAsset = "manifest.json";

}  // namespace game
