/*
 * Lets the player try a hero's costumes on the model, and turn it or make it bow. OnSelectedActor
 * gives the wardrobe a copy of the hero; the wardrobe's ChosenEvent then leads to TryOn, which
 * sets the switchers and dresses the model. A costume to begin with travels in the view parameter
 * and is used once.
 */
#include "screens/hero/CollectionViewContextHeroCostume.h"

#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "engine/object/Members.h"
#include "showcase/UIModelViewer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(CollectionViewContextHeroCostume, wardrobe, switcherIsOwned, switcherIsFound, switcherHasHero)
METHODS(CollectionViewContextHeroCostume, OnTouch, OnDrag, ChangeOrientationPortrait, ShowWhere)

void CollectionViewContextHeroCostume::OnStartup() {
    if (wardrobe) wardrobe->ChosenEvent.Add(this, [this] { TryOn(); });
}

/// Whoever leaves the book from here comes back to the same costume. From another page it would be put on somebody else.
void CollectionViewContextHeroCostume::OnExit() {
    if (ViewLoader::Instance().IsLoading() && wardrobe && wardrobe->Chosen())
        Param()->startupSelectedCostumeType = wardrobe->Chosen()->costumeType;
}

void CollectionViewContextHeroCostume::OnCleanup() {
    if (!wardrobe) return;
    // Unsubscribed before the wardrobe is emptied, so that Clear() can't bring on TryOn with
    // nothing chosen.
    wardrobe->ChosenEvent.RemoveAllOf(this);
    wardrobe->Clear();
}

void CollectionViewContextHeroCostume::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    // Goes first, as it dresses the model in the hero's own costume; done later, it would undo
    // what TryOn has put on.
    CollectionViewContext::OnSelectedActor(hero);
    Switch(switcherHasHero, hero->_id != NilId);
    // The copy keeps the wardrobe's changes off the list's record. Putting -1 back keeps the next
    // hero from being given this costume.
    if (wardrobe) wardrobe->Show(hero->Clone(), std::exchange(Param()->startupSelectedCostumeType, -1));
}

void CollectionViewContextHeroCostume::TryOn() {
    const UIActorCostumeInfoSource& chosen = *wardrobe->Chosen();
    const RaceData* race = RowOf::Race(chosen.raceType);
    const RaceData_CostumeData* costume = race ? race->FindCostumeData(chosen.costumeType) : nullptr;
    Switch(switcherIsOwned, !chosen.isLocked);
    // A locked costume without conditions turns this on; a locked one with a condition leaves both
    // switchers off.
    Switch(switcherIsFound, chosen.isLocked && costume && costume->condDatas.empty());  // others are earned: what it takes stands above
    if (modelViewer) modelViewer->SetActorRaceType(wardrobe->Chosen()->raceType, wardrobe->Chosen()->costumeType).Refresh();
}

void CollectionViewContextHeroCostume::ShowWhere() {
    if (wardrobe) wardrobe->ShowWhere();
}

void CollectionViewContextHeroCostume::OnTouch(bool isDown) {
    // Pressing sets isTap, dragging clears it, and letting go with it still set is a tap.
    if (!isDown && isTap && modelViewer) modelViewer->ChangeCharacterState("victory1");
    isTap = isDown;
}

void CollectionViewContextHeroCostume::OnDrag(Vec2 delta) {
    constexpr float TurnsByUnit = 0.6f;  // degrees
    isTap = false;
    // A drag of 100 units turns him by 60 degrees.
    if (modelViewer) modelViewer->RotateModel(delta.x * TurnsByUnit, false);
}

void CollectionViewContextHeroCostume::ChangeOrientationPortrait() {
    if (wardrobe) wardrobe->LookCloser([param = Param()](int32_t costume) { param->startupSelectedCostumeType = costume; });
}

}  // namespace game
