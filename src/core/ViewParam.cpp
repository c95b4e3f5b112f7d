/*
 * Runs reserved actions in their order, then forgets them.
 */
#include "core/ViewParam.h"

#include "engine/base/Guard.h"

namespace game {

void ViewParam::DoAndClearStartupActions(ViewBase& view) {
    for (size_t i = 0; i < _reservedStartupActions.size(); ++i) {  // one may reserve another
        // A copy, since a new reservation may move the list's elements.
        const Func<void(ViewBase&)> action = _reservedStartupActions[i];
        Guarded("startup action", [&] { action(view); });
    }
    _reservedStartupActions.clear();
}

}  // namespace game
