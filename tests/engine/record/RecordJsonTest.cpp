/*
 * Takes records to JSON text and back through their type tables, and tests the parser and writer
 * underneath. Malformed text is refused as a whole, with a null result or false. Well-formed text
 * that doesn't fit the record is read as far as it goes: what fits is stored, the rest leaves a
 * problem with its path. The two sample records carry the cases that need rules of their own:
 * enums held as integers, packed amounts, null elements, number keys and a member JSON doesn't
 * see.
 */
#include "engine/record/RecordJson.h"

#include <gtest/gtest.h>

#include "engine/record/LongJson.h"
#include "engine/record/Record.h"

using namespace engine;

namespace json_sample {

// The gap before 4 tells a stored value from a mere position in the list of names.
enum class Kind : int32_t { Plain, Grand = 4 };
const EnumType* EnumNames(const Kind*);
RECORD_ENUM(Kind, Plain, Grand)

struct Part {
    float share = 0.5f;
    int32_t kind = 0;
    List<int32_t> amounts = Empty;
    static const RecordType Type;
};
// Puts kind and amount into one number and drops the amount's fraction: 7 of Grand is 4 * 100 + 7
// = 407. An amount of 100 or more would run into the kind.
int32_t Pack(int32_t kind, float amount) { return kind * 100 + int32_t(amount); }
RECORD(Part, share, HOLDS(kind, Kind), HOLDS_AMOUNTS(amounts, Kind, &Pack))

struct Whole {
    String name;
    int64_t score = 0;
    // Empty makes a list that is there and has no elements, written as []. Without it, as in
    // spares, the list starts as null and is written so.
    List<Ptr<Part>> parts = Empty, spares;
    Dict<int32_t, List<int32_t>> table;
    Color color;
    int32_t hidden = 7;
    int32_t extra = 3;
    static const RecordType Type;
};
// The order here is the order in the written text. CompiledOnly keeps hidden out of JSON in both
// directions.
RECORD(Whole, name, score, HOLDS_NULL(parts), spares, table, color, (hidden, CompiledOnly), extra)

}  // namespace json_sample
using namespace json_sample;

TEST(RecordJson, WritesDeclaredOrderWithNullsAndReadsBackTheSame) {
    Whole whole;
    // 2^53 + 1 is the first whole number a double can't hold, so it is written in quotes for
    // readers that keep numbers as doubles.
    whole.score = (1ll << 53) + 1;
    whole.parts.push_back(std::make_shared<Part>());
    whole.parts.push_back(nullptr);
    whole.table[3] = {1, 2};
    const std::string text = ToJson(whole);
    EXPECT_EQ(
        text,
        R"({"name":null,"score":"9007199254740993","parts":[{"share":0.5,"kind":0,"amounts":[]},null],"spares":null,"table":{"3":[1,2]},"color":[1.0,1.0,1.0,1.0],"extra":3})");
    const Ptr<Whole> read = FromJson<Whole>(text);
    ASSERT_TRUE(read);
    // Comparing texts covers the written members at once, and also tells null from empty, which a
    // look at sizes might not.
    EXPECT_EQ(ToJson(*read), text);
    EXPECT_TRUE(read->name.IsNull());
}

TEST(RecordJson, MissingMembersKeepTheirValuesAndProblemsNameTheirPlace) {
    // The member named "//" passes as a note and causes no problem. An enum is given by name, and
    // amounts as an object from names to numbers, each of which goes through Pack.
    const Ptr<const Json> json = Json::Parse(
        R"({"//":"note","parts":[{"kind":"Grand","amounts":{"Grand":7,"Huge":1,"Plain":5}},{"kind":"Huge","size":1}],"color":"ff000080","hidden":1,"name":5})");
    Whole whole;
    std::vector<JsonProblem> problems;
    ReadJson(*json, Whole::Type, &whole, &problems);
    EXPECT_EQ(whole.extra, 3);
    EXPECT_EQ(whole.hidden, 7);
    EXPECT_EQ(whole.parts[0]->kind, 4);
    // Grand 7 becomes 407 and Plain 5 becomes 0 * 100 + 5. The unknown Huge is left out and takes
    // no place in the list.
    EXPECT_EQ(whole.parts[0]->amounts, (List<int32_t>{407, 5}));
    // The last two digits are the alpha: 0x80 is 128 of 255, about 0.502.
    EXPECT_NEAR(whole.color.a, 0.5f, 0.01f);
    std::string found;
    for (const JsonProblem& p : problems) found += p.where + ": " + p.what + "\n";
    EXPECT_EQ(found,
              "parts[0].amounts: Kind has no amount of \"Huge\"\nparts[1].kind: Kind has no \"Huge\"\nparts[1].size: Part has no such "
              "member\nhidden: Whole has no such member\nname: "
              "expected a text\n");
}

TEST(RecordJson, ListsOfRecordsHoldNullOnlyWhereTheirRecordSaysSo) {
    std::vector<JsonProblem> problems;
    Whole whole;
    // In spares the null, 7, "x", true and [] are each a problem and are dropped; in parts null is
    // welcome and only 7 is a problem, which makes six.
    ReadJson(*Json::Parse(R"({"spares":[null,{"kind":4},7,"x",true,[]],"parts":[null,{"kind":4},7]})"), Whole::Type, &whole, &problems);
    ASSERT_EQ(whole.spares.size(), 1u);
    EXPECT_EQ(whole.spares[0]->kind, 4);
    ASSERT_EQ(whole.parts.size(), 3u);
    EXPECT_EQ(whole.parts[0], nullptr);
    // Where null is allowed, an element that can't be read becomes null and keeps its place, so
    // those after it don't move up.
    EXPECT_EQ(whole.parts[2], nullptr);
    ASSERT_EQ(problems.size(), 6u);
    // Paths count places in the text, not in the list that results: 7 stands third, though it
    // would have been second to be kept.
    EXPECT_EQ(problems[1].where, "spares[2]");
}

TEST(RecordJson, ALongTextGivesTheSameWithoutStandingInMemory) {
    for (const char* text :
         {R"({"name":"a","spares":[null,{"kind":4},{"share":2,"kind":"Grand"}],"parts":[null,{"kind":4}],"extra":9})",
          R"( { "spares" : [ ] , "parts" : null } )", R"({"spares":null,"extra":1})", R"({"spares":{"kind":4},"name":[1]})",
          R"({"spares":[{"kind":1},{"kind":2}],"extra":5,"spares":[{"kind":3}]})", R"({"spares":[1,"x",[{}]]})", "{}"}) {
        Whole plain, apart;
        // The plain way is the measure: whatever it makes of wrong types or a member given twice,
        // the long way has to make as well.
        ReadJson(*Json::Parse(text), Whole::Type, &plain);
        // True means well-formed, not that everything fitted: "name":[1] passes here too.
        EXPECT_TRUE(ReadLongJson(text, Whole::Type, &apart)) << text;
        EXPECT_EQ(ToJson(apart), ToJson(plain)) << text;
    }
    // "[]" and "null" are sound JSON but no object, and so no record. The others break off, have a
    // comma too many, go on after the end or have a name without quotes.
    for (const char* text : {"", "[]", "null", R"({"spares":[{}})", R"({"spares":[{},]})", R"({"spares":[{}]} 1)", R"({"extra":1,})",
                             R"({"extra")", R"({"spares")", R"({"spares":)", R"({1:2})"}) {
        Whole whole;
        EXPECT_FALSE(ReadLongJson(text, Whole::Type, &whole)) << text;
    }
}

TEST(RecordJson, ColoursAreReadInEveryWayInWhichTheyAreWritten) {
    // 0x33, 0x66 and 0x99 are 0.2, 0.4 and 0.6 of 255, so all five mean one colour. Leaving out
    // the alpha is the same as ff or 1.
    for (const char* text : {R"("336699")", R"("#336699ff")", "[0.2,0.4,0.6]", "[0.2,0.4,0.6,1]", R"({"r":0.2,"g":0.4,"b":0.6})"}) {
        Whole whole;
        ReadJson(*Json::Parse(String("{\"color\":") + text + "}"), Whole::Type, &whole);
        EXPECT_EQ(whole.color.Packed(), Color::Rgb(0x336699).Packed()) << text;
    }
}

TEST(Json, NumbersKeepTheirBitsAndWrongTextsSayNothingOfTheirContent) {
    JsonWriter writer;
    // Quotes depend on whether a double holds the number exactly, not on its size: 2^60 and -2^63
    // are powers of two and stay bare, 2^63 - 1 is quoted. A float gets the digits a float needs,
    // so 0.1 and not its longer double value, and NaN, which JSON lacks, becomes null.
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
    const Ptr<const Json> read = Json::Parse(writer.Result());
    EXPECT_EQ((*read)[0].Int64(), 1ll << 60);
    // Int64 reads the quoted form too, so a caller needn't know which one was written.
    EXPECT_EQ((*read)[1].Int64(), INT64_MAX);
    EXPECT_EQ((*read)[2].Int64(), INT64_MIN);
    EXPECT_EQ((*read)[3].Float(), 0.1f);
    EXPECT_EQ((*read)[7].Text(), "a\"\n\x01");

    String error;
    // The closing brace is missing, so this fails after the value was read. Errors may end up in
    // logs, so they must not quote the text.
    EXPECT_EQ(Json::Parse("{\"token\":\"secret\"", &error), nullptr);
    EXPECT_EQ(error.find("secret"), std::string::npos);
    EXPECT_FALSE(error.empty());
}

/// As a program would write it that knows nothing but the questions.
static std::string Written(const Json& json) {
    // A member whose name is empty prints like a list element, without a colon.
    std::string out = json.Name().empty() ? "" : std::string(json.Name()) + ":";
    switch (json.GetKind()) {
        case Json::Kind::Null:
            return out + "null";
        case Json::Kind::Bool:
            return out + (json.Bool() ? "true" : "false");
        case Json::Kind::Int:
            return out + std::to_string(json.Int64());
        case Json::Kind::Double:
            return out + std::to_string(json.Double());
        case Json::Kind::Text:
            return out + "'" + std::string(json.Text()) + "'";
        default:
            break;
    }
    out += json.IsList() ? "[" : "{";
    for (const Json& item : json) out += Written(item) + " ";
    return out + (json.IsList() ? "]" : "}") + std::to_string(json.size());
}

TEST(Json, EveryShapeIsWalkedInOrderAndFoundByNameAndPlace) {
    // The text starts with a UTF-8 byte order mark, which is skipped. 5000000000 needs more than
    // 32 bits, and the name a comes twice.
    const Ptr<const Json> json = Json::Parse(
        "\xEF\xBB\xBF"
        R"({"a":[],"":{},"exactly8":["exactly8",{"x":-5,"y":1.5},[[null]]],"big":5000000000,"a":true})");
    ASSERT_TRUE(json);
    EXPECT_EQ(Written(*json), "{a:[]0 {}0 exactly8:['exactly8' {x:-5 y:1.500000 }2 [[null ]1 ]1 ]3 big:5000000000 a:true }5");
    EXPECT_TRUE((*json)["a"].IsList()) << "the first of two";
    EXPECT_EQ((*json)["exactly8"][1]["y"].Double(), 1.5);
    EXPECT_EQ((*json)["exactly8"][1].Name(), "") << "elements of lists have none";
    EXPECT_EQ((*json)[3].Name(), "big");
    // A name that is only the start of another, a place past the end, a name asked of a list, a
    // place asked of a number and a negative place all lead to a null value and not to a null
    // pointer, so lookups can be chained without checks.
    for (const Json* nothing : {&(*json)["exactly"], &(*json)[5], &(*json)["a"]["x"], &(*json)["big"][0], &(*json)["exactly8"][-1]}) {
        EXPECT_TRUE(nothing->IsNull());
        EXPECT_EQ(nothing->begin(), nothing->end());
    }
}

TEST(Json, HalfCharactersAreMendedInBothDirections) {
    // A first half followed by another first half is replaced alone, and the second still joins
    // its partner. After an escaped backslash, ud83d is plain text and no half at all.
    const struct {
        const char *text, *read;
    } cases[] = {{R"("\ud83d\ude00")", "\U0001F600"},
                 {R"("a\ud83d")", "a\uFFFD"},
                 {R"("\ude00b")", "\uFFFDb"},
                 {R"("\ud83d\ud83d\ude00")", "\uFFFD\U0001F600"},
                 {R"("\\ud83d\ud83d\n")", "\\ud83d\uFFFD\n"}};
    for (const auto& c : cases) {
        const Ptr<const Json> json = Json::Parse(c.text);
        ASSERT_TRUE(json) << c.text;
        EXPECT_EQ(json->Text(), c.read) << c.text;
    }
    // Each broken sequence gives one mark, however many bytes it has: the three of an encoded
    // half, the lone FF, and the two of a character cut short.
    EXPECT_EQ(JsonWriter()
                  .Text("a\xED\xA0\xBD\xFF\xE2\x82"
                        "é")
                  .Result(),
              "\"a\uFFFD\uFFFD\uFFFDé\"");
}

TEST(Json, WhatIsNoJsonIsRefused) {
    // Broken bytes are refused here, while the writer mends them. 1e999 is written correctly but
    // is beyond what a double can hold.
    for (const char* text : {"", "[1,]", "[[[[", R"({"a":{"b":{"c":)", R"({"a"})", R"({"a":1,})", "[1] 2", "01", "-", "1.", "1e999", "nul",
                             "\"a", R"("\x")", R"("\u12g4")", "\"a\nb\"", "\"\xFF\""})
        EXPECT_EQ(Json::Parse(text), nullptr) << text;
}

TEST(Json, ALongHostileTextCostsLittle) {
    // Two characters an element: 1000000 characters hold 500000 zeros.
    std::string zeros = "[0";
    while (zeros.size() < 1000000) zeros += ",0";
    const Ptr<const Json> json = Json::Parse(zeros + "]");
    ASSERT_TRUE(json);
    EXPECT_EQ(json->size(), 500000u);
    // Measured from the list to the end of its elements: 500000 cells of 8 bytes and two more for
    // the list itself.
    EXPECT_EQ(reinterpret_cast<const char*>(&*json->end()) - reinterpret_cast<const char*>(json.get()), 500002 * 8) << "a cell each";
    EXPECT_EQ(Json::Parse(std::string(100000, '[') + std::string(100000, ']')), nullptr) << "nobody's stack holds so much";
    EXPECT_EQ(Json::Parse("{\"" + std::string(600000, 'n') + "\":1}"), nullptr);
}
