#include "text/KoreanUtil.h"

#include <gtest/gtest.h>

using namespace game;

TEST(KoreanUtil, ParticlesFollowTheSyllableBeforeThem) {
    const struct {
        const char *text, *fixed;
    } cases[] = {
        {"책(이)가", "책이"},
        {"사과(이)가", "사과가"},
        {"물(으)로", "물로"},  // this one consonant counts as none here
        {"집(으)로", "집으로"},
        {"바다(으)로", "바다로"},
        {"물(을)를", "물을"},
        {"빵(와)과", "빵과"},
        {"우유(와)과", "우유와"},
        {"(을)를 찾았다", "을 찾았다"},
        {"검사 [ff0000]Ann[-](이)가", "검사 [ff0000]Ann[-]가"},
        {"ABC(을)를", "ABC를"},
        {"ㅋ(을)를", "ㅋ를"},
        {"집(이)가(을)를", "집이를"},  // the second looks at the first as it was written
        {"집(밖)에서", "집(밖)에서"},
        {"é(이)가", "é가"},
        {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(KoreanUtil::ReplaceJosa(c.text), c.fixed) << c.text;
}
