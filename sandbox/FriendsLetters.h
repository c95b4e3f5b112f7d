#pragma once

#include "sandbox/Sandbox.h"

namespace game {

/// Friends of the road write when something was done for them: one letter a day at most, with a small thing in it. They are coupons that
/// nobody can type in.
void DeliverFriendsLetter(Caller& caller);

}  // namespace game
