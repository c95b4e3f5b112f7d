#pragma once

#include "arena/chat/IChatEventListener.h"
#include "core/Singleton.h"

namespace game {

class IActor;
class SpeechBalloon;

/// What people say in a room where they also stand about, over their heads; and "..." over whoever is writing.
///
/// On a house's square that is the house's room, everywhere else the room of the yard or the battle.
class ChatTypingManager : public Component, public Singleton<ChatTypingManager>, IChatEventListener {
    COMPONENT(ChatTypingManager, Component)
public:
    static constexpr const char* ObjectName = "~ChatTypingManager";
    static void Create();
    static void DestroyManager();

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct TypingBalloonInfo {
        Ptr<ChatRoom> room;
        String teamId;
        bool isTyping = false;
        Ref<SpeechBalloon> balloon;
        float sinceSubmit = 1000;  // seconds since he has said something
    };
    TypingBalloonInfo& FindOrCreateTypingBalloonInfo(const Ptr<ChatRoom>& room, const String& teamId);
    template <class Goes>
    void RemoveIf(Goes goes);

    void OnMessage(const Ptr<ChatMessage>& message) override;
    void OnTyping(const ChatTyping& typing) override;
    void OnLeaveRoom(const Ptr<ChatRoom>& room) override;
    void OnOtherMemberLeftFromRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) override;

    std::vector<TypingBalloonInfo> _typingBalloonInfos;
};

}  // namespace game
