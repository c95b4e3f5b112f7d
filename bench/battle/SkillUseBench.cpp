#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"

using namespace game;

namespace {

struct Use {
    int32_t skill = 0, step = 0;  // of those that take turns with what they do
    auto operator<=>(const Use&) const = default;
};
struct Told {
    int fights = 0, won = 0, fell = 0;
    double seconds = 0, share = 0;  // of all that his company does to its foes, in percent
    std::map<Use, int> uses, inFights;
};
using Squad = std::array<int32_t, 4>;

/// Each has somebody who stands in front, two who strike and somebody who helps; everybody meets many others.
std::vector<Squad> Squads() {
    std::vector<int32_t> front, strikers, helpers;
    for (const auto& [type, race] : ActorRows().raceDataMap) {
        using enum ActorPositionType;
        const auto position = ActorPositionType(race->positionType);
        if (!race->IsHero() || race->actorSkillList.empty() || position == None) continue;
        const bool stands = position == PureTanker || position == OffensiveTanker;
        const bool helps = position == PureSuport || position == AttackSupport;
        (stands ? front : helps ? helpers : strikers).push_back(type);
    }
    for (auto* all : {&front, &strikers, &helpers}) std::ranges::sort(*all);
    std::vector<Squad> squads;
    const size_t pairs = strikers.size() / 2;
    for (size_t i = 0; i < pairs * front.size(); ++i) {
        const size_t first = i * 2 % strikers.size(), second = (first + 1 + i / pairs * 2) % strikers.size();
        squads.push_back({front[i % front.size()], strikers[first], strikers[second], helpers[(i + i / front.size()) % helpers.size()]});
    }
    return squads;
}

/// Whatever he presses, and what comes by itself. Blows, and what he always has, aren't told.
std::vector<Use> UsesOf(int32_t race) {
    std::vector<Use> all;
    for (const auto& known : RowOf::Race(race)->actorSkillList) {
        const SkillData& skill = *RowOf::Skill(known->skillType);
        if (skill.HasTag(int32_t(SkillTagType::DefaultSlot) | int32_t(SkillTagType::PassiveSlot))) continue;
        for (int32_t step = 0; step < std::max(1, skill.maxGradation); ++step) all.push_back({skill.type, step});
    }
    return all;
}

void Bring(const Squad& squad) {
    const TeamSchema& company = *TeamRows().initialTeamData;
    for (size_t i = 0; i < squad.size(); ++i) company.actors.at(i)->race = squad[i];
}

/// One fight without a hand.
void Fight(int32_t stageId, int32_t seed, const Squad& squad, std::map<int32_t, Told>& all) {
    constexpr float Patience = 400;
    Bring(squad);
    const StageData& stage = *StageRows().FindStageData(stageId);
    BattleRunner battle(stageId, seed, FairFight::GroundFor(stage), std::max(1, stage.enemies.front()->level->x));
    battle.EquipAsAdvised();

    std::map<int32_t, std::map<Use, int>> uses;
    std::map<int32_t, double> done;
    for (const auto& hero : Stage::PlayerGroup()->Actors()) {
        const auto note = [&uses](IActor& who, Skill& skill) {
            const bool takesTurns = skill.Data().maxGradation > 1;
            ++uses[who.Parameter().RaceType()][{skill.Type(), takesTurns ? std::max(0, skill.GradationUsedIdx()) : 0}];
        };
        hero->Events().SkillUse.Add([note](IActor& who, Skill& skill) {
            if (!skill.HasTag(SkillTagType::Auto)) note(who, skill);
        });
        hero->Events().AutoSkillUsed.Add(note);
    }
    const auto follow = [&done](IActor& actor) {
        actor.Events().Damaged.Add([&done](IActor& hurt, const DamageInfo& blow) {
            if (!blow.attacker || hurt.TeamFlag == TeamFlagType::Red) return;
            const IActor* master = SummonSlave::MasterOf(*blow.attacker);
            done[(master ? master : blow.attacker)->Parameter().RaceType()] += blow.amount;
        });
    };
    for (const auto& actor : ActorManager::Instance().Actors()) follow(*actor);
    ActorManager::Instance().ActorAdded.Add(follow);

    while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();

    double whole = 0;
    for (const int32_t race : squad) whole += done[race];
    for (const auto& hero : Stage::PlayerGroup()->Actors()) {
        const int32_t race = hero->Parameter().RaceType();
        Told& told = all[race];
        ++told.fights;
        told.won += battle.Result() == BattleResult::GameClear;
        told.fell += hero->IsDead();
        told.seconds += battle.Seconds();
        if (whole > 0) told.share += 100 * done[race] / whole;
        for (const auto& [use, count] : uses[race]) {
            told.uses[use] += count;
            ++told.inFights[use];
        }
    }
}

/// How often each hero's skills come in whole fights of the story, by companies who are left alone and as strong as players are advised to
/// be. Whoever changes a row of a hero runs it: a skill that never comes is a promise that nobody keeps, and beside it stands how much he
/// does and how his companies fare, against all others. FIGHTS=4 is how many each company has.
void UseSkills(benchmark::State& state) {
    constexpr int32_t First = 104000, Last = 106999;  // where heroes have all their skills
    const BattleContent content;
    const char* fights = std::getenv("FIGHTS");
    const size_t each = fights ? size_t(std::atoi(fights)) : 4;
    std::vector<int32_t> stages;
    for (const auto& [id, stage] : StageRows().stageDataMap)
        if (id >= First && id <= Last && !stage->enemies.empty()) stages.push_back(id);
    std::ranges::sort(stages);
    const std::vector<Squad> squads = Squads();
    std::map<int32_t, Told> all;
    for (auto _ : state)
        for (size_t i = 0; i < squads.size() * each; ++i)
            Fight(stages[i * 7 % stages.size()], int32_t(i) + 1, squads[i % squads.size()], all);

    std::string never;
    for (const auto& [race, told] : all) {
        std::printf("%d: %d fights, %d won, fell in %d, %.0f s, does %.0f%%\n", race, told.fights, told.won, told.fell,
                    told.seconds / told.fights, told.share / told.fights);
        for (const Use& use : UsesOf(race)) {
            const auto of = [&use](const std::map<Use, int>& counts) { return counts.contains(use) ? counts.at(use) : 0; };
            const std::string name = std::to_string(use.skill) + (use.step > 0 ? " step " + std::to_string(use.step + 1) : "");
            std::printf("    %s: %.1f a fight, in %d%% of them%s\n", name.c_str(), double(of(told.uses)) / told.fights,
                        100 * of(told.inFights) / told.fights, of(told.uses) == 0 ? "  NEVER" : "");
            if (of(told.uses) == 0) never += " " + name + ",";
        }
    }
    if (!never.empty()) state.SkipWithError(("never come:" + never).c_str());
}
BENCHMARK(UseSkills)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
