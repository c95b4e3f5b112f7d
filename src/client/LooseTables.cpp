#include <filesystem>

#include "battle/sound/SoundLoader.h"
#include "battle/sound/SoundManager.h"
#include "client/Client.h"
#include "data/tables/SoundTables.h"

namespace game {
namespace {

/// Tables from the folder that the content tool has built: each maker puts its own beside what they name.
const StartupHook tables(120, "tables", [](Client& client) {
    Dict<String, String> files;
    std::error_code none;
    for (const auto& part : std::filesystem::directory_iterator(client.Options().content.c_str(), none)) {
        if (!part.is_directory()) continue;
        for (const auto& file : std::filesystem::directory_iterator(part.path(), none))
            if (file.path().extension() == ".json" && (part.path().filename() == "table" || file.path().stem().string().ends_with("Table")))
                files.Add(file.path().stem().string(), file.path().string());
    }
    TableFiles::load = [files](const String& name) -> Ptr<const Json> {
        const String* path = files.Find(name);
        String error;
        Ptr<const Json> json = path ? Json::Load(*path, &error) : nullptr;
        if (path && !json) LogError(error);
        return json;
    };

    World& world = client.App().GetWorld();
    SoundOutput::frame = [&world] { return world.Clock().frame; };
    SoundOutput::play = [](const Ptr<AudioClip>& clip, bool loop, bool force) {
        SoundManager::Instance().Play2D(clip, loop, 1, force, false, Empty, SoundManager::ManageType::Auto);
    };
    SoundOutput::stop = [](const Ptr<AudioClip>& clip) {
        if (SoundManager::HasInstance()) SoundManager::Instance().StopSound(clip);
    };
    SoundOutput::stopLoop = [](const Ptr<AudioClip>& clip) {
        if (SoundManager::HasInstance()) SoundManager::Instance().StopLoop(clip);
    };
    SoundOutput::loadVoice = [](const String& key) { return SoundLoader::LoadVoice(key); };
    BringInBackgroundSoundTables(world);
});

}  // namespace
}  // namespace game
