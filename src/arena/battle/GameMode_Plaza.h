#pragma once

#include "battle/rules/stage/GameMode.h"
#include "engine/base/Math.h"

namespace game {

/// A place where people only walk about: each leads his own hero by hand, nobody fights, and nobody stops it for the others.
class GameMode_Plaza : public GameMode {
public:
    GameMode_Plaza();
    bool Pausable() const override { return false; }
    void OnControlStateChanged(ControlState) override {}
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::Manual; }
    void OnUpdate(float seconds) override;

private:
    engine::Vec3 stands;  // where the others know him to be
};

}  // namespace game
