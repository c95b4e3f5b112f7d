#pragma once

#include "text/Words.h"

namespace game {

/// The words for quests, their steps and targets. What has none goes by its key, and a quest by its own name.
struct AdventureQuestDescTool {
    static String BuildNormalQuestTitleName(const String& questName) { return Localizer::LT(questName); }
    static String BuildSpecialQuestStepName(const String& questName) { return Localizer::LT(questName); }
    /// Side quests are told apart by the achievement that rewards them; 0: this one has none.
    static String BuildSubQuestTitleName(const String& questName, int32_t rewardAchievementId) {
        return rewardAchievementId == 0 ? BuildNormalQuestTitleName(questName) : Localizer::LT(Format("SubQuest_{0}", rewardAchievementId));
    }
    static String BuildSubQuestDesc(int32_t rewardAchievementId) { return Localizer::LT(Format("SubQuestDesc_{0}", rewardAchievementId)); }
    static String BuildSubQuestStepName(int32_t rewardAchievementId, const String& suffix) {
        return OfSubQuest("SubQuestStep", rewardAchievementId, suffix);
    }
    static String BuildQuestCode(int32_t rewardAchievementId, const String& code) {
        return OfSubQuest("QuestCode", rewardAchievementId, code);
    }
    static String BuildSpecialQuestGroupTitleName(const String& groupName) { return Localizer::LT(Format("QuestGroup_{0}", groupName)); }

private:
    static String OfSubQuest(const char* words, int32_t rewardAchievementId, const String& name) {
        return Localizer::LT(rewardAchievementId < 1 ? Format("{0}_{1}", words, name)
                                                     : Format("{0}_{1}_{2}", words, rewardAchievementId, name));
    }
};

}  // namespace game
