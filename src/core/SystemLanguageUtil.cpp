/*
 * Translates between the language enum and the codes, names, voices and countries that go with it,
 * and finds the device's language from its environment. Most answers come from one row per
 * supported language in textLanguages, while countries covers the whole enum by position. A
 * language or code that isn't found gets a fixed fallback, which differs from method to method.
 */
#include "core/SystemLanguageUtil.h"

#include <cstdlib>

#include "engine/record/Record.h"

namespace game {

using enum SystemLanguageId;

RECORD_ENUM(SystemLanguageId, Afrikaans, Arabic, Basque, Belarusian, Bulgarian, Catalan, Chinese, Czech, Danish, Dutch, English, Estonian,
            Faroese, Finnish, French, German, Greek, Hebrew, Hungarian, Icelandic, Indonesian, Italian, Japanese, Korean, Latvian,
            Lithuanian, Norwegian, Polish, Portuguese, Romanian, Russian, SerboCroatian, Slovak, Slovenian, Spanish, Swedish, Thai, Turkish,
            Ukrainian, Vietnamese, ChineseSimplified, ChineseTraditional, Unknown)

namespace {

struct TextLanguage {
    SystemLanguageId language;
    // The voice is null where a language has none of its own.
    const char *code, *name, *voice;
    const char* isoCode;  // as the device's environment names it
};
constexpr TextLanguage textLanguages[] = {
    {English, "en", "English", nullptr, "en"},
    {Korean, "kr", "한국어", "kr", "ko"},
    {ChineseSimplified, "zh-cn", "简体中文", nullptr, "zh"},
    {ChineseTraditional, "zh-tw", "繁體中文", nullptr, "zh_TW"},
    {Japanese, "ja", "日本語", "ja", "ja"},
    {Spanish, "es", "español", nullptr, "es"},
    {German, "de", "Deutsch", nullptr, "de"},
    {French, "fr", "français", nullptr, "fr"},
    {Russian, "ru", "Русский", nullptr, "ru"},
};
// The same languages as the rows above. The list is handed out, but the test for support looks in
// the rows, so a new language belongs in both.
constexpr SystemLanguageId supported[] = {English, Korean, ChineseSimplified, ChineseTraditional, Japanese, Spanish, German,
                                          French,  Russian};
constexpr const char* voices[] = {"kr", "ja"};

// Indexed by the enum's number, so the order must be the enum's own. The assertion below checks
// the count, not the order.
constexpr const char* countries[] = {"ZA", "SA", "ES", "BY", "BG", "ES", "CN", "CZ", "DK", "NL", "US", "EE", "FO", "FI", "FR",
                                     "DE", "GR", "IL", "HU", "IS", "ID", "IT", "JP", "KR", "LV", "LT", "NO", "PL", "PT", "RO",
                                     "RU", "RS", "SK", "SI", "ES", "SE", "TH", "TR", "UA", "VN", "CN", "TW", "US"};
static_assert(std::size(countries) == size_t(Unknown) + 1);

const TextLanguage* Find(SystemLanguageId language) {
    for (const TextLanguage& row : textLanguages)
        if (row.language == language) return &row;
    return nullptr;
}

}  // namespace

std::span<const SystemLanguageId> SystemLanguageUtil::SupportedSystemLanguages() { return supported; }
bool SystemLanguageUtil::IsSupportedSystemLanguage(SystemLanguageId language) { return Find(language) != nullptr; }

SystemLanguageId SystemLanguageUtil::DeviceLanguage() {
    std::string_view locale;
    // The first variable that is set and not empty decides, in the order of precedence that POSIX
    // gives them.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) {
            locale = value;
            break;
        }
    }
    // No row has this code, and the plain "zh" would make it ChineseSimplified.
    if (locale.starts_with("zh_HK")) return ChineseTraditional;
    SystemLanguageId found = Unknown;
    size_t length = 0;
    for (const TextLanguage& row : textLanguages) {
        const std::string_view code = row.isoCode;
        // The longest match wins, whatever the order of the rows: "zh_TW.UTF-8" first matches "zh"
        // with length 2, then "zh_TW" with length 5, and ends as ChineseTraditional. "it_IT"
        // matches no row and stays Unknown.
        if (code.size() <= length || !locale.starts_with(code)) continue;
        if (code.size() == 2 && locale.size() > 2 && locale[2] != '_' && locale[2] != '.') continue;  // "eng" is no "en"
        found = row.language;
        length = code.size();
    }
    return found;
}

String SystemLanguageUtil::GetLanguageCodeBySystemLanguage(SystemLanguageId language) {
    const TextLanguage* row = Find(language);
    return row ? row->code : "en";
}
SystemLanguageId SystemLanguageUtil::GetSystemLanguageByLanguageCode(std::string_view code) {
    for (const TextLanguage& row : textLanguages)
        if (code == row.code) return row.language;
    return English;
}
String SystemLanguageUtil::GetLanguageNameBySystemLanguage(SystemLanguageId language) {
    const TextLanguage* row = Find(language);
    // Languages without a row still get a name, the one of the enum entry.
    return row ? row->name : EnumTypeOf<SystemLanguageId>()->NameOf(int32_t(language));
}
String SystemLanguageUtil::GetVoiceLanguageCodeBySystemLanguage(SystemLanguageId language) {
    const TextLanguage* row = Find(language);
    // Falls back to "ja" both for a language without a row and for a row without a voice, such as
    // English.
    return row && row->voice ? row->voice : "ja";
}
std::span<const char* const> SystemLanguageUtil::GetVoiceLanguageCodes() { return voices; }
String SystemLanguageUtil::GetCountryCodeBySystemLanguage(SystemLanguageId language) {
    return size_t(language) < std::size(countries) ? countries[size_t(language)] : "US";
}

bool SystemLanguageUtil::IsRegionIdAndLanguageMatched(std::string_view regionId, SystemLanguageId language) {
    // Languages not listed here match no region, even supported ones such as German. Both forms of
    // Chinese share one region.
    switch (language) {
        case English:
            return regionId == "ca";
        case Japanese:
            return regionId == "jp";
        case Korean:
            return regionId == "kr" || regionId == "kr2";
        case ChineseSimplified:
        case ChineseTraditional:
            return regionId == "as";
        default:
            return false;
    }
}

}  // namespace game
