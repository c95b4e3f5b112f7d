/*
 * Checks how GameClientEnvChecker picks a host: each address is tried with both modules, Plugin
 * and WebRequest, and the first that answers is handed to the callback. The fixture's server plays
 * the good address, port 1 the dead one, and a second server collects the logs. Logs arrive on
 * their own time, so WasTold runs frames until exactly the expected number is there.
 */
#include "server/GameClientEnvChecker.h"

#include "engine/json/Json.h"
#include "tests/content/ContentFixture.h"

namespace game {
namespace {

using Host = GameClientEnvChecker::HostConfig;

/// `server` answers; what it is told as a log is kept in `told`.
class EnvCheckerTest : public ContentFixture {
protected:
    EnvCheckerTest() { GameClientEnvChecker::LogHost = "http://127.0.0.1:" + std::to_string(log.Port()); }
    ~EnvCheckerTest() override { GameClientEnvChecker::LogHost = nullptr; }

    std::string Check(const Host& first, List<Host> others) {
        std::string result;
        GameClientEnvChecker::Check(first, std::move(others), 2, 2, [&](const Host* host, GameClientHttpModuleType module) {
            result =
                (host ? std::to_string(host->port) : "none") + (module == GameClientHttpModuleType::Plugin ? " Plugin" : " WebRequest");
        });
        EXPECT_TRUE(FramesUntil([&] { return !result.empty(); }));
        return result;
    }
    /// Module, address, error's beginning and status of the logs, which come in any order.
    bool WasTold(size_t count, const std::string& part) {
        return FramesUntil([&] {
            const std::lock_guard guard(lock);
            return told.size() == count && std::any_of(told.begin(), told.end(), [&](const auto& t) { return t.find(part) != t.npos; });
        });
    }

    // Declared ahead of the log server and so destroyed after it: the server's handler writes here
    // for as long as it runs.
    std::vector<std::string> told;
    HttpServer log{0, [this](const HttpCall& call) {
        const std::lock_guard guard(lock);
        if (call.path == "/RecordConnectTest") told.push_back(call.body);
        return HttpAnswer{};
    }};
};

TEST_F(EnvCheckerTest, TakesTheFirstAddressThatAnswersWithBothWaysTried) {
    const Host good{"127.0.0.1", server.Port()}, dead{"127.0.0.1", 1};
    const std::string port = std::to_string(server.Port());
    files["/test"] = {200, ""};
    EXPECT_EQ(Check(good, {dead}), port + " Plugin");
    EXPECT_TRUE(WasTold(1, R"("done":true,"module":"Plugin","url":"127.0.0.1:)" + port + R"(","error":"","statusCode":200})"));
    told.clear();
    EXPECT_EQ(Check(dead, {good}), port + " Plugin");
    // Two failures of the dead address, one for each module, and one success of the good one.
    EXPECT_TRUE(WasTold(3, R"("module":"WebRequest","url":"127.0.0.1:1")"));
    told.clear();
    EXPECT_EQ(Check(dead, {}), "none Plugin");
    EXPECT_TRUE(WasTold(2, R"("module":"Plugin","url":"127.0.0.1:1")")) << "no word of a choice there was none";
    told.clear();
    files.clear();
    EXPECT_EQ(Check(dead, {good}), "none Plugin");
    // Two modules on two addresses give four failures, and the fifth log says that all have
    // failed. The living server counts as failed too, since it answers 404.
    EXPECT_TRUE(WasTold(5, R"("error":"FailAll","statusCode":0)"));
    EXPECT_TRUE(WasTold(5, R"(NotFound","statusCode":404)"));
}

}  // namespace
}  // namespace game
