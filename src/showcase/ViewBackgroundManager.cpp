/*
 * Shows one stage at a time behind the screens and swaps it by name. A request notes the wanted
 * name and, unless one is running already, starts a routine that leaves the current stage, finds
 * or loads the next and goes round again if another name was asked for meanwhile. Loaded stages
 * wait in a map, switched off, until they are trimmed or a scene begins to load. Calls about
 * actors and cameras are handed on to the current stage and end in null or nothing when there is
 * none.
 */
#include "showcase/ViewBackgroundManager.h"

#include "core/MemoryUtility.h"
#include "core/VantorHelper.h"
#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "ui/SceneLoader.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ViewBackgroundManager)

void ViewBackgroundManager::OnCreate() {
    SceneLoader::Instance().onBeginLoad.Add(this, [this] { UnloadAllViewBackgrounds(); });
    // HasInstance comes first, so that asking never brings a manager into being.
    ViewLoader::Instance().isBackgroundChanging = [] { return HasInstance() && Instance().IsChanging(); };
}

String ViewBackgroundManager::GetRequiredLevelName(const String& name) {
    // "Forge" gives "ForgeBackground"; a name not listed gives an empty string, which sends the
    // routine to Load and its template instead.
    for (const char* known : {"Forge", "Gotcha", "Squad"})
        if (name == known) return name + "Background";
    return {};
}

// ---- changes ----

void ViewBackgroundManager::ChangeBackground(const String& name, Func<void()> callback) {
    // Must be noted before the early return: a running routine compares its name with this one at
    // the end of each round. If A is loading and B, then C are asked for, A is finished first,
    // then C; B is never loaded.
    wanted = name;
    if (callback) whenChanged.push_back(std::move(callback));
    if (_isChanging) return;
    // Set before the start, as the routine can run to its end within this call and clears the flag
    // there.
    _isChanging = true;
    GetWorld().Start(*this, ChangeBackgroundInternal());
}

Routine ViewBackgroundManager::ChangeBackgroundInternal() {
    String name;
    do {
        name = wanted;
        // In a do loop `continue` goes to the condition, so a name that came in meanwhile still
        // gets its round.
        if (_current && _current->Object().Name() == name) continue;
        LeaveCurrent();
        if (name.empty()) continue;
        ViewBackground* next = _viewBackgrounds.ValueOf(name).Get();
        if (!next) {
            if (const String scene = GetRequiredLevelName(name); !scene.empty()) {
                // During this wait the old stage is already gone and _current is null, so calls
                // about actors do nothing. A request made now only changes `wanted`.
                if (SceneLoader::Instance().LoadScene(scene, true)) co_await NextFrame();
                next = TakeFromScene(scene);
            } else {
                next = Load(name);
            }
            // Nothing is put in the map for a failed load, so the same name is tried afresh next
            // time. The screen is left without a stage.
            if (!next) continue;
            // The object's name has to equal its key in the map: the check for "already shown"
            // reads it, and so does the removal of old stages.
            next->Object().SetName(name);
            // Parent first, since the position and scale that follow are relative to it.
            next->Object().SetParent(&Object(), true);
            next->Object().SetLocalPosition({});
            next->Object().SetLocalScale(1);
            VantorHelper::SetLayer(next->Object(), LayerShowcase);
            _viewBackgrounds[name] = next;
        }
        // _current has to be set before old stages are destroyed, because that step spares it by
        // comparing with this field.
        _current = next;
        next->Object().SetActive(true);
        next->OnEnter();
        DestroyOldViewBackgrounds();
    } while (name != wanted);
    // Cleared before the callbacks run, so one of them may ask for another change and start a new
    // routine. The list is swapped out for the same reason: what a callback adds goes to the fresh
    // list, not to the one being walked.
    _isChanging = false;
    for (const Func<void()>& callback : std::exchange(whenChanged, {})) Guarded("background's callback", [&] { callback(); });
}

// The stage stays in the map, switched off and without actors, so coming back to it needs no
// loading.
void ViewBackgroundManager::LeaveCurrent() {
    if (!_current) return;
    _current->ClearActors();
    _current->Object().SetActive(false);
    _current = nullptr;
}

ViewBackground* ViewBackgroundManager::Load(const String& name) const {
    const Ptr<const Template> prefab = LoadAsset<const Template>("viewbg/ViewBackground" + name);
    return prefab ? prefab->Instantiate(GetWorld(), &Object()).Get<ViewBackground>() : nullptr;
}

/// Out of its scene, which then has done its duty.
ViewBackground* ViewBackgroundManager::TakeFromScene(const String& sceneName) const {
    Scene* scene = GetWorld().FindScene(sceneName);
    if (!scene) return nullptr;
    ViewBackground* found = nullptr;
    for (const auto& root : scene->Roots())
        if (!found) found = root->Get<ViewBackground>();
    // It has to move under this object before the scene is removed, or it would go with the scene.
    // The scene is removed even when no stage was found in it.
    if (found) found->Object().SetParent(&Object(), true);
    GetWorld().RemoveScene(*scene);
    return found;
}

/// The current one and the one before it stay, where there is memory for two.
void ViewBackgroundManager::DestroyOldViewBackgrounds() {
    // With stages entered at 30 (the current one), 20 and 10, normally only the one of 10 goes.
    // With little memory the count kept is 0, and 20 and 10 both go; 30 is spared by the check in
    // the loop.
    const size_t kept = MemoryUtility::IsLowMemory() ? 0 : 2;
    // A list apart from the map, as entries are removed from the map further down.
    List<ViewBackground*> loaded;
    for (const auto& [name, background] : _viewBackgrounds)
        if (background) loaded.push_back(background.Get());
    Sort(loaded, [](const ViewBackground* a, const ViewBackground* b) { return a->LastEnteredTime() > b->LastEnteredTime(); });
    for (size_t i = kept; i < loaded.size(); ++i) {
        if (loaded[i] == _current.Get()) continue;
        _viewBackgrounds.Remove(loaded[i]->Object().Name());
        loaded[i]->Object().Destroy();
    }
}

void ViewBackgroundManager::UnloadAllViewBackgrounds() {
    for (const auto& [name, background] : _viewBackgrounds)
        if (background) background->Object().Destroy();
    _viewBackgrounds.clear();
    // Without this the next request for the same name could take the destroyed stage for the one
    // still shown.
    _current = nullptr;
}

// ---- the current one ----

Character* ViewBackgroundManager::CreateActor(int32_t i, const Ptr<ActorSchema>& actorSchema, bool showAppear, TeamFlagType teamFlag,
                                              int32_t equipPresetIdx) {
    return _current ? _current->CreateActor(i, actorSchema, showAppear, teamFlag, equipPresetIdx) : nullptr;
}
void ViewBackgroundManager::DestroyActor(const Character* actor) {
    if (_current) _current->DestroyActor(actor);
}
void ViewBackgroundManager::ReparentActor(Character& actor, int32_t i) {
    if (_current) _current->ReparentActor(actor, i);
}
void ViewBackgroundManager::AttachEffectToActor(const String& actorId, const String& effectPath) {
    if (_current) _current->AttachEffectToActor(actorId, effectPath);
}
void ViewBackgroundManager::ClearActors() {
    if (_current) _current->ClearActors();
}
Character* ViewBackgroundManager::FindActorByRaceType(int32_t raceType) const {
    return _current ? _current->FindActorByRaceType(raceType) : nullptr;
}
void ViewBackgroundManager::PlayGesture(int32_t raceType) const {
    Character* touched = FindActorByRaceType(raceType);
    // A gesture starts only from a stay state, so a touch doesn't cut off another animation.
    if (touched && AnimationStateUtility::IsStayState(touched->AnimationSystem().CurState()))
        touched->AnimationSystem().ForceChangeState(AnimationStateType::Action1);
}
Character* ViewBackgroundManager::FindActorById(const String& id) const { return _current ? _current->FindActorById(id) : nullptr; }
const List<Ref<Character>>* ViewBackgroundManager::GetActors() const { return _current ? &_current->Actors() : nullptr; }
GameObject* ViewBackgroundManager::GetActorPosition(int32_t i) const { return _current ? _current->GetActorPosition(i) : nullptr; }
SceneCamera* ViewBackgroundManager::GetCamera(int32_t i) const { return _current ? _current->GetCamera(i) : nullptr; }
void ViewBackgroundManager::ChangeBgMatBlendVlaue(float value, bool force, const String& baseTextureKey, const String& blendTextureKey) {
    if (_current) _current->ChangeBgMatBlendVlaue(value, force, baseTextureKey, blendTextureKey);
}

}  // namespace game
