#pragma once

#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/object/Ref.h"

namespace game {

class NetworkService;

/// What happens in a room before its battle, for screens, which know no messages. The service's room has changed already.
struct RoomNews {
    enum class What { AllReady, Closed, Came, Left, NewMaster, Heroes, Ready, ShownOut, Bot, Side, Terms };
    /// `teamId`: whom it is about; empty where it is about nobody.
    static void Listen(NetworkService& service, const Living& owner, Func<void(What what, const String& teamId)> hear);
    static void Forget(NetworkService& service, const Living& owner);
};

}  // namespace game
