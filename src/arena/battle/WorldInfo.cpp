/*
 * Asks the server for the whole state of a battle and rebuilds the local one from the answer.
 * Scores come first, then actors, potions, spawn points, triggers and global buffs, and the
 * callback last. Actors must stand before anything that looks them up by net id, such as summons
 * and global buffs. Old scores, actors and potions are cleared before the new ones go in, so the
 * same path serves a first load and a reconnect.
 */
#include "arena/battle/WorldInfo.h"

#include "arena/battle/LivePotions.h"
#include "arena/battle/NetworkActorBuilder.h"
#include "arena/battle/OwnFate.h"
#include "arena/battle/OwnProgress.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/skill/GlobalBuffs.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"
#include "core/TimeUtil.h"

namespace game::ArenaNet {

namespace Protocol = Arena::Protocol;
using Arena::ResultCode;

const Known<GetWorldInfo> getWorldInfo(AtArena);

namespace {

/// Whom somebody has called goes on serving him. Those whom a place sends to help their master are the server's to count.
void KeepSummoned(const Protocol::ActorInfo& info) {
    // Spawn point 0 means that no place brought him. An actor who wasn't built, has no master, or
    // whose master lacks a SummonMaster is passed over.
    IActor* slave = info.spawnpointid() == 0 ? ActorManager::Instance().FindActorByNetId(info.id()) : nullptr;
    IActor* master = slave ? SummonSlave::MasterOf(*slave) : nullptr;
    if (auto* summons = master ? master->FindSystem<SummonMaster>() : nullptr) summons->KeepSlave(*slave);
}

// Goes over the list three times: the first builds everybody, the later two look actors up by net
// id and so rely on all of them being there.
void ShowActors(NetworkService& service, const Protocol::GetWorldInfoAckMsg& world, bool reconnect) {
    NetworkActorBuilder::RemoveAll(nullptr);
    const StageLayout* layout = Stage::Instance()->Layout();
    for (const auto& info : world.actors()) {
        IActor* actor = NetworkActorBuilder::Build(info, service, !reconnect);
        // Spawn point ids count from 1; for 0, or without a layout, the actor is registered
        // nowhere.
        SpawnPoint* point = actor && layout && info.spawnpointid() >= 1 ? layout->FindSpawnPoint(info.spawnpointid()) : nullptr;
        if (point) point->RegisterActor(*actor, false);
    }
    for (const auto& info : world.actors())  // which may go with somebody who came later in the list
        if (IActor* actor = ActorManager::Instance().FindActorByNetId(info.id())) NetworkActorBuilder::MakeAreas(info, service, *actor);
    for (const auto& info : world.actors()) KeepSummoned(info);
    // After a lost line the player's own progress is given back; on a first load whatever was kept
    // is dropped.
    reconnect ? OwnProgress::GiveBack() : OwnProgress::Forget();
    OwnFate::Show(service);
}

/// Fighters' own records have the values already; this is who ends them.
void ShowGlobalBuffs(const Protocol::GetWorldInfoAckMsg& world) {
    const ActorManager& actors = ActorManager::Instance();
    for (const auto& side : world.globalbuffs()) {
        std::vector<GlobalBuffs::Given> all;
        // The invoker is looked up among the actors just built. If he isn't found, the value is
        // still handed on, without him.
        for (const auto& buff : side.buffs()) all.push_back({actors.FindActorByNetId(buff.invoker()), buff.value()});
        GlobalBuffs::Replace(actors.GetWorld(), TeamFlagType(side.teamflag()), all);
    }
}

/// The earliest first: what one has switched, a later one may switch back.
void ShowTriggers(const NetworkService& service, const StageLayout& layout, const Protocol::GetWorldInfoAckMsg& world) {
    // Pointers into `world`, which outlives this call, so sorting moves no messages.
    std::vector<const Protocol::TriggerInfo*> triggers;
    for (const auto& trigger : world.triggers()) triggers.push_back(&trigger);
    // Numbers 3, 1, 2 are applied as 1, 2, 3; equal ones keep the order of the reply.
    std::stable_sort(triggers.begin(), triggers.end(), [](const auto* a, const auto* b) { return a->invokeseq() < b->invokeseq(); });
    for (const auto* told : triggers)
        if (StageTrigger* trigger = layout.FindTrigger(told->id())) {
            // Both ticks are on the client's clock, in milliseconds. A trigger set off 2500 ms ago
            // is synced as 2.5 seconds old.
            const int64_t ago = TimeUtil::GetCurrentClientTick() - service.ToClientTick(int64_t(told->triggeredtime()));
            trigger->SyncWithServer(told->triggered(), float(ago) / 1000);
        }
}

}  // namespace

void GetWorldInfo::Request(Func<void(ResultCode)> callback, bool reconnect) {
    // The answer comes later, so the callback is captured by value. It is called once on each path
    // through here and isn't tested for null, so the caller has to give one.
    EmitAck(nullptr, Answer([this, callback, reconnect](ResultCode result, const std::string& reply) {
        Protocol::GetWorldInfoAckMsg world;
        // A reply that can't be read turns Ok into Error, before anything of the present battle is
        // touched.
        if (result == ResultCode::Ok && !Read(reply, world)) result = ResultCode::Error;
        // The stage is fetched here and not before sending, because it may have gone while the
        // request was on its way.
        const Stage* stage = Stage::Instance();
        if (result != ResultCode::Ok || !stage) return callback(result);
        // Without this, a team missing from the reply would keep its old score.
        Service().ClearScores();
        for (const auto& score : world.scores()) Service().SetScore(score.teamflag(), score.score());
        ShowActors(Service(), world, reconnect);
        LivePotions::RemoveAll();
        for (const auto& potion : world.potions()) LivePotions::Create(potion.id(), {potion.x(), 0, potion.z()});
        if (const StageLayout* layout = stage->Layout()) {
            // After ShowActors, which registers actors at these points, so the server's own state
            // and count are applied last.
            for (const auto& told : world.spawnpoints())
                if (SpawnPoint* point = layout->FindSpawnPoint(told.id()))
                    point->SyncWithServer(told.activated(), told.cleared(), told.spawnedcount());
            ShowTriggers(Service(), *layout, world);
        }
        ShowGlobalBuffs(world);
        callback(ResultCode::Ok);
    }));
}

}  // namespace game::ArenaNet
