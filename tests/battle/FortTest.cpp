#include <gtest/gtest.h>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/fort/GuildFortress.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/GuildWarRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "tests/battle/BattleRunner.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

/// Heroes at those places, all of a company.
Ptr<GuildWarFortressSchema> Fort(std::initializer_list<Vec2> places) {
    const auto fort = std::make_shared<GuildWarFortressSchema>();
    fort->season = 1;
    fort->team = std::make_shared<TeamSchema>();
    for (const Vec2 place : places) {
        constexpr int32_t Level = 20, Races[] = {1, 2, 3};
        const Ptr<ActorSchema> hero = GameCharacterMaker::MakeStranger(Races[fort->heroLocations.size() % std::size(Races)], Level);
        fort->team->actors.push_back(hero);
        const auto location = std::make_shared<GuildWarFortressHeroLocationSchema>();
        *location = {hero->_id, place.x, place.y};
        fort->heroLocations.push_back(location);
    }
    return fort;
}

TEST_F(GameFixture, ARoomOfAFortHoldsSoManyOfAKind) {
    const BattleContent content;
    BattleContent::AddGround(app.GetWorld(), "House_Fort");
    Stage::Instance()->Init(GameModeType::GuildFortressLayout, 0, nullptr);
    const Ptr<GuildWarFortressSchema> fort = Fort({{-4, -3}, {0, -3}, {4, -3}, {0, -23}});
    const auto own = std::make_shared<GuildWarFortressUnitSchema>();
    *own = {"tower", 106};  // three squares wide
    fort->units.push_back(own);
    const auto place = std::make_shared<GuildWarFortressUnitLocationSchema>();
    *place = {"tower", 0.5f, -7.5f, 90};
    fort->unitLocations.push_back(place);
    GuildFortress& fortress = GuildFortress::Instance();
    fortress.Load(*fort);

    using enum GuildFortressUnitCategoryType;
    const Vec3 first{0, 0, -6}, second{0, 0, -26};
    EXPECT_EQ(fortress.GetPopulation(Hero, first), 3);
    EXPECT_EQ(fortress.GetPopulation(Hero, second), 1);
    EXPECT_EQ(fortress.GetPopulation(Tower, first), 1);
    EXPECT_TRUE(fortress.IsMaxPupulation(Hero, first));
    EXPECT_FALSE(fortress.IsMaxPupulation(Hero, second));
    for (const auto& actor : ActorManager::Instance().Actors())
        EXPECT_FALSE(static_cast<GuildFortressUnit&>(*actor).IsInWrongPlace()) << actor->Position().x << ", " << actor->Position().z;

    const auto put = [](Vec3 at) {
        return GuildFortress::CreateUnit(GuildFortressUnitContext::Create(GameCharacterMaker::MakeStranger(1, 1)), at, 0, false);
    };
    EXPECT_TRUE(put({-4, 0, -9})->IsInWrongPlace()) << "one too many in the first room";
    EXPECT_FALSE(put({4, 0, -23})->IsInWrongPlace());
    EXPECT_TRUE(put({0, 0, -23})->IsInWrongPlace()) << "somebody stands there";
    EXPECT_EQ(put({0, 0, -16}), nullptr) << "between two rooms";
}

}  // namespace
}  // namespace game
