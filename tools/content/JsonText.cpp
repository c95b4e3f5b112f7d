/*
 * Reads JSON into a tree of views and writes it back in a layout for people. Reader goes through
 * the text once and keeps numbers and words as they are spelled. NameStrengths may then put new
 * strings in place of some numbers; these live in a deque of its caller. Writer turns the tree
 * into one string and breaks up only what is too long for a line. Both the JSON text and the deque
 * must outlive the tree. The `format` command does all this to files in place.
 */
#include "tools/content/JsonText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <iterator>
#include <stdexcept>
#include <vector>

#include "core/FileUtil.h"
#include "data/Enums.h"
#include "data/ExtraBuffOpUtil.h"
#include "engine/record/Type.h"
#include "tools/content/Command.h"
#include "tools/content/WriteFile.h"

namespace content {
namespace {

constexpr size_t LongestLine = 140;  // letters

class Reader {
public:
    explicit Reader(std::string_view text) : text(text) {}

    // Reads a value first and sees afterwards whether it was a name: in `"21": {"a": 1}` the first
    // Value() gives "21", the colon makes it a name, and the second gives the record. The name
    // points into the text, so it outlasts the node that is overwritten.
    JsonText Whole() {
        JsonText node = Value();
        if (Skip() == ':') {
            if (node.bracket || node.text[0] != '"') Fail("a name");
            ++at;
            const std::string_view name = node.text;
            node = Value();
            node.name = name;
        }
        if (Skip() != 0) Fail("the end");
        return node;
    }

private:
    // Goes to the next letter that isn't blank but doesn't take it. The end of the text is 0, so
    // callers can compare without a check of their own.
    char Skip() {
        at = std::min(text.find_first_not_of(" \t\r\n", at), text.size());
        return at < text.size() ? text[at] : '\0';
    }
    std::string_view Literal() {
        const size_t begin = at;
        if (text[at] != '"') {
            at = std::min(text.find_first_of(",:]} \t\r\n", at), text.size());
            // Nothing stands before the delimiter, as behind the last comma of `[1,]`.
            if (at == begin) Fail("a value");
            return text.substr(begin, at - begin);
        }
        // A backslash takes the next letter with it, so an escaped quote doesn't end the string.
        // When the text ends with a backslash, `at` goes beyond its size: hence the >= below and
        // the limit in Fail().
        for (++at; at < text.size() && text[at] != '"'; ++at)
            if (text[at] == '\\') ++at;
        if (at++ >= text.size()) Fail("a closing quote");
        return text.substr(begin, at - begin);
    }
    JsonText Value() {
        JsonText node;
        const char first = Skip();
        if (first == 0) Fail("a value");
        if (first != '{' && first != '[') {
            node.text = Literal();
            return node;
        }
        node.bracket = first;
        const char end = first == '{' ? '}' : ']';
        ++at;
        if (Skip() == end) return ++at, node;
        for (;;) {
            std::string_view name;
            if (first == '{') {
                if (Skip() != '"') Fail("a name");
                name = Literal();
                if (Skip() != ':') Fail("a colon");
                ++at;
            }
            // Value() returns a node without a name, so the name is put in afterwards. Of names
            // that occur twice, both stay, in their order.
            node.members.push_back(Value());
            node.members.back().name = name;
            const char next = Skip();
            if (next != ',' && next != end) Fail("a comma or a bracket");
            ++at;
            if (next == end) return node;
        }
    }
    [[noreturn]] void Fail(const char* expected) const {
        const auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(std::min(at, text.size())), '\n');
        throw std::runtime_error("line " + std::to_string(line) + ": expected " + expected);
    }
    std::string_view text;
    size_t at = 0;
};

// Counts characters of UTF-8, not bytes: a byte of the form 10xxxxxx continues a character, so "é"
// with its two bytes counts once.
size_t Letters(std::string_view text) {
    return size_t(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

void WriteInLine(const JsonText& node, bool hasBlanks, std::string& into) {
    if (!node.name.empty()) into.append(node.name).append(hasBlanks ? ": " : ":");
    if (!node.bracket) {
        into += node.text;
        return;
    }
    into += node.bracket;
    for (size_t i = 0; i < node.members.size(); ++i) {
        if (i > 0) into += hasBlanks ? ", " : ",";
        WriteInLine(node.members[i], hasBlanks, into);
    }
    into += node.bracket == '{' ? '}' : ']';
}

class Writer {
public:
    /// A file is a record or list of tables, and tables of rows: their brackets have lines of their own, and the rows stand at the
    /// beginning of theirs.
    void File(const JsonText& file) {
        Members(file, [this](const JsonText& table) {
            const bool hasRows = !table.members.empty() && std::ranges::all_of(table.members, &IsRecord);
            if (hasRows) Members(table, [this](const JsonText& row) { Row(row, 0); });
            else Row(table, 0);
        });
        text += '\n';
    }
    // Tries the row on one line first. If that is too long, it cuts the text back to where the row
    // began and spreads it over several lines, each member again by the same rule. The caller has
    // already written the indent, so here it only counts towards the length. A single value has no
    // members and stays whole at any length.
    void Row(const JsonText& row, size_t indent) {
        const size_t begin = text.size();
        WriteInLine(row, true, text);
        if (row.members.empty() || indent + Letters(std::string_view(text).substr(begin)) < LongestLine) return;  // and the comma behind it
        text.resize(begin);
        const bool isPlain =
            std::ranges::all_of(row.members, [](const JsonText& member) { return !member.bracket && member.name.empty(); });
        if (isPlain) Fill(row, indent);
        else
            Members(row, [this, indent](const JsonText& member) {
                text.append(indent + 2, ' ');
                Row(member, indent + 2);
            }, indent);
    }
    std::string text;

private:
    static bool IsRecord(const JsonText& value) { return value.bracket == '{'; }
    void Open(const JsonText& value) {
        if (!value.name.empty()) text.append(value.name).append(": ");
        text += value.bracket;
        text += '\n';
    }
    void Close(const JsonText& value, size_t indent) {
        text.append(indent, ' ');
        text += value.bracket == '{' ? '}' : ']';
    }
    template <class F>
    void Members(const JsonText& value, const F& write, size_t indent = 0) {
        Open(value);
        for (const JsonText& member : value.members) {
            write(member);
            text += &member == &value.members.back() ? "\n" : ",\n";
        }
        Close(value, indent);
    }
    /// Plain numbers and words, as many as a line has room for.
    void Fill(const JsonText& list, size_t indent) {
        Open(list);
        size_t length = 0;
        for (const JsonText& value : list.members) {
            // The 2 stands for the comma and the blank. With an indent of 0 a line starts at 2 and
            // numbers of three digits take 5 each: 27 of them reach 137, and another would reach
            // 142, so it begins the next line.
            const size_t size = Letters(value.text) + 2;
            if (length > 0 && length + size > LongestLine) {
                text += '\n';
                length = 0;
            } else if (length > 0) text += ' ';
            if (length == 0) text.append(length = indent + 2, ' ');
            text += value.text;
            if (&value != &list.members.back()) text += ',';
            length += size;
        }
        text += '\n';
        Close(list, indent);
    }
};

/// Strengths of foes are numbers that pack an ability and an amount. People read and write {"HpRate": 380}.
void NameStrengths(JsonText& node, std::deque<std::string>& words) {
    // Settled before the loop, because the loop changes the bracket to '{' at the first number. A
    // list that has already become a record is no longer matched, so its names and amounts stay as
    // they are.
    const bool isStrength = node.bracket == '[' && (node.name == "\"buffOps\"" || node.name == "\"extraBuffOps\"");
    for (JsonText& member : node.members) {
        if (!isStrength || member.text.empty()) {
            NameStrengths(member, words);
            continue;
        }
        const int op = std::atoi(std::string(member.text).c_str());
        const char* ability =
            EnumNames(static_cast<const game::ActorAbilityType*>(nullptr))->NameOf(game::ExtraBuffOpUtil::GetAbilityType(op));
        if (!ability) throw std::runtime_error("no ability has the number of " + std::string(member.text));
        // The node holds only views, and a deque leaves its strings in place as it grows. In a
        // vector short strings would move, and the views would dangle.
        member.name = words.emplace_back("\"" + std::string(ability) + "\"");
        char amount[32];  // with one decimal at most
        const double rounded = std::round(game::ExtraBuffOpUtil::GetAbilityAmount(op) * 10) / 10;
        member.text = words.emplace_back(amount, std::to_chars(amount, std::end(amount), rounded).ptr);
        node.bracket = '{';
    }
}

}  // namespace

JsonText JsonText::Read(std::string_view json) { return Reader(json).Whole(); }
// Names keep their quotes, so `id` matches a name of 4 letters with `id` between them. The first
// of equal names wins. A miss gives a shared empty node, so lookups can be chained.
const JsonText& JsonText::operator[](std::string_view wanted) const {
    static const JsonText none;
    const auto found = std::ranges::find_if(members, [wanted](const JsonText& member) {
        return member.name.size() == wanted.size() + 2 && member.name.substr(1, wanted.size()) == wanted;
    });
    return found == members.end() ? none : *found;
}
std::string JsonText::Compact() const {
    std::string line;
    WriteInLine(*this, false, line);
    return line;
}

std::string FormatRows(std::string_view json) {
    JsonText file = JsonText::Read(json);
    std::deque<std::string> words;
    NameStrengths(file, words);
    Writer writer;
    writer.File(file);
    return writer.text;
}
std::string FormatRow(std::string_view json, size_t indent) {
    JsonText row = JsonText::Read(json);
    std::deque<std::string> words;
    NameStrengths(row, words);
    Writer writer;
    // Row() leaves the indent of the first line to its caller.
    writer.text.append(indent, ' ');
    writer.Row(row, indent);
    return writer.text;
}

namespace {

const Command format("format", "[FILE...]", "writes rows so that they can be read and merged; without a name all of data/ and actiondata/",
                     [](Arguments arguments) {
                         std::vector<std::string> files(arguments.begin(), arguments.end());
                         if (files.empty())
                             for (const char* folder : {"content/data", "content/actiondata"})
                                 for (const auto& file : std::filesystem::directory_iterator(folder)) files.push_back(file.path().string());
                         // The first file with a fault ends the run; those before it have been
                         // dealt with by then.
                         for (const std::string& file : files) {
                             const std::optional<std::string> text = game::ReadFile(file);
                             if (!text) throw std::runtime_error(file + " can't be read");
                             try {
                                 // The whole text is formatted before the file is touched, and a
                                 // file that wouldn't change isn't written.
                                 if (const std::string formatted = FormatRows(*text); formatted != *text) WriteFile(file, formatted);
                             } catch (const std::runtime_error& error) {
                                 throw std::runtime_error(file + ": " + error.what());
                             }
                         }
                         return 0;
                     });

}  // namespace
}  // namespace content
