#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "account/social/ChatMessage.h"
#include "engine/net/SocketIo.h"
#include "server/Envelope.h"

namespace game {

/// Something that was said. A neighbour says it to each reader in his language.
struct ChatLine {
    enum class Kind : uint8_t { AnyTime, Answer, Note };
    String user, nick, text, korean, extras;
    int64_t tick = 0;
    std::string Payload(bool inKorean) const;
};

struct ChatRoomState;

/// A connection of somebody who is in a room.
struct ChatGuest {
    std::shared_ptr<engine::SocketPeer> socket;
    ChatRoomState* room = nullptr;
    String teamId, nick, guildId;
    int32_t sid = 0;  // of the game's session, with which this ends
    String id;
    bool readsKorean = false;
    std::unique_ptr<Crypto> key;  // of what he says
    int64_t freeToSpeak = 0;      // a second later for each line
};

struct ChatRoomState {
    ChatRoomType type = ChatRoomType::Channel;
    String topic, id;
    String digest;  // the key of what is heard here
    std::unique_ptr<Crypto> key;
    std::vector<ChatGuest*> guests;
    std::deque<ChatLine> lines;    // the last of them
    std::set<std::string> awaits;  // of a private room: who finds it again when he comes back
    std::map<std::string, int64_t> leftAt;
    int64_t lastTick = 0;
    int64_t askedAt = 0;  // somebody has asked the way, and may still be on it

    // Whoever lives here.
    int64_t speaksAt = 0, showsGearAt = 0, answersAt = 0, hasAnsweredAt = 0;
    int notesAnswered = 0;  // on the day of the last answer
};

/// All rooms, and what was last said in them. Kept in one file beside the accounts.
class ChatRooms {
public:
    explicit ChatRooms(std::string file);
    /// Null when there is none and `create` is false.
    ChatRoomState* Find(ChatRoomType type, std::string_view topic, bool create);
    ChatRoomState* WithId(std::string_view id);
    /// Gives the line its time: never that of an earlier one.
    const ChatLine& Add(ChatRoomState& room, ChatLine line, int64_t now);
    /// What is too old, and rooms of which nothing is left.
    void Forget(int64_t now);
    void Save();
    size_t Count() const { return rooms.size(); }
    template <class F>
    void ForEach(F&& each) {
        for (auto& [key, room] : rooms) each(*room);
    }
    bool hasChanged = false;

private:
    void Load();
    const std::string file;
    std::map<std::pair<int32_t, std::string>, std::unique_ptr<ChatRoomState>> rooms;
    int32_t lastId = 0;
    int64_t life = 0, customLife = 0;  // ms that a line is remembered. Kept: the rows may be exchanged while the chat runs
};

}  // namespace game
