/*
 * Declares the guild square's screen: its buttons, its steps from startup to cleanup, and its
 * state. The fields without an underscore are those named in MEMBERS. The underscored ones belong
 * to the running view: ResetPrivateVariables sets the plain values back, while Furnish makes the
 * ornaments and the board anew.
 */
#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "engine/object/Event.h"
#include "screens/guild/GuildSquareViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

class GuildSquareNoticeObject;
class IActor;
class UIBattleQuickMenu;
class UIBattleSubUi;
class UIGuildInfo;
class UISlide;

/// The yard of a house. In the player's own he meets the others; in somebody else's he looks around alone.
class GuildSquareView : public ViewBaseEx<GuildSquareViewParam>, public IChatNotificationAcceptable {
    COMPONENT(GuildSquareView, ViewBaseEx<GuildSquareViewParam>)
public:
    // Unavailable means the square isn't the player's own and nothing was asked of the server.
    // After SuccessWithSceneChange another view takes over, so the old one mustn't go on to
    // connect.
    enum class RefreshSquareResult : int32_t { Unavailable = -1, Error, Success, SuccessWithSceneChange };

    bool CanShowChatNotifictaion() const override;
    bool IsOurSquare() const;

    // ---- the buttons ----
    void GoBack();
    void ShowQuickMenu();
    void ShowQuickGuildMenu();
    void ShowSeasonPass();
    void RefreshSquare();
    void ShowGuildInfoPopup();
    void ShowGuildNoticeEditPopup();
    void PlayVictoryAnim();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void Furnish();  // what stands there, anew
    void SetupOrnaments();
    void SetupNotice();
    void TellOfLeases() const;
    void HearTouches();
    void EnterAlone();
    void Connect();
    void SyncSquare(Func<void(RefreshSquareResult)> callback);
    void TakeOwnSquare();
    void CountPeople();
    void UpdateQuickMenu();
    void UpdateRefreshLabel();

    List<Ref<GameObject>> hideForVisitation;
    List<Ref<UISlide>> exclusiveHidingSlides;  // out of the way while the quick menu is open
    Ref<UISlide> noticeActionButtonSlide, animActionButtonSlide;
    Ref<GameObject> rootJoystick;
    Ref<UIBattleSubUi> latency;
    Ref<UIBattleQuickMenu> quickChat, quickEmoticon;
    Ref<UILabel> labelRefreshSquare;
    // Counted from the last refresh that succeeded, not from the last press.
    int32_t refreshSquareCooldownSeconds = 30;
    Ref<UIGuildInfo> guildInfo;
    Ref<UISprite> animationGauge;
    // Seconds between two victory animations; the gauge runs down over the same span.
    float animationDelay = 3;
    Ptr<UISwitcherByBool> seasonPassBtnSwitcher, switcherByVisit, switcherMayWrite, switcherCanLook;

    // The menu's state in the last frame, by which UpdateQuickMenu notices a change.
    bool _lastInQuickMenu = false;
    int32_t _labelRefreshSquareSec = -1;
    double _lastAnimationTime = -1e9;
    List<Ref<IActor>> _ornamentActors;
    Ref<GuildSquareNoticeObject> _notice;
    // The second flag cuts the wait between two counts from 60 to 10 seconds.
    bool _isTouchHoldingNotice = false, _hasSomebodyMoved = false;
    double _lastCount = 0;
};

}  // namespace game
