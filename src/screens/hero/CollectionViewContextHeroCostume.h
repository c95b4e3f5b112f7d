#pragma once

#include "screens/hero/CollectionView.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "ui/UISwitcher.h"

namespace game {

/// Every costume of a hero, on himself.
class CollectionViewContextHeroCostume : public CollectionViewContext {
    COMPONENT(CollectionViewContextHeroCostume, CollectionViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnTouch(bool isDown);
    void OnDrag(Vec2 delta);
    void ChangeOrientationPortrait();
    /// Where the costume can be got.
    void ShowWhere();

protected:
    void OnStartup() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void TryOn();

    Ref<UICostumeWardrobe> wardrobe;
    Ptr<UISwitcherByBool> switcherIsOwned, switcherIsFound, switcherHasHero;
    bool isTap = false;  // he bows to a touch that didn't turn him
};

}  // namespace game
