/*
 * Checks that battle commands packed into a protobuf batch do the same as commands run directly,
 * and that batches with odd numbers leave a battle intact. Actors hand their commands to Echo,
 * which runs them at once or sends them through bytes and CmdBatch::Run; whole battles are played
 * both ways and compared by hash. The other tests compare the shots of two machines, and run
 * batches that Fill has stuffed with extreme numbers.
 */
#include "arena/battle/CmdBatch.h"

#include <cmath>

#include <gtest/gtest.h>

#include "arena/net/Messages.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "tests/arena/Machine.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// Does at once what fighters have done in a step; or what has arrived of it as bytes.
struct Echo : BattleLink {
    explicit Echo(bool travels) : travels(travels) {}
    // Every actor counts as controlled here, so none depends on another machine's orders.
    bool HasControl(const IActor&) const override { return true; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        // A derived class may name OnRun even where it is protected. The pointer's type belongs to
        // ActorCmd, so it works on any command, and a virtual OnRun still runs the command's own
        // version.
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
        // Going through real bytes drops whatever the message can't carry, which a handover in
        // memory would hide.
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
            // Made before the battle and so destroyed after it, since the actors are given a
            // pointer to it.
            Echo echo(travels);
            BattleRunner battle(stage, 5);
            int32_t lastId = 0;
            const auto bind = [&](IActor& actor) {
                actor.NetId = ++lastId;
                actor.SetLink(&echo);
            };
            for (const auto& actor : ActorManager::Instance().Actors()) bind(*actor);
            // Fighters who join later need an id and the link as well.
            ActorManager::Instance().ActorAdded.Add(bind);
            while (battle.Result() == BattleResult::None && battle.Seconds() < 60) battle.Step();
            // A battle without a result after 60 seconds is compared as it stands.
            hashes[travels] = battle.Hash();
        }
        EXPECT_EQ(hashes[0], hashes[1]) << stage;
    }
}

TEST(CmdBatch, ShotsThatSplitFlyAtTheSameFoesOnEveryMachine) {
    const BattleContent content;
    constexpr int32_t Bevella = 20, Blades = 20011;
    Machine here(true), there(false);
    const std::vector<int32_t> shots = here.Shoot(Bevella, Blades, {});
    EXPECT_EQ(shots.size(), 18u);
    // The second machine gets what the first has told and must give the same shots in the same
    // order.
    EXPECT_EQ(there.Shoot(Bevella, Blades, here.told), shots);
    EXPECT_FALSE(here.stillFly || there.stillFly);
}

/// Says everything that an order can say, with `number` wherever a fighter isn't meant.
void Fill(google::protobuf::Message& message, int32_t number, int32_t fighter, int32_t skill, const std::string& action) {
    using Field = google::protobuf::FieldDescriptor;
    const auto* reflection = message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
        const Field* field = message.GetDescriptor()->field(i);
        const std::string& name = field->name();
        const bool isFighter = name == "target" || name == "invoker" || name == "attachTarget" || name == "aoeId" || name == "slaveIds" ||
                               name == "id" || name == "ricochetSrc";
        // Fighters and the skill stay real, so that an order isn't turned away for its target
        // alone and the odd numbers can get further.
        const int32_t value = isFighter ? fighter : name == "skillType" ? skill : number;
        switch (field->cpp_type()) {
            case Field::CPPTYPE_INT32:
                // Only int32 and message fields may be repeated here: calling the plain setters on
                // a repeated field is a fatal error in protobuf.
                field->is_repeated() ? reflection->AddInt32(&message, field, value) : reflection->SetInt32(&message, field, value);
                break;
            case Field::CPPTYPE_INT64:
                reflection->SetInt64(&message, field, value);
                break;
            case Field::CPPTYPE_FLOAT:
                reflection->SetFloat(&message, field, 1);
                break;
            case Field::CPPTYPE_BOOL:
                reflection->SetBool(&message, field, false);
                break;
            case Field::CPPTYPE_STRING:
                reflection->SetString(&message, field, action);
                break;
            case Field::CPPTYPE_MESSAGE:
                Fill(field->is_repeated() ? *reflection->AddMessage(&message, field) : *reflection->MutableMessage(&message, field), number,
                     fighter, skill, action);
                break;
            default:
                // A field of another kind, such as an enum, must fail here and not stay empty
                // unnoticed.
                FAIL() << name;
        }
    }
}

TEST(CmdBatch, NumbersThatNameNothingHarmNobody) {
    const BattleContent content;
    const auto* batchType = Arena::Protocol::ExecCmd::descriptor();
    for (int kind = 1; kind < int(CmdArgType::AddGlobalBuff) + 1; ++kind) {
        BattleRunner battle(101120, 5);
        int32_t lastId = 0;
        std::vector<Ref<IActor>> fighters;
        for (const auto& actor : ActorManager::Instance().Actors()) {
            actor->NetId = ++lastId;
            if (!actor->SkillSystem().ActiveSkills().empty()) fighters.push_back(actor);
        }
        ASSERT_GE(fighters.size(), 2u);
        for (const int32_t number : {-1, 0, 77, 1'000'000, INT32_MAX, INT32_MIN}) {
            // Either fighter may have gone since the last number, and then nobody is left to act
            // or to be aimed at.
            if (!fighters[0] || !fighters[1]) break;
            IActor& actor = *fighters[0];
            const RuntimeActionData* actions = actor.ActionSystem().ActionData();
            const std::string action = actions && !actions->Steps().empty() ? std::string(actions->Steps().back().arg->key.View()) : "";
            Arena::Protocol::ExecCmd batch;
            batch.add_orders(kind);
            batch.add_orders(0);
            // Every message field gets one filled element, whatever the kind, so the test needs no
            // table of which field belongs to which order.
            for (int i = 0; i < batchType->field_count(); ++i)
                if (batchType->field(i)->cpp_type() == google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE)
                    Fill(*batch.GetReflection()->AddMessage(&batch, batchType->field(i)), number, fighters[1]->NetId,
                         actor.SkillSystem().ActiveSkills().front()->Type(), action);
            CmdBatch::Run(batch, actor);
            // Lets the orders take effect before the next number comes.
            for (int i = 0; i < 5; ++i) battle.Step();
        }
        for (const auto& actor : ActorManager::Instance().Actors())
            EXPECT_TRUE(std::isfinite(actor->Position().x) && std::isfinite(actor->CurHp())) << kind;
    }
}

}  // namespace
}  // namespace game
