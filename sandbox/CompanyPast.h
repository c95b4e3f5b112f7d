#pragma once

namespace game {

class Caller;

/// What lies behind a company that has come far: friends it has met, battles it has won at the lamps that are lit and in missions, and the
/// rewards that it has taken for them. The latest still wait.
void GivePast(Caller& caller);

}  // namespace game
