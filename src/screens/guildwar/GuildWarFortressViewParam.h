#pragma once

#include "core/ViewParam.h"
#include "data/GuildWarRecords.h"

namespace game {

/// Whose fort for tomorrow is shown. Only one's own can be changed.
struct GuildWarFortressViewParam : ViewParam {
    Ptr<GuildWarFortressSchema> _fortress;
    bool _readOnly = false;
    bool _refuseAssign = false;  // its owner wants to be left out

    bool IsReadOnlyMode() const;
};

}  // namespace game
