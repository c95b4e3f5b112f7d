#include <cstdlib>

#include "core/TimeController.h"
#include "engine/app/Driver.h"

namespace game {
namespace {

/// `hurry 4`: walks, talk and battles go four times as fast, until `hurry 1`.
const DriverStep hurry("hurry", [](const std::vector<std::string>& words) {
    TimeController::Instance().SetTimeScale(TimeLayerType::Dev, words.size() > 1 ? std::strtof(words[1].c_str(), nullptr) : 1);
    return true;
});

}  // namespace
}  // namespace game
