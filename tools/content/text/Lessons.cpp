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

/// Another node with a member of `value`, under that name.
void Node(JsonWriter& json, const char* type, const Value& value, const char* member = nullptr) {
    json.BeginObject().Name("actionType").Text(type);
    if (member) json.Name(member).Raw(value.ToJson());
    else
        for (const Value& each : value.items) json.Name(each.name).Raw(each.ToJson());
    json.EndObject();
}

void Fail(const Value& at, const std::string& what) { throw std::runtime_error(at.Place() + ": " + what); }

}  // namespace

Lessons::Lessons(const std::string& source, std::vector<std::string>& faults) {
    const std::string folder = source + "/lesson";
    std::set<fs::path> files;
    if (fs::exists(folder))
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.path().extension() == ".json") files.insert(entry.path());
    const std::set<std::string> known{"does", "says", "side", "pointsAt", "gives", "celebrates", "refreshes"};
    for (const fs::path& file : files) {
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
                for (const Value& member : step.items)
                    if (!known.contains(member.name)) Fail(member, "a step knows no \"" + member.name + "\"");
                for (const Value& node : step["does"].items) {
                    if (node["actionType"].Text() == "CallMethod" && !game::Tutorial::CanCall(node["method"].Text()))
                        Fail(node["method"], "no screen does that for a lesson, which would end here");
                    json.Raw(node.ToJson());
                }
                if (const Value& says = step["says"]; !says.IsNull()) {
                    if (!WrittenWords::Are(says)) Fail(says, "expected the words in two languages");
                    WrittenWords line(says);
                    line.key = "Text_" + id + "_" + std::to_string(i + 1);
                    json.BeginObject().Name("actionType").Text("Talk").Name("msgs").BeginList();
                    json.Text((step["side"].Text() == "right" ? "<$" : "<Left><$") + line.key + ">" +
                              (step.Has("pointsAt") ? "<Points>" : ""));
                    json.EndList().EndObject();
                    own.push_back(std::move(line));
                }
                if (step.Has("pointsAt")) Node(json, "ShowGuide", step["pointsAt"]);
                for (const char* gift : {"gives", "celebrates"}) {
                    if (!step.Has(gift)) continue;
                    json.BeginObject().Name("actionType").Text("Reward").Name("rewardAchievementId").Raw(step[gift].ToJson());
                    json.Name("suppressRewardPopup").Bool(gift == std::string_view("gives")).EndObject();
                }
                if (step.Has("refreshes")) Node(json, "Refresh", step["refreshes"], "target");
            }
            json.EndList().EndObject().EndObject();
            engine::String error;
            const auto record = engine::Json::Parse(json.Result(), &error);
            if (!record) throw std::runtime_error(std::string(error));
            try {
                game::TutorialData::Create(*record);
            } catch (const std::exception& fault) {
                Fail(lesson, fault.what());
            }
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
    for (const std::string& record : records) json.Raw(record);
    return json.EndList().Take();
}

namespace {

const Checker check("lessons", [](const std::string& source) {
    std::vector<std::string> faults;
    const Lessons lessons(source, faults);
    constexpr size_t Longest = 90;
    for (const WrittenWords& line : lessons.Words())
        for (const std::string& text : {line.english, line.korean})
            if (engine::String(text).Length16() > Longest)
                faults.push_back(line.key + ": longer than " + std::to_string(Longest) + " letters");
    return faults;
});

}  // namespace
}  // namespace content
