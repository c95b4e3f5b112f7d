/*
 * Decides whether the conditions in adventure data hold, one at a time or as a flat list with
 * nested blocks. Evaluate asks the added evaluators first and falls back on the built-in rules,
 * which look at entity flags and at the states of quests and their steps. Inversion is applied
 * once, outside those rules, so they answer as if there were none. The evaluators are one list for
 * the whole process, kept without a lock.
 */
#include "account/adventure/AdventureConditionChecker.h"

#include <algorithm>
#include <stdexcept>

#include "account/adventure/AdventureMainSystem.h"
#include "engine/record/Type.h"

namespace game {
namespace {

using Context = AdventureConditionChecker::Context;

// Being local to the function, the list is made at the first call. Static objects can therefore
// add to it in whatever order their files are initialised.
std::vector<AdventureConditionChecker::CustomEvaluator>& CustomEvaluators() {  // filled by static objects of other files
    static std::vector<AdventureConditionChecker::CustomEvaluator> all;
    return all;
}

std::string NameOf(AdventureConditionData_Type type) {
    const char* name = EnumNames(&type)->NameOf(int32_t(type));
    return name ? name : std::to_string(int32_t(type));
}

/// `test` the flags of the entity that is meant; false when there is none.
template <class F>
bool OfEntity(const AdventureConditionData& data, const Context& context, F&& test) {
    // An id of 0 means the entity that the condition belongs to. As inversion comes later, an
    // inverted condition about a missing entity holds.
    if (data.refEntityId == 0) return context.selfEntity && test(*context.selfEntity);
    const Ptr<Entity> entity = context.mainSystem.EntityManager().GetEntityById(data.refEntityId);
    return entity && test(*entity);
}

/// The four ways in which conditions of quests compare, and the state that the last digit names.
bool Compare(int32_t type, int32_t state) {
    // The thousands choose the comparison and the last two digits, less one, the state. A type
    // numbered 13003 asks for a state below 2, and one numbered 11002 for at least 1.
    const int32_t wanted = type % 100 - 1;
    switch (type / 1000) {
        case 11:
            return state >= wanted;
        case 13:
            return state < wanted;
        case 14:
            return state <= wanted;
        default:
            return state == wanted;
    }
}

bool BuiltIn(const AdventureConditionData& data, const Context& context) {
    using enum AdventureConditionData_Type;
    const auto quest = [&](int32_t id) { return context.mainSystem.QuestManager().GetQuestById(id); };
    switch (data.type) {
        case Always:
            return true;
        case Never:
            return false;
        case All:
        case Any:
            // Thrown instead of counted as false, so that old data is noticed. Lists say the same
            // with BlockEnterAll and BlockEnterAny.
            throw std::logic_error("Trying to evaluate deprecated legacy condition type: " + NameOf(data.type));
        case EntityFlag:
        case HasAllEntityFlag:
            return OfEntity(data, context, [&](const Entity& entity) { return entity.CheckFlagAll(data.entityFlag); });
        case HasAnyEntityFlag:
            return OfEntity(data, context, [&](const Entity& entity) { return entity.CheckFlagAny(data.entityFlag); });
        case EntityLocalFlag:
        case HasAllEntityLocalFlag:
            return OfEntity(data, context, [&](const Entity& entity) { return entity.CheckLocalFlagAll(data.entityFlag); });
        case HasAnyEntityLocalFlag:
            return OfEntity(data, context, [&](const Entity& entity) { return entity.CheckLocalFlagAny(data.entityFlag); });
        case QuestRange: {
            const Quest *from = quest(data.refQuestId), *to = quest(data.refQuestId2);
            // Two quests bound the range: the first must have come at least this far, the second
            // at most that far. If either is missing, the condition fails.
            return from && to && from->GetState() >= data.questState && to->GetState() <= data.questState2;
        }
        case QuestState: {
            const Quest* found = quest(data.refQuestId);
            // Each state has its own bit: a mask of 6, binary 110, accepts the states 1 and 2.
            return found && (data.questStateAsFlag >> int32_t(found->GetState()) & 1);
        }
        default:
            break;
    }
    const ConditionKind kind = KindOf(data.type);
    // Whatever is left must compare the state of a quest or a step. Other types need an added
    // evaluator, and without one they are an error, not a silent false.
    if (kind != ConditionKind::Quest && kind != ConditionKind::QuestStep) throw std::logic_error("nobody decides " + NameOf(data.type));
    const Quest* found = quest(data.refQuestId);
    if (!found) return false;
    return Compare(int32_t(data.type),
                   kind == ConditionKind::Quest ? int32_t(found->GetState()) : int32_t(found->GetStepState(data.refQuestStepId)));
}

}  // namespace

void AdventureConditionChecker::AddCustomEvaluator(CustomEvaluator evaluator) {
    std::vector<CustomEvaluator>& all = CustomEvaluators();
    // An evaluator added twice is kept once, at its first place, and that place matters for the
    // order in which they are asked.
    if (std::ranges::find(all, evaluator) == all.end()) all.push_back(evaluator);
}

bool AdventureConditionChecker::Evaluate(const AdventureConditionData& data, const Context& context) {
    const std::vector<CustomEvaluator>& custom = CustomEvaluators();
    // The last one added is asked first, so it can overrule earlier ones and the built-in rules.
    // PassThrough hands the question on. The comparison with `invert` flips the result: True
    // becomes false when it is set.
    for (size_t i = custom.size(); i-- > 0;) {
        const CustomEvaluatorResult result = custom[i](data, context);
        if (result != CustomEvaluatorResult::PassThrough) return (result == CustomEvaluatorResult::True) != data.invert;
    }
    return BuiltIn(data, context) != data.invert;
}

bool AdventureConditionChecker::EvaluateArrayEx(const List<AdventureConditionData>& datas, size_t pos, size_t end, const Context& context,
                                                bool logicalAnd) {
    for (; pos < end; ++pos) {
        const AdventureConditionData& data = datas[pos];
        // An ignored type counts neither for nor against, as if it weren't in the list.
        if (std::ranges::find(context.ignoreConditionTypes, data.type) != context.ignoreConditionTypes.end()) continue;
        bool value;
        if (data.type == AdventureConditionData_Type::BlockEnterAll || data.type == AdventureConditionData_Type::BlockEnterAny) {
            // With A, BlockEnterAny, B, C, its leave and D at 0 to 5, `leave` is 4: the call looks
            // at 2 and 3, and the loop goes on at 5. The block's own kind decides how its contents
            // combine, whatever holds outside.
            const size_t leave = AdventureConditionData::IndexOfConditionBlockLeave(datas, pos, end);
            value = EvaluateArrayEx(datas, pos + 1, leave, context, data.type == AdventureConditionData_Type::BlockEnterAll) != data.invert;
            pos = leave;
        } else {
            value = Evaluate(data, context);
        }
        // The first false settles an "and", the first true an "or"; what follows isn't evaluated.
        if (value != logicalAnd) return value;
    }
    // Nothing has settled it: an "and" holds and an "or" doesn't. The same goes for an empty list,
    // an empty block, and one in which everything was ignored.
    return logicalAnd;
}

}  // namespace game
