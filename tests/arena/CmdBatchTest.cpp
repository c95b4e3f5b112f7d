#include "arena/battle/CmdBatch.h"

#include <gtest/gtest.h>

#include "arena/net/Messages.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorManager.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// Does at once what fighters have done in a step; or what has arrived of it as bytes.
struct Echo : BattleLink {
    explicit Echo(bool travels) : travels(travels) {}
    bool HasControl(const IActor&) const override { return true; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        struct Anyone : ActorCmd {
            static void Do(ActorCmd& command) { (command.*(&Anyone::OnRun))(); }
        };
        Arena::Protocol::ExecCmd sent, arrived;
        sent.set_id(actor.NetId);
        for (ActorCmd* command : commands) {
            if (travels) CmdBatch::Add(sent, *command);
            else Anyone::Do(*command);
        }
        if (!travels) return;
        ASSERT_TRUE(arrived.ParseFromString(sent.SerializeAsString()));
        CmdBatch::Run(arrived, actor);
    }
    bool travels;
};

TEST(CmdBatch, ABattleGoesTheSameWayWhenEveryCommandTravelsAsBytes) {
    const BattleContent content;
    for (const int32_t stage : {101120, 105060, 300090}) {
        uint64_t hashes[2];
        for (const bool travels : {false, true}) {
            Echo echo(travels);
            BattleRunner battle(stage, 5);
            int32_t lastId = 0;
            const auto bind = [&](IActor& actor) {
                actor.NetId = ++lastId;
                actor.SetLink(&echo);
            };
            for (const auto& actor : ActorManager::Instance().Actors()) bind(*actor);
            ActorManager::Instance().ActorAdded.Add(bind);
            while (battle.Result() == BattleResult::None && battle.Seconds() < 60) battle.Step();
            hashes[travels] = battle.Hash();
        }
        EXPECT_EQ(hashes[0], hashes[1]) << stage;
    }
}

}  // namespace
}  // namespace game
