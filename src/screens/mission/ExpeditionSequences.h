#pragma once

#include "screens/guide/RequestSequence.h"

namespace game {

struct ExpeditionSchema;

/// Sends squads out. Of one the player hears why it stays; of several, those go that can, as many as battles and oil are left. True:
/// somebody is on the way.
struct StartExpeditionSequence {
    static void Run(const List<Ptr<ExpeditionSchema>>& expeditions, RequestSequence::ResultCallback callback);
    /// Those that would go now.
    static List<Ptr<ExpeditionSchema>> Startable(const List<Ptr<ExpeditionSchema>>& expeditions);
};
/// Fetches home who is back, and shows what they have brought.
struct GetExpeditionRewardSequence {
    static void Run(const List<Ptr<ExpeditionSchema>>& expeditions, RequestSequence::ResultCallback callback);
};

}  // namespace game
