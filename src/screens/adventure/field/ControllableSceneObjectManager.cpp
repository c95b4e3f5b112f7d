#include "screens/adventure/field/ControllableSceneObjectManager.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/timeline/Timeline.h"

namespace game {

MEMBERS(ControllableSceneObject, key)
MEMBERS(ControllableSceneObjectManager)

void ControllableSceneObjectManager::OnCreate() {
    std::vector<ControllableSceneObject*> marked;
    for (const auto& scene : GetWorld().Scenes())
        for (const auto& root : scene->Roots()) root->GetAllInChildren(marked, true);
    for (const ControllableSceneObject* mark : marked) {
        _sceneObjectsMap[mark->key.empty() ? mark->Object().Name() : mark->key] = &mark->Object();
        mark->Object().SetActive(false);
    }
}

/// A scene of the story changes what is there of the field, for as long as it plays.
class ControllableSceneObjectItem : public TimelineItem {
    COMPONENT(ControllableSceneObjectItem, TimelineItem)
public:
    void Fire(Timeline&) override { Switch(true); }
    void Reverse(Timeline&) override { Switch(false); }
    void Stopped(Timeline&) override {
        if (_obj) _obj->SetActive(_orgActive);
    }

protected:
    virtual bool Enables() const { return true; }

private:
    void Switch(bool forwards) {
        if (!_obj && ControllableSceneObjectManager::HasInstance()) {
            _obj = ControllableSceneObjectManager::Instance().FindSceneObjectByKey(objKey);
            _orgActive = _obj && _obj->ActiveSelf();
        }
        if (_obj) _obj->SetActive(forwards == Enables());
    }

    String objKey;
    Ref<GameObject> _obj;
    bool _orgActive = false;
};
MEMBERS(ControllableSceneObjectItem, objKey)

class EnableControllableSceneObjectEvent : public ControllableSceneObjectItem {
    COMPONENT(EnableControllableSceneObjectEvent, ControllableSceneObjectItem)
};
MEMBERS(EnableControllableSceneObjectEvent)
class DisableControllableSceneObjectEvent : public ControllableSceneObjectItem {
    COMPONENT(DisableControllableSceneObjectEvent, ControllableSceneObjectItem)
protected:
    bool Enables() const override { return false; }
};
MEMBERS(DisableControllableSceneObjectEvent)

}  // namespace game
