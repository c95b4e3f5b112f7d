/*
 * Signs in under names that begin with "workbench-" and checks that the company behind each is in
 * the condition its name promises: spent, busy or at the end of its growth. SignedInAs switches
 * the fixture to that company, and the checks then read its account.
 */
#include <algorithm>

#include "data/ArenaRecords.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/ShopRecords.h"
#include "server/requests/AccountRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

class BuildersCompanyTest : public ServerFixture {
protected:
    Ptr<TeamState> SignedInAs(const char* name) {
        // The id has to be set before Account is called, which reads the company that teamId
        // names.
        teamId = Ask<GameRequest::LoginTeam>({1, name, "secret", "", ""})->team->_id;
        return Account();
    }
};

TEST_F(BuildersCompanyTest, WhoHasSpentTheDayHasNothingLeftOfIt) {
    const Ptr<TeamState> spent = SignedInAs("workbench-spent-7");
    EXPECT_EQ(spent->team->gold + spent->team->crystal + spent->team->energy, 0);
    for (const auto& mission : spent->missions) EXPECT_FALSE(mission->HasRemainedBattleCnt(Now(), false)) << mission->type;
    EXPECT_FALSE(spent->raid->HasRemainedSearchCount());
    // Goods tied to no hero must be sold out, or have a stock above 10,000, which no day's
    // shopping is expected to empty.
    for (const auto& shop : spent->shops)
        for (const auto& product : shop->products)
            if (product->raceAndCostume == 0) EXPECT_TRUE(product->stock == 0 || product->stock > 10'000) << shop->type;
}

TEST_F(BuildersCompanyTest, ASpentCompanyComesIntoOneMoreBattleByItsCoupon) {
    SignedInAs("workbench-spent");
    // The second round shows that the coupon can be used again and that it sets the energy: were
    // it added, 5 would become 10.
    for (int again = 0; again < 2; ++again) {
        Ask<GameRequest::UseCoupon>({"sparetry"});
        const Ptr<TeamState> spared = Account();
        EXPECT_EQ(spared->team->energy, 5);
        for (const auto& mission : spared->missions) EXPECT_TRUE(mission->HasRemainedBattleCnt(Now(), false)) << mission->type;
    }
}

TEST_F(BuildersCompanyTest, WhoIsBusyHasNobodyToSend) {
    const Ptr<TeamState> busy = SignedInAs("workbench-busy");
    EXPECT_GT(busy->team->gold, 1'000'000);
    for (const auto& hero : busy->actors) {
        // A hero may be away in three places: a raid office, an expedition or a kettle. The first
        // two know him by id, the kettle's seats by race.
        bool isAway = busy->raid->FindOfficeSlotByActorId(hero->_id.View()) != nullptr;
        for (const auto& out : busy->expeditions) isAway |= out->curActorIds.Contains(hero->_id);
        for (const auto& kettle : busy->alchemies)
            isAway |= std::ranges::any_of(kettle->slots, [&](const auto& seat) { return seat->race == hero->race; });
        EXPECT_TRUE(isAway) << hero->race;
    }
}

TEST_F(BuildersCompanyTest, WhoIsAtTheEndHasRoomForNothing) {
    const Ptr<TeamState> end = SignedInAs("workbench-end");
    EXPECT_EQ(end->team->level, TeamRows().maxLevel);
    for (const auto& hero : end->actors) EXPECT_EQ(hero->level, hero->MaxLevel()) << hero->race;
    const ItemBalanceData& rules = ItemRows();
    for (const int32_t bag : rules.GetBagIds()) {
        // Pieces that are worn take no room in a bag and aren't counted.
        const auto pieces = std::ranges::count_if(
            end->items, [&](const auto& item) { return !item->IsEquipped() && rules.GetBagIdByItemType(item->type) == bag; });
        // The size after the greatest number of extensions. A negative one is no limit that could
        // be reached, so that bag is passed over.
        const int32_t size = rules.CalcBagSize(bag, rules.GetMaxBagExtendCnt(bag));
        if (size >= 0) EXPECT_GE(pieces, size) << bag;
    }
}

}  // namespace
}  // namespace game
