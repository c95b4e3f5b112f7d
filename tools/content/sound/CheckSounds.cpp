/*
 * Finds names of sounds in the content that no table of sounds or music makes. It first collects
 * the names that are made, then searches the raw text of JSON files and plays for quoted words
 * that begin like a sound, and reports each one missing from that set. The text isn't parsed, so
 * names are found at any depth, even in scripts within strings. Names used by the sound tables
 * themselves are put in quotes and go through the same search.
 */
#include <algorithm>
#include <filesystem>
#include <set>
#include <string>

#include "core/FileUtil.h"
#include "tools/content/Command.h"
#include "tools/content/play/Plays.h"
#include "tools/content/sound/Layers.h"

namespace content {
namespace {

namespace fs = std::filesystem;

std::set<std::string, std::less<>> MadeSounds(const SoundTables& tables) {
    std::set<std::string, std::less<>> made;
    for (const Json& sound : (*tables.sounds)["sounds"]) {
        const std::string name(sound.Name());
        // Left out of the set, so content that names a kit_ sound directly is reported.
        if (name.starts_with("kit_")) continue;  // a part of others
        made.insert(name);
        // The first take has the bare name and the others count from 2: three takes of "sfx_a"
        // give sfx_a, sfx_a_2 and sfx_a_3.
        for (int take = 2; take <= sound["takes"].Int(1); ++take) made.insert(name + "_" + std::to_string(take));
    }
    for (const char* tunes : {"tunes", "variations"})
        for (const Json& tune : (*tables.music)[tunes]) made.insert("bgm_" + std::string(tune.Name()));
    for (const Json& tune : (*tables.music)["stingers"]) made.insert("ui_tune_" + std::string(tune.Name()));
    return made;
}

/// Calls with each quoted word that begins as sounds do, also within a text that has quotes of its own.
template <class F>
void ForEachSoundName(std::string_view text, const F& call) {
    constexpr std::string_view Kinds[] = {"amb_", "battle_", "bgm_", "kit_", "sfx_", "ui_", "voice_"};
    for (size_t at = text.find('"'); at != text.npos; at = text.find('"', at + 1)) {
        const std::string_view rest = text.substr(at + 1);
        if (std::ranges::none_of(Kinds, [rest](std::string_view kind) { return rest.starts_with(kind); })) continue;
        const size_t end = rest.find_first_not_of("abcdefghijklmnopqrstuvwxyz_0123456789");
        // A backslash also ends a name, as in a quote escaped within a JSON string. Words that end
        // in anything else, such as a capital or a dot, aren't taken for sounds.
        if (end != rest.npos && (rest[end] == '"' || rest[end] == '\\')) call(rest.substr(0, end));
    }
}

/// Whatever names a sound that nobody makes is silent, and nobody hears that.
const Checker check("sounds", [](const std::string& source) {
    std::vector<std::string> faults;
    // Content without a folder of sounds has nothing to be checked against and passes.
    if (!fs::exists(source + "/sound")) return faults;
    const SoundTables tables = SoundTables::Load(source + "/sound");
    const auto made = MadeSounds(tables);
    const auto read = [&](const std::string& where, std::string_view text) {
        ForEachSoundName(text, [&](std::string_view name) {
            if (!made.contains(name)) faults.push_back(where + ": there is no sound \"" + std::string(name) + "\"");
        });
    };
    for (const char* folder : {"actiondata", "data", "layout", "look", "table", "template"}) {
        if (!fs::exists(source + "/" + folder)) continue;
        for (const auto& file : fs::recursive_directory_iterator(source + "/" + folder))
            if (file.path().extension() == ".json")
                read(fs::relative(file.path(), source).generic_string(), game::ReadFile(file.path().string()).value_or(""));
    }
    std::vector<std::string> others;  // told by whoever checks plays
    for (const auto& [name, play] : ReadPlays(source, others)) read("play/" + name + ".json", play.Scene());
    for (const char* uses : {"ui", "voices", "ambience"})
        for (const Json& use : (*tables.sounds)[uses])
            if (use.Name() != "_") read("sound/sounds.json: " + std::string(uses), '"' + std::string(use.Name()) + '"');
    // The table leaves out the prefix "bgm_", which has to be added for the name to match the set.
    for (const Json& use : (*tables.music)["table"])
        if (use.Name() != "_") read("sound/music.json: table", "\"bgm_" + std::string(use.Name()) + '"');
    return faults;
});

}  // namespace
}  // namespace content
