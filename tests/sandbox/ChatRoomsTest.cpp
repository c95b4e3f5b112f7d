/*
 * Checks how long a private note is kept for those who haven't fetched it.
 */
#include "sandbox/chat/ChatRooms.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ChatRooms, ANoteWaitsForWhoeverIsAwayForDays) {
    constexpr int64_t Day = 86'400'000;
    ChatRooms rooms{""};
    ChatRoomState& notes = *rooms.Find(ChatRoomType::Private, "anna:bert", true);
    notes.awaits = {"anna", "bert"};
    rooms.Add(notes, {.user = "anna", .text = "Until Sunday"}, Day);
    rooms.Forget(6 * Day);
    ASSERT_EQ(rooms.Count(), 1u);
    EXPECT_EQ(notes.lines.size(), 1u);
    // The note dates from day 1, so it has waited five days at the first call and eight at this
    // one.
    rooms.Forget(9 * Day);
    EXPECT_EQ(rooms.Count(), 0u) << "rooms in which nothing waits would fill the chat";
}

}  // namespace
}  // namespace game
