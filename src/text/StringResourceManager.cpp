/*
 * Keeps two languages apart: the one the player has chosen and the one whose tables the Localizer
 * holds. Language finds the choice on first use and remembers it, and SetLanguage saves a new one
 * without touching the texts. Reload and Preview compare against the loaded language and call Load
 * only when it differs, while ClearAndReload always calls it. CompareKeys is independent of this
 * state.
 */
#include "text/StringResourceManager.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "core/GameOption.h"
#include "core/GlobalSaveData.h"
#include "engine/base/Log.h"
#include "engine/base/Ptr.h"
#include "text/Localizer.h"

namespace game {
namespace {

// Both are empty until first needed. After a Preview they can differ, which is how Reload notices
// that it has to load again.
std::optional<SystemLanguageId> chosen, loaded;

/// Takes the first part off a key.
std::string_view NextPart(std::string_view& key) {
    const size_t end = std::min(key.find_first_of("_."), key.size());
    const std::string_view part = key.substr(0, end);
    // The separator goes too, but at the last part there is none, hence the limit to the key's
    // size.
    key.remove_prefix(std::min(end + 1, key.size()));
    return part;
}

std::optional<int32_t> NumberOf(std::string_view part) {
    int32_t value = 0;
    const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value);
    // The whole part must be a number that fits: "12a" and an overflowing one count as words.
    return error == std::errc() && end == part.data() + part.size() ? std::optional(value) : std::nullopt;
}

}  // namespace

SystemLanguageId Localizer::CurLanguage() { return StringResourceManager::Language(); }

SystemLanguageId StringResourceManager::Language() {
    if (!chosen) {
        const Ptr<GameOption> option = GlobalSaveData::Instance().LoadGameOption();
        chosen = option ? option->language : GameOption(GameOptionPreset::OfThisDevice()).language;
    }
    return *chosen;
}
void StringResourceManager::SetLanguage(SystemLanguageId language) {
    GlobalSaveData& save = GlobalSaveData::Instance();
    const Ptr<GameOption> stored = save.LoadGameOption();
    // The stored options are copied first, so that saving changes nothing but the language.
    GameOption option = stored ? *stored : GameOption(GameOptionPreset::OfThisDevice());
    option.language = language;
    save.SaveGameOption(option);
    chosen = language;
}

int StringResourceManager::CompareKeys(std::string_view a, std::string_view b) {
    while (!a.empty() && !b.empty()) {
        const std::string_view x = NextPart(a), y = NextPart(b);
        if (x == y) continue;
        const std::optional<int32_t> n = NumberOf(x), m = NumberOf(y);
        // By value "item_2" comes before "item_10", which a comparison of text would turn round.
        if (n && m && *n != *m) return *n < *m ? -1 : 1;
        // A number goes before a word, so that the order holds among any three.
        if (bool(n) != bool(m)) return n ? -1 : 1;
        // Two words get here, and also equal numbers written differently, such as "01" and "1".
        return x < y ? -1 : 1;
    }
    return 0;
}

bool StringResourceManager::IsLoaded() { return loaded.has_value(); }
void StringResourceManager::Reload() {
    if (loaded != Language()) ClearAndReload();
}
void StringResourceManager::ClearAndReload() { Load(Language()); }
void StringResourceManager::Preview(SystemLanguageId language) {
    if (loaded != language) Load(language);
}

List<SystemLanguageId> StringResourceManager::Languages() {
    List<SystemLanguageId> languages;
    for (const SystemLanguageId language : SystemLanguageUtil::SupportedSystemLanguages())
        if (!hasTables || hasTables(SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language))) languages.push_back(language);
    return languages;
}

void StringResourceManager::Load(SystemLanguageId language) {
    // Without a reader the present words and the loaded language stay as they are.
    if (!readTables) return;
    const String code = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(language);
    const List<std::string> tables = readTables(code);
    if (tables.empty()) LogError("there are no texts for the language " + code);
    // Tables only replace the keys they hold, so words of the former language would otherwise
    // remain.
    Localizer::Clear();
    for (const std::string& table : tables) Localizer::AddTable(table);
    // Set even when no tables were found: Reload won't try this language again, but ClearAndReload
    // will.
    loaded = language;
}

}  // namespace game
