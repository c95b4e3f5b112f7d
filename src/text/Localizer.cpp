#include "text/Localizer.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/json/Json.h"
#include "ui/UISource.h"

namespace game {
namespace {

Dict<String, String> texts;

/// Keys are written with and without the ".cs" of older tables, and in any case.
String Plain(std::string_view key) {
    std::string plain(key);
    for (char& sign : plain)
        if (sign >= 'A' && sign <= 'Z') sign = char(sign + 32);
    if (const size_t at = plain.find(".cs."); at != plain.npos) plain.erase(at, 3);
    return plain;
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

void Localizer::RefreshAllLabels() {
    std::vector<UISourceBase*> sources;
    for (const auto& scene : Application::Instance()->GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(sources, true);
    for (UISourceBase* source : sources) source->OnChangeLanguage();
}

}  // namespace game
