// The menu's ways to the yard and to what is done there.

#include "account/modes/ArenaDescTool.h"
#include "arena/net/NetworkService.h"
#include "screens/menu/UIQuickMenu.h"
#include "screens/menu/Ways.h"
#include "screens/raid/ArenaUtil.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Whoever isn't let in hears it where he is.
void GoToYard() {
    NS_Lobby::Connect([](NS_Lobby* yard, Arena::ResultCode result) {
        if (yard) UIQuickMenu::LoadBaseView(ViewType::PlazaView, nullptr);
        else UIMessagePopup::Show(Localizer::LTFormat("code.uiquicksubmenu.3", ArenaDescTool::BuildErrorMsg(result)), nullptr);
    });
}

struct Filled {
    Filled() {
        Ways::plaza = GoToYard;
        Ways::raidOffice = [] { ArenaUtil::RequestEnterRaid([] { ViewLoader::Instance().Push(ViewType::RaidOfficeView); }); };
    }
} const filled;

}  // namespace
}  // namespace game
