/*
 * Checks the lower layer of the live connection: reading codes and payloads from packets, turning
 * packet ids into names and back, the shape of the protocol messages, and a client that talks to
 * an in-process server. The first three work on plain values. The last one gets its answers
 * through callbacks while the test waits, so its counters are atomic and are polled.
 */
#include "arena/net/NetworkClient.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "arena.pb.h"
#include "arena/net/ArenaPacketId.h"

namespace game {
namespace {

using Arena::ResultCode;
using engine::SocketArg;
using engine::SocketPacket;
using Type = SocketPacket::Type;

// Writes a packet and reads it back, so the cases have the form that a receiver gets. Writing
// splits binary arguments off into attachments, which have to be put back by hand after reading.
// An Ack gets the id 1, other types get -1.
SocketPacket Packet(Type type, engine::SocketArgs args, std::string name = {}) {
    SocketPacket packet;
    std::vector<std::string> attachments;
    size_t waiting = 0;
    EXPECT_TRUE(packet.Read(SocketPacket::Write(type, name, type == Type::Ack ? 1 : -1, std::move(args), attachments), waiting));
    packet.attachments = std::move(attachments);
    return packet;
}

TEST(PacketHelper, ReadsCodesAndMessagesOfEveryKindOfPacket) {
    EXPECT_EQ(PacketHelper::GetResultCode(nullptr), ResultCode::CantConnect);
    // An Ack carries its code first and its data second: 28 gives a code without data, while text
    // or no arguments give Error. With three integers the code still counts, but the second is no
    // data. An Event has no code, so even a 5 reads as Error, and its data stands first.
    struct {
        SocketPacket packet;
        ResultCode code;
        const char* data;
    } cases[] = {
        {Packet(Type::Ack, {SocketArg::Int(28)}), ResultCode::SameTeamNameInGame, nullptr},
        {Packet(Type::Ack, {SocketArg::Int(0), SocketArg::Bytes("ab")}), ResultCode::Ok, "ab"},
        {Packet(Type::Ack, {SocketArg::Text("no")}), ResultCode::Error, nullptr},
        {Packet(Type::Ack, {}), ResultCode::Error, nullptr},
        {Packet(Type::Ack, {SocketArg::Int(0), SocketArg::Int(1), SocketArg::Int(2)}), ResultCode::Ok, nullptr},
        {Packet(Type::Event, {SocketArg::Bytes("cd")}, "1001"), ResultCode::Error, "cd"},
        {Packet(Type::Event, {SocketArg::Int(5)}, "1001"), ResultCode::Error, nullptr},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(PacketHelper::GetResultCode(&c.packet), c.code);
        const std::string* data = PacketHelper::GetData(c.packet);
        EXPECT_EQ(data ? *data : "none", c.data ? c.data : "none");
    }
}

TEST(ArenaPacketId, HasItsNumberAsName) {
    EXPECT_EQ(ArenaExtensions::ConvertToString(ArenaPacketId::NET_ACTOR_EXEC_CMD), "1000");
    EXPECT_EQ(ArenaExtensions::ConvertToString(ArenaPacketId::UNKNOWN), "-1");
    // A number without a name throws on the way out, whereas unknown text on the way in gives
    // UNKNOWN. "1000x" shows that digits with something after them don't count.
    EXPECT_THROW(ArenaExtensions::ConvertToString(ArenaPacketId(1022)), std::out_of_range);
    EXPECT_EQ(ArenaExtensions::ToPacketId("2022"), ArenaPacketId::NET_ACTOR_CHANGE_IMMORTAL_NOTIFY);
    for (const char* text : {"policy", "999", "1000x", ""}) EXPECT_EQ(ArenaExtensions::ToPacketId(text), ArenaPacketId::UNKNOWN) << text;
}

// The messages must stay what older clients and servers read.
TEST(ArenaMessages, KeepTheirWireForm) {
    using namespace ::Arena::Protocol;
    const auto* file = GameToken::descriptor()->file();
    int messages = 0, nested = 0, fields = 0;
    for (int i = 0; i < file->message_type_count(); ++i, ++messages) {
        const auto* message = file->message_type(i);
        fields += message->field_count();
        for (int k = 0; k < message->nested_type_count(); ++k, ++nested) fields += message->nested_type(k)->field_count();
        // Top-level messages must number their fields 1, 2, 3 without gaps, in order of
        // declaration; nested ones are only counted.
        for (int k = 0; k < message->field_count(); ++k) EXPECT_EQ(message->field(k)->number(), k + 1) << message->name();
    }
    // The totals and the name at index 200 catch a message or field that was added, dropped or
    // moved.
    EXPECT_EQ(messages, 235);
    EXPECT_EQ(nested, 8);
    EXPECT_EQ(fields, 856);
    EXPECT_EQ(file->message_type(200)->name(), "SpawnSetActorAIPointNotifyMsg");

    GameInfo info;
    info.set_randseed(-1);
    // As a plain varint, -1 is extended to 64 bits and takes ten bytes; a tag of two bytes makes
    // it 12.
    EXPECT_EQ(info.SerializeAsString().size(), 12u);
    GameEntryInfo entry;
    entry.add_subactorinfos();
    // 0x8A 0x01 is the varint 138, or 17 * 8 + 2: field 17, length-delimited. The zero is the
    // length of the empty entry.
    EXPECT_EQ(entry.SerializeAsString(), std::string("\x8A\x01\x00", 3));
    ChessChangePickMsg picks;
    for (int i = 1; i <= 3; ++i) picks.add_picks(i);
    // After a one-byte tag comes the length 12, three values of four bytes each, then the first
    // value, 1, with its low byte first. So the list is packed and of fixed width.
    EXPECT_EQ(picks.SerializeAsString().substr(1, 5), std::string("\x0C\x01\x00\x00\x00", 5));
}

TEST(NetworkClient, TalksToAServerInMessages) {
    engine::SocketServer server(0, {.opened = {}, .closed = {}, .event = [](const auto& peer, const SocketPacket& packet) {
        ::Arena::Protocol::LobbyLoginMsg sent;
        const bool isRead = sent.ParseFromString(*PacketHelper::GetData(packet));
        // Sent ahead of the acknowledgement, so the notices have been counted by the time a login
        // sees its code.
        peer->Emit("104", {SocketArg::Bytes("")});
        peer->Acknowledge(packet.id, {SocketArg::Int(isRead ? 0 : 2)});
    }});
    std::atomic<int> connected{0}, disconnected{0}, notices{0}, code{-1};
    const auto wait = [](const std::atomic<int>& value, int wanted) {
        for (int i = 0; i < 2000 && value != wanted; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return value == wanted;
    };
    NetworkClient client;
    client.Open("127.0.0.1", server.Port(), [&] { ++connected; }, [&] { ++disconnected; }, {});
    ASSERT_TRUE(wait(connected, 1));
    EXPECT_TRUE(client.IsConnected());

    // Kept in a variable because Off() has to be given the callback that On() got.
    const INetworkClientImpl::PacketCallback count = [&](const SocketPacket&) { ++notices; };
    client.On("104", count);
    client.On("104", [&](const SocketPacket&) { ++notices; });
    const auto login = [&] {
        // Reset first, or the 0 from the earlier login would pass for the answer to this one.
        code = -1;
        client.EmitAck("100", [&](const SocketPacket& packet) { code = int(PacketHelper::GetResultCode(&packet)); },
                       {SocketArg::Bytes(::Arena::Protocol::LobbyLoginMsg().SerializeAsString())});
        return wait(code, 0);
    };
    EXPECT_TRUE(login());
    EXPECT_EQ(notices, 2);
    client.Off("104", count);
    EXPECT_TRUE(login());
    // The first login raised the count by two, the second by one, as only one listener is left.
    EXPECT_EQ(notices, 3);

    client.Disconnect();
    client.Disconnect();
    EXPECT_EQ(disconnected, 1);
    EXPECT_EQ(client.Uri(), "");

    bool isOpen = false;
    // This address needs no server: the flag is checked straight after the call, so the callback
    // must have run within Open().
    client.Open("vr", 0, [&] { isOpen = true; }, {}, {});
    EXPECT_TRUE(isOpen && client.IsVirtual());
}

}  // namespace
}  // namespace game
