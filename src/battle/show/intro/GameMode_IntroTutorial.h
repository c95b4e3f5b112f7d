#pragma once

#include "battle/rules/stage/GameMode.h"

namespace game {

/// The rules of the introductory battle: its script makes the heroes, decides when they use skills, and when it is over.
class GameMode_IntroTutorial : public GameMode {
public:
    GameMode_IntroTutorial();
    void SetAiSkillUseMode(AISkillUseModeType aiSkillUseMode) { _aiSkillUseMode = aiSkillUseMode; }

    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::Manual; }
    AISkillUseModeType AiSkillUseMode() const override { return _aiSkillUseMode; }
    AIFocusTimeModeType AiFocusTimeMode() const override { return AIFocusTimeModeType::Simple; }
    bool AskBeforeExit() override;
    void OnSpawn(IActor& actor) override;
    void OnControlStateChanged(ControlState state) override;

private:
    AISkillUseModeType _aiSkillUseMode = AISkillUseModeType::Manual;
};

}  // namespace game
