#pragma once

#include "core/ViewParam.h"
#include "ui/ViewType.h"

namespace game {

/// Makes the parameter of a view that is opened without one. Some must be given theirs: that is an error.
struct ViewParamCreator {
    static Ptr<ViewParam> CreateDefaultViewParam(ViewType type);
};

}  // namespace game
