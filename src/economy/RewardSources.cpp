#include "economy/RewardSources.h"

namespace game {

static const RewardSources none;
const RewardSources* RewardSources::current = &none;

}  // namespace game
