#pragma once

#include "arena/room/LobbyCommands.h"
#include "data/ArenaGameRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// Alone, or with others?
class UIArenaNetworkModeSelectPopup : public UIPopupBase {
    COMPONENT(UIArenaNetworkModeSelectPopup, UIPopupBase)
public:
    /// `callback` hears nothing when the popup is only closed. Whoever is strong enough alone is led there: nobody has to come first.
    static void Show(bool isEnoughAlone, Func<void(bool isSolo)> callback);
    void Solo() { Choose(true); }
    void Multi() { Choose(false); }

private:
    void Choose(bool isSolo);
    Ptr<UISwitcherByBool> switcherByIsEnoughAlone;
    Func<void(bool)> _callback;
};

/// A game that the player has left goes on without him: back in?
class UIArenaAskJoingPlayingGamePopup : public UIPopupBase {
    COMPONENT(UIArenaAskJoingPlayingGamePopup, UIPopupBase)
public:
    static UIPopupBase* Show(const Ptr<Arena_GameToken>& token, UIPopupCallback callback);

protected:
    void OnUpdate() override;

private:
    Ref<UILabel> labelDesc, labelElapsed;
    Ptr<Arena_GameToken> _token;
    int64_t shown = -1;
};

/// Knocks at one room after the other, until somebody opens.
class UIArenaAutoJoinPopup : public UIPopupBase {
    COMPONENT(UIArenaAutoJoinPopup, UIPopupBase)
public:
    using Rooms = std::vector<ArenaNet::OpenRoom>;
    static void Show(Rooms rooms, bool isHelper);
    void Stop() { Close(); }
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;

protected:
    void OnDestroy() override { Forget(); }

private:
    void Init(Rooms rooms, bool isHelper);
    void Forget();
    void Try();
    void Knock();

    Ref<UILabel> labelGameName, labelCount;
    Rooms _gameList;  // not tried yet
    int32_t _gameCount = 0;
    bool _isHelper = false;
};

/// The Night Watch trusts the company with more.
class UIHunterLevelUpPopup : public UIPopupBase {
    COMPONENT(UIHunterLevelUpPopup, UIPopupBase)
public:
    static void Show(int32_t level, bool playSound, UIPopupCallback callback);

private:
    Ref<UILabel> labelHunterLv, labelNews;
};

}  // namespace game
