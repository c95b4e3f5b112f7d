/*
 * Declares the panel for one entry of the league, and the list made of such panels. The entry
 * comes as the source; the size of the ranking, which the entry doesn't hold, comes beside it as a
 * parameter.
 */
#pragma once

#include "data/RankRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace engine {
class UITexture;
}

namespace game {

class UICountryInfo;

/// How many there are in the ranking.
struct UIChessRankEntryInfoParam : UIParam {
    explicit UIChessRankEntryInfoParam(int32_t total) : totalRank(total) {}
    // 0 means that it isn't known yet, and RankRate then stays 0.
    int32_t totalRank;
};

/// A company's place in the league.
class UIChessRankEntryInfo : public UIInfo<ChessRankEntrySchema> {
    COMPONENT(UIChessRankEntryInfo, UIInfo<ChessRankEntrySchema>)
    LAYOUT_ASKS((None, TeamName = 100, TeamNameNo, RegionName, Rank = 110, RankRate, LeagueTierName = 120, Lp, BattleCnt = 130, WinCnt,
                 LoseCnt, WinningRate),
                (Always, HasRank = 10, HasNotRank, IsMyEntryInfo = 20, IsNotMyEntryInfo))
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texLeagueTierIcon;
    Ref<UICountryInfo> infoCountry;
};
// Adds nothing to the panel; it gives the list a row type of its own.
class UIChessRankEntryListElem : public UIChessRankEntryInfo {
    COMPONENT(UIChessRankEntryListElem, UIChessRankEntryInfo)
};
class UIChessRankEntryList : public UIList<UIChessRankEntryListElem, ChessRankEntrySchema> {
    COMPONENT(UIChessRankEntryList, UIList<UIChessRankEntryListElem, ChessRankEntrySchema>)
};

/// "KR|id" is the team with that id.
bool IsChessTeam(const String& chessTeamId, const String& teamId);

}  // namespace game
