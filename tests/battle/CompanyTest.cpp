/*
 * Checks how the player's heroes behave in a fight, and how the scenes after it are filled with
 * them. Each test holds a BattleContent and then a BattleRunner on stage 101040, in that order,
 * because the runner reads through the content's hooks. The fighting tests step the battle and
 * watch the heroes; those about scenes build figures by hand, call CompanyRole::Cast or Dress and
 * read what was changed in place.
 */
#include <gtest/gtest.h>

#include <map>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "data/TeamRecords.h"
#include "engine/model/Figure.h"
#include "engine/object/World.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// A new player's company, led by hand, in a fight that doesn't end: everybody gets back what he loses.
TEST(Company, KeepsItsGreatSkillsForThePlayerWhileAllAreWell) {
    const BattleContent content;
    constexpr float Long = 40, Hurt = 0.3f;  // by themselves heroes would have used theirs long before
    BattleRunner battle(101040, 1, "Yard", 1, true);
    // Counts great skills of heroes whom nobody controls; what the leader uses while he is
    // controlled is left out.
    int used = 0;
    for (const auto& hero : Stage::PlayerGroup()->Actors())
        hero->Events().SkillUse.Add([&](IActor& who, Skill& skill) { used += !who.IsControlled() && skill.IsUltimateSlot(); });
    // until is a time of the battle, not a length, so the second call runs from 40 to at most 80
    // seconds. After each step the living are reset, the leader to leaderHas of his health and the
    // rest to all of it. The first great skill ends the loop.
    const auto fight = [&](float leaderHas, float until) {
        while (!used && battle.Seconds() < until) {
            battle.Step();
            for (const auto& actor : ActorManager::Instance().Actors())
                if (actor && !actor->IsDead()) actor->SetCurHp(actor->MaxHp() * (actor.Get() == Stage::PlayerActor() ? leaderHas : 1));
        }
    };
    fight(1, Long);
    EXPECT_EQ(used, 0) << "after " << battle.Seconds() << " s";
    fight(Hurt, 2 * Long);
    EXPECT_GT(used, 0) << "the leader is in need";
}

/// Small skills would take all the mana, before it is enough for a great one.
TEST(Company, ComesToItsGreatSkillsAgainInALongFight) {
    const BattleContent content;
    constexpr float Long = 150;
    BattleRunner battle(101040, 1, "Yard", 30);
    // Indexing adds a 0 for a hero who never used one, so the check at the end fails for him
    // instead of passing him over.
    std::map<const IActor*, int> used;
    for (const auto& hero : Stage::PlayerGroup()->Actors())
        hero->Events().SkillUse.Add([&](IActor& who, Skill& skill) { used[&who] += skill.IsUltimateSlot(); });
    while (battle.Seconds() < Long) {
        battle.Step();
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead()) actor->SetCurHp(actor->MaxHp() * 0.9f);
    }
    // A second use shows that mana was gathered again after the first.
    for (const auto& hero : Stage::PlayerGroup()->Actors()) EXPECT_GE(used[hero.Get()], 2) << hero->Parameter().RaceType();
}

TEST(Company, StepsBackWhenItIsHurtUnlessOthersPlayToo) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    IActor& hurt = *Stage::PlayerGroup()->Actors().back();
    while (battle.Seconds() < 12) battle.Step();  // at first nobody does
    ASSERT_FALSE(hurt.IsDead() || hurt.IsControlled());
    hurt.SetCurHp(1);
    // The type is switched on the running mode, while the hero and his one point of health stay as
    // they are, so the answer can differ by the mode alone.
    for (const auto& [mode, mayGo] :
         {std::pair{GameModeType::Normal, true}, {GameModeType::Raid, false}, {GameModeType::Dominion, false}}) {
        Stage::CurrentMode().Type = mode;
        EXPECT_EQ(hurt.AISystem().CanFallback(), mayGo) << int(mode);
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
    // written holds the races the scene names, played those expected after Cast. In the first case
    // fought[1] keeps his role, and 9, who wasn't in the fight, gives his to the leader. In the
    // second the leader is missing and takes the first role, though its owner fought.
    const struct {
        const char* what;
        std::vector<int32_t> written, played;
    } cases[] = {
        {"who led comes for who stayed at camp", {fought[1], AtCamp}, {fought[1], leader}},
        {"who led is there, whoever else was", {fought[1], fought[2]}, {leader, fought[2]}},
        {"all were there", {leader, fought[1]}, {leader, fought[1]}},
    };
    for (const auto& c : cases) {
        // A new parent for each case, so that Cast is given only the roles of that case.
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

TEST(Company, WhoeverPlaysHimselfInASceneIsntThereTwice) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    const IActor& leader = *Stage::PlayerActor();
    GameObject& scene = Stage::Instance()->GetWorld().Create("Scene");
    // This figure has the leader's model but no CompanyRole, so Cast has to know him by the model
    // and give the open role to another hero.
    scene.GetWorld().Create("Himself", &scene).Add<Figure>().SetModel(LoadAsset<const Model>(leader.ModelData().modelName));
    GameObject& other = scene.GetWorld().Create("Other", &scene);
    other.Add<Figure>();
    constexpr int32_t AtCamp = 9;
    CompanyRole& role = other.Add<CompanyRole>();
    role.raceType = AtCamp;
    CompanyRole::Cast(scene);
    EXPECT_NE(role.raceType, leader.Parameter().RaceType());
    EXPECT_NE(role.raceType, AtCamp) << "one of the others has come";
}

TEST(Company, WhoComesForSomebodyFallenStands) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    // Ends as the last hero in the group who isn't the leader.
    IActor* fallen = nullptr;
    for (const auto& hero : Stage::PlayerGroup()->Actors())
        if (hero.Get() != Stage::PlayerActor()) fallen = hero.Get();
    fallen->SetCurHp(0);
    fallen->Dead(nullptr);
    GameObject& scene = Stage::Instance()->GetWorld().Create("Scene");
    const auto add = [&]() -> GameObject& {
        GameObject& object = scene.GetWorld().Create("Figure", &scene);
        object.Add<Figure>().SetModel(LoadAsset<const Model>(fallen->ModelData().modelName));
        return object;
    };
    // At the first Cast the fallen hero appears only as a role, which goes to the leader, who
    // needs no help up. Before the second a figure with his model and no role is added: there he
    // plays himself, and that figure gets HelpedUp.
    GameObject& silent = add();
    silent.Add<CompanyRole>().raceType = fallen->Parameter().RaceType();
    CompanyRole::Cast(scene);
    EXPECT_EQ(silent.Get<CompanyRole>()->raceType, Stage::PlayerActor()->Parameter().RaceType());
    EXPECT_FALSE(silent.Get<HelpedUp>());
    GameObject& himself = add();
    CompanyRole::Cast(scene);
    EXPECT_TRUE(himself.Get<HelpedUp>());
}

TEST(Company, StrikesByTheSoundOfWhatEachIsKnownBy) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    const struct {
        int32_t race, sound;
    } cases[] = {{1, 0}, {21, 1}, {8, 2}, {9, 3}, {4, 4}, {2, 5}, {3, 6}, {16, 7}, {6, 8}, {10001, -1}};  // from sword to orb; a creature
    for (const auto& c : cases) {
        // Only the ModelData of the spawned figure is read, so the battle is never stepped.
        const GameObject* figure = ModelLoader::SpawnByType(c.race, 0);
        ASSERT_TRUE(figure) << c.race;
        EXPECT_EQ(figure->Get<ModelData>()->impactSound, c.sound) << c.race;
    }
}

TEST(Company, ComesToScenesInWhatItWearsUnlessTheySayWhatItWore) {
    const BattleContent content;
    BattleRunner battle(101040, 1, "Yard", 1, true);
    constexpr int32_t Festival = 3, Awake = 2;
    const auto team = std::make_shared<TeamSchema>();
    const auto dovan = std::make_shared<ActorSchema>();
    dovan->race = 1;
    dovan->costume = Festival;
    team->actors = {dovan};
    // Dress looks up the costume in the session's team, so the session has to be filled first.
    Session::Instance().Init(team);
    GameObject& scene = Stage::Instance()->GetWorld().Create("Scene");
    const auto add = [&](const char* model, int32_t costume) -> Figure& {
        Figure& figure = scene.GetWorld().Create(model, &scene).Add<Figure>();
        figure.SetModel(LoadAsset<const Model>(model));
        figure.costume = costume;
        return figure;
    };
    const Figure &himself = add("dovan", 0), &earlier = add("dovan", Awake), &keeper = add("rivetta", 0);
    CompanyRole::Dress(scene);
    // A costume of 0 means that the scene names none, so the first figure takes 3 from the team.
    // One that is named, 2, stays, and rivetta, who isn't in the team, keeps 0.
    EXPECT_EQ(himself.costume, Festival);
    EXPECT_EQ(earlier.costume, Awake);
    EXPECT_EQ(keeper.costume, 0);
}

}  // namespace
}  // namespace game
