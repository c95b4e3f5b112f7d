#pragma once

#include "account/economy/GameResourceDataUtil.h"

namespace game {

class Caller;

/// Other companies on the road, so that nobody is alone in a ranking or among his friends. They are the same on every machine.
struct Neighbours {
    static const List<Ptr<TeamSchema>>& All();
    /// Their heroes of that race are dressed.
    static const List<Ptr<TeamSchema>>& With(int32_t race);

    /// One of them, or a team of these servers; null when there is none. Those who ask are found as they are.
    static Ptr<TeamSchema> Find(const Caller& caller, const String& id);
    /// What everybody may know of a team: no money, no letters, nothing by which it signs in.
    static Ptr<TeamSchema> Card(const TeamSchema& team);
    /// The same of a hero: as a card shows him, without what he wears.
    static Ptr<ActorSchema> Card(const ActorSchema& hero);
    static Ptr<ActorSchema> Representative(const TeamSchema& team);
    /// A hero's place among all of his kind; 0: he isn't ranked.
    static int32_t RankOf(const Caller& caller, const String& teamId, int32_t race);

    /// One of them comes by every day and asks for friendship. Empty: nobody today, or he has been let in.
    static String AtTheDoor(const Caller& caller);
    static void LetIn(const Caller& caller);
    /// True once a day for each thing that happens to the caller's team.
    static bool IsFirstToday(const Caller& caller, const char* what);
};

}  // namespace game
