/*
 * Asks the functions that the story has set for a quest's words, and falls back to localized texts
 * or a fixed marker where one isn't set.
 */
#include "account/progress/QuestWords.h"

#include "text/Localizer.h"

namespace game {

String QuestWords::Ask(const Func<String(const String&)>& words, const String& questName) {
    const String told = words ? words(questName) : String();
    // One test covers both an unset function and an empty answer.
    return told.empty() ? Format("\"{0}\"", Localizer::LT(questName)) : told;
}

String QuestWords::CompleteCondition(const String& questName) {
    return Format(Localizer::LT("code.uisubquestunlockconditionlistelem.1"), ConditionLabel(questName));
}

QuestWords::PointQuest QuestWords::OfPoint(int32_t areaId, int32_t openOrder) {
    if (ofPoint) return ofPoint(areaId, openOrder);
    // A result equal to the key means that the area has no text, and the marker is shown instead.
    const String key = Format("WorldAreaName_{0}", areaId), area = Localizer::LT(key);  // as near as anybody can say
    return PointQuest{area == key ? String("NO POINT") : area};
}

String QuestWords::PointTitle(int32_t worldPointUid, bool withoutHead) {
    return pointTitle ? pointTitle(worldPointUid, withoutHead) : String("INVALID !!");
}

}  // namespace game
