#pragma once

#include "content/CdnBundleInfo.h"
#include "content/Exception.h"
#include "engine/base/Dict.h"

namespace game {

// Keep the storage folders in step with the list of bundles. Each calls back once, before it returns unless a file has to be tried again.

struct CdnBundleFilter {
    /// Those that aren't ready: no file of that name and length.
    static void FilterBundlesAlreadyExists(Dict<String, CdnBundleInfo> bundleInfos, const String& originalDir,
                                           Func<void(const Exception&, const Dict<String, CdnBundleInfo>&)> callback);
};

struct CdnBundleCalculator {
    /// The bytes that a download of these would still bring and write.
    static void CalculateDownloadAndDecompressSize(List<CdnBundleInfo> bundleInfos, const String& downloadDir, const String& originalDir,
                                                   Func<void(const Exception&, int64_t downloadSize, int64_t decompressSize)> callback);
};

struct CdnBundleCleaner {
    /// Deletes whatever is no whole file of the current list: old builds, half downloads, anything else.
    static void Clean(List<CdnBundleInfo> allBundleInfos, const String& downloadDir, const String& originalDir,
                      Func<void(const Exception&)> callback);
};

struct CdnOldBundleConverter {
    /// Bundles once lay under their bare names, with their hash in a closed file beside them. Gives them their present names.
    /// What can't be converted stays as it is.
    static void Convert(const String& originalDir, Func<void()> callback);
};

}  // namespace game
