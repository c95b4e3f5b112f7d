/*
 * Makes, filters, sums and merges lists of costs and rewards, and finds the entries that an
 * account can't pay or hold. The team is only read. Filtered lists share their entries with the
 * list they came from, while merged and multiplied ones are made of copies, so their amounts can
 * be changed without touching the caller's. Sums are made in 64 bits and clamped to 32 at the end.
 * The check of a whole list joins two others: first what is lacking for the costs, then what is
 * too much of the rewards.
 */
#include "account/economy/GameResourceDataUtil.h"

#include <algorithm>
#include <stdexcept>

#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Purses.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

namespace game {

using enum GameResourceType;
using Util = GameResourceDataUtil;
using Op = GameResourceOpType;

// Tells whether an entry's amount is in `point`; merging and multiplying rely on it. Besides all
// kinds with a purse these are some that are kept elsewhere, and experience.
bool Util::IsPointType(int32_t type) {
    if (FindPurse(GameResourceType(type))) return true;
    switch (GameResourceType(type)) {
        case GCoin:
        case GuildScore:
        case HuntScore:
        case ChessActorCard:
        case UI_GuildScore:
        case UI_GainableGuildScore:
            return true;
        default:
            return IsExpType(type);
    }
}
bool Util::IsExpType(int32_t type) {
    switch (GameResourceType(type)) {
        case TeamExp:
        case HeroExp:
        case ItemExp:
        case ActorEnchantExp:
        case HunterExp:
        case CookExp:
        case AlcExp:
        case GuildExp:
            return true;
        default:
            return false;
    }
}

// ---- making one ----

static Ptr<GameResourceData> Make(GameResourceType type, Op op) {
    // Everything but type and op keeps its default, so each maker has to fill in what its type
    // needs.
    const auto made = std::make_shared<GameResourceData>();
    made->type = int32_t(type);
    made->op = int32_t(op);
    return made;
}

// Race and level go into the fields for chess hero cards; race also keeps entries apart when they
// are merged.
Ptr<GameResourceData> Util::MakePoint(GameResourceType type, Op op, int32_t point, int32_t raceType, int32_t level) {
    const auto made = Make(type, op);
    made->point = point;
    made->chessActorCardRace = raceType;
    made->chessActorLevel = level;
    return made;
}
Ptr<GameResourceData> Util::MakePointReward(GameResourceType type, int32_t point, int32_t raceType, int32_t level) {
    return MakePoint(type, Op::Reward, point, raceType, level);
}
Ptr<GameResourceData> Util::MakePointCost(GameResourceType type, int32_t point, int32_t raceType) {
    return MakePoint(type, Op::Cost, point, raceType, 0);
}
Ptr<GameResourceData> Util::MakeActor(int32_t raceType, int32_t grade, Op op) {
    const auto made = Make(Actor, op);
    // The hero has neither id nor team yet; he gets both when the reward is applied.
    made->actor = std::make_shared<ActorSchema>();
    made->actor->race = raceType;
    made->actor->grade = grade;
    made->actor->level = 1;
    return made;
}
Ptr<GameResourceData> Util::MakeMaterial(int32_t itemType, Op op, int32_t amount) {
    return MakeItem(ItemSchemaUtil::CreateMaterial(itemType, amount), op);
}
Ptr<GameResourceData> Util::MakeItem(const Ptr<ItemSchema>& item, Op op) {
    const auto made = Make(Item, op);
    // The item is shared, not copied: a later change to it shows in the entry too.
    made->item = item;
    return made;
}
Ptr<GameResourceData> Util::MakeGotcha(int32_t gotchaId, Op op) {
    const auto made = Make(Gotcha, op);
    made->gotchaId = gotchaId;
    return made;
}

// ---- lists ----

static GameResources Where(const GameResources& resources, Op op, GameResourceType type = GameResourceType::None) {
    // `None` as type lets every type through. The entries found are the caller's own objects, and
    // null ones are dropped.
    GameResources found = Empty;
    for (const auto& one : resources)
        if (one && one->op == int32_t(op) && (type == GameResourceType::None || one->type == int32_t(type))) found.push_back(one);
    return found;
}
static int64_t Total(const GameResources& resources, Op op, GameResourceType type) {
    int64_t sum = 0;
    for (const auto& one : resources)
        if (one && one->op == int32_t(op) && one->type == int32_t(type)) sum += one->point;
    return sum;
}
static List<int32_t> Points(const GameResources& resources, Op op, GameResourceType type) {
    List<int32_t> points = Empty;
    for (const auto& one : Where(resources, op, type)) points.push_back(one->point);
    return points;
}
// Stacks of one type become one: 3 and 4 of it are returned as a single item with 7. Pieces that
// don't stack stay apart, even if their types are the same.
static List<Ptr<ItemSchema>> Items(const GameResources& resources, Op op) {
    List<Ptr<ItemSchema>> items = Empty;
    for (const auto& one : resources) {
        if (!one || !one->item || one->op != int32_t(op) || one->type != int32_t(Item)) continue;
        const auto same = ItemTypeUtil::IsStackable(one->item->type) ? FindRecord(items, &ItemSchema::type, one->item->type) : nullptr;
        // Adds to a copy made earlier in this loop, so the counts in the given list stay as they
        // are.
        if (same) same->count = Saturated(int64_t(same->count) + one->item->count);
        else items.push_back(Clone(one->item));
    }
    return items;
}

// An entry whose op is Nothing is neither among the costs nor among the rewards.
GameResources Util::GetCosts(const GameResources& resources) { return Where(resources, Op::Cost); }
GameResources Util::GetRewards(const GameResources& resources) { return Where(resources, Op::Reward); }
int32_t Util::GetTotalPointCost(const GameResources& resources, GameResourceType type) {
    return Saturated(Total(resources, Op::Cost, type));
}
int32_t Util::GetTotalPointReward(const GameResources& resources, GameResourceType type) {
    return Saturated(Total(resources, Op::Reward, type));
}
List<int32_t> Util::GetPointCosts(const GameResources& resources, GameResourceType type) { return Points(resources, Op::Cost, type); }
List<int32_t> Util::GetPointRewards(const GameResources& resources, GameResourceType type) { return Points(resources, Op::Reward, type); }
List<Ptr<ItemSchema>> Util::GetItemCosts(const GameResources& resources) { return Items(resources, Op::Cost); }
List<Ptr<ItemSchema>> Util::GetItemRewards(const GameResources& resources) { return Items(resources, Op::Reward); }
// Unlike GetItemCosts this gives the entries themselves, with stacks of one type not added up.
GameResources Util::GetItemCostsToGameResource(const GameResources& resources) { return Where(resources, Op::Cost, Item); }
GameResources Util::GetGotchaCosts(const GameResources& resources) { return Where(resources, Op::Cost, Gotcha); }
GameResources Util::GetGotchaRewards(const GameResources& resources) { return Where(resources, Op::Reward, Gotcha); }

// Keeps the order in which each kind first appears. Entries without effect or without their
// content are left out.
GameResources Util::MergeGameResources(const GameResources& resources) {
    GameResources merged = Empty;
    for (const auto& one : resources) {
        if (!one || one->op == int32_t(Op::Nothing)) continue;
        // A cost and a reward of one type are never set off against each other: both stay in the
        // list.
        const auto like = [&](const GameResourceData& other) { return other.type == one->type && other.op == one->op; };
        if (IsPointType(one->type)) {
            // The race must match too, so that cards of two heroes aren't added together.
            const auto same = FirstRecord(
                merged, [&](const GameResourceData& other) { return like(other) && other.chessActorCardRace == one->chessActorCardRace; });
            if (same) {
                // `same` is a copy that was put into the merged list before, not an entry of the
                // caller's.
                same->point = Saturated(int64_t(same->point) + one->point);
                continue;
            }
        }
        switch (GameResourceType(one->type)) {
            case Actor:
                if (!one->actor) continue;
                break;
            case Item: {
                // Dropping these here is also what lets the search below read other.item without a
                // check: no item entry in the merged list lacks one.
                if (!one->item) continue;
                if (!ItemTypeUtil::IsStackable(one->item->type)) break;
                const auto same =
                    FirstRecord(merged, [&](const GameResourceData& other) { return like(other) && other.item->type == one->item->type; });
                if (!same) break;
                // Needs Clone to have copied the item along with its entry, or the caller's stack
                // would grow.
                same->item->count = Saturated(int64_t(same->item->count) + one->item->count);
                continue;
            }
            case GuildSquare:
                // For the guild's three kinds 0 means that nothing is named, so the entry goes.
                if (one->guildSquare == 0) continue;
                break;
            case GuildMark:
                if (one->guildMark == 0) continue;
                break;
            case GuildOrnament:
                if (one->guildOrnament == 0) continue;
                break;
            // Whatever has no rule of its own, a gacha for example, is copied one by one and never
            // merged.
            default:
                break;
        }
        merged.push_back(Clone(one));
    }
    return merged;
}

GameResources Util::GetMultipliedResources(const GameResources& resources, int32_t factor) {
    GameResources multiplied = Empty;
    for (const auto& one : resources) {
        if (!one) continue;
        const auto copy = Clone(one);
        // The product is made in 64 bits and clamped. Entries with neither points nor an item,
        // such as a hero or a gacha, are copied once whatever the factor.
        if (IsPointType(copy->type)) copy->point = Saturated(int64_t(copy->point) * factor);
        if (copy->item) copy->item->count = Saturated(int64_t(copy->item->count) * factor);
        multiplied.push_back(copy);
        // An ornament has no amount: several are several.
        for (int32_t more = 1; copy->type == int32_t(GuildOrnament) && more < factor; ++more) multiplied.push_back(Clone(one));
    }
    return multiplied;
}

// The item count with its sign: a cost of 4 taken 3 times gives -12, a reward +12. Entries without
// an item give 0.
int32_t Util::ChangedAmount(const GameResourceData& resource, int32_t times) {
    if (!resource.item || resource.op == int32_t(Op::Nothing)) return 0;
    return Saturated(int64_t(resource.item->count) * times * (resource.op == int32_t(Op::Cost) ? -1 : 1));
}

// ---- what an account can pay ----

GameResources Util::GetRequiredCosts(const GameResources& costs, const TeamSchema& team, int64_t serverTick) {
    GameResources lacking = Empty;
    // Adds what is missing and not the whole price: a cost of 100 with 30 held is reported as 70.
    // Rewards in the same list don't help to pay.
    const auto check = [&](GameResourceType type, int64_t held) {
        const int64_t total = Total(costs, Op::Cost, type);
        if (total > held) lacking.push_back(MakePointCost(type, Saturated(total - held)));
    };
    for (const Purse& purse : Purses) {
        // Energy is taken as it stands at `serverTick`; the other purses are read as they are
        // stored.
        check(purse.type, purse.type == Energy ? team.GetCurEnergy(serverTick) : team.*purse.amount);
        // GCoin lies with the guild and has no purse, so it is checked here, right after
        // GuildCoin. Without a guild 0 is held.
        if (purse.type == GuildCoin && Total(costs, Op::Cost, GCoin) >= 1) check(GCoin, team.guild ? team.guild->gcoin : 0);
    }

    // Stacks have been added up by now. Two costs of 3 against 4 held are compared as 6 and lack
    // 2; one by one, both would pass.
    for (const auto& cost : GetItemCosts(costs)) {
        const auto held = team.FindItemByItemType(cost->type);
        const int64_t missing = int64_t(cost->count) - (held ? held->count : 0);
        if (missing >= 1) lacking.push_back(MakeMaterialCost(cost->type, Saturated(missing)));
    }

    GameResources cards = Empty;  // a hero's cards are asked for together
    for (const auto& one : Where(costs, Op::Cost, ChessActorCard)) {
        const auto same = FindRecord(cards, &GameResourceData::chessActorCardRace, one->chessActorCardRace);
        // Adds to the copy, so the given costs keep their points.
        if (same) same->point = Saturated(int64_t(same->point) + one->point);
        else cards.push_back(Clone(one));
    }
    for (const auto& card : cards) {
        const auto actor = team.FindChessActorByRaceType(card->chessActorCardRace);
        // A hero the team doesn't have counts as one with 0 cards.
        const int64_t missing = int64_t(card->point) - (actor ? actor->cardNum : 0);
        if (missing > 0) lacking.push_back(MakePointCost(ChessActorCard, Saturated(missing), card->chessActorCardRace));
    }

    // The caller must not pass a gacha as a cost. This is thrown even if everything else could be
    // paid, and also reaches those who come through GetNotAppliableGameResources.
    if (!GetGotchaCosts(costs).empty()) throw std::logic_error("a gacha is no cost");
    return lacking;
}

static GameResources OneElement(const Ptr<GameResourceData>& one) { return {one}; }
// Null says that there is nothing to complain about.
static Ptr<GameResourceData> First(const GameResources& resources) { return resources.empty() ? nullptr : resources.front(); }

// Also null for a null cost, since the list functions pass over null entries.
Ptr<GameResourceData> Util::GetRequiredCost(const Ptr<GameResourceData>& cost, const TeamSchema& team, int64_t serverTick) {
    return First(GetRequiredCosts(OneElement(cost), team, serverTick));
}

// ---- what it can hold ----

/// What is given away leaves its place to what comes of it.
static int64_t CountPiecesGiven(const GameResources& resources, int32_t bag) {
    // Counts pieces that don't stack and belong in this bag. A stack is left out, as paying from
    // it need not free its place.
    int64_t count = 0;
    for (const auto& item : Util::GetItemCosts(resources))
        if (!ItemTypeUtil::IsStackable(item->type) && ItemRows().GetBagIdByItemType(item->type) == bag) count += item->count;
    return count;
}

GameResources Util::GetOverflowRewards(const GameResources& rewards, const TeamSchema& team) {
    const TeamBalanceData* teams = BalanceManager::GetTeamBalanceData();
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    GameResources overflow = Empty;
    // Without the tables no limit is known, so nothing is reported.
    if (!teams || !items) return overflow;

    GameResources expanded = Empty;
    for (const auto& one : rewards) {
        if (!one) continue;
        if (one->type != int32_t(Gotcha)) {
            expanded.push_back(one);
            continue;
        }
        // What a gacha will give isn't drawn yet, so it is replaced by what GetMaxGotchaResources
        // lists for it, and that is checked in its place.
        const GameResources most = RewardSources::current->GetMaxGotchaResources(one->gotchaId);
        expanded.insert(expanded.end(), most.begin(), most.end());
    }
    // Merging first makes rewards of one kind count together against the limit.
    const GameResources merged = MergeGameResources(expanded);

    List<int32_t> checked = Empty;
    for (const auto& one : merged) {
        // Costs are in the list only to be deducted, and GCoin isn't checked against a limit here.
        if (one->op != int32_t(Op::Reward) || !IsPointType(one->type) || one->type == int32_t(GCoin) || checked.Contains(one->type))
            continue;
        checked.push_back(one->type);
        const auto type = GameResourceType(one->type);
        const int64_t held = team.GetGameResourcePoint(type);
        // What is paid in the same list is deducted before the limit is looked at.
        const int64_t after = held + Total(merged, Op::Reward, type) - Total(merged, Op::Cost, type);
        const int64_t cap = teams->GetMaxGameResourcePointAmount(type);
        // Someone below the cap may go over it once: with a cap of 100, 90 held and 50 more pass,
        // but 100 held and 1 more don't. Leaving the range of int32_t is too much in any case.
        if (after > INT32_MAX || after < INT32_MIN || (held >= cap && after > cap)) overflow.push_back(one);
    }

    for (const auto& item : GetItemRewards(merged)) {
        if (item->type == ItemTypeUtil::ActorCard_Wildcard) continue;  // whose card it will be isn't known yet: it has no row
        const int32_t bag = items->GetBagIdByItemType(item->type);
        const int32_t size = team.GetBagSize(bag);
        // A size of -1 means a bag without limit, whose content needn't be counted. Otherwise the
        // pieces given away are deducted first.
        const int64_t content = size == -1 ? 0 : team.CountItemByBagId(bag) - CountPiecesGiven(merged, bag);
        // As with points, a bag that still has a place may be overfilled: with a size of 50 and 50
        // held, giving 2 leaves 48, and 3 new ones pass.
        const bool isBagFull = size != -1 && content >= size && content + item->count > size;
        // The limit of a stack is strict: with at most 99 and 98 held, 2 more are too many,
        // although there was room for one.
        if (isBagFull || (ItemTypeUtil::IsStackable(item->type) &&
                          int64_t(team.CountItemByItemType(item->type)) + item->count > items->GetMaxStackableCnt(item->type)))
            overflow.push_back(MakeItemReward(item));
    }
    return overflow;
}

GameResources Util::GetNotAppliableGameResources(const GameResources& resources, const TeamSchema& team, int64_t serverTick) {
    GameResources wrong = GetRequiredCosts(GetCosts(resources), team, serverTick);
    GameResources changes = GetRewards(resources);
    // Item costs go along with the rewards because the pieces paid make room in the bags.
    const GameResources given = GetItemCostsToGameResource(resources);
    changes.insert(changes.end(), given.begin(), given.end());
    // What is lacking stands before what is too much, so the variant for one entry names a missing
    // cost first.
    const GameResources overflow = GetOverflowRewards(changes, team);
    wrong.insert(wrong.end(), overflow.begin(), overflow.end());
    return wrong;
}
Ptr<GameResourceData> Util::GetNotAppliableGameResource(const Ptr<GameResourceData>& resource, const TeamSchema& team, int64_t serverTick) {
    return First(GetNotAppliableGameResources(OneElement(resource), team, serverTick));
}

}  // namespace game
