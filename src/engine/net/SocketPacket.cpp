/*
 * Takes a packet's text apart and puts one together. Read strips the type, the count of
 * attachments, the namespace and the id off the front in that order, then parses what is left as a
 * JSON list; Write joins the same pieces, but names no namespace. Bytes travel outside the text:
 * the list holds a numbered placeholder for them, and Bytes turns that number into an entry of the
 * attachments, which Read leaves for its caller to fill.
 */
#include <algorithm>
#include <charconv>

#include "engine/net/SocketIo.h"

namespace engine {
namespace {

constexpr size_t MaxAttachments = 64;

bool IsBinary(SocketPacket::Type type) { return type == SocketPacket::Type::BinaryEvent || type == SocketPacket::Type::BinaryAck; }

/// Takes the digits in front.
bool TakeNumber(std::string_view& text, int64_t& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || number < 0) return false;
    text.remove_prefix(size_t(end - text.data()));
    return true;
}

}  // namespace

const std::string* SocketPacket::Bytes(size_t index) const {
    // Null for an ordinary argument, and also for a placeholder whose number is missing, negative
    // or beyond the attachments.
    if (!list || !Arg(index)["_placeholder"].Bool()) return nullptr;
    const int64_t number = Arg(index)["num"].Int64(-1);
    return number >= 0 && size_t(number) < attachments.size() ? &attachments[size_t(number)] : nullptr;
}

bool SocketPacket::Read(std::string_view text, size_t& waiting) {
    *this = {};
    waiting = 0;
    if (text.empty() || text[0] < '0' || text[0] > '6') return false;
    type = Type(text[0] - '0');
    text.remove_prefix(1);
    if (IsBinary(type)) {
        int64_t count = 0;
        // With "2-" here, `waiting` becomes 2: the packet is whole only after the caller has added
        // two attachments.
        if (!TakeNumber(text, count) || !text.starts_with('-') || size_t(count) > MaxAttachments) return false;
        text.remove_prefix(1);
        waiting = size_t(count);
    }
    if (text.starts_with('/')) {
        const size_t end = std::min(text.find(','), text.size());
        // "/chat?k=1,7[]" gives the space "/chat" and leaves "7[]". Without a comma the whole rest
        // belongs to the namespace.
        space = text.substr(0, std::min(end, text.find('?')));
        if (space == "/") space.clear();
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    // The id may be absent, but one too large for 64 bits makes the packet unreadable.
    if (!text.empty() && text[0] >= '0' && text[0] <= '9' && !TakeNumber(text, id)) return false;

    const bool isEvent = type == Type::Event || type == Type::BinaryEvent;
    if (!isEvent && type != Type::Ack && type != Type::BinaryAck) return true;  // what else they bring doesn't matter here
    list = Json::Parse(text);
    if (!list || !list->IsList()) return false;
    if (!isEvent) return id >= 0;
    const Json& called = (*list)[0];
    if (called.GetKind() == Json::Kind::Int) name = std::to_string(called.Int64());
    else if (called.IsText()) name = called.Text();
    else return false;
    first = 1;
    return true;
}

std::string SocketPacket::Write(Type type, std::string_view name, int64_t id, SocketArgs args, std::vector<std::string>& attachments) {
    JsonWriter json;
    json.BeginList();
    if (!name.empty()) json.Text(name);
    for (SocketArg& arg : args) {
        if (!arg.isBytes) json.Raw(arg.data);
        else {
            // The number is the count before this one is added, so the first attachment is 0.
            json.BeginObject().Name("_placeholder").Bool(true).Name("num").Int(int64_t(attachments.size())).EndObject();
            attachments.push_back(std::move(arg.data));
        }
    }
    json.EndList();

    if (!attachments.empty()) type = type == Type::Ack ? Type::BinaryAck : Type::BinaryEvent;
    std::string text(1, char('0' + int(type)));
    if (!attachments.empty()) text += std::to_string(attachments.size()) + "-";
    if (id >= 0) text += std::to_string(id);
    return text + json.Result();
}

}  // namespace engine
