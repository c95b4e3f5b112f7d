#pragma once

#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "tools/content/Command.h"

namespace game {

/// Parts of the content, each made from its sources once for all tests of a run: that takes longer than most of them. Nobody writes into
/// them.
class BuiltContent {
public:
    /// They lie in that folder from then on.
    static void LayInto(const std::filesystem::path& folder, std::initializer_list<std::string_view> parts) {
        static const BuiltContent all;
        std::filesystem::create_directories(folder);
        for (const content::Maker* maker : content::Maker::All()) {
            if (std::ranges::find(parts, std::string_view(maker->name)) == parts.end()) continue;
            const std::filesystem::path made = all.home / maker->name, place = folder / maker->name;
            if (std::filesystem::create_directories(made)) maker->run("content", made.string());
            if (!std::filesystem::exists(place)) std::filesystem::create_directory_symlink(made, place);
        }
    }

private:
    BuiltContent() { std::filesystem::remove_all(home); }
    ~BuiltContent() { std::filesystem::remove_all(home); }

    const std::filesystem::path home = std::filesystem::temp_directory_path() / ("lantern-built-" + std::to_string(getpid()));
};

}  // namespace game
