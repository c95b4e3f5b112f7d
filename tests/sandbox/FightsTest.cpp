#include "sandbox/Fights.h"

#include "data/HeroRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"
#include "tests/battle/BattleSources.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

class FightsTest : public RoadFixture {
protected:
    FightsTest() {
        UseBuiltContent();
        LoadRules(ContentFiles::Read("data/balance.zip").value());
    }
    ~FightsTest() override { app.GetWorld().Enter(); }

    static Fights::Side SideOf(const char* name, const ActorSchema& fighter, const List<Ptr<ItemSchema>>& wears) {
        const auto own = [name](const auto& record) {
            const auto copy = Clone(record);
            copy->teamId = name;
            return copy;
        };
        List<Ptr<ItemSchema>> items = Empty;
        for (const auto& item : wears) items.push_back(own(*item));
        const Ptr<SquadSchema> squad = own(SquadSchema());
        squad->slots = {std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = fighter._id})};
        return Fights::Side::Of(name, {own(fighter)}, items, squad);
    }

    BattleSources sources;
};

TEST_F(FightsTest, WhoeverIsBetterDressedWins) {
    constexpr int32_t Race = 1;
    const ActorSchema& hero = *Neighbours::With(Race).at(0)->FindActorByRaceType(Race);
    List<Ptr<ItemSchema>> gear = Empty;
    for (const auto& item : hero.GetAllPresetEquips())
        if (item) gear.push_back(item);
    ASSERT_FALSE(gear.empty());
    const Fights::Side dressed = SideOf("dressed", hero, gear), bare = SideOf("bare", hero, Empty);
    EXPECT_TRUE(Fights::IsWonByRed(Fights::Write({dressed, bare, 1})));
    EXPECT_FALSE(Fights::IsWonByRed(Fights::Write({bare, dressed, 1})));
}

}  // namespace
}  // namespace game
