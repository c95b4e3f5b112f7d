#pragma once

#include "screens/hero/CollectionViewParam.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UIActorDetailInfo;
class UIActorFilterPopup;
class UIModelViewer;

/// Everybody who can be met on the road, whether he travels along or not.
class CollectionView : public ViewBaseEx<CollectionViewParam> {
    COMPONENT(CollectionView, ViewBaseEx<CollectionViewParam>)
public:
    void OnSelectedActor(UIActorListElem& element);
    void ShowScenes();
    /// Kew's tale of the bridge, once more.
    void MoveToIntroTutorial();
    void OpenActorDetailPopup();
    void CloseActorDetailPopup();
    /// After a page has changed the hero.
    void RefreshSelectedActorRelatedInfos();
    Ptr<ActorSchema> SelectedActorSchema() const { return listActor ? listActor->Source() : nullptr; }

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void CheckWhenBack(Func<void(bool)> callback) override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override { return tabMode ? tabMode->Source() : String(Empty); }

private:
    void RefreshDetailPopup();
    void SetupFilter();
    void SelectHero(const Func<bool(UIActorListElem&)>& wanted);

    Ref<UIActorList> listActor;
    Ref<UITabString> tabMode;
    Ref<UIActorFilterPopup> actorFilterPopup;
    Ref<UIActorDetailInfo> actorDetailPopup;
    Ptr<UISwitcherByBool> switcherVisibleActorDetailPopup, switcherLacksSomebody;
    Ptr<ActorSchema> listedAnew;  // only the list has changed: what the page tries out on him stays
};

/// One page about the chosen hero: his playbill, or what he can do.
class CollectionViewContext : public ViewContextEx<CollectionView, CollectionViewParam> {
    COMPONENT(CollectionViewContext, ViewContextEx<CollectionView, CollectionViewParam>)
public:
    virtual void OnSelectedActor(const Ptr<ActorSchema>& hero);

protected:
    Ref<UIModelViewer> modelViewer;

private:
    Ref<UIActorInfo> infoActor;
    Ref<UIActorSkillList> listSkill;
};

}  // namespace game
