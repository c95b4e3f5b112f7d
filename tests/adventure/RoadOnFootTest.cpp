#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/EntityManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/Speech.h"
#include "data/MissionRecords.h"
#include "engine/model/Model.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "tests/startup/RoadFixture.h"
#include "tools/content/model/MakeModels.h"

namespace game {

/// From the camp onto the road, from lamp to lamp, as a player goes.
class RoadOnFootTest : public RoadFixture {
protected:
    RoadOnFootTest() {
        AssetLoader<const Model>::load = [this](const String& name) {
            return std::make_shared<const Model>(models.Make(std::string(name.View())));
        };
        RuntimeActionData::load = [](const String& model) { return Json::Load("content/actiondata/" + model + ".json"); };
        BehaviorTree::load = [](const String& name) { return Json::Load("content/tree/" + name + ".json"); };
    }
    ~RoadOnFootTest() override {
        AssetLoader<const Model>::load = nullptr;
        RuntimeActionData::load = nullptr;
        BehaviorTree::load = nullptr;
    }

    void BeginOnTheRoad() {
        GoToLoginOfNewDevice();
        EXPECT_EQ(Do("tap \"Step onto the road\"\n wait \"Play as a guest?\" 900\n tap \"Yes\""), "");
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::AdventureView); }));
    }
    std::string Texts() {
        std::string all;
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld())) all += "[" + text + "] ";
        return all;
    }
    static Quest* MainQuest() {
        Quest* playing = nullptr;
        AdventureMainSystem::Instance().QuestManager().ForEachQuest([&](Quest& quest) {
            if (!playing && quest.Group().Data().type == QuestGroupData_Type::MainQuest && quest.GetState() != QuestStateType::Locked &&
                quest.GetState() != QuestStateType::Completed)
                playing = &quest;
        });
        return playing;
    }

    /// One thing that a player does who wants to see how the story goes on.
    void GoOn() {
        const std::string texts = Texts();
        const auto sees = [&](const char* text) { return texts.find(text) != std::string::npos; };
        if (ViewLoader::Instance().IsLoading()) return;
        std::string did;
        if (IsIn(ViewType::BattleView)) {
            if (BattleView::Instance()->IsPlayed() && Stage::Instance()->Result() == BattleResult::None) {
                Stage::Instance()->Decide(BattleResult::GameClear);
                did = "wins";
            }
        } else if (sees("[Good to know]")) did = Do("tap \"Good to know\"\n gone \"Good to know\"") + "reads what is new";
        else if (sees("[A longer way]")) did = Do("tap Yes\n gone \"A longer way\"") + "goes on to the next field";
        else if (Speech* speech = app.GetWorld().Find<Speech>(); speech && speech->Object().IsActive()) {
            speech->OnClick();
            did = "hears " + texts;
        } else if (sees("[Somebody waits there]")) did = Do("tap Go\n gone \"Somebody waits there\"") + "sets out";
        else if (sees("[Back to the road]")) did = Do("tap \"Back to the road\"\n gone \"Back to the road\"") + "goes back";
        else if (IsIn(ViewType::AdventureView) && Stage::PlayerActor() && !AdventureAutoPathFinder::IsFinding() &&
                 AdventureViewContextNew::GetCurrentContext()->GetGuardFlags() == 0) {
            if (Quest* quest = MainQuest()) {
                AdventureAutoPathFinder::StartFindingWithQuest(*quest, false);
                did = "walks for " + std::string(quest->Data().name.View());
            }
        }
        if (!did.empty() && did != last) std::printf("> %s\n", (last = did).c_str());
    }

    std::string last;
    content::ModelMaker models{"content"};
};

TEST_F(RoadOnFootTest, TheFirstLampIsLit) {
    BeginOnTheRoad();
    ASSERT_FALSE(HasFailure());
    EXPECT_TRUE(FramesUntil([] { return Stage::PlayerActor() != nullptr; })) << Texts();
    std::printf("texts %s\n", Texts().c_str());
    for (int i = 0; i < (std::getenv("FRAMES") ? std::atoi(std::getenv("FRAMES")) : 3000); ++i) {
        app.Frame(0.05f);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        GoOn();
        if (i % 1000 == 0) {
            const Vec3 at = Stage::PlayerActor() ? Stage::PlayerActor()->Position() : Vec3{};
            std::printf("> at %f %f view %d loading %d %s\n", at.x, at.z, int(ViewLoader::Instance().CurrentViewType()),
                        ViewLoader::Instance().IsLoading(), Texts().c_str());
        }
    }
}

}  // namespace game
