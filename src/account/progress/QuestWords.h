#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace game {

/// How the story names its quests where others speak of them: in conditions, achievements and locked contents. The story sets these
/// functions. Without them, and for quests that it doesn't know, a quest goes by its own title, quoted.
struct QuestWords {
    /// A quest by the name that data use: "Chapter 3".
    static String Head(const String& questName) { return Ask(head, questName); }
    /// The same for a condition's line, with colours of its own.
    static String ConditionLabel(const String& questName) { return Ask(conditionLabel, questName); }
    /// The line of a condition that waits for the quest.
    static String CompleteCondition(const String& questName);

    /// The quest of a point on the world map.
    struct PointQuest {
        String heading;
        int32_t areaId = 0, questOrder = 0;
    };
    static PointQuest OfPoint(int32_t areaId, int32_t openOrder);
    /// The heading alone, as it stands on the map and in battles; `withoutHead`: side points show only what happens there.
    static String PointTitle(int32_t worldPointUid, bool withoutHead);
    /// A group of special quests; empty: not known.
    static String GroupHead(int32_t questGroupId) { return groupHead ? groupHead(questGroupId) : String(Empty); }

    // An empty answer: no such quest.
    static inline Hook<String(const String& questName)> head{"QuestWords::head", "quests"};
    static inline Hook<String(const String& questName)> conditionLabel{"QuestWords::conditionLabel", "quests"};
    static inline Hook<PointQuest(int32_t areaId, int32_t openOrder)> ofPoint{"QuestWords::ofPoint", "quests"};
    static inline Hook<String(int32_t worldPointUid, bool withoutHead)> pointTitle{"QuestWords::pointTitle", "quests"};
    static inline Hook<String(int32_t questGroupId)> groupHead{"QuestWords::groupHead", "quests"};

private:
    static String Ask(const Func<String(const String&)>& words, const String& questName);
};

}  // namespace game
