/*
 * Plays live battles against a server in the same process and checks what the screen shows against
 * what that server holds. Begin starts a battle from a line of steps and stills its heroes; after
 * that a test changes actors on the server's side and lets TimeUntil run frames until the client
 * shows it. Server actors and client actors are different objects joined by their net id, so a
 * test has to know which side it touches. The last test writes many screens down as one text and
 * compares it with a stored one.
 */
#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>

#include "arena/battle/ArenaSystem.h"
#include "arena/battle/LivePotions.h"
#include "arena/net/NetworkService.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "arena/solo/Server.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageObject.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "screens/raid/ArenaUtil.h"
#include "tests/battle/BattleSources.h"
#include "tests/pages/PageInWords.h"
#include "tests/pages/PagesFixture.h"
#include "ui/UIMessagePopup.h"

namespace game {
namespace {

using Arena::Virtual::Actor;

/// Somebody who reads what a live battle's panels say while nobody fights. His device's clock is an hour behind the servers'.
class LivePanels : public SameEachTime, public RoadFixture {
protected:
    // The usual hook is kept and called first, so the check for a message popup comes on top of
    // what the fixture does before a frame. Looking in each frame also catches a popup that is
    // gone again before the battle is reached.
    LivePanels() {
        UseBuiltContent();
        TimeUtil::SyncTick(clock.UtcMs() + 3'600'000);
        app.beforeFrame = [this, usual = app.beforeFrame](float seconds) {
            usual(seconds);
            if (dynamic_cast<const UIMessagePopup*>(UIPopupBase::GetLastPopup())) wasTold = true;
        };
    }
    ~LivePanels() override { NetworkServiceManager::ShutdownAll(); }

    /// How many seconds of the battle went by until it was so; more than `most`: it never was.
    template <class Until>
    float TimeUntil(Until until, float most) {
        // The condition is asked before the first frame, so what is already so gives 0. When it
        // never comes true the loop ends with the first sum above `most`, which is why callers
        // compare the result with the same limit. With a condition that is always false this
        // simply lets time pass, and with a limit of 0 it still runs one frame.
        constexpr int32_t Step = 50;  // ms
        float seconds = 0;
        for (; !until() && seconds <= most; seconds += Step / 1000.0f) {
            clock.passed += Step;
            Frame(Step / 1000.0f);
        }
        return seconds;
    }
    // The ASSERTs in here leave only this method, not the test that called it. Callers therefore
    // check HasFailure() straight afterwards, before they touch a battle that may not exist.
    void Begin(const std::string& game) {
        wasTold = false;
        ASSERT_EQ(Do(game + "\n wait BattleView 60"), "");
        // The server's line can say Play before the screen has changed or the player's actor is
        // there, so all of it is asked together. Find may give null until there is a line.
        const auto isPlayed = [] {
            const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>();
            return line && line->GameState() == Arena::GameState::Play && IsIn(ViewType::BattleView) && Stage::PlayerActor();
        };
        ASSERT_LE(TimeUntil(isPlayed, 60), 60);
        EXPECT_FALSE(wasTold) << "nothing has to be said on the way, not even for a moment";
        // From here on heroes act only when a test makes them, which keeps times and hit points
        // predictable. Actors that join later aren't covered by this.
        for (Actor* hero : Heroes()) hero->EnableAi(false, true);
    }
    static Arena::Virtual::World& Battle() { return Arena::Virtual::Server::Instance().CurrentGame()->GetWorld(); }
    // The pointers belong to the server's world, so the list is gathered anew where it is needed
    // and not kept over a change of battle.
    static std::vector<Actor*> Heroes() {
        std::vector<Actor*> heroes;
        for (const auto& actor : Battle().Actors())
            if (actor->IsHero()) heroes.push_back(actor.get());
        return heroes;
    }
    // A text has to match as a whole: "50%" isn't found in a longer sentence. Use AllTexts for a
    // part of one.
    bool Reads(const std::string& text) {
        const auto texts = Driver::VisibleTexts(app.GetWorld());
        return std::ranges::find(texts, text) != texts.end();
    }
    std::string AllTexts() {
        std::string all;
        for (const std::string& text : Driver::VisibleTexts(app.GetWorld())) all += "\n" + text;
        return all;
    }
    // Counts the StageObjects in all scenes, whatever they are, so the number means something only
    // next to an earlier count.
    size_t PotionsInSight() {
        std::vector<StageObject*> objects;
        for (const auto& scene : app.GetWorld().Scenes())
            for (const auto& root : scene->Roots()) root->GetAllInChildren(objects);
        return objects.size();
    }

    BattleSources sources;
    // Once set it stays set until the next Begin, so a popup seen in a single frame still counts.
    bool wasTold = false;
};

// Takes all the hit points the target has left, on the server. The second call must follow the
// first, as the two halves of one blow.
void Strike(Actor& target, Actor& attacker) {
    target.PreDecreaseHp(target.Hp(), &attacker);
    target.PostDecreaseHp(&attacker);
}

TEST_F(LivePanels, TheLampsTakingItsPointsAndPotionsAreSeenAsTheServerHasThem) {
    Begin("lamps 1 3");
    // Begin's own assertions can't end this test, so it stops here if the battle hasn't begun.
    ASSERT_FALSE(HasFailure());
    // Once a torn line is mended, all who fight are new, and the panels go on with them.
    const Ref<IActor> before = Stage::PlayerActor();
    NetworkServiceManager::Find<NS_Arena>()->Disconnect();
    // The reference turns false when the old actor is gone. Waiting only for a player's actor
    // would succeed at once with the one from before the break.
    ASSERT_LE(TimeUntil([&before] { return !before && Stage::PlayerActor(); }, 20), 20);

    // Looked up only now, by the net id of the new client actor, since one taken before the break
    // might not be the one that fights on.
    Actor& own = *Battle().FindActor(Stage::PlayerActor()->NetId);
    // The server and the client each keep a position of their own, so he is put on the lamp on
    // both sides.
    own.SetPos({});
    Stage::PlayerActor()->SetPosition({});  // where the lamp stands
    EXPECT_NEAR(TimeUntil([&] { return Reads("50%"); }, 10), 4, 0.3f) << AllTexts();
    // The time counts from the moment 50% was read. The other half of the lamp takes 4 more
    // seconds, and 3 seconds at 4 points make 12 of 1000, which reads 1.2%.
    EXPECT_NEAR(TimeUntil([&] { return Reads("1.2%"); }, 20), 4 + 3, 0.3f) << "four points a second, of a thousand" << AllTexts();

    // The count from before the drop is the measure: two more must appear, and after both are used
    // the number must be the old one again.
    const size_t potions = PotionsInSight();
    for (int i = 0; i < 2; ++i) Battle().DropPotion({5, 5}, 0.1f);
    EXPECT_LE(TimeUntil([&] { return PotionsInSight() == potions + 2; }, 1), 1);
    // Goes over a copy, so that potions which vanish from the world when they are used can't upset
    // the loop.
    for (const auto& potion : std::vector(Battle().Potions()))
        NetworkServiceManager::Find<NS_Arena>()->GetCommand<ArenaNet::UsePotion>().Request(own.Id(), potion.id);
    EXPECT_LE(TimeUntil([&] { return PotionsInSight() == potions; }, 1), 1);

    Actor* beast = nullptr;  // of a camp beside the lamp
    // The camp may not be there yet, so up to 60 seconds are given for one of its actors to
    // appear. The result is left unread, as the assertion on the pointer below tells whether it
    // came.
    TimeUntil([&] {
        for (const auto& actor : Battle().Actors())
            if (actor->TeamFlag() == int32_t(TeamFlagType::Green)) beast = actor.get();
        return beast != nullptr;
    }, 60);
    ASSERT_TRUE(beast);
    Strike(*beast, own);
    EXPECT_LE(TimeUntil([&] { return Reads("59s"); }, 2), 2) << "what its fall gives his whole side" << AllTexts();

    const auto faces = [] {
        std::vector<int32_t> ids;
        // A place without an actor gives 0, so an emptied place shows up as a difference instead
        // of shortening the list.
        for (const auto& elem : BattleView::Instance()->HeroList()) ids.push_back(elem->Actor() ? elem->Actor()->NetId : 0);
        return ids;
    };
    const std::vector<int32_t> list = faces();
    ASSERT_EQ(list.size(), 3u);
    // The second of three is chosen, so that a hero who is put at either end of the list after his
    // return would be noticed.
    const Ref<IActor> fallen = ActorManager::Instance().FindActorByNetId(list[1]);
    Battle().FindActor(list[1])->SelfDestruct();
    ASSERT_LE(TimeUntil([&] { return fallen->IsDead(); }, 2), 2);
    Battle().FindActor(list[1])->Revive();
    ASSERT_LE(TimeUntil([&] { return !fallen; }, 2), 2) << "whoever gets up is made anew";
    // Gives the list half a second to take up the new actor before its order is compared.
    TimeUntil([] { return false; }, 0.5f);
    EXPECT_EQ(faces(), list) << "and keeps his place in the list";
}

TEST_F(LivePanels, ADuelCountsItsLastSecondsAndWhereBothFallNobodyHasWon) {
    Begin("duel 1 3");
    ASSERT_FALSE(HasFailure());
    // The clock and the big number must agree in the same frame: with 9 seconds left both "00:09"
    // and "9" have to be there. The 70 seconds are needed for the first pass, which waits for the
    // countdown to get near its end.
    for (int second = 10; second > 0; --second)
        EXPECT_LE(TimeUntil([&] { return Reads(Format("00:{0:D2}", second)) && Reads(Format("{0}", second)); }, 70), 70) << second;
    const auto& room = Arena::Virtual::Server::Instance().CurrentGame()->Info();
    for (size_t round = 1; round <= 3; ++round) {
        // A new round counts as begun only when nobody is dead and everybody can be a target
        // again. Felling them sooner could fall into the pause between rounds.
        const auto fight = [] {
            return std::ranges::none_of(Heroes(), [](const Actor* hero) { return hero->IsDead() || hero->CantBeTarget(); });
        };
        ASSERT_LE(TimeUntil(fight, 10), 10);
        // Both fall with no frame between them, so neither outlives the other and the round goes
        // to nobody. Three such rounds make the draw that is expected below.
        for (Actor* hero : Heroes()) hero->SelfDestruct();
        ASSERT_LE(TimeUntil([&] { return room.rounds.size() == round; }, 1), 1);
    }
    TimeUntil([] { return false; }, 0.5f);
    // Leaving this mode does call for a question in general, which gives the missing popup on the
    // next line its meaning.
    EXPECT_TRUE(Stage::CurrentMode().AskBeforeExit());
    EXPECT_FALSE(UIPopupBase::GetLastPopup()) << "nobody is asked to give up what is decided";
    EXPECT_LE(TimeUntil([] { return Stage::Instance()->Result() != BattleResult::None; }, 10), 10);
    EXPECT_EQ(Stage::Instance()->Result(), BattleResult::GameDraw);
    // Taken after the result is known; a further second of frames must then leave it exactly the
    // same.
    const float played = Stage::CurrentMode().PlayTime();
    TimeUntil([] { return false; }, 1);
    EXPECT_EQ(Stage::CurrentMode().PlayTime(), played) << "what follows isn't played any more";
}

/// The question whether he is mended covers the seconds that are left for it.
TEST_F(LivePanels, WhoeverIsAskedAboutAFallenHeroSeesHowLongHeHas) {
    Begin("live 1 4");
    ASSERT_FALSE(HasFailure());
    IActor& hero = *Stage::PlayerActor();
    TimeUntil([] { return false; }, 1);
    Battle().FindActor(hero.NetId)->SelfDestruct();
    ASSERT_LE(TimeUntil([&] { return hero.IsDead() && ArenaSystem::Of(hero)->CanRevive(); }, 10), 10);
    ArenaUtil::RequestRevive(hero, true);
    // The seconds stand inside a longer sentence, so this looks for a part of the text, unlike
    // Reads.
    const auto says = [this](int left) { return AllTexts().find(std::to_string(left) + " s left") != std::string::npos; };
    // The remaining time is rounded up, so 8.3 seconds would read as 9. More than 2 are required
    // so that the next lower number can still be seen.
    const int first = int(std::ceil(ArenaSystem::Of(hero)->ReviveDuration()));
    ASSERT_GT(first, 2);
    EXPECT_LE(TimeUntil([&] { return says(first); }, 1), 1) << AllTexts();
    EXPECT_LE(TimeUntil([&] { return says(first - 1); }, 2), 2) << AllTexts();
}

/// Whoever changes a panel of a battle, or what a server tells it, reads here when players see it.
TEST_F(LivePanels, SayWhatTheySaidBefore) {
    struct Moment {
        const char* when;
        void (*brings)(Actor& own, Actor& other);  // the last of the others
        // Seconds add up from the start of the battle. In the raid -0.5, 1.5, 1, 1 and 1 are read
        // at -0.5, 1, 2, 3 and 4 seconds.
        float seconds = 1;                         // later, or from the beginning
    };
    const auto nothing = [](Actor&, Actor&) {};
    const auto strikes = [](Actor& own, Actor& other) { Strike(other, own); };
    const auto falls = [](Actor& own, Actor& other) { Strike(own, other); };
    const struct {
        const char *name, *begins;
        std::vector<Moment> moments;
    } fights[] = {
        {"A raid",
         "live 1 4",
         {{"before it begins", nothing, -0.5f},
          {"the boss is hurt, the hero blessed",
           [](Actor& own, Actor& boss) {
        boss.Suffer(boss.Hp() / 2);
        own.AddBuff(1, int32_t(ActorAbilityType::MoveSpdRate), 20, 60'000, false);
    }, 1.5f},
          {"the hero falls", falls},
          {"he gets up", [](Actor& own, Actor&) { own.Revive(); }},
          {"the boss falls",
           [](Actor&, Actor&) {
        // Picks the boss by his type and not by the second argument, which is merely the last
        // actor in the list. The copy keeps the loop sound while actors fall.
        for (const auto& actor : std::vector(Battle().Actors()))
            if (actor->Type() == Arena::NetActorType::Boss) actor->SelfDestruct();
    }}}},
        {"A great boss", "hunt 4 3", {{"begins", nothing, 1.5f}, {"a trunk is opened", strikes}}},
        {"The Ring of Lamps", "lamps 1 3", {{"begins", nothing, 0.5f}, {"the hero strikes one down", strikes}, {"he falls", falls, 4}}},
        {"A duel",
         "duel 1 3",
         {{"before it begins", nothing, 1.5f},
          {"the first round", nothing, 3},
          {"it is won", strikes},
          {"the second round", nothing, 4},
          {"it is lost", falls},
          {"the third round", nothing, 4},
          {"it is won, too", strikes}}},
    };
    // The order matters: the three lines about the manor's gift go on from the screen that the
    // line before them left open.
    const struct {
        const char *name, *steps;
        float seconds;
    } alone[] = {
        // without a server, and before anybody can be hurt
        {"A manor", "manor 1 1 40 1 2 3 4\n wait BattleView 60", 3},
        {"A manor, its gift", "open UIBattleSelectWaveClearRewardPopup\n sleep 1", 0},
        {"A manor, its gift is chosen", "tap \"Both defences\"\n sleep 1", 0},
        {"A manor, its gift is taken", "tap Select\n sleep 1", 0},
        {"A lamp", "battle 101020 30 1 4 7\n wait BattleView 60\n wait \"Wave 1\" 60", 0},
        {"A fort", "raze 40 1 2 3 4\n wait BattleView 60", 2},
        {"A door", "door 1 40 1 2 3 4 5 6 7 8\n wait BattleView 60\n wait \"Door 1\" 60", 0},
        {"The Round", "ring 7 1 4 falls\n wait BattleView 60", 3},
    };
    std::ostringstream said;
    PagesInWords words;
    words.tellsColours = true;
    const auto tell = [&](const std::string& when) {
        said << "\n== " << when << "\n";
        for (const std::string& line : words.Read(app.GetWorld(), when)) said << line << "\n";
    };
    // Called before each battle, so adding or removing one doesn't change what the others draw,
    // and with it their stored text.
    const auto drawAnew = [] { MersenneTwister::Instance() = MersenneTwister(1); };  // no fight depends on what was drawn before it
    for (const auto& fight : fights) {
        drawAnew();
        Begin(fight.begins);
        ASSERT_FALSE(HasFailure());
        const int32_t own = Stage::PlayerActor()->NetId;
        // Actors may join during a battle, so the wait below looks in every frame for ids it
        // hasn't met and stills them once.
        std::set<int32_t> quiet;
        int64_t now = NetworkServiceManager::Find<NS_Arena>()->GameInfo()->startTime;  // of the servers
        for (const Moment& moment : fight.moments) {
            Actor* other = nullptr;
            for (const auto& actor : Battle().Actors())
                if (actor->Id() != own) other = actor.get();
            // First comes the deed, then the wait, then the reading: a moment shows what the
            // panels say some time after its cause.
            moment.brings(*Battle().FindActor(own), *other);
            now += int64_t(moment.seconds * 1000);
            // Waits for a point in the server's time, translated to the device's clock, and not
            // for a length of time. Delays in earlier moments thus don't add up.
            TimeUntil([now, &quiet] {
                for (const auto& actor : Battle().Actors())
                    if (quiet.insert(actor->Id()).second) actor->EnableAi(false, true);
                return TimeUtil::GetCurrentClientTick() >= NetworkServiceManager::Find<NS_Arena>()->ToClientTick(now);
            }, 20);
            tell(std::string(fight.name) + ", " + moment.when);
        }
    }
    // The battles that follow are played without a server, so the line of the last live one must
    // be gone first.
    NetworkServiceManager::ShutdownAll();
    for (const auto& fight : alone) {
        drawAnew();
        EXPECT_EQ(Do(fight.steps), "");
        TimeUntil([] { return false; }, fight.seconds);
        tell(fight.name);
    }
    // Everything is compared in one piece, so a change in any panel shows within its heading of
    // battle and moment.
    SaidBefore::Expect("tests/arena/panels.txt", said.str());
}

}  // namespace
}  // namespace game
