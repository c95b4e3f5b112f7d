#pragma once

#include "engine/object/Component.h"

namespace game {

/// The map that lies over the field.
class UIAdventureMapContextSwitcher : public Component {
    COMPONENT(UIAdventureMapContextSwitcher, Component)
public:
    /// Also while the field is loaded anew: it then comes up again.
    static inline bool isOpen = false;
    bool Visible() const;
    void Show();
    void Hide();
};

}  // namespace game
