#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace engine {
class GameObject;
}

namespace game {

/// An amber button glows only for whoever can pay the price on it: until then it is of paper, on which its dark letters are read as well.
/// `isPaled` is the price's own memory of having done so.
void PaleButtonAround(const GameObject& price, bool lacks, bool& isPaled);

/// The red of a sum that can't be paid, in place of its own colour.
Color UnpaidColor(Color own);

}  // namespace game
