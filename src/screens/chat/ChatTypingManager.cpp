/*
 * Shows what people say as speech balloons over their heroes, and "..." over those who are
 * writing. OnMessage shows the words at once and OnTyping merely notes who writes, both in a list
 * with one entry per room and writer. OnUpdate goes through that list, puts up the "..." balloons
 * and drops the entries that have no more use. Leaving a room, or a member's leaving, removes
 * entries through the same RemoveIf. Create adds the manager as a listener to the chat and
 * OnDestroy takes it out again.
 */
#include "screens/chat/ChatTypingManager.h"

#include <algorithm>
#include <limits>

#include "arena/chat/Chat.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ActorParameter.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatUtil.h"
#include "screens/room/ArenaRoom.h"
#include "screens/social/Emoticons.h"
#include "ui/ViewBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ChatTypingManager)

namespace {

// In seconds. It is both how long spoken words stay and how long OnUpdate holds back the next
// "...", so the two follow each other over one head.
constexpr float ReadFor = 5;

bool IsRoomToShowSpeechBalloon(ChatRoomType type) {
    const ViewBase* view = ViewLoader::Instance().CurrentView();
    if (view && view->Object().Get<ArenaRoom>()) return false;  // its places speak for who has them: UIRoomVoice
    const bool isOnSquare = ViewLoader::Instance().CurrentViewType() == ViewType::GuildSquareView;
    return type == (isOnSquare ? ChatRoomType::Guild : ChatRoomType::Custom);
}
IActor* ActorOf(const ChatRoom& room, const String& teamId) {
    if (!IsRoomToShowSpeechBalloon(room.roomType) || !ActorManager::HasInstance()) return nullptr;
    // Null if the sender has no hero here. Callers take that as "nothing to show".
    return ActorManager::Instance().FindActorByFilter(
        [&](const IActor& actor) { return actor.ActorType == ActorType::Hero && actor.Parameter().TeamId() == teamId; });
}

/// As they were typed: other people's words don't colour themselves.
SpeechBalloon* Say(IActor& speaker, const String& words, float seconds, SpeechBalloon::Callback gone = nullptr) {
    SpeechBalloonParam param;
    param.speaker = &speaker;
    param.msg = words;
    param.stayDuration = seconds;
    return SpeechBalloonManager::Instance().Show(param, std::move(gone), [](UILabel& label, const String& text) {
        label.SetMarkup(false);
        label.SetText(text);
    });
}

}  // namespace

void ChatTypingManager::Create() {
    // The check keeps a second call from adding the same listener again.
    if (!HasInstance()) SDK::Chat::AddEventListener(&Instance());
}
void ChatTypingManager::DestroyManager() {
    if (HasInstance()) Instance().Object().Destroy();
}
void ChatTypingManager::OnDestroy() { SDK::Chat::RemoveEventListener(this); }

ChatTypingManager::TypingBalloonInfo& ChatTypingManager::FindOrCreateTypingBalloonInfo(const Ptr<ChatRoom>& room, const String& teamId) {
    for (TypingBalloonInfo& info : _typingBalloonInfos)
        if (info.room == room && info.teamId == teamId) return info;
    // The reference points into the vector, so use it before entries are added or removed. A new
    // entry starts with sinceSubmit 1000, well past ReadFor, so its "..." need not wait.
    return _typingBalloonInfos.emplace_back(TypingBalloonInfo{.room = room, .teamId = teamId});
}

template <class Goes>
void ChatTypingManager::RemoveIf(Goes goes) {
    std::erase_if(_typingBalloonInfos, [&](TypingBalloonInfo& info) {
        if (!goes(info)) return false;
        // A "..." balloon has no end of its own, so it must go together with the entry that knows
        // it.
        if (info.balloon) info.balloon->Destroy();
        return true;
    });
}

void ChatTypingManager::OnMessage(const Ptr<ChatMessage>& message) {
    // Direct messages are sorted out here because IsValidChatMsgForConsumer lets them pass for
    // each consumer.
    if (!message->room || message->type == ChatMessage::Type::Direct ||
        !ChatUtil::IsValidChatMsgForConsumer(ChatMsgConsumerType::ChatSpeech, *message))
        return;
    IActor* speaker = ActorOf(*message->room, message->userId);
    if (!speaker) return;
    TypingBalloonInfo& info = FindOrCreateTypingBalloonInfo(message->room, message->userId);
    // Starts the wait again: for ReadFor seconds OnUpdate leaves this entry alone, whatever
    // isTyping says.
    info.sinceSubmit = 0;
    info.balloon = nullptr;  // the words take its place, and that of a picture
    Emoticons::HideOver(*speaker);
    Say(*speaker, message->message, ReadFor);
}
void ChatTypingManager::OnTyping(const ChatTyping& typing) {
    const bool types = typing.typingStatus == TypingStatus::Typing;  // whoever was blocked over a line may still end it
    if ((types && ChatUtil::IsChatBlacklistTeam(typing.userId)) || !ActorOf(*typing.room, typing.userId)) return;
    // An end of typing for which there is no entry makes one as well. The next OnUpdate drops it,
    // as 1000 is past 5 and isTyping is false.
    FindOrCreateTypingBalloonInfo(typing.room, typing.userId).isTyping = types;
}
void ChatTypingManager::OnLeaveRoom(const Ptr<ChatRoom>& room) {
    RemoveIf([&](const TypingBalloonInfo& info) { return info.room == room; });
}
void ChatTypingManager::OnOtherMemberLeftFromRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) {
    RemoveIf([&](const TypingBalloonInfo& info) { return info.room == room && info.teamId == member->teamId; });
}

void ChatTypingManager::OnUpdate() {
    if (_typingBalloonInfos.empty()) return;
    const float seconds = GetWorld().Clock().unscaledDelta;
    // It may have to go for another one, and is then used again over somebody else.
    const auto gone = [this](SpeechBalloon& balloon) {
        // Searches by balloon instead of holding on to an entry, because entries change their
        // place when the vector grows or shrinks.
        for (TypingBalloonInfo& info : _typingBalloonInfos)
            if (info.balloon == &balloon) info.balloon = nullptr;
    };
    RemoveIf([&](TypingBalloonInfo& info) {
        // erase_if asks once per entry, so the time is added once per update.
        info.sinceSubmit += seconds;
        if (info.sinceSubmit < ReadFor) return false;  // his last words still stand there
        // Looked up anew on each update, so the "..." also goes when the hero is gone or the view
        // no longer shows this room's balloons.
        IActor* writer = info.isTyping ? ActorOf(*info.room, info.teamId) : nullptr;
        if (!writer) return true;
        // The longest float keeps it up until RemoveIf destroys it. If it was taken for somebody
        // else, gone has cleared the field and a new one is shown here.
        if (!info.balloon) info.balloon = Say(*writer, "...", std::numeric_limits<float>::max(), gone);
        return false;
    });
}

}  // namespace game
