/*
 * Makes tables for the game: copies the JSON files of the table folder unchanged, then fills four
 * sound tables from sounds.json and music.json. Each of the four is built as a typed record, so
 * Named can check the uses against their enums, and Write turns the record into JSON by its type
 * description. An unknown use or a failed write throws, and tables written before it stay in the
 * output.
 */
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "data/tables/SoundTables.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace game;

Ptr<const Json> Load(const std::string& path) {
    String error;
    if (Ptr<const Json> json = Json::Load(path, &error)) return json;
    throw std::runtime_error(error);
}

// The words are views of the given text, which must outlive them. Spaces in a row give no empty
// words.
std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    while (!text.empty()) {
        const size_t end = std::min(text.find(' '), text.size());
        if (end > 0) words.push_back(text.substr(0, end));
        // remove_prefix may not go past the end: when only "b" is left of "a b", 1 is removed and
        // not 2.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return words;
}

template <class E>
E Named(std::string_view name) {
    int32_t value = 0;
    const EnumType& names = *EnumNames(static_cast<const E*>(nullptr));
    if (!names.Parse(name, value)) throw std::runtime_error(std::string(names.name) + " has no \"" + std::string(name) + "\"");
    return E(value);
}

/// "clip": "Category Category ...": one endless clip for each category.
void AddRows(BackgroundSoundRows& table, const Json& clips, const std::string& prefix) {
    table.datas = Empty;
    for (const Json& clip : clips) {
        if (clip.Name() == "_") continue;
        // One row serves all categories of a clip: only categoryType changes between the copies.
        BackgroundSoundConfig row;
        row.audioClipPaths = {String(prefix + std::string(clip.Name()))};
        row.audioClipVolumes = {1.0f};
        row.loopType = SoundLoopType::LoopCurOne;
        for (const std::string_view name : Words(clip.Text())) {
            row.categoryType = Named<SoundCategoryType>(name);
            // The default goes only into defaultData, not into the list; if several clips claim
            // it, the last one stays.
            if (name == "Default") table.defaultData = row;
            else table.datas.push_back(row);
        }
    }
}

/// A sound's name stands for all its takes.
BattleSoundConfig Takes(const Json& sounds, std::string_view name) {
    BattleSoundConfig config;
    config.clipsPath = {String(name)};
    // A sound "hit" with 3 takes adds hit_2 and hit_3 behind the bare name.
    for (int32_t take = 2; take <= sounds[name]["takes"].Int(1); ++take)
        config.clipsPath.push_back(std::string(name) + "_" + std::to_string(take));
    return config;
}

template <class T>
void Write(const T& table, const std::string& output) {
    JsonWriter json("\n");
    WriteJson(json, T::Type, &table, true);
    std::ofstream file(output + "/" + T::AssetName + ".json", std::ios::binary);
    // The flush brings out write errors here, as the stream's destructor would swallow them; a
    // file that didn't open fails the same test.
    if (!(file << json.Result() << '\n').flush()) throw std::runtime_error(output + ": can't be written");
}

void MakeTables(const std::string& source, const std::string& output) {
    // copy_file throws if the target exists, so the output must not hold these names yet.
    for (const auto& entry : std::filesystem::directory_iterator(source + "/table"))
        if (entry.path().extension() == ".json")
            std::filesystem::copy_file(entry.path(), std::filesystem::path(output) / entry.path().filename());

    // These pointers keep the lists alive for the references taken below.
    const Ptr<const Json> sounds = Load(source + "/sound/sounds.json"), music = Load(source + "/sound/music.json");

    UISoundTable interface;
    for (const Json& clip : (*sounds)["ui"]) {
        if (clip.Name() == "_") continue;
        for (const std::string_view name : Words(clip.Text())) {
            UISoundConfig row;
            row.type = Named<UISoundType>(name);
            row.audioClipPath = clip.Name();
            interface.datas.push_back(row);
        }
    }
    Write(interface, output);

    const Json &battle = (*sounds)["battle"], &all = (*sounds)["sounds"];
    BattleSoundTable hits;
    for (const Json& name : battle["impact"]) hits.impactSounds.push_back(Takes(all, name.Text()));
    hits.playerDamageSound = Takes(all, battle["playerDamageSound"].Text());
    hits.missSound = Takes(all, battle["missSound"].Text());
    hits.enemyCriticalDamageSound = Takes(all, battle["enemyCriticalDamageSound"].Text());
    hits.playerCriticalDamageSound = Takes(all, battle["playerCriticalDamageSound"].Text());
    hits.playerBossDamageSound = Takes(all, battle["playerBossDamageSound"].Text());
    hits.chessResurrectionSound = Takes(all, battle["chessResurrectionSound"].Text());
    Write(hits, output);

    MusicTable tunes;
    AddRows(tunes, (*music)["table"], "bgm_");
    Write(tunes, output);
    AmbienceTable ambience;
    AddRows(ambience, (*sounds)["ambience"], "");
    Write(ambience, output);
}

const Maker tables("table", {"table", "sound"}, MakeTables);

}  // namespace
}  // namespace content
