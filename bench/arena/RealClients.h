#pragma once

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Accounts.h"
#include "tests/BadLine.h"

namespace game::real {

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
        fs::remove(says);  // nobody hears what a former one has said
        id = fork();
        if (id != 0) return;
        prctl(PR_SET_PDEATHSIG, SIGKILL);  // it doesn't outlive this one, however that ends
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
    explicit Servers(const fs::path& home) : home(home) {
        fs::remove_all(home);
        fs::create_directories(home);
        Start();
    }
    void Start() {
        program = std::make_unique<Program>(
            home / "servers.txt", std::vector<std::string>{"sandbox", "--state", State(), "--ports", ports.empty() ? "0" : ports});
        told = program->Hear({"{"}, 60);
        if (told.empty()) throw std::runtime_error("the servers don't start");
        ports.clear();
        for (const char* of : {"entry", "game", "content", "live", "chat"}) ports += (ports.empty() ? "" : ",") + std::to_string(Port(of));
    }
    /// Nobody tells them beforehand. Start brings them back to the same ports.
    void Kill() { program->Kill(); }
    int Port(const char* of) const { return (*Json::Parse(told))[of].Int(); }
    std::string State() const { return (home / "servers").string(); }

    const fs::path home;
    std::unique_ptr<Program> program;
    std::string told, ports;
};

/// Somebody in a client of his own, who does what he is told, behind a line of his own.
struct Player {
    Player(const Servers& servers, const std::string& name) : name(name), home(servers.home), line(servers.Port("live")) {
        SignIn(servers);
    }
    void SignIn(const Servers& servers) {
        program = nullptr;
        std::ofstream(home / (name + ".steps")) << "";
        std::ofstream(home / (name + ".txt")) << "signin " << name << "\nlisten " << (home / (name + ".steps")).string() << "\n";
        program = std::make_unique<Program>(
            home / (name + ".says"), std::vector<std::string>{"client", "--size", "320x180", "--drive", (home / (name + ".txt")).string(),
                                                              "--home", (home / name).string(), "--servers", servers.told});
        Do("live through " + std::to_string(line.Port()));
    }
    void Do(const std::string& step) const { std::ofstream(home / (name + ".steps"), std::ios::app) << step << "\n"; }
    /// What he sees now; "" when his program doesn't answer.
    std::string Look() {
        Do("live report");
        return program->Hear({"report ", "no report "}, 600);
    }
    /// The company as his client has it.
    Ptr<TeamState> Company() {
        const fs::path file = home / (name + ".json");
        Do("account " + file.string());
        if (Look().empty()) throw std::runtime_error(name + " doesn't answer");
        std::ifstream written(file);
        const Ptr<TeamState> company = FromJson<TeamState>(std::string(std::istreambuf_iterator(written), {}));
        if (!company) throw std::runtime_error(name + " has written no company");
        return company;
    }

    const std::string name;
    const fs::path home;
    BadLine line;
    std::unique_ptr<Program> program;
};

}  // namespace game::real
