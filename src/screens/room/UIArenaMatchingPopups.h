#pragma once

#include "core/Game.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

/// While the yard looks for a game: for whom, and for how long already. It closes when one is proposed, when nobody looks any more, and
/// when the line is gone. Whoever has asked the yard to look opens it; one is open at a time.
class UIArenaMatchingWaitingPopup : public UIPopupBase {
    COMPONENT(UIArenaMatchingWaitingPopup, UIPopupBase)
public:
    static void Show();
    void Stop();

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Init();

    static inline PerWorld<Ref<UIArenaMatchingWaitingPopup>> _instance;
    Ref<UILabel> labelDesc, labelElapsedTime;
    int32_t _gameType = 0;
    int64_t since = 0, shown = -1;  // server time; seconds
};

/// A game is proposed: everybody has a moment to agree. It stays until the game begins or somebody hasn't agreed.
class UIArenaMatchingNotifyPopup : public UIPopupBase {
    COMPONENT(UIArenaMatchingNotifyPopup, UIPopupBase)
public:
    static UIArenaMatchingNotifyPopup* Show();
    void Accept();
    void Reject();

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Init();
    void ShowAccepted();

    static inline PerWorld<Ref<UIArenaMatchingNotifyPopup>> _instance;
    Ref<UILabel> labelDesc, labelAcceptCount, labelRemainTime;
    Ptr<UISwitcherByBool> btnAccept, btnReject;
    Ref<UIProgressBar> barRemainTime;

    int32_t _acceptCount = 0, entryCount = 0;
    float duration = -1, elapsed = 0;  // seconds; below 0: there is nothing to decide
    bool _selected = false;            // the player has answered
};

}  // namespace game
