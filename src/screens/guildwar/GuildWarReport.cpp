// What an attack on a fort leads to, and the page that tells of it.

#include <numeric>

#include "account/guild/GuildWarDeals.h"
#include "account/guild/GuildWarHours.h"
#include "account/team/Session.h"
#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/BattleEnd.h"
#include "core/TimeUtil.h"
#include "data/GuildWarRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "screens/report/ReportViewContexts.h"
#include "server/ApplyAnswer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

// Turns the end of a battle into a report. An attack that was given up becomes a plain Defeat and
// no result is sent; one that was won or lost is sent to the server, and the answer fills in
// score, team name and rewards.
void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const auto* mode = Stage::CurrentMode().As<GameMode_GuildWarOffense>();
    if (outcome.gaveUp || !mode) {  // the fort may be attacked again, as if nothing had been
        report.reportType = ReportType::Defeat;
        return;
    }
    // Made before the request, because the answer handler below writes into it without a check.
    report.guildWarOffense = std::make_shared<ReportViewParam::GuildWarOffenseParam>();
    report.guildWarOffense->maxArea = mode->MaxAreaCount();
    report.guildWarOffense->areaClearTimes = mode->AreaClearTimes();
    const bool isWon = outcome.IsWon();
    // The starting value is what a lost attack adds to the cleared areas: times of 40 and 35 with
    // a PlayTime of 12 give 87, a win with the same times gives 75. Its type is also the type of
    // the sum, so a plain int here would cut the fractions.
    report.playTime = std::accumulate(mode->AreaClearTimes().begin(), mode->AreaClearTimes().end(), isWon ? 0 : mode->PlayTime());
    // After a win no area is left unfinished, so the counts of enemies and kills are sent as 0.
    BattleEnd::Send<GameRequest::EndGuildWarOffense>(
        report,
        {mode->AreaClearTimes(), isWon ? 0 : mode->EnemyNumInCurArea(), isWon ? 0 : mode->KillNumInCurArea(), outcome.battle->battleSeed},
        [](const auto& answer, ReportViewParam& report) {
        report.guildWarOffense->score = answer->score;
        report.guildWarOffense->teamName = answer->teamName;
        report.rewardParams->rewards = answer->rewards;
        report.rewardParams->rewardApplyResult = ApplyAnswer(*answer, GuildWarDeals::EndAttack());
    });
}

/// Tomorrow others stand in their forts, or another house is the rival.
bool IsFromYesterday(const BattleViewParam& battle) {
    const GuildWarFortressSchema& fort = *battle.As<GuildWarBattle>()->fortress;
    const GuildWarHours now = GuildWarHours::At(Now());
    // Having no season now also counts as too late, and that test must stay first because the next
    // one dereferences the season. A fort of day 4 is from yesterday once the day is 5, and so is
    // one of another season.
    return !now.season || fort.season != now.season->season || fort.day != now.day;
}

// Won and lost share one report type, since a lost attack may have cleared some areas and scored.
// Tell replaces it with Defeat for an attack that was given up. The last pair ties IsFromYesterday
// to another question on leaving.
const BattleEnd attack(BattleContentsType::GuildWar, Tell,
                       {.won = ReportType::GuildWarOffense,
                        .lost = ReportType::GuildWarOffense,
                        .leaveQuestion = "ui.war.leave",
                        .otherwise = {IsFromYesterday, "ui.war.leavelate"}});

}  // namespace

/// How far one has come in another's fort, and what it is worth to the house.
class ReportViewContextGuildWarOffense : public ReportViewContextCleared {
    COMPONENT(ReportViewContextGuildWarOffense, ReportViewContextCleared)
protected:
    void OnEnter() override;

private:
    Ref<UILabel> labelGuildName, labelTeamName, labelOpponentTeamName, labelScore, labelAreaClearTimes, labelAreaProgress;
};
MEMBERS(ReportViewContextGuildWarOffense, labelGuildName, labelTeamName, labelOpponentTeamName, labelScore, labelAreaClearTimes,
        labelAreaProgress)

void ReportViewContextGuildWarOffense::OnEnter() {
    const TeamSchema& team = Team();
    // Read without a null check: this context relies on Tell having made it, which it does except
    // where it sets the report to Defeat.
    const ReportViewParam::GuildWarOffenseParam& attack = *Param()->guildWarOffense;
    if (labelGuildName) labelGuildName->SetPlainText(team.guild ? team.guild->name : String("-"));
    if (labelTeamName) labelTeamName->SetPlainText(team.name);
    if (labelOpponentTeamName)
        labelOpponentTeamName->SetPlainText(Localizer::LTFormat("code.reportviewcontextguildwaroffense.1", attack.teamName));
    Write(labelScore, Localizer::LTFormat("code.reportviewcontextguildwaroffense.2", Format("{0:N0}", attack.score)));
    // Areas cleared out of all there are: two times and a maxArea of 5 show "2/5".
    Write(labelAreaProgress, Format("{0}/{1}", attack.areaClearTimes.size(), attack.maxArea));
    // Without a cleared area a fixed text stands alone, since the loop below then adds nothing.
    String times = attack.areaClearTimes.empty() ? Localizer::LT("code.reportviewcontextguildwaroffense.5") : String(Empty);
    int32_t room = 0;
    for (const float time : attack.areaClearTimes) {
        ++room;
        if (room > 1) times += "\n";
        // A room whose time isn't above 0 gets a line without a time. Otherwise the seconds are
        // cut, not rounded: 41.9 becomes 41. Rooms are counted from 1, and a line break goes
        // before each but the first.
        times += time > 0 ? Localizer::LTFormat("code.reportviewcontextguildwaroffense.3", room, int32_t(time))
                          : Localizer::LTFormat("code.reportviewcontextguildwaroffense.4", room);
    }
    Write(labelAreaClearTimes, times);
    Switch(switcherRetryExists, false);
    SetRewards(gameResourceList, stateBagIsFull, stateNoRewards);
    // Called last, so the base class starts with the retry switch off and the rewards already set.
    ReportViewContextCleared::OnEnter();
}

}  // namespace game
