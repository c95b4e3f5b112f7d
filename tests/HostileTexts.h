#pragma once

#include <string>
#include <vector>

#include "engine/json/Json.h"
#include "engine/record/Type.h"

namespace engine {

/// Texts of one record in which one member after the other, however deep it lies, is absent or holds what no honest sender writes there.
///
/// All other members are as they should be, so that whoever reads the record comes as far as the wrong one. `word` gives their texts.
class HostileTexts {
public:
    template <class Word>
    static std::vector<std::string> Of(const RecordType& type, Word word) {
        return All([&](HostileTexts& text) { text.WriteRecord(type, word, 0); });
    }
    /// The same of a text that somebody honest has written, down to members that lie so deep. Of a list the first entry stands for all.
    static std::vector<std::string> Of(const Json& honest, int deepest) {
        return All([&](HostileTexts& text) { text.Write(honest, deepest); });
    }

private:
    HostileTexts(int place, const char* value) : wrongPlace(place), wrong(value) {}

    template <class Write>
    static std::vector<std::string> All(Write write) {
        static const std::string deep = std::string(1000, '[') + std::string(1000, ']');
        static const char* const values[] = {nullptr,
                                             "null",
                                             "7",
                                             "-1",
                                             "\"x\"",
                                             "true",
                                             "[]",
                                             "{}",
                                             "[null,7,\"x\",[],true]",
                                             R"({"1":7,"x":null})",
                                             "2147483647",
                                             "-2147483648",
                                             "9223372036854775807",
                                             "-9223372036854775808",
                                             "1e300",
                                             deep.c_str()};
        std::vector<std::string> texts;
        for (int place = 0, places = 1; place < places; ++place)
            for (const char* value : values) {
                HostileTexts text{place, value};
                write(text);
                texts.push_back(std::move(text.out));
                places = text.places;
            }
        return texts;
    }

    void Name(std::string_view name) {
        if (out.back() != '{') out += ',';
        out += '"' + std::string(name) + "\":";
    }
    /// Whether the member's own value comes next: in its place may stand the wrong one, or nothing.
    bool Begins(std::string_view name) {
        const bool isWrong = places++ == wrongPlace;
        if (!isWrong || wrong) Name(name);
        if (isWrong && wrong) out += wrong;
        return !isWrong;
    }

    void Write(const Json& honest, int deepest) {
        if (honest.IsObject()) {
            out += '{';
            for (const Json& member : honest) {
                if (deepest > 0 && !Begins(member.Name())) continue;
                if (deepest <= 0) Name(member.Name());
                Write(member, deepest - 1);
            }
            out += '}';
        } else if (honest.IsList()) {
            out += '[';
            if (honest.size() > 0) Write(honest[0], deepest);
            out += ']';
        } else {
            JsonWriter writer;
            if (honest.IsText()) writer.Text(honest.Text());
            else if (honest.GetKind() == Json::Kind::Int) writer.Int(honest.Int64());
            else if (honest.IsNumber()) writer.Double(honest.Double());
            else if (honest.IsNull()) writer.Null();
            else writer.Bool(honest.Bool());
            out += writer.Result();
        }
    }

    template <class Word>
    void WriteRecord(const RecordType& type, Word word, int depth) {
        out += '{';
        for (const RecordType* own = &type; own; own = own->base)
            for (const Member& member : own->members) {
                if (member.carried == Carried::CompiledOnly) continue;
                if (Begins(member.name)) WriteValue(*member.type, member.name, word, depth);
            }
        out += '}';
    }
    template <class Word>
    void WriteValue(const Type& type, std::string_view name, Word word, int depth) {
        constexpr int Deepest = 3;  // records may hold their own kind
        switch (type.kind) {
            case Kind::String:
                out += '"' + std::string(word(name)) + '"';
                break;
            case Kind::Record:
            case Kind::RecordPtr:
                if (depth < Deepest) WriteRecord(*type.record, word, depth + 1);
                else out += "{}";
                break;
            case Kind::List:
                out += '[';
                WriteValue(*type.element, name, word, depth);
                out += ']';
                break;
            case Kind::Dict:
                out += "{\"1\":";
                WriteValue(*type.element, name, word, depth);
                out += '}';
                break;
            default:
                out += '1';
        }
    }

    std::string out;
    int places = 0, wrongPlace;
    const char* wrong;
};

}  // namespace engine
