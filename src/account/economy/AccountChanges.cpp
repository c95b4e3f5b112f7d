/*
 * Gathers what has changed in the signed-in player's account as bits, which Note sets, and passes
 * their sum to listeners at most once per late update.
 */
#include "account/economy/AccountChanges.h"

#include <utility>

#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(AccountChanges)

void AccountChanges::Note(const TeamSchema& team, AccountPart part) {
    if (World::IsAnywhere() && Session::HasInstance() && &Team() == &team) Instance().noted |= uint32_t(part);
}

void AccountChanges::OnLateUpdate() {
    const DateTime today = TimeUtil::GetCurrentServerDateTime().Midnight();
    if (std::exchange(day, today) != today && Session::HasInstance()) noted |= uint32_t(AccountPart::Records);
    // Emptied before the telling, so what a listener notes meanwhile waits for the next update.
    const uint32_t parts = std::exchange(noted, 0);
    if (parts == 0) return;
    const ByItself happens;
    Told(parts);
}

}  // namespace game
