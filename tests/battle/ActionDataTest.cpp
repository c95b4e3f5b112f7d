/*
 * Checks the authored action files in content/actiondata against the code that reads them and
 * against some rules of play. The first test goes from the world's races to their skills and the
 * reach of their blows; the other two go through the files directly. Paths are relative, so the
 * tests must run from the directory that holds content.
 */
#include "battle/rules/skill/ActionData.h"

#include <filesystem>

#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "engine/record/RecordJson.h"
#include "tests/data/GameData.h"
#include "tools/content/ActionFiles.h"

namespace game {
namespace {

TEST(ActionDataTest, EveryFighterOfTheWorldReachesSomebodyWithItsFirstBlow) {
    const GameData world = GameData::World();
    // The loader is static and would outlive this test, which is why it is cleared at the end.
    RuntimeActionData::load = [](const String& model) { return content::LoadActions("content/actiondata/" + model + ".json"); };
    int fighters = 0;
    for (const auto& [type, race] : ActorRows().raceDataMap) {
        const auto data = RuntimeActionData::Of(race->modelName);
        for (const auto& known : race->actorSkillList) {
            const SkillData* skill = RowOf::Skill(known->skillType);
            // Of the default-slot skills just the first animation is measured; a skill without
            // animations has no blow to measure.
            if (!skill || !skill->HasTag(int32_t(SkillTagType::DefaultSlot)) || skill->animationTypes.empty()) continue;
            ++fighters;
            EXPECT_GT(data->GetMaxActionRange(AnimationStateUtility::Parse(skill->animationTypes[0].View())), 0)
                << race->modelName << " (" << type << ")";
        }
    }
    // Fails if the filter above let nobody through, since the loop would then have checked
    // nothing.
    EXPECT_GT(fighters, 0);
    RuntimeActionData::load = nullptr;
}

TEST(ActionDataTest, NothingThatAuthorsWroteIsReadPast) {
    for (const auto& file : std::filesystem::directory_iterator("content/actiondata")) {
        const Ptr<const Json> json = content::LoadActions(file.path().string());
        for (const Json& step : (*json)["datas"]) {
            const ActionKindBase* kind = ActionKindBase::Find(step["type"].Text());
            // An assertion and not an expectation, because kind is dereferenced below.
            ASSERT_TRUE(kind) << file.path() << ": " << step["type"].Text();
            const std::string_view value = step["value"].Text();
            // The members are the JSON after the first "@": from Move@{"duration":1} the part
            // {"duration":1} is parsed. Without an "@", npos + 1 wraps to 0 and the whole text is
            // taken.
            const Ptr<const Json> members = Json::Parse(value.substr(value.find('@') + 1));
            std::vector<JsonProblem> problems;
            // The object filled here is thrown away; what counts is the list of problems, each
            // reported as a failure of its own.
            ReadJson(*members, kind->type, kind->make().get(), &problems);
            for (const JsonProblem& problem : problems) ADD_FAILURE() << value << ": " << problem.where << ": " << problem.what;
        }
    }
}

/// Where others play, what somebody has got by his blow comes back from the server first.
TEST(ActionDataTest, NobodyIsDazedForMissingBeforeHeCanKnowThatHeHasStruck) {
    constexpr float Way = 0.25f;
    int misses = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/actiondata")) {
        const Ptr<const Json> json = content::LoadActions(file.path().string());
        for (const Json& missed : (*json)["datas"]) {
            if (!missed["key"].Text().ends_with(".missed")) continue;
            ++misses;
            for (const Json& blow : (*json)["datas"]) {
                // Only moves of the same clip matter. Each is compared, so the one that ends last
                // decides.
                if (blow["type"].Text() != "Move" || blow["clipName"].Text() != missed["clipName"].Text()) continue;
                const std::string_view value = blow["value"].Text();
                const double ends = blow["time"].Double() + (*Json::Parse(value.substr(value.find('@') + 1)))["duration"].Double();
                // A move that starts at 0.5 and lasts 0.2 ends at 0.7, so the missed step may come
                // no earlier than 0.95.
                EXPECT_GE(missed["time"].Double(), ends + Way) << file.path();
            }
        }
    }
    EXPECT_GT(misses, 0);
}

}  // namespace
}  // namespace game
