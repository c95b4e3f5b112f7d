#include "sandbox/Battles.h"

#include <algorithm>

#include "data/HeroRecords.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

constexpr size_t MostHeroes = 12;  // the places of a stage's squad, and its reserves
constexpr size_t MostKinds = 100;
constexpr int32_t MostOfAKind = 1000;

/// Each once, and none too many.
template <class T, class May>
void Keep(List<T>& all, size_t most, May may) {
    List<T> kept = Empty;
    for (const T& one : all)
        if (kept.size() < most && !kept.Contains(one) && may(one)) kept.push_back(one);
    all = kept;
}

}  // namespace

int32_t Battles::Begin(Caller& caller, int32_t what, int32_t stageId, int32_t seed) {
    caller.CurrentBattle() = {seed != 0 ? seed : std::max(1, NewSeed()), what, stageId, caller.Now()};
    return caller.CurrentBattle().seed;
}

OpenBattle Battles::Fought(Caller& caller, int32_t seed, bool isWon) {
    const OpenBattle battle = caller.CurrentBattle();
    if (battle.seed == 0 || battle.seed != seed) throw Refusal("Mission_NoBattle");
    if (isWon && caller.Now() < battle.begun + shortest) throw Refusal("Mission_NoBattle");
    caller.CurrentBattle() = {};
    return battle;
}

OpenBattle Battles::Fought(Caller& caller, int32_t seed, BattleReport& report) {
    const TeamSchema& team = caller.Team();
    Keep(report.survivors, MostHeroes, [&](const String& id) { return team.FindActor(id) != nullptr; });
    Keep(report.fallen, MostHeroes, [&](const String& id) { return team.FindActor(id) && !report.survivors.Contains(id); });
    Keep(report.races, MostHeroes, [&](int32_t race) { return team.FindActorByRaceType(race) != nullptr; });
    List<Ptr<KillDesc>> kills = Empty;
    for (const Ptr<KillDesc>& kill : report.kills) {
        if (!kill || kill->count < 1 || kills.size() >= MostKinds) continue;
        const auto isSame = [&](const auto& other) { return other->raceType == kill->raceType && other->isElite == kill->isElite; };
        if (std::ranges::any_of(kills, isSame)) continue;
        kills.push_back(std::make_shared<KillDesc>(*kill));
        kills.back()->count = std::min(kill->count, MostOfAKind);
    }
    report.kills = kills;
    if (report.isWon && report.survivors.empty() && report.fallen.empty() && report.races.empty()) throw Refusal("Mission_NoBattle");
    return Fought(caller, seed, report.isWon);
}

static constexpr const char* BegunGames = "begun games";  // by team: the last ones

void Battles::BeginGame(const Caller& caller, const String& gameId) {
    constexpr size_t Longest = 300;  // ten games: somebody may have left all but one of them
    std::string games = std::string(gameId) + " " + std::string(caller.GetAccounts().Posted(BegunGames).ValueOf(caller.Team()._id));
    if (games.size() > Longest) games.resize(games.rfind(' ', Longest) + 1);
    caller.GetAccounts().Post(BegunGames, caller.Team()._id, games);
}
bool Battles::EndGame(const Caller& caller, const String& gameId) {
    std::string games(caller.GetAccounts().Posted(BegunGames).ValueOf(caller.Team()._id));
    const size_t at = gameId.empty() ? games.npos : games.find(std::string(gameId) + " ");
    if (at == games.npos) return false;
    caller.GetAccounts().Post(BegunGames, caller.Team()._id, games.erase(at, gameId.size() + 1));
    return true;
}

}  // namespace game
