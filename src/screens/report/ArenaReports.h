#pragma once

#include "data/ArenaGameRecords.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/report/ReportViewContexts.h"
#include "server/requests/ArenaRequests.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UIActorInfo;

/// What the servers tell of a live game's end.
struct ArenaReportRewardParam : ReportRewardParam {
    using ActorData = GameRequest::EndArenaBattle::ActorData;
    ArenaReportRewardParam() = default;
    /// Takes over what the account learns of its heroes, too. What was won is still to be applied.
    explicit ArenaReportRewardParam(const GameRequest::EndArenaBattle::ResponseData& answer);
    /// To somebody who has missed it.
    static String HowItEnded(int32_t gameType, int32_t result);
    /// With the difficulty.
    String BossName() const;
    /// A game that went on without the player may be over: he hears how it ended, and gets his share. `done` hears whether there was one.
    /// `noMore`, once nothing else waits either. `told`: what he may still be reading; it stays above the next.
    static void CheckUnfinished(Func<void(bool)> done, Func<void()> noMore = nullptr, const String& told = Empty);

    Ptr<Arena_GameInfo> game;          // as it stood; null once the line is gone
    int32_t gameType = 0, result = 0;  // Arena::GameResultState
    int32_t tier = 0, lp = 0;
    List<int32_t> promotionSeries = Empty, demotionSeries = Empty;
    List<Ptr<ActorData>> actors = Empty;
    bool isRewardShared = false, isHelper = false;
    int32_t helpCnt = 0, helpCntOfRace = 0, helpRace = 0;
    int32_t score = 0, myRank = 0, huntRank = 0, huntScore = 0;
};

enum class BattleAwardType : int32_t { None, Dealer, Tanker, Healer };

/// Who has done most of something.
struct UIBattleAwardListElemSource {
    BattleAwardType awardType = BattleAwardType::None;
    String teamName;  // the hero's own, where only one company was led
    int32_t awardValue = 0;
    Ptr<ActorSchema> actorSchema;
};
class UIBattleAwardListElem : public UIInfo<UIBattleAwardListElemSource> {
    COMPONENT(UIBattleAwardListElem, UIInfo<UIBattleAwardListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelAwardType, labelName, labelAwardValue;
    Ref<UIActorInfo> infoActor;
    Ptr<UISwitcherByBool> switcherIsSelf;
};
class UIBattleAwardList : public UIList<UIBattleAwardListElem, UIBattleAwardListElemSource> {
    COMPONENT(UIBattleAwardList, UIList<UIBattleAwardListElem, UIBattleAwardListElemSource>)
public:
    /// The best of those whom people have led. Answers what to call them where a machine has led others; else it is empty.
    String Fill(const Arena_GameInfo* game);
};

/// After a battle that several have fought: they part on the field.
class ReportViewContextArena : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextArena, ReportViewContext)
public:
    void ExitStage() override;
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;
    ArenaReportRewardParam& Told() const { return *Param()->Reward<ArenaReportRewardParam>(); }
    virtual void PlayClearText(float duration);
    /// Only what came by chance.
    bool LiesInChest(const Ptr<GameResourceData>& thing) const override;

    Ref<UIGameResourceList> gameResourceList;
    Ref<UIBattleAwardList> awardList;
    Ref<GameObject> effectRoot, stateNoRewards;
    Ref<UILabel> labelAmong;  // whom the awards are about
    String clearEffectPath;
};

class ReportViewContextRaid : public ReportViewContextArena {
    COMPONENT(ReportViewContextRaid, ReportViewContextArena)
public:
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;

private:
    void CountHunterExp(float duration);

    Ref<UILabel> labelName, labelHunterExp, labelBossName, labelHelpCnt, labelHelpRace, labelHelpCntOfRace;
    Ref<UIProgressBar> gaugeHunterExp;
    Ref<UINumberCounter> expCounter;
    Ptr<UISwitcherByBool> switcherByHelper, switcherByIsRewardShared;
};

class ReportViewContextWorldBoss : public ReportViewContextArena {
    COMPONENT(ReportViewContextWorldBoss, ReportViewContextArena)
protected:
    void OnEnter() override;

private:
    Ref<UILabel> labelTeamLevel, labelTeamName, labelBossName, labelDegree, labelGuildScore, labelGuildScoreRank, labelHuntScore,
        labelHuntScoreRank, labelMessage;
};

class ReportViewContextDuel : public ReportViewContextArena {
    COMPONENT(ReportViewContextDuel, ReportViewContextArena)
public:
    bool PreInit(const Step& step) override;

protected:
    void OnEnter() override;
    void PlayClearText(float duration) override;

private:
    String victoryEffectPath, defeatEffectPath;
    UIWidget* Banner() const;
    String Rivals() const;
    String Rounds() const;
    bool HasRivalLeft() const;
    Ref<UIWidget> widgetVictory, widgetDefeat, widgetDraw;
    Ref<UILabel> labelRivals, labelRounds;
    Ptr<Curve> sprScaleCurve;
};

}  // namespace game
