/*
 * Checks that the pages of a text take over the colour tags of the pages before them, closing ones
 * too, but not [b].
 */
#include <gtest/gtest.h>

#include "ui/TextPages.h"

namespace game {

TEST(TextPages, ColoursGoOnOverThePagesOfAText) {
    const List<String> pages{String("A [FF0000]red "), String("word[-] and [b]"), String("a plain one")};
    const List<String> restored = TextPages::GetRestoredMsgs(pages);
    EXPECT_EQ(restored[0], "A [FF0000]red [-]");
    EXPECT_EQ(restored[1], "[FF0000]word[-] and [b]");
    EXPECT_EQ(restored[2], "[FF0000][-]a plain one");
}

}  // namespace game
