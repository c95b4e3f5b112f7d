/*
 * Tests a list that turns records into elements, from drawing and reuse through selection, delayed
 * making and pages to the background, and at the end a set of tabs. Most tests call Show, which
 * gives the list fresh records numbered from 1, renews it and lets a frame pass; taps then go
 * through the app as real input does. What the list or the tabs report is gathered as text in one
 * string, so a single comparison checks both the events and their order.
 */
#include "GameFixture.h"

#include "core/VantorHelper.h"
#include "engine/base/Sort.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISpawnPool.h"
#include "ui/UITab.h"

namespace game {
namespace {

struct Thing {
    int number = 0;
};
// Each call gives a new object, so two records with the same number are still different ones to
// whoever compares pointers.
Ptr<Thing> Make(int number) { return std::make_shared<Thing>(Thing{number}); }

/// An element with everything that a template can declare.
class ThingElem : public UIInfo<Thing> {
    COMPONENT(ThingElem, UIInfo<Thing>)
    LAYOUT_ASKS((None, Number = 20, Ten), (Always, IsEven))
public:
    int draws = 0;

protected:
    // Fills the label and the switchers from the record. Number 2 gives the text "2 / 10", turns
    // Even on and Odd off; an odd number does the reverse. The counter lets a test tell a drawn
    // element from one that was only made.
    void OnRefresh() override {
        ++draws;
        const auto holds = [this](LabelFormatterConditionType c) {
            return c == LabelFormatterConditionType::Always || Source()->number % 2 == 0;
        };
        AnswerLayout([this](LabelFormatterValueType v) { return FormatValue(v == LabelFormatterValueType::Ten ? 10 : Source()->number); },
                     holds);
    }
};
MEMBERS(ThingElem, labelFormatters, switchers)

class ThingList : public UIList<ThingElem, Thing> {
    COMPONENT(ThingList, UIList<ThingElem, Thing>)
public:
    using UIList::maxElemsNumInOnePage;
    using UIList::predefinedElems;
    using UIList::settings;
    using UIList::usePage;
};
MEMBERS(ThingList)

class UIListTest : public GameFixture {
protected:
    UIListTest() {
        templates["ui/Thing"] =
            R"({"name":"Thing","components":[{"type":"UIWidget","width":90,"height":40},{"type":"UICollider"},{"type":"ThingElem",
            "labelFormatters":[{"label":"Text","fmt":"{0} / {1}","args":["Number","Ten"]}],
            "switchers":[{"condition":"IsEven","targets":["Even","Odd"],"actives":[true,false]}]}],
            "children":[{"name":"Text","components":[{"type":"UILabel"}]},{"name":"Even"},{"name":"Odd"}]})";
        // The grid starts with a child that belongs to no record. The reuse test counts five
        // children for five records, so it must not stay there.
        templates["scene/S"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"UISpawnPool"}],"children":[
            {"name":"List","components":[{"type":"ThingList","cont":"List/Grid","contElemPrefab":"ui/Thing"}],
             "children":[{"name":"Grid","components":[{"type":"UIGrid","cellWidth":100}],"children":[{"name":"Example"}]}]}]},
            {"name":"Camera","components":[{"type":"UICamera"}]}]})";
        Open("S");
        list = app.GetWorld().Find<ThingList>();
        // A selection is noted as "+2 " and its end as "-2 ", with the number of the record.
        list->SelectedEvent.Add([this](ThingElem& e) { told += "+" + std::to_string(e.Source()->number) + " "; });
        list->UnselectedEvent.Add([this](ThingElem& e) { told += "-" + std::to_string(e.Source()->number) + " "; });
    }
    void Show(int count) {
        List<Ptr<Thing>> things = Empty;
        for (int i = 1; i <= count; ++i) things.push_back(Make(i));
        list->SetSourceList(things).Renew();
        Frames(1);
    }
    // The first cell lies in the middle of the screen and the others follow 100 units apart, so
    // index 2 is at 0.5 + 200 / 1280 = 0.65625.
    void Finger(int index, InputEvent::Kind kind) {
        InputEvent event;
        event.kind = kind;
        event.finger = 1;
        event.position = {0.5f + float(index) * 100 / 1280, 0.5f};
        app.Handle(event);
    }
    void Tap(int index) {
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) Finger(index, kind);
    }
    ThingList* list = nullptr;
    std::string told;
};

}  // namespace

TEST_F(UIListTest, ElementsAreReusedInOrderAndDrawnFromTheirTemplate) {
    Show(3);
    const auto before = list->ContElems();
    ASSERT_EQ(before.size(), 3u);
    EXPECT_EQ(before[1]->Object().Find("Text")->Get<UILabel>()->Text(), "2 / 10");
    EXPECT_TRUE(before[1]->Object().Find("Even")->ActiveSelf());
    EXPECT_FALSE(before[1]->Object().Find("Odd")->ActiveSelf());
    EXPECT_EQ(before[2]->Object().LocalPosition().x, 200);
    Show(5);
    // Growing from three to five keeps the first three objects and adds two behind them.
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(list->ContElems()[i], before[i]);
    const auto five = list->ContElems();
    for (const auto& element : five) element->Object().widget->SetAlpha(0.1f);  // as a strip's arrow makes them
    // Three of the dimmed elements are given back and then fetched again. They must return opaque,
    // and the grid must not keep them as extra children meanwhile.
    Show(2);
    Show(5);
    for (const auto& element : list->ContElems()) EXPECT_EQ(element->Object().widget->Alpha(), 1);
    EXPECT_EQ(list->Grid()->Object().Children().size(), 5u);
    EXPECT_EQ(list->ContElems()[0], five[0]);

    // An empty record yields no element but still takes up its cell, so the third stays at 200 and
    // doesn't move up to 100.
    list->SetSourceList({Make(1), nullptr, Make(3)}).Renew();
    EXPECT_EQ(list->ContElems()[1], nullptr);
    EXPECT_EQ(list->ContElems()[2]->Object().LocalPosition().x, 200);  // the empty cell stays
}

TEST_F(UIListTest, TapsSelectAsTheModeSaysAndAreHeard) {
    const struct {
        UIListSelectMode mode;
        const char* told;
        size_t selected;
        // The taps go to 1, 2, quickly to 2 again, and later to 2 once more. A single selection
        // swaps 1 for 2 and ignores the last tap; a multiple one takes 2 out again and keeps 1;
        // events alone report each counted tap and select nothing.
        int heard;
    } cases[] = {{UIListSelectMode::SingleSelect, "+1 -1 +2 ", 1, 2},
                 {UIListSelectMode::MultiSelect, "+1 +2 -2 ", 1, 3},
                 {UIListSelectMode::NoSelect, "", 0, 0},
                 {UIListSelectMode::EventSelect, "+1 +2 +2 ", 0, 3}};
    int heard = 0;
    // The sound hook is shared by all buttons and now refers to a local variable, so the usual one
    // must be put back before the test ends.
    const auto usual = std::exchange(UIButton::playSound, [&heard](int32_t sound) { heard += sound == SoundOfEntries; });
    for (const auto& c : cases) {
        list->SetSelectMode(c.mode);
        Show(3);
        told.clear();
        heard = 0;
        Tap(0);
        Tap(1);
        Tap(1);     // a double click is one
        Frames(9);  // nearly half a second
        Tap(1);
        EXPECT_EQ(told, c.told) << int(c.mode);
        EXPECT_EQ(list->SelectedElems().size(), c.selected) << int(c.mode);
        list->UnselectAll();  // not by hand
        EXPECT_EQ(heard, c.heard) << int(c.mode);
    }
    UIButton::playSound = usual;
}

/// A list sorts itself anew while a finger lies on it.
TEST_F(UIListTest, ATouchNeverCountsForWhatComesUnderTheFinger) {
    list->settings.selectMode = UIListSelectMode::EventSelect;
    const auto one = Make(1), two = Make(2), three = Make(3);
    const struct {
        List<Ptr<Thing>> then;
        // The finger goes down on the second cell, which shows record 2, and is lifted after the
        // list has changed. Only the second and the last case replace something and still count:
        // in one, record 2 keeps its cell; in the other, the cell gets a new record with the same
        // number.
        const char* told;
    } cases[] = {
        {{one, two, three}, "+2 "},            // nothing has moved
        {{three, two}, "+2 "},                 // it is still there
        {{one, three, two}, ""},               // another one is there now
        {{one, three}, ""},                    // it has gone
        {{Make(1), Make(2), Make(3)}, "+2 "},  // the same ones, as servers send them anew
    };
    for (const auto& c : cases) {
        list->SetSourceList({one, two, three}).Renew();
        Frames(10);  // else it would be a double click
        told.clear();
        Finger(1, InputEvent::Kind::PointerDown);
        list->SetSourceList(c.then).Renew();
        Frames(1);
        Finger(1, InputEvent::Kind::PointerUp);
        // The difference of the pointers is the index of the case, for the message.
        EXPECT_EQ(told, c.told) << &c - cases;
        EXPECT_EQ(list->ContElems().size(), c.then.size());
        // A held finger must not keep an old record in place: each element shows its new one at
        // once, whether the tap counts or not.
        for (size_t i = 0; i < c.then.size(); ++i) EXPECT_EQ(list->ContElems()[i]->Source(), c.then[i]);
    }
}

TEST_F(UIListTest, ADoubleClickPutsAwayWhatItWasForAndNotTheNext) {
    list->settings.selectMode = UIListSelectMode::NoSelect;
    List<Ptr<Thing>> things{Make(1), Make(2), Make(3)};
    list->postProcessor = [&](ThingElem& row) {
        UICollider& button = *row.Object().Get<UICollider>();
        // Elements are reused, so this runs again for the same button. Without the removal the
        // handlers would pile up and one click would erase several records.
        button.Clicked.RemoveAllOf(list);
        button.Clicked.Add(list, [&] {
            // The record is read at the time of the click, so a reused element erases what it
            // shows now and not what it showed when the handler was added.
            std::erase(things, row.Source());
            list->SetSourceList(things).Renew();
        });
    };
    list->SetSourceList(things).Renew();
    Frames(1);
    // After the first tap the next record moves up into the first cell. The second tap lands on it
    // one frame later and must not erase it, so three records become two and then one.
    for (const size_t left : {2u, 1u}) {
        Tap(0);
        Frames(1);
        Tap(0);
        EXPECT_EQ(things.size(), left);
        Frames(10);  // else it would still be one
    }
}

TEST_F(UIListTest, AHandlerMayRenewTheListThatReports) {
    list->SelectedEvent.Add([this](ThingElem&) {
        // The list is renewed in the middle of its own report. The condition holds only for the
        // first list; record 3, which was tapped, has no place in the new one, so its selection
        // must go too.
        if (list->Sources().size() == 3) Show(2);
    });
    Show(3);
    Tap(2);
    Frames(2);
    EXPECT_EQ(list->ContElems().size(), 2u);
    EXPECT_TRUE(list->SelectedElems().empty());
}

TEST_F(UIListTest, ALongListGoesOnAfterItWasHidden) {
    list->settings.useDelayedRenew = true;
    // Counts the elements that are made, drawn and standing in the cell of their number: record 4
    // belongs at x = 300.
    const auto inPlace = [this] {
        int count = 0;
        for (ThingElem* e : list->ContElems()) {
            const Vec3 at = e->Object().LocalPosition();
            count += at.x == 100 * float(e->Source()->number - 1) && at.y == 0 && e->draws > 0;
        }
        return count;
    };
    Show(12);
    Frames(6);
    EXPECT_LT(list->ContElems().size(), 12u);
    EXPECT_EQ(inPlace(), 6);  // the first one and a batch of five
    // Hiding the list interrupts the making of the other six. Once shown again it must go on by
    // itself, without another Renew.
    list->Object().SetActive(false);
    Frames(3);
    list->Object().SetActive(true);
    Frames(10);
    EXPECT_EQ(inPlace(), 12);

    // One that is asked for is made at once, also after its routine has ended.
    Show(12);
    // The last record is far beyond the first batch, so selecting it has to make the elements up
    // to it without waiting for frames.
    list->SelectIndex(11);
    EXPECT_EQ(told, "+12 ");
    EXPECT_EQ(inPlace(), 12);
    Show(3);
    Frames(10);
    EXPECT_EQ(inPlace(), 3);  // nothing of the longer list comes after it
}

TEST_F(UIListTest, OfALongListOnlyWhatAPlayerComesNearIsMade) {
    templates["scene/Scrolled"] =
        R"({"roots":[{"name":"Other","layer":8,"components":[{"type":"UIRoot"},{"type":"UISpawnPool"}],"children":[
        {"name":"Long","components":[{"type":"ThingList","cont":"Long/View/Grid","contElemPrefab":"ui/Thing","useDelayedRenew":true,
          "delayedRenewInitialCnt":20}],"children":[
         {"name":"View","components":[{"type":"UIPanel","clips":true,"clipSize":[500,100]},{"type":"UIScrollView","movement":"Horizontal"}],
          "children":[{"name":"Grid","components":[{"type":"UIGrid","cellWidth":100}]}]}]}]}]})";
    Open("Scrolled");
    // Show works on this member, so it must point to the list of the new scene first.
    list = app.GetWorld().FindObject("Long")->Get<ThingList>();
    Show(3000);
    Frames(200);
    const size_t atFirst = list->ContElems().size();
    // The view is 500 wide and shows five cells. However many frames pass, the list stops soon
    // after its first 20 elements and doesn't work through the 3000.
    EXPECT_LT(atFirst, 40u);
    list->ScrollView()->SetDragAmount(1, 0);
    Frames(50);
    const size_t afterScrolling = list->ContElems().size();
    EXPECT_GT(afterScrolling, atFirst);
    // Scrolling to the end brings some more, but far from the whole rest.
    EXPECT_LT(afterScrolling, 60u);
    list->Select([](ThingElem& e) { return e.Source()->number == 1000; });
    EXPECT_EQ(list->Source()->number, 1000);
    // The search makes elements in order until one fits, so exactly 1000 exist and the 2000 behind
    // the match are still not made.
    EXPECT_EQ(list->ContElems().size(), 1000u);
}

TEST_F(UIListTest, FixedElementsWithoutARecordCantBeSelected) {
    GameObject& grid = *list->settings.cont;
    for (int i = 0; i < 3; ++i) {
        // These places are made by hand before the list is shown, at the same distances as the
        // cells, so that Tap meets them.
        GameObject& place = LoadAsset<const Template>("ui/Thing")->Instantiate(app.GetWorld(), &grid);
        place.SetLocalPosition({float(i) * 100, 0, 0});
        VantorHelper::SetLayer(place, 8);
        list->predefinedElems.push_back(place.Get<ThingElem>());
    }
    Show(3);
    // The second and third elements had records a moment ago. They stay in the scene but must lose
    // them: the list gives null for them, and a tap neither reports nor switches the toggle on.
    Show(1);
    EXPECT_EQ(list->ContElems(), (List<ThingElem*>{list->predefinedElems[0].Get(), nullptr, nullptr}));
    Tap(2);
    EXPECT_EQ(told, "");
    EXPECT_FALSE(list->predefinedElems[2]->Object().Get<UIToggle>()->Value());
    Tap(0);
    EXPECT_EQ(told, "+1 ");
}

TEST_F(UIListTest, PagesAreCutFromTheSortedWhole) {
    list->usePage = true;
    list->maxElemsNumInOnePage = 10;
    const struct {
        int records, page, pages, shownPage, first, count;
    } cases[] = {{0, 1, 1, 1, 0, 0}, {10, 1, 1, 1, 10, 10}, {11, 2, 2, 2, 1, 1}, {25, 3, 3, 3, 5, 5}, {15, 3, 2, 2, 5, 5}};
    list->customSorter = [](List<Ptr<Thing>>& things) {
        Sort(things, [](const Ptr<Thing>& a, const Ptr<Thing>& b) { return a->number > b->number; });
    };
    for (const auto& c : cases) {
        Show(c.records);
        list->SetPage(c.page).Renew();
        EXPECT_EQ(list->PageCount(), c.pages) << c.records;
        EXPECT_EQ(list->CurPage(), c.shownPage) << c.records;
        // This counts the records of the shown page, while AllFilteredSources below holds those of
        // the whole list.
        EXPECT_EQ(list->FilteredSourceCount(), c.count) << c.records;
        EXPECT_EQ(int(list->AllFilteredSources().size()), c.records);
        if (c.count) EXPECT_EQ(list->ContElems()[0]->Source()->number, c.first) << c.records;
    }
    // The last case left 15 records on two pages, so neither asking for page 3 nor going on from
    // the last page leads beyond 2.
    EXPECT_EQ(list->SetPage(0).SetPage(3).SetToNextPage().CurPage(), 2);
}

TEST_F(UIListTest, TheBackgroundCoversTheGrid) {
    UIWidget& background = list->Object().Add<UIWidget>();
    list->settings.background = &background;
    list->settings.backgroundBorder = {10, 20};
    list->Grid()->perLine = 3;
    list->Grid()->cellHeight = 50;
    Show(7);
    // Seven cells with three to a line fill three lines: 3 * 100 + 10 wide and 3 * 50 + 20 high.
    // The border is added once to each measure, and the unfinished last line counts in full.
    EXPECT_EQ(background.Width(), 310);
    EXPECT_EQ(background.Height(), 170);
}

TEST_F(UIListTest, TabsChooseOneAndLockedOnesSayWhy) {
    templates["ui/Tab"] = R"({"name":"Tab","components":[{"type":"UITabString","initialTabOnStart":"a",
        "tabConfigs":[{"type":"a","gameObject":"A","context":"PageA"},{"type":"b","gameObject":"B","context":"PageB"},{"type":"c","gameObject":"C","isLocked":true}]}],
        "children":[{"name":"A"},{"name":"B"},{"name":"C"},{"name":"PageA"},{"name":"PageB"}]})";
    GameObject& object = LoadAsset<const Template>("ui/Tab")->Instantiate(app.GetWorld());
    UITabString& tab = *object.Get<UITabString>();
    // The listeners are added before the first frame passes, so that the initial tab is heard too.
    tab.SelectedEvent.Add([this](const String& key) { told += key + " "; });
    tab.LockedEvent.Add([this](const String& key) { told += "locked " + key + " "; });
    Frames(1);
    EXPECT_EQ(told, "a ");
    tab.SetSource("b");
    // Choosing the tab that is already chosen reports nothing, so b appears only once.
    tab.SetSource("b");
    tab.SetSource("c");
    EXPECT_EQ(told, "a b locked c ");
    // The locked tab only reports itself: b stays chosen and its page stays open.
    EXPECT_EQ(tab.Source(), "b");
    EXPECT_FALSE(object.Find("PageA")->ActiveSelf());
    EXPECT_TRUE(object.Find("PageB")->ActiveSelf());
}

}  // namespace game
