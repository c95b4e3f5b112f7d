#include "client/Client.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "economy/AccountEvents.h"
#include "progress/AchievementProgressUpdater.h"
#include "team/Session.h"

namespace game {

/// What costs and rewards report counts for achievements.
static const StartupHook progress(310, "achievements", [](Client&) {
    using Maker = AchievementProgressUpdaterParamMaker;
    using Updater = AchievementProgressUpdater;
    AccountEvents::AchievementsProgressed.Add([](TeamSchema& team, const List<AchievementStep>& steps, int64_t time) {
        Updater::UpdateCmds(team, Updater::FromSteps(steps), Maker::MakeLoginTeamParam(team, time));
    });
    AccountEvents::GuildAchievementsProgressed.Add([](GuildSchema& guild, const List<AchievementStep>& steps, int64_t time) {
        Updater::UpdateGuildCmds(guild, Updater::FromSteps(steps), Maker::MakeDefaultParam(time));
    });
});

}  // namespace game
