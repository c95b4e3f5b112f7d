#pragma once

#include "core/Game.h"
#include "data/SkillRecords.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// One line for whoever leads by touching places: at whom the skill under his finger can be aimed. And for all whose finger rests on the
/// sword, which strikes when it is let go.
class UISkillControlGuide : public Component {
    COMPONENT(UISkillControlGuide, Component)
public:
    static UISkillControlGuide* Instance() { return current.Get(); }
    void Show(TargetType targetType);
    void Say(const char* words);
    void Hide();

protected:
    void OnCreate() override;

private:
    Ref<UILabel> label;
    static inline PerWorld<Ref<UISkillControlGuide>> current;
};

}  // namespace game
