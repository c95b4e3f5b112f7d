/*
 * Tests the HTTP client and server against each other over loopback, and plain sockets against the
 * server where a client has to misbehave. A handler given to the server decides each answer and
 * may order a fault, such as a body that stops halfway. SendHttp returns a transfer that goes on
 * by itself, so the tests wait for it before they judge its failure, status and body. Short time
 * limits on one side decide which side gives up first, and with it the expected failure.
 */
#include "engine/net/Http.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ostream>
#include <thread>

#include "engine/base/Log.h"
#include "engine/net/HttpServer.h"

namespace engine {
namespace {

// There is no limit here: the wait ends when the transfer succeeds, fails or runs into its own
// timeouts.
void Wait(const HttpTransfer& transfer) {
    while (!transfer.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

std::shared_ptr<HttpTransfer> Post(int port, const std::string& path, const std::string& body, float read = 5) {
    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = "http://127.0.0.1:" + std::to_string(port) + path;
    request.body = body;
    request.readTimeout = read;
    auto transfer = SendHttp(std::move(request));
    Wait(*transfer);
    return transfer;
}

TEST(HttpTest, CarriesAnyBytesThereAndBackOverOneConnection) {
    HttpServer server(0, [](const HttpCall& call) {
        HttpAnswer answer;
        answer.status = call.path == "/lost" ? 404 : 200;
        answer.body = call.method + std::string(1, '\0') + call.body;
        return answer;
    });
    const std::string big(300000, 'x');
    // The length of 5 is needed because the text would otherwise end before its zero byte. With an
    // empty body the same 5 bytes are all of the answer, as checked below.
    EXPECT_EQ(Post(server.Port(), "/a", big)->Body(), std::string("POST\0", 5) + big);
    const auto lost = Post(server.Port(), "/lost", "");
    EXPECT_EQ(lost->Status(), 404);
    EXPECT_EQ(lost->Failure(), HttpFailure::None) << "an answer is an answer, and its body can be read";
    EXPECT_EQ(lost->Length(), 5);
    // Names of headers are found in any case. The handler set no type, so this is the answer's
    // default.
    EXPECT_EQ(lost->Header("content-TYPE"), "application/json");
}

struct FaultCase {
    HttpFault fault;
    HttpFailure failure;
    int status;
    // Lets a failed case be printed by its fault rather than as raw bytes.
    friend std::ostream& operator<<(std::ostream& out, const FaultCase& c) { return out << "fault " << int(c.fault); }
};
class HttpFaultTest : public testing::TestWithParam<FaultCase> {};

TEST_P(HttpFaultTest, NoHalfAnswerPassesForAWholeOne) {
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{200, "0123456789", "text/plain", {}, GetParam().fault}; });
    // The short limit is for the stalling case, which would otherwise take the usual 5 s.
    const auto transfer = Post(server.Port(), "/", "", 0.2f);
    EXPECT_EQ(transfer->Failure(), GetParam().failure) << transfer->Error();
    EXPECT_EQ(transfer->Status(), GetParam().status);
    EXPECT_EQ(transfer->Error().empty(), GetParam().failure == HttpFailure::None);
}
// The status is 0 only where no head arrived. A body without a length ends with the connection and
// counts as whole, while one that falls short of its announced length does not.
INSTANTIATE_TEST_SUITE_P(All, HttpFaultTest,
                         testing::Values(FaultCase{HttpFault::None, HttpFailure::None, 200},
                                         FaultCase{HttpFault::NoLength, HttpFailure::None, 200},
                                         FaultCase{HttpFault::Chunked, HttpFailure::None, 200},
                                         FaultCase{HttpFault::LoseAnswer, HttpFailure::Broken, 0},
                                         FaultCase{HttpFault::StallBody, HttpFailure::TimedOut, 200},
                                         FaultCase{HttpFault::CloseInBody, HttpFailure::ShortBody, 200},
                                         FaultCase{HttpFault::WrongLength, HttpFailure::ShortBody, 200}));

TEST(HttpTest, SaysWhyNoAnswerCame) {
    // Nothing is expected to listen on port 1.
    EXPECT_EQ(Post(1, "/", "")->Failure(), HttpFailure::NoConnection);

    HttpRequest nowhere;
    // Names under .invalid are reserved and never resolve.
    nowhere.url = "http://no-such-host.invalid/";
    const auto unknown = SendHttp(std::move(nowhere));
    Wait(*unknown);
    EXPECT_EQ(unknown->Failure(), HttpFailure::UnknownHost);

    HttpRequest file;
    // Only the scheme is wrong here. The empty body shows that nothing of the file was handed
    // over.
    file.url = "file:///etc/hostname";
    const auto transfer = SendHttp(std::move(file));
    Wait(*transfer);
    EXPECT_EQ(transfer->Failure(), HttpFailure::BadRequest);
    EXPECT_EQ(transfer->Body(), "");
}

/// Keeps what it was given, and refuses what it was told to.
struct Collector : HttpReceiver {
    std::string body;
    size_t longest = 0;
    String from;
    bool refuse = false, ended = false;
    bool OnHead(const HttpTransfer& transfer) override {
        from = transfer.FinalUrl();
        // False turns the body down before any of it is delivered, and the transfer ends as
        // refused.
        return !refuse;
    }
    bool OnBody(std::string_view bytes) override {
        longest = std::max(longest, bytes.size());
        body += bytes;
        return true;
    }
    // The end must be told before the transfer counts as done. Whoever has waited for it can then
    // read these fields without a lock.
    void OnEnd(const HttpTransfer& transfer) override { ended = !transfer.IsDone(); }
};

TEST(HttpTest, AReceiverTakesTheBodyInPiecesFromWhereverItWasMoved) {
    const std::string big(1000000, 'x');
    HttpServer server(0, [&](const HttpCall& call) {
        // The moved answer has a body of its own, which must not reach the receiver.
        if (call.path == "/old") return HttpAnswer{302, "gone", "text/plain", {{"Location", "/new"}}};
        return HttpAnswer{200, big};
    });
    const String root = "http://127.0.0.1:" + std::to_string(server.Port());
    const auto get = [&](bool refuse) {
        auto receiver = std::make_shared<Collector>();
        receiver->refuse = refuse;
        HttpRequest request;
        request.url = root + "/old";
        request.followRedirects = true;
        request.receiver = receiver;
        const auto transfer = SendHttp(std::move(request));
        Wait(*transfer);
        EXPECT_EQ(transfer->Failure(), refuse ? HttpFailure::Refused : HttpFailure::None);
        // Also when refused, since the head of the final answer had come by then.
        EXPECT_EQ(transfer->Status(), 200);
        // With a receiver the transfer keeps no copy of the body.
        EXPECT_EQ(transfer->Body(), "");
        return receiver;
    };
    const auto taken = get(false);
    EXPECT_EQ(taken->body, big) << "and nothing of the first answer";
    // A million bytes therefore come in at least 16 pieces.
    EXPECT_LE(taken->longest, 65536u);
    EXPECT_EQ(taken->from, root + "/new");
    EXPECT_TRUE(taken->ended);
    EXPECT_EQ(get(true)->body, "");
}

TEST(HttpTest, ABodyMayTakeLongButNotStandStill) {
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{200, "0123456789", "", {}, HttpFault::StallBody}; });
    HttpRequest request;
    request.url = "http://127.0.0.1:" + std::to_string(server.Port());
    // With no limit on the whole, only the idle limit can end this transfer.
    request.readTimeout = INFINITY;
    request.idleTimeout = 0.1f;
    const auto transfer = SendHttp(std::move(request));
    Wait(*transfer);
    EXPECT_EQ(transfer->Failure(), HttpFailure::TimedOut);
    // The stalled body stops after 5 of its 10 bytes.
    EXPECT_EQ(transfer->Received(), 5);
}

/// A plain connection, on which nothing has been said yet.
int ConnectTo(const HttpServer& server) {
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(server.Port())), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    EXPECT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    return line;
}

TEST(HttpTest, TheServerPartsWithWhoeverStaysSilent) {
    // The server gives up after 50 ms, long before the client's 5 s, so the client sees a body cut
    // short and not a timeout.
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{200, "0123456789", "", {}, HttpFault::StallBody}; }, {.patienceMs = 50});
    EXPECT_EQ(Post(server.Port(), "/", "")->Failure(), HttpFailure::ShortBody);
}

TEST(HttpTest, WhoeverNeverAsksMakesWayForOthers) {
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{}; }, {.patienceMs = 50});
    // A letter every 5 ms would forever renew a limit that starts anew with each byte, so the
    // patience must cover the whole call. The loop ends only when the server has closed the line;
    // MSG_NOSIGNAL turns that into a failed send instead of a signal that ends the process.
    const int line = ConnectTo(server);
    while (send(line, "x", 1, MSG_NOSIGNAL) == 1) std::this_thread::sleep_for(std::chrono::milliseconds(5));  // a letter now and then
    close(line);
}

TEST(HttpTest, ACallThatIsTooLargeEndsWithItsConnection) {
    HttpServer server(0, [](const HttpCall& call) { return HttpAnswer{200, std::to_string(call.body.size())}; }, {.body = 1000});
    const LogCapture log;
    // One byte over the limit gets no answer at all, hence status 0. Exactly 1000 bytes still
    // pass, on a server that goes on serving.
    EXPECT_EQ(Post(server.Port(), "/", std::string(1001, 'x'))->Status(), 0);
    EXPECT_TRUE(log.Has("1001 bytes")) << log.Text();
    EXPECT_EQ(Post(server.Port(), "/", std::string(1000, 'x'))->Body(), "1000");
}

TEST(HttpTest, TheServerEndsThoughSomebodyTakesNoAnswer) {
    // The handler sets this on a thread of the server. It is declared first so that it outlives
    // the server.
    std::atomic<bool> isAsked = false;
    auto server = std::make_unique<HttpServer>(0, [&](const HttpCall&) {
        isAsked = true;
        // 64 MiB are more than the socket buffers are expected to take, so the server is stuck in
        // sending while the other end never reads.
        return HttpAnswer{200, std::string(64 << 20, 'x')};
    });
    const int deaf = ConnectTo(*server);
    ASSERT_GT(send(deaf, "GET / HTTP/1.1\r\n\r\n", 18, 0), 0);
    while (!isAsked) std::this_thread::yield();
    const auto begin = std::chrono::steady_clock::now();
    // The destructor has to break off the send under way instead of waiting for its patience to
    // run out.
    server = nullptr;
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(30)) << "its patience is a minute";
    close(deaf);
}

TEST(HttpTest, AbortEndsAWaitingTransferSoon) {
    HttpServer server(0, [](const HttpCall&) { return HttpAnswer{200, "0123456789", "", {}, HttpFault::StallBody}; });
    HttpRequest request;
    request.url = "http://127.0.0.1:" + std::to_string(server.Port());
    const auto transfer = SendHttp(std::move(request));
    while (transfer->Received() < 5) std::this_thread::yield();
    // Half of the body has arrived by now, so the abort meets a transfer that is waiting for the
    // rest.
    transfer->Abort();
    Wait(*transfer);
    EXPECT_EQ(transfer->Failure(), HttpFailure::Aborted);
}

}  // namespace
}  // namespace engine
