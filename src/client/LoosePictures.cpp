#include <fstream>
#include <iterator>

#include "client/Client.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "engine/ui/UISprite.h"

namespace game {
namespace {

Pixels ReadPicture(const String& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return {};
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    return DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
}

/// Pictures of things by their sprite's name, from the folder that the content tool has built.
const StartupHook loose(100, "loose pictures", [](Client& client) {
    const String folder = client.Options().content;
    String error;
    const Ptr<const Json> names = Json::Load(folder + "/picture/names.json", &error);
    if (!names) LogError(error);
    UISprite::defaultAtlas->SetMore(
        [folder, names](std::string_view sprite) {
            const std::string_view other = names ? (*names)[sprite].Text(sprite) : sprite;
            if (other.find('/') != std::string_view::npos) return Pixels();
            return ReadPicture(folder + "/picture/item/" + std::string(other) + ".png");
        },
        {84, 84});
});

}  // namespace
}  // namespace game
