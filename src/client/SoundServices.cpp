#include <filesystem>

#include "battle/sound/SoundLoader.h"
#include "client/Client.h"
#include "engine/base/Log.h"
#include "engine/object/Asset.h"

namespace game {
namespace {

/// Sounds from the folder that the content tool has built. They are named by their last part alone, wherever a path says they lie.
Ptr<AudioClip> FindLoose(const String& folder, const String& path) {
    const std::filesystem::path file =
        std::filesystem::path(folder.c_str()) / "sound" / std::filesystem::path(path.c_str()).stem().concat(".ogg");
    if (!std::filesystem::exists(file)) return nullptr;
    String error;
    Ptr<AudioClip> clip = AudioClip::Load(file.string(), &error);
    if (!clip) LogError(error);
    return clip;
}

const StartupHook sounds(110, "sounds", [](Client& client) {
    const String folder = client.Options().content;
    SoundLoader::findBuiltIn = [folder](const String& path) { return FindLoose(folder, path); };
    SoundLoader::findSound = [folder](const String& path, const String&) { return FindLoose(folder, path); };
    AssetLoader<AudioClip>::load = [](const String& path) { return SoundLoader::Load(path); };
});

}  // namespace
}  // namespace game
