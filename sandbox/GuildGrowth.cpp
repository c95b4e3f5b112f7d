/*
 * Adds lore to a house and reports its level to the achievements when it has risen.
 */
#include "sandbox/GuildGrowth.h"

#include "account/guild/GuildApi.h"
#include "account/progress/AchievementProgressUpdater.h"

namespace game {

void GuildGrowth::Raised(GuildSchema& guild, int32_t formerLevel, int64_t now) {
    const int32_t level = GuildApi::GetGuildLevel(guild.accumExp);
    if (level > formerLevel)
        AchievementProgressUpdater::UpdateGuildCmds(guild, {AchievementUpdater{AchievementType::GuildLevel, {level}}},
                                                    {.curServerTick = now});
}
void GuildGrowth::AddLore(GuildSchema& guild, int64_t lore, int64_t now) {
    // The level follows from the lore, so it must be taken before adding; afterwards the former
    // one is lost.
    const int32_t before = GuildApi::GetGuildLevel(guild.accumExp);
    guild.accumExp += lore;
    Raised(guild, before, now);
}

}  // namespace game
