#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UIWidget;
}  // namespace engine

namespace game {

class IActor;
class UISlide;

/// The name of a great foe, while the camera is his. Everything stands still for a moment to let it be read.
class UINamePlate : public Component {
    COMPONENT(UINamePlate, Component)
public:
    /// As soon as the camera is with him; without that, never.
    static void Show(IActor& actor);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void ShowInternal(const IActor& actor);
    void FallEvening();

    static inline PerWorld<Ref<UINamePlate>> instance;
    Ref<UISlide> slide;
    Ref<UILabel> labelName, labelSub;
    Ref<UIWidget> evening;
    Ref<IActor> wanted;
    bool shows = false;
    float dark = -1;  // nothing has been set yet
};

}  // namespace game
