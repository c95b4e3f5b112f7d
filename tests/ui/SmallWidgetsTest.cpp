/*
 * Drives single UI widgets without a picture and reads back what a player would see or hear. A
 * fixture test writes a small JSON template, instantiates it under the scene's root and lets time
 * pass with Frames, at 0.05 seconds a frame, so 20 frames are a second. Input comes as events
 * through the application or straight into a collider. Labels, positions, alphas and counters in
 * callbacks are then compared. Tests that replace static hooks or the server clock put them back
 * at their end, since these outlast the fixture; the plain TESTs need no scene.
 */
#include <cmath>

#include "GameFixture.h"
#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/tables/ColorTable.h"
#include "data/tables/SoundTables.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIToggle.h"
#include "screens/menu/UIButtonSoundClip.h"
#include "ui/UIAnimatedSlider.h"
#include "ui/UIButtonVantorEvent.h"
#include "ui/UIDialogue.h"
#include "ui/UIFollowTarget.h"
#include "ui/UIHeldClicks.h"
#include "ui/UILabelColor.h"
#include "ui/UILabelFormatter.h"
#include "ui/UINpcSpeech.h"
#include "ui/UINumberCounter.h"
#include "ui/UIPlanTimeRangeList.h"
#include "ui/UIProgressBarFiller.h"
#include "ui/UIQuietPlace.h"
#include "ui/UIScrollingText.h"
#include "ui/UISignedCaption.h"
#include "ui/UISlide.h"
#include "ui/UIWordsPlate.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {
namespace {

// The base class has already installed the template loader when this constructor runs, so widgets
// and scene can come from texts in `templates`.
class SmallWidgetsTest : public GameFixture {
protected:
    SmallWidgetsTest() {
        // The text has to be there before Open, which loads "scene/S" by that name and runs one
        // frame; the root can be looked up after that.
        templates["scene/S"] = R"({"roots":[{"name":"Root","layer":8,"components":[{"type":"UIRoot"}]},
            {"name":"Camera","components":[{"type":"UICamera"}]}]})";
        Open("S");
        root = world.FindObject("Root");
    }
    // Instantiates a template whose first component is a T and returns that component, which lives
    // on in the world. `values` goes in right behind the type's name and so begins with a comma.
    // Make itself adds the last closing brace, so `values` may close the first component and leave
    // another open: `,"a":1},{"type":"UIWidget","width":400` gives two components. `children` is
    // the inside of the children's array.
    template <class T>
    T& Make(const std::string& values, const std::string& children = "") {
        templates["ui/It"] = R"({"name":"It","layer":8,"components":[{"type":")" + std::string(T::StaticType().name) + "\"" + values +
                             R"(}],"children":[)" + children + "]}";
        const auto made = Template::Read(Json::Parse(templates["ui/It"].View()), "ui/It");
        // A misspelt field or type that the reader reports fails the test here with its place, yet
        // the test runs on.
        for (const auto& problem : made->Problems()) ADD_FAILURE() << problem.where << " " << problem.what;
        return *made->Instantiate(world, root).Get<T>();
    }
    World& world = app.GetWorld();
    GameObject* root = nullptr;
};

}  // namespace

TEST_F(SmallWidgetsTest, ANoticeMakesWayForButtonsAndHeadingsButNotForTheSceneBehindThem) {
    // As large as the window, 1280 by 720, it stands for the scene behind. If the notice counted
    // it as a button, no place would ever be free.
    Make<UICollider>(R"(,"size":[1280,720])");
    const auto button = [this](float x, float y) {
        GameObject& object = Make<UICollider>(R"(,"size":[60,30])").Object();
        object.SetLocalPosition({x, y, 0});
        return Ref<GameObject>(&object);
    };
    // Places are given as left and upper edge from the window's upper left corner, while positions
    // count from its middle with y upwards. The notice is 60 high, so at y 330 its upper edge is
    // at 360 - 330 - 30 = 0.
    const auto& notice = Make<UIQuietPlace>(
        R"(,"places":[[240,0],[240,100],[240,300]]},{"type":"UIWidget","width":400,"height":60},{"type":"UICollider")");  // it leads
                                                                                                                          // somewhere
    const auto top = [&] {  // of the notice, from the window's upper edge
        Frames(12);
        return std::lround(360 - notice.Object().LocalPosition().y - 30);
    };
    EXPECT_EQ(top(), 0);
    // The first button covers y 335 to 305 and meets the place at 0, which covers 360 to 300. The
    // second covers 225 to 195 and meets the place at 100, which covers 260 to 200. The place at
    // 300 is left.
    const Ref<GameObject> first = button(-370, 320), second = button(0, 210);  // both lie there by half
    EXPECT_EQ(top(), 300);
    second->Destroy();
    EXPECT_EQ(top(), 300) << "who reads it isn't made to look elsewhere without need";
    // Switched off for a frame and on again, the notice chooses its place anew; while it is shown,
    // a better place becoming free doesn't move it.
    const auto comesAgain = [&] {
        notice.Object().SetActive(false);
        Frames(1);
        notice.Object().SetActive(true);
    };
    comesAgain();
    EXPECT_EQ(top(), 100);
    first->Destroy();
    comesAgain();
    EXPECT_EQ(top(), 0);
    // Left edge 240, plus half the notice's width, minus half the window's: -200.
    EXPECT_EQ(std::lround(notice.Object().LocalPosition().x), 240 + 200 - 640);
    Make<UILabel>(R"(,"text":"Your rank","fontSize":24)").Object().SetLocalPosition({0, 330, 0});
    EXPECT_EQ(top(), 100);  // nor does it lie on a heading
    // Now the heading holds the place at 0, these buttons those at 100 and 300: the second covers
    // y 45 to 15, and the last place 60 to 0. With none free the notice goes to the bottom, 16
    // units above the window's lower edge.
    button(0, 210);
    button(0, 30);
    comesAgain();
    EXPECT_EQ(top(), 720 - 16 - 60) << "a page may be crowded wherever it usually lies";
}

TEST_F(SmallWidgetsTest, ANoticeStaysWhereItIsReadWhenAnEarlierOneGoes) {
    constexpr const char* Notice = R"(,"places":[[240,0],[240,100]]},{"type":"UIWidget","width":400,"height":60)";
    // Both have the same places to choose from, so the later one has to give way to the earlier
    // and stands lower. When the first place becomes free, it must not jump there under the
    // reader's eyes; hence the exact comparison at the end.
    GameObject &earlier = Make<UIQuietPlace>(Notice).Object(), &later = Make<UIQuietPlace>(Notice).Object();
    Frames(12);
    const float place = later.LocalPosition().y;
    EXPECT_LT(place, earlier.LocalPosition().y);
    earlier.Destroy();
    Frames(12);
    EXPECT_EQ(later.LocalPosition().y, place);
}

TEST_F(SmallWidgetsTest, WhatIsSaidInPassingCoversNoTitleAndMayBeMissed) {
    // With `mayBeMissed` there is no falling back to the bottom of the window: when all places are
    // taken, the notice goes far above the upper edge, which makes `top` strongly negative.
    const auto& notice = Make<UIQuietPlace>(
        R"(,"isInPassing":true,"mayBeMissed":true,"places":[[240,0],[240,100]]},{"type":"UIWidget","width":400,"height":60)");
    const auto top = [&] {
        Frames(12);
        return std::lround(360 - notice.Object().LocalPosition().y - 30);
    };
    Make<UILabel>(R"(,"text":"Workshop","fontSize":40,"width":300,"height":50)").Object().SetLocalPosition({0, 330, 0});
    EXPECT_EQ(top(), 100);
    // The first title covers the place at 0, this one with y 255 to 205 the place at 100. The
    // notice leaves at once, without being switched off and on, and returns once the title is
    // destroyed.
    const Ref<GameObject> more(&Make<UILabel>(R"(,"text":"Yard","fontSize":40,"width":300,"height":50)").Object());
    more->SetLocalPosition({0, 230, 0});
    EXPECT_LT(top(), -1000) << "it isn't seen";
    more->Destroy();
    EXPECT_EQ(top(), 100);
    Make<UICollider>(R"(,"size":[60,30])").Object().SetLocalPosition({0, 210, 0});
    EXPECT_LT(top(), -1000) << "whoever is about to press a button can do without it";
}

TEST_F(SmallWidgetsTest, ACounterStopsAfterEachStretchUntilItMayGoOn) {
    // The second stretch names neither start nor duration and so shows its end as soon as it is
    // reached.
    auto& counter = Make<UINumberCounter>(
        R"(,"label":"Text","progressBar":"Bar","sequences":[{"start":0,"end":100,"max":200,"format":"{0}/{1}","duration":1},
        {"end":7,"max":7,"format":"{0}"}])",
        R"({"name":"Text","components":[{"type":"UILabel"}]},{"name":"Bar","components":[{"type":"UIProgressBar"}]})");
    const auto shown = [&] { return std::string(counter.label->Text()); };
    Func<void()> goOn;
    std::string told;
    // The callback gets the index of the finished stretch and a function that starts the next.
    // Keeping that function instead of calling it holds the counter where it is.
    counter.Play([&](int index, Func<void()> next) {
        told += std::to_string(index);
        goOn = std::move(next);
    });
    // Play itself already counts one frame: 0.05 of the way to 100 is 5. Ten more frames make 11 *
    // 5 = 55, and the bar shows 55 / 200 = 0.275.
    EXPECT_EQ(shown(), "5/200");  // a frame has 0.05 seconds
    Frames(10);
    EXPECT_EQ(shown(), "55/200");
    EXPECT_NEAR(counter.progressBar->Value(), 0.275f, 1e-4f);
    // Far more time than the stretch needs: the number must stop at 100 and the callback must have
    // come once.
    Frames(30);
    EXPECT_EQ(shown(), "100/200");
    EXPECT_EQ(told, "0");
    goOn();
    Frames(1);
    EXPECT_EQ(shown(), "7");
    EXPECT_EQ(told, "01");
}

TEST_F(SmallWidgetsTest, AGaugeGoesOnceOverItsEndForNewLevels) {
    auto& filler = Make<UIProgressBarFiller>(R"(,"bar":"Bar")", R"({"name":"Bar","components":[{"type":"UIProgressBar"}]})");
    const UIProgressBar& bar = *filler.Object().Children()[0]->Get<UIProgressBar>();
    // With the last argument true the bar stands at its value at once, without a frame in between.
    filler.Fill(0.5f, UIProgressBarFiller::FillType::None, true);
    EXPECT_EQ(bar.Value(), 0.5f);
    int sweeps = 0, ends = 0;
    // Two levels are gained, but the bar runs over its end once and then stops at 100 / 400 =
    // 0.25. `sweeps` counts the updates with a value of exactly 1, so the full bar has to be
    // reported once and not be skipped by a long frame.
    filler.Fill({.maxExp = 400, .newExp = 100, .newLevel = 5, .oldLevel = 3, .maxLevel = 60})
        .OnUpdated([&](float value) {
        sweeps += value == 1;
    }).OnComplete([&] { ++ends; });
    Frames(20);  // a second
    EXPECT_EQ(bar.Value(), 0.25f);
    EXPECT_EQ(sweeps, 1);
    EXPECT_EQ(ends, 1);
    // At the highest level there may be nothing left to gain: 0 of 0 must give an empty bar and no
    // division by zero.
    filler.Fill({.maxExp = 0, .newExp = 0, .newLevel = 5, .oldLevel = 5, .maxLevel = 60});
    Frames(20);
    EXPECT_EQ(bar.Value(), 0) << "nothing of nothing";
    // A new level's long sweep is still on its way when the next jar is poured.
    filler.Fill({.maxExp = 400, .newExp = 40, .newLevel = 6, .oldLevel = 5, .maxLevel = 60});
    // After 0.1 seconds the first fill is still running. The second must replace it, or both would
    // write to the bar and the older could end last at 40 / 400 instead of 200 / 400.
    Frames(2);
    filler.Fill({.maxExp = 400, .newExp = 200, .newLevel = 6, .oldLevel = 6, .maxLevel = 60});
    Frames(20);
    EXPECT_EQ(bar.Value(), 0.5f) << "the last fill has the last word";
}

TEST_F(SmallWidgetsTest, ADialogueTypesParagraphsAndWaitsForTouchesBetweenThem) {
    auto& box = Make<UIDialogue>(R"(,"labelText":"Text","labelTalker":"Who","interval":0.05,"portraits":["Kew","Dovan"])",
                                 R"({"name":"Text","components":[{"type":"UILabel"}]},{"name":"Who","components":[{"type":"UILabel"}]},
                                    {"name":"Kew"},{"name":"Dovan"})");
    const auto shown = [&] { return std::string(world.FindObject("Text")->Get<UILabel>()->Text()); };
    // Down and up get a frame each, as from a real finger. The position is a fraction of the
    // window, here its middle.
    const auto touch = [&] {
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent event;
            event.kind = kind;
            event.position = {0.5f, 0.5f};
            app.Handle(event);
            Frames(1);
        }
    };
    int ends = 0;
    // The talker's tag finds the portrait "Kew" although it is written in capitals, and `<end>`
    // parts the paragraphs. The `<` in `a<b` opens no tag and has to be shown.
    box.Begin("<Talker:KEW>a<b [e2553f]c[-]<end>d", [&] { ++ends; });
    Frames(1);
    EXPECT_EQ(shown().substr(0, 1), "a");
    EXPECT_TRUE(world.FindObject("Kew")->IsActive());
    EXPECT_FALSE(box.Object().FindDeep("Dovan")->IsActive());
    touch();  // the rest at once
    EXPECT_EQ(shown(), "a<b [e2553f]c[-]") << "what is no tag is typed, and colours come whole";
    Frames(20);
    EXPECT_EQ(shown(), "a<b [e2553f]c[-]") << "it waits";
    // The same touch has two meanings: while letters are still coming it shows the whole
    // paragraph, afterwards it goes on to the next. The end is told after one more touch on the
    // last paragraph, not when that has been typed.
    touch();
    Frames(2);
    EXPECT_EQ(shown(), "d");
    EXPECT_EQ(ends, 0);
    touch();
    Frames(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(box.Object().IsActive());
}

TEST(UIGameResourceListSorter, WhatWasWonStandsBeforeWhatIsExtra) {
    const auto sum = [](GameResourceType type, GameResourceTag tag = GameResourceTag::None) {
        const auto made = GameResourceDataUtil::MakePointReward(type, 10);
        made->tag = int32_t(tag);
        return made;
    };
    const auto thing = std::make_shared<GameResourceData>();
    thing->type = int32_t(GameResourceType::Item);
    thing->item = std::make_shared<ItemSchema>();
    thing->item->type = 21;
    const auto extra = sum(GameResourceType::Gold, GameResourceTag::PerfectRank), gold = sum(GameResourceType::Gold),
               amber = sum(GameResourceType::Crystal), oil = sum(GameResourceType::Energy);
    // The bonus is gold too, but its tag puts it behind even the item; among the rest, gold comes
    // before crystals, energy and items.
    GameResources won{extra, thing, oil, amber, gold};
    UIGameResourceListSorter::ReportViewRewardSorter()(won);
    EXPECT_EQ(won, (GameResources{gold, amber, oil, thing, extra}));
}

TEST(UINumberCounterUtil, AnotherLevelSharesTheTimeByTheWay) {
    // The time is shared by the part of the bar that each stretch covers, not by points. From 80
    // to 100 of 100 is 0.2, from 0 to 30 of 200 is 0.15; of 7 seconds that gives 4 and 3.
    const auto up = UINumberCounterUtil::BuildLevelChangeSequences(3, 80, 100, 4, 30, 200, 1, "{0}", 7);
    ASSERT_EQ(up.size(), 2u);
    EXPECT_EQ(std::tie(up[0].start, up[0].end, up[1].start, up[1].end), std::make_tuple(80, 100, 0, 30));
    EXPECT_NEAR(up[0].duration, 4, 1e-5f);
    EXPECT_NEAR(up[1].duration, 3, 1e-5f);
    // Neither stretch has any way to go, so the parts add up to 0. Both durations must then be 0;
    // dividing by that sum would give NaN and fail the comparison.
    const auto still = UINumberCounterUtil::BuildLevelChangeSequences(3, 100, 100, 4, 0, 200, 0, "{0}", 7);
    EXPECT_EQ(still[0].duration + still[1].duration, 0);
}

TEST_F(SmallWidgetsTest, AGaugeJumpsOnceAndThenGlides) {
    auto& slider = Make<UIAnimatedSlider>(
        R"(,"mainSlider":"A","subSlider":"B")",
        R"({"name":"A","components":[{"type":"UIProgressBar"}]},{"name":"B","components":[{"type":"UIProgressBar"}]})");
    const auto at = [&](const char* name) { return slider.Object().Find(name)->Get<UIProgressBar>()->Value(); };
    // The first value is shown at once on both bars, since there is nothing to glide from. From
    // the second on, the main bar runs ahead and the other follows it.
    slider.SetValue(0.8f);
    EXPECT_EQ(at("A") + at("B"), 1.6f);
    slider.SetValue(0.2f);
    Frames(4);
    EXPECT_LT(at("A"), at("B"));  // what was lost still shows
    EXPECT_LT(at("B"), 0.8f);
    Frames(60);
    EXPECT_NEAR(at("A"), 0.2f, 1e-3f);
    EXPECT_NEAR(at("B"), 0.2f, 1e-3f);
}

TEST_F(SmallWidgetsTest, AHeldButtonRepeatsFasterWithTime) {
    // Waits end with a whole frame: 0.31 seconds take seven, 0.11 take three. In the first case
    // presses fall at frames 0, 7 and 14, thus 3 within 20 frames. The fifth comes at 28, and from
    // there ten more fit in by frame 58, which makes 15. In the second case one press never
    // reaches the count of 2 at which repeating would begin, and without settings nothing repeats
    // either.
    const struct {
        const char* values;
        int atOnce, afterOneSecond, afterThree;
    } cases[] = {
        {R"(,"intervalConfigs":[{"afterCnt":1,"interval":0.31},{"afterCnt":5,"interval":0.11}])", 1, 3, 15},
        {R"(,"intervalConfigs":[{"afterCnt":2,"interval":0.1}])", 1, 1, 1},
        {"", 1, 1, 1},
    };
    for (const auto& c : cases) {
        auto& button = Make<UIRepeatButtonVantorEvent>(c.values);
        int presses = 0, ends = 0;
        button.onPress.Add([&](GameObject&) { ++presses; });
        button.onPressEnd.Add([&](GameObject&) { ++ends; });
        Frames(1);
        UICollider& touched = *button.Object().Get<UICollider>();
        touched.Pressed(true);
        EXPECT_EQ(presses, c.atOnce) << c.values;
        Frames(20);
        EXPECT_EQ(presses, c.afterOneSecond) << c.values;
        Frames(40);
        // One press more or less is allowed, as the sum of many short waits depends on rounding.
        EXPECT_NEAR(presses, c.afterThree, 1) << c.values;
        const int before = presses;
        touched.Pressed(false);
        Frames(10);
        EXPECT_EQ(presses, before);
        EXPECT_EQ(ends, 1);
    }
}

TEST_F(SmallWidgetsTest, WhatCountsByOneCountsOnWhileItIsHeld) {
    auto& held = Make<UIHeldClicks>("");
    auto& button = held.Object().GetOrAdd<UIButton>();
    int clicks = 0;
    button.OnClick.Add([&] { ++clicks; });
    Frames(1);
    const auto touch = [this](InputEvent::Kind kind, Vec2 place = {0.5f, 0.5f}, int finger = 0) {
        InputEvent event;
        event.kind = kind;
        event.position = place;
        event.finger = finger;
        app.Handle(event);
    };
    // Half a second is enough to see whether the repetition is still alive, however fast it runs
    // at that time.
    const auto countsOn = [&, this] {
        const int before = clicks;
        Frames(10);
        return clicks > before;
    };
    touch(InputEvent::Kind::PointerDown);
    Frames(40);  // two seconds
    EXPECT_GT(clicks, 8);
    // Sliding off pauses the repetition without ending the touch: back on the button, the same
    // finger goes on without a new PointerDown.
    touch(InputEvent::Kind::PointerMove, {0.9f, 0.5f});
    EXPECT_FALSE(countsOn()) << "the finger has slid off";
    touch(InputEvent::Kind::PointerMove);
    EXPECT_TRUE(countsOn());
    touch(InputEvent::Kind::PointerUp);
    EXPECT_FALSE(countsOn());

    // Both fingers begin and end on the same button. A repetition begun by one must not survive
    // when both are gone.
    for (const int finger : {0, 1}) touch(InputEvent::Kind::PointerDown, {0.5f, 0.5f}, finger);
    Frames(40);
    for (const int finger : {0, 1}) touch(InputEvent::Kind::PointerUp, {0.5f, 0.5f}, finger);
    EXPECT_FALSE(countsOn()) << "two fingers had held it";

    // A tap with no frame in between gives exactly one click, so holding and releasing must not
    // both count.
    const int before = clicks;
    touch(InputEvent::Kind::PointerDown);
    touch(InputEvent::Kind::PointerUp);
    EXPECT_EQ(clicks, before + 1);
}

TEST_F(SmallWidgetsTest, WhatEndedARepetitionItselfRepeatsNoFasterTheNextTime) {
    auto& button = Make<UIRepeatButtonVantorEvent>(R"(,"intervalConfigs":[{"afterCnt":1,"interval":0.31}])");
    int presses = 0;
    // The repetition is stopped from within its own first press, before the call that started it
    // has returned.
    button.onPress.Add([&](GameObject&) {
        if (++presses == 1) button.StopPressEvent();
    });
    Frames(1);
    UICollider& touched = *button.Object().Get<UICollider>();
    // Down, up and down follow without a frame between them. The first hold gives one press; the
    // second gives one at once and two more after seven frames each. Anything left over from the
    // first would add to these.
    for (const bool down : {true, false, true}) touched.Pressed(down);
    Frames(20);
    EXPECT_EQ(presses, 1 + 3);
}

TEST_F(SmallWidgetsTest, WhoeverRestsInARepetitionGoesOnAsBeforeAfterwards) {
    auto& button = Make<UIRepeatButtonVantorEvent>(R"(,"intervalConfigs":[{"afterCnt":1,"interval":0.31}])");
    int presses = 0;
    button.onPress.Add([&](GameObject&) {
        // The rest is put in front of the next wait and doesn't change the interval: 0.31 + 1 +
        // 0.31 = 1.62. The fourth press is due 0.31 later, at 1.93, and the fifth not before 2.24,
        // so after 42 frames, or 2.1 seconds, there are four.
        if (++presses == 2) button.Rest(1);
    });
    Frames(1);
    button.Object().Get<UICollider>()->Pressed(true);
    Frames(28);  // 1.4 seconds: the third time is due after 1.62
    EXPECT_EQ(presses, 2);
    Frames(14);
    EXPECT_EQ(presses, 4);
}

TEST_F(SmallWidgetsTest, ASignStaysBesideItsCaptionInTheMiddle) {
    auto& caption = Make<UISignedCaption>(R"(,"sign":"Sign","width":200)", R"({"name":"Sign"})");
    UILabel& label = caption.Object().Add<UILabel>();
    for (const char* words : {"Go", "Go home", ""}) {
        label.SetText(words);
        Frames(1);
        // Half of what the words leave free of the width of 200: words 60 wide shift both by 70,
        // no words at all by 100. The tolerance of about a half leaves room for whole units.
        const float shift = (200 - label.PrintedSize().x) / 2;
        EXPECT_NEAR(caption.Object().LocalPosition().x, shift, 0.51f) << words;
        EXPECT_NEAR(caption.Object().Find("Sign")->LocalPosition().x, shift, 0.51f) << words;
    }
}

TEST_F(SmallWidgetsTest, APlateIsAsLargeAsTheWordsOnItWhereverTheyStand) {
    const GameObject& group = Make<UIWidget>("", R"({"name":"Plate","components":[{"type":"UISprite"},{"type":"UIWordsPlate"}]},
        {"name":"Words","components":[{"type":"UILabel","width":400,"height":30,"alignment":"Right"}]})")
                                  .Object();
    const UISprite& plate = *group.Find("Plate")->Get<UISprite>();
    UILabel& words = *group.Find("Words")->Get<UILabel>();
    // The label reaches from -200 to 200 and its words end at the right. Words 100 wide have their
    // middle at 150, and the plate, 10 wider at either side, covers 90 to 210.
    for (const char* said : {"No. 1", "No. 1 Borrowed Kettles"}) {
        words.SetText(said);
        Frames(1);
        const float printed = words.PrintedSize().x, middle = plate.Object().LocalPosition().x;
        EXPECT_NEAR(float(plate.Width()), printed + 20, 1.01f) << said;
        EXPECT_NEAR(middle, 200 - printed / 2, 0.51f) << said;  // at the right
        EXPECT_EQ(plate.Alpha(), 1) << said;
    }
    // The plate fades with its words, and without words it vanishes instead of staying as an empty
    // strip of 20.
    words.SetAlpha(0.4f);
    Frames(1);
    EXPECT_NEAR(plate.Alpha(), 0.4f, 0.01f);
    words.SetText("");
    Frames(1);
    EXPECT_EQ(plate.Alpha(), 0);
}

TEST_F(SmallWidgetsTest, WhatAButtonSaysStandsInItsMiddleHoweverLongItIs) {
    const GameObject& button =
        Make<UIMiddledButton>("", R"({"name":"Words","components":[{"type":"UILabel","width":200,"alignment":"Right"}]},
        {"name":"Price","position":[160,0,0],"components":[{"type":"UISprite","width":40,"height":40}]})")
            .Object();
    UILabel& words = *button.Find("Words")->Get<UILabel>();
    // The short word comes a second time because a shift added to the last one, instead of
    // reckoned anew, would drift away from the middle.
    for (const char* said : {"Hire", "Teach something", "Hire"}) {
        words.SetText(said);
        Frames(1);
        // Words and price count as one group: its left and right edge must lie equally far from
        // the button's middle, so their sum is 0.
        const float left = words.Object().LocalPosition().x + 100 - words.PrintedSize().x;  // of the words, which end where the label does
        const float right = button.Find("Price")->LocalPosition().x + 20;
        EXPECT_NEAR(left + right, 0, 1.01f) << said;
    }
}

TEST_F(SmallWidgetsTest, AnAmberButtonGlowsForWhoeverCanPayTheSumOnIt) {
    auto& face = Make<UISprite>(R"(,"sprite":"button-primary"},{"type":"UIButton")",
                                R"({"name":"Money","components":[{"type":"UISprite","sprite":"Item_Icon_Crystal"}]},
                                   {"name":"Sum","components":[{"type":"UILabel"},{"type":"UIPriceLabel"}]})");
    UILabel& sum = *face.Object().Find("Sum")->Get<UILabel>();
    const Color own = sum.GetColor();
    // The sum is read from the label's text, so the cases bring a thousands separator, colour tags
    // around the number and a word instead of one. Having exactly the price is enough, and "Free"
    // suits an empty purse.
    const struct {
        const char* price;
        int32_t purse;
        bool glows;
    } cases[] = {{"1,000", 999, false}, {"1,000", 1000, true}, {"[C63A00]1,001[-]", 1000, false}, {"Free", 0, true}, {"5", 0, false}};
    for (const auto& c : cases) {
        sum.SetText(c.price);
        Team().crystal = c.purse;
        // The purse is changed as a plain field, so the change has to be noted before widgets that
        // listen for it can look again.
        AccountChanges::Note(Team(), AccountPart::Points);
        Frames(2);
        EXPECT_EQ(face.Sprite(), c.glows ? "button-primary" : "button-paper") << c.price << " of " << c.purse;
        EXPECT_EQ(sum.GetColor() == own, c.glows) << c.price << " of " << c.purse;
    }
}

TEST_F(SmallWidgetsTest, ACostIsRedUntilThePurseHoldsIt) {
    auto& cost = Make<UIGameResourceInfo>(R"(,"labelAmount":"Sum")", R"({"name":"Sum","components":[{"type":"UILabel"}]})");
    const UILabel& sum = *cost.Object().Find("Sum")->Get<UILabel>();
    const Color own = sum.GetColor();
    Team().crystal = 0;
    cost.SetSource(GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, 5));
    // The purse goes up and down again, so the colour has to return to red and not merely leave it
    // once.
    for (const int32_t purse : {0, 5, 4}) {
        Team().crystal = purse;
        AccountChanges::Note(Team(), AccountPart::Points);
        Frames(2);
        EXPECT_EQ(sum.GetColor() == own, purse >= 5) << purse;
    }
}

TEST_F(SmallWidgetsTest, ADoubleTapCountsOnce) {
    auto& button = Make<UIButtonVantorEvent>("");
    int clicks = 0;
    button.onClick.Add([&](GameObject&) { ++clicks; });
    Frames(1);
    UICollider& touched = *button.Object().Get<UICollider>();
    touched.Clicked();
    touched.Clicked();
    // The click isn't passed on at once but a little later, so a second tap before that falls
    // together with the first.
    EXPECT_EQ(clicks, 0);
    Frames(3);
    EXPECT_EQ(clicks, 1);
    touched.Clicked();
    // Switching off drops the waiting click. If it still came, there would be three in the end; if
    // the button still thought it was waiting, the next tap would be swallowed and there would be
    // one.
    button.Object().SetActive(false);  // with it goes what was still to come, and nothing stays waiting
    button.Object().SetActive(true);
    touched.Clicked();
    Frames(3);
    EXPECT_EQ(clicks, 2);
}

TEST_F(SmallWidgetsTest, ATouchSoundsByItsOwnClipWhileItIsThere) {
    std::string heard;
    // Two silent samples do for a clip, as what is compared is its name, written down by the
    // replaced output.
    AssetLoader<AudioClip>::load = [](const String& path) { return AudioClip::FromSamples(path, {0, 0}); };
    SoundOutput::play = [&](const Ptr<AudioClip>& clip, bool, bool) { heard += clip->Name(); };
    auto& sound = Make<UIButtonSoundClip>(R"(,"clip":"bell")");
    Frames(1);
    sound.Object().Get<UICollider>()->Clicked();
    sound.SetEnabled(false);
    sound.Object().Get<UICollider>()->Clicked();
    EXPECT_EQ(heard, "bell");
    // This hook holds a reference to `heard`, which ends with the test, so it must not stay
    // installed.
    SoundOutput::play = nullptr;
    AssetLoader<AudioClip>::load = nullptr;
}

TEST_F(SmallWidgetsTest, ALongSpeechTurnsItsPagesAndBeginsAgain) {
    // The label is too small for the whole speech, so it is cut into pages. At 1000 characters a
    // second, a frame has time for 50, so a page is complete when it is looked at.
    templates["ui/Npc"] = R"({"name":"Npc","layer":8,"components":[{"type":"UILabel","width":200,"height":30},
        {"type":"UINpcSpeech","delay":1,"charactersPerSecond":1000}]})";
    GameObject& npc = LoadAsset<const Template>("ui/Npc")->Instantiate(world, root);
    UILabel& label = *npc.Get<UILabel>();
    const String text = "somebody has lit the [FFCC88]mill[-] again and nobody knows who it was this time";
    npc.Get<UINpcSpeech>()->Begin(text);
    std::vector<std::string> pages;
    // Writes down a page when the text has changed. The speech goes round without end, so the loop
    // stops after 12 pages, or after 400 frames if nothing turns.
    for (int i = 0; i < 400 && pages.size() < 12; ++i) {
        if (pages.empty() || pages.back() != label.Text()) pages.push_back(label.Text());
        Frames(1);
    }
    std::string joined;
    size_t count = 0;
    // Puts one round together again: a page that goes on ends with three dots, which give way to a
    // space, and the first page without them is the last. Equality with the text also shows that
    // no word or colour tag was lost at a break.
    for (const std::string& page : pages) {
        ++count;
        if (page.ends_with("...")) joined.append(page, 0, page.size() - 3) += ' ';  // between two words
        else {
            joined += page;
            break;
        }
    }
    EXPECT_EQ(joined, text);
    ASSERT_GT(count, 2u);
    ASSERT_GT(pages.size(), count);
    // The page after the last of a round is the first one again.
    EXPECT_EQ(pages[count], pages[0]);

    npc.Get<UINpcSpeech>()->Begin("short");
    Frames(60);
    EXPECT_EQ(label.Text(), "short");
}

TEST_F(SmallWidgetsTest, AMarkStandsOverItsTargetWhileThatIsSeen) {
    GameObject& eye = world.Create("Eye");
    eye.Add<SceneCamera>();  // looks along -z
    GameObject& hero = world.Create("Hero");
    GameObject& mark = world.Create("Mark", root);
    mark.SetLayer(8);
    GameObject& picture = world.Create("Picture", &mark);
    UIFollowTarget& follower = UIFollowTarget::Attach(mark, *root);
    follower.target = &hero;
    // The expected field of view is 30 degrees high, so at distance 10 half the picture is
    // tan(15°) * 10, about 2.68, and answers to 360 units. Half of that gives 180. At 1.2 times
    // the edge the target is out of sight: the mark is hidden, or held at 360 if it clamps. At z =
    // 10 the target is behind the camera.
    const float edge = std::tan(15 * Pi / 180) * 10;  // half the picture's height, 10 away
    const struct {
        Vec3 place;
        bool clamps, shown;
        float y;  // units from the middle
    } cases[] = {
        {{0, 0, -10}, false, true, 0}, {{0, edge / 2, -10}, false, true, 180},   {{0, edge * 1.2f, -10}, false, false, 0},
        {{0, 0, 10}, false, false, 0}, {{0, edge * 1.2f, -10}, true, true, 360},
    };
    for (const auto& c : cases) {
        hero.SetLocalPosition(c.place);
        follower.disableIfInvisible = !c.clamps;
        Frames(1);
        EXPECT_EQ(picture.ActiveSelf(), c.shown) << c.place.y << " " << c.place.z;
        if (c.shown) EXPECT_NEAR(mark.LocalPosition().y, c.y, 0.5f);
    }
    // The last case left the picture visible and clamping, so it is the loss of the target that
    // hides it here.
    hero.Destroy();
    Frames(2);
    EXPECT_FALSE(picture.ActiveSelf());
}

TEST_F(SmallWidgetsTest, LinesRiseOneAfterAnother) {
    templates["ui/Line"] = R"({"name":"Line","components":[{"type":"UILabel"}]})";
    auto& roll = Make<UIScrollingText>(R"(,"textPrefab":"ui/Line")");
    UIScrollingText::Param param;
    // Three kinds of break: a carriage return with line feed, a backslash followed by the letter
    // n, and a plain line feed. The last two stand side by side and enclose an empty line, which
    // makes four lines.
    param.text = "first\r\nsecond\\n\nlast";
    roll.Play(param);
    Frames(25);
    // This is a reference to the living list, so later checks see lines come and go without
    // fetching it again.
    const auto& lines = roll.Object().Children();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[1]->Get<UILabel>()->Text(), "second");
    // Lines start at -250 and rise 2.5 a frame: after 25 frames the first is at -187.5, give or
    // take about a frame.
    EXPECT_NEAR(lines[0]->LocalPosition().y, -250 + 25 * 2.5f, 3);
    Frames(60);
    EXPECT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[2]->Get<UILabel>()->Text(), "");
    Frames(180);
    EXPECT_TRUE(lines.empty());
}

TEST_F(SmallWidgetsTest, ALabelTakesItsColourFromTheTable) {
    // The old loader is kept to be put back. Forgetting the table before and after makes it be
    // read from here now, and keeps this single row from reaching later tests.
    const auto before = std::exchange(TableFiles::load, [](const String& name) {
        return name == "ColorTable" ? Json::Parse(R"({"datas":[{"type":"UI_Btn_1_Off","color":"ff8000"}]})") : nullptr;
    });
    ColorTable::Forget();
    // "Btn_1_Off" is found in the row "UI_Btn_1_Off", a type without a row gives white, and "None"
    // leaves the label its own colour.
    const struct {
        const char* type;
        Color color;
    } cases[] = {{"Btn_1_Off", Color::Rgb(0xFF8000)}, {"Title_1", Color::Rgb(0xFFFFFF)}, {"None", Color::Rgb(0x112233)}};
    for (const auto& c : cases) {
        templates["ui/Label"] =
            R"({"name":"Label","components":[{"type":"UILabel","color":"112233"},{"type":"UILabelColor","colorType":")" +
            std::string(c.type) + R"("}]})";
        const auto made = Template::Read(Json::Parse(templates["ui/Label"].View()), "ui/Label");
        EXPECT_EQ(made->Instantiate(world, root).Get<UILabel>()->GetColor(), c.color) << c.type;
    }
    TableFiles::load = before;
    ColorTable::Forget();
}

TEST_F(SmallWidgetsTest, ASlideTellsWhoWaitsAlsoWhenItTurnsBack) {
    auto& slide = Make<UISlide>(R"(,"target":"Bar","from":[0,100,0],"to":[0,0,0],"_slideIn":true)", R"({"name":"Bar"})");
    GameObject& bar = *slide.Object().Find("Bar");
    std::string told;
    // `what` is copied because it is a parameter of `tell` and is gone when the callback runs;
    // `told` outlives the slide's callbacks.
    const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
    slide.BeginSlide(true, tell("a"));
    EXPECT_EQ(told, "a") << "it is there already";
    slide.BeginSlide(false, tell("b"));
    Frames(2);
    EXPECT_GT(bar.LocalPosition().y, 0);
    // Turning back halfway calls the waiting "b" at once, though the bar never got out, so whoever
    // waits isn't left hanging. "c" comes when the bar has arrived.
    slide.BeginSlide(true, tell("c"));
    EXPECT_EQ(told, "ab");
    Frames(10);
    EXPECT_EQ(told, "abc");
    EXPECT_EQ(bar.LocalPosition().y, 0);
    slide.BeginSlide(false);
    Frames(10);
    EXPECT_FALSE(bar.ActiveSelf());
}

TEST_F(SmallWidgetsTest, OpeningHoursEndAt24AndAreMarkedWhileTheyRun) {
    auto& hours = Make<UIPlanTimeRangeListElem>(
        R"(,"labelTimeRangeOn":"Text","toggleTimeRange":"Now")",
        R"({"name":"Text","components":[{"type":"UILabel"}]},{"name":"Now","components":[{"type":"UIToggle"}]})");
    constexpr int64_t Hour = 3600000;
    TimeUtil::SetServerTimeZoneOffset(0);
    // Sets the clock to 21:00 on day 1000, with no offset between server time and UTC.
    TimeUtil::SyncTick(1000 * 24 * Hour + 21 * Hour);
    const struct {
        int from, to;
        const char* text;
        bool isNow;
    } cases[] = {{20, 24, "20:00 - 24:00", true}, {0, 2, "24:00 - 02:00", false}, {22, 23, "22:00 - 23:00", false}};
    // Midnight is written as 24:00 at either end of a range, so 0 to 2 reads "24:00 - 02:00". At
    // 21:00 the range from 20 to 24 is running, while the one from 22 has not begun.
    for (const auto& c : cases) {
        const int64_t midnight = 1000 * 24 * Hour;
        hours.SetSource(std::make_shared<PlanTimeRangeSchema>(PlanTimeRangeSchema{midnight + c.from * Hour, midnight + c.to * Hour}));
        EXPECT_EQ(hours.Object().Find("Text")->Get<UILabel>()->Text(), c.text);
        EXPECT_EQ(hours.Object().Find("Now")->Get<UIToggle>()->Value(), c.isNow) << c.text;
    }
    TimeUtil::ClearServerTimeZoneOffset();
    TimeUtil::Reset();
}

}  // namespace game
