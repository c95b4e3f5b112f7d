#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

class ViewBase;

/// A screen that holds only for this day of the house war: when the day is over, its player hears why, and is led back. `remaining` hears
/// how long that takes, in milliseconds. For OnStartup; the screen clears its time events when it is left.
void LeaveWithTheWar(ViewBase& view, const char* why, Func<void(int64_t)> remaining = nullptr);
/// The day is over already.
void LeaveAfterTheWar(ViewBase& view, const char* why);
/// Others attack while one looks on: `look` runs every few seconds while the screen is open.
void LookAtTheWarAgain(ViewBase& view, Func<void()> look);
/// The paper that has just opened tells of the fort `chosen` on `table`. A touch beside it closes it, and chooses another that it has hit.
void LetAnotherBeChosen(Component& table, const Component& chosen);

}  // namespace game
