#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Rows and screens name some pictures and sounds by paths of their own. These turn them into paths of the content.
struct ResourcePathConvertingUtil {
    /// "Texture/Ui/Frame/Tex_Frame_Icon_Promotion_03" becomes "picture/promotion/3.png", as picture/textures.json says by the last part.
    /// Any other path stays as it is.
    static String ConvertTexturePathToLocalPath(const String& path);
};

/// Which bundle holds something: see ContentFiles::BundleOf.
struct AssetBundleUtility {
    static String GetTextBundleName() { return "text"; }
    static String GetActionDataBundleName() { return "actiondata"; }
    static String GetModelBundleNameByModelName(const String& /*modelName*/) { return "model"; }
    static String GetLevelBundleNameBySceneName(const String& sceneName);
    static String GetTextureBundleName(const String& path);
};

}  // namespace game
