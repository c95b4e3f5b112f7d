#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/actor/AnimationState.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/json/Json.h"
#include "engine/record/Record.h"

namespace game {

class IActor;

enum class TaskStatus : uint8_t { Running, Success, Failure };

/// What the tasks of one tree tell each other, by name.
struct TreeVariables {
    Dict<String, ActionTarget> targets;
    Dict<String, AnimationStateType> actions;
    Dict<String, float> numbers;
    Dict<String, String> texts;
};

/// One step of a mind: a question, answered at once, or something that it does over time. Its fields come from the tree's file.
class TreeTask {
public:
    virtual ~TreeTask() = default;
    virtual void Start(IActor&) {}
    virtual TaskStatus Update(IActor& body, float seconds) = 0;
    /// After success, failure, or when something else takes its place.
    virtual void End(IActor&) {}
    /// A question that leaves its answer in the variables. Asked again and again beside a running rule, it would change what that one
    /// works with.
    virtual bool WritesVariables() const { return false; }

    TreeVariables* variables = nullptr;
    const char* name = "";  // of its kind
    bool negated = false;   // questions only

    /// The kinds that files can name. Made as static objects beside the classes.
    struct Kind {
        const char* name;
        const engine::RecordType& type;
        std::unique_ptr<TreeTask> (*make)();
        Kind(const char* name, const engine::RecordType& type, std::unique_ptr<TreeTask> (*make)());
        static const Kind* Find(std::string_view name);
    };
};

#define TREE_TASK(C, ...)  \
    RECORD(C, __VA_ARGS__) \
    static const TreeTask::Kind C##Kind(#C, C::Type, []() -> std::unique_ptr<TreeTask> { return std::make_unique<C>(); });

/// A mind as data: a list of rules, tried from the top.
///
///     {"vars": {...}, "rules": [
///         {"use": "reserve"},                                    another file's rules
///         {"over": true, "if": ["ShouldEscape"], "do": [...]},   also tested while a later rule runs
///         {"if": [{"HasGroupAI": {"type": "Idle"}}], "while": ["!HasTarget"], "do": ["Idle"], "else": [...]},
///         {"rules": [...]}]}                                     never falls through to the next one
///
/// `if` is asked on entry, `while` in every tick too; `do` runs in turn. A failure goes on with the next rule at once, a success ends the
/// pass, and the next tick begins at the top.
class BehaviorTree {
public:
    /// Null for a name that no file has. Faults in a file are logged and left out.
    static std::unique_ptr<BehaviorTree> Create(const String& name);
    /// Reads trees by name. Set by whoever brings in the content.
    static inline Func<Ptr<const Json>(const String& name)> load;

    void Tick(IActor& body, float seconds);
    /// Ends whatever runs; the next tick begins at the top.
    void Restart(IActor& body);
    TreeVariables& Variables() { return variables; }
    const String& Name() const { return name; }  // of its file
    /// The task that runs, for those who build minds; empty between two ticks that found nothing to do.
    std::string_view Doing() const { return top.Doing(); }

private:
    struct Rule;
    struct RuleList {
        std::vector<std::unique_ptr<Rule>> rules;
        std::vector<size_t> over;  // which of them
        int running = -1;
        TaskStatus Tick(IActor& body, float seconds);
        void Abort(IActor& body);
        std::string_view Doing() const;
    };
    using Tasks = std::vector<std::unique_ptr<TreeTask>>;
    struct Rule {
        Tasks ifs, whiles, dos, elses;
        std::unique_ptr<RuleList> nested;
        int step = -1;        // of `dos`, or of `elses`
        bool failed = false;  // runs `elses`
        bool Asks(IActor& body, const Tasks& questions) const;
        bool Begin(IActor& body);
        TaskStatus Tick(IActor& body, float seconds);
        void Abort(IActor& body);
    };
    void Read(const Json& list, RuleList& rules);
    Tasks ReadTasks(const Json& list);

    String name = Empty;
    RuleList top;
    TreeVariables variables;
};

}  // namespace game
