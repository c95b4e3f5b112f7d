/*
 * Runs two complete clients and a live server in one process and checks that both screens and the
 * server agree, even after a line was cut or fell silent. Calling a player like a function runs
 * code in his world, so that lookups such as ActorManager's find his own objects. Play() moves
 * frames in real time until a condition holds, Act() lets one player carry out a script, and
 * OnServer() reaches into the battle itself. Battles start with SetOut(), which also fills in the
 * hero ids that later checks need.
 */
#include <chrono>
#include <future>
#include <thread>

#include "account/social/ChatBlacklistData.h"
#include "account/team/TeamSaveData.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/GameMode_Arena.h"
#include "arena/battle/LiveSigns.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkClient.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNotices.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/actor/RecoveryCmd.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/MoveCmd.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/live/LiveServer.h"
#include "sandbox/live/Rooms.h"
#include "tests/BadLine.h"
#include "tests/battle/BattleSources.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"

namespace game {
namespace {

/// Two players in one raid, each in a client of his own and behind a line of his own. The clock of live servers runs as it does, so frames
/// last as long as they take.
class RaidForTwoTest : public RoadFixture {
protected:
    struct Player {
        Application& app;
        BadLine line;
        // Stays 0 until SetOut() has read it from the running battle.
        int32_t hero = 0;

        // Makes his world the current one while the question runs. Calls nest, as when Act() plays
        // frames whose condition asks one of the players.
        template <class Ask>
        auto operator()(Ask ask) const {
            const World::Scope as(app.GetWorld());
            return ask();
        }
        /// As this machine sees him.
        IActor* See(int32_t id) const {
            return (*this)([id] { return ActorManager::Instance().FindActorByNetId(id); });
        }
    };

    RaidForTwoTest() {
        app.GetWorld().Enter();
        // Set inside each player's world, so that his connections go through his own line, which a
        // test can then disturb without touching the other's.
        for (Player* one : {&anna, &bo}) (*one)([&] { *NetworkClient::detour = one->line.Port(); });
    }

    // Asks the condition before each frame, so one that holds already costs no time. False means
    // that the seconds have run out.
    template <class Until>
    bool Play(float seconds, Until until) {
        using Clock = std::chrono::steady_clock;
        const auto begun = Clock::now();
        for (auto last = begun; !until();) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            const auto now = Clock::now();
            if (std::chrono::duration<float>(now - begun).count() > seconds) return false;
            // The exchange returns the former time and stores the new one. A step is capped at 0.1
            // seconds, so after a stall of half a second the game falls behind rather than
            // leaping.
            Frame(std::min(0.1f, std::chrono::duration<float>(now - std::exchange(last, now)).count()));
        }
        return true;
    }
    void Act(const Player& who, const std::string& script) {
        who([&] {
            Driver hands(who.app);
            hands.Load(script);
            hands.patience = patience;
            // Step() returns false once the script is through, hence the negation. Frames go on
            // meanwhile, so the server and the other player can react to what is done here.
            EXPECT_TRUE(Play(120, [&] { return !hands.Step(); })) << script;
            EXPECT_EQ(hands.Error(), "") << script;
        });
    }
    /// `opens`: what Anna does for it.
    void MeetInRoom(const std::string& opens) {
        anna([&] { GoToCampAsWorkbench("workbench-1"); });
        bo([&] { GoToCampAsWorkbench("workbench-2"); });
        together = {&anna.app, &bo.app};
        Act(anna, opens);
        // Team() means the team of the current world, so the name of the host's team has to be
        // asked in anna's and then given to bo.
        Act(bo, "live join " + std::string(anna([] { return Team().name; }).View()));
    }
    // A failed ASSERT_ leaves only this method, so a test has to look at HasFailure() before it
    // goes on.
    void SetOut() {
        MeetInRoom("live open");
        Act(bo, "live ready");
        // Compared while bo is ready and anna isn't, since her readiness sets the raid off.
        ExpectSameRoom();
        Act(anna, "live ready");
        for (Player* one : {&anna, &bo}) {
            const auto fights = [] {
                const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>();
                return line && line->GameState() == Arena::GameState::Play && IsIn(ViewType::BattleView) && Stage::PlayerActor();
            };
            // Each client gets into the battle in his own time, and his hero's id can't be read
            // before that.
            ASSERT_TRUE(Play(60, [&] { return (*one)(fights); }));
            one->hero = (*one)([] { return Stage::PlayerActor()->NetId; });
        }
    }

    /// Does something to the battle where it is decided, between two of its steps.
    void OnServer(const Func<void(Arena::Virtual::Game&)>& act) {
        // Anna opens the room in these tests, so her team's id finds it.
        const String host = anna([] { return Team()._id; });
        std::promise<void> done;
        sandbox->Live().Post([&] {
            act(*sandbox->Live().Part<LiveRooms>().FindOf(host)->game);
            done.set_value();
        });
        // Waits until the server has run the job, so the job may refer to locals of the caller,
        // and what it wrote can be read straight afterwards.
        done.get_future().wait();
    }
    int32_t Boss() const {
        return anna([] {
            // The race of the boss is part of the room's data, so it is looked up rather than
            // assumed. The result is 0 if anna's client has no such actor.
            const int32_t race = NetworkServiceManager::Find<NS_Arena>()->GameInfo()->randBoss;
            const IActor* boss = ActorManager::Instance().FindActorByRaceType(race);
            return boss ? boss->NetId : 0;
        });
    }
    /// One of the two is hurt, as this player sees it.
    bool SeesABlow(const Player& who, float seconds) {
        // Starting from 0, the first check can't report a blow: health of 1000 is not below 0. If
        // the next check finds 900, that is below 1000 and counts. As the two healths are added
        // up, mending one hero can hide a blow to the other.
        float before = 0;
        return Play(seconds, [&] {
            const float now = who.See(anna.hero)->CurHp() + who.See(bo.hero)->CurHp();
            return now < std::exchange(before, now);
        });
    }
    static bool Leads(const Player& who, int32_t id) {
        // Asks this client's own copy, so it tells who leads in his eyes; the two clients can
        // differ while the lead changes hands.
        return who([&] { return who.See(id)->HasControlAuthority(); });
    }
    // Both clients must have the actor. Agree() makes sure of that before it measures.
    float Apart(int32_t id) const { return Length(anna.See(id)->Position() - bo.See(id)->Position()); }
    /// Both see each of them where he is, as well as it goes in a fight: two metres are mended with the next walk.
    bool AreNear(std::initializer_list<int32_t> who) const {
        return std::ranges::all_of(who, [this](int32_t id) { return Apart(id) < 2; });
    }
    /// Both see him in the same place, looking the same way, doing the same.
    bool Agree(int32_t id) const {
        const IActor *here = anna.See(id), *there = bo.See(id);
        // An actor that one side lacks counts as disagreement, and health may differ by 1 at most.
        if (!here || !there || here->IsDead() != there->IsDead() || std::abs(here->CurHp() - there->CurHp()) > 1) return false;
        // For directions of length 1, a product above 0.98 means that they are less than about 12
        // degrees apart.
        return Apart(id) < 0.3f && Dot(here->Forward(), there->Forward()) > 0.98f &&
               here->AnimationSystem().CurState() == there->AnimationSystem().CurState();
    }
    /// What each of them sees of him.
    std::string Both(int32_t id) const {
        // Leaves out a client that lacks the actor, so it can be used in a failure message
        // whatever went wrong.
        std::string text;
        for (const Player* one : {&anna, &bo})
            if (const IActor* who = one->See(id))
                text += Format("\n{0:0.00} {1:0.00} turned {2:0}, state {3}, health {4:0}", who->Position().x, who->Position().z,
                               who->Angle(), int32_t(who->AnimationSystem().CurState()), who->CurHp());
        return text;
    }
    /// Each knows of the other what the server does.
    void ExpectSameRoom() {
        const auto told = [](const Arena_GameInfo& room) {
            std::string text = Format("{0} {1} {2} {3}", room.state, room.startTime, room.endTime, room.master);
            for (const auto& entry : room.entries) text += "\n" + ToJson(*entry);
            // Rewrites the letters wherever they occur, but does so to both texts alike, so they
            // stay comparable.
            for (size_t at = 0; (at = text.find("null", at)) != text.npos;)
                text.replace(at, 4, "\"\"");  // nobody tells it from an empty one
            return text;
        };
        for (const Player* one : {&anna, &bo}) {
            std::string server, client;
            // News takes time to reach a client, so both texts are made afresh at each check until
            // they match. The last pair is kept for the message.
            EXPECT_TRUE(Play(5,
                             [&] {
                OnServer([&](Arena::Virtual::Game& game) { server = told(game.Info()); });
                client = (*one)([&] { return told(*NetworkServiceManager::Find<NS_Arena>()->GameInfo()); });
                return client == server;
            })) << client
                << "\nThe server:\n"
                << server;
        }
    }

    BattleSources sources;
    OtherPlayer other{*this};
    // Comes after the other player, whose application bo refers to. Both lines lead to the same
    // server port.
    Player anna{app, BadLine(sandbox->Live().Port())}, bo{other.app, BadLine(sandbox->Live().Port())};
};

TEST_F(RaidForTwoTest, EachSeesWhatTheOtherDoes) {
    SetOut();
    ASSERT_FALSE(HasFailure());
    const int32_t boss = Boss();
    // With his own will switched off, the boss doesn't disturb the heroes while single deeds are
    // compared.
    OnServer([&](Arena::Virtual::Game& game) { game.GetWorld().FindActor(boss)->EnableAi(false, true); });
    const float whole = bo.See(boss)->CurHp();
    using enum AnimationStateType;
    using enum InputEvent::Kind;
    // Each deed presses or releases its keys and names the state that follows. A release undoes
    // the press of the row before, so the order matters. A skill or strike is only aimed while its
    // key is down, which leaves the hero in Stay1, and happens on release.
    const struct {
        const char* does;
        std::vector<Key> keys;
        InputEvent::Kind kind;
        AnimationStateType looks;
    } deeds[] = {{"walks", {Key::D}, KeyDown, Run1},         {"stops", {Key::D}, KeyUp, Stay1},
                 {"turns", {Key::A, Key::W}, KeyDown, Run1}, {"stops", {Key::A, Key::W}, KeyUp, Stay1},
                 {"aims", {Key::Q}, KeyDown, Stay1},         {"uses a skill", {Key::Q}, KeyUp, Skill4},
                 {"aims", {Key::Space}, KeyDown, Stay1},     {"strikes", {Key::Space}, KeyUp, Attack1}};
    for (const auto& deed : deeds) {
        anna([&] {
            for (const Key key : deed.keys) {
                InputEvent event;
                event.kind = deed.kind;
                event.key = key;
                anna.app.Handle(event);
            }
        });
        // Taken before a frame has been played, so a walk is measured from where it starts.
        const Vec3 before = anna.See(anna.hero)->Position();
        float apart = 0;
        EXPECT_TRUE(Play(10,
                         [&] {
            const IActor& hero = *anna.See(anna.hero);
            const bool hasDone = hero.AnimationSystem().CurState() == deed.looks;
            // Measured at each check, even before the deed is done, so that the greatest lag on
            // the way counts and not just the end.
            apart = std::max(apart, Apart(anna.hero));
            // A run must also cover more than 3 metres; otherwise it would pass at the first step,
            // before any lag could show.
            return hasDone && Agree(anna.hero) && (deed.looks != Run1 || Length(hero.Position() - before) > 3);
        })) << deed.does
            << Both(anna.hero);
        EXPECT_LT(apart, 2) << deed.does << ": whoever has lagged so far behind is set where he belongs";
    }
    Act(anna, "key escape\nwait \"Leave now?\"\nsleep 0.5\nkey q 0.1\nkey space 0.1\nkey 1 0.1\nsleep 0.5");
    EXPECT_TRUE(anna([] { return UIPopupBase::GetLastPopup(); })) << "a key touches nothing that lies over its button";
    Act(anna, "key escape\ngone \"Leave now?\"");

    struct Seen {
        Vec3 place;
        float health;
    };
    // Each order is carried out on anna's own hero, while the proof is sought in bo's copy of him,
    // so it has to cross both lines.
    const struct {
        const char* what;
        Func<ActorCmd*(IActor&)> order;
        Func<bool(const IActor& now, const Seen& before)> shows;
    } fates[] = {
        {"is struck",
         [](IActor& hero) -> ActorCmd* { return &DamageCmd::Create(&hero, hero, int32_t(hero.CurHp() / 2), HitTypeDefine::Melee); },
         [](const IActor& now, const Seen& before) { return now.CurHp() < before.health * 0.9f; }},
        {"is mended", [](IActor& hero) -> ActorCmd* { return &RecoveryHpCmd::Create(hero, hero.MaxHp() / 10); },
         [](const IActor& now, const Seen& before) { return now.CurHp() > before.health; }},
        {"is carried",
         [](IActor& hero) -> ActorCmd* {
        // Carried 1.5 metres along x, of which more than 1 must show, so a small correction of his
        // place doesn't spoil the check.
        return &NullMoveCmd::Create(hero, nullptr, NullMoveType::Normal, hero.Position() + Vec3{1.5f, 0, 0}, 0.2f, Ease::Linear,
                                    AnimationStateType::None);
    }, [](const IActor& now, const Seen& before) { return now.Position().x > before.place.x + 1; }},
        {"stands fast",
         [](IActor& hero) -> ActorCmd* {
        return AddConditionCmd::Create(hero, &hero, hero, 0, {.type = ActorConditionType::MovingCCImmune});
    }, [](const IActor& now, const Seen&) { return now.ConditionSystem().Has(ActorConditionType::MovingCCImmune); }},
    };
    // Has length 1, as 0.36 + 0.64 makes 1, so its product with a hero's forward direction is the
    // cosine between them.
    constexpr Vec3 Aside{0.6f, 0, -0.8f};
    const auto strikeAside = [&] {
        anna([&] {
            IActor& hero = *anna.See(anna.hero);
            // A strike in a given direction turns the hero without a walk, so his facing has to
            // come across by itself.
            hero.Exec(&ExecuteActionCmd::Create(hero, Attack1, {.type = ActionTargetType::Direction, .vec = Aside}));
        });
        EXPECT_TRUE(Play(10, [&] { return Dot(bo.See(anna.hero)->Forward(), Aside) > 0.98f && Agree(anna.hero); })) << Both(anna.hero);
    };
    strikeAside();
    for (const auto& fate : fates) {
        const Seen before{bo.See(anna.hero)->Position(), bo.See(anna.hero)->CurHp()};
        anna([&] {
            IActor& hero = *anna.See(anna.hero);
            hero.Exec(fate.order(hero));
        });
        // One after the other: whoever was carried off may be back at the boss before both see him do the same.
        EXPECT_TRUE(Play(10, [&] { return fate.shows(*bo.See(anna.hero), before); })) << fate.what << Both(anna.hero);
        EXPECT_TRUE(Play(10, [&] { return Agree(anna.hero); })) << fate.what << Both(anna.hero);
    }
    Act(anna, "live watch");
    // The boss must have lost health and show exactly the same amount on both sides, without the
    // leeway that Agree() gives.
    EXPECT_TRUE(Play(20, [&] { return anna.See(boss)->CurHp() < whole && anna.See(boss)->CurHp() == bo.See(boss)->CurHp(); }))
        << Both(boss);

    Act(anna, "live watch off");
    // From here on the server itself acts on the hero. Neither client has begun the change, so
    // both depend on being told.
    const auto serve = [&](const Func<void(Arena::Virtual::Actor&)>& act) {
        OnServer([&](Arena::Virtual::Game& game) { act(*game.GetWorld().FindActor(anna.hero)); });
    };
    const auto waits = [&](const Player& who) {
        // Being dead isn't enough: the time until the revival must have arrived as well.
        return who([&] { return who.See(anna.hero)->IsDead() && ArenaSystem::Of(*who.See(anna.hero))->ReviveDuration() > 0; });
    };
    serve([](Arena::Virtual::Actor& hero) { hero.SelfDestruct(); });
    EXPECT_TRUE(Play(5, [&] { return waits(anna) && waits(bo); }));
    const Vec3 fell = bo.See(anna.hero)->Position();
    serve([](Arena::Virtual::Actor& hero) { hero.Revive(); });
    EXPECT_TRUE(Play(5, [&] { return !bo.See(anna.hero)->IsDead() && Agree(anna.hero); })) << Both(anna.hero);
    // The hero rises somewhere else, so bo's client must have moved him and not merely stood him
    // up where he fell.
    EXPECT_GT(Length(bo.See(anna.hero)->Position() - fell), 1);
    float health = 0;  // as the server knows it
    const auto seesHealth = [&] {
        // Read from the server at each check, since the hero's health may go on changing after the
        // blow or the mending.
        serve([&](const Arena::Virtual::Actor& hero) { health = hero.Hp(); });
        return std::abs(bo.See(anna.hero)->CurHp() - health) <= 1;
    };
    serve([](Arena::Virtual::Actor& hero) { hero.Suffer(hero.Hp() / 2); });
    EXPECT_TRUE(Play(5, seesHealth)) << health << Both(anna.hero);
    serve([](Arena::Virtual::Actor& hero) { hero.Recovery(hero.MaxHp() / 10); });
    EXPECT_TRUE(Play(5, seesHealth)) << health << Both(anna.hero);
    const float speed = bo.See(anna.hero)->MoveSpeed();
    serve([](Arena::Virtual::Actor& hero) { hero.AddBuff(1, int32_t(ActorAbilityType::MoveSpdRate), 20, 60'000, false); });
    EXPECT_TRUE(Play(5, [&] { return bo.See(anna.hero)->MoveSpeed() > speed; }));

    strikeAside();
    // This reference goes empty when its actor is destroyed. Once bo is back, that shows that his
    // client has built the hero anew rather than kept the old one.
    const Ref<IActor> former = bo.See(anna.hero);
    bool wasAway = false;
    anna([&] {
        NS_Arena& line = *NetworkServiceManager::Find<NS_Arena>();
        // Registered before the line is cut, so that the notice can't slip by. It also checks that
        // the entry is already marked as away when the notice is heard.
        line.GetResponse<ArenaNet::OnPlayerDisconnect>().Register(
            [&](const auto& told) { wasAway = !line.FindEntry(told.teamid())->isConnecting; });
    });
    // Set before the cut, or the first attempt to reconnect would succeed and the question would
    // not come up.
    bo.line.isDown = true;
    Act(bo, "live cut\nwait \"Trying again\"\nwait \"Try again?\"");
    bo.line.isDown = false;  // while he reads the question it comes to nothing
    // The hero who stands still must match closely. The others may be moving, so for them being
    // near is enough.
    EXPECT_TRUE(Play(10, [&] { return wasAway && !former && bo.See(anna.hero) && Agree(anna.hero) && AreNear({bo.hero, boss}); }))
        << wasAway << Both(anna.hero) << Both(bo.hero);
    EXPECT_TRUE(Play(5, [&] { return bo([] { return !UIPopupBase::GetLastPopup(); }); }));
    ExpectSameRoom();
    OnServer([&](Arena::Virtual::Game& game) { game.GetWorld().RemoveActor(*game.GetWorld().FindActor(boss), true); });
    EXPECT_TRUE(Play(5, [&] { return !anna.See(boss) && !bo.See(boss); }));

    // The comma first sends anna home and then yields her team's id, which bo's client needs to
    // find her entry.
    const String home = anna([] { return GameMode_Arena::GoBackEarly(), Team()._id; });
    const auto isAway = [&home] { return !NetworkServiceManager::Find<NS_Arena>()->FindEntry(home)->isConnecting; };
    EXPECT_TRUE(Play(20, [&] { return anna([] { return IsIn(ViewType::CampView); }) && bo(isAway); }));
}

TEST_F(RaidForTwoTest, WhoeverHasCheeredInTheYardWalksOn) {
    using State = AnimationStateType;
    anna([&] { GoToCampAsWorkbench("workbench-1"); });
    Act(anna, "open PlazaView\nwait Cheer\nsleep 2\ntap Cheer");
    const auto own = [&] { return anna([] { return LiveSigns::OwnHero(); }); };
    // The hero may not be there yet, so he is checked before his state is read.
    ASSERT_TRUE(Play(10, [&] { return own() && own()->AnimationSystem().CurState() == State::Victory1; }));
    // The cheer has to end by itself before the key is pressed; the walk afterwards shows that it
    // has left nothing behind.
    EXPECT_TRUE(Play(10, [&] { return own()->AnimationSystem().CurState() != State::Victory1; }));
    const Vec3 before = own()->Position();
    Act(anna, "key d 1");
    EXPECT_GT(Length(own()->Position() - before), 0.5f);
}

TEST_F(RaidForTwoTest, WhoeverIsBlockedWhileHeWritesHasNothingOverHisHeadOnceHeStops) {
    anna([&] { GoToCampAsWorkbench("workbench-1"); });
    bo([&] { GoToCampAsWorkbench("workbench-2"); });
    together = {&anna.app, &bo.app};
    for (const Player* one : {&anna, &bo}) Act(*one, "open PlazaView\nwait Cheer\nsleep 2");
    // Looks for the dots among the texts visible in anna's world, which is where the sign of bo's
    // writing shows.
    const auto isWriting = [&] { return anna([] { return std::ranges::count(Driver::VisibleTexts(World::Here()), "...") > 0; }); };
    Act(bo, "key enter\nsleep 0.5\ntype Hello there");
    ASSERT_TRUE(Play(10, isWriting));
    const String id = bo([] { return Team()._id; });
    anna([&] {
        const auto blocked = std::make_shared<ChatBlacklistUser>(ChatBlacklistUser{id, "bo"});
        // Written straight into anna's records while the sign is up. Blocking somebody must not
        // keep the news that he has stopped from clearing it.
        Session::Instance().TeamSaveData()->GetChatBlacklistData().targets.push_back(blocked);
    });
    Act(bo, "key escape");
    EXPECT_TRUE(Play(10, [&] { return !isWriting(); }));
}

TEST_F(RaidForTwoTest, AHostBeginsOnceHisFriendIsReady) {
    MeetInRoom("live open lamps\n sleep 1\n open DominionRoomView");
    anna([] {
        // The answer is ignored here; the text that the next script waits for shows that the
        // choice has arrived.
        NetworkServiceManager::Find<NS_Arena>()->GetCommand<ArenaNet::SelectHero>().Request(Team().repActorId, Empty, 1, [](auto) {});
    });
    Act(anna, "wait \"Another hero\"");
    // Searches the amber buttons alone, so a button that is shown in another colour doesn't count
    // as ready to begin.
    const auto mayBegin = [] { return std::ranges::count(AmberButtons(), "Begin") > 0; };
    EXPECT_FALSE(anna(mayBegin));
    Act(bo, "live ready");
    EXPECT_TRUE(Play(5, [&] { return anna(mayBegin); }));
}

TEST_F(RaidForTwoTest, ABossGoesOnWhenTheLineOfWhoeverLeadsHimFallsSilent) {
    SetOut();
    ASSERT_FALSE(HasFailure());
    const int32_t boss = Boss();
    // A first blow proves that the fight is under way before a line falls silent.
    ASSERT_TRUE(SeesABlow(bo, 30));
    // The order of the players matters. Anna leads at first; her silence hands the boss to bo, so
    // in the second round he is the one who leads and falls silent.
    for (Player* silent : {&anna, &bo}) {
        const Player& other = silent == &anna ? bo : anna;
        ASSERT_TRUE(Leads(*silent, boss));
        OnServer([&](Arena::Virtual::Game& game) {  // whoever falls twice ends the raid
            for (const Player* one : {&anna, &bo}) game.GetWorld().FindActor(one->hero)->Recovery(1e6f);
        });
        silent->line.isFrozen = true;
        ASSERT_TRUE(Play(6, [&] { return Leads(other, boss); }));
        // A new blow shows that the boss goes on fighting and hasn't merely changed hands.
        ASSERT_TRUE(SeesABlow(other, 6));
        const String missed = (*silent)([] { return Team()._id; });
        const auto isAway = [&] { return ArenaExtensions::IsAway(*NetworkServiceManager::Find<NS_Arena>()->FindEntry(missed)); };
        EXPECT_TRUE(other(isAway)) << "nobody wonders why his friend stands there";
        silent->line.isFrozen = false;
        EXPECT_TRUE(Play(6, [&] { return !other(isAway); }));
        // Whoever comes back must have given up the lead. The fight goes on meanwhile, so the
        // places are held to AreNear() and not to the closer Agree().
        ASSERT_TRUE(Play(6, [&] { return !Leads(*silent, boss) && AreNear({boss, anna.hero, bo.hero}); }))
            << Both(boss) << Both(anna.hero) << Both(bo.hero);
    }
    Act(bo, "live retire");
    EXPECT_TRUE(Play(20, [&] { return bo([] { return IsIn(ViewType::CampView); }); }));
    EXPECT_EQ(bo([] { return ViewLoader::Instance().ViewStack().size(); }), 2u) << "nobody steps back into a battle that he has given up";
}

TEST_F(RaidForTwoTest, WhoeverIsStillAskedWhetherSheLeavesWhenTheBossFallsHasWon) {
    SetOut();
    ASSERT_FALSE(HasFailure());
    Act(anna, "key escape\nwait \"Leave now?\"\nsleep 0.5");
    // The capture is worked out here, before the job is posted, so the server's side doesn't have
    // to enter anna's world to find the boss.
    OnServer([boss = Boss()](Arena::Virtual::Game& game) { game.GetWorld().FindActor(boss)->SelfDestruct(); });
    // Her client has to know of the kill before she answers the question; the next test covers the
    // case where it doesn't.
    ASSERT_TRUE(Play(10, [&] { return anna([] { return NetworkServiceManager::Find<NS_Arena>()->BossKillTime() > 0; }); }));
    Act(anna, "tap \"Leave\"\nwait \"It's won\"");
    EXPECT_TRUE(Play(20, [&] { return anna([] { return IsIn(ViewType::ReportView); }); }));
}

TEST_F(RaidForTwoTest, WhoeverLeavesBeforeSheHearsThatTheBossHasFallenHasWon) {
    SetOut();
    ASSERT_FALSE(HasFailure());
    Act(anna, "key escape\nwait \"Leave now?\"\nsleep 0.5");
    // Frozen before the boss falls, so her client still takes the raid for undecided when she
    // taps.
    anna.line.isFrozen = true;
    OnServer([boss = Boss()](Arena::Virtual::Game& game) { game.GetWorld().FindActor(boss)->SelfDestruct(); });
    // The pause lets her leaving get under way while nothing passes through the line.
    Act(anna, "tap \"Leave\"\nsleep 0.5");
    anna.line.isFrozen = false;
    // The report rather than the camp shows that the kill was counted for her, although she heard
    // of it only after she had chosen to go.
    EXPECT_TRUE(Play(20, [&] { return anna([] { return IsIn(ViewType::ReportView); }); }));
}

}  // namespace
}  // namespace game
