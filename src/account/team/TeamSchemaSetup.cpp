/*
 * Sorts a server's bulk answer into one TeamSchema. Records whose teamId matches the team are
 * shared into its own lists; single records are taken over, left null, or made anew where later
 * code counts on having one. Actors go first, because worn items are hung on their wearer, and
 * squads are resized by balance data before a control actor is chosen. The remaining methods fill
 * the adventure, the guild data and a stage's predefined squad. They match on _id or guildId, so
 * both ids have to be set beforehand.
 */
#include "account/adventure/WorldMap.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/InnRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"

// How an account comes together from a server's answer.

namespace game {

namespace {

/// Stages may name a squad of their own. The first stage to name an index has it.
const StageData* FindCustomSquadStage(int32_t squadIdx) {
    // The map holds raw pointers into the balance data and doesn't keep the stages alive, so it
    // has to be rebuilt whenever the generation changes. Starting at UINT32_MAX makes the first
    // call fill it.
    static Dict<int32_t, const StageData*> stages;
    static uint32_t generation = UINT32_MAX;
    if (generation != BalanceManager::Generation()) {
        generation = BalanceManager::Generation();
        stages.clear();
        if (const StageBalanceData* data = BalanceManager::GetStageBalanceData())
            for (const auto& [id, stage] : data->stageDataMap) {
                const SquadConstraint* constraint = stage->squadConstraint.get();
                if (constraint && constraint->useConstraint && SquadSchemaUtil::IsCustomMainSquad(constraint->customMainSquadIdx))
                    stages.Add(constraint->customMainSquadIdx, stage.get());
            }
    }
    return stages.ValueOf(squadIdx);
}

// Means that no rule fixes the count, so the squad keeps the slots it came with. Zero can't serve
// for this, as it is a real count that empties the squad.
constexpr int32_t Unchanged = -1;

/// How many heroes the squad has places for, where rules say so.
int32_t WantedSlotCount(int32_t idx) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!stages) return Unchanged;
    const auto forStage = [idx](const StageData* stage) { return stage ? SquadSchemaUtil::GetMaxActorNumInSquad(idx, stage) : Unchanged; };

    if (SquadSchemaUtil::GetSquadType(idx) == SquadType::Mission) {
        // The index carries the mission type. Multi squads take ten indices per mission, so an
        // offset of 23 from their beginning gives 23 / 10 = mission 2. Of the rest, indices below
        // MissionSquadIdx_Begin count as Solo, and above it the plain offset is the type.
        const int32_t mission = SquadSchemaUtil::IsMissionMultiSquad(idx)  ? (idx - SquadSchema::MissionMultiSqudIdx_Begin) / 10
                                : idx < SquadSchema::MissionSquadIdx_Begin ? int32_t(MissionType::Solo)
                                                                           : idx - SquadSchema::MissionSquadIdx_Begin;
        const MissionData* data = stages->FindMissionData(MissionType(mission));
        // The first entry of stageIdsByDegree sets the size, whichever degree is going to be
        // played.
        return data ? forStage(stages->FindStageData(data->stageIdsByDegree.ValueAt(0, -1))) : Unchanged;
    }
    // The offset from the beginning of this range is the stage id itself; both ends belong to the
    // range.
    if (idx >= SquadSchema::StageDependentMainSquadIdx_Begin && idx <= SquadSchema::StageDependentMainSquadIdx_End)
        return forStage(stages->FindStageData(idx - SquadSchema::StageDependentMainSquadIdx_Begin));
    if (SquadSchemaUtil::IsCustomMainSquad(idx)) return forStage(FindCustomSquadStage(idx));
    // Here the index doubles as the slot count: an index of 3 means three slots. Renumbering these
    // constants would change squad sizes.
    if (idx >= SquadSchema::MainSquad1Idx && idx <= SquadSchema::MainSquad5Idx) return idx;
    const TeamBalanceData* teams = BalanceManager::GetTeamBalanceData();
    return idx == SquadSchema::MainSquadIdx && teams ? teams->defaultMaxActorNumInSquad : Unchanged;
}

void AdjustSlots(SquadSchema& squad) {
    if (const int32_t wanted = WantedSlotCount(squad.idx); wanted != Unchanged) {
        // Shrinking cuts slots off the end together with whoever stands in them. Growing adds null
        // pointers, which the loop turns into empty slots: three saved and five wanted gives two
        // new ones.
        squad.slots.resize(size_t(std::max(0, wanted)));
        for (Ptr<SquadSlotSchema>& slot : squad.slots)
            if (!slot) slot = std::make_shared<SquadSlotSchema>();
    }
    const SquadType type = SquadSchemaUtil::GetSquadType(squad.idx);
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!stages || !SquadSchemaUtil::IsFlagPvpLikeType(type)) return;
    // Places that already exist keep their value; only added ones start as NullObjectId.
    if (const FlagPvpData* rules = stages->FindFlagPvpData(SquadSchemaUtil::GetFlagPvpTypeBySquadType(type)))
        squad.breakIntoSlots.resize(size_t(std::max(0, rules->breakIntoNum)), Global::NullObjectId);
}

// Shares the records rather than copying them, so a change made through the team also shows in the
// bulk data. The target is emptied first: a repeated setup replaces instead of appending, and
// source and target mustn't be the same list.
template <class T>
void TakeOwn(const TeamSchema& team, const List<Ptr<T>>& all, List<Ptr<T>>& own) {
    own = Empty;
    for (const Ptr<T>& record : all)
        if (record && record->teamId == team._id) own.push_back(record);
}
template <class T>
Ptr<T> OwnOrNone(const TeamSchema& team, const Ptr<T>& record) {
    return record && record->teamId == team._id ? record : nullptr;
}
// Never returns null, so callers may use the result unchecked. A new record has only its teamId
// set beyond its defaults.
template <class T>
Ptr<T> OwnOrNew(const TeamSchema& team, const Ptr<T>& record) {
    if (record && record->teamId == team._id) return record;
    const auto made = std::make_shared<T>();
    made->teamId = team._id;
    return made;
}

}  // namespace

void TeamSchema::SetupServerBulkDatas(const ServerBulkDatas& from) {
    TakeOwn(*this, from.actors, actors);
    // The worn equipment is rebuilt from the item list below. Without this reset, running the
    // setup again on the same actor records would add each worn item a second time.
    for (const Ptr<ActorSchema>& actor : actors) actor->presetEquips = nullptr;

    TakeOwn(*this, from.squads, squads);
    for (const Ptr<SquadSchema>& squad : squads) {
        AdjustSlots(*squad);
        // Has to follow AdjustSlots, which may have cut off the slot that was under control. The
        // first occupied slot then takes over; a squad with only empty slots stays without a
        // control actor.
        if (squad->GetControlActor()) continue;
        if (const auto first = FirstRecord(squad->slots, [](const SquadSlotSchema& slot) { return !slot.IsEmpty(); }))
            first->isControlActor = true;
    }

    items = Empty;
    for (const Ptr<ItemSchema>& item : from.items) {
        if (!item || item->teamId != _id) continue;
        item->SettleRarity();
        // The items list holds only what nobody wears; worn items are reached through their actor.
        // That is why the actors must be in place before this loop.
        if (!item->IsEquipped()) {
            items.push_back(item);
        } else if (const Ptr<ActorSchema> wearer = FindActor(item->actorId)) {
            // One item can be worn in several presets, so it is added once for each of its slots.
            for (const Ptr<ItemSlotSchema>& slot : item->slots)
                if (auto* worn = slot ? wearer->GetPresetEquips(slot->preset) : nullptr) worn->push_back(item);
        }
    }

    TakeOwn(*this, from.missionSets, missionSets);
    TakeOwn(*this, from.missions, missions);
    raid = OwnOrNone(*this, from.raid);
    // A match in the list wins over the single raid record; without either, raid is null.
    if (const Ptr<RaidSchema> listed = FindRecord(from.raids, &RaidSchema::teamId, _id)) raid = listed;
    TakeOwn(*this, from.shops, shops);
    monthlyShop = OwnOrNew(*this, from.monthlyShop);
    // A newly made shop, or one sent without slots, gets an empty list here in place of a null
    // one.
    if (monthlyShop->slots.IsNull()) monthlyShop->slots = Empty;

    flagPvpEntries = Empty;
    for (const Ptr<FlagPvpEntrySchema>& entry : from.flagPvpEntries)
        if (entry && entry->teamId == _id) SetupFlagPvpEntry(entry);
    survivalPvpEntry = OwnOrNone(*this, from.survivalPvpEntry);
    inn = OwnOrNew(*this, from.inn);
    TakeOwn(*this, from.crafts, crafts);
    TakeOwn(*this, from.alchemies, alchemies);
    support = OwnOrNew(*this, from.support);
    TakeOwn(*this, from.specialQuestPacks, specialQuestPacks);
    TakeOwn(*this, from.specialQuestMatrices, specialQuestMatrices);
    TakeOwn(*this, from.cashShopProducts, cashShopProducts);
    dominion = OwnOrNew(*this, from.dominion);
    duel = OwnOrNew(*this, from.duel);
    TakeOwn(*this, from.spDailyRewards, spDailyRewards);
    TakeOwn(*this, from.spGrowRewards, spGrowRewards);
    cashShopAccumEvent = OwnOrNew(*this, from.cashShopAccumEvent);
    manorDefense = OwnOrNew(*this, from.manorDefense);
    TakeOwn(*this, from.achievementConts, achievementConts);
    chat = OwnOrNew(*this, from.chat);
    TakeOwn(*this, from.worldBossEntries, worldBossEntries);
    TakeOwn(*this, from.huntersNotebooks, huntersNotebooks);
    TakeOwn(*this, from.expeditions, expeditions);
    TakeOwn(*this, from.miniGames, miniGames);
    TakeOwn(*this, from.gotchaPicks, gotchaPicks);

    // Must be worked out before the next line: afterwards chess is never null, and a newcomer
    // couldn't be told from someone who already plays.
    const bool playsChess = OwnOrNone(*this, from.chess) != nullptr;
    chess = OwnOrNew(*this, from.chess);
    // Only a newcomer gets the starting actors. They are cloned so that play doesn't alter the
    // balance data.
    if (const ChessBalanceData* data = playsChess ? nullptr : BalanceManager::GetChessBalanceData())
        for (const Ptr<ChessActorSchema>& first : data->initialActorDatas) chess->actors.push_back(Clone(first));

    TakeOwn(*this, from.seasonPasses, seasonPasses);
    TakeOwn(*this, from.jumpingEvents, jumpingEvents);
    TakeOwn(*this, from.dailyAchievementEvents, dailyAchievementEvents);
}

void TeamSchema::SetupAdventure(const Ptr<AdventureSchema>& world, const List<Ptr<WorldPointData>>& worldPoints) {
    adventure = world;
    if (!adventure) return;
    // The points are built afresh from the current world data, and the saved state is then copied
    // on by pointUid. A saved point whose uid is gone is dropped; a point without a saved state
    // stays as SetupPoints made it.
    const List<Ptr<WorldPointSchema>> saved = std::move(adventure->points);
    adventure->points = Empty;
    adventure->SetWorldData(WorldProcessor::CreateWorldData(worldPoints));
    WorldProcessor::SetupPoints(*adventure);
    for (const Ptr<WorldPointSchema>& point : adventure->points)
        if (const auto old = FindRecord(saved, &WorldPointSchema::pointUid, point->pointUid)) point->CopyFrom(*old, false);
}

// Returns false and leaves the list as it was when the entry is null or its type is Invalid. The
// type is the key under which entries are stored.
bool TeamSchema::SetupFlagPvpEntry(const Ptr<FlagPvpEntrySchema>& entry) {
    if (!entry || entry->type == int32_t(FlagPvpType::Invalid)) {
        LogWarning("a flag battle entry that belongs to no league is left out");
        return false;
    }
    PutRecord(flagPvpEntries, &FlagPvpEntrySchema::type, entry);
    return true;
}

// A guild other than the one in guildId is turned away and leaves guild null, so guildId has to be
// up to date first.
void TeamSchema::SetupGuild(const Ptr<GuildSchema>& own) { guild = own && own->_id == guildId ? own : nullptr; }

void TeamSchema::SetupGuildSquares(const List<Ptr<GuildSquareSchema>>& all) {
    guildSquares = Empty;
    for (const Ptr<GuildSquareSchema>& square : all)
        if (square && square->guildId == guildId) guildSquares.push_back(square);
}
// Matches on guildId, whereas the team's own shops are matched on teamId.
void TeamSchema::SetupGuildShops(const List<Ptr<ShopSchema>>& all) {
    guildShops = Empty;
    for (const Ptr<ShopSchema>& shop : all)
        if (shop && shop->guildId == guildId) guildShops.push_back(shop);
}

void TeamSchema::ResetPredefinedSquad() {
    std::erase_if(actors, [](const Ptr<ActorSchema>& actor) { return actor && Global::IsPredefinedActorId(actor->_id); });
    RemoveSquad(SquadSchema::PredefinedSquadIdx);
}

// The former predefined squad goes in any case, so a call with null, or with a stage that has no
// such squad, only clears and returns false.
bool TeamSchema::SetupPredefinedSquad(const StageData* stageData) {
    ResetPredefinedSquad();
    const SquadConstraint* constraint = stageData ? stageData->squadConstraint.get() : nullptr;
    if (!constraint || !constraint->useConstraint || constraint->predefinedActorDatas.empty()) return false;
    const auto squad = std::make_shared<SquadSchema>();
    squad->teamId = _id;
    squad->idx = SquadSchema::PredefinedSquadIdx;
    for (size_t i = 0; i < constraint->predefinedActorDatas.size(); ++i) {
        const Ptr<PredefinedActorData>& data = constraint->predefinedActorDatas[i];
        if (!data || !data->actor) continue;
        // Cloned because id and team are written into it, and the stage data must stay as it is
        // for the next setup.
        const Ptr<ActorSchema> actor = data->actor->Clone();
        // The id follows the position in the stage data, not the slot: if entry 1 of three is
        // null, the ids are made from 0 and 2 while the squad has two slots.
        actor->_id = Global::CreatePredefinedActorId(int32_t(i));
        actor->teamId = _id;
        AddActor(actor);
        const auto slot = std::make_shared<SquadSlotSchema>();
        slot->actorId = actor->_id;
        slot->isControlActor = i == 0;
        squad->slots.push_back(slot);
    }
    AddSquad(squad);
    return true;
}

}  // namespace game
