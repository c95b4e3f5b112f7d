#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

struct ExpeditionSchema;

/// Sends squads out. Of one the player hears why it stays; of several, those go that can, as many as battles are left. True: somebody is
/// on the way.
struct StartExpeditionSequence {
    static void Run(const List<Ptr<ExpeditionSchema>>& expeditions, RequestSequence::ResultCallback callback);
    /// Whether a squad would go. The player hears why it doesn't.
    static bool Check(const ExpeditionSchema& expedition);
    /// Those that would go now, if there were enough oil for all.
    static List<Ptr<ExpeditionSchema>> Startable(const List<Ptr<ExpeditionSchema>>& expeditions);
    /// What all of them cost together.
    static int32_t EnergyOf(const List<Ptr<ExpeditionSchema>>& expeditions);
    /// Where there is lamp oil. Whoever comes back from there to the road finds this open again.
    static void OfferEnergy(const char* words);
};
/// Fetches home who is back, and shows what they have brought.
struct GetExpeditionRewardSequence {
    static void Run(const List<Ptr<ExpeditionSchema>>& expeditions, RequestSequence::ResultCallback callback);
};

}  // namespace game
