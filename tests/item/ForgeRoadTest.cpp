/*
 * Plays through the forge, the bag and the collection on the real screens, against a server in a
 * sandbox. A test usually changes the stored account, signs in again, opens a view and works it
 * with short scripts of taps and waits; an empty result means that the script went through. Two
 * accounts are in play, the one that the client holds and the one that is stored, and many tests
 * end by comparing them. Counting the requests that were carried out shows whether a tap really
 * reached the server.
 */
#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameRequestUtil.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/ForgeRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "sandbox/FilledBag.h"
#include "screens/item/ForgeView.h"
#include "screens/item/ForgeViewContextRefine.h"
#include "screens/item/UIForgeScenePopup.h"
#include "screens/item/UIItemBuffOpConfirmPopup.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemBuffOpInfo.h"
#include "screens/parts/menu/Tutorials.h"
#include "server/GameClient.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"

namespace game {
namespace {

/// The forge on its real screens, by hands that touch what a player would.
class ForgeRoadTest : public RoadFixture {
protected:
    // The id is kept because ComeBack changes the stored account by it and Stored loads that
    // account again.
    ForgeRoadTest() {
        GoToCampAsNewGuest();
        teamId = Team()._id;
    }

    /// Signs in again, after `change` to what is stored.
    void ComeBack(Func<void(TeamState&)> change = nullptr) {
        // With a change the account is prepared anew; without one the connection is just cut.
        // Either way the player then has to step in from the start page.
        if (change) Prepare(teamId, change);
        else GameClient::Instance().Disconnect();
        ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
        ASSERT_TRUE(ComesHome());
    }
    static Ptr<ItemSchema> Add(TeamState& state, int32_t type, int32_t rarity, int32_t level, int32_t awkLevel = 0) {
        // Seeded with the number of things already there: each new piece draws differently, yet
        // the same in every run.
        MersenneTwister random(int32_t(state.items.size()));
        const Ptr<ItemSchema> item =
            ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = rarity, .level = level, .awkLevel = awkLevel}, random);
        // The id and the owner are filled in here, before the piece is stored, so that callers can
        // find it again by its id.
        item->_id = Global::CreateObjectId();
        item->teamId = state.team->_id;
        state.items.push_back(item);
        // The stored piece itself is returned, not a copy, so a caller can still wear it down or
        // lock it.
        return item;
    }
    /// Rich, far enough for every mode, with a stack of everything and room for what comes.
    static void Enrich(TeamState& state) {
        state.team->gold = state.team->crystal = 10'000'000;
        state.team->level = 50;
        // Replaces all that was in the bag, so it has to come before any Add.
        state.items = MakeFilledBag(0, state.team->_id);
        // Old extensions go first, so that each bag has exactly one entry, of 100.
        state.team->bagExtendCnts.clear();
        for (const int32_t bag : ItemRows().GetBagIds())
            state.team->bagExtendCnts.push_back(std::make_shared<BagExtendSchema>(BagExtendSchema{bag, 100}));
    }
    void Open(const char* mode, const String& itemId) {
        const auto param = std::make_shared<ForgeViewParam>();
        param->startupMode = mode;
        // The thing that lies on the bench when the page opens; NilId brings none.
        param->prevContextEquipId = itemId;
        ViewLoader::Instance().Push(ViewType::ForgeView, param);
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
    }
    /// As a letter brings it that is opened over the page.
    static void Get(const GameResources& gift) {
        // The ids are made beforehand and handed over with the gift, so that new things have
        // theirs when they arrive in the client's team.
        const auto ids = GameRequest::GameRequestUtil::MakeApplyParam(gift, Team(), 0);
        GameRequest::GameRequestUtil::ApplyGameResources({}, gift, Team(), 0, Empty, Empty, &ids);
    }
    /// Out of whatever is open, until the camp is there.
    void Leave() {
        // One action a step: first the topmost popup is closed, and only when none is left and
        // nothing is loading does a view go back. It ends in the camp with no popup over it.
        ASSERT_TRUE(FramesUntil([] {
            if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->CloseWithResult(UIPopupResult::Ok);
            else if (!ViewLoader::Instance().IsLoading() && !IsIn(ViewType::CampView)) ViewLoader::Instance().BackToPrev();
            return IsIn(ViewType::CampView) && !UIPopupBase::GetLastPopup();
        }));
    }
    static std::string Holdings(int32_t gold, const List<Ptr<ItemSchema>>& items) {
        std::vector<std::string> all{std::to_string(gold)};
        // Each thing is written out in full, so a difference in any recorded field shows, not just
        // in the number of things.
        for (const auto& item : items) all.push_back(ToJson(*item));
        // Client and store may keep their things in a different order; sorting makes the texts
        // equal whenever the contents are.
        std::ranges::sort(all);
        std::string text;
        for (const std::string& one : all) text += one + "\n";
        return text;
    }
    static std::string Holdings() { return Holdings(Team().gold, Team().items); }
    std::string Stored() {
        // Loaded afresh at each call, so it shows what has been stored so far.
        const Ptr<TeamState> state = sandbox->GetAccounts().Load(teamId);
        return Holdings(state->team->gold, state->items);
    }

    String teamId;
};

TEST_F(ForgeRoadTest, ASmallCompanyFindsOneBenchAndWhatItsThingsNeed) {
    constexpr int32_t Sword = 27;
    String fresh, full;
    ComeBack([&](TeamState& state) {
        // At company level 3 the forge is open, but most of its benches aren't.
        state.team->level = 3;
        fresh = Add(state, Sword, 4, 1)->_id;
        full = Add(state, Sword, 4, 99)->_id;
    });
    // Opens the page with the given thing and lists the benches whose names can be read there,
    // then returns to the camp so that it can be called again.
    const auto benches = [this](const String& thing) {
        Open("Enchant", thing);
        EXPECT_EQ(Do("wait \"Make new things\"\n sleep 0.5"), "");
        std::string seen;
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld()))
            for (const char* bench : {"Upgrade", "Awakening", "Potential", "Traits"})
                if (text == bench) seen += text + " ";
        Leave();
        return seen;
    };
    // Each of the two is the other's twin.
    EXPECT_EQ(benches(fresh), "Awakening ");
    // At level 99 the piece can be raised, which brings one more bench even for a small company.
    EXPECT_EQ(benches(full), "Upgrade Awakening ");
    // Changed on the client alone; the pages opened from here on read it, without signing in
    // again.
    Team().level = 20;
    EXPECT_EQ(benches(fresh), "Upgrade Awakening Potential Traits ");
}

TEST_F(ForgeRoadTest, NothingLeadsIntoTheForgeBeforeItOpens) {
    constexpr int32_t Sword = 27;
    String id;
    ComeBack([&](TeamState& state) {
        // One level below the first at which the forge opens.
        state.team->level = 2;
        id = Add(state, Sword, 4, 1)->_id;
    });
    UIForgeQuickMenuPopup::Show(Team().FindItemById(id));
    EXPECT_EQ(Do("sleep 2\n tap \"Potential\"\n sleep 1"), "");
    // Neither in the forge nor on the way there: a view that is still loading would also count as
    // a way in.
    EXPECT_FALSE(ViewLoader::Instance().IsLoading() || IsIn(ViewType::ForgeView));
    Leave();
    // The same tap on the same menu now leads in, so it was the level that had kept it shut.
    Team().level = 3;
    UIForgeQuickMenuPopup::Show(Team().FindItemById(id));
    EXPECT_EQ(Do("sleep 2\n tap \"Potential\""), "");
    EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
}

/// Whoever clears out his bag goes from weapons to clothes.
TEST_F(ForgeRoadTest, WhatIsChosenForSaleStaysSoWhateverTheShelfShows) {
    constexpr int32_t Sword = 27, Coat = 5011;
    ComeBack([&](TeamState& state) {
        state.items.clear();
        // Two of each in turn, so that the first two things are one of each kind.
        for (const int32_t type : {Sword, Coat, Sword, Coat}) Add(state, type, 4, 1);
    });
    const auto own = [](int32_t type) { return std::ranges::count(Team().items, type, &ItemSchema::type); };
    // Reckoned before the sale, while both pieces are still there. A sword and a coat will be
    // sold, and the gold has to grow by exactly this.
    const int64_t gold = Team().gold, price = ItemDeals::PriceOf({Team().items[0], Team().items[1]});
    ViewLoader::Instance().Push(ViewType::BagView);
    // The count must go on from 1 to 2 although the shelf shows clothes and no longer the weapon
    // that was chosen. After the sale it starts at 0 again.
    EXPECT_EQ(Do(R"(
        wait "Places taken"
        sleep 1
        tap Sell
        wait "Gear chosen: 0"
        tap "Weapons"
        tap ItemTile
        wait "Gear chosen: 1"
        tap "Clothes"
        tap ItemTile
        wait "Gear chosen: 2"
        tap "All"
        tap SellAll
        wait "Ready to sell?"
        tap Sell
        wait "Gear chosen: 0"
    )"),
              "");
    EXPECT_EQ(Team().gold, gold + price);
    EXPECT_EQ(own(Sword), 1);
    EXPECT_EQ(own(Coat), 1);
    // Locking a thing that is chosen for sale takes it out of the choice, so the count falls back
    // to 0.
    EXPECT_EQ(
        Do("tap ItemTile\n wait \"Gear chosen: 1\"\n tap More\n sleep 1\n tap Lock\n wait Unlock\n tap Shut\n wait \"Gear chosen: 0\""), "")
        << "what he locks he wants to keep";
}

TEST_F(ForgeRoadTest, EachModeDoesItsWorkAndTheThingIsAsItWasLeft) {
    constexpr int32_t Sword = 27, Rune = 6001, Glass = 8011, Pet = 22001, Charm = 21011;
    constexpr const char* awaken =  // whoever gives a twin away reads what it is good for
        "tap ChooseTwin\n wait \"The one you put in is gone. Yours gets one more trait when it awakens.\"\n"
        "sleep 1\n tap Choose\n sleep 1\n tap Go";
    // One row for each mode: the name that opens it, the request it must end in, the taps that
    // lead there, and the piece it works on. Type 0 stands for recipes, which make something new
    // and need no piece.
    const struct {
        const char *mode, *request, *hands;
        int32_t type;
        int32_t rarity, level;
    } modes[] = {
        {"Enchant", "EnchantItem", "tap Strengthen", Sword, 4, 1},
        {"RuneEnchant", "EnchantItem", "tap Strengthen", Rune, 4, 1},
        {"ElStoneEnchant", "EnchantItem", "tap FoodTile\n tap Strengthen", Glass, 4, 1},
        {"PetEnchant", "EnchantItem", "tap FoodTile\n tap Strengthen", Pet, 4, 1},
        {"Upgrade", "UpgradeItem", "sleep 1\n tap Raise", Sword, 4, 99},
        {"RuneUpgrade", "UpgradeItem", "sleep 1\n tap Raise", Rune, 4, 99},
        {"Awakening", "LevelUpItemAwakeningLevel", awaken, Sword, 4, 1},
        {"RuneAwakening", "LevelUpItemAwakeningLevel", awaken, Rune, 4, 1},
        {"PotenEnchant", "EnchantItemPotential", "tap Go", Sword, 4, 1},
        {"RunePotenEnchant", "EnchantItemPotential", "tap Go", Rune, 4, 1},
        {"OpChange", "ConfirmItemOp", "tap Go\n wait TakeNew\n tap TakeNew\n wait Yes\n tap Yes", Sword, 4, 1},
        {"RuneOpChange", "ConfirmItemOp", "tap Go\n wait KeepOld\n tap KeepOld", Rune, 4, 1},
        {"Exclusive", "CraftItem", "tap RecipeTile\n tap Make", 0, 0, 0},
        {"NormalWeapon", "CraftItem", "tap RecipeTile\n tap Make\n wait Yes\n tap Yes", 0, 0, 0},
        {"SetArmor", "CraftItem", "tap RecipeRow\n tap Make", 0, 0, 0},
        {"Accessory", "CraftItem", "tap RecipeRow\n tap Make", 0, 0, 0},
        {"RuneCraft", "CraftItem", "tap RecipeTile\n tap Make", 0, 0, 0},
        {"Disassemble", "DisassembleItems", "tap FoodTile\n tap Go", Sword, 1, 1},
        {"RuneDisassemble", "DisassembleItems", "tap FoodTile\n tap Go\n wait Yes\n tap Yes", Rune, 1, 2},  // somebody has strengthened it
        {"Mix", "MixItem", "tap FoodTile\n tap FoodTile 2\n tap FoodTile 3\n tap Go", Charm, 1, 1},
        {"ElStoneMix", "MixItem", "tap FoodTile\n tap FoodTile 2\n tap FoodTile 3\n tap Go\n wait Yes\n tap Yes", Glass, 1, 99},
        {"PetMix", "MixItem", "tap FoodTile\n tap FoodTile 2\n tap FoodTile 3\n tap Go\n wait Yes\n tap Yes", Pet, 1, 99},
    };
    // Runs parallel to the modes, so modes without a piece get a NilId to keep the places in step.
    std::vector<String> targets;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        for (const auto& mode : modes) {
            targets.push_back(NilId);
            if (mode.type == 0) continue;
            // Five more of the same kind, to be fed, mixed, taken apart or used as twins.
            for (int i = 0; i < 5; ++i) Add(state, mode.type, mode.rarity, mode.level);
            const Ptr<ItemSchema> target = Add(state, mode.type, mode.rarity, mode.level);
            target->locked = true;  // no other mode uses it up
            targets.back() = target->_id;
        }
        for (int i = 0; i < 5; ++i) Add(state, 5011, 4, 1);  // pets are fed with clothes
    });
    for (const auto& mode : modes) {
        // Several modes share one request, so each compares with the count before it and not with
        // 0.
        const int before = sandbox->TimesExecuted(mode.request);
        // The index comes from the address of the element, which works because the loop takes it
        // by reference.
        Open(mode.mode, targets[size_t(&mode - modes)]);
        std::string trouble = Do("sleep 1\n" + std::string(mode.hands));
        // Luck may bring the trait that was there: nothing is to be chosen, and one draws again.
        for (int tries = 0; tries < 5 && trouble.find("The same trait again") != std::string::npos; ++tries)
            trouble = Do("tap \"Good to know\"\n sleep 1\n" + std::string(mode.hands));
        EXPECT_EQ(trouble, "") << mode.mode;
        // The answer takes some frames, so the count is waited for before anything is compared.
        EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted(mode.request) > before; })) << mode.mode;
        EXPECT_EQ(Do("sleep 5"), "");  // what it looks like
        Leave();
        // After every mode the client must hold just what the server has stored: same gold, same
        // things, same fields.
        EXPECT_EQ(Holdings(), Stored()) << mode.mode;
        // The modes share one account and one screen, so after a failure the rest would report
        // errors that aren't their own.
        if (HasFailure()) return;
    }
    // Signs in once more without a change: what the server sends must equal what the client had
    // worked out.
    const std::string held = Holdings();
    ComeBack();
    EXPECT_EQ(Holdings(), held);
}

TEST_F(ForgeRoadTest, ThePetThatWalksWithTheCompanyIsMixedOnlyByWhoeverMeansIt) {
    constexpr int32_t Pet = 22001;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        // Each new pet takes the place of the one before, so the last of the three walks with the
        // company.
        for (int i = 0; i < 3; ++i) state.team->repPetId = Add(state, Pet, 1, 99)->_id;
    });
    Open("PetMix", NilId);
    // The mix asks twice: first the usual question, then one about the pet that walks along.
    const std::string go = "tap Go\n wait Yes\n tap Yes\n wait \"walks with your company\"\n sleep 1\n";
    // Whoever refuses at the second question has sent nothing, which the count of 0 confirms.
    EXPECT_EQ(Do("sleep 1\n tap FoodTile\n tap FoodTile 2\n tap FoodTile 3\n" + go + "tap \"Keep it\"\n gone \"Keep it\""), "");
    EXPECT_EQ(sandbox->TimesExecuted("MixItem"), 0);
    // The chosen pets still lie there after the refusal, so the same taps can be repeated without
    // choosing again.
    EXPECT_EQ(Do(go + "tap Yes"), "");
    EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("MixItem") == 1; }));
}

/// Once for the rune, once for the hero: two tiles would each look paid while the stack is too small for both.
TEST_F(ForgeRoadTest, WhatARuneTakesTwiceIsAskedForOnce) {
    constexpr int32_t StormEagle = 6522, WaterResin = 27001;
    Ptr<ItemSchema> rune;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        rune = Add(state, StormEagle, 4, 99);
    });
    int32_t times = 0, needed = 0;
    // Adds up the resin over all entries of the cost list, since it appears there more than once.
    for (const auto& cost : ItemRows().FindItemUpgradeData(StormEagle, 4)->MakeCosts(StormEagle, 4, rune->heroes))
        if (cost->item && cost->item->type == WaterResin) ++times, needed += cost->item->count;
    // Makes sure that the rows still name the resin twice; otherwise the check below would prove
    // nothing.
    ASSERT_EQ(times, 2);
    Open("RuneUpgrade", rune->_id);
    // One tile has to show the sum of both entries.
    EXPECT_EQ(Do(Format("wait \"×{0}\"", needed).c_str()), "");
}

/// Recipes sell what only one hero has for his cards, or for crystals: whoever lacks the cards gets it all the same.
TEST_F(ForgeRoadTest, AThingForOneHeroIsPaidWithWhatThereIs) {
    // Each round signs in with a bag filled anew, so the second doesn't start with what the first
    // has left.
    for (const bool hasCards : {true, false}) {
        ComeBack([&](TeamState& state) {
            Enrich(state);
            if (!hasCards) std::erase_if(state.items, [](const auto& item) { return ItemTypeUtil::IsActorCard(item->type); });
        });
        // Taken after signing in, because Enrich has set the crystals again.
        const int32_t crystal = Team().crystal, made = sandbox->TimesExecuted("CraftItem");
        const size_t before = Team().items.size();
        Open("NormalWeapon", NilId);
        // Picks a recipe, then a hero for whom it is made, and makes it.
        EXPECT_EQ(Do("tap RecipeTile\n tap ForWhom\n sleep 1\n tap HeroByName\n sleep 1\n tap Choose\n sleep 1\n tap Make\n"
                     "wait Yes\n tap Yes"),
                  "");
        // Waits for the server's count and for the larger bag: the request may have been carried
        // out before the client has applied the answer.
        ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("CraftItem") > made && Team().items.size() > before; }));
        // With cards no crystal is spent; without them the thing costs 50.
        EXPECT_EQ(Team().crystal, crystal - (hasCards ? 0 : 50));
        // What is made is added at the end of the list. It belongs to the one hero who was chosen
        // and carries the bonus that goes with him.
        EXPECT_EQ(Team().items.back()->heroes.size(), 1u);
        EXPECT_EQ(Team().items.back()->heroBonus,
                  ItemSchemaUtil::FindHeroBonusFor(Team().items.back()->type, Team().items.back()->heroes[0]));
        Leave();
        EXPECT_EQ(Holdings(), Stored());
    }
}

TEST_F(ForgeRoadTest, LessonsShowHowAHerosOwnThingIsMadeAndGiveNothing) {
    ComeBack(Enrich);
    const auto& recipes = ItemRows().itemCraftDatas;
    // The first recipe whose product belongs to one race.
    const auto own = std::ranges::find_if(recipes, [](const auto& recipe) {
        const ItemData* data = RowOf::Item(recipe->targetItemType);
        return data && data->exclusiveRaceType != 0;
    });
    ASSERT_NE(own, recipes.end());
    std::string told;
    // The callback appends, so a second call would show up as a doubled word in the final
    // comparison.
    const auto show = [&] {
        return Tutorials::playCraftEffect((*own)->targetItemType, [&told](bool isSeen) { told += isSeen ? "seen" : "broken off"; });
    };
    // Called from the camp, it refuses at once and the callback stays silent.
    EXPECT_FALSE(show()) << "there is no forge";
    Open("Exclusive", NilId);
    const std::string before = Holdings();
    ASSERT_TRUE(show());
    // Popups of the show are closed as they come, until the callback has told how it ended.
    EXPECT_TRUE(FramesUntil([&] {
        if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->CloseWithResult(UIPopupResult::Ok);
        return !told.empty();
    }));
    EXPECT_EQ(told, "seen");
    // The show uses the same scene as real work, yet neither gold nor things may change.
    EXPECT_EQ(Holdings(), before);
}

/// What goes in leaves its place in a bag that is full.
TEST_F(ForgeRoadTest, WhatIsFullyGrownGoesIntoSomethingBetter) {
    constexpr int32_t Sword = 27, Better = 28, Highest = 99;
    const ItemBalanceData& rules = ItemRows();
    String grown;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        const int32_t bag = rules.GetBagIdByItemType(Sword);
        // Everything in the bag of swords goes, so that it can be filled to the exact number
        // below.
        std::erase_if(state.items, [&](const auto& item) { return rules.GetBagIdByItemType(item->type) == bag; });
        // Must come before GetBagSize is asked, or the bag would be filled to its extended size.
        state.team->bagExtendCnts.clear();
        grown = Add(state, Sword, 7, Highest, Highest)->_id;
        // Starts at 1 because the grown sword takes the first place. The bag is then full to the
        // last one.
        for (int32_t i = 1; i < state.team->GetBagSize(bag); ++i) Add(state, Sword, 1, 1);
    });
    UIForgeQuickMenuPopup::Show(Team().FindItemById(grown));
    EXPECT_EQ(Do("sleep 2\n tap \"Make more of it\""), "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
    // The first question warns of what is lost with the old piece, and must be gone before the
    // general one is answered.
    EXPECT_EQ(Do("sleep 1\n tap Make\n wait \"what awakening has given\"\n tap Yes\n gone \"what awakening has given\""), "");
    EXPECT_EQ(Do("wait Yes\n tap Yes"), "");
    // Waits for the new type to appear in the client's team; the old piece has to be gone by then.
    ASSERT_TRUE(FramesUntil([Better] { return FindRecord(Team().items, &ItemSchema::type, Better) != nullptr; }));
    EXPECT_FALSE(Team().FindItemById(grown));
    Leave();
    EXPECT_EQ(Holdings(), Stored());
}

/// Twins are dear: nobody is sent for them by a menu whose recipe takes the piece as it is.
TEST_F(ForgeRoadTest, AnOwnWeaponBecomesMoreWithoutAwakening) {
    constexpr int32_t OwnWeapon = 11001, Highest = 99;
    String grown;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        // Fully levelled but without any awakening, which is the point of the test.
        grown = Add(state, OwnWeapon, 4, Highest)->_id;
    });
    UIForgeQuickMenuPopup::Show(Team().FindItemById(grown));
    EXPECT_EQ(Do("sleep 2\n tap \"Make more of it\""), "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
    EXPECT_EQ(Do("sleep 1\n tap Make"), "");
    // The old piece disappears as soon as it has gone into the new one, which shows that the work
    // was done.
    EXPECT_TRUE(FramesUntil([&] { return !Team().FindItemById(grown); }));
}

TEST_F(ForgeRoadTest, WhatMayBecomeMoreIsTaken) {
    constexpr int32_t Highest = 99;
    const ItemBalanceData& rules = ItemRows();
    MersenneTwister random(1);
    // Goes through every piece that a recipe names as its custom cost, in place of a few chosen
    // examples.
    for (const auto& recipe : rules.itemCraftDatas)
        for (const int32_t type : recipe->customItemCostTypes) {
            // Counted over all rarities of a type: a single rarity may lead nowhere, but not all
            // of them.
            size_t ways = 0;
            for (int32_t rarity = RowOf::Item(type)->minRarity; rarity <= RowOf::Item(type)->maxRarity; ++rarity) {
                const Ptr<ItemSchema> piece = ItemSchemaUtil::CreateDefaultEquipment(
                    {.itemType = type, .rarity = rarity, .level = Highest, .awkLevel = Highest}, random);
                // Set to the highest level that this very piece can have, so that the level never
                // stands in the way.
                piece->level = piece->CachedMaxLevel();
                const auto offered = UIForgeQuickMenuPopup::FindUpgradeCraftDatas(*piece);
                // The menu and the forge judge separately; whatever the menu offers, the forge
                // must accept as the main piece.
                for (const ItemCraftData* better : offered)
                    EXPECT_TRUE(ItemDeals::IsMainPiece(*piece, *better)) << type << " of rarity " << rarity;
                ways += offered.size();
            }
            EXPECT_GT(ways, 0u) << type << " can never become more";
        }
}

/// Who leaves the game between a change and his choice is asked when he next comes to the forge: once for each thing, worn or not. The
/// thing that he came with can then be changed again.
TEST_F(ForgeRoadTest, OffersWaitForTheirAnswer) {
    constexpr int32_t Sword = 27;
    String sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        MersenneTwister random(1);
        // Both swords get an open offer, and the variable ends up with the id of the second.
        for (int i = 0; i < 2; ++i) {
            ItemSchema& item = *Add(state, Sword, 4, 1);
            sword = item._id;
            // Moves on to the first trait that can be changed at all. At least one must exist, or
            // the search would run past the end.
            int32_t idx = 0;
            while (ItemSchemaUtil::GetOpChangeCandidateIdxs(Sword, item.heroBonus, item.ops, idx).empty()) ++idx;
            item.opChange = std::make_shared<ItemOpChangeSchema>();
            // Leaves the offer just as a change without an answer would: the new traits, and the
            // place of the one that was changed.
            item.opChange->changedOps = ItemSchemaUtil::ChangeOps(random, Sword, item.rarity, item.heroBonus, item.ops, idx);
            item.opChange->lastTargetIdx = idx;
        }
    });
    Open("OpChange", sword);
    // Looks at the topmost popup alone, so it is false while something else lies over the
    // question.
    const auto asks = [] { return dynamic_cast<UIItemBuffOpConfirmPopup*>(UIPopupBase::GetLastPopup()) != nullptr; };
    for (int answered = 0; answered < 2; ++answered) {
        ASSERT_TRUE(FramesUntil(asks)) << answered;
        // The two questions come one after the other, not on top of each other.
        EXPECT_EQ(UIPopupBase::Popups().size(), 1u);
        // Escape closes other popups; here it must do nothing.
        EXPECT_EQ(Do("sleep 1\n key escape\n sleep 1"), "");
        EXPECT_TRUE(asks()) << "there is no way past it";
        // The next question is of the same type, so the test tells them apart by their address.
        const UIPopupBase* question = UIPopupBase::GetLastPopup();
        EXPECT_EQ(Do("tap KeepOld"), "");
        ASSERT_TRUE(FramesUntil([&] { return UIPopupBase::GetLastPopup() != question; }));
        // Each answer is sent on its own, one request for each sword.
        EXPECT_EQ(sandbox->TimesExecuted("ConfirmItemOp"), answered + 1);
    }
    // Gives a third question time to appear before its absence is checked.
    Frames(20);
    EXPECT_FALSE(asks());
    // With the offer answered, the same sword can be changed again, which brings a new offer and a
    // new answer.
    EXPECT_EQ(Do("tap Go\n wait KeepOld\n sleep 1\n tap KeepOld\n gone KeepOld"), "");
    EXPECT_EQ(sandbox->TimesExecuted("TryItemOpChangeSpecial"), 1);
    Leave();
    // Coming to the forge again asks nothing, since every offer has been answered.
    Open("Exclusive", NilId);
    Frames(20);
    EXPECT_FALSE(asks());
    EXPECT_EQ(Holdings(), Stored());
}

/// Of two traits of one kind the better one is advised, by the amber button.
TEST_F(ForgeRoadTest, AWeakerTraitIsntAdvised) {
    constexpr int32_t Sword = 27;
    TeamState state;
    // Add reads the team's id, so even a state that is never stored needs a team.
    state.team = std::make_shared<TeamSchema>();
    const Ptr<ItemSchema> item = Add(state, Sword, 8, 1);
    // A copy, because the loop below changes the item while the cases go on using the traits it
    // began with.
    const List<int32_t> ops = item->ops;
    // Takes the kind of one of the original traits and sets how good it is, in thousandths.
    const auto with = [&ops](size_t trait, int32_t thousandths) {
        return ItemSchemaUtil::SetItemOpSeed(ops[trait], ItemSchemaUtil::MakeItemOpSeeds(thousandths));
    };
    // The trait in use stands at 500. The same kind at 100 is worse and at 900 better; a trait of
    // another kind can't be compared, and there the new one is advised even at 100.
    const struct {
        int32_t offered;
        const char* amber;
    } cases[] = {{with(1, 100), "KeepOld"}, {with(1, 900), "TakeNew"}, {with(2, 100), "TakeNew"}};
    for (const auto& one : cases) {
        // Set again in each round, so every case compares with the same 500.
        item->ops[1] = with(1, 500);
        item->opChange = std::make_shared<ItemOpChangeSchema>();
        item->opChange->changedOps = item->ops;
        item->opChange->changedOps[1] = one.offered;
        item->opChange->lastTargetIdx = 1;
        UIItemBuffOpConfirmPopup::Show(item);
        ASSERT_EQ(Do("wait \"Which trait stays?\""), "");
        // Exactly one button is amber: the comparison is with the whole list.
        EXPECT_EQ(AmberButtons(), std::vector<std::string>{one.amber});
        UIPopupBase::GetLastPopup()->Close();
    }
}

/// Where nothing more can be done with a thing, its page says why, in place of dashes and of a button that does nothing.
TEST_F(ForgeRoadTest, ADeadEndSaysWhy) {
    constexpr int32_t PlainSword = 21, Sword = 27;
    using Change = void (*)(ItemSchema&);
    // Both values are set, but the page of this mode shows the mileage: 35/100, not 5/100.
    const Change wornByChanges = [](ItemSchema& item) {
        item.opChange = std::make_shared<ItemOpChangeSchema>();
        item.opChange->dur = 5;
        item.opChange->mileage = 35;
    };
    // Tries at potential have a record of their own, whose dur is what that page shows.
    const Change wornByTries = [](ItemSchema& item) {
        item.potenEnc = std::make_shared<ItemPotentialEnchantSchema>();
        item.potenEnc->dur = 5;
    };
    // Each row has the mode, the sentence that explains the dead end, the text that must still
    // stand beside it, and a change that leads there.
    const struct {
        const char *mode, *says, *stands;
        int32_t rarity;
        Change change;
    } ends[] = {
        {"Awakening", "It is as awake as it gets.", "Awakening", 4, [](ItemSchema& item) { item.awkLevel = 3; }},
        {"PotenEnchant", "It takes a higher rarity to raise this further: Stained.", "100/100", 1, [](ItemSchema&) {}},
        {"PotenEnchant", "Too worn for another try. Mend it first.", "5/100", 4, wornByTries},
        {"PotenEnchant", "This is as far as it goes.", "100/100", 8,
         [](ItemSchema& item) {
        for (int32_t& op : item.ops) op = ItemSchemaUtil::SetItemOpSeed(op, 65535);
    }},
        {"PotenEnchant", "This is as far as it goes.", "5/100", 8,  // nobody pays for mending what is at its best
         [](ItemSchema& item) {
        for (int32_t& op : item.ops) op = ItemSchemaUtil::SetItemOpSeed(op, 65535);
        item.potenEnc = std::make_shared<ItemPotentialEnchantSchema>();
        item.potenEnc->dur = 5;
    }},
        {"OpChange", "Too worn for another try. Mend it first.", "35/100", 4, wornByChanges},
    };
    std::vector<String> things;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        for (const auto& end : ends) {
            // The piece of rarity 1 is a sword of another type than the rest.
            things.push_back(Add(state, end.rarity == 1 ? PlainSword : Sword, end.rarity, 1)->_id);
            // Works on the piece that the line before has just added at the end.
            end.change(*state.items.back());
        }
    });
    for (const auto& end : ends) {
        Open(end.mode, things[size_t(&end - ends)]);
        // The texts are formatted into the script, so they must not contain quotation marks.
        EXPECT_EQ(Do(Format("wait \"{0}\"\n wait \"{1}\"", end.says, end.stands).c_str()), "") << end.mode;
        // Every visible text is checked, because a dash could stand anywhere on the page.
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld())) EXPECT_NE(text, "-") << end.mode << ": " << end.says;
        Leave();
    }
}

TEST_F(ForgeRoadTest, OnlyWhatIsWornIsMendedForMoney) {
    constexpr int32_t Sword = 27;
    String whole, worn;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        whole = Add(state, Sword, 4, 1)->_id;
        worn = Add(state, Sword, 4, 1)->_id;
        state.items.back()->opChange = std::make_shared<ItemOpChangeSchema>();
        // Worn by a tenth: enough for the page to offer mending.
        state.items.back()->opChange->dur = 90;
    });
    const int32_t crystal = Team().crystal;
    Open("OpChange", whole);
    // Nothing is worn, so the tap brings a sentence and no offer to pay.
    EXPECT_EQ(Do("tap OnChargeBtn\n wait \"It is as good as new.\""), "");
    EXPECT_EQ(Team().crystal, crystal);
    Leave();
    Open("OpChange", worn);
    EXPECT_EQ(Do("tap Mend\n wait MendIt\n sleep 1\n tap MendIt\n wait \"100/100\""), "");
    // The exact price isn't fixed here, just that mending costs something.
    EXPECT_LT(Team().crystal, crystal);
}

/// A trait of a level 1 thing has risen by less than its number shows.
TEST_F(ForgeRoadTest, ATryThatWentWellTellsWhatHasRisen) {
    constexpr int32_t Sword = 27;
    TeamState state;
    state.team = std::make_shared<TeamSchema>();
    const Ptr<ItemSchema> before = Add(state, Sword, 8, 1);
    // One thousandth, from 30.0% to 30.1%, doesn't move the number that the trait shows, so the
    // popup has to name the potential. A rise of 400 can be seen in the trait itself, and the
    // extra line is left out.
    const struct {
        int32_t raisedBy;  // thousandths
        bool isSeen;
    } cases[] = {{1, false}, {400, true}};
    for (const auto& one : cases) {
        // Set before the copy is made, so that both start from 300 and differ in the first trait
        // alone.
        before->ops[0] = ItemSchemaUtil::SetItemOpSeed(before->ops[0], ItemSchemaUtil::MakeItemOpSeeds(300));
        // A real copy: with a shared record the change below would alter both sides, and no rise
        // could be told.
        const Ptr<ItemSchema> after = Clone(before);
        after->ops[0] = ItemSchemaUtil::SetItemOpSeed(before->ops[0], ItemSchemaUtil::MakeItemOpSeeds(300 + one.raisedBy));
        UIItemUpgradePopup* popup = UIItemUpgradePopup::Show(before, after);
        ASSERT_TRUE(popup);
        EXPECT_EQ(Do(one.isSeen ? "sleep 0.5\n gone \"potential\"" : "wait \"potential\"\n wait \"30.0%\"\n wait \"30.1%\""), "");
        popup->Close();
    }
}

/// A good twin helps: beside the plain chance stands the one that it brings, and that is how often it goes well.
TEST_F(ForgeRoadTest, TheChanceWithATwinIsTrue) {
    constexpr int32_t Sword = 27;
    Ptr<ItemSchema> target, twin;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        // Removes the swords of the filled bag, so that the one twin added here is the first to be
        // offered.
        std::erase_if(state.items, [](const auto& item) { return item->type == Sword; });
        target = Add(state, Sword, 8, 1), twin = Add(state, Sword, 8, 1);
        // Both pieces have every trait at 850, so the chance is the same whichever trait is
        // chosen.
        for (const auto& item : {target, twin})
            for (int32_t& op : item->ops) op = ItemSchemaUtil::SetItemOpSeed(op, ItemSchemaUtil::MakeItemOpSeeds(850));
    });
    Open("PotenEnchant", target->_id);
    // The plain chance must stay readable beside the better one.
    EXPECT_EQ(Do("wait \"40%\"\n tap ChooseTwin\n sleep 1\n tap Choose\n wait \"40%, with this one 70%\""), "");
    // With 4000 tries the spread around 0.7 is about 0.007, so a tolerance of 0.03 is wide enough
    // for chance and still far from the plain 0.4.
    constexpr int Tries = 4000;
    int better = 0;
    // A fixed seed makes the outcome the same in every run.
    MersenneTwister random(1);
    // A try counts as a success when the trait comes out different from what it was.
    for (int i = 0; i < Tries; ++i)
        better += ItemSchemaUtil::EnchantItemPotential(Sword, target->ops, twin->ops, 0, random) != target->ops[0];
    EXPECT_NEAR(double(better) / Tries, 0.7, 0.03);
}

TEST_F(ForgeRoadTest, ATraitIsPromisedNoMoreThanItLacks) {
    Ptr<ItemSchema> target;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        target = Add(state, 27, 8, 1);
        // At 988 of 1000 there are 12 thousandths to go, so the promise must stop at 1.2%.
        for (int32_t& op : target->ops) op = ItemSchemaUtil::SetItemOpSeed(op, ItemSchemaUtil::MakeItemOpSeeds(988));
    });
    Open("PotenEnchant", target->_id);
    EXPECT_EQ(Do("wait \"+1.2%\" 5"), "");
}

TEST_F(ForgeRoadTest, WhoeverHasRaisedATraitAsFarAsItGoesHearsItBeforeHePaysForAnother) {
    Ptr<ItemSchema> target;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        target = Add(state, 27, 4, 1);
        // Made with rarity 4 and lowered afterwards, so the piece keeps the traits that it was
        // made with.
        target->rarity = 3;  // up to half
        // Just below the half that this rarity allows, so one success reaches the limit.
        target->ops[0] = ItemSchemaUtil::SetItemOpSeed(target->ops[0], ItemSchemaUtil::MakeItemOpSeeds(495));
    });
    Open("PotenEnchant", target->_id);
    sameSeed = 1;  // with which it goes well
    // After the success the page must tell the limit by itself, before a second try is paid for.
    EXPECT_EQ(Do("tap Go\n wait \"Go on\"\n sleep 1\n tap \"Go on\"\n wait \"It takes a higher rarity\""), "");
    sameSeed = 0;
}

TEST_F(ForgeRoadTest, WhoGoesToEmptyHisBagFindsWhatHeWasMaking) {
    ComeBack([](TeamState& state) {
        Enrich(state);
        // The bag keeps its basic size and gets 400 swords more, so there is no room for what is
        // to be made.
        state.team->bagExtendCnts.clear();
        for (int i = 0; i < 400; ++i) Add(state, 27, 1, 1);
    });
    Open("NormalWeapon", NilId);
    // Reads the thing that the page shows as the goal. It looks the widget up at each call, since
    // the page is rebuilt when one comes back.
    const auto making = [this] { return app.GetWorld().FindObject("infoTargetEquipment")->Get<UIItemInfo>()->Source(); };
    ASSERT_EQ(Do("tap RecipeTile\n tap ForWhom\n sleep 1\n tap HeroByName\n sleep 1\n tap Choose\n sleep 1"), "");
    // Both are noted before the detour; a race of 0 would mean that no hero had been chosen and
    // that nothing of the choice could be lost.
    const int32_t type = making()->type, race = making()->heroes.ValueAt(0);
    ASSERT_NE(race, 0);
    // Making is refused for want of room, and the notice itself offers the way to the bag.
    ASSERT_EQ(Do("tap Make\n wait \"Open the bag\"\n sleep 0.5\n tap \"Open the bag\""), "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::BagView); }));
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
    ASSERT_EQ(Do("wait Make"), "");
    // Recipe and hero must both have survived the detour.
    EXPECT_EQ(making()->type, type);
    EXPECT_EQ(making()->heroes.ValueAt(0), race);
}

/// From the bag some come for one thing, others look through what can be made.
TEST_F(ForgeRoadTest, TheWayBackFromARecipeLeadsWhereThePlayerFoundIt) {
    constexpr int32_t Sword = 28;
    ASSERT_EQ(Do("open BagView"), "");
    // The first round ends in the bag again, which is where the second has to start.
    for (const bool cameForIt : {true, false}) {
        const auto param = std::make_shared<ForgeViewParam>();
        param->startupMode = ForgeViewParamUtil::GetStartupModeFromCraftItem(Sword);
        // Naming the thing opens its recipe at once; without it the page starts with the list.
        if (cameForIt) param->rareContextParam.startupEquipmentType = Sword;
        ViewLoader::Instance().Push(ViewType::ForgeView, param);
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
        if (!cameForIt) ASSERT_EQ(Do("wait RecipeTile\n sleep 1\n tap RecipeTile"), "");
        // The same key on the same recipe leads to two places: back to the bag for whoever came
        // for this thing, to the list for whoever found it there.
        ASSERT_EQ(Do("wait \"Make it\"\n sleep 1\n key escape"), "");
        if (cameForIt) EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::BagView); }));
        else EXPECT_EQ(Do("wait RecipeTile"), "");
    }
}

/// Which trait is chosen on the open page; -1: none.
static int32_t ChosenTrait() {
    // May be called only while the forge is open on one of the pages that refine a thing, since
    // nothing here checks for another page.
    auto* page = dynamic_cast<ForgeView*>(ViewLoader::Instance().CurrentView())->GetCurrentViewContext<ForgeViewContextRefine>();
    const auto traits = page->Object().GetInChildren<UIItemBuffOpList>()->SelectedElems();
    return traits.empty() ? -1 : traits[0]->FindPosition();
}

/// Else he would pay for another trait than the one for which he went shopping.
TEST_F(ForgeRoadTest, TheTraitThatIsToChangeStaysChosenOnTheWayBack) {
    String sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        sword = Add(state, 27, 4, 1)->_id;
    });
    // Both pages have a list of traits, but the entries have different names. The number picks one
    // that isn't chosen at first.
    for (const auto& [mode, trait] : {std::pair("OpChange", "ItemOptionChoice 2"), std::pair("PotenEnchant", "ItemOptionPotential 3")}) {
        Open(mode, sword);
        const int32_t first = ChosenTrait();
        ASSERT_EQ(Do(Format("sleep 1\n tap {0}\n sleep 1", trait).c_str()), "");
        const int32_t wanted = ChosenTrait();
        // Were the tap without effect, the default would be kept on return and the test would pass
        // for nothing.
        ASSERT_NE(wanted, first);
        // Any other view would do; it puts the forge away so that it has to be built again.
        ViewLoader::Instance().Push(ViewType::FriendView);
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::FriendView); }));
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ForgeView); }));
        EXPECT_EQ(ChosenTrait(), wanted) << mode;
        Leave();
    }
}

TEST_F(ForgeRoadTest, AfterAFailureWhoeverMendsTheThingGoesOnWithTheSameTrait) {
    Ptr<ItemSchema> sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        sword = Add(state, 27, 4, 1);
        sword->potenEnc = std::make_shared<ItemPotentialEnchantSchema>();
        // So worn that it has to be mended after one more try.
        sword->potenEnc->dur = 10;
    });
    Open("PotenEnchant", sword->_id);
    ASSERT_EQ(Do("sleep 1\n tap ItemOptionPotential 3\n sleep 1"), "");
    const int32_t wanted = ChosenTrait();
    // The first trait is position 0. Another one is needed, or falling back to the default would
    // go unnoticed.
    ASSERT_GT(wanted, 0);
    // A failed try gives the trait back unchanged, so the loop ends when the result equals the old
    // value; -1 gets it started. The try in the game then draws with the seed found here, which
    // works only with the same piece, no twin and the same trait.
    for (int32_t grown = -1; grown != sword->ops[size_t(wanted)];) {  // a seed with which it fails
        MersenneTwister random(++sameSeed);
        grown = ItemSchemaUtil::EnchantItemPotential(sword->type, sword->ops, Empty, wanted, random);
    }
    // The failed try wears the piece down, and the page turns to mending, after which it must be
    // whole again.
    EXPECT_EQ(Do("tap Go\n wait \"Mend it first\"\n sleep 1\n tap Mend\n wait MendIt\n sleep 1\n tap MendIt\n wait \"100/100\""), "");
    sameSeed = 0;
    // Neither the failure nor the mending may move the choice.
    EXPECT_EQ(ChosenTrait(), wanted);
}

/// Whoever sets out to get what his work takes finds its places open again, with what he has now.
TEST_F(ForgeRoadTest, PlacesOfAMaterialWaitForWhoeverWentThere) {
    String sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        sword = Add(state, 27, 4, 1)->_id;
    });
    const auto forge = std::make_shared<ForgeViewParam>();
    forge->startupMode = "OpChange";
    forge->prevContextEquipId = sword;
    const auto stars = std::make_shared<HeroViewParam>();
    stars->startupMode = "Evolution";
    // Two different views with the same promise: each opens its places from a cost tile and is
    // left through one of them.
    const struct {
        ViewType view;
        Ptr<ViewParam> param;
        const char *material, *place;
    } works[] = {{ViewType::ForgeView, forge, "tap CraftCost", "Kitchen and kettles"},
                 {ViewType::HeroView, stars, "tap GrowthCost", "Go there"}};
    for (const auto& work : works) {
        ViewLoader::Instance().Push(work.view, work.param);
        ASSERT_TRUE(FramesUntil([&] { return IsIn(work.view); }));
        ASSERT_EQ(Do(Format("sleep 1\n {0}\n wait \"Where to find it\"\n sleep 1\n tap \"{1}\"", work.material, work.place).c_str()), "");
        // Waits until another view is there and has finished loading, because going back in the
        // middle of a change of views would test something else.
        ASSERT_TRUE(FramesUntil([&] { return !ViewLoader::Instance().IsLoading() && !IsIn(work.view); })) << work.place;
        // The window must not stay open over the place it has led to.
        EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(FramesUntil([&] { return IsIn(work.view); }));
        // It opens again without a tap, and once closed it stays closed.
        EXPECT_EQ(Do("wait \"Where to find it\"\n sleep 1\n key escape\n gone \"Where to find it\""), "") << work.place;
        // Back to the camp, so that the second view starts from the same place as the first.
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
    }
}

/// A letter that is opened over the forge, or what is bought there on the spot, lies ready at once.
TEST_F(ForgeRoadTest, WhatArrivesCanBeUsedAtOnce) {
    int32_t fine = 0;
    String sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        // Takes all stones out of the filled bag, so that the numbers on the page come from the
        // gifts below.
        std::erase_if(state.items, [](const auto& item) { return ItemTypeUtil::IsEnchantStone(item->type); });
        // The second kind on the list, so that the first can arrive later and tempt the page to
        // change its choice.
        fine = ItemRows().FindItemDatasByKindType(ItemKindType::EnchantStoneWeapon).at(1)->itemType;
        const Ptr<ItemSchema> stone = ItemSchemaUtil::CreateMaterial(fine, 1);
        stone->_id = Global::CreateObjectId();
        stone->teamId = state.team->_id;
        state.items.push_back(stone);
        sword = Add(state, 27, 7, 1)->_id;
    });
    Open("Enchant", sword);
    ASSERT_EQ(Do("wait \"1 stone (at most 1)\""), "");
    // Five of the other kind must neither be chosen nor counted.
    Get({GameResourceDataUtil::MakeMaterialReward(ItemRows().FindItemDatasByKindType(ItemKindType::EnchantStoneWeapon).at(0)->itemType,
                                                  5)});
    // One more of the chosen kind raises the limit from 1 to 2, while the number that was set
    // stays at 1.
    Get({GameResourceDataUtil::MakeMaterialReward(fine, 1)});
    EXPECT_EQ(Do("wait \"1 stone (at most 2)\""), "") << "the kind that was chosen stays so";
    // The number is raised to 2 and must still be 2 after a visit to the bag.
    EXPECT_EQ(Do("tap More\n wait \"2 stones (at most 2)\"\n open BagView\n sleep 1\n key escape\n wait \"2 stones (at most 2)\""), "")
        << "and so does their number";
    // One of the two stones is used, so one is left, and the page offers it again without a new
    // choice.
    EXPECT_EQ(Do("tap Less\n tap Strengthen\n wait \"Go on\"\n tap \"Go on\"\n wait \"1 stone (at most 1)\""), "")
        << "whoever strengthens step by step goes on with the same ones";
}

TEST_F(ForgeRoadTest, WhatHasAwakenedIsntFedUnasked) {
    String sword;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        state.items.clear();
        sword = Add(state, 27, 4, 1)->_id;
        // The only other thing in the bag is an awakened twin, so the tap on the first tile can
        // hit nothing else.
        Add(state, 27, 4, 1, 1);
    });
    Open("Enchant", sword);
    EXPECT_EQ(Do("tap FoodTile\n tap Strengthen\n wait \"Feed it all the same?\"\n tap \"Keep it\"\n sleep 1"), "");
    // The refusal comes before anything is sent.
    EXPECT_EQ(sandbox->TimesExecuted("EnchantItem"), 0);
}

TEST_F(ForgeRoadTest, WhatArrivesLiesInTheOpenBagAndInTheBook) {
    ComeBack([](TeamState& state) { state.items.clear(); });
    GameResources swords = Empty;
    MersenneTwister random(1);
    // Nine types, which is the whole row of swords in the book.
    for (int32_t type = 21; type <= 29; ++type)
        swords.push_back(GameResourceDataUtil::MakeItemReward(ItemSchemaUtil::CreateDefaultEquipment({.itemType = type}, random)));
    const GameResources polish{
        GameResourceDataUtil::MakeMaterialReward(ItemRows().FindItemDatasByKindType(ItemKindType::ExpPotion).at(0)->itemType, 5)};

    ViewLoader::Instance().Push(ViewType::BagView);
    // Starts with an empty bag, so the first tile that appears must be the gift.
    ASSERT_EQ(Do("wait \"0/200\"\n gone ItemTile"), "");
    Get({swords[0]});
    EXPECT_EQ(Do("wait \"1/200\"\n tap ItemTile"), "");
    ASSERT_EQ(Do("tap \"To use\"\n sleep 1\n gone ItemTile"), "");
    // The tab for things to use is open and empty when the polish arrives, and has to fill by
    // itself.
    Get(polish);
    EXPECT_EQ(Do("tap ItemTile"), "");
    Leave();

    ViewLoader::Instance().Push(ViewType::EquipCollectionView);
    ASSERT_EQ(Do("wait \"Sword  \"\n gone \"Sword  9/9\""), "");
    // The first of the nine arrives a second time, which must not disturb the count of types.
    Get(swords);
    EXPECT_EQ(Do("wait \"Sword  9/9\""), "");
}

TEST_F(ForgeRoadTest, WhoSellsAWholeStackHasTheNextOneInHisHand) {
    ComeBack([](TeamState& state) {
        state.items.clear();
        // Three stacks of two, of different types, so each takes a tile of its own.
        for (const int32_t type : {25001, 25002, 25003}) {
            state.items.push_back(ItemSchemaUtil::CreateMaterial(type, 2));
            state.items.back()->_id = Global::CreateObjectId();
            state.items.back()->teamId = state.team->_id;
        }
    });
    ViewLoader::Instance().Push(ViewType::BagView);
    // Starts with the middle one, so that the next choice can't simply be the first tile by
    // accident.
    ASSERT_EQ(Do("wait \"Materials\"\n tap \"Materials\"\n sleep 1\n tap ItemTile 2"), "");
    // No tile is tapped in the loop: each round can find its Sell button only if another stack was
    // chosen after the sale before.
    for (int left = 2; left >= 0; --left) {
        ASSERT_EQ(Do("wait Sell\n tap Sell\n wait \"Sell all\"\n tap \"Sell all\"\n gone \"Sell all\""), "") << left;
        EXPECT_TRUE(FramesUntil([left] { return int(Team().items.size()) == left; }));
    }
    // With the last stack gone there is nothing left to sell, and the button goes too.
    EXPECT_EQ(Do("gone Sell"), "");
}

/// It lies in the tab from which one has asked, and under another chip.
TEST_F(ForgeRoadTest, ASignpostToATicketInTheOpenTabChoosesIt) {
    constexpr int32_t Dab = 50001, PolishTicket = 100402;
    ComeBack([](TeamState& state) {
        state.items.clear();
        // Both lie under the same tab but belong to different chips, so the signpost has to change
        // the chip as well.
        for (const int32_t type : {Dab, PolishTicket}) {
            state.items.push_back(ItemSchemaUtil::CreateMaterial(type, 3));
            state.items.back()->_id = Global::CreateObjectId();
            state.items.back()->teamId = state.team->_id;
        }
    });
    ViewLoader::Instance().Push(ViewType::BagView);
    // Asks from the one thing where to find more and follows the way into the bag that is already
    // open. The window must close and the ticket must be what the sheet shows.
    EXPECT_EQ(Do("wait \"To use\"\n tap \"To use\"\n sleep 1\n tap \"Polish\"\n sleep 1\n tap \"Find more\"\n wait \"In your bag\"\n"
                 "tap \"Go there\"\n gone \"In your bag\"\n wait \"Polish ticket\""),
              "");
}

/// The sheet beside the shelf tells of what is chosen, the finger of any other thing.
TEST_F(ForgeRoadTest, AFingerHeldOnAThingReadsWhatItIsFor) {
    const std::pair<const char*, ItemKindType> shelves[] = {
        {"To use", ItemKindType::ExpPotion}, {"Hero cards", ItemKindType::ActorCard}, {"Emblems", ItemKindType::Emblem}};
    // Takes the first type of a kind from the rows, so the test needs no numbers of its own.
    const auto kindOf = [](ItemKindType kind) { return ItemRows().FindItemDatasByKindType(kind).at(0)->itemType; };
    ComeBack([&](TeamState& state) {
        state.items.clear();
        // One stack on each shelf: the first tile is both the thing chosen and the thing under the
        // finger.
        for (const auto& [shelf, kind] : shelves) {
            state.items.push_back(ItemSchemaUtil::CreateMaterial(kindOf(kind), 3));
            state.items.back()->_id = Global::CreateObjectId();
            state.items.back()->teamId = state.team->_id;
        }
    });
    ViewLoader::Instance().Push(ViewType::BagView);
    for (const auto& [shelf, kind] : shelves) {
        ASSERT_EQ(Do(Format("wait \"{0}\"\n tap \"{0}\"\n sleep 1\n hold ItemTile 0.8\n sleep 0.3", shelf)), "");
        const std::string use(ItemDescTool::BuildItemDesc(kindOf(kind)).View());
        // The same sentence stands on the screen twice, once on the sheet and once where the
        // finger is held.
        EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(App().GetWorld()), use), 2) << shelf << ": " << use;
        // A tap elsewhere puts the held text away before the next shelf is opened.
        ASSERT_EQ(Do("tap 200 300\n sleep 0.5"), "");
    }
}

/// Whoever comes with a whetstone chooses there what it is for, and may turn to another thing.
TEST_F(ForgeRoadTest, WhoComesWithoutAThingChoosesOne) {
    String wanted;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        // Without any other gear the two swords below are the only things to choose from.
        std::erase_if(state.items, [](const auto& item) { return ItemTypeUtil::IsEquipment(item->type); });
        constexpr int32_t Sword = 27;
        // The finer of the two is added first, and the test expects it on the first tile.
        wanted = Add(state, Sword, 6, 1)->_id;
        Add(state, Sword, 4, 1);
    });
    Open("Enchant", NilId);
    EXPECT_EQ(Do("wait \"What shall we work on?\" 10\n tap \"Bag\"\n sleep 1\n tap ItemTile\n sleep 1"), "");
    const Ptr<ItemSchema> gift = Clone(Team().FindItemById(wanted));  // what arrives meanwhile takes nothing out of his hand
    gift->_id = Global::CreateObjectId();
    Team().items.push_back(gift);
    // Tells the open page that things have changed, as a real gift would, while the choice is
    // being made.
    AccountChanges::Instance().Told(uint32_t(AccountPart::Things));
    // Removed again because the server never knew of it; the comparison at the end would fail
    // otherwise.
    std::erase(Team().items, gift);
    EXPECT_EQ(Do("tap \"Choose\"\n sleep 1\n tap Another\n wait \"Bag\"\n sleep 1"), "");
    // Leaves the second choice without taking anything, so the first has to stand.
    ViewLoader::Instance().BackToPrev();  // he only looked whether there is a better one
    EXPECT_EQ(Do("sleep 1"), "");
    const auto fed = [this] { return sandbox->TimesExecuted("EnchantItem"); };
    const int before = fed();
    EXPECT_EQ(Do("tap Strengthen"), "");
    EXPECT_TRUE(FramesUntil([&] { return fed() > before; }));
    EXPECT_EQ(Do("sleep 5"), "");
    Leave();
    // Either a level or some experience has been gained, so the sum has left the 1 at which the
    // sword began.
    EXPECT_GT(Team().FindItemById(wanted)->level + Team().FindItemById(wanted)->exp, 1) << "the finest lies first";
    EXPECT_EQ(Holdings(), Stored());
}

TEST_F(ForgeRoadTest, WhatGoesWrongLeavesAForgeThatWorks) {
    constexpr int32_t Glass = 8011;
    String target = NilId;
    ComeBack([&](TeamState& state) {
        Enrich(state);
        target = Add(state, Glass, 4, 1)->_id;
        // Ten more of the same kind as food, enough for all the attempts below.
        for (int i = 0; i < 10; ++i) Add(state, Glass, 4, 1);
    });
    const auto fed = [this] { return sandbox->TimesExecuted("EnchantItem"); };
    // Counts the tiles chosen on the page, and gives 0 where the list isn't there.
    const auto chosen = [this] {
        const auto* list = app.GetWorld().FindObject("ForgeView")->GetInChildren<UIItemAllInOneList>();
        return list ? list->SelectedElems().size() : 0;
    };

    // A refusal says why, once, and leaves what was chosen.
    Open("ElStoneEnchant", target);
    const std::string before = Holdings();
    // Prepares the sandbox to turn the next such request down, for the reason given.
    sandbox->Refuse("EnchantItem", "Item_NotPossible");
    EXPECT_EQ(Do("sleep 1\n tap FoodTile\n tap Strengthen"), "");
    const std::string why(Localizer::LT("Error_Item_NotPossible").View());
    EXPECT_EQ(Do("wait \"" + why + "\""), "");
    // The reason may be read in one place only, and no popup may be left open with it.
    EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), why), 1);
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
    // The food stays chosen, so the player can try again with one tap.
    EXPECT_EQ(chosen(), 1u);
    EXPECT_EQ(Holdings(), before);
    // A request that was turned down isn't counted as carried out.
    EXPECT_EQ(fed(), 0);

    // Nor does it go when something arrives.
    const Ptr<ItemSchema> gift = Clone(Team().items.back());
    // A new id makes the copy a thing of its own, and the page has to take it in without losing
    // the choice.
    gift->_id = Global::CreateObjectId();
    Team().items.push_back(gift);
    AccountChanges::Instance().Told(uint32_t(AccountPart::Things));
    EXPECT_EQ(chosen(), 1u);
    // Taken out again before the accounts are compared, since the store has never had it.
    std::erase(Team().items, gift);

    // Whoever leaves before the answer comes finds it in his account, and nothing opens over the camp.
    EXPECT_EQ(Do("tap Strengthen"), "");
    // Leaves at once, while the answer is still on its way.
    ViewLoader::Instance().BackToPrev();
    // The work is done on the server all the same, and the camp must be reached without waiting
    // for it.
    ASSERT_TRUE(FramesUntil([&] { return fed() == 1 && IsIn(ViewType::CampView); }));
    EXPECT_EQ(Do("sleep 5"), "");
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
    EXPECT_EQ(Holdings(), Stored());

    // The connection is gone while the hammer falls. Afterwards the forge is there again, and works.
    Open("ElStoneEnchant", target);
    EXPECT_EQ(Do("sleep 1\n tap FoodTile\n tap Strengthen"), "");
    // Waits for the scene to open, so that the connection breaks in the middle of it.
    ASSERT_TRUE(FramesUntil([] { return dynamic_cast<UIForgeScenePopup*>(UIPopupBase::GetLastPopup()) != nullptr; }));
    // Signs in without a change, which cuts the connection; the scene must not outlive it.
    ComeBack();
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
    Open("ElStoneEnchant", target);
    EXPECT_EQ(Do("sleep 1\n tap FoodTile\n tap Strengthen"), "");
    // The third: one from before the early leave, one that the server carried out although the
    // connection broke, and this one.
    EXPECT_TRUE(FramesUntil([&] { return fed() == 3; }));
    EXPECT_EQ(Do("sleep 5"), "");
    Leave();
    // After all the interruptions client and store must still agree.
    EXPECT_EQ(Holdings(), Stored());
}

}  // namespace
}  // namespace game
