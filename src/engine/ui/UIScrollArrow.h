#pragma once

#include "engine/object/Component.h"
#include "engine/object/GameObject.h"
#include "engine/ui/UIWidget.h"

namespace engine {

class UIButton;
class UIScrollView;

/// At an end of what runs to the side: seen while there is more that way. A touch turns to what stands there.
/// Small entries keep clear of the arrow at the right: what it would cover waits for its turn. Nor does anything hang into view of those
/// that are out of sight, though a figure may reach far beyond its own place.
class UIScrollArrow : public Component {
    COMPONENT(UIScrollArrow, Component)
public:
    Ref<UIScrollView> view;
    Ref<UIButton> button;
    bool leadsBack = false;

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    bool HasMore() const;
    void KeepClear();
    void HideWhatIsPast();
    void Turn();

    Rect whole;       // what the view shows while nothing is covered
    Vec3 home;        // where the button stands then,
    float reach = 0;  // and how far that is from the first entry
};

}  // namespace engine
