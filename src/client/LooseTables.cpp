/*
 * Supplies tables by name, connects the interface's sounds to the sound manager, and lets tables
 * give up pictures and sounds when scene caches are released. Tables are read again at each
 * request but parsed again only if their text differs, so unchanged ones keep the same Json.
 */
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "sound/SoundLoader.h"
#include "sound/SoundManager.h"
#include "ui/SceneLoader.h"

namespace game {
namespace {

/// Tables by name. Each maker of content puts its own beside what they name.
struct LooseTables {
    // The text is kept to compare with the file at the next request.
    struct Table {
        std::string text;
        Ptr<const Json> json;
    };
    Dict<String, Table> read;

    Ptr<const Json> Find(const String& name) {
        // The first folder that has the file wins; later ones aren't looked at.
        for (const String& folder : ContentFiles::Folders()) {
            const String path = folder + "/" + name + ".json";
            std::optional<std::string> text = ContentFiles::Read(path);
            if (!text) continue;
            Table& table = read[name];
            // Also true after a failed parse, so a damaged table is tried and logged again at each
            // request.
            if (!table.json || table.text != *text) {
                String error;
                table = {std::move(*text), nullptr};
                table.json = Json::Parse(table.text, &error);
                if (!table.json) LogError(path + ": " + error);
            }
            return table.json;
        }
        // No folder has the table: null without a log entry, unlike a table that can't be parsed.
        return nullptr;
    }
};

const StartupHook tables(-600, "tables", [](Client&) {
    TableFiles::load = [tables = std::make_shared<LooseTables>()](const String& name) { return tables->Find(name); };
    // The parsed tables needn't be cleared here, since Find notices changed text by itself.
    ContentFiles::whenChanged.Add([] { TableFiles::Changed(); });
});

const StartupHook sounds(120, "sounds of the interface", [](Client& client) {
    World& world = client.App().GetWorld();
    SoundOutput::frame = [&world] { return world.Clock().frame; };
    SoundOutput::play = [](const Ptr<AudioClip>& clip, bool loop, bool force) {
        SoundManager::Instance().Play2D(clip, loop, 1, force, false, Empty, SoundManager::ManageType::Auto);
    };
    SoundOutput::stop = [](const Ptr<AudioClip>& clip) {
        // Stopping a sound mustn't create the manager; without one nothing is done.
        if (SoundManager::HasInstance()) SoundManager::Instance().StopSound(clip);
    };
    SoundOutput::stopLoop = [](const Ptr<AudioClip>& clip) {
        if (SoundManager::HasInstance()) SoundManager::Instance().StopLoop(clip);
    };
    SoundOutput::loadVoice = [](const String& key) { return SoundLoader::LoadVoice(key); };
    BringInBackgroundSoundTables(world);
});

// Goes through the listed tables from left to right and skips those that haven't been made, so
// releasing memory doesn't load a table first.
template <class... Tables>
void UnloadPictures() {
    (..., (Tables::HasInstance() ? Tables::Instance().UnloadAll() : void()));
}
template <class... Tables>
void UnloadSounds() {
    (..., (Tables::HasInstance() ? Tables::Instance().UnloadUnusedSounds() : void()));
}

const StartupHook caches(120, "what tables have loaded", [](Client&) {
    SceneLoader::Instance().onReleaseCaches.Add([] {
        UnloadPictures<PortraitTable, SkillIconTable, ChessPortraitTable, ChessSkillIconTable, CountryFlagTable>();
        UnloadSounds<UISoundTable, ActorVoiceTable, ItemSoundTable, MusicTable, AmbienceTable>();
    });
});

}  // namespace
}  // namespace game
