#pragma once

#include "data/RankRecords.h"
#include "engine/object/Routine.h"
#include "server/requests/ChessRequests.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class Character;
class UIChessRankEntryInfo;
class UICountryInfo;
struct UIUnifiedEventInfoSource;

struct ChessMainViewParam : ViewParam {
    bool sitsDown = false;  // at once: his game goes on without him
};

/// The table before anybody plays: how the player stands in the league, the best of the season, and the way to a game, to pieces and boxes.
class ChessMainView : public ViewBaseEx<ChessMainViewParam> {
    COMPONENT(ChessMainView, ViewBaseEx<ChessMainViewParam>)
public:
    void ClickBattle();
    void MoveToMgr();
    void MoveToShop();
    void ShowRanking();
    void ShowReward();
    void NextTopRankPage();
    void ClickChangeTeamCountry();
    void ClickOpenEventPopup();
    void OnCenterTouchEnter() { Cheer(0); }
    void OnLeftTouchEnter() { Cheer(1); }
    void OnRightTouchEnter() { Cheer(2); }

    /// What is known of the player's standing is asked for anew once it is older.
    static constexpr int64_t Fresh = 600'000;

    /// Who stands on the board, with his name beneath him.
    struct TopRankingConfig {
        Ref<GameObject> root;
        Ref<UICountryInfo> infoCountry;
        Ref<UILabel> labelRank, labelRegionName, labelTeamName;
        static const RecordType Type;
    };

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    using Standing = GameRequest::EnterChessMainView::ResponseData;
    void RequestEnterChessMainView();
    void Enter(const Standing& answer, bool hasRankData);
    void Close(const String& reason);
    void TellOfTier();
    void RefreshRankInfo();
    void RefreshFreeCoin();
    void RefreshSeasonTime();
    void RequestTopRankers();
    void ShowTopRankers();
    Routine EachSecond();
    Routine CheerInTurn();
    void Cheer(int32_t place);

    Ref<UILabel> labelCloseReason, labelSeasonRemainedTime, labelTierNotice, labelLp, labelBestScore, labelWinningStreak, labelFreeCoin,
        labelFreeCoinTime;
    Ref<UILabel> labelNextRanks;  // who comes when one asks for more
    Ref<UIChessRankEntryInfo> chessRankEntryInfo;
    Ref<UISprite> barLp, indicatorDemotion;
    Ptr<UISwitcherByBool> switcherIsOpen, switcherByHasRank, switcherHasEventAchievementSet, switcherGameGoesOn,
        switcherByHasTopRankers;  // the last: more than fit
    Ref<GameObject> btnChangeCountry;
    List<Ptr<TopRankingConfig>> topRankingConfigs;

    Ptr<ChessRankEntrySchema> _myEntry;
    int64_t _curSeasonStartTime = 0, _nextSeasonStartTime = 0, _opens = 0;
    List<Ptr<ChessRankEntrySchema>> _topRankers;
    int32_t _topRankPage = 0;
    int32_t _cheering = 0;
    float _untilCheer = 0;
    Ptr<UIUnifiedEventInfoSource> _event;
    bool _isOpen = false, _hasTopRankers = false;
};

}  // namespace game
