/*
 * Runs a BattleRunner battle whose fighters also exist in an Arena::Virtual::World. Step registers
 * fighters the world doesn't know yet, advances the battle and then the world's clock. Commands
 * that a fighter sends through his link are serialized, handed to the world, and run from the
 * bytes that come back. The class is therefore the battle's link, the world's host and a member of
 * its network at once.
 */
#pragma once

#include "account/modes/ArenaRule.h"
#include "arena/battle/CmdBatch.h"
#include "arena/net/Messages.h"
#include "arena/server/Actor.h"
#include "arena/server/World.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ActorParameter.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "tests/battle/BattleRunner.h"

namespace game {

/// A battle whose every order goes to a live server's world and is only done when it comes back from there.
class ServedBattle : private BattleLink, private Arena::Virtual::GameHost, private Arena::Virtual::IVirtualNetwork {
public:
    ServedBattle(int32_t stageId, int32_t seed) : runner(stageId, seed) {
        world.LoadRule(std::make_shared<ArenaRule>(), 0);
        world.Join(*this);
    }
    ~ServedBattle() override { world.Leave(*this); }

    void Step() {
        // Looked through before every step because fighters may appear during the battle. A NetId
        // of 0 marks one that the world hasn't got yet; Bring gives him an id, so he is added
        // once.
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor->NetId == 0 && actor->Parameter().CachedRaceData()) Bring(*actor);
        runner.Step();
        // The clock counts milliseconds and the world is updated in seconds: 20 here and 0.02
        // below are the same step and must change together.
        now += 20;
        world.Update(0.02f);
    }
    bool IsOver() const { return runner.Result() != BattleResult::None || runner.Seconds() >= 60; }

    BattleRunner runner;
    Arena::Virtual::World world{*this, 1};

private:
    void Bring(IActor& actor) {
        const auto schema = std::make_shared<ActorSchema>();
        schema->race = actor.Parameter().CachedRaceData()->type;
        schema->level = 1;
        Arena::Virtual::ActorTraits traits;
        traits.type = Arena::NetActorType::Npc;
        traits.teamFlag = int32_t(actor.TeamFlag);
        // The server's copy starts from the fighter's full health, cut to a whole number, so that
        // both sides count damage from the same point.
        const auto known = std::make_shared<Arena::Virtual::Actor>(world, traits, schema, int32_t(actor.MaxHp()));
        actor.NetId = world.AddActor(known, false).Id();
        // Linked after NetId is set, since Send addresses its batch by that id.
        actor.SetLink(this);
    }

    bool HasControl(const IActor&) const override { return true; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        batch.Clear();
        batch.set_id(actor.NetId);
        for (ActorCmd* command : commands) CmdBatch::Add(batch, *command);
        batch.SerializeToString(&bytes);
        // The notice has to arrive through the other Send before Take returns, because relayed is
        // read right afterwards.
        if (world.Take(*this, ArenaPacketId::NET_ACTOR_EXEC_CMD, bytes, everybody) != Arena::ResultCode::Ok)
            throw std::runtime_error("the server refuses what a fighter has done");
        // The batch is filled anew from what the world sent, so what runs on the actor is the
        // relayed copy and not the commands passed in.
        batch.ParseFromString(relayed);
        CmdBatch::Run(batch, actor);
    }

    int64_t Now() const override { return now; }
    Ptr<Arena::Virtual::ActorInfo> HeroOf(const String&) override { return nullptr; }
    void Send(ArenaPacketId notice, const std::string& data) override {
        // Other notices are dropped; the battle here needs nothing but the commands.
        if (notice == ArenaPacketId::NET_ACTOR_EXEC_CMD) relayed = data;
    }

    int64_t now = 1'000'000;
    ::Arena::Protocol::ExecCmd batch;
    std::string bytes, relayed;
    const Func<Arena::ResultCode(const Arena::Virtual::Actor&)> everybody = [](const auto&) { return Arena::ResultCode::Ok; };
};

}  // namespace game
