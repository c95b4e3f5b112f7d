/*
 * Checks how the model loader hands out figures, takes them back, makes them ahead of a battle and
 * forgets their prefabs. Figures that wait for use are children of the loader's own object, and
 * Idle counts those of them that aren't dying. The loader is reached through its static Instance,
 * so the fixture brings up the application and a scene before a test asks for it.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/ModelLoader.h"
#include "engine/app/Application.h"

#include "engine/model/Figure.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

class ModelLoaderTest : public testing::Test {
protected:
    ModelLoaderTest() { app.GetWorld().AddScene("Battle"); }
    int Idle() const {
        int idle = 0;
        for (const auto& child : loader().Object().Children()) idle += !child->IsDying();
        return idle;
    }
    static ModelLoader& loader() { return ModelLoader::Instance(); }

    // Built in this order and torn down in reverse: app holds a reference to the renderer, so it
    // has to go first.
    BattleContent content;
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

constexpr int32_t Scrapling = 10001;

TEST_F(ModelLoaderTest, ReturnedModelsGoOutAgainAsIfNew) {
    GameObject* first = loader().SpawnByType(Scrapling, 0);
    GameObject* second = loader().SpawnByModelName("scrapling");
    ASSERT_TRUE(first && second && first != second);
    // Leaves traces that a figure handed out again must not show: below, dissolve has to be back
    // at 0 and the scale at 1.
    first->Get<Figure>()->look.dissolve = 1;
    first->SetLocalScale(3);
    loader().Despawn(first);
    loader().Despawn(second);
    loader().Despawn(second);  // twice
    EXPECT_EQ(Idle(), 2);
    EXPECT_FALSE(first->IsActive());
    GameObject* again = loader().SpawnByType(Scrapling, 0);
    EXPECT_EQ(again, first);
    EXPECT_TRUE(again->IsActive());
    EXPECT_EQ(again->Get<Figure>()->look.dissolve, 0);
    EXPECT_EQ(again->LocalScale().x, 1);
    EXPECT_EQ(again->Position(), Vec3());

    again->Add<Drawable>();  // somebody has made more of it
    loader().Despawn(again);
    EXPECT_TRUE(again->IsDying());
    GameObject& stranger = app.GetWorld().Create("stranger");
    loader().Despawn(&stranger);
    EXPECT_TRUE(stranger.IsDying());
}

TEST_F(ModelLoaderTest, OnlyWhatIsMissingIsMadeBeforeABattle) {
    int told = 0;
    // Counts calls that made something, not figures: the first makes 2, the second the 1 that is
    // missing, the third none, so told ends at 2.
    loader().ModelPreloadedEvent.Add([&](int32_t, int32_t) { ++told; });
    loader().PreloadForBattle(Scrapling, 0, 2);
    loader().PreloadForBattle(Scrapling, 0, 3);
    loader().PreloadForBattle(Scrapling, 0, 3);
    EXPECT_EQ(Idle(), 3);
    EXPECT_EQ(told, 2);
    // One that summons its own kind doesn't go on for ever.
    ModelLoader::summonsOf = [](int32_t, int32_t) { return Dict<int32_t, int32_t>{{Scrapling, 2}, {10012, 2}}; };
    loader().PreloadForBattle(Scrapling, 0, 6);
    ModelLoader::summonsOf = nullptr;
    EXPECT_EQ(Idle(), 6 + 2 * 3);
}

TEST_F(ModelLoaderTest, ModelsThatNobodyUsesAreForgotten) {
    GameObject* used = loader().SpawnByType(Scrapling, 0);
    loader().UnloadUnusedModels();
    EXPECT_TRUE(loader().IsLoadedPrefab(Scrapling));
    used->Destroy();
    // Takes away the object that Destroy has marked; from here on just the manual reference can
    // keep the prefab loaded.
    app.GetWorld().Sweep();
    loader().IncManualModelRef("scrapling");
    loader().UnloadUnusedModels();
    EXPECT_TRUE(loader().IsLoadedPrefab(Scrapling));
    loader().DecManualModelRef("scrapling");
    loader().UnloadUnusedModels();
    EXPECT_FALSE(loader().IsLoadedPrefab(Scrapling));
}

}  // namespace
}  // namespace game
