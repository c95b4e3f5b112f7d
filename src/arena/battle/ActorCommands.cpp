#include "arena/battle/ActorCommands.h"

#include <algorithm>
#include <utility>

#include "arena/battle/ArenaLink.h"
#include "arena/battle/CmdBatch.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/stage/Stage.h"
#include "core/TimeUtil.h"
#include "engine/base/Log.h"

namespace game::ArenaNet {

const Known<ExecActorCmd> execActorCmd(Everywhere);
const Known<OnActorExecCmd> onActorExecCmd(Everywhere);

void ExecActorCmd::Request(const ::Arena::Protocol::ExecCmd& batch, IActor& actor) {
    EmitAck(&batch, [who = Ref<IActor>(&actor)](Arena::ResultCode result) {
        if (result == Arena::ResultCode::Ok) return;
        // Who came along stands here after the end, too, and the server has sent him home.
        const bool isForGood = result == Arena::ResultCode::NoControl || result == Arena::ResultCode::NoActor;
        if (ArenaLink* link = who ? ArenaLink::Of(*who) : nullptr) link->Refused(isForGood);
    });
}

/// What a quiet line has kept comes all at once: between one deed and the next he has walked on.
static void CatchUp(IActor& actor, ArenaLink& link, int64_t told, int64_t now) {
    constexpr int64_t Late = 1000, Step = 50;  // ms
    const int64_t before = std::exchange(link.lastTold, told);
    MoveTask* walk = now - told > Late ? actor.ActionSystem().Task<MoveTask>(false) : nullptr;
    for (int64_t time = std::max(before, told - 10 * Late); walk && walk->IsActive() && time < told; time += Step)
        walk->Update(actor, float(Step) / 1000);
}

void OnActorExecCmd::Process(const ::Arena::Protocol::ExecCmd& batch) {
    IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(batch.id()) : nullptr;
    if (!actor) {  // before the first ones stand here there is nothing to miss
        if (Stage::PlayerActor()) LogWarning("nobody here is " + std::to_string(batch.id()) + ", who has done something");
        return;
    }
    ArenaLink* link = ArenaLink::Of(*actor);
    if (link) CatchUp(*actor, *link, batch.timestamp(), Service().ToServerTick(TimeUtil::GetCurrentClientTick()));
    if (link && Service().Policy().localLag > 0 &&
        batch.executeaction_size() > 0) {  // a walk that travelled by itself ends where a skill begins
        ++link->lastOrder;
        actor->ActionSystem().ForceStop();
    }
    CmdBatch::Run(batch, *actor);
}

}  // namespace game::ArenaNet
