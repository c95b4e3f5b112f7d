/*
 * Holds what the server and the clients of a duel must work out alike: reading team names and ids,
 * building the world, queuing uses and finding the winner. BuildChessWorld comes first, ReserveUse
 * then feeds that world one record at a time, and WinnerOf reads the pieces' hp from it. Records
 * name pieces by external id, and ReserveUse turns these into the world's own.
 */
#include "chess/net/ChessGame.h"

#include <algorithm>
#include <charconv>

#include "chess/battle/ChessBattleWorld.h"
#include "text/Words.h"

namespace game {

const ChessGameActor* ChessGameTeam::FindGameActor(int32_t id) const {
    const auto found = std::ranges::find(gameActors, id, &ChessGameActor::id);
    return found == gameActors.end() ? nullptr : &*found;
}

bool ChessGameUtil::IsAiTeamId(const String& teamId) { return teamId.find("AI:") != teamId.npos; }

ChessGameUtil::TeamName ChessGameUtil::SplitTeamName(const String& chessTeamName) {
    TeamName split;
    // The whole part must be a number that fits: "12" gives 12, while "12a", an empty part or an
    // overflow gives 0.
    const auto number = [](std::string_view text) {
        int32_t value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return error == std::errc() && end == text.data() + text.size() ? value : 0;
    };
    std::string_view rest = chessTeamName.View();
    // Parts that are there replace the defaults, even when empty. "Kim#1234" sets name to "Kim"
    // and nameNo to "#1234", then stops and leaves country "NIL"; anything after a fifth part is
    // ignored.
    for (int part = 0; part < 5; ++part) {
        const size_t end = rest.find('#');
        const std::string_view text = rest.substr(0, end);
        if (part == 0) split.name = text;
        if (part == 1) split.nameNo = "#" + std::string(text);
        if (part == 2) split.country = text;
        if (part == 3) split.repActorRace = number(text);
        if (part == 4) split.repActorCostume = number(text);
        if (end == rest.npos) break;
        rest.remove_prefix(end + 1);
    }
    return split;
}

String ChessGameUtil::GetNameAndNameNoFromChessTeamName(const String& chessTeamName, const String& fmt) {
    const TeamName split = SplitTeamName(chessTeamName);
    return fmt.IsNull() ? String(split.name + split.nameNo) : Format(fmt.View(), split.name, split.nameNo);
}

String ChessGameUtil::GetRegionNameFromTeamId(const String& teamId) {
    const size_t end = teamId.find('|');
    const String key = "RegionName_" + teamId.substr(0, end);
    return end != teamId.npos && Localizer::Contains(key) ? Localizer::LT(key) : String("Unknown");
}

bool ChessGameUtil::AreOfSeveralRegions(const List<String>& teamIds) {
    const auto regionOf = [](const String& id) { return id.View().substr(0, id.View().find('|')); };
    // An empty list gives false without touching teamIds[0], as any_of then calls nothing. An id
    // without '|' counts as a region in full.
    return std::ranges::any_of(teamIds, [&](const String& id) { return regionOf(id) != regionOf(teamIds[0]); });
}

std::unique_ptr<ChessBattleWorld> BuildChessWorld(int32_t randSeed, const List<ChessGameTeam>& gameTeams) {
    auto world = std::make_unique<ChessBattleWorld>();
    world->Init(randSeed);
    for (const ChessGameTeam& team : gameTeams)
        for (size_t order = 0; order < team.gameActors.size(); ++order) {
            const ChessGameActor& actor = team.gameActors[order];
            // order == 0 marks the leader, so the order of gameActors must be the same wherever
            // the world is built.
            world->CreateBattleActor(actor.id, team.clientId, int32_t(order), actor.race, actor.level, actor.attr, order == 0,
                                     ChessGameUtil::IsAiTeamId(team.teamId));
        }
    return world;
}

bool ReserveUse(ChessBattleWorld& world, const ChessGameUseSkillRecord& use) {
    const ChessBattleActor* actor = world.FindBattleActorByExternalId(use.gameActorId);
    if (!actor) return false;
    std::vector<int32_t> targets;
    for (const int32_t id : use.targetGameActorIds)
        if (const ChessBattleActor* target = world.FindBattleActorByExternalId(id)) targets.push_back(target->Id());
    world.ReserveUseSkill(actor->Id(), use.skillType, std::move(targets));
    return true;
}

// The result is a client id, not a side. Shares are compared, not sums: 45 of 90 beats 48 of 100,
// as 0.5 is more than 0.48.
int32_t WinnerOf(const ChessBattleWorld& world) {
    struct Side {
        int32_t clientId, hp = 0, maxHp = 0;
    };
    std::vector<Side> sides;
    for (const auto& actor : world.Actors()) {
        auto side = std::ranges::find(sides, actor->ClientId(), &Side::clientId);
        if (side == sides.end()) side = sides.insert(side, {actor->ClientId()});
        side->hp += std::max(actor->Hp(), 0);
        side->maxHp += actor->FinalAbilitySet().hp;
    }
    float best = 0;
    int32_t winner = -1, ties = 0;
    for (const Side& side : sides) {
        const float share = side.maxHp > 0 ? float(side.hp) / float(side.maxHp) : 0;
        // A new best starts the count of ties at 1, and an equal share adds to it, so two at 0.5
        // give -1. Where all are at 0, best stays 0, both count as ties and nobody wins.
        if (share > best) {
            best = share;
            winner = side.clientId;
            ties = 1;
        } else if (share == best) {
            ++ties;
        }
    }
    return ties >= 2 ? -1 : winner;
}

}  // namespace game
