#pragma once

#include <string>
#include <vector>

#include "engine/record/Type.h"

namespace engine {

/// Texts of one record in which one member after the other, however deep it lies, is absent or holds what no honest sender writes there.
///
/// All other members are as they should be, so that whoever reads the record comes as far as the wrong one. `word` gives their texts.
class HostileTexts {
public:
    template <class Word>
    static std::vector<std::string> Of(const RecordType& type, Word word) {
        static constexpr const char* values[] = {nullptr,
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
                                                 "1e300"};
        std::vector<std::string> texts;
        for (int place = 0, places = 1; place < places; ++place)
            for (const char* value : values) {
                HostileTexts text{place, value};
                text.WriteRecord(type, word, 0);
                texts.push_back(std::move(text.out));
                places = text.places;
            }
        return texts;
    }

private:
    HostileTexts(int place, const char* value) : wrongPlace(place), wrong(value) {}

    template <class Word>
    void WriteRecord(const RecordType& type, Word word, int depth) {
        out += '{';
        for (const RecordType* own = &type; own; own = own->base)
            for (const Member& member : own->members) {
                if (member.carried == Carried::CompiledOnly) continue;
                const bool isWrong = places++ == wrongPlace;
                if (isWrong && !wrong) continue;
                if (out.back() != '{') out += ',';
                out += '"' + std::string(member.name) + "\":";
                if (isWrong) out += wrong;
                else WriteValue(*member.type, member.name, word, depth);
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
