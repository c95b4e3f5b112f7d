/*
 * Keeps scores of great bosses and turns them into rankings and prizes. Count adds a won game to
 * the company's weekly record, kept as JSON under the season's name, and then writes four score
 * boards from it. Ranking reads those boards and mixes in the road's companies, whose scores
 * ScoreOf works out from the time instead of storing them. DeliverPrizes goes over the company's
 * finished weeks and gives each its letter and medal once.
 */
#include "sandbox/GreatBosses.h"

#include <algorithm>

#include "account/modes/WorldBossRules.h"
#include "account/progress/UnlockManager.h"
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/MedalUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"
#include "sandbox/ScoreBoard.h"

namespace game {
namespace {

constexpr int64_t Week = 7 * PlanSchemaUtil::OneDay;
constexpr int64_t Step = 1'000'000'000;  // what damage counts for each difficulty

String ScoresAt(int32_t season) { return Format("great boss {0}", season); }
/// The week's own, or those of the whole season.
ScoreBoard Board(const Caller& caller, int32_t season, int32_t type, int32_t round) {
    // Only the guild score has a board for each week. The other types leave the round out of the
    // name, so a season has one board for each of them.
    return {caller.GetAccounts(), Format("great boss {0} ranking {1}{2}", season, type,
                                         type == int32_t(WorldBossRankingType::GuildScore) ? Format(" week {0}", round) : "")};
}

/// Rounds are whole weeks: the season may begin in the middle of its first.
int64_t BeginOf(const WorldBossData& season, int32_t round) {
    return PlanSchemaUtil::GetPeriodStart(season.roundPlan, season.openPlan->startDate) + round * Week;
}

/// What the road's companies have done until then. They win one game a day or two, as long as the season runs.
int64_t ScoreOf(const WorldBossData& season, int32_t company, int32_t type, int32_t round, int64_t until) {
    // After the season the clock stands still at its last millisecond, so the companies' scores
    // stop growing.
    const int64_t now = std::min(until, season.openPlan->endDate - 1);
    // Seeded by season and company, so each call draws the same numbers and a company's score only
    // moves with time. Another order of draws would change all scores.
    MersenneTwister random(season.season * 1000 + company);
    const int32_t difficulty = random.Next(1, WorldBossRules::MaxDegree(season));
    const int64_t score = WorldBossRules::GetMinGainableScore(season, difficulty) + random.Next(100, 500),
                  damage = random.Next(20'000, 90'000);
    const int64_t began = season.openPlan->startDate, weekBegan = std::max(began, BeginOf(season, round));
    // One game on the first day and one more every two days: five days after the start it is 5 / 2
    // + 1 = 3.
    const auto games = [&](int64_t since) { return std::clamp<int64_t>((now - since) / (2 * PlanSchemaUtil::OneDay) + 1, 0, 60); };
    switch (WorldBossRankingType(type)) {
        case WorldBossRankingType::GuildScore:
            // A whole week holds four games. The cap matters for past weeks, whose time until now
            // is longer than seven days.
            return score * std::min<int64_t>(games(weekBegan), 4);
        case WorldBossRankingType::AccumHuntScore:
            return score * games(began);
        case WorldBossRankingType::TotalDamageDealt:
            return difficulty * Step + damage * difficulty;
        case WorldBossRankingType::DamageTaken:
            return difficulty * Step + damage * difficulty / 3;
    }
    return 0;
}

List<Ptr<RankDataSchema>> RankingOf(const Caller& caller, const WorldBossData& season, int32_t type, int32_t round) {
    return Board(caller, season.season, type, round).Ranking([&](size_t company) {
        return ScoreOf(season, int32_t(company), type, round, caller.Now());
    });
}

}  // namespace

Ptr<WorldBossSchema> GreatBosses::ScoresOf(const Caller& caller, int32_t season) {
    return ScoresOf(caller.GetAccounts(), caller.Team()._id, season);
}
Ptr<WorldBossSchema> GreatBosses::ScoresOf(const Accounts& accounts, const String& teamId, int32_t season) {
    const auto all = accounts.Posted(ScoresAt(season));
    // Points into the copy above, which therefore has to stay in a variable.
    const String* kept = all.Find(teamId);
    Ptr<WorldBossSchema> scores = kept ? FromJson<WorldBossSchema>(kept->View()) : nullptr;
    // A company without a record gets an empty one, so callers needn't check for null. It isn't
    // stored before Count posts it.
    if (!scores) scores = std::make_shared<WorldBossSchema>();
    scores->season = season;
    return scores;
}

void GreatBosses::Count(Caller& caller, const Won& won) {
    const int32_t number = GameType::GetSubType(won.gameType), difficulty = GameType::GetDifficulty(won.gameType);
    const WorldBossData* season = ArenaRows().FindWorldBossData(number);
    // Helpers get nothing counted, and neither does a game whose season isn't among the rows.
    if (!season || won.isHelper) return;
    const TeamSchema& team = caller.Team();
    const int32_t round = season->CalcRound(caller.Now());
    const Ptr<WorldBossSchema> scores = ScoresOf(caller, number);
    Ptr<WorldBossRoundSchema> week = scores->FindRound(round);
    if (!week) {
        week = std::make_shared<WorldBossRoundSchema>();
        week->round = round;
        scores->rounds.push_back(week);
    }
    week->score += won.score;
    // Replaces the company's whole record of the season, so it must hold the earlier weeks too.
    caller.GetAccounts().Post(ScoresAt(number), team._id, ToJson(*scores));

    int64_t all = 0;
    for (const auto& one : scores->rounds) all += one->score;
    const auto post = [&](WorldBossRankingType type, int64_t score) {
        const ScoreBoard board = Board(caller, number, int32_t(type), round);
        // A board keeps the company's best: a weaker game later doesn't lower what stands there.
        board.Write(team._id, std::max(board.ScoreOf(team._id), score));
    };
    post(WorldBossRankingType::GuildScore, week->score);
    post(WorldBossRankingType::AccumHuntScore, all);
    // Damage is capped below one step, so difficulty decides first: difficulty 3 with 5 damage
    // gives 3,000,000,005 and beats difficulty 2 with any damage, at most 2,999,999,999.
    post(WorldBossRankingType::TotalDamageDealt, difficulty * Step + std::min(won.damageDealt, Step - 1));
    post(WorldBossRankingType::DamageTaken, difficulty * Step + std::min(won.damageTaken, Step - 1));
}

void GreatBosses::DemandWay(const Caller& caller, int32_t gameType, bool isHelper) {
    const TeamSchema& team = caller.Team();
    const WorldBossData* season = ArenaRows().FindWorldBossData(GameType::GetSubType(gameType));
    const Ptr<WorldBossEntrySchema> entry = season ? team.FindWorldBossEntry(season->season) : nullptr;
    // Helpers don't use up victories, and a company without an entry for this season hasn't used
    // any.
    const bool hasOneLeft = isHelper || !entry || entry->GetRemainedSuccessCount(caller.Now()) > 0;
    if (!season || !season->IsOpen(caller.Now()) || !hasOneLeft || !UnlockManager::IsUnlock(team, UnlockId::WorldBoss))
        throw Refusal("Arena_NotPossible");
}

List<Ptr<RankDataSchema>> GreatBosses::Ranking(const Caller& caller, int32_t season, int32_t type) {
    const WorldBossData* row = ArenaRows().FindWorldBossData(season);
    if (!row || type < 0 || type > int32_t(WorldBossRankingType::DamageTaken)) return Empty;
    // Once the season is over, its last millisecond picks the round, so the final week's board
    // stays to be seen.
    return RankingOf(caller, *row, type, row->CalcRound(std::min(caller.Now(), row->openPlan->endDate - 1)));
}

void GreatBosses::DeliverPrizes(Caller& caller) {
    // Rank 2 gets 200 seals, ranks 4 to 100 get 50 each, and those behind get neither letter nor
    // medal.
    constexpr int32_t Ranked = 100, Seals[] = {300, 200, 100}, Others = 50;
    TeamSchema& team = caller.Team();
    for (const auto& season : ArenaRows().worldBossDatas) {
        // Relies on the seasons being sorted by their start; one out of order would hide those
        // after it.
        if (season->openPlan->startDate > caller.Now()) break;  // those of later years are known, too
        const int32_t now = season->CalcRound(caller.Now());
        const Ptr<WorldBossSchema> scores = ScoresOf(caller, season->season);
        for (const auto& week : scores->rounds) {
            const String given = Format("great boss {0} prize {1}", season->season, week->round);
            if (week->round >= now || caller.GetAccounts().Posted(given).Find(team._id)) continue;
            // Noted before the rank is known, so a week without a prize is settled as well and
            // isn't ranked again.
            caller.GetAccounts().Post(given, team._id, "given");
            const auto ranking = RankingOf(caller, *season, int32_t(WorldBossRankingType::GuildScore), week->round);
            const auto own = std::ranges::find_if(ranking, [&](const auto& row) { return row->m == team._id; });
            // 0 stands for a company that isn't in the ranking.
            const int32_t rank = own == ranking.end() ? 0 : (*own)->cachedRank;
            if (rank < 1 || rank > Ranked) continue;

            // A week ends where the next begins; the letter names the millisecond before.
            const int64_t end = BeginOf(*season, week->round + 1);
            const auto letter = std::make_shared<MailSchema>();
            letter->_id = Global::CreateObjectId();
            letter->teamId = team._id;
            letter->title = "$WorldBossReward";
            letter->msg = "{\"rewardTime\":" + Format("{0}", end - 1) + ",\"rank\":" + Format("{0}", rank) + "}";
            const auto seals = std::make_shared<RewardGenData>();
            seals->type = int32_t(GameResourceType::BossCoin);
            seals->chance = 1000;
            seals->point = std::make_shared<PointRewardGenData>();
            // With min equal to max the amount is fixed.
            seals->point->min = seals->point->max = rank <= 3 ? Seals[rank - 1] : Others;
            letter->rewardGens = {seals};
            team.mails.push_back(letter);

            const MedalBalanceData& medals = MedalRows();
            int32_t grade = -1;
            for (const auto& row : medals.datas)
                if (row->category == int32_t(MedalCategoryType::WorldBoss)) grade = row->GetAvailableGrade(rank, false);
            // The letter is already in the box by now; only the medal is left out.
            if (grade < 1) continue;
            const auto medal = std::make_shared<MedalSchema>();
            medal->type = MedalUtil::Make(int32_t(MedalCategoryType::WorldBoss), season->season, grade);
            medal->rank = rank;
            // Counted from the week's end, not from today: who comes late keeps the medal for a
            // shorter time.
            medal->expires = end + medals.keepTime;
            team.medals.push_back(medal);
        }
    }
}

}  // namespace game
