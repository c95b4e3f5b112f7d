/*
 * Keeps the chat's rooms and their latest lines in memory and in one JSON file. A room is reached
 * by its type and topic or by its id, and Add is the way in for new lines, as it gives them their
 * time and marks the store as changed. ChatServer calls Forget and then Save at every step. Guests
 * point straight at their room, so a room may only be erased when nobody is in it.
 */
#include "sandbox/chat/ChatRooms.h"

#include "core/FileUtil.h"
#include "core/crypto/Cipher.h"
#include "data/BalanceManager.h"
#include "data/ChatRecords.h"
#include "engine/base/Guard.h"
#include "engine/json/Json.h"
#include "sandbox/RoadNames.h"
#include "sandbox/chat/ShownThings.h"

namespace game {
namespace {

// This holds for each room: the 51st line pushes out the oldest.
constexpr size_t MostLines = 50;

}  // namespace

std::string ChatLine::Payload(bool inKorean) const {
    JsonWriter out;
    out.BeginObject().Name("user").Text(user.View()).Name("nick").Text(nick.View());
    out.Name("msg").Text((inKorean && !korean.empty() ? korean : text).View()).Name("extras").Text(extras.View());
    out.Name("tick").Int64(tick).EndObject();
    return inKorean ? RoadNames::JsonInKorean(out.Result()) : out.Take();  // here, for what was said earlier goes out as texts in a list
}

ChatRooms::ChatRooms(std::string f) : file(std::move(f)) {
    if (const auto rules = BalanceManager::Get<ChatBalanceData>()) {
        life = rules->historyTtlNormal;
        customLife = rules->historyTtlCustom;
    }
    Load();
}

ChatRoomState* ChatRooms::Find(ChatRoomType type, std::string_view topic, bool create) {
    const std::pair key{int32_t(type), std::string(topic)};
    if (const auto found = rooms.find(key); found != rooms.end()) return found->second.get();
    if (!create) return nullptr;
    auto room = std::make_unique<ChatRoomState>();
    room->type = type;
    room->topic = topic;
    // Id and key are made anew whenever the room is, and neither is written to the file. After a
    // restart clients need to ask the way again.
    room->id = "r" + std::to_string(++lastId);
    room->digest = ToBase64(RandomBytes(16));
    room->key = std::make_unique<Crypto>(room->digest);
    return (rooms[key] = std::move(room)).get();
}

ChatRoomState* ChatRooms::WithId(std::string_view id) {
    for (const auto& [key, room] : rooms)
        if (room->id == id) return room.get();
    return nullptr;
}

const ChatLine& ChatRooms::Add(ChatRoomState& room, ChatLine line, int64_t now) {
    // Times in a room strictly rise, even if the clock stands still or goes back: after a line at
    // 1000, one said at 900 or 1000 gets 1001.
    line.tick = room.lastTick = std::max(room.lastTick + 1, now);
    room.lines.push_back(std::move(line));
    if (room.lines.size() > MostLines) room.lines.pop_front();
    hasChanged = true;
    return room.lines.back();
}

// Lines go from the front, which works because Add keeps them in order of time. A room is erased
// only without guests and lines, and a minute after somebody last asked the way, since he still
// has to find it by its id.
void ChatRooms::Forget(int64_t now) {
    constexpr int64_t WayIn = 60'000, Week = 7 * 86'400'000;  // a note waits for whoever comes by at weekends
    for (auto at = rooms.begin(); at != rooms.end();) {
        ChatRoomState& room = *at->second;
        const int64_t kept = room.type >= ChatRoomType::Custom ? customLife : room.type == ChatRoomType::Private ? Week : life;
        while (!room.lines.empty() && room.lines.front().tick + kept < now) room.lines.pop_front();
        const bool isOver = room.guests.empty() && room.lines.empty() && room.askedAt + WayIn < now;
        at = isOver ? rooms.erase(at) : std::next(at);
    }
}

void ChatRooms::Save() {
    if (!hasChanged) return;
    JsonWriter out("\n");
    out.BeginList();
    for (const auto& [key, room] : rooms) {
        out.BeginObject().Name("type").Int(key.first).Name("topic").Text(key.second).Name("awaits").BeginList();
        for (const std::string& teamId : room->awaits) out.Text(teamId);
        out.EndList().Name("lines").BeginList();
        for (const ChatLine& line : room->lines) {
            out.BeginObject().Name("user").Text(line.user.View()).Name("nick").Text(line.nick.View()).Name("text").Text(line.text.View());
            if (!line.korean.empty()) out.Name("korean").Text(line.korean.View());
            out.Name("extras").Text(line.extras.View()).Name("tick").Int64(line.tick).EndObject();
        }
        out.EndList().EndObject();
    }
    out.EndList();
    // The mark is cleared only if the writing succeeded; otherwise the next call tries again.
    hasChanged = !Guarded("keeping what was said in the chat", [&] { WriteFileAtomically(file, out.Result()); });
}

void ChatRooms::Load() {
    const auto text = ReadFile(file);
    const Ptr<const Json> kept = text ? Json::Parse(*text) : nullptr;
    if (!kept) return;
    for (const Json& one : *kept) {
        // Find creates the room with a fresh id and key, then the kept lines are filled in without
        // Add, so that they keep their times.
        ChatRoomState& room = *Find(ChatRoomType(one["type"].Int()), one["topic"].Text(), true);
        for (const Json& teamId : one["awaits"]) room.awaits.insert(std::string(teamId.Text()));
        for (const Json& line : one["lines"]) {
            room.lines.push_back({line["user"].Text(), line["nick"].Text(), line["text"].Text(), line["korean"].Text(),
                                  line["extras"].Text(), line["tick"].Int64()});
            room.lastTick = std::max(room.lastTick, room.lines.back().tick);
            const std::string_view extras = line["extras"].Text();
            // Gear shown in a kept line can be looked at again after a restart. The id runs from
            // behind the 9 characters of the mark to the next semicolon, or to the end if there is
            // none.
            if (const size_t at = extras.find("equip-id="); at != extras.npos)
                ShownThings::Remember(extras.substr(at + 9, extras.find(';', at) - at - 9), line["user"].Text());
        }
    }
}

}  // namespace game
