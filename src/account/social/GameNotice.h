#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct RecordType;
}

namespace game {

struct LocalizedMsgSchema;

namespace SDK {

/// What the operator says to everybody who is playing now. The notices that an account keeps to read later are GameNoticeSchema.
struct GameNotice {
    enum Kind : int32_t { Panel = 1, Scrolling = 2, Once = 3 };  // in the chat's own panel; while it counts; once on each device

    String _id;
    int32_t type = 0;
    String msg;
    List<Ptr<LocalizedMsgSchema>> locals;
    bool active = false;
    int64_t expireTime = 0;  // server time; 0: never
    float duration = 0;      // seconds of one showing; 0: as long as the banner likes
    int64_t revId = 0;       // rises with its content; 0: its texts tell whether it is the same

    bool IsExpired() const;
    /// In the language of that code, else as it stands.
    const String& GetMsg(std::string_view code) const;
    static bool Equals(const GameNotice* a, const GameNotice* b);

    static const RecordType Type;
};

}  // namespace SDK
}  // namespace game
