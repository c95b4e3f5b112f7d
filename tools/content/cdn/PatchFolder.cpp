/*
 * Builds the folder of a patch from bundles of assets. It adds one more bundle with the manifest,
 * then several threads shrink the pictures, assemble each bundle, hash it and pack it. A bundle
 * that agrees with the earlier list and with the file on disk isn't packed again. The list of
 * names, hashes and sizes is written last, and only if no bundle failed, so it doesn't name one
 * that isn't there.
 */
#include "tools/content/cdn/PatchFolder.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <thread>

#include "content/CdnBundleInfo.h"
#include "content/CdnBundleManager.h"
#include "content/CdnSetting.h"
#include "content/LzmaUtil.h"
#include "core/FileUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Webp.h"
#include "engine/json/Json.h"
#include "tools/content/WriteFile.h"

namespace content {

using namespace engine;
using namespace game;
namespace fs = std::filesystem;

static std::string TextOf(ByteView bytes) { return {bytes.begin(), bytes.end()}; }

/// Pictures go out as WebP under their old names: half as long, and nobody sees it. Tables of colours stay as exact as they are.
static std::string Slim(const String& path, std::string bytes) {
    if (!(path.ends_with(".png") || path.ends_with(".jpg")) || path.starts_with("grading/")) return bytes;
    const Pixels picture = DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    // A width of 0 means that there is no picture to encode; the bytes then go out as they came,
    // and so they do when WebP wouldn't be shorter.
    const std::vector<uint8_t> slim = picture.width > 0 ? EncodeWebp(picture, 90) : std::vector<uint8_t>();
    return slim.empty() || slim.size() >= bytes.size() ? std::move(bytes) : std::string(slim.begin(), slim.end());
}

// A missing list is the same as a damaged one: nothing matches, so every bundle is packed.
static List<CdnBundleInfo> EarlierList(const std::string& path) {
    try {
        if (const auto packed = ReadFile(path))
            return CdnBundleInfo::ParseBundleInfoList(TextOf(LzmaUtil::Decode(BytesOf(*packed), 64 << 20)));
    } catch (const std::runtime_error&) {  // damaged: everything is packed again
    }
    return Empty;
}

void Deliver(const std::string& path, std::string_view bytes) {
    fs::create_directories(fs::path(path).parent_path());
    // The new file stands in the same folder because a rename can't cross file systems. If writing
    // fails, the old file is still whole.
    WriteFile(path + ".new", bytes);
    fs::rename(path + ".new", path);
}

void WritePatchFolder(const std::string& folder, std::span<const PatchBundle> given) {
    JsonWriter manifest;
    manifest.BeginObject();
    for (const PatchBundle& bundle : given) {
        manifest.Name(bundle.name).BeginList();
        for (const String& name : bundle.needs) manifest.Text(name);
        manifest.EndList();
    }
    manifest.EndObject();
    // A copy, since the threads move the bytes out of the assets while they shrink them.
    std::vector<PatchBundle> bundles(given.begin(), given.end());
    bundles.push_back({CdnSettingUrlUtil::PlatformName, {{BundleManifestAsset, manifest.Take()}}});

    const std::string listPath = folder + "/list.json.zip2";
    const List<CdnBundleInfo> earlier = EarlierList(listPath);
    // Each thread writes only to the places whose numbers it drew, so this needs no lock, and the
    // list keeps the order of the bundles whichever is done first.
    std::vector<CdnBundleInfo> infos(bundles.size());
    std::atomic<size_t> next = 0;
    std::mutex lock;
    std::exception_ptr failure;
    const auto work = [&] {
        // The counter gives each number to one thread only. The `try` is inside the loop, so after
        // a failure the other bundles are still made; of several failures the last one is kept.
        for (size_t i; (i = next++) < bundles.size();) try {
                for (auto& asset : bundles[i].assets) asset.bytes = Slim(asset.path, std::move(asset.bytes));
                const Bytes ready = AssetBundle::Write(bundles[i].name, bundles[i].assets);
                CdnBundleInfo& info = infos[i];
                info.bundleName = bundles[i].name;
                // The hash is that of the unpacked bundle, so it can be compared before any time
                // is spent on packing.
                info.fileHash = BasicCrypto::BytesToHexString(Sha256(ready));
                info.originalSize = int32_t(ready.size());
                const fs::path path = folder + "/" + info.bundleName + ".zip2";
                for (const CdnBundleInfo& old : earlier)
                    if (old.bundleName == info.bundleName && old.fileHash == info.fileHash && fs::exists(path) &&
                        int64_t(fs::file_size(path)) == old.compressedSize)
                        info.compressedSize = old.compressedSize;
                if (info.compressedSize > 0) {  // it may be from when only its owner could read it
                    // Takes the folder's permissions without the right to execute: 0755 becomes
                    // 0644.
                    fs::permissions(path, fs::status(path.parent_path()).permissions() & fs::perms(0666));
                    continue;
                }
                const Bytes packed = LzmaUtil::Encode(ready);
                info.compressedSize = int32_t(packed.size());
                Deliver(path.string(), TextOf(packed));
            } catch (...) {
                const std::lock_guard guard(lock);
                failure = std::current_exception();
            }
    };
    std::vector<std::thread> hands;
    // Starts at 1 because this thread works too: 8 cores and 3 bundles make 2 more threads. The
    // number of cores may be reported as 0, which counts as 1.
    for (unsigned i = 1; i < std::min<size_t>(std::max(std::thread::hardware_concurrency(), 1u), bundles.size()); ++i)
        hands.emplace_back(work);
    work();
    // All threads must be joined before anything is thrown: destroying one that is still joinable
    // ends the program.
    for (std::thread& hand : hands) hand.join();
    if (failure) std::rethrow_exception(failure);

    JsonWriter list;
    list.BeginObject().Name("bundles").BeginList();
    for (const CdnBundleInfo& info : infos) {
        list.BeginObject().Name("name").Text(info.bundleName).Name("af_hash").Text(info.fileHash);
        list.Name("size").Int(info.originalSize).Name("downSize").Int(info.compressedSize).EndObject();
    }
    list.EndList().EndObject();
    Deliver(listPath, TextOf(LzmaUtil::Encode(BytesOf(list.Result()))));
}

}  // namespace content
