/*
 * Checks the row formatter in three ways: against one result written out by hand, against the
 * files in two content folders, and against broken texts whose faults must name a line. JsonText
 * is the judge in the first two: text formatted and made compact again must equal the source made
 * compact, so layout alone may change.
 */
#include "tools/content/JsonText.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "core/FileUtil.h"

namespace content {
namespace {

TEST(FormatRows, GivesEachRecordItsLineAndLongOnesALineForEachMember) {
    // The 150 sevens make the second record too long for one line, as the 40 numbers do its last
    // member. 22 numbers fill a line of 135 signs; a 23rd would make it 141.
    const std::string many(150, '7'), numbers = [] {
        std::string list = "[1000";
        for (int i = 1001; i < 1040; ++i) list += "," + std::to_string(i);
        return list + "]";
    }();
    // Spellings such as 0.50 and 1e3 must survive, and so must braces, commas and escaped quotes
    // within a text. No space stands outside the texts, as the compact form is compared with this
    // very string.
    const std::string written = R"({"rows":[{"id":1,"rate":0.50,"says":"a \"{,}\" 별"},{"id":2,"name":")" + many +
                                R"(","of":{"x":1e3},"days":)" + numbers + R"(}],"none":[],"map":{"21":{"id":21}},"most":3})";
    const std::string formatted = FormatRows(written);
    EXPECT_EQ(formatted, R"({
"rows": [
{"id": 1, "rate": 0.50, "says": "a \"{,}\" 별"},
{
  "id": 2,
  "name": ")" + many + R"(",
  "of": {"x": 1e3},
  "days": [
    1000, 1001, 1002, 1003, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1012, 1013, 1014, 1015, 1016, 1017, 1018, 1019, 1020, 1021,
    1022, 1023, 1024, 1025, 1026, 1027, 1028, 1029, 1030, 1031, 1032, 1033, 1034, 1035, 1036, 1037, 1038, 1039
  ]
}
],
"none": [],
"map": {
"21": {"id": 21}
},
"most": 3
}
)");
    EXPECT_EQ(JsonText::Read(formatted).Compact(), written);
}

/// Of the game's own rows nothing is lost, and who formats them once more changes nothing.
TEST(FormatRows, KeepsWhatRowsSay) {
    for (const char* folder : {"content/data", "content/actiondata"})
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            const std::string text = *game::ReadFile(file.path().string()), once = FormatRows(text);
            EXPECT_TRUE(JsonText::Read(once).Compact() == JsonText::Read(text).Compact()) << file.path();
            EXPECT_TRUE(FormatRows(once) == once) << file.path();
        }
}

TEST(FormatRows, NamesTheLineThatIsWrong) {
    const struct {
        const char *json, *fault;
    } cases[] = {
        {"{\"a\": [\n{\"id\": 1}\n{\"id\": 2}]}", "line 3: expected a comma or a bracket"},
        {"{\n\"a\" 1}", "line 2: expected a colon"},
        {"{\n\"a\": 1,\n}", "line 3: expected a name"},
        {"[1,\n2", "line 2: expected a comma or a bracket"},
        {"{}\n\n{}", "line 3: expected the end"},
        {"[\"a\n", "line 2: expected a closing quote"},
        {"", "line 1: expected a value"},
    };
    for (const auto& c : cases) try {
            FormatRows(c.json);
            ADD_FAILURE() << c.json << " was taken";
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), c.fault) << c.json;
        }
}

}  // namespace
}  // namespace content
