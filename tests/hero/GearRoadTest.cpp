/*
 * Drives the hero page's gear, rune, skill, food and star screens with scripted touches, and
 * checks that what they show or promise agrees with the team's data and the calculators behind it.
 * Both fixtures start from the camp workbench: one pushes HeroView at once, the other leaves that
 * to a helper, so that a test can first choose the thing to open with. Tests change the shared
 * Team() in place, act through Do() scripts or straight on the lists, then read labels, selections
 * or battle power. An empty string from Do() counts as success. Sleeps and FramesUntil let the
 * page catch up before it is read.
 */
#include <map>

#include "account/economy/AccountChanges.h"
#include "account/economy/RewardSources.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/FoodDataUtil.h"
#include "account/hero/GrowthAdvice.h"
#include "account/hero/OutfitChoice.h"
#include "account/hero/ThingUse.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/actor/ActorParameter.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/hero/HeroSequences.h"
#include "screens/hero/HeroViewContextFood.h"
#include "screens/hero/HeroViewContextGear.h"
#include "screens/hero/UIUseActorExpPotionPopup.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/item/UIItemList.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"
#include "ui/UITooltipBase.h"

namespace game {
namespace {

// For tests that begin on the hero page in its Equip mode. The constructor uses EXPECT, since
// googletest's ASSERT macros can't be used in constructors; if the page doesn't come up, the
// failure is recorded and the test body still runs.
class GearRoadTest : public RoadFixture {
protected:
    GearRoadTest() {
        GoToCampAsWorkbench();
        const auto param = std::make_shared<HeroViewParam>();
        param->startupMode = "Equip";
        ViewLoader::Instance().Push(ViewType::HeroView, param);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::HeroView); }));
    }
    // Searches the children of the current view by object name, so the page that owns the list has
    // to be the current one when this is called. A wrong name throws, which ends the test with a
    // message instead of handing out a null. Inside this fixture the name hides the List template,
    // which is why tests write game::List for the container.
    static UIItemList& List(const char* name) {
        std::vector<UIItemList*> all;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(all);
        for (UIItemList* list : all)
            if (list->Object().Name() == name) return *list;
        throw std::runtime_error(std::string("no list ") + name);
    }
    static int32_t KindOf(const ItemSchema& item) { return item.CachedItemData()->kindType; }
};

// For tests that must choose a thing before the page opens, because the page gets it in its start
// parameters. The constructor goes no further than the camp; InHand() does the push.
class GearInHandTest : public RoadFixture {
protected:
    GearInHandTest() {
        GoToCampAsWorkbench();
        hero = Team().FindActorByRaceType(8);
    }
    /// On the gear page that begins with him and was opened for that thing.
    Ptr<ItemSchema> InHand(const ItemSchema& wanted) {
        const auto param = std::make_shared<HeroViewParam>();
        param->startupMode = "Equip";
        param->startupActorRaceType = hero->race;
        // The wish is filed under the tab's name, the same "Equip" that is the startup mode.
        param->gear["Equip"].startupUnequippedItemId = wanted._id;
        ViewLoader::Instance().Push(ViewType::HeroView, param);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::HeroView); }));
        // Returns what the info panel really shows and not the wanted item, so a caller can tell
        // whether the page followed the wish or chose something else.
        return ViewLoader::Instance().CurrentView()->Object().FindDeep("infoItem")->Get<UIItemInfo>()->Source();
    }
    // Takes the first thing in bag order whose kind matches and whose CanEquip answer equals
    // suits, so false finds something the hero can't wear. Throws if there is none, so that no
    // test goes on with a null.
    Ptr<ItemSchema> Find(ItemKindType kind, bool suits) const {
        for (const Ptr<ItemSchema>& item : Team().items)
            if (item->CachedItemData()->kindType == int32_t(kind) && ItemSchemaUtil::CanEquip(*item, *hero) == suits) return item;
        throw std::runtime_error("nothing of that kind lies in the bag");
    }
    // Points to the team's own actor, not to a copy: what a test changes here is what the page and
    // the calculators see.
    Ptr<ActorSchema> hero;
};

TEST_F(GearInHandTest, AdviceOpensThePageWithIt) {
    const Ptr<ItemSchema> wanted = Find(ItemKindType::HeadArmor, true);
    EXPECT_EQ(InHand(*wanted), wanted);
}
TEST_F(GearInHandTest, WhatWasMeantForSomebodyElseIsntShownToHimWhoCantWearIt) {
    // The page may put something else in his hand, but not nothing: the null check comes first
    // because the next line reads the item.
    const Ptr<ItemSchema> shown = InHand(*Find(ItemKindType::NormalWeapon, false));
    ASSERT_TRUE(shown);
    EXPECT_TRUE(ItemSchemaUtil::CanEquip(*shown, *hero)) << shown->type;
}

/// "Fill the others first" promises more of this dish later.
TEST_F(GearInHandTest, OnlyADishThatCanDoMoreLaterSendsToOthersFirst) {
    const ActorFoodData& meals = *FoodRows().FindActorFoodData(hero->race);
    const ConsumableFoodData& dish = *meals.consumableFoodDatas.at(0);
    // The highest index into the sync points. With four points it is 3: the first pass puts the
    // dish's ability at the cap of rung 1 and the others at that of rung 0, the second at 3 and 2.
    // In both the dish is one rung ahead of the others, but in the second there is no higher rung
    // left.
    const int32_t last = int32_t(FoodRows().abilitySyncPoints.size()) - 1;
    hero->awkLevel = 1;
    for (const int32_t rung : {1, last}) {
        // Cleared on each pass, since the loop below appends one entry per ability type and the
        // first pass's amounts would otherwise remain.
        hero->foodAbils = Empty;
        for (const int32_t type : meals.GetAllAbilityTypes()) {
            const int32_t amount = FoodDataUtil::CalcAbilityCap(meals, type, type == dish.abilityType ? rung : rung - 1);
            hero->foodAbils.push_back(std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{type, amount}));
        }
        EatFoodSequence::Run(hero->race, dish.type, {});
        // On rung 1 a popup has to come, on the last rung none.
        EXPECT_EQ(UIPopupBase::GetLastPopup() != nullptr, rung < last) << rung;
        // The first pass leaves its popup open. Were it still there in the second, GetLastPopup()
        // would return it and the check for none would fail.
        UIPopupBase::ForceDestroyAllPopup();
    }
}

TEST_F(RoadFixture, WhoeverIsInAPlaceCanBeTakenOutOfIt) {
    GoToCampAsWorkbench();
    const Ptr<ActorSchema> hero = Team().actors[0];
    // Two ways to the same end: the button by its name, or a touch at a fixed spot followed by the
    // confirmation. The popup is built anew for both.
    for (const char* hands : {"tap \"Take out\"", "tap 725 240\n wait \"Leave it empty\"\n tap \"Leave it empty\""}) {
        UIActorSelectionPopup::ShowParam param;
        param.type = UIActorSelectionPopup::Type::RaidOffice;
        param.canBeNone = true;
        param.curActorId = hero->_id;
        param.actors = {hero};
        std::string left;
        // With nobody chosen, next is null and the second argument names who was in the place; the
        // test compares it with the hero's id. The lambda holds a reference to left, which lives
        // for one pass of the loop, so the wait for the popup to vanish further down also keeps
        // the callback from outliving it.
        param.selectCallback = [&left](const Ptr<ActorSchema>& next, const String& now) {
            left = next ? "somebody stays" : std::string(now.View());
            return true;
        };
        ASSERT_TRUE(UIActorSelectionPopup::Show(std::move(param), nullptr));
        // First a role is tapped that the one candidate doesn't have, which empties the list.
        // Taking him out has to work even while he is filtered away.
        ASSERT_EQ(Do("wait \"Take out\"\n sleep 1\n tap Assassin\n wait \"Nobody here has this role\" 2"), "");
        ASSERT_EQ(Do(hands), "");
        EXPECT_TRUE(FramesUntil([] { return !UIPopupBase::GetLastPopup(); }));
        EXPECT_EQ(left, hero->_id) << hands;
    }
}

TEST_F(RoadFixture, NumbersGoAlongWithTheFingerOnASlider) {
    GoToCampAsWorkbench();
    constexpr int32_t Jar = 50001;
    // A copy, so that setting the level to 1 leaves the team's own actor as he is.
    const Ptr<ActorSchema> beginner = Team().actors[0]->Clone();
    beginner->level = 1;
    UIUseActorExpPotionPopup::Show(beginner, {ItemSchemaUtil::CreateMaterial(Jar, 3)}, 0, nullptr, nullptr);
    ASSERT_EQ(Do("wait \"1 (at most 3)\""), "");
    auto& slider = *UIPopupBase::GetLastPopup()->Object().GetInChildren<engine::UISlider>();
    // With three jars, 0.9 of the way is 2.7, and the label has to say 3. At 0 it has to say 1,
    // since at least one jar is used, and the knob then moves to 1/3 to match that count.
    slider.Set(0.9f);  // as a finger does that is still there
    EXPECT_EQ(Do("wait \"3 (at most 3)\""), "");
    slider.Set(0);
    EXPECT_EQ(Do("wait \"1 (at most 3)\""), "");
    EXPECT_FLOAT_EQ(slider.Value(), 1 / 3.0f) << "it stands at what is used";
}

TEST_F(GearRoadTest, WhatWasPouredIsKeptThoughNobodyLeavesThePage) {
    ASSERT_EQ(Do("tap \"Growth\"\n sleep 1"), "");
    // Taken as a base, so that runs of the command before this point don't count.
    const int sent = sandbox->TimesExecuted("LevelUpActor");
    // Two pours about half a second apart. Right after them nothing may have been sent; the
    // command has to go out later by itself while frames run on, without a touch or a change of
    // page.
    ASSERT_EQ(Do("tap \"Dab of polish\"\n sleep 0.5\n tap \"Dab of polish\"\n sleep 0.5"), "");
    EXPECT_EQ(sandbox->TimesExecuted("LevelUpActor"), sent) << "he may go on";
    EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("LevelUpActor") > sent; })) << "the window may be closed here";
}

TEST_F(GearRoadTest, WhatIsChosenForSaleStaysSoWhileMoreIsTakenOff) {
    // Both lists are held by reference through the whole test, which stays on this page from the
    // first tap to the sale.
    UIItemList &shelf = List("listUnequippedItem"), &worn = List("listEquippedItem");
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1\n tap Sell\n sleep 0.3"), "");
    ViewLoader::Instance().CurrentView()->Object().GetInChildren<HeroViewContextGear>()->OnChangeEquipTypeTab("Weapon");
    game::List<Ptr<ItemSchema>> sold = Empty;
    // Picks the first tile on the shelf that is not yet chosen, not locked, not worn and accepted
    // by fits, notes it in sold and selects it. Noting it keeps the next call from taking the same
    // one. FAIL() leaves just the lambda, not the test; if one of the first two calls finds
    // nothing, the count of three below stops the test.
    const auto choose = [&](auto fits) {
        for (UIItemListElem* tile : shelf.ContElems()) {
            const Ptr<ItemSchema> item = tile->Source();
            if (sold.Contains(item) || item->locked || item->IsEquipped() || !fits(*item)) continue;
            sold.push_back(item);
            return shelf.Select([&](UIItemListElem& other) { return other.Source() == item; });
        }
        FAIL() << "nothing fits";
    };
    for (int i = 0; i < 2; ++i) choose([](const ItemSchema&) { return true; });
    // Places whose source has type 0 hold nothing, so the type is tested before KindOf looks up
    // the item data.
    for (const UIItemListElem* place : worn.ContElems())
        if (place->Source()->type != 0 && KindOf(*place->Source()) == int32_t(ItemKindType::BodyArmor)) sold.push_back(place->Source());
    ASSERT_EQ(sold.size(), 3u) << "he wears a coat";
    // Touching the worn coat during a sale raises a question. After Yes it has to come off and
    // join the things for sale, while the two chosen earlier stay chosen.
    worn.Select([&](UIItemListElem& place) { return place.Source() == sold.back(); });
    ASSERT_EQ(Do("wait Yes\n sleep 0.5\n tap Yes\n gone Yes"), "");
    ASSERT_TRUE(FramesUntil([&] { return !sold.back()->IsEquipped(); }));
    // The fourth thing is of another kind than the coat, so it is a fresh choice made after the
    // coat came off and not one more of the same sort.
    choose([&](const ItemSchema& item) { return KindOf(item) != KindOf(*sold.back()); });

    // Price, gold and number of things are read before the sale, because the sold items are gone
    // from the bag afterwards.
    const int32_t price = int32_t(ItemDeals::PriceOf(sold)), gold = Team().gold;
    const size_t things = Team().items.size();
    EXPECT_EQ(List("listToSell").Sources(), sold) << "all of them are in sight";
    ASSERT_EQ(Do("tap SellItem\n wait \"Ready to sell?\"\n sleep 0.5\n tap \"Sell\"\n gone \"Ready to sell?\""), "");
    ASSERT_TRUE(FramesUntil([&] { return Team().gold != gold; }));
    EXPECT_EQ(Team().gold, gold + price);
    // Two from the shelf, the coat, and one more after it make four.
    EXPECT_EQ(Team().items.size(), things - 4);
    for (const auto& item : sold) EXPECT_FALSE(Team().FindItemById(item->_id)) << item->type;
}

/// Whoever sells sees the least first, also of what has just been won.
TEST_F(GearRoadTest, WhoLeftWhileHeSoldFindsTheBestFirstAgain) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    // Each row names a page, the list on it that is sorted, and another page to leave for, so the
    // same steps run once from the hero page and once from the bag.
    const struct {
        const char *page, *shelf, *other;
    } shelves[] = {{"HeroView", "listUnequippedItem", "BagView"}, {"BagView", "listItem", "HeroView"}};
    for (const auto& s : shelves) {
        // Rarities in the order in which the list shows them, without worn things and without
        // those the hero can't wear. These are left out so that the comparison is about rarity
        // alone.
        const auto rarities = [&] {
            std::vector<int32_t> all;
            for (const Ptr<ItemSchema>& item : List(s.shelf).FilteredSources())
                if (!item->IsEquipped() && ItemSchemaUtil::CanEquip(*item, *hero)) all.push_back(item->rarity);
            return all;
        };
        ASSERT_EQ(Do(Format("open {0}\n sleep 1\n tap Sell\n sleep 0.3", s.page).View()), "");
        // The first must be strictly below the last. Otherwise a bag with a single rarity, say 2,
        // 2, 2, would pass as sorted both upwards and downwards and prove nothing.
        ASSERT_LT(rarities().front(), rarities().back());
        EXPECT_TRUE(std::ranges::is_sorted(rarities())) << s.page;
        // The sale is not ended by hand: the script opens the other page while it is on and comes
        // back with escape. The order must then be descending, so leaving has to end the sale's
        // sorting.
        ASSERT_EQ(Do(Format("open {0}\n sleep 0.5\n key escape\n wait {1}\n sleep 0.5", s.other, s.page).View()), "");
        EXPECT_TRUE(std::ranges::is_sorted(rarities(), std::greater())) << s.page;
    }
}

TEST_F(GearRoadTest, BackEndsASaleOrAChoiceBeforeItLeavesThePage) {
    for (const auto& hero : Team().actors) hero->awkLevel = 1;
    // begin leads into a mode, seen is a text that is visible as long as the mode lasts.
    const struct {
        const char *begin, *seen;
    } cases[] = {
        {"tap Sell\n", "\"Sell them\""},
        {"tap \"Hero\"\n tap Skill\n tap AwkSkill\n tap ShowAwkSkillSelectionTooltipWidget\n", "\"Learn it\""},
        {"tap \"Kit\"\n wait Sell\n sleep 0.5\n tap Sell\n sleep 0.3\n tap All\n", "\"See this hero\""},
    };
    for (const auto& c : cases) {
        const std::string seen = c.seen;
        // The brackets matter: they make the right side a std::string first, since two plain
        // character pointers can't be added. For the first row the script is: tap Sell, wait for
        // "Sell them", pause, escape, and wait until the text is gone.
        ASSERT_EQ(Do(c.begin + ("wait " + seen) + "\n sleep 0.5\n key escape\n gone " + seen), "");
        // One escape ends the mode and no more. Still being on this page is also what the next row
        // needs to start from.
        ASSERT_TRUE(IsIn(ViewType::HeroView)) << seen;
    }
}

TEST_F(GearRoadTest, NothingIsTouchedThroughTheSheetOfNumbers) {
    ASSERT_EQ(Do("tap \"Hero\"\n wait \"Ranking\"\n sleep 0.5"), "");
    // Looks the name up among what a finger could reach at this moment, which is less than what is
    // visible: something covered by a sheet can be seen and yet be missing here.
    const auto canTouch = [](const char* wanted) {
        return std::ranges::any_of(Driver::Touchables(App()), [wanted](const auto& one) { return one.first == wanted; });
    };
    // Checked before the sheet opens. It proves that the name is right, so its absence afterwards
    // is due to the sheet and not to a misspelling.
    ASSERT_TRUE(canTouch("Ranking"));
    ASSERT_EQ(Do("tap Numbers\n wait \"From gear\"\n sleep 0.5"), "");
    EXPECT_FALSE(canTouch("Ranking"));
    EXPECT_TRUE(canTouch("Shut"));
}

TEST_F(GearRoadTest, OneTouchLeadsFromTheWordsOfOneSkillToThoseOfTheNext) {
    // The second touch lands on another skill while the first one's words are still open, and has
    // to replace 15 mana by 18 without an extra touch to close. The third goes to a spot that ends
    // the words.
    EXPECT_EQ(Do("tap \"Hero\"\n wait \"Ranking\"\n sleep 0.5\n tap 626 460\n wait \"15 mana\" 2\n tap 716 460\n wait \"18 mana\" 2\n"
                 "tap 900 560\n gone \"18 mana\" 2"),
              "");
    // Searches the whole world and not one page, so a tooltip is found wherever it hangs.
    const auto isTold = [] { return App().GetWorld().Find<UITooltipBase>() != nullptr; };
    EXPECT_EQ(Do("open AchievementView\n sleep 1\n tap 1195 372\n sleep 0.5"), "");
    EXPECT_TRUE(isTold());
    EXPECT_EQ(Do("tap 1195 245\n sleep 0.5"), "");
    EXPECT_FALSE(isTold()) << "a touch on the words themselves only ends them, whatever lies below";
}

TEST_F(GearRoadTest, HisNumbersFollowWhatHePutsOnBesideThem) {
    // Joins the texts of the labels below AllNumbers into one string. A single changed figure is
    // enough to make two such strings differ, and the test needn't know which one changes.
    const auto numbers = [] {
        std::vector<UILabel*> labels;
        ViewLoader::Instance().CurrentView()->Object().FindDeep("AllNumbers")->GetAllInChildren(labels);
        std::string all;
        for (const UILabel* label : labels) all += std::string(label->Text()) + "\n";
        return all;
    };
    ASSERT_EQ(Do("tap Numbers\n wait \"From gear\"\n sleep 0.5"), "");
    const std::string bare = numbers();
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5"), "");
    const std::string dressed = numbers();
    EXPECT_NE(dressed, bare);
    ASSERT_EQ(Do("tap \"Take all off\"\n sleep 1.5"), "");
    // Asks that the sheet follows once more, not that it returns to the first text.
    EXPECT_NE(numbers(), dressed);
}

TEST_F(GearInHandTest, BesideOthersEachFigureHasOneScaleAndHisOwnPartOfIt) {
    using enum UIAbilityType;
    for (const Ptr<ActorSchema>& each : Team().actors) {
        const auto stats = UIActorInfo::CreateParameterByApplyFlagType(each, ActorParameterBase::All, 0, 15);
        for (const UIAbilityType type : {Health, Attack, PhyDef, MagDef}) {
            // The same ability on the same scale twice: once as a whole, once, with true, as his
            // own part. If the whole fills 0.6 of the bar, a part of 0.4 passes and one of 0.7
            // doesn't. The lower bound of a quarter keeps bars from being nearly empty.
            const float all = UIActorInfo::CalcAbilityProgress(type, *stats, false);
            EXPECT_GT(all, 0.25f) << each->race << " " << int(type);
            EXPECT_LE(UIActorInfo::CalcAbilityProgress(type, *stats, true), all) << each->race << " " << int(type);
        }
    }
}

TEST_F(GearRoadTest, WhoeverWearsTheBestHasNothingWorseInHisHand) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5"), "");
    // The rare sword is new, and a plain one of his has come far: it isn't worth keeping, and better for now.
    const Ptr<ItemSchema> rare = hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::NormalWeapon), 0);
    // The plain sword gets this rarity minus one, so the rare one must be at least 2 for the other
    // to have a rarity of 1 or more.
    ASSERT_GT(rare->rarity, 1);
    rare->level = 1;
    // A fixed seed gives the same sword on each run.
    MersenneTwister random(1);
    const Ptr<ItemSchema> plain =
        ItemSchemaUtil::CreateDefaultEquipment({.itemType = rare->type, .rarity = rare->rarity - 1, .level = 60}, random);
    plain->heroes = Empty;  // chance may have made it for him, which would count for more
    plain->_id = Global::CreateObjectId();
    Team().items.push_back(plain);
    // The shelf was filled before the sword was added, so it needs the new source list and a
    // renewal to show it.
    List("listUnequippedItem").SetSourceList(Team().items).Renew();
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 0.5"), "");
    // The second tap has to leave one tile selected, and the power label has to start with a plus.
    // An empty label fails in order, too: index 0 of an empty std::string is a zero character.
    ASSERT_EQ(List("listUnequippedItem").SelectedElems().size(), 1u);
    const std::string change(ViewLoader::Instance().CurrentView()->Object().FindDeep("labelPower")->Get<UILabel>()->Text());
    EXPECT_EQ(change[0], '+') << change;
    EXPECT_NE(GrowthAdvice::For({hero}, Team(), 0).thing, plain) << "\"Wear the best\" would take it off again";
}

TEST_F(GearRoadTest, WhatMakesHimStrongerIsFoundHoweverFarDownTheShelf) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5"), "");
    const auto worn = [&](EquipSlotType slot) { return hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0); };
    // Makes a loose copy that nobody wears: a new id, no owner, no slots, the level asked for.
    // Rarity comes along from the original, so the changes to sword and boots below have to happen
    // before the copies are made.
    const auto find = [](const Ptr<ItemSchema>& like, int32_t level) {
        const Ptr<ItemSchema> item = Clone(like);
        item->_id = Global::CreateObjectId();
        item->actorId = NilId;
        item->slots = Empty;
        item->level = level;
        Team().items.push_back(item);
        return item;
    };
    const Ptr<ItemSchema> sword = worn(EquipSlotType::NormalWeapon), boots = worn(EquipSlotType::SubArmor);
    sword->rarity = 6;  // these stand first
    sword->level = 60;
    boots->rarity = 5;
    boots->level = 1;
    // Forty copies of rarity 6 fill the front of the shelf, and at level 1 none of them beats the
    // worn sword of level 60. The boots have rarity 5 and stand behind them; at level 60 against
    // the worn pair's 1 they are the real gain, and the page must still come to them.
    for (int i = 0; i < 40; ++i) find(sword, 1);
    const Ptr<ItemSchema> better = find(boots, 60);
    // Changing the tab is what makes the page choose anew after the bag was filled behind its
    // back.
    ViewLoader::Instance().CurrentView()->Object().GetInChildren<HeroViewContextGear>()->OnChangeEquipTypeTab("Equip");
    ASSERT_EQ(List("listUnequippedItem").SelectedElems().size(), 1u);
    EXPECT_EQ(List("listUnequippedItem").Source(), better);
}

/// "Put it on" is meant for what he had chosen, whatever has been paid, has come or was looked at meanwhile.
TEST_F(GearRoadTest, WhatIsInHisHandStaysThereMeanwhile) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    // Adds a thing as if it had arrived from outside: first in the sandbox's team, then in the one
    // the game holds, and last the note that things have changed. The sandbox gets a clone of its
    // own, so that later changes to the local item don't reach it unasked. The returned pointer is
    // the local one, which the tiles can be compared with.
    const auto add = [this](const Ptr<ItemSchema>& like) {
        const Ptr<ItemSchema> item = Clone(like);
        item->_id = Global::CreateObjectId();
        sandbox->Change(Team()._id, [&](TeamSchema& team) { team.items.push_back(Clone(item)); });
        Team().items.push_back(item);
        AccountChanges::Note(Team(), AccountPart::Things);
        return item;
    };
    const auto choose = [](const Ptr<ItemSchema>& item) {
        List("listUnequippedItem").Select([&](UIItemListElem& other) { return other.Source() == item; });
    };
    const auto inHand = [] { return List("listUnequippedItem").Source(); };

    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5\n tap \"For raids\"\n sleep 0.5"), "");
    const auto& shelf = List("listUnequippedItem").FilteredSources();
    // Looks on the raid shelf for something that is worn already and isn't what the page chose by
    // itself; otherwise a page that simply went back to its own choice would pass.
    const auto worn = std::ranges::find_if(shelf, [&](const auto& item) { return item->IsEquipped() && item != inHand(); });
    ASSERT_NE(worn, shelf.end()) << "the road's things can be worn in raids, too";
    // Copied out of the iterator, because shelf refers to the list's own data, which may be
    // refilled as pages change and things arrive.
    const Ptr<ItemSchema> roads = *worn;
    choose(roads);
    ASSERT_EQ(Do("open BagView\n sleep 1\n key escape\n wait HeroView\n sleep 0.5"), "");
    EXPECT_EQ(inHand(), roads) << "after another page";
    add(Team().items[0]);
    ASSERT_EQ(Do("sleep 0.5"), "");
    EXPECT_EQ(inHand(), roads) << "after a letter";

    ASSERT_EQ(Do("tap \"Runes\"\n sleep 1"), "");
    Ptr<ItemSchema> heavy;
    // The rarest side rune he can wear; on equal rarity the first in the bag stays.
    for (const Ptr<ItemSchema>& item : Team().items)
        if (KindOf(*item) == int32_t(ItemKindType::RuneSub) && ItemSchemaUtil::CanEquip(*item, *hero) &&
            (!heavy || item->rarity > heavy->rarity))
            heavy = item;
    ASSERT_TRUE(heavy);
    Ptr<ItemSchema> plain;
    // Puts on one copy after another until the page objects with a popup, in three tries at most.
    // Each turn adds two: the plain one that is chosen, and a twin of level 9 that a fresh choice
    // would prefer. When the loop stops at a popup, plain is the rune that has not been put on yet
    // and should still be in his hand after the payment.
    for (int i = 0; i < 3 && !UIPopupBase::GetLastPopup(); ++i) {
        plain = add(heavy);
        add(heavy)->level = 9;  // would be chosen for him
        ASSERT_EQ(Do("sleep 0.5"), "");
        choose(plain);
        ASSERT_EQ(Do("tap Wear\n sleep 1"), "");
    }
    ASSERT_EQ(Do("tap \"Raise it\"\n sleep 1\n tap OnLevelUpBtnClicked\n sleep 1\n tap Yes\n sleep 1.5\n key escape\n sleep 1"), "");
    // Shows that the limit really went up. Without it the check below would say nothing about the
    // time after a payment.
    ASSERT_EQ(hero->runeCostLv, 2);
    EXPECT_EQ(inHand(), plain) << "after the limit was raised for it";
}

/// Whoever touches what shines wears the best he has; only then is one piece or another worth a thought.
TEST_F(GearRoadTest, TheAmberButtonPutsOnTheBestAsLongAsThereIsSomethingBetter) {
    using Names = std::vector<std::string>;
    ASSERT_TRUE(FramesUntil([] { return AmberButtons() == Names{"Best"}; })) << "while a piece lies in his hand";
    // Going to the runes and back makes the page choose a thing again after the best is on. That
    // choice is no gain, so nothing may shine.
    ASSERT_EQ(Do("tap Best\n sleep 1.5\n tap Rune\n sleep 0.5\n tap Equip\n sleep 1"), "");
    EXPECT_EQ(AmberButtons(), Names{}) << "for something worse";
    UIItemList& worn = List("listEquippedItem");
    // The condition also asks that nothing is selected yet, so the first filled place is taken and
    // the ones after it are refused.
    worn.Select([&](UIItemListElem& place) { return place.Source() && place.Source()->type != 0 && worn.SelectedElems().empty(); });
    EXPECT_EQ(AmberButtons(), Names{"TakeOff"});
}

/// What lies in the bag costs nothing, and another try without it costs oil.
TEST_F(GearRoadTest, AfterADefeatTheAmberButtonLeadsToBetterGear) {
    // Plays mission 3 from its start, ends the battle as lost and waits for the report. The long
    // pause at the end gives the report time to show its buttons.
    ASSERT_EQ(Do("mission 3\n wait Go\n sleep 1\n tap Go\n wait BattleView\n sleep 2\n over lost\n wait ReportView\n sleep 4"), "");
    EXPECT_EQ(AmberButtons(), std::vector<std::string>{"Advice"});
    ASSERT_EQ(Do("tap Advice\n wait HeroView\n sleep 1"), "");
    EXPECT_EQ(AmberButtons(), std::vector<std::string>{"Best"});
}

/// Their lesson gives Buttons to spend on him.
TEST_F(GearRoadTest, TheLessonsOnCardsLeadToSomebodyWhoGoesAlong) {
    HeroView& page = *ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView);
    const Ptr<SquadSchema> squad = Team().GetSquad(0);
    Ptr<ActorSchema> goes, stays;
    // Sets every hero back to +0 and keeps the last one inside squad 0 and the last one outside
    // it. The assertion after the loop makes sure that there are both.
    for (const Ptr<ActorSchema>& hero : Team().actors) {
        hero->encLevel = hero->encExp = 0;
        (squad->FindSquadSlotByActorId(hero->_id.View()) ? goes : stays) = hero;
    }
    ASSERT_TRUE(goes && stays);
    // Cards from the fixture's bag would give other heroes a claim, so they are removed and two
    // known stacks take their place.
    std::erase_if(Team().items, [](const Ptr<ItemSchema>& item) { return ItemTypeUtil::IsActorCard(item->type); });
    // The one who stays at home gets ten times as many cards, 300 against 30. If the page went by
    // the number of cards alone, it would choose him.
    for (const auto& [hero, cards] : {std::pair(goes, 30), std::pair(stays, 300)})
        Team().items.push_back(ItemSchemaUtil::CreateMaterial(ItemTypeUtil::ToActorCardType(hero->race), cards));
    ASSERT_TRUE(page.SelectWhoHasCards());
    EXPECT_EQ(page.SelectedActorSchema(), goes);
    // At his highest refinement his 30 cards have no use for refining, so the next call has to
    // pass over him although he is in the squad.
    goes->encLevel = ActorRows().GetActorMaxEnchantLevel(goes->grade);
    ASSERT_TRUE(page.SelectWhoHasCards());
    EXPECT_EQ(page.SelectedActorSchema(), stays) << "nothing is left to refine of the other";
}

/// An outfit that has nothing of its own yet is no bare hero: one charm for the raid takes all the road's gear off him there.
TEST_F(GearRoadTest, WhoLeavesFromTheListOfHeroesFindsHisTabsAgain) {
    // The list of heroes is still open when the script leaves for the bag. After the return the
    // Growth tab has to be there and answer to a tap, which is the last step of the script.
    ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->OpenActorFilterPopup();
    ASSERT_EQ(Do("sleep 0.5\n open BagView\n sleep 0.5\n open HeroView\n sleep 0.5\n tap Growth"), "");
}

TEST_F(GearRoadTest, TheFaceThatIsChosenLeadsBackToHimToo) {
    // Done twice, so that anything the first visit to the list leaves behind would show in the
    // second.
    for (int32_t time = 0; time < 2; ++time) {
        ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->OpenActorFilterPopup();
        ASSERT_EQ(Do("wait \"See this hero\"\n sleep 0.5\n tap HeroCard\n sleep 0.5\n tap Growth"), "");
    }
}

TEST_F(GearRoadTest, WhoLooksThroughTheRolesComesBackToHisHero) {
    HeroView& page = *ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView);
    const Ptr<ActorSchema> hero = page.SelectedActorSchema();
    page.OpenActorFilterPopup();
    // Walks through roles whose lists may not contain him. The selection must survive that, and
    // going back to Basic and asking for "this hero" must lead to the same actor object as before.
    for (const char* role : {"Supporter", "Assassin", "Specialist", "Warrior"})
        ASSERT_EQ(Do(Format("tap \"{0}\"\n sleep 0.3", role).View()), "");
    ASSERT_EQ(Do("tap Basic\n sleep 0.3\n tap \"See this hero\"\n sleep 0.5"), "");
    EXPECT_EQ(page.SelectedActorSchema(), hero);
}

TEST_F(GearRoadTest, AnEmptyOutfitCountsAsTheRoadsUntilSomethingIsPutOn) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    // His power in the raid outfit. As long as that outfit is empty, it has to equal the power in
    // outfit 0, the road's.
    const auto inRaids = [&] { return ActorSchemaUtil::CalcBattlePower(*hero, int32_t(EquipPresetIdx::Raid), 15); };
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5\n tap \"For raids\"\n wait \"What is worn on the road counts here\""), "");
    EXPECT_EQ(inRaids(), ActorSchemaUtil::CalcBattlePower(*hero, 0, 15));
    EXPECT_EQ(AmberButtons(), std::vector<std::string>{}) << "any piece would take the road's gear off him";

    UIItemList& shelf = List("listUnequippedItem");
    // Chooses a wearable thing that nobody has on, leaving out a tile that is selected already.
    shelf.Select([&](UIItemListElem& tile) {
        return !tile.Source()->IsEquipped() && ItemSchemaUtil::CanEquip(*tile.Source(), *hero) && !shelf.SelectedElems().Contains(&tile);
    });
    ASSERT_FALSE(shelf.SelectedElems().empty());
    // The promise is read before the thing is put on, since the label changes with what he wears.
    const std::string told(ViewLoader::Instance().CurrentView()->Object().FindDeep("labelPower")->Get<UILabel>()->Text());
    const int32_t before = inRaids();
    ASSERT_EQ(Do("tap \"Put it on\"\n sleep 1.5"), "");
    const int32_t withOne = inRaids();
    EXPECT_LT(withOne, before);
    // One piece makes the raid outfit count by itself, so the promise is a loss. If his power
    // falls from 5,000 to 1,800, the label has to read -3,200, sign and separator included.
    EXPECT_EQ(told, Format("{0:N0}", withOne - before));
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5"), "");
    EXPECT_GT(inRaids(), withOne);
    ASSERT_EQ(Do("tap \"Take all off\"\n sleep 1.5\n tap \"Put it on\"\n sleep 1.5"), "");
    // At this moment the raid outfit holds one piece again. The Hero tab must nevertheless show
    // the figure of outfit 0.
    EXPECT_EQ(Do(Format("tap \"Hero\"\n wait \"{0:N0}\" 2", ActorSchemaUtil::CalcBattlePower(*hero, 0, 15)).View()), "")
        << "the other pages are about the road";
}

TEST_F(GearRoadTest, WhoIsSaidToGainByAThingDoesSoOnceItIsOn) {
    const auto powerOf = [](const ActorSchema& hero) { return ActorSchemaUtil::CalcBattlePower(hero, 0, 15); };
    int tried = 0;
    // A copy of the list, because putting things on is handed Team() and may change its items
    // while the loop is running.
    const game::List<Ptr<ItemSchema>> bag = Team().items;
    for (const Ptr<ItemSchema>& thing : bag) {
        // Things that aren't weapons get an empty GearUse without a hero and are skipped by the
        // next line. The use is worked out anew on each pass, so a later promise already counts
        // the swords put on before it.
        const GearUse use = ItemTypeUtil::IsWeapon(thing->type) ? GearUse::Of(*thing, Team()) : GearUse();
        // The count goes up only for things that help somebody, since the right side isn't
        // evaluated when there is no hero. Three of them are put on; further ones are counted and
        // skipped.
        if (!use.hero || ++tried > 3) continue;
        const int32_t before = powerOf(*use.hero);
        ActorSchemaUtil::ReplaceEquipItemOfActor(*use.hero, int32_t(EquipSlotType::NormalWeapon), thing, Team(), 0);
        EXPECT_EQ(powerOf(*use.hero) - before, use.gain) << thing->type;
    }
    EXPECT_GT(tried, 0) << "a full bag has something better for somebody";
}

/// He pays for what the other thing doesn't bring already.
TEST_F(GearRoadTest, WhoeverBuysHearsWhatLiesInTheBagForTheSamePlace) {
    // Ends up with the last weapon in the bag that would help somebody.
    Ptr<ItemSchema> blade;
    for (const Ptr<ItemSchema>& item : Team().items)
        if (ItemTypeUtil::IsWeapon(item->type) && GearUse::Of(*item, Team()).hero) blade = item;
    ASSERT_TRUE(blade);
    // With this one thing in the bag, the sentence about the bag can mean nothing else, and its
    // figure is known. The gain is asked for again afterwards, from the bag as it now is.
    Team().items = {blade};
    const int32_t gain = GearUse::Of(*blade, Team()).gain;
    const std::string own(Format("from your bag would bring {0:N0}.", gain).View());
    const std::string words(GearUse::WordsForBuyer(*blade).View());
    EXPECT_NE(words.find(own), std::string::npos) << words;
    EXPECT_EQ(std::string(GearUse::Words(*blade).View()).find(own), std::string::npos) << "what he has just drawn lies there itself";
}

/// A set grows piece by piece, each beside a plain thing that it replaces.
TEST_F(GearRoadTest, WhatAPieceOfASetPromisesHasComeOnceItIsOn) {
    // Derived from ActorParameter so that the test can call Find() and read the share that items
    // give to an ability, without the rest of the hero's figure.
    struct Things : ActorParameter {
        float Give(int32_t ability) const { return Find(ActorAbilityType(ability))->item.point; }
    };
    // Sets the figures up from nothing on each call, so they reflect what he wears at that moment.
    const auto given = [](const Ptr<ActorSchema>& hero, int32_t ability) {
        Things things;
        things.Setup(hero, {});
        return things.Give(ability);
    };
    // Adding ToMoor to a plain type gives the set's piece for the same place: 5021 becomes 5024,
    // 5031 becomes 5034, 10011 becomes 10014 and 5011 becomes 5014.
    constexpr int32_t PlainCoat = 5021, PlainBoots = 5031, PlainChain = 10011, PlainCap = 5011, ToMoor = 3;
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    UIItemList& shelf = List("listUnequippedItem");
    MersenneTwister random(1);
    const auto add = [&](int32_t type, int32_t rarity) {
        const Ptr<ItemSchema> item = ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = rarity, .level = 1}, random);
        item->_id = Global::CreateObjectId();
        Team().items.push_back(item);
        return item;
    };
    // PlaceFor finds the slot for the item's kind, so a set piece lands on the plain one of the
    // same kind and replaces it.
    const auto wear = [&](const Ptr<ItemSchema>& item) {
        ActorSchemaUtil::ReplaceEquipItemOfActor(*hero, PlaceFor(*hero, ItemKindType(KindOf(*item)), 0), item, Team(), 0);
    };
    // The plain pieces go on first, so that each step of the loop below compares a set piece with
    // a worn thing and not with an empty place.
    for (const int32_t type : {PlainCoat, PlainBoots, PlainChain, PlainCap}) wear(add(type, 1));
    int greens = 0;
    for (const int32_t type : {PlainCoat, PlainBoots, PlainChain, PlainCap}) {
        const Ptr<ItemSchema> piece = add(type + ToMoor, 4);
        shelf.SetSourceList(Team().items).Renew();
        shelf.Select([&](UIItemListElem& tile) { return tile.Source() == piece; });
        std::vector<UIItemBuffOpCompareListElem*> lines;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(lines);
        // Summed by ability, because several lines, such as the piece's own bonus and that of the
        // set, can speak of the same one. Two lines of +3 and +2 have to come true as +5.
        std::map<int32_t, float> promised, before;
        for (const auto* line : lines) {
            // Lines without a source are unused, and lines of another item describe what he wears
            // now, not what the piece promises.
            if (!line->Source() || line->Source()->sourceItem != piece) continue;
            const int32_t ability = line->Source()->sourceOp->abilityType;
            promised[ability] += line->Difference();
            greens += line->Difference() > 0;
            // Has to be read here, before wear(piece): afterwards the old value is gone and the
            // difference below would be 0.
            before[ability] = given(hero, ability);
        }
        wear(piece);
        for (const auto& [ability, gain] : promised)
            EXPECT_NEAR(given(hero, ability) - before[ability], gain, 0.01) << type << ", " << ability;
    }
    // One gain for each of the four pieces would make 4, so a higher number needs further lines.
    EXPECT_GT(greens, 4) << "what comes with two, three and four of them is promised, too";
}

/// Whoever opens its sheet in the bag or at the forge names nobody.
TEST_F(GearRoadTest, APiecesSheetTellsWhatItsWearerHasOfTheSet) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    MersenneTwister random(1);
    Ptr<ItemSchema> piece;
    // Puts on the four pieces one by one. The last one stays in piece and is the one whose sheet
    // is opened, without telling the popup who wears it.
    for (const int32_t type : {5014, 5024, 5034, 10014}) {
        piece = ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = 4, .level = 1}, random);
        Team().items.push_back(piece);
        ActorSchemaUtil::ReplaceEquipItemOfActor(*hero, PlaceFor(*hero, ItemKindType(KindOf(*piece)), 0), piece, Team(), 0);
    }
    UIItemSheetPopup::Show(piece);
    std::vector<UIItemBuffOpListElem*> lines;
    UIPopupBase::GetLastPopup()->Object().FindDeep("listSetBuffOp")->GetAllInChildren(lines, true);
    // The set gives something for two, for three and for four pieces. With four worn, these three
    // lines have to be lit; if the wearer weren't found, they would not be.
    EXPECT_EQ(std::ranges::count_if(lines, [](const auto* line) { return line->Source() && !line->IsDisable(); }), 3);
}

TEST_F(GearRoadTest, OnesOwnPieceFromARankingShowsThatItIsLocked) {
    const auto own = std::ranges::find_if(Team().items, [](const auto& item) { return ItemTypeUtil::IsEquipment(item->type); });
    ASSERT_NE(own, Team().items.end());
    // The popup gets a separate object with the same id as the one in the bag. The button still
    // has to turn from Lock to Unlock after the tap.
    UIItemSheetPopup::Show(Clone(*own));  // as the servers' answer has it
    EXPECT_EQ(Do("wait Lock\n sleep 1\n tap Lock\n wait Unlock"), "");
}

TEST_F(GearRoadTest, AdviceAndThePageOfStarsPromiseWhatOneReallyHasAfterwards) {
    constexpr int32_t Dovan = 1;
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(Dovan);
    const auto power = [&] { return ActorSchemaUtil::CalcBattlePower(*hero, 0, 15); };
    // Four stars with +6 is as far as refining goes at that grade, so the next star costs him six
    // refinements.
    hero->grade = 4;
    hero->encLevel = 6;
    const auto cards = Team().FindItemByItemType(ItemTypeUtil::ToActorCardType(Dovan));
    const int32_t now = power();
    // The power is read first, then the cards are emptied: what could be refined with them after
    // the star would otherwise be added to the second figure.
    if (cards) cards->count = 0;
    const StarGain gain = StarGain::Of(*hero, Team(), 0);
    EXPECT_EQ(gain.withCards, gain.atOnce) << "no card of his is left";
    // The star is given by hand and the refinement set to 0, just what the promise has to take
    // into account. The difference may therefore be smaller than the star alone would bring.
    ++hero->grade;
    hero->encLevel = 0;
    EXPECT_EQ(power() - now, gain.atOnce) << "what was refined begins again";

    // Checks for each actor how the general advice and the best thing from the bag relate to each
    // other, whichever way the advice goes.
    for (const Ptr<ActorSchema>& each : Team().actors) {
        const GrowthAdvice advice = GrowthAdvice::For({each}, Team(), 0);
        const BetterThing better = BetterThing::For(*each, OutfitChoice::BestGear(*each, Team().items, 0));
        if (better.thing) EXPECT_GE(advice.gain, better.gain) << "what lies in the bag isn't forgotten: " << each->race;
        // Something to pay for may be advised over a free thing only if it brings more than twice
        // as much: if the bag offers +100, paid advice has to promise more than 200.
        if (better.thing && advice.HelpsNow() && !advice.CostsNothing())
            EXPECT_GT(advice.gain, 2 * better.gain) << "what is paid is worth its price: " << each->race;
        // For the forge the thing is one he wears in outfit 0. Otherwise a named thing must be the
        // one from the bag, except for his own weapon, which still has to be made.
        if (advice.way == GrowthAdvice::Way::Forge) EXPECT_TRUE(each->GetEquipItemById(advice.thing->_id, 0)) << each->race;
        else if (advice.thing && advice.way != GrowthAdvice::Way::OwnWeapon) EXPECT_EQ(advice.thing, better.thing) << each->race;
    }

    const auto kegs = std::make_shared<ItemSchema>();
    kegs->type = 50005;
    kegs->count = 50;
    // The bag holds nothing but kegs, so neither gear nor cards can compete with the polish.
    Team().items = {kegs};
    hero->level = 1;
    hero->exp = 0;
    EXPECT_EQ(GrowthAdvice::For({hero}, Team(), 0).way, GrowthAdvice::Way::Polish) << "a beginner with nothing but polish in the bag";

    Team().items = Empty;
    // With the bag empty and both grade and refinement at their highest, awakening is what remains
    // for the advice to name.
    hero->grade = ActorRows().GetActorMaxGrade();
    hero->encLevel = ActorRows().GetActorMaxEnchantLevel(hero->grade);
    hero->awkLevel = 1;
    EXPECT_EQ(GrowthAdvice::For({hero}, Team(), 0).way, GrowthAdvice::Way::Awakening) << "nothing else makes him stronger any more";
}

/// Empty places look like buttons.
TEST_F(GearRoadTest, AnEmptyPlaceHoldsOutWhatWouldHelpThere) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    const auto inHand = [] { return ViewLoader::Instance().CurrentView()->Object().FindDeep("infoItem")->Get<UIItemInfo>()->Source(); };
    // Calls the list's validator for the place in question, which is where the page reacts to a
    // touch on an empty place, without needing its position on the screen.
    const auto touch = [&](EquipSlotType slot) {
        for (UIItemListElem* place : List("listEquippedItem").ContElems())
            if (place->slotType == slot) List("listEquippedItem").selectionValidator(*place);
    };
    for (const EquipSlotType slot : {EquipSlotType::HeadArmor, EquipSlotType::NormalWeapon, EquipSlotType::Accessory}) {
        // The test is about empty places, so it stops if the fixture has already put something
        // there.
        ASSERT_FALSE(hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0));
        touch(slot);
        ASSERT_TRUE(inHand());
        // Two separate conditions: the thing's kind has to belong in the touched place, and he
        // himself has to be able to wear it.
        EXPECT_TRUE(Global::CanEquipToSlotOfKindType(ItemKindType(KindOf(*inHand())), slot));
        EXPECT_TRUE(ItemSchemaUtil::CanEquip(*inHand(), *hero));
    }
    Team().items = Empty;
    touch(EquipSlotType::HeadArmor);
    EXPECT_EQ(Do("wait \"Nothing in your bag goes there.\""), "");
    // For this place an empty bag leads to a popup that names the forge and not to the short
    // message of the place before.
    touch(EquipSlotType::ExcWeapon);
    EXPECT_EQ(Do("wait \"Where to find it\"\n wait \"Forge\""), "") << "nobody comes upon it by chance";
}

TEST_F(GearRoadTest, WhatIsForTheFreePlaceThatWasTouchedReplacesNothing) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    ASSERT_EQ(Do("tap \"Runes\"\n sleep 1"), "");
    // The third place comes first on purpose: if the page simply filled the first free one, the
    // rune would land elsewhere and the check inside the loop would fail.
    for (const EquipSlotType slot : {EquipSlotType::RuneSub3, EquipSlotType::RuneSub2}) {
        const auto isIt = [slot](UIItemListElem& place) { return place.slotType == slot; };
        for (UIItemListElem* place : List("listEquippedItem").ContElems())
            if (isIt(*place)) List("listEquippedItem").selectionValidator(*place);
        ASSERT_EQ(Do("tap Wear\n sleep 1.5"), "");
        EXPECT_TRUE(hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0));
        List("listEquippedItem").Select(isIt);  // he looks at it before he goes on
    }
    // After the first pass he is looking at the filled third place. The second rune must go to the
    // touched second place and leave the one in the third where it was.
    EXPECT_TRUE(hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::RuneSub3), 0));
}

TEST_F(GearRoadTest, WhereAllPlacesAreTakenTheWorstThingGivesWay) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    MersenneTwister random(1);
    const auto makeShard = [&random](int32_t rarity) {
        const Ptr<ItemSchema> shard = ItemSchemaUtil::CreateDefaultEquipment({.itemType = 8011, .rarity = rarity, .level = 1}, random);
        shard->_id = Global::CreateObjectId();
        return shard;
    };
    // The first place gets a shard of rarity 3, the others rarity 1, so all are taken. Against the
    // first place a shard of rarity 2 is a loss, against any other a gain; a plus in the label
    // therefore shows that the worst was chosen for comparison.
    for (const EquipSlotType slot : Global::GetEquipSlotTypes(ItemKindType::ElStoneSub))
        ActorSchemaUtil::SetEquipItemToActor(*hero, int32_t(slot), makeShard(slot == EquipSlotType::ElStoneSub1 ? 3 : 1), nullptr, 0);
    const Ptr<ItemSchema> better = makeShard(2);
    Team().items.push_back(better);
    // The tab is opened after the shard has been added, so the page sees it when it makes its
    // choice.
    ASSERT_EQ(Do("tap \"Lamp glass\"\n sleep 1"), "");
    EXPECT_EQ(List("listUnequippedItem").Source(), better);
    const std::string change(ViewLoader::Instance().CurrentView()->Object().FindDeep("labelPower")->Get<UILabel>()->Text());
    EXPECT_EQ(change[0], '+') << change;
}

TEST_F(GearRoadTest, WhoeverCanHaveHisOwnWeaponMadeIsTold) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    ASSERT_FALSE(hero->GetEquipItemSchemaAtSlot(int32_t(EquipSlotType::ExcWeapon), 0));
    // Grade, refinement, awakening and skills are put at their upper ends, and the bag is emptied,
    // so that no other advice stands in the way of the weapon.
    hero->grade = ActorRows().GetActorMaxGrade();
    hero->encLevel = ActorRows().GetActorMaxEnchantLevel(hero->grade);
    hero->awkLevel = ActorRows().maxAwakeningLevel;
    for (const Ptr<SkillSchema>& skill : hero->skills) skill->level = 20;
    const int32_t type = ItemTypeUtil::ToExcWeaponType(hero->race, ItemRarityType::R4);
    Team().items = Empty;
    Team().gold = 1'000'000;
    EXPECT_NE(GrowthAdvice::For({hero}, Team(), 0).way, GrowthAdvice::Way::OwnWeapon) << "what it is made of is wanting";
    // Puts the recipe's things into the bag as clones, leaving the recipe's own data untouched.
    // Costs that have no item are passed over; the gold was set above.
    for (const auto& cost : ItemRows().FindCraftData(type)->basicCosts)
        if (cost->item) Team().items.push_back(Clone(cost->item));
    const GrowthAdvice advice = GrowthAdvice::For({hero}, Team(), 0);
    ASSERT_EQ(advice.way, GrowthAdvice::Way::OwnWeapon);
    // The advised thing is one that doesn't exist yet, so it is compared by type and not by
    // object.
    EXPECT_EQ(advice.thing->type, type);
    ASSERT_EQ(Do("tap \"Hero\"\n sleep 1\n tap Advice\n wait ForgeView\n wait \"Make it\""), "");
}

/// To gather cards for +43 power is no next step for somebody whose rune lies in the bag, or whose skills he can pay.
TEST_F(GearRoadTest, WhatCanBeDoneAtOnceIsAdvisedBeforeWhatIsWanting) {
    constexpr int32_t KnotRune = 6001, Stained = 3;
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    const auto advised = [&] { return GrowthAdvice::For({hero}, Team(), 0); };
    // His runes come off, so that the places are empty and a rune in the bag is a gain later on.
    // Null is passed instead of a team, and the bag is emptied below in either case.
    for (const EquipSlotType slot : OutfitChoice::Slots("Rune"))
        if (const auto rune = hero->GetEquipItemSchemaAtSlot(int32_t(slot), 0))
            ActorSchemaUtil::RemoveEquipItemFromActor(*hero, *rune, nullptr, 0);
    for (const Ptr<SkillSchema>& skill : hero->skills) skill->level = 1;
    hero->grade = 1;
    hero->encLevel = hero->encExp = 0;
    Team().items = Empty;
    // Without gold and without things nothing can be done at once, whatever might be worth
    // gathering for.
    Team().gold = 0;
    EXPECT_FALSE(advised().HelpsNow());

    // Gold alone is enough to change the answer, because skills are paid with it.
    Team().gold = 6000;
    const GrowthAdvice lesson = advised();
    ASSERT_EQ(lesson.way, GrowthAdvice::Way::Skill);
    ASSERT_EQ(Do("tap \"Hero\"\n sleep 1\n tap Advice\n wait \"All the way\"\n sleep 0.5"), "");
    const int32_t before = ActorSchemaUtil::CalcBattlePower(*hero, 0, 15);
    // The first tap on "All the way" brings up the question, the second one answers it, since its
    // button bears the same words. The script then waits until the question is gone.
    ASSERT_EQ(Do("tap \"All the way\"\n wait \"Not now\"\n sleep 0.5\n tap \"All the way\"\n gone \"Not now\"\n sleep 1"), "");
    // The promise covers all the levels that the gold pays for, not just the next one.
    EXPECT_EQ(ActorSchemaUtil::CalcBattlePower(*hero, 0, 15) - before, lesson.gain) << "the page begins with the skill that was meant";

    MersenneTwister random(1);
    // One rune of level 1 now beats the other ways, as it lies there and just has to be put on.
    Team().items.push_back(ItemSchemaUtil::CreateDefaultEquipment({.itemType = KnotRune, .rarity = Stained, .level = 1}, random));
    EXPECT_EQ(advised().way, GrowthAdvice::Way::Runes);
}

TEST_F(GearRoadTest, AfterARaidTheAdviceIsAboutWhatIsWornThere) {
    constexpr int32_t Raid = int32_t(EquipPresetIdx::Raid), Weapon = int32_t(EquipSlotType::NormalWeapon);
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    ASSERT_EQ(Do("tap \"Wear the best\"\n sleep 1.5"), "");
    // The raid outfit was asked for but is empty, so the advice reports outfit 0 as the one it is
    // about.
    EXPECT_EQ(GrowthAdvice::For({hero}, Team(), 0, Raid).outfit, 0) << "there he wears the road's gear";
    // The sword he wears on the road goes into the raid outfit as well. From then on that outfit
    // counts by itself, with one weapon and the other places empty.
    ActorSchemaUtil::SetEquipItemToActor(*hero, Weapon, hero->GetEquipItemSchemaAtSlot(Weapon, 0), nullptr, Raid);
    // On the road he already wears the best, so the same bag gives no gear advice there. Only the
    // outfit differs between the two questions.
    EXPECT_NE(GrowthAdvice::For({hero}, Team(), 0).way, GrowthAdvice::Way::Gear);
    const GrowthAdvice advice = GrowthAdvice::For({hero}, Team(), 0, Raid);
    EXPECT_EQ(advice.way, GrowthAdvice::Way::Gear) << "a weapon, and nothing else";
    EXPECT_EQ(advice.outfit, Raid);
}

TEST_F(GearRoadTest, RefiningBringsNoLessThanItsPagePromises) {
    constexpr int32_t Times = 10, Evenings = 200;
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    hero->encLevel = hero->encExp = 0;
    const ActorEnchantData& grain = *ActorRows().GetEnchantData(hero->grade);
    int32_t least = INT32_MAX, most = 0;
    // Refines ten times on each of 200 evenings, with the seeds 0 to 199, so the outcomes vary
    // within a run but are the same in the next.
    for (int32_t seed = 0; seed < Evenings; ++seed) {
        MersenneTwister luck(seed);
        int32_t exp = 0;
        // Luck decides how much experience the ten cards bring; it is returned through exp, which
        // starts at 0 for each evening.
        ActorSchemaUtil::MakeEnchantActorResults(*hero, Times, exp, luck);
        // The new level goes to a clone, so each evening starts from the same hero at +0.
        const Ptr<ActorSchema> after = hero->Clone();
        after->encLevel = grain.expTable->CalcNewLevelAndExp(0, grain.maxEnchantLevel, 0, exp).level;
        const int32_t gain = ActorSchemaUtil::CalcBattlePower(*after, 0, 15) - ActorSchemaUtil::CalcBattlePower(*hero, 0, 15);
        least = std::min(least, gain);
        most = std::max(most, gain);
    }
    EXPECT_GT(least, 0);
    EXPECT_GT(most, least) << "now and then a card counts for more";
    // The page's promise has to equal the smallest gain that was seen, so that nobody gets less
    // than he was told.
    EXPECT_EQ(GainOfRefining(*hero, Times), least);
}

TEST_F(GearRoadTest, SeveralLevelsOfASkillAreAskedForBeforeTheyArePaid) {
    const Ptr<ActorSchema> hero = ViewLoader::Instance().GetView<HeroView>(ViewType::HeroView)->SelectedActorSchema();
    for (const Ptr<SkillSchema>& skill : hero->skills) skill->level = 1;
    const int32_t gold = Team().gold;
    // Asks for all levels and declines. The gold has to be the same as before, so nothing may be
    // paid before the question is answered.
    ASSERT_EQ(Do("tap \"Hero\"\n sleep 1\n tap \"Skills\"\n sleep 1\n tap \"All the way\"\n wait \"Not now\"\n sleep 0.5\n tap \"Not "
                 "now\"\n gone \"Not now\""),
              "");
    EXPECT_EQ(Team().gold, gold);
    // A single level raises no question here: the script answers none, and the gold still has to
    // fall.
    ASSERT_EQ(Do("tap \"One level\""), "");
    EXPECT_TRUE(FramesUntil([&] { return Team().gold < gold; })) << "one step is asked for, too";
}

/// "Use" in the bag leads to somebody who eats it, with the dish in his hand.
TEST_F(GearRoadTest, ADishFromTheBagComesToWhomItHelps) {
    for (const Ptr<ActorSchema>& hero : Team().actors) hero->awkLevel = 1;
    ViewLoader::Instance().Push(ViewType::BagView, nullptr);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::BagView); }));
    // The dish is touched at a fixed position, the place of a tile in the Food list.
    ASSERT_EQ(Do("sleep 1\n tap \"To use\"\n sleep 1\n tap \"Food\"\n sleep 1\n tap 916 270\n sleep 0.5"), "");
    const Ptr<ItemSchema> dish = app.GetWorld().FindObject("BagView")->GetInChildren<UIItemList>()->Source();
    // Makes sure that the touch met a meal. With something else in hand, or nothing, the
    // comparison further down would prove nothing.
    ASSERT_TRUE(dish && ItemTypeUtil::IsMeal(dish->type));
    ASSERT_EQ(Do("tap Use"), "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::HeroView); }));
    const auto* table = ViewLoader::Instance().CurrentView()->Object().GetInChildren<UIConsumableFoodList>();
    ASSERT_TRUE(table && table->Source());
    // A dish on the hero's table is compared through the first of its costs, which is the item
    // that is eaten.
    EXPECT_EQ(table->Source()->costs.at(0)->item->type, dish->type);
    // He must be able to eat it at once, so no popup may stand in the way.
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
}

TEST_F(GearRoadTest, CardsSayWhetherTheirHeroCanBeRefined) {
    constexpr int32_t Dovan = 1, Stranger = 10031;
    ActorSchema& hero = *Team().FindActorByRaceType(Dovan);
    // Pairs on either side of the limit: at four stars +5 can go on and +6 can't before the next
    // star, at six stars +9 can go on and +10 is the end, which leaves skills and awakening.
    const struct {
        int32_t grade, refined;
        CardUse use;
    } cases[] = {
        {4, 5, CardUse::Refining}, {4, 6, CardUse::RefiningAfterNextStar}, {6, 9, CardUse::Refining}, {6, 10, CardUse::SkillsAndAwakening}};
    const int32_t card = ItemTypeUtil::ToActorCardType(Dovan);
    for (const auto& c : cases) {
        hero.grade = c.grade;
        hero.encLevel = c.refined;
        EXPECT_EQ(UseOfCards(card, Team()), c.use) << c.grade << " stars, +" << c.refined;
    }
    EXPECT_EQ(UseOfCards(ItemTypeUtil::ToActorCardType(Stranger), Team()), CardUse::HeroIsMissing);
    // The hero keeps six stars and +10 from the last row. His level goes to its maximum before the
    // skills are raised, so that it doesn't hold them back.
    hero.level = hero.MaxLevel();
    for (const auto& row : hero.CachedRaceData()->actorSkillList) {
        // Raises the skill as long as the check returns nothing against it, and stops at the first
        // refusal.
        const int32_t id = RowOf::Skill(row->skillType)->skillId;
        while (!ActorGrowth::ToLevelUpSkill(hero, id, 1)) ActorGrowth::LevelUpSkill(hero, id, 1);
    }
    EXPECT_EQ(UseOfCards(card, Team()), CardUse::AwakeningAlone);
    // With five stars there is a star to come again, and with skills and refinement used up the
    // cards have to wait for it.
    hero.grade = 5;
    EXPECT_EQ(UseOfCards(card, Team()), CardUse::NothingUntilNextStar);
    hero.grade = 6;
    // Back at six stars and with awakening at its end, the last use is gone, too.
    hero.awkLevel = ActorRows().maxAwakeningLevel;
    EXPECT_EQ(UseOfCards(card, Team()), CardUse::None);
}

}  // namespace
}  // namespace game
