#pragma once

#include "core/Game.h"
#include "data/SkillRecords.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// One line for whoever leads by touching places: at whom the skill under his finger can be aimed.
class UISkillControlGuide : public Component {
    COMPONENT(UISkillControlGuide, Component)
public:
    static UISkillControlGuide* Instance() { return current.Get(); }
    void Show(TargetType targetType);
    void Hide();

protected:
    void OnCreate() override;

private:
    Ref<UILabel> label;
    static inline PerWorld<Ref<UISkillControlGuide>> current;
};

}  // namespace game
