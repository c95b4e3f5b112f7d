// Draws. The luck is the server's; of what a client chooses only that counts which the rows allow.

#include <algorithm>

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardMaker.h"
#include "account/economy/ShopDeals.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/modes/ChessDeals.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/GotchaIDUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "sandbox/Luck.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "sandbox/answers/Things.h"
#include "server/requests/ChessRequests.h"
#include "server/requests/GotchaRequests.h"
#include "server/requests/ShopRequests.h"

namespace game {
namespace {

// Turns an unknown id into a refusal, so callers may use the reference without a null check. Ids
// sent by the client pass through here, and so do those worked out from a ticket type or a bonus
// row.
const GotchaData& Find(int32_t gotchaId) {
    const GotchaData* gotcha = GotchaRows().FindGotchaData(gotchaId);
    if (!gotcha) throw Refusal("Gotcha_Gone");
    return *gotcha;
}
// Throws on a broken condition, so nothing after it in the handler runs. That is why these checks
// stand before the Agree that settles the deal.
void Demand(bool holds) {
    if (!holds) throw Refusal("Gotcha_NotPossible");
}

List<int32_t> RacesOf(Caller& caller) {
    List<int32_t> races = Empty;
    for (const auto& actor : caller.Team().actors) races.push_back(actor->race);
    return races;
}

/// Units of a draw as rewards. `forHero` makes equipment for that hero; 0: for whom it was wished, else for heroes of the company, unless
/// it suits none of them.
GameResources Make(Caller& caller, const List<Ptr<RewardGenData>>& units, int32_t forHero, MersenneTwister& random) {
    // RewardMaker::Param takes only the address of this list, so it has to live until the last
    // unit is made. With forHero 7 it is just {7}; with 0 it holds the race of every actor in the
    // team.
    const List<int32_t> races = forHero != 0 ? List<int32_t>{forHero} : RacesOf(caller);
    RewardMaker::Param param;
    param.raceTypes = &races;
    GameResources made = Empty;
    for (const auto& unit : units) {
        if (!unit) continue;
        // The unit's own fixedHeroes count only when no hero was asked for. Then param.fixedHeroes
        // is null, and the company's list doesn't stand in for the wish. With forHero set, that
        // hero is passed on even if the unit names others.
        const bool isWished = forHero == 0 && unit->item && !unit->item->fixedHeroes.empty();
        param.fixedHeroes = isWished ? nullptr : &races;
        // A unit from which nothing can be made is left out, so the result may be shorter than the
        // list of units.
        if (auto one = RewardMaker::MakeGameResource(*unit, param, random)) made.push_back(std::move(one));
    }
    return made;
}

/// Cards of somebody who isn't there only lie in the bag: a new company gets those of its own heroes.
void SuitBeginners(const TeamSchema& team, const GotchaData& gotcha, List<Ptr<RewardGenData>>& units, MersenneTwister& random) {
    constexpr int32_t Beginners = 5;  // the first evenings
    // Level 5 still counts as a beginner; from level 6 on the units stay as they were drawn.
    if (team.level > Beginners) return;
    // Empty units and units without an item are no cards. Both tests build on this, so the item is
    // read only where there is one.
    const auto isCard = [](const Ptr<RewardGenData>& unit) {
        return unit && unit->item && ItemTypeUtil::IsActorCard(unit->item->itemType);
    };
    const auto isOwn = [&](const Ptr<RewardGenData>& unit) {
        return isCard(unit) && team.FindActorByRaceType(ItemTypeUtil::ActorCardTypeToRaceType(unit->item->itemType));
    };
    // The pool is what this same gotcha can give, cut down to cards of heroes in the team. A swap
    // therefore never brings in something foreign to the draw.
    List<Ptr<RewardGenData>> own = GotchaDataUtil::GetRewardGensFromGotchaData(gotcha);
    std::erase_if(own, [&](const auto& unit) { return !isOwn(unit); });
    // Only cards of missing heroes are swapped. If the gotcha has no card for any hero of the
    // team, the pool is empty and the drawn card stays. The new card is picked by its place in the
    // pool, not by the chances of the gotcha: with 3 cards left, the index is asked from 0 to 2.
    for (Ptr<RewardGenData>& unit : units)
        if (isCard(unit) && !isOwn(unit) && !own.empty()) unit = own[size_t(random.Next(0, int32_t(own.size()) - 1))];
}

/// A main rune serves certain heroes only. Where the company has none of them, another one as rare comes in its place.
void SuitRunes(const TeamSchema& team, const GotchaData& gotcha, List<Ptr<RewardGenData>>& units, MersenneTwister& random) {
    // An empty list stands for no restriction. It also comes back for an empty unit, a unit
    // without an item and an item without a row, so the loop below leaves all of these alone.
    const auto heroesOf = [](const Ptr<RewardGenData>& unit) {
        const ItemData* item = unit && unit->item ? RowOf::Item(unit->item->itemType) : nullptr;
        return item ? item->runeReqHeroTypes : List<int32_t>(Empty);
    };
    // False for a unit without restriction too, since there is no race to match. The loop
    // therefore has to ask for the empty list first, or it would swap things that suit everybody.
    const auto isForOurs = [&](const Ptr<RewardGenData>& unit) {
        return std::ranges::any_of(heroesOf(unit), [&](int32_t race) { return team.FindActorByRaceType(race) != nullptr; });
    };
    for (Ptr<RewardGenData>& unit : units) {
        if (heroesOf(unit).empty() || isForOurs(unit)) continue;
        // Getting this far means heroesOf found a race, so the unit and its item both exist.
        const int32_t rarity = unit->item->GetMinRarity(false);
        List<Ptr<RewardGenData>> others = GotchaDataUtil::GetRewardGensFromGotchaData(gotcha);
        // isForOurs must come first: it is false for units without an item, which keeps the rarity
        // test from reading one. What remains has the same minimum rarity and is restricted to
        // heroes of whom the team has at least one. Unrestricted items drop out as well.
        std::erase_if(others, [&](const auto& one) { return !isForOurs(one) || one->item->GetMinRarity(false) != rarity; });
        // Without a fitting replacement the rune stays, even if nobody in the company can use it.
        if (!others.empty()) unit = others[size_t(random.Next(0, int32_t(others.size()) - 1))];
    }
}

/// One draw.
void Draw(Caller& caller, const GotchaData& gotcha, MersenneTwister& random, GameResources& rewards) {
    // One object serves all calls, for every team and for bonus draws too. It outlives the
    // request, and Of picks the part that belongs to the team's id.
    static Luck luck;
    GotchaSelector::Wishes wishes;
    const auto picks = caller.Team().FindGotchaItemPick(GotchaIDUtil::GetItemPickId(gotcha.gotchaId));
    // Wishes are handed over as a pointer into picks, so picks must stay alive until Select is
    // done. If the gotcha allows no wishes or the team has stored none, the pointer is left as it
    // was.
    if (gotcha.canItemPick && picks) wishes.itemPickUnits = &picks->units;
    auto units = GotchaSelector::Select(random, gotcha, wishes, &luck.Of(caller.Team()._id, random));
    // The swaps come after the selection, so they change what was drawn but not how the team's
    // luck was used. They must also come before Make, which turns the units into finished rewards.
    SuitBeginners(caller.Team(), gotcha, units, random);
    SuitRunes(caller.Team(), gotcha, units, random);
    // Appends and never clears, so several draws can fill one list. The caller has to start it as
    // an empty one.
    for (auto& reward : Make(caller, units, 0, random)) rewards.push_back(std::move(reward));
}

/// Some draws bring another one along; how good it is, its number tells.
int32_t DrawBonus(Caller& caller, int32_t gotchaId, MersenneTwister& random, GameResources& rewards) {
    const SpecialGotchaBonusGroupData* group = GotchaRows().FindSpecialGotchaBonusGroupByGotchaId(gotchaId);
    if (!group) return 0;
    List<int32_t> chances = Empty;
    // The chances keep the order of bonusDatas, so the selected index fits both lists.
    for (const auto& bonus : group->bonusDatas) chances.push_back(bonus->chance);
    const int32_t index = GotchaSelector::SelectIndex(random, chances);
    // A negative index means that no bonus came up. The result is 0, just as for a gotcha without
    // a bonus group.
    if (index < 0) return 0;
    // The bonus is a full draw from another gotcha, with wishes, luck and swaps of its own. Draw
    // doesn't call DrawBonus, so one bonus can't bring the next.
    Draw(caller, Find(group->bonusDatas[size_t(index)]->gotchaId), random, rewards);
    // This is the number from the bonus row, not the count of rewards added to the list.
    return group->bonusDatas[size_t(index)]->count;
}

// Takes the first list by value, so the caller's own list doesn't grow when the second is
// appended.
GameResources Together(GameResources first, const GameResources& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

const Answers<GameRequest::Gotcha> drawOnce([](Caller& caller, const auto& sent, auto& answer) {
    const GotchaData& gotcha = Find(sent.gotchaId);
    const int64_t now = caller.Now();
    // The period counts only if both ends are set; with either at 0 the draw is open at any time.
    // The end itself is already outside: with an end of 1000, a draw at 999 passes and one at 1000
    // is refused.
    if (gotcha.startPickableTime != 0 && gotcha.endPickableTime != 0)
        Demand(gotcha.startPickableTime <= now && now < gotcha.endPickableTime);
    // What has no price comes with tickets and battles only.
    Demand(GotchaLastPickTimeUpdater::IsFreePickableNow(caller.Team().gotchas, gotcha.gotchaId, now) ||
           (!gotcha.isOnlyFreePick && !gotcha.costs.empty()));
    // One generator runs through the selection, the swaps, the making and the bonus. The order of
    // these calls is therefore part of the result for a given seed.
    MersenneTwister random(NewSeed());
    answer.rewards = Empty;
    answer.bonusRewards = Empty;
    Draw(caller, gotcha, random, answer.rewards);
    answer.bonusCnt = DrawBonus(caller, gotcha.gotchaId, random, answer.bonusRewards);
    // The deal needs bonusCnt, so the bonus has to be drawn before it is put together.
    Agree(caller, answer, ShopDeals::Draw(caller.Team(), gotcha, answer.bonusCnt, now));
});

const Answers<GameRequest::EventGotcha> drawEvent([](Caller& caller, const auto& sent, auto& answer) {
    const GotchaData& gotcha = Find(sent.gotchaId);
    const int64_t now = caller.Now();
    // Stricter than a single draw: the period is always asked, so an event with both times at 0 is
    // refused. A price is needed as well, free picks don't count here.
    Demand(gotcha.startPickableTime <= now && now < gotcha.endPickableTime && !gotcha.costs.empty());
    // The count comes from the client and sets both the length of the loop and the price, so it is
    // held within the row's limit before either is used.
    Demand(sent.cnt >= 1 && sent.cnt <= GotchaRows().maxMultipleGotchaCnt);
    MersenneTwister random(NewSeed());
    answer.rewards = Empty;
    for (int32_t i = 0; i < sent.cnt; ++i) Draw(caller, gotcha, random, answer.rewards);
    Agree(caller, answer, ShopDeals::DrawEvent(gotcha, sent.cnt));
});

const Answers<GameRequest::UseGotchaTicket> useTicket([](Caller& caller, const auto& sent, auto& answer) {
    // The type must prove to be a ticket before a gotcha id is worked out from it.
    Demand(ItemTypeUtil::IsGotchaTicket(sent.itemType));
    const GotchaData& gotcha = Find(ItemTypeUtil::GotchaTicketTypeToGotchaId(sent.itemType));
    const auto showType = GotchaShowType(gotcha.showType);
    // Several tickets at once work only for the Straight kind. Three tickets of the Select kind
    // are refused, and a count of 0 is refused for every kind.
    Demand(sent.cnt == 1 || (showType == GotchaShowType::Straight && sent.cnt >= 1 && sent.cnt <= GotchaRows().maxMultipleGotchaCnt));

    MersenneTwister random(NewSeed());
    answer.rewards = Empty;
    answer.bonusRewards = Empty;
    if (showType == GotchaShowType::Select) {
        // Here the client names the unit by three indices, and null means they led to nothing.
        // Wishes, luck and the swaps for the company play no part, because Draw isn't called.
        const Ptr<RewardGenData> unit = GotchaSelector::SelectSpecifiedOne(gotcha.gotchaId, sent.packIdx, sent.groupIdx, sent.unitIdx);
        Demand(unit != nullptr);
        // The race sent counts only where the gotcha lets one choose, and then it must be among
        // the selectable heroes. Otherwise hero stays 0 and Make goes by the wish of the unit or
        // by the company.
        const int32_t hero = gotcha.canSelectHeroCandidates ? sent.selectedRace : 0;
        if (gotcha.canSelectHeroCandidates) Demand(GotchaDataUtil::GetSelectableHeroes(gotcha).Contains(hero));
        answer.rewards = Make(caller, {unit}, hero, random);
    } else {
        // For the other kinds -1 is the mark for no choice. A request that names a unit or hero
        // anyway is refused, not quietly drawn at random.
        Demand(sent.packIdx == -1 && sent.groupIdx == -1 && sent.unitIdx == -1 && sent.selectedRace == -1);
        for (int32_t i = 0; i < sent.cnt; ++i) {
            Draw(caller, gotcha, random, answer.rewards);
            answer.bonusCnt = DrawBonus(caller, gotcha.gotchaId, random, answer.bonusRewards);
        }
    }
    Agree(caller, answer, {AnalyticsActionType::UseGotchaTicket, {GameResourceDataUtil::MakeMaterialCost(sent.itemType, sent.cnt)}});
});

// ---- wishes, free draws and their currency ----

/// Whether the draw gives such an item at that rarity.
bool CanWishFor(const GotchaData& gotcha, const GotchaItemPickUnitSchema& wish) {
    // Both ends of the rarity range belong to it: an item from 3 to 5 can be wished for at 3, 4 or
    // 5. The gotcha must list that rarity as pickable too.
    const auto units = GotchaDataUtil::GetRewardGensFromGotchaData(gotcha);
    return gotcha.itemPickableRarities.Contains(wish.rarity) && std::any_of(units.begin(), units.end(), [&wish](const auto& unit) {
        return unit && unit->item && unit->item->itemType == wish.itemType && unit->item->GetMinRarity(false) <= wish.rarity &&
               wish.rarity <= unit->item->GetMaxRarity(false);
    });
}

const Answers<GameRequest::SetGotchaItemPickUnit> setWishes([](Caller& caller, const auto& sent, auto&) {
    const GotchaData& gotcha = Find(sent.gotchaId);
    Demand(gotcha.canItemPick && GotchaDataUtil::IsValidItemPickUnits(sent.gotchaId, sent.units));
    // Every wish is checked before any is stored, so one bad entry leaves the old wishes standing.
    // An empty unit passes without further questions, and hero 0 means that no hero was named.
    for (const auto& unit : sent.units)
        Demand(unit && (unit->IsEmpty() || (CanWishFor(gotcha, *unit) &&
                                            (unit->hero == 0 || ItemSchemaUtil::FindBonusHeroes(unit->itemType).Contains(unit->hero)))));
    ShopDeals::Wish(caller.Team(), sent.gotchaId, sent.units);
});

const Answers<GameRequest::ResetFreeGotchasByTime> resetFreePicks([](Caller& caller, const auto&, auto&) {
    GotchaLastPickTimeUpdater::UpdateResetFreeGotchasByTime(caller.Team().gotchas, caller.Now());
});

const Answers<GameRequest::ChargeGotchaCoin> chargeCoins([](Caller& caller, const auto& sent, auto& answer) {
    const GotchaCoinChargeData* price = ItemRows().gotchaCoinChargeData.get();
    Demand(price && sent.amount >= 1);
    // Costs and coins are scaled by the same amount: for 3, the row's costs are taken three times
    // and 3 coins are added. Both travel in one list, so they are agreed on together.
    const GameResources coins{GameResourceDataUtil::MakePointReward(GameResourceType::GotchaCoin, sent.amount)};
    Agree(
        caller, answer,
        {AnalyticsActionType::ChargeGotchaCoin, Together(GameResourceDataUtil::GetMultipliedResources(price->costs, sent.amount), coins)});
});

const Answers<GameRequest::ChargePetCoin> chargePetCoins([](Caller& caller, const auto& sent, auto& answer) {
    // A count below 1 never reaches MakePetCoinCharge. It becomes null like a charge that can't be
    // made, and the one check below catches both.
    const GameResources charge = sent.count >= 1 ? GotchaDataUtil::MakePetCoinCharge(sent.count) : nullptr;
    Demand(!charge.IsNull());
    Agree(caller, answer, {AnalyticsActionType::ChargePetCoin, charge});
});

const Answers<GameRequest::UseChessActorRewardTicket> useChessTicket([](Caller& caller, const auto& sent, auto& answer) {
    const ChessBalanceData* chess = BalanceManager::GetChessBalanceData();
    const ChessActorRewardTicketData* ticket = chess ? chess->FindChessActorRewardTicketData(sent.itemType) : nullptr;
    Demand(ticket && sent.count >= 1 && sent.count <= GotchaRows().maxMultipleGotchaCnt);
    List<Ptr<ChessActorSchema>> pieces = Empty;
    // The pieces are cloned, so the selection works on copies and the team's own stay untouched. A
    // team without chess simply has an empty list.
    if (caller.Team().chess)
        for (const auto& piece : caller.Team().chess->actors) pieces.push_back(Clone(piece));
    MersenneTwister random(NewSeed());
    answer.rewards = ChessDeals::SelectRewards(*ticket, sent.idx, sent.count, random, pieces);
    // A null list means that the selection failed. It must be refused before the ticket is used up
    // below.
    Demand(!answer.rewards.IsNull());
    Agree(caller, answer, ChessDeals::UseTicket(sent.itemType, sent.count));
});

const Answers<GameRequest::ChargeChessPaidCoin> chargeChessCoins([](Caller& caller, const auto& sent, auto& answer) {
    Demand(BalanceManager::GetChessBalanceData() && sent.amount >= 1);
    Agree(caller, answer, ChessDeals::ChargePaidCoin(sent.amount));
});

}  // namespace
}  // namespace game
