#pragma once

#include <memory>
#include <span>
#include <vector>

#include "battle/rules/actor/AnimationState.h"
#include "engine/base/Func.h"
#include "engine/json/Json.h"
#include "engine/record/Type.h"

namespace game {

namespace ActionArg {
struct Header;
}

/// Makes a kind of timed step known by the name that content gives it. It stands beside what it does, or shows:
///
///     const ActionKind<Hit> hit("Hit");
class ActionKindBase {
public:
    using Make = std::shared_ptr<ActionArg::Header> (*)();
    static const ActionKindBase* Find(std::string_view name);

    const std::string_view name;
    const RecordType& type;
    const Make make;

protected:
    ActionKindBase(std::string_view name, const RecordType& type, Make make);
};
template <class T>
struct ActionKind : ActionKindBase {
    explicit ActionKind(std::string_view name)
        : ActionKindBase(name, T::Type, []() -> std::shared_ptr<ActionArg::Header> { return std::make_shared<T>(); }) {}
};

/// The timed steps of one model's animations, and how far each animation reaches. Shared by all its actors.
class RuntimeActionData {
public:
    struct Step {
        AnimationStateType state;
        float time;  // seconds into the clip
        std::shared_ptr<const ActionArg::Header> arg;
    };
    /// Empty for a model without.
    static std::shared_ptr<const RuntimeActionData> Of(const String& modelName);

    const std::vector<Step>& Steps() const { return _steps; }
    /// Those of one animation, by time.
    std::span<const Step> StepsOf(AnimationStateType state) const { return _ofState[state]; }
    /// The first of that kind in a state.
    template <class T>
    const T* FindArg(AnimationStateType state) const {
        for (const Step& step : StepsOf(state))
            if (const T* found = dynamic_cast<const T*>(step.arg.get())) return found;
        return nullptr;
    }
    /// By its key, which is the same on every machine.
    const ActionArg::Header* FindArg(const String& key) const;
    float GetMaxActionRange(AnimationStateType state) const { return _maxRanges[state]; }

    /// Null when the model has none. Set by whoever brings in the content.
    static inline Func<Ptr<const Json>(const String& modelName)> load;

private:
    void Read(const Json& json, const String& modelName);
    void MeasureRanges(const String& modelName);
    float RangeOf(AnimationStateType state) const;
    float RangeWithNext(AnimationStateType state, int changes = 0) const;

    std::vector<Step> _steps;
    PerState<std::span<const Step>> _ofState;
    PerState<float> _maxRanges;
};

}  // namespace game
