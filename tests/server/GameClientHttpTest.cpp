/*
 * Runs GameClientHttp against a real server on the loopback address and checks what its two types
 * make of redirects, error codes, odd framing and broken bodies. The path in an AnswerCase picks
 * the branch of the handler, so a new kind of answer needs both a branch and a row. A path without
 * a branch gets the plain "good". The last test ends a transfer from outside while its body has
 * stalled.
 */
#include "server/GameClientHttp.h"

#include <gtest/gtest.h>

#include <chrono>
#include <ostream>
#include <thread>

#include "engine/net/HttpServer.h"

namespace game {
namespace {

using Type = GameClientHttpModuleType;

// Has no limit of its own: a transfer that never gets done hangs the test.
void Wait(const IGameClientHttpResult& transfer) {
    while (!transfer.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

struct AnswerCase {
    const char* path;
    Type type;
    int status;
    const char* error;  // how it begins; empty: a good answer
    // Compared only where error is empty, so rows that expect an error leave it empty too.
    const char* body;
    friend std::ostream& operator<<(std::ostream& out, const AnswerCase& c) {
        return out << c.path << (c.type == Type::Plugin ? " Plugin" : " WebRequest");
    }
};
class GameClientHttpTest : public testing::TestWithParam<AnswerCase> {};

TEST_P(GameClientHttpTest, TheTwoWaysDifferInWhatTheyTakeForAnAnswer) {
    const AnswerCase& c = GetParam();
    // Port 0 lets the system choose a free port, which the URL below takes from Port().
    HttpServer server(0, [](const HttpCall& call) -> HttpAnswer {
        // The target has no branch here and gets "good", so a type that follows it ends with 200
        // and one that doesn't keeps the 302.
        if (call.path == "/moved") return {302, "", "", {{"Location", "/good"}}};
        if (call.path == "/absent") return {404, "none"};
        if (call.path == "/accepted") return {202, "later"};
        // Eleven bytes against the limit of 10 given to the transfer below; the ten digits of the
        // other branches just fit.
        if (call.path == "/long") return {200, "0123456789+"};
        if (call.path == "/endless") return {200, "0123456789+", "", {}, HttpFault::Chunked};
        if (call.path == "/chunked") return {200, "0123456789", "", {}, HttpFault::Chunked};
        if (call.path == "/nolength") return {200, "0123456789", "", {}, HttpFault::NoLength};
        if (call.path == "/short") return {200, "0123456789", "", {}, HttpFault::CloseInBody};
        if (call.path == "/stall") return {200, "0123456789", "", {}, HttpFault::StallBody};
        if (call.path == "/lost") return {200, "0123456789", "", {}, HttpFault::LoseAnswer};
        return {200, "good"};
    });
    GameClientHttp transfer(c.type, "http://127.0.0.1:" + std::to_string(server.Port()) + c.path, "{}", 2, 0.2f, 10);
    Wait(transfer);
    EXPECT_EQ(transfer.StatusCode(), c.status);
    EXPECT_TRUE(transfer.Error().starts_with(c.error)) << transfer.Error();
    // Every text starts with an empty one, so the line above proves nothing for good rows. This
    // one demands an error exactly when the row names one.
    EXPECT_EQ(transfer.Error().empty(), *c.error == '\0') << transfer.Error();
    if (!*c.error) EXPECT_EQ(transfer.Body(), c.body);
}
// Rows with "T" pin down just the first letter of the message, which is enough to tell it from no
// error.
INSTANTIATE_TEST_SUITE_P(All, GameClientHttpTest,
                         testing::Values(AnswerCase{"/good", Type::Plugin, 200, "", "good"},                                      //
                                         AnswerCase{"/good", Type::WebRequest, 200, "", "good"},                                  //
                                         AnswerCase{"/moved", Type::Plugin, 200, "", "good"},                                     //
                                         AnswerCase{"/moved", Type::WebRequest, 302, "The server sent us elsewhere: /good", ""},  //
                                         AnswerCase{"/accepted", Type::Plugin, 202, "", "later"},                                 //
                                         AnswerCase{"/accepted", Type::WebRequest, 202, "The remote server returned an error: (202)", ""},
                                         AnswerCase{"/absent", Type::Plugin, 404, "HttpError_Status(404)", ""},
                                         AnswerCase{"/absent", Type::WebRequest, 404, "The remote server returned an error: (404) NotFound",
                                                    ""},
                                         AnswerCase{"/chunked", Type::WebRequest, 200, "", "0123456789"},
                                         AnswerCase{"/nolength", Type::WebRequest, 200, "", "0123456789"},
                                         AnswerCase{"/short", Type::WebRequest, 200, "T", ""},  //
                                         AnswerCase{"/short", Type::Plugin, 200, "T", ""},      //
                                         AnswerCase{"/stall", Type::WebRequest, 200, "the answer stopped arriving", ""},
                                         AnswerCase{"/long", Type::WebRequest, 200, "the answer is longer than allowed", ""},
                                         AnswerCase{"/endless", Type::Plugin, 200, "the answer is longer than allowed", ""},
                                         AnswerCase{"/lost", Type::Plugin, 0, "HttpError_ResponseNull", ""}));

TEST(GameClientHttpTest, DisposingEndsATransferThatNobodyWaitsFor) {
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{200, "0123456789", "", {}, HttpFault::StallBody}; });
    const auto begun = std::chrono::steady_clock::now();
    GameClientHttp transfer(Type::WebRequest, "http://127.0.0.1:" + std::to_string(server.Port()), "", 60, 60, 10);
    while (transfer.Downloaded() == 0) std::this_thread::yield();
    transfer.Dispose();
    Wait(transfer);
    // Disposing twice, here of a transfer that is already done, must do no harm.
    transfer.Dispose();
    EXPECT_FALSE(transfer.Error().empty());
    // Far less than the two 60s given to the transfer, so the end has to come from Dispose and not
    // from waiting.
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(10));
}

}  // namespace
}  // namespace game
