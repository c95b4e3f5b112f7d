#include "account/modes/FlagPvpLeagueMatchTableMaker.h"

namespace game {

/// The last stays where it is, and all others move on around it.
std::vector<std::vector<FlagPvpLeagueMatchTableMaker::Match>> FlagPvpLeagueMatchTableMaker::CreateMatchTable(
    const std::vector<String>& teamIds) {
    std::vector<std::vector<Match>> rounds;
    if (teamIds.empty() || teamIds.size() % 2 != 0) return rounds;
    const size_t last = teamIds.size() - 1;
    for (size_t round = 0; round < last; ++round) {
        const auto at = [&](size_t place) { return teamIds[place == last ? last : (place + round) % last]; };
        std::vector<Match>& matches = rounds.emplace_back();
        for (size_t place = 0; place < teamIds.size() / 2; ++place) matches.push_back({at(place), at(last - place)});
    }
    return rounds;
}

}  // namespace game
