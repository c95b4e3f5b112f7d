#pragma once

#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace game {

struct ItemSchema;

/// What a new team may be given to try bag and forge with: so many pieces of equipment, of every kind and rarity before any comes twice,
/// and a stack of everything that stacks.
engine::List<engine::Ptr<ItemSchema>> MakeFilledBag(int pieces, const engine::String& teamId);

}  // namespace game
