/*
 * Compiles small layouts written as JSON and checks the templates and faults that come out. The
 * kettle classes give the layouts members, methods, values and conditions to name. Compile sets a
 * fragment into a popup sheet and returns templates and faults together; PlaceOf walks such a
 * template and turns nested positions into a place on the sheet. The tables of good layouts ask
 * for an empty list of faults first, then for a place or a member in the JSON, while the last test
 * looks for the faults themselves.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/LetterCase.h"
#include "engine/json/Json.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIScrollView.h"
#include "tools/content/layout/Builder.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

struct Kettle {};

class UIKettleInfo : public UIInfo<Kettle> {
    COMPONENT(UIKettleInfo, UIInfo<Kettle>)
public:
    // A text such as "{Litres} of {Name}" takes its values from these names, and a name that is
    // not among them is a fault.
    enum class ValueType : int32_t { Name, Litres };
    enum class ConditionType : int32_t { Always, IsHot };
    Ref<UILabel> labelOwner;
    List<Ptr<LabelFormatterBase<ValueType, ConditionType>>> labelFormatters;
    List<Ptr<SwitcherBase<ConditionType>>> switchers;
};
// Layouts and templates spell values and conditions as words, so a new enumerator has to be added
// here as well.
RECORD_ENUM_NAMED(UIKettleInfo::ValueType, "ValueType", Name, Litres)
RECORD_ENUM_NAMED(UIKettleInfo::ConditionType, "ConditionType", Always, IsHot)
MEMBERS(UIKettleInfo, labelOwner, labelFormatters, switchers)

class UIKettleList : public UIList<UIKettleInfo, Kettle> {
    COMPONENT(UIKettleList, UIList<UIKettleInfo, Kettle>)
};
MEMBERS(UIKettleList)

class UIKettlePopup : public UIPopupBase {
    COMPONENT(UIKettlePopup, UIPopupBase)
public:
    // The bodies stay empty because the tests never run them: layouts only bind them by name, Pour
    // to buttons, Choose to a list and Resize to tabs.
    void Pour() {}
    void Choose(UIKettleInfo&) {}
    void Resize(const String&) {}
    Ref<UILabel> labelCount;
    Ref<UIKettleInfo> kettle;
    Ref<UIKettleList> kettles;
    List<Ref<GameObject>> cups;
    Ptr<UISwitcherByBool> switcherIsFull;
    Ref<UITabString> tea;
    Ref<UIScrollView> steam;
    // Compares a text, so layouts write "size=Small". Tabs may name it too: each key then shows
    // its On look when equal and its Off look when not.
    Ptr<UISwitcherByString> size;
};
MEMBERS(UIKettlePopup, labelCount, kettle, kettles, cups, switcherIsFull, tea, steam, size)
METHODS(UIKettlePopup, Pour, Choose, Resize)

}  // namespace game

using namespace content;

namespace {

struct Compiled {
    CompiledLayouts all;
    std::string Faults() const {
        std::string text;
        for (const std::string& fault : all.faults) text += fault + "\n";
        return text;
    }
};

/// A popup of 400 by 300 with this in it, beside an entry for lists and a part with a parameter.
Compiled Compile(const std::string& inside) {
    // Without padding, expected places count from the sheet's own edge. A fragment that sets its
    // own must begin with that key, for only its start is looked at, and otherwise the object
    // would hold "padding" twice.
    const std::string padding = inside.starts_with("\"padding\"") ? "" : R"("padding": 0, )";
    // In a part, "$" stands for what follows the part's name and "$sign" for a parameter with a
    // default: {"Marked": "labelCount", "sign": "star"} puts a star, not the lantern, beside
    // labelCount. The popup's opening has no line break, so line numbers in faults count from the
    // fragment's first line.
    const std::map<std::string, std::string> texts{
        {"Kettle",
         R"({"popup": "UIKettlePopup", "ground": "paper", "at": [0, 0, 400, 300], "gap": 10, "align": "left", )" + padding + inside + "}"},
        {"KettleRow", R"({"panel": "UIKettleInfo", "width": 100, "height": 40, "row": [{"text": "{Name}"}]})"},
        {"Fact", R"({"part": {"sign": null, "says": null}, "row": [{"text": "$says"}, {"text": "$"}]})"},
        {"Marked", R"({"part": {"sign": "lantern"}, "row": [{"sign": "$sign"}, {"text": "$"}]})"},
        {"Entry", R"({"part": {"group": ""}, "row": [{"text": "$group"}, {"text": "$"}]})"}};
    std::vector<std::string> faults;
    LayoutFiles files("", faults);
    // The name serves twice: layouts find an entry or a part by it, and faults quote it as their
    // source, as in "Kettle:2:".
    for (const auto& [name, text] : texts) files.Add(name, Value::Read(text, name));
    return {CompileLayouts(Brush("content"), TextKeys(""), files)};
}

/// "x y width height" of an object, from the sheet's upper left corner.
std::string PlaceOf(const std::string& json, const std::string& path) {
    const auto root = engine::Json::Parse(json);
    const engine::Json* at = &(*root)["children"][0];
    // Positions are measured from the middle of the parent with y upwards, so the walk starts at
    // the middle of the sheet. A sheet of another size than 400 by 300 needs other numbers here.
    double x = 200, y = 150;
    for (size_t begin = 0; begin < path.size();) {
        // After the last slash find gives npos, which min turns into the end of the path; begin
        // then lands one past it and the loop ends.
        const size_t end = std::min(path.find('/', begin), path.size());
        const engine::Json* found = nullptr;
        for (const engine::Json& child : (*at)["children"])
            if (child["name"].Text() == std::string_view(path).substr(begin, end - begin)) found = &child;
        // An answer rather than a failure, so that a test can ask for a part to be absent.
        if (!found) return "nowhere";
        at = found;
        // Offsets add up from parent to child, with y turned to count downwards: a part at 190,
        // 140 on the sheet has its middle at 390, 10.
        x += (*at)["position"][0].Double(), y -= (*at)["position"][1].Double();
        begin = end + 1;
    }
    const engine::Json& widget = (*at)["components"][0];
    const double width = widget["width"].Double(), height = widget["height"].Double();
    // With the pivot Left, x is already the left edge; otherwise it is the middle, and half the
    // width comes off. The height is halved in both cases.
    const bool isLeft = widget["pivot"].Text() == "Left";
    char text[64];
    std::snprintf(text, sizeof text, "%g %g %g %g", isLeft ? x : x - width / 2, y - height / 2, width, height);
    return text;
}

}  // namespace

// A pair of paddings gives the vertical one first: with [10, 20] and "justify" at the end, a
// sprite of 40 starts at 400 - 20 - 40 = 340. A part with "at" counts from the sheet's corner,
// whatever the padding.
TEST(Layouts, PartsWithoutASizeOfTheirOwnShareWhatIsLeft) {
    // Gaps are 10. In the first row 400 - 90 - 2 * 10 leaves 290, so the other two buttons get 145
    // each and the second starts at 100. In the next, 400 - 20 - 2 * 10 leaves 360, which "grow" 2
    // against 1 shares as 240 and 120. The grid has two columns of (400 - 10) / 2 = 195, so its
    // third button opens a second row at 60 + 10.
    const struct {
        const char *layout, *part, *place;
    } cases[] = {
        {R"("row": [{"button": "Pour", "width": 90}, {"button": "Pour"}, {"button": "Pour"}])", "Pour 2", "100 120 145 60"},
        {R"("row": [{"button": "Pour", "grow": 2}, {"space": 20}, {"button": "Pour"}])", "Pour 2", "280 120 120 60"},
        {R"("column": [{"button": "Pour", "height": 50}, {"sprite": "white", "grow": 1, "width": 30}])", "Sprite", "0 60 30 240"},
        {R"("column": [{"space": true}, {"button": "Pour"}])", "Pour", "0 240 400 60"},
        {R"("grid": [{"each": 3, "part": {"button": "Pour"}}])", "Pour 3", "0 70 195 60"},
        {R"("stack": [{"sprite": "white", "size": [40, 20], "place": "bottomRight"}])", "Sprite", "360 280 40 20"},
        {R"("padding": 20, "stack": [{"sprite": "white", "inset": -5}])", "Sprite", "15 15 370 270"},
        {R"("padding": [10, 20], "row": [{"sprite": "white", "size": 40}, {"sprite": "white", "at": [5, 6, 7, 8]}])", "Sprite 2",
         "5 6 7 8"},
        {R"("padding": [10, 20], "justify": "end", "row": [{"sprite": "white", "size": 40}])", "Sprite", "340 130 40 40"},
        {R"("column": [{"Marked": "labelCount", "sign": "star", "height": 30}])", "Group/labelCount", "36 0 364 30"},
    };
    for (const auto& one : cases) {
        const Compiled compiled = Compile(one.layout);
        EXPECT_EQ(compiled.Faults(), "") << one.layout;
        EXPECT_EQ(PlaceOf(compiled.all.templates.at("ui/popup/KettlePopup"), one.part), one.place) << one.layout;
    }
}

// Words on a ground that has a depth must have at least that depth themselves. For the ground
// "words" it is read from the Plate, for "night" from the Note.
TEST(Layouts, WhatStandsOnARaisedGroundComesAlong) {
    for (const std::string ground : {"night", "words"}) {
        const auto made =
            Compile(R"("stack": [{"name": "Note", "ground": ")" + ground +
                    R"(", "depth": 5, "at": [0, 0, 300, 100], "stack": [{"text": ["Line lost", "끊김"], "name": "Words"}]}])");
        EXPECT_EQ(made.Faults(), "");
        const std::string& json = made.all.templates.at("ui/popup/KettlePopup");
        // Takes the first depth written after the first mention of the name, or 0 if none follows.
        // The 8 skips "depth": with its quotes and colon, and atoi passes over the space behind
        // it.
        const auto depthAfter = [&json](const char* what) {
            const size_t at = json.find("\"depth\":", json.find(what));
            return at == std::string::npos ? 0 : std::atoi(json.c_str() + at + 8);
        };
        EXPECT_GE(depthAfter("\"UILabel\""), depthAfter(ground == "words" ? "\"Plate\"" : "\"Note\"")) << json;
    }
}

// The cross is 52 square around a point 10 inside the upper right corner: 390 - 26 = 364 and 10 -
// 26 = -16, so it juts out by 16. A button No makes it needless, even when nested in a row.
TEST(Layouts, ASheetThatNoButtonClosesHasACross) {
    const struct {
        const char *layout, *cross;
    } cases[] = {
        {R"("column": [{"button": "Pour"}])", "364 -16 52 52"},
        {R"("column": [{"button": "Pour"}, {"row": [{"button": "No"}]}])", "nowhere"},
        {R"("outsideTouchResult": "None", "column": [{"button": "Pour"}])", "nowhere"},  // one has to answer
    };
    for (const auto& one : cases) {
        const Compiled compiled = Compile(one.layout);
        EXPECT_EQ(compiled.Faults(), "") << one.layout;
        EXPECT_EQ(PlaceOf(compiled.all.templates.at("ui/popup/KettlePopup"), "Shut"), one.cross) << one.layout;
    }
}

// Entries are 100 by 40. With a gap of 10 the sixth starts at 250: a height of 265 would show 15
// of it, so the list shrinks to 240, while 280 shows 30 and stays. At 285 the sixth lacks 5, and
// its five gaps give up 1 each: 6 * 40 + 5 * 9 = 285.
TEST(Layouts, OfTheNextEntryAGoodPartIsSeenOrNothing) {
    // With a gap of 4 the sixth starts at 220, and the list ends 8 before it. To the right, three
    // entries take 3 * 100 + 2 * 10 = 320, and of the fourth only 10 would show in 340. A list
    // shorter than one entry keeps its size.
    const struct {
        const char *list, *place;
    } cases[] = {
        {R"("columns": 1, "gap": 10, "at": [0, 0, 300, 265])", "0 0 300 240"},  // five, and 15 of the sixth
        {R"("columns": 1, "gap": 4, "at": [0, 0, 300, 230])", "0 0 300 212"},   // nor does the sixth show in the soft edge
        {R"("columns": 1, "gap": 10, "at": [0, 0, 300, 280])", "0 0 300 280"},
        {R"("columns": 1, "gap": 10, "at": [0, 0, 300, 285])", "0 0 300 285"},  // the sixth lacks five, which the gaps give
        {R"("runs": "right", "gap": 10, "at": [0, 0, 340, 40])", "0 0 320 40"},
        {R"("runs": "right", "gap": 10, "at": [0, 0, 90, 40])", "0 0 90 40"},  // less than one
    };
    for (const auto& one : cases) {
        const Compiled compiled = Compile(R"("stack": [{"list": "kettles", "entry": "KettleRow", )" + std::string(one.list) + "}]");
        EXPECT_EQ(compiled.Faults(), "") << one.list;
        EXPECT_EQ(PlaceOf(compiled.all.templates.at("ui/popup/KettlePopup"), "kettles/Scroll"), one.place) << one.list;
    }
}

TEST(Layouts, WordsThatDifferInACapitalLetterAreTwo) {
    // Once lowered, both pairs of words are the same, so a key drawn from the lowered words alone
    // would let one text take the other's place.
    const WrittenWords column(Value::Read(R"(["Points", "점수"])", "A")), number(Value::Read(R"(["points", "점수"])", "B"));
    EXPECT_NE(engine::Lower(column.key), engine::Lower(number.key));  // as the game reads them
}

// A bound member holds the path from the sheet, followed by the type where it refers to a
// component. Inside a panel, names are sought in the panel's own class, as labelOwner shows.
TEST(Layouts, PartsBindThemselvesByTheirNames) {
    // The slide's "from" is an offset in the layout but a position in the template. A square of
    // 100 in the upper left corner has its middle at 50 - 200 = -150 and 150 - 50 = 100; the
    // offset of -50 makes "from" -200, and "to" is the resting place.
    const struct {
        const char *layout, *member, *json;
    } cases[] = {
        {R"("column": [{"text": "labelCount"}])", "labelCount", R"("Sheet/labelCount:UILabel")"},
        {R"("column": [{"text": ["Tea", "차"]}, {"rest": true}])", "labelCount", R"("Sheet/Group/Group/labelCount:UILabel")"},
        {R"("row": [{"each": 2, "part": {"sprite": "white", "name": "cups"}}])", "cups", R"(["Sheet/cups","Sheet/cups 2"])"},
        {R"("column": [{"Entry": ["Tea", "차"], "group": "labelCount"}])", "labelCount", R"("Sheet/Group/labelCount:UILabel")"},
        {R"("row": [{"button": "Pour"}])", "OnClick", R"([":UIKettlePopup.Pour"])"},
        {R"("row": [{"button": "HeroView", "says": ["Heroes", "영웅"]}])", "way", R"("HeroView")"},
        {R"("row": [{"button": "Close"}])", "sound", "105"},  // ClickClose
        {R"("row": [{"sprite": "white", "unless": "switcherIsFull"}])", "switcherIsFull",
         R"({"configs":[{"op":"OnFalse","target":"Sheet/Sprite"}]})"},
        {R"("row": [{"button": "Pour", "amber": {"unless": "switcherIsFull"}}])", "switcherIsFull",
         R"({"configs":[{"op":"OnTrue","target":"Sheet/Group/Pour"},{"op":"OnFalse","target":"Sheet/Group/Group/Pour"}]})"},
        // Either of them is enough to hide it: each has a group of its own.
        {R"("row": [{"sprite": "white", "unless": ["size=Small", "size=Big"]}])", "size",
         R"({"configs":[{"op":"OnNotEqual","target":"Sheet/Group","value":"Small"},{"op":"OnNotEqual","target":"Sheet/Group/Sprite","value":"Big"}]})"},
        {R"("row": [{"panel": "kettle", "row": [{"text": "labelOwner"}]}])", "labelOwner", R"("Sheet/kettle/labelOwner:UILabel")"},
        {R"("row": [{"panel": "kettle", "row": [{"text": "{Litres} of {Name}"}]}])", "labelFormatters",
         R"([{"fmt":"{0} of {1}","args":["Litres","Name"],"label":"Sheet/kettle/Litres","condition":"Always"}])"},
        {R"("row": [{"panel": "kettle", "row": [{"text": {"IsHot": "{Litres}", "Always": "{Name}"}}]}])", "labelFormatters",
         R"([{"fmt":"{0}","args":["Name"],"label":"Sheet/kettle/Text","condition":"Always"},{"fmt":"{0}","args":["Litres"],"label":"Sheet/kettle/Text","condition":"IsHot"}])"},
        {R"("row": [{"panel": "kettle", "row": [{"sprite": "white", "when": "IsHot"}]}])", "switchers",
         R"([{"condition":"IsHot","targets":["Sheet/kettle/Sprite"],"actives":[true]}])"},
        {R"("row": [{"list": "kettles", "entry": "KettleRow", "calls": "Choose"}])", "contElemPrefab", R"("ui/panel/KettleRow")"},
        {R"("row": [{"list": "kettles", "entry": {"width": 90, "height": 30, "row": [{"text": "{Name}"}]}}])", "contElemPrefab",
         R"("ui/entry/Kettle.kettles")"},
        {R"("column": [{"tabs": "tea", "keys": {"Black": ["Black", "홍차"]}}, {"sprite": "white", "page": "Black"}])", "tabConfigs",
         R"([{"type":"Black","gameObject":"Sheet/tea/Black","context":"Sheet/Sprite","stateOn":"Sheet/tea/Black/On","stateOff":"Sheet/tea/Black/Off"}])"},
        {R"("column": [{"tabs": "size", "calls": "Resize", "keys": {"Big": ["Big", "큰"]}}])", "size",
         R"({"configs":[{"op":"OnNotEqual","target":"Sheet/size/Big/Off","value":"Big"},{"op":"OnEqual","target":"Sheet/size/Big/On","value":"Big"}]})"},
        {R"("column": [{"tabs": "size", "calls": "Resize", "keys": {"Big": ["Big", "큰"]}}])", "OnClick", R"([":UIKettlePopup.Resize"])"},
        {R"("column": [{"scroll": true, "name": "steam", "column": []}])", "steam", R"("Sheet/steam/View:UIScrollView")"},
        {R"("row": [{"sprite": "white", "name": "Flame", "with": {"UISlide": {"target": "Flame"}}}])", "target", R"("Sheet/Flame")"},
        {R"("stack": [{"sprite": "white", "at": [0, 0, 100, 100], "with": {"UISlide": {"from": [-50, 0, 0]}}}])", "from",
         "[-200.0,100.0,0.0]"},
        {R"("stack": [{"sprite": "white", "at": [0, 0, 100, 100], "with": {"UISlide": {"from": [-50, 0, 0]}}}])", "to",
         "[-150.0,100.0,0.0]"},
    };
    for (const auto& one : cases) {
        const Compiled compiled = Compile(one.layout);
        EXPECT_EQ(compiled.Faults(), "") << one.layout;
        std::string json = compiled.all.templates.at("ui/popup/KettlePopup");
        // Indentation goes with the line breaks and the pairs of spaces, while the single space
        // after a colon or in a name such as "Sheet/cups 2" stays for the search below.
        std::erase_if(json, [](char c) { return c == '\n'; });
        for (size_t at; (at = json.find("  ")) != json.npos;) json.erase(at, 2);
        EXPECT_NE(json.find("\"" + std::string(one.member) + "\": " + one.json), json.npos) << one.layout << "\n" << json;
    }
}

// "chosen" is not one of the ConditionType names. The sprite becomes the "mark" of the entry
// instead, and the template must not hold an inactive state that would compete with the toggle.
TEST(Layouts, TheMarkOfAChosenEntryIsLeftToItsToggle) {
    const Compiled compiled = Compile(
        R"("row": [{"list": "kettles", "entry": {"width": 90, "height": 30, "row": [{"text": "{Name}"}, {"sprite": "white", "when": "chosen"}]}}])");
    EXPECT_EQ(compiled.Faults(), "");
    const std::string& entry = compiled.all.templates.at("ui/entry/Kettle.kettles");
    EXPECT_NE(entry.find(R"("mark": "Sprite")"), entry.npos) << entry;
    EXPECT_EQ(entry.find(R"("active": false)"), entry.npos) << entry;
}

TEST(Layouts, FaultsNameTheirLineAndTheNearestKnownWord) {
    const std::pair<const char*, const char*> cases[] = {
        {"\"row\": [\n{\"text\": \"labelCuont\"}]",
         "Kettle:2: \"labelCuont\" is no member of UIKettlePopup, and no key of a text: did you mean \"labelCount\"?"},
        {R"("row": [{"buton": "Pour"}])", "nothing says what this part is: did you mean \"button\"?"},
        {R"("row": [{"button": "Pour", "sings": "star"}])", "\"button\" knows no \"sings\": did you mean \"sign\"?"},
        {R"("row": [{"round": "Pour", "sign": "star", "says": "ui.kettle.por"}])", "there is no text \"ui.kettle.por\""},
        {R"("row": [{"button": "Poor"}])", "nothing here has a method \"Poor\": did you mean \"Pour\"?"},
        {R"("row": [{"button": "Pour", "when": "switcherIsFul"}])", "did you mean \"switcherIsFull\"?"},
        {R"("row": [{"Marked": "labelCount", "color": "good"}])", "\"Marked\" knows no \"color\", only sign"},
        {R"("row": [{"panel": "kettle", "row": [{"text": "{Liters}"}]}])",
         "UIKettleInfo gives no value \"Liters\": did you mean \"Litres\"?"},
        {R"("row": [{"width": 60, "column": [{"text": ["Quite a long word", "긴 말"], "lines": 1}]}])", "doesn't fit into 60 by 28"},
        {R"("row": [{"sprite": "white", "size": 300}, {"sprite": "white", "size": 120}])",
         "what stands in this row needs 430, and there are 400"},
        {R"("row": [{"button": "Pour", "when": ["size=Small", "switcherIsFull"]}])",
         "one switcher shows a part: put what \"switcherIsFull\" says around it"},
        {R"("row": [{"button": "Pour", "lit": "switcherIsFull", "row": [{"text": "labelCount"}]}])",
         "\"labelCount\" stands here twice, and the class reaches the last one alone"},
        {R"("stack": [{"text": "labelCount", "lines": 2, "at": [0, 0, 300, 30]}])", "2 lines need 42, and there are 30"},
        {R"("stack": [{"list": "kettles", "entry": {"width": 320, "height": 40, "stack": []}, "at": [0, 0, 300, 200]}])",
         "its entries are 320 wide, and there are 300"},
        {R"("stack": [{"list": "kettles", "entry": {"width": 140, "height": 40, "stack": []}, "columns": 2, "gap": 40, "at": [0, 0, 300, 200]}])",
         "its entries are 320 wide, and there are 300"},
    };
    // The expected words need only occur among the faults. The second Compile runs on failure
    // alone, since the message is not evaluated otherwise.
    for (const auto& [layout, fault] : cases)
        EXPECT_NE(Compile(layout).Faults().find(fault), std::string::npos) << layout << "\n" << Compile(layout).Faults();
}
