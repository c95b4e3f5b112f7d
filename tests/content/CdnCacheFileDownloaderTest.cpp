/*
 * Checks how downloads use the copies on disk and in memory, against the fixture's server, which
 * answers from `files` and notes requests in `asked` and `order`. Get and SetConfirmed work on the
 * same address, so a test can age a copy on disk and then count the requests that the next Get
 * needs. Pictures go through a cache of their own, and the last test breaks off a download on its
 * way.
 */
#include "content/CdnCacheFileDownloader.h"

#include "core/TimeUtil.h"
#include "engine/base/Pixels.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

class CdnCacheTest : public ContentFixture {
protected:
    static std::string Png(int size) {
        const std::vector<uint8_t> bytes = EncodePng(Pixels(size, size));
        return {bytes.begin(), bytes.end()};
    }
    /// The file's content, or the failure's kind.
    std::string Get(const std::string& path) {
        std::string bytes;
        const std::string error = Report([&](auto callback) {
            CdnCacheFileDownloader::DownloadBytes(Url(path), [&bytes, callback](const Exception& exception, const std::string& b) {
                // Kept before the callback passes the result on, so the bytes are there when
                // Report returns.
                bytes = b;
                callback(exception);
            });
        });
        // "WebException: Data corrupted." becomes "WebException"; without a colon the whole text
        // stays.
        return error.empty() ? bytes : error.substr(0, error.find(':'));
    }
    // Writes the note beside the copy: the time of confirmation in milliseconds, then the ETag. 9
    // minutes ago is 540,000 less than now, and a negative number lies in the future.
    void SetConfirmed(const std::string& path, int64_t minutesAgo, const std::string& etag) {
        WriteFileAtomically(CdnCacheFileDownloader::CachePath(Url(path)) + ".meta",
                            std::to_string(TimeUtil::GetCurrentClientTick() - minutesAgo * 60000) + "\n" + etag + "\n");
    }
};

TEST_F(CdnCacheTest, ACopyIsGivenForTenMinutesThenWhileTheServerKnowsIt) {
    files["/images/a.txt"] = {200, "one", "", {{"ETag", "\"1\""}}};
    EXPECT_EQ(Get("/images/a.txt?v=1"), "one");
    // The query doesn't count for the copy: the file fetched with ?v=1 serves this call too, with
    // one request for both.
    EXPECT_EQ(Get("/images/a.txt"), "one");
    EXPECT_EQ(order.size(), 1u);

    struct {
        int64_t minutesAgo;
        const char* etag;
        int heads, gets;
    } cases[] = {
        {9, "\"1\"", 0, 0},  {11, "\"1\"", 1, 0}, {-5, "\"1\"", 1, 0},  // the clock was set back
        {11, "\"0\"", 1, 1}, {1, "", 0, 1},                             // a copy that can't be told from another one
    };
    // With the ETag that the server knows, an old copy costs one HEAD. With another one a GET
    // follows, and with none the GET comes at once, though the copy is just a minute old. The
    // second Get shows that either way renews the confirmation.
    for (const auto& c : cases) {
        SetConfirmed("/images/a.txt", c.minutesAgo, c.etag);
        asked.clear();
        EXPECT_EQ(Get("/images/a.txt"), "one");
        EXPECT_EQ(Asked("HEAD /images/a.txt"), c.heads) << c.minutesAgo << c.etag;
        EXPECT_EQ(Asked("GET /images/a.txt"), c.gets) << c.minutesAgo << c.etag;
        asked.clear();
        EXPECT_EQ(Get("/images/a.txt"), "one") << "confirmed just now";
        EXPECT_TRUE(asked.empty());
    }
    EXPECT_EQ(Get("/images/none.txt"), "WebException");
    EXPECT_EQ(Get("/../../a.txt"), "invalid_argument");
}

TEST_F(CdnCacheTest, PicturesThatCantBeReadAreFetchedSixTimesInAll) {
    files["/good.png"] = {200, Png(16)};
    files["/sign.png"] = {200, Png(8)};
    files["/bad.png"] = {200, "no picture"};
    // Unlike Get, this gives back the whole message, and the picture's width when all went well. A
    // missing picture counts as width 0.
    const auto get = [this](const std::string& path) {
        int width = 0;
        const std::string error = Report([&](auto callback) {
            CdnTextureMemoryCacher::Instance().DownloadTexture(Url(path),
                                                               [&width, callback](const Exception& e, const Ptr<const Pixels>& p) {
                width = p ? p->width : 0;
                callback(e);
            });
        });
        return error.empty() ? std::to_string(width) : error;
    };
    EXPECT_EQ(get("/good.png"), "16");
    // `order` goes on counting through the test, so the number is noted here. The picture is in
    // memory by now: the callback has come without a frame in between, and no request is added.
    const size_t before = order.size();
    bool told = false;
    CdnTextureMemoryCacher::Instance().DownloadTexture(Url("/good.png"), [&](const Exception&, const auto&) { told = true; })->Abort();
    EXPECT_TRUE(told) << "inside the call";
    EXPECT_EQ(order.size(), before);
    // The first is a whole PNG of 8 by 8, yet it is refused just like bytes that are no picture.
    // Each is asked for once and then five times more.
    for (const char* path : {"/sign.png", "/bad.png"}) {
        EXPECT_EQ(get(path), "WebException: Data corrupted.");
        EXPECT_EQ(Asked(std::string("GET ") + path), 6);
    }
}

TEST_F(CdnCacheTest, WhoGivesUpHearsNothing) {
    files["/slow"] = {200, "0123456789", "", {}, HttpFault::StallBody};
    bool told = false;
    const auto handler = CdnCacheFileDownloader::DownloadBytes(Url("/slow"), [&](const Exception&, const std::string&) { told = true; });
    // Waits until the request has reached the server, so that the download is broken off midway
    // and not before it began.
    EXPECT_TRUE(FramesUntil([&] { return Asked("GET /slow") == 1; }));
    handler->AbortWithoutCallback();
    // Gives a late callback the time to show itself.
    Frames(5);
    EXPECT_FALSE(told);
}

}  // namespace
}  // namespace game
