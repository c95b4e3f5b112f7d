#pragma once

#include "screens/chat/UIChatRoomList.h"
#include "screens/chat/UIWhomPopup.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}  // namespace engine

namespace game {

/// The notes: with whom the player writes, who has written last first. He may begin with somebody else, and put some away.
class UIChatContextRoom : public Component {
    COMPONENT(UIChatContextRoom, Component)
public:
    void Refresh();
    void ChangeStateToRemoveRoom();
    void ChangeStateToManageRoom();
    void RefreshRemoveRoomList(UIChatRoomListElem&) { ShowChosen(); }
    void RemoveRooms();
    void CreateRoom();

private:
    List<String> Chosen() const;  // to be put away
    void ShowChosen();
    Ref<UIChatRoomList> listChatRoom, listRemoveChatRoom;
    Ref<UILabel> labelSelectedRemoveRoom;
    Ptr<UISwitcherByBool> switcherRemoveRoom, switcherNoRooms, switcherHasRemoveRooms;
    bool isPuttingAway = false;
};

/// Begins to write to a company, by its name or number.
class UIChatCreateRoomPopup : public UIWhomPopup {
    COMPONENT(UIChatCreateRoomPopup, UIWhomPopup)
public:
    static void Show();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    /// Told whether they write to each other now. The player hears why not.
    static void CreateOrJoin1On1RoomByTeamName(const String& name, Func<void(bool)> callback);
    static void CreateOrJoin1On1RoomByTeamId(const String& teamId, Func<void(bool)> callback);
};

}  // namespace game
