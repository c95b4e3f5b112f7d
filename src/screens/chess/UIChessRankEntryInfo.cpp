/*
 * Shows a league entry: team, country, tier, rank, and the record of games. OnRefresh takes the
 * team's name apart, sets the pictures, and answers the layout's questions about values and
 * conditions. IsChessTeam ties the ids of the league to those of the account, which lets an entry
 * recognise the player's own team.
 */
#include "screens/chess/UIChessRankEntryInfo.h"

#include <algorithm>

#include "account/modes/ChessDescTool.h"
#include "account/team/Session.h"
#include "chess/net/ChessGame.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/team/TeamWidgets.h"
#include "screens/rank/RankEntry.h"

namespace game {

MEMBERS(UIChessRankEntryInfo, texLeagueTierIcon, infoCountry, labelFormatters, switchers)
MAY_LACK(UIChessRankEntryInfo, infoCountry)
MEMBERS(UIChessRankEntryListElem)
MEMBERS(UIChessRankEntryList)

bool IsChessTeam(const String& chessTeamId, const String& teamId) {
    // The first bar divides: in "KR|a|b" the id is "a|b". Without a bar nothing matches, not even
    // an equal id.
    const size_t bar = chessTeamId.find('|');
    return bar != chessTeamId.npos && chessTeamId.View().substr(bar + 1) == teamId.View();
}

void UIChessRankEntryInfo::OnRefresh() {
    if (!Source()) return;
    const ChessRankEntrySchema& entry = *Source();
    // A team without a tier, at -1, is shown with the icon and name of tier 0.
    const int32_t tier = std::max(entry.leagueTier, 0);
    const auto name = ChessGameUtil::SplitTeamName(entry.teamName);
    if (infoCountry) infoCountry->SetSource(TeamRows().GetCountryDataByCode(name.country.View()));
    if (texLeagueTierIcon) texLeagueTierIcon->SetPicture(ChessDescTool::GetLeagueTierIcon(tier, entry.lp, entry.rank));
    const auto* param = GetParamAs<UIChessRankEntryInfoParam>();
    using Value = LabelFormatterValueType;
    using Condition = LabelFormatterConditionType;
    const auto valueOf = [&](Value value) -> FormatValue {
        switch (value) {
            case Value::None:
                break;
            case Value::TeamName:
                // The name is text from a team, so signs in it that the label would read as markup
                // are escaped.
                return EscapeMarkup(name.name.View());
            case Value::TeamNameNo:
                return name.nameNo;
            case Value::RegionName:
                return ChessGameUtil::GetRegionNameFromTeamId(entry.teamId);
            case Value::Rank:
                return entry.rank;
            case Value::RankRate:
                // Rank 5 of 200 gives 0.025. Without a parameter or a total it is 0, which also
                // avoids dividing by zero. Both are made floats first, as whole numbers would give
                // 0 here.
                return param && param->totalRank > 0 ? float(entry.rank) / float(param->totalRank) : 0.0f;
            case Value::LeagueTierName:
                return ChessDescTool::BuildLeagueTierName(tier, entry.lp, entry.rank, true);
            case Value::Lp:
                return entry.lp;
            case Value::BattleCnt:
                return entry.battleCnt;
            case Value::WinCnt:
                return entry.winCnt;
            case Value::LoseCnt:
                // Whatever wasn't won counts as lost: 10 games with 6 wins give 4.
                return entry.battleCnt - entry.winCnt;
            case Value::WinningRate:
                return entry.battleCnt > 0 ? float(entry.winCnt) / float(entry.battleCnt) : 0.0f;
        }
        return String(Empty);
    };
    const bool isOwn = IsChessTeam(entry.teamId, Team()._id);
    // An id without a bar can't be told to be the player's or not. isOwn is false for it, so
    // IsNotMyEntryInfo is held back here, or the entry would pass for another team's.
    const bool isKnown = entry.teamId.find('|') != entry.teamId.npos;
    AnswerLayout(valueOf, [&](Condition condition) {
        return HoldsForEntry(condition, entry.rank, isOwn) && (isKnown || condition != Condition::IsNotMyEntryInfo);
    });
}

}  // namespace game
