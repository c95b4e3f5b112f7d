/*
 * Swaps the rows' own texture names for content paths by a table read from JSON, and asks
 * ContentFiles which bundle holds a scene or a texture.
 */
#include "content/ResourcePathConvertingUtil.h"

#include "content/ContentFiles.h"

namespace game {

String ResourcePathConvertingUtil::ConvertTexturePathToLocalPath(const String& path) {
    static Ptr<const Json> names;
    static uint32_t version = 0;
    if (!path.starts_with("Texture/")) return path;
    // The table is kept between calls and read anew when ContentFiles::version has moved. While
    // there is none, the path comes back unchanged.
    if (version != ContentFiles::version) names = ContentFiles::ReadJson("picture/textures.json");
    version = ContentFiles::version;
    std::string_view name = path.View();
    // The table's key is the last part without its ending: "Texture/Ui/A.png" is looked up as "A".
    name.remove_prefix(name.rfind('/') + 1);
    if (name.ends_with(".png")) name.remove_suffix(4);
    return names ? String((*names)[name].Text(path.View())) : path;
}

String AssetBundleUtility::GetLevelBundleNameBySceneName(const String& sceneName) {
    return ContentFiles::BundleOf("template/scene/" + sceneName);
}
String AssetBundleUtility::GetTextureBundleName(const String& path) {
    return ContentFiles::BundleOf(ResourcePathConvertingUtil::ConvertTexturePathToLocalPath(path));
}

}  // namespace game
