/*
 * Fights the same battles with and without one added ability and reports which abilities leave no
 * trace in the result. FeelTraits walks through Places and, for each, fights a baseline, then once
 * more for each ability that Promised gathers from the balance tables, and compares the two
 * LiveFight sums. The place functions hand the ability to Give, which writes it into the heroes'
 * food, and fight with a fixed run of seeds, so that a difference comes from the ability alone.
 * InTheStory goes through the shared initial team and has to put it back before it returns.
 */
#include <benchmark/benchmark.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>

#include "arena/solo/Server.h"
#include "battle/rules/actor/AbilityReach.h"
#include "battle/rules/actor/ActorGroup.h"
#include "bench/arena/LiveFight.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/ForgeRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

using Ability = ActorAbilityType;

// The first four make up the company in raid and story; Hushes and Holds only appear as rivals in
// duels. All are race numbers, as HeroOf takes them.
constexpr int32_t Guard = 4, Healer = 6, Archer = 3, Mage = 7, Hushes = 11, Holds = 23;
// Seeds for each raid and story sum. A duel sum takes half as many for each of its three pairings:
// 3 * 3 = 9 fights.
constexpr int Tries = 6;

/// What he ate gives it: that reaches live battles as well. Everybody strikes critically now and then.
void Give(ActorSchema& hero, Ability ability) {
    const auto eat = [&hero](Ability type, int32_t amount) {
        hero.foodAbils.push_back(std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{int32_t(type), amount}));
    };
    // The baseline gets this as well, so that abilities which bear on critical blows have
    // something to work on. If Critical itself is tried, the hero carries two entries, 20 and 80.
    eat(Ability::Critical, 20);
    if (ability != Ability::None) eat(ability, 80);
}

/// What things and characters promise.
std::set<Ability> Promised() {
    // A set, because many rows promise the same ability: each is fought once a place, in the order
    // of the enum's numbers.
    std::set<Ability> all;
    const ItemBalanceData& things = ItemRows();
    // Generic, since the tables keep different row types; all it asks of a row is an abilityType.
    const auto add = [&all](const auto& rows) {
        for (const auto& row : rows) all.insert(Ability(row->abilityType));
    };
    for (const auto& [type, thing] : things.itemDataMap) add(thing->buffOps);
    for (const auto& [type, bonus] : things.itemHeroBonusMap) add(bonus->buffOps);
    for (const auto& [type, bonus] : things.itemSetBonusMap) add(bonus->buffOps);
    for (const auto& glass : things.itemElStoneBonusDatas) add(glass->buffOps);
    for (const auto& [type, race] : ActorRows().raceDataMap)
        for (const auto& character : race->attrDatas) add(character->abilityDatas);
    return all;
}

// Six raids with one card, summed in one LiveFight. The table must hold at least one raid card,
// and that card the degree asked for.
LiveFight InARaid(Ability ability) {
    const RaidCardData& raid = *ArenaRows().raidCards.front();
    const RaidCardDegreeData& degree = *raid.GetDegreeData(5);
    RaidCardSchema card;
    card.type = raid.type;
    card.degree = degree.degree;
    LiveFight fight;
    // The card's own seed is the counter, so boss, card and fight change together and the same six
    // raids come back for each ability.
    for (card.randSeed = 1; card.randSeed <= Tries; ++card.randSeed) {
        // Goes round the set of bosses: with three of them, seeds 1 to 6 take numbers 1, 2, 0, 1,
        // 2, 0.
        card.bossType = degree.bossSet[size_t(card.randSeed) % degree.bossSet.size()]->raceType;
        std::vector<Ptr<ActorSchema>> heroes;
        for (const int32_t race : {Guard, Healer, Archer, Mage}) {
            // Made anew for each seed, so food doesn't pile up from raid to raid. Each hero gets a
            // quarter of the suggested power.
            heroes.push_back(LiveFight::HeroOf(race, int32_t(degree.suggestedBattlePower) / 4));
            Give(*heroes.back(), ability);
        }
        fight.Raid(heroes, 1, card.randSeed, [&card](auto& server) { server.CreateGame(card, true, [](auto*) {}); });
    }
    return fight;
}

LiveFight InTheStory(Ability ability) {
    constexpr int32_t Stage = 105060, Power = 14000;  // with crows and hounds, and Captain Skupp
    constexpr float Patience = 300;
    LiveFight fight;
    TeamSchema& team = *TeamRows().initialTeamData;
    // Kept to be written back below; otherwise the next call would start from heroes who have
    // already eaten.
    const TeamSchema before = team;
    size_t next = 0;
    for (Ptr<ActorSchema>& hero : team.actors) {
        // The kept copy still points to the old heroes, so only a clone may be changed.
        hero = hero->Clone();
        // Deals the four races out in turn; a fifth hero would be a Guard again.
        hero->race = std::array{Guard, Healer, Archer, Mage}[next++ % 4];
        hero->skills = Empty;
        hero->attrs = Empty;
        Give(*hero, ability);
    }
    for (int seed = 1; seed <= Tries; ++seed) {
        // The level is that of a Guard with a quarter of Power, 3500.
        BattleRunner battle(Stage, seed, "Harbour", LiveFight::HeroOf(Guard, Power / 4)->level);
        fight.Listen();
        while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();
        // A battle that outlasts Patience is no victory, but its seconds and its fallen still
        // count.
        fight.won += battle.Result() == BattleResult::GameClear;
        fight.seconds += battle.Seconds();
        for (const auto& hero : Stage::PlayerGroup()->Actors()) fight.fell += hero->IsDead();
    }
    team = before;
    return fight;
}

LiveFight InADuel(Ability ability) {
    constexpr int32_t Power = 5000;
    LiveFight fight;
    // The first pair is spelled out because the bare braces after it take their type from it.
    for (const auto& [own, other] : {std::pair(Guard, Mage), {Healer, Hushes}, {Mage, Holds}})
        for (int seed = 1; seed <= Tries / 2; ++seed) {
            const Ptr<ActorSchema> hero = LiveFight::HeroOf(own, Power), rival = LiveFight::HeroOf(other, Power);
            Give(*hero, ability);
            Give(*rival, Ability::None);
            // Only the rival evades, in the baseline too, so an ability that works against evasion
            // can show itself.
            rival->foodAbils.push_back(std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{int32_t(Ability::Evade), 15}));
            fight.Duel(hero, rival, seed);
        }
    return fight;
}

std::string Told(const LiveFight& fight) {
    char words[120];
    // Damage is told as a rate: 3000 dealt in 60 seconds reads as 50. Longer text would be cut to
    // fit the buffer.
    std::snprintf(words, sizeof words, "won %d, fell %2d, dealt %5.0f and suffered %5.0f a second", fight.won, fight.fell,
                  fight.dealt / fight.seconds, fight.suffered / fight.seconds);
    return words;
}

// A kind of fight, and the reach of those abilities that may rightly change nothing in it.
struct Place {
    const char* name;
    LiveFight (*fight)(Ability ability);
    AbilityReach other;  // what isn't about this place
};
constexpr Place Places[] = {
    {"raid", InARaid, AbilityReach::Rivals}, {"story", InTheStory, AbilityReach::Rivals}, {"duel", InADuel, AbilityReach::Creatures}};

/// The same heroes with and without 80 more of each ability that a thing or a character promises: what a raid, a night on the
/// road and a duel come to, as victories, falls and seconds. Luck and time are the same each time, so whatever no rule reads changes
/// nothing at all: that is marked, and a fault where the ability is about such fights. ABILITY=PvPAtkRate tries one.
void FeelTraits(benchmark::State& state) {
    const BattleContent content;
    const char* only = std::getenv("ABILITY");
    std::string unfelt;
    for (auto _ : state)
        for (const Place& place : Places) {
            // Fought once a place and held against all abilities there.
            const LiveFight without = place.fight(Ability::None);
            std::printf("%s: %s\n", place.name, Told(without).c_str());
            for (const Ability ability : Promised()) {
                const char* name = EnumTypeOf<Ability>()->NameOf(int32_t(ability));
                if (only && std::string_view(only) != name) continue;
                const LiveFight with = place.fight(ability);
                // An ability that reaches Rivals isn't meant for raid or story, but it is for the
                // duel, whose other is Creatures; silence there is a fault.
                const bool isFelt = with != without, isMeant = ReachOf(ability) != place.other;
                std::printf("  %-26s %s%s\n", name, Told(with).c_str(),
                            isFelt    ? ""
                            : isMeant ? ", NOTHING changed"
                                      : ", nothing changed, nor should it");
                // Fights take long; this shows each line as soon as it is known, even when the
                // output goes to a file.
                std::fflush(stdout);
                if (!isFelt && isMeant) unfelt += std::string(" ") + name + " (" + place.name + ")";
            }
        }
    // Comes after the loop, so the whole table is printed before the run is marked as failed.
    if (!unfelt.empty()) state.SkipWithError(("nobody feels" + unfelt).c_str());
}
// A second round would fight the same seeds again and name each fault twice.
BENCHMARK(FeelTraits)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
