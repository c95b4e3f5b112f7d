#pragma once

#include "account/modes/ArenaDeals.h"
#include "sandbox/Payment.h"

namespace game {

/// A live game that a team has won, for its pay.
struct Victory {
    ArenaDeals::Won won;
    List<int32_t> races = Empty;  // who fought: cards of theirs may come
    int32_t score = 0;
};

/// What it brings: the same for raids, sweeps and great bosses. Both lists are there in any case, or the client takes nothing.
struct VictoryPay {
    GameResources rewards = Empty;
    List<GameResources> gotchaRewards = Empty;
    bool isShared = false;  // friends get a share, too
    Deal deal;
};
VictoryPay PayFor(Caller& caller, const Victory& victory);

/// Whose card may come where nobody of the company has fought: one of them, by luck.
List<int32_t> Anybody(const TeamSchema& team);

/// Friends without a player have good hunts, too: once a day one of them leaves something on the porch.
void BeGivenAShare(Caller& caller);
/// How many such gifts wait there that can still be taken.
int32_t CountShares(const Caller& caller);

template <class Answer>
void Pay(Caller& caller, Answer& answer, const Victory& victory) {
    const VictoryPay pay = PayFor(caller, victory);
    answer.rewards = pay.rewards;
    answer.gotchaRewards = pay.gotchaRewards;
    answer.isRewardShared = pay.isShared;
    Agree(caller, answer, pay.deal);
}

}  // namespace game
