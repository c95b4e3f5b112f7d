#pragma once

#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIMedalList;
class UIMedalListElem;
class UIMessageTooltip;
class UIModelViewer;
class UITeamInfo;

struct TeamViewParam : ViewParam {
    String startupMode;                                // the tab to open; empty: the first
    int32_t startupRozoCostume = -1, startupPet = -1;  // what was tried on before the player went elsewhere; -1: nothing
    int32_t startupHero = 0;                           // of those by their parts, whom he has looked at; 0: nobody
};

/// The company's playbill, and the pages behind it: its heroes by what they do, and the companion's wardrobe.
class TeamView : public ViewBaseEx<TeamViewParam> {
    COMPONENT(TeamView, ViewBaseEx<TeamViewParam>)
protected:
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override { return tabMode ? tabMode->Source() : String(Empty); }

private:
    Ref<UITabString> tabMode;
};

class TeamViewContext : public ViewContextEx<TeamView, TeamViewParam> {
    COMPONENT(TeamViewContext, ViewContextEx<TeamView, TeamViewParam>)
};

/// How others see the company: who stands for it, its name and words, its medals.
class TeamViewContextBasic : public TeamViewContext {
    COMPONENT(TeamViewContextBasic, TeamViewContext)
public:
    void OnRepActorChangeBtnClicked();
    void OnRepPetChangeBtnClicked();
    void ChangeTeamDesc();
    void ChangeTeamName();
    void ChangeTeamCountry();
    void ShowTeamRecord();
    void OnHideActorRankDetailTab(const String& key);
    void OnMedalSelected(UIMedalListElem& element);
    void OnMedalUnselected(UIMedalListElem&) { CloseTooltip(); }

protected:
    void OnEnter() override;
    void OnExit() override { CloseTooltip(); }

private:
    void Refresh();
    void CloseTooltip();

    Ref<UITeamInfo> infoTeam;
    Ref<UIModelViewer> modelRepActor, modelRepPet;
    Ref<UILabel> labelServer, labelNames;
    Ref<UITabString> tabHideActorRankDetail;
    Ref<UIMedalList> listMedal;
    Ptr<UISwitcherByBool> switcherHasMedals;
    Vec2 medalTooltipOffset;
    Ref<UIMessageTooltip> _msgTooltip;
};

}  // namespace game
