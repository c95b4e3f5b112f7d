#pragma once

#include "screens/yard/UIArenaGameList.h"
#include "ui/UIFilterBasePopup.h"

namespace game {

/// Rooms to go to: what the yard's list and the invitations have in common.
class UIArenaRoomsPopup : public UIPopupBase {
    COMPONENT(UIArenaRoomsPopup, UIPopupBase)
public:
    void ShowFilter();
    void ToggleHelper();

protected:
    void Begin();
    void SetRooms(List<Ptr<UIArenaGameListSource>> rooms);
    void Renew();
    void OnUpdate() override;
    bool IsTooSoon() const;  // for a new list; then the player is told
    virtual float RefreshDelay() const { return 0; }
    virtual const char* DelayText() const { return ""; }
    virtual const char* AgeText() const { return nullptr; }  // once there may be a new list; null: nothing is said
    virtual double LastRefresh() const { return 0; }

    Ref<GameObject> stateEmpty, rootChoices;  // rootChoices: in which order, and as what
    Ref<GameObject> rootHelper;               // only others' raids and hunts can be helped
    Ref<UILabel> labelRemainRefreshDelay;
    Ref<UIArenaGameList> listRaidGame;
    Ptr<UISwitcherByBool> switcherRefreshBtn, switcherByIsHelper, switcherByNothingLeft;
    Ptr<ArenaGameListFilterContext> _filter = std::make_shared<ArenaGameListFilterContext>();

private:
    bool isHelper = false;
    int32_t shownSeconds = INT32_MIN;  // until there may be a new list; from -1 down: since the present one
};

/// Rooms that are open in the yard: all of them, or those for one kind of game.
class UIArenaGameListPopup : public UIArenaRoomsPopup {
    COMPONENT(UIArenaGameListPopup, UIArenaRoomsPopup)
public:
    static void Show(GameCategoryType only = GameCategoryType::None);
    void Refresh() {
        if (!IsTooSoon()) ArenaManager::Instance().RefreshGameList(false);
    }

protected:
    void OnDestroy() override;
    float RefreshDelay() const override { return ArenaManager::Instance().GameListRefreshDelay(); }
    const char* DelayText() const override { return "code.uiraidgamelistpopup.1"; }
    const char* AgeText() const override { return "code.uiraidgamelistpopup.2"; }
    double LastRefresh() const override { return ArenaManager::Instance().GameListLastRefreshTime(); }

private:
    Ref<GameObject> rootOpen;  // the way to a room of one's own
};

/// Those to which somebody has asked the player.
class UIArenaInvitationListPopup : public UIArenaRoomsPopup {
    COMPONENT(UIArenaInvitationListPopup, UIArenaRoomsPopup)
public:
    static void Show();
    void Sync() {
        if (!IsTooSoon()) ArenaManager::Instance().SyncInvitation(false);
    }
    void ShowRooms();

protected:
    void OnDestroy() override;
    float RefreshDelay() const override { return ArenaManager::Instance().RemainInvitationSyncDelay(); }
    const char* DelayText() const override { return "code.uiraidinvitationlistpopup.1"; }

private:
    void ShowInvitations();

    Ref<GameObject> rootRooms;  // the way to those of the yard
};

/// Narrows and sorts such a list while it is open.
class UIArenaGameListFilterPopup : public UIFilterBasePopup<ArenaGameListFilterContext> {
    COMPONENT(UIArenaGameListFilterPopup, UIFilterBasePopup<ArenaGameListFilterContext>)
public:
    static void Show(const Ptr<ArenaGameListFilterContext>& context, CallbackDelegate callback);
    void ChangeChannelFilter(const String& channel);
    void ChangeRankFilter(const String& rank);
    void ResetFilter();

private:
    Ref<UITabString> channelTab, rankTab;
    Ptr<UISwitcherByBool> switcherByHasChannel;
};

}  // namespace game
