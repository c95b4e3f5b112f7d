/*
 * Holds the definitions of all listed requests against requests.inc, which is included twice with
 * different macros: once for a table of requests and once for a list of record layouts. The first
 * test compares members and their order with what the list says. The second sends each request,
 * signed in and not, and works out its options from the address, the body, the screen blocker and
 * the callback. A changed request therefore has to be changed in the list too.
 */
#include "engine/record/Type.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/AchievementRequests.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/ChatRequests.h"
#include "server/requests/ChessRequests.h"
#include "server/requests/DuelRequests.h"
#include "server/requests/EventRewardRequests.h"
#include "server/requests/FlagPvpRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/GotchaRequests.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "server/requests/GuildWarRequests.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/InnRequests.h"
#include "server/requests/ItemRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/ManorRequests.h"
#include "server/requests/MinigameRequests.h"
#include "server/requests/MissionRequests.h"
#include "server/requests/NoticeRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/ShopRequests.h"
#include "server/requests/SkillRequests.h"
#include "server/requests/SpecialQuestRequests.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "server/requests/WorldBossRequests.h"
#include "tests/server/GameClientFixture.h"
#include "tools/content/data/StoredFiles.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

// SignedIn requests may go out in online mode only, AnyTime ones in either mode.
enum Guard { SignedIn, AnyTime };

struct RequestCase {
    const char* name;
    int32_t option;
    Guard guard;
    const char *sent, *answered;  // members in the order of the wire
    const RecordType *data, *response;
    // Writes the type of the answer to heard, which stays as it was when the callback isn't
    // called.
    void (*send)(int32_t& heard);
};

template <class R>
void Send(int32_t& heard) {
    const auto callback = [&heard](GameResponseType type, const auto&) {
        heard = int32_t(type);
        return true;
    };
    typename R::RequestData data;
    // Each R has its own counter, and it lives on between calls, so the second sending of a
    // request is above the first and isn't dropped.
    static int32_t progress = 0;  // one that isn't above the last is not worth sending
    // Compiled just for requests that have such a member; the others go out with their default
    // values.
    if constexpr (requires { data.progress; }) data.progress = ++progress;
    R::Request(std::move(data), callback);
}

// Raw bytes have no record table; null stands for them and MembersOf turns it into "bytes".
template <class Record>
constexpr const RecordType* TableOf() {
    if constexpr (std::is_same_v<Record, RawBytes>) return nullptr;
    else return &Record::Type;
}

const RequestCase requests[] = {
#define REQUEST_CASE(N, OPTION, GUARD, SENT, ANSWERED) \
    {#N,                                               \
     OPTION,                                           \
     GUARD,                                            \
     SENT,                                             \
     ANSWERED,                                         \
     TableOf<GameRequest::N::RequestData>(),           \
     TableOf<GameRequest::N::ResponseData>(),          \
     &Send<GameRequest::N>},
#define RECORD_CASE(LAYOUT)
#include "tests/server/requests.inc"
#undef REQUEST_CASE
#undef RECORD_CASE
};

// The same list again, with its request rows expanding to nothing and its record rows to their
// layout texts.
const char* const records[] = {
#define REQUEST_CASE(...)
#define RECORD_CASE(LAYOUT) LAYOUT,
#include "tests/server/requests.inc"
};

std::string MembersOf(const RecordType* type) {
    if (!type) return "bytes";
    const std::string layout = content::LayoutOf(*type);
    // Skips the name, the colon and the space after it. With nothing behind the colon, as in
    // "Name:", 4 + 2 would lie past the end of 5 characters and substr would throw, so the start
    // is held to the size.
    return layout.substr(std::min(layout.size(), layout.find(':') + 2));
}

}  // namespace

TEST(RequestsTest, HoldWhatTheServersExpect) {
    for (const RequestCase& c : requests) {
        EXPECT_EQ(MembersOf(c.data), c.sent) << c.name;
        EXPECT_EQ(MembersOf(c.response), c.answered) << c.name;
    }
    for (const std::string layout : records) {
        // The part before the colon is the name under which the record type is looked up.
        const RecordType* type = RecordType::Find(layout.substr(0, layout.find(':')));
        ASSERT_TRUE(type) << layout;
        EXPECT_EQ(content::LayoutOf(*type), layout);
    }
}

/// Sends each request and reads its option from what happens.
TEST_F(GameClientTest, EveryRequestGoesItsWayAndOnlyWhenItMay) {
    using enum GameRequestOption;
    ConnectWith([this](const Sent&, ScriptedTransfer& transfer) { transfer.body = Answer("{}"); });
    for (const RequestCase& c : requests) {
        for (const bool signedIn : {false, true}) {
            Session::Instance().IsOnlineMode = signedIn;
            sent.clear();
            int32_t heard = 0;
            c.send(heard);
            // Read before the frame that brings the answer, because the answer lifts the block.
            const bool blocks = UIBlockerManager::IsBlocked();
            Frames(1);
            ASSERT_FALSE(UIBlockerManager::IsBlocked()) << c.name;
            ASSERT_EQ(sent.size(), signedIn || c.guard == AnyTime ? 1u : 0u) << c.name;
            if (sent.empty()) continue;

            const std::string url(sent[0].url.View());
            // An address without the session part marks a request sent outside the session, whose
            // data set is plain JSON and must not be decrypted.
            const bool plain = url.find("/7/abc") == url.npos;
            const String text = plain ? sent[0].body->encodedDataSet : cipher->AESDecrypt(sent[0].body->encodedDataSet);
            const Ptr<const Json> dataSet = Json::Parse(text);
            ASSERT_TRUE(dataSet) << c.name;
            // Gathers one bit for each sign seen, so that the sum can be compared with the listed
            // options in one go.
            int32_t option = 0;
            const auto shows = [&](bool yes, GameRequestOption o) { option |= yes ? int32_t(o) : 0; };
            shows(url.starts_with("http://entry:1/"), RouteToEntryServer);
            shows(plain, NoSecurity);
            shows(sent[0].body->appInfo != nullptr, IncludeAppInfo);
            shows(sent[0].body->sysInfo != nullptr, IncludeSysInfo);
            shows((*dataSet)["header"]["useBytesResponse"].Bool(), UseBytesResponse);
            shows(!blocks, NonBlock);
            // A skippable request doesn't call its callback even when it is answered, so heard is
            // still 0.
            shows(heard == 0, Skippable);
            EXPECT_EQ(option, c.option) << c.name;
            // The one request whose path differs from its name.
            const std::string path = c.name == std::string("GetBalanceData") ? "GetBalanceDataCompiled" : c.name;
            EXPECT_EQ(url.substr(url.find('/', 7) + 1), plain ? path : path + "/7/abc");
            // A request with members must write at least one of them, even though Send leaves most
            // at their defaults.
            if (*c.sent) EXPECT_TRUE(text.View().find("\"data\":{\"") != std::string::npos) << c.name;
        }
    }
}

// The null entry has to be passed over on the way to the next one. A language that isn't listed
// falls back to the general message, and "EN" finds "en" because case doesn't count.
TEST(CheckMaintenance, NullAmongItsMessagesEndsNoClient) {
    using Maintenance = GameRequest::CheckMaintenance;
    const auto answer = FromJson<Maintenance::ResponseData>(R"({"message":"Soon","locals":[null,{"code":"en","msg":"At noon"}]})");
    EXPECT_EQ(Maintenance::GetMsg(*answer, "ko"), "Soon");
    EXPECT_EQ(Maintenance::GetMsg(*answer, "EN"), "At noon");
}

}  // namespace game
