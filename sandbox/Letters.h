#pragma once

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Puts gifts to others. Sums and piles of one kind are one.
void AddGifts(List<Ptr<RewardGenData>>& gifts, const List<Ptr<RewardGenData>>& more);

/// For what comes again and again: a letter of that title that still waits takes it in, and tells of the latest. So whoever has been away
/// for long finds one, and his friends' letters beside it.
void AddToLetter(List<Ptr<MailSchema>>& box, const Ptr<MailSchema>& latest);

}  // namespace game
