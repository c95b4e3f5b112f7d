#include "arena/battle/ActorCommands.h"

#include "arena/battle/ArenaLink.h"
#include "arena/battle/CmdBatch.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "engine/base/Log.h"

namespace game::ArenaNet {

const Known<ExecActorCmd> execActorCmd(Everywhere);
const Known<OnActorExecCmd> onActorExecCmd(Everywhere);

void ExecActorCmd::Request(const ::Arena::Protocol::ExecCmd& batch, IActor& actor) {
    EmitAck(&batch, [who = Ref<IActor>(&actor)](Arena::ResultCode result) {
        if (result == Arena::ResultCode::Ok) return;
        if (ArenaLink* link = who ? ArenaLink::Of(*who) : nullptr) link->Refused(result == Arena::ResultCode::NoControl);
    });
}

void OnActorExecCmd::Process(const ::Arena::Protocol::ExecCmd& batch) {
    IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(batch.id()) : nullptr;
    if (!actor) {  // before the first ones stand here there is nothing to miss
        if (Stage::PlayerActor()) LogWarning("nobody here is " + std::to_string(batch.id()) + ", who has done something");
        return;
    }
    ArenaLink* link = Service().Policy().localLag > 0 && batch.executeaction_size() > 0 ? ArenaLink::Of(*actor) : nullptr;
    if (link) {  // a walk that travelled by itself ends where a skill begins
        ++link->lastOrder;
        actor->ActionSystem().ForceStop();
    }
    CmdBatch::Run(batch, *actor);
}

}  // namespace game::ArenaNet
