#include "text/Localizer.h"

#include "engine/base/Log.h"
#include "engine/json/Json.h"

namespace game {
namespace {

Dict<String, String> texts;

/// Keys are written with and without the ".cs" of older tables.
String Plain(std::string_view key) {
    const size_t at = key.find(".cs.");
    if (at == std::string_view::npos) return key;
    return std::string(key.substr(0, at)) + std::string(key.substr(at + 3));
}

}  // namespace

String Localizer::LT(std::string_view key) {
    const String* found = texts.Find(Plain(key));
    return found && !found->empty() ? *found : String(key);
}

bool Localizer::Has(std::string_view key) { return texts.Contains(Plain(key)); }

bool Localizer::AddTable(std::string_view text) {
    String error;
    const Ptr<const Json> json = Json::Parse(text, &error);
    if (!json) {
        LogError("a text table can't be read: " + error);
        return false;
    }
    for (const Json& entry : *json) {
        if (json->IsObject()) texts[Plain(entry.Name())] = entry.Text();
        else texts[Plain(entry["key"].Text())] = entry["value"].Text();
    }
    return true;
}

void Localizer::Clear() { texts.clear(); }

}  // namespace game
