/*
 * Checks how a member's name is turned into a kind, a list of words, a spoken text and a sign.
 * Understand splits the name and finds its kind; Say and SignOf then work on the words alone.
 */
#include "tools/content/layout/Names.h"

#include <gtest/gtest.h>

using namespace content;

TEST(Names, SayKindWordsAndSign) {
    using Kind = MemberKind;
    // In "labelPrevLevel" the prefix gives the kind and is dropped, the rest is split at capitals,
    // and Say writes "prev" out as "Previous". "HPBar" shows that a run of capitals stays one
    // word, and "labelYes2" that a closing digit is dropped, while "t4" keeps its own.
    // "switcherIsLocked" keeps "is" among its words, but Say leaves it out.
    const struct {
        const char* name;
        Kind kind;
        Words words;
        const char *said, *sign;
        // Left out in the rows that expect false; the two labels meant for buttons set it.
        bool isCaption = false;
    } cases[] = {
        {"labelPrevLevel", Kind::Label, {"prev", "level"}, "Previous level", "levelup"},
        {"listReward", Kind::List, {"reward"}, "Reward", "gift"},
        {"texPortrait", Kind::Picture, {"portrait"}, "Portrait", ""},
        {"switcherIsLocked", Kind::State, {"is", "locked"}, "Locked", "lock"},
        {"labelRemainTime", Kind::Label, {"remain", "time"}, "Time left", "clock"},
        {"labelEnchantBtn", Kind::Label, {"enchant"}, "Enchant", "levelup", true},
        {"labelYes2", Kind::Label, {"yes"}, "Yes", "", true},
        {"barFillerExp", Kind::Gauge, {"exp"}, "Experience", "levelup"},
        {"teamFilterTab", Kind::Tabs, {"team", "filter"}, "Company filter", "team"},
        {"infoBeforeTargetEquip", Kind::Panel, {"before", "target", "equip"}, "Before target gear", "bag"},
        {"listT4Units", Kind::List, {"t4", "units"}, "T4 units", "hero"},
        {"OnClickStartBattleBtn", Kind::Button, {"start", "battle"}, "Start battle", "sword"},
        {"OnEvent_InviteClick", Kind::Button, {"invite"}, "Invite", ""},
        {"rootLevelUpEffect", Kind::None, {"level", "up", "effect"}, "Level up effect", "sound"},
        {"sprRarityFrame", Kind::Icon, {"rarity", "frame"}, "Rarity frame", ""},
        {"HPBar", Kind::Gauge, {"hp"}, "Life", "heart"},
        {"_cachedGameNotices", Kind::None, {"cached", "game", "notices"}, "Cached game notices", ""},
    };
    for (const auto& c : cases) {
        const NameMeaning meaning = Understand(c.name);
        EXPECT_EQ(meaning.kind, c.kind) << c.name;
        EXPECT_EQ(meaning.words, c.words) << c.name;
        EXPECT_EQ(meaning.isCaption, c.isCaption) << c.name;
        EXPECT_EQ(Say(meaning.words), c.said) << c.name;
        // An empty sign is a valid answer: no sign was found for these words.
        EXPECT_EQ(SignOf(meaning.words), c.sign) << c.name;
    }
}
