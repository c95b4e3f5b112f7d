/*
 * Puts an explanation before the system's permission request. Trying to close the popup starts the
 * request, and its reply decides whether the popup closes and `callback` runs.
 */
#include "screens/startup/UIAppPermissionPopup.h"

#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "platform/PlatformPlugin.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIAppPermissionPopup)

void UIAppPermissionPopup::Show(Func<void()> callback) {
    if (!PlatformPlugin::Instance().IfNeedRequestPermissions()) return callback();
    ShowFromResource<UIAppPermissionPopup>("_Prefab/AppPermissionPopup", [callback](UIPopupResult) { callback(); });
}

void UIAppPermissionPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    String reasons;
    // Separators go only between the texts: four of them arrive as "A;B;C;D".
    for (int i = 1; i <= 4; ++i) reasons += (i > 1 ? ";" : "") + Localizer::LT(Format("code.androidpermissionsmanager.{0}", i));
    PlatformPlugin::Instance().RequestPermissions(reasons, answer);
}

}  // namespace game
