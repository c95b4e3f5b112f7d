#pragma once

#include "account/social/ChatMessage.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

/// A line of what was said: who, when, and the words in the colour of their room. A touch on a shout lets the player report or block him
/// who shouts.
class UIChatElem : public UIInfo<ChatMessage> {
    COMPONENT(UIChatElem, UIInfo<ChatMessage>)
    LAYOUT_ASKS((None, Message = 10, Nick, Header = 20, Time), (Always, System = 10, Channel, Private, Custom, Guild, Shout, Self = 20,
                                                                Other, Notification, UserMessage = 25, HasEquipInfo))
public:
    void OnEvent_ClickElement();

protected:
    void OnRefresh() override;

private:
    bool Holds(LabelFormatterConditionType condition) const;
    static void Block(const ChatMessage& said);
    static void Report(const ChatMessage& said);
};

class UIChatListElem : public UIChatElem {
    COMPONENT(UIChatListElem, UIChatElem)
};
class UIChatList : public UIList<UIChatListElem, ChatMessage> {
    COMPONENT(UIChatList, UIList<UIChatListElem, ChatMessage>)
};

}  // namespace game
