// The sign at the edge of base screens that somebody has asked the player along, or that a game goes on without him.

#include "account/modes/ArenaDescTool.h"
#include "core/Game.h"
#include "data/GameType.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "engine/ui/UITween.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/camp/CampView.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/report/ArenaReports.h"
#include "screens/room/ArenaManager.h"
#include "screens/yard/UIArenaGameListPopup.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UISlide.h"

namespace game {

class UIArenaInvitationAlert : public Component {
    COMPONENT(UIArenaInvitationAlert, Component)
public:
    void ShowInvitations() {
        const auto* sync = AdventureSyncController::Instance();
        if (sync && sync->RunningSyncBlockCount() > 0) return;
        if (ArenaManager::Instance().HasPlayingGame())
            return ArenaManager::Instance().ReconnectToPlayingGame([] {
                ArenaReportRewardParam::CheckUnfinished([](bool isTold) {
                    if (!isTold) UIAlert::Refuse("code.arenamanager.2");  // a room that has closed, or has set out without him
                });
            });
        // The rows tell whether one may help against a great boss.
        WorldBossUtil::RequestEnterWorldBoss([](const auto&) { UIArenaInvitationListPopup::Show(); });
    }

protected:
    void OnEnable() override {
        if (switcherByCategory) switcherByCategory->Switch("None");
        watching.Stop();
        watching = GetWorld().Start(*this, Watch());
    }
    void OnDisable() override { watching.Stop(); }

private:
    Routine Watch() {
        constexpr int Pause = 20;  // seconds between two questions whether his game still goes on
        for (int second = 1;; ++second) {
            ArenaManager& arena = ArenaManager::Instance();
            if (!Tutorials::HasRunningOrDelayedTutorial()) arena.CheckAndSyncInvitation();
            if (second % Pause == 0 && arena.AwaitsEnd()) {
                const GameClient::Glance glance;
                arena.CheckPlayingGame(TellItsEnd);
            }
            Look();
            co_await UnscaledSeconds(1);
        }
    }
    /// He stays here: whoever fights there has won his share, too.
    static void TellItsEnd(bool) {
        if (!ArenaManager::Instance().AwaitsEnd()) ArenaReportRewardParam::CheckUnfinished([](bool) {});
    }
    void Look() {
        const ArenaManager& arena = ArenaManager::Instance();
        const bool isPlaying = arena.HasPlayingGame(), isAsked = arena.HasInvitations();
        if (isPlaying)
            Write(labelReconnect,
                  Localizer::LTFormat("code.uiarenainvitationalert.1", ArenaDescTool::GetCategoryName(arena.PlayingGameToken()->type)));
        if (switcherByCategory && (isPlaying || isAsked))
            switcherByCategory->Switch(isPlaying ? "Reconnect" : ArenaUtil::KindOf(arena.InvitationList()[0]->type));
        if (labelHost && isAsked)
            labelHost->SetPlainText(Localizer::LTFormat("ui.invitation.host", arena.InvitationList()[0]->creatorName));
        // One more comes in like the first. Those that are left when one has gone aren't new.
        const int64_t newest = isAsked ? arena.InvitationList()[0]->invitedTime : 0;
        if (std::exchange(shown, newest) < newest) {
            if (slide) slide->BeginSlideForce(false);
            if (light) light->PlayFromStart();
        }
        if (!slide || slide->SlideIn() == (isPlaying || isAsked)) return;
        slide->BeginSlide(isPlaying || isAsked);
        if (isPlaying || isAsked) ArenaUtil::VibrateForAnswer();
    }

    Ref<UISlide> slide;
    Ref<UITween> light;
    Ptr<UISwitcherByString> switcherByCategory;
    Ref<UILabel> labelReconnect, labelHost;
    RoutineHandle watching;
    int64_t shown = 0;  // when the newest invitation came that there was
};
MEMBERS(UIArenaInvitationAlert, slide, light, switcherByCategory, labelReconnect, labelHost)
METHODS(UIArenaInvitationAlert, ShowInvitations)

static const Fills filled([] { CampView::checkInvitations = [] { ArenaManager::Instance().CheckAndSyncInvitation(); }; });

}  // namespace game
