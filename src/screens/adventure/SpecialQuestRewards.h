#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"

namespace game {

struct AdventureSyncContext;
struct SpecialQuestPackSchema;

/// Asks for the rewards of special quests as soon as the server knows that they are done.
///
/// Each is marked in the account before it is asked for, so that none is asked for twice in one session.
class SpecialQuestRewards {
public:
    /// After a sync, for the quest groups that it brought.
    static void CheckSpecialQuestCompletion(const Ptr<AdventureSyncContext>& sent);
    /// Once after the sign-in: what an earlier session didn't get to. Shows nothing.
    static void RecoverSpecialQuestCompletion();
    /// When all quests of the pack are done, offers to fetch its own reward.
    static void CheckSpecialQuestPackCompletion(int32_t questPackType);
};

}  // namespace game
