// Who has the strongest hero of a kind, and what everybody thinks of it.

#include <algorithm>

#include "account/economy/RewardSources.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/TeamGenerator.h"
#include "core/Global.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PvpRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/ForEach.h"
#include "engine/base/Sort.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"
#include "server/requests/HeroRequests.h"

namespace game {
namespace {

const ActorBalanceData& Rules() { return *BalanceManager::GetActorBalanceData(); }

/// Others on the road, so that nobody is alone in a ranking. They are the same on every machine.
class Rivals {
public:
    /// The heroes of that race are dressed.
    static const List<Ptr<TeamSchema>>& With(int32_t race) {
        static Rivals rivals;
        if (!rivals.dressed.Contains(race)) rivals.Dress(race);
        return rivals.teams;
    }

private:
    Rivals() {
        constexpr const char* first[] = {"Paper", "Copper", "Crooked", "Winter", "Humming", "Borrowed"};
        constexpr const char* second[] = {"Lanterns", "Fiddles", "Wagons", "Kites"};
        constexpr int32_t Count = int32_t(std::size(first) * std::size(second));
        const int32_t degrees = int32_t(BalanceManager::Get<TeamGeneratorBalanceData>()->degreeDatas.size());
        for (int32_t i = 0; i < Count; ++i) {
            MersenneTwister random(i + 1);
            const TeamGenerator::GenerateParam all{i * degrees / Count, 0, 100, int32_t(RaceContentsFilter::FlagPvp)};
            const Ptr<TeamSchema> team = TeamGenerator::Generate(all, random);
            team->_id = Id(1, i);
            team->name = Format("{0} {1}", first[i % std::size(first)], second[i / std::size(first)]);
            team->nameNo = Format("{0}", i + 1);
            team->isAI = true;
            for (const Ptr<ActorSchema>& hero : team->actors) {
                hero->_id = Id(i + 2, hero->race);
                hero->teamId = team->_id;
            }
            team->repActorId = team->actors[0]->_id;
            teams.push_back(team);
        }
    }
    static String Id(int32_t kind, int32_t number) {
        char id[25];
        std::snprintf(id, sizeof id, "%08x00000000%08x", uint32_t(kind), uint32_t(number));
        return id;
    }
    void Dress(int32_t race) {
        dressed.push_back(race);
        MersenneTwister random(race);
        for (const Ptr<TeamSchema>& team : teams)
            if (const Ptr<ActorSchema> hero = team->FindActorByRaceType(race)) Dress(*hero, random);
    }
    /// The simplest thing that suits the hero for each place.
    static void Dress(ActorSchema& hero, MersenneTwister& random) {
        for (const auto& [type, data] : BalanceManager::GetItemBalanceData()->itemDataMap) {
            const auto kind = data ? ItemKindType(data->kindType) : ItemKindType();
            if (!ItemTypeUtil::IsEquipment(type) || Global::GetEquipSlotTypes(kind).empty()) continue;
            const int32_t slot = int32_t(Global::GetFirstEquipSlotType(kind));
            ItemSchema wanted;
            wanted.type = type;
            if (hero.GetEquipItemSchemaAtSlot(slot, 0) || !ItemSchemaUtil::CanEquip(wanted, hero)) continue;
            const Ptr<ItemSchema> item =
                ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = hero.grade, .level = 1}, random);
            if (!item || !ItemSchemaUtil::CanEquip(*item, hero)) continue;
            item->_id = Id(type, hero.race);
            item->teamId = hero.teamId;
            ActorSchemaUtil::SetEquipItemToActor(hero, slot, item, nullptr, 0);
        }
    }

    List<Ptr<TeamSchema>> teams = Empty;
    List<int32_t> dressed = Empty;
};

/// A team, or one of the others. Null when there is none.
Ptr<TeamSchema> FindTeam(const Caller& caller, const String& id, int32_t race) {
    if (id == caller.Team()._id) return std::make_shared<TeamSchema>(caller.Team());
    for (const Ptr<TeamSchema>& rival : Rivals::With(race))
        if (rival->_id == id) return rival;
    const Ptr<TeamState> state = caller.GetAccounts().Load(id);
    if (!state) return nullptr;
    state->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    return state->team;
}
/// What others may know of it.
Ptr<TeamSchema> Card(const TeamSchema& team) {
    const auto card = std::make_shared<TeamSchema>();
    card->_id = team._id;
    card->name = team.name;
    card->nameNo = team.nameNo;
    card->desc = team.desc;
    card->country = team.country;
    card->level = team.level;
    card->repActorId = team.repActorId;
    card->isAI = team.isAI;
    card->hideActorRankDetail = team.hideActorRankDetail;
    return card;
}

Ptr<ActorBattlePowerRankSchema> Portrait(const ActorSchema& hero) {
    const auto portrait = std::make_shared<ActorBattlePowerRankSchema>();
#define COPY(member) portrait->member = hero.member;
    ENGINE_FOR_EACH(COPY, _id, teamId, race, level, encLevel, grade, awkLevel, costume, hiredCnt, helpCnt)
#undef COPY
    return portrait;
}

// ---- battle power ----

String PowerOf(int32_t race) { return Format("power of {0}", race); }
Ptr<RankDataSchema> Row(const String& teamId, const ActorSchema& hero) {
    const auto row = std::make_shared<RankDataSchema>();
    row->m = teamId;
    row->s = ActorSchemaUtil::CalcBattlePower(hero, 0, 15);
    return row;
}

/// All who have entered that hero, the strongest first, with their places.
List<Ptr<RankDataSchema>> Ranking(const Caller& caller, int32_t race) {
    List<Ptr<RankDataSchema>> rows = Empty;
    for (const auto& [team, word] : caller.GetAccounts().Posted(PowerOf(race))) rows.push_back(FromJson<RankDataSchema>(word));
    for (const Ptr<TeamSchema>& rival : Rivals::With(race))
        if (const Ptr<ActorSchema> hero = rival->FindActorByRaceType(race)) rows.push_back(Row(rival->_id, *hero));
    Sort(rows, [](const auto& a, const auto& b) { return a->s > b->s; });
    if (!rows.empty()) RankDataSchemaUtil::SetCachedRanksByDescending(rows, rows[0]->m, 1);
    return rows;
}

const Answers<GameRequest::PostActorBattlePowerOnRanking> post([](Caller& caller, const auto& sent, auto&) {
    TeamSchema& team = caller.Team();
    const Ptr<ActorSchema> hero = team.FindOwnActorByRaceType(sent.raceType);
    if (!hero) throw Refusal("Actor_NotFoundHere");
    if (team.lastActorRankPostTime + Rules().actorBattlePowerRankingPostDelay > caller.Now()) throw Refusal("Actor_NotPossible");
    team.lastActorRankPostTime = caller.Now();
    caller.GetAccounts().Post(PowerOf(hero->race), team._id, ToJson(*Row(team._id, *hero)));
});

const Answers<GameRequest::GetActorBattlePowerRankingPaged> getRanking([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t PageSize = 10;
    const List<Ptr<RankDataSchema>> rows = Ranking(caller, sent.raceType);
    const auto own = std::ranges::find_if(rows, [&caller](const auto& row) { return row->m == caller.Team()._id; });
    const bool isRanked = own != rows.end();
    answer.totalRank = int32_t(rows.size());
    answer.maxPageIndex = std::max(0, answer.totalRank - 1) / PageSize;
    if (isRanked) {
        answer.myRank = (*own)->cachedRank;
        answer.myScore = int32_t((*own)->s);
        answer.myPageIndex = int32_t(own - rows.begin()) / PageSize;
    }
    if (!sent.isTop && !isRanked) {  // nobody is near who isn't there
        answer.maxPageIndex = 0;
        return;
    }
    answer.page = std::clamp(sent.page >= 0 ? sent.page : sent.isTop ? 0 : answer.myPageIndex, 0, answer.maxPageIndex);
    const size_t begin = size_t(answer.page) * PageSize, end = std::min(rows.size(), begin + PageSize);
    for (size_t i = begin; i < end; ++i) {
        const RankDataSchema& row = *rows[i];
        if (i == begin) answer.pageTopRank = row.cachedRank;
        else if (answer.page2ndRank == 0 && row.s != rows[begin]->s) answer.page2ndRank = row.cachedRank;
        answer.pageRanks.push_back(rows[i]);
        const Ptr<TeamSchema> team = FindTeam(caller, row.m, sent.raceType);
        const Ptr<ActorSchema> hero = team ? team->FindActorByRaceType(sent.raceType) : nullptr;
        if (!hero) continue;
        answer.teams.push_back(Card(*team));
        answer.actorRanks.push_back(Portrait(*hero));
    }
});

const Answers<GameRequest::GetActorRankDetailInfo> getDetail([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<TeamSchema> team = FindTeam(caller, sent.targetTeamId, sent.race);
    answer.actor = team ? team->FindActorByRaceType(sent.race) : nullptr;
    if (!answer.actor) throw Refusal("Actor_NotFoundHere");
    if (team->hideActorRankDetail && team->_id != caller.Team()._id) throw Refusal("Actor_NotOpenedActorRankDetail");
    answer.equips = answer.actor->GetAllPresetEquips();
});

// ---- ratings, in three categories from 1 to 10 ----

constexpr int32_t Categories = 3, Best = 10;
using Opinion = GameRequest::GetActorRatings::ResponseData;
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
    const ActorRatingData* rules = Rules().actorRatingData.get();
    const Ptr<ActorSchema> hero = caller.Team().FindOwnActorByRaceType(sent.raceType);
    const auto demand = [](bool holds) {
        if (!holds) throw Refusal("Actor_NotPossible");
    };
    demand(hero && (!rules || hero->grade >= rules->reqActorGrade) && sent.ratings.size() == Categories);
    List<int32_t> rated = Empty;
    for (const Ptr<ActorRatingSchema>& rating : sent.ratings) {
        demand(rating && rating->type >= 0 && rating->type < Categories && !rated.Contains(rating->type));
        demand(rating->rating >= 1 && rating->rating <= Best);
        rated.push_back(rating->type);
    }
    const auto opinions = Opinions(caller, sent.raceType);
    if (const Ptr<Opinion>* before = opinions.Find(caller.Team()._id); before && rules && rules->setResetPlan)
        demand((*before)->updateTime < PlanSchemaUtil::GetPeriodStart(rules->setResetPlan, caller.Now()));
    caller.GetAccounts().Post(OpinionOn(sent.raceType), caller.Team()._id, ToJson(Opinion{sent.ratings, caller.Now()}));
});

const Answers<GameRequest::GetActorTotalRatings> getAllRatings([](Caller& caller, const auto& sent, auto& answer) {
    for (int32_t type = 0; type < Categories; ++type)
        answer.ratings.push_back(std::make_shared<ActorTotalRatingSchema>(ActorTotalRatingSchema{type}));
    const auto add = [&answer](int32_t type, int32_t rating) {
        answer.ratings[size_t(type)]->totalRating += rating;
        ++answer.ratings[size_t(type)]->count;
    };
    for (const auto& [team, opinion] : Opinions(caller, sent.raceType))
        for (const Ptr<ActorRatingSchema>& rating : opinion->ratings) add(rating->type, rating->rating);
    MersenneTwister random(sent.raceType);  // the others keep theirs
    for (size_t i = 0; i < Rivals::With(sent.raceType).size(); ++i)
        for (int32_t type = 0; type < Categories; ++type) add(type, random.Next(4, Best));
});

}  // namespace
}  // namespace game
