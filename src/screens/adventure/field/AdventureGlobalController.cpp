/*
 * Turns a count of holds into one switch: the first stops the player's control and tells the open
 * field, and the last to end gives both back.
 */
#include "screens/adventure/field/AdventureGlobalController.h"

#include "battle/show/screen/PlayerController.h"
#include "engine/object/Members.h"
#include "screens/adventure/field/AdventureField.h"

namespace game {

MEMBERS(AdventureGlobalController)

static void Tell(bool holds) {
    PlayerController::Instance().SetIsActive(!holds);
    if (AdventureField* field = AdventureField::Current()) field->OnExclusiveActionEnterLeave(holds);
}

void AdventureGlobalController::IncExclusiveAction() {
    if (_exclusiveActionCnt++ == 0) Tell(true);
}
void AdventureGlobalController::DecExclusiveAction() {
    // At 0 nothing happens, so a hold given back after Release can't push the count below 0.
    if (_exclusiveActionCnt > 0 && --_exclusiveActionCnt == 0) Tell(false);
}
void AdventureGlobalController::Release() {
    _exclusiveActionCnt = 0;
    Tell(false);
}

}  // namespace game
