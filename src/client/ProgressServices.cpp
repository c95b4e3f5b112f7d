#include "account/economy/AccountEvents.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "client/Client.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "screens/startup/EnterMainViewsUtil.h"
#include "screens/startup/LoginViewUtil.h"

namespace game {

/// What costs and rewards report counts for achievements, and so do arrivals and first heroes.
static const StartupHook progress(310, "achievements", [](Client&) {
    using Maker = AchievementProgressUpdaterParamMaker;
    using Updater = AchievementProgressUpdater;
    AccountEvents::AchievementsProgressed.Add([](TeamSchema& team, const List<AchievementStep>& steps, int64_t time) {
        Updater::UpdateCmds(team, Updater::FromSteps(steps), Maker::MakeLoginTeamParam(team, time));
    });
    LoginViewUtil::onTeamCreated().Add([](TeamSchema& team, int64_t time) {
        Updater::UpdateCmds(team, AchievementEvents::OfNewTeam(team.actors), Maker::MakeLoginTeamParam(team, time));
    });
    EnterMainViewsUtil::onEntered().Add([](const EnterMainViewsUtil::Arrival& arrival) {
        Updater::UpdateCmds(Session::Instance().Team(), AchievementEvents::OfArrival(arrival.isNewDay, arrival.answer.friendNum),
                            Maker::MakeDefaultParam(arrival.time));
    });
    AccountEvents::EnergyUsed.Add([](TeamSchema& team, int32_t amount, int64_t time) {
        SeasonPassUtil::ProcessDailyAction(team.seasonPasses, SeasonPassDailyActionType::EnergyCost, amount, time);
    });
    AccountEvents::GuildAchievementsProgressed.Add([](GuildSchema& guild, const List<AchievementStep>& steps, int64_t time) {
        Updater::UpdateGuildCmds(guild, Updater::FromSteps(steps), Maker::MakeDefaultParam(time));
    });
});

}  // namespace game
