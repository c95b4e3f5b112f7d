#pragma once

#include "account/social/ChatMessage.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"

namespace game {

/// Who asks whether a message is for him.
enum class ChatMsgConsumerType : int32_t { ChatUI, ChatNotification, ChatSpeech };

/// What everybody who shows or sends chat has in common.
struct ChatUtil {
    /// Under the company's name, unless it is connected.
    static void TryConnect();
    /// To whoever is there, if it is another one now.
    static void TellOwnName();
    /// What the company has reached, like "onActorGrade6", and about whom: "raceType=12;actorGrade=6". Each reader's client finds the
    /// words.
    static void TellChannel(const String& type, const String& extras);
    /// By time, then by sender.
    static bool IsBefore(const Ptr<ChatMessage>& a, const Ptr<ChatMessage>& b);
    static bool IsPrivateMsg(const ChatMessage& msg, const String& roomId, bool containSystem);
    static List<Ptr<ChatMessage>> FilterPrivateMsgs(const List<Ptr<ChatMessage>>& privateMsgs, const String& roomId, bool containSystem);
    /// The message belongs into a view of that category.
    static bool CanAddMsg(ChatRoomType category, const String& privateRoomId, const ChatMessage& msg);
    static Ptr<ChatRoom> FindCurrOnlineRoom(ChatRoomType category, const String& privateRoomId);
    static Ptr<ChatRoom> FindCurrJoinedRoom(ChatRoomType category, const String& privateRoomId);

    static bool IsChatBlacklistTeam(const String& teamId);
    /// To a game. Some players want to be asked by friends and their own house alone.
    static bool MayInvite(const String& teamId, bool isHousemate);
    /// Where the player writes notes, but for those to companies that he has blocked: they are neither listed nor counted.
    static List<Ptr<ChatRoom>> RoomsOfNotes();
    static bool IsValidChatMsgForConsumer(ChatMsgConsumerType consumer, const ChatMessage& message);
    /// Told whether the account may not talk for a while. The server is asked once a minute at most.
    static void CheckChatBlockState(Func<void(bool)> callback);
    static void ShowChatBlockInfoPopup();
    /// What was typed, in one line and without blanks at its end.
    static String FixChatInputText(const String& text);

    /// "raid:GAME:3". Features give their rooms such names.
    struct CustomChannelInfo {
        String identifier, value1, value2, value3;
    };
    static String MakeCustomChannelRoomId(const String& identifier, const List<String>& values);
    static CustomChannelInfo GetCustomChannelInfo(const String& roomId);
    /// "equip-id=5" under "equip-id"; what has no value under its own name.
    static String ValueInExtras(const List<String>& extras, std::string_view key);
};

}  // namespace game
