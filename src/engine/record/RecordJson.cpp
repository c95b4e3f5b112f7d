/*
 * Reads JSON into records and writes them back, led by the member lists of their classes. Reading
 * goes from ReadNested, which finds the member for each name, through ReadNamed and ReadMember,
 * which serve setters and numbers with named meanings, to ReadJsonValue, which switches over the
 * kind and returns to ReadNested for records within. ReadLongJson comes in at ReadNamed and
 * ReadJsonValue instead, one entry at a time. The JsonReading is handed down all the way; what
 * doesn't fit is noted there with its path, and reading goes on. Writing walks the same members in
 * order.
 */
#include "engine/record/RecordJson.h"

#include <cstring>

#include "engine/json/JsonEntries.h"
#include "engine/record/LongJson.h"
#include "engine/text/WrittenDay.h"

namespace engine {
namespace {

void Note(const JsonReading& reading, const std::string& where, std::string what) {
    // Without a list of problems the input is taken as far as it fits and the rest passes
    // silently.
    if (reading.problems) reading.problems->push_back({where, std::move(what)});
}

std::string Below(const JsonReading& reading, const std::string& where, std::string_view name) {
    if (!reading.problems) return {};  // nobody reads it
    return where.empty() ? std::string(name) : where + "." + std::string(name);
}

bool ReadFloats(const Json& json, float* to, size_t count) {
    // Checked before anything is written: ReadColor tries four numbers and then three on the same
    // array.
    if (!json.IsList() || json.size() != count) return false;
    for (const Json& number : json) *to++ = number.Float();
    return true;
}

/// [x, y, z], or {"x": ...}: what that doesn't name stays.
bool ReadVector(const Json& json, float* to, size_t count) {
    if (!json.IsObject()) return ReadFloats(json, to, count);
    constexpr const char* Names[] = {"x", "y", "z", "w"};
    for (size_t i = 0; i < count; ++i) to[i] = json[Names[i]].Float(to[i]);
    return true;
}

/// [r, g, b], [r, g, b, a] or {"r": ...} from 0 to 1, or "rrggbb", "rrggbbaa", with or without "#".
bool ReadColor(const Json& json, Color& to) {
    if (json.IsObject()) {  // what it doesn't name stays
        to = {json["r"].Float(to.r), json["g"].Float(to.g), json["b"].Float(to.b), json["a"].Float(to.a)};
        return true;
    }
    float parts[4] = {0, 0, 0, 1};
    // Three numbers leave the fourth part at 1, so the colour is opaque.
    if (ReadFloats(json, parts, 4) || ReadFloats(json, parts, 3)) {
        to = {parts[0], parts[1], parts[2], parts[3]};
        return true;
    }
    std::string_view text = json.Text();
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return false;
    uint32_t value = 0;
    for (const char c : text) {
        // c | 32 makes a capital small: 'F' is 70, and 70 | 32 = 102 is 'f', which gives 15.
        const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
        if (digit < 0) return false;
        value = value << 4 | uint32_t(digit);
    }
    to = text.size() == 6 ? Color::Rgb(value) : Color::Rgba(value);
    return true;
}

void ReadNested(const Json& json, const RecordType& type, void* record, const JsonReading& reading, const std::string& where);

/// Also as quoted text, as large ones travel.
bool IsWhole(const Json& json) { return json.IsNumber() ? double(json.Int64()) == json.Double() : json.Int64(1) == json.Int64(2); }

const EnumType* Names(const Type& type) { return type.kind == Kind::Enum ? type.enumeration() : nullptr; }

void ReadNumber(const Json& json, const EnumType* names, int32_t& to, const JsonReading& reading, const std::string& where) {
    // Numbers are taken as they are, with a name or without; text is looked up only where there
    // are names.
    if (!json.IsText() || !names) {
        to = json.Int();
        return;
    }
    int32_t value = 0;
    std::string_view rest = json.Text();
    // An empty text names nothing, so it is noted as unknown and not read as 0.
    bool known = !rest.empty();
    // Each name adds its bits. If Tank is 1 and Melee 4, "Tank | Melee" gives 1 | 4 = 5; the
    // blanks around a name are cut off. A bar at the end leaves nothing to read and is accepted.
    while (known && !rest.empty()) {  // flags stand side by side: "Tank|Melee"
        const size_t bar = rest.find('|');
        std::string_view name = rest.substr(0, bar);
        while (name.starts_with(' ')) name.remove_prefix(1);
        while (name.ends_with(' ')) name.remove_suffix(1);
        int32_t part = 0;
        known = names->Parse(name, part);
        value |= part;
        rest = bar == std::string_view::npos ? std::string_view() : rest.substr(bar + 1);
    }
    // One unknown name drops the whole text, and the number keeps what it had.
    if (known) to = value;
    else Note(reading, where, std::string(names->name) + " has no \"" + std::string(json.Text()) + "\"");
}

/// Everybody walks over lists of records without asking for null, so what comes from outside puts none there: neither by null nor by
/// anything else that is no object.
void ReadList(const Json& json, const Type& type, void* value, bool mayHoldNull, const JsonReading& reading, const std::string& where) {
    const bool skipsNull = type.element->kind == Kind::RecordPtr && !mayHoldNull;
    // Emptied first, so that no entry is read over an old record and keeps members from it.
    type.list->reset(value);
    type.list->resize(value, json.size());
    // `count` is the place in the list, `place` that in the JSON, which messages name. From [{},
    // null, {}] the last goes to place 1 of the list and is called [2] in messages, and the list
    // is cut to 2 entries.
    size_t count = 0, place = 0;
    std::string below;
    for (const Json& element : json) {
        if (reading.problems) below = where + "[" + std::to_string(place++) + "]";
        const std::string& here = reading.problems ? below : where;
        if (skipsNull && !element.IsObject()) Note(reading, here, "expected an object");
        else ReadJsonValue(element, *type.element, type.list->at(value, count++), reading, here);
    }
    // Shorter when entries were skipped; unfilled places would otherwise be left at the end.
    if (count < json.size()) type.list->resize(value, count);
}

void ReadMember(const Json& json, const Member& member, void* value, const JsonReading& reading, const std::string& where) {
    const Type& type = *member.type;
    // Amounts may come as an object: {"A": 3} becomes one number, packed from the value named A
    // and 3. Unknown names and amounts that are no numbers are noted and leave no gap, since `i`
    // moves only for those that are packed.
    if (member.pack && json.IsObject()) {
        type.list->resize(value, json.size());
        size_t i = 0;
        for (const Json& amount : json) {
            int32_t held = 0;
            if (!member.holds()->Parse(amount.Name(), held) || !amount.IsNumber())
                Note(reading, where, std::string(member.holds()->name) + " has no amount of \"" + std::string(amount.Name()) + "\"");
            else *static_cast<int32_t*>(type.list->at(value, i++)) = member.pack(held, float(amount.Double()));
        }
        type.list->resize(value, i);
    } else if (member.holds && type.kind == Kind::Int32) {
        ReadNumber(json, member.holds(), *static_cast<int32_t*>(value), reading, where);
    } else if (member.holds && type.kind == Kind::List && type.element->kind == Kind::Int32 && json.IsList()) {
        type.list->resize(value, json.size());
        size_t i = 0;
        for (const Json& number : json)
            ReadNumber(number, member.holds(), *static_cast<int32_t*>(type.list->at(value, i++)), reading, where);
    } else if (member.mayHoldNull && json.IsList()) {
        // true lets null entries through to ReadJsonValue, which makes them absent records at
        // their place.
        ReadList(json, type, value, true, reading, where);
    } else {
        ReadJsonValue(json, type, value, reading, where);
    }
}

/// Null: the type has no such member, or keeps it from JSON.
void ReadNamed(const Json& item, const RecordType& type, const Member* member, void* record, const JsonReading& reading,
               const std::string& where) {
    if (!member || member->carried == Carried::CompiledOnly) {
        // A member called "//" is a remark in the JSON and passes without a note.
        if (item.Name() != "//") Note(reading, where, std::string(type.name) + " has no such member");
    } else if (member->set) {
        // The value now in the record goes in first, so the setter gets that one again when
        // reading writes nothing, as with an unknown enumeration name. Members with a setter must
        // be plain bytes, 16 at most, or the memcpy runs over.
        alignas(16) char place[16] = {};  // setters with logic take numbers
        std::memcpy(place, member->In(record), member->type->size);
        ReadMember(item, *member, place, reading, where);
        member->set(record, place);
    } else if (member->holds || member->mayHoldNull) {
        ReadMember(item, *member, member->In(record), reading, where);
    } else {
        ReadJsonValue(item, *member->type, member->In(record), reading, where);
    }
}

void ReadNested(const Json& json, const RecordType& type, void* record, const JsonReading& reading, const std::string& where) {
    const Member* member = nullptr;
    std::string below;
    // Only names that stand in the JSON are touched, so a record keeps its defaults for the rest.
    // FindMember also gets the member found last.
    for (const Json& item : json) {
        if (reading.problems) below = Below(reading, where, item.Name());
        member = type.FindMember(item.Name(), member);
        ReadNamed(item, type, member, record, reading, reading.problems ? below : where);
    }
}

}  // namespace

void ReadJson(const Json& json, const RecordType& type, void* record, std::vector<JsonProblem>* problems) {
    // Without references, members that point into scenes are noted as problems.
    ReadNested(json, type, record, {problems, nullptr}, {});
}

bool ReadLongJson(std::string_view text, const RecordType& type, void* record, String* error) {
    const JsonReading reading;
    const std::string nowhere;
    // Shared by the three callbacks: comesApart sets `member`, `list` and `count` for a list, and
    // each entry that follows relies on them.
    const Member* member = nullptr;
    void* list = nullptr;
    size_t count = 0;
    const JsonEntries entries{
        .comesApart =
            [&](std::string_view name) {
        member = type.FindMember(name, member);
        // Only a plain list of records that may not hold null is taken apart. Others, such as one
        // with a setter, come whole to `.member`, as ReadNamed has the handling they need.
        if (!member || member->carried == Carried::CompiledOnly || member->set || member->mayHoldNull || member->type->kind != Kind::List ||
            member->type->element->kind != Kind::RecordPtr)
            return false;
        list = member->In(record);
        member->type->list->reset(list);
        // Sized to 0 after the reset, so that [] gives an empty list as in ReadList and a name
        // that stands twice starts afresh.
        member->type->list->resize(list, count = 0);
        return true;
    },
        .entry =
            [&](const Json& entry) {
        if (!entry.IsObject()) return;  // as in lists
        member->type->list->resize(list, count + 1);
        ReadJsonValue(entry, *member->type->element, member->type->list->at(list, count++), reading, nowhere);
    },
        .member =
            [&](const Json& item) {
        member = type.FindMember(item.Name(), member);
        ReadNamed(item, type, member, record, reading, nowhere);
    },
    };
    return entries.Read(text, error);
}

void ReadJsonValue(const Json& json, const Type& type, void* value, const JsonReading& reading, const std::string& where) {
    // Notes and no more: what stood in the value stays unless the case has written something
    // already.
    const auto wrong = [&](const char* expected) { Note(reading, where, std::string("expected ") + expected); };
    switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = json.IsNumber() ? json.Int64() != 0 : json.Bool();
            // A number counts as a bool, 0 as false, and isn't noted.
            if (json.GetKind() != Json::Kind::Bool && !json.IsNumber()) wrong("true or false");
            break;
        case Kind::Int32:
            *static_cast<int32_t*>(value) = json.Int();
            // IsWhole asks what is no number for its value with the fallbacks 1 and 2: the answers
            // agree only if a number could be read. It is asked only when somebody collects
            // problems.
            if (reading.problems && !IsWhole(json)) wrong("a whole number");
            break;
        case Kind::Int64:
            // Text is tried as a written day first; quoted numbers that are none fall through to
            // Int64.
            if (const std::optional<int64_t> day = json.IsText() ? WrittenDay::Read(json.Text()) : std::nullopt) {
                *static_cast<int64_t*>(value) = *day;
                break;
            }
            *static_cast<int64_t*>(value) = json.Int64();
            if (reading.problems && !IsWhole(json)) wrong(json.IsText() ? "a whole number, or a day such as 14 October" : "a whole number");
            break;
        case Kind::Float:
            *static_cast<float*>(value) = json.Float();
            if (!json.IsNumber()) wrong("a number");
            break;
        case Kind::Double:
            *static_cast<double*>(value) = json.Double();
            if (!json.IsNumber()) wrong("a number");
            break;
        case Kind::Enum:
            ReadNumber(json, Names(type), *static_cast<int32_t*>(value), reading, where);
            break;
        case Kind::String: {
            String& text = *static_cast<String*>(value);
            if (json.IsNull()) text = nullptr;
            else if (json.IsText()) text = json.Text();
            else wrong("a text");
            break;
        }
        case Kind::Record:
            if (!json.IsObject()) return wrong("an object");
            ReadNested(json, *type.record, value, reading, where);
            break;
        case Kind::RecordPtr:
            if (json.IsNull()) type.ptr->reset(value);
            else if (json.IsObject()) ReadNested(json, *type.record, type.ptr->make(value), reading, where);
            else wrong("an object");
            break;
        case Kind::List:
            if (json.IsNull()) return type.list->reset(value);
            if (!json.IsList()) return wrong("a list");
            ReadList(json, type, value, false, reading, where);
            break;
        case Kind::Dict:
            if (json.IsNull()) return type.dict->reset(value);
            if (!json.IsObject()) return wrong("an object");
            // Old entries go, so the dictionary holds just what the JSON has, unlike a record,
            // which is read over.
            type.dict->makeEmpty(value);
            for (const Json& item : json) {
                if (item.Name() == "//") continue;
                if (type.element->kind == Kind::RecordPtr && !item.IsObject()) {  // as in lists
                    Note(reading, Below(reading, where, item.Name()), "expected an object");
                    continue;
                }
                // add takes the key by address, so it must stand in a variable of the key's own
                // type: a String, or the four bytes of `number`.
                const String name = item.Name();
                int32_t number = 0;
                const bool isText = type.key->kind == Kind::String;
                // A number as key goes through an enumeration without names, so one Parse serves
                // both kinds, and the text of `none` fills the message.
                static constexpr EnumType none{"a whole number", {}};
                const EnumType* names = type.key->kind == Kind::Enum ? type.key->enumeration() : &none;
                if (!isText && !names->Parse(name.View(), number)) {
                    Note(reading, where, "key \"" + name + "\" is no " + names->name);
                    continue;
                }
                // No place means that the key is there already: the first entry stays and the
                // second is noted.
                void* place = type.dict->add(value, isText ? static_cast<const void*>(&name) : &number);
                if (place) ReadJsonValue(item, *type.element, place, reading, Below(reading, where, name.View()));
                else Note(reading, where, "key \"" + name + "\" stands twice");
            }
            break;
        case Kind::Vec2:
            // The components are reached as an array from x on, so they must lie in the struct in
            // this order without gaps.
            if (!ReadVector(json, &static_cast<Vec2*>(value)->x, 2)) wrong("[x, y]");
            break;
        case Kind::Vec3:
            if (!ReadVector(json, &static_cast<Vec3*>(value)->x, 3)) wrong("[x, y, z]");
            break;
        case Kind::Vec4:
            if (!ReadVector(json, &static_cast<Vec4*>(value)->x, 4)) wrong("[x, y, z, w]");
            break;
        case Kind::Rect:
            if (!ReadFloats(json, &static_cast<Rect*>(value)->x, 4)) wrong("[x, y, width, height]");
            break;
        case Kind::Color:
            if (!ReadColor(json, *static_cast<Color*>(value))) wrong("a colour");
            break;
        case Kind::Object:
        case Kind::Component:
        case Kind::Asset:
        case Kind::Event:
            // Scene references can only be resolved by the function that the caller hands in; it
            // answers false when nothing fits.
            if (!reading.references) wrong("nothing: templates alone hold such members");
            else if (!reading.references(json, type, value)) wrong("the name of something that exists and fits");
            break;
    }
}

// ---- writing ----

namespace {

void WriteNumber(JsonWriter& writer, int32_t value, const EnumType* names) {
    // A value without a name is written as its number, which ReadNumber takes as well.
    const char* name = names ? names->NameOf(value) : nullptr;
    if (name) writer.Text(name);
    else writer.Int(value);
}

void WriteMembers(JsonWriter& writer, const RecordType& type, const void* record, bool named) {
    for (const Member& member : type.members) {
        if (member.carried == Carried::CompiledOnly) continue;
        writer.Name(member.name);
        // The member's names go along only when `named` is set; otherwise Int32 members are
        // written as numbers.
        WriteJsonValue(writer, *member.type, member.In(record), named, named ? member.Names() : nullptr);
    }
    if (type.base) WriteMembers(writer, *type.base, record, named);
}

void WriteFloats(JsonWriter& writer, const float* values, size_t count) {
    writer.BeginList();
    for (size_t i = 0; i < count; ++i) writer.Float(values[i]);
    writer.EndList();
}

}  // namespace

void WriteJson(JsonWriter& writer, const RecordType& type, const void* record, bool named) {
    writer.BeginObject();
    WriteMembers(writer, type, record, named);
    writer.EndObject();
}

void WriteJsonValue(JsonWriter& writer, const Type& type, const void* value, bool named, const EnumType* holds) {
    switch (type.kind) {
        case Kind::Bool:
            writer.Bool(*static_cast<const bool*>(value));
            break;
        case Kind::Int32:
            // `holds` reaches the elements of a list, too, but not the values of a dictionary.
            WriteNumber(writer, *static_cast<const int32_t*>(value), holds);
            break;
        case Kind::Int64:
            writer.Int64(*static_cast<const int64_t*>(value));
            break;
        case Kind::Float:
            writer.Float(*static_cast<const float*>(value));
            break;
        case Kind::Double:
            writer.Double(*static_cast<const double*>(value));
            break;
        case Kind::Enum:
            WriteNumber(writer, *static_cast<const int32_t*>(value), named ? Names(type) : nullptr);
            break;
        case Kind::String: {
            const String& text = *static_cast<const String*>(value);
            if (text.IsNull()) writer.Null();
            else writer.Text(text.View());
            break;
        }
        case Kind::Record:
            WriteJson(writer, *type.record, value, named);
            break;
        case Kind::RecordPtr:
            if (const void* record = type.ptr->get(value)) WriteJson(writer, *type.record, record, named);
            else writer.Null();
            break;
        case Kind::List: {
            if (type.list->isNull(value)) {
                writer.Null();
                break;
            }
            writer.BeginList();
            void* list = const_cast<void*>(value);
            for (size_t i = 0, count = type.list->size(value); i < count; ++i)
                WriteJsonValue(writer, *type.element, type.list->at(list, i), named, holds);
            writer.EndList();
            break;
        }
        case Kind::Dict: {
            if (type.dict->isNull(value)) {
                writer.Null();
                break;
            }
            writer.BeginObject();
            void* dict = const_cast<void*>(value);
            for (size_t i = 0, count = type.dict->size(value); i < count; ++i) {
                // Names in JSON are text, so the key 7 becomes "7". Keys of an enumeration are
                // written as numbers too, also when `named` is set.
                const void* key = type.dict->keyAt(value, i);
                if (type.key->kind == Kind::String) writer.Name(static_cast<const String*>(key)->View());
                else writer.Name(std::to_string(*static_cast<const int32_t*>(key)));
                WriteJsonValue(writer, *type.element, type.dict->valueAt(dict, i), named);
            }
            writer.EndObject();
            break;
        }
        case Kind::Vec2:
            WriteFloats(writer, &static_cast<const Vec2*>(value)->x, 2);
            break;
        case Kind::Vec3:
            WriteFloats(writer, &static_cast<const Vec3*>(value)->x, 3);
            break;
        case Kind::Vec4:
            WriteFloats(writer, &static_cast<const Vec4*>(value)->x, 4);
            break;
        case Kind::Rect:
            WriteFloats(writer, &static_cast<const Rect*>(value)->x, 4);
            break;
        case Kind::Color:
            WriteFloats(writer, &static_cast<const Color*>(value)->r, 4);
            break;
        case Kind::Object:
        case Kind::Component:
        case Kind::Asset:
        case Kind::Event:
            // References have no written form here; the member's name still appears, with null.
            writer.Null();
            break;
    }
}

}  // namespace engine
