#pragma once

#include "account/adventure/Quest.h"
#include "core/Singleton.h"

namespace game {

/// All words for quests that the player reads: heads, descriptions, and their numbers on the world map.
class AdventureQuestNameHelper : public Component, public Singleton<AdventureQuestNameHelper> {
    COMPONENT(AdventureQuestNameHelper, Component)
public:
    static constexpr const char* ObjectName = "~AdventureQuestNameHelper";

    String GetCommonQuestHead(const Quest& quest) const;
    String GetCommonQuestDesc(const Quest& quest) const;
    /// The key of an objective's words.
    static String GetSpecialQuestLocalKeyCode(const Quest& quest, const String& code);
};

}  // namespace game
