#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>

#include "core/MersenneTwister.h"
#include "engine/json/Json.h"
#include "tests/arena/BadLine.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

/// A program of this build that runs beside this one, and writes what it says into a file.
class Program {
public:
    Program(const fs::path& says, std::vector<std::string> words) : says(says) {
        const fs::path folder = fs::read_symlink("/proc/self/exe").parent_path();
        const std::string name = (folder / words[0]).string();
        std::vector<char*> arguments;
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        id = fork();
        if (id != 0) return;
        const int out = open(says.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0644);
        dup2(out, STDOUT_FILENO);
        dup2(out, STDERR_FILENO);
        execv(name.c_str(), arguments.data());
        _exit(127);
    }
    ~Program() { Kill(); }
    void Kill() {
        if (id <= 0) return;
        kill(id, SIGKILL);
        waitpid(std::exchange(id, 0), nullptr, 0);
    }
    /// The next line that begins so, once there is one.
    std::string Hear(const std::vector<std::string>& beginnings, int seconds) {
        for (const auto end = Clock::now() + std::chrono::seconds(seconds); Clock::now() < end;) {
            std::ifstream file(says);
            file.seekg(heard);
            for (std::string line; std::getline(file, line) && !file.eof();) {
                heard = file.tellg();
                if (std::ranges::any_of(beginnings, [&line](const std::string& one) { return line.starts_with(one); })) return line;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
        return "";
    }

private:
    const fs::path says;
    std::streamoff heard = 0;
    pid_t id = 0;
};

struct Servers {
    explicit Servers(const fs::path& home) : home(home) { Start(""); }
    void Start(const std::string& ports) {
        program = std::make_unique<Program>(
            home / "servers.txt",
            std::vector<std::string>{"sandbox", "--state", (home / "servers").string(), "--ports", ports.empty() ? "0" : ports});
        told = program->Hear({"{"}, 60);
        if (told.empty()) throw std::runtime_error("the servers don't start");
    }
    int Port(const char* of) const { return (*Json::Parse(told))[of].Int(); }
    /// Nobody tells them beforehand.
    void Restart() {
        std::string ports;
        for (const char* of : {"entry", "game", "content", "live", "chat"}) ports += (ports.empty() ? "" : ",") + std::to_string(Port(of));
        program->Kill();
        Start(ports);
    }
    const fs::path home;
    std::unique_ptr<Program> program;
    std::string told;
};

/// Somebody in a client of his own, who does what he is told, behind a line of his own.
struct Player {
    Player(const Servers& servers, const std::string& name)
        : name(name), steps(servers.home / (name + ".steps")), line(servers.Port("live")) {
        std::ofstream(steps) << "";
        std::ofstream(servers.home / (name + ".txt")) << "signin " << name << "\nlisten " << steps.string() << "\n";
        program = std::make_unique<Program>(
            servers.home / (name + ".says"),
            std::vector<std::string>{"client", "--size", "320x180", "--drive", (servers.home / (name + ".txt")).string(), "--home",
                                     (servers.home / name).string(), "--servers", servers.told});
        Do("live through " + std::to_string(line.Port()));
    }
    void Do(const std::string& step) const { std::ofstream(steps, std::ios::app) << step << "\n"; }
    /// What he sees now; "" when his program doesn't answer.
    std::string Look() {
        Do("live report");
        return program->Hear({"report ", "no report "}, 90);
    }
    const std::string name;
    const fs::path steps;
    BadLine line;
    std::unique_ptr<Program> program;
};

/// Every second something may happen to a line.
class Weather {
public:
    Weather(int32_t seed, std::vector<BadLine*> lines) : luck(seed), lines(std::move(lines)), until(this->lines.size()) {}
    ~Weather() {
        for (BadLine* line : lines) line->isFrozen = line->isDown = false;
    }
    std::string Step() {
        std::string told;
        for (size_t i = 0; i < lines.size(); ++i) {
            if (Clock::now() < until[i]) continue;
            lines[i]->isFrozen = lines[i]->isDown = false;
            const int32_t what = luck.Next(0, 59);
            int seconds = 0;
            if (what < 3) lines[i]->Cut(), told += " cut";
            else if (what < 5) lines[i]->isFrozen = true, seconds = 5, told += " frozen";
            else if (what == 5) lines[i]->isFrozen = true, seconds = 50, told += " frozen long";
            else if (what == 6) lines[i]->isDown = true, lines[i]->Cut(), seconds = luck.Next(10, 40), told += " lost";
            if (!told.empty()) told += " " + std::to_string(i);
            until[i] = Clock::now() + std::chrono::seconds(seconds);
        }
        return told;
    }

private:
    MersenneTwister luck;
    const std::vector<BadLine*> lines;
    std::vector<Clock::time_point> until;
};

/// A game by two real clients while lines are cut, frozen and lost: both stand before the same report in the end.
void Storms(benchmark::State& state) {
    const auto seed = int32_t(state.range(0));
    const fs::path home = fs::temp_directory_path() / ("lantern-storms-" + std::to_string(getpid()));
    fs::remove_all(home);
    fs::create_directories(home);
    std::string told;
    for (auto _ : state) {
        Servers servers(home);
        Player host(servers, "workbench-1"), guest(servers, "workbench-2");
        const std::string what = std::array{"", " lamps", " duel"}[size_t(state.range(1))];
        host.Do("live open" + what);
        guest.Do("live join " + host.name);
        guest.Do("live ready");
        guest.Look();
        host.Do("live ready");
        for (Player* one : {&host, &guest}) {
            one->Do("wait BattleView 60");
            one->Do("live watch");
            one->Look();
        }
        std::string first, second;
        {
            Weather weather(seed, {&host.line, &guest.line});
            for (int second = 0; second < 400; ++second) {
                told += weather.Step();
                std::this_thread::sleep_for(std::chrono::seconds(1));
                const bool isOver = [&] {
                    for (Player* one : {&host, &guest}) {
                        one->Do("live nod");
                        if (one->Look().ends_with("BattleView")) return false;
                    }
                    return true;
                }();
                if (isOver) break;
            }
        }
        first = host.Look(), second = guest.Look();
        told += "; " + first + "; " + second;
        if (!first.starts_with("report") || first.substr(0, 10) != second.substr(0, 10)) state.SkipWithError("they don't see the same end");
    }
    state.SetLabel(told);
    fs::remove_all(home);
}
BENCHMARK(Storms)
    ->ArgNames({"seed", "game"})
    ->ArgsProduct({benchmark::CreateDenseRange(1, 20, 1), {0}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
