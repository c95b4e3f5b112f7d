#pragma once

#include "content/CdnBundleInfo.h"
#include "content/Exception.h"
#include "engine/base/Dict.h"

namespace game {

/// Decides what must be downloaded before the player may enter: everything that isn't here yet but the voices of other languages.
struct ViewPatchSelector {
    using Bundles = Dict<String, CdnBundleInfo>;
    static void BuildBundleInfosToDownload(Func<void(const Exception&, const Bundles&)> callback);
    /// Whether a bundle holds speech in a language other than `voice`.
    static bool IsOtherVoice(std::string_view bundleName, std::string_view voice);
};

}  // namespace game
