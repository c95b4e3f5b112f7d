/*
 * Draws one line of chat and answers a touch on it. OnRefresh gives the layout its texts through
 * ChatDescTool and lets Holds decide which of the layout's conditions are met. A touch goes to
 * OnEvent_ClickElement, which opens a shown piece of equipment or, for somebody else's shout, asks
 * whether to report or block the sender. Block and Report work on the message handed to them and
 * keep no state here.
 */
#include "screens/chat/UIChatElem.h"

#include "account/social/ChatBlacklistData.h"
#include "account/social/ChatDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatEquip.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatBlacklistPopups.h"
#include "server/AskServer.h"
#include "server/requests/ChatRequests.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIChatElem, labelFormatters, switchers)
METHODS(UIChatElem, OnEvent_ClickElement)
MEMBERS(UIChatListElem)
MEMBERS(UIChatList)

bool UIChatElem::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    // Neither the message nor its room is checked here. OnRefresh has made sure of both before it
    // passes this on to the layout.
    const ChatMessage& said = *Source();
    const ChatRoomType room = said.room->roomType;
    // Several conditions can hold at once. The player's own shout in a Channel room answers true
    // to Always, Shout, Self and UserMessage, but false to Channel. A "notification" without
    // "user-style" counts as told by nobody, so it is neither Self nor Other.
    const bool isTold = said.HasExtra("notification") && !said.HasExtra("user-style"), isShout = said.HasExtra("shout");
    const bool isUser = room != ChatRoomType::System && !isTold, isOwn = said.userId == Team()._id;
    switch (condition) {
        case Always:
            return true;
        case System:
            return room == ChatRoomType::System;
        case Channel:
            return room == ChatRoomType::Channel && !isShout;
        case Private:
            return room == ChatRoomType::Private;
        case Custom:
            return room == ChatRoomType::Custom;
        case Guild:
            return room == ChatRoomType::Guild;
        case Shout:
            return room == ChatRoomType::Channel && isShout;
        case Self:
            return isUser && isOwn;
        case Other:
            return isUser && !isOwn;
        case Notification:
            return room != ChatRoomType::System && isTold;
        case UserMessage:
            return isUser;
        case HasEquipInfo:
            return room != ChatRoomType::System && said.HasExtra("equip");
    }
    return false;
}

void UIChatElem::OnRefresh() {
    if (!Source() || !Source()->room) return;
    const ChatMessage& said = *Source();
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        using enum LabelFormatterValueType;
        return value == Message  ? ChatDescTool::BuildChatMessage(said)
               : value == Nick   ? ChatDescTool::BuildChatTeamName(said)
               : value == Header ? ChatDescTool::BuildChatHeader(said)
               : value == Time   ? ChatDescTool::BuildChatTime(said)
                                 : String(Empty);
    }, [this](LabelFormatterConditionType condition) { return Holds(condition); });
}

void UIChatElem::OnEvent_ClickElement() {
    const Ptr<ChatMessage> said = Source();
    // Equipment comes first and ends the touch, so a shout that carries "equip" doesn't lead to
    // the question about its sender. Without an "equip-id" nothing opens.
    if (said && said->HasExtra("equip")) {
        const String itemId = ChatUtil::ValueInExtras(said->extras, "equip-id");
        return itemId.empty() ? void() : ChatEquip::Look(itemId);
    }
    if (!said || !said->HasExtra("shout") || said->HasExtra("notification") || said->userId.empty()) return;
    if (said->userId == Team()._id) {
        UIMessagePopup::Show(Localizer::LT("code.uichatelem.1"), nullptr);
        return;
    }
    // Yes reports and No blocks, so neither button merely closes the popup; the cross is added for
    // that. The answer holds its own pointer to the message, which may have left the list by the
    // time the player decides.
    UIMessagePopup* popup =
        UIMessagePopup::Show(Empty, Localizer::LTFormat("code.uichatelem.2", EscapeMarkup(said->nickname.View())),
                             Localizer::LT("code.uichatelem.3"), Localizer::LT("code.uichatelem.4"), [said](UIPopupResult result) {
        if (result == UIPopupResult::No) Block(*said);
        if (result == UIPopupResult::Yes) Report(*said);
    });
    if (popup) popup->ShowCross();
}

void UIChatElem::Block(const ChatMessage& said) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!save) return;
    const char* answer = "code.uichatelem.8";
    const ChatBlacklistData& blocked = save->GetChatBlacklistData();
    // Being blocked already is tested before the limit, so a full list still gives the more exact
    // answer. With a limit of 50, the fiftieth team is let in and the next one is refused.
    if (ChatUtil::IsChatBlacklistTeam(said.userId)) answer = "code.uichatelem.6";
    else if (int32_t(blocked.targets.size()) >= BalanceManager::Get<ChatBalanceData>()->maxBlacklistCount) answer = "code.uichatelem.7";
    else {
        UIChatBlacklistAddPopup::Block(said.userId, said.nickname);
        if (UIChat* chat = UIChat::Instance()) chat->LookAgain();
    }
    UIMessagePopup::Show(Localizer::LT(answer), nullptr);
}

void UIChatElem::Report(const ChatMessage& said) {
    // The message goes along with its sender and time. The player is told from the reply's
    // handler, not when the request is sent.
    AskServer<GameRequest::ChatReport>({said.userId, said.timestamp, said.message, "신고 내용"},
                                       [](const auto&) { UIMessagePopup::Show(Localizer::LT("code.uichatelem.5"), nullptr); });
}

}  // namespace game
