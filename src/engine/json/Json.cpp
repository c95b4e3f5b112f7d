#include "engine/json/Json.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <iterator>

#include <simdjson.h>

#include "engine/base/Math.h"

namespace engine {

/// The document: the root value with the text that its views point into.
struct JsonBuilder {
    struct Document : Json {
        simdjson::dom::parser parser;
    };

    static void Build(simdjson::dom::element from, Json& to, int depth) {
        using simdjson::dom::element_type;
        switch (from.type()) {
            case element_type::OBJECT: {
                to.kind = Json::Kind::Object;
                const simdjson::dom::object object = from.get_object().value_unsafe();
                to.items.reserve(object.size());
                for (const auto field : object) {
                    Json& item = to.items.emplace_back();
                    item.name = field.key;
                    Build(field.value, item, depth + 1);
                }
                break;
            }
            case element_type::ARRAY: {
                to.kind = Json::Kind::List;
                const simdjson::dom::array list = from.get_array().value_unsafe();
                to.items.reserve(list.size());
                for (const simdjson::dom::element element : list) Build(element, to.items.emplace_back(), depth + 1);
                break;
            }
            case element_type::INT64:
                to.kind = Json::Kind::Int;
                to.number = from.get_int64().value_unsafe();
                break;
            case element_type::UINT64:
            case element_type::DOUBLE:
                to.kind = Json::Kind::Double;
                to.real = from.get_double().value_unsafe();
                break;
            case element_type::STRING:
                to.kind = Json::Kind::Text;
                to.text = from.get_string().value_unsafe();
                break;
            case element_type::BOOL:
                to.kind = Json::Kind::Bool;
                to.number = from.get_bool().value_unsafe();
                break;
            case element_type::NULL_VALUE:
                break;
        }
    }
};

Ptr<const Json> Json::Parse(std::string_view text, String* error) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    const auto document = std::make_shared<JsonBuilder::Document>();
    const auto root = document->parser.parse(text.data(), text.size());
    if (root.error()) {
        if (error) *error = std::string(simdjson::error_message(root.error())) + " (" + std::to_string(text.size()) + " bytes)";
        return nullptr;
    }
    JsonBuilder::Build(root.value_unsafe(), *document, 0);
    return document;
}

Ptr<const Json> Json::Load(const String& path, String* error) {
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        if (error) *error = path + ": can't be opened";
        return nullptr;
    }
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    Ptr<const Json> result = Parse(text, error);
    if (!result && error) *error = path + ": " + *error;
    return result;
}

const Json& Json::Nothing() {
    static const Json nothing{};
    return nothing;
}

const Json& Json::operator[](std::string_view wanted) const {
    for (const Json& item : items)
        if (item.name == wanted) return item;
    return Nothing();
}

bool Json::Has(std::string_view wanted) const { return &(*this)[wanted] != &Nothing(); }

int64_t Json::Int64(int64_t otherwise) const {
    switch (kind) {
        case Kind::Int:
        case Kind::Bool:
            return number;
        case Kind::Double:
            return exact::ToInt64(real);
        case Kind::Text: {
            int64_t value = 0;
            const auto [at, failed] = std::from_chars(text.data(), text.data() + text.size(), value);
            return failed == std::errc() && at == text.data() + text.size() ? value : otherwise;
        }
        default:
            return otherwise;
    }
}

int32_t Json::Int(int32_t otherwise) const {
    const int64_t value = Int64(otherwise);
    return value > INT32_MAX ? INT32_MAX : value < INT32_MIN ? INT32_MIN : int32_t(value);
}

double Json::Double(double otherwise) const {
    switch (kind) {
        case Kind::Int:
            return double(number);
        case Kind::Double:
            return real;
        case Kind::Text: {
            double value = 0;
            const auto [at, failed] = std::from_chars(text.data(), text.data() + text.size(), value);
            return failed == std::errc() && at == text.data() + text.size() ? value : otherwise;
        }
        default:
            return otherwise;
    }
}

// ---- writing ----

void JsonWriter::NewLine() {
    if (lineBreak.empty()) return;
    out += lineBreak;
    out.append(size_t(depth) * 2, ' ');
}

void JsonWriter::Before() {
    if (named) {
        named = false;
        return;
    }
    if (!first) out += ',';
    if (depth) NewLine();
    first = false;
}

JsonWriter& JsonWriter::Open(char c) {
    Before();
    out += c;
    ++depth;
    first = true;
    return *this;
}

JsonWriter& JsonWriter::Close(char c) {
    --depth;
    if (!first) NewLine();
    out += c;
    first = false;
    return *this;
}

JsonWriter& JsonWriter::Name(std::string_view name) {
    Before();
    Quoted(name);
    out += lineBreak.empty() ? ":" : ": ";
    named = true;
    return *this;
}

JsonWriter& JsonWriter::Raw(std::string_view json) {
    Before();
    out += json;
    return *this;
}

JsonWriter& JsonWriter::Int(int64_t value) {
    char digits[24];
    return Raw({digits, size_t(std::to_chars(digits, digits + sizeof digits, value).ptr - digits)});
}

JsonWriter& JsonWriter::Int64(int64_t value) {
    // Exact in a double when no more than 53 bits lie between the highest and the lowest one that is set.
    const uint64_t size = value < 0 ? 0 - uint64_t(value) : uint64_t(value);
    const int width = size ? 64 - __builtin_clzll(size) - __builtin_ctzll(size) : 0;
    if (width <= 53) return Int(value);
    return Text(std::to_string(value));
}

namespace {

template <class T>
void Shortest(JsonWriter& writer, T value) {
    if (!std::isfinite(value)) {
        writer.Null();
        return;
    }
    char digits[64];
    std::string_view text(digits, size_t(std::to_chars(digits, digits + sizeof digits - 2, value).ptr - digits));
    if (text.find_first_of(".e") == std::string_view::npos) {  // the peers' own form has a dot
        digits[text.size()] = '.';
        digits[text.size() + 1] = '0';
        text = {digits, text.size() + 2};
    }
    writer.Raw(text);
}

}  // namespace

JsonWriter& JsonWriter::Float(float value) {
    Shortest(*this, value);
    return *this;
}

JsonWriter& JsonWriter::Double(double value) {
    Shortest(*this, value);
    return *this;
}

JsonWriter& JsonWriter::Text(std::string_view value) {
    Before();
    Quoted(value);
    return *this;
}

void JsonWriter::Quoted(std::string_view value) {
    out += '"';
    for (const char c : value) {
        switch (c) {
            case '"':
                out += "\\\"";
                break;
            case '\\':
                out += "\\\\";
                break;
            case '\b':
                out += "\\b";
                break;
            case '\t':
                out += "\\t";
                break;
            case '\n':
                out += "\\n";
                break;
            case '\f':
                out += "\\f";
                break;
            case '\r':
                out += "\\r";
                break;
            default:
                if (static_cast<unsigned char>(c) < 0x20) {
                    char code[8];
                    std::snprintf(code, sizeof code, "\\u%04x", unsigned(c));
                    out += code;
                } else {
                    out += c;
                }
        }
    }
    out += '"';
}

}  // namespace engine
