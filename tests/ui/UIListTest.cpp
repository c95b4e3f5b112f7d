#include "GameFixture.h"

#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISpawnPool.h"
#include "ui/UITab.h"

namespace game {
namespace {

struct Thing {
    int number = 0;
};
Ptr<Thing> Make(int number) { return std::make_shared<Thing>(Thing{number}); }

/// An element with everything that a template can declare.
class ThingElem : public UIInfo<Thing> {
    COMPONENT(ThingElem, UIInfo<Thing>)
public:
    enum class LabelFormatterValueType : int32_t { None, Number, Ten };
    enum class LabelFormatterConditionType : int32_t { Always, IsEven };
    using LabelFormatter = LabelFormatterBase<LabelFormatterValueType, LabelFormatterConditionType>;
    using Switcher = SwitcherBase<LabelFormatterConditionType>;
    int draws = 0;

protected:
    void OnRefresh() override {
        ++draws;
        const auto holds = [this](LabelFormatterConditionType c) {
            return c == LabelFormatterConditionType::Always || Source()->number % 2 == 0;
        };
        ProcessLabelFormatters(
            labelFormatters,
            [this](LabelFormatterValueType v) { return FormatValue(v == LabelFormatterValueType::Ten ? 10 : Source()->number); }, holds);
        ProcessSwitchers(switchers, holds);
    }

private:
    List<Ptr<LabelFormatter>> labelFormatters;
    List<Ptr<Switcher>> switchers;
};
const EnumType* EnumNames(const ThingElem::LabelFormatterValueType*);
const EnumType* EnumNames(const ThingElem::LabelFormatterConditionType*);
RECORD_ENUM_NAMED(ThingElem::LabelFormatterValueType, "Value", None, Number, Ten)
RECORD_ENUM_NAMED(ThingElem::LabelFormatterConditionType, "Condition", Always, IsEven)
MEMBERS(ThingElem, labelFormatters, switchers)

class ThingList : public UIList<ThingElem, Thing> {
    COMPONENT(ThingList, UIList<ThingElem, Thing>)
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
        templates["scene/S"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"UISpawnPool"}],"children":[
            {"name":"List","components":[{"type":"ThingList","cont":"List/Grid","contElemPrefab":"ui/Thing"}],
             "children":[{"name":"Grid","components":[{"type":"UIGrid","cellWidth":100}],"children":[{"name":"Example"}]}]}]},
            {"name":"Camera","components":[{"type":"UICamera"}]}]})";
        Open("S");
        list = app.GetWorld().Find<ThingList>();
        list->SelectedEvent.Add([this](ThingElem& e) { told += "+" + std::to_string(e.Source()->number) + " "; });
        list->UnselectedEvent.Add([this](ThingElem& e) { told += "-" + std::to_string(e.Source()->number) + " "; });
    }
    void Show(int count) {
        List<Ptr<Thing>> things = Empty;
        for (int i = 1; i <= count; ++i) things.push_back(Make(i));
        list->SetSourceList(things).Renew();
        Frames(1);
    }
    void Tap(int index) {
        InputEvent event;
        event.finger = 1;
        event.position = {0.5f + float(index) * 100 / 1280, 0.5f};
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            event.kind = kind;
            app.Handle(event);
        }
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
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(list->ContElems()[i], before[i]);
    const auto five = list->ContElems();
    Show(2);
    Show(5);
    EXPECT_EQ(list->Grid()->Object().Children().size(), 5u);
    EXPECT_EQ(list->ContElems()[0], five[0]);

    list->SetSourceList({Make(1), nullptr, Make(3)}).Renew();
    EXPECT_EQ(list->ContElems()[1], nullptr);
    EXPECT_EQ(list->ContElems()[2]->Object().LocalPosition().x, 200);  // the empty cell stays
}

TEST_F(UIListTest, TapsSelectAsTheModeSays) {
    const struct {
        UIListSelectMode mode;
        const char* told;
        size_t selected;
    } cases[] = {{UIListSelectMode::SingleSelect, "+1 -1 +2 ", 1},
                 {UIListSelectMode::MultiSelect, "+1 +2 -2 ", 1},
                 {UIListSelectMode::NoSelect, "", 0},
                 {UIListSelectMode::EventSelect, "+1 +2 +2 ", 0}};
    for (const auto& c : cases) {
        list->SetSelectMode(c.mode);
        Show(3);
        told.clear();
        Tap(0);
        Tap(1);
        Tap(1);
        EXPECT_EQ(told, c.told) << int(c.mode);
        EXPECT_EQ(list->SelectedElems().size(), c.selected) << int(c.mode);
        list->UnselectAll();
    }
}

TEST_F(UIListTest, AHandlerMayRenewTheListThatReports) {
    list->SelectedEvent.Add([this](ThingElem&) {
        if (list->Sources().size() == 3) Show(2);
    });
    Show(3);
    Tap(2);
    Frames(2);
    EXPECT_EQ(list->ContElems().size(), 2u);
    EXPECT_TRUE(list->SelectedElems().empty());
}

TEST_F(UIListTest, TabsChooseOneAndLockedOnesSayWhy) {
    templates["ui/Tab"] = R"({"name":"Tab","components":[{"type":"UITabString","initialTabOnStart":"a",
        "tabConfigs":[{"type":"a","gameObject":"A","context":"PageA"},{"type":"b","gameObject":"B","context":"PageB"},{"type":"c","gameObject":"C","isLocked":true}]}],
        "children":[{"name":"A"},{"name":"B"},{"name":"C"},{"name":"PageA"},{"name":"PageB"}]})";
    GameObject& object = LoadAsset<const Template>("ui/Tab")->Instantiate(app.GetWorld());
    UITabString& tab = *object.Get<UITabString>();
    tab.SelectedEvent.Add([this](const String& key) { told += key + " "; });
    tab.LockedEvent.Add([this](const String& key) { told += "locked " + key + " "; });
    Frames(1);
    EXPECT_EQ(told, "a ");
    tab.SetSource("b");
    tab.SetSource("b");
    tab.SetSource("c");
    EXPECT_EQ(told, "a b locked c ");
    EXPECT_EQ(tab.Source(), "b");
    EXPECT_FALSE(object.Find("PageA")->ActiveSelf());
    EXPECT_TRUE(object.Find("PageB")->ActiveSelf());
}

}  // namespace game
