/*
 * Shows what one chosen speaker says in a custom room, and that he is typing, in two balloons.
 * OnMessage shows words at once, while OnTyping merely notes the state and OnUpdate decides from
 * it whether the second balloon is due. Words go before typing: that balloon stays away until they
 * have had their time.
 */
#include "screens/room/UIRoomVoice.h"

#include "arena/chat/Chat.h"
#include "engine/object/GameObject.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatUtil.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIArenaEntryChatBalloon, labelMsg)
MAY_LACK(UIArenaEntryChatBalloon, labelMsg)
MEMBERS(UIRoomVoice, balloon, typing)

static constexpr float WordsLast = 5;

void UIArenaEntryChatBalloon::Show(const String& msg, bool autoHide, Func<void()> hideCallback) {
    // The timer of an earlier message would otherwise hide this one too soon.
    GetWorld().GetTweens().CancelAllOf(this);
    Object().SetActive(true);
    // Escaped so that the label shows what was typed instead of reading it as markup.
    Write(labelMsg, String(EscapeMarkup(msg.View())));
    _hideCallback = std::move(hideCallback);
    ScaleTo(1, Ease::InCirc, [this, autoHide] {
        if (autoHide) GetWorld().GetTweens().After(this, WordsLast, [this] { Hide(false); });
    });
}
void UIArenaEntryChatBalloon::Hide(bool immediately) {
    GetWorld().GetTweens().CancelAllOf(this);
    if (!immediately) return ScaleTo(0, Ease::OutCirc, [this] { Gone(); });
    Object().SetLocalScale(0);
    Gone();
}
// Starts from the present scale, so a balloon that is turned round half way doesn't jump.
void UIArenaEntryChatBalloon::ScaleTo(float scale, Ease ease, Func<void()> done) {
    GetWorld().GetTweens().Run(this, Object().LocalScale().x, scale, {.seconds = 0.2f, .ease = ease, .done = std::move(done)},
                               [this](float now) { Object().SetLocalScale(now); });
}
void UIArenaEntryChatBalloon::Gone() {
    Object().SetActive(false);
    // Taken out before the call, so it is told once and may show the balloon again.
    if (const auto tell = std::exchange(_hideCallback, nullptr)) tell();
}

UIRoomVoice::~UIRoomVoice() = default;
void UIRoomVoice::OnCreate() { SDK::Chat::AddEventListener(this); }
void UIRoomVoice::OnDestroy() { SDK::Chat::RemoveEventListener(this); }

void UIRoomVoice::SetSpeaker(const String& teamId) {
    // The same speaker set again keeps his balloons, but an empty one clears them each time.
    if (speaker == teamId && !(speaker.empty() && teamId.empty())) return;
    speaker = teamId;
    Forget();
}
void UIRoomVoice::Forget() {
    types = showsTyping = false;
    lastWord = 0;
    for (const auto& one : {balloon, typing})
        if (one) one->Hide(true);
}

void UIRoomVoice::OnMessage(const Ptr<ChatMessage>& message) {
    if (speaker.empty() || message->userId != speaker || !message->room || message->room->roomType != ChatRoomType::Custom) return;
    if (!balloon || !ChatUtil::IsValidChatMsgForConsumer(ChatMsgConsumerType::ChatSpeech, *message)) return;
    lastWord = GetWorld().Clock().unscaledTime;
    balloon->Show(message->message, true);
}
void UIRoomVoice::OnTyping(const ChatTyping& told) {
    if (speaker.empty() || told.userId != speaker || !told.room || told.room->roomType != ChatRoomType::Custom) return;
    // Nobody on the blacklist can begin to type here, but None still passes, so that a balloon
    // already shown can go.
    if (told.typingStatus != TypingStatus::None && ChatUtil::IsChatBlacklistTeam(told.userId)) return;
    types = told.typingStatus == TypingStatus::Typing;
}

void UIRoomVoice::OnUpdate() {
    // Words at 100 s hold typing back until 105 s. A lastWord of 0 means that nothing was said,
    // and then there is no wait.
    const bool shows = types && (lastWord == 0 || GetWorld().Clock().unscaledTime - lastWord >= WordsLast);
    // Acts on a change only; otherwise Show would start its tween anew in every frame.
    if (!typing || std::exchange(showsTyping, shows) == shows) return;
    shows ? typing->Show(Empty, false) : typing->Hide(false);
}

}  // namespace game
