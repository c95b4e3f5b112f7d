/*
 * Ties summoned actors to the one who summoned them, from both sides. SummonMaster lists the
 * slaves, passes on their deaths and destroys them when its own actor is destroyed. SummonSlave
 * holds the master and the time left and, where no BattleServer does it, ends its actor when
 * either is gone. The links hang on the actors' events, so Init has to come before AddSlave or
 * SetInfo.
 */
#include "battle/rules/actor/SummonMaster.h"

#include <algorithm>

#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/IActor.h"

namespace game {

void SummonMaster::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Destroyed.Add([this](IActor&) {
        // The list is emptied first, because each slave's Destroyed handler erases from _slaves
        // and would upset the loop.
        for (const auto& slave : std::exchange(_slaves, {}))
            if (slave) slave->DestroyActor(0);
    });
}

void SummonMaster::AddSlave(IActor& slave) {
    // Kept first, so that whoever hears Summoned finds him in the list.
    KeepSlave(slave);
    _body->Events().Summoned(*_body, slave);
}
void SummonMaster::KeepSlave(IActor& slave) {
    _slaves.push_back(&slave);
    const Ref<IActor> master = _body;
    slave.Events().Died.Add([master](IActor& who, IActor*) {
        if (!master) return;
        master->Events().SlaveDied(*master, who);
        const SummonSlave* bond = who.FindSystem<SummonSlave>();
        // An id of 0 stands for no numbered summoning; GenSummonId starts at 1.
        if (bond && bond->Master() == master.Get() && bond->SummonId > 0) master->ChangeParameter().UpdateBySlaveDied(bond->SummonId);
    });
    slave.Events().Destroyed.Add([master, this](IActor& who) {
        // The list belongs to the master's own system, so it is touched only while the reference
        // to him holds.
        if (master) std::erase_if(_slaves, [&](const auto& known) { return !known || known.Get() == &who; });
    });
}

static bool LivesAs(const IActor* slave, int32_t raceType) {
    return slave && !slave->IsDead() && slave->Parameter().RaceType() == raceType;
}
int SummonMaster::LiveSlaveCount(int32_t raceType) const {
    return int(std::count_if(_slaves.begin(), _slaves.end(), [=](const auto& slave) { return LivesAs(slave.Get(), raceType); }));
}
IActor* SummonMaster::GetOldestSlave(int32_t raceType) const {
    IActor* oldest = nullptr;
    float least = 0;
    for (const auto& slave : _slaves) {
        const SummonSlave* bond = LivesAs(slave.Get(), raceType) ? slave->FindSystem<SummonSlave>() : nullptr;
        // On a tie the earlier one stays: of 8, 3 and 3 seconds left, the second is returned.
        if (!bond || (oldest && bond->LifeTime() >= least)) continue;
        oldest = slave.Get();
        least = bond->LifeTime();
    }
    return oldest;
}
bool SummonMaster::HasAnySlaveAlive() const {
    return std::any_of(_slaves.begin(), _slaves.end(), [](const auto& slave) { return slave && !slave->IsDead(); });
}

void SummonSlave::SetInfo(IActor& master, float duration) {
    // The first master stays; a later call changes nothing.
    if (_master) return;
    _master = &master;
    _lifeTime = duration;
    if (BattleServer::Of(master)) return;  // which ends it
    _body->Events().TimeUpdate.Add([this](float seconds, bool passes) {
        if (!passes || _despawned) return;
        _lifeTime -= seconds;
        if (_lifeTime <= 0 || !_master || _master->IsDead()) Despawn(false);
    });
}
void SummonSlave::Despawn(bool force) {
    // Whoever calls first decides: a forced call after an unforced one has no effect.
    if (std::exchange(_despawned, true)) return;
    _lifeTime = 0;
    if (_body->IsDead()) return;
    _body->AISystem().SetEnabled(false);
    _body->Dead(nullptr);
    _body->DestroyActor(force ? 0 : _body->RenderingSystem().Dissolve("die"));
}
IActor* SummonSlave::MasterOf(const IActor& actor) {
    const SummonSlave* bond = actor.FindSystem<SummonSlave>();
    return bond ? bond->Master() : nullptr;
}

}  // namespace game
