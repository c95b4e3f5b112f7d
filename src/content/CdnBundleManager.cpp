/*
 * Fetches and unpacks the patch's list, indexes it by bundle name, then brings the manifest bundle
 * through CdnBundleDownloader and reads from it what each bundle needs. After that, bundles are
 * opened from the ready folder on first use and shared through `_loadedBundles`. A bundle that
 * turns out damaged loses its file and from then on looks like one that was not downloaded.
 * Startup runs once until Cleanup, and Cleanup has an effect only after Startup's routine has
 * ended, well or badly.
 */
#include "content/CdnBundleManager.h"

#include <filesystem>
#include <system_error>

#include "content/AssetBundle.h"
#include "content/CdnBundleDownloader.h"
#include "content/CdnSetting.h"
#include "content/ContentFiles.h"
#include "content/LzmaUtil.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"

namespace game {

namespace fs = std::filesystem;

// In bytes: 64 * 1,048,576 = 67,108,864. It is the limit handed to the decoder of the list.
constexpr int64_t LongestList = 64 << 20;

CdnBundleManager& CdnBundleManager::Instance() { return Application::Instance()->GetWorld().Service<CdnBundleManager>(); }

void CdnBundleManager::Startup(const String& patchUrl, const String& downloadDir, const String& originalDir,
                               Func<void(const Exception&)> callback) {
    CdnBundleManager& self = Instance();
    if (self._isStarted) return;
    self._isStarted = true;
    self._originalDir = originalDir;
    StartAndReport(DownloadAndProcessBundleList(patchUrl, downloadDir, originalDir), [&self, callback](const Exception& exception) {
        // Set before the callback runs, so that IsLoaded is already true in there and a Cleanup
        // from there takes effect.
        self._isDone = true;
        ContentFiles::Changed();
        callback(exception);
    });
}

void CdnBundleManager::Cleanup() {
    CdnBundleManager& self = Instance();
    // While the routine is running it still fills the members below, so they must not be emptied
    // under it.
    if (!self._isDone) return;
    self._originalDir = nullptr;
    self._isStarted = self._isDone = false;
    self._bundleInfos.clear();
    self._bundleInfoDict.clear();
    self._bundleDependenciesDict.clear();
    self._loadedBundles.clear();
    ContentFiles::Changed();
}

const CdnBundleInfo* CdnBundleManager::FindInfo(const String& bundleName) const {
    const size_t* at = _bundleInfoDict.Find(bundleName);
    return at ? &_bundleInfos[*at] : nullptr;
}

/// Null when the file is there and damaged; it is then deleted.
static Ptr<const Json> ReadManifest(const String& path, String& error) {
    try {
        const std::optional<std::string> text = AssetBundle(path).Read(BundleManifestAsset);
        if (!text) error = "LoadAsset fail";
        else if (Ptr<const Json> json = Json::Parse(*text, &error); json && json->IsObject()) return json;
    } catch (const std::runtime_error& failure) {
        error = failure.what();
    }
    // Reached when the asset is missing, when it is no JSON object and when reading throws. With
    // the file gone, the next FetchBundle has to bring it again.
    std::error_code ignored;
    fs::remove(path.c_str(), ignored);
    return nullptr;
}

static Routine FetchBundle(CdnBundleInfo info, String patchUrl, String downloadDir, String originalDir) {
    // Empty until the callback has come; then it holds an Exception, which tests false after a
    // success. It is shared because the callback and the waiting lambda each need it.
    const auto done = std::make_shared<std::optional<Exception>>();
    CdnBundleDownloader& downloader = CdnBundleDownloader::Create(nullptr);
    downloader.Download(0, patchUrl, downloadDir, originalDir, {info}, [done](const Exception& exception) { *done = exception; });
    const Ref<CdnBundleDownloader> kept = &downloader;
    co_await Until([done] { return done->has_value(); });
    // Only after the callback, since until then parts of the run may still be working. It also
    // comes before the throw, so a failed download leaves no downloader behind.
    CdnBundleDownloader::Destroy(kept.Get());
    if (**done) (*done)->Throw();
}

Routine CdnBundleManager::DownloadAndProcessBundleList(String patchUrl, String downloadDir, String originalDir) {
    InternetNotRechableException::Check(patchUrl);
    const String url = patchUrl + (patchUrl.ends_with('/') ? "list.json.zip2" : "/list.json.zip2");
    const auto web = WebExceptionHandler::InCoroutine([url] { return HttpFileDownloader::DownloadToBuffer(url, 0); });
    co_await web->Run();

    CdnBundleManager& self = Instance();
    self._bundleInfos = CdnBundleInfo::ParseBundleInfoList(TextOf(LzmaUtil::Decode(BytesOf(web->DownloadResult()->Bytes()), LongestList)));
    // The dictionary holds positions in `_bundleInfos`, so the list has to be complete first and
    // must not be reordered afterwards.
    for (size_t i = 0; i < self._bundleInfos.size(); ++i) self._bundleInfoDict.Add(self._bundleInfos[i].bundleName, i);
    const CdnBundleInfo* found = self.FindInfo(CdnSettingUrlUtil::PlatformName);
    if (!found) throw CdnBundleManagerManifestBundleInfoNotFoundException(CdnSettingUrlUtil::PlatformName);

    const CdnBundleInfo manifest = *found;
    const String path = originalDir + manifest.filePath;
    Ptr<const Json> needs;
    String error;
    // A damaged file on this device is fetched once more; one that comes damaged is not.
    for (int attempt = 0; !needs && attempt < 2; ++attempt) {
        std::error_code none;
        // A file of the wrong length goes before `wasHere` is taken. Its replacement thus counts
        // as freshly fetched and gets no second attempt.
        if (fs::exists(path.c_str()) && int64_t(fs::file_size(path.c_str(), none)) != manifest.originalSize) fs::remove(path.c_str(), none);
        const bool wasHere = fs::exists(path.c_str());
        co_await FetchBundle(manifest, patchUrl, downloadDir, originalDir);
        needs = ReadManifest(path, error);
        // With a damaged file of the right length, the first pass has `wasHere` true, ReadManifest
        // deletes the file, and the second pass downloads it. With no file at the start, the first
        // pass is the only one.
        if (!wasHere) break;
    }
    if (!needs) throw CdnBundleManagerManifestBundleLoadFailException(error);

    for (const CdnBundleInfo& info : self._bundleInfos) {
        if (info.bundleName == manifest.bundleName) continue;
        List<String> names = Empty;
        for (const Json& name : (*needs)[info.bundleName]) names.push_back(name.Text());
        self._bundleDependenciesDict.Add(info.bundleName, std::move(names));
    }
}

void CdnBundleManager::AddBundleInfosToDownload(const String& bundleName, Dict<String, CdnBundleInfo>& map) {
    const CdnBundleInfo* info = Instance().FindInfo(bundleName);
    // Add refuses a name that is already in the map, which also ends the recursion when bundles
    // need each other. A bundle that the caller put there beforehand is therefore not followed to
    // its needs.
    if (!info || !map.Add(bundleName, *info)) return;
    if (const List<String>* needs = GetDependencies(bundleName))
        for (const String& name : *needs) AddBundleInfosToDownload(name, map);
}

Ptr<const AssetBundle> CdnBundleManager::LoadBundle(const String& bundleName) {
    if (const auto* loaded = _loadedBundles.Find(bundleName)) return *loaded;
    // What OpenBundle returns for these is not looked at: a needed bundle that is missing doesn't
    // keep the wanted one from being opened.
    if (const List<String>* needs = _bundleDependenciesDict.Find(bundleName))  // indirect ones included
        for (const String& name : *needs) OpenBundle(name);
    return OpenBundle(bundleName);
}

Ptr<const AssetBundle> CdnBundleManager::OpenBundle(const String& bundleName) {
    if (const auto* loaded = _loadedBundles.Find(bundleName)) return *loaded;
    const CdnBundleInfo* info = FindInfo(bundleName);
    if (!info) return nullptr;
    const String path = _originalDir + info->filePath;
    if (!fs::exists(path.c_str())) return nullptr;  // not downloaded yet
    try {
        auto bundle = std::make_shared<const AssetBundle>(path);
        // Stored only once the constructor has succeeded. A failed opening leaves no entry, so a
        // later call tries the file again if it is there.
        _loadedBundles.Add(bundleName, bundle);
        return bundle;
    } catch (const std::exception& error) {
        DropDamaged(*info, error.what());
        return nullptr;
    }
}

void CdnBundleManager::DropDamaged(const CdnBundleInfo& info, const char* why) {
    LogError(why);
    // Whoever still holds the bundle's Ptr keeps a valid object. The entry in `_bundleInfos` stays
    // too, so DoesBundleExists remains true while loading gives null.
    _loadedBundles.Remove(info.bundleName);
    std::error_code ignored;
    fs::remove((_originalDir + info.filePath).c_str(), ignored);  // the next patch brings it again
}

bool CdnBundleManager::DoesBundleAssetExists(const String& bundleName, const String& assetName) {
    const auto bundle = Instance().LoadBundle(bundleName);
    return bundle && bundle->Contains(assetName);
}

List<String> CdnBundleManager::GetAllAssetNames(const String& bundleName) {
    const auto bundle = Instance().LoadBundle(bundleName);
    return bundle ? List<String>(bundle->AssetNames()) : List<String>(Empty);
}

std::optional<std::string> CdnBundleManager::LoadAsset(const String& bundleName, const String& assetName) {
    const auto bundle = Instance().LoadBundle(bundleName);
    if (!bundle) return std::nullopt;
    try {
        return bundle->Read(assetName);
    } catch (const std::runtime_error& error) {
        // FindInfo can't give null here: `_loadedBundles` only receives listed bundles, and
        // Cleanup empties it together with the index.
        Instance().DropDamaged(*Instance().FindInfo(bundleName), error.what());
        return std::nullopt;
    }
}

}  // namespace game
