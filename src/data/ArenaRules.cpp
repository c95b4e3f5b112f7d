/*
 * Answers rule questions about a game from the loaded balance rows: hero limits, revives, rotation
 * heroes, experience, matchmaking and clear rewards. Most queries take a gameType and build a
 * Ruled from it, which splits it into category and sub type and looks up the row behind it; they
 * then read that row or fall back to a default. Rewards also use the difficulty held in gameType
 * to pick a raid or world boss row. The tables are only read, and rewards that must be raised are
 * cloned first. Returned row pointers lead into the tables, so they must not outlive the data.
 */
#include <algorithm>

#include "core/Numbers.h"
#include "data/ArenaRecords.h"
#include "data/ExpRecords.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/LayoutRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "engine/record/Copy.h"

namespace game {

// ---- rows ----

const RaidCardData* ArenaBalanceData::FindRaidCardData(int32_t type) const { return FindRow(raidCards, &RaidCardData::type, type); }
const RaidOfficeSlotData* ArenaBalanceData::FindRaidOfficeSlotData(int32_t slotId) const {
    return FindRow(raidOfficeSlotDatas, &RaidOfficeSlotData::slotId, slotId);
}
const DominionData* ArenaBalanceData::FindDominionData(int32_t type) const { return FindRow(dominionDatas, &DominionData::type, type); }
const DuelData* ArenaBalanceData::FindDuelData(int32_t type) const { return FindRow(duelDatas, &DuelData::type, type); }
const WorldBossData* ArenaBalanceData::FindWorldBossData(int32_t season) const {
    return FindRow(worldBossDatas, &WorldBossData::season, season);
}
// A layout is picked by three keys: the level's name, then mode and customLayoutId together. Null
// means that either the level is unknown or none of its layouts fits both.
const StageLayoutData* ArenaBalanceData::FindLayout(std::string_view levelName, int32_t mode, int32_t customLayoutId) const {
    const LevelData* level = FindRow(levels, &LevelData::name, levelName);
    if (level)
        for (const Ptr<StageLayoutData>& layout : level->layouts)
            if (layout->modeType == mode && layout->customLayoutId == customLayoutId) return layout.get();
    return nullptr;
}

const RaidCardDegreeData* RaidCardData::GetDegreeData(int32_t degree) const {
    return FindRow(degrees, &RaidCardDegreeData::degree, degree);
}
const WorldBossDifficultyData* WorldBossData::GetDifficultyData(int32_t difficulty) const {
    return FindRow(difficulties, &WorldBossDifficultyData::type, difficulty);
}
const List<Ptr<RewardGenData>>* WorldBossDifficultyData::GetExtraRewards(int32_t step) const { return exRewardsPerStep.At(step); }
// No matching row means an increase of 0, so the caller can add the result without a check.
int32_t WorldBossDifficultyData::GetPointRewardIncAmountPerStep(int32_t resType, int32_t step) const {
    for (const auto& row : pointRewardIncAmountPerStep)
        if (row && row->resourceType == resType && row->step == step) return row->amount;
    return 0;
}
int32_t WorldBossDifficultyData::GetItemRewardIncAmountPerStep(int32_t itemType, int32_t step) const {
    for (const auto& row : itemRewardIncAmountPerStep)
        if (row && row->itemType == itemType && row->step == step) return row->amount;
    return 0;
}

// Relies on the seasons being in order of startDate, because the walk stops at the first one that
// lies in the future. An open season is returned itself; in a gap between two seasons the earlier
// one is. With seasons at 100 to 200 and 300 to 400, tick 150 and tick 250 both give the first.
// The end is exclusive, so tick 200 already counts as the gap.
const WorldBossData* ArenaBalanceData::GetLastWorldBossData(int64_t tick) const {
    const WorldBossData* before = nullptr;
    for (const Ptr<WorldBossData>& season : worldBossDatas) {
        // Seasons without a plan have no dates to compare and are passed over.
        if (!season->openPlan) continue;
        if (season->openPlan->startDate > tick) return before;
        if (tick < season->openPlan->endDate) return season.get();
        before = season.get();
    }
    return nullptr;
}
// Only the first difficulty's level is compared, so a level used just by a later difficulty finds
// nothing. The list keeps the table's order and is empty when no season fits.
List<const WorldBossData*> ArenaBalanceData::FindWorldBossDataByLevel(std::string_view level) const {
    List<const WorldBossData*> seasons = Empty;
    for (const Ptr<WorldBossData>& season : worldBossDatas) {
        const WorldBossDifficultyData* first = RowAt(season->difficulties, 0);
        if (first && first->levelName == level) seasons.push_back(season.get());
    }
    return seasons;
}

// Only raids and world bosses have a price for bots; other categories give null. The cost lists
// count from 0 while grades count from 1: grade 4 asks for index 3, and grade 6 with awkLevel 2
// asks for index 7. Below grade 6 awkLevel is ignored.
const GameResourceData* ArenaBalanceData::GetUserBotCost(int32_t gameType, int32_t grade, int32_t awkLevel, bool isFriend) const {
    const GameCategoryType category = GameType::GetCategory(gameType);
    if (category != GameCategoryType::WorldBoss && category != GameCategoryType::Raid) return nullptr;
    const int64_t step = grade == 6 ? int64_t(grade) + awkLevel : grade;  // awakening counts on from the highest grade
    return RowNear(isFriend ? friendUserBotCostByGrade : userBotCostByGrade, step - 1);
}
int32_t ArenaBalanceData::CalcMaxHunterExp(int32_t hunterLv) const { return hunterLvExpTable ? hunterLvExpTable->CalcMaxExp(hunterLv) : 0; }

// ---- what a game allows ----

namespace {

/// The row that rules a game, whatever its category.
struct Ruled {
    const DominionData* dominion = nullptr;
    const RaidCardData* raid = nullptr;
    const DuelData* duel = nullptr;
    const WorldBossData* worldBoss = nullptr;

    // At most one pointer is set. All stay null for category None and when the row isn't found, so
    // callers test the pointers and need no check of the category for a missing row.
    Ruled(const ArenaBalanceData& data, int32_t gameType) {
        const int32_t type = GameType::GetSubType(gameType);
        switch (GameType::GetCategory(gameType)) {
            case GameCategoryType::Dominion:
                dominion = data.FindDominionData(type);
                break;
            case GameCategoryType::Raid:
                raid = data.FindRaidCardData(type);
                break;
            case GameCategoryType::Duel:
                duel = data.FindDuelData(type);
                break;
            case GameCategoryType::WorldBoss:
                worldBoss = data.FindWorldBossData(type);
                break;
            case GameCategoryType::None:
                break;
        }
    }
};

// Each level that the target is above the killer adds exp * weight, and each level below takes it
// away. With exp 100 and weight 0.25, a target 2 levels higher gives 2 * 25 + 100 = 150, and one 5
// levels lower gives -25, which is raised to 0. The levels are subtracted in 64 bits so that
// extreme values can't overflow.
int32_t ExpForLevels(int32_t exp, float weight, int32_t killerLevel, int32_t targetLevel) {
    const float whole = float(exp);
    return std::max(0, exact::ToInt(float(int64_t(targetLevel) - killerLevel) * (whole * weight) + whole));
}

}  // namespace

// Both flags are left as they were when no rule applies, as with a dominion or world boss whose
// row is missing, so the caller must set them beforehand. Raids allow both by category alone, even
// without a card row, whereas a duel needs its row.
void ArenaBalanceData::GetHeroAllowRule(int32_t gameType, bool& allowSameHero, bool& allowSameRole) const {
    const Ruled by(*this, gameType);
    if (by.dominion) {
        allowSameHero = by.dominion->allowSameHero;
        allowSameRole = by.dominion->allowSameRole;
    } else if (by.worldBoss) {
        allowSameHero = by.worldBoss->allowSameHero;
        allowSameRole = by.worldBoss->allowSameRole;
    } else if (by.duel || GameType::GetCategory(gameType) == GameCategoryType::Raid) {
        allowSameHero = allowSameRole = true;
    }
}

// Dominion is answered before the lookup, so it gives -1 even when its row is missing. Everything
// else without a raid or world boss row gives 0.
int32_t ArenaBalanceData::GetMaxReviveCount(int32_t gameType) const {
    if (GameType::GetCategory(gameType) == GameCategoryType::Dominion) return -1;
    const Ruled by(*this, gameType);
    return by.raid ? by.raid->maxReviveCount : by.worldBoss ? by.worldBoss->maxReviveCount : 0;
}
int32_t ArenaBalanceData::GetFreeReviveCount(int32_t gameType) const {
    const Ruled by(*this, gameType);
    return by.raid ? by.raid->freeReviveCount : by.worldBoss ? by.worldBoss->freeReviveCount : 0;
}
// Here the answer without a row is -1 rather than 0, which keeps it apart from a row whose price
// is 0.
int32_t ArenaBalanceData::GetReviveCrystal(int32_t gameType) const {
    const Ruled by(*this, gameType);
    return by.raid ? by.raid->reviveCrystal : by.worldBoss ? by.worldBoss->reviveCrystal : -1;
}

List<ArenaBalanceData::MatchMakingRule> ArenaBalanceData::GetMatchmakingRuleList() const {
    // Used when the common data is absent, so that each rule still gets that type's default
    // values. The rules are filled by position, so the order below must follow the fields of
    // MatchMakingRule.
    static const DominionCommonData none;
    const DominionCommonData& common = dominionCommonData ? *dominionCommonData : none;
    List<MatchMakingRule> rules = Empty;
    for (const Ptr<DominionData>& row : dominionDatas)
        if (row->useMatchmaking)
            rules.push_back({GameType::Make(GameCategoryType::Dominion, row->type, 0), row->maxEntryNum, row->minEntryNum,
                             common.ignoreMmrMatchingTime, common.useBotMatchingTime, common.minBonusMmr, common.bonusMmrTimeInterval,
                             common.bonusMmrRate});
    return rules;
}

// A negative week makes the hero selectable at any time. Otherwise the whole weeks since baseTime
// are counted round in a cycle of maxWeek: with maxWeek 4, a tick 9 weeks after baseTime gives 9 %
// 4 = 1, so heroes of week 1 are open. Ticks are milliseconds. The test of maxWeek must come
// first, as it prevents a division by zero.
bool RotationHeroData::IsSelectable(int64_t tick) const {
    constexpr int64_t aWeek = 604800000;
    return week < 0 || (maxWeek > 0 && (tick - baseTime) / aWeek % maxWeek == week);
}
Ptr<ActorSchema> RotationHeroData::BuildActorSchema() const {
    const auto actor = std::make_shared<ActorSchema>();
    actor->race = race;
    actor->level = level;
    actor->grade = grade;
    return actor;
}
bool DominionData::IsRotationHero(int32_t raceType, int64_t tick) const {
    const RotationHeroData* hero = FindRow(rotationHeroes, &RotationHeroData::race, raceType);
    return hero && hero->IsSelectable(tick);
}

bool ArenaBalanceData::IsRotationHero(int32_t gameType, int32_t raceType, int64_t tick) const {
    const Ruled by(*this, gameType);
    return by.dominion && by.dominion->IsRotationHero(raceType, tick);
}
// The list belongs to the dominion row and is not copied. Null means no dominion row, which is
// different from a dominion with an empty list.
const List<Ptr<RotationHeroData>>* ArenaBalanceData::GetAllRotationHeroInfo(int32_t gameType) const {
    const Ruled by(*this, gameType);
    return by.dominion ? &by.dominion->rotationHeroes : nullptr;
}
// Builds new schemas for all listed heroes, whether or not their week is on, since IsSelectable
// isn't asked. The null list for a game without a dominion row is kept distinct from an empty one.
List<Ptr<ActorSchema>> ArenaBalanceData::GetAllRotationHeroActorSchema(int32_t gameType) const {
    const List<Ptr<RotationHeroData>>* heroes = GetAllRotationHeroInfo(gameType);
    if (!heroes) return nullptr;
    List<Ptr<ActorSchema>> actors = Empty;
    for (const Ptr<RotationHeroData>& hero : *heroes)
        if (hero) actors.push_back(hero->BuildActorSchema());
    return actors;
}
Ptr<ActorParameterTableData> ArenaBalanceData::GetActorParameterTable(int32_t gameType) const {
    const Ruled by(*this, gameType);
    return by.dominion ? by.dominion->actorParameterTable : nullptr;
}

int32_t ArenaBalanceData::CalcKillExp(int32_t gameType, int32_t killerLevel, int32_t targetLevel) const {
    const Ruled by(*this, gameType);
    return by.dominion ? ExpForLevels(by.dominion->killExp, by.dominion->killExpWeightOnLevelDiff, killerLevel, targetLevel) : 0;
}
int32_t ArenaBalanceData::CalcAssistExp(int32_t gameType, int32_t killerLevel, int32_t targetLevel) const {
    const Ruled by(*this, gameType);
    return by.dominion ? ExpForLevels(by.dominion->assistExp, by.dominion->assistExpWeightOnLevelDiff, killerLevel, targetLevel) : 0;
}

// Adds the race's other tag bits to a tag that consists of element bits alone. If the mask were
// 0xF, attrTag 0x2 and a race tag of 0x31 would give 0x32: the race's own element is dropped. A
// tag that is 0, already has bits outside the mask, or comes with an unknown race is returned
// unchanged.
int32_t ArenaBalanceData::MergeRaceAttrTag(int32_t raceType, int32_t attrTag) {
    constexpr int32_t elements = int32_t(RaceTag::AttrTagMask);
    const RaceData* race = RowOf::Race(raceType);
    return attrTag == 0 || (attrTag & ~elements) != 0 || !race ? attrTag : attrTag | (race->tag & ~elements);
}

// ---- rewards ----

bool ArenaBalanceData::IsExcludeReward(const RewardGenData& reward) const {
    // Gotcha rewards are judged by their id alone, so listing the Gotcha type in
    // excludeGameResources has no effect here. One without gotcha data is not excluded.
    if (reward.type == int32_t(GameResourceType::Gotcha))
        return reward.gotcha && excludeGotchaIds.Contains(GotchaID(reward.gotcha->gotchaId));
    return excludeGameResources.Contains(GameResourceType(reward.type));
}

List<Ptr<RewardGenData>> ArenaBalanceData::GetClearRewardGens(int32_t gameType, bool isHelper, bool isShared, bool isGuildMember,
                                                              int32_t gameScore) const {
    List<Ptr<RewardGenData>> gens = Empty;
    // `all` switches the exclusion list off. Below it is !isShared for most rewards, so excluded
    // ones are dropped only from shared clears.
    const auto add = [&](const List<Ptr<RewardGenData>>& rewards, bool all, auto change) {
        for (const Ptr<RewardGenData>& reward : rewards)
            if (all || !IsExcludeReward(*reward)) gens.push_back(change(reward));
    };
    // Hands out the table's own object, so whoever receives the list must not change these
    // rewards.
    const auto asItIs = [](const Ptr<RewardGenData>& reward) { return reward; };
    const Ruled by(*this, gameType);
    const int32_t difficulty = GameType::GetDifficulty(gameType);
    if (by.dominion) add(by.dominion->rewards, true, asItIs);
    // A raid gives its helpers nothing, while a world boss has a list for them.
    if (by.raid && !isHelper)
        if (const RaidCardDegreeData* degree = by.raid->GetDegreeData(difficulty)) add(degree->rewards, !isShared, asItIs);
    const WorldBossDifficultyData* row = by.worldBoss ? by.worldBoss->GetDifficultyData(difficulty) : nullptr;
    if (!row) return gens;

    const int32_t step = difficulty - row->type;
    const auto raised = [&](const Ptr<RewardGenData>& reward) {
        // The clone is needed because the increase would otherwise be written into the table and
        // grow with every call. A point reward of 10 to 20 with an increase of 5 becomes 15 to 25.
        // The sums are made in 64 bits before Saturated narrows them.
        const Ptr<RewardGenData> copy = Clone(*reward);
        if (copy->point) {
            const int64_t more = row->GetPointRewardIncAmountPerStep(copy->type, step);
            copy->point->min = Saturated(copy->point->min + more);
            copy->point->max = Saturated(copy->point->max + more);
        } else if (copy->item) {
            const int64_t more = row->GetItemRewardIncAmountPerStep(copy->item->itemType, step);
            copy->item->numMin = Saturated(copy->item->numMin + more);
            copy->item->numMax = Saturated(copy->item->numMax + more);
        }
        return copy;
    };
    // Helpers leave here, so they get neither basic nor extra rewards, nor the guild score.
    if (isHelper) {
        add(row->helperRewards, true, raised);
        return gens;
    }
    add(row->basicRewards, !isShared, raised);
    // Extra rewards are listed per step already, so they are not raised again.
    if (const List<Ptr<RewardGenData>>* extra = row->GetExtraRewards(step)) add(*extra, !isShared, asItIs);
    if (isGuildMember) {
        // Equal bounds fix the amount at gameScore. It is pushed directly, past the exclusion
        // list, so a shared clear keeps it too.
        const auto score = std::make_shared<RewardGenData>();
        score->type = int32_t(GameResourceType::GuildScore);
        score->chance = 1000;
        score->point = std::make_shared<PointRewardGenData>();
        score->point->min = score->point->max = gameScore;
        gens.push_back(score);
    }
    return gens;
}

// Only world bosses are considered, and only their basic and extra rewards; helperRewards are not
// searched.
bool ArenaBalanceData::IsExistChanceItemReward(int32_t gameType, const List<Ptr<GameResourceData>>& resources) const {
    const Ruled by(*this, gameType);
    const int32_t difficulty = GameType::GetDifficulty(gameType);
    const WorldBossDifficultyData* row = by.worldBoss ? by.worldBoss->GetDifficultyData(difficulty) : nullptr;
    if (!row) return false;
    if (IsExistChanceItemReward(resources, row->basicRewards)) return true;
    const List<Ptr<RewardGenData>>* extra = row->GetExtraRewards(difficulty - row->type);
    return extra && IsExistChanceItemReward(resources, *extra);
}
// True when a won item could have come from a reward that was not certain. A chance of 250 counts,
// while 0 and 1000 don't. Items are matched by type, not by the reward that really gave them.
bool ArenaBalanceData::IsExistChanceItemReward(const List<Ptr<GameResourceData>>& resources, const List<Ptr<RewardGenData>>& rewards) {
    constexpr int32_t item = int32_t(GameResourceType::Item);
    for (const Ptr<GameResourceData>& won : resources) {
        if (!won || won->type != item || !won->item) continue;
        for (const Ptr<RewardGenData>& reward : rewards)
            if (reward->type == item && reward->item && reward->item->itemType == won->item->type && reward->chance >= 1 &&
                reward->chance <= 999)
                return true;
    }
    return false;
}

}  // namespace game
