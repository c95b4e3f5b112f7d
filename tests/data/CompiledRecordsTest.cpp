/*
 * Pins down the compiled form of records byte by byte, then damages it. Records are written with
 * CompiledWriter and compared with known bytes and sizes, so a change of the layout shows up here.
 * The second test cuts and alters such bytes and expects CompiledReader to answer with a
 * CompiledError.
 */
#include <gtest/gtest.h>

#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/CommonRecords.h"
#include "data/GuideRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Compiled.h"

using namespace game;

namespace {

template <class T>
std::vector<uint8_t> Compile(const T& record) {
    CompiledWriter writer;
    writer.Write(&record);
    return writer.Take();
}

}  // namespace

TEST(CompiledRecords, KnownBytesAndSizes) {
    SpecialQuestRewardData reward;
    reward.chance = 5;
    reward.stepQuestName = "ab";
    reward.rewardGens = Empty;
    // The record opens with 9999 as four bytes, lowest first, then chance. Text is 99 (0x63), its
    // length and its letters; a list is 99 and a count of four bytes, here 0.
    EXPECT_EQ(Compile(reward), (std::vector<uint8_t>{0x0F, 0x27, 0, 0, 5, 0, 0, 0, 0x63, 2, 0x61, 0x62, 0x63, 0, 0, 0, 0}));

    BalanceVersion version;
    EXPECT_EQ(Compile(version).size(), 9u);
    EXPECT_EQ(Compile(Tuple2()).size(), 12u);
    PlanSchema plan;
    plan.timeRanges = nullptr;
    plan.conds = nullptr;
    EXPECT_EQ(Compile(plan).size(), 48u);
    EXPECT_EQ(Compile(GameResourceData()).size(), 68u);
    EXPECT_EQ(Compile(BattleBalanceData()).size(), 412u);
    reward.stepQuestName = std::string(200, 'x');
    // Text lengths go out seven bits at a time, lowest first, with the top bit meaning that more
    // follow: 200 is 72 + 128, giving 0xC8, then 1. They start at index 9, after marker, chance
    // and the text's 99.
    EXPECT_EQ(Compile(reward)[9], 0xC8);
    EXPECT_EQ(Compile(reward)[10], 0x01);
}

TEST(CompiledRecords, DamagedBytesEndInAnErrorAndTakeNoMemory) {
    PlanSchema plan;
    plan.timeRanges.push_back(std::make_shared<PlanTimeRangeSchema>());
    plan.name = "plan";
    const std::vector<uint8_t> whole = Compile(plan);
    // Every length short of the whole is tried, so a cut inside any field must be noticed, the
    // empty input included.
    for (size_t size = 0; size < whole.size(); ++size) {
        CompiledReader reader(std::span(whole).first(size));
        EXPECT_THROW(reader.Read<PlanSchema>(), CompiledError) << size;
    }
    std::vector<uint8_t> huge = Compile(SpecialQuestRewardData());
    huge.resize(9);  // marker, chance, null text
    // The list claims 2,147,483,647 rows with no bytes behind it. The reader must refuse that
    // instead of making room for them.
    huge.insert(huge.end(), {0x63, 0xFF, 0xFF, 0xFF, 0x7F});
    EXPECT_THROW(CompiledReader(huge).Read<SpecialQuestRewardData>(), CompiledError);
    // Index 9 is the list's own marker; anything but 99 there must be reported with the value
    // found and the list's type.
    huge[9] = 7;
    try {
        CompiledReader(huge).Read<SpecialQuestRewardData>();
        FAIL();
    } catch (const CompiledError& error) {
        EXPECT_STREQ(error.what(), "Invalid checksum(7) for List<RewardGenData> ");
    }

    GuideData guide;
    guide.urlByLanguage.Add("en", "a");
    guide.urlByLanguage.Add("kr", "b");
    std::vector<uint8_t> keys = Compile(guide);  // marker, type, null list, then 99, the count, and each pair as 99, length, letters
    // The last pair takes 7 bytes: 99, 2, "kr" for the key and 99, 1, "b" for the value. The
    // assertion after it guards this arithmetic against a change of layout.
    const size_t second = keys.size() - 7;
    ASSERT_EQ(keys[second + 2], 'k');
    EXPECT_TRUE(CompiledReader(keys).Read<GuideData>());
    std::vector<uint8_t> doubled = keys, absent = keys;
    // Turns "kr" into "en", so the first key comes twice.
    doubled[second + 2] = 'e', doubled[second + 3] = 'n';
    EXPECT_THROW(CompiledReader(doubled).Read<GuideData>(), CompiledError);
    // Clears the marker of the second key, which makes the key absent; a dictionary can't take
    // such a pair.
    absent[second] = 0;
    EXPECT_THROW(CompiledReader(absent).Read<GuideData>(), CompiledError);
}
