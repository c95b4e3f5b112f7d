// Skitta's stalls: tries, scores, and who is how good at what.

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "account/economy/RewardMaker.h"
#include "account/modes/MiniGameDeals.h"
#include "account/modes/MiniGameScores.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Battles.h"
#include "sandbox/Letters.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RankingPage.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/MinigameRequests.h"

namespace game {
namespace {

// Runs the stalls' games from start to prize: a start posts a seed and its time, an end checks the
// score against the rules and writes it to the week's board, and other requests read places or
// take the daily gift. Between requests the state lives in posts kept by team id: the open seed,
// the beginning, and the last week played. Neighbours' scores aren't stored but computed anew from
// the game, the week and their place. DeliverGamePrizes settles finished weeks by letter, and an
// end has to call it before it notes the current week, which would overwrite the earlier one.
const MiniGameData& RulesOf(int32_t type) {
    const MiniGameData* rules = MiniGameDeals::FindData(type);
    if (!rules) throw Refusal("MiniGame_NotPossible");
    return *rules;
}

// ---- the list of a week ----

int64_t WeekOf(const MiniGameData& rules, int64_t now) { return PlanSchemaUtil::GetPeriodStart(rules.rankResetPlan, now); }
// The week is part of the subject, so a new week begins with an empty board and the old one can
// still be read when its prizes are due.
ScoreBoard ScoresOf(const Caller& caller, int32_t type, int64_t week) {
    return {caller.GetAccounts(), Format("game {0} in the week of {1}", type, week)};
}
// Holds the start of the last week a team played this game, or "0" once that week's prize is
// settled.
String LastWeekOf(int32_t type) { return Format("last week at game {0}", type); }

/// What the best of the others reach, and the last of them.
struct Level {
    int32_t type, best, last;
};
// ScoreOfRival uses the row it finds here without a check, so a new game needs a row before it can
// have a ranking.
constexpr Level Levels[] = {{10, 26000, 3000}, {11, 2550, 1000}, {12, 12500, 2500}, {13, 5300, 100}};

// The curve falls steeply behind the best. For game 10 and 100 neighbours, place 0 has share 1 and
// gets 26000, place 75 has 0.25 to the power 1.5 = 0.125 and gets 3000 + 2875 = 5875. A small draw
// of up to about a tenth of the last score is added.
int32_t ScoreOfRival(int32_t type, int64_t week, int32_t place, int32_t count) {
    const Level& level = *std::ranges::find(Levels, type, &Level::type);
    // Game, place and week make the seed, so a score stays the same all week however often it is
    // asked for. Dividing by OneDay turns the time into a day number small enough for int32_t.
    MersenneTwister random(type * 100 + place + int32_t(week / PlanSchemaUtil::OneDay));
    constexpr double FewAreGood = 1.5;
    const double share = std::pow(1 - double(place) / count, FewAreGood);
    return level.last + int32_t((level.best - level.last) * share) + random.Next(level.last / 10);
}

// Each neighbour gets a different place from 0 to count - 1. The shuffle is seeded with game and
// week, so the order holds for the week and is mixed anew for the next.
ScoreBoard::Ranks RankingOf(const Caller& caller, int32_t type, int64_t week) {
    List<int32_t> places = Empty;
    const int32_t count = int32_t(Neighbours::All().size());
    for (int32_t i = 0; i < count; ++i) places.push_back(i);
    MersenneTwister random(type + int32_t(week / PlanSchemaUtil::OneDay));
    Shuffle(random, places);
    return ScoresOf(caller, type, week).Ranking([&](size_t company) { return ScoreOfRival(type, week, places[company], count); });
}
struct Place {
    // Rank 0 stands for a team without a row.
    int32_t rank = 0, score = 0, total = 0;
};
Place PlaceOf(const Caller& caller, int32_t type, int64_t week) {
    const auto rows = RankingOf(caller, type, week);
    const auto own = std::ranges::find_if(rows, [&caller](const auto& row) { return row->m == caller.Team()._id; });
    // Without a score of its own the team still learns how many are on the list.
    if (own == rows.end()) return {.total = int32_t(rows.size())};
    return {(*own)->cachedRank, int32_t((*own)->s), int32_t(rows.size())};
}

// ---- a day ----

/// Yesterday's gift comes by letter: whoever was still playing at midnight hadn't the time to take it.
void BeginDay(TeamSchema& team, MiniGameSchema& own, const MiniGameData& rules, int64_t now) {
    // Both values have to be read before ResetByTime, which begins the new day and would wipe out
    // what they tell.
    const bool wasEarned = own.CanGetDailyJoinRewards() == MiniGameSchema::CanGetDailyJoinRewardResultType::Ok;
    const int64_t before = own.challengeCntResetTime;
    own.ResetByTime(now);
    // An unchanged reset time means the same day goes on. So the letter is sent at most once for a
    // day, by whichever caller comes first after the change, and further calls do nothing.
    if (!wasEarned || own.challengeCntResetTime == before) return;
    const auto letter = std::make_shared<MailSchema>();
    letter->title = "$MiniGameGift";
    AddGifts(letter->rewardGens, rules.dailyJoinRewards);
    PutIntoBox(team, letter);
}

// ---- a play ----

/// For each play one, which its end has to name.
String SeedOf(int32_t type) { return Format("seed of game {0}", type); }

String BeginningOf(int32_t type) { return Format("beginning of game {0}", type); }
/// Since then, in seconds. The score may come late, never early.
float PlayedAt(const Caller& caller, int32_t type) {
    constexpr float Enough = 3600;
    if (Battles::shortest == 0 || !caller.IsForStrangers()) return Enough;  // tests and builders play faster than anybody
    const String begun = caller.GetAccounts().Posted(BeginningOf(type), caller.Team()._id);
    // The subtraction is done in whole milliseconds and only the difference becomes a float: begun
    // at 10000 and now at 70000 gives 60 seconds. A float could not hold the full times exactly
    // enough.
    return float(caller.Now() - std::atoll(std::string(begun.View()).c_str())) / 1000;
}

// Shared by the four start requests. Each passes its own game, and a request whose type names
// another one is refused, so the posts always belong to the game that was really begun.
template <class R>
void Begin(Caller& caller, const typename R::RequestData& sent, typename R::ResponseData& answer, MiniGameType game) {
    if (sent.type != int32_t(game)) throw Refusal("MiniGame_NotPossible");
    const MiniGameData& rules = RulesOf(sent.type);
    MiniGameSchema& own = MiniGameDeals::RecordOf(caller.Team(), sent.type);
    // Has to come before ToStart, which would otherwise judge the tries by yesterday's record.
    BeginDay(caller.Team(), own, rules, caller.Now());
    switch (MiniGameDeals::ToStart(rules, caller.Team(), own, caller.Now())) {
        case MiniGameDeals::Obstacle::Closed:
            throw Refusal("MiniGame_Closed");
        case MiniGameDeals::Obstacle::NoTriesLeft:
            throw Refusal("MiniGame_NoTriesLeft");
        case MiniGameDeals::Obstacle::None:
            break;
    }
    MiniGameDeals::Start(own, caller.Now());
    // At least 1, because 0 is what End writes for a play that is over.
    answer.minigameSeed = std::max(1, NewSeed());
    // A team has one open seed per game: starting again replaces it, and the earlier play can no
    // longer be ended.
    caller.GetAccounts().Post(SeedOf(sent.type), caller.Team()._id, Format("{0}", answer.minigameSeed));
    caller.GetAccounts().Post(BeginningOf(sent.type), caller.Team()._id, Format("{0}", caller.Now()));
}

/// The score is the client's word. So each play counts once, and only as much as a play can bring.
template <class R>
void End(Caller& caller, const typename R::RequestData& sent, typename R::ResponseData& answer, MiniGameType game, bool isPossible) {
    Accounts& accounts = caller.GetAccounts();
    const String& team = caller.Team()._id;
    // The seed 0 is refused outright, or it would match the "0" left by a finished play.
    const bool isOpen = sent.minigameSeed != 0 && accounts.Posted(SeedOf(sent.type)).ValueOf(team) == Format("{0}", sent.minigameSeed);
    if (sent.type != int32_t(game) || !isOpen || !isPossible || sent.curScore < 0) throw Refusal("MiniGame_NotPossible");
    // Closed before anything is paid or written, so sending the same end twice fails at the check
    // above.
    accounts.Post(SeedOf(sent.type), team, "0");

    const int64_t week = WeekOf(RulesOf(sent.type), caller.Now());
    // Read before the new score is written, as it supplies both the old rank and the score to
    // beat. With 800 on the board and 650 sent, 800 stays.
    const Place before = PlaceOf(caller, sent.type, week);
    answer.oldRank = before.rank;
    answer.bestScore = std::max(before.score, sent.curScore);
    ScoresOf(caller, sent.type, week).Write(team, answer.bestScore);
    DeliverGamePrizes(caller);  // a play over midnight may be the first of a new week
    // Must follow DeliverGamePrizes: that call still needs the earlier week from this post, and
    // the new value would hide it for good.
    accounts.Post(LastWeekOf(sent.type), team, Format("{0}", week));
    answer.newRank = PlaceOf(caller, sent.type, week).rank;
}

using namespace GameRequest;

const Answers<StartMiniGameMobDivision> startSorting([](Caller& caller, const auto& sent, auto& answer) {
    Begin<StartMiniGameMobDivision>(caller, sent, answer, MiniGameType::MobDivision);
});
const Answers<StartMiniGameEllaDefense> startStall([](Caller& caller, const auto& sent, auto& answer) {
    Begin<StartMiniGameEllaDefense>(caller, sent, answer, MiniGameType::EllaDefense);
});
const Answers<StartMiniGameCookingRecipe> startKitchen([](Caller& caller, const auto& sent, auto& answer) {
    Begin<StartMiniGameCookingRecipe>(caller, sent, answer, MiniGameType::CookingRecipe);
});
const Answers<StartMiniGameKnifeHit> startPlate([](Caller& caller, const auto& sent, auto& answer) {
    Begin<StartMiniGameKnifeHit>(caller, sent, answer, MiniGameType::KnifeHit);
});

const Answers<EndMiniGameCookingRecipe> endKitchen([](Caller& caller, const auto& sent, auto& answer) {
    const CookingRecipeData* rules = MiniGameRows().cookingRecipe.get();
    // Without a log to replay, the score is held against the most that the time since the
    // beginning allows.
    const bool isPossible = rules && sent.curScore <= CookingRecipeScoreManager::Highest(*rules, PlayedAt(caller, sent.type));
    End<EndMiniGameCookingRecipe>(caller, sent, answer, MiniGameType::CookingRecipe, isPossible);
});
const Answers<EndMiniGameKnifeHit> endPlate([](Caller& caller, const auto& sent, auto& answer) {
    const KnifeHitData* rules = MiniGameRows().knifeHit.get();
    const bool isPossible = rules && sent.curScore <= KnifeHitScoreManager::Highest(*rules, PlayedAt(caller, sent.type));
    End<EndMiniGameKnifeHit>(caller, sent, answer, MiniGameType::KnifeHit, isPossible);
});
const Answers<EndMiniGameEllaDefense> endStall([](Caller& caller, const auto& sent, auto& answer) {
    const EllaDefenseData* rules = MiniGameRows().ellaDefense.get();
    const auto& log = sent.actionData;
    // The logged actions are played through again and must give exactly the score sent, so no time
    // limit is needed here.
    const bool isPossible = rules && log && sent.curScore == EllaDefenseScoreManager::Replay(*rules, log->actType, log->pinRate);
    End<EndMiniGameEllaDefense>(caller, sent, answer, MiniGameType::EllaDefense, isPossible);
});
const Answers<EndMiniGameMobDivision> endSorting([](Caller& caller, const auto& sent, auto& answer) {
    const MobDivisionData* rules = MiniGameRows().mobDivision.get();
    const auto& log = sent.actionData;
    // The last action can't lie later than the time since the beginning: one at 95000 ms needs 95
    // seconds. An empty log passes.
    const bool isInTime = log && (log->actTime.empty() || float(log->actTime.back()) / 1000 <= PlayedAt(caller, sent.type));
    // A missing log makes isInTime false, which keeps the rest of this condition from reading
    // through null.
    const bool isPossible = rules && isInTime && log->btnType.size() == log->right.size() &&
                            sent.curScore == MobDivisionScoreManager::Replay(*rules, log->right, log->actTime);
    End<EndMiniGameMobDivision>(caller, sent, answer, MiniGameType::MobDivision, isPossible);
});

// ---- places, and the gift of the day ----

const Answers<GetMyMiniGameRanking> getOwnPlace([](Caller& caller, const auto& sent, auto& answer) {
    const Place own = PlaceOf(caller, sent.type, WeekOf(RulesOf(sent.type), caller.Now()));
    answer.totalRank = own.total;
    answer.myRank = own.rank;
    answer.myScore = own.score;
});

const Answers<GetMiniGameRankingPaged> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    const auto rows = RankingOf(caller, sent.type, WeekOf(RulesOf(sent.type), caller.Now()));
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) {
        const Ptr<TeamSchema> team = Neighbours::Find(caller, rows[i]->m);
        if (!team) continue;
        answer.teams.push_back(Neighbours::Card(*team));
        // If no hero has the id of the representative, nothing is added, so this list can be
        // shorter than the list of teams.
        for (const Ptr<ActorSchema>& hero : team->actors)
            if (hero->_id == team->repActorId) answer.repActors.push_back(hero);
    }
});

const Answers<GetMiniGameDailyJoinRewards> getDailyGift([](Caller& caller, const auto& sent, auto& answer) {
    const MiniGameData& rules = RulesOf(sent.type);
    MiniGameSchema& own = MiniGameDeals::RecordOf(caller.Team(), sent.type);
    // Settles yesterday first: a gift left over goes out by letter, and the check below then
    // speaks of today's.
    BeginDay(caller.Team(), own, rules, caller.Now());
    if (own.CanGetDailyJoinRewards() != MiniGameSchema::CanGetDailyJoinRewardResultType::Ok) throw Refusal("Event_NothingToTake");
    MersenneTwister random(NewSeed());
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(rules.dailyJoinRewards, nullptr, random);
    Agree(caller, answer, MiniGameDeals::TakeDailyGift(own));
});

}  // namespace

// May be called at any time and as often as wished: it acts only on a day or a week that is over
// and not yet settled.
void DeliverGamePrizes(Caller& caller) {
    TeamSchema& team = caller.Team();
    for (const MiniGameType game : MiniGameBalanceData::GetAllMiniGameTypes()) {
        const MiniGameData* rules = MiniGameDeals::FindData(int32_t(game));
        if (const Ptr<MiniGameSchema> own = team.FindMiniGameSchema(int32_t(game)); own && rules)
            BeginDay(team, *own, *rules, caller.Now());
        const String subject = LastWeekOf(int32_t(game));
        const int64_t played = std::atoll(std::string(caller.GetAccounts().Posted(subject).ValueOf(team._id)).c_str());
        // A week that equals the current one is still running, and its prize has to wait. 0 means
        // never played or already settled.
        if (!rules || played == 0 || played == WeekOf(*rules, caller.Now())) continue;
        // Marked as settled before the prize is looked up, so a place that earns nothing isn't
        // worked out again at each call.
        caller.GetAccounts().Post(subject, team._id, "0");
        // The old week's board and the seeds made from that week give the same rivals and scores
        // that the team saw then.
        const Place place = PlaceOf(caller, int32_t(game), played);
        const RankRewardData* prize = RankRewardData::Find(rules->rankRewards, place.rank, place.total);
        if (!prize) continue;
        const auto letter = std::make_shared<MailSchema>();
        // This letter goes straight into the team's mails, so its id and team id are filled in
        // here.
        letter->_id = Global::CreateObjectId();
        letter->teamId = team._id;
        letter->title = "$MiniGameReward";
        // Rank and total travel as JSON in the message, beside a title that is only a key.
        letter->msg = ToJson(MiniGameRewardMailData{place.rank, place.total});
        letter->rewardGens = prize->rewardGens;
        team.mails.push_back(letter);
    }
}

}  // namespace game
