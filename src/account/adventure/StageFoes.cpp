/*
 * Cuts a list of reported kills down to what a stage can bring. Credible gathers the races placed
 * on the stage, follows their summons through SummonsOf until no new race turns up, and estimates
 * how many foes can come in all. It returns copies with capped counts and leaves the given list
 * untouched.
 */
#include "account/adventure/StageFoes.h"

#include <algorithm>
#include <climits>

#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"

namespace game {

// Counts add up over all of a race's skills: two summons of 2 and 3 of the same race give 5.
Dict<int32_t, int32_t> StageFoes::SummonsOf(int32_t raceType) {
    Dict<int32_t, int32_t> summons;
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    const RaceData* race = skills ? RowOf::Race(raceType) : nullptr;
    if (!race) return summons;
    for (const auto& known : race->actorSkillList) {
        const SkillData* skill = known ? skills->FindSkillData(known->skillType) : nullptr;
        if (!skill) continue;
        for (const auto& group : skill->opGroups)
            for (const auto& op : group->summonOp) summons[op->raceType] += op->count;
    }
    return summons;
}

List<Ptr<KillDesc>> StageFoes::Credible(const StageData& stage, const List<Ptr<KillDesc>>& kills) {
    constexpr int32_t Calls = 10;          // of one who calls others, in a long fight
    constexpr int32_t MostOfAKind = 1000;  // where they come without end
    List<int32_t> kinds = Empty;
    int32_t sent = 0;
    const auto meet = [&kinds](int32_t race) {
        // Letting each race in once also ends the search below when two races summon each other.
        if (!kinds.Contains(race)) kinds.push_back(race);
    };
    for (const auto* units : {&stage.enemies, &stage.bosses, &stage.fakeBosses})
        for (const auto& unit : *units)
            if (unit) meet(unit->raceType);
    for (const auto& set : stage.spawnSets) sent += int32_t(set->unitIdxs.size());
    sent += int32_t(stage.bosses.size() + stage.fakeBosses.size());
    // Goes by index because meet appends to kinds meanwhile, which may invalidate iterators.
    for (size_t i = 0; i < kinds.size(); ++i)  // who was called may call others
        for (const auto& [race, count] : SummonsOf(kinds[i])) {
            meet(race);
            sent += Calls * count;
        }

    int32_t left = stage.stageType == StageType::Normal ? 2 * sent : INT32_MAX;  // a place may bring a group twice
    List<Ptr<KillDesc>> credible = Empty;
    for (const auto& kill : kills) {
        if (!kill || kill->count < 1 || left < 1 || !kinds.Contains(kill->raceType)) continue;
        credible.push_back(std::make_shared<KillDesc>(*kill));
        // Entries share what is left: with 60 left, kills of 50 and 40 become 50 and 10, and later
        // ones are dropped.
        credible.back()->count = std::min({kill->count, left, MostOfAKind});
        left -= credible.back()->count;
    }
    return credible;
}

}  // namespace game
