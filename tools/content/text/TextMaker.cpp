/*
 * Gathers the game's words from several sources into one key/value table per language and writes
 * each as a localization file. The JSON files of the text folder come first, then the words of
 * layouts, lessons and plays, all appended to the same open writers, which are closed and written
 * at the very end. Caption files, character tables and the tutorial resource are written along the
 * way. The writers are matched to the languages by index, so both must keep the same order.
 */
#include <algorithm>
#include <filesystem>
#include <sstream>
#include <stdexcept>

#include "engine/json/Json.h"
#include "engine/text/TextLayout.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/layout/LayoutFiles.h"
#include "tools/content/play/Plays.h"
#include "tools/content/text/Lessons.h"

namespace content {
namespace {

using namespace engine;
namespace fs = std::filesystem;

/// The languages that texts are written in, with the codes by which the game asks for them.
constexpr struct {
    // `member` picks the words in the source JSON, `code` ends the name of a table file and `name`
    // that of a caption file. English must stay first, because `addAll` takes index 0 as English
    // and anything else as Korean.
    const char *member, *code, *name;
} Languages[] = {{"en", "en", "English"}, {"ko", "kr", "Korean"}};

std::vector<fs::path> Sources(const std::string& source) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(source + "/text"))
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    // A directory is iterated in no specified order; sorting keeps the order of rows the same on
    // every machine.
    std::sort(files.begin(), files.end());
    return files;
}

/// Characters from their ranges: "0020-007E 20AC".
std::string Characters(std::string_view ranges, std::string_view file) {
    std::string characters;
    std::istringstream in{std::string(ranges)};
    for (std::string word; in >> word;) {
        unsigned first = 0, last = 0;
        const int read = std::sscanf(word.c_str(), "%x-%x", &first, &last);
        if (read == 1) last = first;
        // A lone "20AC" reads one number and becomes a range of one, while "0041-0043" reads two
        // and gives A, B and C. Limiting `last` also limits `first`, and ensures that the loop
        // below ends before `c` could wrap.
        if (read < 1 || first > last || last > 0x10FFFF)
            throw std::runtime_error(std::string(file) + ": expected ranges of characters like 0020-007E, not " + word);
        for (uint32_t c = first; c <= last; ++c) AppendCharacter(characters, c);
    }
    return characters;
}

/// The words below a film, in a file for each language: "IntroVideoCaptionEnglish.json".
void WriteCaptions(const Json& captions, const std::string& output) {
    for (const auto& language : Languages) {
        JsonWriter lines("\n");
        lines.BeginList();
        for (const Json& line : captions) {
            lines.BeginObject().Name("playTime").Double(line["playTime"].Double()).Name("keepTime").Double(line["keepTime"].Double());
            lines.Name("text").Text(line[language.member].Text()).EndObject();
        }
        // The member name of the list within "captions" begins the file name, so
        // "IntroVideoCaption" gives one file ending in English and one in Korean.
        WriteFile(output + "/" + std::string(captions.Name()) + language.name + ".json", lines.EndList().Result());
    }
}

/// One table for each language, from all lists of texts; the tables of characters that players may use; and captions of films.
const Maker texts(
    "text", {"text", "layout", "lesson", "play", "look/places.json", "look/figures.json", "look/poses.json", "data/models.json"},
    [](const std::string& source, const std::string& output) {
        std::vector<JsonWriter> tables(std::size(Languages));
        for (JsonWriter& table : tables) table.BeginList();
        for (const fs::path& file : Sources(source)) {
            const Ptr<const Json> json = LoadJson(file.string());
            const auto add = [&](std::string_view key, const Json& text) {
                // A language without words for this text gets no row, so the tables can differ in
                // length.
                for (size_t i = 0; i < tables.size(); ++i)
                    if (const Json& words = text[Languages[i].member]; words.IsText())
                        tables[i].BeginObject().Name("key").Text(key).Name("value").Text(words.Text()).EndObject();
            };
            for (const Json& text : (*json)["texts"]) add(text["key"].Text(), text);
            for (const Json& captions : (*json)["captions"]) WriteCaptions(captions, output);
            // Files of one text each are also built in, under their names: terms can be read without the content network.
            for (const Json& text : (*json)["files"]) {
                // For "Validation/Names.txt" the key is "Names". Only the last folder is compared
                // below, and files from other folders end up as table rows alone.
                const fs::path name = std::string(text["file"].Text());
                add(name.stem().string(), text);
                if (name.parent_path().filename() != "Validation") continue;
                fs::create_directories(output + "/Validation");
                WriteFile(output + "/Validation/" + name.stem().string() + ".txt",
                          "\xEF\xBB\xBF" + std::string(Characters(text["content"].Text(), text["file"].Text())));
            }
        }
        std::vector<std::string> faults;  // the makers of templates tell them
        // Unlike `add`, this writes a row in every table, even when the words are empty.
        const auto addAll = [&tables](const std::vector<WrittenWords>& all) {
            for (const WrittenWords& words : all)
                for (size_t i = 0; i < tables.size(); ++i)
                    tables[i].BeginObject().Name("key").Text(words.key).Name("value").Text(i ? words.korean : words.english).EndObject();
        };
        addAll(LayoutFiles(source, faults).Words());

        // Faults of layouts must not remain here, or the check below would stop the build for them
        // as if they came from the lessons.
        faults.clear();
        const Lessons lessons(source, faults);
        if (!faults.empty()) throw std::runtime_error(faults[0]);
        addAll(lessons.Words());
        for (const auto& [name, play] : ReadPlays(source, faults)) addAll(play.words);
        fs::create_directories(output + "/Tutorial");
        WriteFile(output + "/Tutorial/TutorialResource.json", lessons.Json());

        // Closing the lists has to wait until every source has added its rows. An exception before
        // this point leaves the localization files unwritten, though captions and character tables
        // may already be on disk.
        for (size_t i = 0; i < tables.size(); ++i) {
            tables[i].EndList();
            WriteFile(output + "/localization_" + Languages[i].code + ".json", tables[i].Result());
        }
    });

}  // namespace
}  // namespace content
