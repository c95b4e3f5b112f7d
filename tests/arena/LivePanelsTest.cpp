#include <algorithm>

#include "arena/battle/LivePotions.h"
#include "arena/net/NetworkService.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageObject.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "tests/battle/BattleSources.h"
#include "tests/pages/PagesFixture.h"

namespace game {
namespace {

using Arena::Virtual::Actor;

/// Somebody who reads what a live battle's panels say while nobody fights. His device's clock is an hour behind the servers'.
class LivePanels : public SameEachTime, public RoadFixture {
protected:
    LivePanels() {
        UseBuiltContent();
        TimeUtil::SyncTick(clock.UtcMs() + 3'600'000);
    }
    ~LivePanels() override { NetworkServiceManager::ShutdownAll(); }

    /// How many seconds of the battle went by until it was so; more than `most`: it never was.
    template <class Until>
    float TimeUntil(Until until, float most) {
        constexpr int32_t Step = 50;  // ms
        float seconds = 0;
        for (; !until() && seconds <= most; seconds += Step / 1000.0f) {
            clock.passed += Step;
            Frame(Step / 1000.0f);
        }
        return seconds;
    }
    void Begin(const std::string& game) {
        ASSERT_EQ(Do(game + "\n wait BattleView 60"), "");
        const auto isPlayed = [] {
            const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>();
            return line && line->GameState() == Arena::GameState::Play && IsIn(ViewType::BattleView) && Stage::PlayerActor();
        };
        ASSERT_LE(TimeUntil(isPlayed, 60), 60);
        for (Actor* hero : Heroes()) hero->EnableAi(false, true);
    }
    static Arena::Virtual::World& Battle() { return Arena::Virtual::Server::Instance().CurrentGame()->GetWorld(); }
    static std::vector<Actor*> Heroes() {
        std::vector<Actor*> heroes;
        for (const auto& actor : Battle().Actors())
            if (actor->IsHero()) heroes.push_back(actor.get());
        return heroes;
    }
    bool Reads(const std::string& text) {
        const auto texts = Driver::VisibleTexts(app.GetWorld());
        return std::ranges::find(texts, text) != texts.end();
    }
    std::string AllTexts() {
        std::string all;
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld())) all += "\n" + text;
        return all;
    }
    size_t PotionsInSight() {
        std::vector<StageObject*> objects;
        for (const auto& scene : app.GetWorld().Scenes())
            for (const auto& root : scene->Roots()) root->GetAllInChildren(objects);
        return objects.size();
    }

    BattleSources sources;
};

TEST_F(LivePanels, TheLampsTakingItsPointsAndPotionsAreSeenAsTheServerHasThem) {
    Begin("lamps 1 3");
    ASSERT_FALSE(HasFailure());
    Actor& own = *Battle().FindActor(Stage::PlayerActor()->NetId);
    own.SetPos({});
    Stage::PlayerActor()->SetPosition({});  // where the lamp stands
    EXPECT_NEAR(TimeUntil([&] { return Reads("50%"); }, 10), 4, 0.3f) << AllTexts();
    EXPECT_NEAR(TimeUntil([&] { return Reads("1.2%"); }, 20), 4 + 3, 0.3f) << "four points a second, of a thousand" << AllTexts();

    const size_t before = PotionsInSight();
    do Battle().DropPotion({0, 0}, 0.1f);
    while (Battle().Potions().back().id <= own.Id());  // whose number no other potion has
    const size_t dropped = Battle().Potions().size();
    EXPECT_LE(TimeUntil([&] { return PotionsInSight() == before + dropped; }, 1), 1);
    NetworkServiceManager::Find<NS_Arena>()->GetCommand<ArenaNet::UsePotion>().Request(own.Id(), Battle().Potions().back().id);
    EXPECT_LE(TimeUntil([&] { return PotionsInSight() == before + dropped - 1; }, 1), 1);
}

TEST_F(LivePanels, ADuelCountsItsLastSecondsAndWhereBothFallNobodyHasWon) {
    Begin("duel 1 3");
    ASSERT_FALSE(HasFailure());
    for (int second = 10; second > 0; --second)
        EXPECT_LE(TimeUntil([&] { return Reads(Format("00:{0:D2}", second)) && Reads(Format("{0}", second)); }, 70), 70) << second;
    const auto& room = Arena::Virtual::Server::Instance().CurrentGame()->Info();
    for (size_t round = 1; round <= 3; ++round) {
        const auto fight = [] {
            return std::ranges::none_of(Heroes(), [](const Actor* hero) { return hero->IsDead() || hero->CantBeTarget(); });
        };
        ASSERT_LE(TimeUntil(fight, 10), 10);
        for (Actor* hero : Heroes()) hero->SelfDestruct();
        ASSERT_LE(TimeUntil([&] { return room.rounds.size() == round; }, 1), 1);
    }
    EXPECT_LE(TimeUntil([] { return Stage::Instance()->Result() != BattleResult::None; }, 10), 10);
    EXPECT_EQ(Stage::Instance()->Result(), BattleResult::GameDraw);
}

}  // namespace
}  // namespace game
