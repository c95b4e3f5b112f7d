/*
 * Reads JSON text into one block of cells and writes JSON text from calls. `ReadText` checks the
 * encoding first; `JsonReader` then walks the text once, handing a `Place` from step to step, and
 * each value is laid down behind the one before it: a head cell, then its letters, number or
 * contents. `Json::Parse` keeps the whole block, while `JsonEntries::Read` reuses its beginning
 * for each member or entry. The `Json` getters look things up in those cells and give a fallback
 * where nothing fits. `JsonWriter` tracks commas and line breaks through `first`, `named` and
 * `depth`, so its calls must come in document order.
 */
#include "engine/json/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <new>

#include <simdjson.h>

#include "engine/base/Math.h"
#include "engine/json/JsonEntries.h"
#include "engine/text/TextLayout.h"

namespace engine {

/// Reads a text in one walk, straight into the document that stays: large ones cost mostly the memory that they touch for the first time.
class JsonReader {
public:
    // The text is only viewed, so it must outlive the reader. The cells start as raw memory; each
    // head becomes a `Json` by placement new when the walk gets there.
    explicit JsonReader(std::string_view t) : text(t), end(t.data() + t.size()) {
        cells = static_cast<Json*>(std::malloc(MostCells(text) * sizeof(Json)));
        if (!cells) throw std::bad_alloc();
    }
    ~JsonReader() { std::free(cells); }
    JsonReader(const JsonReader&) = delete;

    /// Null when it is no JSON; `Wrong` then says why.
    Ptr<const Json> Read() {
        Place place = Value({text.data(), cells}, nullptr, 0);
        if (!place.at) return nullptr;
        if (Next(place) != 0) {
            wrong = "something follows the value";
            return nullptr;
        }
        // Gives back what `MostCells` reserved too much. If that fails, the old block is still
        // valid and simply stays larger. The block may move here, which is harmless because cells
        // refer to each other by distances and not by pointers.
        if (void* fitting = std::realloc(static_cast<void*>(cells), size_t(place.to - cells) * sizeof(Json)))
            cells = static_cast<Json*>(fitting);
        // Ownership goes to the pointer, whose deleter matches the malloc; the destructor then
        // frees null, which does nothing.
        return {std::exchange(cells, nullptr), [](const Json* document) { std::free(const_cast<Json*>(document)); }};
    }
    /// Value by value, each in the place of the one before it.
    bool Tell(const JsonEntries& listener) {
        // Each name is written at the start of the block again, so what the listener gets is
        // overwritten by the next member and must not be kept by reference. What was told before
        // an error stays told, even though the result is false.
        Place place{text.data(), cells};
        if (!Take(place, '{')) return Fail("it is no object").at;
        for (bool more = !Take(place, '}'); more;) {
            Json* const name = new (static_cast<void*>(cells)) Json();
            name->kind = Json::Kind::Text;
            place.to = cells;
            if (Next(place) != '"') return Fail("a name is missing").at;
            place = Text(place);
            if (!place.at) return false;
            if (!Take(place, ':')) return Fail("a colon is missing").at;
            Json* const value = place.to;
            // Entries of such a list are read one at a time into the same cell behind the name and
            // handed over without a name, so memory has to hold only the largest entry and not the
            // list.
            if (Next(place) == '[' && listener.comesApart(name->Letters())) {
                ++place.at;
                for (bool others = !Take(place, ']'); others;) {
                    place = Value({place.at, value}, nullptr, 2);
                    if (!place.at) return false;
                    listener.entry(*value);
                    others = Take(place, ',');
                    if (!others && !Take(place, ']')) return Fail("a list has no end").at;
                }
            } else {
                place = Value(place, name, 1);
                if (!place.at) return false;
                listener.member(*value);
            }
            more = Take(place, ',');
            if (!more && !Take(place, '}')) return Fail("an object has no end").at;
        }
        return Next(place) == 0 || Fail("something follows the value").at;
    }
    const char* Wrong() const { return wrong; }

private:
    // The outermost value has depth 0, so 1024 containers may lie in each other and the next one
    // fails. This bounds the recursion through `Value`, `Members` and `Elements`, and with it the
    // stack.
    static constexpr int Deepest = 1024;

    /// Room for all that can come, so that nobody has to look for it on the way. Every name and value begins behind one of these signs and
    /// fills two cells, beside its letters; an object has one more at its end.
    static size_t MostCells(std::string_view text) {
        // The letters themselves need at most the size of the text, since no escape becomes longer
        // than it was written. Signs within texts are counted as well, which only makes the block
        // larger.
        size_t cells = text.size() / sizeof(Json) + 4;
        while (!text.empty()) {
            uint8_t signs = 0;  // small numbers are counted many at a time
            // With at most 2 for each character, 127 of them reach 254, which still fits into the
            // eight bits of `signs`.
            const std::string_view part = text.substr(0, 127);
            for (const char c : part) signs += uint8_t((c == ',') + (c == ':') + (c == '[') + (c == '{') * 2);
            cells += 2 * size_t(signs);
            text.remove_prefix(part.size());
        }
        return cells;
    }

    /// How far both have come. Handed from step to step by value, it stays in the processor.
    struct Place {
        const char* at;  // null: the text is wrong
        Json* to;
    };
    Place Fail(const char* why) {
        wrong = why;
        return {nullptr, nullptr};
    }

    /// The next character that is no space; 0 at the end.
    char Next(Place& place) const {
        const char* at = place.at;
        while (at < end && static_cast<unsigned char>(*at) <= ' ' && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
        place.at = at;
        return at < end ? *at : '\0';
    }
    // Spaces before the character are skipped even when it is another one; asking again for a
    // different character is therefore fine.
    bool Take(Place& place, char c) const {
        if (Next(place) != c) return false;
        ++place.at;
        return true;
    }

    // Writes the head cell at `place.to` but doesn't move past it; the step for the kind does
    // that, as only it knows how many cells it fills. `name` is null for list entries and the
    // outermost value.
    Place Value(Place place, const Json* name, int depth) {
        Json& json = *new (static_cast<void*>(place.to)) Json();
        if (name) {
            // The way back to the name is kept as a number of cells in 16 bits, so a name may fill
            // no more cells than that can count.
            const ptrdiff_t back = &json - name;
            if (back > UINT16_MAX) return Fail("a name is too long");
            json.toName = uint16_t(back);
        }
        switch (Next(place)) {
            case '{':
                json.kind = Json::Kind::Object;
                return depth < Deepest ? Members(place, depth + 1) : Fail("it lies too deep");
            case '[':
                json.kind = Json::Kind::List;
                return depth < Deepest ? Elements(place, depth + 1) : Fail("it lies too deep");
            case '"':
                json.kind = Json::Kind::Text;
                return Text(place);
            case 't':
                json.kind = Json::Kind::Bool;
                json.small = 1;
                return Word(place, "true");
            case 'f':
                json.kind = Json::Kind::Bool;
                return Word(place, "false");
            case 'n':
                return Word(place, "null");
            default:
                return Number(place);
        }
    }

    // Lays out the head, the size cell, then name and value by turns, and at last an empty text as
    // a closing name. After a comma a name must follow, so `{"a":1,}` fails.
    Place Members(Place place, int depth) {
        Json* const object = place.to;
        ++place.at;
        place.to += 2;  // the second says how many cells it fills
        uint32_t count = 0;
        for (bool more = !Take(place, '}'); more; ++count) {
            Json* const name = new (static_cast<void*>(place.to)) Json();
            name->kind = Json::Kind::Text;
            if (Next(place) != '"') return Fail("a name is missing");
            place = Text(place);
            if (!place.at) return place;
            if (!Take(place, ':')) return Fail("a colon is missing");
            place = Value(place, name, depth);
            if (!place.at) return place;
            more = Take(place, ',');
            if (!more && !Take(place, '}')) return Fail("an object has no end");
        }
        (new (static_cast<void*>(place.to++)) Json())->kind = Json::Kind::Text;
        return Close(place, object, count);
    }
    Place Elements(Place place, int depth) {
        Json* const list = place.to;
        ++place.at;
        place.to += 2;
        uint32_t count = 0;
        for (bool more = !Take(place, ']'); more; ++count) {
            place = Value(place, nullptr, depth);
            if (!place.at) return place;
            more = Take(place, ',');
            if (!more && !Take(place, ']')) return Fail("a list has no end");
        }
        return Close(place, list, count);
    }
    // The size counts the head and the size cell too: `[1,2]` has count 2 and size 4. It is known
    // only after the contents were read, hence the cell left free in second place.
    static Place Close(Place place, Json* container, uint32_t count) {
        container->count = count;
        const uint64_t size = uint64_t(place.to - container);
        std::memcpy(static_cast<void*>(container + 1), &size, sizeof size);
        return place;
    }

    // Only the beginning is compared. In `truex` the word is taken, and the x fails in the caller,
    // which expects a comma, a closing sign or the end.
    Place Word(Place place, std::string_view word) {
        if (!std::string_view(place.at, size_t(end - place.at)).starts_with(word)) return Fail("a value can't be read");
        return {place.at + word.size(), place.to + 1};
    }

    // The value lies in the cell behind the head, copied bytewise because no object of its type
    // lives there.
    template <class T>
    static Place Large(const char* at, Json* json, Json::Kind kind, T value) {
        json->kind = kind;
        json->isLarge = true;
        std::memcpy(static_cast<void*>(json + 1), &value, sizeof value);
        return {at, json + 2};
    }

    Place Number(Place place) {
        const char* at = place.at;
        const bool isNegative = at < end && *at == '-';
        at += isNegative;
        uint64_t digits = 0;
        const char* const first = at;
        // `digits` runs on over the fraction: 12.75 gives 1275 with `fraction` 2, later divided by
        // 100. Exponent digits run into it as well, but then `digits` is no longer used.
        const auto take = [&] {
            const char* const from = at;
            for (; at < end && *at >= '0' && *at <= '9'; ++at) digits = digits * 10 + uint64_t(*at - '0');
            return at - from;
        };
        const ptrdiff_t whole = take();
        // JSON allows no leading zero: 0 and 0.5 pass, 01 doesn't.
        if (whole == 0 || (whole > 1 && *first == '0')) return Fail("a value can't be read");
        // Up to 18 digits can't overflow an int64, so no check is needed while adding them up.
        // Values beyond 32 bits, such as 3000000000, take a second cell.
        if ((at == end || (*at != '.' && *at != 'e' && *at != 'E')) && whole < 19) {
            const int64_t value = isNegative ? -int64_t(digits) : int64_t(digits);
            if (value != int32_t(value)) return Large(at, place.to, Json::Kind::Int, value);
            place.to->kind = Json::Kind::Int;
            place.to->small = int32_t(value);
            return {at, place.to + 1};
        }
        ptrdiff_t fraction = 0;
        if (at < end && *at == '.') {
            ++at;
            fraction = take();
            if (fraction == 0) return Fail("a value can't be read");
        }
        const bool hasExponent = at < end && (*at == 'e' || *at == 'E');
        bool isTiny = false;
        if (hasExponent) {
            ++at;
            // from_chars reports numbers too close to zero with the same error as too large ones.
            // With a negative exponent, as in 1e-400, `value` stays 0 and is accepted; 1e400
            // fails.
            isTiny = at < end && *at == '-';
            if (at < end && (*at == '-' || *at == '+')) ++at;
            if (take() == 0) return Fail("a value can't be read");
        }
        // Whole numbers of 19 digits or more may still fit: 9223372036854775807 stays an integer,
        // and one more becomes a double. `place.at` still points to the sign, as only the local
        // `at` has moved.
        if (int64_t value; fraction == 0 && !hasExponent && std::from_chars(place.at, at, value).ec == std::errc())
            return Large(at, place.to, Json::Kind::Int, value);
        double value = 0;
        static constexpr double Powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
        if (!hasExponent && whole + fraction <= 15) {  // both are exact, so their quotient is the nearest double
            value = double(digits) / Powers[fraction];
            if (isNegative) value = -value;
        } else if (std::from_chars(place.at, at, value).ec != std::errc() && !isTiny) {
            return Fail("a number is too large");
        }
        return Large(at, place.to, Json::Kind::Double, value);
    }

    /// Copies letters eight at a time up to one that needs a look.
    Place Text(Place place) {
        const char* at = place.at + 1;
        // Letters go straight into the cells behind the head, with escapes already resolved.
        char* const start = reinterpret_cast<char*>(place.to + 1);
        char* to = start;
        for (;;) {
            size_t plain = 0;
            if (end - at >= 8) {
                uint64_t eight;
                std::memcpy(&eight, at, 8);
                // All eight are copied before it is known how many are plain. The surplus is
                // overwritten by what follows or lies unused behind the end, so the block needs
                // some room to spare.
                std::memcpy(to, &eight, 8);
                plain = PlainLetters(eight);
            } else {
                for (; at + plain < end && !NeedsLook(at[plain]); ++plain) to[plain] = at[plain];
            }
            at += plain;
            to += plain;
            // Eight plain letters mean that nothing was found yet. The slow branch never gets here
            // with eight, as it runs with fewer than that left.
            if (plain == 8) continue;
            if (at == end) return Fail("a text has no end");
            if (*at == '"') break;
            if (*at != '\\') return Fail("a text holds a control character");
            if (!Escape(at, to)) return Fail("a text holds a broken escape");
        }
        const size_t length = size_t(to - start);
        // This is the length in bytes after resolving escapes. It fits into 32 bits because
        // `ReadText` turns longer texts away.
        place.to->count = uint32_t(length);
        return {at + 1, place.to + 1 + Json::CellsOf(length)};
    }
    static bool NeedsLook(char c) { return c == '"' || c == '\\' || static_cast<unsigned char>(c) < 0x20; }
    /// How many of eight letters come before the first that needs a look.
    static size_t PlainLetters(uint64_t eight) {
        // `below` sets the top bit of each byte smaller than the limit; a byte equal to the quote
        // or backslash becomes 0 by the xor and is then below 1. A borrow can mark a wrong byte
        // only above a right one, so the lowest mark holds. The first letter must be in the lowest
        // byte: in `ab"cdefg` the lowest mark is bit 23, and 23 / 8 gives 2.
        constexpr uint64_t Ones = 0x0101010101010101, Tops = Ones << 7;
        const auto below = [](uint64_t letters, uint64_t limit) { return (letters - Ones * limit) & ~letters & Tops; };
        const uint64_t found = below(eight, 0x20) | below(eight ^ Ones * '"', 1) | below(eight ^ Ones * '\\', 1);
        return found ? size_t(__builtin_ctzll(found)) / 8 : 8;
    }

    bool Escape(const char*& at, char*& to) const {
        // Both strings are matched by position, so a new escape has to go to the same place in
        // each.
        static constexpr std::string_view Names = "\"\\/bfnrt", Meant = "\"\\/\b\f\n\r\t";
        if (end - at < 2) return false;
        if (const size_t known = Names.find(at[1]); known != Names.npos) {
            *to++ = Meant[known];
            at += 2;
            return true;
        }
        uint32_t code = 0, second = 0;
        if (!Unit(at, code)) return false;
        at += 6;
        if (code >= 0xD800 && code < 0xE000) {
            // Some programs cut texts between the two halves of an emoji.
            const bool isPair = code < 0xDC00 && Unit(at, second) && second >= 0xDC00 && second < 0xE000;
            code = isPair ? 0x10000 + ((code - 0xD800) << 10) + (second - 0xDC00) : 0xFFFD;
            if (isPair) at += 6;
        }
        std::string character;
        AppendCharacter(character, code);
        // At most four bytes replace the six or twelve that were read, so the output can't
        // overtake the room counted for the text.
        std::memcpy(to, character.data(), character.size());
        to += character.size();
        return true;
    }
    /// "\u00e9"
    bool Unit(const char* from, uint32_t& code) const {
        if (end - from < 6 || from[0] != '\\' || from[1] != 'u') return false;
        // The end is compared as well, since from_chars would be content with fewer than four
        // digits.
        const auto [last, failed] = std::from_chars(from + 2, from + 6, code, 16);
        return failed == std::errc() && last == from + 6;
    }

    const std::string_view text;
    const char* const end;
    const char* wrong = nullptr;
    Json* cells;
};

/// False, with the reason, when there is nothing to read.
template <class Read>
static bool ReadText(std::string_view text, String* error, Read read) {
    // A byte order mark is no part of JSON and would otherwise fail as an unreadable value.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    std::string wrong = "it is no UTF-8, or too long";
    // Checking the encoding here, once for the whole text, lets `Text` copy bytes without looking
    // at characters.
    if (text.size() < UINT32_MAX && simdjson::validate_utf8(text)) {
        JsonReader reader(text);
        if (read(reader)) return true;
        wrong = reader.Wrong();
    }
    if (error) *error = wrong + " (" + std::to_string(text.size()) + " bytes)";
    return false;
}

Ptr<const Json> Json::Parse(std::string_view text, String* error) {
    Ptr<const Json> json;
    ReadText(text, error, [&json](JsonReader& reader) { return (json = reader.Read()) != nullptr; });
    return json;
}

bool JsonEntries::Read(std::string_view text, String* error) const {
    return ReadText(text, error, [this](JsonReader& reader) { return reader.Tell(*this); });
}

Ptr<const Json> Json::Load(const String& path, String* error) {
    const auto text = simdjson::padded_string::load(path);
    if (text.error()) {
        if (error) *error = path + ": can't be read";
        return nullptr;
    }
    // The document holds its own copy of all letters, so the loaded text may go at the end of this
    // function.
    Ptr<const Json> result = Parse(std::string_view(text.value_unsafe()), error);
    if (!result && error) *error = path + ": " + *error;
    return result;
}

// One shared value stands for whatever is missing, so lookups can be chained without checks; `Has`
// recognises it by its address.
const Json& Json::Nothing() {
    static const Json nothing{};
    return nothing;
}

// Walks from the first entry, as entries differ in size. Going through a long list by index costs
// quadratic time; iterate instead.
const Json& Json::operator[](size_t index) const {
    if (index >= size()) return Nothing();
    Iterator at = begin();
    while (index--) ++at;
    return *at;
}

// Compares name by name; of equal names the first one wins.
const Json& Json::operator[](std::string_view wanted) const {
    if (IsObject())
        for (const Json& item : *this)
            if (item.Name() == wanted) return item;
    return Nothing();
}

// Comparing addresses tells a missing member from one that is there with the value null.
bool Json::Has(std::string_view wanted) const { return &(*this)[wanted] != &Nothing(); }

int64_t Json::Int64(int64_t otherwise) const {
    switch (kind) {
        case Kind::Int:
        case Kind::Bool:
            return isLarge ? Large<int64_t>() : small;
        case Kind::Double:
            return exact::ToInt64(Large<double>());
        case Kind::Text: {
            const std::string_view text = Letters();
            int64_t value = 0;
            const auto [at, failed] = std::from_chars(text.data(), text.data() + text.size(), value);
            // The text must be a number to its very end: "12" gives 12, but "12x" gives the
            // fallback.
            return failed == std::errc() && at == text.data() + text.size() ? value : otherwise;
        }
        default:
            return otherwise;
    }
}

int32_t Json::Int(int32_t otherwise) const {
    if (kind == Kind::Int && !isLarge) return small;
    const int64_t value = Int64(otherwise);
    // Clamps instead of cutting bits off: 3000000000 becomes 2147483647.
    return value > INT32_MAX ? INT32_MAX : value < INT32_MIN ? INT32_MIN : int32_t(value);
}

// Unlike `Int64`, this gives the fallback for a bool. Integers beyond 53 bits may be rounded.
double Json::Double(double otherwise) const {
    switch (kind) {
        case Kind::Int:
            return isLarge ? double(Large<int64_t>()) : small;
        case Kind::Double:
            return Large<double>();
        case Kind::Text: {
            const std::string_view text = Letters();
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

// Runs before each name and value. A value right behind its name needs neither comma nor line,
// since the name already had them; for `{"a":1,"b":2}` the comma comes from the second `Name`.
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

// The depth falls first, so that the bracket lines up with the line that opened it. If `first` is
// still set the container is empty, and the brackets stay together.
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

// The text goes out unchecked, so it must be exactly one complete value.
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
    // Zero is handled apart because counting its zero bits is undefined. 2^60 has width 1 and
    // stays a number; 2^53 + 1 has width 54 and goes out as text, which `Json::Int64` reads back.
    const int width = size ? 64 - __builtin_clzll(size) - __builtin_ctzll(size) : 0;
    if (width <= 53) return Int(value);
    return Text(std::to_string(value));
}

namespace {

template <class T>
void Shortest(JsonWriter& writer, T value) {
    // JSON has no form for infinity or NaN.
    if (!std::isfinite(value)) {
        writer.Null();
        return;
    }
    char digits[64];
    // Gives the fewest digits that read back as the same value of type T, so a float 0.1 is
    // written as 0.1 and not with the digits of its double. Two characters are held back for the
    // ".0" below, which turns 5 into 5.0.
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
    // Declared out here because `value` may view it until the end of the function.
    std::string mended;
    if (!simdjson::validate_utf8(value)) {  // no peer would read it
        for (size_t at = 0; at < value.size();) AppendCharacter(mended, NextCharacter(value, at));
        value = mended;
    }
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
                // Without the cast, the bytes of non-ASCII letters would be negative where char is
                // signed, and would be taken for control characters.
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
