/*
 * Builds a fixed list of invented companies, with heroes, squads, strength and tier, and answers
 * questions about it. Make goes through three groups and hands MakeCompany a plan, a number and a
 * generator seeded from that number. MakeCompany raises and dresses the heroes, has AddSquad fill
 * and place the squads, and adds up their power. Only when the whole list stands can a company be
 * compared with the others of its tier; PointsOf later turns that share into points for a given
 * moment.
 */
#include "sandbox/Rivals.h"

#include <algorithm>

#include "account/modes/FlagPvpDeals.h"
#include "account/team/TeamGenerator.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/StageRecords.h"
#include "engine/text/Format.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Strangers.h"

namespace game {
namespace {

constexpr size_t Places = 5;

/// What a company is made from. Those who have just begun send fewer, and not everybody has something to wear.
struct Plan {
    int32_t degree = 0, level = 1;
    // Heroes are generated in rounds of inSquad + grandReserves. The normal squad takes its
    // reserves from the same heroes, right behind those who fight.
    size_t inSquad = Places, dressed = Places, normalReserves = 2, grandReserves = 3;
};

// Heroes are taken from firstHero on, and the reserves follow right behind them. The ids of the
// team and of its heroes must be set by then, because they are copied into the squad.
void AddSquad(TeamSchema& team, int32_t idx, size_t firstHero, size_t heroes, size_t reserves) {
    const auto squad = std::make_shared<SquadSchema>();
    // What follows the first 16 characters of the company's id is read as a hexadecimal number, so
    // a shorter id would throw. Squads of one company differ by idx.
    squad->_id = Strangers::Id(idx, int32_t(std::strtoul(std::string(team._id.View().substr(16)).c_str(), nullptr, 16)));
    squad->teamId = team._id;
    squad->idx = idx;
    // All five slots are made even when fewer heroes go; the rest name no hero, and Place passes
    // over them.
    for (size_t i = 0; i < Places; ++i) {
        const auto slot = std::make_shared<SquadSlotSchema>();
        if (i < heroes && firstHero + i < team.actors.size()) slot->actorId = team.actors[firstHero + i]->_id;
        slot->isControlActor = i == 0;
        slot->aiTargetTactics = int32_t(AITargetTacticsType::FlagPvpFreeRole);
        squad->slots.push_back(slot);
    }
    for (size_t i = 0; i < reserves; ++i) {
        const size_t hero = firstHero + heroes + i;
        // Beyond the last hero NilId fills the place, so that the list has its full length.
        squad->breakIntoSlots.push_back(hero < team.actors.size() ? team.actors[hero]->_id : String(NilId));
    }
    Rivals::Place(*squad, team);
    team.squads.push_back(squad);
}

Rivals::Company MakeCompany(int32_t number, const Plan& plan, MersenneTwister& random) {
    constexpr size_t Rounds = 3;
    // Usually a round is 5 + 3 = 8 heroes, 24 in all: the grand squads begin at 0, 8 and 16. The
    // normal squad has heroes 0 to 4 with 5 and 6 in reserve, the same people as in the first
    // grand squad.
    const size_t together = plan.inSquad + plan.grandReserves;
    Rivals::Company company;
    company.team = TeamGenerator::Generate(
        {.degree = plan.degree, .actorNum = int32_t(together * Rounds), .raceContentsFilter = int32_t(RaceContentsFilter::FlagPvp)},
        random);
    TeamSchema& team = *company.team;
    team._id = Strangers::Id(0x51a6e, number);
    team.name = RoadNames::OfRival(size_t(number));
    team.nameNo = Format("{0}", 1000 + number);
    team.isAI = true;
    team.level = plan.level;
    // Two of three have raised those who go first, as players do: the next have nothing to wear, and have learned less.
    const int32_t neglect = number % 3;
    for (size_t i = 0; i < team.actors.size(); ++i) {
        ActorSchema& hero = *team.actors[i];
        // Made from the company's number and the hero's race: it tells heroes apart as long as no
        // race comes twice in a company.
        hero._id = Strangers::Id(0x51a70000 + number, hero.race);
        hero.teamId = team._id;
        if (const auto round = int32_t(i / together); round > 0 && neglect > 0) {
            // With degree 10, a neglect of 1 leaves rounds 1 and 2 at 10 and 8, a neglect of 2 at
            // 8 and 6. Nobody here reaches Dress.
            TeamGenerator::SetupActorWithDegreeData(hero, std::max(0, plan.degree - 2 * (round + neglect - 2)), random);
            continue;
        }
        // The first `dressed` of a squad wear something, and so do its reserves, who stand from
        // inSquad on in each round.
        if (i % together < plan.dressed || i % together >= plan.inSquad)
            Strangers::Dress(hero, hero.grade, std::max(1, plan.degree * 3), random);
    }
    team.repActorId = team.actors[0]->_id;
    AddSquad(team, SquadSchema::FlagPvpDefXSquadIdx, 0, plan.inSquad, plan.normalReserves);
    for (size_t i = 0; i < Rounds; ++i)
        AddSquad(team, SquadSchema::FlagPvpGrandSquad1Idx + int32_t(i), i * together, plan.inSquad, plan.grandReserves);
    for (const FlagPvpType type : {FlagPvpType::Normal, FlagPvpType::Grand}) {
        for (const int32_t idx : Rivals::SquadsOf(type)) company.power[int(type)] += team.CalcSquadBattlePowerOnlyMainActors(idx);
        company.tier[int(type)] = StageRows().AssignFlagPvpTier(int32_t(type), company.power[int(type)], 0);
    }
    return company;
}

std::vector<Rivals::Company> Make() {
    constexpr int32_t Seeds = 10, Beginners = 150, Ragged = 120;
    constexpr size_t Fewest = 2;
    std::vector<Rivals::Company> all;
    for (int32_t seed = 0; seed < Seeds; ++seed)
        for (const auto& row : BalanceManager::Get<TeamGeneratorBalanceData>()->flagPvpTeamDatas) {
            const int32_t number = int32_t(all.size());
            // Each company has a generator of its own, so that what one draws doesn't change the
            // next. Its number is its place in the list: a row put in between changes the ids,
            // names and draws of all that follow.
            MersenneTwister random(1000 + number);
            Plan plan;
            plan.degree = random.Next(row->actorDegreeRange->x, row->actorDegreeRange->y);
            plan.level = random.Next(row->levelRange->x, row->levelRange->y);
            all.push_back(MakeCompany(number, plan, random));
        }
    for (size_t i = 0; i < size_t(Beginners); ++i) {
        const int32_t number = int32_t(all.size());
        MersenneTwister random(1000 + number);
        Plan plan{.normalReserves = 0, .grandReserves = 0};
        // Squads of 2 to 5 in turn, and every fourth company one more is dressed: i = 7 gives 5
        // heroes, 7 / 4 = 1 of them dressed.
        plan.inSquad = Fewest + i % (Places - Fewest + 1);
        plan.dressed = i / (Places - Fewest + 1) % plan.inSquad;
        plan.level = int32_t(plan.inSquad) + random.Next(1, 4);
        all.push_back(MakeCompany(number, plan, random));
    }
    // Experienced heroes without much to wear are as strong as nobody else is.
    for (int32_t i = 0; i < Ragged; ++i) {
        const int32_t number = int32_t(all.size());
        MersenneTwister random(1000 + number);
        // Degrees 4 to 6 with 0 to 4 dressed are 15 combinations, each of which comes 8 times in
        // 120.
        Plan plan{.degree = 4 + i % 3, .dressed = size_t(i / 3) % Places};
        plan.level = 8 + random.Next(1, 8);
        all.push_back(MakeCompany(number, plan, random));
    }
    for (const int32_t type : {int32_t(FlagPvpType::Normal), int32_t(FlagPvpType::Grand)})
        for (Rivals::Company& company : all) {
            const auto isInTier = [&](const Rivals::Company& other) { return other.tier[type] == company.tier[type]; };
            const auto isWeaker = [&](const Rivals::Company& other) { return isInTier(other) && other.power[type] < company.power[type]; };
            // A company counts itself among its tier, so the divisor is never 0. Equal power isn't
            // weaker: the strongest of 40 gets at most 1000 * 39 / 40 = 975.
            company.weaker[type] = int32_t(1000 * std::ranges::count_if(all, isWeaker) / std::ranges::count_if(all, isInTier));
        }
    return all;
}

}  // namespace

const std::vector<Rivals::Company>& Rivals::All() {
    // Never changed once it is made, so that the pointers Find gives away stay valid.
    static const std::vector<Company> all = Make();
    return all;
}
const Rivals::Company* Rivals::Find(const String& teamId) {
    const auto found = std::ranges::find_if(All(), [&teamId](const Company& company) { return company.team->_id == teamId; });
    return found == All().end() ? nullptr : &*found;
}

int32_t Rivals::PointsOf(const Company& company, FlagPvpType type, int64_t now) {
    constexpr int32_t Most = 900, ADay = 25;
    // A week's points, a few more each day of it. Whoever is stronger has more, so that his rival gains most by him.
    const int64_t week = PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(int32_t(type))->resetTierPlan, now);
    // Only whole days count. On the fourth day, with weaker at 500, it is 500 * (900 + 3 * 25) /
    // 1000 = 487.
    return company.weaker[int32_t(type)] * (Most + int32_t((now - week) / PlanSchemaUtil::OneDay) * ADay) / 1000;
}

List<int32_t> Rivals::SquadsOf(FlagPvpType type) {
    if (type == FlagPvpType::Normal) return {SquadSchema::FlagPvpDefXSquadIdx};
    return {SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad2Idx, SquadSchema::FlagPvpGrandSquad3Idx};
}

/// Who can take blows stands in front, who heals at the back. Rows are filled from the middle.
void Rivals::Place(SquadSchema& squad, const TeamSchema& team) {
    constexpr int32_t Rows[] = {2, 1, 3, 0, 4};
    // How many already stand in each column. Two tanks and a healer get (3, 2), (3, 1) and (0, 2);
    // the remainder by 5 keeps a sixth in one column within the table.
    int32_t taken[4] = {};
    for (const auto& slot : squad.slots) {
        const Ptr<ActorSchema> hero = team.FindActor(slot->actorId);
        const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
        if (!race) continue;
        using enum ActorPositionType;
        const auto kind = ActorPositionType(race->positionType);
        const int32_t column = kind == PureTanker || kind == OffensiveTanker ? 3 : kind == MeleeAttacker ? 2 : kind == PureSuport ? 0 : 1;
        slot->SetGridXY(column, Rows[taken[column]++ % 5]);
    }
}

}  // namespace game
