/*
 * Compares the compiled form of records, byte for byte, with bytes built from a table of layouts,
 * and then checks dumps of whole files. Layouts() loads that table and holds it against the
 * program's own record types; Writer turns a layout into bytes without asking those types, so an
 * error shared by reader and writer can't hide. The StoredRecords tests run over every class in
 * the table, while the StoredFiles tests wrap a record in a file's front and name. The table is
 * opened by a relative path, so the working directory matters.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <sstream>

#include "data/BalanceDataSerializer.h"
#include "data/BalanceManager.h"
#include "engine/json/Json.h"
#include "engine/record/Compiled.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "tools/content/data/StoredFiles.h"

namespace content {
namespace {

using namespace engine;

/// What servers and files agree on, from outside this program: each class's members in the order in which they are stored.
/// All lines are compared before any record is read by them: a class that differs would be told of as a fault of those that hold it.
const Dict<String, String>& Layouts() {
    // Filled at the first call. If the lambda throws, the static stays unset, so the next test
    // that asks reads the file again and fails with the same report.
    static const Dict<String, String> layouts = [] {
        Dict<String, String> read;
        std::string different;
        std::ifstream file("tests/data/layouts.txt");
        for (std::string line; std::getline(file, line);) {
            const std::string name = line.substr(0, line.find(':'));
            const RecordType* type = RecordType::Find(name);
            const std::string here = type ? LayoutOf(*type) : "no such class";
            // Differences are gathered instead of thrown at once, so one run reports every class
            // that differs.
            if (here != line) different += "\n  there: " + line + "\n  here:  " + here;
            read.Add(name, line);
        }
        if (!different.empty()) throw std::runtime_error("tests/data/layouts.txt and this program differ:" + different);
        return read;
    }();
    return layouts;
}

/// Writes records by their layouts alone, every value another one: a second opinion on the compiled form.
class Writer {
public:
    /// Files may hold null among records, messages leave it out.
    explicit Writer(bool listsHoldNull = true) : listsHoldNull(listsHoldNull) {}

    // Walks the layout's members and appends each value's bytes. Beyond depth 3 a record is just
    // an int32 zero, which ends the recursion even if a class leads back to itself.
    std::string Record(std::string_view name, int depth) {
        if (depth > 3) return Number(int32_t(0));
        std::string bytes = Number(int32_t(9999));
        // Skips the class name and the colon after it; each member then begins with a space and
        // reads "name type".
        std::string_view members = Layouts().Find(name)->View().substr(name.size() + 1);
        while (!members.empty()) {
            // Looks for the comma that ends this member. Commas inside angle brackets don't count:
            // in "dict<int32,string>" open is 1 at the comma, so the whole type stays together.
            size_t end = 0;
            for (int open = 0; end < members.size() && (members[end] != ',' || open > 0); ++end)
                open += (members[end] == '<') - (members[end] == '>');
            const std::string_view member = members.substr(1, end - 1);
            bytes += Value(member.substr(member.find(' ') + 1), depth);
            // No comma follows the last member, so end + 1 would pass the end of the view, which
            // remove_prefix doesn't allow.
            members.remove_prefix(std::min(end + 1, members.size()));
        }
        return bytes;
    }

private:
    template <class T>
    static std::string Number(T value) {
        return {reinterpret_cast<const char*>(&value), sizeof value};
    }
    // Gives the bytes of one value. The counter rises with each call, so neighbouring members get
    // different values and a swapped pair shows up in the comparison.
    std::string Value(std::string_view type, int depth) {
        ++next;
        if (type == "bool") return {char(next % 2)};
        if (type == "int32" || type == "enum") return Number(int32_t(next));
        // Even the first value, 3000000000, is too large for an int32, so a member cut to 32 bits
        // can't come back unchanged.
        if (type == "int64") return Number(int64_t(next) * 3000000000);
        if (type == "float") return Number(float(next) / 10);
        if (type == "double") return Number(double(next) / 10);
        // A marker byte, a length byte and the text. The length stays below 100 and so fits in one
        // byte: with next at 103 it is 3, followed by "aaa".
        if (type == "string") return "\x63" + std::string(1, char(next % 100)) + std::string(size_t(next % 100), 'a');
        const auto element = [&](std::string_view t) { return Value(t, depth + 1); };
        // A list at depth 2 has its elements passed to Value at depth 3 and so to Record at depth
        // 4, where they would be null. A writer for messages leaves such a list empty instead;
        // element types that aren't classes are unaffected.
        const auto staysEmpty = [&](std::string_view t) { return !listsHoldNull && depth > 1 && Layouts().Find(t); };
        if (type.starts_with("list<")) {
            const std::string_view of = type.substr(5, type.size() - 6);
            if (staysEmpty(of)) return "\x63" + Number(int32_t(0));
            return "\x63" + Number(int32_t(2)) + element(of) + element(of);
        }
        if (type.starts_with("dict<")) {
            const size_t comma = type.find(',');
            const std::string_view key = type.substr(5, comma - 5), of = type.substr(comma + 1, type.size() - comma - 2);
            if (staysEmpty(of)) return "\x63" + Number(int32_t(0));
            // Both keys are made before either element, so they come from consecutive numbers and
            // differ even when they are bools. Equal keys would collapse into one entry and spoil
            // the comparison.
            const std::string first = Value(key, depth), second = Value(key, depth);
            return "\x63" + Number(int32_t(2)) + first + element(of) + second + element(of);
        }
        // Whatever is left must be a class with a line of its own in the table, since Record uses
        // what Find returns unchecked.
        return Record(type, depth + 1);
    }
    bool listsHoldNull;
    int next = 0;
};

// Only a view: the text has to outlive whatever reads from it.
std::span<const uint8_t> AsBytes(const std::string& text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
std::string AsText(const std::vector<uint8_t>& bytes) { return {bytes.begin(), bytes.end()}; }

}  // namespace

TEST(StoredRecords, EveryClassIsReadAndWrittenAsOthersWriteIt) {
    // An unreadable table would be empty and let the loops below pass without testing anything.
    // The number has to change along with the table.
    ASSERT_EQ(Layouts().size(), 463u);
    for (const auto& [name, layout] : Layouts()) {
        const RecordType& type = *RecordType::Find(name);
        const std::string bytes = Writer().Record(name, 0);
        CompiledReader reader(AsBytes(bytes));
        const Ptr<void> record = type.create(), copy = type.create();
        ASSERT_TRUE(reader.ReadRecord(type, record.get())) << name;
        // Bytes left over would mean that the reader stopped before the layout's last member.
        EXPECT_EQ(reader.Left(), 0u) << name;
        CompiledWriter writer;
        writer.WriteRecord(type, record.get());
        EXPECT_TRUE(AsText(writer.Bytes()) == bytes) << name;
        CopyRecord(type, record.get(), copy.get());
        EXPECT_TRUE(SameRecord(type, record.get(), copy.get())) << name;
    }
}

// Takes each class from compiled bytes to a record, through JSON to a second record, and back to
// bytes, which must equal the first ones.
TEST(StoredRecords, MessagesCarryWhatFilesDo) {
    std::string different;
    for (const auto& [name, layout] : Layouts()) {
        const RecordType& type = *RecordType::Find(name);
        const std::string bytes = Writer(false).Record(name, 0);
        const Ptr<void> record = type.create(), received = type.create();
        CompiledReader(AsBytes(bytes)).ReadRecord(type, record.get());
        JsonWriter message;
        WriteJson(message, type, record.get());
        ReadJson(*Json::Parse(message.Result()), type, received.get());
        CompiledWriter writer;
        writer.WriteRecord(type, received.get());
        if (AsText(writer.Bytes()) != bytes) different += name + " ";
    }
    // The list is exact: a class that newly loses something fails here, and so does one of these
    // three when it no longer does.
    EXPECT_EQ(different, "GuildSchema TeamBalanceData TeamSchema ");  // a guild's second copies of its lists stay in files
}

TEST(StoredFiles, DumpAndCompileGiveBackEveryRoot) {
    List<String> roots = game::BalanceManager::GetFileNames();
    roots.push_back("WorldData");
    for (const String& name : roots) {
        // The name is preceded by its length in one byte, and the root record follows directly.
        const std::string file = "***Lib:Compiled*" + std::string(1, char(name.size())) + name + Writer().Record(name, 0);
        for (const bool named : {false, true})
            EXPECT_TRUE(AsText(CompileFile(*RecordType::Find(name), DumpFile(AsBytes(file), named))) == file) << name;
    }
}

TEST(StoredFiles, WhatJsonCannotHoldSurvives) {
    const auto& food = *RecordType::Find("FoodBalanceData");
    const auto number = [](auto value) { return std::string(reinterpret_cast<const char*>(&value), sizeof value); };
    // abilitySyncPoints: bits of numbers that JSON lacks, or that need more digits than a float's shortest form.
    std::string floats = "\x63" + number(int32_t(5));
    // As IEEE 754 floats these include a NaN with an extra bit set, minus infinity, minus zero and
    // the smallest positive number. They are compared as bytes because a NaN doesn't even equal
    // itself.
    for (const uint32_t bits : {0x7FC00001u, 0xFF800000u, 0x80000000u, 0x15AE43FDu, 0x00000001u}) floats += number(bits);
    const std::string record = number(int32_t(9999)) + std::string(1, '\0') + floats + number(int32_t(-1)) + "\x63" + number(int32_t(0));
    // The literal is split because a hex escape takes every hex digit that follows, and the F of
    // the name is one. 0x0F is 15, the length of the name.
    const std::string name =
        "\x0F"
        "FoodBalanceData";
    for (const std::string front : {"***Lib:Compiled*", "", "***Lib:1", "***Lib: Compiled*"}) {
        // The second body is a root that is itself null, a lone int32 zero.
        for (const std::string& body : {record, number(int32_t(0))}) {
            const std::string file = front + name + body;
            // Without a front the bytes are what stands in the server's archive; the game's own files have one.
            EXPECT_TRUE(AsText(CompileFile(food, DumpFile(AsBytes(file), false))) == file) << front;
        }
    }
    // The text has three bytes: 0xC3 opens a two-byte UTF-8 character, the bracket can't continue
    // it, and a zero byte follows. That zero is added as a string, since a literal would end at
    // it.
    const std::string notUtf8 =
        "***Lib:Compiled*\x0E"
        "BalanceVersion" +
        number(int32_t(9999)) + number(int32_t(7)) + "\x63\x03\xC3(" + std::string(1, '\0');
    EXPECT_TRUE(AsText(CompileFile(*RecordType::Find("BalanceVersion"), DumpFile(AsBytes(notUtf8), false))) == notUtf8);
    // Every shorter beginning of the file, the empty one included, must be refused, and so must a
    // single byte too many.
    for (size_t size = 0; size < notUtf8.size(); ++size) EXPECT_ANY_THROW(DumpFile(AsBytes(notUtf8).first(size), false)) << size;
    EXPECT_ANY_THROW(DumpFile(AsBytes(notUtf8 + "x"), false));
}

TEST(StoredFiles, AuthoredJsonTakesDefaultsAndNamesItsFaults) {
    const RecordType& manor = *RecordType::Find("ManorDefenseBalanceData");
    // The "//" key is accepted as a note, and a member that the JSON leaves out appears in the
    // dump with its default.
    const std::string dumped = DumpFile(CompileFile(manor, R"({"//":"a note","maxBattleCnt":3})"), false);
    EXPECT_NE(dumped.find("\"mercenarySlotCount\": 4"), std::string::npos);
    // Caught by hand because the message itself is tested: it has to lead to the faulty value by
    // member names and list positions.
    try {
        CompileFile(manor, R"({"manors":[{"degrees":[{"life":"many"}]}]})");
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(),
                     "ManorDefenseBalanceData.manors[0].degrees[0].life: expected a whole number of 32 bits, or a name that belongs there");
    }
    // "manor" instead of "manors": an unknown member is an error and isn't skipped.
    EXPECT_ANY_THROW(CompileFile(manor, R"({"manor":[]})"));
}

}  // namespace content
