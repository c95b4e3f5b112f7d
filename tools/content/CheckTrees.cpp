/*
 * Checks the behaviour trees in the sources. For each file of the tree folder the checker loads
 * the Json and lets a TreeReader go down its rules: ReadRules calls itself for nested rules and
 * hands the tasks to ReadTask, which tries them against the task kinds that the game itself
 * registers. What doesn't fit is added to one shared list, with the file in front, and in most
 * cases reading goes on behind it.
 */
#include <filesystem>

#include "battle/rules/mind/BehaviorTree.h"
#include "engine/record/RecordJson.h"
#include "tools/content/Command.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;

/// Walks over one tree and names what no mind would understand.
struct TreeReader {
    std::string folder, file;
    std::vector<std::string>& faults;

    void Fault(const std::string& what) { faults.push_back(file + ": " + what); }

    // A task is "Name", or {"Name": {fields}}; a question may have '!' in front. `isAskedOften`
    // says that the task is asked again while its rule runs.
    void ReadTask(const Json& entry, bool isQuestion, bool isAskedOften) {
        if (!entry.IsText() && (!entry.IsObject() || entry.size() != 1)) return Fault("a task is a name, or a name with its fields");
        std::string_view name = entry.IsText() ? entry.Text() : entry[0].Name();
        if (name.starts_with('!')) {
            if (!isQuestion) Fault(std::string(name) + ": only questions can be negated");
            // Taken off even after the fault, so that the name and fields behind it are still
            // checked.
            name.remove_prefix(1);
        }
        const game::TreeTask::Kind* kind = game::TreeTask::Kind::Find(name);
        if (!kind) return Fault("there is no task " + std::string(name));
        // A real task is made because WritesVariables is asked of an object, and because ReadJson
        // needs somewhere to put the fields. It is thrown away at the end.
        const auto task = kind->make();
        if (isAskedOften && task->WritesVariables())
            Fault(std::string(name) + ": it writes variables, so it can't be asked while a rule runs");
        if (entry.IsText()) return;
        std::vector<JsonProblem> problems;
        ReadJson(entry[0], kind->type, task.get(), &problems);
        for (const JsonProblem& problem : problems) Fault(std::string(name) + "." + problem.where + ": " + problem.what);
    }

    void ReadRules(const Json& rules) {
        if (!rules.IsList()) return Fault("rules are a list");
        for (const Json& rule : rules)
            for (const Json& part : rule) {
                const std::string_view name = part.Name();
                if (name == "rules") ReadRules(part);
                else if (name == "use") {
                    // Just asks whether the file is there. The rules in it aren't followed, so
                    // trees that use each other can't send this into a circle.
                    if (!fs::exists(folder + "/" + std::string(part.Text()) + ".json"))
                        Fault("there are no rules " + std::string(part.Text()));
                } else if (name == "if" || name == "while" || name == "do" || name == "else") {
                    // "while" is always asked again, "if" only when its rule also has "over" set
                    // to true. Parts may stand in any order, so "over" is looked up in the rule
                    // instead of being awaited.
                    const bool isAskedOften = name == "while" || (name == "if" && rule["over"].Bool());
                    for (const Json& task : part) ReadTask(task, name == "if" || name == "while", isAskedOften);
                } else if (name != "over" && name != "//") {
                    Fault("a rule has no part " + std::string(name));
                }
            }
    }
};

const Checker check("trees", [](const std::string& source) {
    std::vector<std::string> faults;
    for (const auto& entry : fs::directory_iterator(source + "/tree")) {
        const std::string file = entry.path().string();
        String error;
        const Ptr<const Json> tree = Json::Load(file.c_str(), &error);
        if (tree) TreeReader{source + "/tree", file, faults}.ReadRules((*tree)["rules"]);
        else faults.push_back(std::string(error));
    }
    return faults;
});

}  // namespace
}  // namespace content
