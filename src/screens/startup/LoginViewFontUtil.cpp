/*
 * Swaps the glyph source under the login view's font, and under the downloaded content's default
 * font, when the current language has an entry in a small table of replacement fonts.
 * ApplyReplacementFont finds the font through LoadReplacementFont, which keeps the last one
 * loaded, and falls back to the caller's own font when there is none.
 */
#include "screens/startup/LoginViewFontUtil.h"

#include "content/CdnBundleManager.h"
#include "core/SystemLanguageUtil.h"
#include "engine/base/Dict.h"
#include "engine/object/Asset.h"
#include "engine/text/UIFont.h"
#include "text/Localizer.h"

namespace game {
namespace {

const Dict<String, String> _replacementFontPathsByLangCode{{"ja", "Font_Replacement/NotoSansCJKjp-Bold"}};
String _curLangCode;
Ptr<const DynamicFont> _curFont;
Ptr<const UIFont> _fontDefaultKor;

void Use(const Ptr<const UIFont>& uiFont, const Ptr<const DynamicFont>& font, bool force) {
    // Setting the same source again is skipped unless forced; a null font object is passed over.
    if (uiFont && (force || uiFont->GetDynamicFont() != font)) uiFont->SetDynamicFont(font);
}

}  // namespace

bool LoginViewFontUtil::ApplyReplacementFont(const Ptr<const UIFont>& uiFont, const Ptr<const DynamicFont>& own, bool force) {
    const auto replacement = LoadReplacementFont(SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage()));
    if (!replacement) {
        RestoreEmbededFont(uiFont, own);
        return false;
    }
    Use(uiFont, replacement, force);
    // The second font is loaded once bundles are loaded; until then a reference kept from earlier
    // is dropped.
    if (CdnBundleManager::IsLoaded()) {
        if (!_fontDefaultKor) _fontDefaultKor = LoadAsset<const UIFont>("font/FontDefaultKor");
        Use(_fontDefaultKor, replacement, force);
    } else {
        UnloadBundleResources();
    }
    return true;
}

Ptr<const DynamicFont> LoginViewFontUtil::LoadReplacementFont(const String& languageCode) {
    if (_curFont && _curLangCode == languageCode) return _curFont;
    // Cleared before the lookup, so a failed load never leaves the previous language's font
    // behind.
    _curLangCode = Empty;
    _curFont = nullptr;
    const String* path = _replacementFontPathsByLangCode.Find(languageCode);
    if (!path) return nullptr;
    _curFont = LoadAsset<const DynamicFont>(*path);
    if (_curFont) _curLangCode = languageCode;
    return _curFont;
}

void LoginViewFontUtil::RestoreEmbededFont(const Ptr<const UIFont>& uiFont, const Ptr<const DynamicFont>& own) { Use(uiFont, own, false); }

void LoginViewFontUtil::UnloadBundleResources() { _fontDefaultKor = nullptr; }

}  // namespace game
