#pragma once

#include "account/economy/Deal.h"
#include "sandbox/Sandbox.h"

namespace game {

struct PromoActionData;

/// What each chest of pieces among the rewards gives.
List<GameResources> DrawPieces(const GameResources& rewards, const TeamSchema& team);
Ptr<GameResourceApplyParam> Settle(Caller& caller, AnswerParts answer, const Deal& deal);
/// New records and energy reach the client by `applyParam` alone: an answer without one can't bring any.
void DemandNothingToTell(const GameResourceApplyParam& param);

/// The server agrees to a deal: does to the caller's team what the client will do with this answer, by the same ApplyAnswer, and refuses
/// what can't be paid. The answer's rewards are drawn before; its `applyParam` is written here.
template <class Answer>
void Agree(Caller& caller, Answer& answer, const Deal& deal) {
    if constexpr (requires { answer.chessActorGotchaRewardsList; })
        answer.chessActorGotchaRewardsList = DrawPieces(answer.rewards, caller.Team());
    const Ptr<GameResourceApplyParam> param = Settle(caller, answer, deal);
    if constexpr (requires { answer.applyParam = param; }) answer.applyParam = param;
    else DemandNothingToTell(*param);
}

/// Puts what bought packages give by and by into the team's letters, as far as it is due. Returns all letters that wait.
List<Ptr<MailSchema>> DeliverPurchases(Caller& caller);
/// A letter for a team that is told of its letters elsewhere.
Ptr<MailSchema> PutIntoBox(TeamSchema& team, Ptr<MailSchema> letter);
/// What a coupon brings, without a letter.
void UnpackCoupon(Caller& caller, const String& code);
/// The letters from Skitta's stalls, once the week is over in which the team has played.
void DeliverGamePrizes(Caller& caller);
/// What is on in the market: one thing every third day, and nothing in a company's first week.
List<Ptr<PromoActionData>> PromosOfToday(const Caller& caller);

/// What each gacha among the rewards gives; things for that hero when one is named.
List<GameResources> DrawGotchas(const GameResources& rewards, int32_t chosenRace = 0);

}  // namespace game
