#include <gtest/gtest.h>

#include "account/team/SquadSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// What a supporter does for the others is worth a part of a hero's power, not half of it.
TEST(MissingSupporter, IsNamedOnlyWhenNearlyAsStrongAsTheWeakestWhoGoes) {
    const GameData data = GameData::World();
    constexpr int32_t Dovan = 1, Cressa = 3, Linsa = 6, Sennet = 11;
    const struct {
        int32_t linsa, sennet;  // levels
        bool linsaGoes;
        const char* named;
    } cases[] = {{30, 10, false, "6"}, {10, 30, false, "11"}, {10, 10, false, ""}, {10, 30, true, ""}};
    for (const auto& c : cases) {
        TeamSchema team;
        SquadSchema squad;
        const auto add = [&](int32_t race, int32_t level, bool goes) {
            const auto hero = std::make_shared<ActorSchema>();
            hero->_id = String(std::to_string(race));
            hero->race = race;
            hero->grade = 3;
            hero->level = level;
            team.actors.push_back(hero);
            if (goes) squad.slots.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = hero->_id}));
        };
        add(Dovan, 20, true);
        add(Cressa, 20, true);
        add(Linsa, c.linsa, c.linsaGoes);
        add(Sennet, c.sennet, false);
        const Ptr<ActorSchema> supporter = SquadSchemaUtil::FindMissingSupporter(squad, team);
        EXPECT_EQ(supporter ? supporter->_id : String(""), c.named) << &c - cases;
    }
}

}  // namespace
}  // namespace game
