#pragma once

#include "core/RecordBasics.h"

namespace game {
struct ActorSchema;
}

namespace game::Arena::Virtual {

/// A hero as he goes into a game, and for whom.
struct ActorInfo {
    Ptr<ActorSchema> schema;
    String teamName = Empty;
    String guildId = Empty, guildName = Empty;
    int32_t guildMark = 0;

    /// The id of a hero whom the game lends for one battle: screens know him by it (Global::IsTempObjectId).
    static String LentId(const String& id) { return "temp@" + id; }
    /// The hero as he is.
    static Ptr<ActorInfo> Create(Ptr<ActorSchema> hero, const String& teamName = Empty);
    /// A copy whose only equipment is that of the preset, completed from preset 0: whatever is worked out of him counts exactly that.
    static Ptr<ActorInfo> Create(const ActorSchema& hero, int32_t equipPresetIdx);
};

}  // namespace game::Arena::Virtual
