#pragma once

#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "server/requests/AccountRequests.h"

namespace game {

/// Brings the account up to date whenever the player arrives in a main screen, and shows what waits for an arrival in the camp.
class EnterMainViewsUtil {
public:
    using Answer = GameRequest::EnterMainViews::ResponseData;

    /// `isDelayed`: a lesson has greeted the player, and nothing else does. `callback` runs when nothing covers the screen any more.
    static void RequestEnterMainViews(bool isDelayed, Func<void()> callback = nullptr);

    /// The player has signed in, and hasn't arrived anywhere yet.
    static bool IsFirstArrival();
    struct Arrival {
        const Answer& answer;  // applied to the account already
        int64_t time;          // the server's
        bool isFirst;          // since the sign-in
        bool isNewDay;         // by the plan of daily logins
    };
    static Event<const Arrival&>& onEntered();
    /// After `now`: another day has begun, or the hours in which a deed asks him to come by. Who is here then arrives anew.
    static int64_t NextArrivalThatCounts(int64_t now);
    /// Such a moment has passed while he was elsewhere, and he hasn't arrived since.
    static bool IsArrivalDue();

    /// What can cover the camp on arrival: the first of them that has anything to show, once a day. Whoever has just signed in has come for
    /// the road, and nothing covers it before he has been there; all of it has a button, and waits there. Each calls back when it is done;
    /// false ends the row.
    enum class Greeting { GameNotices, UnifiedEvents, Promos, Contents, Count };
    struct Greets {
        Greets(Greeting place, void (*show)(const Answer& answer, Func<void(bool)> done));
    };
    /// The player is in a menu over the camp, and nothing else may cover it. Set by the menus.
    static inline Func<bool()> isInMenu;

    /// Cards, gains and battles that a lost connection left unseen or undecided, looked for in this order on the first arrival. Each calls
    /// back when it has looked; true: the player has heard what became of his battle, and the others aren't asked.
    enum class Unfinished { Cards, Gains, FlagPvpBattle, ArenaBattle, PlayingGame, PiecesGame, Count };
    struct Resumes {
        Resumes(Unfinished which, void (*check)(Func<void(bool)> done));
    };

private:
    static Routine DoRequestEnterMainViews(bool isDelayed, Func<void()> callback);
    static void Apply(const Answer& answer, int64_t now);
    static bool IsGreetingDue();
    static Routine Greet(Ptr<Answer> answer, Func<void()> callback);
    static Routine Resume();
};

}  // namespace game
