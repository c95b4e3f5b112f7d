/*
 * Checks when a squad without a healer is advised to take one, and whom. The first test asks
 * `SquadSchemaUtil` directly with teams built by hand; the second goes through `SquadEditor`,
 * where a healer may already be placed in a neighbouring squad.
 */
#include <gtest/gtest.h>

#include "account/team/SquadSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "screens/team/SquadEditor.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

/// What somebody mends is worth a part of a hero's power, not half of it.
TEST(MissingSupporter, IsNamedWhenHeMendsAndIsNearlyAsStrongAsTheWeakestWhoGoes) {
    const GameData data = GameData::World();
    constexpr int32_t Dovan = 1, Cressa = 3, Linsa = 6, Delfa = 15, Sennet = 11;
    // Those who go are at level 20. At 30 against 10 the stronger mender is named, whichever of
    // the two it is; with both at 10 nobody is strong enough; and once Linsa goes, Delfa isn't
    // named even at 30. `named` is the hero's id, which is the race number as text.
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
        // Nobody found is compared as "". The pointer difference is the row of the table, which
        // tells the failing case.
        EXPECT_EQ(supporter ? supporter->_id : String(""), c.named) << &c - cases;
    }
}

/// The Great Stage has three squads: whoever mends in one of them isn't advised for the next.
TEST_F(AccountFixture, WhoMendsInAnotherSquadIsNotMissingHere) {
    const GameData data = GameData::World();
    constexpr int32_t First = SquadSchema::FlagPvpGrandSquad1Idx, Dovan = 1, Linsa = 6;
    Session::Instance().Init(Team(77, R"({"actors":[{"_id":"#1","teamId":"#77","race":1,"grade":3,"level":10},
                                                    {"_id":"#6","teamId":"#77","race":6,"grade":3,"level":30}]})"));
    SquadViewParam param;
    param.initialSquadIdx = First;
    SquadEditor editor;
    editor.Begin(param, SquadEditor::Rules::League);
    // Qualified, because the fixture's own `Team(int, ...)` hides the global function.
    editor.Assign(0, game::Team().FindActor(Id(Linsa)));
    editor.ChangeSquadIdx(First + 1);
    editor.Assign(0, game::Team().FindActor(Id(Dovan)));
    editor.CurrentSquad()->slots[0]->isControlActor = false;  // he could make room
    EXPECT_EQ(editor.FindMissingSupporter(), nullptr);
    // Emptying her slot in the first squad is the one thing that changes between the two
    // questions, so her place there was why she wasn't named before.
    game::Team().GetSquad(First)->slots[0]->actorId = NilId;
    EXPECT_EQ(editor.FindMissingSupporter(), game::Team().FindActor(Id(Linsa)));
}

}  // namespace
}  // namespace game
