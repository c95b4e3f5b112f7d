/*
 * Works out what chess actions cost and give. A deal names the costs, rewards and counts of one
 * action, and some methods change the team's chess record while they build it, so the order of
 * calls matters. Tickets and boxes both track what earlier draws gave, so that the next draw takes
 * it into account: tickets in the caller's list, boxes in a copy of their own. The cards an actor
 * still lacks for the top level are the measure of what is worth giving.
 */
#include "account/modes/ChessDeals.h"

#include <algorithm>

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardMaker.h"
#include "account/progress/SeasonPassUtil.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"

namespace game {
namespace {

using TicketType = ChessActorRewardTicketType;

/// 0 or less: no card of his is of any use.
int32_t MissingCards(const ChessActorSchema& actor) { return ChessRows().GetReqCardNumForMaxLevel(actor.level) - actor.cardNum; }

// An Actor ticket has use only for races not owned yet. Every other type needs the race to be
// owned and still short of cards.
bool IsSelectable(const ChessActorRewardTicketUnitData& unit, TicketType type, const List<Ptr<ChessActorSchema>>& actors) {
    const Ptr<ChessActorSchema> own = FindRecord(actors, &ChessActorSchema::race, unit.race);
    return type == TicketType::Actor ? !own : own && MissingCards(*own) > 0;
}

}  // namespace

Deal ChessDeals::ChargePaidCoin(int32_t amount) {
    // The product is taken in 64 bits, as 50000 coins at a price of 50000 make 2500000000, more
    // than an int32_t holds. Saturated then brings it back to 32 bits.
    const int32_t price = Saturated(int64_t(amount) * ChessRows().crystalPerOneChessPaidCoin);
    return {AnalyticsActionType::ChargeChessPaidCoin,
            {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, price),
             GameResourceDataUtil::MakePointReward(GameResourceType::ChessPaidCoin, amount)}};
}
Deal ChessDeals::UseTicket(int32_t itemType, int32_t count) {
    return {AnalyticsActionType::UseChessActorRewardTicket, {GameResourceDataUtil::MakeMaterialCost(itemType, count)}};
}

Deal ChessDeals::Draw(const ChessGotchaData& box, int32_t count) {
    return {AnalyticsActionType::GotchaChess, GameResourceDataUtil::GetMultipliedResources({box.cost}, count)};
}
Deal ChessDeals::LevelUp(TeamSchema& team, int32_t race, int32_t incLevel) {
    // The team must own this race, as the result is used without a check.
    ChessActorSchema& actor = *team.FindChessActorByRaceType(race);
    // The costs start from the level before the rise, so this must stay ahead of the increment
    // below.
    Deal deal{AnalyticsActionType::LevelUpChessActor, ChessRows().MakeLevelUpChessActorCosts(race, actor.level, incLevel)};
    deal.counts = {AchievementProgressUpdater::CreateLevelUpChessActorCount(incLevel)};
    actor.level += incLevel;
    return deal;
}

bool ChessDeals::Enter(TeamSchema& team, int64_t now) {
    // A record without actors counts as not entered and is replaced. With actors present, a
    // further call changes nothing.
    if (team.chess && !team.chess->actors.empty()) return false;
    const ChessBalanceData& data = ChessRows();
    team.chess = std::make_shared<ChessSchema>();
    team.chess->teamId = team._id;
    // Cloned, since levels and cards are later written to the team's own actors.
    for (const auto& actor : data.initialActorDatas) team.chess->actors.push_back(Clone(actor));
    team.chess->lastFreeCoinChargeTime = now;
    team.chess->chargedFreeCoin = data.maxFreeCoinChargeAmount;
    return true;
}

// Only calculates, and needs team.chess to be set, which both callers check. Sharing it keeps the
// amount shown and the state stored in step.
static ChessBalanceData::FreeCoins ChalkAfter(const TeamSchema& team, bool isWin, int64_t now) {
    const ChessSchema& chess = *team.chess;
    return ChessRows().CalcFreeCoinRewardAmount(now, chess.lastFreeCoinChargeTime, chess.chargedFreeCoin, isWin ? 1 : -1);
}
// Changes nothing, so it can be asked before the duel is booked. After EndDuel it would start from
// the new charging state and give the chalk of a further duel.
Ptr<GameResourceData> ChessDeals::ChalkOf(const TeamSchema& team, bool isWin, int64_t now) {
    const int32_t amount = team.chess ? ChalkAfter(team, isWin, now).reward : 0;
    return amount > 0 ? GameResourceDataUtil::MakePointReward(GameResourceType::ChessFreeCoin, amount) : nullptr;
}

Deal ChessDeals::EndDuel(TeamSchema& team, bool isWin, int32_t killCount, int64_t now) {
    if (team.chess) {
        const auto chalk = ChalkAfter(team, isWin, now);
        // Only the charging state is stored here. The deal carries counts but no chalk, which
        // ChalkOf gives.
        team.chess->lastFreeCoinChargeTime = chalk.lastChargeTime;
        team.chess->chargedFreeCoin = chalk.charged;
    }
    Deal deal{AnalyticsActionType::EndChessBattle};
    deal.counts = {AchievementProgressUpdater::CreateTotalChessChallengeCount(1)};
    if (isWin) deal.counts.push_back(AchievementProgressUpdater::CreateTotalChessVictoryCount(1));
    if (killCount > 0) deal.counts.push_back(AchievementProgressUpdater::CreateTotalChessActorKillCount(killCount));
    SeasonPassUtil::Count(team, SeasonPassDailyActionType::ChessEnemyKill, killCount, now);
    return deal;
}

// Null means that no valid unit was chosen, which is not the same as an empty list. Cards and new
// actors are written straight into the caller's list.
GameResources ChessDeals::SelectRewards(const ChessActorRewardTicketData& ticket, int32_t idx, int32_t count, MersenneTwister& random,
                                        List<Ptr<ChessActorSchema>>& actors) {
    const auto type = TicketType(ticket.ticketType);
    const auto& units = ticket.unitDatas;
    GameResources rewards = Empty;
    for (int32_t i = 0; i < count; ++i) {
        List<int32_t> chances = Empty;
        bool isAnyLeft = false;
        for (const auto& unit : units) {
            // Looked up anew each round, as the round before may have completed an actor or added
            // one. A unit of no more use gets chance 0 instead of being left out, so that the
            // drawn index still fits units.
            const bool isLeft = IsSelectable(*unit, type, actors);
            chances.push_back(isLeft ? unit->chance : 0);
            isAnyLeft = isAnyLeft || isLeft;
        }
        // With nothing left, each remaining round gives the substitute, or nothing if the ticket
        // has none.
        if (!isAnyLeft) {
            if (ticket.substituteReward) rewards.push_back(RewardMaker::MakeGameResource(*ticket.substituteReward, {}, random));
            continue;
        }
        const int32_t chosen = ticket.canSelectReward ? idx : GotchaSelector::SelectIndex(random, chances);
        if (chosen < 0 || chosen >= int32_t(units.size())) return nullptr;

        const ChessActorRewardTicketUnitData& unit = *units[size_t(chosen)];
        const Ptr<ChessActorSchema> own = FindRecord(actors, &ChessActorSchema::race, unit.race);
        // An Actor ticket gives the piece without cards. For an owned actor the cards are capped
        // at what is missing: with 20 needed, 17 held and 5 to give, 3 are given.
        const int32_t cards = type == TicketType::Actor ? 0 : own ? std::min(ticket.rewardAmount, MissingCards(*own)) : ticket.rewardAmount;
        const auto reward = GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, cards);
        reward->chessActorCardRace = unit.race;
        reward->chessActorLevel = unit.level;
        rewards.push_back(reward);
        if (own) own->cardNum += cards;
        else
            actors.push_back(
                std::make_shared<ChessActorSchema>(ChessActorSchema{.race = unit.race, .level = unit.level, .cardNum = cards}));
    }
    return rewards;
}

// ---- boxes ----

GameResources ChessGotchaSelector::Select(MersenneTwister& random, const ChessGotchaData& box, int32_t count,
                                          const List<Ptr<ChessActorSchema>>& actors, DistributedTables& luck) {
    GameResources basic = Empty;
    // Basic draws start from no owned actors, so a card unit gives fallback tokens unless an
    // earlier basic draw brought a piece that is short of cards. Only the basic rewards are
    // merged; the bonus ones are added after that.
    Draw(random, box, box.basicUnitDatas, "basic", count, Empty, luck, basic);
    GameResources rewards = GameResourceDataUtil::MergeGameResources(basic);
    Draw(random, box, box.bonusUnitDatas, "bonus", count, actors, luck, rewards);
    return rewards;
}

// For a piece, minVal is the tier, and one unowned race in it is enough. Token units and tiers
// without races count as not left.
static bool IsLeft(const ChessGotchaUnitData& unit, const List<Ptr<ChessActorSchema>>& actors) {
    if (unit.type == ChessGotchaUnitType::ChessActorCard)
        return std::ranges::any_of(actors, [](const auto& actor) { return MissingCards(*actor) > 0; });
    const List<int32_t>* races = ChessRows().GetRacesByTier(unit.minVal);
    return unit.type == ChessGotchaUnitType::ChessActor && races &&
           std::ranges::any_of(*races, [&actors](int32_t race) { return !FindRecord(actors, &ChessActorSchema::race, race); });
}
bool ChessGotchaSelector::HoldsPieces(const ChessGotchaData& box, const List<Ptr<ChessActorSchema>>& actors) {
    return std::ranges::any_of(box.bonusUnitDatas, [&actors](const auto& unit) { return IsLeft(*unit, actors); });
}
// True as soon as one bonus unit is not left, and a token unit counts as such. With an empty bonus
// table both this and HoldsPieces are false.
bool ChessGotchaSelector::HoldsPegsInstead(const ChessGotchaData& box, const List<Ptr<ChessActorSchema>>& actors) {
    return !std::ranges::all_of(box.bonusUnitDatas, [&actors](const auto& unit) { return IsLeft(*unit, actors); });
}

void ChessGotchaSelector::Draw(MersenneTwister& random, const ChessGotchaData& box, const List<Ptr<ChessGotchaUnitData>>& units,
                               const char* table, int32_t count, const List<Ptr<ChessActorSchema>>& actors, DistributedTables& luck,
                               GameResources& rewards) {
    constexpr float Evenness = 1.01f;
    const ChessBalanceData& data = ChessRows();
    List<Ptr<ChessActorSchema>> own = Empty;  // what is drawn counts for the next draw
    // Cloned, as cards are added below and the caller's actors must stay as they are.
    for (const auto& actor : actors) own.push_back(Clone(actor));
    List<int32_t> chances = Empty;
    // The chances are part of the name, so a box with changed chances goes by another name in
    // luck. Basic chances of 10, 20 and 70 in box 3 end the name with _{10_20_70}.
    std::string name = Format("chessgotcha_{0}_{1}", table, box.id) + "_{";
    for (const auto& unit : units) {
        if (!chances.empty()) name += "_";
        chances.push_back(unit->chance);
        name += std::to_string(unit->chance);
    }
    name += "}";
    const auto below = [&random](int32_t n) { return n > 0 ? random.Next() % n : 0; };
    // Both ends count: between(3, 5) is 3 plus 0, 1 or 2. When most is below least, the result is
    // least.
    const auto between = [&](int32_t least, int32_t most) { return least + below(most - least + 1); };
    const auto giveTokens = [&](int32_t amount) {
        rewards.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::ChessToken, amount));
    };
    const auto givePiece = [&](int32_t race, int32_t level, int32_t cards) {
        rewards.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, cards, race, level));
    };
    const auto giveOther = [&] { giveTokens(between(box.minFallbackChessToken, box.maxFallbackChessToken)); };

    for (int32_t i = 0; i < count; ++i) {
        const int32_t index = luck.GetDistributedPartition(name, chances, Evenness, random);
        // A negative index ends the whole run, and what has been drawn so far is kept.
        if (index < 0) return;
        const ChessGotchaUnitData& unit = *units[size_t(index)];
        if (unit.type == ChessGotchaUnitType::ChessActor) {
            List<int32_t> races = Empty;
            if (const List<int32_t>* all = data.GetRacesByTier(unit.minVal))
                for (const int32_t race : *all)
                    if (!FindRecord(own, &ChessActorSchema::race, race)) races.push_back(race);
            // Also reached when the tier has no list of races, as nothing was collected then.
            if (races.empty()) {
                giveOther();
                continue;
            }
            const int32_t race = races[size_t(below(int32_t(races.size())))];
            // The piece joins own without cards, so the rest of the run cannot draw it again but
            // can draw cards for it.
            own.push_back(std::make_shared<ChessActorSchema>(ChessActorSchema{.race = race, .level = unit.maxVal}));
            givePiece(race, unit.maxVal, 0);
        } else if (unit.type == ChessGotchaUnitType::ChessActorCard) {
            // Shares its pointers with own, so the cards added below count in later draws.
            List<Ptr<ChessActorSchema>> wanting = Empty;
            for (const auto& actor : own)
                if (MissingCards(*actor) > 0) wanting.push_back(actor);
            if (wanting.empty()) {
                giveOther();
                continue;
            }
            ChessActorSchema& actor = *wanting[size_t(below(int32_t(wanting.size())))];
            // With 8 drawn and 3 missing, 3 are given, so no cards go beyond what the top level
            // needs.
            const int32_t cards = std::min(between(unit.minVal, unit.maxVal), MissingCards(actor));
            actor.cardNum += cards;
            givePiece(actor.race, 0, cards);
        } else if (unit.type == ChessGotchaUnitType::ChessToken) {
            giveTokens(between(unit.minVal, unit.maxVal));
        }
    }
}

}  // namespace game
