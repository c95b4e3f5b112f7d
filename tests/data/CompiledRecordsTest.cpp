#include <gtest/gtest.h>

#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/CommonRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Compiled.h"
#include "engine/record/Copy.h"

using namespace game;

namespace {

template <class T>
std::vector<uint8_t> Compile(const T& record) {
    CompiledWriter writer;
    writer.Write(&record);
    return writer.Take();
}

void Fill(const RecordType& type, void* record, int& next, int depth);

/// Gives every member another value, so that two that changed places are noticed.
void Fill(const Type& type, void* value, int& next, int depth) {
    switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = ++next % 2;
            break;
        case Kind::Int32:
        case Kind::Enum:
            *static_cast<int32_t*>(value) = ++next;
            break;
        case Kind::Int64:
            *static_cast<int64_t*>(value) = ++next * 10000000000ll;
            break;
        case Kind::Float:
            *static_cast<float*>(value) = float(++next) / 4;
            break;
        case Kind::Double:
            *static_cast<double*>(value) = double(++next) / 8;
            break;
        case Kind::String:
            *static_cast<String*>(value) = "t" + std::to_string(++next);
            break;
        case Kind::Record:
            Fill(*type.record, value, next, depth);
            break;
        case Kind::RecordPtr:
            type.ptr->reset(value);
            if (depth < 4) Fill(*type.record, type.ptr->make(value), next, depth + 1);
            break;
        case Kind::List:
            type.list->reset(value);
            type.list->resize(value, 2);
            for (size_t i = 0; i < 2; ++i) Fill(*type.element, type.list->at(value, i), next, depth + 1);
            break;
        case Kind::Dict: {
            type.dict->makeEmpty(value);
            String text = "k" + std::to_string(++next);
            int32_t number = next;
            Fill(*type.element, type.dict->add(value, type.key->kind == Kind::String ? static_cast<void*>(&text) : &number), next,
                 depth + 1);
            break;
        }
        default:
            break;  // what only templates carry
    }
}

void Fill(const RecordType& type, void* record, int& next, int depth) {
    for (const RecordType* t = &type; t; t = t->base)
        for (const Member& member : t->members)
            if (member.carried != Carried::JsonOnly) Fill(*member.type, member.In(record), next, depth);
}

bool InTemplatesOnly(const RecordType& type, int depth = 0) {
    for (const Member& member : type.members) {
        const Type* held = member.type;
        while (held->element) held = held->element;
        if (held->kind > Kind::Dict || (held->record && depth < 3 && InTemplatesOnly(*held->record, depth + 1))) return true;
    }
    return false;
}

}  // namespace

TEST(CompiledRecords, KnownBytesAndSizes) {
    SpecialQuestRewardData reward;
    reward.chance = 5;
    reward.stepQuestName = "ab";
    reward.rewardGens = Empty;
    EXPECT_EQ(Compile(reward), (std::vector<uint8_t>{0x0F, 0x27, 0, 0, 5, 0, 0, 0, 0x63, 2, 0x61, 0x62, 0x63, 0, 0, 0, 0}));

    BalanceVersion version;
    EXPECT_EQ(Compile(version).size(), 9u);
    EXPECT_EQ(Compile(Tuple2()).size(), 12u);
    EXPECT_EQ(Compile(BattleBalanceData()).size(), 412u);
    reward.stepQuestName = std::string(200, 'x');
    EXPECT_EQ(Compile(reward)[9], 0xC8);
    EXPECT_EQ(Compile(reward)[10], 0x01);
}

TEST(CompiledRecords, EveryClassReadsBackWhatItWrote) {
    int classes = 0;
    for (const RecordType* type : RecordType::All()) {
        if (InTemplatesOnly(*type)) continue;
        int next = 0;
        const Ptr<void> record = type->create(), again = type->create();
        Fill(*type, record.get(), next, 0);
        CompiledWriter writer;
        writer.WriteRecord(*type, record.get());
        CompiledReader reader(writer.Bytes());
        ASSERT_TRUE(reader.ReadRecord(*type, again.get())) << type->name;
        EXPECT_EQ(reader.Left(), 0u) << type->name;
        EXPECT_TRUE(SameRecord(*type, record.get(), again.get())) << type->name;
        const Ptr<void> copy = type->create();
        CopyRecord(*type, record.get(), copy.get());
        EXPECT_TRUE(SameRecord(*type, record.get(), copy.get())) << type->name;
        ++classes;
    }
    EXPECT_GT(classes, 450);
}

TEST(CompiledRecords, DamagedBytesEndInAnErrorAndTakeNoMemory) {
    PlanSchema plan;
    plan.timeRanges.push_back(std::make_shared<PlanTimeRangeSchema>());
    plan.name = "plan";
    const std::vector<uint8_t> whole = Compile(plan);
    for (size_t size = 0; size < whole.size(); ++size) {
        CompiledReader reader(std::span(whole).first(size));
        EXPECT_THROW(reader.Read<PlanSchema>(), CompiledError) << size;
    }
    std::vector<uint8_t> huge = Compile(SpecialQuestRewardData());
    huge.resize(9);  // marker, chance, null text
    huge.insert(huge.end(), {0x63, 0xFF, 0xFF, 0xFF, 0x7F});
    EXPECT_THROW(CompiledReader(huge).Read<SpecialQuestRewardData>(), CompiledError);
    huge[9] = 7;
    try {
        CompiledReader(huge).Read<SpecialQuestRewardData>();
        FAIL();
    } catch (const CompiledError& error) {
        EXPECT_STREQ(error.what(), "Invalid checksum(7) for List<RewardGenData> ");
    }
}
