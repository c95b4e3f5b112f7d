#pragma once

#include <filesystem>
#include <map>
#include <thread>

#include "content/Exception.h"
#include "core/AppPath.h"
#include "core/FileUtil.h"
#include "engine/net/HttpServer.h"
#include "tests/ui/GameFixture.h"

namespace game {

/// A content server that hands out what a test lays into `files`, and an empty device.
class ContentFixture : public GameFixture {
protected:
    ContentFixture() {
        std::filesystem::remove_all(home);
        AppPath::SetHome(home.string());
    }
    ~ContentFixture() override {
        std::error_code busy;  // a download that was given up may still be writing
        do std::filesystem::remove_all(home, busy);
        while (busy == std::errc::directory_not_empty);
    }

    HttpAnswer Serve(const HttpCall& call) {
        const std::lock_guard guard(lock);
        ++asked[call.method + " " + call.path];
        order.push_back(call.path);
        const auto found = files.find(call.path.substr(0, call.path.find('?')));
        if (found == files.end()) return {404, "nothing here"};
        HttpAnswer answer = found->second;
        if (answer.fault != HttpFault::None && faults-- <= 0) answer.fault = HttpFault::None;
        return answer;
    }
    String Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(server.Port()) + path; }
    int Asked(const std::string& call) {
        const std::lock_guard guard(lock);
        return asked[call];
    }

    /// Frames of a tenth of a second, as fast as they go, until it holds. False when it doesn't for long: a busy machine makes many seconds
    /// of little work, so frames count too.
    bool FramesUntil(Func<bool()> holds) {
        constexpr int Many = 20000;
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (int frame = 0; !holds(); ++frame) {
            if (frame > Many && std::chrono::steady_clock::now() > end) return false;
            Frame(0.1f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return true;
    }
    /// The kind and text of what a call reported; "" for success.
    template <class Call>
    std::string Report(Call&& call) {
        const auto told = std::make_shared<std::optional<Exception>>();
        call([told](const Exception& exception) { *told = exception; });
        if (!FramesUntil([told] { return told->has_value(); })) return "never called back";
        return **told ? (*told)->TypeName() + ": " + (*told)->Message() : std::string();
    }

    const std::filesystem::path home = std::filesystem::temp_directory_path() / ("lantern-content-" + std::to_string(getpid()));
    std::mutex lock;
    std::map<std::string, HttpAnswer> files;  // by path
    int faults = 1000;                        // how often the files' faults show
    std::map<std::string, int> asked;
    std::vector<std::string> order;
    HttpServer server{0, [this](const HttpCall& call) { return Serve(call); }};
};

}  // namespace game
