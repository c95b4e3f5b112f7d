#pragma once

#include <memory>
#include <optional>

#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/object/Ref.h"
#include "engine/record/Type.h"
#include "screens/lesson/TutorialTypes.h"

namespace engine {
class Json;
}

namespace game {

struct TeamSchema;

namespace Tutorial {

enum class ActionStatus : int32_t { Failure, Success, Running };

/// One step of a lesson, or one question about the account: a node of the trees that a lesson is made of.
///
/// A node that has finished stays so until it is initialised anew; trees live as long as the lessons, and every run uses them again.
class Action : public Living {
public:
    using Visitor = Func<bool(Action&)>;  // true: seen enough

    /// By its "actionType". Null for null; throws for a kind that there is not, and for what a kind misses.
    static std::unique_ptr<Action> Create(const Json& json);

    void Init();
    /// One step. What isn't initialised yet is so first; what has finished does nothing.
    void Update();
    /// The next step initialises it.
    void Rearm() { alreadyInit = false; }

    ActionStatus Status() const { return status; }
    void SetStatus(ActionStatus value) { status = value; }
    bool HasFinished() const { return alreadyInit && status != ActionStatus::Running; }

    /// This one, then all below it, in order.
    bool ForEachAction(const Visitor& visit) { return visit(*this) || ForEachChildren(visit); }
    virtual bool ForEachChildren(const Visitor&) { return false; }
    /// The player has to do as he is told before anything else.
    virtual bool LeadsHand() const { return false; }

protected:
    virtual void OnInit() {}
    virtual void OnUpdate() = 0;
    void Finish(bool isSuccess) { status = isSuccess ? ActionStatus::Success : ActionStatus::Failure; }
    /// For answers that come later, or never: does nothing once this run of the node is over.
    Func<void()> ForThisRun(Func<void()> then);

private:
    String actionType;
    ActionStatus status = ActionStatus::Running;
    uint32_t run = 0;
    bool alreadyInit = false;
};

/// Makes a kind of node known, beside its class: `const ActionOf<Talk> talk("Talk");`. The class reads itself from JSON.
struct ActionKind {
    using Maker = std::unique_ptr<Action> (*)(const Json& json);
    ActionKind(const char* name, Maker make);
};
template <class T>
struct ActionOf : ActionKind {
    explicit ActionOf(const char* name)
        : ActionKind(name, [](const Json& json) -> std::unique_ptr<Action> { return std::make_unique<T>(json); }) {}
};

/// What a node must have, or may; a value of another kind throws.
String TextOf(const Json& json, const char* name);
int32_t IntOf(const Json& json, const char* name);
float RealOf(const Json& json, const char* name);
List<String> TextsOf(const Json& list);
/// "1,0" at its commas; nothing is trimmed.
List<String> PartsOf(std::string_view text, char between);
/// Nothing when the text is anything else than a whole number.
std::optional<int32_t> NumberIn(std::string_view text);
int32_t ParseName(const EnumType& type, std::string_view text, bool caseCounts);
template <class E>
E NamedOf(const Json& json, const char* name) {
    return E(ParseName(*EnumTypeOf<E>(), TextOf(json, name).View(), false));
}

/// One after the other; the first failure is its own.
class Sequence : public Action {
public:
    explicit Sequence(const Json& json);
    explicit Sequence(std::vector<std::unique_ptr<Action>> actions) : actions(std::move(actions)) {}
    bool ForEachChildren(const Visitor& visit) override;
    const std::vector<std::unique_ptr<Action>>& Actions() const { return actions; }

protected:
    void OnInit() override { _curIdx = 0; }
    void OnUpdate() override;

private:
    std::vector<std::unique_ptr<Action>> actions;
    size_t _curIdx = 0;
};

}  // namespace Tutorial

struct TutorialStartCondData {
    TutorialStartCondType condType = TutorialStartCondType::OnEnterView;
    String condVar = Empty;  // accepted values with commas between them; empty: any
};

/// One lesson: when it may begin, and what happens then.
struct TutorialData {
    TutorialId id = TutorialId::None;
    List<TutorialStartCondData> startOn;
    bool repetitive = false;  // again at every occasion; never done
    bool skippable = true;
    std::unique_ptr<Tutorial::Action> cond, action;
    /// Whoever has done by himself what this teaches needn't be led to it: he gets what belongs to it in passing.
    int32_t deed = 0;  // 0: there is none
    std::unique_ptr<Tutorial::Action> inPassing;

    static std::unique_ptr<TutorialData> Create(const Json& json);
    bool CanStart(const TeamSchema& team, TutorialStartCondType startCondType, const String& startCondVar) const;
    /// The conditions, then, unless the visitor has seen enough, the steps.
    void ForEachAction(const Tutorial::Action::Visitor& visit) const;
    bool LeadsHand() const;
    /// Before a run: all that has to happen again counts as new.
    void Rearm();
    /// Of this run.
    Tutorial::Action& Steps() const { return isInPassing ? *inPassing : *action; }

private:
    bool IsKnown() const;
    bool isInPassing = false;
};

}  // namespace game
