#pragma once

#include "sandbox/Sandbox.h"

namespace game {

/// Friends of the road write when something was done for them: one letter in a morning at most, with a small thing in it. They are coupons
/// that nobody can type in; `lastVisit` is when the company was last here.
void DeliverFriendsLetter(Caller& caller, int64_t lastVisit);

}  // namespace game
