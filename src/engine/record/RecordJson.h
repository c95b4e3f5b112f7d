#pragma once

#include <string>

#include "engine/base/Func.h"
#include "engine/json/Json.h"
#include "engine/record/Type.h"

namespace engine {

/// Something in a text that doesn't fit its record, with the way to it ("items[3].grade").
struct JsonProblem {
    std::string where, what;
};

/// What a reader is told besides the text.
struct JsonReading {
    std::vector<JsonProblem>* problems = nullptr;
    /// Reads what only templates hold: objects, components, assets and events. False: the text names nothing that fits.
    Func<bool(const Json& json, const Type& type, void* value)> references;
};

/// Reads into an existing record: members that the text doesn't mention keep their values, unknown ones are skipped.
/// Enumerations by name or number. Values of a wrong kind are skipped too, and noted when somebody asks for problems.
void ReadJson(const Json& json, const RecordType& type, void* record, std::vector<JsonProblem>* problems = nullptr);
void ReadJsonValue(const Json& json, const Type& type, void* value, const JsonReading& reading = {}, const std::string& where = {});

/// Members in declared order, null ones too. With `named`, numbers that an enumeration explains are written as its names:
/// for people; messages carry numbers.
void WriteJson(JsonWriter& writer, const RecordType& type, const void* record, bool named = false);
void WriteJsonValue(JsonWriter& writer, const Type& type, const void* value, bool named = false, const EnumType* holds = nullptr);

template <class T>
std::string ToJson(const T& record, std::string_view lineBreak = {}) {
    JsonWriter writer(lineBreak);
    WriteJson(writer, T::Type, &record);
    return writer.Take();
}

/// Null when the text is no JSON.
template <class T>
Ptr<T> FromJson(std::string_view text, String* error = nullptr) {
    const Ptr<const Json> json = Json::Parse(text, error);
    if (!json || json->IsNull()) return nullptr;
    const auto record = std::make_shared<T>();
    ReadJson(*json, T::Type, record.get());
    return record;
}

}  // namespace engine
