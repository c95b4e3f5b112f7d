#include "battle/rules/stage/GameMode.h"

namespace game {
namespace {

/// Nobody fights while towers are placed, or a fort's guards: whoever stands there waits. One looks from close by, or from farther.
class GameMode_Layout : public GameMode {
public:
    GameMode_Layout() {
        traits.canUseCameraDistance = true;
        traits.shouldCreatePlayerTeam = traits.enableAutoSkillUse = false;
    }
    CameraDistanceModeType CameraDistance() const override { return _distance; }
    void SetCameraDistance(CameraDistanceModeType mode) override { _distance = mode; }

private:
    CameraDistanceModeType _distance = CameraDistanceModeType::Default;
};

const ModeOf<GameMode_Layout> manor(GameModeType::ManorDefenseTowerLayout);
const ModeOf<GameMode_Layout> fort(GameModeType::GuildFortressLayout);

}  // namespace
}  // namespace game
