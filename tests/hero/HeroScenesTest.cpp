/*
 * Checks that the growth scenes and the reward popup clean up after themselves and report their
 * end the right number of times. The callbacks raise a shared counter, and the tests run frames
 * and then look at the counter, the screen blocker and the stage behind the scene.
 */
#include "screens/hero/HeroScenes.h"

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/scene/SceneCamera.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "tests/ui/GameFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

class HeroScenesTest : public GameFixture {
protected:
    HeroScenesTest() {
        // The templates have to be registered before Open asks for the scene.
        templates["scene/S"] = SceneText("NoView");
        templates["ui/popup/EffectAwakeningLevel"] = R"({"name":"Scene","components":[{"type":"UIEffectLevelUpActorAwakeningLevel"}]})";
        templates["viewbg/ViewBackgroundHeroScene"] = R"({"name":"Stage","components":[{"type":"ViewBackground","cameras":["Camera"]}],
            "children":[{"name":"Camera","components":[{"type":"SceneCamera","order":2}]}]})";
        Open("S");
        hero->awkLevel = 2;
    }
    bool HasStage() { return app.GetWorld().Find<ViewBackground>() != nullptr; }

    Ptr<ActorSchema> hero = std::make_shared<ActorSchema>();
    int timesOver = 0;
};

}  // namespace

TEST_F(HeroScenesTest, ASceneThatIsLeftHalfwayGivesTheScreenBackAndTellsNobody) {
    UIEffectLevelUpActorAwakeningLevel::Play(hero, [this] { ++timesOver; });
    Frames(10);
    EXPECT_TRUE(UIBlockerManager::IsBlocked());
    EXPECT_TRUE(HasStage());
    UIPopupBase::ForceDestroyAllPopup();  // the connection is gone
    Frames(3);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    EXPECT_FALSE(HasStage());
    // This is long enough for a late callback to show itself, if one were still waiting.
    Frames(200);
    EXPECT_EQ(timesOver, 0);
}

TEST_F(HeroScenesTest, ASceneTellsOnceThatItIsOverAlsoWhenItCantBeShown) {
    UIEffectLevelUpActorAwakeningLevel::Play(hero, [this] { ++timesOver; });
    Frames(300);
    EXPECT_EQ(timesOver, 1);
    EXPECT_FALSE(UIBlockerManager::IsBlocked());
    EXPECT_FALSE(HasStage());
    // No frame runs after this call, so the callback must come from within Play itself. Otherwise
    // a caller that waits for it would be stuck.
    UIEffectActorEvolution::Play(hero, 0, [this] { ++timesOver; });  // there is no such template
    EXPECT_EQ(timesOver, 2);
}

TEST_F(HeroScenesTest, WhomOnePlayerHasWonAnotherOneIsntShown) {
    UIActorRewardPopup::Push(hero, nullptr);
    {
        World others;
        // The other world is the current one until this block ends, so the hero pushed before it
        // belongs to the fixture's world.
        const World::Scope as(others);
        UIActorRewardPopup::ShowAll([this] { ++timesOver; });
        EXPECT_EQ(timesOver, 1) << "nobody waits there";
    }
    const auto next = std::make_shared<TeamSchema>();
    next->_id = "next";
    Session::Instance().Init(next);
    // With nobody to show, ShowAll calls back at once, which proves that the hero pushed for the
    // former team is no longer waiting.
    UIActorRewardPopup::ShowAll([this] { ++timesOver; });
    EXPECT_EQ(timesOver, 2) << "nor whoever signs in after him";
    // The session is shared, so it must not outlive the test.
    Session::End();
}

}  // namespace game
