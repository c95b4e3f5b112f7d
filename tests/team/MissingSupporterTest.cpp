#include <gtest/gtest.h>

#include "account/team/SquadSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// What somebody mends is worth a part of a hero's power, not half of it.
TEST(MissingSupporter, IsNamedWhenHeMendsAndIsNearlyAsStrongAsTheWeakestWhoGoes) {
    const GameData data = GameData::World();
    constexpr int32_t Dovan = 1, Cressa = 3, Linsa = 6, Delfa = 15, Sennet = 11;
    const struct {
        int32_t linsa, delfa;  // levels
        bool linsaGoes;
        const char* named;
    } cases[] = {{30, 10, false, "6"}, {10, 30, false, "15"}, {10, 10, false, ""}, {10, 30, true, ""}};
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
        add(Delfa, c.delfa, false);
        add(Sennet, 40, false);  // she mends nobody
        const Ptr<ActorSchema> supporter = SquadSchemaUtil::FindMissingSupporter(squad, team);
        EXPECT_EQ(supporter ? supporter->_id : String(""), c.named) << &c - cases;
    }
}

}  // namespace
}  // namespace game
