/*
 * Runs the content checkers over the real sources and over small faulty ones, and compares the
 * faults they report with the expected ones. CheckTest builds a scratch source folder, a test
 * writes its own JSON into it, and Check then picks one checker by name and runs it there.
 * PlayTest links the real sources into a folder of its own instead, with a single play in place of
 * theirs. Two component classes exist only here, so that templates can name members and handlers
 * known to the tests. Paths to the real sources are relative, so the working directory must hold
 * "content".
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "tools/content/Command.h"
#include "tools/content/play/Plays.h"
#include "ui/UIInfo.h"

using namespace engine;

namespace {

// The cases below connect its Counted event, which carries an int32_t, to its handlers by name.
// OnNothing takes no argument and still fits; OnWords wants a String and doesn't.
class UILinkInfo : public game::UIInfo<game::String> {
    COMPONENT(UILinkInfo, game::UIInfo<game::String>)
public:
    void OnWords(const String&) {}
    void OnNothing() {}
    Event<int32_t> Counted;
};
MEMBERS(UILinkInfo, Counted)
METHODS(UILinkInfo, OnWords, OnNothing)

class UIPartsPage : public Component {
    COMPONENT(UIPartsPage, Component)
public:
    // The parts of a row are checked under the name UIPartsPage.Row, apart from the page's own. A
    // row may leave out note, but not sign.
    struct Row {
        Ref<GameObject> sign, note;
        static const RecordType Type;
    };

private:
    Ref<GameObject> heading, hint;
    List<Row> rows;
};
RECORD_IN(UIPartsPage, Row, sign, note)
MEMBERS(UIPartsPage, heading, hint, rows)
MAY_LACK(UIPartsPage, hint)
MAY_LACK(UIPartsPage.Row, note)

std::vector<std::string> Check(const char* name, const std::string& source) {
    // A name that no checker has gives one fault instead of an empty list, so a test that expects
    // no faults fails on a misspelt name.
    for (const content::Checker* checker : content::Checker::All())
        if (std::string_view(checker->name) == name) return checker->run(source);
    return {"no such checker"};
}

/// Sources with a theme and what a test adds.
class CheckTest : public testing::Test {
protected:
    CheckTest() {
        std::filesystem::create_directories(folder / "template");
        std::filesystem::create_directories(folder / "look");
        std::filesystem::create_directories(folder / "data");
        for (const char* table : {"look/theme.json", "look/signs.json"})
            std::filesystem::copy_file(std::string("content/") + table, folder / table);
        // Each stream is a temporary that closes at the end of its statement, so the text is
        // written out before a checker reads it. The same holds for the files that the tests
        // write.
        for (const char* table : {"look/places.json", "look/props.json", "data/ArenaBalanceData.json"})
            std::ofstream(folder / table) << "{}";
    }
    // Runs after a failed ASSERT as well, since that only returns from the test's body.
    ~CheckTest() override { std::filesystem::remove_all(folder); }
    // Initialised before the constructor's body, which already writes into it. The process id
    // keeps test processes that run side by side apart; within one process, each test removes the
    // folder before the next makes it anew.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("check-" + std::to_string(getpid()));
};

}  // namespace

TEST(Sources, HaveNoFaults) {
    // ADD_FAILURE doesn't end the test, so one run lists the faults of every checker.
    for (const content::Checker* checker : content::Checker::All())
        for (const std::string& fault : checker->run("content")) ADD_FAILURE() << checker->name << ": " << fault;
}

TEST_F(CheckTest, NamesWhatIsWrongInATemplate) {
    // Each case is the inside of a components list, which may hold more than one component, and a
    // part of the fault it must cause. An empty fault means that there must be none.
    const struct {
        const char *components, *fault;
    } cases[] = {
        {R"({"type": "UILabel", "text": "[$ItemLevel]fine"})", ""},
        {R"({"type": "UIGhost"})", "no component class \"UIGhost\""},
        {R"({"type": "UILabel", "colour": 1})", "component UILabel has no member \"colour\""},
        {R"({"type": "UILabel", "color": "reddish"})", "expected a colour"},
        {R"({"type": "UILabel", "width": "wide"})", "expected a whole number"},
        {R"({"type": "UILabel", "text": "[$Reddish]words"})", "no colour \"Reddish\""},
        {R"({"type": "UISprite", "sprite": "sign-map-large"})", ""},
        {R"({"type": "UISprite", "sprite": "sign-mapp"})", "no sign \"mapp\": did you mean \"map\"?"},
        {R"({"type": "UILinkInfo", "Counted": ":UILinkInfo.OnNothing"})", ""},
        {R"({"type": "UILinkInfo", "Counted": ":UILinkInfo.OnNobody"})", "expected the name of something that exists and fits"},
        {R"({"type": "UILinkInfo", "Counted": ":UILinkInfo.OnWords"})", "expected the name of something that exists and fits"},
        {R"({"type": "UILabel"}, {"type": "UILinkInfo", "chains": [":UILabel"]})", "expected the name of something that exists and fits"},
        {R"({"type": "UILinkInfo", "chains": ["Next"]})", ""},
        {R"({"type": "UILinkInfo", "chains": ["Round"]})", "its chain never ends: Bad:UILinkInfo -> Round:UILinkInfo -> Bad:UILinkInfo"},
    };
    // The files are named 100.json, 101.json and so on in the order of the cases, while the object
    // in each is named Bad. Faults begin with the file's name, so the number leads from a fault
    // back to its case.
    int number = 100;
    // Every file gets a child Next, whose chain ends there. Only the case that mentions Round gets
    // a child of that name too, whose own chain leads back to the UILinkInfo of Bad and closes the
    // circle.
    for (const auto& c : cases)
        std::ofstream(folder / "template" / (std::to_string(number++) + ".json"))
            << R"({"name": "Bad", "components": [)" << c.components
            << R"(], "children": [{"name": "Next", "components": [{"type": "UILinkInfo"}]})"
            << (std::strstr(c.components, "Round")
                    ? R"(, {"name": "Round", "components": [{"type": "UILinkInfo", "chains": [":UILinkInfo"]}]})"
                    : "")
            << "]}";
    std::ofstream(folder / "template/Self.json") << R"({"name": "Self", "children": [{"template": "Self"}]})";
    const std::vector<std::string> faults = Check("templates", folder.string());
    // Joins the faults of one file, each on its own line. The colon belongs to the prefix, so a
    // file whose name merely begins alike isn't counted.
    const auto of = [&](const std::string& name) {
        std::string found;
        for (const std::string& fault : faults)
            if (fault.starts_with(name + ": ")) found += fault + "\n";
        return found;
    };
    // Counts again from the same start. Both loops must go through the cases in the same order, or
    // faults are held against the wrong case.
    number = 100;
    for (const auto& c : cases) {
        const std::string found = of(std::to_string(number++));
        if (*c.fault) EXPECT_NE(found.find(c.fault), found.npos) << c.components << "\n" << found;
        else EXPECT_EQ(found, "") << c.components;
    }
    // Compared whole, so a second fault about the same template would fail here.
    EXPECT_EQ(of("Self"), "Self: object: the template \"Self\" holds itself\n");
}

TEST_F(CheckTest, NamesAPartThatATemplateForgets) {
    // The parts follow the type and a comma, so they must hold at least one member for the JSON to
    // be valid.
    const auto write = [this](const char* name, const char* parts) {
        std::ofstream(folder / "template" / (std::string(name) + ".json"))
            << R"({"name": "Page", "components": [{"type": "UIPartsPage", )" << parts << "}]}";
    };
    // Whole writes each member and NoHint leaves out only what MAY_LACK allows, so neither is at
    // fault. NoHeading lacks heading, and the second of its rows lacks sign: two faults.
    write("Whole", R"("heading": "", "hint": "", "rows": [{"sign": "", "note": ""}])");
    write("NoHint", R"("heading": "", "rows": [{"sign": ""}])");
    write("NoHeading", R"("rows": [{"sign": ""}, {"note": ""}])");
    const std::vector<std::string> expected = {
        "NoHeading: no UIPartsPage.heading, which others have: show it, or let the class say MAY_LACK(UIPartsPage, heading)",
        "NoHeading: no UIPartsPage.Row.sign, which others have: show it, or let the class say MAY_LACK(UIPartsPage.Row, sign)"};
    std::vector<std::string> faults = Check("templates", folder.string());
    std::erase_if(faults,
                  [](const std::string& fault) { return fault.find("UIPartsPage") == fault.npos; });  // scenes miss the game's templates
    EXPECT_EQ(faults, expected);
}

TEST_F(CheckTest, NamesSoundsThatNobodyMakes) {
    const auto write = [this](const char* file, const char* text) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file) << text;
    };
    // With two takes, battle_drum_2 is a sound and battle_drum_3 is not. The "_" entry under ui
    // holds words and isn't reported.
    write("sound/sounds.json",
          R"({"sounds": {"kit_drum": {}, "battle_drum": {"takes": 2}}, "ui": {"_": "words", "ui_click": "ClickMain"}})");
    // A tune is asked for with bgm_ before its name. So camp answers for bgm_camp, while
    // Adventure_1's yard finds no tune and is reported as bgm_yard.
    write("sound/music.json", R"({"tunes": {"camp": {}}, "table": {"camp": "CampView", "yard": "Adventure_1"}})");
    // The clips stand in JSON that is itself text inside a string, behind "hit@", so the checker
    // has to look into the string to find them.
    write("actiondata/drummer.json", R"({"value": "hit@{\"clips\":[{\"name\":\"kit_drum\"},{\"name\":\"battle_drum\"}]}"})");
    write("template/Logo.json", R"(["battle_drum_2", "battle_drum_3", "bgm_camp", "battle/Yard"])");
    const std::vector<std::string> expected = {
        "actiondata/drummer.json: there is no sound \"kit_drum\"", "template/Logo.json: there is no sound \"battle_drum_3\"",
        "sound/sounds.json: ui: there is no sound \"ui_click\"", "sound/music.json: table: there is no sound \"bgm_yard\""};
    EXPECT_EQ(Check("sounds", folder.string()), expected);
}

TEST_F(CheckTest, NamesAStepOfAProductThatIsntInItsPlace) {
    std::ofstream(folder / "data/GotchaBalanceData.json") << "{}";
    // The rewards of walk say 0 and 1, their places. The first of climb leaves idx out, which
    // raises no fault; the second says 2 at place 1, which does.
    std::ofstream(folder / "data/ItemBalanceData.json") << R"({"cashShopProductDatas": [
        {"productId": "walk", "growRewards": [{"idx": 0}, {"idx": 1}]}, {"productId": "climb", "growRewards": [{}, {"idx": 2}]}]})";
    EXPECT_EQ(
        Check("market", folder.string()),
        std::vector<std::string>{"data/ItemBalanceData.json: product climb: growRewards[1] has \"idx\": 2, which must be its place in the "
                                 "list"});
}

/// The game's own sources, with this play alone.
class PlayTest : public CheckTest {
protected:
    // Takes the steps that go between the brackets of the play's list and returns the folder to
    // check. Call it once in a test: a second call would throw on the links that are already
    // there.
    std::string Write(const char* play) {
        namespace fs = std::filesystem;
        const fs::path own = folder / "own";
        fs::create_directories(own / "play");
        // The links need absolute targets, since a relative one would be resolved from the link's
        // own folder. When the fixture removes its folder, the links go and what they lead to
        // stays.
        for (const auto& part : fs::directory_iterator("content"))
            if (part.path().filename() != "play") fs::create_symlink(fs::absolute(part.path()), own / part.path().filename());
        std::ofstream(own / "play/Two.json") << R"({"place": "camp", "tune": "camp", "title": ["Two", "둘"],
            "cast": {"dovan": ["dovan", -1, 0.5], "tallo": ["tallo", 1, 0.5]}, "company": ["tallo"], "play": [)"
                                             << play << "]}";
        return own.string();
    }
};

TEST_F(PlayTest, NobodySaysWhatAnotherWouldSay) {
    const auto faults = Check("plays", Write(R"(["see", "dovan tallo"], ["dovan", "One.", "하나."], ["tallo", "Two.", "둘."])"));
    // dovan speaks too but isn't in the company, so tallo's line is the one fault. ASSERT stops
    // the test here if the list is empty, before faults[0] is read.
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(faults[0].find("tallo speaks, and may be somebody else"), std::string::npos) << faults[0];
}

TEST_F(PlayTest, ItsLastPictureIsSeen) {
    std::vector<std::string> faults;
    const auto plays = content::ReadPlays(Write(R"(["see", "dovan tallo"], ["wait"], ["see", "tallo"], ["wait"])"), faults);
    // Checked before the play is used, because at() throws if nothing was read under that name.
    ASSERT_EQ(faults, std::vector<std::string>());
    const Ptr<const Json> scene = Json::Parse(plays.at("Two").Scene());
    EXPECT_FLOAT_EQ((*scene)["roots"][0]["components"][0]["length"].Float(), 2.4f);  // twice as long as one breathes
}

TEST_F(CheckTest, NamesALessonThatNobodyCouldFinish) {
    std::filesystem::create_directories(folder / "lesson");
    std::ofstream(folder / "lesson/Unlock_Meal.json")
        << R"({"steps": [{"does": [{"actionType": "WaitForEvent", "reqEventType": "EnterView", "reqEventVar": "BattleView"}]}]})";
    const auto faults = Check("lessons", folder.string());
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(faults[0].find("lets none through"), std::string::npos) << faults[0];
}

/// Whoever left as the quest was completed never had its gift.
TEST_F(CheckTest, NamesAGiftThatCanBeMissedForGood) {
    std::filesystem::create_directories(folder / "lesson");
    // The extra text goes into the startOn list behind its first condition, so it must begin with
    // a comma. Each call overwrites the same lesson, so the second check sees only the second
    // version.
    const auto faultsOf = [this](const std::string& more) {
        std::ofstream(folder / "lesson/Get_Claire_Chap1.json") << R"({"startOn": [{"condType": "OnCompleteQuest", "condVar": "Q"})" + more +
                                                                      R"(], "cond": {"actionType": "Empty"},)" +
                                                                      R"( "steps": [{"aside": ["Here.", "받아요."], "gives": 7062}]})";
        return Check("lessons", folder.string());
    };
    const auto faults = faultsOf("");
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_NE(faults[0].find("only moment"), std::string::npos) << faults[0];
    // With entering AdventureView as a second way to start, the lesson no longer hangs on the
    // quest's completion, and there is no fault.
    EXPECT_EQ(faultsOf(R"(, {"condType": "OnEnterView", "condVar": "AdventureView"})"), std::vector<std::string>());
}

TEST_F(CheckTest, NamesWhatNoLayoutTakes) {
    std::filesystem::create_directories(folder / "layout");
    std::ofstream(folder / "template/Answer.json")
        << R"({"name": "Answer", "components": [{"type": "UIMessagePopup", "labelMessage": "Words"}], "children": [{"name": "Words", "components": [{"type": "UILabel"}]}]})";
    // A reason stands on a line of its own, and below it, indented, a class with its members that
    // no layout takes.
    std::ofstream(folder / "layout/unsaid.txt") << "Because\n    UIMessagePopup: labelMessage\n";
    const auto faults = Check("unsaid", folder.string());
    const auto names = [&faults](const char* what) {
        return std::ranges::any_of(faults, [what](const std::string& fault) { return fault.find(what) != fault.npos; });
    };
    // labelMessage is listed as unsaid and yet set in the template above, so its entry is out of
    // date. It must be named for that, and not also as something that no layout takes.
    EXPECT_TRUE(names("UIMessagePopup.labelMessage is taken by now"));
    EXPECT_TRUE(names("no layout takes UIPopupBase."));
    EXPECT_FALSE(names("no layout takes UIMessagePopup.labelMessage"));
}
