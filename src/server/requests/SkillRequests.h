#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

namespace GameRequest {

/// Raises the skill skillId (sid of the hero's SkillSchema) of the hero actorId by levelUpCount levels.
struct LevelUpActorSkill {
    struct RequestData {
        String actorId;
        int32_t skillId = 0;
        int32_t levelUpCount = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(LevelUpActorSkill, GameRequestOption::NoOption)
};

/// Chooses the awakening skill sid of skill type type for the hero.
struct SelectActorAwkSkill {
    struct RequestData {
        String actorId;
        int32_t sid = 0;
        int32_t type = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SelectActorAwkSkill, GameRequestOption::NoOption)
};

/// Clears the hero's awakening skill sid.
struct UnselectActorAwkSkill {
    struct RequestData {
        String actorId;
        int32_t sid = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UnselectActorAwkSkill, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
