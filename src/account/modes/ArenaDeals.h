#pragma once

#include "account/economy/Deal.h"

namespace game {

/// What games on live servers cost their players.
struct ArenaDeals {
    /// Somebody else's hero, hired for one game.
    struct Hired {
        String teamId;
        int32_t grade = 0, awkLevel = 0;
        bool isFriend = false;
    };
    /// Paid by whoever opened the game, once it begins. One's own heroes come along for nothing, and helpers don't pay to enter.
    static Deal Start(int32_t gameType, bool isHelper, const List<Hired>& hired);

    /// A game that was won, fought or (a raid) swept. `sourceId` is the card that it was about.
    struct Won {
        int32_t gameType = 0;
        String sourceId = Empty;
        bool isHelper = false, isSwept = false;
        int64_t begun = 0;  // a great boss of yesterday evening is none of today's; 0: just now
    };
    /// A raid for which nobody holds a card is practice.
    static bool Pays(const Won& won);
    /// What it counts for. The card, if it was the team's own, is gone.
    static Deal Win(TeamSchema& team, const Won& won, int64_t now);

    /// How much at home the heroes are there, as the server has counted it.
    template <class Heroes>
    static void TakePractice(const TeamSchema& team, const Heroes& counted) {
        for (const auto& hero : counted)
            if (hero) SetProficiency(team, hero->_id, hero->proficiency);
    }
    /// Those who have helped are remembered for it.
    static void TakeHelp(const TeamSchema& team, int32_t race, int32_t times);

    /// One more life, once the free ones are used up.
    static Deal Revive(int32_t gameType);

private:
    static void SetProficiency(const TeamSchema& team, const String& heroId, int32_t value);
};

}  // namespace game
