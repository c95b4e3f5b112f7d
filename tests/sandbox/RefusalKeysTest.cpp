#include <filesystem>
#include <regex>

#include "core/FileUtil.h"
#include "engine/text/Format.h"
#include "server/GameClient.h"

namespace game {
namespace {

/// The client takes a key that has an error's name in it, as "Friend_NotFound" has, for that error: the player would read that he has to
/// update the game, and be led back to the login.
TEST(RefusalKeys, AreNoErrorsOfTheLineUnlessTheyMeanThem) {
    const std::regex refusals("Refusal\\(\"(\\w+)\"");
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("sandbox")) {
        if (!file.is_regular_file()) continue;
        const std::string text = ReadFile(file.path().string()).value_or("");
        for (auto found = std::sregex_iterator(text.begin(), text.end(), refusals); found != std::sregex_iterator(); ++found, ++count) {
            const std::string key = (*found)[1];
            const GameResponseType type = GameClient::ToResponseType(key);
            if (type != GameResponseType::SpecifiedError) EXPECT_EQ(Format("{0}", type), key) << file.path();
        }
    }
    EXPECT_GT(count, 100);
}

}  // namespace
}  // namespace game
