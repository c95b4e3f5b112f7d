#pragma once

#include "screens/guildwar/GuildWarFortressViewParam.h"

namespace game {

/// Tomorrow's fort of somebody in the house, with his heroes and their things.
void AskForTomorrowsFortress(const String& teamId, Func<void(const Ptr<GuildWarFortressViewParam>&)> callback);
/// Opens it, to be looked at or built.
void ShowTomorrowsFortress(const String& teamId);

}  // namespace game
