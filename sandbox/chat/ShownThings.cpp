#include "sandbox/chat/ShownThings.h"

#include <mutex>
#include <unordered_map>

namespace game {
namespace {
std::mutex lock;  // the chat tells, the game's requests ask; nothing else happens under it
std::unordered_map<std::string, std::string> owners;
}  // namespace

void ShownThings::Remember(const engine::String& itemId, const engine::String& teamId) {
    const std::lock_guard guard(lock);
    owners[std::string(itemId.View())] = std::string(teamId.View());
}
engine::String ShownThings::OwnerOf(const engine::String& itemId) {
    const std::lock_guard guard(lock);
    const auto found = owners.find(std::string(itemId.View()));
    return found == owners.end() ? engine::String(engine::Empty) : engine::String(found->second);
}

}  // namespace game
