#pragma once

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Puts gifts to others. Sums and piles of one kind are one.
void AddGifts(List<Ptr<RewardGenData>>& gifts, const List<Ptr<RewardGenData>>& more);

/// For what comes again and again: letters of that title that have come since then are one, which tells of the latest and of how many
/// days it is. So whoever has been away for long finds one, and his friends' letters beside it. What a client has once read it never reads
/// again: what it knows stays as it is until the next sign-in.
void JoinLetters(List<Ptr<MailSchema>>& box, std::string_view title, int64_t since);

}  // namespace game
