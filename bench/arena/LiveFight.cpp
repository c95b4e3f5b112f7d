/*
 * Plays whole battles on the solo server and adds their outcome to the sums of a LiveFight, which
 * grow until the caller takes a new one. Raid and Duel go the same way: stop the clock, name the
 * heroes, make the game, seed the chance, listen to the blows, then play until there is a result
 * or patience ends. HeroOf stands apart and makes a hero of a wanted strength.
 */
#include "bench/arena/LiveFight.h"

#include <algorithm>
#include <stdexcept>

#include "account/hero/ActorSchemaUtil.h"
#include "arena/server/ActorInfo.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IActor.h"
#include "data/GameType.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

using Heroes = std::vector<Ptr<ActorSchema>>;

/// Only what is played takes time: so equal battles go alike.
struct SameAgain : Clock {
    // The clock is in force as long as this object lives. Raid and Duel declare it before their
    // battle, so the battle is gone before the clock is reset.
    SameAgain() { TimeUtil::Reset(*this); }
    ~SameAgain() override { TimeUtil::Reset(); }
    int64_t UtcMs() const override { return 1'800'000'000'000; }
    int64_t MonotonicMs() const override { return 0; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
};

void TakeIn(Arena::Virtual::Server& server, TeamFlagType side, const Ptr<ActorSchema>& hero, const char* name) {
    if (server.CurrentGame()->TakeIn(int32_t(side), *Arena::Virtual::ActorInfo::Create(hero, name)) != Arena::ResultCode::Ok)
        throw std::runtime_error("there is no place for everybody");
}

}  // namespace

// Hears the actors who are there and, through ActorAdded, those who come later. Call it once for
// each battle, or blows count twice. The handlers hold this object, so it has to outlive the
// battle.
void LiveFight::Listen() {
    const auto listen = [this](IActor& actor) {
        actor.Events().Damaged.Add([this](IActor& hurt, const DamageInfo& blow) {
            // A blow of 50 on Red adds 50 to what is suffered, whoever struck it. One of 80 on
            // another side adds to what is dealt only if its attacker is known and Red.
            if (hurt.TeamFlag == TeamFlagType::Red) suffered += blow.amount;
            else if (blow.attacker && blow.attacker->TeamFlag == TeamFlagType::Red) dealt += blow.amount;
        });
    };
    ActorManager& actors = ActorManager::Instance();
    for (const auto& actor : actors.Actors()) listen(*actor);
    actors.ActorAdded.Add(listen);
}

Ptr<ActorSchema> LiveFight::HeroOf(int32_t race, int32_t power) {
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race;
    // Halves the range until the lowest level that reaches the power is left: 200 is tried first,
    // then the search goes on in 1 to 200 or 201 to 400. Power may not fall as levels rise. If
    // even 400 is too weak, it stays at 400.
    int32_t least = 1, most = 400;
    while (least < most) {
        hero->level = (least + most) / 2;
        // Level 5 gives grade 1, level 20 grade 2, and from 48 on it is 6.
        hero->grade = std::clamp(hero->level / 8, 1, 6);
        if (ActorSchemaUtil::CalcBattlePower(*hero, 0, 15) < power) least = hero->level + 1;
        else most = hero->level;
    }
    // The last level tried may have been one too low, so the one found is put in.
    hero->level = least;
    return hero;
}

void LiveFight::Raid(const Heroes& heroes, size_t each, int32_t seed, const Func<void(Arena::Virtual::Server&)>& create) {
    constexpr float Patience = 330;
    const SameAgain time;
    // With eight heroes and `each` of 2, the first two are "me", the next two "friend1", and so on
    // to "friend3". There has to be at least one hero, and `each` has to lie between 1 and their
    // number.
    for (size_t i = 0; i < heroes.size(); ++i) {
        heroes[i]->_id = i == 0 ? String("hero") : String("hero" + std::to_string(i));
        heroes[i]->teamId = i < each ? String("me") : String("friend" + std::to_string(i / each));
    }
    const auto come = [&](Arena::Virtual::Server& server) {
        GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::FullAuto);
        server.luckSeed = seed;
        server.SetActorInfo(heroes[0]);
        create(server);
        // Friends can join only once `create` has made a game. One's own other heroes come with
        // the SoloBattle instead.
        for (size_t i = each; i < heroes.size(); ++i) TakeIn(server, TeamFlagType::Red, heroes[i], "Friend");
    };
    SoloBattle battle(heroes[0]->race, heroes[0]->level, come, {heroes.begin() + 1, heroes.begin() + ptrdiff_t(each)});
    // Seeded after the set-up, so whatever that has drawn doesn't shift the chances of the fight.
    BattleRandom::InitSeed(seed);
    Listen();
    const auto boss = []() -> const IActor* {
        const ArenaRule* rule = SoloBattle::Line()->Rule();
        if (!rule) return nullptr;
        return ActorManager::Instance().FindActorByFilter(
            [race = rule->GetBossRaceType()](const IActor& actor) { return actor.Parameter().RaceType() == race; });
    };
    battle.Play(20, [&] { return SoloBattle::Line()->GameState() == Arena::GameState::Play && boss(); });
    float taken = 0, left = 1;
    const auto& actors = SoloBattle::Server().CurrentGame()->GetWorld().Actors();
    if (std::ranges::count_if(actors, [](const auto& actor) { return actor->IsHero(); }) != std::ssize(heroes))
        throw std::runtime_error("not everybody has come");
    battle.Play(Patience, [&] {
        taken += SoloBattle::Frame;
        if (const IActor* there = boss()) left = there->CurHpRatio();
        // Walks a copy, so that getting up may change the world's list. Friends aren't helped up
        // here.
        for (const auto& actor : std::vector(actors))
            if (actor->TeamId() == "me" && actor->IsDead() && actor->CanRevive(true)) actor->Revive();
        return SoloBattle::Result() != BattleResult::None;
    });
    const bool isWon = SoloBattle::Result() == BattleResult::GameClear;
    won += isWon;
    // A fight that isn't won is stretched to the whole boss: 330 s with 0.4 of him left count as
    // 330 / 0.6 = 550 s. The floor of 0.01 keeps an unhurt boss from dividing by zero.
    seconds += isWon ? taken : taken / std::max(0.01f, 1 - left);
    for (const auto& actor : actors)
        if (actor->IsHero()) fell += actor->TotalDeath();
}

void LiveFight::Duel(const Ptr<ActorSchema>& hero, const Ptr<ActorSchema>& rival, int32_t seed) {
    constexpr float Patience = 300;
    const SameAgain time;
    hero->_id = "hero";
    hero->teamId = "me";
    rival->_id = "rival";
    rival->teamId = "other";
    SoloBattle battle(hero->race, hero->level, [&](Arena::Virtual::Server& server) {
        server.luckSeed = seed;
        server.SetActorInfo(hero);
        server.CreateGame(GameType::Make(GameCategoryType::Duel, 0, 0), true, false, Empty, [](auto*) {});
        // The rival stands on the Blue side, so Listen counts Red's blows on him as dealt.
        TakeIn(server, TeamFlagType::Blue, rival, "Rival");
    });
    BattleRandom::InitSeed(seed);
    Listen();
    if (!battle.Play(20, [] { return SoloBattle::Line()->GameState() == Arena::GameState::Play && SoloBattle::Hero(); }))
        throw std::runtime_error("the duel didn't begin");
    dynamic_cast<GameMode_Arena&>(Stage::CurrentMode()).playsItself = true;
    battle.Play(Patience, [&] {
        // Counts the time as played, whoever wins; nothing is stretched as in Raid.
        seconds += SoloBattle::Frame;
        return SoloBattle::Result() != BattleResult::None;
    });
    // Time running out counts like a defeat: neither adds to the wins.
    won += SoloBattle::Result() == BattleResult::GameClear;
    for (const auto& actor : SoloBattle::Server().CurrentGame()->GetWorld().Actors())
        if (actor->TeamId() == "me") fell += actor->TotalDeath();
}

}  // namespace game
