#pragma once

#include "engine/base/List.h"
#include "engine/object/Ref.h"

namespace game {

class UIModelViewer;
struct TeamSchema;

/// Those who go on the road with the player, one in each viewer. `without`: the race of somebody who is shown elsewhere.
void ShowCompany(const TeamSchema& team, const List<Ref<UIModelViewer>>& viewers, int32_t without = 0);

}  // namespace game
