#pragma once

#include "account/economy/Deal.h"

namespace game {

/// Applies an answer to the account that is signed in, as of the moment at which the server decided. `deal` is what the request's function
/// of the account has made. When it can't be followed, the player is told and led back to the login: only signing in again brings both
/// sides together.
GameResourceApplyResult ApplyAnswer(const AnswerParts& answer, const Deal& deal = {});

}  // namespace game
