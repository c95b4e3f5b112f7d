#pragma once

#include <span>

#include "core/Game.h"
#include "engine/base/String.h"

namespace engine {
struct EnumType;
}

namespace game {

/// Languages by the numbers and names under which options keep them.
enum class SystemLanguageId : int32_t {
    Afrikaans,
    Arabic,
    Basque,
    Belarusian,
    Bulgarian,
    Catalan,
    Chinese,
    Czech,
    Danish,
    Dutch,
    English,
    Estonian,
    Faroese,
    Finnish,
    French,
    German,
    Greek,
    Hebrew,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Latvian,
    Lithuanian,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Slovenian,
    Spanish,
    Swedish,
    Thai,
    Turkish,
    Ukrainian,
    Vietnamese,
    ChineseSimplified,
    ChineseTraditional,
    Unknown
};
const EnumType* EnumNames(const SystemLanguageId*);

/// The languages of texts and voices, and the short codes by which content names them. What is in no table has a default.
class SystemLanguageUtil {
public:
    static constexpr SystemLanguageId DefaultSystemLanguage = SystemLanguageId::English;

    /// In the order in which players choose from them.
    static std::span<const SystemLanguageId> SupportedSystemLanguages();
    static bool IsSupportedSystemLanguage(SystemLanguageId language);
    /// The device's own, as its environment says.
    static SystemLanguageId DeviceLanguage();

    static String GetLanguageCodeBySystemLanguage(SystemLanguageId language);
    /// Korean is "kr" here, not "ko".
    static SystemLanguageId GetSystemLanguageByLanguageCode(std::string_view code);
    static String GetLanguageNameBySystemLanguage(SystemLanguageId language);  // in the language itself
    static String GetVoiceLanguageCodeBySystemLanguage(SystemLanguageId language);
    static std::span<const char* const> GetVoiceLanguageCodes();
    static String GetCountryCodeBySystemLanguage(SystemLanguageId language);

    /// Whether players of that language are expected on the region's servers.
    static bool IsRegionIdAndLanguageMatched(std::string_view regionId, SystemLanguageId language);
};

}  // namespace game
