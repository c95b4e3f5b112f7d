/*
 * Checks downloads over HTTP against a local server that can spoil its answers: what is accepted,
 * how two callers share one request, and what is tried again. Single downloads are awaited by
 * blocking the thread, as they go on without frames. The retry handlers run as coroutines and are
 * driven by frames instead, since their pauses pass in the game's time. Errors are compared as
 * type and text in both cases, with an empty string for success.
 */
#include "content/HttpFileDownloader.h"

#include "content/FileExceptionHandler.h"
#include "content/WebExceptionHandler.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

// Each path stands for one kind of answer. The base class lets faults show a thousand times, so
// they last for a whole test unless it sets `faults` to 0.
class HttpFileDownloaderTest : public ContentFixture {
protected:
    HttpFileDownloaderTest() {
        files["/a"] = {200, "0123456789"};
        files["/empty"] = {200, ""};
        files["/nolength"] = {200, "0123456789", "", {}, HttpFault::NoLength};
        files["/chunked"] = {200, "0123456789", "", {}, HttpFault::Chunked};
        // The server closes the line halfway: 500 of the 1000 bytes arrive, which is where the
        // "500 != 1,000" below comes from.
        files["/short"] = {200, std::string(1000, 'x'), "", {}, HttpFault::CloseInBody};
        files["/lost"] = {200, "0123456789", "", {}, HttpFault::LoseAnswer};
        files["/stall"] = {200, "0123456789", "", {}, HttpFault::StallBody};
        files["/moved"] = {302, "", "", {{"Location", "/a"}}};
        // This path and its target differ only in case. The server's map tells them apart, but the
        // downloader must take them for the same place.
        files["/sameplace"] = {302, "", "", {{"Location", "/SamePlace"}}};
        files["/SamePlace"] = {200, "0123456789"};
    }
    // Blocks without running frames, so it suits only work that goes on in other threads; a
    // coroutine would never end here.
    static std::string Wait(const Ptr<IDownloadResult>& result) {
        while (!result->IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const Exception& e = result->GetException();
        return e ? e.TypeName() + ": " + e.Message() : std::string();
    }
};

TEST_F(HttpFileDownloaderTest, OnlyAWholeFileFromTheAskedPlaceReplacesTheOldOne) {
    const String file = home.string() + "/below/kept.png";
    std::filesystem::create_directories(home / "below");
    struct {
        const char* path;
        // 0 asks for no certain length. The ten bytes of "/a" are refused when 11 are required and
        // accepted when 10 are.
        int64_t required;
        std::string error;
    } cases[] = {
        {"/absent", 0, "WebException: The remote server returned an error: (404) NotFound"},
        {"/empty", 0, "WebException: Content-Length is zero"},
        {"/nolength", 0, "WebException: Content-Length is zero"},
        {"/chunked", 0, "WebException: Content-Length is zero"},
        {"/a", 11, "WebException: Content-Length is different from required length"},
        {"/short", 0, "HttpFileDownloaderDifferentContentLengthException: 500 != 1,000"},
        {"/moved", 0, "HttpFileDownloaderRedirectException: " + Url("/a")},
        {"/a", 10, ""},
        {"/sameplace", 0, ""},
    };
    for (const auto& c : cases) {
        // Written anew for each case, so a failure must leave "old" in place and a success must
        // replace it.
        WriteFileAtomically(file, "old");
        EXPECT_EQ(Wait(HttpFileDownloader::DownloadToFile(Url(c.path), file, c.required)), c.error) << c.path;
        EXPECT_EQ(ReadFile(file), c.error.empty() ? "0123456789" : "old") << c.path;
        // A download into memory has to give the same verdict as one into a file.
        const auto memory = HttpFileDownloader::DownloadToBuffer(Url(c.path), c.required);
        EXPECT_EQ(Wait(memory), c.error) << c.path;
        if (c.error.empty()) EXPECT_EQ(memory->Bytes(), "0123456789");
    }
}

TEST_F(HttpFileDownloaderTest, TwoWhoWantOneFileShareItsDownloadAndOneMayLeave) {
    // The body stops partway, so both downloads stay open for as long as the test needs them.
    files["/big"] = {200, std::string(1000, 'x'), "", {}, HttpFault::StallBody};
    const String file = home.string() + "/big";
    const auto first = HttpFileDownloader::DownloadToFile(Url("/big"), file, 0);
    // The same address and the same file: this joins the running download, and the server sees a
    // single GET.
    const auto second = HttpFileDownloader::DownloadToFile(Url("/big"), file, 0);
    while (second->DownloadedLength() < 500) std::this_thread::yield();
    // Leaving ends only the caller's own share; the other one's result must still be running.
    first->Abort();
    EXPECT_EQ(Wait(first), "HttpFileDownloaderAbortException: Aborted");
    EXPECT_FALSE(second->IsDone());
    second->Abort();
    EXPECT_EQ(Wait(second), "HttpFileDownloaderAbortException: Aborted");
    EXPECT_EQ(Asked("GET /big"), 1);

    // From here on the server sends the body whole, so a new download can succeed where the
    // aborted one was.
    faults = 0;
    EXPECT_EQ(Wait(HttpFileDownloader::DownloadToFile(Url("/big"), file, 0)), "") << "nothing of the aborted one is in the way";
    EXPECT_EQ(ReadFile(file), std::string(1000, 'x'));
}

TEST_F(HttpFileDownloaderTest, SignInPagesOfPublicNetworksPassForNothing) {
    // Case, scheme and query make no difference, another file does. An address on another host
    // passes if its path holds the whole asked one, as a mirror's may, but not if it looks like a
    // login page.
    struct {
        const char *first, *last;
        bool same;
    } cases[] = {
        {"http://cdn.net/a/b.zip", "http://CDN.net/A/b.zip", true},
        {"http://cdn.net/a/b.zip", "https://cdn.net/a/b.zip?x=1", true},
        {"http://cdn.net/a/b.zip", "http://cdn.net/a/c.zip", false},
        {"http://cdn.net/a/b.zip", "http://hotel.com/Login?to=http://cdn.net/a/b.zip", false},
        {"http://cdn.net/a/b.zip", "http://mirror.com/of/http://cdn.net/a/b.zip", true},
        {"http://cdn.net/a/b.zip", "http://hotel.com/login/http://cdn.net/a/b.zip", false},
    };
    for (const auto& c : cases) EXPECT_EQ(HttpFileDownloader::IsSamePlace(c.first, c.last), c.same) << c.last;
}

TEST_F(HttpFileDownloaderTest, WhatFailsOnItsWayIsTriedSixTimesAndWhatCantChangeOnlyOnce) {
    const auto fetch = [this](const std::string& path) {
        return Report([&](auto callback) {
            // A static function and a value: both outlive the first wait.
            static constexpr auto run = [](String address) -> Routine {
                // The handler gets a function, not a result, because each try needs a download of
                // its own.
                const auto web = WebExceptionHandler::InCoroutine([address] { return HttpFileDownloader::DownloadToBuffer(address, 0); });
                co_await web->Run();
            };
            StartAndReport(run(Url(path)), callback);
        });
    };
    EXPECT_EQ(fetch("/absent"), "WebException: The remote server returned an error: (404) NotFound");
    // Even a 404 may pass, so it gets all six tries; a redirect to another place is final after
    // the first.
    EXPECT_EQ(Asked("GET /absent"), 6);
    EXPECT_TRUE(fetch("/moved").starts_with("HttpFileDownloaderRedirectException"));
    EXPECT_EQ(Asked("GET /moved"), 1);
    using Status = WebException::Status;
    // A timeout is worth another try, but a name that can't be resolved and an abort by the caller
    // are not.
    EXPECT_FALSE(WebExceptionHandler::ShouldRetryWithException(WebException(Status::NameResolutionFailure, "")));
    EXPECT_TRUE(WebExceptionHandler::ShouldRetryWithException(WebException(Status::Timeout, "")));
    EXPECT_FALSE(WebExceptionHandler::ShouldRetryWithException(HttpFileDownloaderAbortException()));
}

TEST_F(HttpFileDownloaderTest, FileWorkIsRepeatedWhenItsFailureMayPass) {
    const auto error = [](std::errc code) { return std::system_error(std::make_error_code(code)); };
    struct {
        // `retry` tells whether another try may help, `full` whether the disk is full. A full disk
        // isn't tried again, and an empty exception is neither.
        Exception exception;
        bool retry, full;
    } cases[] = {
        {error(std::errc::no_such_file_or_directory), true, false},
        {error(std::errc::permission_denied), true, false},
        {error(std::errc::no_space_on_device), false, true},
        {HttpFileDownloaderDifferentFileLengthException(1, 2), true, false},
        {std::runtime_error("damaged"), false, false},
        {{}, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(FileExceptionHandler::ShouldRetryWithException(c.exception), c.retry) << c.exception.Message();
        EXPECT_EQ(FileExceptionHandler::IsDiskFullException(c.exception), c.full) << c.exception.Message();
    }

    // Shared, so the coroutine's copy and the test count in the same place.
    const auto attempts = std::make_shared<int>(0);
    const auto failing = [&](int times) {
        *attempts = 0;
        return Report([&](auto callback) {
            StartAndReport(FileExceptionHandler::InCoroutine([=] {
                // The old count is compared: with `times` 5, calls 0 to 4 throw and the sixth
                // succeeds.
                if ((*attempts)++ < times) throw error(std::errc::no_such_file_or_directory);
            }),
                           callback);
        });
    };
    // The world's clock, not the machine's: frames of a tenth of a second run much faster than
    // real time.
    const double begun = app.GetWorld().Clock().time;
    EXPECT_EQ(failing(5), "");
    EXPECT_EQ(*attempts, 6);
    // Six attempts have five pauses between them, so each is about a second; the slack is six
    // frames.
    EXPECT_NEAR(app.GetWorld().Clock().time - begun, 5, 0.6);
    // With six failures the last attempt fails too, and its error is reported instead of a seventh
    // try.
    EXPECT_NE(failing(6), "");
    EXPECT_EQ(*attempts, 6);
}

}  // namespace
}  // namespace game
