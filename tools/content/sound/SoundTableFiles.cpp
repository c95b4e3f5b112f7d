#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "tools/content/Command.h"
#include "tools/content/sound/Layers.h"

namespace content {
namespace {

using engine::JsonWriter;

/// The tables by which the game chooses sounds, from the lists that stand beside the sounds and scores themselves.
class TableWriter {
public:
    TableWriter(const SoundTables& t, const std::string& f) : tables(t), folder(f) {}

    void WriteUi() {
        JsonWriter out("\n");
        out.BeginObject().Name("datas").BeginList();
        ForEachUse((*tables.sounds)["ui"], [&](const std::string& clip, std::string_view type) {
            out.BeginObject().Name("type").Text(type).Name("audioClipPath").Text(PathOf("Ui", clip)).EndObject();
        });
        Save("UISoundTable", out.EndList().EndObject());
    }

    void WriteBattle() {
        const Json& battle = (*tables.sounds)["battle"];
        JsonWriter out("\n");
        const auto takes = [&](std::string_view name) {
            const Json& sound = (*tables.sounds)["sounds"][name];
            if (!sound.IsObject()) throw std::runtime_error("battle table: no sound \"" + std::string(name) + '"');
            out.BeginObject().Name("clipsPath").BeginList().Text(PathOf("Battle", std::string(name)));
            for (int take = 2; take <= sound["takes"].Int(1); ++take)
                out.Text(PathOf("Battle", std::string(name) + "_" + std::to_string(take)));
            out.EndList().EndObject();
        };
        out.BeginObject().Name("impactSounds").BeginList();
        for (const Json& name : battle["impact"]) takes(name.Text());
        out.EndList();
        for (const Json& member : battle)
            if (member.IsText() && member.Name() != "_") {
                out.Name(member.Name());
                takes(member.Text());
            }
        Save("BattleSoundTable", out.EndObject());
    }

    /// One clip a category, which follows itself.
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
            const std::string path = PathOf(login ? "Login" : group, prefix + clip);
            row(path, category, -1);
            if (login) row(path, category, Korean);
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
    static constexpr int Korean = 23;  // players of that language are greeted by a row of their own

    std::string PathOf(const char* group, const std::string& clip) const { return std::string("Sound/") + group + "/" + clip; }

    /// Members are clips, with the names of their uses in one text.
    template <class F>
    void ForEachUse(const Json& lists, F&& use) const {
        for (const Json& list : lists) {
            if (list.Name() == "_") continue;
            const std::string_view text = list.Text();
            for (size_t at = 0; at < text.size();) {
                const size_t end = std::min(text.find(' ', at), text.size());
                if (end > at) use(std::string(list.Name()), text.substr(at, end - at));
                at = end + 1;
            }
        }
    }

    void Save(const char* name, const JsonWriter& json) const {
        std::ofstream file(folder + "/" + name + ".json");
        file << json.Result() << '\n';
        if (!file) throw std::runtime_error(folder + "/" + name + ".json: can't be written");
    }

    const SoundTables& tables;
    const std::string& folder;
};

const Maker maker("soundtable", {"sound"}, [](const std::string& source, const std::string& output) {
    const SoundTables tables = SoundTables::Load(source + "/sound");
    TableWriter writer(tables, output);
    writer.WriteUi();
    writer.WriteBattle();
    writer.WriteBackground("MusicTable", "BGM", "bgm_", (*tables.music)["table"]);
    writer.WriteBackground("AmbienceTable", "Amb", "", (*tables.sounds)["ambience"]);
});

}  // namespace
}  // namespace content
