/*
 * Applies a list of costs and rewards to an account in memory, and rebuilds the rewards of draws
 * from the seed they came from. Applying has two passes over the same list: a dry run counts the
 * new heroes and items and looks for entries that can't be followed, then the booking changes the
 * team entry by entry, taking the prepared ids in list order. Both passes must judge each entry
 * alike, or the ids would run out. The parameter for an application is made with that same count,
 * so it fits a team whose heroes and items haven't changed in between. Whether the team can afford
 * the costs isn't asked here.
 */
#include "account/economy/GameRequestUtil.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/AccountEvents.h"
#include "account/economy/RewardMaker.h"
#include "account/economy/RewardSources.h"
#include "account/guild/GuildApi.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/inn/InnDeals.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/ExpRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"

namespace game {

using enum GameResourceType;

namespace {

bool IsReward(const GameResourceData& data) { return data.op == int32_t(GameResourceOpType::Reward); }
// A reward counts up, a cost down, and any other op gives 0. The result has 64 bits so that the
// negation can't overflow.
int64_t Signed(const GameResourceData& data, int32_t amount) {
    return IsReward(data) ? amount : data.op == int32_t(GameResourceOpType::Cost) ? -int64_t(amount) : 0;
}

/// The cards that a second hero of a race turns into; 0 when the data have none for it.
int32_t CardsForDuplicate(int32_t raceType) {
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const RaceData* race = RowOf::Race(raceType);
    const ActorUnlockData* unlock = race ? actors->GetActorUnlockData(race->grade) : nullptr;
    // The amount hangs on the grade of the race. It is 0 as well when the card has no item row, so
    // that no stack of an unknown type is ever made from a repeated hero.
    return unlock && items && items->FindItemData(ItemTypeUtil::ToActorCardType(raceType)) ? unlock->exchangeAmount : 0;
}

/// Whether the rules know such a hero. Each of his grades counts for achievements, so an endless one would never end.
bool IsPossible(const ActorSchema& actor) {
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    // Without hero data the awakening level goes unchecked, but the grade is still held to its
    // maximum.
    return actor.grade <= ActorBalanceData::GetActorMaxGrade() && (!actors || actor.awkLevel <= actors->maxAwakeningLevel);
}

/// How many heroes and items a list will make, each of which needs an id of the server's.
struct NewRecords {
    size_t actors = 0, items = 0;
    const char* fault = nullptr;  // why the list can't be applied at all

    // Plays the list through without touching the team. Order matters: an entry is judged by what
    // the earlier ones would have left, just as it will be when the list is applied.
    NewRecords(const GameResources& datas, const TeamSchema& team) {
        struct Stack {
            bool isHeld;
            int64_t count;
        };
        Dict<int32_t, Stack> stacks;  // as they will be while the list is applied
        // Mirrors Booking::ChangeStack: whatever decides there whether a stack is made, kept or
        // removed must decide the same here.
        const auto change = [&](int32_t type, int64_t amount) {
            // The team is asked once for each type; from then on the simulated stack is what
            // counts.
            if (!stacks.Contains(type)) {
                const auto held = FindRecord(team.items, &ItemSchema::type, type);
                stacks.Add(type, {held != nullptr, held ? held->count : 0});
            }
            Stack& stack = stacks[type];
            // Taking from a stack that isn't there changes nothing and needs no id.
            if (amount == 0 || (!stack.isHeld && amount < 0)) return;
            if (!stack.isHeld) ++items;
            // A stack that runs empty is gone, so a later gain needs a new id. With 5 held, a cost
            // of 5 and then a reward of 3 leave {false, 0} and then count one new item.
            stack = {stack.count + amount >= 1, std::max<int64_t>(0, stack.count + amount)};
        };
        List<int32_t> newRaces;
        for (const auto& data : datas) {
            if (!data) continue;
            // The booking adds a costume without looking at the op, so anything but a reward has
            // to be refused before it starts.
            if (data->type == int32_t(Costume) && !IsReward(*data)) fault = "a costume can't be paid";
            if (data->type == int32_t(Actor) && IsReward(*data) && data->actor) {
                if (!IsPossible(*data->actor)) fault = "no hero has such grades";
                const int32_t race = data->actor->race;
                // A race given twice in one list is new only the first time. The second one finds
                // it in newRaces and turns into cards, as it will once the first hero has joined
                // the team.
                if (!team.FindOwnActorByRaceType(race) && !newRaces.Contains(race)) {
                    newRaces.push_back(race);
                    ++actors;
                } else if (const int32_t cards = CardsForDuplicate(race)) {
                    change(ItemTypeUtil::ToActorCardType(race), cards);
                }
            }
            if (data->type == int32_t(Item) && data->item) {
                // Pieces that don't stack need one id per entry, whatever their count; taking one
                // away needs none.
                if (ItemTypeUtil::IsStackable(data->item->type)) change(data->item->type, Signed(*data, data->item->count));
                else if (IsReward(*data) && data->item->count != 0) ++items;
            }
        }
    }
};

// The sum is made in 64 bits and then clamped, so a full purse stays at the limit instead of
// wrapping round.
void AddTo(int32_t& points, int64_t amount) { points = Saturated(points + amount); }

/// Two gains of one kind are shown as one.
void Merge(GameResourceApplyExpResult& shown, const GameResourceApplyExpResult& gain) {
    // An empty _id marks a result that nothing was written to yet; the first gain is taken over
    // whole.
    if (shown._id.empty()) {
        shown = gain;
        return;
    }
    // The old level and experience stay those of the first gain. Level 3 to 4 and then 4 to 6 are
    // shown as 3 to 6, with both amounts added up.
    shown.newLevel = gain.newLevel;
    shown.newExp = gain.newExp;
    AddTo(shown.incExp, gain.incExp);
}
// For lists the _id decides what belongs together, so a hero who learns from two entries has one
// line.
void Merge(List<GameResourceApplyExpResult>& shown, const GameResourceApplyExpResult& gain) {
    for (auto& known : shown) {
        if (known._id != gain._id) continue;
        Merge(known, gain);
        return;
    }
    shown.push_back(gain);
}

/// One application of a list, entry by entry.
class Booking {
public:
    Booking(AnalyticsActionType actionType, TeamSchema& team, int64_t timestamp, const GameResourceApplyParam* param)
        : actionType(actionType), team(team), timestamp(timestamp), param(param) {
        // The accounts are compared by address: a copy of the signed-in team counts as another
        // one. Team() comes last, after the checks that there is a session with a cache.
        isSignedIn = Session::HasInstance() && Session::Instance().TeamCache() && &Team() == &team;
    }

    // The parameter holds the energy afterwards, not a difference, so this may run once for a
    // whole list. A negative newEnergy means that nothing changes, and then no use is counted
    // either.
    void ApplyEnergy() {
        if (!param || param->newEnergy < 0) return;
        team.energy = param->newEnergy;
        team.lastEnergyTime = param->newLastEnergyTime;
        if (param->usedEnergy < 1) return;
        steps.push_back({AchievementType::UsedEnergyCount, 0, param->usedEnergy});
    }

    void Apply(const GameResourceData& data, const List<String>& actorIds, const List<String>& itemIds);

    // Call it once, after the last entry: until then the result has no achievement steps. Guild
    // steps arise only where team.guild was found, which is why it is dereferenced here without a
    // check.
    void Finish() {
        result.achievementSteps = std::move(steps);
        if (!guildSteps.empty()) AccountEvents::GuildAchievementsProgressed(*team.guild, guildSteps, timestamp);
    }

    GameResourceApplyResult result;
    // To be set before the first entry is applied, since heroes are announced while they are
    // booked.
    bool pushActorReward = false, pushActorCardReward = false;

private:
    // Level and experience are references into the account, so the call itself writes the gain.
    // Without a table they stay, but the result still names the amount.
    GameResourceApplyExpResult Raise(const String& id, int32_t& level, int32_t& exp, const Ptr<ExpTableData>& table, int32_t maxLevel,
                                     int32_t amount);
    void ApplyTeamExp(int32_t amount);
    void ApplyActor(const GameResourceData& data);
    void ApplyItem(const GameResourceData& data);
    /// The stack after the change; null when nothing is left or nothing came.
    Ptr<ItemSchema> ChangeStack(const Ptr<ItemSchema>& kind, int64_t amount);
    // Takes the next prepared id; call it only for records that the dry run has counted.
    Ptr<ItemSchema> AddCopy(const ItemSchema& item);
    void NoteObtained(const Ptr<ItemSchema>& item, int32_t type, int32_t amount);

    AnalyticsActionType actionType;
    TeamSchema& team;
    int64_t timestamp;
    const GameResourceApplyParam* param;
    // Places in the parameter's two id lists. They are raised without a bounds check, because the
    // counts were compared before the booking began.
    size_t nextActorId = 0, nextItemId = 0;
    bool isSignedIn;  // others have nothing remembered beside them
    // The first list goes back to the caller in the result, the second is handed to AccountEvents
    // by Finish.
    List<AchievementStep> steps, guildSteps;
};

GameResourceApplyExpResult Booking::Raise(const String& id, int32_t& level, int32_t& exp, const Ptr<ExpTableData>& table, int32_t maxLevel,
                                          int32_t amount) {
    GameResourceApplyExpResult change{id, level, exp, level, exp, amount};
    if (table) {
        // The old values are already in the change, so level and exp can be overwritten now.
        const auto raised = table->CalcNewLevelAndExp(level, maxLevel, exp, amount);
        change.newLevel = level = raised.level;
        change.newExp = exp = raised.exp;
    }
    return change;
}

void Booking::ApplyTeamExp(int32_t amount) {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    if (!data) return;
    const auto change = Raise(team._id, team.level, team.exp, data->expTableData, data->maxLevel, amount);
    Merge(result.teamExp, change);
    // What follows is for a real rise only; experience within a level has been booked and shown by
    // now.
    if (change.newLevel <= change.oldLevel) return;
    steps.push_back({AchievementType::TeamLevel, 0, change.newLevel});
    AccountEvents::TeamLevelChanged(team, change.oldLevel, change.newLevel);
}

void Booking::Apply(const GameResourceData& data, const List<String>& actorIds, const List<String>& itemIds) {
    // The signed amount of entries that count in points. Heroes and items don't use it: they have
    // their own amounts.
    const int32_t amount = Saturated(Signed(data, data.point));
    const auto type = GameResourceType(data.type);
    const TeamBalanceData* teamData = BalanceManager::GetTeamBalanceData();
    const ActorBalanceData* actorData = BalanceManager::GetActorBalanceData();
    switch (type) {
        // Experience is never taken away: a cost gives a negative amount and falls out at the
        // check, here and in the other kinds of experience.
        case TeamExp:
            if (amount >= 1) ApplyTeamExp(amount);
            break;
        case HeroExp:
            if (amount < 1 || !actorData) break;
            // Each hero named gets the whole amount; it isn't shared out among them.
            for (const auto& actor : team.FindActorsByActorIds(actorIds)) {
                const auto change = Raise(actor->_id, actor->level, actor->exp, actorData->expTableData, actor->MaxLevel(), amount);
                Merge(result.heroExps, change);
                if (change.newLevel > change.oldLevel) steps.push_back({AchievementType::ActorLevel, actor->race, change.newLevel});
            }
            break;
        case ActorEnchantExp:
            if (amount < 1 || !actorData) break;
            // Table and highest level depend on the hero's grade. A hero whose grade has no
            // enchant data is passed over.
            for (const auto& actor : team.FindActorsByActorIds(actorIds))
                if (const ActorEnchantData* enchant = actorData->GetEnchantData(actor->grade))
                    Merge(result.actorEnchantExps,
                          Raise(actor->_id, actor->encLevel, actor->encExp, enchant->expTable, enchant->maxEnchantLevel, amount));
            break;
        case ItemExp:
            if (amount < 1 || !BalanceManager::GetItemBalanceData()) break;
            for (const String& id : itemIds) {
                const auto item = team.FindItemById(id);
                if (!item) continue;
                const auto raised =
                    ItemRows().CalcNewItemLevelAndExp(item->type, item->grade, item->rarity, item->level, item->exp, amount);
                // Has to come before the two assignments, as it reads the item's level and
                // experience as the old ones.
                Merge(result.itemExps, {id, item->level, item->exp, raised.level, raised.exp, amount});
                item->level = raised.level;
                item->exp = raised.exp;
            }
            break;
        case HunterExp:
            if (const ArenaBalanceData* arena = BalanceManager::GetArenaBalanceData(); arena && amount >= 1) {
                const auto raid = team.GetRaid();
                // The team's id stands in for an id of its own. It must not be empty, or Merge
                // would take the result for an unused one and overwrite it with the next gain.
                Merge(result.hunterExp,
                      Raise(team._id, raid->hunterLv, raid->hunterExp, arena->hunterLvExpTable, arena->maxHunterLv, amount));
            }
            break;
        case CookExp:
            if (amount >= 1 && teamData)
                Merge(result.cookExp,
                      Raise(team._id, team.cookLevel, team.cookExp, teamData->cookExpTableData, teamData->maxCookLevel, amount));
            break;
        case AlcExp:
            if (amount >= 1 && teamData)
                Merge(result.alcExp, Raise(team._id, team.alcLevel, team.alcExp, teamData->alcExpTableData, teamData->maxAlcLevel, amount));
            break;
        case GuildExp:
            if (amount >= 1 && team.guild) {
                // The guild's level is worked out from its accumulated experience, so it is taken
                // before and after the sum changes. A gain over several levels makes one step,
                // with the last level.
                const int32_t before = GuildApi::GetGuildLevel(team.guild->accumExp);
                team.guild->accumExp += amount;
                const int32_t after = GuildApi::GetGuildLevel(team.guild->accumExp);
                if (after > before) guildSteps.push_back({AchievementType::GuildLevel, 0, after});
            }
            break;

        case Gold:
        case Crystal:
            AddTo(*team.PointField(type), amount);
            // Spending counts as a positive number: a cost of 300 arrives as -300 and makes a step
            // of 300. It is negated in 64 bits because the lowest int32_t has no positive
            // counterpart.
            if (amount < 0)
                steps.push_back(
                    {type == Gold ? AchievementType::UsedGoldCount : AchievementType::UsedCrystalCount, 0, Saturated(-int64_t(amount))});
            // Tells the amount of the entry, even if the purse was clamped and moved by less.
            if (amount != 0) AccountEvents::PointChanged(team, actionType, type, amount);
            break;
        case ChessFreeCoin:
        case ChessPaidCoin:
            AddTo(*team.PointField(type), amount);
            if (amount < 0)
                steps.push_back({type == ChessFreeCoin ? AchievementType::UsedChessFreeCoinCount : AchievementType::UsedChessPaidCoinCount,
                                 0, Saturated(-int64_t(amount))});
            break;
        case GCoin:
            // These coins belong to the guild; without one the entry has no effect.
            if (team.guild) team.guild->gcoin += amount;
            break;
        case ChessActorCard:
            // Race 0 names no hero, so there is nobody to give the cards to.
            if (data.chessActorCardRace == 0) break;
            if (const auto actor = team.FindChessActorByRaceType(data.chessActorCardRace)) AddTo(actor->cardNum, amount);
            else team.AddNewChessActor(data.chessActorCardRace, data.chessActorLevel, amount);
            break;

        case Actor:
            // A hero can't be paid with: such a cost is passed over, and the dry run counts no id
            // for it.
            if (IsReward(data) && data.actor) ApplyActor(data);
            break;
        case Item:
            if (data.item) ApplyItem(data);
            break;
        case Costume:
            // Costumes are kept as a set; one that is already owned changes nothing.
            if (!team.costumes.Contains(data.raceAndCostume)) team.costumes.push_back(data.raceAndCostume);
            break;
        case GuildSquare:
            if (team.guild) GuildApi::AddToSetGuildSquare(*team.guild, data.guildSquare, timestamp);
            break;
        case GuildMark:
            if (team.guild) GuildApi::AddToSetGuildMark(*team.guild, data.guildMark, timestamp);
            break;
        case GuildOrnament:
            if (team.guild) GuildApi::IncGuildOrnament(*team.guild, data.guildOrnament, timestamp);
            break;
        // Needs a case of its own: the default would add the amount to any field PointField finds
        // for it, on top of the total that ApplyEnergy has set.
        case Energy:
            break;  // comes with the parameter
        default:
            if (int32_t* purse = team.PointField(type)) AddTo(*purse, amount);  // scores and previews change nothing
    }
}

// A race the team already has is turned into cards; otherwise a new hero joins under the next
// prepared id.
void Booking::ApplyActor(const GameResourceData& data) {
    const int32_t race = data.actor->race;
    if (team.FindOwnActorByRaceType(race)) {
        const int32_t cards = CardsForDuplicate(race);
        const int32_t cardType = ItemTypeUtil::ToActorCardType(race);
        const Ptr<ItemSchema> card = cards ? ItemSchemaUtil::CreateMaterial(cardType, cards) : nullptr;
        // With no cards for this race the repeated hero leaves no trace: no stack, no step, no
        // event.
        if (!card) return;
        ChangeStack(card, cards);
        steps.push_back({AchievementType::GainedItemCount, cardType, cards});
        // The card in the last place tells a repeated hero from a new one, for whom it is null.
        if (pushActorCardReward) AccountEvents::HeroRewarded(team, data.actor, card);
        return;
    }
    // The entry's own hero stays as it was, without id or team, since the list belongs to the
    // caller.
    const Ptr<ActorSchema> actor = data.actor->Clone();
    // param can't be null here: without it zero ids are on hand, and a list with a new hero is
    // refused.
    actor->_id = param->addedActorIds[nextActorId++];
    actor->teamId = team._id;
    ActorSchemaUtil::SetDefaultAwkSkills(race, actor->awkLevel, actor->awkSkills);
    team.AddActor(actor);
    InnDeals::Destroy(team, race);  // whoever travels with the company is no guest of the inn any more

    // A hero counts for every grade up to his own: one of grade 3 makes steps for 1, 2 and 3.
    // Awakening levels below do the same, but begin at 0.
    for (int32_t grade = 1; grade <= actor->grade; ++grade) steps.push_back({AchievementType::TotalActorGradeCount, grade, 1});
    steps.push_back({AchievementType::ActorGrade, race, actor->grade});
    steps.push_back({AchievementType::ActorLevel, race, actor->level});
    steps.push_back({AchievementType::ActorAwakeningLevel, race, actor->awkLevel});
    for (int32_t level = 0; level <= actor->awkLevel; ++level) steps.push_back({AchievementType::TotalActorAwakeningLevelCount, level, 1});
    if (pushActorReward) AccountEvents::HeroRewarded(team, actor, nullptr);
    // Counted after the hero was added, so the number before is one less.
    const int32_t count = team.GetOwnActorCount();
    AccountEvents::HeroCountChanged(team, count - 1, count);
}

// The id, the team and the rarity are settled before the item joins the team. Its count is the one
// the given item has.
Ptr<ItemSchema> Booking::AddCopy(const ItemSchema& item) {
    const Ptr<ItemSchema> copy = Clone(item);
    copy->_id = param->addedItemIds[nextItemId++];
    copy->teamId = team._id;
    copy->SettleRarity();
    team.AddItem(copy);
    return copy;
}

// There is one stack for each type, found by type and not by id. When a new one is made its count
// comes from `kind`, so a positive `amount` must equal kind->count, as it does in both callers.
Ptr<ItemSchema> Booking::ChangeStack(const Ptr<ItemSchema>& kind, int64_t amount) {
    const Ptr<ItemSchema> stack = FindRecord(team.items, &ItemSchema::type, kind->type);
    if (!stack) return amount > 0 ? AddCopy(*kind) : nullptr;
    stack->count = Saturated(stack->count + amount);
    // A stack is removed as soon as it falls below 1, also when more was taken than it held: 5
    // less 8 is -3, and it goes.
    if (stack->count >= 1) return stack;
    team.RemoveItemById(stack->_id);
    return nullptr;
}

void Booking::ApplyItem(const GameResourceData& data) {
    const int32_t type = data.item->type;
    const int64_t amount = Signed(data, data.item->count);
    if (amount == 0) return;
    Ptr<ItemSchema> held;
    if (ItemTypeUtil::IsStackable(type)) {
        held = ChangeStack(data.item, amount);
    } else if (amount > 0) {
        held = AddCopy(*data.item);
    } else if (const Ptr<ItemSchema> gone = team.FindItemById(data.item->_id)) {
        // The wearer's presets are cleared while the item can still be found; otherwise they would
        // go on naming an id that no longer exists.
        if (const Ptr<ActorSchema> wearer = team.FindActor(gone->actorId)) ActorSchemaUtil::RemoveFromAllPresets(*wearer, gone->_id);
        team.RemoveItemById(gone->_id);
    }
    // The cache takes the new total and not the change, and 0 when the stack is gone.
    if (isSignedIn && ItemTypeUtil::IsEventShopCost(type))
        Session::Instance().TeamCache()->SetCachedEventShopCostCount(type, held ? held->count : 0);
    if (amount > 0) NoteObtained(held, type, Saturated(amount));
}

void Booking::NoteObtained(const Ptr<ItemSchema>& item, int32_t type, int32_t amount) {
    // The step counts what came in, not what the stack holds now.
    steps.push_back({AchievementType::GainedItemCount, type, amount});
    if (item) AccountEvents::ItemObtained(team, item);
    // What follows is remembered for the account that is signed in, so other teams stop here.
    if (!isSignedIn) return;
    if (ItemTypeUtil::IsStackable(type) && item && item->CachedItemData())
        Session::Instance().TeamSaveData()->SaveLatestStackableItemChecked(type, false);
    if (ItemTypeUtil::IsCollectable(type)) Session::Instance().TeamCache()->AddEquipCollection(type);
}

}  // namespace

namespace GameRequest {

GameResourceApplyResult GameRequestUtil::ApplyGameResources(AnalyticsActionType actionType, const GameResources& datas, TeamSchema& team,
                                                            int64_t timestamp, const List<String>& actorIds, const List<String>& itemIds,
                                                            const GameResourceApplyParam* applyParam, bool pushActorReward,
                                                            bool pushActorCardReward) {
    // Runs before anything is changed, which is what makes the refusal below leave the team as it
    // was.
    const NewRecords needed(datas, team);
    const size_t actorIdCount = applyParam ? applyParam->addedActorIds.size() : 0,
                 itemIdCount = applyParam ? applyParam->addedItemIds.size() : 0;
    Booking booking(actionType, team, timestamp, applyParam);
    // Spare ids do no harm; too few of either kind refuse the whole list.
    if (needed.fault || needed.actors > actorIdCount || needed.items > itemIdCount) {
        LogError("costs and rewards can't be applied: " +
                 (needed.fault
                      ? std::string(needed.fault)
                      : std::to_string(needed.actors) + " heroes and " + std::to_string(needed.items) + " items are new, ids came for " +
                            std::to_string(actorIdCount) + " and " + std::to_string(itemIdCount)));
        booking.result.isApplied = false;
        return booking.result;
    }
    booking.pushActorReward = pushActorReward;
    booking.pushActorCardReward = pushActorCardReward;
    // Energy is set before the entries, so whoever hears of a new team level during the loop
    // already sees the new energy.
    booking.ApplyEnergy();
    for (const auto& data : datas) {
        if (!data) continue;
        booking.Apply(*data, actorIds, itemIds);
        AccountChanges::Note(team, data->item ? AccountPart::Things : data->actor ? AccountPart::Heroes : AccountPart::Points);
    }
    // Experience entries carry neither hero nor item and are noted as points, so those who
    // received it are noted by the id lists.
    if (!actorIds.empty()) AccountChanges::Note(team, AccountPart::Heroes);
    if (!itemIds.empty()) AccountChanges::Note(team, AccountPart::Things);
    booking.Finish();
    return booking.result;
}

// ---- what was drawn, from the seed ----

List<GameResources> GameRequestUtil::MakeGotchaRewardsList(const GameResources& resources, int32_t startRandSeed,
                                                           const List<int32_t>* raceTypes, const List<int32_t>* heroCandidates) {
    List<GameResources> draws = Empty;
    // Seeds are counted up unsigned, so that going past the highest int32_t is defined. From a
    // start of 41 the first gacha draws with 42 and the second with 43.
    uint32_t seed = uint32_t(startRandSeed) + 1;
    for (const auto& data : resources) {
        // An entry that is skipped uses up no seed; raising it here would shift every later draw.
        if (!data || data->type != int32_t(Gotcha) || !RewardSources::current->HasGotcha(data->gotchaId)) continue;
        MersenneTwister random{int32_t(seed++)};
        const auto drawn = RewardSources::current->SelectGotcha(random, data->gotchaId, heroCandidates);
        // Goes on with the generator as the selection left it. Both calls must keep this order and
        // share it, or the same seed would give other rewards.
        draws.push_back(RewardMaker::MakeGameResourcesFromAllRewardGenDatas(drawn, raceTypes, random, true, "0"));
    }
    return draws;
}

List<GameResources> GameRequestUtil::MakeChessActorGotchaRewardsList(const GameResources& resources, int32_t startRandSeed,
                                                                     const List<Ptr<ChessActorSchema>>& chessActors) {
    List<GameResources> draws = Empty;
    uint32_t seed = uint32_t(startRandSeed) + 1;
    List<Ptr<ChessActorSchema>> actors = Empty;
    // Draws work on copies: what one of them changes in these heroes is seen by the next, but not
    // by the caller.
    for (const auto& actor : chessActors) actors.push_back(Clone(actor));
    for (const auto& data : resources) {
        if (!data || data->type != int32_t(ChessActorGotcha) || !RewardSources::current->HasChessTicket(data->chessActorGotchaItemType))
            continue;
        // Seeds are dealt out as for the other gachas: one for each ticket that is really drawn.
        MersenneTwister random{int32_t(seed++)};
        draws.push_back(
            RewardSources::current->SelectChessTicket(random, data->chessActorGotchaItemType, data->chessActorGotchaItemCount, actors));
    }
    return draws;
}

GameResourceApplyParam GameRequestUtil::MakeApplyParam(const GameResources& resources, const TeamSchema& team, int64_t timestamp) {
    GameResourceApplyParam param;
    // The same count that an application checks against. If the team's heroes or stacks change
    // before the list is applied, the ids may no longer suffice.
    const NewRecords needed(resources, team);
    for (size_t i = 0; i < needed.actors; ++i) param.addedActorIds.push_back(Global::CreateObjectId());
    for (size_t i = 0; i < needed.items; ++i) param.addedItemIds.push_back(Global::CreateObjectId());

    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    if (!data || !data->expTableData) return param;
    const int32_t used = GameResourceDataUtil::GetTotalPointCost(resources, Energy);
    // The net change, while `used` stays the full cost: 10 paid and 3 given make a change of -7
    // and 10 used.
    const int32_t change = Saturated(int64_t(GameResourceDataUtil::GetTotalPointReward(resources, Energy)) - used);
    const int32_t exp = GameResourceDataUtil::GetTotalPointReward(resources, TeamExp);
    // Levels may have become cheaper since: who has enough for the next one reaches it with what he learns next, not by paying for a thing.
    const int32_t level = exp > 0 ? data->expTableData->CalcNewLevelAndExp(team.level, data->maxLevel, team.exp, exp).level : team.level;
    param.usedEnergy = used;
    // newEnergy is left untouched, as there is neither a change nor a new level to reckon with.
    if (change == 0 && level <= team.level) return param;
    const auto energy = data->CalcEnergy(team.level, level, team.energy, team.lastEnergyTime, timestamp, change, false);
    // Must not fall below 0, because ApplyEnergy reads a negative value as no change at all.
    param.newEnergy = std::max(0, energy.newEnergy);
    param.newLastEnergyTime = energy.newLastEnergyTime;
    return param;
}
GameResourceApplyParam GameRequestUtil::MakeMockApplyParam(const GameResources& resources) {
    return MakeApplyParam(resources, Team(), Now());
}

}  // namespace GameRequest
}  // namespace game
