#pragma once

#include <string_view>
#include <vector>

#include "data/SkillRecords.h"
#include "engine/object/Ref.h"

namespace game {

class ActorParameter;
class IActor;

/// How stacks are counted, as bits.
struct ActorStackTag {
    enum : int32_t {
        None = 0,
        ResetAtMax = 1,  // one more than the most empties them
        Unique = 2,      // one count, whoever gives
        RenewAfterMax = 4,
        UniqueByInvoker = 8  // each giver has a count of his own
    };
};

/// What somebody has gathered in a battle: charges of his own, and marks that others have laid on him. Each addition runs out by itself.
class ActorStacks {
public:
    explicit ActorStacks(ActorParameter& parameter) : _parameter(parameter) {}

    /// A duration below 0 has no end; -1 as `maxCount` is no limit.
    void Add(IActor* invoker, ActorStackType type, int32_t tag, float duration, int32_t addCount, int32_t maxCount);
    /// Those that would end first; -1 takes all. What others gave under UniqueByInvoker stays.
    void Remove(IActor* invoker, ActorStackType type, int32_t count);
    void Update(float seconds);

    int32_t Count(ActorStackType type) const;
    int32_t CountBy(ActorStackType type, const IActor* invoker) const;  // by the same hero
    float Duration(ActorStackType type) const;                          // the longest; 0 without end

private:
    struct Stack {
        Ref<IActor> invoker;
        int32_t count = 0;
        float duration = 0;
        int32_t tag = 0;
        bool IsOfOther(const IActor* actor) const { return (tag & ActorStackTag::UniqueByInvoker) && invoker.Get() != actor; }
    };
    struct Kind {
        ActorStackType type;
        std::vector<Stack> stacks;  // the soonest to end first
    };
    const Kind* Find(ActorStackType type) const;
    Kind& Get(ActorStackType type);
    void Tell(ActorStackType type, const std::vector<Stack>& gone);

    ActorParameter& _parameter;
    std::vector<Kind> _kinds;  // in the order of coming
};

}  // namespace game
