#include "account/economy/AccountChanges.h"

#include <utility>

#include "account/team/Session.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(AccountChanges)

void AccountChanges::Note(const TeamSchema& team, AccountPart part) {
    if (World::IsAnywhere() && Session::HasInstance() && &Team() == &team) Instance().noted |= uint32_t(part);
}

void AccountChanges::OnLateUpdate() {
    if (const uint32_t parts = std::exchange(noted, 0)) Told(parts);
}

}  // namespace game
