#include "screens/gallery/Swiftly.h"

#include <climits>
#include <cstdio>

#include "arena/net/NetworkService.h"
#include "engine/app/Application.h"
#include "server/GameClient.h"
#include "ui/ViewLoader.h"

namespace game {

static bool WaitsForOthers() {
    const ViewLoader& views = ViewLoader::Instance();
    const bool isLiveBattle = views.CurrentViewType() == ViewType::BattleView && NetworkServiceManager::Find<NS_Arena>();
    return GameClient::Instance().HasAnyRequest() || views.IsLoading() || isLiveBattle;
}

bool Swiftly(const Func<int()>& step) {
    constexpr float FrameSeconds = 0.1f;  // the longest that the game knows
    Application& app = *Application::Instance();
    app.drawnOf = INT_MAX;  // photographs draw for themselves
    for (int frame = 1;; ++frame) {
        const int most = step();
        std::fflush(stdout);  // the last line is what has ended the program
        if (most == 0) return false;
        if (app.WantsToQuit() || WaitsForOthers() || frame >= most) return true;
        app.Frame(FrameSeconds);
    }
}

}  // namespace game
