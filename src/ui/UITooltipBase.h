#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Template.h"
#include "engine/ui/UIWidget.h"

namespace engine {
class UIPanel;
}

namespace game {

class UITooltipOpener;

/// Where a tooltip stands: one of its own nine points on one of its target's.
struct UITooltipParam {
    enum class LayerType : int32_t { Popup, Ui };  // above popups, or with the screen

    Ref<UITooltipOpener> opener;
    Ref<GameObject> showTarget;  // stands beside this in place of what it tells about
    Pivot showPosPivot = Pivot::TopLeft, tooltipPivot = Pivot::TopLeft;
    Vec2 offset;              // units, after placing
    Ref<UIPanel> limitPanel;  // where it must stay; without one on the whole screen
    int32_t customSortOrder = 0;
    LayerType layerType = LayerType::Popup;
    static const RecordType Type;
};
const EnumType* EnumNames(const UITooltipParam::LayerType*);

/// A small panel beside what it tells about. It changes sides where it would leave the screen, and stands above its target's panel.
class UITooltipBase : public Component {
    COMPONENT(UITooltipBase, Component)
public:
    /// Null when the template has no T.
    template <class T>
    static T* Create(const Ptr<const Template>& prefab, const Ptr<UITooltipParam>& option) {
        GameObject* object = prefab ? Make(prefab, *option) : nullptr;
        T* tooltip = object ? object->Get<T>() : nullptr;
        if (tooltip) tooltip->UITooltipBase::Register(option);
        else if (object) object->Destroy();
        return tooltip;
    }

    /// Somebody reads one: what goes on by itself waits, as for a popup.
    static bool IsAnyShown();

    void SetTarget(GameObject& target);
    /// A touch anywhere: its opener hears of it. Beside it, on something like what it tells about, the next tells of that.
    void DestroySelf();
    void CheckAndDestroy();
    static void Destroy(GameObject& object);

protected:
    void OnDestroy() override;
    Ptr<UITooltipParam> param;

private:
    static GameObject* Make(const Ptr<const Template>& prefab, const UITooltipParam& option);
    void Register(const Ptr<UITooltipParam>& option);
    void GiveWay();
    Vec3 CalcPos(const GameObject& target, Pivot showPosPivot, Pivot tooltipPivot) const;
    Vec3 ForceInBoundsPos(const GameObject& target, Vec2 low, Vec2 high, Vec2& offset) const;  // on the other side, where it has no room
    void KeepWithin(Vec2 low, Vec2 high);

    struct PanelDepth {
        Ref<UIPanel> panel;
        int depth;
    };
    List<PanelDepth> _originalDepths;
    Ref<UICollider> _touched;  // what has brought it, unless by a long press: there a touch does something else
    bool _isDestroyed = false;
};

}  // namespace game
