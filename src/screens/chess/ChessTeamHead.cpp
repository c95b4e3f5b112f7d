/*
 * Writes a team and the skill of its leader into whichever widgets the layout has. The two methods
 * are independent: Show takes all from the team record, while ShowLeaderSkill needs only a race
 * and can be called again as the leader changes.
 */
#include "screens/chess/ChessTeamHead.h"

#include "account/modes/ChessDescTool.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/team/TeamWidgets.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD(ChessTeamHead, texLeagueTierIcon, infoCountry, labelRegion, labelTeamName, labelRank, labelLeaderSkill, crown)
MAY_LACK(ChessTeamHead, labelRegion, crown)

void ChessTeamHead::Show(const ChessGameTeam& team, bool tellsRegion) const {
    // The team name carries the country code within it, so it is split once for both flag and
    // label.
    const auto name = ChessGameUtil::SplitTeamName(team.teamName);
    if (infoCountry) infoCountry->SetSource(TeamRows().GetCountryDataByCode(name.country.View()));
    // A tier below 0 counts as 0: for -1 the icon of tier 0 is asked for, with lp and rank
    // unchanged.
    if (texLeagueTierIcon)
        texLeagueTierIcon->SetPicture(ChessDescTool::GetLeagueTierSmallIcon(std::max(team.leagueTier, 0), team.lp, team.rank));
    Write(labelRegion, tellsRegion
                           ? Format(Localizer::LT("code.chessmatchingview.26").View(), ChessGameUtil::GetRegionNameFromTeamId(team.teamId))
                           : String(Empty));
    if (labelTeamName) labelTeamName->SetPlainText(name.name);
    // Ranks begin at 1; for 0 or less a text without a number is written.
    Write(labelRank,
          team.rank < 1 ? Localizer::LT("code.chessmatchingview.8") : Format(Localizer::LT("code.chessmatchingview.7").View(), team.rank));
}

void ChessTeamHead::ShowLeaderSkill(int32_t leaderRace) const {
    // The qualifier is needed, since the member Show hides the free function of that name.
    game::Show(crown, leaderRace > 0);
    const ChessRaceData* race = ChessRows().FindChessRaceData(leaderRace);
    // Three cases: a race with a skill tells it, a race without one says so by its own text, and a
    // race without a row gets the general text.
    Write(labelLeaderSkill, race && race->leaderSkill > 0 ? ChessDescTool::GetSkillDesc(race->leaderSkill)
                            : race                        ? Localizer::LT("code.chessmatchingview.10")
                                                          : Localizer::LT("ui.chess.leads"));
}

}  // namespace game
