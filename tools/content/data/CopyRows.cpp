/*
 * Copies the rows of one creature or one road lamp in the content's JSON files and gives the copy
 * free numbers and names. Files are handled as lines of text: RowFile finds a row by how it
 * begins, Changed swaps whole words in it, and the copy goes in behind another row. CopyCreature
 * and NewLamp first work out a list of changes, then apply it file by file, with the texts after
 * the data. A row number is a position among a file's lines, so it goes stale once lines are
 * inserted above it. Edits stay in memory until Save.
 */
#include "tools/content/data/CopyRows.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <numbers>
#include <stdexcept>

#include "core/FileUtil.h"
#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/JsonText.h"
#include "tools/content/WriteFile.h"
#include "tools/content/data/Story.h"

namespace content {
namespace {

namespace fs = std::filesystem;
using engine::Json;
using engine::Ptr;

using Changes = std::vector<std::pair<std::string, std::string>>;

// The underscore is no word sign, so 10001 is found within ActorName_10001. The cast is needed
// because isalnum is undefined for negative chars, which bytes beyond ASCII can be.
bool IsWordSign(char c) { return std::isalnum(static_cast<unsigned char>(c)); }

/// Whole words only: 111 stays in 1112.
std::string Changed(std::string text, const Changes& changes) {
    // Changes run in order, each on the result of those before it, so callers put the more
    // particular ones first. `from` must not be empty, as its first and last signs are read.
    for (const auto& [from, to] : changes)
        for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + 1)) {
            const size_t end = at + from.size();
            // A neighbour counts only on a side where `from` itself has a letter or digit. One
            // that begins and ends with a quotation mark matches wherever it stands.
            if ((at > 0 && IsWordSign(from.front()) && IsWordSign(text[at - 1])) ||
                (end < text.size() && IsWordSign(from.back()) && IsWordSign(text[end])))
                continue;
            text.replace(at, from.size(), to);
            // Goes on behind the inserted text, so a `to` that contains its `from` isn't changed
            // again. Three signs put in at 5 move `at` to 7, and the loop's own step searches from
            // 8.
            at += std::max<size_t>(to.size(), 1) - 1;
        }
    return text;
}

std::vector<std::string> LinesOf(std::string_view text) {
    std::vector<std::string> lines;
    for (size_t at = 0; at < text.size();) {
        // Without another line break the rest of the text is the last line. A break at the very
        // end adds no empty line: "a\nb" and "a\nb\n" both give two.
        const size_t end = std::min(text.find('\n', at), text.size());
        lines.emplace_back(text.substr(at, end - at));
        at = end + 1;
    }
    return lines;
}

/// A file as its authors see it: every row begins a line, and lines that stand further in belong to it, as does the bracket that ends it.
class RowFile {
public:
    // The folder decides about the format: content/data/models.json counts as formatted,
    // content/look/figures.json doesn't.
    explicit RowFile(const std::string& path) : path(path), isFormatted(fs::path(path).parent_path().filename() == "data") {
        const std::optional<std::string> text = game::ReadFile(path);
        if (!text) throw std::runtime_error(path + " can't be read");
        lines = LinesOf(*text);
    }

    /// The first row that begins so; -1: none does.
    int Find(const std::string& begin) const {
        for (size_t i = 0; i < lines.size(); ++i) {
            // A cheap test on the row's first line alone, before InLine joins the others. A row
            // that opens with a bare { passes it, and its next lines then decide whether it really
            // begins with {"name": "...", "uid": and so on.
            const std::string_view line = std::string_view(lines[i]).substr(Indent(i), begin.size());
            if (begin.starts_with(line) && InLine(i, begin.size()).starts_with(begin)) return int(i);
        }
        return -1;
    }
    // For rows that have to exist. It throws rather than hand on -1, which would become a huge
    // index once cast to size_t.
    int Need(const std::string& begin) const {
        const int found = Find(begin);
        if (found < 0) throw std::runtime_error(path + " has no row " + begin);
        return found;
    }
    /// The row as a value. One with a name comes as its object's only member.
    Ptr<const Json> Parsed(int row) const {
        std::string text;
        for (size_t i = size_t(row); i < End(size_t(row)); ++i) text += lines[i];
        if (text.ends_with(',')) text.pop_back();
        engine::String error;
        // A row such as "111": {...} is no JSON value by itself, so it gets braces around it, and
        // callers reach its content through begin(). The joined text still has its indent, which
        // is why the first sign is looked up behind it.
        const Ptr<const Json> json = Json::Parse(text[Indent(size_t(row))] == '"' ? "{" + text + "}" : text, &error);
        if (!json) throw std::runtime_error(path + ":" + std::to_string(row + 1) + ": " + error);
        return json;
    }
    /// Also the rows within others. Each comes as if it stood in a single line, or at least its beginning.
    void ForEach(const std::function<void(int row, const std::string& line)>& visit) const {
        // Longer rows may arrive cut, so a visitor can rely only on what stands within the first
        // 400 signs.
        constexpr size_t Beginning = 400;
        for (size_t i = 0; i < lines.size(); ++i)
            if (!IsEnd(i)) visit(int(i), InLine(i, Beginning));
    }

    // Right after a Copy or Add behind `row`, this is the first line of the new row. Loops use it
    // to put several copies one after another.
    int Next(int row) const { return int(End(size_t(row))); }

    /// Puts a changed copy of one row behind another.
    CopiedRow Copy(int row, int behind, const Changes& changes, std::string says) {
        std::vector<std::string> copy(lines.begin() + row, lines.begin() + ptrdiff_t(End(size_t(row))));
        // Each line is changed by itself, so a `from` that runs across a line break finds nothing.
        for (std::string& line : copy) line = Changed(line, changes);
        return Add(std::move(copy), behind, std::move(says));
    }
    CopiedRow Add(std::vector<std::string> rows, int behind, std::string says) {
        const size_t at = End(size_t(behind));
        // Formatted files get the new row laid out afresh at the indent of its neighbour.
        // Elsewhere the lines keep the breaks and indents they were copied with.
        if (isFormatted) {
            std::string text;
            for (const std::string& line : rows) text += line;
            if (text.ends_with(',')) text.pop_back();
            rows = LinesOf(FormatRow(text, Indent(size_t(behind))));
        }
        // Keeps the commas of the list right. Behind a last row, that row gains a comma and the
        // new one goes without; in the middle, the new row must end with one.
        const bool isLast = !lines[at - 1].ends_with(',');  // of its list
        if (isLast) lines[at - 1] += ',';
        if (isLast && rows.back().ends_with(',')) rows.back().pop_back();
        if (!isLast && !rows.back().ends_with(',')) rows.back() += ',';
        lines.insert(lines.begin() + ptrdiff_t(at), rows.begin(), rows.end());
        // Counted from 1, as editors do. The number is right at this moment; a later insertion
        // further up in the same file would shift it.
        return {path + ":" + std::to_string(at + 1), std::move(says)};
    }
    void Save() const {
        std::string text;
        // The saved file ends with a line break, even if the one that was read did not.
        for (const std::string& line : lines) text += line + "\n";
        WriteFile(path, text);
    }

private:
    // A line with nothing but spaces has its whole length as indent, so that substr and append
    // stay in range.
    size_t Indent(size_t line) const { return std::min(lines[line].find_first_not_of(' '), lines[line].size()); }
    bool IsEnd(size_t line) const { return lines[line].find_first_of("]}", Indent(line)) == Indent(line); }
    size_t End(size_t row) const {
        size_t end = row + 1;
        while (end < lines.size() && Indent(end) > Indent(row)) ++end;
        return end > row + 1 && end < lines.size() && IsEnd(end) ? end + 1 : end;
    }
    /// A row without its line breaks, or at least its first signs.
    std::string InLine(size_t row, size_t signs = std::string::npos) const {
        std::string text = lines[row].substr(Indent(row));
        // The space after a comma gives broken rows the spelling of one-line rows, so that the
        // same beginnings match both. End is looked for only when the first line is too short,
        // which spares a scan on long lines.
        for (size_t i = row + 1, end = text.size() < signs ? End(row) : 0; i < end && text.size() < signs; ++i)
            text.append(text.ends_with(',') ? " " : "").append(lines[i], Indent(i));
        return text;
    }
    std::string path;
    bool isFormatted;  // by FormatRows; words and figures have lines as their authors like them
    // Without their line breaks. Row numbers are indexes into this.
    std::vector<std::string> lines;
};

// The quotation marks and colon make the number complete: the beginning for 111 doesn't match the
// row of 1112.
std::string Row(int number) { return "\"" + std::to_string(number) + "\": "; }

/// Copies all words whose keys `isWanted` wants, each behind the one it comes from.
void CopyTexts(const std::string& source, const std::function<bool(std::string_view key)>& isWanted, const Changes& changes,
               std::vector<CopiedRow>& copied) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(source + "/text")) files.push_back(entry.path());
    // A directory is listed in no particular order; sorting makes the copied rows come out the
    // same way each time.
    std::ranges::sort(files);
    for (const fs::path& path : files) {
        RowFile file(path.string());
        std::vector<int> rows;
        constexpr std::string_view Key = R"({"key": ")";
        file.ForEach([&](int row, const std::string& line) {
            if (line.starts_with(Key) && isWanted(std::string_view(line).substr(Key.size(), line.find('"', Key.size()) - Key.size())))
                rows.push_back(row);
        });
        // Files without a wanted key aren't written at all.
        if (rows.empty()) continue;
        // Together behind the last, in their order.
        int behind = rows.back();
        // The copies go in below the last wanted row, so the numbers gathered in `rows` stay right
        // throughout.
        for (const int row : rows) {
            const std::string key((*file.Parsed(row))["key"].Text());
            copied.push_back(file.Copy(row, behind, changes, "the words " + Changed(key, changes)));
            behind = file.Next(behind);
        }
        file.Save();
    }
}

int NumberAtEnd(std::string_view name) {
    size_t at = name.size();
    while (at > 0 && std::isdigit(static_cast<unsigned char>(name[at - 1]))) --at;
    // from_chars leaves this at 0 if the name has no digits at its end or they don't fit an int.
    // "Stage12" gives 12.
    int number = 0;
    std::from_chars(name.data() + at, name.data() + name.size(), number);
    return number;
}
std::string WithoutNumber(std::string name) {
    while (!name.empty() && std::isdigit(static_cast<unsigned char>(name.back()))) name.pop_back();
    return name;
}

/// The next name and number that nobody has.
int NextFree(int number, const std::function<bool(int)>& isTaken) {
    // Counts up before the first test, so the given number itself is never the answer: from 12,
    // with 13 taken, it comes to 14.
    do ++number;
    while (isTaken(number));
    return number;
}

}  // namespace

// Changes five files in memory and saves them together, then writes the actions and the texts. A
// row that turns out to be missing before the saves leaves the content as it was.
std::vector<CopiedRow> CopyCreature(const std::string& source, int type, const std::string& name, const std::string& korean) {
    constexpr int FirstCreature = 10000, SkillsOfOne = 1000;
    if (type < FirstCreature) throw std::runtime_error(std::to_string(type) + " is no creature: heroes have far more rows");
    if (name.empty()) throw std::runtime_error("a creature needs a name");
    RowFile actors(source + "/data/ActorBalanceData.json"), skills(source + "/data/SkillBalanceData.json"),
        models(source + "/data/models.json"), index(source + "/data/skills-index.json"), figures(source + "/look/figures.json");

    const int actor = actors.Need(Row(type));
    const Ptr<const Json> parsed = actors.Parsed(actor);
    const Json& race = *parsed->begin();
    const std::string model(race["modelName"].Text());
    const int modelRow = models.Need("\"" + model + "\": ");
    const Ptr<const Json> parsedModel = models.Parsed(modelRow);
    const std::string figure((*parsedModel->begin())["figure"].Text());

    const int number = NextFree(type, [&](int n) {
        bool isTaken = actors.Find(Row(n)) >= 0 || figures.Find(Row(n)) >= 0;
        // Skills carry their creature's number and three more digits. For 10001 the beginning is
        // "10001, six signs with its quotation mark, so the closing mark of "10001005" must stand
        // at 9. A number is also taken if such skills exist without a creature.
        const std::string skill = "\"" + std::to_string(n);
        skills.ForEach([&](int, const std::string& line) { isTaken |= line.starts_with(skill) && line.find('"', 1) == skill.size() + 3; });
        return isTaken;
    });
    std::string newModel;
    // Keeps letters and digits in lower case: "Fire Wolf 2" becomes firewolf2. A name without any
    // such signs falls back to "creature" and the number, and a model name already in use gets the
    // number at its end.
    for (const char c : name)
        if (IsWordSign(c)) newModel += char(std::tolower(static_cast<unsigned char>(c)));
    if (newModel.empty()) newModel = "creature" + std::to_string(number);
    if (models.Find("\"" + newModel + "\": ") >= 0) newModel += std::to_string(number);

    Changes changes{{model, newModel}, {std::to_string(type), std::to_string(number)}};
    std::vector<int> ownSkills;
    // Only skills within the creature's own thousand are copied: 10001005 / 1000 is 10001. Others
    // in the list keep their numbers, so the copy shares them.
    for (const Json& skill : race["actorSkillList"])
        if (const int own = skill["skillType"].Int(); own / SkillsOfOne == type) ownSkills.push_back(own);
    // The last three digits stay: 10001005 becomes 10002005. The change of the type alone wouldn't
    // reach it, as 10001 is no whole word there.
    for (const int skill : ownSkills)
        changes.emplace_back(std::to_string(skill), std::to_string(number * SkillsOfOne + skill % SkillsOfOne));

    std::vector<CopiedRow> copied{actors.Copy(actor, actor, changes, "race " + std::to_string(number) + ": its role, strength and skills")};
    if (const int row = index.Find(Row(type)); row >= 0) copied.push_back(index.Copy(row, row, changes, "which skills have pictures"));
    if (!ownSkills.empty()) {
        int behind = skills.Need(Row(ownSkills.back())), sign = index.Find(Row(ownSkills.back()));
        for (const int skill : ownSkills) {
            // Looked up anew for each skill, since earlier copies may have moved its row.
            copied.push_back(skills.Copy(skills.Need(Row(skill)), behind, changes, "what its skill does"));
            behind = skills.Next(behind);
            if (const int row = index.Find(Row(skill)); row >= 0) {
                copied.push_back(index.Copy(row, sign, changes, "the skill's picture"));
                sign = index.Next(sign);
            }
        }
    }

    Changes ofModel = changes;
    std::string races;
    for (const Json& other : (*parsedModel->begin())["races"]) races += (races.empty() ? "" : ", ") + std::to_string(other.Int());
    // These two must come before the general changes, which would alter the number in the old list
    // and leave nothing to match. So [10001, 10005] becomes [10002], and the copied model belongs
    // to the new creature alone.
    ofModel.insert(ofModel.begin(), {"\"races\": [" + races + "]", "\"races\": [" + std::to_string(number) + "]"});
    ofModel.insert(ofModel.begin(), {"\"figure\": \"" + figure + "\"", "\"figure\": \"" + std::to_string(number) + "\""});
    copied.push_back(models.Copy(modelRow, modelRow, ofModel, "its movements"));

    const std::string oldName = "ActorName_" + std::to_string(type);
    Changes ofWords = changes, ofFigure = changes;
    for (const auto& entry : fs::directory_iterator(source + "/text")) {
        const RowFile texts(entry.path().string());
        const int row = texts.Find(R"({"key": ")" + oldName + "\"");
        if (row < 0) continue;
        const Ptr<const Json> words = texts.Parsed(row);
        // With its quotation marks a name matches only as a complete value, not as a word within
        // some sentence.
        const auto quoted = [](std::string_view text) { return "\"" + std::string(text) + "\""; };
        for (Changes* all : {&ofWords, &ofFigure}) {
            all->emplace_back(quoted((*words)["en"].Text()), quoted(name));
            // Without a Korean name the copy keeps the Korean words of the old creature.
            if (!korean.empty()) all->emplace_back(quoted((*words)["ko"].Text()), quoted(korean));
        }
    }
    const int figureRow = figures.Need("\"" + figure + "\": ");
    // First again: a figure may be called like the model or the type, and the general changes
    // would then rename its key before this one could find it.
    ofFigure.insert(ofFigure.begin(), {"\"" + figure + "\"", "\"" + std::to_string(number) + "\""});
    copied.push_back(figures.Copy(figureRow, figureRow, ofFigure, "its figure, shape by shape"));
    for (const RowFile* file : {&actors, &skills, &models, &index, &figures}) file->Save();

    const std::string actions = source + "/actiondata/", moves = actions + newModel + ".json";
    // A model without a file of its own here is passed over. The new file is named after the new
    // model.
    if (const std::optional<std::string> own = game::ReadFile(actions + model + ".json")) {
        WriteFile(moves, FormatRows(Changed(*own, changes)));
        copied.push_back({moves, "when its blows land, and how they sound"});
    }
    CopyTexts(source, [&](std::string_view key) {
        // The number at the end of a key tells whose words they are, so ActorName_10001 belongs to
        // type 10001.
        const int of = NumberAtEnd(key);
        return (key.starts_with("Actor") && of == type) ||
               (key.starts_with("Skill") && std::ranges::find(ownSkills, of) != ownSkills.end());
    }, ofWords, copied);
    return copied;
}

namespace {

/// Lamps of one field, as their story has them, and a new one behind the last.
class NewLamp {
public:
    // Does the checks and choices, and writes nothing: both lamps must have a point and an entity,
    // and `last` must end its field. Names, quest and place are settled here, before Copy changes
    // any rows.
    NewLamp(const std::string& source, const std::string& lamp, const std::string& last)
        : source(source),
          story(source + "/data/AdventureCoreData.json"),
          stages(source + "/data/StageBalanceData.json"),
          lamp(lamp),
          last(last) {
        for (const std::string& name : {lamp, last})
            if (PointOf(name) < 0 || EntityOf(name) < 0) throw std::runtime_error("the road has no lamp " + name);
        from = story.Parsed(PointOf(lamp));
        before = story.Parsed(PointOf(last));
        MustBeLast();
        oldQuest = QuestOf(lamp), lastQuest = QuestOf(last);
        name = WithoutNumber(last);
        // The lambda tries numbers behind the bare stem, because += appends only after NextFree
        // has returned. "Stage12" thus leads to "Stage13", or to the next one that has no point.
        name += std::to_string(NextFree(NumberAtEnd(last), [&](int n) { return PointOf(name + std::to_string(n)) >= 0; }));
        newQuest = WithoutNumber(lastQuest);
        newQuest +=
            std::to_string(NextFree(NumberAtEnd(lastQuest), [&](int n) { return RowNamed("questId", newQuest + std::to_string(n)) >= 0; }));
        names = {{lamp, name}, {oldQuest, newQuest}};
        ChoosePlace();
    }

    // Meant for one call, as it inserts rows and moves its list out. CopyPoint settles uid and
    // stage for CopyBattle and CopyWords, and CopyEntity gathers the talks that CopyWords needs.
    std::vector<CopiedRow> Copy() {
        // From the file's beginning to its end: each keeps the line that is told.
        CopyPoint();
        AddQuest();
        CopyEntity(lamp, name, std::max(EntityOf(last), EntityOf(Prowler(last))), last, "the lamp on the road, and what happens at it");
        // Goes behind the new lamp's entity, which exists only since the line before.
        CopyEntity(Prowler(lamp), Prowler(name), EntityOf(name), Prowler(last), "who prowls around it until it burns");
        story.Save();
        CopyBattle();
        CopyWords();
        RememberStoryIds(source);
        copied.push_back({source + "/data/adventure-ids.json", "the numbers of all this, which stay from now on"});
        return std::move(copied);
    }

private:
    // ---- what stands in the story ----

    int RowNamed(const char* id, const std::string& wanted) const {
        // The name has to be the second member, right after the number. Unlike Find, this returns
        // the last row that matches.
        const std::string begin = "{\"" + std::string(id) + "\": ", called = ", \"name\": \"" + wanted + "\"";
        int found = -1;
        story.ForEach([&](int row, const std::string& line) {
            if (line.starts_with(begin) && line.compare(line.find(','), called.size(), called) == 0) found = row;
        });
        return found;
    }
    int EntityOf(const std::string& wanted) const { return RowNamed("staticEntityId", wanted); }
    int PointOf(const std::string& wanted) const { return story.Find("{\"name\": \"" + wanted + "\", \"uid\": "); }
    static std::string Prowler(std::string of) {
        const size_t at = of.find("Stage");
        // Stage12 gives Prowler12. A name without "Stage" gives one that is not expected to exist,
        // and CopyEntity then does nothing.
        return at == of.npos ? of + " has none" : of.replace(at, 5, "Prowler");
    }
    /// The one that lights it.
    std::string QuestOf(const std::string& wanted) const {
        const Ptr<const Json> own = story.Parsed(EntityOf(wanted));
        for (const Json& look : (*own)["appearances"])
            for (const Json& condition : look["conditions"])
                if (condition["type"].Text() == "FromQuestCompleted") return std::string(condition["refQuestId"].Text());
        throw std::runtime_error("no quest lights " + wanted);
    }
    int NextId(const char* id, int number) const {
        // The comma ends the number, so 12 isn't taken for 120.
        return NextFree(number, [&](int n) { return story.Find("{\"" + std::string(id) + "\": " + std::to_string(n) + ",") >= 0; });
    }

    /// Others know lamps by their place in the order of their field: only its end is free.
    void MustBeLast() const {
        story.ForEach([&](int row, const std::string& line) {
            // Sorts rows out by their text first, so that only points of the road are parsed.
            if (!line.starts_with("{\"name\": ") || line.find("\"pointType\": \"Field\"") == line.npos) return;
            const Ptr<const Json> other = story.Parsed(row);
            if ((*other)["areaId"].Int() == (*before)["areaId"].Int() && (*other)["openOrder"].Int() > (*before)["openOrder"].Int())
                throw std::runtime_error(last + " isn't the last lamp of its field: " + std::string((*other)["name"].Text()) +
                                         " comes later");
        });
    }

    /// Near the last one, where nobody stands.
    void ChoosePlace() {
        std::vector<std::pair<double, double>> taken;
        story.ForEach([&](int row, const std::string& line) {
            if (!line.starts_with("{\"staticEntityId\": ")) return;
            const Ptr<const Json> other = story.Parsed(row);
            for (const Json& place : (*other)["locations"])
                if (place["areaId"].Int() == (*before)["areaId"].Int()) taken.emplace_back(place["x"].Double(), place["z"].Double());
        });
        constexpr double Edge = 4, Width = 64, Apart = 4, Nearest = 6;
        constexpr int Directions = 12, Circles = 8;
        for (int i = 0; i < Directions * Circles; ++i) {
            // Twelve directions, 30 degrees apart, on circles of 6 to 13, the nearest first. The
            // whole-number division picks the circle: i = 15 gives distance 7 and 90 degrees, so z
            // grows by 7 and x stays.
            const double distance = Nearest + i / Directions, angle = i % Directions * 2 * std::numbers::pi / Directions;
            x = std::round((*before)["x"].Double() + distance * std::cos(angle));
            // A point's y is the z of the entities.
            z = std::round((*before)["y"].Double() + distance * std::sin(angle));
            const bool isFree =
                std::min(x, z) >= Edge && std::max(x, z) <= Width - Edge &&
                std::ranges::none_of(taken, [&](const auto& other) { return std::hypot(other.first - x, other.second - z) < Apart; });
            if (isFree) return;
        }
        throw std::runtime_error("there is no room around " + last);
    }

    // ---- its rows ----

    static std::string Said(const char* member, double value) {
        char text[64];
        // Changes are matched as text, so the file must write the old value with one decimal too:
        // 12 is looked for as 12.0.
        std::snprintf(text, sizeof text, "\"%s\": %.1f", member, value);
        return text;
    }
    // The argument's type picks the spelling: Int() leads here and gives 12, Double() leads to the
    // one above and gives 12.0.
    static std::string Said(const char* member, int value) { return "\"" + std::string(member) + "\": " + std::to_string(value); }

    void CopyEntity(const std::string& old, const std::string& wanted, int behind, const std::string& numberedAfter, const char* says) {
        const int row = EntityOf(old);
        // No error: a lamp may have nobody prowling around it.
        if (row < 0) return;
        const int neighbour = EntityOf(numberedAfter);
        // The new number counts on from the entity it follows by name; if that doesn't exist, from
        // the row it is put behind.
        const Ptr<const Json> own = story.Parsed(row), numbered = story.Parsed(neighbour < 0 ? behind : neighbour);
        const Json& location = (*own)["locations"][0];
        Changes changes = names;
        changes.emplace_back(old, wanted);
        changes.emplace_back(Said("staticEntityId", (*own)["staticEntityId"].Int()),
                             Said("staticEntityId", NextId("staticEntityId", (*numbered)["staticEntityId"].Int())));
        changes.emplace_back(Said("areaId", location["areaId"].Int()), Said("areaId", (*before)["areaId"].Int()));
        // Keeps the distance to the lamp's point. With the old point at 20, an entity at 23 and
        // the new point at 40, the copy stands at 43.
        changes.emplace_back(Said("x", location["x"].Double()), Said("x", x + location["x"].Double() - (*from)["x"].Double()));
        changes.emplace_back(Said("z", location["z"].Double()), Said("z", z + location["z"].Double() - (*from)["y"].Double()));
        // What is said there has words of its own, which somebody will write anew.
        const std::string of = Chapter(oldQuest), now = Chapter(newQuest);
        for (const Json& behavior : (*own)["behaviors"])
            for (const Json& action : behavior["actions"])
                for (const Json& speech : action["speechDatas"])
                    if (std::string key(speech["textKey"].Text()); key.find(of) != key.npos) {
                        talks.emplace_back(key, Changed(key, {{of, now}}));
                        // Kept in `talks` as well, so that CopyWords copies the very keys this row
                        // now names.
                        changes.push_back(talks.back());
                    }
        copied.push_back(story.Copy(row, behind, changes, says));
    }
    /// "_1_14_" of MainQuest_1_14.
    static std::string Chapter(const std::string& quest) { return quest.substr(quest.find('_')) + "_"; }

    void AddQuest() {
        const int row = RowNamed("questId", lastQuest);
        const int id = NextId("questId", (*story.Parsed(row))["questId"].Int());
        // Built from nothing but number and name, in the order RowNamed looks for.
        copied.push_back(story.Add({"{" + Said("questId", id) + ", \"name\": \"" + newQuest + "\"}"}, row,
                                   "the quest that lights it, after " + lastQuest));
    }

    void CopyPoint() {
        uid = NextFree((*before)["uid"].Int(), [&](int n) {
            bool isTaken = false;
            story.ForEach([&](int, const std::string& line) { isTaken |= line.find("\"uid\": " + std::to_string(n) + ",") != line.npos; });
            return isTaken;
        });
        // Looks for a whole ten without any stage. After stageId 1121 it tries 113, which is free
        // if none of 1130 to 1139 has a row.
        stage = NextFree((*before)["stageId"].Int() / StagesOfOne, [&](int n) {
            bool isTaken = false;
            for (int i = 0; i < StagesOfOne; ++i) isTaken |= stages.Find(Row(n * StagesOfOne + i)) >= 0;
            return isTaken;
        });
        Changes changes = names;
        const int oldStage = (*from)["stageId"].Int();
        changes.emplace_back(Said("uid", (*from)["uid"].Int()), Said("uid", uid));
        changes.emplace_back(Said("areaId", (*from)["areaId"].Int()), Said("areaId", (*before)["areaId"].Int()));
        changes.emplace_back(Said("stageId", oldStage), Said("stageId", stage * StagesOfOne + oldStage % StagesOfOne));
        // One beyond the last, which MustBeLast has shown to be the end of the field.
        changes.emplace_back(Said("openOrder", (*from)["openOrder"].Int()), Said("openOrder", (*before)["openOrder"].Int() + 1));
        changes.emplace_back(Said("x", (*from)["x"].Double()), Said("x", x));
        changes.emplace_back(Said("y", (*from)["y"].Double()), Said("y", z));
        copied.push_back(story.Copy(PointOf(lamp), PointOf(last), changes, "where it stands, its battle, and that battle's scene"));
    }

    void CopyBattle() {
        // Rounds down to the first number of the ten: 1123 becomes 1120.
        const int old = (*from)["stageId"].Int() / StagesOfOne * StagesOfOne,
                  lastOnes = (*before)["stageId"].Int() / StagesOfOne * StagesOfOne;
        int behind = -1;
        for (int i = 0; i < StagesOfOne; ++i) behind = std::max(behind, stages.Find(Row(lastOnes + i)));
        for (int i = 0; i < StagesOfOne; ++i)
            if (const int row = stages.Find(Row(old + i)); row >= 0) {
                // The last digit stays, so 1103 becomes 1133 if the new stage is 113. Numbers
                // without a row are skipped.
                copied.push_back(stages.Copy(row, behind, {{std::to_string(old + i), std::to_string(stage * StagesOfOne + i)}},
                                             "who comes in its battle, and what is won"));
                behind = stages.Next(behind);
            }
        stages.Save();
    }

    void CopyWords() {
        Changes words = names;
        words.emplace_back("WorldPointName_" + std::to_string((*from)["uid"].Int()), "WorldPointName_" + std::to_string(uid));
        words.insert(words.end(), talks.begin(), talks.end());
        const auto isOurs = [&](std::string_view key) {
            // A key must equal one of the old names completely; the same list then renames it in
            // the copy.
            return std::ranges::any_of(words, [&](const auto& change) { return change.first == key; });
        };
        CopyTexts(source, isOurs, words, copied);
    }

    static constexpr int StagesOfOne = 10;  // numbers that belong to one battle: the first time, and harder ones
    const std::string source;
    RowFile story, stages;
    const std::string lamp, last;
    // Parsed before the first insertion, so they keep the old values while rows move.
    Ptr<const Json> from, before;  // their points
    std::string name, oldQuest, lastQuest, newQuest;
    double x = 0, z = 0;
    // Set by CopyPoint. `stage` counts in tens: 113 stands for 1130 to 1139.
    int uid = 0, stage = 0;
    Changes names, talks;
    std::vector<CopiedRow> copied;
};

}  // namespace

std::vector<CopiedRow> CopyLamp(const std::string& source, const std::string& lamp, const std::string& after) {
    return NewLamp(source, lamp, after).Copy();
}

namespace {

const Command copyRows("copy", "creature TYPE NAME [KOREAN] | lamp NAME after LAST",
                       "writes all rows of another creature, or of another lamp on the road, under free numbers", [](Arguments arguments) {
                           std::vector<CopiedRow> copied;
                           const std::string source = "content", what = arguments.empty() ? "" : arguments[0];
                           if (what == "creature" && (arguments.size() == 3 || arguments.size() == 4))
                               copied = CopyCreature(source, std::atoi(arguments[1].c_str()), arguments[2],
                                                     arguments.size() == 4 ? arguments[3] : std::string());
                           else if (what == "lamp" && arguments.size() == 4 && arguments[2] == "after")
                               copied = CopyLamp(source, arguments[1], arguments[3]);
                           else throw std::runtime_error("expected: creature TYPE NAME [KOREAN], or: lamp NAME after LAST");
                           for (const CopiedRow& row : copied) std::printf("%s  %s\n", row.place.c_str(), row.says.c_str());
                           return 0;
                       });

}  // namespace
}  // namespace content
