/*
 * Turns a model's action content into timed steps sorted by state and time, and works out how far
 * each skill animation reaches. Of is the way in: it keeps one result per model name and fills a
 * new one by Read, then MeasureRanges. Read looks up each entry's kind among those registered by
 * ActionKindBase constructors. MeasureRanges needs the per-state spans that Read sets last, so the
 * two cannot change places.
 */
#include "battle/rules/skill/ActionData.h"

#include <algorithm>

#include "battle/rules/skill/ActionArg.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/base/Dict.h"
#include "engine/base/LetterCase.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/record/RecordJson.h"

namespace game {
namespace {

/// In any order: each is found by its name.
std::vector<const ActionKindBase*>& Kinds() {
    // A static inside the function exists from the first call on, so kinds declared as statics
    // elsewhere can register whatever order they are constructed in.
    static std::vector<const ActionKindBase*> kinds;
    return kinds;
}

}  // namespace

// The list keeps a bare pointer and the name is only a view, so both the kind and its text must
// outlive every later Find.
ActionKindBase::ActionKindBase(std::string_view name, const RecordType& type, Make make) : name(name), type(type), make(make) {
    Kinds().push_back(this);
}
const ActionKindBase* ActionKindBase::Find(std::string_view name) {
    for (const ActionKindBase* kind : Kinds())
        if (SameIgnoringCase(kind->name, name)) return kind;
    return nullptr;
}

std::shared_ptr<const RuntimeActionData> RuntimeActionData::Of(const String& modelName) {
    static Dict<String, std::shared_ptr<const RuntimeActionData>> known;
    static uint32_t generation = 0;
    // Whoever already holds a result keeps it alive by its shared pointer; clearing only makes the
    // next request read and measure anew.
    if (generation != BalanceManager::Generation()) known.clear();  // ranges depend on the skills
    generation = BalanceManager::Generation();
    if (const auto* found = known.Find(modelName)) return *found;
    const auto data = std::make_shared<RuntimeActionData>();
    if (const Ptr<const Json> json = load ? load(modelName) : nullptr) {
        data->Read(*json, modelName);
        data->MeasureRanges(modelName);
    }
    // A model without content is remembered too, as an empty result, so load is not asked again
    // before the next generation.
    known.Add(modelName, data);
    return data;
}

void RuntimeActionData::Read(const Json& json, const String& modelName) {
    std::string unknown;  // each once
    for (const Json& entry : json["datas"]) {
        const ActionKindBase* kind = ActionKindBase::Find(entry["type"].Text());
        if (!kind) {
            const std::string name = " " + std::string(entry["type"].Text());
            if (unknown.find(name) == std::string::npos) unknown += name;
            continue;
        }
        // An entry claims its key only once its step is stored, so one that failed to parse leaves
        // the key free for a later entry.
        if (FindArg(String(entry["key"].Text()))) continue;  // the first with a key counts
        // "attack1.hit@{...}"
        const std::string_view value = entry["value"].Text();
        String error;
        // Without an '@', find gives npos, and npos + 1 wraps to 0, so the whole text is parsed.
        const Ptr<const Json> members = Json::Parse(value.substr(value.find('@') + 1), &error);
        if (!members) {
            LogError("action data " + String(entry["key"].Text()) + ": " + error);
            continue;
        }
        const auto arg = kind->make();
        ReadJson(*members, kind->type, arg.get());
        arg->key = entry["key"].Text();
        _steps.push_back({AnimationStateUtility::Parse(entry["clipName"].Text()), entry["time"].Float(), arg});
    }
    if (!unknown.empty()) LogInfo("action data of " + std::string(modelName.View()) + ": nobody has built" + unknown);
    // The spans below point into _steps and are found by binary search, so this order must come
    // first and the vector must not change afterwards.
    Sort(_steps, [](const Step& a, const Step& b) { return std::pair(a.state, a.time) < std::pair(b.state, b.time); });
    _ofState.Fill([this](AnimationStateType state) { return std::ranges::equal_range(_steps, state, {}, &Step::state); });
}

float RuntimeActionData::RangeOf(AnimationStateType state) const {
    float best = 0, before = 0, moveStart = 0, moveDuration = 0, moveRange = 0;
    for (const Step& step : StepsOf(state)) {
        if (const auto* move = dynamic_cast<const ActionArg::Move*>(step.arg.get());
            move && move->type == ActionArg::Move::Kind::Direction) {
            // An earlier move counts in full once the next one begins.
            before += moveRange;
            moveStart = step.time;
            moveDuration = move->duration;
            moveRange = move->GetActionRange();
        }
        const float range = step.arg->ExcludeActionRange() ? 0 : step.arg->GetActionRange();
        if (range <= 0) continue;
        // Whoever moves ahead in between reaches so much further.
        const float since = step.time - moveStart, share = moveDuration > 0 ? Clamp01(since / moveDuration) : since > 0 ? 1 : 0;
        // For example, a move of range 3 starts at 0.2 and lasts 0.4, and a hit of range 2 comes
        // at 0.4: half the move is done, so it reaches 2 + 3 * 0.5 = 3.5.
        best = std::max(best, moveStart > 0 ? before + range + moveRange * share : range);
    }
    return best;
}

/// Some states only lead to the one that strikes.
float RuntimeActionData::RangeWithNext(AnimationStateType state, int changes) const {
    constexpr int MostChanges = 4;  // they may lead back
    float best = RangeOf(state);
    for (const Step& step : StepsOf(state)) {
        // The first state counts as 0 changes, so a chain is followed through five states at most
        // and a loop comes to an end.
        if (changes >= MostChanges) break;
        const auto* change = dynamic_cast<const ActionArg::ChangeState*>(step.arg.get());
        const auto* charge = dynamic_cast<const ActionArg::Charge*>(step.arg.get());
        const AnimationStateType next = change   ? AnimationStateUtility::Parse(change->state.View())
                                        : charge ? charge->nextState
                                                 : AnimationStateType::None;
        if (next != AnimationStateType::None) best = std::max(best, RangeWithNext(next, changes + 1));
    }
    return best;
}

void RuntimeActionData::MeasureRanges(const String& modelName) {
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    if (!actors || !skills) return;
    // Only what a skill of the model plays reaches anybody.
    for (const RaceData* race : actors->FindRaceDatasByModelName(modelName.View()))
        for (const auto& known : race->actorSkillList) {
            const SkillData* skill = known ? skills->FindSkillData(known->skillType) : nullptr;
            if (!skill) continue;
            for (const String& name : skill->animationTypes) {
                const AnimationStateType state = AnimationStateUtility::Parse(name.View());
                // The reach of the following states is included, so a state that merely winds up
                // gets the range of the blow it leads to.
                if (state != AnimationStateType::None) _maxRanges.Set(state, RangeWithNext(state));
            }
        }
}

const ActionArg::Header* RuntimeActionData::FindArg(const String& key) const {
    for (const Step& step : _steps)
        if (step.arg->key == key) return step.arg.get();
    return nullptr;
}

}  // namespace game
