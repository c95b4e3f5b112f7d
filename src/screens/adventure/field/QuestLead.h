#pragma once

#include "account/adventure/Entity.h"
#include "account/adventure/Quest.h"
#include "engine/base/PerWorld.h"

namespace game {

/// From any screen to what comes next in a quest, and there it begins: nobody is asked on the way, and nobody walks far.
class QuestLead {
public:
    /// False: it leads nowhere now.
    static bool Begin(Quest& quest);
    /// The same, or at least onto the road.
    static void SetOutFor(int32_t questId);
    /// To a lamp for which the story has come far enough: its night begins there, and the road goes on from it.
    static bool BeginAt(int32_t lampUid);
    /// To somebody or something, without beginning anything.
    static bool GoTo(const Entity& entity);
    /// What follows on it, as soon as the field is free.
    static void BeginNextOf(const Quest& quest) { *awaited = quest.Data().questId; }
    /// The player has something else on his mind.
    static void Forget() { *awaited = 0; }
    /// Each frame of a field on which nothing else goes on: the last steps.
    static void GoOn();

    /// Onto the field, to that place, over whatever screen is open.
    static void Travel(int32_t areaId, float x, float z, float rot);

private:
    static inline PerWorld<int32_t> awaited;  // the quest that begins once the party is there; 0: none
};

}  // namespace game
