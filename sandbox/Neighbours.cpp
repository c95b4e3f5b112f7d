/*
 * Makes a fixed set of AI teams and answers what others may see of them and of players' teams.
 * Company builds them once, on first use, with random numbers seeded by index, so each run gets
 * the same from the same data. Their heroes get their gear later, race by race, when With asks for
 * it. Find leads from an id to a team, and the two Card methods copy what may be shown. AtTheDoor
 * and LetIn share a posted day, which tells whether today's visit is over.
 */
#include "sandbox/Neighbours.h"

#include "account/guild/GuildApi.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/TeamGenerator.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/ForEach.h"
#include "engine/text/Format.h"
#include "sandbox/Calendar.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Strangers.h"
#include "sandbox/Whereabouts.h"

namespace game {
namespace {

/// The companies themselves.
class Company {
public:
    // Built by the first call and kept until the process ends. The balance data has to be loaded
    // by then, as the constructor reads it.
    static Company& Of() {
        static Company all;
        return all;
    }
    // In the order of their index, on which AtTheDoor's choice and the draws in Dress depend.
    List<Ptr<TeamSchema>> teams = Empty;
    void DressOnce(int32_t race) {
        if (!dressed.Contains(race)) Dress(race);
    }

private:
    Company() {
        constexpr auto Count = int32_t(RoadNames::Neighbours);
        const int32_t degrees = int32_t(BalanceManager::Get<TeamGeneratorBalanceData>()->degreeDatas.size());
        const List<String>& words = TeamRows().defaultTeamDescKeys;
        for (int32_t i = 0; i < Count; ++i) {
            // One generator serves all steps for this team. One more draw anywhere changes
            // whatever is drawn after it, but no other team.
            MersenneTwister random(i + 1);
            // Spreads the teams evenly over the degrees: with 100 teams and 10 degrees, number 57
            // would get 57 * 10 / 100 = 5. As i stays below Count, the result stays below the
            // number of degrees.
            const TeamGenerator::GenerateParam all{i * degrees / Count, 0, 100, int32_t(RaceContentsFilter::FlagPvp)};
            const Ptr<TeamSchema> team = TeamGenerator::Generate(all, random);
            team->_id = Strangers::Id(1, i);
            team->name = RoadNames::OfNeighbour(size_t(i));
            team->nameNo = Format("{0}", i + 1);
            team->isAI = true;
            if (!words.empty()) team->desc = words[size_t(i) % words.size()];
            for (const Ptr<ActorSchema>& hero : team->actors) {
                hero->costume = CostumeOf(*hero, random);
                // Starts at 2, because 1 is what the teams' own ids are made with.
                hero->_id = Strangers::Id(i + 2, hero->race);
                hero->teamId = team->_id;
            }
            // Needs at least one hero, and has to be set before KeepThoseMet, which spares this
            // one.
            team->repActorId = team->actors[0]->_id;
            team->level = std::max(team->actors[0]->level, 1);
            for (const Ptr<ActorSchema>& hero : team->actors) DoDeeds(*team, *hero, random);
            // With 40 heroes and 100 teams, the first would keep 8 others, and number 50 would
            // have room for 8 + 2 * 40 * 50 / 100 = 48, so that nobody has to go.
            KeepThoseMet(*team, 8 + 2 * int32_t(team->actors.size()) * i / Count);
            teams.push_back(team);
        }
    }
    /// Beside those with whom every company begins, and whom it shows. Only whoever has come far has met everybody.
    static void KeepThoseMet(TeamSchema& team, int32_t others) {
        // The count only goes down for heroes who are neither among the first nor the
        // representative. With 2 left, the next two of the others stay and all after them go.
        std::erase_if(team.actors, [&](const Ptr<ActorSchema>& hero) {
            const bool isFirst = TeamRows().initialTeamData->FindActorByRaceType(hero->race) != nullptr;
            return !isFirst && hero->_id != team.repActorId && others-- < 1;
        });
    }
    /// The further a hero has come, the more he has done of what is asked of him.
    static void DoDeeds(TeamSchema& team, const ActorSchema& hero, MersenneTwister& random) {
        constexpr int32_t DoneAll = 60;
        const auto* deeds = AchievementRows().GetCachedActorChallengeAchievementDataMap().Find(hero.race);
        if (!deeds) return;
        for (const AchievementData* deed : deeds->achievementDatas) {
            // At level 30 about half of the deeds are done, at level 0 none, above 60 all.
            if (random.Next(0, DoneAll) >= hero.level) continue;
            // Makes the container when the team has none of this type, so the lookup below finds
            // one.
            if (!team.FindAchievementCont(deed->type))
                team.achievementConts.push_back(
                    std::make_shared<AchievementContSchema>(AchievementContSchema{team._id, deed->type, Empty}));
            using Util = AchievementContSchemaUtil;
            List<int32_t>& done = team.FindAchievementCont(deed->type)->achieves;
            // Each deed takes two entries in a row, first its key and then its state, so the two
            // have to be added together.
            done.push_back(Util::MakeHighInt(int32_t(AchievementSetType::ActorChallengeAchievement), deed->aid));
            done.push_back(Util::Completed);
        }
    }
    /// One in three wears something else, as one would meet it on the road: what his growth has earned him, or a festival's.
    static int32_t CostumeOf(const ActorSchema& hero, MersenneTwister& random) {
        const RaceData* race = RowOf::Race(hero.race);
        List<int32_t> all = Empty;
        for (const auto& costume : race ? race->costumeDatas : List<Ptr<RaceData_CostumeData>>(Empty)) {
            // A costume without conditions counts as earned, since all_of is true for an empty
            // list. A condition of some other type is never met.
            const bool isEarned = std::ranges::all_of(costume->condDatas, [&](const auto& cond) {
                return cond->condType == int32_t(CostumeCondType::Grade)      ? hero.grade >= cond->grade
                       : cond->condType == int32_t(CostumeCondType::AwkLevel) ? hero.awkLevel >= cond->awkLevel
                                                                              : false;
            });
            if (costume->costumeType != 0 && isEarned) all.push_back(costume->costumeType);
        }
        // The test for an empty list comes first: it keeps size - 1 from being -1, and no number
        // is drawn when there is nothing to choose.
        return all.empty() || random.Next(0, 2) != 0 ? 0 : all[size_t(random.Next(0, int32_t(all.size()) - 1))];
    }
    // Seeded by race and drawn in the order of the teams, so the outcome doesn't depend on which
    // race is asked for first.
    void Dress(int32_t race) {
        dressed.push_back(race);
        MersenneTwister random(race);
        for (const Ptr<TeamSchema>& team : teams)
            if (const Ptr<ActorSchema> hero = team->FindActorByRaceType(race)) Strangers::Dress(*hero, hero->grade, 1, random);
    }

    // The races that have been dealt with; without it each call of With would dress them anew.
    List<int32_t> dressed = Empty;
};

String Today(const Caller& caller) { return Format("{0}", DayOf(caller.Now())); }
// Under `what`, each team's id has the last day on which it happened. `days` is a variable of its
// own because `last` points into it.
bool HasHappenedToday(const Caller& caller, const String& what) {
    const auto days = caller.GetAccounts().Posted(what);
    const String* last = days.Find(caller.Team()._id);
    return last && *last == Today(caller);
}

}  // namespace

// These are the shared records, not copies: whoever changes one changes it for everybody.
const List<Ptr<TeamSchema>>& Neighbours::All() { return Company::Of().teams; }
const List<Ptr<TeamSchema>>& Neighbours::With(int32_t race) {
    Company::Of().DressOnce(race);
    return All();
}

Ptr<TeamSchema> Neighbours::Find(std::string_view id) { return FindRecord(All(), &TeamSchema::_id, id); }
// Looks at the caller's own team first, then at the neighbours, and loads an account only when
// neither fits.
Ptr<TeamSchema> Neighbours::Find(const Caller& caller, const String& id) {
    if (id == caller.Team()._id) return std::make_shared<TeamSchema>(caller.Team());
    if (const Ptr<TeamSchema> one = Find(id)) return one;
    const Ptr<TeamState> state = caller.GetAccounts().Load(id);
    if (!state) return nullptr;
    state->team->SetupServerBulkDatas(TeamSchema::ServerBulkDatas::Of(*state));
    return state->team;
}

// Only members named in the lists below get onto a card. A new one keeps its default there until
// somebody adds it.
#define COPY(member) card->member = from.member;
Ptr<TeamSchema> Neighbours::Card(const TeamSchema& from) {
    const auto card = std::make_shared<TeamSchema>();
    ENGINE_FOR_EACH(COPY, _id, name, nameNo, desc, country, level, repActorId, isAI, hideActorRankDetail, lastActiveTime, guildId, medals)
    return card;
}
Ptr<ActorSchema> Neighbours::Card(const ActorSchema& from) {
    const auto card = std::make_shared<ActorSchema>();
    ENGINE_FOR_EACH(COPY, _id, teamId, race, level, encLevel, grade, awkLevel, costume, runeCostLv, skills, awkSkills, attrs, foodAbils)
    return card;
}
#undef COPY

// Asking uses up the day: the first call posts it, and later ones get false. So it should be
// called only when the thing is really done.
bool Neighbours::IsFirstToday(const Caller& caller, const String& what) {
    const bool isFirst = !HasHappenedToday(caller, what);
    if (isFirst) caller.GetAccounts().Post(what, caller.Team()._id, Today(caller));
    return isFirst;
}

static constexpr const char* Visit = "visit";
// Changes nothing itself, so the same visitor may be offered until LetIn is called. With 5 teams
// on day 12 the search starts at 12 % 5 = 2 and goes on with 3, 4, 0 and 1, past friends and those
// who have already asked.
String Neighbours::AtTheDoor(const Caller& caller) {
    if (HasHappenedToday(caller, Visit)) return Empty;
    const TeamSchema& own = caller.Team();
    const auto& all = All();
    // Another comes when today's is a friend already.
    for (size_t i = 0, today = size_t(DayOf(caller.Now())); i < all.size(); ++i) {
        const String& visitor = all[(today + i) % all.size()]->_id;
        if (!own.FindFriend(visitor.View()) && !FindRecord(own.inviters, &FriendSchema::id, visitor.View())) return visitor;
    }
    return Empty;
}
// Called for what it posts; whether it was the first time doesn't matter here.
void Neighbours::LetIn(const Caller& caller) { IsFirstToday(caller, Visit); }

int64_t Neighbours::LastSeen(const String& id, int64_t now) {
    const Ptr<TeamSchema> company = Find(id.View());
    if (company && Whereabouts::HasTime(*company, now)) return now;
    // From 0 to 24 minutes, fixed by the id's last character, so the id mustn't be empty. A '7' is
    // 55, and 55 % 13 * 2 = 6: at 14:20 that team was last seen at 13:54.
    const int64_t beforeTheHour = id.View().back() % 13 * 2;  // minutes: they don't all leave at once
    return now - now % PlanSchemaUtil::OneHour - beforeTheHour * 60'000;
}
// A guildId alone isn't enough: the house has to count the team among its members. Otherwise the
// team is shown without one.
Ptr<GuildSchema> Neighbours::HouseOf(const Caller& caller, const TeamSchema& team) {
    const Ptr<HouseState> house = team.isAI ? caller.Houses().HomeOf(team._id) : caller.Houses().Find(team.guildId);
    return house && GuildApi::HasMember(house->guild.get(), team._id.View()) ? house->Card() : nullptr;
}

// Falls back on the first hero when the chosen one isn't found. A team without heroes has nobody
// to fall back on, so callers have to expect null.
Ptr<ActorSchema> Neighbours::Representative(const TeamSchema& team) {
    const Ptr<ActorSchema> chosen = team.FindActor(team.repActorId);
    return chosen || team.actors.empty() ? chosen : team.actors[0];
}

}  // namespace game
