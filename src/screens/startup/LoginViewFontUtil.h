#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct DynamicFont;
struct UIFont;
}  // namespace engine

namespace game {

/// Exchanges the source of the interface's letters for languages that need others than the built-in font has.
struct LoginViewFontUtil {
    /// For the current language. `own` is what the login view's font has without a replacement. True: a replacement is in use.
    static bool ApplyReplacementFont(const Ptr<const UIFont>& uiFont, const Ptr<const DynamicFont>& own, bool force = false);
    /// Null for a language that needs none.
    static Ptr<const DynamicFont> LoadReplacementFont(const String& languageCode);
    static void RestoreEmbededFont(const Ptr<const UIFont>& uiFont, const Ptr<const DynamicFont>& own);
    /// Forgets the default font of the downloaded content.
    static void UnloadBundleResources();
};

}  // namespace game
