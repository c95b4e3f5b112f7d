/*
 * Tries the plate by itself, without a view or a score around it. The fixture builds a pool, a
 * field and a plate of radius 150 in the world. Throw then moves a point inwards until Meet
 * reports something, and the tests change what lies on that line by Put, StartRotation and Sweep.
 */
#include "screens/minigame/KnifeHitPlate.h"

#include "engine/object/World.h"
#include "tests/ui/GameFixture.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

class KnifeHitPlateTest : public GameFixture {
protected:
    KnifeHitPlateTest() {
        for (const char* path : {"ui/prefab/KnifeHitKnife", "ui/prefab/KnifeHitBonusItem"})
            templates[path] = R"({"name":"Piece","components":[{"type":"KnifeHitFallen"}]})";
        World& world = app.GetWorld();
        world.Create("Pool").Add<UISpawnPool>();
        plate = &world.Create("Plate", &world.Create("Field")).Add<KnifeHitPlate>();
        plate->radius = 150;
        plate->Reset();
        Frames(1);
    }
    /// What a knife meets that flies in along its line, and how far its point is from the middle then.
    std::pair<KnifeHitObjectType, float> Throw() {
        KnifeHitObjectType met{};
        // Begins well outside the radius of 150 and goes in by whole steps, so a bare plate gives
        // exactly 150; the loop ends only when Meet finds something.
        float point = 400;
        while (!plate->Meet(point, met)) point -= 1;
        return {met, point};
    }
    KnifeHitPlate* plate = nullptr;
};

TEST_F(KnifeHitPlateTest, AKnifeSticksWhereItArrivedAndTurnsWithThePlate) {
    EXPECT_EQ(Throw(), std::pair(KnifeHitObjectType::Plate, 150.0f));
    plate->StartRotation(37);
    Frames(40);
    // The plate has turned by now, yet angle 0 still means the line of flight: the knife must be
    // seen at (170, 0), 20 beyond the rim.
    plate->Put(KnifeHitObjectType::Knife, 0);
    const GameObject& knife = *plate->Object().Children().back();
    const Vec3 seen = knife.Position() - plate->Object().Position();
    EXPECT_NEAR(seen.x, 170, 0.01f);
    EXPECT_NEAR(seen.y, 0, 0.01f);
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Knife);
    Frames(40);  // it has turned away
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Plate);
}

TEST_F(KnifeHitPlateTest, TheFirstThingOnTheWayIsMet) {
    plate->Put(KnifeHitObjectType::Item, 0);
    plate->Put(KnifeHitObjectType::Knife, 180);  // on the far side
    plate->Put(KnifeHitObjectType::Knife, 20);   // beside the line
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Item);
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Plate) << "a plum is there once";
    // 4 degrees off the line is near enough to be struck, where 20 was not.
    plate->Put(KnifeHitObjectType::Knife, 4);
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Knife);
    plate->Sweep(false);
    EXPECT_EQ(Throw().first, KnifeHitObjectType::Plate);
}

}  // namespace
}  // namespace game
