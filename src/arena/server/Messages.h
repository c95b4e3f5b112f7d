#pragma once

#include <cmath>
#include <string>

#include "arena/net/Messages.h"

// For the .cpp files of this folder alone.

namespace game::Arena::Virtual {

using ArenaNet::Read;

}  // namespace game::Arena::Virtual
