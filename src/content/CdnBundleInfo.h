#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

/// One bundle of the current patch.
struct CdnBundleInfo {
    String bundleName;           // may hold slashes
    int32_t originalSize = 0;    // of the ready file
    int32_t compressedSize = 0;  // of what is downloaded
    String refRev;               // the earlier patch that still serves it; empty: the current one
    String fileHash;
    String filePath;  // below a storage folder; another build of the bundle has another one

    /// From the list of a patch. Throws for names that would lead out of their folder, for repeated ones and for missing members.
    static List<CdnBundleInfo> ParseBundleInfoList(std::string_view json);
};

}  // namespace game
