#pragma once

#include "battle/rules/stage/GameMode.h"

namespace game {

/// A place where people only walk about: each leads his own hero by hand, nobody fights, and nobody stops it for the others.
class GameMode_Plaza : public GameMode {
public:
    GameMode_Plaza();
    bool Pausable() const override { return false; }
    void OnControlStateChanged(ControlState) override {}
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::Manual; }
};

}  // namespace game
