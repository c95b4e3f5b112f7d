/*
 * Runs a parameter's reserved startup actions in order and then forgets them, and creates default
 * parameters, throwing where a screen declares none.
 */
#include "ui/ViewParam.h"

#include <stdexcept>

#include "engine/base/Guard.h"
#include "ui/Screen.h"

namespace game {

void ViewParam::DoAndClearStartupActions(ViewBase& view) {
    for (size_t i = 0; i < _reservedStartupActions.size(); ++i) {  // one may reserve another
        // Copied, as an action that reserves another may move the list's storage while it runs.
        const Func<void(ViewBase&)> action = _reservedStartupActions[i];
        Guarded("startup action", [&] { action(view); });
    }
    _reservedStartupActions.clear();
}

Ptr<ViewParam> ViewParamCreator::CreateDefaultViewParam(ViewType type) {
    const auto create = Screens::Of(type).param;
    if (!create) throw std::logic_error("Should return default ViewParam instance");
    return create();
}

}  // namespace game
