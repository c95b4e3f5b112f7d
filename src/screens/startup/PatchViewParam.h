/*
 * Hands the patch screen the bundles to download, keyed by string.
 */
#pragma once

#include "content/CdnBundleInfo.h"
#include "core/ViewParam.h"
#include "engine/base/Dict.h"

namespace game {

struct PatchViewParam : ViewParam {
    Dict<String, CdnBundleInfo> bundleInfosToDownload;
};

}  // namespace game
