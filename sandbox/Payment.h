#pragma once

#include "account/economy/Deal.h"
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "sandbox/Sandbox.h"

namespace game {

struct CashShopProductData;
struct PromoActionData;

/// What each gacha among the rewards gives; things for that hero when one is named.
List<GameResources> DrawGotchas(const GameResources& rewards, int32_t chosenRace = 0);
/// What each chest of pieces among the rewards gives.
List<GameResources> DrawPieces(const GameResources& rewards, const TeamSchema& team);
/// Costumes, emblems and emoticons serve once. Whoever is given one that he has already gets what shops ask for it.
void ChangeTwins(const TeamSchema& team, GameResources& rewards);
Ptr<GameResourceApplyParam> Settle(Caller& caller, AnswerParts answer, const Deal& deal);
/// New records and energy reach the client by `applyParam` alone: an answer without one can't bring any.
void DemandNothingToTell(const GameResourceApplyParam& param);

/// The server agrees to a deal: does to the caller's team what the client will do with this answer, by the same ApplyAnswer, and refuses
/// what can't be paid. The answer's rewards are drawn before; its `applyParam` is written here.
template <class Answer>
void Agree(Caller& caller, Answer& answer, const Deal& deal) {
    if constexpr (requires { answer.chessActorGotchaRewardsList; })
        answer.chessActorGotchaRewardsList = DrawPieces(answer.rewards, caller.Team());
    if constexpr (requires { answer.rewards; }) ChangeTwins(caller.Team(), answer.rewards);
    const Ptr<GameResourceApplyParam> param = Settle(caller, answer, deal);
    if constexpr (requires { answer.applyParam = param; }) answer.applyParam = param;
    else DemandNothingToTell(*param);
}

/// The same with rewards drawn from rows, and what the boxes among them give.
template <class Answer>
void PayFor(Caller& caller, const Deal& deal, const List<Ptr<RewardGenData>>& rewardGens, Answer& answer) {
    MersenneTwister random(NewSeed());
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(rewardGens, nullptr, random);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    Agree(caller, answer, deal);
}

/// What was paid for comes by letter, and counts as bought now; a season's paid row is opened by whoever calls it. False: no hero was
/// chosen for its cards.
bool HandOver(Caller& caller, const CashShopProductData& product, int32_t chosenRace);
/// Puts what bought packages give by and by into the team's letters, as far as it is due. Returns all letters that wait.
List<Ptr<MailSchema>> DeliverPurchases(Caller& caller);
/// A letter for a team that is told of its letters elsewhere.
Ptr<MailSchema> PutIntoBox(TeamSchema& team, Ptr<MailSchema> letter);
/// What a coupon brings. The client finds the letter's words by the coupon.
Ptr<MailSchema> LetterOfCoupon(const std::string& code);
/// The same without a letter.
void UnpackCoupon(Caller& caller, const String& code);
/// The letters from Skitta's stalls, once the week is over in which the team has played.
void DeliverGamePrizes(Caller& caller);
/// What is on in the market: one thing every third day, and nothing in a company's first week.
List<Ptr<PromoActionData>> PromosOfToday(const Caller& caller);

}  // namespace game
