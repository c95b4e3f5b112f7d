/*
 * Adds four driver steps for the modes in which companies meet. Two of them just push a view,
 * while `enlist` changes the account through server requests and is called again until the company
 * has been read back. `ring` asks no server: it makes both sides from a seed and hands them to the
 * battle as a replay. Squads are filled five heroes at a time from the order of the company's
 * actors, placed by the same columns, and the first of each is the control actor.
 */
#include <algorithm>
#include <cstdlib>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamGenerator.h"
#include "core/MersenneTwister.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/app/Driver.h"
#include "engine/base/PerWorld.h"
#include "screens/gallery/AccountTrial.h"
#include "screens/gallery/BattleTrial.h"
#include "screens/gallery/Samples.h"
#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "screens/pvp/UIBattleFlagPvp.h"
#include "server/AskServer.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "ui/ViewLoader.h"

// "league" in a script opens the Round Stage, "league 2" the Great Stage, "tournament" the tournament. "ring 7" lets two companies of that
// seed meet there, without an account; "ring 7 2" in rounds, "ring 7 1 9" the strongest, "ring 7 1 4 falls" tells each fall at
// the side. "enlist" takes the company's heroes into both leagues and to the House of Shut Doors, unless they are there.

namespace game {
namespace {

// Indexed by the place in the squad, which is also the row: the five stand at (3,0), (2,1), (2,2),
// (1,3) and (1,4). Both places that fill squads count to five, so a larger squad needs more
// entries here.
constexpr int32_t Columns[] = {3, 2, 2, 1, 1};  // how far in front each of a squad stands

const DriverStep league("league", [](const std::vector<std::string>& words) {
    const auto param = std::make_shared<FlagPvpViewParam>();
    param->type = words.size() > 1 && words[1] == "2" ? FlagPvpType::Grand : FlagPvpType::Normal;
    ViewLoader::Instance().Push(ViewType::FlagPvpView, param, Unasked());
    return true;
});

// Works over several calls. The first makes the squads, sends the requests and returns false;
// later ones take the branch on isAsked and return false until the company has arrived, then clear
// the flag so that the step can be used again.
const DriverStep enlist("enlist", [](const std::vector<std::string>&) {
    constexpr size_t Places = 5, Rounds = 3;
    constexpr int32_t League = int32_t(FlagPvpType::Normal), Great = int32_t(FlagPvpType::Grand), Attack = SquadSchema::FlagPvpAtk1SquadIdx;
    static PerWorld<bool> isAsked;
    TeamSchema& team = Team();
    if (*isAsked) {
        const Ptr<TeamSchema> there = AccountTrial::AskForCompany();
        if (!there) return false;
        // Only what the requests touch is taken over; the rest of the local team stays as it was.
        team.squads = there->squads;
        team.flagPvpEntries = there->flagPvpEntries;
        team.survivalPvpEntry = there->survivalPvpEntry;
        *isAsked = false;
        return true;
    }
    GameRequest::AssignActorsToSquads::RequestData sent{Empty, Empty, Empty, 0};
    // Takes every `step`-th hero from `first` on, up to five. With 15 heroes and a step of 3,
    // first = 1 takes heroes 1, 4, 7, 10 and 13, so no hero stands in two rounds. A small company
    // gets shorter squads, even empty ones.
    const auto fill = [&](int32_t idx, size_t first, size_t step) {
        const auto squad = std::make_shared<SquadSchema>();
        squad->teamId = team._id;
        squad->idx = idx;
        for (size_t i = first; i < team.actors.size() && squad->slots.size() < Places; i += step) {
            const size_t place = squad->slots.size();
            squad->slots.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = team.actors[i]->_id}));
            squad->slots.back()->SetGridXY(Columns[place], int32_t(place));
            squad->slots.back()->isControlActor = place == 0;
        }
        PutRecord(team.squads, &SquadSchema::idx, squad);
        // The three lists grow together: the same position in each belongs to the same squad.
        sent.squadIdxs.push_back(idx);
        sent.squadSlots.push_back(squad->slots);
        sent.squadBreakIntoSlots.push_back(Empty);
    };
    for (const int32_t idx :
         {Attack, SquadSchema::FlagPvpDef1SquadIdx, SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx})
        fill(idx, 0, 1);
    const List<int32_t> rounds = FlagPvpDeals::AttackSquadsOf(team, Great);
    // Needs at least three indexes from AttackSquadsOf, as the list is read without a check.
    for (size_t i = 0; i < Rounds; ++i) fill(rounds[i], i, Rounds);
    const auto nothing = [] {};
    const Silently whoever;  // is there already is refused
    // The squads go first, because the tier requests below name them by index. `sent` is moved
    // away here, so fill must not be called after this.
    AskServer<GameRequest::AssignActorsToSquads>(std::move(sent), nothing, whoever);
    AskServer<GameRequest::EnterFlagPvp>({League}, nothing, whoever);
    AskServer<GameRequest::AssignFlagPvpTier>({League, {Attack}}, nothing, whoever);
    AskServer<GameRequest::EnterFlagPvp>({Great}, nothing, whoever);
    AskServer<GameRequest::AssignFlagPvpTier>({Great, rounds}, nothing, whoever);
    AskServer<GameRequest::EnterSurvivalPvp>({}, nothing, whoever);
    AskServer<GameRequest::AssignSurvivalPvpTier>({}, nothing, whoever);
    *isAsked = true;
    return false;
});

const DriverStep tournament("tournament", [](const std::vector<std::string>&) {
    ViewLoader::Instance().Push(ViewType::TournamentView, nullptr, Unasked());
    return true;
});

// The generator is seeded here, so the same arguments make the same company again. A new squad
// begins at every fifth actor: with three rounds at 0, 5 and 10, so actor 7 has place 2 in the
// second squad.
FlagPvpBattle::Side Company(const String& name, int32_t seed, int32_t degree, int32_t rounds) {
    constexpr int32_t Places = 5;
    MersenneTwister random(seed);
    FlagPvpBattle::Side side;
    side.team = TeamGenerator::Generate(
        {.degree = degree, .actorNum = Places * rounds, .raceContentsFilter = int32_t(RaceContentsFilter::FlagPvp)}, random);
    side.team->name = name;
    for (int32_t i = 0; i < int32_t(side.team->actors.size()); ++i) {
        if (i % Places == 0) side.squads.push_back(std::make_shared<SquadSchema>());
        const auto slot = std::make_shared<SquadSlotSchema>();
        slot->actorId = side.team->actors[size_t(i)]->_id;
        slot->isControlActor = i % Places == 0;
        slot->aiTargetTactics = int32_t(AITargetTacticsType::FlagPvpFreeRole);
        slot->SetGridXY(Columns[i % Places], i % Places);
        side.squads.back()->slots.push_back(slot);
    }
    return side;
}

const DriverStep ring("ring", [](const std::vector<std::string>& words) {
    if (!IsReadyForTrial()) return false;
    // A word that is left out gives the default, but one that is not a number gives 0.
    const auto number = [&words](size_t i, int32_t otherwise) { return words.size() > i ? std::atoi(words[i].c_str()) : otherwise; };
    const int32_t seed = number(1, 1), degree = number(3, 4);
    *UIBattleFlagPvp::showKillNotification = words.size() > 4;
    const auto battle = std::make_shared<FlagPvpBattle>();
    battle->type = number(2, 1) == 2 ? FlagPvpType::Grand : FlagPvpType::Normal;
    battle->purpose = FlagPvpBattle::Purpose::Replay;
    const int32_t rounds = battle->type == FlagPvpType::Grand ? 3 : 1;
    // Doubling keeps the sides apart: seed 7 makes red from 14 and blue from 15, and no other seed
    // of the ring uses either.
    battle->red = Company(Samples::CompanyName(3), seed * 2, degree, rounds);
    battle->blue = Company(Samples::CompanyName(1), seed * 2 + 1, degree, rounds);
    const Ptr<BattleViewParam> param = FlagPvpBattle::ParamOf(battle);
    param->battleSeed = seed;
    PushTrial(param);
    return true;
});

}  // namespace
}  // namespace game
