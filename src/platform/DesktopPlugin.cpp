/*
 * Opens addresses and sets up notices by running programs of the desktop session. Each request
 * becomes a list of arguments handed to `run`, which is StartProgram unless the constructor was
 * given another. The constructor probes once whether notices can work, and that answer stands for
 * the object's life. Scheduling names a timer after the notice's id, and cancelling finds the
 * timers by the shared beginning of those names.
 */
#include "platform/DesktopPlugin.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "core/Clock.h"
#include "engine/base/DateTime.h"
#include "engine/base/Log.h"
#include "engine/text/Format.h"

namespace game {
namespace {

// Shared by scheduling and cancelling: a timer named otherwise would not be stopped.
constexpr const char* NoticeName = "lantern-road-notice-";

}  // namespace

DesktopPlugin::DesktopPlugin(Run run) : run(std::move(run)) {
    // Both must succeed: a program that shows notices, and a user session whose timers are active.
    // `this->` is needed because the parameter of the same name has already been moved from.
    hasNotices = this->run({"notify-send", "--version"}) && this->run({"systemctl", "--user", "--quiet", "is-active", "timers.target"});
}

/// By the calendar: a timer that counts seconds stands still while the machine sleeps.
void DesktopPlugin::ScheduleNotice(int32_t id, int64_t seconds, int64_t interval, const String& title, const String& text) {
    constexpr int64_t Second = 1000, Soon = 5, Week = 7 * 86400;
    static constexpr const char* Days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::vector<String> command{"systemd-run", "--user", "--quiet", "--collect", "--unit=" + (NoticeName + std::to_string(id))};
    // At least five seconds ahead, so that the time hasn't passed before the timer is set.
    const DateTime first = DateTime::FromWallMs(Clock::Device().UtcMs()).AddMs(std::max(seconds, Soon) * Second);
    const auto add = [&command](const String& day, DateTime time) {
        command.push_back(Format("--on-calendar={0} {1:D2}:{2:D2}:{3:D2} UTC", day, time.Hour(), time.Minute(), time.Second()));
    };
    // A full date comes round once, so this notice doesn't repeat.
    if (interval <= 0) add(Format("{0}-{1:D2}-{2:D2}", first.Year(), first.Month(), first.DayOfMonth()), first);
    // A repeating notice becomes weekly entries for one week's worth of times. With an interval of
    // 86400, `later` runs from 0 to 518400 and gives seven entries, one for each weekday.
    for (int64_t later = 0; interval > 0 && later < Week; later += interval) {
        const DateTime time = first.AddMs(later * Second);
        add(Format("{0} *-*-*", Days[time.DayOfWeek()]), time);
    }
    // After "--" a title that begins with a dash is still read as text, not as an option.
    command.insert(command.end(), {"notify-send", "--", title, text});
    if (!run(command)) LogWarning("the session takes no notice for later");
}

// systemctl itself matches the pattern, since no shell is there to expand it.
void DesktopPlugin::CancelNotices() { run({"systemctl", "--user", "--quiet", "stop", String(NoticeName) + "*.timer"}); }

bool DesktopPlugin::StartProgram(const std::vector<String>& command) {
    std::vector<char*> arguments;
    // The pointers belong to the strings in `command`, which must stay unchanged until the program
    // is started.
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
        // With WNOHANG waitpid returns 0 while the child runs. Thirty rounds of 10 ms wait about
        // 0.3 seconds for an early failure.
        if (waitpid(child, &status, WNOHANG) == child) return WIFEXITED(status) && WEXITSTATUS(status) == 0;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // Somebody must collect the exit status, or the ended child would stay as a zombie while the
    // game runs.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace game
