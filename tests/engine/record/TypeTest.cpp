/*
 * Changes a record through its type table alone, as code does that doesn't know the C++ type, then
 * looks at the typed members to see that it arrived. FindMember gives a member, In turns it and a
 * record into an untyped address, and the member's type holds the functions for that address. The
 * sample record derives from another, so finding the inherited members is tested along the way.
 */
#include <gtest/gtest.h>

#include "engine/record/Record.h"

using namespace engine;

namespace sample {

enum class Colour : int32_t { Red = 1, Green = 5 };
const EnumType* EnumNames(const Colour*);
RECORD_ENUM(Colour, Red, Green)

struct Inner {
    int32_t a = 3;
    static const RecordType Type;
};
RECORD(Inner, a)

struct Outer {
    Colour colour = Colour::Green;
    List<Ptr<Inner>> items;
    Dict<int32_t, List<float>> byNumber;
    int32_t hidden = 0;
    static const RecordType Type;
};
RECORD(Outer, colour, items, byNumber, (hidden, CompiledOnly))

struct Last : Outer {
    String text;
    static const RecordType Type;
};
RECORD_OF(Last, Outer, text)

}  // namespace sample

TEST(RecordTypes, TableReachesEveryKindOfMember) {
    sample::Last record;
    const Member* items = sample::Last::Type.FindMember("items");
    ASSERT_TRUE(items);
    EXPECT_TRUE(items->type->list->isNull(items->In(&record)));
    items->type->list->resize(items->In(&record), 2);
    EXPECT_EQ(record.items.size(), 2u);
    void* first = items->type->list->at(items->In(&record), 0);
    // make puts a new object into the pointer at that address and returns it untyped, so the cast
    // must name the element's real type.
    static_cast<sample::Inner*>(items->type->element->ptr->make(first))->a = 9;
    EXPECT_EQ(record.items[0]->a, 9);

    const Member* dict = sample::Last::Type.FindMember("byNumber");
    const int32_t key = 4;
    EXPECT_TRUE(dict->type->dict->add(dict->In(&record), &key));
    // A key that is already there gives false.
    EXPECT_FALSE(dict->type->dict->add(dict->In(&record), &key));
    EXPECT_TRUE(record.byNumber.Contains(4));

    const Member* colour = sample::Last::Type.FindMember("colour");
    int32_t value = 0;
    EXPECT_STREQ(colour->type->enumeration()->NameOf(5), "Green");
    EXPECT_TRUE(colour->type->enumeration()->Parse("Red", value));
    EXPECT_EQ(value, 1);
    // Digits are accepted even when no name has that value, so a true from Parse doesn't mean that
    // NameOf knows it.
    EXPECT_TRUE(colour->type->enumeration()->Parse("77", value));
    EXPECT_FALSE(colour->type->enumeration()->Parse("Blue", value));

    EXPECT_EQ(sample::Last::Type.FindMember("hidden")->carried, Carried::CompiledOnly);
    EXPECT_EQ(RecordType::Find("Last"), &sample::Last::Type);
    EXPECT_TRUE(sample::Last::Type.DerivesFrom(sample::Outer::Type));
}
