#include "engine/record/RecordJson.h"

#include <gtest/gtest.h>

#include "engine/record/Record.h"

using namespace engine;

namespace json_sample {

enum class Kind : int32_t { Plain, Grand = 4 };
const EnumType* EnumNames(const Kind*);
RECORD_ENUM(Kind, Plain, Grand)

struct Part {
    float share = 0.5f;
    int32_t kind = 0;
    static const RecordType Type;
};
RECORD(Part, share, HOLDS(kind, Kind))

struct Whole {
    String name;
    int64_t score = 0;
    List<Ptr<Part>> parts = Empty;
    Dict<int32_t, List<int32_t>> table;
    Color color;
    int32_t hidden = 7;
    int32_t extra = 3;
    static const RecordType Type;
};
RECORD(Whole, name, score, parts, table, color, (hidden, CompiledOnly), extra)

}  // namespace json_sample
using namespace json_sample;

TEST(RecordJson, WritesDeclaredOrderWithNullsAndReadsBackTheSame) {
    Whole whole;
    whole.score = (1ll << 53) + 1;
    whole.parts.push_back(std::make_shared<Part>());
    whole.parts.push_back(nullptr);
    whole.table[3] = {1, 2};
    const std::string text = ToJson(whole);
    EXPECT_EQ(
        text,
        R"({"name":null,"score":"9007199254740993","parts":[{"share":0.5,"kind":0},null],"table":{"3":[1,2]},"color":[1.0,1.0,1.0,1.0],"extra":3})");
    const Ptr<Whole> read = FromJson<Whole>(text);
    ASSERT_TRUE(read);
    EXPECT_EQ(ToJson(*read), text);
    EXPECT_TRUE(read->name.IsNull());
}

TEST(RecordJson, MissingMembersKeepTheirValuesAndProblemsNameTheirPlace) {
    const Ptr<const Json> json =
        Json::Parse(R"({"//":"note","parts":[{"kind":"Grand"},{"kind":"Huge","size":1}],"color":"ff000080","hidden":1,"name":5})");
    Whole whole;
    std::vector<JsonProblem> problems;
    ReadJson(*json, Whole::Type, &whole, &problems);
    EXPECT_EQ(whole.extra, 3);
    EXPECT_EQ(whole.hidden, 7);
    EXPECT_EQ(whole.parts[0]->kind, 4);
    EXPECT_NEAR(whole.color.a, 0.5f, 0.01f);
    std::string found;
    for (const JsonProblem& p : problems) found += p.where + ": " + p.what + "\n";
    EXPECT_EQ(found,
              "parts[1].kind: Kind has no \"Huge\"\nparts[1].size: Part has no such member\nhidden: Whole has no such member\nname: "
              "expected a text\n");
}

TEST(RecordJson, ColoursAreReadInEveryWayInWhichTheyAreWritten) {
    for (const char* text : {R"("336699")", R"("#336699ff")", "[0.2,0.4,0.6]", "[0.2,0.4,0.6,1]", R"({"r":0.2,"g":0.4,"b":0.6})"}) {
        Whole whole;
        ReadJson(*Json::Parse(String("{\"color\":") + text + "}"), Whole::Type, &whole);
        EXPECT_EQ(whole.color.Packed(), Color::Rgb(0x336699).Packed()) << text;
    }
}

TEST(Json, NumbersKeepTheirBitsAndWrongTextsSayNothingOfTheirContent) {
    JsonWriter writer;
    writer.BeginList()
        .Int64(1ll << 60)
        .Int64(INT64_MAX)
        .Int64(INT64_MIN)
        .Float(0.1f)
        .Float(3)
        .Double(1e300)
        .Float(NAN)
        .Text("a\"\n\x01")
        .EndList();
    EXPECT_EQ(writer.Result(), R"([1152921504606846976,"9223372036854775807",-9223372036854775808,0.1,3.0,1e+300,null,"a\"\n\u0001"])");
    String error;
    EXPECT_EQ(Json::Parse("{\"token\":\"secret\"", &error), nullptr);
    EXPECT_EQ(error.find("secret"), std::string::npos);
    EXPECT_FALSE(error.empty());
}
