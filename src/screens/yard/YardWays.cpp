// The menu's ways to the yard and to what is done there.

#include "arena/net/NetworkService.h"
#include "engine/base/Hook.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/parts/menu/Ways.h"
#include "screens/raid/ArenaUtil.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Whoever isn't let in hears it where he is.
void GoToYard() {
    NS_Lobby::Connect([](NS_Lobby* yard, Arena::ResultCode result) {
        if (yard) UIQuickMenu::LoadBaseView(ViewType::PlazaView, nullptr);
        else ArenaUtil::TellWhy("code.uiquicksubmenu.3", result);
    });
}

const Fills filled([] {
    Ways::plaza = GoToYard;
    Ways::raidOffice = [] { ArenaUtil::RequestEnterRaid([] { ViewLoader::Instance().Push(ViewType::RaidOfficeView); }); };
});

}  // namespace
}  // namespace game
