#pragma once

#include "engine/object/Component.h"
#include "screens/chat/UIChatElem.h"
#include "screens/chat/UIChatSource.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
class UILabel;
}  // namespace engine

namespace game {

struct ItemSchema;

/// The lines of one room or category, and the field in which the player answers.
class UIChatContextMsg : public Component {
    COMPONENT(UIChatContextMsg, Component)
public:
    static constexpr size_t MaxMsgCnt = 50;

    /// `privateRoomId`: whose conversation, among the notes.
    void Open(UIChatSource what, const String& privateRoomId);
    void Refresh();
    /// He writes as soon as there is a line.
    void WriteAtOnce() { isToWrite = true; }
    void SendMsg();
    void StatusButtonClick();
    void SelectAndSendEquip();
    /// A free ticket, as long as there is one.
    void Shout(const String& msg, const String& extras, bool checkBannedWord, Func<void(bool)> callback);
    /// Somebody has shouted: the next one has to wait.
    static void MarkShout();

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnMsgAdded(const ChatMessage& msg);
    void UpdateConnectionStatus();
    void UpdateTypingStatus(bool isTyping);
    void ShowRows(bool toNewest);
    void ShowWhetherNobodySpoke();
    void SendEquip(const ItemSchema& item);
    void MarkSent(const String& rest);
    /// A key; null while it can.
    const char *WhyNobodyHears() const, *WhyCantSend() const, *WhyCantShowThing() const;
    void LightSend();
    String ForWhom() const;  // what is written now
    void KeepHalfWritten() const;

    Ref<UIChatList> listMsg;
    Ref<UIInput> inputMsg;
    List<Ref<UILabel>> labelSend;  // one on the shining button, one on the pale
    Ref<UILabel> labelNotConnected, labelShouts;
    Ref<GameObject> objNotOnline, objNobody;
    Ptr<UISwitcherByBool> switcherCanSend, switcherCanShowThing;

    UIChatSource source;
    String roomId = Empty;
    // What the texts were last written for.
    int32_t shownStatus = -2, shownChannel = -1;
    int64_t shownShouts = -1;
    bool isOpen = false, isToWrite = false, isTyping = false, isShouting = false;
    double sentAt = -1;
    float typingFor = 0;
    Ptr<ChatRoom> typedIn;
};

}  // namespace game
