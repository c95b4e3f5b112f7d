/*
 * Writes and reads what the two sides of the chat exchange: members, encrypted envelopes, ids of
 * private rooms and lists of extras. Nothing here keeps state; each function works on its
 * arguments alone. An envelope that can't be opened and an id without the separator come back as
 * null, so callers have to test for it.
 */
#include "arena/chat/ChatProtocol.h"

#include "server/Envelope.h"

namespace game {

void ChatUserData::Write(JsonWriter& to, std::string_view room) const {
    to.BeginObject().Name("room").Text(room).Name("user").Text(user.View()).Name("nick").Text(nick.View());
    to.Name("post").Int(0).Name("sock").Text("").EndObject();
}

String ChatEnvelope::Close(const Crypto& key, const std::string& payload) { return key.AESEncrypt(payload); }

Ptr<const Json> ChatEnvelope::Open(const Crypto& key, const Json& envelope) {
    // The envelope may arrive as an object or as a text holding one; both lead to the same body.
    const Ptr<const Json> read = envelope.IsText() ? Json::Parse(envelope.Text()) : nullptr;
    const std::string_view body = (read ? *read : envelope)["body"].Text();
    if (body.empty()) return nullptr;
    try {
        const Ptr<const Json> payload = Json::Parse(key.AESDecrypt(body));
        return payload && payload->IsObject() ? payload : nullptr;
    } catch (const CryptoError&) {
        return nullptr;
    }
}

// Sorting makes the id independent of who asks: "b" with "a" and "a" with "b" both give
// "a_(*private*)_b".
String ChatPrivateRoom::IdOf(const String& one, const String& other) {
    const bool isFirst = one.View() < other.View();
    return std::string((isFirst ? one : other).View()).append(separator).append((isFirst ? other : one).View());
}
// A team that isn't in the id gets the first half back, so a result alone proves no membership.
String ChatPrivateRoom::OtherOf(const String& roomId, const String& own) {
    const size_t at = roomId.find(separator);
    if (at == std::string::npos) return nullptr;
    const std::string_view first = roomId.View().substr(0, at), second = roomId.View().substr(at + separator.size());
    return first == own.View() ? second : first;
}
bool ChatPrivateRoom::IsOf(const String& roomId, const String& teamId) {
    const String other = OtherOf(roomId, teamId);
    // Building the id again turns away strangers and ids whose halves are in the wrong order.
    return !other.empty() && !teamId.empty() && other != teamId && IdOf(teamId, other) == roomId;
}

// Empty pieces vanish: "a;;b" gives "a" and "b", and ";" gives an empty list, not null.
List<String> ChatExtras::Split(std::string_view text) {
    if (text.empty()) return nullptr;
    List<String> extras = Empty;
    while (!text.empty()) {
        const size_t end = std::min(text.find(delimiter), text.size());
        if (end > 0) extras.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return extras;
}
String ChatExtras::Join(const List<String>& extras) {
    std::string text;
    for (const String& extra : extras) {
        if (!text.empty()) text += delimiter;
        text += extra.View();
    }
    return text;
}

}  // namespace game
