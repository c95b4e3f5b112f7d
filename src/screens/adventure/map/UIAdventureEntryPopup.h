#pragma once

#include <optional>

#include "account/adventure/Quest.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIQuestObjectiveList;
class UIRozoSupportInfo;
class UISquadInfo;
class UIStageInfo;
class UIWorldPointInfo;
struct StageData;
struct WorldPointData;
struct WorldPointSchema;

struct AdventureEntryOption {
    bool movePlayerToWorldPointPosition = false;  // afterwards the party stands there
};

/// Who waits at a lamp, what can be won, and the way in.
class UIAdventureEntryPopup : public UIPopupBase {
    COMPONENT(UIAdventureEntryPopup, UIPopupBase)
public:
    /// What the lamp wishes for, and how much of it the player has granted.
    struct StateByDegree {
        int32_t degree = 0;
        Ref<GameObject> stateCleared, stateNotCleared;
        Ref<UILabel> labelCleared, labelNotCleared;
        static const RecordType Type;
    };

    /// `context`: the battle is fought for it. Null: it can't be shown, and the callback has heard of it.
    static UIAdventureEntryPopup* Show(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context,
                                       AdventureEntryOption option = {}, UIPopupCallback callback = nullptr);

    const WorldPointData& PointData() const { return *_pointData; }
    const StageData& Stage() const { return *_curStageData; }  // of the chosen degree
    int32_t SquadIdx() const;
    /// With `showAlert` a refusal says why.
    bool CanDoBattle(bool showAlert) const;
    bool IsBattleCountExceededLimit() const;
    /// At the end of the frame.
    void RefreshAll() { _shouldRefreshAll = true; }

    // ---- repeated battles ----
    static String GetRepeatTypeSimpleText(int32_t repeatType);
    static String GetRepeatTypeDetailText(int32_t repeatType);  // with {0} for who leads them
    static String GetRepeatTypeCompleteText(int32_t areaId, int32_t pointUid);

    // ---- the buttons: AdventureEntryFlows.cpp ----
    bool CanPayEnergy() const;
    /// What may come and has no room. Nothing comes of a story that is told again.
    GameResources TooMuchForTheBag() const;
    void DoBattle();
    void DoContinuousBattle();
    void MoveToSquadView();
    void ShowGameResourceLocationInfoPopup();

    /// Kew brings her instruments.
    void OnSupport();

    void OnSpotPrev() { OnSpotMove(-1); }
    void OnSpotNext() { OnSpotMove(1); }

    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

protected:
    void OnLateUpdate() override;

private:
    bool Init(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context, AdventureEntryOption option);
    void Enter(bool doContinuousBattle);
    bool IsStrongEnough() const;
    void AskWhetherStrongEnough();
    void AskWhetherKewCheers(Func<void()> goOn);
    bool ShouldEnableRozoSupportBtn() const;
    void OnDoBattle(bool doContinuousBattle);
    void WatchTime();
    void ShowRemainingBattles();
    void ShowAll();
    void ShowPower();
    void ShowGoals();
    String WhyNot() const;  // empty: the battle may begin
    String Title() const;
    const EntityAndQuestRelation* NextChapter(int direction) const;
    bool IsChapterRelationBattleActive(const EntityAndQuestRelation& relation) const;
    void OnSpotMove(int direction);

    Ref<UILabel> labelWhyNot, labelTitleName, labelSquadName, labelTeamBattlePower, labelSuggestedTeamBattlePower, battleCountLabel,
        labelRemainedDailyBattleCountInitTime, repeatStory, labelBreakIntoCount;
    List<Ptr<StateByDegree>> stateByDegrees;
    Ref<GameObject> chapterObjectivesRoot;  // around them
    Ref<UITexture> texBackground;           // the field, before its lamps burn
    Ref<UISquadInfo> squadInfo;
    Ref<UIStageInfo> stageInfo;
    Ref<UIWorldPointInfo> pointInfo;
    Ref<UIQuestObjectiveList> objectiveList;
    Ref<UIRozoSupportInfo> infoSupport;
    Ref<GameObject> battleCountRoot, spotPrev, spotNext;
    UISwitcherByBool switcherHasSquad, switcherCanDoBattle, switcherHasContinuousBattle, switcherCanDoContinuousBattle, switcherSupportBtn,
        switcherSupportBuff, switcherHasBreakIntoCount;

    Ptr<WorldPointSchema> _pointSchema;
    const WorldPointData* _pointData = nullptr;
    const StageData* _curStageData = nullptr;
    std::optional<QuestObjectiveTargetContext> _questObjectiveTargetContext;
    AdventureEntryOption _option;
    Dict<String, List<int32_t>> _actorBuffOpsMap;  // what heroes have besides, whom the stage brings
    int32_t _degree = 0;
    int32_t _openPointUid = 0;  // for which it was opened; arrows lead on to others
    bool _hasPredefinedSquad = false, _shouldRefreshAll = false;
};

}  // namespace game
