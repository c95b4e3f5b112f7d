/*
 * Reads a mind from JSON and runs it tick by tick. Create fills the variables and then the rules,
 * and ReadTasks makes each task through the list of registered kinds and ties it to the variables
 * of its tree. While it runs, a rule list remembers which rule is at work, and that rule remembers
 * its step, so a tick resumes where the last one stopped. A success ends the pass, a failure lets
 * the list try its next rule. Abort clears these places and ends the task at work, in nested lists
 * too.
 */
#include "battle/rules/mind/BehaviorTree.h"

#include <cstring>

#include "battle/rules/actor/IActor.h"
#include "engine/base/Log.h"
#include "engine/record/RecordJson.h"

namespace game {

// A static inside a function exists as soon as somebody asks for it, so kinds can register from
// static objects in other source files, whatever order those are built in.
static std::vector<const TreeTask::Kind*>& Kinds() {
    static std::vector<const TreeTask::Kind*> kinds;
    return kinds;
}
TreeTask::Kind::Kind(const char* name, const engine::RecordType& type, std::unique_ptr<TreeTask> (*make)())
    : name(name), type(type), make(make) {
    Kinds().push_back(this);
}
const TreeTask::Kind* TreeTask::Kind::Find(std::string_view name) {
    for (const Kind* kind : Kinds())
        if (kind->name == name) return kind;
    return nullptr;
}

// ---- reading ----

std::unique_ptr<BehaviorTree> BehaviorTree::Create(const String& name) {
    const Ptr<const Json> json = load ? load(name) : nullptr;
    if (!json) return nullptr;
    auto tree = std::make_unique<BehaviorTree>();
    tree->name = name;
    for (const Json& value : (*json)["vars"]) {
        if (value.IsNumber()) tree->variables.numbers[value.Name()] = value.Float();
        else tree->variables.texts[value.Name()] = value.Text();
    }
    tree->Read((*json)["rules"], tree->top);
    return tree;
}

// An unknown task is logged and left out. Left out of `if` or `while`, it no longer holds its rule
// back; an empty list counts as fulfilled.
BehaviorTree::Tasks BehaviorTree::ReadTasks(const Json& list) {
    Tasks tasks;
    for (const Json& entry : list) {
        // "!HasTarget", or {"Idle": {"minTimeoutSec": "1"}}
        std::string_view name = entry.IsText() ? entry.Text() : entry[0].Name();
        const bool negated = name.starts_with('!');
        if (negated) name.remove_prefix(1);
        const TreeTask::Kind* kind = TreeTask::Kind::Find(name);
        if (!kind) {
            LogError("no mind knows the task " + String(name));
            continue;
        }
        auto task = kind->make();
        if (entry.IsObject()) {
            std::vector<JsonProblem> problems;
            // The record lies at the task's own address: tasks have one base.
            ReadJson(entry[0], kind->type, task.get(), &problems);
            for (const JsonProblem& problem : problems) LogError(String(name) + ": " + problem.where + ": " + problem.what);
        }
        // The tree lies on the heap from Create on, so this address stays good while its owner
        // passes it about.
        task->variables = &variables;
        task->name = kind->name;
        task->negated = negated;
        tasks.push_back(std::move(task));
    }
    return tasks;
}

// Rules brought in by `use` are appended to the same list, in place: they share its numbering, and
// their `over` competes with that of the file around them.
void BehaviorTree::Read(const Json& list, RuleList& rules) {
    for (const Json& entry : list) {
        if (entry.Has("use")) {
            const Ptr<const Json> shared = load(entry["use"].Text());
            if (shared) Read((*shared)["rules"], rules);
            else LogError("no mind has the rules " + String(entry["use"].Text()));
            continue;
        }
        Rule& rule = *rules.rules.emplace_back(std::make_unique<Rule>());
        // Indices are added in rising order, and Tick relies on that when it stops at the first
        // one not above the running rule.
        if (entry["over"].Bool()) rules.over.push_back(rules.rules.size() - 1);
        rule.ifs = ReadTasks(entry["if"]);
        rule.whiles = ReadTasks(entry["while"]);
        rule.dos = ReadTasks(entry["do"]);
        rule.elses = ReadTasks(entry["else"]);
        if (entry.Has("rules")) {
            rule.nested = std::make_unique<RuleList>();
            Read(entry["rules"], *rule.nested);
        }
    }
}

// ---- thinking ----

void BehaviorTree::Tick(IActor& body, float seconds) { top.Tick(body, seconds); }
void BehaviorTree::Restart(IActor& body) { top.Abort(body); }

void BehaviorTree::RuleList::Abort(IActor& body) {
    // The place is cleared before the task's End is called, so a call back into this list finds
    // nothing running.
    if (running >= 0) rules[size_t(std::exchange(running, -1))]->Abort(body);
}

std::string_view BehaviorTree::RuleList::Doing() const {
    if (running < 0) return {};
    const Rule& rule = *rules[size_t(running)];
    const Tasks& tasks = rule.failed ? rule.elses : rule.dos;
    if (size_t(rule.step) < tasks.size()) return tasks[size_t(rule.step)]->name;
    return rule.nested ? rule.nested->Doing() : std::string_view();
}

// With rule 3 running and `over` holding 0 and 5, only 0 is asked. If it agrees, 3 is aborted and
// the pass starts at 0; otherwise 3 goes on, and should it fail, 4 is tried in the same tick.
TaskStatus BehaviorTree::RuleList::Tick(IActor& body, float seconds) {
    size_t next = 0;
    if (running >= 0) {
        const size_t present = size_t(running);
        for (const size_t i : over) {
            if (i >= present) break;
            if (!rules[i]->Asks(body, rules[i]->ifs) || !rules[i]->Asks(body, rules[i]->whiles)) continue;
            Abort(body);
            next = i;
            break;
        }
        if (running >= 0) {
            const TaskStatus status = rules[present]->Tick(body, seconds);
            if (status == TaskStatus::Running) return status;
            running = -1;
            if (status == TaskStatus::Success) return status;
            next = present + 1;
        }
    }
    for (; next < rules.size(); ++next) {
        if (!rules[next]->Begin(body)) continue;
        // Set before the tick, so that a task that restarts the mind from within its Update finds
        // this rule and ends it.
        running = int(next);
        const TaskStatus status = rules[next]->Tick(body, seconds);
        if (status == TaskStatus::Running) return status;
        running = -1;
        if (status == TaskStatus::Success) return status;
    }
    return TaskStatus::Failure;
}

// Questions get no Start or End, just an Update of zero seconds. Anything but Success counts as
// no, which a negated question turns into yes.
bool BehaviorTree::Rule::Asks(IActor& body, const Tasks& questions) const {
    for (const auto& question : questions)
        if ((question->Update(body, 0) == TaskStatus::Success) == question->negated) return false;
    return true;
}

bool BehaviorTree::Rule::Begin(IActor& body) {
    if (!Asks(body, ifs) || !Asks(body, whiles)) return false;
    failed = false;
    step = 0;
    if (!dos.empty()) dos[0]->Start(body);
    return true;
}

void BehaviorTree::Rule::Abort(IActor& body) {
    const Tasks& tasks = failed ? elses : dos;
    if (step >= 0 && size_t(step) < tasks.size()) tasks[size_t(step)]->End(body);
    step = -1;
    if (nested) nested->Abort(body);
}

TaskStatus BehaviorTree::Rule::Tick(IActor& body, float seconds) {
    // `while` no longer matters once `else` has taken over.
    if (!failed && !Asks(body, whiles)) {
        Abort(body);
        return TaskStatus::Success;  // the next tick begins at the top
    }
    for (;;) {
        const Tasks& tasks = failed ? elses : dos;
        if (size_t(step) >= tasks.size()) break;
        const TaskStatus status = tasks[size_t(step)]->Update(body, seconds);
        if (status == TaskStatus::Running) return status;
        // Abort has already called End on the task and set the step to -1, which must not be used
        // as an index below.
        if (step < 0) return TaskStatus::Success;  // it restarted the mind
        tasks[size_t(step)]->End(body);
        if (status == TaskStatus::Failure) {
            if (failed || elses.empty()) {
                step = -1;
                return TaskStatus::Failure;
            }
            failed = true;
            step = 0;
        } else {
            ++step;
        }
        const Tasks& now = failed ? elses : dos;
        // The next task starts and is updated within the same tick, with the full seconds again,
        // until one of them needs time.
        if (size_t(step) < now.size()) now[size_t(step)]->Start(body);
    }
    // Even an `else` that went well reports failure, so the list goes on with the rule after this
    // one.
    if (failed) return TaskStatus::Failure;
    if (!nested) return TaskStatus::Success;
    // The step stays past the end of `do`, so later ticks come straight here. A nested failure is
    // turned into success, which keeps the outer list from trying its next rule.
    const TaskStatus status = nested->Tick(body, seconds);
    return status == TaskStatus::Running ? status : TaskStatus::Success;
}

}  // namespace game
