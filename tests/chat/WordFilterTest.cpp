/*
 * Checks how chat masks and bans words, and how messages and private rooms are written for the
 * peers who read them. The filter test imports each list into a filter of its own. The screen
 * tests go through the static WordLists instead, so they keep the old lists, put in their own and
 * give the old ones back at the end. The protocol test compares with fixed texts.
 */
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
        // A new filter for each case, so that no mark or word of one list can reach the next.
        WordFilter filter("test");
        filter.Import(c.list);
        // One star stands for one letter and the blanks inside a match stay, so "a b a d day"
        // becomes "a * * * day".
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

/// Korean letters meet over blanks, and endings look like what nobody has said.
TEST(WordScreen, TheBuiltInListsLeaveHarmlessWordsAlone) {
    const String banned = WordLists::banned, allowed = WordLists::allowed;
    // Loaded and asserted before the lists are replaced: a failed ASSERT returns at once and would
    // otherwise leave the wrong lists behind.
    const auto lists = Json::Load("content/table/WordLists.json");
    ASSERT_TRUE(lists);
    WordLists::banned = WordLists::Joined((*lists)["banned"]);
    WordLists::allowed = WordLists::Joined((*lists)["allowed"]);
    // "다시 발동돼요" holds 시발 across its blank, and the second loop expects those same letters to be
    // banned in "시발 뭐야".
    for (const char* harmless :
         {"레이드 하자 지금", "스킬이 다시 발동돼요", "다시발견", "나 치료해 줘", "너무 지나치게 강해요", "1번 번호로 불러요",
          "아까 보지 그랬어", "안 자지?", "램프가 꺼져 있어요", "제가 자꾸 죽어버려요", "언니 미안해요", "상자 위에 있어요", "무지개 소리",
          "전염병", "엄마 약속해요", "Pass me the glass, peacock"})
        EXPECT_EQ(WordScreen::Filter(harmless), harmless);
    for (const char* rude :
         {"시발 뭐야", "아시발", "개 새 끼", "이 병신아", "닥쳐!", "너 꺼져", "야 이 새끼야", "you idiot!", "oh shit!", "Pricks."})
        EXPECT_TRUE(WordScreen::IsBanned(rude)) << rude;
    WordLists::banned = banned;
    WordLists::allowed = allowed;
}

TEST(ChatProtocol, EnvelopesAndRoomsAreThoseThatPeersKnow) {
    const Crypto key("AAECAwQFBgcICQoLDA0ODw==");
    // The expected body is fixed, so the same key and message must give the same text each time; a
    // random part would break this.
    EXPECT_EQ(ChatEnvelope::Close(key, R"({"msg":"hi"})"), "KE6OvJdUeze67H0mQVfRNQ==");
    const auto opened = ChatEnvelope::Open(key, *Json::Parse(R"({"body":"KE6OvJdUeze67H0mQVfRNQ=="})"));
    ASSERT_TRUE(opened);
    EXPECT_EQ((*opened)["msg"].Text(), "hi");
    // A body that is cut short, empty or missing, and JSON that isn't an object, must all give an
    // empty result instead of throwing.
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
