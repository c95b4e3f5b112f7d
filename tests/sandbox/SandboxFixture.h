/*
 * Lays the built game data into a temporary content directory, starts the servers on it when
 * asked, and on the way out restores the process-wide clock, settings and balance data.
 */
#pragma once

#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "sandbox/Sandbox.h"
#include "server/ServerSettings.h"
#include "tests/content/BuiltContent.h"
#include "tests/content/ContentFixture.h"

namespace game {

/// The game's servers with the game's own data, and a device that has seen neither.
class SandboxFixture : public ContentFixture {
protected:
    SandboxFixture() { BuiltContent::LayInto(content, {"data"}); }
    ~SandboxFixture() override {
        sandbox = nullptr;
        TimeUtil::Reset();
        ServerSettings::Instance() = before;
        BalanceManager::Reset();
    }
    void Start() {
        // The new sandbox is made before the assignment destroys an old one, so whoever starts
        // again sets `sandbox` to null first.
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "state").string(), .content = content});
        EXPECT_TRUE(ServerSettings::Instance().UseLocalPorts(sandbox->Ports()));
    }

    const std::string content = (home / "content").string();
    const ServerSettings before = ServerSettings::Instance();
    std::unique_ptr<Sandbox> sandbox;
};

}  // namespace game
