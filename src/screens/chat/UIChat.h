#pragma once

#include "arena/chat/IChatEventListener.h"
#include "engine/object/Component.h"
#include "screens/chat/UIChatRoomList.h"
#include "screens/chat/UIChatSource.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

class UIChatContextMsg;
class UIChatContextRoom;
class UINoticeSlide;
class UITabString;

/// The chat: tabs for what others say, the notes, and the operator's word of the day.
class UIChat : public Component {
    COMPONENT(UIChat, Component)
public:
    /// Null while it isn't open.
    static UIChat* Instance();
    void ShowInPopup();
    void ChangeCategory(const String& val);
    void OnSelectPrivateRoom(UIChatRoomListElem& elem);
    void ChangeStateToPrivateRoom();
    void OnClickChannelNumber();
    void OnEvent_BlacklistManageClick();
    void RefreshNotifiers();
    void LookAgain();  // others are blocked than before
    void OpenPrivateRoom(const String& roomId);
    /// For whoever has just chosen whom to write to.
    void WriteTo(const String& roomId);
    const String& CurrPrivateRoomId() const { return _currPrivateRoomId; }
    UIChatSource::Mode Mode() const { return source.mode; }

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void PrepareTabs();
    void ShowSource();
    void ShowOther(const ChatRoom& room);
    void RefreshNotice();
    void RefreshChannel();

    static inline PerWorld<Ref<UIChat>> _instance;
    Ref<UITabString> tabCategory;
    Ref<UIChatContextMsg> contextMsg;
    Ref<UIChatContextRoom> contextRoom;
    Ref<GameObject> objBack, objNewGuildMsg, objNewPrivateMsg;
    Ref<UINoticeSlide> slideNotice;
    Ref<UILabel> labelNewPrivateMsg, labelNewGuildMsg, labelChannel, labelWith;
    Ptr<UISwitcherByBool> switcherHasNewPrivateMsg, switcherHasNewGuildMsg;

    UIChatSource source;
    String _currPrivateRoomId = Empty;
    int32_t _requestChannelNumber = 0, shownChannel = -1;
    int64_t _requestChannelTick = 0;
};

class UIChatPopup : public UIPopupBase {
    COMPONENT(UIChatPopup, UIPopupBase)
public:
    /// A touch on the button or line that leads here.
    static UIChatPopup* Show();
    /// With the notes to that company open.
    static void ShowPrivate(const String& teamId);

private:
    Ref<UIChat> chat;
};

/// Asks for the number of another channel.
class UIChannelChangePopup : public UIPopupBase {
    COMPONENT(UIChannelChangePopup, UIPopupBase)
public:
    static UIChannelChangePopup* Show(int32_t currChannel, UIPopupCallback callback);
    /// 0 while what stands there is none.
    int32_t Number() const;
    void OnTyped();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    Ref<UIInput> input;
    Ref<UILabel> labelCurrChannel;
    Ptr<UISwitcherByBool> switcherHasNumber;
};

/// Makes anything a way into the chat.
class UIChatOpener : public Component {
    COMPONENT(UIChatOpener, Component)
public:
    void OnClick();

private:
    bool opensNote = false;  // that waits to be read: for whatever says one
};

}  // namespace game
