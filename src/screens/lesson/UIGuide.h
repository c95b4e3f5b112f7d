#pragma once

#include "engine/base/Hook.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Routine.h"
#include "screens/lesson/TutorialManager.h"

namespace engine {
class UICollider;
class UIScrollView;
struct UITouch;
}  // namespace engine

namespace game {

/// A paper arrow on a string that shows the player one thing. As long as it hangs there, fingers reach that thing alone, and all else
/// lies in the dark.
class UIGuide : public Component {
    COMPONENT(UIGuide, Component)
public:
    using Callback = Func<void(const Ref<GameObject>& touched)>;

    void Init(GameObject& target, UIGuideType guideType, UIGuideObjectType guideObjType, Vec2 offset, float scale, Callback onEvent);
    /// Gives back what it holds; its end does the same.
    void CleanUp();
    GameObject* Target() const { return _target.Get(); }
    /// Where on the window a finger meets the target; nowhere while it isn't part of the interface.
    std::optional<Vec2> PlaceOfTarget() const;
    /// Something else lies there, and takes the finger.
    bool IsCovered() const;
    /// Somebody has touched something, and the lesson hears of it in the next frame.
    bool IsTelling() const { return telling.IsRunning(); }

    static bool UseMaskObj(UIGuideType type);
    /// Things of the road are picked, not touched: whoever has them lets only this one be picked, and answers with what undoes that.
    /// Null: it is none of them.
    static inline Hook<Func<void()>(GameObject& target, Func<void()> picked)> lockPicking{"UIGuide::lockPicking", "the field"};

protected:
    void OnLateUpdate() override;
    void OnDestroy() override { CleanUp(); }

private:
    void Tell(const GameObject* touched);
    Routine TellNextFrame(Ref<GameObject> touched);
    void Place();
    void PlaceMask(Vec2 middle, Vec2 size);
    void SetLocked(bool locked);
    void SetShown(bool shown);

    Ref<GameObject> pointer;  // what hangs above the target; below it, where there is no room above

    Ref<GameObject> _target;
    UIGuideType _guideType = UIGuideType::None;
    UIGuideObjectType _guideObjType = UIGuideObjectType::UI;
    Vec2 _offset;
    float _scale = 1;
    Callback _onEvent;
    Ref<GameObject> _maskObj;
    Ref<UIScrollView> _scrollView;  // held still
    bool _inited = false, _cleaned = false, _touchStarted = false;
    InputRelease input;
    Func<void()> unlockPicking;
    RoutineHandle telling;
};

/// At most one at a time.
struct UIGuideManager {
    /// False when there is no such pointer: then nobody waits for a touch.
    static bool CreateGuide(GameObject& target, UIGuideType type, UIGuideObjectType objType, Vec2 offset, float scale,
                            UIGuide::Callback onEvent);
    static void DestroyCurGuide();
    static UIGuide* CurGuide() { return _curGuide.Get(); }

private:
    static inline PerWorld<Ref<UIGuide>> _curGuide;
};

}  // namespace game
