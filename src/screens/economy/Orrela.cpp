#include "screens/economy/Orrela.h"

#include "battle/rules/actor/Character.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

void Orrela::Enter(int32_t camera, AnimationStateType greeting) {
    ViewBackgroundManager::Instance().ChangeBackground("Gotcha", [camera, greeting] {
        ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
        if (!stage.Current()) return;
        stage.ClearActors();
        for (const auto& one : stage.Current()->GetCameras())
            if (one) one->Object().SetActive(false);
        if (SceneCamera* eye = stage.GetCamera(camera)) eye->Object().SetActive(true);
        const auto who = std::make_shared<ActorSchema>();
        who->race = RaceType;
        if (Character* actor = stage.CreateActor(camera == 0 ? 0 : 1, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default)))
            actor->AnimationSystem().ChangeState(greeting);
    });
}
void Orrela::Leave() { ViewBackgroundManager::Instance().ClearActors(); }

}  // namespace game
