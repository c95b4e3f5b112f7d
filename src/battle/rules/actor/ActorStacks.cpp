/*
 * Keeps stacks by type, each with its giver, count, time left and tag bits. Add joins an existing
 * stack or begins a new one; Remove and the passing of time in Update take stacks away and hand
 * them to Tell. News of a change goes first to the owner's events, if there is an owner, and then
 * to the parameter as a fresh total. A type once listed keeps its place even when its stacks are
 * gone.
 */
#include "battle/rules/actor/ActorStacks.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "engine/base/Sort.h"

namespace game {

const ActorStacks::Kind* ActorStacks::Find(ActorStackType type) const {
    for (const Kind& kind : _kinds)
        if (kind.type == type) return &kind;
    return nullptr;
}
// A new type goes to the end of the list, which can move the others, so the reference holds only
// until the next new type comes.
ActorStacks::Kind& ActorStacks::Get(ActorStackType type) {
    if (const Kind* known = Find(type)) return const_cast<Kind&>(*known);
    return _kinds.emplace_back(Kind{type, {}});
}

int32_t ActorStacks::Count(ActorStackType type) const {
    int32_t sum = 0;
    if (const Kind* kind = Find(type))
        for (const Stack& stack : kind->stacks) sum += stack.count;
    return sum;
}
// Givers are matched by actor id, not by address; stacks without a giver, such as one begun under
// Unique, are passed over.
int32_t ActorStacks::CountBy(ActorStackType type, const IActor* invoker) const {
    int32_t sum = 0;
    if (const Kind* kind = invoker ? Find(type) : nullptr)
        for (const Stack& stack : kind->stacks)
            if (stack.invoker && stack.invoker->Parameter().ActorId() == invoker->Parameter().ActorId()) sum += stack.count;
    return sum;
}
float ActorStacks::Duration(ActorStackType type) const {
    float longest = 0;
    if (const Kind* kind = Find(type))
        for (const Stack& stack : kind->stacks) longest = std::max(longest, stack.duration);
    return longest;
}

void ActorStacks::Add(IActor* invoker, ActorStackType type, int32_t tag, float duration, int32_t addCount, int32_t maxCount) {
    if (!_parameter.IsValid()) return;   // things without a record share one: it stays empty
    constexpr int32_t Most = 1'000'000;  // others' machines say how many
    addCount = std::clamp(addCount, -Most, Most);
    const int32_t present = tag & ActorStackTag::UniqueByInvoker ? CountBy(type, invoker) : Count(type);
    // With 3 present and a most of 5, adding 4 becomes 2; with 5 present and a most of 3, adding 1
    // becomes -2.
    if (maxCount != -1 && present + addCount > maxCount) addCount = std::max(maxCount, 0) - present;
    if (addCount < 0) return Remove(invoker, type, -addCount);  // the most that there may be has become less
    Kind& kind = Get(type);
    if (addCount == 0) {
        if (tag & ActorStackTag::ResetAtMax) return Remove(invoker, type, -1);
        if ((tag & ActorStackTag::RenewAfterMax) || maxCount == 1)
            for (Stack& stack : kind.stacks)
                if (!stack.IsOfOther(invoker)) stack.duration = std::max(stack.duration, duration);
        return;
    }

    Stack* stack = nullptr;
    if (tag & ActorStackTag::Unique) {
        if (kind.stacks.empty()) kind.stacks.push_back({nullptr, 0, 0, tag});
        stack = &kind.stacks.front();
    } else if (tag & ActorStackTag::UniqueByInvoker) {
        for (Stack& known : kind.stacks)
            if (known.invoker.Get() == invoker) {
                stack = &known;
                break;
            }
    }
    if (stack) {
        stack->count += addCount;
        stack->duration = std::max(stack->duration, duration);
    } else {
        kind.stacks.push_back({invoker, addCount, duration, tag});
    }
    Sort(kind.stacks, [](const Stack& a, const Stack& b) { return a.duration < b.duration; });
    // Listeners may change the stacks in turn, so the total below is counted after them.
    if (IActor* owner = _parameter.Owner()) owner->Events().StackAdded(*owner, type, invoker, addCount);
    _parameter.UpdateByStack(type, Count(type));
}

void ActorStacks::Remove(IActor* invoker, ActorStackType type, int32_t count) {
    if (!Find(type) || count == 0) return;
    std::vector<Stack> gone;
    // Taking 3 from stacks of 2 and 4 ends the first whole, leaves 1 to take and cuts the second
    // to 3; count is then 0 and the rest stay. A count of -1 is never used up.
    std::erase_if(Get(type).stacks, [&](Stack& stack) {
        if (count == 0 || stack.IsOfOther(invoker)) return false;
        if (count > 0 && stack.count > count) {
            stack.count -= std::exchange(count, 0);
            gone.push_back({stack.invoker, 0, 0, 0});  // there are fewer, though none has gone whole
            return false;
        }
        if (count > 0) count -= stack.count;
        gone.push_back(stack);
        return true;
    });
    Tell(type, gone);
}

void ActorStacks::Update(float seconds) {
    for (size_t i = 0; i < _kinds.size(); ++i) {  // whoever hears of an end may add others
        std::vector<Stack> gone;
        std::erase_if(_kinds[i].stacks, [&](Stack& stack) {
            // With 0.5 left and 0.6 passed, the stack falls to -0.1 and goes in the same step, so
            // it is not taken for one without end.
            if (stack.duration < 0 || (stack.duration -= seconds) > 0) return false;
            gone.push_back(stack);
            return true;
        });
        if (!gone.empty()) Tell(_kinds[i].type, gone);
    }
}

void ActorStacks::Tell(ActorStackType type, const std::vector<Stack>& gone) {
    if (IActor* owner = _parameter.Owner())
        for (const Stack& stack : gone) owner->Events().StackRemoved(*owner, type, stack.invoker.Get(), stack.count);
    _parameter.UpdateByStack(type, Count(type));
}

}  // namespace game
