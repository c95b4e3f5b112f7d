/*
 * Tests when badges light up: sums over nested badges, a limited number of badges, news already
 * seen, full bags, manors and yearly events. The first tests define a notifier whose count is the
 * number in its context, put it into JSON templates and let frames pass, because the counting is
 * spread over frames. The later ones do without widgets and ask NotifierManager::Check with a
 * context directly. Server time and almanac are shared, so the test that moves them turns them
 * back at its end.
 */
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "data/EventRecords.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/TeamRecords.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "tests/content/ContentFixture.h"
#include "tests/data/GameData.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

// Holds the very count that a test wants a badge to have, so no game data takes part in it.
struct Lanterns : NotifierContextBase {
    int lit = 0;
};
class LanternsNotifier : public UINotifierEx<Lanterns> {
    COMPONENT(LanternsNotifier, UINotifierEx<Lanterns>)
};
MEMBERS(LanternsNotifier)
const Notifies<Lanterns> lanterns(NotifierType::JumpingEvent, [](const Lanterns& context) { return context.lit; });

}  // namespace

TEST_F(GameFixture, ABadgeSumsUpWhatIsBelowItAndAloneShowsIt) {
    templates["ui/Menu"] = R"({"name":"Menu","children":[{"name":"Button","components":[
        {"type":"LanternsNotifier","notifierName":"menu","target":"Button/Dot","countLabel":"Button/Count","types":["JumpingEvent"]}],"children":[
        {"name":"A","components":[{"type":"LanternsNotifier","target":"Button/A/Dot","types":["JumpingEvent"]}],"children":[{"name":"Dot"}]},
        {"name":"B","components":[{"type":"LanternsNotifier","types":["JumpingEvent"]}]},
        {"name":"Dot"},{"name":"Count","components":[{"type":"UILabel"}]}]},
        {"name":"Again","components":[{"type":"UIReferenceContextNotifier","useDefaultContext":true,"targetNotifierName":"menu","types":["Reference"],
         "target":"Again/Dot"}],"children":[{"name":"Dot"}]}]})";
    GameObject& menu = LoadAsset<const Template>("ui/Menu")->Instantiate(app.GetWorld());
    const auto badge = [&](const char* path) { return menu.Find(path)->Get<LanternsNotifier>(); };
    const auto light = [&](const char* path, int count) {
        const auto context = std::make_shared<Lanterns>();
        context->lit = count;
        badge(path)->SetContext(context);
    };
    EXPECT_FALSE(menu.Find("Button/Dot")->ActiveSelf()) << "nothing shows before it is counted";
    // Button is given no context of its own, so its 5 is the 2 of A and the 3 of B. B has no
    // target to show, and still adds to the sum.
    light("Button/A", 2);
    light("Button/B", 3);
    Frames(6);  // one is counted a frame
    EXPECT_EQ(menu.Find("Button/Count")->Get<UILabel>()->Text(), "5");
    EXPECT_TRUE(menu.Find("Button/Dot")->ActiveSelf());
    menu.Find("Button/A")->Destroy();
    // The badge above is told to count again now that A is gone, and drops from 5 to 3.
    badge("Button")->Invalidate();
    Frames(2);
    EXPECT_EQ(badge("Button")->NotifyCount(), 3);
    // This badge lies outside Button and takes its state from the badge named menu, which its
    // targetNotifierName points to.
    menu.Find("Again")->Get<UINotifier>()->Invalidate();
    Frames(2);
    EXPECT_TRUE(menu.Find("Again/Dot")->ActiveSelf());

    // Switching the button off puts out the dot itself, as ActiveSelf looks at the dot and not at
    // its parents. The count that changes to 0 meanwhile is taken up once the button is on again.
    menu.Find("Button")->SetActive(false);
    EXPECT_FALSE(menu.Find("Button/Dot")->ActiveSelf());
    light("Button/B", 0);
    menu.Find("Button")->SetActive(true);
    Frames(3);
    EXPECT_FALSE(menu.Find("Button/Dot")->ActiveSelf());
    EXPECT_EQ(menu.Find("Button/Count")->Get<UILabel>()->Text(), "0");
}

TEST_F(GameFixture, OfManyBadgesTheForemostFewShowUntilTheyAreSeenTo) {
    std::string doors;
    for (const char* name : {"A", "B", "C", "D"})
        doors += std::string(doors.empty() ? "" : ",") + R"({"name":")" + name +
                 R"(","components":[{"type":"LanternsNotifier","notifierName":")" + name + R"(","target":")" + name +
                 R"(/Dot","types":["JumpingEvent"]}],"children":[{"name":"Dot"}]})";
    // The entry none names no badge and takes up no place: with all four lit, the two that show
    // are C and A.
    templates["ui/Menu"] =
        R"({"name":"Menu","components":[{"type":"FewBadges","order":["C","none","A","D","B"],"most":2}],"children":[)" + doors + "]}";
    GameObject& menu = LoadAsset<const Template>("ui/Menu")->Instantiate(app.GetWorld());
    const struct {
        // The expected names are gathered from A to D, so they stand in alphabetical order and not
        // in that of the list: for BC the list has C first.
        const char *lit, *shown;
    } steps[] = {{"ABCD", "AC"}, {"ABD", "AD"}, {"B", "B"}, {"", ""}, {"BC", "BC"}};
    for (const auto& step : steps) {
        std::string shown;
        for (const char* name : {"A", "B", "C", "D"}) {
            const auto context = std::make_shared<Lanterns>();
            // Becomes 1 or 0. Badges that the step leaves out are set to 0, so that nothing stays
            // lit from the step before.
            context->lit = std::string(step.lit).find(name) != std::string::npos;
            menu.Find(name)->Get<LanternsNotifier>()->SetContext(context);
        }
        Frames(6);
        for (const char* name : {"A", "B", "C", "D"})
            if (menu.Find(std::string(name) + "/Dot")->ActiveSelf()) shown += name;
        EXPECT_EQ(shown, step.shown) << step.lit;
    }
}

TEST_F(ContentFixture, ABadgeOfNewsIsQuietAboutWhatWaitedWhenItsButtonWasPressed) {
    Session::Instance().Init(std::make_shared<TeamSchema>());
    templates["ui/Menu"] = R"({"name":"Menu","components":[{"type":"UIButton"}],"children":[{"name":"Badge","components":[
        {"type":"LanternsNotifier","newsOf":"lamps","target":"Badge/Dot","types":["JumpingEvent"]}],"children":[{"name":"Dot"}]}]})";
    GameObject& menu = LoadAsset<const Template>("ui/Menu")->Instantiate(app.GetWorld());
    const struct {
        int lit;
        bool shows;
        const char* why;
    } steps[] = {
        {2, true, "nobody has looked yet"}, {2, false, "seen"}, {3, true, "one more"}, {1, false, "seen to"}, {2, true, "one more again"}};
    for (const auto& step : steps) {
        const auto context = std::make_shared<Lanterns>();
        context->lit = step.lit;
        menu.Find("Badge")->Get<LanternsNotifier>()->SetContext(context);
        Frames(2);
        EXPECT_EQ(menu.Find("Badge/Dot")->ActiveSelf(), step.shows) << step.why;
        // Each press makes the present count the one that has been seen, also when it is lower.
        // After 3 a count of 1 is quiet, but the press at 1 lets 2 show again, though 2 had been
        // seen before.
        menu.Get<UIButton>()->OnClick();
    }
    Session::End();
}

TEST_F(ContentFixture, ABagIsFullWhenAllItsPlacesAreTakenWhateverLiesInTheOthers) {
    // Kind 1 goes to bag 1 with 2 places, kind 40 to bag 2 with 9.
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"10":{"itemType":10,"kindType":1},"20":{"itemType":20,"kindType":40}},
        "kindTypeToBagId":[{"x":1,"y":1},{"x":40,"y":2}],"baseBagSizes":[{"x":1,"y":2},{"x":2,"y":9}]})"}};
    const auto team = std::make_shared<TeamSchema>();
    Session::Instance().Init(team);
    const auto isFull = [](int32_t kind) {
        BagContext context;
        context.itemKindTypes = {ItemKindType(kind)};
        return NotifierManager::Check({NotifierType::BagFull}, &context) > 0;
    };
    const auto put = [&](int32_t type) {
        team->items.push_back(std::make_shared<ItemSchema>());
        team->items.back()->type = type;
        team->items.back()->count = 1;
    };
    for (const int32_t type : {10, 20, 20}) put(type);
    // Three items are there in all, but only one lies in bag 1, so one of its 2 places is free.
    // Counting all items together would already call it full.
    EXPECT_FALSE(isFull(1));
    put(10);
    EXPECT_TRUE(isFull(1));
    EXPECT_FALSE(isFull(40));
    Session::End();
}

TEST_F(RoadFixture, ManorsWaitUntilTheDaysFirstBattle) {
    GoToCampAsWorkbench();
    const Ptr<ManorDefenseSchema> own = Team().GetManorDefense();
    own->manors.clear();  // nobody has been there yet
    // Without manor types the context asks about all manors, hence 3; with type 2 it asks about
    // one.
    const ManorDefenseContext any;
    ManorDefenseContext second;
    second.manorTypes = {2};
    EXPECT_EQ(NotifierManager::Check({NotifierType::ManorDefense}, &any), 3) << "they never close";
    EXPECT_EQ(NotifierManager::Check({NotifierType::ManorDefense}, &second), 1);
    // One battle, counted as of now, quiets all the manors at once.
    own->battleCnt = 1;
    own->battleCntResetTime = Now();
    EXPECT_EQ(NotifierManager::Check({NotifierType::ManorDefense}, &any), 0);
}

/// The same cards, clothes and seasons hang there each year, some of them over New Year.
TEST_F(RoadFixture, WhatComesBackWithAFestivalIsNewsAgain) {
    using Event = UIUnifiedEventInfoSource;
    GoToCampAsWorkbench();
    std::erase_if(Team().items, [](const auto& item) { return ItemTypeUtil::IsEventGotchaMat(item->type); });  // they light the cards, too
    constexpr int32_t Spring = 2;
    Team().seasonPasses = {std::make_shared<SeasonPassSchema>(SeasonPassSchema{.type = Spring})};
    const int64_t today = Now();
    const auto isLitOn = [](const DateTime& day, const Event& event) {
        // One second into the day. The clock is set first, because the almanac is turned to what
        // Now() then gives.
        TimeUtil::SyncTick(day.WallMs() + 1000);
        Almanac::Turn(Now());
        UnifiedEventContext badge;
        badge.unifiedEvents = {Global::MakeLong(int32_t(event.eventType), event.subType)};
        return NotifierManager::Check({NotifierType::UnifiedEvent}, &badge) > 0;
    };
    const struct {
        Event event;
        int month, day, lastMonth, lastDay;
    } cases[] = {{{Event::EventType::EventGotcha, 10010}, 11, 20, 2, 11},
                 {{Event::EventType::Costume, 10}, 11, 20, 12, 31},
                 {{Event::EventType::Costume, 7}, 8, 1, 9, 5},
                 {{Event::EventType::SeasonPass, Spring}, 3, 20, 6, 20}};
    // Beginning with next year keeps the dates ahead of today, and two years in a row show that a
    // visit in the first doesn't silence the second.
    const int nextYear = DateTime::FromWallMs(today).Year() + 1;
    for (const auto& c : cases)
        for (const int year : {nextYear, nextYear + 1}) {
            EXPECT_TRUE(isLitOn({year, c.month, c.day}, c.event)) << year << " " << c.event.subType;
            // Opening the event's page and closing it counts as having seen it; the badge must
            // then still be dark on the last day.
            Ways::unifiedEvent(int32_t(c.event.eventType), c.event.subType);
            ASSERT_TRUE(UIPopupBase::GetLastPopup());
            UIPopupBase::GetLastPopup()->CloseWithResult(UIPopupResult::Close);
            // A last month earlier than the first means that the event runs over New Year: from 20
            // November to 11 February adds 1 to the year, to 31 December adds 0.
            EXPECT_FALSE(isLitOn({year + (c.lastMonth < c.month), c.lastMonth, c.lastDay}, c.event)) << year << " " << c.event.subType;
        }
    TimeUtil::SyncTick(today);
    Almanac::Turn(today);
}

}  // namespace game
