/*
 * Loads a story scene by its name, finds the timeline in it and plays it. The two sides meet in a
 * list kept per world: CutsceneHelper enters its timeline when it is created and switches the
 * object off, and LoadCutscene finds it there by the object's name, prepares it and switches it
 * on. Cameras keep a similar list, whose last entry is the one in use.
 */
#include "battle/show/scene/CutsceneEvent.h"

#include <algorithm>

#include "account/team/Session.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "ui/SceneLoader.h"

namespace game {

RECORD_ENUM_NAMED(CutsceneEvent::CutsceneType, "CutsceneType", Normal, Intro, Outro)
MEMBERS(CutsceneEvent, cutsceneName, cutsceneType, pointUid, pauseDefaultMusic)
MEMBERS(CutsceneEventGroup)
MEMBERS(CutsceneHelper)
MEMBERS(CutsceneCamera)

// ---- on the stage ----

int32_t CutsceneEvent::StageId() const {
    const Ptr<AdventureSchema>& road = Team().adventure;
    const WorldPointData* point = road && road->GetWorldData() ? road->GetWorldData()->GetWorldPointData(pointUid) : nullptr;
    return point ? point->stageId : -1;
}
bool CutsceneEvent::IsPointCleared() const {
    const Ptr<AdventureSchema>& road = Team().adventure;
    const Ptr<WorldPointSchema> point = road ? road->GetWorldPoint(pointUid) : nullptr;
    return point && point->GetRank(0) > 0;
}

Routine CutsceneEvent::LoadCutscene(bool forceReload, Func<void(bool)> loadCompleteCallback) {
    World& world = GetWorld();
    const String name = cutsceneName;
    if (name.empty()) {
        loadCompleteCallback(false);
        co_return;
    }
    if (Scene* loaded = world.FindScene(name.View()); loaded && forceReload) {
        world.RemoveScene(*loaded);
        // The old scene has to be gone before going on, or the search below would still find it
        // and load nothing.
        co_await Until([&world, name] { return !world.FindScene(name.View()); });
    }
    if (!world.FindScene(name.View())) {
        SceneLoader::Instance().LoadScene(name, true);
        co_await NextFrame();
    }
    // Finds nothing unless CutsceneHelper::OnCreate has already run in the new scene, hence the
    // frame's wait after loading.
    _cutscene = CutsceneHelper::Find(name);
    if (_cutscene) {
        // Roles are cast and dressed while the object is still off, so that it appears with them
        // in place.
        CompanyRole::Cast(_cutscene->Object());
        CompanyRole::Dress(_cutscene->Object());
        _cutscene->Object().SetActive(true);
        _cutscene->Play();
    }
    loadCompleteCallback(bool(_cutscene));
}
void CutsceneEvent::Unload() {
    if (Scene* loaded = GetWorld().FindScene(cutsceneName.View())) GetWorld().RemoveScene(*loaded);
}

std::shared_ptr<BattleViewParam> CutsceneOnly::MakeParam(const String& cutsceneName, const String& levelName) {
    const auto param = std::make_shared<BattleViewParam>();
    param->contentsType = BattleContentsType::Cutscene;
    param->levelSceneNames = {levelName};
    param->feature = std::make_shared<CutsceneOnly>(cutsceneName);
    return param;
}

void CutsceneEventGroup::OnCreate() {
    std::vector<CutsceneEvent*> found;
    Object().GetAllInChildren(found, true);
    _events.assign(found.begin(), found.end());
    CutsceneEventManager::Instance().Register(*this);
}

// ---- in the scene ----

void CutsceneHelper::OnCreate() {
    if (Timeline* timeline = Object().Get<Timeline>()) loadedCutscenes->push_back(timeline);
    Object().SetActive(false);
}
Timeline* CutsceneHelper::Find(const String& cutsceneName) {
    // Timelines of removed scenes go first. After a reload, the dying one has the same name as its
    // successor and would be found before it.
    std::erase_if(*loadedCutscenes, [](const Ref<Timeline>& timeline) { return !timeline || timeline->IsDying(); });
    for (const auto& timeline : *loadedCutscenes)
        if (timeline->Object().Name() == cutsceneName) return timeline.Get();
    return nullptr;
}

void CutsceneCamera::OnEnable() {
    SceneCamera* camera = Object().Get<SceneCamera>();
    if (!camera) return;
    // Goes through a copy, because switching another camera off can run its OnDisable, which
    // erases from this very list.
    for (const auto& other : std::vector(*_enabledCameras))
        if (other && other.Get() != camera) other->Object().SetActive(false);
    // Taken out before it is added, so that a camera stands in the list once, and at the end.
    std::erase(*_enabledCameras, Ref<SceneCamera>(camera));
    _enabledCameras->push_back(camera);
}
void CutsceneCamera::OnDisable() { std::erase(*_enabledCameras, Ref<SceneCamera>(Object().Get<SceneCamera>())); }
SceneCamera* CutsceneCamera::LastEnabledCamera() { return _enabledCameras->empty() ? nullptr : _enabledCameras->back().Get(); }

}  // namespace game
