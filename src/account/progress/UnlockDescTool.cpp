/*
 * Puts into words what is locked, why, and what has opened. The notice follows the kind of
 * condition in the unlock data, and anything that can't be explained more closely gets one general
 * text.
 */
#include "account/progress/UnlockDescTool.h"

#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/Enums.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"

namespace game {

bool UnlockDescTool::IsUnlocked(int32_t id) { return UnlockManager::IsUnlock(Team(), id); }

String UnlockDescTool::BuildLockNotice(int32_t id) {
    const String general = Localizer::LT("code.unlockdesctool.4");
    const UnlockBalanceData* data = BalanceManager::GetUnlockBalanceData();
    const UnlockData* unlock = data ? data->FindUnlockData(id) : nullptr;
    // Covers missing balance data, an unknown id and an unlock without a condition, so the switch
    // can read `cond` freely.
    if (!unlock || !unlock->cond) return general;
    switch (UnlockCondType(unlock->cond->type)) {
        case UnlockCondType::TeamLevel:
            return Format(Localizer::LT("code.unlockdesctool.1"), unlock->cond->reqTeamLevel);
        case UnlockCondType::QuestComplete:
            return BuildQuestLockNotice(unlock->cond->questName);
        case UnlockCondType::ActorCount:
            return Format(Localizer::LT("code.unlockdesctool.6"), unlock->cond->actorCount);
        case UnlockCondType::RaidOpen:
            return Localizer::LT("RaidStateLockMessage");
        default:
            return general;
    }
}

String UnlockDescTool::BuildQuestLockNotice(const String& questName) {
    // The function set from elsewhere has the first say; if it isn't set or answers with nothing,
    // the quest's own title is tried.
    const String notice = questLockNotice ? questLockNotice(questName) : String();
    if (!notice.empty()) return notice;
    // Tested first so that a quest without a title gives the general text instead of a quoted key.
    return Localizer::Contains(questName) ? Format(Localizer::LT("code.unlockdesctool.2"), Format("\"{0}\"", Localizer::LT(questName)))
                                          : Localizer::LT("code.unlockdesctool.4");
}

String UnlockDescTool::BuildUnlockContentName(int32_t id) { return Localizer::LT("UnlockContentName_" + std::to_string(id)); }
String UnlockDescTool::BuildUnlockContentNames(const List<int32_t>& ids) {
    constexpr size_t Most = 4;  // two levels at once, at the beginning
    String names;
    // Names past the fourth are left out without a sign: six ids give the first four, parted by
    // commas. An empty list gives an empty string.
    for (size_t i = 0; i < std::min(ids.size(), Most); ++i) names = names + (i ? ", " : "") + BuildUnlockContentName(ids[i]);
    return names;
}
String UnlockDescTool::BuildUnlockContentDesc(int32_t id) { return Localizer::LT("UnlockContentDesc_" + std::to_string(id)); }
String UnlockDescTool::BuildUnlockAlertText(int32_t id) {
    return Format(Localizer::LT("code.unlockdesctool.5"), BuildUnlockContentName(id));
}

}  // namespace game
