#include <gtest/gtest.h>

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/battle/LiveGround.h"
#include "arena/battle/LiveMoves.h"
#include "arena/battle/WorldInfo.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/StageLayout.h"
#include "core/MainThreadWorker.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"
#include "engine/physics/Collider.h"
#include "engine/record/Copy.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

using Arena::ResultCode;

/// A raid alone, without a screen: what the client does, the server in it hears, and what that says is done here.
class SoloRaid {
public:
    /// `prepare`: what else stands in the layout.
    explicit SoloRaid(int32_t level, Func<void(StageLayout&)> prepare = nullptr) : prepare(std::move(prepare)) {
        app.beforeFrame = [](float) { MainThreadWorker::Instance().RunPending(); };
        const Ptr<TeamSchema> team = Clone(BalanceManager::GetTeamBalanceData()->initialTeamData);
        team->_id = "me";
        Session::Instance().Init(team);
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = "hero";
        hero->teamId = team->_id;
        hero->race = 4;
        hero->grade = 1;
        hero->level = level;
        Server().luckSeed = 3;
        Server().SetActorInfo(hero);
        RaidCardSchema card;
        card.type = card.degree = card.randSeed = 1;
        card.bossType = 10002;
        Server().CreateGame(card, true, [](auto*) {});
        NS_Arena& arena = NetworkServiceManager::Create<NS_Arena>();
        arena.GetResponse<ArenaNet::OnGameReady>().Register([this](const auto&) { Enter(); });
        arena.GetResponse<ArenaNet::OnGamePlay>().Register([](const auto&) { Stage::Instance()->OnPlayBattle(); });
        arena.GetCommand<ArenaNet::LoginByToken>().Request("vr", 9999, [&arena](ResultCode) {
            arena.GetCommand<ArenaNet::SelectHero>().Send("hero", Empty,
                                                          [&arena](ResultCode) { arena.GetCommand<ArenaNet::Ready>().Request(); });
        });
    }
    ~SoloRaid() {
        NetworkServiceManager::ShutdownAll();
        Session::End();
    }

    static Arena::Virtual::Server& Server() { return Arena::Virtual::Server::Instance(); }
    static NS_Arena* Line() { return NetworkServiceManager::Find<NS_Arena>(); }
    static IActor* Hero() { return Stage::PlayerActor(); }
    static IActor* Boss() {
        return ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.Parameter().RaceType() == 10002; });
    }
    static BattleResult Result() { return Stage::Instance() ? Stage::Instance()->Result() : BattleResult::None; }

    template <class Until>
    bool Play(float seconds, Until until) {
        for (float played = 0; played < seconds; played += Frame) {
            if (until()) return true;
            app.Frame(Frame);
        }
        return until();
    }
    /// He goes for the boss, as if a finger held the button.
    static void Attack() {
        Hero()->AISystem().ChangeBehaviorTree("Hero_Arena_NonControllable");
        Hero()->AISystem().SetLockOnTarget(Boss());
    }

    static constexpr float Frame = 1.0f / 30;

private:
    void Enter() {
        const ArenaRule& rule = *Line()->Rule();
        const std::string place(rule.levelName.View().substr(rule.levelName.View().find('_') + 1));
        BattleContent::AddGround(app.GetWorld(), place.c_str());
        Stage& stage = *Stage::Instance();
        std::vector<StageLayout*> layouts;
        stage.Object().GetAllInChildren(layouts, true);
        if (prepare)
            for (StageLayout* layout : layouts) prepare(*layout);
        stage.Init(GameModeType::Raid, rule.customLayoutId, nullptr);
        stage.OnStartBattle();
        Line()->GetCommand<ArenaNet::GetWorldInfo>().Request(
            [](ResultCode) { Line()->GetCommand<ArenaNet::EnterGame>().Request([](ResultCode) {}); }, false);
    }

    Func<void(StageLayout&)> prepare;
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
};

struct LiveBattle : testing::Test {
    const BattleContent content;
};

TEST_F(LiveBattle, AHeroWalksStrikesAndWinsByWhatHisServerSays) {
    SoloRaid raid(2000);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    ASSERT_TRUE(SoloRaid::Hero());
    EXPECT_TRUE(SoloRaid::Hero()->HasControlAuthority());
    const Vec3 start = SoloRaid::Hero()->Position();
    EXPECT_TRUE(raid.Play(3, [start] {
        SoloRaid::Hero()->ActionSystem().MoveTo(start + Vec3{2, 0, 0}, MoveType::Normal, true);
        return Length(SoloRaid::Hero()->Position() - start) > 1;
    }));
    int behind = 0;  // what the server knows already and is on its way here
    constexpr int FramesOnTheWay = 3;
    SoloRaid::Attack();
    const auto& world = SoloRaid::Server().CurrentGame()->GetWorld();
    ASSERT_TRUE(raid.Play(120, [&] {
        const bool agree = std::ranges::all_of(ActorManager::Instance().Actors(), [&world](const auto& actor) {
            const auto* known = actor && actor->NetId != 0 ? world.FindActor(actor->NetId) : nullptr;
            return !known || std::abs(known->Hp() - actor->CurHp()) <= 1;
        });
        behind = agree ? 0 : behind + 1;
        return behind > FramesOnTheWay || SoloRaid::Result() != BattleResult::None;
    }));
    EXPECT_EQ(SoloRaid::Result(), BattleResult::GameClear);
    EXPECT_LE(behind, FramesOnTheWay);
}

TEST_F(LiveBattle, WhoFallsAloneHasLost) {
    SoloRaid raid(1);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    SoloRaid::Attack();
    ASSERT_TRUE(raid.Play(200, [] { return SoloRaid::Result() != BattleResult::None; }));
    EXPECT_EQ(SoloRaid::Result(), BattleResult::GameOver);
}

TEST_F(LiveBattle, ALineThatBreaksIsMendedAndThePlayerLeadsHisHeroAgain) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    SoloRaid::Attack();
    ASSERT_TRUE(raid.Play(30, [] { return SoloRaid::Boss()->CurHpRatio() < 0.98f; }));
    const int32_t heroId = SoloRaid::Hero()->NetId;
    const float hurt = SoloRaid::Boss()->CurHpRatio();
    const Ref<IActor> former = SoloRaid::Hero();
    SoloRaid::Line()->Disconnect();
    ASSERT_TRUE(raid.Play(10, [&former] { return !former && SoloRaid::Hero(); }));
    EXPECT_EQ(SoloRaid::Hero()->NetId, heroId);
    EXPECT_NEAR(SoloRaid::Boss()->CurHpRatio(), hurt, 0.02f);
    SoloRaid::Attack();
    EXPECT_TRUE(raid.Play(30, [hurt] { return SoloRaid::Boss()->CurHpRatio() < hurt - 0.02f; }));
}

TEST_F(LiveBattle, TheGroundTellsItsServerWhoStepsOnItAndAWayOpens) {
    std::vector<Ref<GameObject>> embers, ways;
    constexpr int32_t Way = 3;
    SoloRaid raid(60, [&](StageLayout& layout) {
        const auto create = [&](const char* name) -> GameObject& {
            GameObject& object = layout.GetWorld().Create(name, &layout.Object());
            object.SetPosition({500, 0, 500});
            return object;
        };
        GameObject &ember = create("Embers"), &way = create("Way");
        ember.GetOrAdd<Collider>().Set({}, {4, 4, 4}, 0);
        ember.GetOrAdd<ArenaDamageArea>().areaName = "Embers";
        GameObject& light = layout.GetWorld().Create("Light", &way);
        WarpPoint& point = way.GetOrAdd<WarpPoint>();
        point.id = Way;
        point.configs = {{WarpPoint::ConfigType::Active, &light}};
        point.Activate(false);
        embers.emplace_back(&ember);
        ways.emplace_back(&light);
    });
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    Arena::Virtual::World& world = SoloRaid::Server().CurrentGame()->GetWorld();
    std::vector<std::string> told;
    world.onArea = [&told](const auto& actor, const String& name, bool isInside) {
        if (actor.IsHero()) told.push_back(std::string(name.View()) + (isInside ? " in" : " out"));
    };
    const auto move = [&embers](Vec3 place) {
        for (const auto& ember : embers)
            if (ember) ember->SetPosition(place);
    };
    move(SoloRaid::Hero()->Position());
    EXPECT_TRUE(raid.Play(3, [&] { return told.size() == 1; }));
    move({500, 0, 500});
    EXPECT_TRUE(raid.Play(3, [&] { return told.size() == 2; }));
    EXPECT_EQ(told, (std::vector<std::string>{"Embers in", "Embers out"}));

    const auto isOpen = [&ways] { return std::ranges::any_of(ways, [](const auto& way) { return way && way->IsActive(); }); };
    EXPECT_FALSE(isOpen());
    Arena::Protocol::ActivatePortalNotifyMsg open;
    open.set_id(Way);
    world.Broadcast(ArenaPacketId::NET_ARENA_ACTIVATE_PORTAL, open);
    EXPECT_TRUE(raid.Play(3, isOpen));
}

TEST(LiveMoves, ACopyArrivesWithTheWalker) {
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, 500), 5.333f, 0.001f);
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, -200), 3.636f, 0.001f);
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, 2500), -16, 0.001f);
}

}  // namespace
}  // namespace game
