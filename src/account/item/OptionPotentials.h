#pragma once

#include <cstdint>

namespace game {

struct ItemSchema;
struct Tuple2;

/// What a single option of a new thing may turn out to be, in thousandths; (-1, -1): anything. The tables give the mean of all its options,
/// from which each strays a little.
Tuple2 PotentialsOfOptions(const ItemSchema& item, int32_t potentialTableType);

}  // namespace game
