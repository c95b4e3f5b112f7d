/*
 * Turns the lists of sounds and music into the JSON tables that give a clip for each use. The
 * maker at the end loads the lists once and hands them to one writer, whose Write methods each
 * fill a JsonWriter of their own and save one table. Many lists go from a clip to its uses while
 * the tables go from a use to its clip; ForEachUse and ForEachWord do that turn, and PathOf makes
 * the paths.
 */
#include <algorithm>
#include <map>
#include <stdexcept>

#include "data/ItemRecords.h"
#include "engine/record/Type.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/sound/Layers.h"

namespace content {
namespace {

using engine::JsonWriter;

/// The tables by which the game chooses sounds, from the lists that stand beside the sounds and scores themselves.
class TableWriter {
public:
    // Only references are kept, so the lists and the folder's string must outlive the writer; a
    // temporary string for the folder would dangle.
    TableWriter(const SoundTables& t, const std::string& f) : tables(t), folder(f) {}

    void WriteUi() {
        JsonWriter out("\n");
        out.BeginObject().Name("datas").BeginList();
        ForEachUse((*tables.sounds)["ui"], [&](const std::string& clip, std::string_view type) {
            out.BeginObject().Name("type").Text(type).Name("audioClipPath").Text(PathOf("Ui", clip)).EndObject();
        });
        out.EndList().Name("categoryDatas").BeginList();
        ForEachUse((*tables.sounds)["voices"], [&](const std::string& clip, std::string_view category) {
            out.BeginObject().Name("category").Text(category).Name("ids").BeginList().Int(1).EndList();
            out.Name("audioClipPaths").BeginList().Text(PathOf("Ui", clip)).EndList().EndObject();
        });
        Save("UISoundTable", out.EndList().EndObject());
    }

    void WriteBattle() {
        const Json& battle = (*tables.sounds)["battle"];
        JsonWriter out("\n");
        // Writes one object with a sound's clips and nothing before it, so the caller must be
        // inside a list or have just written a member's name. A sound that isn't in the list
        // throws.
        const auto takes = [&](std::string_view name) {
            const Json& sound = (*tables.sounds)["sounds"][name];
            if (!sound.IsObject()) throw std::runtime_error("battle table: no sound \"" + std::string(name) + '"');
            out.BeginObject();
            WriteTakes(out, "clipsPath", "Battle", std::string(name), sound);
            out.EndObject();
        };
        out.BeginObject().Name("impactSounds").BeginList();
        for (const Json& name : battle["impact"]) takes(name.Text());
        out.EndList();
        // Text members keep their names in the table. The impact list isn't a text, so it isn't
        // written a second time here.
        for (const Json& member : battle)
            if (member.IsText() && member.Name() != "_") {
                out.Name(member.Name());
                takes(member.Text());
            }
        out.Name("takes").BeginList();
        // A sound without the member counts as a single take and stays out.
        for (const Json& sound : (*tables.sounds)["sounds"])
            if ((sound.Name().starts_with("battle_") || sound.Name().starts_with("sfx_")) && sound["takes"].Int(1) > 1) takes(sound.Name());
        out.EndList();
        Save("BattleSoundTable", out.EndObject());
    }

    /// Each hero's three gestures, with all their takes. They have no words, so they don't lie among the voices of a language.
    void WriteVoices(const Json& races) {
        const struct {
            const char *type, *gesture;
        } gestures[] = {{"SelectActorDefault", "_pick"}, {"SelectActorOfBattle", "_lead"}, {"ActorLevelUp", "_grow"}};
        JsonWriter out("\n");
        out.BeginObject().Name("configs").BeginList();
        for (const Json& race : races)
            for (const auto& [type, gesture] : gestures) {
                // For the modelName "wolf" the first gesture is voice_wolf_pick. A race without
                // that sound just gets no row, while a missing battle sound throws.
                const std::string clip = "voice_" + std::string(race["modelName"].Text()) + gesture;
                const Json& sound = (*tables.sounds)["sounds"][clip];
                if (!sound.IsObject()) continue;
                out.BeginObject().Name("race").Int(race["type"].Int()).Name("type").Text(type);
                WriteTakes(out, "audioClipPaths", "Actor", clip, sound);
                out.EndObject();
            }
        Save("ActorVoiceTable", out.EndList().EndObject());
    }

    /// Every thing has the sound of its shape, or of its kind.
    void WriteThings(const Json& items) {
        const Json& things = (*tables.sounds)["things"];
        // Checks that the sound exists before giving its path, so a misspelt clip stops the run
        // instead of reaching the table.
        const auto path = [&](std::string_view clip) {
            if (!(*tables.sounds)["sounds"].Has(clip)) throw std::runtime_error("things: no sound \"" + std::string(clip) + '"');
            return PathOf("Ui", std::string(clip));
        };
        JsonWriter out("\n");
        out.BeginObject().Name("itemSoundTypeDatas").BeginList();
        for (const Json& row : things["rows"]) {
            out.BeginObject().Name("itemSoundType").Text(row["type"].Text());
            for (const char* kind : {"clickPath", "equipPath", "unequipPath"}) out.Name(kind).Text(path(row["clip"].Text()));
            out.EndObject();
        }
        out.EndList().Name("itemSoundDatas").BeginList();
        const auto types = TypesOfThings(things["rows"]);
        for (const Json& item : items) {
            // The shape is asked first, and the kind only if no row claims that shape; a thing
            // with neither gets NoSound.
            auto type = types.find({true, item["shapeType"].Int()});
            if (type == types.end()) type = types.find({false, item["kindType"].Int()});
            out.BeginObject().Name("itemType").Int(item["itemType"].Int());
            out.Name("itemSoundType").Text(type == types.end() ? "NoSound" : type->second).EndObject();
        }
        Save("ItemSoundTable", out.EndList().Name("defaultAudioClipPath").Text(path(things["other"].Text())).EndObject());
    }

    /// One clip a category, which follows itself. "Category/3" is the category's for hero 3 alone.
    void WriteBackground(const char* name, const char* group, const char* prefix, const Json& uses) {
        JsonWriter out("\n");
        std::string byDefault;
        const auto row = [&](const std::string& path, std::string_view category, int subType) {
            out.BeginObject().Name("categoryType").Text(category).Name("subType").Int(subType);
            out.Name("audioClipPaths").BeginList().Text(path).EndList().Name("audioClipVolumes").BeginList().Float(1).EndList();
            out.Name("loopType").Text("LoopCurOne").EndObject();
        };
        out.BeginObject().Name("datas").BeginList();
        ForEachUse(uses, [&](const std::string& clip, std::string_view category) {
            // What is heard before the first download has "Login" in its path.
            const bool login = category.starts_with("LoginView");
            // The prefix stays whatever the folder: with "bgm_", a clip "hall" becomes
            // Sound/BGM/bgm_hall, or Sound/Login/bgm_hall for a login category.
            const std::string path = PathOf(login ? "Login" : group, prefix + clip);
            const size_t slash = category.find('/');
            // "Field/3" gives 3 and "Field" gives -1, for no single hero. Without a slash the
            // substr below takes the whole name, as npos means up to the end. Text after the slash
            // that doesn't begin with a number makes stoi throw.
            const int hero = slash == category.npos ? -1 : std::stoi(std::string(category.substr(slash + 1)));
            row(path, category.substr(0, slash), hero);
            if (login) row(path, category, Korean);
            // The default clip has its row among the datas as well and is written again as
            // defaultData below. "Default/3" doesn't count, and of several clips the last one
            // wins.
            if (category == "Default") byDefault = path;
        });
        out.EndList();
        if (!byDefault.empty()) {
            out.Name("defaultData");
            row(byDefault, "Default", -1);
        }
        Save(name, out.EndObject());
    }

private:
    using TypesByLook = std::map<std::pair<bool, int32_t>, std::string_view>;  // by shape (true) or kind, and its number

    // Maps each shape or kind in the "of" words to its row's sound type. The map holds views of
    // the type names, so the lists must stay loaded while it is used.
    static TypesByLook TypesOfThings(const Json& rows) {
        TypesByLook types;
        for (const Json& row : rows)
            ForEachWord(row["of"].Text(), [&](const std::string& word) {
                int32_t number = 0;
                // The null pointer only carries the enum's type, to pick the right names. A word
                // that is both a shape and a kind counts as a shape.
                const bool isShape = EnumNames(static_cast<const game::ItemShapeType*>(nullptr))->Parse(word, number);
                if (!isShape && !EnumNames(static_cast<const game::ItemKindType*>(nullptr))->Parse(word, number))
                    throw std::runtime_error("things: no shape or kind is called \"" + word + '"');
                // The flag in the key keeps shape 5 apart from kind 5. emplace doesn't overwrite,
                // so the first row that names a shape or kind keeps it.
                types.emplace(std::pair(isShape, number), row["type"].Text());
            });
        return types;
    }

    static constexpr int Korean = 23;  // players of that language are greeted by a row of their own

    // The first take has the bare name and the others count from 2: a clip "hit" with 3 takes
    // gives hit, hit_2 and hit_3.
    static void WriteTakes(JsonWriter& out, const char* member, const char* group, const std::string& clip, const Json& sound) {
        out.Name(member).BeginList().Text(PathOf(group, clip));
        for (int take = 2; take <= sound["takes"].Int(1); ++take) out.Text(PathOf(group, clip + "_" + std::to_string(take)));
        out.EndList();
    }
    static std::string PathOf(const char* group, const std::string& clip) { return std::string("Sound/") + group + "/" + clip; }

    /// Members are clips, with the names of their uses in one text.
    template <class F>
    void ForEachUse(const Json& lists, F&& use) const {
        // The word is a string made for this call, so `use` may not keep a view of it.
        for (const Json& list : lists)
            if (list.Name() != "_") ForEachWord(list.Text(), [&](const std::string& word) { use(std::string(list.Name()), word); });
    }
    template <class F>
    static void ForEachWord(std::string_view text, F&& use) {
        for (size_t at = 0; at < text.size();) {
            // A last word without a space behind it ends at the text's size, and the step past it
            // ends the loop. Two spaces in a row give an empty piece, which is skipped.
            const size_t end = std::min(text.find(' ', at), text.size());
            if (end > at) use(std::string(text.substr(at, end - at)));
            at = end + 1;
        }
    }

    void Save(const char* name, const JsonWriter& json) const { WriteFile(folder + "/" + name + ".json", json.Result() + '\n'); }

    const SoundTables& tables;
    const std::string& folder;
};

const Maker maker("soundtable", {"sound", "data/ItemBalanceData.json", "data/ActorBalanceData.json"},
                  [](const std::string& source, const std::string& output) {
                      const SoundTables tables = SoundTables::Load(source + "/sound");
                      TableWriter writer(tables, output);
                      writer.WriteUi();
                      writer.WriteBattle();
                      const engine::Ptr<const Json> items = LoadJson(source + "/data/ItemBalanceData.json");
                      writer.WriteThings((*items)["itemDataMap"]);
                      const engine::Ptr<const Json> actors = LoadJson(source + "/data/ActorBalanceData.json");
                      writer.WriteVoices((*actors)["raceDataMap"]);
                      writer.WriteBackground("MusicTable", "BGM", "bgm_", (*tables.music)["table"]);
                      writer.WriteBackground("AmbienceTable", "Amb", "", (*tables.sounds)["ambience"]);
                  });

}  // namespace
}  // namespace content
