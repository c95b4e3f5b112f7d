/*
 * Feeds three events into the achievement updater: a new team and an arrival in the main views
 * advance a team's achievements, guild steps advance a guild's. Each handler builds its parameter
 * from the time that came with the event, not from a clock read here.
 */
#include "account/economy/AccountEvents.h"
#include "account/progress/AchievementEvents.h"
#include "account/team/Session.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/startup/LoginViewUtil.h"

namespace game {

/// Arrivals, first heroes and what a guild wins count for achievements, as they do at the servers.
static const Fills progress([] {
    using Maker = AchievementProgressUpdaterParamMaker;
    using Updater = AchievementProgressUpdater;
    LoginViewUtil::onTeamCreated().Add([](TeamSchema& team, int64_t time) {
        Updater::UpdateCmds(team, AchievementEvents::OfNewTeam(team.actors), Maker::MakeLoginTeamParam(team, time));
    });
    // No team is passed to this handler, so it updates the one that Team() returns.
    EnterMainViewsUtil::onEntered().Add([](const EnterMainViewsUtil::Arrival& arrival) {
        Updater::UpdateCmds(Team(), AchievementEvents::OfArrival(arrival.isNewDay, arrival.answer.friendNum),
                            Maker::MakeDefaultParam(arrival.time));
    });
    AccountEvents::GuildAchievementsProgressed.Add([](GuildSchema& guild, const List<AchievementStep>& steps, int64_t time) {
        Updater::UpdateGuildCmds(guild, Updater::FromSteps(steps), Maker::MakeDefaultParam(time));
    });
});

}  // namespace game
