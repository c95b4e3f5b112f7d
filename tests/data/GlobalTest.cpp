/*
 * Checks the small helpers of Global: object ids that carry their time of creation, ids made by a
 * fixed rule, the mapping between item kinds and equipment slots, and bit tests on signed numbers.
 */
#include "data/Global.h"

#include <gtest/gtest.h>

#include "core/TimeUtil.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Log.h"

using namespace game;

TEST(ObjectIds, HoldTheirSecondAndAreNeverTheSame) {
    // Fixes the clock at 100 ms past a full second. The first eight digits, 65920080, are
    // 1704067200 in hexadecimal, so an id keeps seconds and the 100 ms are lost when it is read
    // back.
    TimeUtil::SyncTick(1704067200100);
    const String first = Global::CreateObjectId(), second = Global::CreateObjectId();
    // The clock is shared, so it is released before anything can fail or another test runs.
    TimeUtil::Reset();
    EXPECT_EQ(first.substr(0, 16), "6592008000000000");
    EXPECT_EQ(second.substr(0, 16), first.substr(0, 16));
    EXPECT_NE(first, second);
    EXPECT_EQ(Global::GetObjectIdTicks(first), 1704067200000);

    // 80000000 is 2^31 seconds. It must be read as unsigned, or it would turn into a date before
    // 1970.
    EXPECT_EQ(Global::GetObjectIdTicks("800000000000000000000001"), 2147483648000);  // after January 2038
    EXPECT_LT(Global::GetObjectIdTicks(Global::CreatePredefinedActorId(2)), 0);
    LogCapture log;
    // Text that is no id gives 0. The second one has the right length of 24 but isn't hexadecimal,
    // and it must leave a trace in the log.
    EXPECT_EQ(Global::GetObjectIdTicks("temp@17"), 0);
    EXPECT_EQ(Global::GetObjectIdTicks("nonsense0000000000000000"), 0);
    EXPECT_TRUE(log.Has("nonsense"));
}

TEST(ObjectIds, ThoseMadeByRuleAreRecognised) {
    // The number fills the last eight digits in hexadecimal, so 11 becomes 0000000B behind the
    // fixed front.
    EXPECT_EQ(Global::CreatePredefinedActorId(11), "FEFEFEFECDCDCDCD0000000B");
    EXPECT_TRUE(Global::IsPredefinedActorId(Global::CreatePredefinedActorId(0)));
    const String bot = Global::CreateRandomMyHeroBotTeamId();
    EXPECT_EQ(bot.size(), 24u);
    EXPECT_TRUE(Global::IsMyHeroBotTeamId(bot));
    EXPECT_FALSE(Global::IsPredefinedActorId(bot));
}

TEST(Equipment, KindsAndSlotsAnswerEachOther) {
    using enum EquipSlotType;
    const auto runes = Global::GetEquipSlotTypes(ItemKindType::RuneSub);
    EXPECT_EQ(std::vector(runes.begin(), runes.end()), (std::vector{RuneSub1, RuneSub2, RuneSub3}));
    // A kind that can't be worn has no slots, and asking for its first one gives None.
    EXPECT_TRUE(Global::GetEquipSlotTypes(ItemKindType::EvolutionMat).empty());
    EXPECT_EQ(Global::GetFirstEquipSlotType(ItemKindType::EvolutionMat), EquipSlotType::None);
    EXPECT_TRUE(Global::CanEquipToSlotOfKindType(ItemKindType::ElStoneSub, ElStoneSub7));
    EXPECT_FALSE(Global::CanEquipToSlotOfKindType(ItemKindType::ElStoneSub, ElStoneMain));
    EXPECT_EQ(Global::GetItemKindType(RuneSub3), ItemKindType::RuneSub);
    EXPECT_EQ(Global::GetItemKindType(Talisman), ItemKindType::Talisman);
    // The way back from slot to kind also has to bear numbers outside the enum.
    EXPECT_EQ(Global::GetItemKindType(EquipSlotType(99)), ItemKindType::None);
}

TEST(Bits, TheSignBitCountsOnlyWhereItShould) {
    // The two values share nothing but the sign bit. CheckTypeOr doesn't count that as a match,
    // IsFlagSet does.
    EXPECT_FALSE(Global::CheckTypeOr(INT32_MIN | 1, INT32_MIN | 2));
    EXPECT_TRUE(Global::IsFlagSet(INT32_MIN | 1, INT32_MIN | 2));
    // 5 and 6 have bit 4 in common, so one shared bit isn't enough for CheckType.
    EXPECT_FALSE(Global::CheckType(5, 6));
    // Both halves are negative on purpose: if the low one were sign-extended when joined, its ones
    // would spill over the high half and -3 would be lost.
    const int64_t skill = Global::MakeLong(-3, -7);
    EXPECT_EQ(Global::GetHighInt(skill), -3);
    EXPECT_EQ(Global::GetLowInt(skill), -7);
}
