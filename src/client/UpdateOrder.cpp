#include "client/Client.h"
#include "engine/object/Component.h"

namespace game {

/// Rules, then fighters, then the camera that follows them, then what the interface hangs on them: nothing lags a frame behind.
static const StartupHook order(-1000, "update order", [](Client&) {
    static constexpr const char* Table[] = {"BattleManualUpdator",
                                            "Stage",
                                            "ActorManager",
                                            "Character",
                                            "CameraArea",
                                            "EntranceCamera",
                                            "CameraController",
                                            "ChessCameraController",
                                            "HudRoot",
                                            "ChessHudRoot",
                                            "OffScreenIndicatorManager",
                                            "UIFollowTarget"};
    ComponentType::SetOrder(Table);
});

}  // namespace game
