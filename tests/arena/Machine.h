#pragma once

#include <utility>
#include <vector>

#include "arena/battle/CmdBatch.h"
#include "arena/net/Messages.h"
#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/skill/Projectile.h"
#include "engine/object/World.h"
#include "tests/battle/SkillTrial.h"

namespace game {

/// One machine leads everybody, and writes down what they do; another has only that. Needs a BattleContent.
struct Machine : BattleLink {
    using Told = std::vector<std::pair<int, ::Arena::Protocol::ExecCmd>>;  // in which step

    explicit Machine(bool leads) : leads(leads) {}
    bool HasControl(const IActor&) const override { return leads; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        ::Arena::Protocol::ExecCmd batch;
        batch.set_id(actor.NetId);
        for (ActorCmd* command : commands) CmdBatch::Add(batch, *command);
        told.emplace_back(step, batch);
        CmdBatch::Run(batch, actor);
    }
    /// A skill three times in eight seconds. Whom each shot was meant for, in the order in which they flew.
    std::vector<int32_t> Shoot(int32_t race, int32_t skill, const Told& heard) {
        SkillTrial trial({.race = race, .skill = skill, .distance = 3});
        std::vector<int32_t> shots;
        int32_t lastId = 0;
        for (Character* one : {trial.hero, trial.foe, trial.otherFoe, trial.hurt, trial.well}) {
            one->NetId = ++lastId;
            one->SetLink(this);
        }
        trial.hero->Events().ProjectileFired.Add(
            [&](IActor&, Projectile& shot) { shots.push_back(shot.Target() ? shot.Target()->NetId : 0); });
        BattleManualUpdator::Instance().ActorsStepped.Add([&](float) {
            ++step;
            for (const auto& [when, batch] : heard)
                if (when == step) CmdBatch::Run(batch, *ActorManager::Instance().FindActorByNetId(batch.id()));
        });
        for (int i = 0; i < 3; ++i) {
            if (leads) trial.Use();
            trial.Wait(2);
        }
        trial.Wait(2);
        stillFly = !trial.hero->GetWorld().Service<ProjectileManager>().Projectiles.empty();
        return shots;
    }

    bool leads, stillFly = false;
    int step = 0;
    Told told;
};

}  // namespace game
