/*
 * Declares the lobby screen of the house war and the signs for the best houses. The screen keeps
 * little between calls: the last ranks and score, the rival's id and the answer with the top
 * rankers. ShowDay and RequestTopRankers fill these, and the public button methods read them. The
 * labels and switchers are only written to.
 */
#pragma once

#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "server/requests/GuildWarRequests.h"
#include "ui/UIInfo.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class UIGuildInfo;
class UIGuildMarkInfo;
class UITeamInfo;

/// Somebody from one of the best houses, standing behind the signs.
struct UIGuildWarTopRankerInfoSource {
    // Set takes all three together, so a sign never mixes one house's team with another's rank.
    Ptr<TeamSchema> team;
    Ptr<GuildSchema> guild;
    int32_t rank = 0;
};
class UIGuildWarTopRankerInfo : public Component {
    COMPONENT(UIGuildWarTopRankerInfo, Component)
public:
    void Set(const UIGuildWarTopRankerInfoSource& source);

private:
    Ref<UITeamInfo> infoTeam;
    Ref<UIGuildInfo> infoGuild;
    Ref<UILabel> labelRank;
};

struct GuildWarMainViewParam : ViewParam {};

/// The house war: our sign and today's rival's face each other, each with what it has won today.
class GuildWarMainView : public ViewBaseEx<GuildWarMainViewParam> {
    COMPONENT(GuildWarMainView, ViewBaseEx<GuildWarMainViewParam>)
public:
    // The code switches by the strings "Init", "Open" and "Close", so a name changed here has to
    // change there and in the switcher too.
    enum class State : int32_t { Init, Open, Close };
    void MoveToOffense();
    void MoveToDefense();
    void ShowRanking();
    void ShowReward();
    void HireMercenary();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    using Answer = GameRequest::EnterGuildWarMainView::ResponseData;
    void RequestAndRefresh();
    String WhyNoHands() const;
    void ShowDay(const Answer& answer);
    void RequestTopRankers();
    void RefreshTopRankers();

    Ref<UILabel> labelSeason, labelResetCntRemainTime, labelCloseReason, labelBattleCount, labelNotice, labelMyGuildName, labelMyGuildRank,
        labelMyGuildScore, labelMyGuildTodayScore, labelOppGuildName, labelOppGuildRank, labelOppGuildScore, labelOppGuildTodayScore;
    Ref<UIGuildMarkInfo> myGuildMark, oppGuildMark;
    Ptr<UISwitcherByString> switcherByState;
    // Its length is the limit on how many heroes are shown, and the index is also the place on the
    // stage.
    List<Ref<UIGuildWarTopRankerInfo>> topRankers;
    Ptr<UISwitcherByBool> switcherByHasTopRankers, switcherByHasOpponents, switcherCanHire;
    Ptr<UISwitcherByBool> switcherIsDone;  // all of today's battles are fought

    // From the last answer, kept for the reward popup; zero until then.
    int32_t _rank = 0, _score = 0, _totalRank = 0;
    String _oppGuildId = Empty;  // empty: no rival today
    // Null means not asked yet, or dropped because the day ended.
    Ptr<GameRequest::GetGuildWarTopRankerList::ResponseData> _topRankerCache;
};

}  // namespace game
