#include "battle/rules/skill/ActionData.h"

#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

TEST(ActionDataTest, EveryFighterOfTheWorldReachesSomebodyWithItsFirstBlow) {
    const GameData world = GameData::World();
    RuntimeActionData::load = [](const String& model) { return Json::Load("content/actiondata/" + model + ".json"); };
    int fighters = 0;
    for (const auto& [type, race] : BalanceManager::GetActorBalanceData()->raceDataMap) {
        const auto data = RuntimeActionData::Of(race->modelName);
        for (const auto& known : race->actorSkillList) {
            const SkillData* skill = BalanceManager::GetSkillBalanceData()->FindSkillData(known->skillType);
            if (!skill || !skill->HasTag(int32_t(SkillTagType::DefaultSlot)) || skill->animationTypes.empty()) continue;
            ++fighters;
            EXPECT_GT(data->GetMaxActionRange(AnimationStateUtility::Parse(skill->animationTypes[0].View())), 0)
                << race->modelName << " (" << type << ")";
        }
    }
    EXPECT_GT(fighters, 0);
    RuntimeActionData::load = nullptr;
}

}  // namespace
}  // namespace game
