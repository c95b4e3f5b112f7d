#pragma once

#include "arena/chat/IChatEventListener.h"
#include "engine/base/Func.h"

namespace game::SDK {

enum class ConnStatus : int32_t { Invalid = -1, Offline, LobbyRequest, EnterRequest, Online };

/// Of one team that was asked about.
struct GetUserInfosElement {
    String userId, nickname;
    bool online = false;
};
struct SendDirectMessageElement {
    String userId, nickname;
    bool result = false;  // it has arrived
};

/// The chat, for everybody else in the client. While it isn't connected, everything answers as if nobody were there.
///
/// A feature joins a room of its own by JoinToCustomRoom, under a name made by ChatUtil::MakeCustomChannelRoomId.
struct Chat {
    static constexpr const char* extraDelimiter = ";";
    using Rooms = List<Ptr<ChatRoom>>;

    /// For a team that has just signed in. Who listened before doesn't any more.
    static void Init();
    static void AddEventListener(IChatEventListener* listener);
    static void RemoveEventListener(IChatEventListener* listener);
    static void SetHostAddress(const String& host, int32_t port);
    static bool IsConnected();
    static void Connect(const String& teamId, const String& nickname);
    static void ChangeNickname(const String& nickname);
    static void Disconnect();

    // ---- rooms ----
    static String GetPrivateRoomId(const String& myTeamId, const String& targetTeamId);
    static String GetPrivateRoomTargetTeamId(const String& roomId, const String& myTeamId);
    static bool IsRoomOnline(ChatRoomType type, const String& roomId);
    /// A channel without an id: the current one.
    static ConnStatus GetRoomConnStatus(ChatRoomType type, const String& roomId);
    static Rooms GetJoinedRooms(ChatRoomType type);
    static Rooms GetOnlineRooms(ChatRoomType type);
    // `All`: of any type.
    static Ptr<ChatRoom> GetFirstJoinedRoom(ChatRoomType type);
    static Ptr<ChatRoom> GetFirstOnlineRoom(ChatRoomType type);
    static void ChangeChannel(int32_t newChannel);
    static void JoinToPrivateRoom(const String& myTeamId, const String& targetTeamId, const String& opponentNick, bool explicitCreate);
    static void JoinToCustomRoom(ChatRoomType type, const String& roomId, bool uniqueRoomType, bool autoReconnect);
    static void LeaveFromRoom(ChatRoomType type, const String& roomId);
    static void LeaveFromRoomOfType(ChatRoomType type);
    static const List<Ptr<GameNotice>>& GetGameNotices();

    // ---- saying ----
    /// Only this player reads it.
    static void SendSelfSystemMessage(const String& msg, const List<ChatRoomType>& targetCategories);
    /// What can't be said is masked. False when nothing is left of it, or so many lines at once wouldn't arrive; true also
    /// while the room is offline.
    static bool SendMessageToRoom(ChatRoomType type, const String& roomId, const String& msg, const String& tarUser = nullptr,
                                  const String& extras = nullptr);
    /// The readers' clients find the words, by ChatImpl_Pelworth::NoticeWords.
    static bool SendNotificationMessageToRoom(ChatRoomType type, const String& roomId, const String& notificationType, const String& msg,
                                              const String& tarUser, const String& extras);
    static void PropagateNotificationMessage(const Ptr<ChatMessage>& chatMsg);
    static void SendTypingStatusToRoom(ChatRoomType type, const String& roomId, TypingStatus status);
    // Null comes back when nobody has answered.
    static void SendDirectMessage(const String& msg, const List<String>& tarUserIds,
                                  Func<void(const List<SendDirectMessageElement>*)> callback = nullptr);
    static void GetUserInfos(const List<String>& tarUserIds, Func<void(const List<GetUserInfosElement>*)> callback);
    static void SendShoutMessage(const String& msg, const String& extras, int64_t tick, const String& token, Func<void(bool)> callback);

    static String FilterBannedWords(const String& msg);
    static bool IsBannedWord(const String& msg);
    static constexpr int32_t GetCharacterLimit(ChatRoomType = ChatRoomType::Channel) { return 38; }
};

}  // namespace game::SDK
