#pragma once

#include "core/RecordBasics.h"

namespace game {

struct AdventureCore_AdventurePlaySchema;
struct AdventureCore_EntitySchema;
struct AdventureCore_QuestGroupSchema;

/// The difference that the client sends when it brings the server's adventure up to date.
struct AdventureSyncContext {
    Ptr<AdventureCore_AdventurePlaySchema> play;
    List<int32_t> remEntityIds = Empty;
    List<Ptr<AdventureCore_EntitySchema>> addEntities = Empty;
    List<int32_t> remQuestGroupIds = Empty;
    List<Ptr<AdventureCore_QuestGroupSchema>> addQuestGroups = Empty;
    static const RecordType Type;
};

}  // namespace game
