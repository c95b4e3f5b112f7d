// Who has the strongest hero of a kind, and what everybody thinks of it.

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/progress/ActorChallenges.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/ForEach.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Medals.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RankingPage.h"
#include "sandbox/Sandbox.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/HeroRequests.h"

namespace game {
namespace {

/// A team, or one of the others, whose heroes of that race are dressed. Null when there is none.
Ptr<TeamSchema> FindTeam(const Caller& caller, const String& id, int32_t race) {
    // Called for its effect, the result isn't needed. It has to come before Find, which takes no
    // race and so couldn't dress anybody itself.
    Neighbours::With(race);
    return Neighbours::Find(caller, id);
}

// The hero must belong to the team given with it: most fields are copied from the hero, but the
// challenge progress is worked out from the team by the hero's race.
Ptr<ActorBattlePowerRankSchema> Portrait(const ActorSchema& hero, const TeamSchema& team) {
    const auto portrait = std::make_shared<ActorBattlePowerRankSchema>();
// Works only for members that carry the same name in both records. A new field needs just its name
// in the list below.
#define COPY(member) portrait->member = hero.member;
    ENGINE_FOR_EACH(COPY, _id, teamId, race, level, encLevel, grade, awkLevel, costume, hiredCnt, helpCnt)
#undef COPY
    portrait->challengeProgress = int32_t(GetActorChallengeProgress(team, hero.race));
    return portrait;
}

// ---- battle power ----

String PowerOf(int32_t race) { return Format("power of {0}", race); }
// Players' entries and those of the neighbours both get their power here, so the two can be
// compared in one ranking.
Ptr<RankDataSchema> Row(const String& teamId, const ActorSchema& hero) {
    return ScoreBoard::Row(teamId, ActorSchemaUtil::CalcBattlePower(hero, 0, 15));
}

/// All who have entered that hero, the strongest first, with their places.
List<Ptr<RankDataSchema>> Ranking(const Caller& caller, int32_t race) {
    List<Ptr<RankDataSchema>> rows = Empty;
    // A player's row is read back as it was posted. If the hero has grown since, the ranking shows
    // the old power until it is posted again, while the rows of the neighbours are calculated
    // afresh each time.
    for (const auto& [team, word] : caller.GetAccounts().Posted(PowerOf(race))) rows.push_back(FromJson<RankDataSchema>(word));
    for (const Ptr<TeamSchema>& rival : Neighbours::With(race))
        if (const Ptr<ActorSchema> hero = rival->FindActorByRaceType(race)) rows.push_back(Row(rival->_id, *hero));
    // Places can be given only once all rows are in, since players and neighbours share one order.
    return ScoreBoard::Place(std::move(rows));
}

const Answers<GameRequest::PostActorBattlePowerOnRanking> post([](Caller& caller, const auto& sent, auto&) {
    TeamSchema& team = caller.Team();
    const Ptr<ActorSchema> hero = team.FindOwnActorByRaceType(sent.raceType);
    if (!hero) throw Refusal("Actor_Gone");
    // The time is kept on the team and not on the hero, so posting one hero also delays the next.
    // With a delay of 60, a post at 1000 blocks until 1059 and another is taken at 1060.
    if (team.lastActorRankPostTime + ActorRows().actorBattlePowerRankingPostDelay > caller.Now()) throw Refusal("Actor_NotPossible");
    team.lastActorRankPostTime = caller.Now();
    // The power is calculated here from the server's own hero; the client sends no more than the
    // race.
    caller.GetAccounts().Post(PowerOf(hero->race), team._id, ToJson(*Row(team._id, *hero)));
});

const Answers<GameRequest::GetActorBattlePowerRankingPaged> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    const List<Ptr<RankDataSchema>> rows = Ranking(caller, sent.raceType);
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) {
        // In these rows m is the id of the team. Find is asked again for each row, because a row
        // alone has neither the team nor the hero.
        const Ptr<TeamSchema> team = FindTeam(caller, rows[i]->m, sent.raceType);
        const Ptr<ActorSchema> hero = team ? team->FindActorByRaceType(sent.raceType) : nullptr;
        // A team that can't be found or no longer has the hero is passed over, so a page may show
        // fewer entries than its range. Skipping before both lists are filled keeps teams and
        // actorRanks in step.
        if (!hero) continue;
        answer.teams.push_back(Neighbours::Card(*team));
        // ShowHouse gets the card that was just added, so the card must already be in the list.
        Neighbours::ShowHouse(caller, answer, *team, *answer.teams.back());
        answer.actorRanks.push_back(Portrait(*hero, *team));
    }
});

/// Of those heroes whom any player has entered.
const Medals medals(MedalCategoryType::ActorRank, [](const Caller& caller) {
    Dict<int32_t, List<String>> rankings;
    for (const auto& [race, data] : ActorRows().raceDataMap) {
        // Neighbours alone would fill a ranking for every hero. Without this check, heroes whom no
        // player has entered would have one too.
        if (!data->IsHero() || caller.GetAccounts().Posted(PowerOf(race)).empty()) continue;
        List<String> teams = Empty;
        // The ids follow the order of the ranking, the strongest team first.
        for (const Ptr<RankDataSchema>& row : Ranking(caller, race)) teams.push_back(row->m);
        rankings.Add(race, std::move(teams));
    }
    return rankings;
});

const Answers<GameRequest::GetActorRankDetailInfo> getDetail([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<TeamSchema> team = FindTeam(caller, sent.targetTeamId, sent.race);
    answer.actor = team ? team->FindActorByRaceType(sent.race) : nullptr;
    if (!answer.actor) throw Refusal("Actor_Gone");
    // Hiding works against others only: the owner still gets to see the details. The hero is
    // looked for first, so a missing one is reported as gone and not as hidden.
    if (team->hideActorRankDetail && team->_id != caller.Team()._id) throw Refusal("Actor_NotOpenedActorRankDetail");
    answer.equips = answer.actor->GetAllPresetEquips();
});

// ---- ratings, in three categories from 1 to 10 ----

constexpr int32_t Categories = 3, Best = 10;
using Opinion = GameRequest::GetActorRatings::ResponseData;
// The words set it apart from the battle power of the same hero: race 7 is kept under "opinion on
// 7" here and under "power of 7" there.
String OpinionOn(int32_t race) { return Format("opinion on {0}", race); }
Dict<String, Ptr<Opinion>> Opinions(const Caller& caller, int32_t race) {
    Dict<String, Ptr<Opinion>> opinions;
    for (const auto& [team, word] : caller.GetAccounts().Posted(OpinionOn(race))) opinions.Add(team, FromJson<Opinion>(word));
    return opinions;
}

const Answers<GameRequest::GetActorRatings> getOwnRatings([](Caller& caller, const auto& sent, auto& answer) {
    const auto opinions = Opinions(caller, sent.raceType);
    if (const Ptr<Opinion>* own = opinions.Find(caller.Team()._id)) answer = **own;  // an empty list: never rated
});

const Answers<GameRequest::SetActorRatings> rate([](Caller& caller, const auto& sent, auto&) {
    const ActorRatingData* rules = ActorRows().actorRatingData.get();
    const Ptr<ActorSchema> hero = caller.Team().FindOwnActorByRaceType(sent.raceType);
    const auto demand = [](bool holds) {
        if (!holds) throw Refusal("Actor_NotPossible");
    };
    // The hero is tested first, since its grade is read right after. Without a rules row no grade
    // is required.
    demand(hero && (!rules || hero->grade >= rules->reqActorGrade) && sent.ratings.size() == Categories);
    List<int32_t> rated = Empty;
    for (const Ptr<ActorRatingSchema>& rating : sent.ratings) {
        // Three ratings with different types from 0 to 2 can only mean one for each category.
        // Types 0, 1, 1 fail at the third, because 1 has already been rated.
        demand(rating && rating->type >= 0 && rating->type < Categories && !rated.Contains(rating->type));
        demand(rating->rating >= 1 && rating->rating <= Best);
        rated.push_back(rating->type);
    }
    const auto opinions = Opinions(caller, sent.raceType);
    // An earlier opinion may be replaced only once a new period has begun. If the period starts at
    // 5000, one from 4999 can be changed and one from 5000 can't. Without rules or a plan there is
    // no waiting.
    if (const Ptr<Opinion>* before = opinions.Find(caller.Team()._id); before && rules && rules->setResetPlan)
        demand((*before)->updateTime < PlanSchemaUtil::GetPeriodStart(rules->setResetPlan, caller.Now()));
    // The time is stored along with the ratings, because the next attempt is measured against it.
    caller.GetAccounts().Post(OpinionOn(sent.raceType), caller.Team()._id, ToJson(Opinion{sent.ratings, caller.Now()}));
});

const Answers<GameRequest::GetActorTotalRatings> getAllRatings([](Caller& caller, const auto& sent, auto& answer) {
    // Each category gets its entry in advance, at the index equal to its type. The lambda below
    // relies on that, and a category nobody has rated is still in the answer.
    for (int32_t type = 0; type < Categories; ++type)
        answer.ratings.push_back(std::make_shared<ActorTotalRatingSchema>(ActorTotalRatingSchema{type}));
    // Only the sum and the count are kept: ratings of 6 and 9 give 15 and 2.
    const auto add = [&answer](int32_t type, int32_t rating) {
        answer.ratings[size_t(type)]->totalRating += rating;
        ++answer.ratings[size_t(type)]->count;
    };
    for (const auto& [team, opinion] : Opinions(caller, sent.raceType))
        for (const Ptr<ActorRatingSchema>& rating : opinion->ratings) add(rating->type, rating->rating);
    // The race is the seed, so the neighbours' ratings come out the same on every request as long
    // as their number and the order of these loops stay the same.
    MersenneTwister random(sent.raceType);  // the others keep theirs
    for (size_t i = 0; i < Neighbours::With(sent.raceType).size(); ++i)
        for (int32_t type = 0; type < Categories; ++type) add(type, random.Next(4, Best));
});

}  // namespace

// Builds the whole ranking for one place, so calling it in a loop is costly. A team that isn't in
// the ranking gets 0, which is no place.
int32_t Neighbours::RankOf(const Caller& caller, const String& teamId, int32_t race) {
    const auto ranking = Ranking(caller, race);
    const Ptr<RankDataSchema> own = FindRecord(ranking, &RankDataSchema::m, teamId.View());
    return own ? own->cachedRank : 0;
}

}  // namespace game
