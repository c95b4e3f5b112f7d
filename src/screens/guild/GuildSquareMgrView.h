#pragma once

#include "screens/guild/UIGuildOrnamentInfo.h"
#include "screens/guild/UIGuildSquareInfo.h"
#include "screens/parts/flow/PauseAfterDeeds.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UIModelViewer;
struct GuildSquareConfig;

struct GuildSquareMgrViewParam : ViewParam {
    String startupMode = "Main";                                       // a tab's key: "Main", "OrnamentList" or "OrnamentSet"
    int32_t startupGuildSquareType = 0, startupGuildOrnamentType = 0;  // chosen at first; 0: the one that is there, or the first
    int32_t startupOrnamentSize = 0;                                   // those that are listed; 0: all
};

/// What the yard of the player's house is like, and what stands where in it.
class GuildSquareMgrView : public ViewBaseEx<GuildSquareMgrViewParam> {
    COMPONENT(GuildSquareMgrView, ViewBaseEx<GuildSquareMgrViewParam>)
public:
    void OnEvent_TabClick(const String& tab) { Param()->startupMode = tab; }
    void CheckWhenBack(Func<void(bool)> callback) override;

protected:
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override { return Param()->startupMode; }

private:
    Ref<UITabString> tabMenu;
    int32_t _oldGuildSquareType = 0;
};

class GuildSquareMgrViewContext : public ViewContextEx<GuildSquareMgrView, GuildSquareMgrViewParam> {
    COMPONENT(GuildSquareMgrViewContext, ViewContextEx<GuildSquareMgrView, GuildSquareMgrViewParam>)
public:
    virtual void CheckWhenBack(Func<void(bool)> callback) { callback(true); }
};

/// All yards there are.
class GuildSquareMgrViewContextMain : public GuildSquareMgrViewContext {
    COMPONENT(GuildSquareMgrViewContextMain, GuildSquareMgrViewContext)
public:
    void OnSelect(UIGuildSquareListElem& row) { Choose(row.Source()); }
    void Change();
    void ShowWhereFrom();

protected:
    void OnEnter() override;
    void OnUpdate() override;

private:
    void Choose(int32_t square);

    Ref<UIGuildSquareInfo> infoCurrentGuildSquareInfo;
    Ref<UIGuildSquareList> listGuildSquare;
    Ref<UILabel> labelGuildSquareNum;
    Ptr<UISwitcherByBool> switcherHasKeys, switcherIsOver;
    int32_t chosen = 0;
};

/// All ornaments there are.
class GuildSquareMgrViewContextOrnamentList : public GuildSquareMgrViewContext {
    COMPONENT(GuildSquareMgrViewContextOrnamentList, GuildSquareMgrViewContext)
public:
    void OnChangeFilter(int32_t filterSize);
    void OnSelect(UIGuildOrnamentListElem& row) { Choose(row.Source()); }
    void OnDrag(Vec2 delta);
    void ShowWhereFrom();

protected:
    void OnEnter() override;

private:
    void Choose(int32_t ornament);

    float modelViewerRotationSensitivity = 0.6f;
    Ref<UITabInt> tabFilter;
    Ref<UIGuildOrnamentInfo> infoSelectedOrnament;
    Ref<UIGuildOrnamentList> listOrnaments;
    Ref<UILabel> labelOrnamentNum;
    Ref<UIModelViewer> modelViewer;
    int32_t chosen = 0;
};

/// The plan that a place is shown by, and the one that was chosen on it.
struct UIGuildSquarePlaceInfoParam : UIParam {
    Ptr<GuildSquareSchema> guildSquareSchema;
    int32_t chosen = 0;
};
/// A place on the plan, by its number. It stands where it is in the yard.
class UIGuildSquarePlaceInfo : public UIInfo<int32_t> {
    COMPONENT(UIGuildSquarePlaceInfo, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByBool> switcherByOrnamentExists, switcherByChosen;
    Ref<UISprite> sprOrnament;
    Vec2 refPosTargetSize;  // of the picture that it stands on
    Ref<UILabel> labelPlaceNum;
};
class UIGuildSquarePlaceList : public UIList<UIGuildSquarePlaceInfo, int32_t> {
    COMPONENT(UIGuildSquarePlaceList, UIList<UIGuildSquarePlaceInfo, int32_t>)
};

/// What stands where. The server hears of it when the player leaves the plan.
class GuildSquareMgrViewContextOrnamentSet : public GuildSquareMgrViewContext {
    COMPONENT(GuildSquareMgrViewContextOrnamentSet, GuildSquareMgrViewContext)
public:
    void OnSelectPlace(UIGuildSquarePlaceInfo& place);
    void OnSelectOrnament(UIGuildOrnamentListElem& row);
    void Set();
    void Unset();
    void Turn();
    void CheckWhenBack(Func<void(bool)> callback) override { SyncGuildSquarePlaces(std::move(callback)); }

protected:
    void OnEnter() override;
    void OnExit() override;
    void OnUpdate() override;

private:
    void TakePlan();
    void MergePlan();
    void ShowPlan();
    void ShowPlace();
    void ShowOrnament();
    void ShowTurned();
    /// Why what is chosen can't be put there as it is turned; null: it can.
    const char* WhyNotSet() const;
    /// At other places.
    int32_t CountElsewhere(int32_t ornament) const;
    /// The house has one that stands at no other place.
    bool IsInStore(int32_t ornament) const;
    int32_t FirstPlace(const GuildSquareConfig& config) const;
    void SyncGuildSquarePlaces(Func<void(bool)> callback);

    Ref<UIGuildSquareInfo> infoCurrentGuildSquare;
    Ref<UIGuildSquarePlaceList> listPos;
    Ref<UIGuildOrnamentInfo> infoSelectedOrnament;
    Ref<UIGuildOrnamentList> listOrnaments;
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> labelPlace, labelWhyNot;
    Ptr<UISwitcherByBool> switcherByCanUnset, switcherByCanSet, switcherHasKeys;

    Ptr<GuildSquareSchema> _taken, _clonedGuildSquareSchema;  // the house's plan as it was known here, and as it is being changed
    Ptr<GuildSquareSchema> _sent;                             // as the server will have it; null: it has answered
    int32_t place = 0, ornament = 0, rotation = 180;
    PauseAfterDeeds pause;
};

}  // namespace game
