#pragma once

#include <span>

#include "account/adventure/QuestData.h"

namespace game {

class AdventureMainSystem;
class Entity;
class Quest;

/// Whether conditions hold now.
///
/// What flags and quests say, it knows. The rest (the team's level, special quests, raids) is decided by evaluators of those who know it;
/// a condition that nobody can decide is an error.
class AdventureConditionChecker {
public:
    struct Context {
        const AdventureMainSystem& mainSystem;
        const Quest* selfQuest = nullptr;    // on whose behalf one asks
        const Entity* selfEntity = nullptr;  // stands in for an entity that isn't named
        std::span<const AdventureConditionData_Type> ignoreConditionTypes = {};
    };
    enum class CustomEvaluatorResult { False, True, PassThrough };
    using CustomEvaluator = CustomEvaluatorResult (*)(const AdventureConditionData& data, const Context& context);
    /// Once each. The last one added is asked first, also about what is known here.
    static void AddCustomEvaluator(CustomEvaluator evaluator);

    static bool Evaluate(const AdventureConditionData& data, const Context& context);
    static bool Evaluate(const List<AdventureConditionData>& datas, const Context& context) {
        return datas.empty() || EvaluateArrayEx(datas, 0, datas.size(), context, true);
    }
    static bool EvaluateArrayEx(const List<AdventureConditionData>& datas, size_t pos, size_t end, const Context& context, bool logicalAnd);
};

}  // namespace game
