#include "client/Client.h"

namespace game {

/// Where the processor draws, moving pictures have rough edges and keep their pace.
static const StartupHook quality(5, "picture quality", [](Client& client) {
    Renderer& draw = client.App().Draw();
    RenderQuality wanted;
    wanted.smoothWhileMoving = !draw.DrawsInSoftware();
    draw.SetQuality(wanted);
});

}  // namespace game
