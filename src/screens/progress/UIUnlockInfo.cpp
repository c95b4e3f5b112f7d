/*
 * Sets the panel's switchers by whether the source's content is unlocked, and builds the notice of
 * a locked one from the same id. ShowLockedAlert doesn't ask whether the content really is locked;
 * that is up to whoever calls it.
 */
#include "screens/progress/UIUnlockInfo.h"

#include "account/progress/UnlockDescTool.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIUnlockInfo, labelFormatters, switchers)
METHODS(UIUnlockInfo, ShowLockedAlert)

const UnlockData* UIUnlockInfoSource::CachedUnlockData() const {
    const UnlockBalanceData* data = BalanceManager::GetUnlockBalanceData();
    return data ? data->FindUnlockData(id) : nullptr;
}

void UIUnlockInfo::ShowLockedAlert() {
    if (Source()) UIAlert::Show(UnlockDescTool::BuildLockNotice(Source()->id));
}

void UIUnlockInfo::OnRefresh() {
    // Without a source the switchers keep their last state.
    if (!Source()) return;
    const bool isOpen = UnlockDescTool::IsUnlocked(Source()->id);
    ProcessSwitchers(switchers, [isOpen](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::IfIsLocked:
                return !isOpen;
            case LabelFormatterConditionType::IfIsUnlocked:
                return isOpen;
        }
        // Reached only by a value outside the three cases; it counts as not met.
        return false;
    });
}

}  // namespace game
