/*
 * Plays the game by written steps and checks where a way leads and what is still there when the
 * player comes back. The steps go through GoTo(), which hands them to Take() and expects no
 * trouble, so a "wait" or "gone" among them is a check like the EXPECT lines. What no step can say
 * is read from ViewLoader, UIPopupBase, Team() or the sandbox, which counts the requests it has
 * executed. Within a test the steps build on each other: a page or popup left open is where the
 * next step begins, hence the "key escape" at the end of many, and the order can't be changed
 * freely.
 */
#include <set>

#include "account/hero/SkillSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/EventRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "engine/ui/UIScrollView.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/hero/HeroView.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/progress/DeedWays.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {
namespace {

// Adds the two moves that the tests share: on by steps, and back to the page before.
class WaysTest : public PagesFixture {
protected:
    // The fixture has to be set up before ComeIn(), and the tests count on both: they begin with
    // steps or with Team() at once.
    void SetUp() override {
        PagesFixture::SetUp();
        ComeIn();
    }
    // Take() returns what was in the way, "" when all went through. The added second lets a page
    // settle before the next line reads it. A failure here is noted but doesn't end the test, so
    // later lines may fail in its wake.
    void GoTo(const std::string& steps) { EXPECT_EQ(Take(steps + "\nsleep 1"), ""); }
    // Goes back as the game itself does, not by opening the page anew, since only so can be seen
    // what the page has kept. With the second that GoTo() adds, it waits two.
    void GoBack() {
        ViewLoader::Instance().BackToPrev();
        GoTo("sleep 1");
    }
};

// Follows one deed per row from the camp and compares the page, its tab and, where these don't
// tell enough, a text on it. The row's number is added to the messages, as all rows share the same
// lines.
TEST_F(WaysTest, ADeedLeadsToThePageAndTabOnWhichItIsDone) {
    const struct {
        int32_t deed;
        // Only rows that must show one certain entry name it in `seen`: 40203 has to open HeroView
        // on LevelUp and with Fletta, not just with anybody.
        const char *page, *tab, *seen = "";
    } rows[] = {
        {10012, "ForgeView", "Disassemble"},  // take things apart
        {10017, "ShopView", "Honor"},         // buy in the Green Room
        {10023, "InnView", "Interaction"},    // have more heroes
        {10027, "AdventMissionView", ""},     // win a Guest Night
        {10028, "InnView", "Cook"},           // cook a meal
        {10029, "ShopView", "Costume"},       // buy a costume
        {3210, "NormalMissionEntryView", "", "The Lamp Cart"},
        {40203, "HeroView", "LevelUp", "Fletta"},
    };
    for (const auto& row : rows) {
        GoTo("open CampView");
        GameObject& menu = ViewLoader::Instance().CurrentView()->Object();
        // The way starts from the menu of the page that is open, so the view is asked for again in
        // each round: "open CampView" may have made another.
        DeedWays::Go(menu.GetOrAdd<UIQuickWays>(), *RowOf::Achievement(row.deed));
        GoTo("sleep 1");
        EXPECT_STREQ(NameOf(ViewLoader::Instance().CurrentViewType()), row.page) << row.deed;
        EXPECT_EQ(ViewLoader::Instance().CurrentView()->CurrentContextName(), row.tab) << row.deed;
        GoTo(Format("wait \"{0}\" 1", row.seen));
    }
}

// Follows the same deed three times. The first hero it leads to is then raised to his highest
// level, so the second time it must pick another, and the third time stay with that one, for whom
// it still counts.
TEST_F(WaysTest, ADeedOfAnyHeroLeadsToOneForWhomItCounts) {
    constexpr int32_t UsePolish = 1019;
    // The cast isn't checked: this may only be called once the deed has led to HeroView.
    const auto shown = [] { return static_cast<HeroView*>(&*ViewLoader::Instance().CurrentView())->SelectedActorSchema(); };
    const auto followed = [&] {
        GoTo("open CampView");
        DeedWays::Go(ViewLoader::Instance().CurrentView()->Object().GetOrAdd<UIQuickWays>(), *RowOf::Achievement(UsePolish));
        GoTo("sleep 1");
        return shown();
    };
    const Ptr<ActorSchema> hero = followed();
    // Had he been at his highest level already, the next line would change nothing and the second
    // visit would prove nothing, so the test ends here.
    ASSERT_LT(hero->level, hero->MaxLevel());
    hero->level = hero->MaxLevel();
    const Ptr<ActorSchema> other = followed();
    EXPECT_LT(other->level, other->MaxLevel());
    EXPECT_EQ(followed(), other) << "whom the player has left there, while it counts with him";
}

// The skill with which the page would begin can't grow any more, so "One level" is only offered if
// the way chooses another.
TEST_F(WaysTest, WhoeverIsToRaiseASkillSeesOneThatCanGrow) {
    constexpr int32_t RaiseASkill = 10004, FirstSkill = 11;
    // Replaces the whole list of every hero, so whichever of them the way picks, the case is the
    // same. The highest level is asked for each hero, as it is worked out from him, too.
    for (const Ptr<ActorSchema>& hero : Team().actors)  // with the first of his page at its end
        hero->skills = {SkillSchemaUtil::CreateSkillSchema(FirstSkill, SkillSchemaUtil::GetMaxActorSkillLevel(FirstSkill, *hero))};
    GoTo("open CampView");
    DeedWays::Go(ViewLoader::Instance().CurrentView()->Object().GetOrAdd<UIQuickWays>(), *RowOf::Achievement(RaiseASkill));
    GoTo("sleep 1\nwait \"One level\" 1");
}

// A creature's deed must open a lamp where that creature stands among the enemies. For an area the
// company hasn't reached there is no way, and a reason is given instead.
TEST_F(WaysTest, ADeedThatNamesACreatureOrAnAreaLeadsToALampForIt) {
    constexpr int32_t Burrs = 3300, LastArea = 3560;
    GoTo("open CampView");
    UIQuickWays& menu = ViewLoader::Instance().CurrentView()->Object().GetOrAdd<UIQuickWays>();
    DeedWays::Go(menu, *RowOf::Achievement(Burrs));
    GoTo("sleep 1");
    // Gives null both when no popup is open and when it is one of another kind, so the ASSERT
    // after it covers both.
    const auto* lamp = dynamic_cast<const UIAdventureEntryPopup*>(UIPopupBase::GetLastPopup());
    ASSERT_TRUE(lamp);
    const int32_t race = RowOf::Achievement(Burrs)->cond->raceType;
    EXPECT_TRUE(std::ranges::any_of(lamp->Stage().enemies, [race](const auto& unit) { return unit->raceType == race; }));
    // The lamp is gone after this, so `lamp` mustn't be used below.
    UIPopupBase::ForceDestroyAllPopup();
    EXPECT_EQ(DeedWays::Of(*RowOf::Achievement(LastArea)), "") << "the company hasn't been there";
    EXPECT_EQ(DeedWays::WhyClosed(*RowOf::Achievement(LastArea)), "The road doesn't reach that far yet.");
}

// With all heroes at level and grade 1, a lamp not yet won would be too hard. The one that opens
// must therefore be among those already cleared.
TEST_F(WaysTest, ADeedOfAnyFightLeadsToALampThatBurnsWhileTheDarkOnesAreTooMuch) {
    constexpr int32_t WinOnTheRoad = 1011;
    for (const Ptr<ActorSchema>& hero : Team().actors) hero->level = hero->grade = 1;
    GoTo("open CampView");
    DeedWays::Go(ViewLoader::Instance().CurrentView()->Object().GetOrAdd<UIQuickWays>(), *RowOf::Achievement(WinOnTheRoad));
    GoTo("sleep 1");
    const auto* lamp = dynamic_cast<const UIAdventureEntryPopup*>(UIPopupBase::GetLastPopup());
    ASSERT_TRUE(lamp) << Words();
    EXPECT_TRUE(Team().adventure->IsOrderCleared(lamp->PointData().areaId, lamp->PointData().openOrder));
}

// Goes by the location itself, without a deed. The page must not only open but have the wanted
// thing chosen: the second rune of a recipe, not its first, and a brew that has to be found in the
// list.
TEST_F(WaysTest, WhoeverLookedForAThingFindsItWhereItIsMade) {
    constexpr int32_t SecondRuneOfItsRecipe = 6514, BrewForLater = 27004;
    UILocationUtil::CheckAndMoveToLocation({.type = UILocationType::CraftItem, .id = SecondRuneOfItsRecipe}, {});
    GoTo("sleep 1\nwait \"Mermaid Rune of the Shell\" 1");
    UILocationUtil::CheckAndMoveToLocation({.type = UILocationType::Alchemy, .id = BrewForLater}, {});
    GoTo("sleep 1\ntap \"What shall it brew\"\nsleep 1\ntap \"Choose a brew\"\nsleep 1\nwait \"It keeps runes in their place\" 1");
}

/// A visit to another place throws the pages of this one away.
TEST_F(WaysTest, WhoeverComesBackFromAnotherPlaceFindsWhatHeHadChosen) {
    // Here and in the blocks below something is chosen, another page is opened, and after GoBack()
    // a text must be there that is only seen with that choice.
    GoTo("open FriendView\nsleep 1\ntap \"Find friends\"\nopen GuildSquareView");
    GoBack();
    GoTo("wait \"Invite all\" 1");

    GoTo("open CampView\nmission 3 0\nsleep 1\nalone\ntap \"Step 2\"\nsleep 1");
    // Where no single text would tell enough, all words of the page are kept and compared, so
    // whatever was changed by the visit would show.
    const std::string chosen = Words();
    GoTo("open TeamView");
    GoBack();
    EXPECT_EQ(Words(), chosen);

    GoTo("open TeamView\nsleep 1\ntap Hero\nsleep 1\ntap RoleRow 2\nsleep 1\ntap RoleCard 2\nsleep 1");
    const std::string hero = Words();
    GoTo("tap Ranking\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::CollectionView));
    GoBack();
    EXPECT_EQ(Words(), hero);

    // The page isn't left here, only its tab: Armor is chosen under Equip and Potion under
    // Consumable, and both must be remembered side by side. "[* " stands before what is chosen.
    GoTo("open BagView\nsleep 1\ntap Armor\nsleep 1\ntap Consumable\nsleep 1\ntap Potion\nsleep 1");
    GoTo("tap Equip\nsleep 1");
    EXPECT_NE(Words().find("[* Clothes]"), std::string::npos) << Words();
    GoTo("tap Consumable\nsleep 1");
    EXPECT_NE(Words().find("[* Polish]"), std::string::npos) << Words();

    GoTo("open AchievementView\nsleep 1\ntap Adventure\nsleep 1\ntap After\nsleep 1\nopen GuildSquareView");
    GoBack();
    GoTo("wait \"2 / \" 1");

    GoTo("open GuildJoinView\nsleep 1\ntap \"Odd Socks\"\nsleep 1\ntap LookIn\nsleep 2");
    EXPECT_TRUE(IsIn(ViewType::GuildSquareView));
    GoBack();
    GoTo("wait \"Quiet people, loud kettle.\" 1");  // its words: "Join" is meant for it

    GoTo("open CampView\nsleep 1\nopen UIGuildRankingPopup\nsleep 1\ntap Near\nsleep 1\ntap Visit\nsleep 2");
    EXPECT_TRUE(IsIn(ViewType::GuildSquareView));
    GoBack();
    GoTo("wait \"Nine Umbrellas\" 1\nkey escape");  // near his own house, not at the top

    GoTo("open CampView\nsleep 1\ntap Inn\nsleep 1\ntap \"Inn quests\"\nsleep 2\ntap Battle\nsleep 1\ntap \"A boar in the beds\"");
    GoTo("open GuildSquareView");
    GoBack();
    GoTo("wait \"Fletta has written\" 1");  // on the paper that hangs in front

    GoTo(
        "open AdventureView\nsleep 2\nalone\ntap Map\nsleep 2\ntap Fields\nsleep 1\ntap \"Bobbin Mill\"\nsleep 2\ntap Again\nsleep 1\ntap "
        "Squad");
    GoBack();
    // The entry on top is closed first, then the map under it must still show the fields with the
    // mill and not the yard.
    GoTo("key escape\nsleep 1\nwait \"Bobbin Mill\" 1\ngone \"Workshop Yard\" 1");  // the map beneath
    // Once the player has left by himself, the choice is no longer kept: a map opened anew begins
    // at the company's place.
    GoTo("tap OnClickBack\nsleep 1\ntap Map\nsleep 1\nwait \"Workshop Yard\" 1");   // where the company stands
}

// A gift's popup lies on a page, so going back must bring the popup, too, and on the part from
// which the player was led away. The counts "1 of 3" and "1 of 10" show that the gift taken
// meanwhile is known to it.
TEST_F(WaysTest, WhoeverIsLedAwayByAGiftComesBackToTheOthers) {
    GoTo("open CampView\nsleep 1\nopen UIUnifiedEventPopup 2 111\nsleep 1\ntap Go\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::ChessMainView));
    GoBack();
    GoTo("wait \"Frost Fair\" 1\nkey escape");

    GoTo("open CampView\nsleep 1\nopen UIMailBoxPopup\nsleep 1\nopen BagView");  // there was no room for what is in them
    GoBack();
    GoTo("wait \"Letters\" 1\nkey escape");

    GoTo(
        "open CampView\nsleep 1\nopen UIUnifiedEventPopup 13 1\nsleep 1\ntap Take\nsleep 1\ntap PractisingHero 3\nsleep 1\ntap "
        "Notebook\nsleep 1");
    GoBack();
    GoTo("wait \"Kindra, straight\" 1\ntap \"Take this hero\"\nsleep 1\ntap Yes");
    GoTo("sleep 1\ntap \"Welcome\"\nsleep 1\ntap \"Put away\"\nsleep 1\ntap \"Have a look\"\nsleep 2");
    EXPECT_TRUE(IsIn(ViewType::HeroView));
    GoBack();
    GoTo("wait \"Gifts taken: 1 of 3\" 1\nkey escape");

    const auto grow = [](TeamSchema& team) {
        const auto measured = std::make_shared<SpecialGrowRewardSchema>();
        measured->type = 1;
        measured->startTime = Now();
        team.spGrowRewards = {measured};
    };
    // Done twice, for the team in the sandbox and for the one the pages read, so that both know of
    // the gift when it is taken. Each call makes its own schema, so they share none.
    sandbox->Change(Team()._id, grow);
    grow(Team());
    GoTo("open CampView\nsleep 1\nopen UIUnifiedEventPopup 1 1\nsleep 1\ntap Take 3\nsleep 2");
    EXPECT_TRUE(IsIn(ViewType::GotchaPickView));  // it is a card
    ViewLoader::Instance().BackToPrev(Unasked());
    GoTo("sleep 1\nwait \"Gifts taken: 1 of 10\" 1\nkey escape");
}

// "Play on" only takes back the wish to leave: two seconds later the game must still wait for its
// first touch, and the tap in the middle then begins it.
TEST_F(WaysTest, WhoeverLeavesAStallBeforeItsGameDoesntBeginIt) {
    GoTo("open CampView\nsleep 1\ngame 10\nwait \"anywhere\"\nsleep 1\ntap Exit\nwait \"Leave now?\" 1\ntap \"Play on\"");
    GoTo("sleep 2\nwait \"anywhere\" 1\ntap 640 300\ngone \"anywhere\" 5");
}

/// Of each row of chips that sorts what a page lists.
template <class Row>
static void ChooseAnother() {
    // Collects the rows first and then selects, so a page that changes by a choice doesn't disturb
    // the search.
    std::vector<Row*> rows;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(rows);
    for (Row* row : rows) {
        if (!row->Object().template GetInParent<ViewContext>()) continue;  // those that turn to another page
        bool isChosen = false;
        // Says yes to one key at most: the first that isn't chosen now, isn't locked and is
        // visible. `isChosen` is set only when all else holds, and then refuses the rest, however
        // many more Select() asks about. `now` is taken before Select() begins, so it stays the
        // old choice.
        row->Select([row, now = row->Source(), &isChosen](const auto& key) {
            const auto* chip = row->GetTabConfigBySource(key);
            return !isChosen && key != now && !chip->isLocked && chip->gameObject->IsActive() && (isChosen = true);
        });
    }
}

/// On any page: through the menu one leaves from everywhere.
TEST_F(WaysTest, WhoeverComesBackFindsTheTabThatWasOpen) {
    // Reads the marks "[* name]" or "[* name | more]" from the page in words. In "[* Potion | 3]"
    // the mark is at 0 and the bar at 10, which leaves 7 characters, "Potion " with its blank, and
    // the last line cuts that off. A multiset, since two rows may have the same name chosen.
    const auto chosen = [this] {  // tabs, and what is chosen by its name; "new" marks go once it has been seen
        std::multiset<std::string> all;
        for (const std::string& line : PagesInWords().Read(app.GetWorld(), ""))
            for (size_t at = line.find("[* "); at != line.npos; at = line.find("[* ", at + 1)) {
                const std::string name = line.substr(at + 3, line.find_first_of("|]", at) - at - 3);
                if (!name.starts_with("(mark)") && !name.starts_with("(ring-choice)"))
                    all.insert(name.substr(0, name.find_last_not_of(' ') + 1));
            }
        return all;
    };
    // Counts what was really compared, for pages that don't open are passed over without a word.
    size_t tabs = 0;
    std::vector<std::string> pages;
    for (const std::string& name : PopupTrial::Screens()) pages.push_back("open " + name);
    for (const char* counter : {"Honor", "Raid", "HonorGotcha", "GuildPub"}) pages.push_back(std::string("counter ") + counter);
    for (const std::string& steps : pages) {
        // What stands after the first blank: "counter Raid" gives "Raid".
        const std::string name = steps.substr(steps.find(' ') + 1);
        if (name == "TournamentView") continue;  // its games go on, and it shows the latest
        String opened;
        const bool isScreen = steps.starts_with("open");
        // Screens are gone through tab by tab until TurnToTab() finds no more; counters have just
        // the first round. `opened` lies outside the loop because TurnToTab() needs it from one
        // tab to the next.
        for (int tab = 0; (tab == 0 || isScreen) && !NeverSaysTheSame({name, steps, {}}); ++tab) {
            if (tab == 0 ? !Take("open CampView\nalone\n" + steps + "\nsleep 1").empty() : !TurnToTab(tab, opened)) break;
            GoTo("sleep 1");
            ChooseAnother<UITabString>();
            ChooseAnother<UITabInt>();
            GoTo("sleep 1");
            const auto before = chosen();
            // The visit must be to another page than the one tested, so TeamView itself is left
            // for FriendView.
            ViewLoader::Instance().Push(name == "TeamView" ? ViewType::FriendView : ViewType::TeamView);
            GoTo("sleep 1");
            GoBack();
            EXPECT_EQ(chosen(), before) << name << ", tab " << tab + 1;
            ++tabs;
        }
    }
    // Without this the test would pass even if no page had opened at all.
    EXPECT_GT(tabs, 50u);
}

// One key press may close only the topmost thing. So after the first the page must still be there,
// and only the next one leaves it.
TEST_F(WaysTest, TheBackKeyEndsWhatLiesOnAPageBeforeThePage) {
    GoTo("open HeroView\nsleep 1\ntap \"Sixty\"\nwait \"Takes 15 mana\" 1\nkey escape\ngone \"Takes 15 mana\" 1\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::HeroView));
    GoTo("key escape\nsleep 1");
    EXPECT_FALSE(IsIn(ViewType::HeroView));

    GoTo("open BagView\nsleep 1\ntap Sell\nwait \"Gear chosen\" 1\nkey escape\ngone \"Gear chosen\" 1\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::BagView));

    GoTo(
        "open CollectionView\nsleep 1\ntap HeroInfo\nsleep 1\ntap Numbers\nwait \"All numbers\" 1\nkey escape\ngone \"All numbers\" "
        "1\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::CollectionView));

    GoTo("open FriendView\nsleep 1\ntap Part\nwait \"Those who stay away\" 1\nkey escape\ngone \"Those who stay away\" 1\nsleep 1");
    EXPECT_TRUE(IsIn(ViewType::FriendView));

    // Three layers: the numbers, the choice of a hero beneath them, and the page. Each escape
    // takes off one.
    GoTo("open SquadView\nsleep 1\ntap \"Swap\"\nsleep 1\ntap \"Details\"\nwait \"All numbers\" 1\nkey escape\ngone \"All numbers\" 1");
    EXPECT_TRUE(UIPopupBase::GetLastPopup()) << "he still chooses";
    GoTo("key escape\nsleep 1");
    EXPECT_FALSE(UIPopupBase::GetLastPopup());

    // Both popups show a list and what was chosen from it. The first escape goes back to the list,
    // the second closes the popup.
    for (const char* chosen :
         {"open UICustomerSupportPopup\nsleep 1\ntap SupportQuestion", "open UIGameNoticePopup\nsleep 1\ntap NoticeRow"}) {
        GoTo(std::string(chosen) + "\nsleep 1\nkey escape\nsleep 1");
        EXPECT_TRUE(UIPopupBase::GetLastPopup()) << "he reads another one: " << chosen;
        GoTo("key escape\nsleep 1");
        EXPECT_FALSE(UIPopupBase::GetLastPopup()) << chosen;
    }
}

/// What is done to one of many isn't the last: the next one lies beside it.
TEST_F(WaysTest, WhoeverHasPulledAListGoesOnThereAfterADeed) {
    const struct {
        const char *page, *list, *deed;
    } cases[] = {
        {"open AchievementView", "listAchievement", "tap TakeAll\nsleep 2\nkey enter"},
        {"counter Glory", "listProduct", "tap ShopProduct 5\nsleep 1\ntap Buy\nsleep 3\nkey enter\nsleep 3\nkey enter"},
        {"open HeroView\nsleep 1\ntap Gear", "listUnequippedItem", "tap GearTile 9\nsleep 1\ntap Wear"},
        {"open GuildSquareMgrView\nsleep 1\ntap OrnamentSet", "listOrnaments", "tap TurnIt\ntap PutItThere"},
        {"tap Inn\nsleep 1\ntap ClickSpecialQuest\nsleep 2", "questPackList", "tap PackPaper 3"},
    };
    for (const auto& c : cases) {
        GoTo(std::string("open CampView\nsleep 1\nalone\n") + c.page);
        std::vector<UIScrollView*> views;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(views);
        // Scroll views are told apart by the name two levels above them, which is where the list's
        // own name stands.
        const auto list = std::ranges::find_if(
            views, [&c](const UIScrollView* view) { return view->IsActive() && view->Object().Parent()->Parent()->Name() == c.list; });
        ASSERT_NE(list, views.end()) << c.list;
        (*list)->SetDragAmount(0.5f, 0.5f);
        GoTo(c.deed);
        // The same view is read before and after, so the deed mustn't have replaced it. The sum
        // serves lists that run either way: one thrown back to its start gives 0, while 0.3
        // instead of 0.5 allows for a list whose length the deed has changed.
        const Vec2 at = (*list)->DragAmount();
        EXPECT_GT(at.x + at.y, 0.3f) << c.list;
    }
}

// A thing is chosen by its place, then the order is changed, then another tab is looked at: each
// time the same thing must still be shown, though it may lie elsewhere in the list.
TEST_F(WaysTest, AnotherOrderIsNoOtherChoice) {
    const struct {
        const char *tab, *order, *chosen;
    } cases[] = {{"Equip", "Level", "Moor Coat"}, {"Material", "Name", "Powder of Clay"}};
    for (const auto& c : cases) {
        // Ends its own line, as more steps are put right behind it.
        const std::string isChosen = std::string("wait \"") + c.chosen + "\" 1\n";
        GoTo(std::string("open BagView\nsleep 1\ntap ") + c.tab + "\nsleep 1\ntap 1007 365\n" + isChosen + "tap 1213 184\nsleep 1\ntap \"" +
             c.order + "\"\nkey escape\nsleep 1\n" + isChosen);
        GoTo(std::string("tap Rune\nsleep 1\ntap ") + c.tab + "\nsleep 1\n" + isChosen);
    }
    // Nor is a look at another tab, role or field.
    GoTo("open SquadView\nsleep 1\ntap \"Swap\"\nsleep 1\ntap 712 230\ntap \"Supporter\"\nsleep 1");
    GoTo("tap \"All\"\nwait \"Girand\" 1\nkey escape");
    GoTo("open AdventureView\nsleep 2\nquestbook\nsleep 1\ntap \"A wheel for Trundle\"\nsleep 1\ntap \"Gate\"\nsleep 1\ntap \"All areas\"");
    GoTo("wait \"Trundle rolls in circles\" 1");
}

/// The last rows of a long list are only made for whoever comes near them. Who leaves meanwhile finds them when he comes back.
TEST_F(WaysTest, WhoeverLeavesTheForgeWhileHePullsALongListComesBackToIt) {
    GoTo("crowd\nopen ForgeView\nsleep 1\ntap Disassemble");
    const auto* list = ViewLoader::Instance().CurrentView()->Object().GetInChildren<UIItemAllInOneList>();
    ASSERT_TRUE(list && list->ScrollView());
    list->ScrollView()->SetDragAmount(0, 1);
    // Follows the pull at once, with no step between them: a single "sleep" would give the list
    // time to make its last rows, and the case would be lost.
    ViewLoader::Instance().Push(ViewType::TeamView);
    GoTo("sleep 1");
    GoBack();
    EXPECT_TRUE(IsIn(ViewType::ForgeView));
}

// The page stays open throughout, so the request has to come by itself. It is expected once: five
// more seconds mustn't bring a second.
TEST_F(WaysTest, WhatWasSetUpIsKeptThoughNobodyLeavesThePage) {
    const struct {
        const char *steps, *request;
    } cases[] = {
        {"open GuildSquareMgrView\nsleep 1\ntap OrnamentSet\nsleep 1\ntap PutItThere", "SetGuildSquarePlaces"},
        {"open SquadView\nsleep 1\ntap Stay\nsleep 1\ntap Fill", "AssignActorsToSquads"},
    };
    for (const auto& c : cases) {
        // Taken before the steps, since the request may already go out while they run.
        const int sent = sandbox->TimesExecuted(c.request);
        GoTo(c.steps);
        EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted(c.request) > sent; }))
            << c.request << ": the window may be closed here";
        GoTo("sleep 5");
        EXPECT_EQ(sandbox->TimesExecuted(c.request), sent + 1) << c.request;
    }
}

// The counterpart of the test above: "Stay" without "Fill" leaves the change unfinished, and
// nothing may be sent. The count is compared with 0, so nothing before it, SetUp() included, may
// send this request either.
TEST_F(WaysTest, WhoeverSendsSomebodyOutOfASquadMayStillLeaveItAsItWas) {
    GoTo("open SquadView\nsleep 1\ntap Stay\nsleep 5");
    EXPECT_EQ(sandbox->TimesExecuted("AssignActorsToSquads"), 0);
}

// Pours for a hero and then taps "Next" three times in quick succession. No tap may be lost, so
// the hero three places further on must be chosen.
TEST_F(WaysTest, WhoeverHasPouredTurnsOnAsFastAsHeTaps) {
    GoTo("open HeroView\nalone\nsleep 1\ntap Growth\nsleep 1");
    std::vector<UIActorList*> lists;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(lists);
    UIActorList& heroes = *lists.at(0);
    const auto& all = heroes.FilteredSources();
    const auto low = std::ranges::find_if(all, [](const auto& hero) { return hero->level < hero->MaxLevel(); });
    // Also ends the test when no hero can grow: then `low` is the end, the distance is 0, and
    // neither *low nor low[3] could be read.
    ASSERT_GT(all.end() - low, 4);
    heroes.SelectIndex(int(low - all.begin()));
    const int32_t exp = (*low)->exp;
    GoTo("sleep 1\ntap PotionTile\nsleep 1\nkey enter");
    // Makes sure that something was poured, as the taps only matter after that.
    EXPECT_NE((*low)->exp, exp);
    const auto buttons = Driver::Touchables(App());
    const Vec2 next = std::ranges::find(buttons, "Next", &std::pair<std::string, Vec2>::first)->second;
    // The finger is sent straight to the app, because GoTo() would wait a second after each tap.
    // Down and up get a frame of 0.05 s each, so all three taps take 0.3 s. The place is given as
    // a share of the screen: 640 of 1280 is 0.5.
    for (int tap = 0; tap < 3; ++tap)
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent finger;
            finger.kind = kind;
            finger.finger = 1;
            finger.position = {next.x / 1280, next.y / 720};
            app.Handle(finger);
            Frame(0.05f);
        }
    EXPECT_EQ(heroes.Source()->race, low[3]->race);
}

/// Who has looked at a way and stayed isn't asked again on the next tab.
TEST_F(WaysTest, WhereAThingIsFoundIsToldAgainOnlyToWhoeverHasLeft) {
    // Looks at a way, closes it and stays on the page. Turning to Enchant afterwards mustn't open
    // a popup, and the second that GoTo() adds gives one time to appear.
    GoTo(
        "open HeroView\ntap Growth\nsleep 1\ntap Evolution\nsleep 1\ntap GrowthCost\nsleep 1\ntap \"Bobbin Mill\"\nsleep 1\nkey "
        "escape\nsleep 1");
    GoTo("key escape\nsleep 1\ntap Enchant");
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr);
}

/// Only those who could go are listed there.
TEST_F(WaysTest, WhoeverWantsToSendASquadThatCantGoHearsWhy) { GoTo("mission 4\nsleep 1\ntap \"Send\"\nwait \"isn't strong enough\" 10"); }

}  // namespace
}  // namespace game
