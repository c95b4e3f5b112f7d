#include "engine/object/Members.h"
#include "engine/timeline/Timeline.h"
#include "screens/adventure/field/ControllableSceneObjectManager.h"

// What scenes of the story do with things that stand on a field.

namespace game {

/// Something of the field's scene goes while the scene is played. Afterwards it is as it was.
class DisableControllableSceneObjectEvent : public TimelineItem {
    COMPONENT(DisableControllableSceneObjectEvent, TimelineItem)
public:
    void Fire(Timeline&) override { Show(false); }
    void Reverse(Timeline&) override { Show(true); }
    void Stopped(Timeline&) override {
        if (_obj) _obj->SetActive(_orgActive);
        _obj = nullptr;
    }

protected:
    void Show(bool isThere) {
        if (!_obj && ControllableSceneObjectManager::HasInstance()) {
            _obj = ControllableSceneObjectManager::Instance().FindSceneObjectByKey(objKey);
            _orgActive = _obj && _obj->ActiveSelf();
        }
        if (_obj) _obj->SetActive(isThere);
    }

    String objKey;

private:
    Ref<GameObject> _obj;
    bool _orgActive = false;
};
MEMBERS(DisableControllableSceneObjectEvent, objKey)

/// Or it is there only for the scene.
class EnableControllableSceneObjectEvent : public DisableControllableSceneObjectEvent {
    COMPONENT(EnableControllableSceneObjectEvent, DisableControllableSceneObjectEvent)
public:
    void Fire(Timeline&) override { Show(true); }
    void Reverse(Timeline&) override { Show(false); }
};
MEMBERS(EnableControllableSceneObjectEvent)

}  // namespace game
