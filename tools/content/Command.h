#pragma once

#include <source_location>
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

/// Makes one part of the built content from sources. `content make` runs all makers, each only when its inputs or its own code have
/// changed.
struct Maker {
    const char* name;                 // also its folder in the output
    std::vector<std::string> inputs;  // files and folders below content/
    void (*run)(const std::string& source, const std::string& output);
    const char* after;         // another one, whose part it reads below the output's parent folder; null: none
    std::string (*program)();  // what the result depends on beside inputs and code: tables of the program itself
    const char* code;          // the hash of the code, from when the program was built

    Maker(const char* name, std::vector<std::string> inputs, void (*run)(const std::string& source, const std::string& output),
          const char* after = nullptr, std::string (*program)() = nullptr, std::source_location place = std::source_location::current());
    static std::vector<const Maker*> All();
};

/// The code of what one file makes, hashed by cmake/maker_hashes.py. Ends with nulls.
struct MakerCode {
    const char *file, *hash;
};
extern const MakerCode makerCodes[];
const char* CodeAt(const char* file);

/// Looks for faults in the sources: one line for each, with its place. `content check` runs all.
struct Checker {
    const char* name;
    std::vector<std::string> (*run)(const std::string& source);

    Checker(const char* name, std::vector<std::string> (*run)(const std::string& source));
    static std::vector<const Checker*> All();
};

/// Builds everything that the game reads from `source` into `output`, and gives the names of the parts that have changed. Parts that take
/// long are kept under `cache` by the hash of their inputs. The file `all.made` in `output` changes last: whoever follows the content looks
/// at it.
std::vector<std::string> MakeAll(const std::string& source, const std::string& output, const std::string& cache);

}  // namespace content
