#pragma once

#include <span>
#include <string>
#include <vector>

namespace content {

using Arguments = std::span<const std::string>;

/// One thing that the program does: `content NAME ...`. Made as a static object in the file that does it.
struct Command {
    const char* name;
    const char* arguments;  // as the help shows them
    const char* help;
    int (*run)(Arguments arguments);

    Command(const char* name, const char* arguments, const char* help, int (*run)(Arguments));
    static std::vector<const Command*> All();  // by name
};

/// Makes one part of the built content from sources. `content make` runs all makers, each only when its inputs have changed.
struct Maker {
    const char* name;                 // also its folder in the output
    std::vector<std::string> inputs;  // files and folders below content/
    int version;                      // raise it when the same inputs give something else
    void (*run)(const std::string& source, const std::string& output);
    int stage;                 // later stages may read what earlier ones have made, below the output's parent folder
    std::string (*program)();  // what the result depends on beside the inputs: tables of the program itself

    Maker(const char* name, std::vector<std::string> inputs, int version, void (*run)(const std::string& source, const std::string& output),
          int stage = 0, std::string (*program)() = nullptr);
    static std::vector<const Maker*> All();
};

/// Looks for faults in the sources: one line for each, with its place. `content check` runs all.
struct Checker {
    const char* name;
    std::vector<std::string> (*run)(const std::string& source);

    Checker(const char* name, std::vector<std::string> (*run)(const std::string& source));
    static std::vector<const Checker*> All();
};

/// Builds everything that the game reads from `source` into `output`. Finished parts are kept under `cache` by the hash of their inputs.
void MakeAll(const std::string& source, const std::string& output, const std::string& cache);

}  // namespace content
