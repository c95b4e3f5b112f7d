/*
 * Has sandbox fights written out as strings and checks who won them. One test lets the same hero
 * fight with and without gear and then swaps the sides. The other compares the winners that
 * Fights::IsWonByRed sees with those of Fights::Decide, while the tables here are read from the
 * same built content that Decide is given.
 */
#include "sandbox/Fights.h"

#include "data/HeroRecords.h"
#include "data/tables/AssetTable.h"
#include "engine/record/Copy.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Rivals.h"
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
        // Works on clones, so that the shared preset records keep their own teamId. The squad's
        // slot names the fighter by _id, which the clone therefore has to keep.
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
    // Without gear both sides would be alike and the fights below would prove nothing.
    ASSERT_FALSE(gear.empty());
    const Fights::Side dressed = SideOf("dressed", hero, gear), bare = SideOf("bare", hero, Empty);
    // The third value stays 1 and the sides change places, so a win that came from standing on
    // red's side would fail one of the two checks.
    EXPECT_TRUE(Fights::IsWonByRed(Fights::Write({dressed, bare, 1})));
    EXPECT_FALSE(Fights::IsWonByRed(Fights::Write({bare, dressed, 1})));
}

/// The servers' own program has decided it, from the content that players get.
TEST_F(FightsTest, WhoeverWatchesAGameSeesItsWinner) {
    constexpr size_t Games = 12;
    const std::string content = Build({"actiondata", "model", "navmesh", "table", "tree"});
    const auto before = std::exchange(TableFiles::load, [](const String& name) {
        const auto table = Json::Load("content/table/" + name + ".json");
        return table ? table : Json::Parse("{}");
    });
    // Has to follow the exchange of the loader, here and again at the end, so that tables are read
    // anew through the loader then in place.
    TableFiles::Changed();
    std::vector<std::string> games;
    const auto sideOf = [](size_t company) {
        const Ptr<TeamSchema>& team = Rivals::All().at(company).team;
        return Fights::Side{team, team->GetSquad(SquadSchema::FlagPvpDefXSquadIdx)};
    };
    // Game 0 takes companies 0 and 1, game 11 takes 22 and 23, so at least 24 rivals are needed;
    // at() throws if there are fewer.
    for (size_t i = 0; i < Games; ++i) games.push_back(Fights::Write({sideOf(2 * i), sideOf(2 * i + 1), int32_t(i + 1)}));
    std::vector<bool> watched;
    for (const std::string& game : games) watched.push_back(Fights::IsWonByRed(game));
    EXPECT_EQ(Fights::Decide(games, content, {}), watched);
    TableFiles::load = before;
    TableFiles::Changed();
}

}  // namespace
}  // namespace game
