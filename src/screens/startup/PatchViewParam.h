#pragma once

#include "content/CdnBundleInfo.h"
#include "engine/base/Dict.h"
#include "ui/ViewParam.h"

namespace game {

struct PatchViewParam : ViewParam {
    Dict<String, CdnBundleInfo> bundleInfosToDownload;
};

}  // namespace game
