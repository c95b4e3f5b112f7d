/*
 * Sets the stage on which Orrela stands, moves the view between its cameras and plays effects on
 * the cushion. It keeps nothing itself: everything lives in the one ViewBackgroundManager, so
 * Enter has to have brought up the background before the other calls find anything to work on.
 */
#include "screens/economy/Orrela.h"

#include "battle/rules/actor/Character.h"
#include "battle/show/effect/EffectLoader.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Keeper.h"
#include "engine/model/Animator.h"
#include "engine/scene/SceneCamera.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {
namespace {

constexpr int32_t Cushion = 2;          // the stage's place for it
constexpr float CushionHeight = 0.75f;  // that it stands on

GameObject* PlayOnCushion(const String& effectPath) {
    // The effect becomes a child of the cushion, so its position counts from there. Without the
    // place or the prefab the result is null.
    GameObject* cushion = ViewBackgroundManager::Instance().GetActorPosition(Cushion);
    const Ptr<const Template> prefab = cushion ? EffectLoader::LoadPrefab(effectPath) : nullptr;
    if (!prefab) return nullptr;
    GameObject& effect = prefab->Instantiate(cushion->GetWorld(), cushion);
    VantorHelper::SetLayer(effect, cushion->Layer());
    effect.SetLocalPosition({0, CushionHeight, 0});
    return &effect;
}

}  // namespace

void Orrela::LookThrough(Camera camera) {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    SceneCamera* eye = stage.Current() ? stage.GetCamera(camera) : nullptr;
    if (!eye) return;
    // The other cameras go dark before the chosen one is lit. An unknown camera changes nothing,
    // as the function has left by then.
    for (const auto& one : stage.Current()->GetCameras())
        if (one && one.Get() != eye) one->Object().SetActive(false);
    eye->Object().SetActive(true);
}

void Orrela::Enter(Camera camera, AnimationStateType greeting) {
    ViewBackgroundManager::Instance().ChangeBackground("Gotcha", [camera, greeting] {
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        // The background may arrive later than the call, so the stage is fetched and tested in
        // here.
        if (!stage.Current()) return;
        // Clearing first keeps a second Enter from leaving two of her.
        stage.ClearActors();
        LookThrough(camera);
        const auto who = std::make_shared<ActorSchema>();
        who->race = Keeper::Orrela;
        if (Character* actor = stage.CreateActor(0, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default)))
            actor->AnimationSystem().ChangeState(greeting);
    });
}

void Orrela::TurnCard() {
    Character* her = ViewBackgroundManager::Instance().FindActorByRaceType(Keeper::Orrela);
    if (Animator* animator = her ? her->Object().GetInChildren<Animator>() : nullptr) animator->Play("social1");
}

GameObject* Orrela::LayAmber() { return PlayOnCushion("Effect/Ui/SleepingAmber"); }
void Orrela::BurstAmber() { PlayOnCushion("Effect/Ui/AmberBursts"); }

void Orrela::Leave() { ViewBackgroundManager::Instance().ClearActors(); }

}  // namespace game
