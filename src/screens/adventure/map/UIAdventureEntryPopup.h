#pragma once

#include <optional>

#include "account/adventure/Quest.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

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
    /// `context`: the battle is fought for it. Null: it can't be shown, and the callback has heard Close.
    static UIAdventureEntryPopup* Show(const Ptr<WorldPointSchema>& point, const QuestObjectiveTargetContext* context,
                                       AdventureEntryOption option = {}, UIPopupCallback callback = nullptr);

    const WorldPointData& PointData() const { return *_pointData; }
    const StageData& Stage() const { return *_curStageData; }  // of the chosen degree
    int32_t SquadIdx() const;
    /// With `showAlert` a refusal says why.
    bool CanDoBattle(bool showAlert) const;

    // ---- the buttons: AdventureEntryFlows.cpp ----
    void DoBattle();
    void DoContinuousBattle();
    void MoveToSquadView();
    void ShowGameResourceLocationInfoPopup();

private:
    void Enter(bool doContinuousBattle);
    void AskWhetherStrongEnough(bool doContinuousBattle);
    void OnDoBattle(bool doContinuousBattle);

    Ref<UILabel> labelTitleName, labelSuggestedTeamBattlePower;

    Ptr<WorldPointSchema> _pointSchema;
    const WorldPointData* _pointData = nullptr;
    const StageData* _curStageData = nullptr;
    std::optional<QuestObjectiveTargetContext> _questObjectiveTargetContext;
    AdventureEntryOption _option;
    int32_t _degree = 0;
};

}  // namespace game
