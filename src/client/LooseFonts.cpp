/*
 * Teaches the asset loader two kinds of font: the letters themselves, whose .otf bytes are kept
 * whole under their path, and a small JSON description that merely names a style. Either gives
 * null and a log entry when its file can't be used.
 */
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "engine/base/Log.h"
#include "engine/object/Asset.h"
#include "engine/record/Type.h"
#include "engine/text/UIFont.h"

namespace game {
namespace {

const StartupHook loose(100, "loose fonts", [](Client&) {
    AssetLoader<const DynamicFont>::load = [](const String& path) -> Ptr<const DynamicFont> {
        auto bytes = ContentFiles::Read(path + ".otf");
        if (!bytes) LogError("no font " + path);
        return bytes ? std::make_shared<const DynamicFont>(DynamicFont{path, std::move(*bytes)}) : nullptr;
    };
    AssetLoader<const UIFont>::load = [](const String& path) -> Ptr<const UIFont> {
        const Ptr<const Json> json = ContentFiles::ReadJson(path + ".json");
        int32_t style = 0;
        // A missing file and an unknown style name end alike, in the error below.
        if (json && EnumTypeOf<FontStyle>()->Parse((*json)["style"].Text(), style))
            return std::make_shared<const UIFont>(UIFont{FontStyle(style)});
        LogError(path + " names no style of letters");
        return nullptr;
    };
});

}  // namespace
}  // namespace game
