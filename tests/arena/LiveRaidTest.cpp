/*
 * Checks the rules of live raids, duels and hunts by playing them with a server in the same
 * process. A SoloBattle is given a function that creates the game on the server; its Play then
 * runs until a condition holds or the given seconds are over. Find looks up an actor on the client
 * and Served gives the server's counterpart, so a test can act on one side and watch the other.
 * Several tests break the line on purpose, after which the client's actors are new and references
 * to the old ones must not be used.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "arena/battle/ArenaSystem.h"
#include "arena/room/LiveBattle.h"
#include "arena/server/ActorInfo.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/SkillButtons.h"
#include "data/GameType.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

using Arena::GameState;

// Looks on the client only. The tests wait until this gives something before they use it, since
// actors appear some time after the game is created.
IActor* Find(int32_t race) { return ActorManager::Instance().FindActorByRaceType(race); }
// Follows the net id from a client actor to the server's. Neither the argument nor the answer is
// checked for null, so the actor must exist on both sides.
Arena::Virtual::Actor& Served(const IActor* actor) { return *SoloBattle::Server().CurrentGame()->GetWorld().FindActor(actor->NetId); }

TEST(LiveRaid, ARoarSlowsHeroesOnceAndNoLongerThanTheBossLives) {
    constexpr int32_t Boss = 10002;
    const BattleContent content;
    SoloBattle raid(4, 2000, [](Arena::Virtual::Server& server) {
        RaidCardSchema card;
        card.type = card.degree = card.randSeed = 1;
        card.bossType = Boss;
        server.CreateGame(card, true, [](auto*) {});
    });
    ASSERT_TRUE(raid.Play(10, [] { return SoloBattle::Line()->GameState() == GameState::Play && Find(Boss); }));
    // He must live through more than three minutes of fighting, or the slowing would end too early
    // to show whether it adds up.
    Served(Find(Boss)).ChangeImmortal(true);
    SoloBattle::Hero()->AISystem().ChangeBehaviorTree("Hero_Arena_NonControllable");
    SoloBattle::Hero()->AISystem().SetLockOnTarget(Find(Boss));
    // Measured before any roar; both the slowing and the recovery at the end are judged by this
    // speed.
    const float own = SoloBattle::Hero()->MoveSpeed();
    float once = 0;
    // The first lower speed is kept as the condition finds it. If later roars added to the first,
    // the speed after 180 more seconds would be lower than this one.
    ASSERT_TRUE(raid.Play(60, [&] { return (once = SoloBattle::Hero()->MoveSpeed()) < own; }));
    raid.Play(180, [] { return false; });
    EXPECT_EQ(SoloBattle::Hero()->MoveSpeed(), once);
    Served(Find(Boss)).SelfDestruct();
    // The slowing has to go with the boss: within 3 seconds the speed must be exactly what it was
    // at first.
    EXPECT_TRUE(raid.Play(3, [&] { return SoloBattle::Hero()->MoveSpeed() == own; }));
}

/// Heroes choose their things by whom they are to fight: a boss is an elite, a rival no creature.
TEST(LiveFights, KnowWhomTheyAreAgainst) {
    constexpr int32_t Boss = 10087;
    const BattleContent content;
    const auto begun = [] { return SoloBattle::Line()->GameState() == GameState::Play && SoloBattle::Hero(); };
    {
        // This battle lives in a block of its own, so that it is gone before the next begins: line
        // and hero are reached through static functions, which know of one battle.
        SoloBattle raid(4, 60, [](Arena::Virtual::Server& server) {
            RaidCardSchema card;
            card.type = card.degree = card.randSeed = 1;
            card.bossType = Boss;
            server.CreateGame(card, true, [](auto*) {});
        });
        ASSERT_TRUE(raid.Play(10, [&] { return begun() && Find(Boss); }));
        EXPECT_TRUE(Find(Boss)->HasTag(EliteActor));
        EXPECT_EQ(IStage::CurrentRules().BattleKind(), BattleType::Normal);
        EXPECT_FALSE(SoloBattle::Hero()->Parameter().DoesApplyStrongWeakTagDamage());
    }
    // A duel and a dominion differ in the kind that the rules report, but in both the elements
    // must count, unlike in the raid above.
    for (const auto& [game, kind] : {std::pair(GameType::Make(GameCategoryType::Duel, 0, 0), BattleType::PvP),
                                     {GameType::Make(GameCategoryType::Dominion, 2, 0), BattleType::Dominion}}) {
        SoloBattle battle(4, 60, [game = game](Arena::Virtual::Server& server) {
            // The game must exist before the rival can be taken in, as CurrentGame is what
            // receives him. He stands on the blue side.
            server.CreateGame(game, true, false, Empty, [](auto*) {});
            const auto rival = std::make_shared<ActorSchema>();
            rival->_id = rival->teamId = "rival";
            rival->race = rival->grade = rival->level = 1;
            server.CurrentGame()->TakeIn(int32_t(TeamFlagType::Blue), *Arena::Virtual::ActorInfo::Create(rival, "Rival"));
        });
        ASSERT_TRUE(battle.Play(20, begun));
        EXPECT_EQ(IStage::CurrentRules().BattleKind(), kind);
        EXPECT_TRUE(SoloBattle::Hero()->Parameter().DoesApplyStrongWeakTagDamage());  // elements count among heroes
    }
}

/// The line breaks while the hero lies there: the player is asked again whether he comes back.
TEST(LiveRaid, WhoeverComesBackToHisFallenHeroDecidesAboutHim) {
    const BattleContent content;
    SoloBattle raid(4, 60, [](Arena::Virtual::Server& server) {
        RaidCardSchema card;
        card.type = card.degree = card.randSeed = 1;
        card.bossType = 10002;
        server.CreateGame(card, true, [](auto*) {});
    });
    ASSERT_TRUE(raid.Play(10, [] { return SoloBattle::Line()->GameState() == GameState::Play && SoloBattle::Hero(); }));
    struct Asked {
        Ref<IActor> hero;
        float left = 0;
        int times = 0;
    } asked;
    // The handler is shared by the whole program, so the former one is kept here and put back
    // below.
    const Func<void(IActor&, bool)> shown = static_cast<Func<void(IActor&, bool)>&>(LiveBattle::fell);
    // This holds a reference to a local variable. Until the handler is put back only EXPECTs are
    // used, because a failing ASSERT would leave the test with the handler still pointing there.
    LiveBattle::fell = [&asked](IActor& hero, bool canRevive) {
        EXPECT_TRUE(canRevive);
        asked = {&hero, ArenaSystem::Of(hero)->ReviveDuration(), asked.times + 1};
    };
    Served(SoloBattle::Hero()).SelfDestruct();
    EXPECT_TRUE(raid.Play(2, [&] { return asked.times == 1; }));
    // Follows the hero who fell, to show later that the second question was about a new actor and
    // not about him.
    const Ref<IActor> former = asked.hero;
    SoloBattle::Line()->Disconnect();
    // The count must go from 1 to 2 without another fall on the server; only the new line can have
    // caused it.
    EXPECT_TRUE(raid.Play(5, [&] { return asked.times == 2; }));
    LiveBattle::fell = shown;
    EXPECT_FALSE(former);
    ASSERT_TRUE(asked.hero);
    EXPECT_GT(asked.left, 0);
    int steps = 0;
    // Listens to the new hero for two seconds. If his fall were played again for him, its actions
    // would be counted here.
    asked.hero->Events().ActionArgExecuted.Add([&steps](IActor&, const ActionArg::Header&) { ++steps; });
    raid.Play(2, [] { return false; });
    EXPECT_EQ(steps, 0) << "he has fallen once, and isn't heard falling again";
}

/// Nothing hurts this one while the great skill goes on, and nobody hears of its end when the line has broken by then.
TEST(LiveRaid, AHeroWhoseLineBreaksInAGreatSkillCanBeHurtAgain) {
    const BattleContent content;
    SoloBattle raid(10, 60, [](Arena::Virtual::Server& server) {
        RaidCardSchema card;
        card.type = card.degree = card.randSeed = 1;
        card.bossType = 10002;
        server.CreateGame(card, true, [](auto*) {});
    });
    ASSERT_TRUE(raid.Play(10, [] { return SoloBattle::Line()->GameState() == GameState::Play && SoloBattle::Hero() && Find(10002); }));
    // Asking this has an effect: it strikes the hero for one point on the server and tells whether
    // his hit points went down. Play asks it again and again, so he loses a point each time it is
    // true.
    const auto isHurt = [] {
        Arena::Protocol::ExecCmd blow, relayed;
        blow.add_orders(int32_t(CmdArgType::Damage));
        blow.add_orders(0);
        blow.add_damage()->set_target(SoloBattle::Hero()->NetId);
        blow.mutable_damage(0)->set_hpdmg(1);
        const float before = Served(SoloBattle::Hero()).Hp();
        Served(Find(10002)).ExecCmd(blow, relayed);
        return Served(SoloBattle::Hero()).Hp() < before;
    };
    IActor& hero = *SoloBattle::Hero();
    hero.Exec(&ExecuteActionCmd::Create(hero, hero.SkillSystem().UltimateSkill()->FirstAnimation(), {}));
    // The skill needs a moment to reach the server; the line may break only once a blow has been
    // seen to do nothing.
    ASSERT_TRUE(raid.Play(1, [&] { return !isHurt(); }));
    // The reference `hero` above is of no use once the line breaks. This one turns false instead,
    // and isHurt looks the hero up anew in each call.
    const Ref<IActor> former = &hero;
    SoloBattle::Line()->Disconnect();
    ASSERT_TRUE(raid.Play(10, [&former] { return !former && SoloBattle::Hero(); }));
    EXPECT_TRUE(raid.Play(1, isHurt));
}

/// A great boss with two hired heroes, whom this machine leads.
void BeginHunt(Arena::Virtual::Server& server) {
    constexpr int32_t Hunted = 100'000;  // by all companies, who pay for the trunks so
    server._CreateGame(GameType::Make(GameCategoryType::WorldBoss, 1, 1), true, false, Hunted, -1, -1, Empty);
    for (const int32_t race : {3, 6}) {
        const auto hired = std::make_shared<ActorSchema>();
        hired->_id = "hired" + std::to_string(race);
        hired->teamId = "friend" + std::to_string(race);
        hired->race = race;
        hired->grade = 6;
        hired->level = 400;
        server.CurrentGame()->TakeIn(int32_t(TeamFlagType::Red), *Arena::Virtual::ActorInfo::Create(hired, "Friend"));
    }
}

TEST(LiveRaid, HiredHeroesStayWithTheirLeaderAndLeaveTheTrunksToHim) {
    const BattleContent content;
    SoloBattle hunt(4, 400, BeginHunt);
    ASSERT_TRUE(
        hunt.Play(20, [] { return SoloBattle::Line()->GameState() == GameState::Play && SoloBattle::Hero() && Find(3) && Find(6); }));
    constexpr int32_t Boss = 14000;
    ASSERT_TRUE(Find(Boss));
    Served(Find(Boss)).ChangeImmortal(true);  // the hunt would end with him, and they'd leave
    int trunks = 0, taken = 0;                // by the hired ones: a wide blow of his own may open some
    constexpr Vec3 OutOfHisReach{0, 0, 5};    // whatever is nearer he strikes by himself
    for (const auto& actor : ActorManager::Instance().Actors()) {
        // Places in the list of actors can be empty, so null is passed over before the question
        // whether it is a trunk.
        if (!actor || !actor->IsTreasureBox()) continue;
        ++trunks;
        actor->SetPosition(SoloBattle::Hero()->Position() + OutOfHisReach);
        // Adds 1 when the opener is anybody but the leader, who may open trunks without harm to
        // the test.
        actor->Events().Died.Add([&taken](IActor&, IActor* opener) { taken += opener != SoloBattle::Hero(); });
    }
    // Without this the test would also pass if there were no trunks to be tempted by.
    ASSERT_GE(trunks, 2);
    hunt.Play(20, [] { return false; });
    EXPECT_EQ(taken, 0);

    Served(Find(Boss)).SelfDestruct();  // for five seconds they stay
    const Vec3 here = SoloBattle::Hero()->Position();
    // Even after the boss is gone the leader must still control their group, or calling them
    // together would mean nothing.
    EXPECT_EQ(Find(3)->Group().ControlActor(), SoloBattle::Hero());
    ASSERT_TRUE(Stage::PlayerGroup()->Assemble(here, true));
    const auto isHere = [here](const IActor* one) { return one && Length(one->Position() - here) < 2; };
    // Both must come within a distance of 2 of where he stood when he called, before the five
    // seconds are over.
    EXPECT_TRUE(hunt.Play(5, [&] { return isHere(Find(3)) && isHere(Find(6)); }));
}

TEST(LiveRaid, ATrunkThatIsOpenedWhenAllAreHurtMendsAll) {
    constexpr int32_t TrunkOfMending = 20003;
    const BattleContent content;
    SoloBattle hunt(4, 400, BeginHunt);
    ASSERT_TRUE(hunt.Play(20, [] { return SoloBattle::Hero() && Find(3) && Find(6) && Find(TrunkOfMending); }));
    const std::vector<IActor*> company = {SoloBattle::Hero(), Find(3), Find(6)};
    // Brings all three down to half on the server, with nobody named as the attacker.
    for (const IActor* one : company) Served(one).PreDecreaseHp(Served(one).MaxHp() / 2, nullptr);
    Arena::Virtual::Actor &trunk = Served(Find(TrunkOfMending)), &leader = Served(SoloBattle::Hero());
    // The leader is named as the one who opens it. The answer is asserted, since a trunk that took
    // no harm would mend nobody.
    ASSERT_TRUE(trunk.PreDecreaseHp(trunk.Hp(), &leader));
    trunk.PostDecreaseHp(&leader);
    // Half is 0.3 away from 0.8, so nobody passes before the trunk has worked; afterwards a share
    // between 0.75 and 0.85 is accepted.
    const auto isMended = [](const IActor* one) { return std::abs(one->CurHp() / one->Parameter().MaxHp() - 0.8f) < 0.05f; };
    EXPECT_TRUE(hunt.Play(2, [&] { return std::ranges::all_of(company, isMended); }));
}

/// A healer who leads has nobody in his company but himself there.
TEST(LiveRaid, AHealersSkillIsAimedAtTheWeakestOfAllCompanies) {
    const BattleContent content;
    SoloBattle hunt(15, 400, BeginHunt);
    ASSERT_TRUE(hunt.Play(20, [] { return SoloBattle::Line()->GameState() == GameState::Play && SoloBattle::Hero() && Find(3); }));
    IActor &healer = *SoloBattle::Hero(), &hurt = *Find(3);
    const auto& mind = dynamic_cast<const AISystem&>(healer.AISystem());
    const auto& skills = healer.SkillSystem().ControllSkills();
    // The button needs the skill that starts with this animation, wherever it stands among the
    // hero's skills.
    const auto beam = std::ranges::find(skills, AnimationStateType::Skill1, &Skill::FirstAnimation);
    ASSERT_NE(beam, skills.end());
    // Builds a button of its own with only a collider and the skill's controller, so no battle
    // screen has to be open to press it.
    GameObject& button = healer.GetWorld().Create("Button");
    UICollider& touched = button.Add<UICollider>();
    button.Add<UIControlActorSkillController_Joystick>().Set(&**beam);
    PlayerController::Instance().SetIsActive(true);
    // Lets a few frames pass, so that the new button and the controller are at work before the
    // press.
    hunt.Play(0.1f, [] { return false; });

    // Both are hurt, the friend to a half and the healer to nine tenths. An aim at himself would
    // therefore be a wrong choice and not just the lack of another. No frame passes between this
    // and the press, so nothing can change the numbers.
    hurt.SetCurHp(hurt.Parameter().MaxHp() / 2);
    healer.SetCurHp(healer.Parameter().MaxHp() * 0.9f);
    touched.Pressed(true);
    // The press may be carried out at once or wait its turn, so the aim is taken from the current
    // order if there is one and otherwise from the next.
    const std::optional<Vec3> aim =
        (mind.CurrentReserved().state != AnimationStateType::None ? mind.CurrentReserved() : mind.NextReserved()).target.vec;
    ASSERT_TRUE(aim);
    // Height is left out of the direction. For an aim of length one, 0.99 allows about 8 degrees
    // to either side.
    EXPECT_GT(Dot(*aim, Normalized((hurt.Position() - healer.Position()) * Vec3{1, 0, 1})), 0.99f);
}

}  // namespace
}  // namespace game
