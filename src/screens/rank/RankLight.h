#pragma once

#include <algorithm>

#include "engine/text/Format.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

/// Around the feet of whoever stands on a page's stage for his place in a ranking: gold, silver, copper, and one light for all others.
inline void LightRank(const String& actorId, int32_t rank) {
    constexpr int32_t Others = 4;
    ViewBackgroundManager::Instance().AttachEffectToActor(actorId, Format("Effect/Ui/Place_{0}", std::clamp(rank, 1, Others)));
}

}  // namespace game
