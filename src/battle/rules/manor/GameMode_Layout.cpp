#include "battle/rules/stage/GameMode.h"

namespace game {
namespace {

/// Nobody fights while towers are placed. One looks from close by, or from farther.
class GameMode_ManorTowerLayout : public GameMode {
public:
    GameMode_ManorTowerLayout() {
        traits.canUseCameraDistance = true;
        traits.shouldCreatePlayerTeam = false;
    }
    CameraDistanceModeType CameraDistance() const override { return _distance; }
    void SetCameraDistance(CameraDistanceModeType mode) override { _distance = mode; }

private:
    CameraDistanceModeType _distance = CameraDistanceModeType::Default;
};

const ModeOf<GameMode_ManorTowerLayout> mode(GameModeType::ManorDefenseTowerLayout);

}  // namespace
}  // namespace game
