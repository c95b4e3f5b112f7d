/*
 * Checks how the view loader edits its stack, starts and ends views, recovers from failures, and
 * chooses scenes and cached views. The fixture gives each type in Stops the same test class, a
 * template and a maker for its parameter, then opens the camp as the bottom of the stack. Views
 * and sub-screens write into one diary as they come and go, so a test can compare the order of
 * events as text. Go makes a request and runs 20 frames, because a change of view takes several
 * frames to finish.
 */
#include "GameFixture.h"

#include "engine/object/Members.h"
#include "screens/menu/UIQuickMenu.h"
#include "ui/SceneLoader.h"
#include "ui/Screen.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"
#include "ui/ViewRoot.h"
#include "ui/ViewSceneSelector.h"

namespace game {
namespace {

// A view's start is written as "+" and its end as "-" after the name; a sub-screen writes ">"
// before its name on entering and "<" on leaving. It is shared by the whole file because the
// loader makes the views, not the tests.
std::string diary;

// The loader and the test hold the same object, so a test can change wanted while the view is open
// and read visits after the view has been made anew.
struct TestParam : ViewParam {
    String wanted = "A";
    int visits = 0;
};

/// One class for all views of these tests; its object's name says which view it is.
class TestView : public ViewBaseEx<TestParam> {
    COMPONENT(TestView, ViewBaseEx<TestParam>)
public:
    game::ViewType ViewType() const override { return type_; }
    // asksLater wins over refuses: the callback is kept and nothing is decided until the test
    // calls it.
    void CheckWhenBack(Func<void(bool)> callback) override {
        if (asksLater) answer = callback;
        else callback(!refuses);
    }
    bool refuses = false, asksLater = false;
    // Static because it has to be set before the view exists. The start that reads it also clears
    // it, so one failure is asked for at a time.
    static inline bool fails = false;
    Func<void(bool)> answer;

protected:
    void OnStartup() override {
        ++Param()->visits;
        diary += std::string(NameOf(type_)) + "+ ";
        // Thrown after the visit and the diary entry, so the start has left traces by the time it
        // fails.
        if (std::exchange(fails, false)) throw std::runtime_error("half of the start");
    }
    void OnCleanup() override { diary += std::string(NameOf(type_)) + "- "; }
    // A view without a parameter asks for no sub-screen by name.
    String GetTargetViewContextName() const override { return Param() ? Param()->wanted : String(Empty); }

private:
    game::ViewType type_ = game::ViewType::NoView;
};
// Listing type_ lets the template fill it in, and nothing else in the class sets it.
MEMBERS(TestView, type_)

class TestContext : public ViewContext {
    COMPONENT(TestContext, ViewContext)
protected:
    void OnEnter() override { diary += ">" + GetName() + " "; }
    void OnExit() override { diary += "<" + GetName() + " "; }
};
MEMBERS(TestContext)

/// No list but its own declaration names it.
class LateView : public ViewBaseEx<TestParam> {
    COMPONENT(LateView, ViewBaseEx<TestParam>)
};
MEMBERS(LateView)
const Screen<LateView> lateView({.number = 99'001});

constexpr ViewType Stops[] = {ViewType::CampView, ViewType::HeroView, ViewType::BagView, ViewType::ForgeView, ViewType::ShopView};

// The type's name serves as the object's name and as type_, and each view gets the two sub-screens
// A and B.
String ViewText(const std::string& type) {
    return R"({"name":")" + type + R"(","components":[{"type":"TestView","type_":")" + type +
           R"(","contextConfigs":[{"name":"A","context":"A"},{"name":"B","context":"B"}]}],
        "children":[{"name":"A","components":[{"type":"TestContext"}]},{"name":"B","components":[{"type":"TestContext"}]}]})";
}

class ViewLoaderTest : public GameFixture {
protected:
    ViewLoaderTest() {
        // All of this must be in place before Open, which already starts the camp with its
        // template and parameter.
        for (const ViewType type : Stops) {
            templates[std::string("ui/prefab/") + NameOf(type)] = ViewText(NameOf(type));
            // Makes a new parameter for a view that is pushed without one.
            Screens::Declared()[int32_t(type)].param = [] { return Ptr<ViewParam>(std::make_shared<TestParam>()); };
        }
        templates["scene/Camp"] = SceneText("CampView");
        // Emptied before the scene opens, so the camp's own start is the first entry a test sees.
        diary.clear();
        Open("Camp");
        Frames(20);
    }
    // The table of screens outlives a test, and tests overwrite entries in it, so it is put back
    // for the next one.
    ~ViewLoaderTest() override { Screens::Declared() = usual; }
    // Lists the views from the bottom to the top. A star marks one that will drop out at the next
    // push.
    std::string Stack() {
        std::string text;
        for (const auto& entry : loader.ViewStack())
            text += std::string(NameOf(entry->viewType)) + (entry->shouldRemoveWhenPush ? "* " : " ");
        return text;
    }
    void Go(const Func<void()>& request) {
        request();
        Frames(20);
    }
    ViewLoader& loader = ViewLoader::Instance();
    // As a member it is copied before the constructor's body changes the table, so it holds the
    // facts as they were declared.
    const Screens::Facts usual = Screens::Declared();
};

}  // namespace

TEST_F(ViewLoaderTest, EditsLeaveTheStackAsPlayersExpect) {
    EXPECT_EQ(Stack(), "CampView ");
    Go([&] { loader.Push(ViewType::BagView); });
    // The mark goes on the view that is left, here the bag. It stays on the stack until the next
    // push, so going back from the forge would still reach it; pushing the hero view takes it out.
    Go([&] { loader.PushAndRemoveCurViewWhenNextPush(ViewType::ForgeView); });
    EXPECT_EQ(Stack(), "CampView BagView* ForgeView ");
    Go([&] { loader.Push(ViewType::HeroView); });
    EXPECT_EQ(Stack(), "CampView ForgeView HeroView ");
    Go([&] { loader.ChangeCurrent(ViewType::ShopView); });
    EXPECT_EQ(Stack(), "CampView ForgeView ShopView ");
    Go([&] { loader.BackTo(ViewType::CampView); });
    EXPECT_EQ(Stack(), "CampView ");
    EXPECT_EQ(loader.CurrentViewType(), ViewType::CampView);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());

    Go([&] { loader.Push(ViewType::ShopView); });
    Go([&] { loader.Push(ViewType::HeroView); });
    Go([&] { loader.PushAndRemoveCurViewWhenNextPush(ViewType::ShopView); });
    EXPECT_EQ(Stack(), "CampView ShopView HeroView* ShopView ");
    // Dropping the marked hero view would leave ShopView twice in a row, so the two become one
    // before BagView goes on top.
    Go([&] { loader.Push(ViewType::BagView); });
    EXPECT_EQ(Stack(), "CampView ShopView BagView ") << "one can't go back from a page to itself";
}

TEST_F(ViewLoaderTest, AScreenBringsItsOwnNumber) {
    templates["ui/prefab/LateView"] = R"({"name":"LateView","components":[{"type":"LateView"}]})";
    Go([&] { loader.Push(ViewNamed("LateView")); });
    EXPECT_EQ(Stack(), "CampView LateView ");
    ASSERT_TRUE(loader.CurrentView());
    EXPECT_EQ(int(loader.CurrentView()->ViewType()), 99'001);
    // Both a number and a name can be used only once: the first call repeats LateView's number,
    // the second takes the camp's name under a free number.
    EXPECT_THROW(AddViewType(99'001, "EvenLaterView"), std::logic_error);
    EXPECT_THROW(AddViewType(99'002, "CampView"), std::logic_error);
    // The refused call above must not have left its name behind.
    EXPECT_THROW(ViewNamed("EvenLaterView"), std::logic_error);
}

TEST_F(ViewLoaderTest, ViewsStartWithTheirParameterAndSwitchSubScreens) {
    EXPECT_EQ(diary, "CampView+ >A ");
    diary.clear();
    Go([&] { loader.Push(ViewType::HeroView); });
    // The order matters: the old sub-screen leaves before its view ends, and both are done before
    // the new view starts and enters its own.
    EXPECT_EQ(diary, "<A CampView- HeroView+ >A ");
    diary.clear();
    // No call tells the view about this; it notices the new name within a frame and switches
    // without being started again.
    loader.GetViewParam<TestParam>(ViewType::HeroView)->wanted = "B";
    Frames(1);
    EXPECT_EQ(diary, "<A >B ");
    Go([&] { loader.BackToPrev(); });
    // Going back starts the camp a second time with the parameter it had before, so the count goes
    // on from 1 to 2.
    EXPECT_EQ(loader.GetViewParam<TestParam>(ViewType::CampView)->visits, 2);
}

TEST_F(ViewLoaderTest, RefusedAndLateAnswersChangeNothing) {
    Go([&] { loader.Push(ViewType::HeroView); });
    auto* view = loader.GetView<TestView>(ViewType::HeroView);
    view->refuses = true;
    Go([&] { loader.BackToPrev(); });
    EXPECT_EQ(Stack(), "CampView HeroView ");
    view->refuses = false;
    view->asksLater = true;
    // The way back now waits for an answer, and the push overtakes it. When the consent comes at
    // last it must not remove anything, or the player would lose the page just opened.
    Go([&] { loader.BackToPrev(); });
    Go([&] { loader.Push(ViewType::BagView); });
    view->answer(true);  // the question of a navigation that another one has overtaken
    Frames(20);
    EXPECT_EQ(Stack(), "CampView HeroView BagView ");
    EXPECT_EQ(loader.CurrentViewType(), ViewType::BagView);
}

TEST_F(ViewLoaderTest, TheMenuOverAManorsGroundKeepsTheTowersAndLeadsToTheRoad) {
    const auto param = std::make_shared<TestParam>();
    for (const ViewType type : {ViewType::ManorTowerLayoutView, ViewType::AdventureView}) {
        templates[std::string("ui/prefab/") + NameOf(type)] = ViewText(NameOf(type));
        // Clears what is declared for these two screens, so that only the template and the
        // parameter passed below count. The destructor restores it.
        Screens::Declared()[int32_t(type)] = {};
    }
    for (const ViewType base : {ViewType::AdventureView, ViewType::CampView}) {
        Go([&] { loader.Push(ViewType::ManorTowerLayoutView, param); });
        auto* ground = loader.GetView<TestView>(ViewType::ManorTowerLayoutView);
        ground->refuses = true;  // what stands there can't be kept
        // While the ground refuses to be left, the menu must change nothing, whichever base it
        // leads to. After it consents, the towers are gone from the stack and the chosen base is
        // on top.
        Go([&] { UIQuickMenu::LoadBaseView(base, param); });
        EXPECT_EQ(Stack(), "CampView ManorTowerLayoutView ") << NameOf(base);
        ground->refuses = false;
        Go([&] { UIQuickMenu::LoadBaseView(base, param); });
        EXPECT_EQ(Stack(), base == ViewType::CampView ? "CampView " : "CampView AdventureView ");
        // Brings the stack back to the camp alone, so the second round starts like the first.
        Go([&] { UIQuickMenu::LoadBaseView(ViewType::CampView, param); });
    }
}

TEST_F(ViewLoaderTest, AMissingScreenLeadsBackAndNeverLocks) {
    const LogCapture log;
    // Here the template itself is missing, which shows before the camp is left, so the diary stays
    // empty. The bag's template below does load but holds no view, so the camp has to be active
    // again afterwards.
    templates.Remove("ui/prefab/ShopView");
    diary.clear();
    Go([&] { loader.Push(ViewType::ShopView); });
    EXPECT_EQ(Stack(), "CampView ");
    EXPECT_EQ(diary, "") << "the camp has not been left";
    templates["ui/prefab/BagView"] = R"({"name":"no view at all"})";
    Go([&] { loader.Push(ViewType::BagView); });
    EXPECT_EQ(Stack(), "CampView ");
    EXPECT_TRUE(loader.CurrentView()->IsActive());
    EXPECT_FALSE(loader.IsLoading());
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    Go([&] { loader.Push(ViewType::HeroView); });
    EXPECT_EQ(Stack(), "CampView HeroView ");

    // One with a world of its own, in which the way back has to be made anew.
    templates["ui/prefab/KnifeHitView"] = R"({"name":"no view at all"})";
    templates["scene/MiniGame_KnifeHit"] = SceneText("KnifeHitView");
    Go([&] { loader.Push(ViewType::KnifeHitView, std::make_shared<TestParam>()); });
    // Added to the 20 frames of Go, since the way back needs a load of its own after the failed
    // one.
    Frames(40);
    EXPECT_EQ(Stack(), "CampView HeroView ");
    ASSERT_NE(loader.CurrentView(), nullptr);
    EXPECT_TRUE(loader.CurrentView()->IsStarted() && loader.CurrentView()->IsActive());
    EXPECT_FALSE(loader.IsLoading());
}

TEST_F(ViewLoaderTest, WhatHasFailedToStartIsPutAwayToo) {
    const LogCapture log;
    TestView::fails = true;
    Go([&] { loader.Push(ViewType::HeroView); });
    diary.clear();
    // The view threw while starting, yet it went onto the stack and entered its sub-screen. Going
    // back must therefore end both, in the usual order, before the camp returns.
    Go([&] { loader.BackToPrev(); });
    EXPECT_EQ(diary, "<A HeroView- CampView+ >A ");
}

TEST_F(ViewLoaderTest, AScreenThatNeedsAParameterStaysShutWithoutOne) {
    const LogCapture log;
    // Replaces the whole entry, and with it the fixture's maker of parameters, so the first push
    // really comes without one.
    Screens::Declared()[int32_t(ViewType::BagView)] = {.needsParam = true};
    Go([&] { loader.Push(ViewType::BagView); });
    EXPECT_EQ(Stack(), "CampView ");
    EXPECT_FALSE(loader.IsLoading());
    Go([&] { loader.Push(ViewType::BagView, std::make_shared<TestParam>()); });
    EXPECT_EQ(Stack(), "CampView BagView ");
}

TEST_F(ViewLoaderTest, ScreensStandInTheWorldOfThePlaceBelow) {
    // Gives the one scene in which a view would stand, or "?" when there isn't exactly one.
    const auto world = [](ViewType type) {
        const List<String> names = ViewSceneSelector::GetSceneNames(type, nullptr);
        return names.size() == 1 ? std::string(names[0]) : "?";
    };
    const auto param = std::make_shared<TestParam>();
    EXPECT_EQ(world(ViewType::HeroView), "Camp");
    // PushStackForce only changes the stack and loads nothing, so the choice can be checked for
    // places that were never opened. The bag is no place of its own, and the hero view above it
    // still stands in the camp.
    loader.PushStackForce(ViewType::BagView, param);
    EXPECT_EQ(world(ViewType::HeroView), "Camp");
    loader.PushStackForce(ViewType::AdventureView, param);
    EXPECT_EQ(world(ViewType::AdventureView), "Camp") << "a place that knows no world of its own yet";
    loader.PushStackForce(ViewType::PlazaView, param);
    EXPECT_EQ(world(ViewType::HeroView), "Void") << "its scene isn't loaded";
    // A view with a scene of its own gets that one, whatever lies below it.
    EXPECT_EQ(world(ViewType::KnifeHitView), "MiniGame_KnifeHit");
}

TEST_F(ViewLoaderTest, OnlyTheLastThreeViewsStayCached) {
    // With the camp this makes five views in a row. The bag, the forge and the shop are the last
    // three, so the camp and the hero view are gone, although both are still on the stack.
    for (const ViewType type : {ViewType::HeroView, ViewType::BagView, ViewType::ForgeView, ViewType::ShopView})
        Go([&] { loader.Push(type); });
    EXPECT_EQ(loader.GetView<ViewBase>(ViewType::CampView), nullptr);
    EXPECT_EQ(loader.GetView<ViewBase>(ViewType::HeroView), nullptr);
    EXPECT_NE(loader.GetView<ViewBase>(ViewType::BagView), nullptr);
    // The camp is no longer cached, so going back has to make and start it anew.
    Go([&] { loader.BackTo(ViewType::CampView); });
    EXPECT_TRUE(loader.CurrentView()->IsStarted());
}

TEST_F(ViewLoaderTest, ObjectsFollowTheViewAndItsSubScreen) {
    // Two groups and a default one, each with one object. A step is a view, or a sub-screen of the bag's.
    const char *bag = R"("value":"BagView")", *forge = R"("value":"ForgeView")";
    const char *bagA = R"("value":"BagView","filterContextName":"A")", *bagB = R"("value":"BagView","filterContextName":"B")";
    // What is shown depends on the steps before as well as on the present view: in the first row
    // the bag shows "1" at first, but "12" after the forge. The order of the steps is therefore
    // part of each case.
    const struct {
        const char *group1, *group2;
        std::vector<std::pair<std::string, const char*>> steps;  // and the objects that are shown then
    } cases[] = {
        {bag, forge, {{"BagView", "1"}, {"ForgeView", "2"}, {"BagView", "12"}, {"CampView", "0"}}},
        {bagA, bag, {{"BagView", "12"}, {"B", "0"}, {"A", "12"}}},
        {bagA, bagB, {{"BagView", "01"}, {"B", "2"}, {"CampView", "0"}}},
    };
    for (const auto& c : cases) {
        Go([&] { loader.BackTo(ViewType::CampView); });
        // The row's index makes a path of its own for each case, so no row can be given the
        // template of another.
        const String path = "ui/Around" + std::to_string(&c - cases);
        templates[path] = R"({"name":"Around","components":[{"type":"UIAutoSwitcherByViewType","defaultConfig":{"targets":["0"]},"configs":[
            {"values":[{)" +
                          std::string(c.group1) + R"(}],"targets":["1"]},{"values":[{)" + c.group2 + R"(}],"targets":["2"]},
            {"targets":["3"]}]}],"children":[{"name":"0"},{"name":"1"},{"name":"2"},{"name":"3"}]})";
        GameObject& around = LoadAsset<const Template>(path)->Instantiate(app.GetWorld());
        Frames(1);
        for (const auto& [step, shown] : c.steps) {
            Go([&, name = step] {
                // A step of one letter names a sub-screen and only changes the parameter; a longer
                // one matches a type in Stops and is pushed.
                if (name.size() == 1) loader.GetViewParam<TestParam>(ViewType::BagView)->wanted = name;
                for (const ViewType type : Stops)
                    if (name == NameOf(type)) loader.Push(type);
            });
            std::string seen;
            for (const char* object : {"0", "1", "2"})
                if (around.Find(object)->ActiveSelf()) seen += object;
            EXPECT_EQ(seen, shown) << path << ", " << step;
            // The group of this object names no view at all, and it must stay shown through every
            // step.
            EXPECT_TRUE(around.Find("3")->ActiveSelf());
        }
        around.Destroy();
    }
}

TEST_F(ViewLoaderTest, LowMemoryIsAnsweredOnceInTenSecondsAndNotDuringALoad) {
    int cleanups = 0;
    SceneLoader::Instance().onReleaseCaches.Add([&] { ++cleanups; });
    // Returns the count right after the warning, so a release of the caches has to happen within
    // Handle to be seen.
    const auto warn = [&] {
        InputEvent event;
        event.kind = InputEvent::Kind::LowMemory;
        app.Handle(event);
        return cleanups;
    };
    EXPECT_EQ(warn(), 0);  // a program that has just begun
    // Long enough for the first warning to be answered. Another 100 frames are too few for the
    // next, and 110 more, 210 since the answer, would be enough if nothing were loading.
    Frames(200);
    EXPECT_EQ(warn(), 1);
    Frames(100);
    EXPECT_EQ(warn(), 1);
    Frames(110);
    bool isLoading = true;
    // Keeps the load open for as long as the test wants, so the warning surely falls into it. Only
    // after it ends may the count rise to 2.
    loader.isBackgroundChanging = [&] { return isLoading; };
    loader.Push(ViewType::HeroView);
    EXPECT_EQ(warn(), 1);
    isLoading = false;
    Frames(20);
    EXPECT_EQ(warn(), 2);
    EXPECT_EQ(loader.CurrentViewType(), ViewType::HeroView);
}

TEST_F(ViewLoaderTest, AFilmOfTheGameShowsNoInterface) {
    // Counted beforehand so that the end can show that all of them came back; the check for more
    // than none gives the zero in between its meaning.
    const size_t all = app.Ui().Cameras().size();
    ASSERT_GT(all, 0);
    ViewRoot::Instance()->SetIsRecodingMode(true);
    Frames(2);
    EXPECT_EQ(app.Ui().Cameras().size(), 0);
    app.Ui().AnyKey(Key::Escape);  // nothing else is left to touch
    Frames(1);
    EXPECT_EQ(app.Ui().Cameras().size(), all);
    EXPECT_FALSE(ViewRoot::Instance()->IsRecodingMode());
}

}  // namespace game
