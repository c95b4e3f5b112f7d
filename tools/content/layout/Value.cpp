/*
 * Turns the text of a layout into a tree of values that remember their file and line, finds and
 * changes members in it, and writes it back as JSON. The reader goes through the text once, and
 * its steps share one position and one line number; a list or object reads its items by the same
 * step that read itself. Quoted texts and bare words are cut out here, but engine::Json decides
 * whether they are valid. The first mistake ends the reading with an exception that names the
 * place.
 */
#include "tools/content/layout/Value.h"

#include <algorithm>

#include "core/FileUtil.h"
#include "engine/json/Json.h"

namespace content {
namespace {

// Holds only a view, so the text must outlive the reader. The values copy what they keep, and
// share one string for the file.
class Reader {
public:
    Reader(std::string_view text, const std::string& file) : text(text), file(std::make_shared<const std::string>(file)) {}

    Value Whole() {
        Value value = Next();
        if (Peek()) Fail("the file ends after the first value");
        return value;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const { throw std::runtime_error(*file + ":" + std::to_string(line) + ": " + what); }
    // Gives the next character that counts without taking it, or 0 at the end. A comment is left
    // one before its line break, so that the loop steps onto the break and counts the line.
    char Peek() {
        for (; at < text.size(); ++at) {
            if (text[at] == '\n') ++line;
            else if (text.substr(at, 2) == "//") at = std::min(text.find('\n', at), text.size()) - 1;
            else if (!std::isspace(static_cast<unsigned char>(text[at]))) return text[at];
        }
        return 0;
    }
    bool Take(char c) {
        if (Peek() != c) return false;
        ++at;
        return true;
    }
    // Expects `at` on the opening quote. A backslash takes the next character along, so an escaped
    // quote doesn't end the text.
    std::string Quoted() {
        const size_t begin = at++;
        while (at < text.size() && text[at] != '"' && text[at] != '\n') at += text[at] == '\\' ? 2 : 1;
        if (at >= text.size() || text[at] != '"') Fail("a text has no end");
        const auto json = engine::Json::Parse(text.substr(begin, ++at - begin));
        if (!json) Fail("expected a text, not " + std::string(text.substr(begin, at - begin)));
        return std::string(json->Text());
    }
    Value Next() {
        const char c = Peek();
        Value value;
        value.file = file;
        value.line = line;
        if (c == '"') {
            value.kind = Value::Kind::Text;
            value.text = Quoted();
        } else if (Take('{') || Take('[')) {
            const char end = c == '{' ? '}' : ']';
            // The kind must be set before items come in: Has finds nothing in a value that isn't
            // an object, and doubles would pass.
            value.kind = c == '{' ? Value::Kind::Object : Value::Kind::List;
            while (!Take(end)) {
                std::string name;
                const int begin = (Peek(), line);
                if (c == '{') {
                    if (Peek() != '"') Fail("expected a word in quotes or }");
                    name = Quoted();
                    if (!Take(':')) Fail("expected : after \"" + name + "\"");
                    if (value.Has(name)) Fail("\"" + name + "\" stands here twice");
                }
                Value& item = value.items.emplace_back(Next());
                item.name = std::move(name);
                // A member's place is that of its name, even when its value begins on a later
                // line.
                if (c == '{') item.line = begin;
                // After a comma the loop looks for the end again, so [1,] is a list of one; [,]
                // fails, as Next finds no value.
                if (!Take(',') && Peek() != end) Fail(std::string("expected , or ") + end);
            }
        } else {
            const size_t begin = at;
            while (at < text.size() &&
                   (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '-' || text[at] == '+' || text[at] == '.'))
                ++at;
            value.text = text.substr(begin, at - begin);
            const auto json = engine::Json::Parse(value.text);
            if (value.text.empty() || !json)
                Fail(c ? "expected a value, not " + (value.text.empty() ? std::string(1, c) : value.text) : "the file ends too early");
            // No quote or bracket gets into such a word, so one that is neither number nor null is
            // true or false.
            value.kind = json->IsNumber() ? Value::Kind::Number : json->IsNull() ? Value::Kind::Null : Value::Kind::Bool;
        }
        return value;
    }

    std::string_view text;
    std::shared_ptr<const std::string> file;
    size_t at = 0;
    int line = 1;
};

void Write(const Value& value, engine::JsonWriter& json) {
    switch (value.kind) {
        case Value::Kind::Text:
            json.Text(value.text);
            return;
        case Value::Kind::List:
            json.BeginList();
            for (const Value& item : value.items) Write(item, json);
            json.EndList();
            return;
        case Value::Kind::Object:
            json.BeginObject();
            for (const Value& item : value.items) {
                json.Name(item.name);
                Write(item, json);
            }
            json.EndObject();
            return;
        default:
            // Numbers go out as they were written: 1.50 stays 1.50.
            json.Raw(value.IsNull() ? "null" : value.text);
    }
}

}  // namespace

Value Value::Read(std::string_view text, const std::string& file) { return Reader(text, file).Whole(); }
Value Value::Load(const std::string& path, const std::string& shownAs) {
    const auto text = game::ReadFile(path);
    if (!text) throw std::runtime_error(shownAs + ": can't be read");
    return Read(*text, shownAs);
}

Value Value::OfText(std::string name, std::string text, const Value& at) {
    Value value;
    value.kind = Kind::Text;
    value.name = std::move(name), value.text = std::move(text), value.file = at.file, value.line = at.line;
    return value;
}

// Has compares addresses with this one object, so a member that is written as null still counts as
// there.
const Value& Value::Nothing() {
    static const Value nothing;
    return nothing;
}
const Value& Value::operator[](std::string_view wanted) const {
    for (const Value& item : items)
        if (item.name == wanted && kind == Kind::Object) return item;
    return Nothing();
}
// One that is replaced keeps its position, a new one goes last.
void Value::Set(const Value& value) {
    for (Value& item : items)
        if (item.name == value.name) {
            // Copied first, because `value` may lie inside the item that is overwritten.
            item = Value(value);
            return;
        }
    items.push_back(value);
}
void Value::Remove(std::string_view wanted) {
    std::erase_if(items, [&](const Value& item) { return item.name == wanted; });
}
std::string Value::ToJson() const {
    engine::JsonWriter json;
    Write(*this, json);
    return json.Take();
}

}  // namespace content
