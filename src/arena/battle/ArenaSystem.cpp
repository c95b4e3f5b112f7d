/*
 * Keeps what the arena server says of one fighter, and works out from it whether, when and at what
 * price he may revive. Server ticks are turned into client ticks by the network service before
 * they are compared with the local clock. The limits come from that service's ArenaRule.
 * AwaitRevival has to run after a death, as ReviveDuration only counts down to the moment it has
 * stored.
 */
#include "arena/battle/ArenaSystem.h"

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "ui/ViewLoader.h"

namespace game {

void ArenaSystem::Init(IActor& actor) { _body = &actor; }
ArenaSystem* ArenaSystem::Of(const IActor& actor) { return actor.NetId != 0 ? actor.FindSystem<ArenaSystem>() : nullptr; }

void ArenaSystem::AddBuff(const Buff& buff) {
    ActorParameter& parameter = _body->ChangeParameter();
    // The old buff of the same id leaves the list and the parameters together, before the new one
    // enters; otherwise both would count.
    if (buff.uniqueBuffId != 0)
        std::erase_if(_buffs, [&](const Buff& old) {
            if (old.uniqueBuffId != buff.uniqueBuffId) return false;
            parameter.RemoveBuffDebuff(old.uniqueBuffId, ActorAbilityType(old.type), nullptr, false);
            return true;
        });
    _buffs.push_back(buff);
    const NetworkService* service = ArenaLink::ServiceOf(*_body);
    // -1 means no end, or no service to convert it; in the latter case a buff with an end is
    // listed but not applied. An end at client tick 12000 with 10000 now leaves 2000.
    const int64_t left = buff.endTime < 0 || !service ? -1 : service->ToClientTick(buff.endTime) - TimeUtil::GetCurrentClientTick();
    if (buff.endTime >= 0 && left <= 0) return;  // it has ended on the way
    parameter.AddBuffDebuff(
        ActorAbilityType(buff.type),
        {.uniqueBuffId = buff.uniqueBuffId, .val = float(buff.val), .keepValue = int32_t(std::min<int64_t>(left, INT32_MAX))});
}

bool ArenaSystem::HasTeamBuffReward() const {
    constexpr int32_t Team = 1;
    for (const auto& reward : KillRewards)
        for (const auto& buff : reward ? reward->buffs : List<Ptr<KillBuffData>>(Empty))
            if (buff && buff->applyTarget == Team) return true;
    return false;
}

// ---- deaths ----

bool ArenaSystem::CanRevive() const {
    if (!_body->IsDead()) return false;
    const NetworkService* service = ArenaLink::ServiceOf(*_body);
    const ArenaRule* rule = service ? service->Rule() : nullptr;
    if (!rule) return true;
    if (TimeUtil::GetCurrentClientTick() >= service->ToClientTick(LastDeadTime + rule->reviveDuration)) return false;
    // A negative limit is none. With a limit of 2, the second death gives ReviveCount 1 and
    // passes, the third gives 2 and doesn't.
    return rule->maxReviveCount < 0 || ReviveCount() < rule->maxReviveCount;
}
void ArenaSystem::AwaitRevival() {
    const NetworkService* service = ArenaLink::ServiceOf(*_body);
    const ArenaRule* rule = service ? service->Rule() : nullptr;
    if (!rule || !CanRevive()) return;
    const int32_t delay = IsBot ? rule->botAutoReviveDelay : rule->reviveDuration;
    // A delay below 1 leaves _reviveTime as it was.
    if (delay >= 1) _reviveTime = service->ToClientTick(LastDeadTime + delay);
}
/// By the clock: a moment that goes by slowly here doesn't hold up the server.
float ArenaSystem::ReviveDuration() const { return float(std::max<int64_t>(0, _reviveTime - TimeUtil::GetCurrentClientTick())) / 1000; }
bool ArenaSystem::CanReviveDirectly() const {
    const NetworkService* service = ArenaLink::ServiceOf(*_body);
    return service && service->Rule() && Arena_ReviveType(service->Rule()->reviveType) == Arena_ReviveType::Select && !IsBot &&
           ArenaLink::IsOwned(*_body) && CanRevive() && ViewLoader::Instance().CurrentViewType() == ViewType::BattleView;
}

/// Null where nobody comes back.
static const ArenaRule* ReviveRuleOf(const IActor& actor) {
    const NetworkService* service = ArenaLink::ServiceOf(actor);
    const ArenaRule* rule = service ? service->Rule() : nullptr;
    return rule && Arena_ReviveType(rule->reviveType) != Arena_ReviveType::None ? rule : nullptr;
}
int32_t ArenaSystem::GetRemainFreeReviveCount() const {
    constexpr int32_t Endless = 999;
    const ArenaRule* rule = ReviveRuleOf(*_body);
    if (!rule) return 0;
    // With 2 free revivals the first death leaves 2 - 1 + 1 = 2, and the fourth leaves -1.
    return rule->maxReviveCount == -1 ? Endless : ArenaRows().GetFreeReviveCount(rule->gameType) - TotalDeath + 1;
}
int32_t ArenaSystem::GetRemainCrystalReviveCount() const {
    const ArenaRule* rule = ReviveRuleOf(*_body);
    return rule ? ArenaRows().GetMaxReviveCount(rule->gameType) - ReviveCount() : 0;
}
Ptr<GameResourceData> ArenaSystem::GetReviveCost() const {
    const NetworkService* service = ArenaLink::ServiceOf(*_body);
    return service ? ArenaRows().CreateReviveCost(service->GameType()) : nullptr;
}

}  // namespace game
