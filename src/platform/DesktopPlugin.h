#pragma once

#include <vector>

#include "platform/PlatformPlugin.h"

namespace game {

/// A desk with Linux: addresses open in the user's own programs, and notices come from his session's timers, which outlive the game.
class DesktopPlugin : public PlatformPlugin {
public:
    /// A program and its arguments, which no shell sees. True when it has started and ended well, or still runs after a moment.
    using Run = Func<bool(const std::vector<String>& command)>;
    explicit DesktopPlugin(Run run = StartProgram);

    bool CanBeTurned() override { return false; }
    bool ShowAddress(const String& address) override { return run({"xdg-open", address}); }

    bool CanNotify() override { return hasNotices; }
    bool AreNoticesAllowed() override { return hasNotices; }
    void ScheduleNotice(int32_t id, int64_t seconds, int64_t interval, const String& title, const String& text) override;
    void CancelNotices() override;

private:
    static bool StartProgram(const std::vector<String>& command);

    Run run;
    bool hasNotices;
};

}  // namespace game
