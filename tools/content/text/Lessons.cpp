/*
 * Turns each JSON file in the lesson folder into one record for the game. The constructor writes a
 * record piece by piece, with WriteStep adding the nodes of a step and handing back its words;
 * then it parses the result and lets the game's own TutorialData try it. Only what passes is kept,
 * and Json() joins those records into one list. Faults are collected per file, and the checker at
 * the end adds lines that are too long.
 */
#include "tools/content/text/Lessons.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/json/Json.h"
#include "screens/lesson/TutorialActions.h"
#include "tools/content/Command.h"

namespace content {
namespace {

namespace fs = std::filesystem;
using engine::JsonWriter;

void Fail(const Value& at, const std::string& what) { throw std::runtime_error(at.Place() + ": " + what); }

/// A node that costs the lesson nothing when it can't be done. `otherwise` writes what is done then, if anything.
template <class Write, class Otherwise = void (*)()>
void OrElse(JsonWriter& json, Write write, Otherwise otherwise = nullptr) {
    json.BeginObject().Name("actionType").Text("OrElse").Name("first");
    write();
    // Without a third argument Otherwise is a function pointer type, and this branch isn't
    // compiled. Lambdas have class types and take it; a plain function passed here would be
    // ignored, so hand over a lambda.
    if constexpr (!std::is_pointer_v<Otherwise>) {
        json.Name("otherwise");
        otherwise();
    }
    json.EndObject();
}

// Only the key goes into the message, not the words. The default corner is bottom left, and the
// marks say what differs from bottom right: "right" writes none, "top" writes both Left and Top,
// "top right" writes Top alone.
void Talk(JsonWriter& json, const Value& step, const std::string& key, bool points) {
    json.BeginObject().Name("actionType").Text("Talk").Name("msgs").BeginList();
    const std::string side = step["side"].Text();
    const std::string corner = std::string(side.ends_with("right") ? "" : "<Left>") + (side.starts_with("top") ? "<Top>" : "");
    json.Text(corner + "<$" + key + ">" + (points ? "<Points>" : ""));
    json.EndList().EndObject();
}

/// What one step says, under keys that begin with `key`, and its nodes.
std::vector<WrittenWords> WriteStep(JsonWriter& json, const Value& step, const std::string& key) {
    // Members are looked up by name, so a misspelt one would otherwise be passed over in silence.
    // "if" and "unless" belong here too, though the constructor has dealt with them before it
    // calls WriteStep.
    static const std::set<std::string> known{"if",        "unless", "does",       "says",      "side", "pointsAt",
                                             "otherwise", "gives",  "celebrates", "refreshes", "aside"};
    for (const Value& member : step.items)
        if (!known.contains(member.name)) Fail(member, "a step knows no \"" + member.name + "\"");
    std::vector<WrittenWords> words;
    // Checks the pair of words, notes it under the key and returns that key for the node. Call it
    // once for each text: whoever says the same words again uses the key directly, or they would
    // be listed twice.
    const auto keyOf = [&](const char* name, const std::string& as) {
        if (!WrittenWords::Are(step[name])) Fail(step[name], "expected the words in two languages");
        words.emplace_back(step[name]).key = as;
        return as;
    };
    for (const Value& node : step["does"].items) {
        if (node["actionType"].Text() == "CallMethod" && !game::Tutorial::CanCall(node["method"].Text()))
            Fail(node["method"], "no screen does that for a lesson, which would end here");
        // While a lesson runs, touches reach only what it points at: a first evening once stood still on its first road.
        if (node["actionType"].Text() == "WaitForEvent" && node["reqEventType"].Text() != "Touch")
            Fail(node, "waits for what only a touch can bring, and lets none through");
        // Each node is wrapped by itself, so one that can't be done doesn't take the following
        // ones with it.
        OrElse(json, [&] { json.Raw(node.ToJson()); });
    }
    if (step.Has("says")) Talk(json, step, keyOf("says", key), step.Has("pointsAt"));
    if (step.Has("pointsAt")) {
        // Copies the members of "pointsAt" as they are behind the action type, so the lesson file
        // uses the game's own names for them.
        const auto point = [&] {
            json.BeginObject().Name("actionType").Text("ShowGuide");
            for (const Value& each : step["pointsAt"].items) json.Name(each.name).Raw(each.ToJson());
            json.EndObject();
        };
        // Words that stay beside a pointer would vanish with it: they are said again, for somebody to read.
        if (step.Has("otherwise"))
            OrElse(json, point, [&] {
                // It is about the page with what is pointed at: whoever was called away on his way there reads nothing of it.
                const std::string target = step["pointsAt"]["targetVar"].Text();
                // The page is everything up to and including the first "View": "CampView.SetOut"
                // has it at 4, which gives "Camp" and "View", so "CampView".
                const size_t end = target.find("View");
                if (end == target.npos) Fail(step["pointsAt"], "\"otherwise\" needs a page that is pointed at");
                const std::string page = target.substr(0, end) + "View";
                json.BeginObject().Name("actionType").Text("Branch").Name("cond");
                json.BeginObject().Name("actionType").Text("Cond").Name("condType").Text("CurView").Name("condVar").Text(page).EndObject();
                json.Name("ifThen");
                Talk(json, step, keyOf("otherwise", key + "_otherwise"), false);
                json.Name("elseThen").Null().EndObject();
            });
        else if (step.Has("says")) OrElse(json, point, [&] { Talk(json, step, key, false); });
        else OrElse(json, point);
    }
    if (step.Has("aside")) {
        const std::string aside = keyOf("aside", key);
        OrElse(json, [&] {
            // With "gives" the words and the gift share one Reward node; without it they are a
            // plain Aside.
            json.BeginObject().Name("actionType").Text(step.Has("gives") ? "Reward" : "Aside").Name("says").Text(aside);
            if (step.Has("gives")) json.Name("rewardAchievementId").Raw(step["gives"].ToJson());
            json.EndObject();
        });
    }
    // Without an aside the gift gets a node of its own. With one, "gives" is already in the node
    // above and would be written twice.
    for (const char* gift : {"gives", "celebrates"})
        if (step.Has(gift) && !step.Has("aside"))
            OrElse(json, [&] {
                json.BeginObject().Name("actionType").Text("Reward").Name("rewardAchievementId").Raw(step[gift].ToJson());
                // True for "gives", false for "celebrates". The string_view makes this a
                // comparison of letters; two char pointers would compare addresses.
                json.Name("suppressRewardPopup").Bool(gift == std::string_view("gives")).EndObject();
            });
    if (step.Has("refreshes"))
        OrElse(json,
               [&] { json.BeginObject().Name("actionType").Text("Refresh").Name("target").Raw(step["refreshes"].ToJson()).EndObject(); });
    return words;
}

/// A quest is completed once, and a deed rewarded once: whoever leaves at that moment, or is taught something else, would never get what
/// such a lesson gives.
bool ComesOnce(const Value& lesson) {
    const auto& starts = lesson["startOn"].items;
    // One start of another kind is enough to make this false, since the lesson can then begin in
    // another way. The test for an empty list is needed because all_of is true when there is
    // nothing to look at.
    return !starts.empty() && std::ranges::all_of(starts, [](const Value& start) {
        const auto kind = start["condType"].Text();
        return kind == "OnCompleteQuest" || kind == "OnGotAchievementReward";
    });
}

}  // namespace

Lessons::Lessons(const std::string& source, std::vector<std::string>& faults) {
    const std::string folder = source + "/lesson";
    // A directory is listed in no particular order. The sorted set gives the records the same
    // order on each run.
    std::set<fs::path> files;
    if (fs::exists(folder))
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.path().extension() == ".json") files.insert(entry.path());
    for (const fs::path& file : files) {
        // A fault ends only this file: it is noted, and the loop goes on with the next one, so a
        // single run reports on all of them.
        try {
            const std::string id = file.stem().string();
            const Value lesson = Value::Load(file.string(), "lesson/" + file.filename().string());
            std::vector<WrittenWords> own;
            JsonWriter json(" ");
            json.BeginObject().Name("id").Text(id);
            for (const char* name : {"startOn", "repetitive", "skippable", "cond"})
                if (lesson.Has(name)) json.Name(name).Raw(lesson[name].ToJson());
            json.Name("action").BeginObject().Name("actionType").Text("Sequence").Name("actions").BeginList();
            for (size_t i = 0; i < lesson["steps"].items.size(); ++i) {
                const Value& step = lesson["steps"].items[i];
                if ((step.Has("gives") || step.Has("celebrates")) && ComesOnce(lesson))
                    Fail(step, "whoever misses the only moment of this lesson never gets what it gives: it needs another one");
                // If a step has both, "if" is taken and "unless" has no effect.
                const char* when = step.Has("if") ? "if" : step.Has("unless") ? "unless" : nullptr;
                if (when) {
                    json.BeginObject().Name("actionType").Text("Branch").Name("cond").Raw(step[when].ToJson());
                    // The condition isn't negated for "unless": the step moves to the other arm,
                    // and the arm that is left gets null. The sequence opened here is closed
                    // behind WriteStep, under the same test of `when`.
                    json.Name(when == std::string_view("if") ? "elseThen" : "ifThen").Null();
                    json.Name(when == std::string_view("if") ? "ifThen" : "elseThen");
                    json.BeginObject().Name("actionType").Text("Sequence").Name("actions").BeginList();
                }
                // Steps count from 1, so the second step of camp.json speaks under "Text_camp_2".
                // A step put in between shifts the keys of those behind it.
                const auto words = WriteStep(json, step, "Text_" + id + "_" + std::to_string(i + 1));
                own.insert(own.end(), words.begin(), words.end());
                if (when) json.EndList().EndObject().EndObject();
            }
            json.EndList().EndObject();
            if (lesson.Has("doneBy")) {
                json.Name("doneBy").Raw(lesson["doneBy"].ToJson());
                json.Name("inPassing").BeginObject().Name("actionType").Text("Sequence").Name("actions").BeginList();
                const auto words = WriteStep(json, lesson["then"], "Text_" + id + "_done");
                own.insert(own.end(), words.begin(), words.end());
                json.EndList().EndObject();
            }
            json.EndObject();
            engine::String error;
            const auto record = engine::Json::Parse(json.Result(), &error);
            if (!record) throw std::runtime_error(std::string(error));
            // The result isn't kept; this only tries whether the game accepts the record. The
            // inner catch adds the lesson's place to a message that knows nothing of the source
            // file.
            try {
                game::TutorialData::Create(*record);
            } catch (const std::exception& fault) {
                Fail(lesson, fault.what());
            }
            // Both lists grow only here, after all that can fail for the lesson, so a faulty file
            // leaves neither a record nor words behind.
            records.push_back(json.Take());
            words.insert(words.end(), own.begin(), own.end());
        } catch (const std::exception& fault) {
            faults.push_back(fault.what());
        }
    }
}

std::string Lessons::Json() const {
    JsonWriter json("\n");
    json.BeginList();
    // The records are finished JSON, so they go in raw; as text they would be quoted.
    for (const std::string& record : records) json.Raw(record);
    return json.EndList().Take();
}

namespace {

const Checker check("lessons", [](const std::string& source) {
    std::vector<std::string> faults;
    const Lessons lessons(source, faults);
    // Exactly 90 still passes. Length16 is asked because std::string counts bytes, and a Korean
    // syllable takes three of them in UTF-8.
    constexpr size_t Longest = 90;
    for (const WrittenWords& line : lessons.Words())
        for (const std::string& text : {line.english, line.korean})
            if (engine::String(text).Length16() > Longest)
                faults.push_back(line.key + ": longer than " + std::to_string(Longest) + " letters");
    return faults;
});

}  // namespace
}  // namespace content
