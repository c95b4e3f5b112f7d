/*
 * Compares the two storage folders with the list of bundles: finds what isn't ready, adds up what
 * is still to be brought, deletes what doesn't belong and renames files of the older layout. Each
 * job is a routine that does its file work in small steps through FileExceptionHandler, so that a
 * step can be repeated by itself, and StartAndReport hands the outcome to the callback. Results
 * gather in shared objects, because the steps capture by value and the callback reads them after
 * the routine has ended.
 */
#include "content/CdnBundleTools.h"

#include <filesystem>

#include "content/FileExceptionHandler.h"
#include "content/StorageUtil.h"
#include "core/FileUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "engine/base/LetterCase.h"
#include "engine/base/Ptr.h"

namespace game {

namespace fs = std::filesystem;

// ---- filter ----

static Routine Filter(Dict<String, CdnBundleInfo> infos, String originalDir, Ptr<Dict<String, CdnBundleInfo>> missing) {
    for (const auto& [name, info] : infos)
        co_await FileExceptionHandler::InCoroutine([=] {
            const String file = originalDir + info.filePath;
            if (!fs::exists(file.c_str()) || int64_t(fs::file_size(file.c_str())) != info.originalSize) missing->Add(info.bundleName, info);
        });
}

void CdnBundleFilter::FilterBundlesAlreadyExists(Dict<String, CdnBundleInfo> bundleInfos, const String& originalDir,
                                                 Func<void(const Exception&, const Dict<String, CdnBundleInfo>&)> callback) {
    const auto missing = std::make_shared<Dict<String, CdnBundleInfo>>(Empty);
    StartAndReport(Filter(std::move(bundleInfos), originalDir, missing), [=](const Exception& exception) {
        // After a failure only a part of the bundles has been looked at, so the caller gets an
        // empty result rather than a partial one.
        if (exception) missing->clear();
        callback(exception, *missing);
    });
}

// ---- calculator ----

struct Sizes {
    int64_t download = 0, decompress = 0;
};

static Routine Calculate(List<CdnBundleInfo> infos, String downloadDir, String originalDir, Ptr<Sizes> sizes) {
    for (const CdnBundleInfo& info : infos)
        co_await FileExceptionHandler::InCoroutine([=] {
            // For a bundle of 100 bytes that downloads as 40: with neither file present, 40 and
            // 100 are added; with the downloaded one present, 0 and 100; with the ready one
            // present, nothing.
            if (fs::exists((originalDir + info.filePath).c_str())) return;
            const bool isHere = fs::exists((downloadDir + info.filePath).c_str());
            // The sums change only after both checks that can throw, so a repeated step doesn't
            // count a bundle twice.
            sizes->decompress += info.originalSize;
            if (!isHere) sizes->download += info.compressedSize;
        });
}

void CdnBundleCalculator::CalculateDownloadAndDecompressSize(
    List<CdnBundleInfo> bundleInfos, const String& downloadDir, const String& originalDir,
    Func<void(const Exception&, int64_t downloadSize, int64_t decompressSize)> callback) {
    const auto sizes = std::make_shared<Sizes>();
    StartAndReport(Calculate(std::move(bundleInfos), downloadDir, originalDir, sizes), [=](const Exception& exception) {
        if (exception) *sizes = {};
        callback(exception, sizes->download, sizes->decompress);
    });
}

// ---- cleaner ----

/// The last part of a path, in lower case: some devices' file systems know no other.
static String FileKey(std::string_view path) { return Lower(path.substr(path.rfind('/') + 1)); }

static Routine CleanFolders(List<CdnBundleInfo> infos, String downloadDir, String originalDir) {
    const auto known = std::make_shared<Dict<String, CdnBundleInfo>>();
    // Files are matched by their last path part alone, so two bundles sharing one couldn't be told
    // apart. This throws before anything has been deleted.
    for (const CdnBundleInfo& info : infos)
        if (!known->Add(FileKey(info.filePath), info)) throw std::runtime_error("two bundles have the file name " + FileKey(info.filePath));

    // Both folders are listed in full before the first removal, so no deletion happens while a
    // listing is under way.
    const auto files = std::make_shared<List<String>>(), containers = std::make_shared<List<String>>();
    co_await FileExceptionHandler::InCoroutine([=] {
        *files = DirectoryFiles::GetFiles(originalDir, "*", true);
        *containers = DirectoryFiles::GetFiles(downloadDir, "*", true);
    });
    for (const bool ready : {true, false})
        for (const String& file : ready ? *files : *containers)
            co_await FileExceptionHandler::InCoroutine([=] {
                const CdnBundleInfo* info = known->Find(FileKey(file));
                // Ready files are measured against the unpacked size, downloaded ones against the
                // compressed size. A name that isn't in the list is removed whatever its length.
                if (!info || int64_t(fs::file_size(file.c_str())) != (ready ? info->originalSize : info->compressedSize))
                    fs::remove(file.c_str());
            });
}

void CdnBundleCleaner::Clean(List<CdnBundleInfo> allBundleInfos, const String& downloadDir, const String& originalDir,
                             Func<void(const Exception&)> callback) {
    StartAndReport(CleanFolders(std::move(allBundleInfos), downloadDir, originalDir), std::move(callback));
}

// ---- converter ----

static Routine ConvertOne(String hashFile) {
    // "ui/atlas.hash" gives "ui/atlas", the bundle that the hash file lies beside.
    const String old = hashFile.substr(0, hashFile.size() - std::string_view(".hash").size());
    co_await FileExceptionHandler::InCoroutine([=] {
        const String facts = BasicCrypto::Decrypt(BasicCrypto::GetDefaultKey(), ReadFile(hashFile).value_or(""));
        // Everything before the first '|', or the whole text when there is none.
        const std::string hash = facts.substr(0, facts.find('|'));
        // A slash would make the new name point into another folder.
        if (hash.empty() || hash.find('/') != hash.npos) throw CryptoError("no hash");
        // The rename comes before the removal of the hash file. If the removal fails, a repetition
        // finds the old name gone, skips the rename and only removes the hash file.
        if (fs::exists(old.c_str())) fs::rename(old.c_str(), (old + "_" + hash).c_str());
        fs::remove(hashFile.c_str());
    });
}

static Routine ConvertAll(String originalDir) {
    const auto files = std::make_shared<List<String>>();
    co_await FileExceptionHandler::InCoroutine([=] { *files = DirectoryFiles::GetFiles(originalDir, "*.hash", true); });
    for (const String& file : *files) {
        // Caught for each file, so that one that can't be converted doesn't stop those after it.
        try {
            co_await ConvertOne(file);
        } catch (const std::exception&) {  // it stays, and the cleaner takes it
        }
    }
}

void CdnOldBundleConverter::Convert(const String& originalDir, Func<void()> callback) {
    StartAndReport(ConvertAll(originalDir), [callback](const Exception&) { callback(); });
}

}  // namespace game
