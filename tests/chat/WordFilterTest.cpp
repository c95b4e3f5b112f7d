#include <gtest/gtest.h>

#include "arena/chat/ChatProtocol.h"
#include "arena/chat/Letters.h"
#include "arena/chat/WordFilter.h"
#include "arena/chat/WordScreen.h"
#include "content/WordLists.h"
#include "server/Envelope.h"

namespace game {

TEST(WordFilter, EachTypeMasksWhatItMeans) {
    const struct {
        const char *list, *text, *masked;
    } cases[] = {
        {"**1+**\nbad", "bad bad badx", "*** *** badx"},
        {"bad", "a b a d day", "a * * * day"},
        {"bad", "BAD", "***"},
        {"**cs+**\nbad", "BAD bad", "BAD ***"},
        {"**2**b d\nx", "b d bd x", "* * bd *"},
        {"**4**(\nbad", "bad", "bad"},  // a damaged line ends the list
        {"bad\n**4**(\nx", "bad x", "*** x"},
        {"*\n##\nbad", "good", "good"},  // whatever would match everything is left out
        {"// bad\n<<bad", "bad", "bad"},
        {"b$d", "bid", "***"},
        {"b\\*d", "b*d bxd", "*** bxd"},
        {"나빠", "나 빠요", "* *요"},
    };
    for (const auto& c : cases) {
        WordFilter filter("test");
        filter.Import(c.list);
        EXPECT_EQ(Letters::ToText(filter.MatchReplace(Letters::Of(c.text), 100, U'*').text), c.masked) << c.list << " / " << c.text;
    }
}

TEST(WordScreen, AllowedWordsShieldBannedOnes) {
    const String banned = WordLists::banned, allowed = WordLists::allowed;
    WordLists::banned = "ab";
    WordLists::allowed = "abc";
    EXPECT_EQ(WordScreen::Filter("abc ab"), "abc **");
    EXPECT_FALSE(WordScreen::IsBanned("abc"));
    EXPECT_TRUE(WordScreen::IsBanned("abc ab"));
    WordLists::banned = banned;
    WordLists::allowed = allowed;
}

TEST(ChatProtocol, EnvelopesAndRoomsAreThoseThatPeersKnow) {
    const Crypto key("AAECAwQFBgcICQoLDA0ODw==");
    EXPECT_EQ(ChatEnvelope::Close(key, R"({"msg":"hi"})"), "KE6OvJdUeze67H0mQVfRNQ==");
    const auto opened = ChatEnvelope::Open(key, *Json::Parse(R"({"body":"KE6OvJdUeze67H0mQVfRNQ=="})"));
    ASSERT_TRUE(opened);
    EXPECT_EQ((*opened)["msg"].Text(), "hi");
    for (const char* wrong : {R"({"body":"KE6O"})", R"({"body":""})", R"({})", R"("x")", "3"})
        EXPECT_FALSE(ChatEnvelope::Open(key, *Json::Parse(wrong))) << wrong;

    EXPECT_EQ(ChatPrivateRoom::IdOf("B", "A"), "A_(*private*)_B");
    EXPECT_EQ(ChatPrivateRoom::OtherOf("A_(*private*)_B", "A"), "B");
    EXPECT_TRUE(ChatPrivateRoom::OtherOf("A", "A").IsNull());
    EXPECT_TRUE(ChatPrivateRoom::IsOf("A_(*private*)_B", "B"));
    EXPECT_FALSE(ChatPrivateRoom::IsOf("A_(*private*)_B", "C"));
    EXPECT_FALSE(ChatPrivateRoom::IsOf("A_(*private*)_A", "A"));
}

}  // namespace game
