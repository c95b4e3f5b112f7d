/*
 * Declares the view in which a player sets how hard the boss is and then creates or joins a game,
 * together with the list of top rankers. The season's data is reached through a pointer that may
 * be null, while the boss, the degree and the helper choice are kept as members between calls. A
 * row of the ranker list is filled from a plain record, so it needs nothing from the view.
 */
#pragma once

#include "data/WorldBossRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
// These types are named here only inside Ref members, so a declaration is enough; code that calls
// into them has to include their headers.
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIArenaRewardInfo;
class UIAsyncTexture;
class UIWorldBossDifficultyList;
class UIWorldBossDifficultyListElem;
struct WorldBossData;

struct WorldBossViewParam : ViewParam {
    int32_t selectedDegree = -1;  // shown first; -1: the one that the player chose last
};

/// A company that nobody has beaten this week.
struct UIWorldBossTopRankerListElemSource {
    // The initializer belongs to guildName alone; teamName is default-constructed.
    String teamName, guildName = Empty;
    int32_t guildMark = 0, repActorRace = 0;
};
class UIWorldBossTopRankerListElem : public UIInfo<UIWorldBossTopRankerListElemSource> {
    COMPONENT(UIWorldBossTopRankerListElem, UIInfo<UIWorldBossTopRankerListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelTeamName, labelGuildName;
    Ref<UISprite> sprGuildMark;
    Ref<UITexture> texPortrait;
    Ptr<UISwitcherByBool> switcherByHasGuild;
};
class UIWorldBossTopRankerList : public UIList<UIWorldBossTopRankerListElem, UIWorldBossTopRankerListElemSource> {
    COMPONENT(UIWorldBossTopRankerList, UIList<UIWorldBossTopRankerListElem, UIWorldBossTopRankerListElemSource>)
};

/// The great boss of the season, and how hard one wants him.
class WorldBossView : public ViewBaseEx<WorldBossViewParam> {
    COMPONENT(WorldBossView, ViewBaseEx<WorldBossViewParam>)
public:
    void DecDifficultyStep();
    void IncDifficultyStep();
    void OnDifficulty(UIWorldBossDifficultyListElem& elem);
    void ToggleHelper();
    void CreateGame();
    void AutoJoin();
    void ShowScoreRanking();
    void ShowSupplyList();
    void ShowTip();
    void ShowCommonRewardRule();
    void ClickCommonReward();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    const WorldBossData* Season() const;  // null until the server has answered
    int32_t GameTypeNow() const;
    int32_t MaxDegree() const;
    void Enter();
    void Init(const Ptr<WorldBossSchema>& worldBoss);
    void ConnectToYard();
    void SetDegree(int32_t value);
    void ShowRewards();
    void LightWays();
    // Takes the season by reference, so a caller that has it from Season() must rule out null
    // first.
    void ShowBoss(const WorldBossData& season, int32_t degree);
    void Refresh();
    void WaitForSeason();
    void ShowTopRankers();
    // The work comes in as a callback, so whatever has to follow the beginning belongs inside it
    // and not after the call.
    void MayBegin(Func<void()> then);

    Ref<UILabel> labelBossName, labelBossSubName, labelCommonReward, labelSuggestedTeamBattlePower, labelOwnBattlePower, labelTopScore,
        labelMaxEntryNum, labelControlHeroNum, labelSuccessCount, labelDegree, labelStep, labelRemainedResetTime, labelRemainedWaitTime;
    Ref<UIProgressBar> sliderDifficultyStep;
    List<Ref<GameObject>> candles = Empty;  // one for each step; those up to the chosen one burn
    Ref<UIWorldBossDifficultyList> listDifficulties;
    Ref<UIWorldBossTopRankerList> topRankers;
    Ref<UIArenaRewardInfo> rewardInfo;
    Ptr<UISwitcherByBool> switcherByIsKnown, switcherByCanPlay, switcherByJoinAsHelper, switcherByIsOpen, switcherByCanGetCommonReward,
        switcherHasEasier, switcherHasHarder;

    Ptr<WorldBossSchema> _worldBoss;
    // The degree starts at -1, like selectedDegree in the param, so that 0 isn't mistaken for
    // "nothing chosen yet".
    int32_t _degree = -1, shownBoss = 0;
    bool isHelper = false;
};

}  // namespace game
