/*
 * Decides what the player hears when a menu's way is closed, and leads to the season pass or gives
 * the reason why there is none.
 */
#include "screens/parts/menu/Ways.h"

#include "account/progress/Mornings.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/EventRecords.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

void SayNotOpenYet() { UIAlert::Refuse("code.uipopupopener.1"); }

String Ways::WhyClosed(bool isThere, UnlockId content) {
    // The lock comes first: a player who lacks the content gets its notice even if the thing isn't
    // there either.
    if (!UnlockDescTool::IsUnlocked(int32_t(content))) return UnlockDescTool::BuildLockNotice(int32_t(content));
    return isThere ? String() : Localizer::LT("ui.viewloader.notyet");
}

void Ways::SeasonPass() {
    constexpr int32_t SeasonPassEvent = 12;
    const SeasonPassData* pass = SeasonPassUtil::FindSeasonOf(Team(), Now());
    if (pass) Ways::unifiedEvent(SeasonPassEvent, pass->type);
    else UIAlert::Show(WhyNoSeasonPass());
}
String Ways::WhyNoSeasonPass() {
    const int64_t now = Now();
    // Reasons go from general to personal: no pass is open at all, enough mornings seen but still
    // no pass, or too few mornings.
    if (!SeasonPassUtil::FindOpenedSeasonPassData(now)) return Localizer::LT("code.campview.4");
    if (Mornings::SeenBy(Team(), now) >= Mornings::Season) return Localizer::LT("ui.seasonpass.justopened");  // he was out at midnight
    return Localizer::LTFormat("ui.seasonpass.later", int64_t(Mornings::Season) + 1);
}

bool Ways::IsGuildAvailable() {
    // Speaks only if no hook is set; a hook that answers false has given its own reason.
    if (!isGuildAvailable) SayNotOpenYet();
    return isGuildAvailable && isGuildAvailable();
}

}  // namespace game
