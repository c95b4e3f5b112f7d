/*
 * Checks the texts that ItemDescTool builds for items: names, kinds, amounts, grades and the days
 * on which festival things are good. Item rows come from GameData and words from GameTexts, and a
 * text needs both, so the fixture holds the two together. The festival test also replaces the
 * clock and the language, which are shared by the whole process, and puts them back at its end.
 */
#include "account/item/ItemDescTool.h"

#include "account/item/ItemSchemaUtil.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "data/PlanSchemaUtil.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"
#include "text/StringResourceManager.h"

namespace game {
namespace {

// The texts are short made-up words, so each expected string shows which key it was built from.
class ItemTexts : public testing::Test {
protected:
    const GameData data{{"ItemBalanceData", R"({"itemDataMap": {"10": {"itemType": 10, "kindType": 1},
        "5001": {"itemType": 5001, "kindType": 2, "setBonusTypes": [4]}, "50001": {"itemType": 50001, "kindType": 23, "expAmount": 250}}})"}};
    const GameTexts texts{R"({"ItemName_10": "Poker", "ItemName_5001": "Coat", "ItemNamePrefix_3": "Gilded", "Item_Set_4": "Harbour set",
        "ItemActorCardName": "{0}'s card", "ActorName_3": "Tilla", "ActorName_5": "Kew", "ItemName_69998": "Any card",
        "ItemKindDesc_ExpPotion": "{0} practice", "ItemKindType_NormalWeapon": "weapons", "ItemKindType_BodyArmor": "coats",
        "ItemKindType_AllArmor": "clothes", "ItemKindType_All": "everything", "ItemKindType_Accessory": "trinkets"})"};
};

// The arguments 4, 12 and 3 turn into the set's name, the "+12" and the prefix from
// ItemNamePrefix_3. A set or level of 0 leaves no trace in the name.
TEST_F(ItemTexts, FullNamesTellWhatIsSpecial) {
    const ItemDescTool::NameParts plain{.color = false};
    EXPECT_EQ(ItemDescTool::GetItemName(5001, 4, 2, 12, 3, nullptr, plain), "Gilded Coat +12 [Harbour set]");
    // Without the plain parts the name is wrapped in a colour tag, which must be closed by "[-]".
    EXPECT_EQ(ItemDescTool::GetItemName(10, 0, 1, 0, 1), "[" + ItemDescTool::GetGradeColorForText(1) + "]Poker[-]");
    ItemBuffOpResultData bonus;
    bonus.categoryType = ItemBuffOpCategoryType::HeroBonus;
    bonus.reqHeroRaceTypes = {3, 5};
    // Only the second option carries a hero bonus; the default one in front of it adds nothing to
    // the name. The heroes follow in the order of reqHeroRaceTypes.
    const ItemDescTool::Options options{ItemBuffOpResultData(), bonus};
    EXPECT_EQ(ItemDescTool::GetItemName(10, 0, 1, 0, 1, &options, plain), "Poker [Tilla, Kew]");
    EXPECT_EQ(ItemDescTool::GetItemName(11, 0, 1, 0, 1), "") << "no such item";
}

// Unlike the full name, this shorter call needs no item row: 60003 is named from race 3, and
// 27301, which has no text either, comes back as its key. A description without a row is empty.
TEST_F(ItemTexts, NamesAndDescriptionsFollowTheKind) {
    EXPECT_EQ(ItemDescTool::GetItemName(60003), "Tilla's card");
    EXPECT_EQ(ItemDescTool::GetItemName(69998), "Any card");
    EXPECT_EQ(ItemDescTool::GetItemName(27301), "ItemName_27301");
    EXPECT_EQ(ItemDescTool::BuildItemDesc(50001), "250 practice");
    EXPECT_EQ(ItemDescTool::BuildItemDesc(12), "");
    // The name of 60003 was already built above, so a kept copy of the old wording would fail
    // here.
    Localizer::AddTable(R"({"ItemActorCardName": "Card of {0}"})");
    EXPECT_EQ(ItemDescTool::GetItemName(60003), "Card of Tilla") << "new texts are seen";
}

// The three kinds body, head and sub fold into one word when all are present, and all five kinds
// fold into "everything". The order of the words doesn't follow the input: {accessory, body} gives
// coats first.
TEST_F(ItemTexts, KindsAreNamedTogether) {
    const int32_t weapon = 1, body = 2, accessory = 3, head = 5, sub = 6;
    EXPECT_EQ(ItemDescTool::BuildItemKindTypeName({body, head, sub, weapon, accessory}), "everything");
    EXPECT_EQ(ItemDescTool::BuildItemKindTypeName({body, head, sub, weapon}), "weapons, clothes");
    EXPECT_EQ(ItemDescTool::BuildItemKindTypeName({accessory, body}), "coats, trinkets");
    EXPECT_EQ(ItemDescTool::BuildItemKindTypeName(weapon), "weapons");
    EXPECT_EQ(ItemDescTool::BuildItemKindTypeName(20), "");
}

TEST_F(ItemTexts, AmountsAreSharesOrPoints) {
    // Rates arrive already in percent, not as fractions: 12.44 becomes "12.4%", and a whole 5
    // keeps its decimal. Points are shown whole, with a comma between thousands.
    EXPECT_EQ(ItemDescTool::BuildItemBuffOpAmount(int32_t(ActorAbilityType::HpRate), 12.44f), "12.4%");
    EXPECT_EQ(ItemDescTool::BuildItemBuffOpAmount(int32_t(ActorAbilityType::Hp), 1234.4f), "1,234");
    EXPECT_EQ(ItemDescTool::BuildItemBuffOpAmount(int32_t(ActorAbilityType::RangeAtkRate), 5), "5.0%");
    EXPECT_EQ(ItemDescTool::BuildItemGradeIcon(7), "Frame_Icon_Equip_Grade_SS");
    // Grade 9 falls back to the D icon instead of making up a file name.
    EXPECT_EQ(ItemDescTool::BuildItemGradeIcon(9), "Frame_Icon_Equip_Grade_D");
    EXPECT_EQ(ItemDescTool::GetGradeColorForText(8), "000000");
}

/// Slips and money that were left over are good again when their festival comes.
TEST(FestivalThings, SayWhenTheyAreGood) {
    // A clock the loop can set: now and zone are plain fields, changed before every Reset.
    struct Calendar : Clock {
        int64_t now = 0, zone = 0;
        int64_t UtcMs() const override { return now; }
        int64_t MonotonicMs() const override { return 0; }
        int64_t LocalOffsetMs(int64_t) const override { return zone; }
    } calendar;
    // Neither item has dates of its own. Slip 27310 takes them from the gotcha that costs it, and
    // money 27710 from the shop group whose product is priced in it. The season runs across New
    // Year.
    const GameData data{{"ItemBalanceData", R"({"itemDataMap": {"27310": {"itemType": 27310, "kindType": 32}, "27710": {"itemType": 27710}},
                            "shopDatas": [{"shopType": 90, "groups": [{"startTime": "20 November", "endTime": "12 February",
                            "productCandidateTables": [{"products": [{"price": {"type": 400, "item": {"type": 27710}}}]}]}]}]})"},
                        {"GotchaBalanceData", R"({"gotchas": [{"gotchaId": 10010, "startPickableTime": "20 November",
                            "endPickableTime": "12 February", "costs": [{"type": 400, "item": {"type": 27310}}]}]})"}};
    // The end, 12 February, is exclusive, so the 11th is the last good day. At midnight on the
    // 12th the next season is told instead, with both its ends; on 20 November it has begun and
    // only the end is left.
    const struct {
        DateTime now;
        const char *english, *korean;
    } cases[] = {
        {{2027, 2, 11, 12}, ". Good until 11 Feb 2027.", "요. 2027.2.11까지 쓸 수 있어요."},
        {{2027, 2, 12}, ". Good from 20 Nov 2027 until 11 Feb 2028.", "요. 2027.11.20부터 2028.2.11까지 쓸 수 있어요."},
        {{2027, 11, 20}, ". Good until 11 Feb 2028.", "요. 2028.2.11까지 쓸 수 있어요."},
    };
    constexpr size_t Zones = 2;  // in Seoul they are over at nine in the morning, and the last whole day is the same
    // One counter walks through cases and zones: i = 3 is case 3 / 2 = 1 in zone 3 % 2 = 1, nine
    // hours ahead of UTC.
    for (size_t i = 0; i < std::size(cases) * Zones; ++i) {
        const auto& c = cases[i / Zones];
        calendar.zone = i % Zones == 0 ? 0 : 9 * PlanSchemaUtil::OneHour;
        calendar.now = c.now.WallMs();
        // The clock must be set before Almanac::Turn, because Now() is read for it.
        TimeUtil::Reset(calendar);
        Almanac::Turn(Now());
        for (const auto& [language, code, words] :
             {std::tuple(SystemLanguageId::English, "en", c.english), std::tuple(SystemLanguageId::Korean, "ko", c.korean)}) {
            // The texts and the language setting have to change together, before any description
            // is built.
            const GameTexts texts = GameTexts::World(code);
            StringResourceManager::SetLanguage(language);
            // Only the ending is compared, since the words before it come from the world's own
            // texts.
            for (const int32_t slipOrMoney : {27310, 27710})
                EXPECT_TRUE(ItemDescTool::BuildItemDesc(slipOrMoney).View().ends_with(words)) << ItemDescTool::BuildItemDesc(slipOrMoney);
        }
    }
    StringResourceManager::SetLanguage(SystemLanguageId::English);
    // The calendar is a local of this test, so the clock is reset before it goes out of scope.
    TimeUtil::Reset();
}

}  // namespace
}  // namespace game
