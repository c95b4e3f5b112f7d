#pragma once

#include "account/economy/Deal.h"

namespace game {

struct RaidOfficeSlotData;
struct RaidSchema;

/// The Night Watch's office, where a company lends its heroes to others: each place that was taken when the book is closed earns pay.
struct RaidOfficeDeals {
    static bool IsOpen(const RaidSchema& raid, const RaidOfficeSlotData& slot);
    static int32_t CountOpen(const RaidSchema& raid);
    static int32_t CountLent(const RaidSchema& raid);
    /// False: there is no such place for him. `actorId` may be the null id, which empties the place.
    static bool CanAssign(const TeamSchema& team, int32_t slotId, const String& actorId);
    /// The book has been closed since the team was last here: counts who was out. True if so.
    static bool CloseBook(RaidSchema& raid, int64_t now);
    static int32_t Pay(const RaidSchema& raid, int64_t now);  // due, or what tomorrow would bring
    static Deal TakePay(RaidSchema& raid);
    /// Others have asked for these heroes of the team; `told` says how often in all.
    static Deal CountHired(const TeamSchema& team, const List<Ptr<ActorSchema>>& told);
};

}  // namespace game
