/*
 * Keeps the list of actors on the stage, answers searches over it and runs the focus moments in
 * which some actors are lit and the rest dimmed. Searches that miss the net id cache walk the list
 * from the front, so the earliest listed match wins. BeginFocusTime stores a state and darkens the
 * others, AddFocusTimeTarget brings more actors into the light, and the full light returns when
 * EndFocusTime or the cleanup in OnLateUpdate takes the last state away. OnLateUpdate also runs
 * the late rounds over a copy of the list.
 */
#include "battle/rules/actor/ActorManager.h"

#include <algorithm>
#include <unordered_map>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/actor/IStage.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(ActorManager)

void ActorManager::Add(IActor& actor) {
    // An actor that is already listed is left alone, so a second Add raises no second ActorAdded.
    for (const auto& known : _actors)
        if (known.Get() == &actor) return;
    // Listed before the event, so listeners that search the manager already find the newcomer.
    _actors.push_back(&actor);
    ActorAdded(actor);
}
void ActorManager::RemoveActor(IActor& actor) {
    if (!HasInstance()) return;
    // Entries whose actor is already gone are swept out in the same pass, and they count as a
    // removal too.
    const bool isListed = std::erase_if(Instance()._actors, [&](const auto& known) { return !known || known.Get() == &actor; }) > 0;
    if (isListed && !actor.Object().IsDying()) Instance().ActorDestroyed();  // a scene that ends decides nothing
}

/// The first of them of whom that is true. Panels ask in every frame, and a Func would take memory each time.
template <class Actors, class Filter>
static IActor* First(const Actors& actors, const Filter& filter) {
    // References can turn empty while they are listed, so they are tested before the filter may
    // touch the actor.
    for (const auto& actor : actors)
        if (actor && filter(*actor)) return actor.Get();
    return nullptr;
}
IActor* ActorManager::FindActorByFilter(const Func<bool(const IActor&)>& filter) const { return First(_actors, filter); }
namespace {

/// Where those were found whom servers call by a number: they are asked for several times a blow.
struct KnownByNetId {
    explicit KnownByNetId(World&) {}
    std::unordered_map<int32_t, Ref<IActor>> actors;
};

}  // namespace

IActor* ActorManager::FindActorByNetId(int32_t netId) const {
    constexpr size_t Most = 1000;  // then those who have gone are forgotten
    if (netId == 0) return nullptr;
    // The cache belongs to the world and not to this object, which is why a const search can fill
    // it.
    auto& known = GetWorld().Service<KnownByNetId>().actors;
    if (const auto found = known.find(netId); found != known.end()) {
        IActor* actor = found->second.Get();
        // A cached entry is just a hint: its actor may be gone or dying, or may carry another
        // number by now. In those cases the list is searched again and a hit overwrites the entry.
        if (actor && actor->NetId == netId && !actor->Object().IsDying()) return actor;
    }
    IActor* actor = First(_actors, [netId](const IActor& one) { return one.NetId == netId; });
    // Emptied before the insertion, so the map never grows past 1000 entries. Misses are not
    // stored: an unknown number costs a full walk of the list each time.
    if (known.size() >= Most) known.clear();
    if (actor) known[netId] = actor;
    return actor;
}
IActor* ActorManager::FindActorByActorId(std::string_view actorId) const {
    // Without the test for an empty id, the search would match the first actor that has no id of
    // its own.
    return actorId.empty() ? nullptr : First(_actors, [actorId](const IActor& actor) { return actor.Parameter().ActorId() == actorId; });
}
IActor* ActorManager::FindActorByRaceType(int32_t raceType) const {
    return First(_actors, [raceType](const IActor& actor) { return actor.Parameter().RaceType() == raceType; });
}
IActor* ActorManager::FindActorByTag(int32_t bits) const {
    return First(_actors, [bits](const IActor& actor) { return actor.HasTag(bits); });
}

void ActorManager::DestroyAll(const Func<bool(const IActor&)>& filter) {
    // Works on a copy, because destroying an actor can lead to RemoveActor, which shrinks _actors
    // in the middle of the walk. The latest to come goes first, and entries are tested again at
    // their turn since one actor's end may take others with it.
    const List<Ref<IActor>> all = _actors;
    for (size_t i = all.size(); i-- > 0;)
        if (all[i] && (!filter || filter(*all[i]))) all[i]->DestroyActor(0);
}

/// Whom one fights: not things, not those who only show themselves.
static bool Fights(const IActor& actor) {
    return !actor.HasTag(ShownActor) && !ActorTypeUtil::IsNonCharacterType(actor.ActorType) && !actor.IsTrap() && !actor.IsSwitch() &&
           !actor.IsDead();
}
bool ActorManager::HasEnemy(const IActor& actor) const {
    // A treasure box counts as an enemy just for those who may open it; for others a stage with
    // nothing but boxes left has no enemy.
    return First(_actors, [&](const IActor& other) {
        return Fights(other) && actor.IsEnemyOf(other) && (!other.IsTreasureBox() || ActorExtensions::MayOpenTreasures(actor));
    }) != nullptr;
}
bool ActorManager::HasEnemyByTeamFlag(TeamFlagType teamFlag, bool includeNeutralActor) const {
    using enum TeamFlagType;
    // One's own side never counts. Without neutrals, Green and Yellow are left out as well. With
    // them, every other side counts except that Red and Yellow ignore each other: Red then finds
    // Green but not Yellow, while Green finds both.
    const auto counts = [&](TeamFlagType side) {
        if (side == teamFlag) return false;
        if (!includeNeutralActor) return side != Green && side != Yellow;
        return !(teamFlag == Red && side == Yellow) && !(teamFlag == Yellow && side == Red);
    };
    return First(_actors, [&](const IActor& other) { return Fights(other) && counts(other.TeamFlag); }) != nullptr;
}

// ---- focus time ----

/// Things belong to the place: they stay when fighters go out of sight for somebody's entrance.
static int OwnLayer(const IActor& actor) { return actor.ActorType == ActorType::Prop ? LayerProp : LayerActor; }
// Being in the light means two things at once: not faded, and drawn on the focus layer. Out of it,
// an actor is faded and back on its own layer.
static void Show(IActor& actor, bool inLight) {
    actor.RenderingSystem().Fade(!inLight);
    actor.SetLayer(inLight ? LayerFocus : OwnLayer(actor));
}

bool ActorManager::BeginFocusTime(IActor& actor) {
    const AIFocusTimeModeType mode = IStage::CurrentRules().AiFocusTimeMode();
    // What goes by steps must go the same way where nobody looks. A cutscene has a light of its own.
    if (FocusTimeBegan.IsEmpty() || BattleManualUpdator::IsActivating() || HoldsActions || mode == AIFocusTimeModeType::Off) return false;
    FocusTimeBegan(actor);
    // True is returned here with no state kept: listeners have heard of the moment, but nobody is
    // dimmed and nobody has to wait for it.
    if (!GameOptionExtension::ShouldDoFadeFocus(mode, actor)) return true;
    // The state must exist before the loop below, which spares whoever IsInFocusTime reports;
    // otherwise the actor would be dimmed again right after being lit. Invokers and targets of
    // other running moments stay lit for the same reason.
    AddFocusTimeState(actor, false);
    Show(actor, true);
    Darkened(true);
    for (const auto& other : _actors)
        if (other && !other->HasTag(ModelViewerActor) && !IsInFocusTime(*other) && !IsInFocusTimeAsTarget(*other)) Show(*other, false);
    return true;
}

void ActorManager::EndFocusTime(IActor& actor) {
    // Makes a second call, or one for an actor without a state, do nothing, so FocusTimeEnded is
    // not raised for it.
    if (!IsInFocusTime(actor)) return;
    RemoveFocusTimeState(actor);
    if (_focusTimeStates.empty()) LightEverybody();
    else actor.RenderingSystem().Fade(true);  // the moment is another's now
    FocusTimeEnded(actor);
}
void ActorManager::LightEverybody() {
    for (const auto& actor : _actors) {
        // Model viewer actors are passed over here just as in BeginFocusTime, so their fade and
        // layer stay untouched by focus moments.
        if (!actor || actor->HasTag(ModelViewerActor)) continue;
        actor->RenderingSystem().Fade(false);
        actor->SetLayer(OwnLayer(*actor));
    }
    Darkened(false);
}

void ActorManager::AddFocusTimeState(IActor& actor, bool forced) {
    // One state per invoker at most. A repeated call changes nothing, not even the forced mark of
    // the state that is there.
    if (!IsInFocusTime(actor)) _focusTimeStates.push_back({&actor, {}, forced});
}
void ActorManager::RemoveFocusTimeState(IActor& actor) {
    std::erase_if(_focusTimeStates, [&](const FocusTimeState& state) { return state.invoker == &actor; });
}
void ActorManager::AddFocusTimeTarget(IActor& invoker, IActor& target) {
    for (FocusTimeState& state : _focusTimeStates) {
        // A target is listed and lit once however often it is struck. If the invoker has no state,
        // nothing happens.
        if (state.invoker != &invoker || std::find(state.targets.begin(), state.targets.end(), &target) != state.targets.end()) continue;
        state.targets.push_back(&target);
        Show(target, true);
    }
}

bool ActorManager::IsInFocusTime(const IActor& actor) const {
    return std::any_of(_focusTimeStates.begin(), _focusTimeStates.end(), [&](const auto& state) { return state.invoker == &actor; });
}
bool ActorManager::IsInFocusTimeAsTarget(const IActor& target) const {
    return std::any_of(_focusTimeStates.begin(), _focusTimeStates.end(), [&](const auto& state) {
        return std::find(state.targets.begin(), state.targets.end(), &target) != state.targets.end();
    });
}
bool ActorManager::IsFocusTimeForced() const {
    return std::any_of(_focusTimeStates.begin(), _focusTimeStates.end(), [](const auto& state) { return state.forced; });
}
bool ActorManager::ShouldStopByFocusTime(const IActor& actor) const {
    // Invokers and targets keep moving even when a forced state stops everybody else.
    if (_focusTimeStates.empty() || IsInFocusTime(actor) || IsInFocusTimeAsTarget(actor)) return false;
    // A forced state stops the others whatever the mode and options say; otherwise those decide
    // for the actor in question.
    return IsFocusTimeForced() || GameOptionExtension::ShouldStopMotion(IStage::CurrentRules().AiFocusTimeMode(), actor);
}

void ActorManager::LateUpdate(const std::vector<Ref<IActor>>& actors) {
    // A round is finished for all actors before the next one starts, so a LateUpdate handler can
    // count on every BeginLateUpdate being over. References are tested in each round because a
    // handler may destroy somebody.
    for (UpdateEvent<> ActorEvents::* round : {&ActorEvents::BeginLateUpdate, &ActorEvents::LateUpdate, &ActorEvents::EndLateUpdate})
        for (const auto& actor : actors)
            if (actor) (actor->Events().*round)();
    // Commands leave after all three rounds, so nothing a round still does to another actor comes
    // after the sending.
    for (const auto& actor : actors)
        if (actor) actor->SendCommands();
}
void ActorManager::OnLateUpdate() {
    // Whoever is gone takes his moment with him.
    if (std::erase_if(_focusTimeStates, [](const FocusTimeState& state) { return !state.invoker; }) && _focusTimeStates.empty())
        LightEverybody();
    // The focus cleanup above runs even while the manual updator is activating; just the rounds
    // are left out.
    if (BattleManualUpdator::IsActivating()) return;
    _tempActors.assign(_actors.begin(), _actors.end());  // whoever comes or goes meanwhile doesn't disturb the rounds
    LateUpdate(_tempActors);
    // Lets go of the references but keeps the vector's memory, so the next frame can fill it
    // without allocating.
    _tempActors.clear();
}

}  // namespace game
