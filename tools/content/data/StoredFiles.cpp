/*
 * Turns compiled files into JSON and JSON into compiled files, for the commands "dump" and
 * "compile"; "layouts" prints the order of members that both rely on. After an optional front, a
 * compiled file has the name of the root class and one record, whose members stand without names.
 * So both directions walk the types alike: a type's own members, then those of its base. Dump
 * takes bytes from the front of its view while it writes JSON, and Compile appends bytes while it
 * reads JSON. Values that plain JSON can't carry get a special form in Dump which Compile
 * understands, so a change to one side needs the same change on the other.
 */
#include "tools/content/data/StoredFiles.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "data/BalanceDataSerializer.h"
#include "engine/json/Json.h"
#include "engine/record/Compiled.h"
#include "tools/content/Command.h"

namespace content {
namespace {

using namespace engine;

// Compile writes this front unless the JSON names another, so Dump mentions a front just where it
// differs from this one.
constexpr std::string_view Front = "***Lib:Compiled*";
// Both begin with "//", which Compile::Record lets pass although no member of the type has such a
// name.
constexpr std::string_view FrontMember = "//front", NullMember = "//null";

// The cast matters: a negative char would be widened with its sign, 0xe9 to ffffffe9, and the
// three places of `digits` would keep "ff" of it.
std::string Hex(std::string_view bytes) {
    std::string text;
    char digits[3];
    for (const char c : bytes) {
        std::snprintf(digits, sizeof digits, "%02x", uint8_t(c));
        text += digits;
    }
    return text;
}
// Undoes Hex: "4a6f" becomes the two bytes 0x4a and 0x6f.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) {
        uint8_t byte = 0;
        std::from_chars(hex.data() + i, hex.data() + i + 2, byte, 16);
        bytes += char(byte);
    }
    return bytes;
}

// Decides whether Dump can write a text as it is. One that fails becomes hex as a value, and an
// error as a key.
bool IsUtf8(std::string_view text) {
    for (size_t i = 0; i < text.size();) {
        const uint8_t lead = uint8_t(text[i]);
        // The lead byte tells the length. Size 0 is for bytes that can't begin a character:
        // continuation bytes, 0xC0 and 0xC1, which would begin a needlessly long form, and those
        // from 0xF5 up, which lie beyond Unicode.
        const size_t size = lead < 0x80                   ? 1
                            : lead >= 0xC2 && lead < 0xE0 ? 2
                            : lead >= 0xE0 && lead < 0xF0 ? 3
                            : lead >= 0xF0 && lead < 0xF5 ? 4
                                                          : 0;
        if (size == 0 || i + size > text.size()) return false;
        // The mask leaves the lead's own bits, 0x0F of them for three bytes. E2 82 AC gives 2,
        // then 0x82, then 0x20AC.
        uint32_t code = size == 1 ? lead : lead & (0x7F >> size);
        for (size_t k = 1; k < size; ++k) {
            if ((uint8_t(text[i + k]) & 0xC0) != 0x80) return false;
            code = code << 6 | (uint8_t(text[i + k]) & 0x3F);
        }
        // Refuses forms longer than needed, surrogates and codes beyond Unicode. Two bytes need no
        // test, since their overlong leads are out already.
        if ((size == 3 && (code < 0x800 || (code >= 0xD800 && code < 0xE000))) || (size == 4 && (code < 0x10000 || code > 0x10FFFF)))
            return false;
        i += size;
    }
    return true;
}

// ---- from bytes ----

class Dump {
public:
    Dump(std::span<const uint8_t> bytes, bool named) : bytes(bytes), named(named) {}

    std::string File() {
        // Kept whole because GetCodingAndSkipHeader moves `bytes` on: what `bytes` has lost since
        // then is the front.
        const std::span<const uint8_t> file = bytes;
        const bool hasFront = game::BalanceDataSerializer::IsStartingWithCodingHeader(file);
        if (hasFront && game::BalanceDataSerializer::GetCodingAndSkipHeader(bytes) != game::BalanceDataSerializer::Lib::Compiled)
            throw std::runtime_error("this file is not compiled: it has a form of its own");
        const std::string_view front(reinterpret_cast<const char*>(file.data()), file.size() - bytes.size());
        const std::string name = PlainText();
        const RecordType* type = game::BalanceDataSerializer::FindRootType(name);
        if (!type) throw std::runtime_error("\"" + name.substr(0, 64) + "\" is no class that a file can hold");
        // This Number looks at the marker without taking it; each branch below takes it once. A 0
        // stands for a null record.
        const bool isNull = Number<int32_t>(bytes) == 0, isUsual = front == Front;
        if (isNull && isUsual) {
            Number<int32_t>();
            json.Null();
        } else {
            // A null record with an unusual front still becomes an object, with "//front" and
            // "//null" in it, as a bare null would lose the front.
            Marker(*type);
            json.BeginObject();
            if (!isUsual) json.Name(FrontMember).Text(front);
            if (isNull) json.Name(NullMember).Bool(true);
            else Members(*type);
            json.EndObject();
        }
        // Bytes left over mean that the file and the types disagree about the layout, so the JSON
        // would be wrong even though reading came to an end.
        if (!bytes.empty()) throw std::runtime_error(std::to_string(bytes.size()) + " bytes stand behind the record");
        return json.Take() + "\n";
    }

private:
    // Checks the count before it moves on, so a file cut short ends in an exception.
    std::span<const uint8_t> Take(size_t count) {
        if (count > bytes.size()) throw std::runtime_error("the file ends within a value");
        const auto taken = bytes.first(count);
        bytes = bytes.subspan(count);
        return taken;
    }
    // Looks without taking. The bytes are copied because a value may begin at an address that
    // doesn't suit its type; they are in the machine's own order, as Compile::Number writes them.
    template <class T>
    static T Number(std::span<const uint8_t> from) {
        if (from.size() < sizeof(T)) throw std::runtime_error("the file ends within a value");
        T value;
        std::memcpy(&value, from.data(), sizeof value);
        return value;
    }
    template <class T>
    T Number() {
        return Number<T>(Take(sizeof(T)));
    }
    // The reader works on a view of its own, so what it used up has to be taken from `bytes` too,
    // or the next value would be read from the text.
    std::string PlainText() {
        CompiledReader reader(bytes);
        std::string text = reader.ReadPlainText();
        Take(bytes.size() - reader.Left());
        return text;
    }

    // A record begins with four bytes: 9999 if it is there, 0 if it is null. Another number shows
    // that reading has lost its place.
    bool Marker(const RecordType& type) {
        const int32_t marker = Number<int32_t>();
        if (marker != 0 && marker != 9999)
            throw std::runtime_error("a " + std::string(type.name) + " begins with " + std::to_string(marker));
        return marker != 0;
    }
    // Texts, lists and dictionaries have a single byte instead: 99 or 0.
    bool Marker() {
        const uint8_t marker = Number<uint8_t>();
        if (marker != 0 && marker != 99) throw std::runtime_error("a text, list or dictionary begins with " + std::to_string(marker));
        return marker != 0;
    }

    // The loops run while `left > 0`, so a negative count would pass for an empty list if it
    // didn't throw here.
    int32_t Count() {
        const int32_t count = Number<int32_t>();
        if (count < 0) throw std::runtime_error("a count is " + std::to_string(count));
        return count;
    }

    // JsonOnly members have no bytes in the file; reading one would shift whatever follows.
    // Members of the base go into the same JSON object.
    void Members(const RecordType& type) {
        for (const Member& member : type.members) {
            if (member.carried == Carried::JsonOnly) continue;
            json.Name(member.name);
            Value(*member.type, member.Names());
        }
        if (type.base) Members(*type.base);
    }

    // `names` is the member's enumeration. It is handed on to the elements of lists and
    // dictionaries, so the numbers in a list get their names as well; an Enum type puts its own in
    // its place.
    void Value(const Type& type, const EnumType* names) {
        switch (type.kind) {
            case Kind::Bool: {
                const uint8_t value = Number<uint8_t>();
                // A byte such as 2 stays a number, since true would lose which byte it was.
                if (value <= 1) json.Bool(value);
                else json.Int(value);
                break;
            }
            case Kind::Enum:
                names = type.enumeration();
                [[fallthrough]];
            case Kind::Int32: {
                const int32_t value = Number<int32_t>();
                // Without --names, or if the enumeration has no name for it, the value stays a
                // number. Compile takes either form.
                const char* name = named && names ? names->NameOf(value) : nullptr;
                if (name) json.Text(name);
                else json.Int(value);
                break;
            }
            case Kind::Int64:
                json.Int(Number<int64_t>());
                break;
            case Kind::Float:
                Real<float, uint32_t>();
                break;
            case Kind::Double:
                Real<double, uint64_t>();
                break;
            // A text that isn't UTF-8 becomes an object whose "bytes" holds it in hex: the single
            // byte 0xe9 gives "e9".
            case Kind::String:
                if (!Marker()) json.Null();
                else if (const std::string text = PlainText(); IsUtf8(text)) json.Text(text);
                else json.BeginObject().Name("bytes").Text(Hex(text)).EndObject();
                break;
            case Kind::Record:
            // A record in place and one behind a pointer look alike in the file, so both can be
            // null here.
            case Kind::RecordPtr:
                if (!Marker(*type.record)) {
                    json.Null();
                    break;
                }
                json.BeginObject();
                Members(*type.record);
                json.EndObject();
                break;
            case Kind::List:
                if (!Marker()) {
                    json.Null();
                    break;
                }
                json.BeginList();
                for (int32_t left = Count(); left > 0; --left) Value(*type.element, names);
                json.EndList();
                break;
            case Kind::Dict:
                if (!Marker()) {
                    json.Null();
                    break;
                }
                json.BeginObject();
                for (int32_t left = Count(); left > 0; --left) {
                    // JSON keys are texts, so 101 becomes "101"; keys of enumerations stay numbers
                    // even with --names. A string key has a marker of its own, and there is no hex
                    // form for keys.
                    if (type.key->kind != Kind::String) json.Name(std::to_string(Number<int32_t>()));
                    else if (const std::string key = Marker() ? PlainText() : throw std::runtime_error("a key is absent"); IsUtf8(key))
                        json.Name(key);
                    else throw std::runtime_error("a key is no text");
                    Value(*type.element, names);
                }
                json.EndObject();
                break;
            default:
                throw std::runtime_error("only templates hold such members");
        }
    }

    // Writes digits that lead back to the same bits, the shortest form first, and the bits
    // themselves if no digits do.
    template <class T, class Bits>
    void Real() {
        const T value = Number<T>();
        char text[32];
        // There is one buffer, so a view lasts until the next call. That is why a number that
        // passed the test is printed again to be written.
        const auto print = [&](auto v) { return std::string_view(text, size_t(std::to_chars(text, std::end(text), v).ptr - text)); };
        // Reads as Compile does, to a double that is then narrowed. The sign test sends minus zero
        // to the hex form, as a float "0x80000000".
        const auto readsBack = [&](std::string_view digits) {
            double read = 0;
            std::from_chars(digits.data(), digits.data() + digits.size(), read);
            return std::bit_cast<Bits>(T(read)) == std::bit_cast<Bits>(value) && !std::signbit(value == 0 ? value : T(1));
        };
        // Readers go by way of a double, for which a few floats need more digits than their own shortest form has.
        if (std::isfinite(value) && readsBack(print(value))) json.Raw(print(value));
        else if (std::isfinite(value) && readsBack(print(double(value)))) json.Raw(print(double(value)));
        else {
            // Eight hex digits for a float, sixteen for a double, with leading zeros. NaN and the
            // infinities come here too: positive infinity as a float is "0x7f800000".
            std::snprintf(text, sizeof text, "0x%0*llx", int(sizeof(Bits) * 2), (unsigned long long)std::bit_cast<Bits>(value));
            json.Text(text);
        }
    }

    // What hasn't been read yet. It is a view, so the file's bytes must outlive the Dump.
    std::span<const uint8_t> bytes;
    const bool named;
    JsonWriter json{"\n"};
};

// ---- to bytes ----

class Compile {
public:
    // `type.name` is written because a file names its class; it also begins the path that faults
    // are reported with.
    std::vector<uint8_t> File(const RecordType& type, const Json& json) {
        const bool hasFront = json.Has(FrontMember);
        const std::string_view front = hasFront ? json[FrontMember].Text() : Front;
        bytes.assign(front.begin(), front.end());
        PlainText(type.name);
        if (json.IsNull() || json.Has(NullMember)) Number(int32_t(0));
        else Record(type, json, type.name);
        // A member isn't moved on return by itself; without the move the bytes would be copied.
        return std::move(bytes);
    }

private:
    [[noreturn]] static void Wrong(const std::string& where, const char* expected) {
        throw std::runtime_error(where + ": expected " + expected);
    }

    // The type of the argument decides how many bytes go out. Callers cast to int32_t for that
    // reason: a bare size() could write eight where Dump reads four.
    template <class T>
    void Number(T value) {
        const auto* from = reinterpret_cast<const uint8_t*>(&value);
        bytes.insert(bytes.end(), from, from + sizeof value);
    }
    void PlainText(std::string_view text) {
        CompiledWriter writer;
        writer.WritePlainText(text);
        bytes.insert(bytes.end(), writer.Bytes().begin(), writer.Bytes().end());
    }
    // 99 is the marker that Dump expects before a text that isn't null. The class name in File has
    // none and so goes through PlainText.
    void Text(std::string_view text) {
        bytes.push_back(99);
        PlainText(text);
    }

    // Names are checked before the record is written: a misspelt one would otherwise go unnoticed
    // and its member get the default. Names that begin with "//" can serve as remarks.
    void Record(const RecordType& type, const Json& json, const std::string& where) {
        if (!json.IsObject()) Wrong(where, "an object");
        for (const Json& item : json)
            if (!item.Name().starts_with("//") && !type.FindMember(item.Name()))
                throw std::runtime_error(where + " has no member \"" + std::string(item.Name()) + "\"");
        Number(int32_t(9999));
        // Stays empty until a member is absent, and goes down by reference, so that one record of
        // defaults serves the base parts as well.
        Ptr<void> defaults;
        Members(type, type, json, defaults, where);
    }
    void Members(const RecordType& type, const RecordType& whole, const Json& json, Ptr<void>& defaults, const std::string& where) {
        for (const Member& member : type.members) {
            if (member.carried == Carried::JsonOnly) continue;
            if (json.Has(member.name)) {
                Value(*member.type, json[member.name], member.Names(), where + "." + member.name);
            } else {
                // A member can't be left out of the file, as its place is all that identifies it.
                // It gets the value it has in a new record of the whole type, not of the base part
                // being written.
                if (!defaults) defaults = whole.create();
                CompiledWriter writer;
                writer.WriteValue(*member.type, member.In(static_cast<const void*>(defaults.get())));
                bytes.insert(bytes.end(), writer.Bytes().begin(), writer.Bytes().end());
            }
        }
        if (type.base) Members(*type.base, whole, json, defaults, where);
    }

    void Value(const Type& type, const Json& json, const EnumType* names, const std::string& where) {
        switch (type.kind) {
            case Kind::Bool:
                if (json.GetKind() != Json::Kind::Bool && !json.IsNumber()) Wrong(where, "true or false");
                bytes.push_back(uint8_t(json.Int64()));
                break;
            case Kind::Enum:
                names = type.enumeration();
                [[fallthrough]];
            case Kind::Int32: {
                // Comparing with Int64 refuses what doesn't fit: 5000000000 can't equal an int32.
                // A text where no enumeration belongs is parsed with `none`, which has no names.
                int32_t value = json.Int();
                static constexpr EnumType none{"", {}};
                if (json.IsText() ? !(names ? names : &none)->Parse(json.Text(), value) : !json.IsNumber() || json.Int64() != value)
                    Wrong(where, "a whole number of 32 bits, or a name that belongs there");
                Number(value);
                break;
            }
            case Kind::Int64:
                if (!json.IsNumber() && !json.IsText()) Wrong(where, "a whole number");
                Number(json.Int64());
                break;
            case Kind::Float:
                Real<float, uint32_t>(json, where);
                break;
            case Kind::Double:
                Real<double, uint64_t>(json, where);
                break;
            case Kind::String:
                // Null and an empty text stay different: a lone 0 byte for the first, the marker
                // 99 and a text without characters for the second.
                if (json.IsNull()) bytes.push_back(0);
                else if (json.IsText()) Text(json.Text());
                else if (json.Has("bytes")) Text(Bytes(json["bytes"].Text()));
                else Wrong(where, "a text");
                break;
            case Kind::Record:
            case Kind::RecordPtr:
                // Four bytes of 0, as Dump reads an int32 marker before records, not the single
                // byte of texts and lists.
                if (json.IsNull()) Number(int32_t(0));
                else Record(*type.record, json, where);
                break;
            case Kind::List: {
                if (json.IsNull()) {
                    bytes.push_back(0);
                    break;
                }
                if (!json.IsList()) Wrong(where, "a list");
                bytes.push_back(99);
                Number(int32_t(json.size()));
                size_t i = 0;
                for (const Json& item : json) Value(*type.element, item, names, where + "[" + std::to_string(i++) + "]");
                break;
            }
            case Kind::Dict:
                if (json.IsNull()) {
                    bytes.push_back(0);
                    break;
                }
                if (!json.IsObject()) Wrong(where, "an object");
                bytes.push_back(99);
                // Each item is counted and written as an entry, so here a name that begins with
                // "//" is a key and not a remark.
                Number(int32_t(json.size()));
                for (const Json& item : json) {
                    const std::string here = where + "." + std::string(item.Name());
                    int32_t key = 0;
                    static constexpr EnumType none{"", {}};
                    // Number keys arrive as names as well, so they are parsed from text; `none`
                    // does it for those without an enumeration.
                    if (type.key->kind == Kind::String) Text(item.Name());
                    else if ((type.key->kind == Kind::Enum ? type.key->enumeration() : &none)->Parse(item.Name(), key)) Number(key);
                    else Wrong(here, "a whole number as key");
                    Value(*type.element, item, names, here);
                }
                break;
            default:
                Wrong(where, "nothing: only templates hold such members");
        }
    }

    // Takes both forms that Dump::Real writes. A text is read as the bits themselves, and one that
    // has more bits than `Bits` can hold is refused like any other wrong value.
    template <class T, class Bits>
    void Real(const Json& json, const std::string& where) {
        const std::string_view text = json.Text();
        Bits bits = 0;
        if (json.IsNumber()) bits = std::bit_cast<Bits>(T(json.Double()));
        else if (!text.starts_with("0x") || std::from_chars(text.data() + 2, text.data() + text.size(), bits, 16).ec != std::errc())
            Wrong(where, "a number");
        Number(bits);
    }

    std::vector<uint8_t> bytes;
};

// Nested types are spelled out from the outside in, as "dict<int32,list<float>>". The "?" for
// other kinds shows through at any depth, and "layouts" leaves out lines that have one.
std::string NameOf(const Type& type) {
    switch (type.kind) {
        case Kind::Bool:
            return "bool";
        case Kind::Int32:
            return "int32";
        case Kind::Int64:
            return "int64";
        case Kind::Float:
            return "float";
        case Kind::Double:
            return "double";
        case Kind::String:
            return "string";
        case Kind::Enum:
            return "enum";
        case Kind::Record:
        case Kind::RecordPtr:
            return type.record->name;
        case Kind::List:
            return "list<" + NameOf(*type.element) + ">";
        case Kind::Dict:
            return "dict<" + NameOf(*type.key) + "," + NameOf(*type.element) + ">";
        default:
            return "?";
    }
}

std::string ReadFile(const std::string& path) {
    // Binary, since text mode changes line ends on some platforms and would damage compiled bytes.
    std::ifstream in(path, std::ios::binary);
    if (!in) throw std::runtime_error(path + ": can't be opened");
    return {std::istreambuf_iterator<char>(in), {}};
}

const Command dump("dump", "[--names] FILE", "prints a compiled file as JSON; with the names of enumerations", [](Arguments arguments) {
    const bool named = !arguments.empty() && arguments[0] == "--names";
    // `named` counts as 1: two arguments are needed with --names and one without. FILE is the last
    // in both cases.
    if (arguments.size() != size_t(named) + 1) throw std::runtime_error("expected one FILE");
    const std::string file = ReadFile(arguments.back());
    std::fputs(DumpFile({reinterpret_cast<const uint8_t*>(file.data()), file.size()}, named).c_str(), stdout);
    return 0;
});

const Command compile("compile", "--type CLASS FILE.json OUT", "writes a compiled file from JSON", [](Arguments arguments) {
    if (arguments.size() != 4 || arguments[0] != "--type") throw std::runtime_error("expected --type CLASS FILE.json OUT");
    const RecordType* type = game::BalanceDataSerializer::FindRootType(arguments[1]);
    if (!type) throw std::runtime_error(arguments[1] + " is no class that a file can hold");
    // The bytes are made before OUT is opened, so JSON with a fault leaves an existing file as it
    // was.
    const std::vector<uint8_t> bytes = CompileFile(*type, ReadFile(arguments[2]));
    std::ofstream out(arguments[3], std::ios::binary);
    // The flush brings out buffered bytes now, so that a full disk is noticed here; the destructor
    // would say nothing.
    if (!out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size())).flush())
        throw std::runtime_error(arguments[3] + ": can't be written");
    return 0;
});

// Without arguments it goes through the known types. A CLASS that matches none prints nothing and
// is no error.
const Command layouts("layouts", "[CLASS ...]", "prints what compiled records hold, member by member", [](Arguments arguments) {
    std::vector<std::string> lines;
    for (const RecordType* type : RecordType::All())
        if (arguments.empty() || std::find(arguments.begin(), arguments.end(), type->name) != arguments.end())
            if (const std::string line = LayoutOf(*type); line.find('?') == std::string::npos) lines.push_back(line);  // else of templates
    // Sorted, so that the output doesn't depend on the order in which All gives the types.
    std::sort(lines.begin(), lines.end());
    for (const std::string& line : lines) std::puts(line.c_str());
    return 0;
});

}  // namespace

// File uses up the view, so each call has a Dump of its own.
std::string DumpFile(std::span<const uint8_t> file, bool named) { return Dump(file, named).File(); }

// A syntax fault is turned into an exception, the same way in which Compile reports values that
// don't fit.
std::vector<uint8_t> CompileFile(const RecordType& type, std::string_view text) {
    String error;
    const Ptr<const Json> json = Json::Parse(text, &error);
    if (!json) throw std::runtime_error(error);
    return Compile().File(type, *json);
}

// Follows the order of bytes in a file and leaves out what has none there. While the line still
// ends in ":", no member is in it, so the first gets a space and later ones a comma: "Name: a
// int32, b string".
std::string LayoutOf(const RecordType& type) {
    std::string line = std::string(type.name) + ":";
    for (const RecordType* part = &type; part; part = part->base)
        for (const Member& member : part->members)
            if (member.carried != Carried::JsonOnly)
                line += std::string(line.back() == ':' ? " " : ", ") + member.name + " " + NameOf(*member.type);
    return line;
}

}  // namespace content
