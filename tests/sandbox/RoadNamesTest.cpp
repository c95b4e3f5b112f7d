/*
 * Checks that road names are put into Korean in JSON, in chat lines and in serialized messages,
 * while everything around them stays as it was. The functions are called directly, without a
 * server.
 */
#include "sandbox/RoadNames.h"

#include <gtest/gtest.h>

#include "arena/net/Messages.h"
#include "sandbox/chat/ChatRooms.h"

namespace game {
namespace {

TEST(RoadNames, KoreanReadersHearThemInWhateverGoesOut) {
    // A name counts as a whole value or up to its first #. Free text under msg stays, but JSON
    // packed into msg as text is opened, and there name changes while desc does not.
    const struct {
        const char *sent, *told;
    } answers[] = {
        {R"({"name":"Paper Kites","level":3})", R"({"name":"종이 연","level":3})"},
        {R"(["Paper Kites#31","Nine Spoons#1001#fr#4#0"])", R"(["종이 연#31","아홉 숟가락#1001#fr#4#0"])"},
        {R"({"msg":"Paper Kites are \"Paper Kites\"","name":"Anna"})", R"({"msg":"Paper Kites are \"Paper Kites\"","name":"Anna"})"},
        {R"({"msg":"{\"name\":\"Paper Kites\",\"desc\":\"are \\\"Paper Kites\\\"\"}"})",
         R"({"msg":"{\"name\":\"종이 연\",\"desc\":\"are \\\"Paper Kites\\\"\"}"})"},
        {"", ""},
    };
    for (const auto& answer : answers) EXPECT_EQ(RoadNames::JsonInKorean(answer.sent), answer.told);

    ChatLine line;
    line.nick = "Paper Kites#31";
    EXPECT_EQ(line.Payload(true), RoadNames::JsonInKorean(line.Payload(false)));
    // Guards the comparison above, which would also hold if neither side changed anything.
    EXPECT_NE(line.Payload(true).find("종이 연#31"), std::string::npos) << "also where it travels as a text within another one";

    Arena::Protocol::GameInfo room;
    room.set_id("5f00000000000000000000aa");
    room.set_type(-5);
    room.set_creatorname("Wooden Gloves");
    for (const char* name : {"Wooden Gloves", "Anna Kites"}) room.add_entries()->set_teamname(name);
    Arena::Protocol::GameInfo heard;
    ASSERT_TRUE(heard.ParseFromString(RoadNames::MessageInKorean(room.SerializeAsString())));
    EXPECT_EQ(heard.creatorname(), "나무 장갑");
    EXPECT_EQ(heard.entries(0).teamname(), "나무 장갑");
    // Makes the expected message by changing just the two names, so that comparing the bytes
    // covers id, type and the other entry.
    room.set_creatorname(heard.creatorname());
    room.mutable_entries(0)->set_teamname(heard.creatorname());
    EXPECT_EQ(heard.SerializeAsString(), room.SerializeAsString());  // all else stays

    // What may be read as a message and is none: its first number is written longer than it need be.
    const std::string blob("\x8a\x00\x01x", 4), field = "\x0a\x04" + blob;
    // The blob must keep its four bytes; written anew as a message it would shrink to three. The
    // name's length goes from 11 to 10, as the Korean one takes 3 + 3 + 1 + 3 bytes in UTF-8.
    EXPECT_EQ(RoadNames::MessageInKorean(field + "\x12\x0bPaper Kites"), field + "\x12\x0a종이 연");
}

}  // namespace
}  // namespace game
