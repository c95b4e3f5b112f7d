// What the inn reckons: how kettles stand, who stirs best, and what it takes to win a guest.

#include "account/inn/AlchemyDeals.h"
#include "account/inn/InnDeals.h"
#include "data/ForgeRecords.h"
#include "data/InnRecords.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnInteractionView.h"
#include "screens/inn/InnViewContextCook.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Phase = KettleState::Phase;
constexpr int64_t Second = 1000, Lit = 1704067200000;
constexpr int32_t Gold = 101;

// Levels 0 to 4 have two kettles. A batch takes a minute and has three seats; grade 1 adds 50,
// awakening 3 has a rate of 60, and no more than 100 counts.
const char* const Rules = R"({
    "alchemySlotDatas": [{"levelRange": {"x": 0, "y": 4}, "count": 2}],
    "alchemyAmountBonusDatas": [{"grade": 1, "increaseRate": 50}, {"awkLevel": 3, "increaseRate": 60}],
    "alchemyDatas": [{"gameResourceType": 101, "craftTime": 60000, "maxSlotCount": 1, "maxAmountBonusRate": 100,
                      "amountRange": {"x": 10, "y": 15}, "slots": [{"x": 0}, {"x": 1}, {"x": 2}]}]})";

// Kettle 0 has a recipe but isn't lit. The rules must be loaded before this is called.
TeamSchema CompanyWithKettle() {
    TeamSchema team;
    AlchemyDeals::ChangeRecipe(team, 0, Gold, 0);
    return team;
}

}  // namespace

TEST(Kettles, ABatchIsDoneAfterItsLastMillisecond) {
    const GameData data{{"ItemBalanceData", Rules}};
    TeamSchema team = CompanyWithKettle();
    // Three kettles in three states: with a recipe, without one, and beyond the two that this
    // level has.
    EXPECT_EQ(AlchemyDeals::StateOf(team, 0, Lit).phase, Phase::Idle);
    EXPECT_EQ(AlchemyDeals::StateOf(team, 1, Lit).phase, Phase::Empty);
    EXPECT_EQ(AlchemyDeals::StateOf(team, 2, Lit).phase, Phase::Locked);
    // Three batches of 60 s each, so 180 s in all.
    AlchemyDeals::Start(team, 0, 3, Lit);
    // At exactly 60 s the first batch has no time left but isn't ready yet; one millisecond later
    // it is, and the second has 59999 ms to go. At 100 s one batch is ready, the second needs 20 s
    // more and all of them 80 s.
    const struct {
        int64_t after;
        Phase phase;
        int32_t ready;
        int64_t batchLeft, left;
    } cases[] = {
        {0, Phase::Boiling, 0, 60 * Second, 180 * Second},
        {60 * Second, Phase::Boiling, 0, 0, 120 * Second},
        {60 * Second + 1, Phase::Boiling, 1, 59999, 119999},
        {100 * Second, Phase::Boiling, 1, 20 * Second, 80 * Second},
        {180 * Second + 1, Phase::Done, 3, 0, 0},
    };
    for (const auto& c : cases) {
        const KettleState state = AlchemyDeals::StateOf(team, 0, Lit + c.after);
        EXPECT_EQ(state.phase, c.phase) << c.after;
        EXPECT_EQ(state.ready, c.ready) << c.after;
        EXPECT_EQ(state.batchLeft, c.batchLeft) << c.after;
        EXPECT_EQ(state.left, c.left) << c.after;
    }
}

TEST(Kettles, TwoWhoFillWhatCountsAreChosenBeforeTheStrongest) {
    const GameData data{{"ItemBalanceData", Rules}};
    TeamSchema team = CompanyWithKettle();
    // All three have grade 1; only the first is awakened far enough for the other bonus.
    for (const auto& [race, awkLevel] : {std::pair(1, 3), std::pair(2, 0), std::pair(3, 0)}) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Format("{0}", race);
        hero->race = race;
        hero->grade = 1;
        hero->awkLevel = awkLevel;
        team.actors.push_back(hero);
    }
    // The two plain heroes bring 50 each and reach the limit of 100 exactly. So the awakened one
    // stays free, and the third seat stays empty because nothing more would count.
    const auto seats = AlchemyDeals::ChooseActors(team, 0);
    ASSERT_EQ(seats.size(), 3u);
    EXPECT_EQ(seats[0].actorId, "2");
    EXPECT_EQ(seats[1].actorId, "3");
    EXPECT_EQ(seats[2].actorId, NilId);
    const AlchemyData& recipe = *AlchemyDeals::RecipeOf(team.FindAlchemySchema(0).get());
    // Half the bonus lies halfway between 10 and 15, and 12.5 is cut to 12. A bonus of 150 counts
    // as 100 and gives the upper end, 15.
    EXPECT_EQ(AlchemyDeals::GetAmount(recipe, 50), 12);
    EXPECT_EQ(AlchemyDeals::GetAmount(recipe, 150), 15);
}

TEST(Guests, TheCloserOneIsTheLessItTakes) {
    InnRelationData guest;
    guest.targetCloseness = 1000;
    guest.scoutCostData = std::make_shared<InnScoutCostData>();
    // Each started step of 10 % that is still lacking costs 7 crystals. At 250 of 1000 there are
    // 75 % lacking, which makes 8 steps; at 991 the last 0.9 % still costs one.
    guest.scoutCostData->percent = 10;
    guest.scoutCostData->costs = {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, 7)};
    for (const auto& [closeness, steps] : {std::pair(0, 10), std::pair(250, 8), std::pair(991, 1), std::pair(1000, 0)}) {
        const GameResources costs = InnDeals::CalcScoutCosts(guest, closeness);
        EXPECT_EQ(GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Crystal), 7 * steps) << closeness;
    }
    // The next closeness at which a step falls away: 99 leads to 100, but 100 itself leads on to
    // 200. At the target nothing gets cheaper, which is told as 0.
    for (const auto& [closeness, next] :
         {std::pair(0, 100), std::pair(99, 100), std::pair(100, 200), std::pair(991, 1000), std::pair(1000, 0)})
        EXPECT_EQ(InnDeals::GetNextCheaperCloseness(guest, closeness), next) << closeness;
    guest.scoutCostData->percent = 47;  // 530 of 1000 is 53 %, though a float makes it a little less
    // Exactly 47 % are lacking, which is one step. A sum that came out slightly larger would be
    // rounded up to two.
    EXPECT_EQ(GameResourceDataUtil::GetTotalPointCost(InnDeals::CalcScoutCosts(guest, 530), GameResourceType::Crystal), 7);
    // Both are divisors, so zeros must be caught before the sum is made; one cost entry is still
    // expected.
    guest.targetCloseness = guest.scoutCostData->percent = 0;  // rows that nobody has filled in
    EXPECT_EQ(InnDeals::CalcScoutCosts(guest, 0).size(), 1u);
}

TEST(Guests, WhomTheHouseHasNoLongerKeepsNoChair) {
    // There is one chair, and only races 3 and 4 have rows.
    const GameData data{{"InnBalanceData", R"({"maxRelationNum": 1, "relationDatas": [{"race": 3}, {"race": 4}]})"}};
    TeamSchema team;
    team.inn = std::make_shared<InnSchema>();
    for (const auto& [race, isFull] : {std::pair(9, false), std::pair(3, true)}) {
        team.inn->relations.push_back(std::make_shared<InnRelationSchema>(InnRelationSchema{.race = race}));
        // An answer other than null is a refusal. Race 9 has no row and takes no chair; once race
        // 3 has joined it in the list, the house is full.
        EXPECT_EQ(InnDeals::ToCreate(team, 4) != nullptr, isFull) << race;
    }
}

TEST(Guests, FriendsTakeMoreInGoodPart) {
    // The pairs stand on both sides of a border: at closeness 0.5 a change of -6 gives 1 and -5
    // gives 2; with a change of 19, closeness 0.35 gives 2 and 0.36 gives 3.
    const struct {
        float closeness;
        int32_t change, favor;
    } cases[] = {{0.8f, 25, 5}, {0.2f, 0, 1}, {0.5f, -6, 1}, {0.5f, -5, 2}, {0.35f, 19, 2}, {0.36f, 19, 3}, {0.71f, 1, 4}};
    for (const auto& c : cases) EXPECT_EQ(InnInteractionView::GetFavor(c.closeness, c.change), c.favor) << c.closeness << " " << c.change;
}

TEST(Kitchen, CooksAsMuchAsTheStoresAreGoodFor) {
    const GameData data{{"ItemBalanceData", "{}"}};
    TeamSchema team;
    ItemCraftData meal;
    // With -1 the recipe sets no limit of its own, so the gold alone decides.
    meal.maxCraftCount = -1;
    meal.basicCosts = {GameResourceDataUtil::MakePointCost(GameResourceType::Gold, 100)};
    // 199 gold pays for one meal of 100 and 1050 for ten. With no gold the answer is still 1,
    // never 0.
    for (const auto& [gold, count] : {std::pair(0, 1), std::pair(199, 1), std::pair(1050, 10)}) {
        team.gold = gold;
        EXPECT_EQ(UIFoodCraftPopup::CalcMaxCraftCount(meal, team, Lit), count) << gold;
    }
    meal.basicCosts[0]->point = 0;  // costs nothing: no limit
    // The 1050 gold of the last round is still there, yet a price of 0 must not be divided by; the
    // answer is 1.
    EXPECT_EQ(UIFoodCraftPopup::CalcMaxCraftCount(meal, team, Lit), 1);
}

}  // namespace game
