/*
 * Reads the command line, starts the sandbox's servers and keeps them up until a signal ends them.
 * Some options are gathered for the Sandbox, while others set shared values at once, so all of
 * them are read before it is built. With --fight only the battles are run, without lock or
 * servers. The exit code is 0 after a signal, 1 after an exception and 2 for a word that isn't
 * understood.
 */
#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include <fcntl.h>
#include <sys/file.h>

#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "engine/base/MemoryReserve.h"
#include "engine/net/Handles.h"
#include "sandbox/Fights.h"
#include "sandbox/NewTeams.h"
#include "sandbox/Sandbox.h"
#include "sandbox/live/Duels.h"
#include "sandbox/live/LiveServer.h"

/// Servers remember the companies that play: two on the same accounts would overwrite each other's. The lock ends with the process, however
/// that comes.
static void LockState(const std::string& folder) {
    std::filesystem::create_directories(folder);
    // The handle is deliberately kept open, since closing it would give up the lock. O_CLOEXEC
    // keeps it from programs started by this one, which could otherwise hold the lock after the
    // end.
    const int handle = ::open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // LOCK_NB makes a held lock fail at once instead of waiting. Only that case stops the start.
    if (handle >= 0 && ::flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::runtime_error(folder + " is in use by other servers: end those first, or give these a --state of their own");
}

/// Runs until SIGTERM or SIGINT.
int main(int argc, char** argv) {
    game::Sandbox::Options options{
        .entryPort = 10000, .gamePort = 10100, .contentPort = 10300, .livePort = 10400, .chatPort = 10200, .keepsHours = true};
    bool fights = false;
    std::vector<std::string> refused;  // "EndMissionBattle": the next such request, once for each time it is named
    for (int i = 1; i < argc; ++i) {
        // Matches only if another word follows, and steps over that word. In "--level 5" `i` moves
        // on to the 5, and the loop then goes past it. A last "--level" without a number ends in
        // the usage text.
        const auto value = [&](const char* name) { return std::strcmp(argv[i], name) == 0 && i + 1 < argc ? argv[++i] : nullptr; };
        if (const char* v = value("--state")) options.state = v;
        else if (const char* v = value("--content")) options.content = v;
        else if (std::strcmp(argv[i], "--fight") == 0) fights = true;  // reads battles and says who wins them, for the servers
        else if (const char* v = value("--things")) options.startingPieces = std::atoi(v);
        else if (std::strcmp(argv[i], "--strangers") == 0) options.forStrangers = true;
        else if (const char* v = value("--ahead"))  // what takes days can be tried in a minute
            game::TimeUtil::SyncTick(game::Now() + int64_t(std::atof(v) * game::PlanSchemaUtil::OneHour));
        else if (const char* v = value("--refuse")) refused.push_back(v);
        else if (const char* v = value("--story")) game::NewTeams::lastQuest = v;  // "MainQuest_2_15"
        else if (const char* v = value("--level")) game::NewTeams::level = std::atoi(v);
        else if (const char* v = value("--patience")) game::Duels::patience = std::atof(v);  // scripts may be slow to meet
        else if (const char* v = value("--lag")) game::LiveServer::localLag = std::atoi(v);
        else if (const char* v = value("--ports")) {  // 0, or ENTRY,GAME,CONTENT,LIVE,CHAT
            // All are cleared first, so ports that aren't given become 0 instead of keeping their
            // defaults: "10000,10100" sets two and leaves three at 0, and a single "0" clears all
            // five.
            options.entryPort = options.gamePort = options.contentPort = options.livePort = options.chatPort = 0;
            std::sscanf(v, "%d,%d,%d,%d,%d", &options.entryPort, &options.gamePort, &options.contentPort, &options.livePort,
                        &options.chatPort);
        } else {
            std::fputs(
                "sandbox [--state DIR] [--content DIR] [--strangers] [--things COUNT] [--story QUEST] [--level LEVEL] [--ahead HOURS] "
                "[--refuse REQUEST] "
                "[--patience SECONDS] [--lag MS] [--ports 0|ENTRY,GAME,CONTENT,LIVE,CHAT]\n",
                stderr);
            return 2;
        }
    }
    // Comes before the signals are blocked, so Ctrl-C still ends this run in the usual way.
    if (fights) try {
            return game::Fights::Run(options.content);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "sandbox: %s\n", error.what());
            return 1;
        }
    sigset_t end;
    sigemptyset(&end);
    sigaddset(&end, SIGTERM);
    sigaddset(&end, SIGINT);
    // Threads inherit the mask. One without it could receive the signal, and the process would die
    // at once instead of leaving through the loop below.
    sigprocmask(SIG_BLOCK, &end, nullptr);  // before any thread is made
    engine::RaiseHandleLimit();
    engine::MemoryReserve reserve;
    try {
        // Locked before the Sandbox is built, so a second process stops before its servers start.
        // Being inside the try, the refusal is printed and gives exit code 1.
        LockState(options.state);
        if (options.forStrangers)
            std::fputs(
                "sandbox: for strangers. Closed are the coupons WORKBENCH and SPARETRY, companies that begin far on the road by the name "
                "\"workbench\",\n"
                "the store that takes no money, the road for whoever hasn't lit its lamps, and victories faster than anybody's.\n"
                "The chat's desk asks who is there.\n"
                "TLS in front of all ports is yours to set up.\n",
                stderr);
        game::Sandbox sandbox(options);
        // A request named twice is in the list twice, so Refuse is called twice for it, each time
        // with the full count of 2.
        for (const std::string& request : refused) sandbox.Refuse(request, "ContentsLocked", int(std::ranges::count(refused, request)));
        std::printf("%s\n", sandbox.Ports().c_str());
        // Output into a pipe is buffered in blocks: without the flush, a script that waits for the
        // ports would wait on.
        std::fflush(stdout);
        // Each wait lasts up to a second and gives -1 when no signal came, whereupon the reserve
        // is filled up again. A signal gives its positive number and ends the loop; the sandbox is
        // then destroyed on the way out.
        for (constexpr timespec Second{1, 0}; sigtimedwait(&end, nullptr, &Second) < 0;) reserve.Refill();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "sandbox: %s\n", error.what());
        return 1;
    }
}
