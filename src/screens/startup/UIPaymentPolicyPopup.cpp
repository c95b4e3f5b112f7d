/*
 * Registers a popup that adds no members to its base.
 */
#include "screens/startup/UIPaymentPolicyPopup.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIPaymentPolicyPopup)

}  // namespace game
