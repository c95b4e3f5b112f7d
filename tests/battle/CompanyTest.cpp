#include <gtest/gtest.h>

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "engine/model/Figure.h"
#include "engine/object/World.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// A new player's company, led by hand.
TEST(Company, KeepsItsGreatSkillsForThePlayerWhileAllAreWell) {
    const BattleContent content;
    constexpr float Patience = 40, InNeed = 0.35f;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    battle.EquipAsAdvised();
    float least = 1;
    for (const auto& hero : Stage::PlayerGroup()->Actors())
        hero->Events().SkillUse.Add([&](IActor& who, Skill& skill) {
            if (!who.IsControlled() && skill.IsUltimateSlot()) EXPECT_LE(least, InNeed) << "after " << battle.Seconds() << " s";
        });
    while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
        battle.Step();
        for (const auto& hero : Stage::PlayerGroup()->Actors()) least = std::min(least, hero->CurHpRatio());
    }
}

TEST(Company, PlaysTheScenesAfterItsFightsItself) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    const int32_t leader = Stage::PlayerActor()->Parameter().RaceType();
    std::vector<int32_t> fought;
    for (const auto& hero : Stage::PlayerGroup()->Actors()) fought.push_back(hero->Parameter().RaceType());
    ASSERT_GE(fought.size(), 3u);
    constexpr int32_t AtCamp = 9;
    const struct {
        const char* what;
        std::vector<int32_t> written, played;
    } cases[] = {
        {"who led comes for who stayed at camp", {fought[1], AtCamp}, {fought[1], leader}},
        {"who led is there, whoever else was", {fought[1], fought[2]}, {leader, fought[2]}},
        {"all were there", {leader, fought[1]}, {leader, fought[1]}},
    };
    for (const auto& c : cases) {
        GameObject& scene = Stage::Instance()->GetWorld().Create("Scene");
        std::vector<CompanyRole*> roles;
        for (const int32_t race : c.written) {
            GameObject& figure = scene.GetWorld().Create("Figure", &scene);
            figure.Add<Figure>();
            roles.push_back(&figure.Add<CompanyRole>());
            roles.back()->raceType = race;
        }
        CompanyRole::Cast(scene);
        for (size_t i = 0; i < roles.size(); ++i) EXPECT_EQ(roles[i]->raceType, c.played[i]) << c.what << ", " << i;
    }
}

}  // namespace
}  // namespace game
