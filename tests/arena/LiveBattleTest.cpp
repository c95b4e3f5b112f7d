/*
 * Plays raids of one hero against a boss, with client and server running together, and checks that
 * what the client shows follows the server, above all after the line was cut. SoloRaid opens the
 * game, Play lets it run until a condition holds or the given seconds are over, and Attack hands
 * the hero to a mind. The raid tests wait for the Play state and the actor they need, then change
 * one side and watch the other. A reconnect brings a new hero object, so Hero() has to be asked
 * again and Attack repeated.
 */
#include <gtest/gtest.h>

#include "arena/battle/ArenaSystem.h"
#include "arena/battle/LiveGround.h"
#include "arena/battle/LiveMoves.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SkillOperations.h"
#include "battle/rules/stage/StageLayout.h"
#include "data/SkillRecords.h"
#include "engine/physics/Collider.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

/// A raid of the first step.
struct SoloRaid : SoloBattle {
    // The level decides how the raid goes: the tests use 2000 to win, 1 to lose and 60 where the
    // fight has to last.
    explicit SoloRaid(int32_t level)
        : SoloBattle(4, level, [](Arena::Virtual::Server& server) {
              RaidCardSchema card;
              card.type = card.degree = card.randSeed = 1;
              card.bossType = 10002;
              server.CreateGame(card, true, [](auto*) {});
          }) {}
    static IActor* Boss() {
        // The same number as bossType on the card. Until the boss has appeared there is nothing to
        // find, and the tests use that as their sign to wait.
        return ActorManager::Instance().FindActorByFilter([](const IActor& actor) { return actor.Parameter().RaceType() == 10002; });
    }
    /// He goes for the boss, as if a finger held the button.
    static void Attack() {
        // Hero and boss must both exist by now, so the tests wait for them first.
        Hero()->AISystem().ChangeBehaviorTree("Hero_Arena_NonControllable");
        Hero()->AISystem().SetLockOnTarget(Boss());
    }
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
        // Actors without a NetId, or unknown to the server, have nothing to compare and pass. A
        // difference of up to 1 in health is let through.
        const bool agree = std::ranges::all_of(ActorManager::Instance().Actors(), [&world](const auto& actor) {
            const auto* known = actor && actor->NetId != 0 ? world.FindActor(actor->NetId) : nullptr;
            return !known || std::abs(known->Hp() - actor->CurHp()) <= 1;
        });
        // Counts frames of disagreement in a row, since news needs a moment to arrive. One
        // agreeing frame sets it back to 0; a fourth bad one in a row ends the play, and the
        // checks below tell that from a finished battle.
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
    // Below 0.98, a boss who came back with full health would be more than the tolerated 0.02 away
    // from the remembered value, so the check after the reconnect can tell the two apart.
    ASSERT_TRUE(raid.Play(30, [] { return SoloRaid::Boss()->CurHpRatio() < 0.98f; }));
    const int32_t heroId = SoloRaid::Hero()->NetId;
    const float hurt = SoloRaid::Boss()->CurHpRatio();
    const Ref<IActor> former = SoloRaid::Hero();
    SoloRaid::Line()->Disconnect();
    // The reference empties when the old hero is gone; waiting for that keeps the test from taking
    // him for the new one.
    ASSERT_TRUE(raid.Play(10, [&former] { return !former && SoloRaid::Hero(); }));
    EXPECT_EQ(SoloRaid::Hero()->NetId, heroId);
    EXPECT_NEAR(SoloRaid::Boss()->CurHpRatio(), hurt, 0.02f);
    SoloRaid::Attack();
    // The drop must exceed the same 0.02, so that it shows new blows and not the tolerance.
    EXPECT_TRUE(raid.Play(30, [hurt] { return SoloRaid::Boss()->CurHpRatio() < hurt - 0.02f; }));
}

TEST_F(LiveBattle, AHeroWhoseLineBreaksHasNotToWaitAgainForHisGreatSkill) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    constexpr auto Charge = ActorStackType::CommonSkillPowerStack, Mark = ActorStackType::DinMarking;
    constexpr float Long = 1000, Loaded = 4;
    const auto great = [] { return SoloRaid::Hero()->SkillSystem().UltimateSkill(); };
    ASSERT_TRUE(great());
    great()->InvalidateCooldown();
    const float whole = great()->CoolDownDelay();
    ASSERT_GT(whole, 2 * Loaded);
    ActorStacks& had = SoloRaid::Hero()->ChangeParameter().Stacks;
    // 2 and 1 make 3 of the charge, while the mark is counted by who set it. Long keeps them from
    // running out during the test.
    had.Add(SoloRaid::Hero(), Charge, ActorStackTag::None, Long, 2, -1);
    had.Add(SoloRaid::Hero(), Charge, ActorStackTag::None, Long, 1, -1);
    had.Add(SoloRaid::Boss(), Mark, ActorStackTag::UniqueByInvoker, Long, 1, -1);
    ASSERT_TRUE(raid.Play(30, [&] { return great()->CoolDownDelay() < whole - Loaded; }));

    // The second pass cuts a line whose state was itself restored, so anything lost or doubled on
    // the way back shows.
    for (int time = 0; time < 2; ++time) {
        const Ref<IActor> former = SoloRaid::Hero();
        SoloRaid::Hero()->SetCurMp(1);
        SoloRaid::Line()->Disconnect();
        ASSERT_TRUE(raid.Play(10, [&former] { return !former && SoloRaid::Hero(); }));
        EXPECT_LT(SoloRaid::Hero()->CurMpRatio(), 0.5f);
        // A cooldown started anew would stand near whole and a forgotten one at 0; the two bounds
        // rule out both.
        EXPECT_LE(great()->CoolDownDelay(), whole - Loaded);
        EXPECT_GT(great()->CoolDownDelay(), 0);
        const ActorStacks& has = SoloRaid::Hero()->Parameter().Stacks;
        EXPECT_EQ(has.Count(Charge), 3);
        EXPECT_EQ(has.CountBy(Mark, SoloRaid::Boss()), 1);
    }
}

TEST_F(LiveBattle, WhatASkillGivesTogetherArrivesTogetherAndSaysForWhom) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    IActor& hero = *SoloRaid::Hero();
    SkillOpDataGroup group;
    for (const auto ability : {ActorAbilityType::Hp, ActorAbilityType::MoveSpdRate, ActorAbilityType::Critical}) {
        const auto op = std::make_shared<SkillAddBuffOpData>();
        op->abilityType = int32_t(ability);
        op->fixAmount = 7;
        op->keepTime = 1000'000;
        group.addBuffOp.push_back(op);
    }
    std::vector<ActorAbilityType> heard;
    hero.Events().BuffAdded.Add([&heard](IActor&, const BuffInfo& info) {
        // The amount 7 marks this test's buffs among others. Health is not heard here as a buff
        // for one and shows in MaxHp instead, which is why two are awaited for three operations.
        if (info.isForOne && info.amount == 7) heard.push_back(info.ability);
    });
    const float before = hero.MaxHp();
    std::vector<ActorCmd*> commands;
    HitContext context;
    context.targetType = TargetType::Self;
    MakeCommands({*hero.SkillSystem().UltimateSkill(), &hero, hero, context, commands}, group);
    // Three operations in one group must become one command, so that they cannot arrive apart.
    ASSERT_EQ(commands.size(), 1u);
    hero.Exec(commands.front());
    EXPECT_TRUE(raid.Play(5, [&] { return heard.size() == 2; }));
    EXPECT_EQ(heard, (std::vector{ActorAbilityType::MoveSpdRate, ActorAbilityType::Critical}));
    EXPECT_EQ(hero.MaxHp(), before + 7);
}

TEST_F(LiveBattle, WhoWasCalledServesHisMasterAlsoOnceALineWasMended) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    Arena::Protocol::ExecCmd call, relayed;
    call.add_orders(int32_t(CmdArgType::Summon));
    call.add_orders(0);
    auto& summon = *call.add_summon();
    summon.set_racetype(11);
    summon.set_maxhp(1000);
    summon.set_duration(1000);
    summon.add_poslist();
    // The summons goes straight into the server's actor, not through the client's hero. After the
    // reconnect the servant must be found under the new hero object, which did not call him
    // itself.
    SoloRaid::Server().CurrentGame()->GetWorld().FindActor(SoloRaid::Hero()->NetId)->ExecCmd(call, relayed);

    const Ref<IActor> former = SoloRaid::Hero();
    SoloRaid::Line()->Disconnect();
    ASSERT_TRUE(raid.Play(10, [&former] { return !former && SoloRaid::Hero(); }));
    EXPECT_TRUE(SoloRaid::Hero()->SummonMaster().HasAnySlaveAlive());
}

TEST_F(LiveBattle, WhoLosesTheLineBetweenTheBosssDeathAndTheEndHearsThatHeHasWon) {
    SoloRaid raid(2000);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    SoloRaid::Attack();
    // The boss is dead but the result is still open; the line has to break within this gap.
    ASSERT_TRUE(raid.Play(120, [] { return SoloRaid::Line()->BossKillTime() > 0; }));
    ASSERT_EQ(SoloRaid::Result(), BattleResult::None);
    const int64_t end = SoloRaid::Line()->GameEndTime();
    const Ref<IActor> former = SoloRaid::Hero();
    SoloRaid::Line()->Disconnect();
    ASSERT_TRUE(raid.Play(4, [&former] { return !former && SoloRaid::Hero(); }));
    EXPECT_EQ(SoloRaid::Line()->GameEndTime(), end) << "a few seconds, as he read before";
    EXPECT_EQ(SoloRaid::Line()->ExGameState(), Arena::ExGameState::WaitForEnd) << "only people go on";
    ASSERT_TRUE(raid.Play(20, [] { return SoloRaid::Result() != BattleResult::None; }));
    EXPECT_EQ(SoloRaid::Result(), BattleResult::GameClear);
}

TEST_F(LiveBattle, TheGroundTellsItsServerWhoStepsOnItAndAWayOpens) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    GameObject& layout = Stage::Instance()->Layout()->Object();
    const auto create = [&layout](const char* name) -> GameObject& { return layout.GetWorld().Create(name, &layout); };
    GameObject &embers = create("Embers"), &way = create("Way"), &light = create("Light");
    embers.GetOrAdd<Collider>().Set({}, {4, 4, 4}, 0);
    embers.GetOrAdd<ArenaDamageArea>().areaName = "Embers";
    constexpr int32_t Way = 3;
    WarpPoint& point = way.GetOrAdd<WarpPoint>();
    point.id = Way;
    point.configs = {{WarpPoint::ConfigType::Active, &light}};
    // Also puts the light out, as it is tied to the Active state; the server's message with the
    // same id has to bring it back.
    point.Activate(false);

    Arena::Virtual::World& world = SoloRaid::Server().CurrentGame()->GetWorld();
    std::vector<std::string> told;
    world.onArea = [&told](const auto& actor, const String& name, bool isInside) {
        if (actor.IsHero()) told.push_back(std::string(name.View()) + (isInside ? " in" : " out"));
    };
    // The ground is moved instead of the hero: onto him for the entry, then far away for the exit.
    // Each report is awaited before the next step, so that neither is skipped.
    embers.SetPosition(SoloRaid::Hero()->Position());
    EXPECT_TRUE(raid.Play(3, [&] { return told.size() == 1; }));
    embers.SetPosition({500, 0, 500});
    EXPECT_TRUE(raid.Play(3, [&] { return told.size() == 2; }));
    EXPECT_EQ(told, (std::vector<std::string>{"Embers in", "Embers out"}));

    EXPECT_FALSE(light.IsActive());
    Arena::Protocol::ActivatePortalNotifyMsg open;
    open.set_id(Way);
    world.Broadcast(ArenaPacketId::NET_ARENA_ACTIVATE_PORTAL, open);
    EXPECT_TRUE(raid.Play(3, [&light] { return light.IsActive(); }));

    std::vector<std::string> panels;
    Stage& stage = *Stage::Instance();
    stage.SubUiShown.Add(&layout, [&panels](const BattleSubUi& panel) { panels.push_back(std::string(panel.name.View())); });
    stage.SubUiHidden.Add(&layout, [&panels](const String& name) { panels.push_back("no " + std::string(name.View())); });
    Arena::Protocol::EnterPortalNotifyMsg waits;
    Arena::Protocol::ExitPortalNotifyMsg goes;
    // The boss comes first, and no panel may appear for him; the two entries awaited are the
    // hero's.
    for (const int32_t id : {SoloRaid::Boss()->NetId, SoloRaid::Hero()->NetId}) {
        waits.set_id(id);
        goes.set_id(id);
        world.Broadcast(ArenaPacketId::NET_ACTOR_ENTER_PORTAL_NOTIFY, waits);
        world.Broadcast(ArenaPacketId::NET_ACTOR_EXIT_PORTAL_NOTIFY, goes);
    }
    EXPECT_TRUE(raid.Play(3, [&panels] { return panels.size() == 2; }));
    EXPECT_EQ(panels, (std::vector<std::string>{"UIArenaPortalState", "no UIArenaPortalState"})) << "only while he waits himself";
}

/// What our own servers never say: they heal by RecoveryNotify, and nobody is carried off on their grounds.
TEST_F(LiveBattle, AServerMayAlsoHealAndCarrySomebody) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Boss(); }));
    const IActor& boss = *SoloRaid::Boss();
    Arena::Virtual::World& world = SoloRaid::Server().CurrentGame()->GetWorld();
    // With his mind on the server switched off, he does not walk away from the places he is put
    // in.
    world.FindActor(boss.NetId)->EnableAi(false, true);
    const auto tell = [&](ArenaPacketId id, auto message) {
        message.set_id(boss.NetId);
        world.Broadcast(id, message);
    };
    const auto isAt = [&](Vec3 place) { return Length(boss.Position() - place) < 0.1f; };
    Arena::Protocol::IncHpNotifyMsg healed;
    // The value is the new health, not an addition: a boss at full health goes down to half.
    healed.set_hp(boss.MaxHp() / 2);
    tell(ArenaPacketId::NET_ACTOR_INC_HP_NOTIFY, healed);
    EXPECT_TRUE(raid.Play(1, [&] { return std::abs(boss.CurHpRatio() - 0.5f) < 0.01f; }));
    Arena::Protocol::WarpNotifyMsg carried;
    carried.set_x(3);
    carried.set_z(-2);
    tell(ArenaPacketId::NET_ACTOR_WARP_NOTIFY, carried);
    EXPECT_TRUE(raid.Play(1, [&] { return isAt({3, 0, -2}); }));
    Arena::Protocol::ChangeStateNotifyMsg set;
    set.set_x(-1);
    set.set_z(2);
    set.set_state(int32_t(AnimationStateType::Victory1));
    tell(ArenaPacketId::NET_ACTOR_CHANGE_STATE_NOTIFY, set);
    EXPECT_TRUE(raid.Play(1, [&] { return isAt({-1, 0, 2}) && boss.AnimationSystem().CurState() == AnimationStateType::Victory1; }));
}

TEST_F(LiveBattle, WhoeverCameAlongStillStandsThereAtTheEnd) {
    SoloRaid raid(60);
    ASSERT_TRUE(raid.Play(10, [] { return SoloRaid::Line()->GameState() == Arena::GameState::Play && SoloRaid::Hero(); }));
    const Ref<IActor> hero(SoloRaid::Hero());
    ArenaSystem::Of(*hero)->IsBot = true;  // as if somebody else had brought him
    // The battle is decided before the server takes him away, which is the case in which he has to
    // stay.
    Stage::Instance()->Decide(BattleResult::GameClear);
    Arena::Protocol::DespawnNotifyMsg away;
    away.set_id(hero->NetId);
    SoloRaid::Server().CurrentGame()->GetWorld().Broadcast(ArenaPacketId::NET_ACTOR_DESPAWN_NOTIFY, away);
    // The condition never holds, so the whole half second runs and the message has time to arrive.
    raid.Play(0.5f, [] { return false; });
    EXPECT_TRUE(hero);
}

TEST(LiveMoves, ACopyArrivesWithTheWalker) {
    // A way of 8 at speed 4 takes 2 seconds. 500 ms late leaves 1.5 seconds, and 8 / 1.5 = 5.333;
    // 200 ms early gives 2.2 seconds and 3.636. At 2500 ms late the time left is -0.5, hence -16:
    // a negative speed means that the walker is already there.
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, 500), 5.333f, 0.001f);
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, -200), 3.636f, 0.001f);
    EXPECT_NEAR(LiveMoves::CatchUpSpeed(8, 4, 2500), -16, 0.001f);
}

}  // namespace
}  // namespace game
