#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/RecordLists.h"
#include "sandbox/Sandbox.h"

namespace game {

/// Other companies on the road, so that nobody is alone in a ranking or among his friends. They are the same on every machine.
struct Neighbours {
    static const List<Ptr<TeamSchema>>& All();
    /// Their heroes of that race are dressed.
    static const List<Ptr<TeamSchema>>& With(int32_t race);

    /// One of them; null: somebody plays that team, or there is none.
    static Ptr<TeamSchema> Find(std::string_view id);
    /// One of them, or a team of these servers; null when there is none. Those who ask are found as they are.
    static Ptr<TeamSchema> Find(const Caller& caller, const String& id);
    /// What everybody may know of a team: no money, no letters, nothing by which it signs in.
    static Ptr<TeamSchema> Card(const TeamSchema& team);
    /// The same of a hero: all that makes him strong but what he wears.
    static Ptr<ActorSchema> Card(const ActorSchema& hero);
    static Ptr<ActorSchema> Representative(const TeamSchema& team);
    /// A hero's place among all of his kind; 0: he isn't ranked.
    static int32_t RankOf(const Caller& caller, const String& teamId, int32_t race);

    /// Adds a team to an answer, with the hero who stands for it and the house that it lives in. Nothing when there is no such team, when
    /// it is there already, or when there are as many as anybody looks through.
    static constexpr size_t MostShown = 200;
    template <class Answer>
    static void Show(const Caller& caller, Answer& answer, const String& id);

    /// One of them comes by every day and asks for friendship. Empty: nobody today, or he has been let in.
    static String AtTheDoor(const Caller& caller);
    static void LetIn(const Caller& caller);
    /// True once a day for each thing that happens to the caller's team.
    static bool IsFirstToday(const Caller& caller, const String& what);
    /// As everybody may see it; null: it lives nowhere.
    static Ptr<GuildSchema> HouseOf(const Caller& caller, const TeamSchema& team);
    /// Writes on the card where the team lives, and adds that house to the answer.
    template <class Answer>
    static void ShowHouse(const Caller& caller, Answer& answer, const TeamSchema& team, TeamSchema& card);

private:
    static int64_t LastSeen(const String& id, int64_t now);
};

template <class Answer>
void Neighbours::ShowHouse(const Caller& caller, Answer& answer, const TeamSchema& team, TeamSchema& card) {
    const Ptr<GuildSchema> house = HouseOf(caller, team);
    card.guildId = house ? house->_id : String();
    const auto add = [&house](auto& guilds) {
        if (house && !FindRecord(guilds, &GuildSchema::_id, house->_id)) guilds.push_back(house);
    };
    if constexpr (requires { answer.guilds; }) add(answer.guilds);
    else if constexpr (requires { answer.entryGuilds; }) add(answer.entryGuilds);
}

template <class Answer>
void Neighbours::Show(const Caller& caller, Answer& answer, const String& id) {
    if (answer.teams.size() >= MostShown || FindRecord(answer.teams, &TeamSchema::_id, id.View())) return;
    const Ptr<TeamSchema> team = Find(caller, id);
    if (!team) return;
    const Ptr<TeamSchema> card = Card(*team);
    const Ptr<ActorSchema> hero = Representative(*team);
    if (hero) {
        card->repActorId = hero->_id;
        const Ptr<ActorSchema> shown = Card(*hero);
        shown->teamId = id;
        if constexpr (requires { answer.repActors; }) answer.repActors.push_back(shown);
        else answer.actors.push_back(shown);
    }
    if (team->isAI) card->lastActiveTime = LastSeen(id, caller.Now());
    answer.teams.push_back(card);
    ShowHouse(caller, answer, *team, *card);
    if constexpr (requires { answer.actorRanks; })
        if (const int32_t rank = hero ? RankOf(caller, id, hero->race) : 0)
            answer.actorRanks.push_back(std::make_shared<RankData>(RankData{id, rank}));
}

}  // namespace game
