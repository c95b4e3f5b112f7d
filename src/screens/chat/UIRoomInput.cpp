/*
 * Sends what is typed in a field to the first online room of type Guild or Custom, and tells that
 * room when typing starts and stops. Send cleans and checks the text, then waits for the answer on
 * chat blocks and sends from that callback, taking only the sent part out of the field. OnUpdate
 * compares the field with the state last told and passes a lasting change to TellTyping.
 */
#include "screens/chat/UIRoomInput.h"

#include "arena/chat/Chat.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UIInput.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "text/Localizer.h"
#include "text/TextValidator.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIRoomInput, input, isOfHouse)
METHODS(UIRoomInput, Send)

Ptr<ChatRoom> UIRoomInput::RoomHere() const { return SDK::Chat::GetFirstOnlineRoom(Type()); }
ChatRoomType UIRoomInput::Type() const { return isOfHouse ? ChatRoomType::Guild : ChatRoomType::Custom; }

void UIRoomInput::OnStart() {
    if (!input) return;
    input->limit = SDK::Chat::GetCharacterLimit(Type());
    input->SetPlaceholder(Localizer::LTFormat("code.plazaview.3", input->limit));
    input->OnSubmit.Add(this, [this] { Send(); });
}

void UIRoomInput::Send() {
    if (!input) return;
    const String text = ChatUtil::FixChatInputText(input->Text());
    if (text.empty()) return input->Unfocus();
    if (!TextValidator::Instance().IsValidString(text)) return UIAlert::Refuse("code.uichatcontextmsg.19");
    ChatUtil::CheckChatBlockState([self = Ref<UIRoomInput>(this), text](bool isBlocked) {
        if (!self || !self->input) return;
        const String typed = ChatUtil::FixChatInputText(self->input->Text());
        if (!typed.starts_with(text.View())) return;  // sent again before the server had answered: it is out
        // With "hi" sent and "hi all" in the field by now, " all" is kept and the focus stays.
        const String rest = typed.View().substr(text.size());
        if (rest.empty() || isBlocked) self->input->Unfocus();  // else he has written on meanwhile
        if (isBlocked) return ChatUtil::ShowChatBlockInfoPopup();
        const Ptr<ChatRoom> room = self->RoomHere();
        if (!room) return UIAlert::Refuse("code.uichatcontextmsg.1");  // the words stay
        if (!SDK::Chat::SendMessageToRoom(room->roomType, room->roomId, text)) return UIAlert::Refuse("code.uichatcontextmsg.24");
        self->input->SetText(rest);
    });
}

/// Only what has lasted a moment is told.
void UIRoomInput::OnUpdate() {
    constexpr float Moment = 0.25f;
    if (UIChat::Instance()) return TellTyping(false);  // over which one types elsewhere
    const bool types = input && input->HasFocus() && !input->Text().empty();
    // Time adds up only while the field differs from what was told; one frame of agreement sets it
    // back to 0.
    typingFor = types == isTyping ? 0 : typingFor + GetWorld().Clock().unscaledDelta;
    if (typingFor >= Moment) TellTyping(types);
}
void UIRoomInput::TellTyping(bool types) {
    typingFor = 0;
    // The new state is stored and the old one compared, so repeated calls from OnUpdate and
    // OnDisable send nothing.
    if (std::exchange(isTyping, types) == types) return;
    if (const Ptr<ChatRoom> room = RoomHere())
        SDK::Chat::SendTypingStatusToRoom(room->roomType, room->roomId, types ? TypingStatus::Typing : TypingStatus::None);
}

}  // namespace game
