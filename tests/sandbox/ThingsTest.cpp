/*
 * Sends item, shop and draw requests to the sandbox server and then reads the saved account to see
 * what really happened. Ask sends a request and runs frames until the answer comes; Grants reduces
 * that to yes or no. Team, Item and Count look into the server's accounts, not the client's copy,
 * and OnTheServer, Give and MakeRich edit them directly. A single test runs six parts in a fixed
 * order on one guest account, so what a part leaves behind is there for the next.
 */
#include <functional>

#include "account/economy/GameRequestUtil.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemGrowth.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/ForgeRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/render/Renderer.h"
#include "server/requests/GotchaRequests.h"
#include "server/requests/ItemRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// A new guest, whose bag the test fills on the server.
class ThingsOnTheServer : public RoadFixture {
protected:
    // The member Team() hides the free function, hence the qualified call for the client's own
    // team.
    ThingsOnTheServer() {
        GoToCampAsNewGuest();
        teamId = game::Team()._id;
    }

    /// The answer; null when the server refused.
    template <class R>
    Ptr<typename R::ResponseData> Ask(const typename R::RequestData& sent) {
        Ptr<typename R::ResponseData> got;
        bool isAnswered = false;
        R::Request(sent, [&](GameResponseType type, const auto& answer) {
            // A granted request may come without a body. An empty ResponseData stands in for it,
            // so that Grants doesn't take it for a refusal.
            if (type == GameResponseType::OK) got = answer ? Clone(answer) : std::make_shared<typename R::ResponseData>();
            return isAnswered = true;
        });
        // If no answer comes, the test fails here and the caller gets null, as for a refusal.
        EXPECT_TRUE(FramesUntil([&] { return isAnswered; }));
        return got;
    }
    template <class R>
    bool Grants(const typename R::RequestData& sent) {
        return Ask<R>(sent) != nullptr;
    }

    Ptr<TeamState> Team() { return sandbox->GetAccounts().Load(teamId); }
    // Null once the item is gone, which is how the parts see that something was used up.
    Ptr<ItemSchema> Item(const String& id) { return FindRecord(Team()->items, &ItemSchema::_id, id); }
    int32_t Count(int32_t itemType) {
        // Looks at the first stack of the type only; without a stack the count is 0.
        const auto item = FindRecord(Team()->items, &ItemSchema::type, itemType);
        return item ? item->count : 0;
    }

    template <class Change>
    void OnTheServer(Change change) {
        // This edits the saved account behind the back of the running server. The request that
        // must fail therefore comes last: without it the next request would still be judged by the
        // account as it was before.
        const Ptr<TeamState> team = Team();
        change(*team);
        sandbox->GetAccounts().Save(*team);
        EXPECT_FALSE(Grants<GameRequest::FindItemById>({"nothing"}));  // after an error the server reads its accounts again
    }
    String Give(int32_t type, int32_t rarity = 1, int32_t level = 1, int32_t count = 1) {
        // The type is the seed, so the rolls don't vary from run to run, and two swords of equal
        // rarity and level differ by their ids. Equipment ignores count, and materials ignore
        // rarity and level.
        MersenneTwister random(type);
        const Ptr<ItemSchema> item = ItemTypeUtil::IsEquipment(type) ? ItemSchemaUtil::CreateDefaultEquipment(
                                                                           {.itemType = type, .rarity = rarity, .level = level}, random)
                                                                     : ItemSchemaUtil::CreateMaterial(type, count);
        item->_id = Global::CreateObjectId();
        item->teamId = teamId;
        OnTheServer([&](TeamState& team) { team.items.push_back(item); });
        return item->_id;
    }
    void MakeRich() {
        OnTheServer([](TeamState& team) {
            team.team->gold = 10000000;
            team.team->crystal = team.team->gotchaCoin = 10000;
            team.team->level = 20;
        });
        // Comes after the purses, as Give saves the account again for each material.
        for (const int32_t material : {27501, 27601}) Give(material, 1, 1, 1000);
    }

    void Wear(), Grow(), ChangeOptions(), Craft(), Draw(), UseUp();

    static constexpr int32_t Sword = 21;
    String teamId;
};

// The order matters. Draw needs a guest who can't yet pay for a second draw, and it calls
// MakeRich, whose gold and materials the later parts spend. A failed ASSERT inside a part leaves
// only that part, so one that fails in Draw before MakeRich can make later parts fail as well.
TEST_F(ThingsOnTheServer, AreKeptByTheRulesWhateverAClientSays) {
    // Signing in as a guest happens in the constructor; if that went wrong, the parts have no
    // account to work on.
    ASSERT_FALSE(HasFailure());
    Draw();
    Wear();
    Grow();
    ChangeOptions();
    Craft();
    UseUp();
}

void ThingsOnTheServer::Wear() {
    const String sword = Give(Sword), other = Give(Sword);
    Ptr<ActorSchema> fighter, reader;
    const Ptr<TeamState> team = Team();
    // Sorts the heroes by whether they can hold the sword. The last of either kind is kept, and
    // the part needs one of both.
    for (const auto& hero : team->actors) (ItemSchemaUtil::CanEquip(*Item(sword), *hero) ? fighter : reader) = hero;
    ASSERT_TRUE(fighter && reader);
    const int32_t hand = int32_t(EquipSlotType::NormalWeapon), head = int32_t(EquipSlotType::HeadArmor);
    // Sends one item for one slot. Presets count from 0, so 3 is the first that doesn't exist.
    const auto equip = [&](const Ptr<ActorSchema>& hero, const String& item, int32_t slot, int32_t preset = 0) {
        const auto unit = std::make_shared<GameRequest::EquipItem::RequestUnit>(GameRequest::EquipItem::RequestUnit{item, slot});
        return Grants<GameRequest::EquipItem>({hero->_id, preset, {unit}});
    };
    EXPECT_FALSE(equip(reader, sword, hand));
    EXPECT_FALSE(equip(fighter, sword, head));
    EXPECT_FALSE(equip(fighter, sword, hand, 3)) << "there are three presets";
    EXPECT_TRUE(equip(fighter, sword, hand));
    EXPECT_EQ(Item(sword)->actorId, fighter->_id);
    EXPECT_FALSE(Grants<GameRequest::SellItem>({{sword}, 1})) << "it is worn";
    // The slot is still taken by the first sword. The server has to free that one by itself,
    // without a request to unequip it.
    EXPECT_TRUE(equip(fighter, other, hand));
    EXPECT_FALSE(Item(sword)->IsEquipped()) << "the new one took its place";

    const auto unit = std::make_shared<GameRequest::UnequipItem::RequestUnit>(GameRequest::UnequipItem::RequestUnit{other, hand});
    EXPECT_TRUE(Grants<GameRequest::UnequipItem>({fighter->_id, 0, {unit}}));
    EXPECT_FALSE(Item(other)->IsEquipped());

    // Noted before the refused sales, so the sum below also shows that they paid nothing: gold
    // rises by the price of one sword.
    const int32_t gold = Team()->team->gold;
    EXPECT_TRUE(Grants<GameRequest::LockItem>({sword, true}));
    EXPECT_FALSE(Grants<GameRequest::SellItem>({{sword}, 1}));
    // The same id twice in one request must refuse the whole request. The next sale succeeds only
    // because the sword is still there.
    EXPECT_FALSE(Grants<GameRequest::SellItem>({{other, other}, 1})) << "sold twice";
    EXPECT_TRUE(Grants<GameRequest::SellItem>({{other}, 1}));
    EXPECT_FALSE(Item(other));
    EXPECT_EQ(Team()->team->gold, gold + ItemRows().FindSellPrice(Sword, 1));

    EXPECT_TRUE(Grants<GameRequest::LockItem>({sword, false}));
    EXPECT_TRUE(Grants<GameRequest::SellItem>({{sword}, 1}));
    EXPECT_TRUE(Ask<GameRequest::GetEquipCollection>({})->items.Contains(Sword)) << "whoever sells his last one has had it all the same";
}

void ThingsOnTheServer::Grow() {
    const String sword = Give(Sword, 3);
    const auto fodder = [](const String& id, int32_t count) {
        return std::make_shared<GameRequest::EnchantItem::MaterialData>(GameRequest::EnchantItem::MaterialData{id, count});
    };
    // The client has the seed, and comes to the same item.
    const String food = Give(Sword, 5, 5);
    // Both are fetched before the request, since the server changes one and removes the other.
    // Enchant then repeats the growth on mine with the server's seed.
    const Ptr<ItemSchema> mine = Item(sword), eaten = Item(food);
    EXPECT_FALSE(Grants<GameRequest::EnchantItem>({sword, {fodder(food, 2)}})) << "there is only one";
    EXPECT_FALSE(Grants<GameRequest::EnchantItem>({sword, {fodder(sword, 1)}}));
    const auto enchanted = Ask<GameRequest::EnchantItem>({sword, {fodder(food, 1)}});
    ASSERT_TRUE(enchanted);
    // Level and options can only match if both sides draw the same random numbers in the same
    // order. A change to the draws in Enchant must therefore reach client and server alike.
    EXPECT_GT(ItemGrowth::Enchant(*mine, {eaten}, enchanted->randSeed), 0);
    EXPECT_EQ(Item(sword)->level, mine->level);
    EXPECT_EQ(Item(sword)->ops, mine->ops);
    EXPECT_FALSE(Item(food));

    // At rarity 1 a sword is ready for an upgrade at level 5, not at 4. The upgrade trades the
    // level for rarity: 1 at level 5 becomes 2 at level 1.
    const String young = Give(Sword, 1, 4), grown = Give(Sword, 1, 5);
    EXPECT_FALSE(Grants<GameRequest::UpgradeItem>({young}));
    EXPECT_TRUE(Grants<GameRequest::UpgradeItem>({grown}));
    EXPECT_EQ(Item(grown)->rarity, 2);
    EXPECT_EQ(Item(grown)->level, 1);

    EXPECT_FALSE(Grants<GameRequest::LevelUpItemAwakeningLevel>({sword, sword}));
    // The young sword survived its refused upgrade above and serves as the material here.
    const auto awakened = Ask<GameRequest::LevelUpItemAwakeningLevel>({sword, young});
    ASSERT_TRUE(awakened);
    EXPECT_TRUE(awakened->success) << "the first step is certain";
    EXPECT_EQ(Item(sword)->awkLevel, 1);
    EXPECT_FALSE(Item(young));

    // An option is one packed number, of which only the seed is replaced. A seed as low as 100
    // lets the option be strengthened without a second sword, so the request below can leave the
    // material empty.
    OnTheServer([&](TeamState& team) {
        int32_t& op = FindRecord(team.items, &ItemSchema::_id, sword)->ops[0];
        op = ItemSchemaUtil::SetItemOpSeed(op, ItemSchemaUtil::MakeItemOpSeeds(100));
    });
    const int32_t weak = Item(sword)->ops[0];
    const auto stronger = Ask<GameRequest::EnchantItemPotential>({sword, Empty, 0});
    ASSERT_TRUE(stronger);
    EXPECT_EQ(Item(sword)->ops[0], stronger->enchantedOp);
    // The outcome is left to chance, so both are allowed for. Either the option has changed and
    // there is no wear, or it equals weak and dur is no longer -1. A missing potenEnc counts as no
    // wear.
    EXPECT_EQ(Item(sword)->potenEnc && Item(sword)->potenEnc->dur != -1, stronger->enchantedOp == weak) << "failures wear it out";
    EXPECT_TRUE(Grants<GameRequest::ChargeItemPotenEncDur>({sword}));
    // Holds after either outcome, because charging fills the durability to its maximum.
    EXPECT_EQ(Item(sword)->potenEnc->dur, ItemRows().itemPotentialEnchantData->maxDurability);
}

void ThingsOnTheServer::ChangeOptions() {
    const String sword = Give(Sword, 3);
    // A copy of the options, to show that neither an offer nor its rejection touches them.
    const List<int32_t> old = Item(sword)->ops;
    EXPECT_FALSE(Grants<GameRequest::TryItemOpChangeSpecial>({sword, 0, false})) << "it has no other main option";
    EXPECT_FALSE(Grants<GameRequest::TryItemOpChangeSpecial>({sword, 1, true})) << "there is no mileage yet";
    const int32_t gold = Team()->team->gold;
    const auto offered = Ask<GameRequest::TryItemOpChangeSpecial>({sword, 1, false});
    ASSERT_TRUE(offered);
    // The attempt itself is what costs gold, whatever is decided about the offer later.
    EXPECT_LT(Team()->team->gold, gold);
    EXPECT_EQ(Item(sword)->ops, old);
    EXPECT_FALSE(Grants<GameRequest::TryItemOpChangeSpecial>({sword, 1, false})) << "the first offer waits";
    // False turns the offer down. The old options stay, and the mileage rises from nothing to the
    // amount for one failure.
    EXPECT_TRUE(Grants<GameRequest::ConfirmItemOp>({sword, false}));
    EXPECT_EQ(Item(sword)->ops, old);
    EXPECT_EQ(Item(sword)->opChange->mileage, ItemRows().itemOpChangeData->failureMileage);
    // The offer was used up by the answer above, so there is nothing left to confirm.
    EXPECT_FALSE(Grants<GameRequest::ConfirmItemOp>({sword, true}));

    const auto better = Ask<GameRequest::TryItemOpChangeSpecial>({sword, 1, false});
    ASSERT_TRUE(better);
    EXPECT_TRUE(Grants<GameRequest::ConfirmItemOp>({sword, true}));
    // The server must apply exactly what it offered and not roll again on confirmation.
    EXPECT_EQ(Item(sword)->ops, better->changedOps);
    // Option 1 has been changed and kept, which closes the other options of this sword.
    EXPECT_FALSE(Grants<GameRequest::TryItemOpChangeSpecial>({sword, 2, false})) << "only that group from now on";
    EXPECT_TRUE(Grants<GameRequest::ChargeItemOpDur>({sword}));
}

void ThingsOnTheServer::Craft() {
    for (const int32_t material : {60001, 27504, 25112, 27602}) Give(material, 1, 1, 100);
    constexpr int32_t Own = 11001, Better = 12001;
    // A count of 0 is refused, not granted as an order for nothing.
    EXPECT_FALSE(Grants<GameRequest::CraftItem>({Own, 0, 0, Empty, 0}));
    EXPECT_FALSE(Grants<GameRequest::CraftItem>({Own, 0, 5, Empty, 1})) << "this recipe leaves no choice";
    const auto crafted = Ask<GameRequest::CraftItem>({Own, 0, 0, Empty, 1});
    ASSERT_TRUE(crafted);
    // Checked before the first id is read, and fatal because the lines below depend on it.
    ASSERT_EQ(crafted->applyParam->addedItemIds.size(), 1u);
    EXPECT_EQ(Item(crafted->applyParam->addedItemIds[0])->type, Own);
    // One piece takes 20 of the 100. The two refused orders before must have taken none, or fewer
    // would be left.
    EXPECT_EQ(Count(27504), 80);
    const auto counted = FindRecord(Team()->achievementConts, &AchievementContSchema::type, int32_t(AchievementType::TotalEquipCraftCount));
    ASSERT_TRUE(counted) << "what is made counts for achievements";
    EXPECT_EQ(counted->achieves.ValueAt(1), 1);
    // The piece just made is offered as the base for the better one. UseUp succeeds with the same
    // recipe and a base of rarity 5 and level 15.
    EXPECT_FALSE(Grants<GameRequest::CraftItem>({Better, 0, 0, crafted->applyParam->addedItemIds[0], 1})) << "it isn't ready for that";

    constexpr int32_t Loaf = 30111, Many = 3000;
    // 6000 of each ingredient, two for each of the 3000 loaves.
    for (const int32_t food : {27101, 27106, 27107}) Give(food, 1, 1, 2 * Many);
    EXPECT_TRUE(Grants<GameRequest::CraftItem>({Loaf, 0, 0, Empty, Many})) << "as many as the kitchen offers";
    EXPECT_EQ(Count(Loaf), Many);

    List<String> charms = Empty;
    for (int i = 0; i < 3; ++i) charms.push_back(Give(21011));
    EXPECT_FALSE(Grants<GameRequest::MixItem>({{charms[0], charms[1]}}));
    // Three entries but only two charms: the server has to count different ids, not the length of
    // the list.
    EXPECT_FALSE(Grants<GameRequest::MixItem>({{charms[0], charms[1], charms[1]}}));
    const auto mixed = Ask<GameRequest::MixItem>({charms});
    ASSERT_TRUE(mixed);
    // Three charms of rarity 1 give one of rarity 2.
    EXPECT_EQ(mixed->rewards[0]->item->rarity, 2);
    EXPECT_FALSE(Item(charms[0]));

    const String sword = Give(Sword);
    // Counted just before, since MakeRich has already given some of this material.
    const int32_t splinters = Count(27501);
    EXPECT_TRUE(Grants<GameRequest::DisassembleItems>({{sword}}));
    EXPECT_FALSE(Item(sword));
    EXPECT_GT(Count(27501), splinters);
    EXPECT_TRUE(Grants<GameRequest::ExtendBagSize>({1}));
    EXPECT_EQ(Team()->team->bagExtendCnts[0]->cnt, 1);
    EXPECT_FALSE(Grants<GameRequest::ExtendBagSize>({99}));
}

/// Each way takes a thing of its own. Refused while that is locked or worn, it is open the moment that it is free.
void ThingsOnTheServer::UseUp() {
    constexpr int32_t Own = 11001, Better = 12001, Charm = 21011, Rare = 98;
    for (const int32_t material : {60001, 27505, 25112, 27603, 27501}) Give(material, 1, 1, 500);
    const String sword = Give(Sword, 8), charms[] = {Give(Charm), Give(Charm), Give(Charm)};
    // These are the things to be used up, one for each way, so that no way takes what another one
    // needs. Of the charms, which go together, one will be enough to bind.
    const String food = Give(Sword), twin = Give(Sword, 8), strong = Give(Sword, 8), custom = Give(Own, 5, 15), scrap = Give(Rare),
                 old = Give(Sword);
    OnTheServer([&](TeamState& team) {
        team.team->level = 40;
        // With other pieces of this type gone, taking scrap apart removes the last one, which the
        // end of this part relies on.
        std::erase_if(team.items,
                      [&](const auto& item) { return item->type == Rare && item->_id != scrap; });  // draws may have brought some
        team.team->gold = 10000000;
        int32_t& op = FindRecord(team.items, &ItemSchema::_id, sword)->ops[0];
        // In Grow a seed of 100 needed no material; at 850 the request has to name a second sword.
        op = ItemSchemaUtil::SetItemOpSeed(op, ItemSchemaUtil::MakeItemOpSeeds(850));  // so strong, it needs a twin
    });
    // Kept as functions because each way is tried three times: locked, worn and free.
    const struct {
        const char* name;
        std::function<bool()> tryIt;
    } ways[] = {
        {"fed",
         [&] {
        using Material = GameRequest::EnchantItem::MaterialData;
        return Grants<GameRequest::EnchantItem>({sword, {std::make_shared<Material>(Material{food, 1})}});
    }},
        {"for an awakening", [&] { return Grants<GameRequest::LevelUpItemAwakeningLevel>({sword, twin}); }},
        {"for a stronger option", [&] { return Grants<GameRequest::EnchantItemPotential>({sword, strong, 0}); }},
        {"into something better", [&] { return Grants<GameRequest::CraftItem>({Better, 0, 0, custom, 1}); }},
        {"mixed", [&] { return Grants<GameRequest::MixItem>({{charms[0], charms[1], charms[2]}}); }},
        {"taken apart", [&] { return Grants<GameRequest::DisassembleItems>({{scrap}}); }},
        {"sold", [&] { return Grants<GameRequest::SellItem>({{old}, 1}); }},
    };
    // Sets both states on all seven things at once, so binding them as worn also unlocks them. The
    // sword being improved is left out, as it isn't used up.
    const auto bind = [&](bool isLocked, bool isWorn) {
        OnTheServer([&](TeamState& team) {
            for (const String& id : {food, twin, strong, custom, charms[1], scrap, old}) {
                const Ptr<ItemSchema> item = FindRecord(team.items, &ItemSchema::_id, id);
                item->locked = isLocked;
                // Written straight into the record, without asking whether the hero could wear
                // such a thing.
                item->actorId = isWorn ? team.actors[0]->_id : String(NilId);
            }
        });
    };
    bind(true, false);
    // A refusal must also leave things as they are: whatever was used up here would be missing in
    // the last round.
    for (const auto& way : ways) EXPECT_FALSE(way.tryIt()) << "locked, but " << way.name;
    bind(false, true);
    for (const auto& way : ways) EXPECT_FALSE(way.tryIt()) << "worn, but " << way.name;
    bind(false, false);
    for (const auto& way : ways) EXPECT_TRUE(way.tryIt()) << way.name;
    EXPECT_FALSE(FindRecord(Team()->items, &ItemSchema::type, Rare));
    // The collection remembers types that were once owned, so it must not be derived from the bag.
    EXPECT_TRUE(Ask<GameRequest::GetEquipCollection>({})->items.Contains(Rare)) << "the last one of its type was taken apart";
}

void ThingsOnTheServer::Draw() {
    constexpr int32_t Daily = 50011, Wished = 50021, OnlyWithTickets = 301, Choice = 5001;
    // The first daily draw costs nothing, which is why it works before MakeRich.
    const auto free = Ask<GameRequest::Gotcha>({Daily});
    ASSERT_TRUE(free);
    ASSERT_EQ(free->rewards.size(), 1u);
    EXPECT_EQ(Item(free->applyParam->addedItemIds[0])->type, free->rewards[0]->item->type);
    EXPECT_FALSE(Grants<GameRequest::Gotcha>({Daily})) << "the second one costs";
    EXPECT_FALSE(Grants<GameRequest::Gotcha>({OnlyWithTickets})) << "it has no price";
    MakeRich();
    const int32_t coins = Team()->team->gotchaCoin;
    EXPECT_TRUE(Grants<GameRequest::Gotcha>({Daily}));
    // A draw costs 10 coins: 10000 become 9990, and the 3 bought next make 9993, which is 7 below
    // the start.
    EXPECT_EQ(Team()->team->gotchaCoin, coins - 10);
    EXPECT_TRUE(Grants<GameRequest::ChargeGotchaCoin>({3}));
    EXPECT_EQ(Team()->team->gotchaCoin, coins - 7);
    // A negative amount must not turn a purchase into a sale.
    EXPECT_FALSE(Grants<GameRequest::ChargeGotchaCoin>({-3}));
    EXPECT_TRUE(Grants<GameRequest::ChargePetCoin>({6}));
    EXPECT_EQ(Team()->team->petCoin, 6) << "who lacks six pays for six";

    // Wishes for one type at one rarity, with 0 where a hero could be named.
    const auto wish = [&](int32_t rarity, int32_t type) {
        const auto unit = std::make_shared<GotchaItemPickUnitSchema>(GotchaItemPickUnitSchema{rarity, type, 0});
        return Grants<GameRequest::SetGotchaItemPickUnit>({Wished, {unit}});
    };
    EXPECT_FALSE(wish(4, Sword)) << "not in this draw";
    // The same type is accepted at rarity 4, so rarity and type have to fit together.
    EXPECT_FALSE(wish(5, 11001));
    EXPECT_TRUE(wish(4, 11001));
    EXPECT_EQ(Team()->gotchaPicks[0]->units[0]->itemType, 11001);
    EXPECT_TRUE(Grants<GameRequest::Gotcha>({Wished}));

    // Ten cards share the wishes of the one. What is wished for somebody is made for him, though he isn't here yet.
    constexpr int32_t WishedTen = 50022, Staff = 87, Stranger = 33;
    // The wish below only proves something if this hero isn't in the team yet.
    ASSERT_FALSE(FindRecord(Team()->actors, &ActorSchema::race, Stranger));
    const auto forHim = std::make_shared<GotchaItemPickUnitSchema>(GotchaItemPickUnitSchema{4, Staff, Stranger});
    ASSERT_TRUE(Grants<GameRequest::SetGotchaItemPickUnit>({Wished, {forHim}}));
    Ptr<ItemSchema> wished;
    // Draws up to ten times ten cards and stops at the first that is tagged as a wish.
    for (int i = 0; i < 10 && !wished; ++i) {
        const auto ten = Ask<GameRequest::Gotcha>({WishedTen});
        ASSERT_TRUE(ten);
        for (const auto& card : ten->rewards)
            if (card->tag == int32_t(GameResourceTag::ItemPick)) wished = card->item;
    }
    ASSERT_TRUE(wished);
    EXPECT_EQ(wished->type, Staff);
    // The list names the hero it was wished for and nobody else.
    EXPECT_EQ(wished->heroes, List<int32_t>{Stranger});

    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(Choice);
    EXPECT_FALSE(Grants<GameRequest::UseGotchaTicket>({ticket, 1, 0, 0, 1, -1})) << "no ticket";
    Give(ticket, 1, 1, 2);
    // -1 stands for no choice, while 0 is already the first one.
    EXPECT_FALSE(Grants<GameRequest::UseGotchaTicket>({ticket, 1, -1, -1, -1, -1})) << "nothing was chosen";
    EXPECT_FALSE(Grants<GameRequest::UseGotchaTicket>({ticket, 2, 0, 0, 1, -1})) << "one choice, one ticket";
    const auto chosen = Ask<GameRequest::UseGotchaTicket>({ticket, 1, 0, 0, 1, -1});
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->rewards[0]->item->type, 60002);
    // Equal only if the guest had none of this before, so the whole stack comes from the ticket.
    EXPECT_EQ(Count(60002), chosen->rewards[0]->item->count);
    // Two tickets were given and one is left, so the refused tries cost none.
    EXPECT_EQ(Count(ticket), 1);

    constexpr int32_t ForSomebody = 5003, Creature = 10001;
    const int32_t weapon = ItemTypeUtil::ToGotchaTicketType(ForSomebody);
    Give(weapon, 1, 1, 2);
    // Whom the thing is meant for is checked as well: this one is refused, while a hero who hasn't
    // joined yet is accepted.
    EXPECT_FALSE(Grants<GameRequest::UseGotchaTicket>({weapon, 1, 0, 0, 0, Creature}));
    EXPECT_TRUE(Grants<GameRequest::UseGotchaTicket>({weapon, 1, 0, 0, 0, Stranger})) << "it may wait for him";
}

}  // namespace
}  // namespace game
