#include "tests/pages/SaidBefore.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <vector>

namespace game {
namespace {

/// What is written down of each page, by its name.
using Pages = std::map<std::string, std::vector<std::string>>;

Pages ReadPages(const std::string& path) {
    Pages pages;
    std::ifstream file(path);
    std::string name;
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("== ")) name = line.substr(3);
        else if (!line.empty()) pages[name].push_back(line);
    return pages;
}

/// What has gone and what has come, in the order in which it is read.
std::string Difference(const std::vector<std::string>& before, const std::vector<std::string>& now) {
    std::string all;
    const auto tell = [&all](const char* sign, const std::vector<std::string>& lines, const std::vector<std::string>& others) {
        for (const std::string& line : lines)
            if (std::ranges::count(lines, line) > std::ranges::count(others, line)) all += "    " + (sign + line) + "\n";
    };
    tell("- ", before, now);
    tell("+ ", now, before);
    return all.empty() && before != now ? "    the same in another order\n" : all;
}

/// Each change once, with all pages on which it is seen.
std::string Differences(const Pages& before, const Pages& now) {
    std::map<std::string, std::string> changes;
    const auto linesOf = [](const Pages& pages, const std::string& name) {
        const auto found = pages.find(name);
        return found == pages.end() ? std::vector<std::string>() : found->second;
    };
    Pages all = before;
    all.insert(now.begin(), now.end());
    for (const auto& [name, lines] : all)
        if (const std::string change = Difference(linesOf(before, name), linesOf(now, name)); !change.empty())
            changes[change] += (changes[change].empty() ? "" : ", ") + name;
    std::string text;
    for (const auto& [change, names] : changes) text += names + ":\n" + change;
    return text;
}

}  // namespace

void SaidBefore::Expect(const std::string& kept, const std::string& now) {
    // In this checkout: others may try theirs meanwhile.
    const std::string made = "build/" + std::filesystem::path(kept).filename().string();
    std::filesystem::create_directories("build");
    std::ofstream(made) << now;
    const std::string changes = Differences(ReadPages(kept), ReadPages(made));
    if (!changes.empty()) ADD_FAILURE() << changes << "All of it is meant? cp " << made << " " << kept;
}

}  // namespace game
