/*
 * Runs the parameter maker that a screen's facts hold; a screen without one throws
 * std::logic_error.
 */
#include "ui/ViewParamCreator.h"

#include <stdexcept>

#include "ui/Screen.h"

namespace game {

Ptr<ViewParam> ViewParamCreator::CreateDefaultViewParam(ViewType type) {
    const auto create = Screens::Of(type).param;
    if (!create) throw std::logic_error("Should return default ViewParam instance");
    return create();
}

}  // namespace game
