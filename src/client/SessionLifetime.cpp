#include "account/team/Session.h"
#include "client/Client.h"
#include "ui/ViewLoader.h"

namespace game {

/// Whoever comes back to the login screen has signed out.
static const StartupHook sessionEnds(-900, "session", [](Client&) {
    ViewLoader::Instance().onBeforeStartupView.Add([](ViewBase& view) {
        if (view.ViewType() == ViewType::LoginView) Session::End();
    });
});

}  // namespace game
