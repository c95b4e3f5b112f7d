/*
 * Loads single pictures as textures and shares each while somebody holds it. A request's path is
 * first converted to a local one, which then serves as both file name and key; a picture not in
 * use is read, decoded and handed to the renderer.
 */
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "content/ResourcePathConvertingUtil.h"
#include "engine/base/Log.h"
#include "engine/base/Pixels.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UISprite.h"

namespace game {
namespace {

// A picture 84 pixels wide thus becomes 42 units wide.
constexpr float PixelsPerUnit = 2;  // as everything of the interface is drawn

/// Pictures by their path in the content. One is kept only while somebody shows it.
struct LooseTextures {
    Renderer* renderer;
    Dict<String, std::weak_ptr<TextureAsset>> known;

    Ptr<TextureAsset> Find(const String& path) {
        if (const auto* entry = known.Find(path))
            if (auto texture = entry->lock()) return texture;
        // A missing file becomes empty bytes and so takes the same way out as a damaged one.
        const std::string bytes = ContentFiles::Read(path).value_or("");
        const Pixels pixels = DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        if (!pixels.width) {
            // The empty entry made below marks the path as known, so repeated requests don't fill
            // the log; the file is still tried each time.
            if (!known.Contains(path)) LogError("no picture " + path);
            known[path] = {};
            return nullptr;
        }
        const auto texture = std::make_shared<TextureAsset>();
        texture->texture = renderer->CreateTexture(pixels);
        texture->size = {float(pixels.width) / PixelsPerUnit, float(pixels.height) / PixelsPerUnit};
        texture->path = path;
        texture->renderer = renderer;
        known[path] = texture;
        return texture;
    }
};

const StartupHook loose(100, "loose textures", [](Client& client) {
    const auto textures = std::make_shared<LooseTextures>();
    textures->renderer = &client.App().Draw();
    // Forgets the entries, not the textures: those on show stay with their holders.
    ContentFiles::whenChanged.Add([textures] { textures->known.clear(); });
    AssetLoader<TextureAsset>::load = [textures](const String& path) {
        return textures->Find(ResourcePathConvertingUtil::ConvertTexturePathToLocalPath(path));
    };
});

}  // namespace
}  // namespace game
