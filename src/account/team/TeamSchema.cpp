/*
 * Answers questions about one account from the records it holds, and makes small changes to them
 * in memory. Most lookups walk a list of shared records by a key field and return the record
 * itself, so a write through the result changes the account. A missing record usually gives null,
 * zero or -1, but some getters create it on first use. Rules that depend on the balance tables
 * fall back to a fixed value when a table or row is absent. Time never comes from a clock here:
 * callers pass it as now, and it must be on the same scale as the stored times.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/hero/ActorPower.h"
#include "account/social/MailSchemaUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "core/Numbers.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/Purses.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "engine/base/Log.h"

// What screens and rules ask of an account, and its small changes.

namespace game {

// ---- heroes and squads ----

Ptr<ActorSchema> TeamSchema::FindActor(std::string_view uid) const {
    // The null id stands for "nobody", as GetAlchemySlotActorId returns it, so it is answered
    // before the list is searched.
    return uid == Global::NullObjectId ? nullptr : FindRecord(actors, &ActorSchema::_id, uid);
}
// Several heroes may share a race, and predefined ones count too. Use FindOwnActorByRaceType to
// leave those out, or FindActorsByRaceType to get the whole group.
Ptr<ActorSchema> TeamSchema::FindActorByRaceType(int32_t raceType) const { return FindRecord(actors, &ActorSchema::race, raceType); }
List<Ptr<ActorSchema>> TeamSchema::FindActorsByRaceType(int32_t raceType) const {
    List<Ptr<ActorSchema>> found = Empty;
    for (const auto& actor : actors)
        if (actor && actor->race == raceType) found.push_back(actor);
    return found;
}
// Keeps the order of the ids and repeats a hero whose id is repeated. Unknown ids are dropped, so
// the result can be shorter than the input and its indices need not match: ids A, X, B with X
// unknown give A, B.
List<Ptr<ActorSchema>> TeamSchema::FindActorsByActorIds(const List<String>& actorIds) const {
    List<Ptr<ActorSchema>> found = Empty;
    for (const String& id : actorIds)
        if (auto actor = FindActor(id)) found.push_back(std::move(actor));
    return found;
}
Ptr<ActorSchema> TeamSchema::FindOwnActorByRaceType(int32_t raceType) const {
    return FirstRecord(actors, [&](const ActorSchema& actor) { return actor.race == raceType && !Global::IsPredefinedActorId(actor._id); });
}
// Predefined heroes sit in the same list as the player's own, so the size of the list would be too
// high.
int32_t TeamSchema::GetOwnActorCount() const {
    int32_t count = 0;
    for (const auto& actor : actors) count += actor && !Global::IsPredefinedActorId(actor->_id);
    return count;
}
int32_t TeamSchema::GetPossibleMaxActorGradeByRaceType(int32_t raceType) const {
    const auto actor = FindActorByRaceType(raceType);
    return actor ? std::max(0, actor->grade) : 0;
}
void TeamSchema::AddActor(const Ptr<ActorSchema>& actor) { actors.push_back(actor); }
void TeamSchema::RemoveActorById(std::string_view actorId) { RemoveRecord(actors, &ActorSchema::_id, actorId); }

Ptr<SquadSchema> TeamSchema::GetSquad(int32_t idx) const { return FindRecord(squads, &SquadSchema::idx, idx); }
void TeamSchema::AddSquad(const Ptr<SquadSchema>& squad) { squads.push_back(squad); }
void TeamSchema::RemoveSquad(int32_t idx) { RemoveRecord(squads, &SquadSchema::idx, idx); }
// An empty string covers three cases alike: no such squad, no control slot in it, or a slot with
// an empty id.
String TeamSchema::FindControlActorId(int32_t squadIdx) const {
    const auto squad = GetSquad(squadIdx);
    const auto slot = squad ? squad->GetControlActor() : nullptr;
    return slot ? slot->actorId : String(Empty);
}
// The second defence squad is asked before the third, so it wins if both are active. The first is
// the fallback and is returned without checking that it exists or is active.
int32_t TeamSchema::GetCurrentFlagPvpDefSquadIdx() const {
    for (const int32_t idx : {SquadSchema::FlagPvpDef2SquadIdx, SquadSchema::FlagPvpDef3SquadIdx})
        if (const auto squad = GetSquad(idx); squad && squad->active) return idx;
    return SquadSchema::FlagPvpDef1SquadIdx;
}

// Adds up the power of the heroes found; unknown ids add nothing, and an id listed twice counts
// twice. The sum is kept in 64 bits and narrowed once at the end, so a large team can't wrap
// around on the way.
int32_t TeamSchema::CalcBattlePowerByActorIds(const List<String>& actorIds, int32_t equipPresetIdx,
                                              const Dict<String, List<int32_t>>* actorBuffOps) const {
    int64_t sum = 0;
    ActorPowerParam param;
    param.equipPresetIdx = equipPresetIdx;
    for (const String& id : actorIds) {
        const auto actor = FindActor(id);
        if (!actor) continue;
        const List<int32_t>* buffs = actorBuffOps ? actorBuffOps->Find(id) : nullptr;
        // The same param serves each hero in turn, so the buffs must be replaced even when this
        // hero has none. Otherwise he would be rated with those of the hero before him.
        param.extraBuffOps = buffs ? *buffs : List<int32_t>();
        sum += ActorPower::current->CalcActorBattlePower(*actor, param);
    }
    return Saturated(sum);
}

// Shared by the three squad sums below, which differ only in the two flags. An unknown squad has
// power 0.
static int32_t SquadPower(const TeamSchema& team, int32_t squadIdx, const Dict<String, List<int32_t>>* buffs, bool main, bool breakInto) {
    const auto squad = team.GetSquad(squadIdx);
    if (!squad) return 0;
    List<String> ids = Empty;
    if (main)
        for (const auto& slot : squad->slots)
            if (slot) ids.push_back(slot->actorId);
    if (breakInto) ids.insert(ids.end(), squad->breakIntoSlots.begin(), squad->breakIntoSlots.end());
    // Heroes are rated in the equipment preset that belongs to the type of squad, so the same hero
    // can have a different power in another squad.
    const EquipPresetIdx preset = EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(SquadSchemaUtil::GetSquadType(squadIdx));
    return team.CalcBattlePowerByActorIds(ids, int32_t(preset), buffs);
}
int32_t TeamSchema::CalcSquadBattlePower(int32_t squadIdx, const Dict<String, List<int32_t>>* buffs) const {
    return SquadPower(*this, squadIdx, buffs, true, true);
}
int32_t TeamSchema::CalcSquadBattlePowerOnlyMainActors(int32_t squadIdx, const Dict<String, List<int32_t>>* buffs) const {
    return SquadPower(*this, squadIdx, buffs, true, false);
}
int32_t TeamSchema::CalcSquadBattlePowerOnlyBreakIntoActors(int32_t squadIdx, const Dict<String, List<int32_t>>* buffs) const {
    return SquadPower(*this, squadIdx, buffs, false, true);
}

// ---- items ----

template <class Key, class Value>
static Ptr<ItemSchema> FindWorn(const List<Ptr<ActorSchema>>& actors, Key ItemSchema::* key, const Value& value) {
    // Worn items are held by the heroes and not by the bag. All presets are searched, not just the
    // one in use, and the first match in hero order is returned.
    for (const auto& actor : actors) {
        if (!actor) continue;
        for (const auto& preset : actor->presetEquips)
            if (auto item = FindRecord(preset, key, value)) return item;
    }
    return nullptr;
}
// The bag goes first; only when the id isn't there are the heroes' presets searched. The result
// may therefore be an item that RemoveItemById, which looks in the bag alone, won't remove.
Ptr<ItemSchema> TeamSchema::FindItemById(std::string_view itemId) const {
    const auto inBag = FindRecord(items, &ItemSchema::_id, itemId);
    return inBag ? inBag : FindWorn(actors, &ItemSchema::_id, itemId);
}
// Only equipment can be worn, so for other types a miss in the bag is final and the walk through
// the heroes is saved.
Ptr<ItemSchema> TeamSchema::FindItemByItemType(int32_t itemType) const {
    const auto inBag = FindRecord(items, &ItemSchema::type, itemType);
    return inBag || !ItemTypeUtil::IsEquipment(itemType) ? inBag : FindWorn(actors, &ItemSchema::type, itemType);
}
void TeamSchema::AddItem(const Ptr<ItemSchema>& item) { items.push_back(item); }
void TeamSchema::RemoveItemById(std::string_view itemId) { RemoveRecord(items, &ItemSchema::_id, itemId); }
void TeamSchema::RemoveMaterials(const List<Ptr<Tuple2>>& typesAndCounts) {
    // Types that aren't found are skipped without a word, and a shortage isn't reported either.
    // Callers must check beforehand that the account has enough.
    for (const auto& pair : typesAndCounts) {
        const auto item = pair ? FindItemByItemType(pair->x) : nullptr;
        if (!item) continue;
        // Subtracted in 64 bits, so that an extreme amount can't overflow before it is narrowed.
        // With 5 in stock, taking 3 leaves 2, while taking 7 gives -2 and the next line removes
        // the stack.
        item->count = Saturated(int64_t(item->count) - pair->y);
        // The local pointer keeps the record alive during the removal, which matters because the
        // id passed in is only a view into that record.
        if (item->count < 1) RemoveItemById(item->_id);
    }
}

// Adds up the stacks in the bag only. Worn equipment isn't counted, although FindItemByItemType
// can find it.
int32_t TeamSchema::CountItemByItemType(int32_t itemType) const {
    int64_t count = 0;
    for (const auto& item : items)
        if (item && item->type == itemType) count += item->count;
    return Saturated(count);
}
// Which bag an item belongs to is known only to the balance data; without it the count is 0.
int32_t TeamSchema::CountItemByBagId(int32_t bagId) const {
    const ItemBalanceData* data = BalanceManager::GetItemBalanceData();
    int64_t count = 0;
    for (const auto& item : items)
        if (data && item && data->GetBagIdByItemType(item->type) == bagId) count += item->count;
    return Saturated(count);
}
// A bag that was never extended has no record and counts as extended 0 times. -1 means that the
// balance data isn't there, so it must not be taken for a size.
int32_t TeamSchema::GetBagSize(int32_t bagId) const {
    const ItemBalanceData* data = BalanceManager::GetItemBalanceData();
    const auto extended = FindRecord(bagExtendCnts, &BagExtendSchema::bagId, bagId);
    return data ? data->CalcBagSize(bagId, extended ? extended->cnt : 0) : -1;
}

// ---- points ----

int32_t* TeamSchema::PointField(GameResourceType type) {
    // A purse names the member that holds its amount, which is then applied to this account. Team
    // experience has no purse in that table and is handled apart. The pointer leads into this
    // object and must not outlive it.
    const Purse* purse = FindPurse(type);
    return purse ? &(this->*purse->amount) : type == GameResourceType::TeamExp ? &exp : nullptr;
}
int32_t TeamSchema::GetGameResourcePoint(GameResourceType type) const {
    // The cast only lets this const getter share PointField; nothing is written through the
    // pointer. A type without a field gives -1, which differs from an empty purse with 0.
    const int32_t* field = const_cast<TeamSchema*>(this)->PointField(type);
    return field ? *field : -1;
}

int32_t TeamSchema::GetMaxEnergy() const {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    return data ? data->CalcMaxEnergy(level) : 0;
}
int32_t TeamSchema::GetCurEnergy(int64_t now) const {
    // Energy is worked out on demand from the stored amount and time, and nothing is written back.
    // Without balance data the stored amount is returned as it is.
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    // A clock that was set back takes nothing away.
    return data ? data->CalcEnergy(level, level, energy, lastEnergyTime, std::max(now, lastEnergyTime), 0, false).newEnergy : energy;
}
int64_t TeamSchema::GetRemainedEnergyTime(int64_t now) const {
    const TeamBalanceData* data = BalanceManager::GetTeamBalanceData();
    // A full account waits for nothing, so 0 means "no wait" and must be settled before the time
    // of the next point is computed.
    if (!data || IsFullEnergy(now)) return 0;
    const auto current = data->CalcEnergy(level, level, energy, lastEnergyTime, std::max(now, lastEnergyTime), 0, false);
    // The recharge is counted from the moment of the last point gained, not from the stored time.
    // If that was at 1000, a point takes 300 and it is now 1100, 200 remain.
    return current.newLastEnergyTime + data->rechargeEnergyTime - now;
}

// Never null: a type that was not bought before gets a new record, which stays in the list. Asking
// is therefore a change to the account.
Ptr<ResourceBuySchema> TeamSchema::GetResourceBuySchema(int32_t resType) {
    if (const auto found = FindRecord(resBuys, &ResourceBuySchema::type, resType)) return found;
    resBuys.push_back(std::make_shared<ResourceBuySchema>());
    resBuys.back()->type = resType;
    return resBuys.back();
}

// ---- achievements ----

Ptr<AchievementContSchema> TeamSchema::FindAchievementCont(int32_t type) const {
    return FindRecord(achievementConts, &AchievementContSchema::type, type);
}
// An achievement's value is kept in a container for its type, so the id leads through the balance
// row to the type and then to the container. An unknown id and a missing container both end in
// null, which callers read as 0 or not completed.
static Ptr<AchievementContSchema> ContainerOf(const TeamSchema& team, int32_t aid) {
    const AchievementData* achievement = RowOf::Achievement(aid);
    return achievement ? team.FindAchievementCont(int32_t(achievement->type)) : nullptr;
}
int64_t TeamSchema::FindAchievementValueById(int32_t aid) const {
    const auto container = ContainerOf(*this, aid);
    return container ? container->FindAchievementById(aid) : 0;
}
bool TeamSchema::IsCompletedAchievement(int32_t aid) const {
    const auto container = ContainerOf(*this, aid);
    return container && container->IsCompletedAchievement(aid);
}

/// A 64-bit time inside a list of int32: `offset` entries after the group's key, high word first.
static int64_t PackedTime(const List<int32_t>& groups, size_t groupSize, int32_t key, size_t offset) {
    // Steps from group to group, so a value that happens to equal the key is never mistaken for
    // one. An incomplete group at the end is ignored, and the offset must leave room for two
    // entries within the group.
    for (size_t i = 0; i + groupSize <= groups.size(); i += groupSize)
        if (groups[i] == key) return Global::MakeLong(groups[i + offset], groups[i + offset + 1]);
    return 0;
}
// Groups of five: the set type, two entries for the last reset, two for the start. Hence offsets 1
// and 3; 0 means that the set has no group.
int64_t TeamSchema::FindAchievementSetLastResetTime(int32_t setType) const { return PackedTime(achievementSets, 5, setType, 1); }
int64_t TeamSchema::FindAchievementSetStartTime(int32_t setType) const { return PackedTime(achievementSets, 5, setType, 3); }

// ---- shops ----

void TeamSchema::SetShop(const Ptr<ShopSchema>& shop) {
    // Guild shops live in a list of their own. The choice here must match the one in
    // FindShopByShopType, or a stored shop would not be found again.
    if (shop) PutRecord(ShopSchemaUtil::IsGuildShop(shop->type) ? guildShops : shops, &ShopSchema::type, shop);
}
Ptr<ShopSchema> TeamSchema::FindShopByShopType(int32_t shopType) const {
    return FindRecord(ShopSchemaUtil::IsGuildShop(shopType) ? guildShops : shops, &ShopSchema::type, shopType);
}
Ptr<CashShopProductSchema> TeamSchema::FindCashShopProduct(std::string_view productId) const {
    return FindRecord(cashShopProducts, &CashShopProductSchema::productId, productId);
}
// The source must not be null. A new product is stored as the very record passed in, while a known
// one is overwritten in place.
void TeamSchema::SetCashShopProduct(const Ptr<CashShopProductSchema>& src) {
    const auto known = FindCashShopProduct(src->productId);
    if (!known) {
        cashShopProducts.push_back(src);
        return;
    }
    // Must be copied before the assignment below, which overwrites the whole record, its owner
    // included.
    const String owner = known->teamId;
    *known = *src;  // who holds the record sees the news
    known->teamId = owner;
}

// ---- friends, mail and notices ----

Ptr<FriendSchema> TeamSchema::FindFriend(std::string_view teamId) const { return FindRecord(friends, &FriendSchema::id, teamId); }
Ptr<FriendSchema> TeamSchema::FindInviter(std::string_view teamId) const { return FindRecord(inviters, &FriendSchema::id, teamId); }
void TeamSchema::AddFriend(const Ptr<FriendSchema>& who) { friends.push_back(who); }
void TeamSchema::RemoveFriend(std::string_view teamId) { RemoveRecord(friends, &FriendSchema::id, teamId); }
void TeamSchema::RemoveInviter(std::string_view teamId) { RemoveRecord(inviters, &FriendSchema::id, teamId); }
void TeamSchema::RemoveAllInvalidInviters() {
    // An inviter who is already a friend has nothing left to ask, so his entry goes, along with
    // null entries.
    std::erase_if(inviters, [this](const Ptr<FriendSchema>& inviter) { return !inviter || FindFriend(inviter->id); });
}

// The key is computed from the mail rather than stored as a field, so the lookup by member that
// other records use doesn't work here.
static Ptr<MailSchema> FindByKey(const List<Ptr<MailSchema>>& mails, std::string_view key) {
    return FirstRecord(mails, [&](const MailSchema& mail) { return MailSchemaUtil::GetMailKey(mail) == key; });
}
// A mail already present keeps its old record; the fresh copy is dropped, not merged. Since the
// list grows during the loop, a key that occurs twice among the fresh mails is also added only
// once.
static void AddNew(List<Ptr<MailSchema>>& mails, const List<Ptr<MailSchema>>& fresh) {
    for (const auto& mail : fresh)
        if (mail && !FindByKey(mails, MailSchemaUtil::GetMailKey(*mail))) mails.push_back(mail);
}
static void RemoveExpired(List<Ptr<MailSchema>>& mails, int64_t now) {
    // An expiry of 0 or less means that the mail never expires. One that expires exactly now is
    // still kept: it goes only when now has passed that time.
    std::erase_if(mails, [now](const Ptr<MailSchema>& mail) { return !mail || (mail->expire > 0 && mail->expire < now); });
}
Ptr<MailSchema> TeamSchema::FindMailByKey(std::string_view key) const { return FindByKey(mails, key); }
Ptr<MailSchema> TeamSchema::FindGuildMailByKey(std::string_view key) const { return FindByKey(guildMails, key); }
void TeamSchema::AddNewMails(const List<Ptr<MailSchema>>& newMails) { AddNew(mails, newMails); }
void TeamSchema::AddNewGuildMails(const List<Ptr<MailSchema>>& newMails) { AddNew(guildMails, newMails); }
void TeamSchema::RemoveOldMails(int64_t now) { RemoveExpired(mails, now); }
void TeamSchema::RemoveOldGuildMails(int64_t now) { RemoveExpired(guildMails, now); }
void TeamSchema::RemoveNoticeMails() {
    std::erase_if(mails,
                  [](const Ptr<MailSchema>& mail) { return !mail || MailSchemaUtil::GetMailType(*mail) == MailSchemaType::NoticeMail; });
}

Ptr<GameNoticeSchema> TeamSchema::FindGameNoticeById(std::string_view id) const {
    return FindRecord(gameNotices, &GameNoticeSchema::_id, id);
}
// The index holds only until the list changes: AddNewGameNotices moves a renewed notice to the
// end, and removals shift those behind.
int32_t TeamSchema::FindGameNoticeIndexById(std::string_view id) const {
    for (size_t i = 0; i < gameNotices.size(); ++i)
        if (gameNotices[i] && gameNotices[i]->_id == id) return int32_t(i);
    return -1;
}
void TeamSchema::AddNewGameNotices(const List<Ptr<GameNoticeSchema>>& notices) {
    for (const auto& notice : notices) {
        if (!notice) continue;
        // Unlike mail, a notice that comes again replaces the old one, so changed text gets
        // through. It also moves to the end of the list.
        RemoveRecord(gameNotices, &GameNoticeSchema::_id, notice->_id);
        gameNotices.push_back(notice);
    }
}
void TeamSchema::RemoveOldGameNotices(int64_t now) {
    std::erase_if(gameNotices,
                  [now](const Ptr<GameNoticeSchema>& notice) { return !notice || (notice->endDate > 0 && notice->endDate < now); });
}

// ---- missions ----

/// The record of that kind, made on first use.
template <class T>
static Ptr<T> FindOrAdd(TeamSchema& team, List<Ptr<T>>& records, int32_t T::* key, int32_t value) {
    // The new record is stored before it is returned, so the next call with the same key gets the
    // same one and changes made through it last. The list and the key member must belong to the
    // same record type.
    if (const auto found = FindRecord(records, key, value)) return found;
    const auto made = std::make_shared<T>();
    made->teamId = team._id;
    (*made).*key = value;
    records.push_back(made);
    return made;
}
Ptr<MissionSetSchema> TeamSchema::GetMissionSet(int32_t setType) {
    return FindOrAdd(*this, missionSets, &MissionSetSchema::setType, setType);
}
Ptr<MissionSchema> TeamSchema::GetMission(int32_t type) { return FindOrAdd(*this, missions, &MissionSchema::type, type); }
Ptr<RaidSchema> TeamSchema::GetRaid() {
    if (!raid) {
        raid = std::make_shared<RaidSchema>();
        raid->teamId = _id;
        // Hunter level starts at 1, unlike the other values of a new raid record, which keep their
        // defaults.
        raid->hunterLv = 1;
    }
    return raid;
}
Ptr<ManorDefenseSchema> TeamSchema::GetManorDefense() {
    if (!manorDefense) {
        manorDefense = std::make_shared<ManorDefenseSchema>();
        manorDefense->teamId = _id;
    }
    return manorDefense;
}
List<Ptr<MedalSchema>>& TeamSchema::GetMedals() {
    // A list can be null as well as empty. It is made empty first, so that callers can append
    // through the reference.
    if (medals.IsNull()) medals = Empty;
    return medals;
}
Ptr<ExpeditionSchema> TeamSchema::GetExpedition(int64_t uid) const { return FindRecord(expeditions, &ExpeditionSchema::uid, uid); }

// Battles left in the current period of the mission's plan. The result isn't cut off at 0, so it
// turns negative if more battles are recorded than the maximum allows.
int32_t TeamSchema::GetRemainedMissionBattleCnt(const MissionSchema& mission, int64_t now, bool zeroIfClosed) {
    const MissionData* data = RowOf::Mission(mission.type);
    if (!data) return 0;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(data->plan.get(), now);
    // The period includes its start but not its end: at exactly range.end the mission is closed.
    if (zeroIfClosed && (now < range.start || now >= range.end)) return 0;
    // The stored count is valid only if it was last reset in this period or later; an older one is
    // treated as 0 without being rewritten. With a maximum of 3 and 2 fought, 1 is left if the
    // reset was at 500 and the period began at 400, but 3 if it began at 600.
    return data->maxBattleCnt - (mission.battleCntResetTime >= range.start ? mission.battleCnt : 0);
}
// The same rule as for a single mission, applied to the limit that the missions of a set share.
// There is no check here for a closed period.
int32_t TeamSchema::GetRemainedMissionSetBattleCnt(const MissionSetSchema& set, int64_t now) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const MissionSetData* data = stages ? stages->FindMissionSetData(MissionSetType(set.setType)) : nullptr;
    if (!data) return 0;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(data->resetSetBattleCntPlan.get(), now);
    return data->maxSetBattleCnt - (set.battleCntResetTime >= range.start ? set.battleCnt : 0);
}

// ---- gacha: four numbers for each ----

int64_t TeamSchema::FindGotchaLastPickTimeById(int32_t gotchaId) const { return PackedTime(gotchas, 4, gotchaId, 2); }
int32_t TeamSchema::FindGotchaFreePickCnt(const GotchaData& gotcha, int64_t now) const {
    for (size_t i = 0; i + 4 <= gotchas.size(); i += 4) {
        if (gotchas[i] != gotcha.gotchaId) continue;
        const PlanSchema* plan = gotcha.freePickCntResetPlan.get();
        const int64_t lastPick = Global::MakeLong(gotchas[i + 2], gotchas[i + 3]);
        // The count has lapsed when the last pick and now fall into different periods of the plan,
        // told apart by their starts. A pick in the period from 100 is void once the period from
        // 200 has begun. Without a plan the count never lapses.
        const bool isOver =
            plan && PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, lastPick).start != PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, now).start;
        return isOver ? 0 : gotchas[i + 1];
    }
    return 0;
}
Ptr<GotchaItemPickSchema> TeamSchema::FindGotchaItemPick(int32_t gotchaId) const {
    return FindRecord(gotchaPicks, &GotchaItemPickSchema::gotchaId, gotchaId);
}

// ---- crafts and alchemy ----

Ptr<ItemCraftSchema> TeamSchema::FindCraftSchema(int32_t itemType) const {
    return FindRecord(crafts, &ItemCraftSchema::itemType, itemType);
}
// Only cooking and alchemy have levels of their own; other crafts are always at level 1.
int32_t TeamSchema::GetCraftLevel(ItemCraftType craftType) const {
    return craftType == ItemCraftType::Meal ? cookLevel : craftType == ItemCraftType::Alchemy ? alcLevel : 1;
}
Ptr<AlchemySchema> TeamSchema::FindAlchemySchema(int32_t slotIdx) const { return FindRecord(alchemies, &AlchemySchema::slotIdx, slotIdx); }
List<Ptr<AlchemySchema>> TeamSchema::FindAlchemySchemaList(int32_t gameResourceType, int32_t itemType) const {
    List<Ptr<AlchemySchema>> found = Empty;
    // Points are fully described by their resource type, so the item type is ignored for them. For
    // anything else both must match.
    const bool isPoint = GameResourceDataUtil::IsPointType(gameResourceType);
    for (const auto& slot : alchemies)
        if (slot && slot->gameResourceType == gameResourceType && (isPoint || slot->itemType == itemType)) found.push_back(slot);
    return found;
}
// Workers are stored by race, not by hero id, so the race is turned into a hero here. A missing
// slot, worker or hero all give the null id, which FindActor understands as nobody.
String TeamSchema::GetAlchemySlotActorId(int32_t slotIdx, int32_t idx) const {
    const auto slot = FindAlchemySchema(slotIdx);
    const auto worker = slot ? FindRecord(slot->slots, &AlchemyActorSlotSchema::idx, idx) : nullptr;
    const auto actor = worker ? FindActorByRaceType(worker->race) : nullptr;
    return actor ? actor->_id : String(Global::NullObjectId);
}
// Returns the first slot in which this race works, or -1 if it is free. Slot numbers come from the
// record and need not equal its position in the list.
int32_t TeamSchema::GetAssignedAlchemySlotIdx(int32_t race) const {
    for (const auto& slot : alchemies)
        if (slot && FindRecord(slot->slots, &AlchemyActorSlotSchema::race, race)) return slot->slotIdx;
    return -1;
}
int32_t TeamSchema::GetAlchemyRewardCount(int32_t slotIdx, int64_t now) const {
    const auto slot = FindAlchemySchema(slotIdx);
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const AlchemyData* recipe = slot && items ? items->FindAlchemyData(GameResourceType(slot->gameResourceType), slot->itemType) : nullptr;
    if (!recipe) return 0;
    // One after the other; each is there as soon as its time is over.
    const int64_t elapsed = now - slot->lastCraftStartTime;
    const int64_t done = elapsed <= 0 ? 0 : recipe->craftTime > 0 ? (elapsed - 1) / recipe->craftTime : slot->tryCnt;
    // Timed crafts can't exceed the number ordered, however long the player was away, and those
    // finished at once are added on top. With 5 ordered, time enough for 7 and 2 immediate ones,
    // the result is 5 + 2 = 7.
    return int32_t(std::clamp<int64_t>(done, 0, std::max(0, slot->tryCnt))) + std::max(0, slot->immediateCnt);
}

// ---- one record of each kind ----

Ptr<SpecialQuestPackSchema> TeamSchema::FindSpecialQuestPackSchema(int32_t type) const {
    return FindRecord(specialQuestPacks, &SpecialQuestPackSchema::type, type);
}
Ptr<SpecialQuestMatrixSchema> TeamSchema::FindSpecialQuestMatrixSchema(int32_t matrixId) const {
    return FindRecord(specialQuestMatrices, &SpecialQuestMatrixSchema::matrixId, matrixId);
}
Ptr<FlagPvpEntrySchema> TeamSchema::FindFlagPvpEntry(int32_t type) const {
    return FindRecord(flagPvpEntries, &FlagPvpEntrySchema::type, type);
}
Ptr<SpecialDailyRewardSchema> TeamSchema::FindSpecialDailyRewardSchema(int32_t type) const {
    return FindRecord(spDailyRewards, &SpecialDailyRewardSchema::type, type);
}
Ptr<SpecialGrowRewardSchema> TeamSchema::FindSpecialGrowRewardSchema(int32_t type) const {
    return FindRecord(spGrowRewards, &SpecialGrowRewardSchema::type, type);
}
Ptr<MiniGameSchema> TeamSchema::FindMiniGameSchema(int32_t type) const { return FindRecord(miniGames, &MiniGameSchema::type, type); }
Ptr<HuntersNotebookSchema> TeamSchema::GetHuntersNoteBook(int32_t type) const {
    return FindRecord(huntersNotebooks, &HuntersNotebookSchema::type, type);
}
Ptr<JumpingEventSchema> TeamSchema::FindJumpingEventSchema(int32_t type) const {
    return FindRecord(jumpingEvents, &JumpingEventSchema::type, type);
}
Ptr<SeasonPassSchema> TeamSchema::FindSeasonPass(int32_t type) const { return FindRecord(seasonPasses, &SeasonPassSchema::type, type); }
Ptr<WorldBossEntrySchema> TeamSchema::FindWorldBossEntry(int32_t season) const {
    return FindRecord(worldBossEntries, &WorldBossEntrySchema::season, season);
}
Ptr<DailyAchievementEventSchema> TeamSchema::FindDailyAchievementEvent(int32_t setType) const {
    return FindRecord(dailyAchievementEvents, &DailyAchievementEventSchema::setType, setType);
}
Ptr<ChessActorSchema> TeamSchema::FindChessActorByRaceType(int32_t raceType) const {
    // The chess record is optional: an account without one has no pieces, and AddNewChessActor
    // then does nothing.
    return chess ? FindRecord(chess->actors, &ChessActorSchema::race, raceType) : nullptr;
}
// Doesn't look for a piece of the same race, so callers should ask FindChessActorByRaceType first
// if they want only one.
void TeamSchema::AddNewChessActor(int32_t raceType, int32_t actorLevel, int32_t cardNum) {
    if (!chess) return;
    const auto actor = std::make_shared<ChessActorSchema>();
    actor->race = raceType;
    actor->level = actorLevel;
    actor->cardNum = cardNum;
    chess->actors.push_back(actor);
}

}  // namespace game
