/*
 * Turns the JSON of lessons into trees of nodes and runs the nodes that hold others. Each kind of
 * node enters its maker in one shared map while the program starts, and Action::Create looks the
 * "actionType" up there, going down the tree as the makers read their children. What is missing or
 * of the wrong kind throws, which ends the reading of that lesson. TutorialData holds the trees:
 * CanStart asks the condition, Rearm prepares a run and settles which tree it uses, and Steps
 * hands that tree out, so Rearm has to come first.
 */
#include "screens/lesson/TutorialData.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <stdexcept>

#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/record/Record.h"

namespace game {

// clang-format off
RECORD_ENUM(TutorialId, None, Tutorial_CampEnter, Tutorial_HeroLevelUp_1, Tutorial_HeroEnchant, Tutorial_HeroEvolution, Tutorial_HeroSkillUp, Tutorial_HeroAttr_1, Tutorial_HeroAttr_2, Tutorial_HeroAwaken, Tutorial_Equipment_1, Tutorial_EquipEnchant_1, Tutorial_EquipOpsRefine, Tutorial_EquipPotentialRefine, Tutorial_EquipUpgrade, Tutorial_EquipAwakening, Reward_PippinGift, Unlock_Mission_Escort, Unlock_Mission_Solo, Unlock_Mission_Conquest, Unlock_Mission_Defense, Unlock_DailyReward, Unlock_Colosseum, Unlock_Raid, Unlock_RaidOffice, Unlock_GotchaShop_1, Unlock_AdventMission, Unlock_AdventMission2, Unlock_Inn_1, Unlock_Inn_2, Unlock_Inn_Gwen, Unlock_RepeatQuest, Unlock_Craft_1, Unlock_Alchemy_1, Unlock_Alchemy_2, Unlock_GrandColosseum, Unlock_SpecialQuest, Unlock_Achievement, Unlock_BattleBreakInto, Unlock_Corruption, Unlock_WorldBoss, Unlock_ManorDefense, Unlock_SurvivalPvp, Unlock_Meal, Unlock_RozoSupport, Unlock_Expedition, Unlock_TacticsBattle, Guide_OpenWorld_Automatic, Guide_OpenWorld_StageEntry, Guide_OpenWorld_ChestOpen_1, Guide_OpenWorld_ChestOpen_2, Guide_OpenWorld_Manual, Guide_OpenWorld_SubQuest, Guide_OpenWorld_BattleDefeat, Guide_HeroEvolution4, Guide_Guild, Guide_Option, Guide_Rune, Guide_QuickChat, Guide_Friend, Guide_PackageShop, Guide_Pippin_Area2, Get_Claire_Chap1, Get_Corvane_Chap1)
// clang-format on
RECORD_ENUM(TutorialStartCondType, OnEnterView, OnShowPopup, OnClosePopup, OnCompleteQuest, OnGotAchievementReward, SpecialCond_OpChange,
            SpecialCond_PotenEnchant, SpecialCond_ItemUpgrade, SpecialCond_RozoSupport, SpecialCond_ItemAwakening)
RECORD_ENUM(ReqEventType, EnterView, Touch, ShowPopup, ClosePopup)
RECORD_ENUM(UIGuideType, None, Click, Drag, Highlight, Press)
RECORD_ENUM(UIGuideObjectType, UI, NonUI)

namespace Tutorial {
namespace {

// The map is made at the first call. ActionOf objects in several source files register before main
// in no fixed order, so a plain global might not exist yet when the first of them needs it.
std::map<std::string_view, ActionKind::Maker>& Kinds() {
    static std::map<std::string_view, ActionKind::Maker> kinds;
    return kinds;
}

// An empty list is accepted and gives no nodes. A null inside the list throws, so whoever walks
// through the nodes needn't test them.
std::vector<std::unique_ptr<Action>> ActionsOf(const Json& json, const char* name) {
    if (!json[name].IsList()) throw std::runtime_error(std::string(name) + " is no list");
    std::vector<std::unique_ptr<Action>> actions;
    for (const Json& each : json[name])
        if (auto action = Action::Create(each)) actions.push_back(std::move(action));
        else throw std::runtime_error(std::string(name) + " holds null");
    return actions;
}

// Stops at the first node whose visit returns true and passes that on. An empty list gives false,
// so the walk goes on elsewhere.
bool VisitAll(const std::vector<std::unique_ptr<Action>>& actions, const Action::Visitor& visit) {
    return std::ranges::any_of(actions, [&](const auto& action) { return action->ForEachAction(visit); });
}

}  // namespace

// The key is a view of the given name, not a copy, so the name must live as long as the map, as a
// literal does. Registering a name a second time replaces the first maker.
ActionKind::ActionKind(const char* name, Maker make) { Kinds()[name] = make; }

// Nothing is converted: a number where a text belongs throws, so a level in "condVar" is written
// "5" and not 5.
String TextOf(const Json& json, const char* name) {
    if (!json[name].IsText()) throw std::runtime_error(std::string(name) + " is missing, or no text");
    return json[name].Text();
}
int32_t IntOf(const Json& json, const char* name) {
    if (json[name].GetKind() != Json::Kind::Int) throw std::runtime_error(std::string(name) + " is missing, or no whole number");
    return json[name].Int();
}
float RealOf(const Json& json, const char* name) {
    if (!json[name].IsNumber()) throw std::runtime_error(std::string(name) + " is missing, or no number");
    return json[name].Float();
}
List<String> TextsOf(const Json& list) {
    if (!list.IsList()) throw std::runtime_error("expected a list of texts");
    List<String> texts = Empty;
    for (const Json& text : list) texts.push_back(text.Text());
    return texts;
}
List<String> PartsOf(std::string_view text, char between) {
    List<String> parts = Empty;
    // The <= lets an empty last part through: "a," gives "a" and "", and an empty text gives one
    // empty part. Behind the last separator find returns npos, which min cuts to the length, and
    // from then passes the end.
    for (size_t from = 0; from <= text.size();) {
        const size_t to = std::min(text.find(between, from), text.size());
        parts.push_back(text.substr(from, to - from));
        from = to + 1;
    }
    return parts;
}
std::optional<int32_t> NumberIn(std::string_view text) {
    int32_t number = 0;
    // from_chars skips no blanks and takes no plus sign, so " 12" and "+12" fail. "12a" fails
    // because end stops before the a, an empty text because there is no digit, and a number beyond
    // 32 bits by its range error. "-1" is a number like others.
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (fault != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}
int32_t ParseName(const EnumType& type, std::string_view text, bool caseCounts) {
    // The cast to uint8_t matters: tolower is undefined for a negative value, which char can hold
    // for bytes above 127.
    const auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
    for (const EnumType::Name& known : type.names)
        if (caseCounts ? text == known.name : std::ranges::equal(text, std::string_view(known.name), same)) return known.value;
    int32_t number = 0;
    // Reached when none of the names fits. The type's own Parse has the last word, and if it
    // refuses too, the text is an error.
    if (!type.Parse(text, number)) throw std::runtime_error(std::string(type.name) + " has no " + std::string(text));
    return number;
}

// ---- a node ----

std::unique_ptr<Action> Action::Create(const Json& json) {
    if (json.IsNull()) return nullptr;
    const String name = TextOf(json, "actionType");
    const auto kind = Kinds().find(name.View());
    if (kind == Kinds().end()) throw std::runtime_error("there is no actionType " + name);
    std::unique_ptr<Action> action = kind->second(json);
    // Set after the maker has run, so a node can't read its actionType in its constructor.
    action->actionType = name;
    return action;
}

void Action::Init() {
    alreadyInit = true;
    // The new number makes answers still under way from an earlier run void, see ForThisRun. The
    // status is set before OnInit, so that a node may finish in there; Update then skips OnUpdate.
    ++run;
    status = ActionStatus::Running;
    OnInit();
}
void Action::Update() {
    // A fresh node is initialised and takes its first step in the same call. Sequence relies on
    // this: it never calls Init on its steps.
    if (!alreadyInit) Init();
    if (status == ActionStatus::Running) OnUpdate();
}
Func<void()> Action::ForThisRun(Func<void()> then) {
    // Keeps the number of the run at the time of asking. The answer is dropped if the node is gone
    // by then, has begun another run, has been rearmed or has finished, so a late reply can't push
    // a later run on.
    return [self = Ref<Action>(this), now = run, then = std::move(then)] {
        if (self && self->run == now && self->alreadyInit && self->status == ActionStatus::Running) then();
    };
}

// ---- what holds others ----

Sequence::Sequence(const Json& json) : actions(ActionsOf(json, "actions")) {}
bool Sequence::ForEachChildren(const Visitor& visit) { return VisitAll(actions, visit); }
void Sequence::OnUpdate() {
    // Steps that finish at once follow each other within one update. If the first two of three do
    // so and the third runs, _curIdx stands at 2, and the next update goes on there. A sequence
    // without steps succeeds.
    for (; _curIdx < actions.size(); ++_curIdx) {
        Action& current = *actions[_curIdx];
        current.Update();
        if (current.Status() == ActionStatus::Running) return;
        if (current.Status() == ActionStatus::Failure) return Finish(false);
    }
    Finish(true);
}

namespace {

const ActionOf<Sequence> sequence("Sequence");

/// All, one after the other; one that still runs keeps those behind it waiting.
class All : public Action {
public:
    explicit All(const Json& json) : conds(ActionsOf(json, "conds")) {}
    bool ForEachChildren(const Visitor& visit) override { return VisitAll(conds, visit); }

protected:
    void OnInit() override {
        // Initialises all of them at the start, so old answers are dropped and a WaitForEvent
        // further back already hears events while one before it still runs.
        for (const auto& cond : conds) cond->Init();
    }
    void OnUpdate() override {
        // Begins at the front each time, which costs nothing: a finished node ignores Update and
        // keeps its status. An empty list succeeds.
        for (const auto& cond : conds) {
            cond->Update();
            if (cond->Status() == ActionStatus::Running) return;
            if (cond->Status() == ActionStatus::Failure) return Finish(false);
        }
        Finish(true);
    }

private:
    std::vector<std::unique_ptr<Action>> conds;
};
const ActionOf<All> all("All");

/// Of questions that are answered at once: whoever still runs counts as no.
class Any : public Action {
public:
    explicit Any(const Json& json) : conds(ActionsOf(json, "conds")) {}
    bool ForEachChildren(const Visitor& visit) override { return VisitAll(conds, visit); }

protected:
    void OnInit() override {
        for (const auto& cond : conds) cond->Init();
    }
    void OnUpdate() override {
        // Stops at the first success, and those behind it aren't asked. That counts for a question
        // like AdventureBattleDefeat, which is used up by asking. An empty list fails.
        Finish(std::ranges::any_of(conds, [](const auto& cond) {
            cond->Update();
            return cond->Status() == ActionStatus::Success;
        }));
    }

private:
    std::vector<std::unique_ptr<Action>> conds;
};
const ActionOf<Any> any("Any");

// Asks its cond when it is initialised and then runs one of two nodes to its end. The choice holds
// for the run, even if the answer would change meanwhile.
class Branch : public Action {
public:
    explicit Branch(const Json& json) {
        // All three keys have to be written, though ifThen and elseThen may be null. So a side
        // with nothing to do is told apart from one that was forgotten.
        for (const char* name : {"cond", "ifThen", "elseThen"})
            if (!json.Has(name)) throw std::runtime_error(std::string(name) + " is missing");
        cond = Create(json["cond"]);
        ifThen = Create(json["ifThen"]);
        elseThen = Create(json["elseThen"]);
        if (!cond) throw std::runtime_error("a Branch needs its cond");
    }
    bool ForEachChildren(const Visitor& visit) override {
        // Visits both sides, whichever is taken, so a search through the tree finds what either of
        // them holds.
        return cond->ForEachAction(visit) || (ifThen && ifThen->ForEachAction(visit)) || (elseThen && elseThen->ForEachAction(visit));
    }

protected:
    void OnInit() override {
        cond->Update();
        if (cond->Status() == ActionStatus::Success) curAction = ifThen.get();
        else if (cond->Status() == ActionStatus::Failure) curAction = elseThen.get();
    }
    void OnUpdate() override {
        // The chosen side is null: there is nothing to do, and that counts as success.
        if (!curAction) return Finish(true);
        curAction->Update();
        // Passes the status on as it is, so a failure of the chosen side is a failure of the
        // Branch.
        SetStatus(curAction->Status());
    }

private:
    std::unique_ptr<Action> cond, ifThen, elseThen;
    Action* curAction = nullptr;
};
const ActionOf<Branch> branch("Branch");

/// What can't be done costs the lesson nothing: it goes on, with the other node where there is one.
class OrElse : public Action {
public:
    explicit OrElse(const Json& json) : first(Create(json["first"])), otherwise(Create(json["otherwise"])) {
        if (!first) throw std::runtime_error("an OrElse needs its first");
    }
    bool ForEachChildren(const Visitor& visit) override {
        return first->ForEachAction(visit) || (otherwise && otherwise->ForEachAction(visit));
    }

protected:
    void OnInit() override { current = first.get(); }
    void OnUpdate() override {
        current->Update();
        if (current->Status() == ActionStatus::Running) return;
        // Success, a failed otherwise, or no otherwise at all: each ends in Finish(true), so this
        // node never fails. What remains is a failed first with a replacement at hand.
        if (current->Status() == ActionStatus::Success || current == otherwise.get() || !otherwise) return Finish(true);
        current = otherwise.get();
        // The replacement takes its first step in the same update. The call can't go deeper than
        // once, since current is now otherwise and the test above ends it.
        OnUpdate();
    }

private:
    std::unique_ptr<Action> first, otherwise;
    Action* current = nullptr;
};
const ActionOf<OrElse> orElse("OrElse");

}  // namespace
}  // namespace Tutorial

// ---- a lesson ----

std::unique_ptr<TutorialData> TutorialData::Create(const Json& json) {
    // Whatever is missing throws here, before the lesson is handed out, so a TutorialData made
    // this way has its cond and its action. CanStart and Steps use them untested.
    auto made = std::make_unique<TutorialData>();
    made->id = TutorialId(Tutorial::ParseName(*EnumTypeOf<TutorialId>(), Tutorial::TextOf(json, "id").View(), true));
    if (!json["startOn"].IsList()) throw std::runtime_error("startOn is missing");
    for (const Json& start : json["startOn"])
        made->startOn.push_back({Tutorial::NamedOf<TutorialStartCondType>(start, "condType"), Tutorial::TextOf(start, "condVar")});
    made->repetitive = json["repetitive"].Bool(false);
    made->skippable = json["skippable"].Bool(true);
    made->cond = Tutorial::Action::Create(json["cond"]);
    made->action = Tutorial::Action::Create(json["action"]);
    if (!made->cond || !made->action) throw std::runtime_error("cond and action must be there");
    // A lesson with "doneBy" must bring "inPassing" too. Without that key inPassing stays null,
    // and IsKnown answers no before it looks at deed.
    if (json.Has("doneBy")) {
        made->deed = Tutorial::IntOf(json, "doneBy");
        made->inPassing = Tutorial::Action::Create(json["inPassing"]);
        if (!made->inPassing) throw std::runtime_error("inPassing must be there for whoever has done it");
    }
    return made;
}

bool TutorialData::CanStart(const TeamSchema& team, TutorialStartCondType startCondType, const String& startCondVar) const {
    // One fitting entry is enough. "CampView,HeroView" accepts either name, but without trimming:
    // a blank behind the comma would belong to the second.
    const bool isAnswered = std::ranges::any_of(startOn, [&](const TutorialStartCondData& start) {
        return start.condType == startCondType &&
               (start.condVar.empty() || Tutorial::PartsOf(start.condVar.View(), ',').Contains(startCondVar));
    });
    if (!isAnswered || team.IsClearedTutorial(int32_t(id))) return false;
    // Occasion and cleared lessons are settled first, since asking the condition can use something
    // up. Init drops the answer of the last time, and a condition that is still running after one
    // update counts as no.
    cond->Init();
    cond->Update();
    return cond->Status() == Tutorial::ActionStatus::Success;
}

// inPassing isn't visited, so what is gathered through here, such as rewards, comes from cond and
// action alone.
void TutorialData::ForEachAction(const Tutorial::Action::Visitor& visit) const {
    if (!cond->ForEachAction(visit)) action->ForEachAction(visit);
}

bool TutorialData::IsKnown() const { return inPassing && AchievementContSchemaUtil::IsReached(Team(), deed); }

bool TutorialData::LeadsHand() const {
    return !IsKnown() && action->ForEachAction([](Tutorial::Action& each) { return each.LeadsHand(); });
}

void TutorialData::Rearm() {
    // Decided once per run and before Steps is called. If the deed is done in the middle of the
    // lesson, Steps still returns the tree that the run began with.
    isInPassing = IsKnown();
    Tutorial::Action& run = Steps();
    run.Rearm();
    // The direct steps of a Sequence are rearmed even when they have finished, or a second run
    // would pass over them.
    if (const auto* steps = dynamic_cast<const Tutorial::Sequence*>(&run))
        for (const auto& step : steps->Actions()) step->Rearm();
    run.ForEachAction([](Tutorial::Action& each) {  // one that was cut off
        // Further down, what has finished is left as it is. All and Any initialise their children
        // themselves.
        if (!each.HasFinished()) each.Rearm();
        return false;
    });
}

}  // namespace game
