#pragma once

#include <vector>

#include "battle/rules/actor/IActor.h"

namespace engine {
class UILabel;
}

namespace game {

/// For those who build fighters: over each head what its body does, what comes next, and what its mind is at.
///
/// Only while the developers' option says so; it may change during a battle.
class ActorStateTexts : public Component {
    COMPONENT(ActorStateTexts, Component)
protected:
    void OnLateUpdate() override;

private:
    struct Text {
        Ref<IActor> actor;
        Ref<UILabel> label;
    };
    void Add(IActor& actor);
    std::vector<Text> texts;
};

}  // namespace game
