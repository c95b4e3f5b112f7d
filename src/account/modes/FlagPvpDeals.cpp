/*
 * Keeps the rules of the two flag leagues on an account's entry: which squads are needed, how long
 * a tier lasts, which rivals may be fought, and what a battle changes. A rival's state lies in two
 * lists of the entry, those won against and those lost to; being in neither means not fought yet.
 * `EndBattle` moves rivals between these lists, and the questions about rivals read them. Methods
 * that return a `Deal` change the records directly and leave costs and achievement counts to it.
 */
#include "account/modes/FlagPvpDeals.h"

#include "account/progress/SeasonPassUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"

namespace game {

static bool IsGrand(int32_t type) { return type == int32_t(FlagPvpType::Grand); }

const FlagPvpData* FlagPvpDeals::DataOf(int32_t type) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    return stages && (IsGrand(type) || type == int32_t(FlagPvpType::Normal)) ? stages->FindFlagPvpData(type) : nullptr;
}

List<int32_t> FlagPvpDeals::AttackSquadsOf(const TeamSchema& team, int32_t type) {
    if (IsGrand(type)) return {SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad2Idx, SquadSchema::FlagPvpGrandSquad3Idx};
    const Ptr<FlagPvpEntrySchema> entry = team.FindFlagPvpEntry(type);
    const int32_t last = entry ? entry->curAtkSquadIdx : 0;
    const Ptr<SquadSchema> squad = last > 0 ? team.GetSquad(last) : nullptr;  // everybody may have left it since
    // The squad that attacked last is offered again as long as somebody is in it; otherwise the
    // first attack squad is.
    return {squad && !SquadSchemaUtil::IsEmptySquad(*squad) ? last : SquadSchema::FlagPvpAtk1SquadIdx};
}
bool FlagPvpDeals::HasSquads(const TeamSchema& team, int32_t type) {
    // The normal league asks for its first attack squad and its defence, whichever squad attacked
    // last. The grand one asks for all three of its squads.
    List<int32_t> needed = {SquadSchema::FlagPvpAtk1SquadIdx, SquadSchema::FlagPvpDef1SquadIdx};
    if (IsGrand(type)) needed = AttackSquadsOf(team, type);
    for (const int32_t idx : needed) {
        const Ptr<SquadSchema> squad = team.GetSquad(idx);
        if (!squad || SquadSchemaUtil::IsEmptySquad(*squad)) return false;
    }
    return true;
}

// ---- its calendar ----

int64_t FlagPvpDeals::PreparationLeft(const FlagPvpData& data, int64_t now) {
    // Counted from the start of the current period: if that was 1000 and preparing takes 300, then
    // 200 are left at 1100 and none from 1300 on.
    return std::max<int64_t>(0, PlanSchemaUtil::GetPeriodStart(data.resetTierPlan, now) + data.resetTierPreparingDuration - now);
}
bool FlagPvpDeals::HasTier(const FlagPvpEntrySchema& entry, int64_t now) {
    const FlagPvpData* data = DataOf(entry.type);
    // A tier lapses by itself when a new period starts, since its assignment is then older than
    // the period. Nobody has to call `ResetTier` for that.
    return data && entry.tier > 0 && entry.tierAssignedTime > PlanSchemaUtil::GetPeriodStart(data->resetTierPlan, now);
}
void FlagPvpDeals::ResetTier(FlagPvpEntrySchema& entry) {
    // Only the standing and the rivals are cleared. The reward fields are left alone, so a reward
    // that waits outlasts the reset.
    entry.tier = entry.rank = entry.lp = 0;
    entry.tierResetTime = entry.tierAssignedTime = 0;
    entry.atkWin = entry.atkLose = entry.defWin = entry.defLose = 0;
    entry.opponentResetCnt = 0;
    entry.lastOpponentResetCntResetTime = 0;
    entry.opponents = Empty;
    entry.opponentsWin = entry.opponentsLose = entry.opponentsBreakInto = Empty;
}
int32_t FlagPvpDeals::PointsFor(const FlagPvpEntrySchema& entry, int32_t rivalPoints, bool isWin, bool isBreakInto) {
    // Below the bound the rival's points don't matter; from there on they are part of the
    // calculation.
    if (entry.lp < StageRows().GetFixedLpCriteria(entry.type, entry.tier))
        return StageRows().GetFixedLpAmount(entry.type, entry.tier, entry.lp, isWin, isBreakInto);
    return StageRows().CalcFlagPvpLp(entry.type, entry.lp, rivalPoints, isWin, isBreakInto);
}

// ---- rivals ----

bool FlagPvpDeals::IsFought(const FlagPvpEntrySchema& entry, const String& teamId) {
    return entry.opponentsWin.Contains(teamId) || entry.opponentsLose.Contains(teamId);
}
bool FlagPvpDeals::CanFight(const FlagPvpEntrySchema& entry, const String& teamId) {
    const Ptr<FlagPvpOpponentSchema> rival = FindRecord(entry.opponents, &FlagPvpOpponentSchema::teamId, teamId);
    const FlagPvpData* data = DataOf(entry.type);
    // Whoever isn't among the present rivals can't be fought, and neither can one who has been
    // beaten.
    if (!rival || !data || entry.opponentsWin.Contains(teamId)) return false;
    // Having lost once leaves the way open as long as fewer than `maxRetryCnt` further battles
    // were lost to the same rival.
    return !entry.opponentsLose.Contains(teamId) || rival->retryCnt < data->maxRetryCnt;
}
bool FlagPvpDeals::HasUnfought(const FlagPvpEntrySchema& entry) {
    for (const auto& rival : entry.opponents)
        if (rival && !IsFought(entry, rival->teamId)) return true;
    return false;
}
int32_t FlagPvpDeals::PointsForTurningDown(const FlagPvpEntrySchema& entry) {
    // Worked out on a copy, so asking costs nothing. Each defeat starts from the points that the
    // one before has left, as the amount may depend on them, and each rival is taken to have as
    // many points as the entry itself.
    FlagPvpEntrySchema after = entry;
    for (const auto& rival : entry.opponents)
        if (rival && !IsFought(entry, rival->teamId)) after.lp += PointsFor(after, after.lp, false, false);
    return after.lp - entry.lp;
}
bool FlagPvpDeals::IsFreeReset(const FlagPvpEntrySchema& entry) {
    const FlagPvpData* data = DataOf(entry.type);
    return data && entry.opponentResetCnt < data->freeResetOpponentCnt;
}
Deal FlagPvpDeals::CallRivals(FlagPvpEntrySchema& entry) {
    Deal deal{.cause = AnalyticsActionType::ResetFlagPvpOpponents};
    // This has to be asked before the count goes up: with 2 free calls, those at counts 0 and 1
    // are free and the one at 2 costs.
    if (!IsFreeReset(entry)) deal.costs = {DataOf(entry.type)->resetOpponentCost};
    ++entry.opponentResetCnt;
    return deal;
}

// ---- battles ----

List<Ptr<FlagPvpRecordActorSchema>> FlagPvpDeals::Recorded(const TeamSchema& team, const List<Ptr<SquadSchema>>& squads,
                                                           bool withReserves) {
    // Set far above the places in squads, so that reserves can be told from those who began.
    constexpr int32_t Reserve = 10000;
    List<Ptr<FlagPvpRecordActorSchema>> heroes = Empty;
    const auto add = [&](const String& id, size_t place) {
        const Ptr<ActorSchema> hero = id == NilId ? nullptr : team.FindActor(id);
        // An empty or unknown place is left out, but those after it keep their numbers.
        if (!hero) return;
        const int32_t power = team.CalcBattlePowerByActorIds({id}, int32_t(EquipPresetIdx::Pvp));
        heroes.push_back(std::make_shared<FlagPvpRecordActorSchema>(
            FlagPvpRecordActorSchema{.race = hero->race, .costume = hero->costume, .slotIdx = int32_t(place), .bp = power}));
    };
    for (size_t round = 0; round < squads.size(); ++round) {
        // With five places in a squad, the third of the second squad is 5 + 2 = 7, and the first
        // reserve of that squad is 10005. The first squad's size is the step for all rounds.
        const size_t first = round * squads[0]->slots.size();
        for (size_t i = 0; i < squads[round]->slots.size(); ++i) add(squads[round]->slots[i]->actorId, first + i);
        for (size_t i = 0; withReserves && i < squads[round]->breakIntoSlots.size(); ++i)
            add(squads[round]->breakIntoSlots[i], first + i + Reserve);
    }
    return heroes;
}
Deal FlagPvpDeals::EndBattle(TeamSchema& team, FlagPvpEntrySchema& entry, const Result& result, const List<int32_t>& squads, int64_t now) {
    entry.lastBattleSeed = 0;
    entry.rank = result.rank;
    entry.lp += result.lpDelta;
    ++(result.isWin ? entry.atkWin : entry.atkLose);
    if (const auto rival = FindRecord(entry.opponents, &FlagPvpOpponentSchema::teamId, result.rival)) {
        // This has to come before the rival is taken off the list: only a battle against somebody
        // already lost to is a retry, so the first battle doesn't count as one.
        if (entry.opponentsLose.Contains(result.rival)) ++rival->retryCnt;
        rival->lpGain = result.lpDelta;  // no longer what he promises, but what he has brought or cost
        // Taken out before being added again, so a second defeat doesn't list the rival twice, and
        // a victory moves him from one list to the other.
        std::erase(entry.opponentsLose, result.rival);
        (result.isWin ? entry.opponentsWin : entry.opponentsLose).push_back(result.rival);
    }

    Deal deal;
    using Update = AchievementProgressUpdater;
    const bool isGrand = IsGrand(entry.type);
    deal.counts.push_back(isGrand ? Update::CreateGrandFlagPvpChallengeCount() : Update::CreateNormalFlagPvpChallengeCount());
    if (result.isWin) deal.counts.push_back(isGrand ? Update::CreateGrandFlagPvpVictoryCount() : Update::CreateNormalFlagPvpVictoryCount());
    // Heroes count for victories only, one count for each filled place; after a defeat the list is
    // empty and the loop does nothing.
    for (const int32_t idx : result.isWin ? squads : List<int32_t>(Empty)) {
        const Ptr<SquadSchema> squad = team.GetSquad(idx);
        for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>())
            if (const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr)
                deal.counts.push_back(isGrand ? Update::CreateGrandFlagPvpVictoryCountForActor(hero->race)
                                              : Update::CreateNormalFlagPvpVictoryCountForActor(hero->race));
    }
    // The season pass is counted on the team at once and not through the deal, whether the battle
    // was won or lost.
    SeasonPassUtil::Count(team, SeasonPassDailyActionType::FlagPvpBattle, 1, now);
    return deal;
}

Deal FlagPvpDeals::TakeReward(FlagPvpEntrySchema& entry) {
    // All four fields are marked, which overwrites what the reward was worked out from; whoever
    // still needs those values has to read them before this call.
    entry.rewardTier = entry.rewardRank = entry.rewardTotalRank = entry.rewardAssignedBp = Taken;
    return {.cause = AnalyticsActionType::GetNormalFlagPvpReward};
}

}  // namespace game
