/*
 * Builds opponent teams from balance rows. For each row CreateAiTeams draws a degree, lets
 * Generate choose and equip the heroes, then draws the team's level and exp. All these draws
 * advance one generator, so adding or moving one changes what follows for the same seed. Object
 * ids are made without that generator.
 */
#include "account/team/TeamGenerator.h"

#include "account/hero/SkillSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/PvpRecords.h"
#include "data/RaceUtil.h"

namespace game {
namespace {

int32_t Draw(const Ptr<Tuple2>& range, MersenneTwister& random) { return random.Next(range ? range->x : 0, range ? range->y : 0); }

List<Ptr<TeamSchema>> CreateAiTeams(const List<Ptr<TeamGeneratorTeamData>>& rows, int32_t actorNum, MersenneTwister& random) {
    List<Ptr<TeamSchema>> teams = Empty;
    for (const Ptr<TeamGeneratorTeamData>& row : rows) {
        TeamGenerator::GenerateParam param;
        param.degree = Draw(row->actorDegreeRange, random);
        param.actorNum = actorNum;
        param.raceContentsFilter = int32_t(RaceContentsFilter::FlagPvp);
        const Ptr<TeamSchema> team = TeamGenerator::Generate(param, random);
        // This replaces the level of 1 that Generate sets, so it has to come after it.
        team->level = Draw(row->levelRange, random);
        team->exp = Draw(row->hunterLvRange, random);
        teams.push_back(team);
    }
    return teams;
}

}  // namespace

Ptr<TeamSchema> TeamGenerator::Generate(const GenerateParam& param, MersenneTwister& random) {
    const auto team = std::make_shared<TeamSchema>();
    team->_id = Global::CreateObjectId();
    team->level = 1;
    List<const RaceData*> races = Empty;
    if (const ActorBalanceData* actors = BalanceManager::GetActorBalanceData())
        races = actors->GetRaceListByContentsFilter(param.raceContentsFilter);
    // Dummies go before the first draw, as the size of the list decides which race a draw means.
    std::erase_if(races, [](const RaceData* race) { return race->HasTag(int32_t(RaceTag::Dummy)); });

    List<Ptr<ActorSchema>> heroes = Empty;
    for (int32_t i = 0; i < param.actorNum && !races.empty(); ++i) {
        // With 5 races left, a draw of 12 picks index 2. The chosen race is erased below, so none
        // comes twice; with 3 races and 5 heroes asked for, the loop ends after 3.
        const size_t chosen = size_t(random.Next()) % races.size();
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Global::CreateObjectId();
        hero->teamId = team->_id;
        hero->race = races[chosen]->type;
        heroes.push_back(hero);
        races.erase(races.begin() + int64_t(chosen));
    }
    // Heroes are set up only when all races are chosen, so the draws for their levels have no
    // influence on who is in this team.
    for (const Ptr<ActorSchema>& hero : heroes) SetupActorWithDegreeData(*hero, param.degree, random);
    team->actors = std::move(heroes);
    return team;
}

void TeamGenerator::SetupActorWithDegreeData(ActorSchema& actor, int32_t degree, MersenneTwister& random) {
    const TeamGeneratorBalanceData* data = BalanceManager::Get<TeamGeneratorBalanceData>();
    const TeamGeneratorDegreeData* row = data ? data->GetDegreeData(degree) : nullptr;
    // An unknown degree gives grade 1 and level 1, draws nothing and leaves the skills alone.
    actor.grade = row ? row->grade : 1;
    actor.level = row ? Draw(row->levelRange, random) : 1;
    if (!row) return;
    // The row's skills replace those the hero had.
    actor.skills = Empty;
    for (const Ptr<Tuple2>& skill : row->skillLevels)
        if (skill) actor.skills.push_back(SkillSchemaUtil::CreateSkillSchema(skill->x, skill->y));
}

List<Ptr<TeamSchema>> TeamGeneratorBalanceData::CreateFlagPvpAiTeams(MersenneTwister& random) const {
    return CreateAiTeams(flagPvpTeamDatas, 12, random);
}
List<Ptr<TeamSchema>> TeamGeneratorBalanceData::CreateSurvivalPvpAiTeams(MersenneTwister& random) const {
    // Five heroes a team instead of twelve, but chosen through the same FlagPvp race filter, which
    // CreateAiTeams sets for both kinds.
    return CreateAiTeams(survivalPvpTeamDatas, 5, random);
}

}  // namespace game
