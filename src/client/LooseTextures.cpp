#include <fstream>
#include <iterator>

#include "client/Client.h"
#include "engine/base/Log.h"
#include "engine/base/Pixels.h"
#include "engine/object/Asset.h"
#include "engine/ui/UISprite.h"

namespace game {
namespace {

constexpr float PixelsPerUnit = 2;  // as everything of the interface is drawn

/// Pictures from the folder that the content tool has built, by their path in it. One is kept only while somebody shows it.
struct LooseTextures {
    String folder;
    Renderer* renderer;
    Dict<String, std::weak_ptr<TextureAsset>> known;

    Ptr<TextureAsset> Find(const String& path) {
        if (const auto* entry = known.Find(path))
            if (auto texture = entry->lock()) return texture;
        std::ifstream file(folder + "/" + path, std::ios::binary);
        const std::string bytes{std::istreambuf_iterator<char>(file), {}};
        const Pixels pixels = DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
        if (!pixels.width) {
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
    textures->folder = client.Options().content;
    textures->renderer = &client.App().Draw();
    AssetLoader<TextureAsset>::load = [textures](const String& path) { return textures->Find(path); };
});

}  // namespace
}  // namespace game
