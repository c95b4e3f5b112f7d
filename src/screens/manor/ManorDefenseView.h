#pragma once

#include "battle/rules/stage/BattleViewParam.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UINpcSpeech;

/// What a visit to the manors is about. The way back leads to the same step, squad, hired hand and tower.
struct ManorDefenseViewParam : ViewParam {
    String startupMode = "ManorList";  // the tab
    int32_t manorType = -1, degree = -1, squadSubIdx = -1;
    int32_t lastManorType = 1;                       // whichever tab is open: it stands behind all of them
    bool showGameResourceLocationInfoPopup = false;  // the player has gone for lamp oil, and still lacks it
    int32_t mercenaryType = -1, materialType = -1;   // who is being taught, and what he needs for it
    bool showUpgradePopup = false;
    int32_t towerType = -1;
    Ptr<BattleViewOutput> battleViewOutput;
};

/// Manors that the dark likes: which one is held, by whom, behind which towers, and who comes for soup.
class ManorDefenseView : public ViewBaseEx<ManorDefenseViewParam> {
    COMPONENT(ManorDefenseView, ViewBaseEx<ManorDefenseViewParam>)
public:
    /// The house itself, behind everything; and who stands before it.
    void ShowManor(int32_t manorType, int32_t squadIdx);
    int32_t ManorType() const { return Param()->lastManorType; }

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override { return tabMenu ? tabMenu->Source() : String("ManorList"); }

private:
    void PlaceFigures();

    Ref<UITabString> tabMenu;
    Ref<UINpcSpeech> npcSpeech;
    int32_t _squadIdx = -1;
};

class ManorDefenseViewContext : public ViewContextEx<ManorDefenseView, ManorDefenseViewParam> {
    COMPONENT(ManorDefenseViewContext, ViewContextEx<ManorDefenseView, ManorDefenseViewParam>)
};

}  // namespace game
