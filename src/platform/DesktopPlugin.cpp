#include "platform/DesktopPlugin.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/base/Log.h"

namespace game {
namespace {

constexpr const char* NoticeName = "lantern-road-notice-";

}  // namespace

DesktopPlugin::DesktopPlugin(Run run) : run(std::move(run)) {
    hasNotices = this->run({"notify-send", "--version"}) && this->run({"systemctl", "--user", "--quiet", "is-active", "timers.target"});
}

void DesktopPlugin::ScheduleNotice(int32_t id, int64_t seconds, int64_t interval, const String& title, const String& text) {
    std::vector<String> command{"systemd-run",
                                "--user",
                                "--quiet",
                                "--collect",
                                "--unit=" + (NoticeName + std::to_string(id)),
                                "--on-active=" + std::to_string(std::max<int64_t>(seconds, 1))};
    if (interval > 0) command.push_back("--on-unit-active=" + std::to_string(interval));
    command.insert(command.end(), {"notify-send", "--", title, text});
    if (!run(command)) LogWarning("the session takes no notice for later");
}

void DesktopPlugin::CancelNotices() { run({"systemctl", "--user", "--quiet", "stop", String(NoticeName) + "*.timer"}); }

bool DesktopPlugin::StartProgram(const std::vector<String>& command) {
    std::vector<char*> arguments;
    for (const String& part : command) arguments.push_back(const_cast<char*>(part.c_str()));
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t quiet;
    posix_spawn_file_actions_init(&quiet);
    for (const int file : {STDOUT_FILENO, STDERR_FILENO}) posix_spawn_file_actions_addopen(&quiet, file, "/dev/null", O_WRONLY, 0);
    pid_t child = 0;
    const bool started = posix_spawnp(&child, arguments[0], &quiet, nullptr, arguments.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&quiet);
    if (!started) return false;

    // A browser that wasn't open yet goes on; what fails does so at once.
    for (int i = 0; i < 30; ++i) {
        int status = 0;
        if (waitpid(child, &status, WNOHANG) == child) return WIFEXITED(status) && WEXITSTATUS(status) == 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace game
