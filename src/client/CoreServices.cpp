#include "client/Client.h"
#include "core/AssertApplicationRunning.h"
#include "core/MainThreadWorker.h"
#include "core/TimeController.h"
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "engine/app/Application.h"
#include "engine/gl/GlRenderer.h"
#include "server/ClientInfo.h"

namespace game {

/// What every other feature stands on, so it comes first.
static const StartupHook coreServices(-1000, "core services", [](Client& client) {
    AssertApplicationRunning::SetApplicationQuitting(false);
    MainThreadWorker::Instance();  // made here, it belongs to the main thread

    const GlDevice& card = CurrentGlDevice();
    GameRequestSysInfo& device = *GameRequestSysInfo::Info();
    device.graphicsDeviceName = card.name;
    device.graphicsDeviceVendor = card.vendor;
    device.graphicsDeviceVersion = card.version;

    Application& app = client.App();
    app.beforeFrame = [&app](float seconds) {
        Almanac::Turn(Now());
        MainThreadWorker::Instance().RunPending();
        app.GetWorld().SetTimeScale(TimeController::Instance().Update(seconds));
    };
});

}  // namespace game
