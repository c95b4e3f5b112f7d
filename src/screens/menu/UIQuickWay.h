#pragma once

#include "engine/object/Component.h"
#include "screens/menu/UIQuickMenu.h"

namespace game {

/// On a menu's button: greys it while it leads nowhere, and says why when it is tapped. Badges on it count nothing then. Layouts give one
/// to each button that names a screen, which it opens.
class UIQuickWay : public Component {
    COMPONENT(UIQuickWay, Component)
public:
    /// Null: it is open.
    String WhyClosed() const;
    /// Where the way is a screen.
    void Open();

protected:
    void OnEnable() override;

private:
    String way;                          // a screen, or the method of UIQuickWays that the button calls
    UIQuickMenu::DepthMenuType group{};  // or the menu's group that it opens
    Ref<GameObject> mark;                // what promises a way, gone while there is none; without it the whole button pales
};

}  // namespace game
