/*
 * Holds one selected actor per selector type and offers itself to other code through a pointer
 * kept per world. Targeting only stores its actor, while InPause also drives the light, the card
 * and the placeholder. Each change of the control state empties both slots, and a death empties
 * those that hold the dead actor.
 */
#include "battle/show/screen/BattleActorSelector.h"

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleSelectedActorInfo.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(BattleActorSelector, actorInfo, rootUnselected)

static PerWorld<IActorSelector*> provided;

// The fallback object inherits the do-nothing defaults of IActorSelector, so callers get a usable
// reference even where no selector was provided.
IActorSelector& ActorServiceLocator::ActorSelector() {
    static IActorSelector none;
    return *provided ? **provided : none;
}
void ActorServiceLocator::Provide(IActorSelector* selector) { *provided = selector; }

void BattleActorSelector::OnCreate() {
    ActorServiceLocator::Provide(this);
    PlayerController::Instance().ControlStateChanged.Add(this, [this](ControlState) { UnselectAll(); });
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& dead) {
        for (const auto type : {ActorSelectorType::InPause, ActorSelectorType::Targeting})
            if (GetActor(type) == &dead) Unselect(type);
    });
    GameOptionManager::Instance().RealtimeBattleStatModeChanged.Add(this, [this](RealtimeBattleStatModeType) {
        if (IActor* actor = GetActor(ActorSelectorType::InPause)) Select(ActorSelectorType::InPause, actor);  // his card makes room
    });
}
void BattleActorSelector::OnDestroy() {
    // Withdraws only itself: if another selector has been provided meanwhile, that one stays.
    if (*provided == this) ActorServiceLocator::Provide(nullptr);
}

void BattleActorSelector::Select(ActorSelectorType type, IActor* actor) {
    // A refused actor leaves the former selection untouched. Null passes, because it is how a slot
    // is emptied.
    if (actor && actor->CantBeTarget) return;
    _actors[size_t(type)] = actor;
    if (type != ActorSelectorType::InPause) return;
    // Light and card need both an actor and the pause. The placeholder depends on the actor alone.
    const bool paused = PlayerController::Instance().ControlState() == ControlState::Paused;
    SetInLight(paused ? actor : nullptr);
    Show(rootUnselected, !actor);
    if (!actorInfo) return;
    if (actor && paused) actorInfo->Show(*actor);
    else actorInfo->Close();
}
void BattleActorSelector::Unselect(ActorSelectorType type) {
    if (GetActor(type)) Select(type, nullptr);
}
void BattleActorSelector::UnselectAll() {
    // Goes through Select even for empty slots, so the card is closed and the placeholder shown in
    // any case.
    for (const auto type : {ActorSelectorType::InPause, ActorSelectorType::Targeting}) Select(type, nullptr);
}

IActor* BattleActorSelector::GetActorByPriority() const {
    // Slots are walked in enum order, so InPause, at index 0, wins over Targeting.
    for (const auto& actor : _actors)
        if (actor) return actor.Get();
    return nullptr;
}

/// The pause's colours are for all but him.
void BattleActorSelector::SetInLight(IActor* actor) {
    if (_inLight == actor) return;
    // The former actor goes back to the normal layer before the new one is lit, so a direct change
    // from one to another leaves a single actor in focus.
    if (_inLight) _inLight->SetLayer(LayerActor);
    _inLight = actor;
    if (!actor) return FocusCamera::Instance().TurnOff(*this);
    actor->SetLayer(LayerFocus);
    FocusCamera::Instance().TurnOn(*this, {0, 0, 0, 0});
}

}  // namespace game
