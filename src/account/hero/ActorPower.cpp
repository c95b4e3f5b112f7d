/*
 * Points current at a base object, so it starts out non-null.
 */
#include "account/hero/ActorPower.h"

namespace game {

static const ActorPower unknown;
const ActorPower* ActorPower::current = &unknown;

}  // namespace game
