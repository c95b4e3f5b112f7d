/*
 * Checks which squad the awakening popup proposes for a hero. The balance tables are loaded before
 * the session is filled with four heroes and one main squad, from which SquadFor builds its
 * answer.
 */
#include "screens/hero/AwakeningPopups.h"
#include "tests/team/AccountFixture.h"

namespace game {

using AwakeningSquadTest = AccountFixture;

TEST_F(AwakeningSquadTest, TheHeroLeadsAndTheEverydaySquadFollowsAsFarAsThereIsRoom) {
    const GameData data{{"TeamBalanceData", R"({"defaultMaxActorNumInSquad":4})"},
                        {"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1},"2":{"type":2},"3":{"type":3},"9":{"type":9}}})"}};
    Session::Instance().Init(Team(
        77,
        R"({"actors":[{"_id":"#9","teamId":"#77","race":9},{"_id":"#1","teamId":"#77","race":1},{"_id":"#2","teamId":"#77","race":2},{"_id":"#3","teamId":"#77","race":3}],
        "squads":[{"_id":"#20","teamId":"#77","idx":0,"slots":[{"actorId":"#1","isControlActor":true},{"actorId":"#2"},{"actorId":"#9"},{"actorId":"#3"}]}]})"));
    const ActorSchema& hero = *game::Team().FindActorByRaceType(9);
    const auto squad = UIAwakeningEntryPopup::SquadFor(hero);
    std::vector<String> ids;
    for (const auto& slot : squad->slots) ids.push_back(slot->actorId);
    // Hero 9 stood third in the main squad. He moves to the front and takes over control from 1,
    // the rest keep their order, and he is not listed twice.
    EXPECT_EQ(ids, (std::vector{Id(9), Id(1), Id(2), Id(3)}));
    EXPECT_EQ(squad->GetControlActor()->actorId, Id(9));
    EXPECT_EQ(UIAwakeningEntryPopup::SquadFor(hero), squad) << "what was chosen stays";

    game::Team().GetSquad(SquadSchema::MainSquadIdx)->slots.resize(1);
    const ActorSchema& other = *game::Team().FindActorByRaceType(3);
    // The main squad now has a single slot, yet the proposal still has all four that the balance
    // data allows.
    EXPECT_EQ(UIAwakeningEntryPopup::SquadFor(other)->slots.size(), 4u) << "nobody could be added on the page";
}

}  // namespace game
