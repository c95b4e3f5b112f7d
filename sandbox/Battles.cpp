#include "sandbox/Battles.h"

#include <algorithm>
#include <numeric>

#include "account/adventure/StageFoes.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "sandbox/Refusals.h"

namespace game {
namespace {

constexpr size_t MostHeroes = 12;  // the places of a stage's squad, and its reserves

/// Seconds that a victory takes, however strong one is: bench's FightStages, with POWER=30, and GoThroughDoors tell.
int32_t FastestOf(int32_t what) {
    constexpr struct {
        int32_t from, seconds;
    } Kinds[] = {{Battles::Door, 8},
                 {Battles::Fort, 2},          // whoever leaves it has what he felled
                 {Battles::League, 2},        // at three times the speed
                 {Battles::PaidManor, 100}};  // six waves
    constexpr int32_t Others = 8;
    for (const auto& kind : Kinds)
        if (what >= kind.from) return kind.seconds;
    return Others;
}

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
    constexpr int32_t ForBuilders = 2;  // who end a battle when they have seen enough
    const auto least = int64_t(shortest * 1000 * (caller.IsForStrangers() ? FastestOf(battle.missionType) : ForBuilders));
    if (isWon && caller.Now() < battle.begun + least) throw Refusal("Mission_NoBattle");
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
        const auto isSame = [&](const auto& other) { return other->raceType == kill->raceType && other->isElite == kill->isElite; };
        if (kill && std::ranges::none_of(kills, isSame)) kills.push_back(kill);
    }
    const auto count = [](const List<Ptr<KillDesc>>& all) {
        return std::accumulate(all.begin(), all.end(), int64_t(0), [](int64_t sum, const auto& kill) { return sum + kill->count; });
    };
    const StageData* stage = RowOf::Stage(caller.CurrentBattle().stageId);
    report.kills = stage ? StageFoes::Credible(*stage, kills) : List<Ptr<KillDesc>>(Empty);
    if (count(report.kills) != count(kills)) Refusals::Tell("creatures felled by " + std::string(team._id.View()));
    if (report.isWon && report.survivors.empty() && report.fallen.empty() && report.races.empty()) throw Refusal("Mission_NoBattle");
    return Fought(caller, seed, report.isWon);
}

static constexpr const char* BegunGames = "begun games";  // by team: the last ones

/// Where it stands in the list of a team; npos: nowhere.
static size_t PlaceOf(const std::string& games, const String& gameId) {
    return gameId.empty() ? games.npos : games.find(std::string(gameId) + " ");
}
bool Battles::BeginGame(const Caller& caller, const String& gameId) {
    constexpr size_t Longest = 300;  // ten games: somebody may have left all but one of them
    const std::string before(caller.GetAccounts().Posted(BegunGames, caller.Team()._id));
    if (PlaceOf(before, gameId) != before.npos) return false;
    std::string games = std::string(gameId) + " " + before;
    if (games.size() > Longest) games.resize(games.rfind(' ', Longest) + 1);
    caller.GetAccounts().Post(BegunGames, caller.Team()._id, games);
    return true;
}
bool Battles::EndGame(const Caller& caller, const String& gameId) {
    std::string games(caller.GetAccounts().Posted(BegunGames, caller.Team()._id));
    const size_t at = PlaceOf(games, gameId);
    if (at == games.npos) return false;
    caller.GetAccounts().Post(BegunGames, caller.Team()._id, games.erase(at, gameId.size() + 1));
    return true;
}

}  // namespace game
