/*
 * Gives battles their content: actions of models, walkable ground and behaviour trees, read by
 * name when asked for. It also finds the times that skill texts quote, by walking through a
 * model's action steps in the order of the skill's animations.
 */
#include "account/hero/SkillDescTool.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/ActionData.h"
#include "client/Client.h"
#include "content/ContentFiles.h"

namespace game {

/// Seconds that the n-th area on the ground lasts, or that pass between its blows: skills' texts tell them. Projectiles and pulls have
/// none.
static std::optional<float> TimeOfAction(const String& modelName, const List<String>& animations, std::string_view kind, int32_t n,
                                         std::string_view field) {
    // Other kinds and fields have no time here, and the model's data isn't even fetched for them.
    if (kind != "createaoe" || (field != "duration" && field != "interval")) return std::nullopt;
    const std::shared_ptr<const RuntimeActionData> data = RuntimeActionData::Of(modelName);
    List<AnimationStateCategoryType> seen = Empty;
    for (const String& animation : animations) {
        const AnimationStateCategoryType category = AnimationStateUtility::Category(AnimationStateUtility::Parse(animation.View()));
        // Two animations of one category lead to the same states; without this their areas would
        // be counted twice.
        if (seen.Contains(category)) continue;
        seen.push_back(category);
        for (const AnimationStateType state : AnimationStateUtility::GetCategoryAnimStates(category))
            for (const RuntimeActionData::Step& step : data->Steps()) {
                const auto* area = step.state == state ? dynamic_cast<const ActionArg::CreateAoE*>(step.arg.get()) : nullptr;
                // Counts down from n, starting at zero. With n = 2, one area in the first category
                // and two in the second, n goes 2, 1, 0 and the third area answers.
                if (area && n-- == 0) return field == "duration" ? area->duration.value : area->interval.value;
            }
    }
    // Fewer than n + 1 areas were found.
    return std::nullopt;
}

/// What fighters do during their animations, and how they think.
static const StartupHook battles(100, "loose battle data", [](Client&) {
    SkillDescTool::timeOfAction = TimeOfAction;
    RuntimeActionData::load = [](const String& model) { return ContentFiles::ReadJson("actiondata/" + model + ".json"); };
    Ground::load = [](const String& mesh) { return ContentFiles::Read("navmesh/" + mesh + ".navmesh"); };
    BehaviorTree::load = [](const String& name) {
        Ptr<const Json> tree = ContentFiles::ReadJson("tree/" + name + ".json");
        if (!tree) LogError("no tree " + name);
        return tree;
    };
});

}  // namespace game
