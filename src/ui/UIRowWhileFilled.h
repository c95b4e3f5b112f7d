#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// Hides a row with its name and sign while none of its values says anything: before data has come, and when there is none.
class UIRowWhileFilled : public Component {
    COMPONENT(UIRowWhileFilled, Component)
protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;

private:
    List<Ref<UILabel>> values;
};

}  // namespace game
