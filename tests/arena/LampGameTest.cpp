/*
 * Runs Dominion and duel games on the server side, with Listeners in place of clients, and checks
 * the rules of the lamp, the teams, experience and rounds. A LiveGame is opened for one kind of
 * game, Play or Join brings the listeners in, Ask and Hit send requests in their name, and Run
 * moves the clock on. Results are read from the game itself or from the notifies a listener has
 * received. Where anna and bert both join, she starts on side 1 and he on side 2.
 */
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "tests/arena/LiveGame.h"

namespace game::Arena::Virtual {
namespace {

constexpr int32_t Friendly = GameType::Make(GameCategoryType::Dominion, 2, 0), Duel = GameType::Make(GameCategoryType::Duel, 0, 0);

/// What somebody has heard of the lamp, each with the time since the gates opened.
struct Lamp {
    LiveGame& game;
    Listener& from;
    // The listener is the one who asks, the actor the one who steps. The reply is dropped, so a
    // refusal shows only in what the game does afterwards.
    void Step(const Actor& hero, bool isIn) const {
        Protocol::EnterCapturePointMsg message;
        message.set_id(hero.Id());
        message.set_name("Lamp");
        game.Ask(from, isIn ? NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST : NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST, message);
    }
    float Score(int32_t flag) const { return game.game->GetWorld().GetScore(flag); }
};

TEST(LampGame, WhoeverStandsThereAloneLightsItAndItBurnsPoints) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert");
    game.Play({&anna, &bert});
    const Lamp red{game, anna}, blue{game, bert};
    const Actor &hers = game.HeroActor("anna"), &his = game.HeroActor("bert");

    red.Step(hers, true);
    // Four seconds are less than the lamp takes. Once bert has come and gone they are lost, and
    // lighting needs its full time again, which is over within 8.1 seconds.
    game.Run(4);
    blue.Step(his, true);  // he only disturbs
    game.Run(0.1f);
    EXPECT_EQ(anna.Last<Protocol::ChangeCaptureStateNotifyMsg>(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY).teamflag(), 0);
    game.Run(10);
    EXPECT_EQ(red.Score(1), 0);
    blue.Step(his, false);
    game.Run(8.1f);  // from the beginning
    const auto lit = anna.Last<Protocol::ChangeCaptureStateNotifyMsg>(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY);
    EXPECT_EQ(lit.teamflag(), 1);
    EXPECT_EQ(lit.actors_size(), 1);
    red.Step(hers, false);  // it needs nobody to go on
    // 120 points in 30 seconds are 4 a second on average. After 145 seconds more the game is still
    // open, and 2 seconds later side 1 has won it.
    game.Run(30);
    EXPECT_EQ(red.Score(1), 120);
    game.Run(145);
    EXPECT_LT(red.Score(1), 1000);
    EXPECT_FALSE(game.game->IsOver());
    game.Run(2);
    EXPECT_EQ(game.game->WinTeamFlag(), 1);
    EXPECT_EQ(bert.Last<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), 0);
}

TEST(LampGame, ASideHasThreePlacesAndEachHeroOnceWhateverWayOneComesThere) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert"), cleo("cleo"), dan("dan");
    // The hero has to lie in heroes before the request, for the message itself names none. Race
    // decides what counts as the same hero: anna1 and bert1 have different ids and still exclude
    // each other on one side.
    const auto choose = [&game](Listener& who, int32_t race) {
        game.heroes[who.teamId] = LiveGame::Hero(who.teamId + std::to_string(race), who.teamId, race);
        return game.Ask(who, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg());
    };
    const auto change = [&game](Listener& who, int32_t flag) {
        Protocol::ChangeTeamMsg message;
        message.set_flag(flag);
        return game.Ask(who, NET_ARENA_CHANGE_TEAM_REQUEST, message);
    };
    const auto entry = [&game](const char* id) { return ArenaExtensions::FindEntry(&game.game->Info(), id); };
    for (Listener* one : {&anna, &bert, &cleo}) EXPECT_EQ(game.Join(*one), ResultCode::Ok);  // to the left, right, left
    EXPECT_EQ(choose(anna, 1), ResultCode::Ok);
    EXPECT_EQ(choose(bert, 1), ResultCode::Ok);
    EXPECT_EQ(change(bert, 1), ResultCode::SameHeroSelected);

    // Bert's hero of race 1 is still in heroes when he returns, but anna now has race 1 on the
    // side he comes to. So he gets his place without a hero and must choose another.
    game.game->Leave(bert);
    EXPECT_EQ(change(anna, 2), ResultCode::Ok);
    EXPECT_EQ(game.Join(bert), ResultCode::Ok);
    EXPECT_FALSE(entry("bert")->actorInfo) << "she has brought the same one there";
    EXPECT_EQ(choose(bert, 2), ResultCode::Ok);

    // Anna, bert and dan fill side 1 while cleo is gone. She had been on that side, but her return
    // gives her no claim to it.
    game.game->Leave(cleo);
    EXPECT_EQ(change(anna, 1), ResultCode::Ok);
    EXPECT_EQ(change(bert, 1), ResultCode::Ok);
    EXPECT_EQ(game.Join(dan), ResultCode::Ok);
    EXPECT_EQ(change(dan, 1), ResultCode::Ok);
    EXPECT_EQ(game.Join(cleo), ResultCode::Ok);
    EXPECT_EQ(entry("cleo")->teamFlag, 2) << "her side is full";
}

/// On a slow line it arrives when the clock has run down.
TEST(LampGame, WhoeverChoosesInTheLastSecondsPlaysWithHisHero) {
    const GameData data = GameData::World();
    LiveGame live;
    live.Open(GameType::DominionRank, "", -1, 1, false);
    Listener anna("anna");
    const Ptr<Arena_GameEntryInfo> entry = live.game->Info().entries[0];
    entry->id = entry->teamName = "anna";
    ASSERT_EQ(live.Ask(anna, NET_ARENA_LOGIN_BY_TOKEN_REQUEST), ResultCode::Ok);
    // prepareDuration is in milliseconds and Run takes seconds. Five seconds past the deadline the
    // choice must still be taken, and 2 seconds later the game is Ready with that hero.
    live.Run(float(live.game->Rule().prepareDuration) / 1000 + 5);
    live.heroes["anna"] = LiveGame::Hero("hers", "anna", 1);
    EXPECT_EQ(live.Ask(anna, NET_ARENA_SELECT_HERO_REQUEST, Protocol::SelectHeroMsg()), ResultCode::Ok);
    live.Run(2);
    EXPECT_EQ(live.game->State(), GameState::Ready);
    EXPECT_EQ(live.HeroActor("anna").Schema()._id, "hers");
}

TEST(LampGame, NobodyLightsItFromAfar) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert");
    game.Play({&anna, &bert});
    Actor& hero = game.HeroActor("anna");
    hero.SetPos({60, 0});
    // The request alone starts nothing while he stands far off. It is not sent again after the
    // walk, so the capture that starts then must come from where he stands.
    Lamp{game, anna}.Step(hero, true);
    game.Run(10);
    EXPECT_EQ(anna.Count(NET_ARENA_START_CAPTURE_NOTIFY), 0);
    hero.SetPos({60, 0}, {0, 0});  // he walks there
    game.Run(10);
    EXPECT_EQ(anna.Count(NET_ARENA_START_CAPTURE_NOTIFY), 1);
}

TEST(LampGame, WhoeverFellBesideTheLampIsInNobodysWayOnceHeIsHome) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert");
    game.Play({&anna, &bert});
    Lamp{game, bert}.Step(game.HeroActor("bert"), true);
    // Bert sends no leave request. Falling and reviving must take him off the lamp by themselves,
    // or he would still disturb anna and it would not be lit after 8.1 seconds.
    game.HeroActor("bert").SelfDestruct();
    game.HeroActor("bert").Revive();
    Lamp{game, anna}.Step(game.HeroActor("anna"), true);
    game.Run(8.1f);
    EXPECT_EQ(anna.Last<Protocol::ChangeCaptureStateNotifyMsg>(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY).teamflag(), 1);
}

TEST(LampGame, OnlyThoseWhoLitItAreNamed) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert");
    game.Play({&anna, &bert});
    Lamp{game, bert}.Step(game.HeroActor("bert"), true);
    // He stays dead here, and must neither block anna nor appear among the actors.
    game.HeroActor("bert").SelfDestruct();
    Lamp{game, anna}.Step(game.HeroActor("anna"), true);
    game.Run(8.1f);
    const auto lit = bert.Last<Protocol::ChangeCaptureStateNotifyMsg>(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY);
    ASSERT_EQ(lit.actors_size(), 1);
    EXPECT_EQ(lit.actors(0), game.HeroActor("anna").Id());
}

TEST(LampGame, AFallPaysTheOtherSideAndWhoeverFelledHim) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna"), bert("bert");
    game.Play({&anna, &bert});
    Actor &hers = game.HeroActor("anna"), &his = game.HeroActor("bert");
    for (const int fall : {1, 2, 3}) {
        // She is wounded first because felling him also heals her, which could not be seen at full
        // health.
        hers.PreDecreaseHp(hers.MaxHp() / 2, nullptr);
        const float hurt = hers.Hp();
        EXPECT_EQ(game.Hit(anna, hers, his, 1e6f), ResultCode::Ok);
        EXPECT_GT(hers.Hp(), hurt);
        EXPECT_EQ(game.game->GetWorld().GetScore(1), float(10 * fall));
        EXPECT_EQ(anna.Count(NET_ACTOR_ADD_BUFF_NOTIFY), fall - 1);  // blow upon blow
        his.Revive();
        game.Run(1);
    }
    // Together that is 232: 110 go for level 2, and the 122 left are short of 140.
    EXPECT_EQ(hers.Level(), 2);  // 80, 80 and 72 experience; the second level costs 110, the third 140
}

TEST(LampGame, WhoeverComesBackHearsWhoseTheLampIs) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    // again is a second line for the same player with a record of its own, so what it holds was
    // sent after the return.
    Listener anna("anna"), bert("bert"), again("bert");
    game.Play({&anna, &bert});
    Lamp{game, anna}.Step(game.HeroActor("anna"), true);
    game.Run(9);
    game.game->Leave(bert);
    EXPECT_EQ(game.Join(again), ResultCode::Ok);
    EXPECT_EQ(game.Ask(again, NET_ARENA_ENTER_REQUEST), ResultCode::Ok);
    EXPECT_EQ(again.Last<Protocol::ChangeCaptureStateNotifyMsg>(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY).teamflag(), 1);
    EXPECT_EQ(anna.Count(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY), 1);  // to her it is no news
}

TEST(LampGame, TenLevelsCostWhatTheRowsSay) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Friendly, "anna");
    Listener anna("anna");
    game.Play({&anna});
    Actor& hero = game.HeroActor("anna");
    for (const int32_t cost : {110, 140, 170, 200, 230, 260, 290, 320, 350}) {
        const int32_t before = hero.Level();
        // One point short must not lift the level and the last one must. The nine costs lead from
        // level 1 to 10, where further experience changes nothing.
        hero.IncExp(cost - 1);
        EXPECT_EQ(hero.Level(), before);
        hero.IncExp(1);
        EXPECT_EQ(hero.Level(), before + 1);
    }
    hero.IncExp(10000);
    EXPECT_EQ(hero.Level(), 10);
}

// ---- duels ----

struct Duelists {
    // Declared before game, so it is there before the game is built and outlives it.
    const GameData data = GameData::World();
    LiveGame game;
    Listener anna{"anna"}, bert{"bert"};
    Duelists() {
        game.Open(Duel, "anna");
        game.Play({&anna, &bert});
    }
    Actor& Hers() { return game.HeroActor("anna"); }
    Actor& His() { return game.HeroActor("bert"); }
    // One entry for each finished round: the side that won it, or 0 for nobody.
    List<int32_t> Rounds() { return game.game->Info().rounds; }
};

TEST(DuelRounds, TheRoomClosesBehindItsChallengerButNotBehindHisRival) {
    const GameData data = GameData::World();
    LiveGame game;
    game.Open(Duel, "anna");
    Listener anna("anna"), bert("bert");
    game.Join(anna);
    game.Join(bert);
    game.game->Leave(bert);
    game.Run(1);
    EXPECT_EQ(anna.Count(NET_ARENA_GAME_DESTROY), 0);
    game.Join(bert);
    game.game->Leave(anna);
    // Half a second away is forgiven, and her return must also stop the closing, or the 2 seconds
    // after it would end the room. When she stays away, 2 seconds are enough.
    game.Run(0.5f);
    game.Join(anna);
    game.Run(2);
    EXPECT_EQ(bert.Count(NET_ARENA_GAME_DESTROY), 0) << "she had only gone to look for him";
    game.game->Leave(anna);
    game.Run(2);
    EXPECT_EQ(bert.Count(NET_ARENA_GAME_DESTROY), 1);
}

TEST(DuelRounds, TwoVictoriesAreEnough) {
    Duelists duel;
    for (const int round : {1, 2}) {
        EXPECT_EQ(duel.anna.Count(NET_ARENA_ROUND_START), round);
        duel.game.Hit(duel.anna, duel.Hers(), duel.His(), 1e6f);
        duel.game.Run(0.1f);
        EXPECT_EQ(duel.Rounds().size(), size_t(round));
        // The second victory decides the duel, so no further round follows; the game itself ends
        // within the next 3 seconds.
        if (round == 2) break;
        EXPECT_EQ(duel.His().Hp(), duel.His().MaxHp());  // up again, and safe until it begins
        duel.game.Hit(duel.anna, duel.Hers(), duel.His(), 1e6f);
        EXPECT_FALSE(duel.His().IsDead());
        duel.game.Run(3);
    }
    EXPECT_FALSE(duel.game.game->IsOver());
    duel.game.Run(3);
    EXPECT_EQ(duel.game.game->WinTeamFlag(), 1);
    EXPECT_FALSE(duel.His().IsDead());  // they part on their feet
}

TEST(DuelRounds, ABlowOfTheLastRoundThatIsToldInTheNextOneHitsNobody) {
    Duelists duel;
    duel.game.Hit(duel.anna, duel.Hers(), duel.His(), 1e6f);
    duel.game.Run(2);
    // A moment in the pause after the first round. Bert's blow is sent once with this time and
    // once with the present one, and only the second lies within round two and hurts.
    const int64_t before = duel.game.now;
    duel.game.Run(2);
    EXPECT_EQ(duel.anna.Count(NET_ARENA_ROUND_START), 2);
    duel.game.Hit(duel.bert, duel.His(), duel.Hers(), 10, before);
    EXPECT_EQ(duel.Hers().Hp(), duel.Hers().MaxHp());
    duel.game.Hit(duel.bert, duel.His(), duel.Hers(), 10, duel.game.now);
    EXPECT_LT(duel.Hers().Hp(), duel.Hers().MaxHp());
}

/// On a slow line she hears of her second victory only after she has left.
TEST(DuelRounds, WhoeverLeavesADuelThatIsDecidedHasntGivenItUp) {
    Duelists duel;
    // 3.1 seconds outlast the pause, so the second blow falls in round two. 0.1 is enough to
    // settle that round but not to end the game, and anna leaves in between.
    for (const float pause : {3.1f, 0.1f}) {
        duel.game.Hit(duel.anna, duel.Hers(), duel.His(), 1e6f);
        duel.game.Run(pause);
    }
    EXPECT_EQ(duel.game.Ask(duel.anna, NET_ARENA_RETIRE_REQUEST), ResultCode::Ok);
    duel.game.Run(3);
    EXPECT_EQ(duel.anna.Last<Protocol::GameEndNotifyMsg>(NET_ARENA_GAME_END).state(), int32_t(GameResultState::Victory));
}

TEST(DuelRounds, WhoeverComesBackHearsOfTheRoundThatHeMissed) {
    Duelists duel;
    Listener again{"bert"};
    duel.game.game->Leave(duel.bert);
    duel.game.Hit(duel.anna, duel.Hers(), duel.His(), 1e6f);
    // Five seconds cover the end of the first round and the start of the second, so he returns
    // into a round already running. Equal end times show that its clock was not restarted for him.
    duel.game.Run(5);
    EXPECT_EQ(duel.game.Join(again), ResultCode::Ok);
    std::string reply;
    EXPECT_EQ(duel.game.Ask(again, NET_ARENA_ENTER_REQUEST, Protocol::EnterGameMsg(), &reply), ResultCode::Ok);
    Protocol::EnterGameAckMsg told;
    ASSERT_TRUE(told.ParseFromString(reply));
    EXPECT_EQ(told.rounds_size(), 1);
    EXPECT_EQ(again.Last<Protocol::RoundStartNotifyMsg>(NET_ARENA_ROUND_START).endtime(),
              duel.anna.Last<Protocol::RoundStartNotifyMsg>(NET_ARENA_ROUND_START).endtime());
}

TEST(DuelRounds, WhenNobodyStrikesBothFallSixSecondsAfterTheTime) {
    Duelists duel;
    duel.game.Run(58);  // two seconds of it have gone by
    while (duel.anna.Count(NET_ARENA_START_SUDDEN_DEATH_NOTIFY) == 0) duel.game.Run(0.1f);
    // Both still stand after 5.5 seconds and have fallen by 6.1.
    duel.game.Run(5.5f);
    EXPECT_TRUE(duel.Rounds().empty());
    duel.game.Run(0.6f);
    EXPECT_EQ(duel.Rounds(), List<int32_t>({0}));
}

TEST(DuelRounds, WhereTheAirFellsBothTheRoundIsHisWhoStoodBetter) {
    Duelists duel;
    duel.game.Run(58);
    while (duel.anna.Count(NET_ARENA_START_SUDDEN_DEATH_NOTIFY) == 0) duel.game.Run(0.1f);
    // One point of damage puts anna behind. Without it the round would go to nobody, as in the
    // test above.
    duel.game.Hit(duel.bert, duel.His(), duel.Hers(), 1);
    duel.game.Run(6.1f);
    EXPECT_EQ(duel.Rounds(), List<int32_t>({2}));
}

TEST(DuelRounds, AnAbsentRivalIsNobodysPuppetAndLosesAfterAWhile) {
    Duelists duel;
    duel.game.game->Leave(duel.bert);
    duel.game.Run(2);
    // Anna asks for a blow struck by bert's hero, which is refused although he is away. He is
    // still waited for after 14 seconds and has lost by 16.
    EXPECT_EQ(duel.game.Hit(duel.anna, duel.His(), duel.Hers(), 10), ResultCode::NoControl);
    duel.game.Run(12);
    EXPECT_FALSE(duel.game.game->IsOver());
    duel.game.Run(2);
    EXPECT_EQ(duel.game.game->WinTeamFlag(), 1);
}

}  // namespace
}  // namespace game::Arena::Virtual
